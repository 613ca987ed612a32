/*
 * Runs the called beast on top of Companheiro: each frame sets its speed and pace, then hands over
 * to the base class, and a blow works out its damage from his stats when it lands. Boosts are kept
 * as end times, so they lapse by themselves. A special blow waits in proximo_golpe_, where null
 * means none; while it waits the beast charges, and the next blow that lands spends it.
 */
#include "cliente/jogo/classes/arqueiro/espirito.h"

#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/habilidades/buffs_jogo.h"
#include "cliente/jogo/habilidades/fx.h"
#include "cliente/jogo/habilidades/habilidades_cliente.h"
#include "cliente/jogo/jogo.h"
#include "comum/medidas.h"

namespace {}  // namespace

// The order matters: the base reads u and tipo_ before they are moved into the members, and
// do_tipo_ needs both members already in place.
Espirito::Espirito(Jogo& jogo_, Uso u, std::string tipo_, Vec2 onde, double dura_ms)
    : Companheiro(jogo_, {.figura = u.bloco()["pets"][tipo_]["char"].texto(),
                          .onde = onde,
                          .dura_ms = dura_ms,
                          .vel = u["velM"] * METRO,
                          .alcance = u["alcanceM"] * METRO,
                          .busca = u["buscaM"] * METRO,
                          .cada_ms = u["cadMs"],
                          .grupo_ve = true}),
      tipo(std::move(tipo_)),
      u_(std::move(u)),
      do_tipo_(u_.bloco()["pets"][tipo]),
      cada_ms_(como.cada_ms),
      surgiu_em_(JS::agora()) {}

void Espirito::avancar(const Alvo& m, const Valor& golpe, const Valor& estrelas) {
    alvo = m;
    // A null blow becomes an empty one, because null here means that nothing waits. An empty one
    // still goes through especial, with a damage factor of 1.
    proximo_golpe_ = golpe.nulo() ? dic() : golpe;
    estrelas_ = estrelas;
    ja();
}

void Espirito::enfurecer(double ms, double dano, double cadencia, double mais) {
    furia_ate_ = JS::agora() + ms;
    furia_ = dano, furia_cadencia_ = cadencia;
    // Added at each call, so its life grows every time, while the fury itself just gets a new end.
    como.dura_ms += mais;
}
void Espirito::correr(double ms) { corre_ate_ = JS::agora() + ms; }
void Espirito::fortalecer(double ms) { forte_ate_ = JS::agora() + ms; }

void Espirito::ao_quadro(double dt) {
    const double agora = JS::agora(), idade = agora - surgiu_em_;
    // Unseen for 200 ms, half visible at 450 and at its full 0.92 from 660. Skipped when it is
    // leaving, so as not to undo the fade-out.
    if (!indo && ator_) ator_->opacidade = std::clamp((idade - 200) / 500, 0.0, 0.92);
    // Until then the base class gets no frame, so the beast does not hunt while it appears.
    if (idade < u_["apareceMs"]) return;
    const bool corre = corre_ate_ > agora;
    como.vel = !proximo_golpe_.nulo() ? u_["cargaVelM"] * METRO : u_["velM"] * METRO * (corre ? 1.3 : 1);
    // Worked out afresh from the first value, so boosts do not pile up from frame to frame: 1200
    // ms while running with a fury factor of 0.5 gives 500.
    como.cada_ms = cada_ms_ / (corre ? 1.2 : 1) * (furia_ate_ > agora ? furia_cadencia_ : 1);
    Companheiro::ao_quadro(dt);
}

void Espirito::golpear(const Alvo& m) {
    depois(0.2, [this, m] {
        // The blow lands later than it starts, so the beast may be leaving or the prey may have
        // fallen meanwhile. A waiting special is then kept for the next blow.
        if (indo || !m || m->caido()) return;
        const double agora = JS::agora();
        const Valor st = estado().stats();
        const auto animal = u_.talento("instintoAnimal");
        // The talent adds to the stat only while the beast is young: 0.1 and 0.2 make a factor of
        // 1.3.
        const double instinto =
            st["instinto"].real() + (agora - surgiu_em_ < animal["ms"] ? animal["valor"] : 0);
        double raw = st["atq"].real() * u_["danoFrac"] * JS::ou(do_tipo_["dano"], 1.0) * (1 + instinto) *
                     jogo.buffs->forca_mult();
        if (forte_ate_ > agora) raw *= 1.1;
        if (furia_ate_ > agora) raw *= furia_;
        if (!proximo_golpe_.nulo()) return especial(m, raw);
        if (tipo == "lobo")
            Fx::tocar(jogo, Fx::nomes(u_.sk["fxGarraFrames"]), m->meio(),
                      {.ms = 45, .vira = m->pos.x < pos.x});
        jogo.combate->hit_mob(m, raw, {.clone = true, .pet = true});
    });
}

void Espirito::especial(const Alvo& m, double raw) {
    // Taken out before any hit, so that it is spent once.
    const Valor g = std::exchange(proximo_golpe_, Valor());
    // Stretches the root, the stun and the slowing, not the damage: 2000 ms at 1.5 become 3000.
    const double segura = u_.talento("ataqueSelvagem") ? JS::ou(do_tipo_["selvagem"]["mult"], 1.5) : 1;
    raw *= JS::ou(g["danoMult"], 1.0);
    Fx::tocar(jogo, Fx::nomes(u_.sk["fxGarraFrames"]), m->meio(), {.ms = 45, .escala = 1.3});
    if (tipo == "lobo" && segura > 1)
        jogo.buffs->aplicar(m, Estado::Corrosao, JS::ou(do_tipo_["selvagem"]["corrosaoMs"], 3000.0));
    if (const double ms = g["raizMs"].real(); ms > 0) jogo.buffs->aplicar(m, Estado::Enraizado, ms * segura);
    if (const double ms = g["atordMs"].real(); ms > 0)
        jogo.habilidades->atordoar(m, ms * segura, {.estrelas = estrelas_});
    // Walks a copy of the list, since hits may change the real one. The main target is slowed here
    // too, but its damage comes last, because distances are measured from it.
    if (const double raio = g["raioM"].real() * METRO; raio > 0)
        for (const Alvo& outro : std::vector(jogo.monstros->mobs)) {
            if (!outro || outro->caido() || outro->passivo() || outro->pos.distancia(m->pos) > raio) continue;
            if (const double ms = g["lentoMs"].real(); ms > 0)
                outro->estados.por(Estado::Desaceleracao, ms * segura);
            if (outro != m) jogo.combate->hit_mob(outro, raw, {.clone = true, .pet = true});
        }
    jogo.combate->hit_mob(m, raw, {.clone = true, .pet = true});
}

void Espirito::sumir(double ms) {
    if (!indo) Fx::tocar(jogo, Fx::nomes(u_.sk["fxSomeFrames"]), pos - Vec2(0, 14), {.ms = 60});
    Companheiro::sumir(ms);
}
