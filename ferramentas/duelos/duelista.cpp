/*
 * Builds a fitted-out hero for a duel and plays him frame by frame. ficha chooses talents and
 * passives by number and lets barra fill the bar with the skills that vale rates highest. passo
 * then uses the first skill on the bar that serve_agora allows, so the order made by barra is his
 * order of preference. The hero has to be in the client's state before a Duelista is built, since
 * its constructor reads the skills from there.
 */
#include "ferramentas/duelos/duelista.h"

#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/habilidades/habilidades_cliente.h"
#include "cliente/jogo/pvp/pvp_cliente.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/habilidades/amparo.h"
#include "comum/regras/habilidades/jeitos.h"
#include "comum/regras/habilidades/regras_hab.h"
#include "comum/regras/habilidades/rendimento.h"
#include "comum/regras/pvp/regras_pvp.h"
#include "ferramentas/medir_lutas/luta.h"

namespace {

constexpr double ENTRE_TECLAS_MS = 250, FERIDO = 0.8, EM_VOLTA_PX = 2.2 * METRO, LONGE_PX = 9 * METRO;
constexpr double PERDE_POR_S = 0.06;  // of his life, while somebody strikes him

// What it reckons with is no blow: a heal, a shield.
bool so_para_si(const Valor& sk) {
    return sk["targetType"].vista() == "self" && sk["areaShape"].vista() == "single";
}

// Points that one use brings, a heal or a moment's peace included, for each moment that he waits for the next.
double vale(const Valor& ch, const Valor& sk, const Valor& st) {
    // Recharges under 8 s count as 8 s, so a short one doesn't win by frequency alone: 400 points
    // on a recharge of 2 s give 400 / 8000 = 0.05 for each ms.
    constexpr double MENOR_RECARGA_MS = 8000, MEIA = 0.5;  // a heal between players brings half
    const Amparo a = ampara_um_uso(ch, sk, st);
    const Jeito j = jeito(sk);
    const Rendimento basico = rendimento(ch, st);
    const double por_ms = basico.golpe / std::max(1.0, basico.cada_ms),
                 dano = so_para_si(sk) ? 0 : RegrasPvp::da_skill(ch, sk, st);
    const Valor efeito =
        dano > 0 ? RegrasHab::efeito_pvp(sk, dados().obter("game")["habilidadesServidor"]["pvpEfeitosMs"])
                 : Valor();
    // A share of his full life: a reduz of 0.5 for 5000 ms saves 0.5 * 0.06 * 5 = 0.15 of it.
    // Times maxHp it can be added to damage.
    const double guarda = a.vida * MEIA + a.fica + a.reduz * PERDE_POR_S * a.dura_ms / 1000;
    return (dano + guarda * st["maxHp"].real() + por_ms * (j.dano + j.velocidade) * j.dura_ms +
            por_ms * efeito["ms"].real() * MEIA) /
           std::max(RegrasHab::recarga(ch, sk, st), MENOR_RECARGA_MS);
}

Valor barra(const Valor& ch, const Valor& spec) {
    const Valor st = RegrasCombate::status(ch, JS::agora());
    std::vector<std::pair<double, Valor>> todas;
    // Values are stored negated so that the ascending sort puts the best first; equal ones keep
    // the class's order.
    for (const Valor& sk : spec["skills"].elementos())
        if (RegrasHab::aberta(ch, sk)) todas.emplace_back(-vale(ch, sk, st), sk["id"]);
    std::ranges::stable_sort(todas, {}, &std::pair<double, Valor>::first);
    const Valor r = lista();
    for (size_t i = 0; i < std::min(RegrasHab::NA_BARRA, todas.size()); ++i) r.juntar(todas[i].second);
    return r;
}

}  // namespace

Valor Duelista::ficha(const std::string& classe, size_t jeito, double nivel) {
    const Valor cls = RegrasClasses::cls(classe), spec = cls["specializations"][0], talentos = dic(),
                passivas = lista();
    for (const Valor& sk : spec["skills"].elementos()) {
        const Valor dela = talentos.dic_em(sk["id"].vista());
        // The remainder lets jeito run on past the last option: with three options, jeito 4 takes
        // the one at index 1.
        for (const RegrasHab::Grupo& g : RegrasHab::grupos(sk))
            if (!g.opcoes.empty()) dela.por(g.cor, g.opcoes[jeito % g.opcoes.size()].chave);
    }
    const Valor ch = dic({{"classId", cls["id"]},
                          {"specId", spec["id"]},
                          {"level", nivel},
                          {"equipment", Luta::traje(cls, spec, nivel)},
                          {"talents", talentos},
                          {"passBar", passivas},
                          {"barSet", 0},
                          {"cargasAte", dic()},
                          {"shield", 0},
                          {"buffs", lista()}});
    std::vector<Valor> abertas;
    for (const Valor& p : spec["passives"].elementos())
        if (RegrasHab::aberta(ch, p)) abertas.push_back(p["id"]);
    // Each jeito takes the next PASSIVAS entries and wraps round: were that 2, with five open,
    // jeito 2 would take those at 4 and 0.
    for (size_t i = jeito * RegrasHab::PASSIVAS, fim = i + RegrasHab::PASSIVAS; i < fim; ++i)
        passivas.juntar(abertas[i % abertas.size()]);
    ch.por("barSets", lista({barra(ch, spec)}));
    return ch;
}

Duelista::Duelista(Jogo& jogo, std::string contra) : jogo_(jogo), contra_(std::move(contra)) {
    // A recharge of 0 for each skill lets him begin with all of them ready.
    for (const Valor& sk : RegrasHab::spec(estado().character)["skills"].elementos())
        jogo_.habilidades->por_recarga(sk, 0);
}

bool Duelista::serve_agora(const Valor& sk, double longe) const {
    const Valor &ch = estado().character, st = estado().stats();
    if (sk.nulo() || jogo_.habilidades->falta(sk) > 0 || ch["mana"].real() < RegrasHab::custo(ch, sk, st))
        return false;
    // What does no damage is used only within 9 m of the other player, and a heal only below 0.8
    // of full life: of 1000, from 799 down.
    if (so_para_si(sk) || !(RegrasPvp::da_skill(ch, sk, st) > 0)) {
        const bool cura = ampara_um_uso(ch, sk, st).vida > 0;
        return longe < LONGE_PX && (!cura || ch["hp"].real() < FERIDO * st["maxHp"].real());
    }
    return longe <= (sk["targetType"].vista() == "self" ? EM_VOLTA_PX : RegrasHab::alcance(ch, sk));
}

void Duelista::passo() {
    const auto la = jogo_.pvp->onde(contra_);
    if (jogo_.vida->morto || !la) return;
    if (jogo_.pvp->atacando().empty()) jogo_.pvp->selecionar(contra_);
    if (JS::agora() < livre_) return;
    for (int i = 0; i < static_cast<int>(RegrasHab::NA_BARRA); ++i) {
        if (!serve_agora(jogo_.habilidades->skill_da_barra(i), la->distancia(jogo_.jogador->centro())))
            continue;
        jogo_.habilidades->usar(i);
        if (!jogo_.habilidades->soltar_mira()) jogo_.habilidades->largar_mira();
        // Set even when the aim had to be dropped. Together with the return it keeps him to one
        // skill per 250 ms.
        livre_ = JS::agora() + ENTRE_TECLAS_MS;
        return;
    }
}
