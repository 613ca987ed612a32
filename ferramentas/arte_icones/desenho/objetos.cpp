// Spoils of beasts, stones, gear and dishes. Every picture takes two colours: the thing's own and an accent.
#include <array>

#include "ferramentas/arte_icones/desenho/itens.h"
#include "ferramentas/arte_icones/desenho/sinais.h"

namespace icones {

// Draws spoils, stones, gear and food, one function to a picture. Repeated parts come from small
// tables of points walked by a loop, whose order is also the order of covering, and the rest are
// single shapes laid from back to front. Many parts overlap on purpose so that a later collar,
// hoop or rim hides a seam, which ties their numbers together. Masks are combined with |, - and &
// before they are drawn, to build a form or to hold marks inside it. One picture also borrows a
// sign from sinais.h and pastes it in before the outline is made.
Tela osso(Tinta a, Tinta b) {
    Tela t;
    t.peca(t.traco({7, 17}, {17, 7}, 2.4), a, 3.6);
    // Two knobs sit around each end of the shaft, (7, 17) and (17, 7), and cover its ends.
    for (const P2 p : {P2{4.6, 16.4}, P2{7.6, 19.4}, P2{16.4, 4.6}, P2{19.4, 7.6}})
        t.peca(t.elipse(p.x, p.y, 3), a, 3.6, BOLA, SEM);
    t.peca(t.poligono({{9, 10.6}, {13.6, 15}, {11.4, 17}, {7, 12.6}}), b, 3);
    return t.contornar();
}

Tela garra(Tinta a, Tinta b) {
    Tela t;
    t.peca(t.elipse(12, 17, 8.4, 5.6), b, 2.4, BOLA);
    // Each entry is x, foot and height. The first, 5, 15, 9, gives a claw from (3, 17) up to its
    // tip at (7.6, 6) and back down to (7, 17). All four share the formula, so they lean the same
    // way.
    for (const auto& [x, y, alto] :
         {std::array{5., 15., 9.}, {10., 13.4, 11.6}, {15., 13.4, 11.}, {19.4, 15.4, 8.}}) {
        const Mascara m = t.poligono({{x - 2, y + 2},
                                      {x - 2, y - alto * 0.4},
                                      {x + 2.6, y - alto},
                                      {x + 2.2, y - alto * 0.3},
                                      {x + 2, y + 2}});
        t.peca(m, a, 3.6);
    }
    return t.contornar();
}

Tela chifre(Tinta a, Tinta b) {
    Tela t;
    const Mascara m = t.elipse(9, 10.4, 11.6, 11) - t.elipse(6, 6, 9.6, 9.4);
    // The difference alone leaves a longer crescent; this keeps the part past the line x + y = 12
    // and right of x = 2.5.
    const Mascara c = m & t.onde([](double x, double y) { return x + y > 12 && x > 2.5; });
    t.peca(c, a, 3.4);
    // The rings travel along the curve: from (8, 24)-(2, 14) for k = 0 to (18.4, 8)-(18, 0.4) for
    // k = 4. They are longer than the horn is thick, and c trims them. The points in 8. and 24.
    // keep the sums double, as an int from a variable is not allowed to narrow inside braces.
    for (int k = 0; k < 5; ++k)
        t.pintar(c & t.traco({8. + k * 2.6, 24. - k * 4}, {2. + k * 4, 14. - k * 3.4}, 0.55), a, 1.6);
    t.peca(t.elipse(5.4, 19, 3.4, 3), b, 3, BOLA);
    return t.contornar();
}

Tela escama(Tinta a, Tinta b) {
    Tela t;
    // The lower scale is last, since its top at 9.6 has to lie over the tips of the upper two,
    // which reach 15.6.
    for (const P2 p : {P2{8, 8}, P2{16, 8}, P2{12, 14.6}}) {
        const Mascara m = t.poligono({{p.x - 5.4, p.y - 5},
                                      {p.x + 5.4, p.y - 5},
                                      {p.x + 5, p.y + 2},
                                      {p.x, p.y + 7.6},
                                      {p.x - 5, p.y + 2}});
        t.peca(m, a, 2.8, BISEL);
        t.pintar(
            t.poligono(
                {{p.x - 3.4, p.y - 3.4}, {p.x + 0.4, p.y - 3.4}, {p.x - 0.6, p.y + 3.6}, {p.x - 3, p.y + 1}}),
            a, 4.6);
        t.pintar(t.elipse(p.x + 1.6, p.y + 1, 1.1), b, 4);
    }
    return t.contornar();
}

Tela concha(Tinta a, Tinta b) {
    Tela t;
    const Mascara m =
        t.elipse(12, 11, 10, 9.4) & (t.acima(14.6) | t.poligono({{3, 14}, {21, 14}, {14, 21}, {10, 21}}));
    // Adding the foot again brings in what the ellipse had cut from it. The result is the dome
    // above 14.6 joined with the whole foot.
    t.peca(m | t.poligono({{3, 14}, {21, 14}, {14, 21}, {10, 21}}), a, 3.4);
    // The ribs fan out from the foot, and the outer ones end lower: k = 0 goes up to (12, 4), k =
    // 3 to (21.6, 8.8). pintada() trims whatever runs past the shell.
    for (int k = -3; k <= 3; ++k)
        t.pintar(t.traco({12 + k * 0.5, 20}, {12 + k * 3.2, 4 + std::abs(k) * 1.6}, 0.5) & t.pintada(), a,
                 1.4);
    t.peca(t.caixa(8.6, 18.6, 15.4, 21.6), b, 3.4);
    return t.contornar();
}

Tela nucleo(Tinta a, Tinta b) {
    Tela t;
    for (int k = 0; k < 6; ++k) {
        // Six spikes stand 60 degrees apart, turned by 0.4 radians so that none points straight
        // along an axis. Each tip is 10 from the centre and the middle of its base is 6, inside
        // the ball of 6.8 that is drawn afterwards.
        const double q = k * M_PI / 3 + 0.4, c = std::cos(q), s = std::sin(q);
        t.peca(t.poligono({{12 + c * 10, 12 + s * 10},
                           {12 + c * 6 - s * 4, 12 + s * 6 + c * 4},
                           {12 + c * 6 + s * 4, 12 + s * 6 - c * 4}}),
               b, s < 0 ? 3.6 : 2.2);
    }
    t.peca(t.elipse(12, 12, 6.8), a, 2.6, BOLA, 1);
    t.pintar(t.elipse(11, 11, 2.2), a, 5);
    return t.contornar();
}

Tela fragmento(Tinta a, Tinta b) {
    Tela t;
    const Mascara m =
        t.poligono({{4, 3}, {15, 2}, {17, 7}, {21, 9}, {18, 13}, {20, 19}, {13, 22}, {10, 18}, {4, 20}});
    t.peca(m, a, 3);
    t.pintar(t.poligono({{5, 4.4}, {14, 3.4}, {15, 6}, {6, 8}}), a, 4.4);
    t.pintar(t.traco({8, 8}, {8, 15}, 0.8) | t.traco({8, 11}, {13, 8}, 0.8) | t.traco({8, 12}, {14, 16}, 0.8),
             b, 4.4);
    t.pintar(t.traco({15, 11}, {17, 10}, 0.7), b, 4.4);
    return t.contornar();
}

Tela po(Tinta a, Tinta b) {
    Tela t;
    t.peca(t.poligono({{4, 13}, {9, 7}, {12.4, 4.6}, {16, 8}, {20, 13}}), a, 3.4);
    t.pintar(t.poligono({{7, 12}, {10, 8}, {12, 6}, {12, 12}}), a, 5);
    t.peca(t.simetrico({{12, 12.6}, {2.4, 12.6}, {4, 17.6}, {8, 21}, {12, 21}}), b, 3);
    // The rim, from 11.8 to 14.2, covers both the foot of the heap at 13 and the top edge of the
    // bowl at 12.6.
    t.peca(t.caixa(2, 11.8, 22, 14.2), b, 4, BISEL, 1);
    for (const P2 p : {P2{5, 6}, P2{17.6, 4.4}, P2{19.4, 8}}) t.pintar(t.elipse(p.x, p.y, 0.9), a, 5);
    return t.contornar();
}

Tela pedra(Tinta a, Tinta b, std::string_view qual) {
    Tela t;
    const Mascara m =
        t.poligono({{8, 1.6}, {16, 1.6}, {22.4, 8}, {22.4, 16}, {16, 22.6}, {8, 22.6}, {1.6, 16}, {1.6, 8}});
    t.peca(m, a, 2, BISEL, 0, 1.6);
    t.pintar(t.poligono({{8.6, 3}, {15.4, 3}, {12, 7}, {4, 9}, {3, 8}}), a, 4.2);
    constexpr int LADO = 14;
    // The sign is centred on a canvas of 24: (24 - 14) / 2 puts it at 5, with 5 left on the far
    // side. The division is in whole numbers, so an odd LADO would sit half a unit off centre.
    t.colar(sinal(qual, b, NENHUMA, LADO), (24 - LADO) / 2, (24 - LADO) / 2);
    return t.contornar();
}

Tela orbe(Tinta a, Tinta b) {
    Tela t;
    t.peca(t.simetrico({{12, 17}, {8, 17}, {5, 22}, {12, 22.6}}), b, 3);
    t.peca(t.elipse(12, 10.6, 8.6), a, 2.4, BOLA);
    // Two ellipses with shifted centres leave a crescent of reflected light on the lower right.
    t.pintar((t.elipse(13, 11.6, 5.4) - t.elipse(12, 10.4, 4.8)), a, 4.6);
    t.pintar(t.elipse(9, 7.4, 1.7), SNOW, 5);
    // The collar hides the place where the ball, ending at 19.2, meets the stand, which starts at
    // 17.
    t.peca(t.caixa(6.6, 16.6, 17.4, 19), b, 4, BISEL);
    return t.contornar();
}

Tela aljava(Tinta a, Tinta b) {
    Tela t;
    for (const auto [de, ate] : {P2{-4, 42}, P2{0, 45}, P2{4, 42}}) {  // feathered ends look out
        // P2 holds doubles, here a sideways offset and the far end of an arrow, while these are
        // wanted as whole numbers for faixa.
        const int c = static_cast<int>(de), fim = static_cast<int>(ate);
        t.pintar(t.faixa(24, fim, c, c), SAND, 3);
        // The fletching has a notch at the end: for c = -4 and fim = 42 it runs through (42, -6),
        // back to (40.6, -4) and out to (42, -2). The + 0. turns the ints into doubles, which the
        // braces demand.
        t.peca(t.diagonal({{fim - 9., c - 1.},
                           {fim - 7., c - 3.4},
                           {fim + 0., c - 2.},
                           {fim - 1.4, c + 0.},
                           {fim + 0., c + 2.},
                           {fim - 7., c + 3.4},
                           {fim - 9., c + 1.}}),
               b, 3.6, BISEL, 0);
    }
    // The quiver reaches to 28 and so covers the shafts, which begin at 24.
    t.peca(t.diagonal({{3, -4}, {5, -6}, {28, -8}, {28, 8}, {5, 6}, {3, 4}}), a, 3, LAMINA);
    t.peca(t.diagonal({{26, -9}, {31, -9}, {31, 9}, {26, 9}}), GOLD, 3);
    t.peca(t.diagonal({{9, -6.6}, {12, -7}, {12, 7}, {9, 6.6}}), b, 2.6);
    return t.contornar();
}

Tela manopla(Tinta a, Tinta b) {
    Tela t;
    for (const int c : {-9, 0, 9}) {  // three blades out of one fist
        // Any c other than 0 counts as true, so the outer blades end at 39 and the middle one at
        // 45.
        const double fim = c ? 39 : 45;
        const Mascara m =
            t.diagonal({{18, c - 2.6}, {fim - 9, c - 3.}, {fim, c + 0.}, {fim - 7, c + 2.4}, {18, c + 2.6}});
        t.peca(m, a, 3, CHAPADO);
        // The two sides are split around the blade's own middle line: for c = 9 all up to 8 gets
        // level 5 and all from 10 on gets level 2.
        t.pintar(m & t.faixa(0, 48, -24, c - 1), a, 5);
        t.pintar(m & t.faixa(0, 48, c + 1, 24), a, 2);
    }
    // Drawn after the blades, which start at 18, so that they come out from under the fist at 22.
    t.peca(t.diagonal({{14, -12.6}, {22, -12.6}, {22, 12.6}, {14, 12.6}}), b, 3, BISEL);
    t.peca(t.diagonal({{3, -5}, {16, -8}, {16, 8}, {3, 5}}), b, 2.2, LAMINA);
    t.peca(t.diagonal({{15, -10}, {18, -10}, {18, 10}, {15, 10}}), GOLD, 3.4);
    return t.contornar();
}

Tela talisma(Tinta a, Tinta b) {
    Tela t;
    // Only the upper part of the loop is kept, and the pendant, starting at 6, covers its lower
    // ends.
    t.pintar((t.elipse(12, 7, 7.4, 6) - t.elipse(12, 7, 6, 4.8)) & t.acima(9), WOOD, 4);
    t.peca(t.simetrico({{12, 6}, {6, 9}, {5, 15}, {8, 20}, {12, 22.6}}), b, 3);
    t.peca(t.simetrico({{12, 9}, {8.6, 11}, {8, 15}, {10, 18}, {12, 19.6}}), a, 3, BOLA, 1);
    return t.contornar();
}

Tela tocha(Tinta a, Tinta b) {
    Tela t;
    haste(t, 4, 27, b);
    t.peca(t.faixa(24, 30, -3, 3), STONE, 3);
    // The flame is set in canvas coordinates, not along the diagonal, so it will not follow if the
    // shaft or its collar is moved.
    t.peca(t.poligono(
               {{13, 10}, {12, 5.6}, {15.6, 6.4}, {16, 1.4}, {20.6, 4}, {22.4, 8.6}, {19, 12.6}, {15, 12}}),
           a, 2.6, CHAPADO);
    t.pintar(t.poligono({{14.6, 9.8}, {15.4, 7.6}, {18, 4.6}, {20.4, 8.4}, {18, 11.2}}), a, 4);
    t.pintar(t.elipse(17.6, 9, 1.7), a, 5);
    return t.contornar();
}

Tela canhao(Tinta a, Tinta b) {
    Tela t;
    const Mascara cano = t.traco({6, 15}, {19, 6.6}, 4.2, 3.2);
    t.peca(cano, a, 2.4, BISEL, 0, 1.4);
    // The shine is cut to the barrel's mask, so it follows the taper from 4.2 to 3.2.
    t.pintar(t.traco({5, 12.6}, {17, 5}, 0.9) & cano, a, 4.4);
    t.peca(t.elipse(19.4, 6.4, 3.6, 4), a, 2.8);
    t.pintar(t.elipse(20, 6, 1.8, 2.2), INK, 0);
    t.peca(t.elipse(9.6, 17.6, 5) - t.elipse(9.6, 17.6, 2.4), b, 3.4);
    // The hub, at 1.9, is smaller than the 2.4 hole in the wheel, which leaves a ring between
    // them.
    t.peca(t.elipse(9.6, 17.6, 1.9), GOLD, 3, BOLA);
    return t.contornar();
}

Tela bala(Tinta a, Tinta b) {
    Tela t;
    for (const P2 p : {P2{8, 8}, P2{16, 9}, P2{11.6, 16}}) t.peca(t.elipse(p.x, p.y, 5.6), a, 2, BOLA);
    t.pintar(t.elipse(9.8, 13.4, 1.3), b, 5);
    return t.contornar();
}

Tela barril(Tinta a, Tinta b) {
    Tela t;
    const Mascara m = t.simetrico({{12, 3}, {6, 3}, {3.6, 8}, {3.6, 16}, {6, 21.4}, {12, 21.4}});
    t.peca(m, a, 3);
    for (const double x : {8., 12., 16.}) t.pintar(m & t.caixa(x - 0.5, 3, x + 0.5, 22), a, 1.6);
    // The hoops run from 3.2 to 20.8, standing 0.4 out from the barrel's widest part on both
    // sides.
    for (const double y : {6.4, 15.4}) t.peca(t.caixa(3.2, y, 20.8, y + 2.4), b, 3.4, BISEL, SEM);
    t.peca(t.elipse(12, 3.6, 6.2, 2), a, 4.4, CHAPADO, 1);
    return t.contornar();
}

Tela luneta(Tinta a, Tinta b) {
    Tela t;
    // The tubes widen along the diagonal, from 2 to 3 to 5 on each side, and the first three
    // overlap by 1 so the joints stay closed.
    t.peca(t.faixa(6, 18, -2, 2), WOOD, 3);
    t.peca(t.faixa(17, 29, -3, 3), a, 3);
    t.peca(t.faixa(28, 38, -5, 5), a, 3.4);
    t.peca(t.faixa(38, 40, -6, 6), a, 4.4);
    t.pintar(t.faixa(40, 41, -4, 4), b, 4.4);
    t.peca(t.faixa(4, 6, -3, 3), a, 4);
    return t.contornar();
}

Tela novelo(Tinta a, Tinta b) {
    Tela t;
    t.peca(t.elipse(11.6, 11.4, 9), a, 3, BOLA);
    for (const double k : {-4., 0., 4.}) {
        // Each thread is a thin ring, shifted by k along one diagonal; k = -4 centres it on (7.6,
        // 15.4). Cutting it to 8.6 rather than the ball's 9 keeps the threads off the rim.
        t.pintar((t.elipse(11.6 + k, 11.4 - k, 8.4, 5.4) - t.elipse(11.6 + k, 11.4 - k, 7.4, 4.4)) &
                     t.elipse(11.6, 11.4, 8.6),
                 b, 2.4);
    }
    t.pintar(t.traco({14, 20}, {22, 21.4}, 1), a, 4);
    return t.contornar();
}

Tela garrafa(Tinta a, Tinta b) {
    Tela t;
    t.peca(t.simetrico({{12, 4}, {9, 4}, {9, 9}, {5.6, 13}, {5.6, 20}, {7.4, 22.4}, {12, 22.4}}), b, 2.6,
           CHAPADO);
    t.pintar(t.simetrico({{12, 11.6}, {9, 11.6}, {7, 14}, {7, 20.6}, {12, 21.2}}), a, 4.4);
    t.pintar(t.caixa(7.4, 13.4, 8.8, 19), SNOW, 5);
    // The cork reaches down to 5 and covers the top of the neck, which starts at 4.
    t.peca(t.caixa(8.4, 1.6, 15.6, 5), ROSE, 3);
    return t.contornar();
}

Tela monte(Tinta a, Tinta b) {
    Tela t;
    t.peca(t.elipse(12, 18, 9.8, 4), a, 1.8, BOLA);
    t.peca(t.elipse(12, 13.6, 7.4, 4.4), a, 2.2, BOLA, 0);
    t.peca(t.elipse(12, 8.8, 4.4, 4), a, 2.6, BOLA, 0);
    t.peca(t.poligono({{13, 7}, {16, 2.4}, {20, 3}, {17, 7.4}}), b, 4);
    return t.contornar();
}

Tela toca(Tinta a, Tinta b) {
    Tela t;
    t.peca(t.elipse(12, 17, 10.6, 6.2), a, 2.8, BOLA);
    t.pintar(t.elipse(12, 16.2, 7.4, 4.4), a, 4.4);  // the rim that many claws have smoothed
    t.pintar(t.elipse(12, 16.8, 6.2, 3.6), INK, 0);
    constexpr std::array CAUDA = {P2{10.4, 17.4}, P2{10, 13.4}, P2{11, 9.6}, P2{14, 7}, P2{17, 7.6}};
    for (size_t i = 0; i < CAUDA.size(); ++i)
        t.peca(t.elipse(CAUDA[i].x, CAUDA[i].y, 2.3 - 0.2 * static_cast<double>(i)), b, 3.6, BOLA, 0);
    t.peca(t.poligono({{16.6, 6.4}, {20.6, 10.6}, {16.4, 9}}), EMBER, 4);
    // The bottom of the hole is darkened a second time, over the tail: its first circle reaches
    // 19.7, and all of it below 18.6 vanishes, so the tail seems to rise from inside.
    t.pintar(t.abaixo(18.6) & t.elipse(12, 16.8, 6.2, 3.6), INK, 0);
    return t.contornar();
}

Tela saco(Tinta a, Tinta b) {
    Tela t;
    t.peca(t.simetrico({{12, 7}, {6, 7}, {3.6, 12}, {4, 20}, {7, 22.4}, {12, 22.4}}), a, 2.8, BISEL);
    t.pintar(t.poligono({{6, 9}, {9, 8.4}, {8, 20}, {5.4, 19}}), a, 4.2);
    t.peca(t.elipse(12, 6.6, 6.6, 3.4), a, 4, BISEL);
    // The opening is smaller than the rolled rim around it, 5 by 2.2 within 6.6 by 3.4, so the rim
    // stays visible all round.
    t.peca(t.elipse(12, 5.8, 5, 2.2), b, 3, CHAPADO, SEM);
    for (const double x : {8.4, 11., 13.6}) t.pintar(t.elipse(x, 5.4, 1), b, 5);
    t.peca(t.elipse(12, 15.4, 3.4), b, 3, BOLA, 1);
    return t.contornar();
}

Tela carroca(Tinta a, Tinta b) {
    Tela t;
    t.peca(t.poligono({{2, 10}, {20, 10}, {18.6, 16}, {3.6, 16}}), a, 3);
    t.pintar(t.caixa(3, 12.4, 19.4, 13.2), a, 1.4);
    t.peca(t.poligono({{3, 10}, {5, 3.4}, {16, 3.4}, {18.6, 10}}), b, 3.8);
    t.pintar(t.caixa(8, 3.6, 9, 10) | t.caixa(13, 3.6, 14, 10), b, 2);
    t.pintar(t.traco({18, 13.6}, {22.6, 15.4}, 0.9), a, 4);
    // The wheels follow the cart's body so that they stand in front of it.
    for (const double x : {6.4, 15.6}) {
        t.peca(t.elipse(x, 17.6, 4.4) - t.elipse(x, 17.6, 2.4), a, 2.4);
        t.peca(t.elipse(x, 17.6, 1.5), GOLD, 3, BOLA);
    }
    return t.contornar();
}

Tela cabide(Tinta a, Tinta b) {
    Tela t;
    // The box cuts the lower left quarter out of the ring and so turns it into an open hook.
    t.pintar((t.elipse(12, 3.4, 2.4) - t.elipse(12, 3.4, 1.2)) - t.caixa(8, 3.4, 11.6, 7), STONE, 5);
    t.peca(t.simetrico({{12, 6}, {9.4, 6.6}, {3, 10}, {4.6, 14.4}, {7.4, 13}, {6, 22}, {12, 22.6}}), a, 3);
    t.peca(t.simetrico({{12, 11}, {9.6, 6.6}, {12, 8}}), SAND, 4, CHAPADO, 1);
    t.peca(t.caixa(6.6, 14.6, 17.4, 17), b, 3.6);
    t.pintar(t.caixa(11.4, 17, 12.6, 22), b, 3);
    return t.contornar();
}

Tela ovo_de_bicho(Tinta a, Tinta b) {
    Tela t;
    // A wide ellipse below and a narrower, taller one above join into an egg from 2.4 to 22, with
    // the blunt end down.
    const Mascara m = t.elipse(12, 14, 7.6, 8) | t.elipse(12, 11, 5.8, 8.6);
    t.peca(m, a, 3, BOLA);
    for (const auto& [x, y, r] :
         {std::array{9., 9., 1.6}, {15., 12., 2.}, {9.4, 16., 2.2}, {14.4, 18.6, 1.5}, {13., 5.6, 1.2}})
        t.pintar(t.elipse(x, y, r) & m, b, 4);
    // The nest goes last, to cover the bottom of the egg.
    t.peca(t.poligono({{2, 19}, {7, 18}, {12, 20}, {17, 18}, {22, 19}, {20, 22.6}, {4, 22.6}}), WOOD, 3.4);
    return t.contornar();
}

Tela reparo(Tinta a, Tinta b) {
    Tela t;
    t.peca(t.poligono({{2, 15}, {19, 9}, {21, 13}, {4, 19.6}}), a, 3.4);
    t.peca(t.poligono({{3, 8.6}, {6, 5.6}, {21.6, 17}, {19, 20}}), a, 4, BISEL);
    // The nails come after both planks, since the second plank would cover some of them.
    for (const P2 p : {P2{6.4, 8.4}, P2{18, 17}, P2{5.6, 16.4}, P2{18, 11.6}})
        t.pintar(t.elipse(p.x, p.y, 1.1), b, 5);
    return t.contornar();
}

Tela legume(Tinta a, Tinta b) {
    Tela t;
    // The leaves start at (12, 9), inside the body, whose middle lobe begins at 7.2 and is drawn
    // later to hide their roots.
    for (const P2 p : {P2{5.6, 4}, P2{12, 1.6}, P2{18.4, 4}}) t.peca(t.traco({12, 9}, p, 1.7, 1.2), b, 3.6);
    t.peca(t.elipse(7.4, 14.4, 5, 7) | t.elipse(16.6, 14.4, 5, 7), a, 2.4, BOLA);
    t.peca(t.elipse(12, 14.6, 5.4, 7.4), a, 3, BOLA, 1);
    return t.contornar();
}

Tela espiga(Tinta a, Tinta b) {
    Tela t;
    const Mascara m = t.traco({8, 17}, {17, 5.4}, 4.4, 2.6);
    t.peca(m, a, 3.4);
    t.pintar(m & t.onde([](double x, double y) {
        // Every fourth step along both diagonals is marked, which gives a lattice of kernels. The
        // 30 keeps x - y above zero across a canvas of 24; the cast cuts towards zero, so without
        // it the stripe around zero would be twice as wide.
        return (static_cast<int>(x + 30 - y) % 4 == 0) || (static_cast<int>(x + y) % 4 == 0);
    }),
             a, 2);
    t.peca(t.poligono({{3, 21.6}, {3, 13}, {7, 8.6}, {8, 15}, {12, 21}}), b, 3.4);
    t.peca(t.poligono({{4, 22.4}, {10, 17}, {17, 13.4}, {15, 20}, {9, 22.6}}), b, 2.8);
    return t.contornar();
}

Tela filete(Tinta a, Tinta b) {
    Tela t;
    const Mascara m =
        t.poligono({{3, 9}, {8, 4}, {16, 4}, {21.4, 9}, {21, 15}, {15, 20}, {7, 19.6}, {3, 15}});
    t.peca(m, b, 4, BISEL);
    t.pintar(
        t.poligono({{5, 10}, {9, 6}, {15.4, 6}, {19.4, 9.6}, {19, 14}, {14.4, 17.8}, {8, 17.4}, {5, 14}}), a,
        2.8);
    t.pintar(t.poligono({{7, 10}, {10, 7.4}, {15, 7.4}, {12, 10}, {8, 13}}), a, 3.8);
    // The bone lies on top of the meat and its light patch, so it has to stay last.
    t.peca(t.elipse(14.4, 12.6, 2.6, 2.2), b, 4.4, BISEL, SEM);
    return t.contornar();
}

Tela prato(Tinta a, Tinta b) {
    Tela t;
    t.peca(t.elipse(12, 16, 10.4, 5.4), SNOW, 3);
    t.pintar(t.elipse(12, 15.6, 7.4, 3.4), SNOW, 1.6);
    t.peca(t.elipse(11, 11.8, 6.4, 4.8), a, 2.8, BOLA);
    // The grill marks belong to the food alone, so they come before the side pieces that overlap
    // it.
    for (const double x : {7., 10., 13.}) t.pintar(t.traco({x, 9.4}, {x + 2, 13.6}, 0.5), a, 1);
    t.peca(t.elipse(17.6, 14.4, 2.2, 1.7), b, 4, BOLA);
    t.peca(t.poligono({{4, 15}, {3.4, 11.6}, {7, 13}, {7.4, 16}}), b, 3.6);
    return t.contornar();
}

Tela caneca(Tinta a, Tinta b) {
    Tela t;
    // The whole ring of the handle goes first, and the mug, ending at x = 17.4, covers its left
    // half.
    t.peca(t.elipse(17.6, 13.6, 4.6, 5) - t.elipse(17.6, 13.6, 2.4, 2.8), a, 3);
    t.peca(t.caixa(4, 7, 17.4, 21.6), a, 3);
    for (const double x : {8., 12.6}) t.pintar(t.caixa(x, 8, x + 1, 21), a, 1.8);
    for (const double y : {10.4, 18.}) t.peca(t.caixa(3.6, y, 17.8, y + 1.8), b, 3, CHAPADO, SEM);
    // The three puffs are joined into one mask before drawing, so they are shaped as a single head
    // of foam, lying over the mug's upper edge at 7.
    t.peca(t.elipse(7, 6.4, 3.4, 3) | t.elipse(12, 5.4, 3.8, 3.4) | t.elipse(15.4, 7, 2.8, 2.4), SNOW, 4,
           BOLA);
    return t.contornar();
}

Tela bolo(Tinta a, Tinta b) {
    Tela t;
    t.peca(t.poligono({{2, 12}, {16, 6}, {22, 10.4}, {22, 18}, {2, 20}}), b, 3, CHAPADO);
    t.pintar(t.poligono({{2, 15}, {22, 13}, {22, 14.8}, {2, 17}}), a, 3);
    // The icing sticks out 0.4 past the cake at both ends and covers its upper edge.
    t.peca(t.poligono({{1.6, 12.4}, {16, 5}, {22.4, 10.4}, {22.4, 12}, {2, 13.8}}), a, 4, BISEL);
    t.peca(t.elipse(14, 5.4, 2.6), ROSE, 3, BOLA);
    return t.contornar();
}

}  // namespace icones
