#include "servidor/contas/nomes_reservados.h"

#include <algorithm>
#include <string>

#include "comum/dados.h"
#include "comum/texto.h"

namespace {

// As it looks at first sight: without accents and spaces, an l like an i. Digits are none, or letters as well.
std::string vulto(std::string_view nome, bool digitos_sao_letras) {
    constexpr std::string_view LETRAS = "oi?eas?t??";
    std::string r;
    for (const char c : texto::sem_acentos(nome)) {
        const bool digito = c >= '0' && c <= '9';
        if (c == ' ' || (digito && !digitos_sao_letras)) continue;
        r += digito ? LETRAS[static_cast<size_t>(c - '0')] : c == 'l' ? 'i' : c;
    }
    return r;
}

bool parece(std::string_view nome, std::string_view outro) {
    return vulto(nome, false) == vulto(outro, false) || vulto(nome, true) == vulto(outro, true);
}

}  // namespace

bool nome_reservado(std::string_view nome) {
    const Valor nomes = dados().obter("servidor")["personagem"]["nomesReservados"];
    return std::ranges::any_of(nomes.elementos(), [&](const Valor& n) {
        const size_t espaco = nome.find(' ');
        return parece(nome, n.vista()) || parece(nome.substr(0, espaco), n.vista()) ||
               (espaco != nome.npos && parece(nome.substr(espaco + 1), n.vista()));
    });
}
