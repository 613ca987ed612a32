// Small things with a story: what beasts kept in their pockets, and words of power on strips of paper.
#include "ferramentas/arte_icones/desenho/itens.h"

namespace icones {

// Draws small keepsakes, one function to a picture, in the colours the caller picks. Each function
// starts a fresh Tela, lays pieces on it with peca, adds marks with pintar and returns what
// contornar gives, keeping no state of its own between calls. Inside a function the order matters:
// shapes go down from back to front, and later ones cover what lies under them. Half outlines
// handed to simetrico start and end on the axis x = 12. contornar stays the last call, once the
// shapes are down.
Tela palavra(Tinta cor, Tinta borda) {
    Tela t;
    t.peca(t.poligono({{3.6, 3}, {19.4, 2}, {20.4, 20}, {4.6, 21.5}}), SAND, 5, CHAPADO);
    t.pintar(t.poligono({{3.6, 3}, {19.4, 2}, {19.7, 4.6}, {3.8, 5.6}}), borda, 3);
    t.pintar(t.poligono({{4.6, 19}, {20.3, 17.6}, {20.4, 20}, {4.6, 21.5}}), borda, 3);
    t.pintar(t.elipse(12, 2.8, 1.1), borda, 1);
    if (cor == NENHUMA) return t.contornar();  // its sign comes on top
    // P2 is only a pair here: the height of a line and the x where it ends. Each stroke slants a
    // little, so 8.6 with 17.4 runs from (6.8, 8.9) to (17.4, 8.3).
    for (const auto& [y, ate] : {P2{8.6, 17.4}, P2{11.4, 14.6}, P2{14.2, 16.6}})
        t.pintar(t.traco({6.8, y + 0.3}, {ate, y - 0.3}, 0.8), cor, 2);
    return t.contornar();
}

Tela botao(Tinta a, Tinta b) {
    Tela t;
    t.peca(t.elipse(12, 12, 9), a, 3, BISEL);
    t.peca(t.elipse(12, 12, 5.6), a, 2, CHAPADO);
    for (const double x : {10., 14.})
        for (const double y : {10., 14.}) t.pintar(t.elipse(x, y, 1), INK, 0);
    // The thread joins the centres of two opposite holes, so it has to go down after them.
    t.pintar(t.traco({10, 10}, {14, 14}, 0.7), b, 4);
    return t.contornar();
}

Tela lacre(Tinta a, Tinta b) {
    Tela t;
    // The tails mirror each other, each x on one side being 24 minus its partner. They come before
    // the disc, which reaches down to about 19.5 and hides their upper ends.
    t.peca(t.poligono({{5, 13}, {9, 14}, {8, 22}, {5.6, 19.6}, {2.6, 21}}) |
               t.poligono({{19, 13}, {15, 14}, {16, 22}, {18.4, 19.6}, {21.4, 21}}),
           b, 3, CHAPADO);
    Pontos p;
    for (int k = 0; k < 18; ++k) {
        // Even steps lie 9 from the centre and odd ones 7.4, so 18 points, 20 degrees apart, make
        // nine teeth. The count must stay even, or two outer points would meet where the outline
        // closes.
        const double r = k % 2 ? 7.4 : 9;
        p.push_back({12 + r * std::cos(k * TAU / 18), 10.6 + r * std::sin(k * TAU / 18)});
    }
    t.peca(t.poligono(p), a, 3, BOLA);
    t.pintar(t.elipse(12, 10.6, 5) - t.elipse(12, 10.6, 4), a, 1);
    t.pintar(t.traco({12, 7.6}, {12, 13.4}, 1.2) | t.traco({9.4, 10.6}, {14.6, 10.6}, 1.2), a, 5);
    return t.contornar();
}

Tela lampiao(Tinta a, Tinta luz) {
    Tela t;
    // The hole sits 0.4 lower than the ring, which leaves the handle 1.6 thick at the top and 0.8
    // at the bottom.
    t.peca(t.elipse(12, 6, 5.6, 5) - t.elipse(12, 6.4, 4, 3.8), a, 3, CHAPADO);
    t.peca(t.simetrico({{12, 7}, {8, 8}, {7, 10}, {12, 10}}), a);
    t.peca(t.simetrico({{12, 10}, {7.6, 10}, {6.4, 18}, {12, 18}}), luz, 4, BOLA);
    t.pintar(t.elipse(12, 14.6, 1.5, 2.4), SNOW, 5);
    t.peca(t.simetrico({{12, 18}, {5, 18}, {6, 21.6}, {12, 21.6}}), a);
    return t.contornar();
}

Tela colher(Tinta a, Tinta b) {
    Tela t;
    t.peca(t.faixa(4, 28, -1, 1), a, 3, CHAPADO);
    t.peca(t.faixa(4, 7, -2, 2), b);
    // elipse wants canvas coordinates, so the point 34 along the diagonal and 0 aside of it is
    // converted first.
    const auto [x, y] = na_diagonal(34, 0);
    t.peca(t.elipse(x, y, 4.8), a, 3, BISEL);
    t.pintar(t.elipse(x + 0.4, y + 0.4, 2.8), a, 1);
    return t.contornar();
}

Tela apito(Tinta a, Tinta b) {
    Tela t;
    t.peca(t.traco({5, 4}, {9, 9}, 0.8) | t.traco({5, 4}, {12, 3}, 0.8), b, 3, CHAPADO);
    t.peca(t.poligono({{8, 8}, {22, 8}, {22, 13}, {14, 13}, {8, 12}}), a, 3, CHAPADO);
    t.peca(t.elipse(10, 14.4, 6.6), a, 3, BOLA);
    t.pintar(t.elipse(10, 14.4, 2.2), INK, 0);
    t.pintar(t.poligono({{14, 8}, {17, 8}, {15.6, 11}, {14, 11}}), INK, 0);
    return t.contornar();
}

Tela conta(Tinta a, Tinta b) {
    Tela t;
    // The cord goes down whole and the bead then covers its middle, so it seems to pass through.
    t.peca(t.traco({2, 20}, {22, 3}, 0.9), b, 3, CHAPADO);
    t.peca(t.elipse(12, 11.6, 7), a, 3, BOLA);
    t.pintar(t.elipse(9.4, 8.8, 1.9, 1.3), SNOW, 5);
    t.pintar(t.traco({8, 15}, {16, 9.6}, 0.9), a, 5);
    return t.contornar();
}

Tela lamparina(Tinta a, Tinta b) {
    Tela t;
    t.peca(t.elipse(19, 12, 3.6) - t.elipse(19, 12, 2), a, 3, CHAPADO);
    t.peca(t.poligono({{2, 9.6}, {8, 11}, {17, 10}, {18, 15}, {14, 18}, {8, 17}}), a, 3, BOLA);
    t.peca(t.simetrico({{12, 18}, {8, 18}, {7, 21}, {12, 21}}), a);
    t.peca(t.poligono({{4, 1.6}, {6.4, 5.6}, {5, 9}, {2.4, 8.6}, {1.6, 5.8}}), b, 4, CHAPADO);
    t.pintar(t.elipse(4, 7, 1), b, 5);
    return t.contornar();
}

Tela moeda(Tinta a, Tinta b) {
    Tela t;
    t.peca(t.elipse(12, 12, 9), a, 3, BISEL);
    t.pintar(t.elipse(12, 12, 6.6) - t.elipse(12, 12, 5.8), a, 1);
    // Tips 5 from the centre alternate with inner corners 1.6 off in both x and y, which gives
    // four points.
    t.pintar(
        t.poligono(
            {{12, 7}, {13.6, 10.6}, {17, 12}, {13.6, 13.4}, {12, 17}, {10.4, 13.4}, {7, 12}, {10.4, 10.6}}),
        a, 5);
    t.pintar(t.poligono({{17, 4.4}, {21, 9}, {20.6, 15}, {17.6, 11.6}}), b, 1);
    return t.contornar();
}

Tela dobradica(Tinta a, Tinta b) {
    Tela t;
    t.peca(t.poligono({{2, 6}, {11, 8}, {11, 16}, {2, 18}}), a, 3),
        t.peca(t.poligono({{22, 6}, {13, 8}, {13, 16}, {22, 18}}), a, 3);
    // The leaves end at x = 11 and x = 13; the pin on x = 12 covers that gap.
    t.peca(t.traco({12, 4}, {12, 20}, 2.2), b, 3);
    for (const double x : {5., 19.})
        for (const double y : {9.6, 14.4}) t.pintar(t.elipse(x, y, 0.9), INK, 0);
    return t.contornar();
}

Tela sino(Tinta a, Tinta b) {
    Tela t;
    t.peca(t.elipse(12, 4, 2.4) - t.elipse(12, 4, 1.1), b, 3, CHAPADO);
    // Laid before the bell, whose mouth ends at 19, so of the clapper, which reaches 22.8, only
    // the lower part shows.
    t.peca(t.elipse(12, 20.4, 2.4), b, 3, BOLA);
    t.peca(t.simetrico({{12, 5}, {8.6, 6}, {7, 10}, {6.4, 15}, {3, 19}, {12, 19}}), a, 3, BOLA);
    t.pintar(t.simetrico({{12, 16}, {5.4, 16}, {4.6, 17.4}, {12, 17.4}}), a, 1);
    t.pintar(t.traco({15, 19}, {13.4, 15.4}, 0.7) | t.traco({13.4, 15.4}, {15.6, 13}, 0.7) |
                 t.traco({15.6, 13}, {14.4, 10}, 0.7),
             INK, 0);
    return t.contornar();
}

Tela bussola(Tinta a, Tinta b) {
    Tela t;
    t.peca(t.elipse(12, 12.4, 9.4), a, 3, BISEL);
    t.peca(t.elipse(12, 12.4, 6.8), SAND, 4, CHAPADO);
    // Both halves of the needle share the base (13.4, 13.6) and (10.6, 11.2). Its middle, and the
    // middle between the two tips, is (12, 12.4), the centre of the dial; move one point and the
    // needle no longer turns about it.
    t.pintar(t.poligono({{16.6, 7.6}, {13.4, 13.6}, {10.6, 11.2}}), b, 3);
    t.pintar(t.poligono({{7.4, 17.2}, {13.4, 13.6}, {10.6, 11.2}}), INK, 2);
    t.peca(t.elipse(12, 2.6, 1.8), a, 3, CHAPADO);
    return t.contornar();
}

Tela prisma(Tinta a, Tinta b) {
    Tela t;
    const Mascara m = t.poligono({{12, 2.4}, {21.6, 19}, {2.4, 19}});
    t.peca(m, a, 3, CHAPADO);
    t.pintar(t.poligono({{12, 2.4}, {12, 19}, {2.4, 19}}) & m, a, 5);
    t.pintar(t.poligono({{12, 8}, {16.6, 19}, {12, 19}}) & m, a, 2);
    // Not cut by the mask on purpose of the shape: at y = 12 the glass begins near x = 6.5, so the
    // ray runs through open air first and then on inside to 11.
    t.pintar(t.traco({2, 12}, {11, 12}, 0.8), SNOW, 5);
    t.pintar(t.traco({13, 12}, {22, 14.6}, 0.8), b, 4), t.pintar(t.traco({13, 11}, {22, 11.6}, 0.8), GOLD, 4);
    return t.contornar();
}

Tela carimbo(Tinta a, Tinta b) {
    Tela t;
    t.peca(t.elipse(12, 5.6, 4.2), a, 3, BOLA);
    t.peca(t.simetrico({{12, 8}, {10, 9}, {9, 14}, {12, 14}}), a);
    t.peca(t.simetrico({{12, 13.6}, {4, 14}, {3, 18.4}, {12, 18.4}}), a, 3, CHAPADO);
    t.peca(t.simetrico({{12, 18.4}, {3.4, 18.4}, {3.4, 21.2}, {12, 21.2}}), b, 3, CHAPADO);
    return t.contornar();
}

}  // namespace icones
