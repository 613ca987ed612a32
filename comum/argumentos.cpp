/*
 * Looks options up in the raw argument texts at each call, and checks them against the help text
 * itself, so that an option is accepted once a line of `AJUDA` begins with it.
 */
#include "comum/argumentos.h"

#include <algorithm>
#include <cstdlib>

bool Argumentos::tem(std::string_view nome) const {
    const std::string inteiro = "--" + std::string(nome);
    return std::find(textos_.begin(), textos_.end(), inteiro) != textos_.end();
}

std::string Argumentos::valor(std::string_view nome) const {
    const std::string inicio = "--" + std::string(nome) + "=";
    for (const std::string& t : textos_)
        if (t.starts_with(inicio)) return t.substr(inicio.size());
    return {};
}

std::string Argumentos::desconhecido() const {
    const auto conhecido = [](const std::string& t) {
        // "--porta=9000" looks for "--porta=" and "--servidor" for "--servidor " at a line's
        // start, so a missing or needless value is refused too.
        const size_t igual = t.find('=');
        // Its line there begins with it, up to the "=" or the room after the name.
        const std::string linha = "\n  " + (igual == std::string::npos ? t + " " : t.substr(0, igual + 1));
        return t.starts_with("--") && AJUDA.find(linha) != std::string_view::npos;
    };
    const auto estranho = std::ranges::find_if_not(textos_, conhecido);
    return estranho == textos_.end() ? "" : *estranho;
}

std::string ambiente(const char* nome) {
    const char* v = std::getenv(nome);
    return v ? v : "";
}
