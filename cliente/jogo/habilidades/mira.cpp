/*
 * Paints the areas of skills on the floor and lets the player aim one with mouse, finger or
 * gamepad. The free functions draw a Mira, which is a cone, a band or a circle, either plain or
 * filling up by a share from 0 to 1. MiraNoChao holds such a Mira: frames and input move it,
 * desenhar shows it, and a click or a lifted finger ends in lancar, which hands the final Mira to
 * the callback and removes the node.
 */
#include "cliente/jogo/habilidades/mira.h"

#include <cmath>

#include "cliente/base/tela.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/hud/controle_pad.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/jogo.h"
#include "motor/palco/palco.h"
#include "motor/palco/pintor.h"

namespace {

constexpr double PERTO_DEMAIS = 6;
constexpr double A_FRENTE = 0.6;  // of its reach: where it waits for a finger
constexpr int LADOS_DO_LEQUE = 28;
constexpr Cor ALCANCA = "#a3cc5e", LONGE = "#f28a83", RASTRO = "#fdf3d6";
constexpr Cor SOMBRA(0.1, 0, 0.03), BRASA = "#ffe3c2";
constexpr double QUASE = 0.75;  // from here on the rim glows: out, now

// Angles grow clockwise on the screen, as y points down: "up" is therefore negative. What is none
// of the three gives 0, to the right.
double angulo_de(const std::string& dir) {
    return dir == "left" ? PI : dir == "up" ? -PI / 2 : dir == "down" ? PI / 2 : 0;
}

// Of a cone or a band, from `perto` to `longe`.
std::vector<Vec2> borda(const Mira& m, double perto, double longe) {
    // The points must run around the shape without crossing. For a cone the near arc goes
    // backwards, from ang + cone to ang - cone, and the far one forwards; cone is half the
    // opening. With perto 0 the near arc shrinks to the tip. A band gives four corners, of which 1
    // and 2 are the far edge; pintar_chao relies on that.
    std::vector<Vec2> r;
    if (m.cone > 0) {
        const auto arco = [&](double raio, double lado) {
            for (int i = 0; i <= LADOS_DO_LEQUE; ++i)
                r.push_back(m.onde +
                            Vec2::do_angulo(m.ang + lado * (2 * m.cone * i / LADOS_DO_LEQUE - m.cone), raio));
        };
        perto > 0 ? arco(perto, -1) : r.push_back(m.onde);
        arco(longe, 1);
        return r;
    }
    const Vec2 frente = Vec2::do_angulo(m.ang), lado = Vec2::do_angulo(m.ang + PI / 2, m.meia),
               de = m.onde + frente * perto, ate = m.onde + frente * longe;
    return {de + lado, ate + lado, ate - lado, de - lado};
}

// longe above 0 marks a cone or a band, otherwise the shape is a circle of raio. The painters
// below choose by the same test.
double alcance_de(const Mira& m) { return m.longe > 0 ? m.longe : m.raio; }

// From `perto` on, as far as `ate`.
void encher(Pintor& p, const Mira& m, double perto, double ate, Cor cor) {
    // Drops slivers, and with them the call for the free middle when livre is 0.
    if (ate < perto + 0.5) return;
    m.longe > 0 ? p.poligono(borda(m, perto, ate), cor) : p.fatia(m.onde, ate, 0, 2 * PI, cor, perto);
}
void contornar(Pintor& p, const Mira& m, double ate, Cor cor, double largura) {
    m.longe > 0 ? p.linhas(borda(m, 0, ate), cor, largura, {.fechada = true, .redonda = true})
                : p.anel(m.onde, ate, cor, largura);
}

// Stripes across, as on a barrier: one sees at once that this is no part of the floor.
void listras(Pintor& p, const Mira& m, Cor cor) {
    constexpr double PASSO = 14;
    const Vec2 eixo = Vec2::do_angulo(-PI / 4);
    // Each stripe is a chord at distance d from the centre, left open where it crosses the free
    // circle. With raio 50 and livre 20, the one at d = -15 becomes two pieces, each from 13.2 to
    // 47.7 off its middle; at d = -29 it misses the free circle and is one line.
    for (double d = -m.raio + PASSO / 2; d < m.raio; d += PASSO) {
        const double fora = std::sqrt(std::max(0.0, m.raio * m.raio - d * d)),
                     dentro = std::sqrt(std::max(0.0, m.livre * m.livre - d * d));
        const Vec2 meio = m.onde + eixo.ao_lado() * d;
        if (dentro <= 0) {
            p.linha(meio - eixo * fora, meio + eixo * fora, cor, 4);
            continue;
        }
        for (const double lado : {-1.0, 1.0})
            p.linha(meio + eixo * (lado * dentro), meio + eixo * (lado * fora), cor, 4);
    }
}

}  // namespace

void pintar_area(Pintor& p, const Mira& m, Cor cor, std::optional<double> cheia) {
    if (cheia) return pintar_chao(p, m, cor, *cheia), pintar_beira(p, m, cor, *cheia);
    const double longe = alcance_de(m);
    m.longe > 0 ? p.poligono(borda(m, 0, longe), cor.com_alfa(0.2))
                : p.disco(m.onde, longe, cor.com_alfa(0.1), cor.com_alfa(0.3));
    contornar(p, m, longe, Cor(0, 0, 0, 0.35), 4);
    contornar(p, m, longe, cor, 2);
}

void pintar_chao(Pintor& p, const Mira& m, Cor cor, double cheia) {
    // The filling starts at the free middle, not at the centre: with livre 20, a reach of 100 and
    // cheia 0.25 it has come to 40.
    const double longe = alcance_de(m), livre = m.livre, ate = misturar(livre, longe, cheia);
    encher(p, m, livre, longe, SOMBRA.com_alfa(0.34));
    encher(p, m, livre, longe, cor.com_alfa(0.14 + 0.16 * cheia));
    if (m.longe <= 0) listras(p, m, cor.com_alfa(0.14));
    encher(p, m, livre, ate, cor.com_alfa(0.42));
    encher(p, m, 0, livre, SALVA.com_alfa(0.22));
    // How far it has come.
    const Cor frente = BRASA.com_alfa(0.85);
    if (m.longe <= 0) return p.anel(m.onde, ate, frente, 1.5);
    if (m.cone > 0) return p.arco(m.onde, ate, m.ang - m.cone, m.ang + m.cone, frente, 1.5);
    const auto faixa = borda(m, 0, ate);
    p.linha(faixa[1], faixa[2], frente, 1.5);
}

void pintar_beira(Pintor& p, const Mira& m, Cor cor, double cheia, double forca) {
    // Three strokes on the same line, each narrower than the one before, so the wider ones stay
    // visible as rims. Drawn in another order, the dark one would cover the rest.
    const auto uma = [&](double ate, Cor esta) {
        contornar(p, m, ate, SOMBRA.com_alfa(0.75 * forca), 7);
        contornar(p, m, ate, esta.apagada(forca), 3.5);
        contornar(p, m, ate, BRASA.com_alfa(0.9 * forca), 1.5);  // on red floors the rest is lost
    };
    // From 0.75 to 1 the sine runs through 15 radians, so the edge flares a little over twice
    // before the end.
    uma(alcance_de(m),
        cheia < QUASE ? cor : misturar(cor, BRASA, 0.5 + 0.5 * std::sin((cheia - QUASE) * 60)));
    if (m.livre > 0) uma(m.livre, SALVA);
}

MiraNoChao::MiraNoChao(Jogo& jogo, Mira m, double alcance, std::function<void(const Mira&)> soltar,
                       std::function<Mira()> setor)
    : jogo_(jogo),
      m_(m),
      alcance_(alcance),
      soltar_(std::move(soltar)),
      setor_(std::move(setor)),
      toque_(em_toque()) {
    nome = "Mira";
    ordem = -1;  // under names and numbers
    apontar_em_frente();
}

void MiraNoChao::apontar_em_frente() {
    const Vec2 eu = jogo_.jogador->centro();
    m_.ang = angulo_de(jogo_.jogador->facing);
    // A circle starts at 0.6 of the reach, 120 ahead of him for a reach of 200; other shapes start
    // at himself and just turn.
    m_.onde = redonda() ? eu + Vec2::do_angulo(m_.ang, alcance_ * A_FRENTE) : eu;
}

void MiraNoChao::apontar(Vec2 onde) {
    if (redonda()) {
        m_.onde = onde;
    } else {
        const Vec2 eu = jogo_.jogador->centro();
        m_.onde = eu;
        // Too close to him the direction would jump with the slightest movement, so the last angle
        // stays.
        if (onde.distancia(eu) > PERTO_DEMAIS) m_.ang = (onde - eu).angulo();
    }
}

bool MiraNoChao::alcanca() const {
    // With a sector given, it alone decides, and it is asked anew each time, since he may have
    // moved.
    return setor_ ? setor_().contem(m_.onde) : m_.onde.distancia(jogo_.jogador->centro()) <= alcance_;
}

void MiraNoChao::lancar() {
    // Freed before the refusal, so the next touch can take up the same aim. A circle without a
    // sector is let go even beyond the reach.
    dedo_ = -1;
    if (setor_ && !alcanca()) return jogo_.negar("A bala não chega aí: escolha dentro do arco.");
    // Casting may begin another aim.
    const auto soltar = std::move(soltar_);
    liberar();
    soltar(m_);
}

void MiraNoChao::ao_quadro(double dt) {
    idade_ += dt;
    const ControlePad* pad = jogo_.hud() ? jogo_.hud()->pad : nullptr;
    // A gamepad without its cursor has nothing to point with, so the aim follows where he looks. A
    // mouse aim follows the pointer; a touch aim stays where the finger put it, except that a
    // direction moves along with him.
    if (pad && pad->na_mao() && !pad->cursor()) return apontar_em_frente();
    if (!toque_) return apontar(palco().para_mundo(palco().ponteiro()));
    if (!redonda()) m_.onde = jogo_.jogador->centro();
}

void MiraNoChao::ao_evento(Evento& e) {
    using T = Evento::Tipo;
    // The first finger down owns the aim until lancar, so a second one can't pull it away.
    if (e.tipo == T::Toque && e.baixo && dedo_ < 0) dedo_ = e.dedo;
    const bool do_dedo = (e.tipo == T::Toque || e.tipo == T::Arrasto) && e.dedo == dedo_;
    const bool clique = e.clicou();
    if (!do_dedo && !clique) return;
    e.consumir();
    // Consumed all the same, but lifting the finger has already cast: going on would do it twice.
    if (clique && e.vem_do_dedo) return;  // the same touch, once more
    apontar(palco().para_mundo(e.pos));
    if (clique || (e.tipo == T::Toque && !e.baixo)) lancar();
}

// --- how it looks ---

void MiraNoChao::desenhar(Pintor& p) { redonda() ? desenhar_area(p) : desenhar_direcao(p); }

void MiraNoChao::desenhar_area(Pintor& p) const {
    const Vec2 eu = jogo_.jogador->centro();
    const Cor cor = alcanca() ? ALCANCA : LONGE;
    constexpr int PARTES = 48;
    if (setor_) pintar_area(p, setor_(), RASTRO);
    // Every second of 48 parts is drawn, giving 24 dashes. With a sector the loop doesn't run, as
    // the sector shows the reach.
    for (int i = 0; i < PARTES && !setor_; i += 2) {  // how far he reaches
        const double de = 2 * PI * i / PARTES, ate = 2 * PI * (i + 1) / PARTES;
        p.arco(eu, alcance_, de, ate, Cor(0, 0, 0, 0.25), 4);
        p.arco(eu, alcance_, de, ate, RASTRO.com_alfa(0.7), 2);
    }
    pintar_area(p, m_, cor);
    // A ring that draws together: here it will strike.
    const double parte = 1 - std::fmod(idade_, 0.9) / 0.9;
    // Shrinks from the full radius to nothing in 0.9 s and grows stronger meanwhile: after 0.45 s
    // it has half the radius and an alpha of 0.3.
    p.anel(m_.onde, m_.raio * parte, cor.com_alfa(0.6 * (1 - parte)), 2);
    for (int i = 0; i < 4; ++i) {
        const Vec2 d = Vec2::do_angulo(i * PI / 2, 1);
        p.linha(m_.onde + d * 3, m_.onde + d * 8, cor, 2);
    }
}

void MiraNoChao::desenhar_direcao(Pintor& p) const {
    const Vec2 de = m_.onde;
    pintar_area(p, m_, ALCANCA);
    // Arrows that run along it.
    const Vec2 frente = Vec2::do_angulo(m_.ang, 1), lado = Vec2::do_angulo(m_.ang + PI / 2, 1);
    constexpr double PASSO = 34;
    // The start moves 60 units a second and wraps at the spacing of 34, so the row seems to run on
    // without end. Arrows fade in over the first 34 units, and the loop stops 6 short because the
    // tip lies 6 ahead of d.
    for (double d = std::fmod(idade_ * 60, PASSO); d < m_.longe - 6; d += PASSO) {
        const Vec2 ponta = de + frente * (d + 6);
        const Cor cor = ALCANCA.com_alfa(0.7 * std::min(1.0, d / PASSO));
        p.linha(ponta, ponta - frente * 6 + lado * 6, cor, 2);
        p.linha(ponta, ponta - frente * 6 - lado * 6, cor, 2);
    }
}
