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
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/masmorras/regras_masmorras.h"
#include "ferramentas/galeria/cenas/aventura.h"
#include "ferramentas/galeria/cenas/mestre.h"
#include "ferramentas/medir_lutas/luta.h"

namespace {

constexpr double FOLGA = 10, PENSA_S = 0.4;  // so long he takes to see what is new
constexpr double PASSO_PX = 48, LONGE_PX = 150, PAREDE_PX = 40, PERTO_PX = 220;
constexpr double BEBE_COM = 0.5, ENTRE_POCOES_S = 3.2;
constexpr int RUMOS = 16, HABILIDADES = 5;

}  // namespace

Duelo::Duelo(Robo& robo) : robo_(robo), jogo_(Aventura(robo).jogo()) {}

// He is never quite still: shots fly to where he was. Out of dangers first; then as far from it as his weapon
// reaches, round it.
Vec2 Duelo::rumo(Vec2 chefe, const Ret& sala) {
    const auto* perigos = jogo_.mundo->achar<Perigos>("Perigos");
    const Vec2 eu = jogo_.jogador->posicao;
    if (!perigos) return {};
    if (perigos->doi(eu, FOLGA))
        for (double longe = 24; longe < 500; longe += 24)
            for (int i = 0; i < RUMOS; ++i)
                if (const Vec2 v = Vec2::do_angulo(i * 2 * PI / RUMOS);
                    sala.contem(eu + v * longe) && !perigos->doi(eu + v * longe, FOLGA))
                    return v;
    const double d = eu.distancia(chefe);
    if (!jogo_.outros->mais_perto(chefe, d, [](const Outro& o) { return o.vida > 0; }).empty() &&
        d < PERTO_PX)
        return {};  // it is after somebody else
    Vec2 melhor;
    double nota = -1e9;
    for (int i = 0; i < RUMOS; ++i) {
        const Vec2 v = Vec2::do_angulo(i * 2 * PI / RUMOS), la = eu + v * PASSO_PX;
        if (!sala.contem(la) || perigos->doi(la, FOLGA)) continue;
        const double volta = v.escalar((eu - chefe).normal().ao_lado()) * lado_,
                     n = volta * 40 - std::abs(la.distancia(chefe) - LONGE_PX);
        if (n > nota) nota = n, melhor = v;
    }
    if (melhor.escalar((eu - chefe).normal().ao_lado()) * lado_ < 0) lado_ = -lado_;
    return melhor;
}

void Duelo::lutar(double segundos, bool foge) {
    Alvo chefe;
    for (const Alvo& m : jogo_.monstros->mobs)
        if (m && m->boss && !m->srv.nulo()) chefe = m;
    if (!chefe) throw RoboPerdido("no boss is here");
    const Valor def = dados().obter("masmorras")["masmorras"][std::string_view(jogo_.cena().mapa).substr(5)],
                &a = def["arena"];
    const auto [x, y] = RegrasMasmorras::origem(def["id"].vista());
    const Ret sala = Ret(x + a["x0"].real(), y + a["y0"].real(), a["x1"].real() - a["x0"].real(),
                         a["y1"].real() - a["y0"].real())
                         .crescido(-PAREDE_PX);
    const double de = palco().tempo(), vida_dele = chefe->hp;
    double perdeu = 0, antes = estado().character["hp"].real();
    Vec2 indo;
    double pensou = 0, bebeu = 0;
    int vez = 0;
    while (palco().tempo() - de < segundos && chefe && !chefe->caido() && !jogo_.vida->morto) {
        if (foge && palco().tempo() - pensou > PENSA_S)
            pensou = palco().tempo(), indo = rumo(chefe->pos, sala);
        jogo_.jogador->joystick = indo;
        if (++vez % 12 == 0) {
            jogo_.combate->tocar_monstro(chefe);
            jogo_.habilidades->usar(vez / 12 % HABILIDADES);
            jogo_.habilidades->largar_mira();
        }
        const Valor& ch = estado().character;
        const Valor cheio = estado().stats();
        const bool ferido = ch["hp"].real() < BEBE_COM * cheio["maxHp"].real(1),
                   seco = ch["mana"].real() < BEBE_COM * cheio["maxMana"].real(1);
        if (foge && (ferido || seco) && palco().tempo() - bebeu > ENTRE_POCOES_S)
            robo_.tecla(ferido ? "Q" : "E"), bebeu = palco().tempo();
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
    if (jogo_.vida->morto == foge)
        throw RoboPerdido(foge ? "he heeded all, and fell" : "he stood there, and lives");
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
