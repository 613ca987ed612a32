/*
 * Paints the eight northern landmarks pixel by pixel and lists them in one table. A painter makes
 * its own Quadro, draws from back to front so that later calls cover earlier ones, sets the foot
 * point pe near the end and returns the picture by value. The frame number, where it is used,
 * moves single parts, while the rest comes from constants. The painters share no state and sit in
 * an unnamed namespace, so callers reach them through the table.
 */
#include <array>
#include <cmath>

#include "ferramentas/arte_mundo/arte/coisas.h"
#include "ferramentas/arte_mundo/arte/marcos.h"
#include "ferramentas/arte_mundo/arte/moldes.h"
#include "ferramentas/arte_mundo/arte/partes.h"
#include "ferramentas/arte_mundo/arte/pedras.h"
#include "ferramentas/arte_mundo/arte/plantas.h"
#include "ferramentas/base/sorteio.h"

namespace arte {

namespace {

constexpr double PI = 3.141592653589793;

// The dark right and bottom edges go on after the light ones and win the two shared corners, so
// the beam looks lit from the upper left. Rivets follow the longer side from offset 3 in steps of
// 7: the beam of 86 by 11 gets twelve, at offsets 3 to 80 in row 5.
void viga_de_ferro(Quadro& p, int x, int y, int w, int h) {
    p.caixa(x, y, w, h, ink3), p.caixa(x, y, w, 1, ink5), p.caixa(x, y, 1, h, ink5),
        p.caixa(x + w - 1, y, 1, h, ink1), p.caixa(x, y + h - 1, w, 1, ink1);
    for (int k = 3; k < std::max(w, h) - 2; k += 7)
        p.ponto(x + (w > h ? k : w / 2), y + (w > h ? h / 2 : k), ink6);
}

// A steam press of three storeys that seals travellers, papers and the snow.
Quadro carimbo(int quadro) {
    Quadro p(96, 132);
    // Four phases of the stroke: up, coming down, lowest, going up again. The rod grows by desce
    // and the head moves by it, so the two stay joined: both meet at row 50 + desce. quadro picks
    // the element and must not be negative.
    const int f = 124, desce = std::array{0, 10, 26, 10}[quadro % 4];
    viga_de_ferro(p, 8, 12, 9, f - 12), viga_de_ferro(p, 77, 12, 9, f - 12), viga_de_ferro(p, 4, 6, 86, 11),
        viga_de_ferro(p, 8, 38, 78, 6);
    p.caixa(4, 3, 86, 4, snow5), p.caixa(4, 3, 86, 1, snow2), p.caixa(17, 36, 60, 2, snow5);
    p.caixa(20, 0, 14, 12, ink2), p.caixa(20, 0, 4, 12, ink4), p.caixa(18, 0, 18, 3, ink4);  // the chimney
    p.caixa(42, 16, 10, 34 + desce, gold3), p.caixa(42, 16, 3, 34 + desce, gold5),
        p.caixa(50, 16, 2, 34 + desce, gold1);
    for (int y = 18; y < 46 + desce; y += 5) p.caixa(42, y, 10, 1, gold2);
    const int y = 50 + desce;
    p.caixa(26, y, 42, 12, ember2), p.caixa(26, y, 42, 2, ember4), p.caixa(26, y, 3, 12, ember3),
        p.caixa(64, y, 4, 12, ember1), p.caixa(23, y + 12, 48, 7, ink4), p.caixa(23, y + 12, 48, 1, ink6),
        p.caixa(23, y + 18, 48, 1, ink1);
    p.caixa(14, f - 19, 66, 19, stone3), p.caixa(14, f - 19, 66, 2, snow5),
        p.caixa(14, f - 17, 3, 17, stone4), p.caixa(76, f - 17, 4, 17, stone1),
        p.caixa(10, f - 5, 74, 5, stone4), p.caixa(10, f - 1, 74, 1, stone1);
    p.caixa(28, f - 21, 38, 3, sand5), p.caixa(28, f - 19, 38, 1, sand2);
    if (quadro == 3 || quadro == 0) p.elipse(47, f - 20.5, 9, 1.2, rose3);  // sealed
    for (int k = 0; k < 5; ++k) {
        // s is how far a puff has risen, 0 to 17, and the puff swells with it. Puff 1 in frame 2
        // gives (7 + 10) % 18 = 17: its centre is at row 17 and its half width about 5.8.
        const int s = (k * 7 + quadro * 5) % 18;
        p.elipse(84 + (k % 3) * 3, 34 - s, 3 + s / 6., 2.4 + s / 8., snow4),
            p.elipse(83 + (k % 3) * 3, 33 - s, 2, 1.6, snow5);
    }
    p.elipse(17, 58, 6, 6, ink1), p.elipse(17, 58, 5, 5, sand5), p.linha(17, 58, 17, 55, ink1),
        p.linha(17, 58, 17 + quadro, 59, rose3);
    p.pe = {48, f};
    p.parede = Parede{8, 78};
    return p;
}

// Where the great bridge begins: a gatehouse in which somebody lives and washes, and a bar that only coins lift.
Quadro pedagio(int) {
    Quadro p(152, 176);
    // f is row 194, below the 176 rows of the picture, and serves just as a level to measure from.
    // Houses and towers stand on f - 39, row 155, so a change to pe moves the whole building.
    const int pe = 168, f = pe + 26;  // the houses stand 39 above it
    for (int y = f - 36; y < pe; ++y)
        for (int x = 0; x < 152; ++x) {
            // Upright joints come every 11 columns and move on by 5 with each course of six rows,
            // so that they do not line up: row 160 is in course 26 and has its first at x = 2, row
            // 163 is in course 27 and has it at x = 8. Columns 65 to 86 are steps, with a joint
            // every fourth row.
            const bool degraus = x > 64 && x < 87,
                       fenda = degraus ? y % 4 == 0 : y % 6 == 0 || (x + y / 6 * 5) % 11 == 0;
            p.ponto(x, y, fenda ? stone1 : degraus ? stone5 : stone3);
        }
    p.caixa(0, f - 39, 152, 5, stone4), p.caixa(0, f - 39, 152, 2, snow5), p.caixa(0, f - 34, 152, 1, stone1);
    auto casa = [&](int x, int w, int h, int s, bool acesa) {
        muro(p, x, f - 39 - h, w, h, Muro::pedra_escura, s);
        empena(p, x + w / 2, w / 2, f - 39 - h, Povo::vyrthen, s, {0, 10, -1});
        for (int k = x + 5; k < x + w - 8; k += 12) janela(p, k, f - 35 - h, Povo::vyrthen, acesa, {.h = 10});
    };
    casa(4, 34, 28, 2, true), casa(114, 34, 26, 5, true);
    // The room over the gate, on an arch between the towers.
    const int sala = f - 126;
    muro(p, 56, sala, 40, 30, Muro::pedra_escura, 3);
    empena(p, 76, 22, sala, Povo::vyrthen, 3, {0, 16, -1});
    // The underside of the arch is a parabola about x = 75.5: the stone hangs down nine rows at x
    // = 60 and x = 91, and a single row at the crown.
    for (int x = 60; x < 92; ++x)
        for (int y = sala + 30; y < sala + 30 + (x - 75.5) * (x - 75.5) / 28; ++y)
            p.ponto(x, y, y % 5 ? stone2 : stone1);
    janela(p, 62, sala + 9, Povo::vyrthen, true, {.h = 12}),
        janela(p, 81, sala + 9, Povo::vyrthen, true, {.h = 12});
    p.elipse(76, sala - 5, 5, 5, gold1), p.elipse(76, sala - 5, 4, 4, gold4),
        p.caixa(75, sala - 8, 2, 6, gold2);
    // The towers come after the room because they cover four columns at each of its ends, which
    // hides the joint. Their 95 rows from f - 134 end on f - 39.
    for (int x : {42, 92}) {
        muro(p, x, f - 134, 18, 95, Muro::pedra_escura, x);
        cone(p, x + 9, f - 134, 12, 24, Povo::vyrthen, x), lanterna(p, x + 7, f - 62);
        estandarte(p, x + 5, f - 112, x < 76 ? SEA : ROSE, 26);
    }
    // The washing line sags by five rows, from f - 89 at x = 60 to f - 84 in the middle. The
    // clothes hang from f - 83, one row under its lowest point.
    for (int x = 60; x < 92; ++x) p.ponto(x, f - 84 - (x - 76) * (x - 76) / 50, sand4);
    for (auto [x, c] : {std::pair{63, rose3}, {70, sea4}, {77, gold4}, {84, violet4}})
        p.caixa(x, f - 83, 5, 8, c), p.caixa(x + 4, f - 83, 1, 8, static_cast<Cor>(c - 1));
    for (int k = 0; k < 36; ++k)
        p.caixa(58 + k, f - 50 - k / 12, 1, 5, k / 5 % 2 ? rose3 : snow5);  // the bar
    p.caixa(54, f - 52, 7, 13, ink3), p.caixa(54, f - 52, 7, 1, ink5);
    p.pe = {76, pe};
    return p;
}

// A ring in which the snow falls black, as if somebody had struck the place out.
Quadro clareira_rasurada(int quadro) {
    Quadro p(160, 84);
    Sorteio r(7);
    for (int y = 0; y < 84; ++y)
        for (int x = 0; x < 160; ++x) {
            // u and v map the picture to a unit circle, and the two sine terms shift d by at most
            // .08 depending on the angle, which makes the rims ragged. Between .86 and .98 three
            // pixels in five are set, so the ring frays out into the ground.
            const double u = (x - 79.5) / 78, v = (y - 41.5) / 40, a = std::atan2(v, u),
                         d = std::sqrt(u * u + v * v) + .05 * std::sin(a * 7) + .03 * std::sin(a * 13 + 2);
            if (d < .86)
                p.ponto(x, y, d < .3 ? ink1 : d < .62 ? ink2 : ink3);
            else if (d < .98 && (x * 7 + y * 3) % 5 < 3)
                p.ponto(x, y, ink4);
        }
    for (int k = 0; k < 5; ++k)  // the strokes of a pen
        for (int x = 22 + k * 4; x < 138 - k * 6; ++x) {
            const int y = 20 + k * 11 + static_cast<int>(3 * std::sin(x * .16 + k));
            p.caixa(x, y, 1, 2, ink0), p.ponto(x, y - 1, ink4);
        }
    for (int k = 0; k < 34; ++k) {
        // The fixed seed and the fixed order of draws give a flake the same column in each frame;
        // only its row changes. It sinks four rows a frame and comes back in at the top: from row
        // 76 to (76 + 4) % 78 = 2.
        const int x = r.inteiro(20, 138), y = (r.inteiro(2, 76) + quadro * 4) % 78;
        p.caixa(x, y, 2, 2, ink0), p.ponto(x, y, ink6);
    }
    p.pe = {80, 42};
    return p;
}

// A tower of glass with every page of the trial in it.
Quadro arquivo(int quadro) {
    Quadro p(96, 176);
    const int cx = 47, f = 168;
    torre_conica(p, cx, f, 14, 38, 34, [](double u, int y, int x) {
        return STONE[(u < -.6 ? 4 : u < .4 ? 3 : 1) - ((x + 60) % 9 == 0 && y < 11)];
    });
    p.caixa(cx - 37, f - 16, 75, 3, snow5), p.caixa(cx - 37, f - 13, 75, 1, snow2);
    torre_conica(p, cx, f - 15, 118, 29, 17, [&](double u, int y, int x) {
        // A storey has 17 rows: two of gold floor, then the books, with glass above them. The
        // order of the tests decides what lies in front, so floors and uprights cut through the
        // books.
        const int andar = y % 17;
        if (andar == 0) return gold4;
        if (andar == 1) return gold2;
        if (std::abs(std::fmod(std::abs(u) + .001, .5)) < .05) return ink4;
        // The pixels of one book, within three columns of a storey, share this number, which sets
        // colour and height without a random draw. For x = 5 and y = 20 it is 15 * 7 + 13 = 118,
        // remainder 3: rose3, reaching up to row 9 of the storey. Adding 40 to x keeps / and % on
        // non-negative values down to x = -40.
        const uint32_t livro = static_cast<uint32_t>((x + 40) / 3 * 7 + y / 17 * 13);
        const bool estante = andar < 12 && (x + 40) % 3 != 2 && andar < 7 + static_cast<int>(livro % 5);
        const Cor papel = std::array<Cor, 5>{sand5, sand4, snow4, rose3, sand5}[livro % 5];
        if (estante) return u > .55 ? mais_escura(papel) : papel;
        return u < -.6 ? sea6 : u < -.1 ? sea5 : u < .55 ? sea4 : sea3;
    });
    for (int k = 0; k < 40; ++k)
        p.ponto(cx - 24 + k / 5, f - 24 - k * 2, snow5),
            p.ponto(cx - 23 + k / 5, f - 25 - k * 2, snow5);  // the sky on the glass
    p.caixa(cx - 19, f - 136, 39, 4, gold3), p.caixa(cx - 19, f - 136, 39, 1, gold5),
        p.caixa(cx - 19, f - 133, 39, 1, gold1);
    cone(p, cx, f - 135, 20, 24, Povo::vyrthen, 2);
    porta(p, cx - 6, f, Povo::vyrthen, 22);
    lanterna(p, cx - 15, f - 12), lanterna(p, cx + 12, f - 12);
    for (int k = 0; k < 6; ++k) {  // pages that got away
        const int x = 4 + (k * 37 + quadro * 5) % 86, y = 30 + (k * 29 + quadro * 4) % 96;
        if (std::abs(x - cx) < 28) continue;
        p.caixa(x, y, 4, 3, snow5), p.caixa(x + 1, y + 1, 2, 1, snow2);
    }
    p.brilhos.push_back({cx, f - 70, 40});
    p.pe = {cx, f};
    p.parede = Parede{cx - 37, 75};
    return p;
}

// The lake where the world takes a breath: a comma of stone stands at its edge.
Quadro virgula(int) {
    Quadro p(54, 72);
    Mascara m = p.mascara_vazia();
    m.elipse(27, 22, 17, 17);
    for (int y = 22; y < 62; ++y) {
        // k grows from 0 to almost 1 down the tail, and both edges swing left with its square. Row
        // 22 spans 27 to 44, where it meets the right edge of the head; row 42 spans 26 to 38 and
        // row 61 spans 14 to 20.
        const double k = (y - 22) / 40.;
        const int dir = 44 - static_cast<int>(26 * k * k),
                  esq = 27 + static_cast<int>(10 * k) - static_cast<int>(24 * k * k);
        for (int x = std::min(esq, dir); x <= dir; ++x) m.por(x, y);
    }
    m.cada([&](int x, int y) {
        const int luz = x + y;
        // The bright rim goes to pixels whose neighbour two to the left and one up is outside the
        // stone, which is why the whole mask is built first. The dark border is written afterwards
        // and wins where both apply.
        p.ponto(x, y, !m(x - 2, y - 1) ? stone6 : luz < 38 ? stone5 : luz < 62 ? stone4 : stone3);
        if (m.borda_escura(x, y)) p.ponto(x, y, stone1);
    });
    for (int x = 12; x < 42; ++x) {
        const int y = 22 - static_cast<int>(std::sqrt(std::max(0., 17. * 17 - (x - 27.) * (x - 27.))));
        p.caixa(x, y - 1, 1, 4 + (x * 3) % 3, snow5), p.ponto(x, y - 1, snow2),
            p.ponto(x, y + 3 + (x * 3) % 3, snow3);
    }
    p.caixa(6, 60, 34, 6, stone3), p.caixa(6, 60, 34, 2, snow5), p.caixa(6, 65, 34, 1, stone1),
        p.caixa(12, 63, 20, 1, stone1);
    p.pe = {25, 64};
    p.sombra = {4, 0, 22, 5};
    return p;
}

// Whoever appealed and stayed to wait: a queue of people in the ice, tickets in hand.
Quadro fila_congelada(int) {
    Quadro p(176, 62);
    for (int k = 0; k < 8; ++k) {
        const int x = 4 + k * 19, h = 30 + (k * 7) % 6, y = 52 - h;
        p.caixa(x, y + 3, 17, h - 2, snow3), p.caixa(x + 2, y, 12, 3, snow3),
            p.caixa(x + 1, y + 2, 15, 2, snow3);  // the block of ice
        const Escala roupa = std::array<Escala, 5>{SEA, VIOLET, INK, TEAL, SEA}[k % 5];
        p.caixa(x + 5, y + 6, 7, 7, snow2), p.caixa(x + 4, y + 5, 9, 3, roupa[2]),
            p.caixa(x + 3, y + 14, 11, 13, roupa[3]), p.caixa(x + 3, y + 14, 2, 13, snow2);
        p.caixa(x + 5, y + 27, 3, 5, snow1), p.caixa(x + 9, y + 27, 3, 5, snow1), p.ponto(x + 6, y + 9, ink1),
            p.ponto(x + 10, y + 9, ink1);
        p.caixa(x + 12, y + 18, 4, 5, sand5), p.caixa(x + 13, y + 20, 2, 1, rose3);
        // The glints are painted after the person, which puts the figure inside the ice instead of
        // in front of it.
        p.caixa(x, y + 3, 2, h - 2, snow5), p.caixa(x + 2, y, 9, 1, snow5),
            p.linha(x + 4, y + 20, x + 9, y + 6, snow5), p.linha(x + 3, y + 26, x + 5, y + 21, snow4),
            p.caixa(x + 16, y + 4, 1, h - 4, snow1);
        p.caixa(x - 1, 51, 19, 2, snow4);
    }
    p.caixa(158, 16, 15, 36, wood2), p.caixa(158, 16, 2, 36, wood4), p.caixa(156, 12, 19, 5, wood4),
        p.caixa(156, 10, 19, 3, snow5), p.caixa(161, 20, 9, 12, ink0), p.caixa(161, 24, 9, 2, wood5),
        p.caixa(161, 35, 9, 5, sand5), p.caixa(162, 37, 7, 1, rose3);  // the counter: closed
    p.pe = {88, 52};
    p.sombra = {3, 0, 86, 4};
    return p;
}

// Seven clocks, each striking the hour of a debt.
Quadro casa_dos_relogios(int quadro) {
    Quadro p(150, 134);
    const int x = 10, f = 126, w = 128;
    muro(p, x, f - 52, w, 52, Muro::pedra_escura, 7);
    telhado(p, x, w, f - 52, Povo::vyrthen, 4);
    for (int k : {x + 4, x + w - 40}) {
        muro(p, k, f - 52, 36, 52, Muro::pedra_escura, k);
        empena(p, k + 18, 18, f - 52, Povo::vyrthen, k, {0, 10, 5});
    }
    auto relogio = [&](int cx, int cy, double r, int hora) {
        p.elipse(cx, cy, r + 2, r + 2, gold1), p.elipse(cx, cy, r + 1, r + 1, gold4),
            p.elipse(cx, cy, r, r, sand5), p.elipse(cx + 1, cy + 1, r - 1.4, r - 1.4, sand4);
        for (int k = 0; k < 4; ++k)
            p.ponto(cx + static_cast<int>(std::nearbyint(std::cos(k * PI / 2) * (r - 1))),
                    cy + static_cast<int>(std::nearbyint(std::sin(k * PI / 2) * (r - 1))), ink1);
        // Angles count in twelfths of a turn from three o'clock, clockwise because rows grow
        // downwards. hora = 3 in frame 1 gives 16 twelfths, the same as 120 degrees, which points
        // to seven. The red hand depends on hora alone and stands still.
        const double a = (hora * 5 + quadro) * PI / 6;
        p.linha(cx, cy, cx + std::cos(a) * (r - 2), cy + std::sin(a) * (r - 2), ink1),
            p.linha(cx, cy, cx + std::cos(hora * 2.1) * (r - 4), cy + std::sin(hora * 2.1) * (r - 4), rose2);
        p.ponto(cx, cy, gold3);
    };
    const int meio = x + w / 2;
    muro(p, meio - 13, f - 96, 26, 96, Muro::pedra_escura, 9);  // the clock tower
    p.caixa(meio - 15, f - 98, 30, 4, stone4), p.caixa(meio - 15, f - 98, 30, 1, snow5);
    cone(p, meio, f - 97, 17, 26, Povo::vyrthen, 3);
    relogio(meio, f - 80, 9, 1), relogio(x + 22, f - 62, 6, 2), relogio(x + w - 22, f - 62, 6, 3);
    relogio(meio - 22, f - 38, 5, 4), relogio(meio + 22, f - 38, 5, 5), relogio(meio, f - 50, 6, 6),
        relogio(x + w - 8, f - 16, 4, 7);
    for (int k : {x + 10, x + 25, x + w - 34, x + w - 19})
        janela(p, k, f - 44, Povo::vyrthen, true, {.h = 12}), janela(p, k, f - 20, Povo::vyrthen, k % 2 == 0);
    porta(p, meio - 6, f, Povo::vyrthen, 24);
    lanterna(p, meio - 18, f - 19), lanterna(p, meio + 13, f - 19);
    p.pe = {x + w / 2, f};
    p.parede = Parede{x, w};
    return p;
}

// The judge's chair at the top of the world. Nobody sits in it.
Quadro banco_vazio(int) {
    Quadro p(92, 104);
    const int f = 96;
    for (int k = 0; k < 6; ++k)
        p.caixa(4 + k * 6, f - 6 - k * 6, 84 - k * 12, 6, stone3),
            p.caixa(4 + k * 6, f - 6 - k * 6, 84 - k * 12, 2, snow5),
            p.caixa(4 + k * 6, f - 1 - k * 6, 84 - k * 12, 1, stone1),
            p.caixa(82 - k * 6, f - 4 - k * 6, 6, 3, stone1);
    // Six steps of six rows make the 36; the chair is measured from here, so a change to the
    // stairs has to be repeated in this number.
    const int y = f - 36;
    p.caixa(31, y - 52, 30, 52, wood2), p.caixa(31, y - 52, 3, 52, wood4), p.caixa(58, y - 52, 3, 52, wood1),
        p.caixa(35, y - 46, 22, 34, rose2), p.caixa(35, y - 46, 4, 34, rose3),
        p.caixa(53, y - 46, 4, 34, rose1);
    for (int k : {41, 46, 51})
        for (int j = y - 40; j < y - 14; j += 8) p.ponto(k, j, gold4), p.ponto(k, j + 1, rose0);
    p.poligono({{29, y - 51.}, {46, y - 62.}, {63, y - 51.}}, wood3),
        p.linha(29, y - 51, 46, y - 62, wood5, 2), p.elipse(46, y - 54, 3, 3, gold3),
        p.ponto(45, y - 55, gold5);
    p.caixa(27, y - 12, 38, 12, wood3), p.caixa(27, y - 12, 38, 2, rose3), p.caixa(27, y - 1, 38, 1, wood1),
        p.caixa(25, y - 22, 6, 22, wood3), p.caixa(25, y - 22, 6, 2, wood5),
        p.caixa(61, y - 22, 6, 22, wood2), p.caixa(61, y - 22, 6, 2, wood5);
    p.caixa(33, y - 14, 26, 3, snow5), p.caixa(33, y - 12, 26, 1, snow3), p.caixa(24, y - 24, 8, 3, snow5),
        p.caixa(60, y - 24, 8, 3, snow5), p.caixa(42, y - 64, 9, 2, snow5);
    p.linha(66, y - 4, 74, y + 2, wood4, 2), p.caixa(72, y - 1, 6, 6, wood3),
        p.caixa(72, y - 1, 6, 1, wood5);  // the gavel fell down
    p.pe = {46, f};
    p.sombra = {5, -3, 44, 7};
    return p;
}

}  // namespace

// The table is built on the first call and lives until the program ends, so the reference stays
// valid. Its fifth value is above 1 just in the rows whose painter uses the frame number.
const std::vector<Marco>& marcos_do_norte() {
    static const std::vector<Marco> todos = {
        {"VYR_45", 5, 2, carimbo, 4, 2.5, 60},          {"VYR_46", 9, 2, pedagio, 1, 5, 130},
        {"VYR_47", 0, 1, clareira_rasurada, 4, 3},      {"VYR_48", 2, 1, virgula},
        {"VYR_49", 5, 3, arquivo, 4, 2, 180},           {"VYR_50", 10, 1, fila_congelada},
        {"VYR_51", 8, 4, casa_dos_relogios, 2, 1, 160}, {"VYR_52", 5, 2, banco_vazio},
    };
    return todos;
}

}  // namespace arte
