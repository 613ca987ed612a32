// em_luta tells whether a character is in a fight, for whoever must not let it leave, rest or prove itself a
// person just now. Times are game time in milliseconds.
#pragma once

#include "servidor/rede/conexao.h"

namespace em_luta {

// Hit a moment ago (`combate.emCombateS`), or a blow is on its way: it may not go.
bool apanhou(const Conexao::Ref& cx);
// Hit, or dealt a blow, within `ms`. The reward for a kill ends it, unless a blow is on its way.
bool lutando(const Conexao::Ref& cx, double ms);
// The same, but a kill does not end it: the blood is still up.
bool agitado(const Conexao::Ref& cx, double ms);

// Dealt a blow within `ms`.
bool bateu_ha(const Conexao::Ref& cx, double ms);
// Dealt a blow, used a skill or healed within `ms`: he takes part.
bool agiu_ha(const Conexao::Ref& cx, double ms);

// Told by whoever judges blows and skills. (Damage taken stands in EstadoVida.)
void bateu(const Conexao::Ref& cx);
void agiu(const Conexao::Ref& cx);
void venceu(const Conexao::Ref& cx);  // was rewarded for a kill

struct Golpes {
    static constexpr bool DO_PERSONAGEM = true;
    double bateu = 0, agiu = 0, venceu = 0;  // when last
    void campos(auto&& f) { f("ultGolpeDado", bateu), f("ultAcao", agiu), f("fimCombate", venceu); }
};

}  // namespace em_luta
