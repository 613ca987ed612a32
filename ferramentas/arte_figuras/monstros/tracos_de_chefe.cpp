/*
 * Draws faces, headgear, cloaks, wings and weapon trails on a Solido and works out where a swung
 * weapon is. The view decides which parts show, and eyes, weapon and trails also follow m.ato(),
 * read afresh in each call. A caller takes the weapon's place from brandir and asks
 * atras_da_cabeca whether to draw it before the head. golpe_de_cima and estocada then add the
 * trails, and draw nothing until golpe reaches 0.8.
 */
#include "ferramentas/arte_figuras/monstros/tracos_de_chefe.h"

#include <cmath>

namespace {

void olho(Solido& m, double x, double y, double raio, Tinta branco, Tinta brilho, Tinta palpebra) {
    const Ato a = m.ato();
    const double k = m.frente() && x < 0 ? -raio : raio;  // away from the nose
    // An eye shut in pain or death is two strokes that meet on the nose side and spread outwards.
    // The early return leaves out the glow as well.
    if (a.dor + a.morte > 0) {
        for (double d : {-0.8, 0.8})
            m.membro({x - k * 0.9, y}, {x + k * 0.9, y + d * raio}, 0.6, 0.6, palpebra, {.sombra = false});
        return;
    }
    m.face(x, y, raio, raio, branco, {.tom = 4});
    // Drawing back for a blow widens the glow: with raio 5 it grows from 2.75 to 4.25. In profile
    // it shifts towards -x, where the face looks.
    m.brilho(x + (m.perfil() ? -raio * 0.3 : 0), y + raio * 0.15, raio * (a.recuo > 0 ? 0.85 : 0.55), brilho);
    m.membro({x - k * 1.1, y - raio * 0.4}, {x + k * 1.2, y - raio * 1.3}, 0.9, 0.7, palpebra,
             {.sombra = false});
}

}  // namespace

Vetor adiante(Vetor de, double rumo, double quanto) {
    const double a = rumo * VOLTA / 360;
    return {de.x + std::cos(a) * quanto, de.y + std::sin(a) * quanto};
}

std::vector<double> lados(const Solido& m, double de_perfil) {
    return m.frente() ? std::vector<double>{-1, 1} : std::vector<double>{de_perfil};
}

void olhos(Solido& m, double longe, double de_perfil, double y, double raio, Tinta branco, Tinta brilho,
           Tinta palpebra) {
    if (m.costas()) return;
    if (m.frente()) olho(m, -longe, y, raio, branco, brilho, palpebra);
    olho(m, m.frente() ? longe : de_perfil, y, raio, branco, brilho, palpebra);
}

void boca(Solido& m, double x, double y, double largura, double altura, int dentes) {
    if (m.costas()) return;
    m.ovo(x, y, largura, altura, "ink", {.n = 2.6, .tom = 0, .brilho = false});
    for (int i = 0; i < dentes; ++i) {
        // Spreads the teeth evenly around x: with largura 8 and two teeth, dx is -3 and 3 and each
        // is 5.6 wide, which leaves a small gap. With dentes 0 the loop never runs, so nothing is
        // divided by zero.
        const double dx = largura * 1.5 * ((i + 0.5) / dentes - 0.5);
        tira(m, x + dx, {largura * 0.7 / dentes, y - altura * 0.85}, {0, y - altura * 0.85 + 5}, "snow",
             {.tom = 5, .sombra = false});
    }
}

void tira(Solido& m, double x, Vetor topo, Vetor base, Tinta cor, Solido::DaParte como) {
    // topo and base are not points: their x is a half width and their y a height. A base of half
    // width 0 gives a triangle, as for the teeth in boca.
    m.placa({{x - topo.x, topo.y}, {x + topo.x, topo.y}, {x + base.x, base.y}, {x - base.x, base.y}}, cor,
            como);
}

void coroa(Solido& m, double x, double y, double largura, Tinta cor, Tinta pedra) {
    const double a = largura * 0.8;
    // y is the lower edge. With largura 10, a is 8: the side points stand at x -11.5 and 11.5, 8
    // up, and the middle one 10.4 up.
    m.placa({{x - largura, y},
             {x - largura * 1.15, y - a},
             {x - largura * 0.5, y - a * 0.5},
             {x, y - a * 1.3},
             {x + largura * 0.5, y - a * 0.5},
             {x + largura * 1.15, y - a},
             {x + largura, y}},
            cor, {.tom = 4});
    if (!m.costas()) m.ovo(x, y - a * 0.45, 1.5, 1.7, pedra, {.tom = 4});
}

void cartola(Solido& m, double x, double y, double altura, Tinta fita) {
    tira(m, x, {12.4, y - 2.4}, {12.4, y}, "ink", {.tom = 2});
    tira(m, x, {8.6, y - altura}, {7.4, y - 2}, "ink", {.tom = 3});
    tira(m, x, {7.7, y - 5.6}, {7.4, y - 2}, fita, {.tom = 4});
}

void manto(Solido& m, double ombro, double largura, double barra, Tinta cor) {
    // A ragged hem that stays on the ground.
    std::vector<Vetor> pontos = {
        {-largura * 0.5, ombro}, {largura * 0.5, ombro}, {largura * 0.85, ombro * 0.5}};
    // Nine hem points from barra to -barra, in steps of a quarter of barra. Even ones hang at
    // -0.6, odd ones at -4, so both ends are low. Going right to left keeps the outline from
    // crossing itself.
    for (int i = 0; i <= 8; ++i) pontos.push_back({barra - i * barra / 4, i % 2 ? -4.0 : -0.6});
    pontos.push_back({-largura * 0.85, ombro * 0.5});
    m.placa(pontos, cor);
}

void asas(Solido& m, const std::vector<Vetor>& pontos, const std::vector<size_t>& costelas, Tinta cor) {
    m.placas(pontos, cor);
    // costelas holds indices into pontos, used without a range check, so each has to be below
    // pontos.size(). A rib stops at 95% of its corner's x, inside the skin.
    for (size_t i : costelas)
        for (double k : {-1.0, 1.0})
            m.membro({k * 5, -36}, {k * pontos[i].x * 0.95, pontos[i].y + 1}, 0.7, 0.5, cor,
                     {.tom = 2, .sombra = false});
}

void cristal(Solido& m, Vetor pe, double rumo, double longo, double meio, Tinta cor) {
    const Vetor ponta = adiante(pe, rumo, longo), nuca = adiante(pe, rumo, longo * 0.72);
    for (double lado : {rumo - 90, rumo + 90}) {
        const Vetor para_fora = adiante({}, lado, 1);
        m.placa({pe, adiante(pe, lado, meio), adiante(nuca, lado, meio), ponta}, cor,
                {.tom = para_fora.x * 0.55 + para_fora.y * 0.8 < 0 ? 5 : 3});
    }
}

void poca(Solido& m, double largura, Tinta cor) {
    m.ovo(0, -1, largura, largura * 0.17, cor, {.tom = 4, .sombra = false, .brilho = false});
    m.ovo(-largura * 0.1, -1.8, largura * 0.7, largura * 0.09, cor,
          {.tom = 5, .sombra = false, .brilho = false});
}

void Punho::bloco(Solido& m, double de, double ate, double meio, Tinta cor, int tom) const {
    // Corners are given along and across the weapon, so the block turns with it. With the hand at
    // (0, 0), rumo 0, de 10, ate 16 and meio 4, it covers x 10 to 16 and y -4 to 4.
    m.placa({ao_lado(de, -meio), ao_lado(de, meio), ao_lado(ate, meio), ao_lado(ate, -meio)}, cor,
            {.tom = tom});
}

Punho brandir(Solido& m, Punho parado) {
    const Ato a = m.ato();
    const Punho acima = m.frente() ? Punho{{-20, -54}, -60} : Punho{{8, -55}, -35};
    // -256 points the same way as 104, but blending from -60 down to it swings the weapon over the
    // top, through -90 and -180; 104 would take it round through 0.
    Punho abaixo = m.frente() ? Punho{{-11, -17}, -256} : Punho{{-21, -24}, -205};
    if (m.costas()) abaixo = {{-16, -44}, -95};  // in front of him is far away
    return {a.entre(parado.mao, acima.mao, abaixo.mao), a.entre(parado.rumo, acima.rumo, abaixo.rumo)};
}

bool atras_da_cabeca(Solido& m) {
    const Ato a = m.ato();
    // From behind, the far side of the head is where the blow lands, so golpe decides there
    // instead of recuo.
    return m.costas() ? a.golpe > 0.3 : a.recuo > (m.frente() ? 0.8 : 0.5);
}

void golpe_de_cima(Solido& m, Tinta cor) {
    const double golpe = m.ato().golpe;
    if (golpe < 0.8) return;
    const bool fim = golpe < 1;
    const double grosso = fim ? 4 : 9;
    // costas() has to be asked first, since frente() is true from behind as well. Below a full
    // golpe the arc is shorter and thinner: from the front 107 degrees instead of 157.
    if (m.costas())
        m.rastro(-9, -32, 50, fim ? 190 : 130, 262, grosso, cor);
    else if (m.frente())
        m.rastro(-9, -32, 50, fim ? 205 : 255, 98, grosso, cor);
    else
        m.rastro(-4, -32, 50, fim ? 205 : 275, 150, grosso, cor);
}

void estocada(Solido& m, double x) {
    const double golpe = m.ato().golpe, grosso = golpe < 1 ? 2.4 : 4.6;
    if (golpe < 0.8) return;
    // Two arcs of radius 58 around centres 67 to either side bow towards each other and leave 9
    // free on each side of x. From behind, rumo = -1 turns them upside down.
    const double y = m.costas() ? -72 : -4, rumo = m.costas() ? -1 : 1;
    m.rastro(x - 67, y, 58, -38 * rumo, 21 * rumo, grosso);
    m.rastro(x + 67, y, 58, 180 + 38 * rumo, 180 - 21 * rumo, grosso);
}
