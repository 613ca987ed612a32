/*
 * Keeps two sums in step: the character's whole shield, and the part of it that was given for a
 * time, pontos_ until ate_. A gift with a time raises both, one without a time only the shield.
 * Absorbed damage lowers the timed part here, and each frame checks its clock. Either way it ends
 * in acabar, which takes the unused rest out of the shield. An ate_ of 0 means that no timed part
 * exists.
 */
#include "cliente/jogo/classes/barreira.h"

#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/habilidades/buffs_jogo.h"
#include "cliente/jogo/habilidades/fx.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/habilidades/regras_hab.h"

namespace {

constexpr double ESCALA = 1.4 * Fx::PIXEL, QUADRO_MS = 90, QUEBRA_MS = 70, NO_CORPO = -26;

// The first skill of his that knows how a barrier looks.
Valor visual_dele() {
    for (const Valor& sk : RegrasHab::spec(estado().character)["skills"].elementos())
        if (!sk["fxBarreiraFrames"].vazio()) return sk;
    return {};
}

void tocar(Jogo& jogo, const Valor& sk, const char* quadros, double ms, std::function<bool()> vive = {}) {
    const auto onde = [&jogo, y = sk["fxBarreiraOffsetY"].real(NO_CORPO)]() -> std::optional<Vec2> {
        return jogo.jogador->centro() + Vec2(0, y);
    };
    Fx::tocar(jogo, sk[quadros], *onde(),
              {.ms = ms,
               .enquanto = std::move(vive),
               .segue = onde,
               .camada = CamadaDeFx::FRENTE,
               .escala = ESCALA * JS::ou(sk["fxScale"], 1.0)});
}

}  // namespace

double Barreira::resta() const { return std::max(0.0, ate_ - JS::agora()); }

void Barreira::escrever() const {
    const std::string nome = como_.nome + " " + JS::texto(JS::round(pontos_));
    const Valor b = jogo_.buffs->marcar("barreira", resta(), 1, nome);
    // ao_entrar reads these points back from the buff, so escrever has to follow each change of
    // pontos_.
    b.por("pontos", pontos_);
}

void Barreira::dar(double pontos, double ms, const ComoBarreira& como) {
    pontos = JS::round(pontos);
    // Rounded first, so 0.4 gives nothing. Written this way round it turns away NaN as well.
    if (!(pontos > 0)) return;
    const Valor& ch = estado().character;
    // One that ran out since the last frame is ended first, or its leftover points would live on
    // in the new one.
    if (como.troca || (ate_ > 0 && resta() <= 0)) acabar(como.troca);
    ch.por("shield", ch["shield"].real() + pontos);
    const Ator* a = jogo_.jogador->ator;
    jogo_.buffs->icone(jogo_.jogador->centro() - Vec2(0, (a ? a->altura() : 40) + 14), "barreira",
                       frase("+%s", JS::texto(pontos)));
    if (ms > 0) {
        const bool nova = ate_ <= 0;
        // Taken out before como_ is overwritten: a gift without an end action of its own keeps the
        // running one's.
        auto fim = como.ao_fim ? como.ao_fim : std::move(como_.ao_fim);
        const Valor quebra = como.quebra.nulo() && !nova ? como_.quebra : como.quebra;
        como_ = como;
        como_.ao_fim = std::move(fim), como_.quebra = quebra;
        // With 300 points for 2 more seconds, a gift of 200 for 5 s makes 500 for 5 s; a gift for
        // 1 s makes 500 for 2 s.
        pontos_ = (nova ? 0 : pontos_) + pontos;
        ate_ = std::max(ate_, JS::agora() + ms);
        escrever();
        if (nova) tocar(jogo_, visual_dele(), "fxBarreiraFrames", QUADRO_MS, [this] { return resta() > 0; });
    }
    jogo_.vida->mudou.emitir();
}

void Barreira::acabar(bool trocada) {
    if (ate_ <= 0) return;
    // Everything is emptied before the end action runs last, so that action may give a new barrier
    // without losing it.
    const ComoBarreira como = std::exchange(como_, {});
    const double sobra = std::exchange(pontos_, 0);
    ate_ = 0;
    const Valor& ch = estado().character;
    ch.por("shield", std::max(0.0, ch["shield"].real() - sobra));
    jogo_.buffs->tirar_buff("barreira");
    jogo_.vida->mudou.emitir();
    if (trocada) return;
    tocar(jogo_, como.quebra.nulo() ? visual_dele() : como.quebra, "fxQuebraFrames", QUEBRA_MS);
    if (como.ao_fim) como.ao_fim();
}

void Barreira::ao_absorver(double quanto) {
    if (ate_ <= 0) return;
    pontos_ = std::max(0.0, pontos_ - quanto);
    // Nothing is left over here, so acabar takes no more from the shield.
    if (pontos_ <= 0) return acabar(false);
    escrever();
}

// A barrier that he took along when he left: its clock is gone, so it is too.
void Barreira::ao_entrar() {
    const Valor& ch = estado().character;
    for (const Valor& b : ch["buffs"].elementos())
        if (b["talentBuff"].vista() == "barreira")
            ch.por("shield", std::max(0.0, ch["shield"].real() - b["pontos"].real()));
    if (jogo_.buffs) jogo_.buffs->tirar_buff("barreira");
}

void Barreira::ao_quadro(double) {
    if (ate_ > 0 && resta() <= 0) acabar(false);
}
