#include "ferramentas/galeria/cenas/duelo.h"

#include <cstdio>
#include <cstdlib>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/chefes/chefe_cliente.h"
#include "cliente/jogo/chefes/perigos.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/habilidades/habilidades_cliente.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/mundo.h"
#include "comum/regras/classes/regras_classes.h"
#include "ferramentas/galeria/cenas/aventura.h"
#include "ferramentas/galeria/cenas/mestre.h"
#include "ferramentas/medir_lutas/luta.h"

namespace {

constexpr double FOLGA = 10, PENSA_S = 0.4;  // before he sees what is new on the ground
constexpr int RUMOS = 16, HABILIDADES = 5;

}  // namespace

Duelo::Duelo(Robo& robo) : robo_(robo), jogo_(Aventura(robo).jogo()) {}

Vec2 Duelo::rumo() const {
    const auto* perigos = jogo_.mundo->achar<Perigos>("Perigos");
    const Vec2 eu = jogo_.jogador->posicao;
    if (!perigos) return {};
    if (perigos->mova_se()) return Vec2::do_angulo(palco().tempo() * 2);
    if (!perigos->doi(eu, FOLGA)) return {};
    for (double longe = 24; longe < 500; longe += 24)
        for (int i = 0; i < RUMOS; ++i)
            if (const Vec2 v = Vec2::do_angulo(i * 2 * PI / RUMOS); !perigos->doi(eu + v * longe, FOLGA))
                return v;
    return {};
}

void Duelo::lutar(double segundos, bool foge) {
    Alvo chefe;
    for (const Alvo& m : jogo_.monstros->mobs)
        if (m && m->boss && !m->srv.nulo()) chefe = m;
    if (!chefe) throw RoboPerdido("no boss is here");
    const double de = palco().tempo(), vida_dele = chefe->hp;
    double perdeu = 0, antes = estado().character["hp"].real();
    Vec2 indo;
    double pensou = 0;
    int vez = 0;
    while (palco().tempo() - de < segundos && chefe && !chefe->caido() && !jogo_.vida->morto) {
        if (foge && palco().tempo() - pensou > PENSA_S) pensou = palco().tempo(), indo = rumo();
        if (foge && !indo.nulo() && rumo().nulo()) indo = {};
        jogo_.jogador->joystick = indo;
        if (indo.nulo() && ++vez % 12 == 0) {
            jogo_.combate->tocar_monstro(chefe);
            jogo_.habilidades->usar(vez / 12 % HABILIDADES);
            jogo_.habilidades->largar_mira();
        }
        robo_.quadros(1);
        const double agora = estado().character["hp"].real();
        perdeu += std::max(0.0, antes - agora), antes = agora;
    }
    jogo_.jogador->joystick = {};
    const double t = palco().tempo() - de;
    std::printf(
        "%s after %.0f s: lost %.1f %% of a life a second, dealt %.0f a second (%.0f %% of its life)\n",
        jogo_.vida->morto ? "DEAD" : "alive", t, 100 * perdeu / estado().stats()["maxHp"].real(1) / t,
        (vida_dele - chefe->hp) / t, 100 * (vida_dele - chefe->hp) / chefe->max_hp);
}

Roteiro::Verbos Duelo::verbos(const std::string& servidor) {
    using Oque = Roteiro::Oque;
    const auto s = [](const Oque& o) { return o.empty() ? 60 : std::atof(o[0].c_str()); };
    return {{"duelo", [s](Robo& r, const Oque& o) { Duelo(r).lutar(s(o), true); }},
            {"teimar", [s](Robo& r, const Oque& o) { Duelo(r).lutar(s(o), false); }},
            {"vestir", [servidor](Robo& r, const Oque&) {
                 const Valor& ch = estado().character;
                 const Valor cls = RegrasClasses::cls(ch["classId"].vista()),
                             spec = cls["specializations"][0];
                 Mestre(r, servidor).vestir(Luta::traje(cls, spec, ch["level"].real(1)));
             }}};
}
