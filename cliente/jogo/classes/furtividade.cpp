/*
 * Hides the hero until the time in ate_ and fades his actor to match. An escape sets little more
 * than the times; the art adds smoke, a buff and monsters that may notice him, and runs while
 * arte_ is set. Whether it ends by time, by his own attack or by a hit, it goes through
 * fim_da_arte, which pays out the passives for coming out. His attack reveals him only through a
 * timer of zero, so that blows struck together share the ambush bonus.
 */
#include "cliente/jogo/classes/furtividade.h"

#include <algorithm>
#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/base/estado.h"
#include "cliente/base/sorte.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/habilidades/buffs_jogo.h"
#include "cliente/jogo/habilidades/fx.h"
#include "cliente/jogo/habilidades/habilidades_cliente.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "comum/js.h"
#include "comum/medidas.h"

namespace {

constexpr double DESBOTA_MS = 400, VULTO = 0.35, ALTURA = 44, FUMACA = 26, PES_MS = 90,
                 ESCALA = 1.4 * Fx::PIXEL;

}  // namespace

// The mark of having noticed him has no end of its own, so it is wiped whenever a hiding starts or
// ends; otherwise it would carry over into the next one.
void Furtividade::esquecer() const {
    for (const Alvo& m : jogo_.monstros->mobs)
        if (m.existe()) m->estados.tirar(Estado::Descoberto);
}

// An escape can lengthen a hiding but not shorten it. With 2000 ms left, one of 1500 changes
// neither the end nor por_, while one of 3000 replaces both. The fade restarts only if he was
// visible, so ate_ must be tested before it is written.
void Furtividade::sumir(double ms, const Valor& por) {
    const double agora = JS::agora();
    if (!escondido()) desde_ = agora;
    if (!escondido() || agora + ms > ate_) por_ = por.texto();
    ate_ = std::max(ate_, agora + ms);
    esquecer();
}

void Furtividade::entrar(const Valor& sk, double ms, const Valor& por) {
    const double agora = JS::agora();
    por_ = (por.nulo() ? sk["id"] : por).texto();
    ate_ = agora + ms, desde_ = agora;
    // The first roll comes after a full interval, so nobody notices him in the moment he vanishes.
    notam_em_ = agora + JS::ou(sk["invis"]["descobreCadaMs"], 1000.0);
    arte_ = true, habilidade_ = sk;
    esquecer();
    jogo_.combate->auto_alvo = {};  // his next blow by itself would give him away
    jogo_.buffs->marcar("invisibilidade", ms, 1);

    const Ator* a = jogo_.jogador->ator;
    // Effects grow with a tall actor but do not shrink: a height of 66 gives 1.5 and smoke 39
    // above the feet, while 30 or no actor gives 1.
    const double alto = std::max(1.0, (a ? a->altura() : ALTURA) / ALTURA);
    // Gives a function, not a point, so that an effect can ask again for his place while he moves.
    const auto nele = [this](double y) {
        return [this, y]() -> std::optional<Vec2> { return jogo_.jogador->posicao - Vec2(0, y); };
    };
    const auto fumaca = nele(FUMACA * alto), pes = nele(0);
    Fx::tocar(jogo_, sk["fxSobeFrames"], *fumaca(),
              {.ms = JS::ou(sk["fxFrameMs"], 70.0),
               .segue = fumaca,
               .camada = CamadaDeFx::FRENTE,
               .escala = ESCALA});
    // This one is tied to arte() and so stops with the art, however that ends.
    Fx::tocar(jogo_, sk["fxPesFrames"], *pes(),
              {.ms = PES_MS,
               .enquanto = [this] { return arte(); },
               .segue = pes,
               .camada = CamadaDeFx::CHAO,
               .escala = ESCALA});
    jogo_.buffs->icone(jogo_.jogador->centro() - Vec2(0, ALTURA * alto + 30), "invisibilidade", {},
                       "Invisibilidade");
}

void Furtividade::aparecer() {
    if (!escondido()) return;
    ate_ = 0;
    // Does nothing for a mere escape, which is why ate_ and the marks are also cleared here.
    fim_da_arte();
    esquecer();
}

void Furtividade::revelar(std::string_view) { aparecer(); }

void Furtividade::fim_da_arte() {
    // Taking arte_ down first lets the ending run only once per art. The skill is moved out before
    // it is cleared, as its pictures are still needed below.
    if (!std::exchange(arte_, false)) return;
    const Valor sk = std::exchange(habilidade_, Valor());
    ate_ = 0;
    esquecer();
    jogo_.buffs->tirar_buff("invisibilidade");
    const auto nele = [this]() -> std::optional<Vec2> { return jogo_.jogador->posicao - Vec2(0, FUMACA); };
    Fx::tocar(jogo_, sk["fxApareceFrames"], *nele(),
              {.segue = nele, .camada = CamadaDeFx::FRENTE, .escala = ESCALA});
    if (const auto p = jogo_.buffs->passiva_ativa("defesaSombras"))
        jogo_.buffs->talent_buff("defesa", p["ms"]);
    if (const auto p = jogo_.buffs->passiva_ativa("grandeEntrada")) {
        const Vec2 eu = jogo_.jogador->centro();
        // Walks over a copy, so the loop holds even if stunning changes the list of monsters.
        for (const Alvo& m : std::vector(jogo_.monstros->mobs))
            if (m && !m->caido() && !m->passivo() && m->pos.distancia(eu) <= p["raioM"] * METRO)
                jogo_.habilidades->atordoar(m, p["atordMs"], {.estrelas = p.valor()["estrelas"]});
    }
}

// --- the ambush: all of his own that lands in the frame of the first hit ---

double Furtividade::tocaia() {
    if (!arte()) return 1;
    // The first blow lines up the reveal; the art stays on until the timer runs, so later blows of
    // the same frame get the bonus too. A cilada of 0.5 turns 100 raw into 150.
    if (!std::exchange(revelando_, true))
        depois(0, [this] {
            revelando_ = false;
            revelar("atacou");
        });
    return 1 + estado().stats()["cilada"].real();
}
double Furtividade::mult_golpe(const Alvo&, double raw, const Golpe&) { return raw * tocaia(); }
double Furtividade::mult_sem_desvio(const Alvo&, double raw) { return raw * tocaia(); }

void Furtividade::ao_apanhar() {
    // A hit alone does not give him away: some monster must have noticed him, though not
    // necessarily the one that struck.
    const auto viu = [](const Alvo& m) { return m && m->estados[Estado::Descoberto] > 0; };
    if (escondido() && std::ranges::any_of(jogo_.monstros->mobs, viu)) revelar("levou dano");
}

// --- every frame ---

void Furtividade::ao_quadro(double) {
    const double agora = JS::agora();
    // arte_ still set after ate_ has passed means that the time ran out without anybody calling
    // aparecer.
    if (arte_ && !escondido()) fim_da_arte();
    if (arte()) notar(agora);
    desbotar(agora);
}

// The server rolls for its own monsters; those of this client are asked here.
void Furtividade::notar(double agora) {
    if (agora < notam_em_) return;
    const Valor& i = habilidade_["invis"];
    notam_em_ = agora + JS::ou(i["descobreCadaMs"], 1000.0);
    const Vec2 eu = jogo_.jogador->centro();
    for (const Alvo& m : jogo_.monstros->mobs) {
        // Those that already noticed him need no second roll, and frightened ones do not look.
        if (!m || m->servidor() || m->passivo() || m->estados[Estado::Descoberto] || m->estados[Estado::Medo])
            continue;
        if (m->pos.distancia(eu) > JS::ou(i["descobreRaioM"], 3.0) * METRO ||
            sorte()() >= i["descobreChance"].real(0.1))
            continue;
        m->estados.por(Estado::Descoberto, Estados::SEM_FIM);
        jogo_.buffs->icone(m->cabeca() - Vec2(0, 22), "descoberto", {}, "Descobriu você");
    }
}

void Furtividade::desbotar(double agora) const {
    Ator* a = jogo_.jogador->ator;
    if (!a || desde_ <= 0) return;
    const double vulto = habilidade_["fxAlphaInvisivel"].real(VULTO);
    // Fades in a straight line from 1 to vulto: with 0.35, after 200 of 400 ms it is 1 - 0.65 *
    // 0.5 = 0.675.
    const double alvo = escondido() ? 1 - (1 - vulto) * std::min(1.0, (agora - desde_) / DESBOTA_MS) : 1;
    // Once he is back at exactly 1, which the min below ensures, his opacity is left to others.
    if (!escondido() && a->opacidade == 1) return;
    // Coming out is seen at once, but not as a jump.
    a->opacidade = escondido() ? alvo : std::min(1.0, a->opacidade + 0.08);
}
