/*
 * Fight state is worked out anew at each question, by comparing the clock with stamps of the last
 * damage taken (`EstadoVida`) and of the last blow, action and reward (`Golpes`). The questions
 * read through `estado_ou_nada`, where a missing state counts as nothing having happened; only the
 * setters at the end ask for `Golpes` with `estado`.
 */
#include "servidor/ficha/em_luta.h"

#include <algorithm>

#include "comum/dados.h"
#include "comum/js.h"
#include "servidor/ficha/estado_vida.h"

namespace {

constexpr double EM_COMBATE_S = 15;

// A clock that was set back makes nobody fight for an hour.
bool ha_menos_de(double ms, double quando) {
    const double passou = JS::agora() - quando;
    return passou >= 0 && passou < ms;
}

bool vem_golpe(const Conexao::Ref& cx) {
    const auto* vida = cx->estado_ou_nada<EstadoVida>();
    return vida && !vida->pend.vazio();
}

double ultimo_golpe(const Conexao::Ref& cx) {
    const auto* vida = cx->estado_ou_nada<EstadoVida>();
    const auto* golpes = cx->estado_ou_nada<em_luta::Golpes>();
    return std::max(vida ? vida->ult_dano : 0, golpes ? golpes->bateu : 0);
}

}  // namespace

bool em_luta::apanhou(const Conexao::Ref& cx) {
    const auto* vida = cx->estado_ou_nada<EstadoVida>();
    if (!vida || vida->morto) return false;
    // The setting is in seconds and the stamps are in milliseconds: 15 becomes 15000.
    const double ms = dados().obter("servidor")["combate"]["emCombateS"].real(EM_COMBATE_S) * 1000;
    return vem_golpe(cx) || ha_menos_de(ms, vida->ult_dano);
}

bool em_luta::lutando(const Conexao::Ref& cx, double ms) {
    const auto* golpes = cx->estado_ou_nada<Golpes>();
    // A newer blow outdates the reward: rewarded at 5000 and hit at 5200, he fights again. A blow
    // in the same millisecond as the reward still counts as over.
    const bool acabou = golpes && ultimo_golpe(cx) <= golpes->venceu;
    return vem_golpe(cx) || (!acabou && agitado(cx, ms));
}

bool em_luta::agitado(const Conexao::Ref& cx, double ms) {
    return vem_golpe(cx) || ha_menos_de(ms, ultimo_golpe(cx));
}

bool em_luta::bateu_ha(const Conexao::Ref& cx, double ms) {
    const auto* golpes = cx->estado_ou_nada<Golpes>();
    return golpes && ha_menos_de(ms, golpes->bateu);
}

bool em_luta::agiu_ha(const Conexao::Ref& cx, double ms) {
    const auto* golpes = cx->estado_ou_nada<Golpes>();
    return golpes && (ha_menos_de(ms, golpes->bateu) || ha_menos_de(ms, golpes->agiu));
}

void em_luta::bateu(const Conexao::Ref& cx) { cx->estado<Golpes>().bateu = JS::agora(); }
void em_luta::agiu(const Conexao::Ref& cx) { cx->estado<Golpes>().agiu = JS::agora(); }
void em_luta::venceu(const Conexao::Ref& cx) { cx->estado<Golpes>().venceu = JS::agora(); }
