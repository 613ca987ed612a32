/*
 * Asks for a path over the map from the monster to just above the hero's feet, given the reach of
 * its weapon, with blocked ground and open water closed to it, and keeps the verdict with the
 * monster for half a second.
 */
#include "cliente/jogo/monstros/revide_visto.h"

#include "cliente/jogador/jogador.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/mundo.h"
#include "comum/js.h"
#include "comum/regras/monstros/armas_de_monstro.h"

namespace {

constexpr double LEMBRA_MS = 500;
constexpr Vec2 ONDE_O_VEEM{0, -5};  // above his feet

struct Revide {
    double visto_em = 0;
    bool sim = true;
};

}  // namespace

bool revida(Jogo& jogo, const Alvo& m) {
    // These count as able to answer without a look at the map.
    if (!m->servidor() || m->passivo() || jogo.cena().tipo != Cena::Tipo::Mundo) return true;
    auto& ja = m->lembrar<Revide>();
    const double agora = JS::agora();
    if (agora - ja.visto_em > LEMBRA_MS) {
        Mapa& mapa = jogo.mundo->mapa;
        const auto pode = [&](double x, double y) { return !mapa.bloqueado(x, y) && !mapa.agua_aberta(x, y); };
        ja = {agora, ArmasDeMonstro::caminho(m->pos, jogo.jogador->posicao + ONDE_O_VEEM,
                                             ArmasDeMonstro::alcance(m->t), pode)
                         .has_value()};
    }
    return ja.sim;
}
