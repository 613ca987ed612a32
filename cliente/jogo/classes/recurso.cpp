/*
 * Keeps a resource as the stack count of a buff. Gains, spending and decay all go through one
 * clamped change, which renews the buff's time, announces gains and reports when it fills, while a
 * check made each frame takes stacks away once he has stopped fighting.
 */
#include "cliente/jogo/classes/recurso.h"

#include <algorithm>

#include "cliente/jogador/jogador.h"
#include "cliente/jogo/habilidades/buffs_jogo.h"
#include "cliente/jogo/jogo.h"
#include "comum/frase.h"
#include "comum/js.h"

double Recurso::n() const { return jogo_.buffs->n(r_.buff); }

void Recurso::lutou() { lutou_em_ = JS::agora(); }

double Recurso::mudar(double mais, bool mostrar) {
    const double antes = n(), teto = max(), depois = std::clamp(antes + mais, 0.0, teto);
    if (mais > 0) lutou();
    // Nothing moved, as with a gain at the ceiling. The gain still renews the buff, or a full
    // resource would run out in the middle of a fight.
    if (depois == antes) {
        if (const Valor b = jogo_.buffs->tem_buff(r_.buff); mais > 0 && !b.nulo())
            b.por("until", JS::agora() + r_.dura_ms);
        if (mais > 0 && r_.anuncia == Anuncia::TAMBEM_CHEIO) anunciar(depois, mostrar);
        return depois;
    }
    jogo_.buffs->marcar(r_.buff, r_.dura_ms, depois);
    const bool cada_um = r_.anuncia != Anuncia::VARIOS;
    if (mais > 0 && (cada_um || (mostrar && (mais >= 2 || depois >= teto)))) anunciar(depois, mostrar);
    // Fires on the step that reaches the ceiling, not on gains made while already full.
    if (depois >= teto && antes < teto && r_.encheu) r_.encheu();
    return depois;
}

// Small gains of every moment are seen without their number.
void Recurso::anunciar(double n, bool com_numero) {
    if (r_.ganhou) r_.ganhou();
    if (com_numero)
        jogo_.buffs->icone(jogo_.jogador->centro() - Vec2(0, 58), r_.buff, frase("×%s", JS::texto(n)));
}

double Recurso::gastar(double no_maximo) {
    const double gasto = std::min(n(), no_maximo);
    if (gasto > 0) mudar(-gasto, false);
    return gasto;
}

void Recurso::quadro() {
    if (!r_.cai_depois_ms || !r_.cai_cada_ms) return;
    const double agora = JS::agora();
    // Decay needs a pause since the last gain or fight and then takes one stack per interval. Its
    // change is negative and so does not count as fighting.
    if (agora < cai_em_ || agora - lutou_em_ <= r_.cai_depois_ms() || n() <= 0) return;
    cai_em_ = agora + r_.cai_cada_ms();
    mudar(-1, false);
}
