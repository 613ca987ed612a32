/*
 * Lights, swaps and puts out crystals in the hero's record, under `talents`, by skill and then by
 * colour. Costs and sums come from `fragmentos`; nothing is kept here, so each call reads the
 * record as it stands. `escolher` does its checks before it writes, so a refusal leaves the lit
 * crystals and the gold as they were.
 */
#include "cliente/jogo/habilidades/talentos.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/numeros.h"

namespace {

using fragmentos::achar;

bool oferece(const Valor& sk, std::string_view cor, std::string_view chave) {
    for (const RegrasHab::Grupo& g : RegrasHab::grupos(sk))
        if (g.cor == cor)
            return std::ranges::any_of(g.opcoes, [&](const auto& o) { return o.chave == chave; });
    return false;
}

}  // namespace

double Talentos::custo(std::string_view cor) { return fragmentos::custo(cor); }

double Talentos::ganhos(double nivel) { return fragmentos::ganhos(estado().character, nivel); }
double Talentos::ganhos() { return fragmentos::ganhos(estado().character); }

double Talentos::gastos(std::string_view sem_skill, std::string_view sem_cor) {
    return fragmentos::gastos(estado().character, sem_skill, sem_cor);
}

std::string Talentos::aceso(std::string_view skill, std::string_view cor) {
    return estado().character["talents"][skill][cor].texto();
}

// The price follows the fragments: at 100 gold for each, a crystal of 3 costs 300 to put out.
// Without a price in the rules it is free.
double Talentos::custo_devolver(const Valor& sk, std::string_view cor) {
    return JS::ou(achar(sk["id"].vista()).spec["talentSystem"]["devolverPorFragmento"], 0.0) * custo(cor);
}

std::string Talentos::escolher(const Valor& sk, std::string_view cor, std::string_view chave) {
    if (!oferece(sk, cor, chave)) return "talento inválido";
    const Valor& ch = estado().character;
    const std::string_view id = sk["id"].vista();
    const Valor dela = ch.dic_em("talents").dic_em(id);
    if (dela[cor].vista() == chave) {
        const double preco = custo_devolver(sk, cor), tem = ch["currency"]["bronze"].real();
        if (preco > 0 && tem < preco)
            return frase("precisa de %s de ouro para devolver os fragmentos", fmt(preco));
        if (preco > 0) ch["currency"].por("bronze", tem - preco);
        dela.tirar(cor);
        return {};
    }
    // What this colour of the skill holds now is left out, since the new crystal takes its place.
    // With 10 earned and 8 spent elsewhere, one of 2 still fits and one of 3 does not.
    if (gastos(id, cor) + custo(cor) > ganhos()) return "sem Fragmentos do Caos (sobe de nível)";
    dela.por(cor, chave);
    return {};
}

void Talentos::resetar(std::string_view skill) {
    const Valor& ch = estado().character;
    if (skill.empty())
        ch.por("talents", dic());
    else
        ch["talents"].tirar(skill);
}
