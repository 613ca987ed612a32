/*
 * Runs the warlock's helpers: an imp with life of its own that throws fire, and raised skeletons
 * that claw. Movement and choice of target come from Companheiro; when a helper strikes, it calls
 * back a function given by Bruxo, which starts fogo or garra and does the damage. The imp also
 * calls back when it goes, which may set off an explosion, unless a new imp takes its place. Bruxo
 * keeps hold of both kinds, to replace the one and to limit the number of the others.
 */
#include "cliente/jogo/classes/bruxo/servos.h"

#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/atores/texto_flutuante.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/classes/bruxo/bruxo.h"
#include "cliente/som/som.h"
#include "comum/medidas.h"
#include "motor/palco/pintor.h"

namespace {

constexpr const char* DIABRETE = "MOB_DIABRETE_01_v01";
constexpr double GARRA_MS = 220;  // a skeleton's swing

}  // namespace

Diabrete::Diabrete(Jogo& jogo_, Como como_, double vida, Golpear golpe, std::function<void(Vec2)> ao_ir)
    : Servo(jogo_, std::move(como_), std::move(golpe)), hp_(vida), max_(vida), ao_ir_(std::move(ao_ir)) {
    // The drawing holds its own Ref and asks it each time, since the imp may be freed while the
    // life bar is still there.
    const Ref<Diabrete> eu = this;
    Fx::desenho(
        jogo, pos, 0,
        [eu](Pintor& p, double) {
            // No bar while it is unhurt. Below that the filling is a share of 24 px: 30 life out
            // of 120 gives 6.
            if (!eu || eu->hp_ >= eu->max_) return;
            p.ret({-13, -5, 26, 5}, "#1a0f0a");
            p.ret({-12, -4, 24 * std::clamp(eu->hp_ / std::max(1.0, eu->max_), 0.0, 1.0), 3}, "#ff9a4c");
        },
        {.enquanto = [eu] { return eu && !eu->indo; },
         .segue = [eu]() -> std::optional<Vec2> {
             if (!eu) return {};
             return eu->pos - Vec2(0, 44);
         },
         .camada = CamadaDeFx::NOMES});
}

void Diabrete::ferir(double dano) {
    // Harm under 1 is dropped, and one that is already leaving can take no more.
    if (indo || dano < 1) return;
    hp_ -= dano;
    TextoFlutuante::mostrar(*jogo.cena().nomes, pos - Vec2(0, 40), "-" + texto_de_numero(dano), "#ff6b5a");
    // Goes through the same sumir as the end of its time, so ao_ir_ is called for a death too.
    if (hp_ <= 0) sumir();
}

void Diabrete::trocar() {
    // Emptied before sumir, which would call it otherwise; a replaced imp therefore does not
    // explode.
    ao_ir_ = {};
    sumir(150);
}

void Diabrete::sumir(double ms) {
    // indo is set by Companheiro::sumir, so it has to be tested before that call. This way the
    // flame and ao_ir_ come once, even if sumir is called again while it fades.
    if (!indo) {
        Fx::tocar(jogo, Fx::parte("FX_CUSTOM_BRUXO_", "SUMIR_FOGO"), pos - Vec2(0, 14), {.ms = 55});
        if (ao_ir_) ao_ir_(pos);
    }
    Companheiro::sumir(ms);
}

// --- how he gets them ---

Tarefa<void> Bruxo::servo(Uso u) {
    // Behind his back, where it is seen.
    const Vec2 onde = P() + Vec2(jogo.jogador->facing == "left" ? METRO : -METRO, 4);
    conjura(onde, true);
    som().efeito("SFX_PORTAL");
    fx("PORTAL_FOGO", onde, {.ms = 70, .desloca = {0, -14}, .linha = onde.y - 1});
    // A soul makes the service longer, if he has one to spend; with none it lasts durMs.
    const double ms = u["durMs"] + (almas_.gastar(1) > 0 ? u["almaMs"] : 0);
    co_await espera_ms(250);
    if (jogo.vida->morto) co_return;
    // The old imp is sent off only now, after the wait, so it stays if he falls before the new one
    // arrives.
    if (diabrete_) diabrete_->trocar();
    const Companheiro::Como como{.figura = DIABRETE,
                                 .onde = onde,
                                 .dura_ms = ms,
                                 .vel = u["velM"] * METRO,
                                 .alcance = u["alcanceM"] * METRO,
                                 .busca = u["buscaM"] * METRO,
                                 .cada_ms = u["golpeMs"],
                                 .lugar = 1,
                                 .grupo_ve = true};
    // Its life is a share of his: 1000 at most, 0.3 and a talent of 0.2 give 360.
    diabrete_ = &criar<Diabrete>(
        jogo, como, JS::round(st("maxHp") * u["vidaFrac"] * (1 + u.soma("bxServoVida", "valor"))),
        [this, u](const Servo& s, const Alvo& m) { iniciar(fogo(u, s.pos - Vec2(0, 16), m)); },
        [this, u](Vec2 onde_foi) {
            const auto t = u.talento("bxExplode");
            if (!t) return;
            const double raio = t["raioM"] * METRO;
            fx("FOGO_IMPACTO", onde_foi, {.ms = 60, .raio = raio});
            tremer(140, 0.004);
            for (const Alvo& m : vivos(onde_foi, raio))
                bater(u, m, t["fator"], {.cor = "#ffb070", .pet = true});
        });
}

Tarefa<void> Bruxo::fogo(Uso u, Vec2 de, Alvo m) {
    const Voo v{.de = de, .m = m, .vel = 10 * METRO, .parte = "FOGO_VOO", .some = true};
    const Chegada c = co_await voar(v);
    // Fire that does not arrive, or finds its target fallen, does nothing.
    if (!c || !m || m->caido()) co_return;
    fx("FOGO_IMPACTO", c.onde, {.ms = 50});
    bater(u, m, 1, {.cor = "#ffb070", .pet = true});
    if (m && !m->caido()) queimar(m, u["queimaduraN"] + u.soma("bxBrasa", "n"), u["queimaduraMs"]);
}

// Some of those that fall near him get up again, on his side.
void Bruxo::levantar(Vec2 onde) {
    // Those gone or fading are struck off first, so that the limit counts the ones still serving.
    std::erase_if(mortos_, [](const Ref<Esqueleto>& e) { return !e || e->indo; });
    const Valor c = classe()["mortos"];
    const std::string figura = c["char"].texto();
    if (static_cast<double>(mortos_.size()) >= c["max"].real() || !Ator::existe(figura)) return;
    fx("LEVANTAR", onde, {.ms = 70, .desloca = {0, -12}, .linha = onde.y + 1});
    som().efeito("SFX_VOZ_ESQUELETO");
    texto(onde - Vec2(0, 50), "Levantou!", "#d8ccff");
    const Companheiro::Como como{.figura = figura,
                                 .onde = onde,
                                 .dura_ms = c["durMs"].real(),
                                 .vel = c["velM"].real() * METRO,
                                 .alcance = c["alcanceM"].real() * METRO,
                                 .busca = c["buscaM"].real() * METRO,
                                 .cada_ms = c["golpeMs"].real(),
                                 .lugar = 2 + static_cast<int>(mortos_.size()),
                                 .grupo_ve = true};
    mortos_.emplace_back(
        &criar<Esqueleto>(jogo, como, [this, fator = c["fatorMag"].real()](const Servo& s, const Alvo& m) {
            iniciar(garra(&s, m, fator));
        }));
}

// The claw lands after the swing. Ref lets it notice that the skeleton has gone meanwhile, and
// then no blow falls.
Tarefa<void> Bruxo::garra(Ref<const Servo> de, Alvo m, double fator) {
    co_await espera_ms(GARRA_MS);
    if (!de || de->indo || !m || m->caido()) co_return;
    Golpe g{.magico = true, .cor = "#e6dcf6", .pet = true};
    // ao_bater comes first because its factor goes into the blow. The empty first argument says
    // that no skill stands behind it.
    const double mais = ao_bater({}, m, g),
                 dano = jogo.combate->hit_mob(
                     m, st("mag") * fator * HabilidadesCliente::stage_mult(estado().nivel()) * mais, g);
    // What follows a hit is told only of blows that did damage.
    if (dano > 0) acertou({}, m, dano, g);
}
