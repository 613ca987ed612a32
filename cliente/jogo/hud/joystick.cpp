/*
 * Turns a finger or the mouse into a direction of length 0 to 1 and gives it to the hero. A press
 * takes the stick, each movement works out the direction anew, and release, loss of focus or
 * hiding sets it back to zero. `dedo_` says who holds the stick, and as long as it is taken other
 * fingers are left alone. A press that may have been meant for the world is remembered until the
 * finger moves, and is sent on as a click if it never did.
 */
#include "cliente/jogo/hud/joystick.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/config_jogo.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/hud/cliques.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/trava_toque.h"
#include "cliente/jogo/jogo.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"

using namespace kit;

namespace {

constexpr double LADO = 150;
// Stands in `dedo_` like the number of a finger; -1 there means that nobody holds the stick.
constexpr int RATO = 99;      // instead of a finger
constexpr double BEIRA = 12;  // the knob's middle stays so far inside the rim

Valor area_livre() { return dados().obter("game")["camera"]["joystickArea"]; }
// At rest the stick is faint only where it can float; with the free area switched off it stays
// fully visible.
double parado() { return area_livre()["ativo"].logico(true) ? JS::ou(area_livre()["alphaParado"], 0.45) : 1; }

}  // namespace

Joystick::Joystick(Hud& hud) : hud_(hud) {
    dedo_livre = true;
    ponteiro = Ponteiro::Passa;
}

// The setting adds 0 to 100 percent: 50 makes 225, and anything above 100 stays at 300.
double Joystick::lado() { return LADO * (1 + std::clamp(JS::ou(config().s["joyTam"], 0), 0.0, 100.0) / 100); }

// One saved coordinate is enough to keep the stick in its place.
bool Joystick::fixo() const {
    return !area_livre()["ativo"].logico(true) || hud_.trava->livre() || JS::v(config().s["hudJoyX"]) ||
           JS::v(config().s["hudJoyY"]);
}

Vec2 Joystick::na_raiz(Vec2 tela) const { return hud_.raiz->para_local(tela); }

// Whether a finger that comes down there takes the stick.
bool Joystick::comeca(Vec2 ponto, Vec2 na_tela) {
    // A press on the stick itself takes it where it stands, even if it is fixed, and does not make
    // it float.
    if (Ret(posicao, tamanho()).contem(ponto)) return true;
    const Vec2 tela = hud_.tela();
    // On an interface of 1280 by 720 the defaults leave the part up to x 512 and from y 129.6
    // downwards. Anything that lies under the finger there keeps the press.
    const Valor area = area_livre();
    if (fixo() || ponto.x > tela.x * JS::ou(area["largura"], 0.4) ||
        ponto.y < tela.y * JS::ou(area["topoLivre"], 0.18) || palco().sob(na_tela))
        return false;
    flutua_ = true;
    // The middle goes under the finger but the stick stays 4 units from the left and lower edges.
    // With a width of 150, a finger at x 50 puts the left side at 4 and the middle at 79, so the
    // hero starts walking left at once.
    posicao = {std::max(4.0, ponto.x - tamanho().x / 2),
               std::min(tela.y - 4 - tamanho().y, ponto.y - tamanho().y / 2)};
    return true;
}

void Joystick::ao_evento_cru(Evento& e) {
    if (!visivel_na_cena() || hud_.trava->livre()) return;
    using T = Evento::Tipo;
    if (e.tipo == T::Toque && e.baixo && e.dedo == 0) engolir_ = false;  // it may have been hidden meanwhile
    if (e.tipo == T::Toque && e.baixo && dedo_ < 0) {
        if (!comeca(na_raiz(e.pos), e.pos)) return;
        pegar(e.dedo, na_raiz(e.pos));
        // A window may lie over it: a tap is meant for that.
        const Visual* sob = palco().sob(e.pos);
        // A press on the bare resting stick is not remembered, so tapping it sends no click to the
        // world.
        if (flutua_ || (sob && !sob->esta_em(*hud_.raiz))) aperto_.emplace(e.pos, laco().agora());
        // The stage can make mouse events from finger 0. They have to be swallowed, or walking
        // would click as well.
        engolir_ = e.dedo == 0 && palco().toque_vira_mouse;
    } else if (e.tipo == T::Arrasto && e.dedo == dedo_) {
        // Beyond this trembling the finger is steering, and lifting it must no longer count as a
        // press.
        if (aperto_ && e.pos.distancia(aperto_->first) > Cliques::TREME_PX) aperto_.reset();
        mover(na_raiz(e.pos));
    } else if (e.tipo == T::Toque && !e.baixo && e.dedo == dedo_) {
        // Has to come before `terminar`, which forgets the press.
        devolver();
        terminar();
    } else if (e.tipo == T::Foco && !e.baixo && (dedo_ >= 0 || !vetor_.nulo())) {
        // Without focus the lifting of the finger may never be reported, and the hero would walk
        // on.
        terminar();
    } else if (engolir_ && e.vem_do_dedo) {
        // The release is swallowed too, and with it the swallowing ends.
        if (e.soltou()) engolir_ = false;
        e.consumir();
    }
}

void Joystick::ao_ponteiro(Evento& e) {
    // Mouse events that come from a finger were dealt with in `ao_evento_cru`; here they would
    // take the stick a second time.
    if (e.vem_do_dedo || hud_.trava->livre()) return;
    const Vec2 ponto = na_raiz(e.pos);
    if (e.clicou() && dedo_ < 0)
        pegar(RATO, ponto);
    else if (e.tipo == Evento::Tipo::Movimento && dedo_ == RATO)
        mover(ponto);
    else if (e.soltou() && dedo_ == RATO)
        terminar();
    else
        return;
    // Reached only when the stick has used the event; the others stay for whoever else wants them.
    e.consumir();
}

void Joystick::pegar(int dedo, Vec2 ponto) {
    dedo_ = dedo;
    opacidade = 1;
    // A press off the middle steers at once, without waiting for a movement.
    mover(ponto);
}

void Joystick::mover(Vec2 ponto) {
    const double alcance = tamanho().x / 2 - BEIRA;
    Vec2 d = ponto - (posicao + tamanho() / 2);
    if (d.comprimento() > alcance) {
        // A floating stick is dragged along by what the finger is too far. At a width of 150 the
        // reach is 63: a finger 83 away pulls the stick 20 after it, and turning back takes effect
        // immediately.
        if (flutua_ && area_livre()["acompanha"].logico(true))
            posicao += d.normal() * (d.comprimento() - alcance);
        d = d.limitado(alcance);
    }
    por_vetor(d / alcance);
}

void Joystick::por_vetor(Vec2 v) {
    // The own copy feeds the drawing and `vetor()`, and exists even without a hero.
    vetor_ = v;
    if (hud_.jogo.jogador) hud_.jogo.jogador->joystick = v;
}

// The world gets the press that the stick had taken for the beginning of a way.
void Joystick::devolver() {
    if (!aperto_) return;
    // A short press becomes a left click, a longer one a right click. Both halves are sent at the
    // point where the finger came down.
    const bool toque = laco().agora() - aperto_->second < Cliques::TOQUE_MS;
    for (const bool baixo : {true, false})
        palco().enviar(Evento::do_botao(aperto_->first, baixo, toque ? Mouse::Esquerdo : Mouse::Direito));
}

void Joystick::terminar() {
    aperto_.reset();
    dedo_ = -1;
    por_vetor({});
    // Only a stick that floated has left its place. The mark is already cleared when `aplicar`
    // runs, so `flutua()` answers false there.
    if (std::exchange(flutua_, false)) hud_.trava->aplicar();
    opacidade = parado();
}

void Joystick::ao_quadro(double) {
    // A hidden stick steers nobody.
    if (dedo_ >= 0 && !visivel_na_cena()) terminar();
}

void Joystick::desenhar(Pintor& p) {
    const double r = tamanho().x / 2;
    const Vec2 meio = tamanho() / 2;
    p.disco(meio, r - 1, BRANCO.com_alfa(0.08), FILL.com_alfa(0.45));
    p.anel(meio, r - 2, BORDA.com_alfa(0.6), 4);
    p.anel(meio, r - 2, METAL.com_alfa(0.8), 2);
    for (int i = 0; i < 4; ++i) {
        // Four arrowheads point right, down, left and up, each with its tip 9 units inside the
        // rim.
        const Vec2 para = Vec2::do_angulo(i * PI / 2), ponta = meio + para * (r - 9),
                   lado = para.ao_lado() * 5;
        p.poligono({ponta, ponta - para * 6 + lado, ponta - para * 6 - lado}, METAL.com_alfa(0.8));
    }
    // At full tilt the knob moves 0.6 of the radius, 45 units at a width of 150, which is less
    // than the 63 that the finger travels.
    desenhar_redonda(p, meio + vetor_ * (r - 30 * r / (LADO / 2)), r * 0.42, dedo_ >= 0 ? OURO : METAL,
                     dedo_ >= 0);
}
