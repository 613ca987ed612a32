/*
 * Gathers the lines of `vale` from a skill, its chosen talents and the hero's passives, and turns
 * their entries into numbers. Every line travels with the record it came from, because `numero`
 * looks its names up there.
 */
#include "comum/regras/habilidades/vale.h"

#include <algorithm>

#include "comum/regras/habilidades/regras_hab.h"

namespace {

constexpr std::string_view VALE = "vale";

// It stands in the block of its kit, or in the record itself.
double com_nome(std::string_view nome, const Valor& registro) {
    for (const auto& [chave, bloco] : registro.itens())
        if (chave != VALE && bloco.tem(nome)) return bloco[nome].real();
    return registro[nome].real();
}

}  // namespace

double numero(const Valor& qual, const Valor& registro) {
    // ms 6000 over tickMs 500 gives 12. The divisor is at least 1, and the result is not rounded.
    if (qual.eh_lista())
        return com_nome(qual[0].vista(), registro) / std::max(1.0, com_nome(qual[1].vista(), registro));
    return qual.eh_texto() ? com_nome(qual.vista(), registro) : qual.real();
}

std::vector<LinhaDeVale> linhas_de_vale(const Valor& ch, const Valor& sk, std::string_view parte) {
    std::vector<LinhaDeVale> r;
    const auto juntar = [&](const Valor& dele) {
        for (const Valor& l : dele[VALE][parte].elementos()) r.push_back({l, dele});
    };
    juntar(sk);
    for (const Valor& e : RegrasHab::efeitos(ch, sk)) juntar(e);
    for (const Valor& p : RegrasHab::passivas(ch, RegrasHab::spec(ch)))
        for (const Valor& l : p["efeito"][VALE][parte].elementos())
            if (l.tem("skill") && (l["skill"] == sk["combatProfile"] || l["skill"].vista() == "*"))
                r.push_back({l, p["efeito"]});
    return r;
}

std::vector<LinhaDeVale> linhas_das_passivas(const Valor& ch, std::string_view parte) {
    std::vector<LinhaDeVale> r;
    for (const Valor& p : RegrasHab::passivas(ch, RegrasHab::spec(ch)))
        for (const Valor& l : p["efeito"][VALE][parte].elementos())
            if (!l.tem("skill")) r.push_back({l, p["efeito"]});
    return r;
}
