/*
 * Keeps the rogue's shadow as a companion with life of its own. It strikes lightly, hands its
 * heavy blow to the function given by its owner, and renews itself as a decoy every frame. Wounds
 * come in through ferir(); when its life is gone it slows the monsters around it and calls
 * sumir(). `indo` marks a shadow that is already leaving: from then on it takes no wounds, lands
 * no light blow and is no decoy.
 */
#include "cliente/jogo/classes/ladino/sombra.h"

#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/habilidades/buffs_jogo.h"
#include "cliente/jogo/habilidades/fx.h"
#include "cliente/jogo/jogo.h"
#include "comum/medidas.h"
#include "motor/palco/pintor.h"

namespace {

constexpr double ATE_BATER_S = 0.16;

}  // namespace

Sombra::Sombra(Jogo& jogo_, Efeito e, Vec2 onde, std::function<void(const Alvo&)> golpe_forte)
    : Companheiro(jogo_, {.figura = Ator::heroi_de(estado().character),
                          .onde = onde,
                          .dura_ms = e["ms"],
                          .vel = 100,
                          .alcance = 30,
                          .busca = e["alcanceSelM"] * METRO,
                          .cada_ms = e["autoMs"]}),
      e_(std::move(e)),
      golpe_forte_(std::move(golpe_forte)) {
    // The base and `e_` are initialized first and `e` has been moved from by now, so the body must
    // read `e_`. With 2000 maximum life and `hpFrac` 0.3 the shadow has 600.
    hp_ = max_ = JS::round(estado().stats()["maxHp"].real() * e_["hpFrac"]);
    forte_em_ = JS::agora() + 800;
    // The bar's functions may be called after the shadow is gone, so they hold this reference and
    // test it each time.
    const Ref<Sombra> eu = this;
    Fx::desenho(
        jogo, onde, 0,
        [eu](Pintor& p, double) {
            if (!eu) return;
            p.ret({-15, -5, 30, 5}, "#1a0f0a");
            // The filled part is 28 px times the share of life left: 150 of 600 draws 7 px.
            p.ret({-14, -4, 28 * std::clamp(eu->hp_ / std::max(1.0, eu->max_), 0.0, 1.0), 3}, "#9a6bd8");
        },
        {.enquanto = [eu] { return eu && !eu->indo; },
         .segue = [eu]() -> std::optional<Vec2> {
             if (!eu) return {};
             return eu->pos - Vec2(0, 58);
         },
         .camada = CamadaDeFx::NOMES});
}

void Sombra::golpear(const Alvo& m) {
    // A heavy blow that is due replaces the light one, and the next is due `asMs` later.
    if (JS::agora() >= forte_em_) {
        forte_em_ = JS::agora() + e_["asMs"];
        return golpe_forte_(m);
    }
    // The light blow lands a moment after it begins, so shadow and target are both tested again by
    // then.
    depois(ATE_BATER_S, [this, m] {
        if (indo || !m || m->caido()) return;
        jogo.combate->hit_mob(m, estado().stats()["power"].real() * e_["autoFrac"],
                              {.cor = "#cbb6e8", .clone = true});
    });
}

void Sombra::ao_quadro(double dt) {
    if (ator_ && ator_->sprite()) {
        ator_->sprite()->cor = Cor(0.55, 0.35, 0.85);
        if (!indo) ator_->opacidade = 0.85;
    }
    // The decoy is declared for at most 1.5 s, or for the time the shadow has left, and is renewed
    // each frame. Should the renewals stop, it does not last long.
    if (!indo) jogo.monstros->isca(Isca::CLONE, pos, {.ms = std::min(resta(), 1500.0)});
    Companheiro::ao_quadro(dt);
}

void Sombra::ferir(double dano) {
    if (indo) return;
    dano = std::max(1.0, JS::round(dano));
    hp_ -= dano;
    TextoFlutuante::mostrar(*jogo.cena().nomes, pos - Vec2(0, 54), "-" + texto_de_numero(dano), "#ff6b5a");
    if (hp_ > 0) return;
    // The loop goes over a copy, so nothing it calls can change the list under it. Passive
    // monsters are left alone.
    for (const Alvo& m : std::vector(jogo.monstros->mobs))
        if (m && !m->caido() && !m->passivo() && m->pos.distancia(pos) <= e_["raioM"] * METRO) {
            m->estados.estender(Estado::Desaceleracao, e_["lentoMs"]);
            jogo.buffs->icone(m->cabeca() - Vec2(0, 22), "desaceleracao", {}, "Desaceleração");
        }
    sumir();
}

void Sombra::sumir(double ms) {
    // Only the first call shows the picture; a second one while it is leaving does not repeat it.
    if (!indo) Fx::tocar(jogo, Fx::parte("FX_INVISIBILIDADE_", "APARECE"), pos - Vec2(0, 16), {.ms = 50});
    Companheiro::sumir(ms);
}

void Sombra::ao_sair() {
    jogo.monstros->isca_fim(Isca::CLONE);
    Companheiro::ao_sair();
}
