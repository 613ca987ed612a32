/*
 * Turns harms with a time limit into the chefe_ fields of the hero. The calls only note until when
 * and how strongly; ao_quadro writes the fields anew each frame, so a harm ends by itself when its
 * time is up. A throw is steered by levar until it lands or hits a wall. The veil is a separate
 * figure in the world that reads its own end times.
 */
#include "cliente/jogo/chefes/dominio.h"

#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/mundo.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "motor/palco/pintor.h"

namespace {

constexpr double PERTO_PX = 20, MAIS_RAPIDO = 1440, DA_PAREDE = 4;
constexpr int SOBRE_O_MUNDO = 300;
constexpr double LONGE = 3000;
constexpr Vec2 PEITO(0, 16);

// What he keeps of a push or a pull.
double firmeza() { return 1 - estado().stats()["equilibrio"].real(); }

}  // namespace

// The world beyond his sight. Ink covers all; a nightmare lets shapes through.
class Dominio::Veu : public Visual {
  public:
    explicit Veu(Jogo& jogo) : jogo_(jogo) {
        ordem = SOBRE_O_MUNDO;
        // A clone of its own, so that its radius and centre don't change the material for others.
        material = Material("visao").clonar();
        material.por("centro", Vec2());
        ao_quadro(0);
    }
    double tinta_ate = 0, pesadelo_ate = 0, tinta_px = 0, pesadelo_px = 0;

    void ao_quadro(double) override { posicao = jogo_.jogador->posicao - PEITO; }
    void desenhar(Pintor& p) override {
        const double agora = JS::agora();
        const bool tinta = agora < tinta_ate;
        if (!tinta && agora >= pesadelo_ate) return;
        // Ink goes before nightmare. In the last 500 ms the veil thins while the clear circle
        // widens: with 250 ms left some is 0.5, the radius 1.5 times as large and the ink's alpha
        // 0.485.
        const double resta = (tinta ? tinta_ate : pesadelo_ate) - agora, some = std::min(1.0, resta / 500);
        material.por("raio", (tinta ? tinta_px : pesadelo_px) * (2 - some));
        p.ret(Ret::ao_redor({}, {2 * LONGE, 2 * LONGE}),
              tinta ? Cor("#020617").com_alfa(0.97 * some) : Cor("#1a0b3a").com_alfa(0.72 * some));
    }

  private:
    Jogo& jogo_;
};

Dominio::Dominio(Chefe& c) : c_(c) {}

void Dominio::ao_sair() {
    // The veil hangs in the world and not below this node, so it must be released by hand.
    if (veu_) veu_->liberar();
    if (Jogador* eu = c_.jogo.jogador) {
        eu->chefe_inverte = false, eu->chefe_lento = 1, eu->chefe_forca = {};
        eu->chefe_empurra.reset();
    }
}

double Dominio::passa(double ms) { return ms * (1 - estado().stats()["serenidade"].real()); }

void Dominio::inverter(double ms) { invertido_ate_ = std::max(invertido_ate_, JS::agora() + passa(ms)); }
bool Dominio::invertido() const { return JS::agora() < invertido_ate_; }

// Unlike inverter, a new call replaces the old one even if it is shorter, and serenity doesn't
// help. A parte of 0.3 leaves 0.7 of his speed.
void Dominio::prender_passos(double ms, double parte) { lento_ate_ = JS::agora() + ms, lento_ = parte; }
void Dominio::puxar(double ms, double tiles_por_s) {
    puxa_ate_ = JS::agora() + ms, puxa_ = tiles_por_s * TILE * firmeza();
}

void Dominio::empurrar(double ms, double tiles_por_s, double dano_parede) {
    const Vec2 eu = c_.heroi();
    // The whole way is fixed at the start: 8 tiles a second for 500 ms are 4 tiles, less what he
    // withstands.
    const double longe = tiles_por_s * TILE * ms / 1000 * firmeza();
    empurrao_ = {eu, (eu - c_.onde).normal(), longe, JS::agora(), std::max(1.0, ms), dano_parede};
}

void Dominio::escurecer(double ms, double tiles, bool tinta) {
    if (!veu_) veu_ = c_.jogo.mundo->criar<Veu>(c_.jogo);
    (tinta ? veu_->tinta_ate : veu_->pesadelo_ate) = JS::agora() + passa(ms);
    (tinta ? veu_->tinta_px : veu_->pesadelo_px) = tiles * TILE;
}

void Dominio::ao_quadro(double dt) {
    const double agora = JS::agora();
    Jogador& eu = *c_.jogo.jogador;
    eu.chefe_inverte = invertido();
    eu.chefe_lento = agora < lento_ate_ ? 1 - lento_ : 1;
    const Vec2 ate_ele = c_.onde - eu.posicao;
    // Close to the boss the pull rests, or it would drag him to and fro across that point.
    const bool puxa = agora < puxa_ate_ && ate_ele.comprimento() > PERTO_PX;
    eu.chefe_forca = puxa ? ate_ele.normal() * puxa_ : Vec2();
    if (empurrao_) levar(agora, dt);
}

// Through the air, until he lands or meets a wall.
void Dominio::levar(double agora, double dt) {
    // A copy, since it is still read after the reset below.
    const Empurrao e = *empurrao_;
    Jogador& eu = *c_.jogo.jogador;
    const double k = std::min(1.0, (agora - e.t0) / e.ms);
    const Vec2 p = e.de + e.rumo * (e.longe * k);
    const Ret dentro = c_.arena.crescido(-DA_PAREDE);
    // A bump counts only after a tenth of the time, so one who already leans on something is not
    // stopped at once.
    const bool parede = !c_.arena.contem(p) || (eu.bateu && k > 0.1);
    if (k < 1 && !parede) {
        const Vec2 la(std::clamp(p.x, dentro.x, dentro.direita()), std::clamp(p.y, dentro.y, dentro.baixo()));
        // The speed that brings him to the planned point within this frame, capped; dt is kept
        // from being zero.
        eu.chefe_empurra = ((la - eu.posicao) / std::max(dt, 1e-3)).limitado(MAIS_RAPIDO);
        return;
    }
    empurrao_.reset();
    eu.chefe_empurra.reset();
    // Landing in the open costs nothing.
    if (!parede || e.dano_parede <= 0) return;
    c_.ferir({.mult = e.dano_parede});
    c_.escrever(eu.posicao - Vec2(0, 60), "Bateu na parede!", "#bae6fd");
}
