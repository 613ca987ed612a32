/*
 * Draws a cut of the world map fitted round the hero's tile and a list of places, and turns a
 * press near a place into a signal with its id. mapa() works out centre and scale anew from the
 * places and the control's size; drawing, hit test and loading of the land all go through it, so
 * they agree on where a place lies. The painted land belongs to a Terra kept in the state of the
 * windows, and each frame asks it for a little more.
 */
#include "cliente/jogo/mapa/rumo.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "cliente/jogo/janelas/janelas.h"
#include "cliente/ui/kit.h"
#include "motor/palco/pintor.h"

using namespace kit;

namespace {
constexpr Cor MAR = "#16285a";  // as the painting ends
// Between the outermost place and the edge. A few alone stand further in, with their names.
constexpr double BEIRA = 11, DE_POUCOS = 64;
constexpr size_t POUCOS = 3;
constexpr double TOQUE_PX = 8;
}  // namespace

Rumo::Rumo(JanelasHud& janelas, Vec2 aqui, std::vector<Lugar> lugares, std::string escolhido)
    : janelas_(janelas),
      terra_(janelas.estado<Terra>()),
      aqui_(aqui),
      lugares_(std::move(lugares)),
      escolhido_(std::move(escolhido)) {
    ponteiro = Ponteiro::Para;
    // The owner is janelas and not this control: Terra is kept there and wants an owner that lives
    // as long as itself.
    terra_.preparar(janelas);
}

// As near as all of them can be seen at once.
NoMapa Rumo::mapa() const {
    Vec2 de = aqui_, ate = aqui_;
    for (const Lugar& l : lugares_) {
        de = {std::min(de.x, l.tile.x), std::min(de.y, l.tile.y)};
        ate = {std::max(ate.x, l.tile.x), std::max(ate.y, l.tile.y)};
    }
    const double beira = lugares_.size() <= POUCOS ? DE_POUCOS : BEIRA;
    const Vec2 t = tamanho(), quer = ate - de, cabe = t - Vec2(beira, beira) * 2, mundo = terra_.tamanho();
    // In a panel of 400 by 300 with five places spread over 600 by 200 tiles, 378 by 278 pixels
    // are free, so it is min(0.63, 1.39) = 0.63 pixels per tile. The 1.0 keeps a single spot from
    // dividing by zero.
    double ppt =
        std::clamp(std::min(cabe.x / std::max(1.0, quer.x), cabe.y / std::max(1.0, quer.y)), 0.05, 1.0);
    // A little nearer, if that leaves no empty edge.
    if (const double cheio = std::max(t.x / mundo.x, t.y / mundo.y); cheio > ppt && cheio < ppt * 1.15)
        ppt = cheio;
    Vec2 meio = (de + ate) / 2;
    const Vec2 meia = t / ppt / 2;
    // Keeps the view inside the world. If the view is wider than the world both limits fall
    // together on its middle: half a view of 600 in a world of 1000 gives 500 and 500.
    const auto prender = [](double v, double metade, double tudo) {
        return std::clamp(v, std::min(metade, tudo / 2), std::max(tudo - metade, tudo / 2));
    };
    meio = {prender(meio.x, meia.x, mundo.x), prender(meio.y, meia.y, mundo.y)};
    return {.centro = meio, .ppt = ppt, .meio = t / 2};
}

const Rumo::Lugar* Rumo::em(Vec2 ponto) const {
    const Lugar* qual = nullptr;
    const NoMapa m = mapa();
    for (const Lugar& l : lugares_)
        if (!qual || m(l.tile).distancia(ponto) < m(qual->tile).distancia(ponto)) qual = &l;
    return qual && m(qual->tile).distancia(ponto) <= 22 ? qual : nullptr;
}

void Rumo::ao_ponteiro(Evento& e) {
    Controle::ao_ponteiro(e);
    const Lugar* l = e.consumido() ? nullptr : em(e.local);
    // Each press sets this anew, so one beside all places also forgets an earlier one. The
    // position is the one in the window, which still shows the movement when the content scrolls
    // along under the finger.
    if (e.clicou()) apertou_ = l ? std::optional(e.pos) : std::nullopt;
    if (!l || !apertou_) return;
    // A finger that moves there scrolls the window.
    if (e.soltou() && std::exchange(apertou_, {})->distancia(e.pos) <= TOQUE_PX)
        escolheu.emitir(std::string(l->id));
}

void Rumo::ao_quadro(double dt) {
    t_ += dt;
    terra_.trazer_pintura(janelas_, mapa(), area());
}

void Rumo::desenhar(Pintor& p) {
    const NoMapa m = mapa();
    p.ret(area(), MAR);
    terra_.desenhar(p, m);
    const Vec2 eu = m(aqui_);
    const Lugar* para = nullptr;
    const auto escrever_nome = [&](const Lugar& l) {
        const Vec2 la = m(l.tile);
        // The inner max keeps the limits in order when the panel is narrower than 140 pixels.
        marcas::escrito(p, l.nome,
                        {std::clamp(la.x, 70.0, std::max(70.0, tamanho().x - 70)),
                         la.y > tamanho().y - 40 ? la.y - 22 : la.y + 21},
                        14);
    };
    for (const Lugar& l : lugares_) {
        if (l.id == escolhido_) {
            para = &l;
            continue;
        }
        p.disco(m(l.tile), 5.5, BORDA);
        p.disco(m(l.tile), 4, l.cor);
        if (lugares_.size() <= POUCOS) escrever_nome(l);
    }
    if (para) {
        // A quadratic curve whose middle point is lifted by a quarter of the distance, at most 46
        // pixels: 100 apart lifts it by 25.
        const Vec2 la = m(para->tile),
                   alto = (eu + la) / 2 - Vec2(0, std::min(46.0, eu.distancia(la) * 0.25));
        std::vector<Vec2> arco;
        for (int i = 0; i <= 24; ++i) {
            const double k = i / 24.0;
            arco.push_back(eu * ((1 - k) * (1 - k)) + alto * (2 * k * (1 - k)) + la * (k * k));
        }
        p.linhas(arco, BORDA.com_alfa(0.7), 6);
        p.linhas(arco, OURO, 3, {.traco = 8, .vao = 6});
        // Something travels along it.
        const double k = std::fmod(t_ * 0.5, 1.0);
        const auto i = static_cast<size_t>(k * 24);
        const Vec2 onde =
            arco[i] + (arco[std::min<size_t>(24, i + 1)] - arco[i]) * (k * 24 - std::floor(k * 24));
        p.disco(onde, 9, OURO.com_alfa(0.6), OURO.com_alfa(0));
        p.disco(onde, 4, BRANCO);
        marcas::alfinete(p, la, OURO, "", 9);
        escrever_nome(*para);
    }
    const double pulso = 0.5 + 0.5 * std::sin(t_ * 4);
    p.disco(eu, 12 + 4 * pulso, CIANO.com_alfa(0.5), CIANO.com_alfa(0));
    p.disco(eu, 7, BORDA);
    p.disco(eu, 5, BRANCO);
    borda_em_degraus(p, area(), 1, BORDA, 2);
}
