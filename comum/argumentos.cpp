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

std::string ambiente(const char* nome) {
    const char* v = std::getenv(nome);
    return v ? v : "";
}
