// Jewels, stones, runes, potions, food and fish.
#include <algorithm>
#include <array>

#include "ferramentas/arte_icones/desenho/itens.h"

namespace icones {

// Cuts 0, 1 and 2 are brilliant, drop and square; other values give the three crystals. Each shape
// is laid down in a base tone and the facets are painted over it, the lightest mostly toward the
// upper left.
Tela gema(Tinta r, int corte) {
    Tela t;
    if (corte == 0) {
        t.peca(t.simetrico({{8, 4}, {2.5, 9}, {12, 21}, {12, 4}}), r, 2, CHAPADO);
        t.pintar(t.poligono({{8, 4}, {2.5, 9.5}, {8, 9.5}, {10, 4}}), r, 4);
        // The facets deliberately do not touch: the strip between rows 9.5 and 10, for one, keeps
        // the base tone 2 and reads as a cut edge.
        t.pintar(t.poligono({{10, 4}, {8, 9.5}, {15, 9.5}, {14, 4}}), r, 5);
        t.pintar(t.poligono({{14, 4}, {16, 9.5}, {21.5, 9.5}, {16, 4}}), r, 3);
        t.pintar(t.poligono({{3, 10}, {8, 10}, {12, 20.5}}), r, 3);
        // INK takes the lower tone 3 on this facet, where other colours take 4.
        t.pintar(t.poligono({{8, 10}, {15.5, 10}, {12, 20.5}}), r, r == INK ? 3 : 4);
        t.pintar(t.poligono({{16, 10}, {21, 10}, {12, 20.5}}), r, 1);
    } else if (corte == 1) {
        t.peca(t.elipse(12, 14.5, 7.2) | t.simetrico({{12, 2}, {5.6, 11.5}, {12, 12}}), r, 2, BOLA);
        t.pintar(t.poligono({{12, 4}, {7, 12}, {9, 16}, {12, 10}}), r, 4);
        t.pintar(t.poligono({{9, 11}, {7.6, 13.5}, {9.4, 16}, {10, 12}}), r, 5);
    } else if (corte == 2) {
        t.peca(t.simetrico({{7, 3}, {3, 7}, {3, 17}, {7, 21}, {12, 21}, {12, 3}}), r, 2, CHAPADO);
        t.pintar(t.poligono({{7, 3}, {17, 3}, {15, 7}, {9, 7}}), r, 5);
        t.pintar(t.poligono({{3, 7}, {7, 3}, {9, 7}, {7, 9}, {7, 15}, {3, 17}}), r, 4);
        t.pintar(t.poligono({{21, 7}, {17, 9}, {17, 15}, {21, 17}}), r, 1);
        t.pintar(t.caixa(7, 7, 17, 17), r, 3);
        t.pintar(t.poligono({{7, 13}, {13, 7}, {16, 7}, {7, 16}}), r, 4);
    } else {
        // The first point of each outline must be its tip, since the ridge below is measured from
        // p[0]. The middle crystal comes first, so the two side ones stand in front of it.
        const std::array<Pontos, 3> cristais = {{{{12, 2}, {8.5, 6}, {9, 20}, {15, 20}, {15.5, 6}},
                                                 {{4, 9}, {2.5, 12}, {6, 21}, {11, 21}, {8, 11}},
                                                 {{19, 7}, {16, 11}, {13, 21}, {19, 21}, {21.5, 10}}}};
        for (const Pontos& p : cristais) {
            const Mascara m = t.poligono(p);
            const P2 ponta = p[0];
            // The ridge leans toward x = 12 in proportion to how far the tip lies from it. For the
            // left crystal, tip (4, 9), it moves 8 * 0.06 = 0.48 per row and reaches about 9.8 at
            // row 21; for the middle one it stays vertical. A strip around it keeps tone 3 between
            // the lit and the shaded side.
            const auto quina = [=](double y) { return ponta.x + (y - ponta.y) * ((12 - ponta.x) * 0.06); };
            t.peca(m, r, 3, CHAPADO);
            t.pintar(m & t.onde([&](double x, double y) { return x < quina(y) - 1; }), r, 5);
            t.pintar(m & t.onde([&](double x, double y) { return x > quina(y) + 1.2; }), r, 2);
        }
    }
    return t.contornar();
}

Tela anel(Tinta metal, Tinta pedra) {
    Tela t;
    const Mascara m = t.elipse(12, 14.5, 8, 7.6) - t.elipse(12, 14.5, 5, 4.8);
    t.peca(m, metal);
    t.pintar(m & t.a_esquerda(8) & t.acima(14), metal, 5);
    // The stone reaches down to row 11 and the band's top is near row 7, so it is drawn afterwards
    // to sit over the metal. Row 5 divides its light top from the lower facets, where columns 11
    // to 14 keep the base tone.
    const Mascara g = t.simetrico({{9, 2}, {6.5, 5}, {12, 11}, {12, 2}});
    t.peca(g, pedra, 3, CHAPADO);
    t.pintar(g & t.acima(5), pedra, 5);
    t.pintar(g & t.abaixo(5) & t.a_esquerda(11), pedra, 4);
    t.pintar(g & t.abaixo(5) & t.a_direita(14), pedra, 1);
    return t.contornar();
}

// A free function that draws a necklace, not to be confused with the member Tela::colar, which
// pastes one picture onto another.
Tela colar(Tinta metal, Tinta pedra) {
    Tela t;
    // The inner ellipse sits one unit higher and is smaller, so the chain is 2 thick at the bottom
    // and thins to nothing at the top, where both ellipses reach -0.6.
    const Mascara m = (t.elipse(12, 8, 9.6, 8.6) - t.elipse(12, 7, 8, 7.6)) & t.abaixo(1);
    t.peca(m, metal, 3, CHAPADO);
    // Lighting every third diagonal breaks the plain band into links.
    t.pintar(m & t.onde([](double x, double y) { return static_cast<int>(x + y) % 3 == 0; }), metal, 5);
    t.peca(t.elipse(12, 17, 4.6, 4.8), metal);
    t.peca(t.elipse(12, 17, 3), pedra, 3, BOLA);
    return t.contornar();
}

Tela brinco(Tinta metal, Tinta pedra) {
    Tela t;
    // Each pair gives the column and the top of an earring; the second hangs two rows lower. The
    // hoop ends at y + 8, where the drop begins, and the small cap comes last to cover that joint.
    for (const auto [x, y] : {P2{7.5, 0}, P2{16.5, 2}}) {
        t.peca(t.elipse(x, y + 5, 3) - t.elipse(x, y + 5.4, 1.5), metal, 4, CHAPADO);
        t.peca(t.elipse(x, y + 15, 3.2, 3.6) | t.poligono({{x, y + 8}, {x - 3, y + 14}, {x + 3, y + 14}}),
               pedra, 3, BOLA);
        t.peca(t.caixa(x - 1.1, y + 7.8, x + 1.1, y + 10), metal, 4, CHAPADO);
    }
    return t.contornar();
}

// Bottle and neck form one piece of glass, but only the body holds liquid. The level is measured
// from the rows the body really fills, so cheio means the same share of the height for every flask
// shape.
Tela pocao(Tinta r, int frasco, double cheio) {
    Tela t;
    const auto [corpo, gargalo] = [&]() -> std::pair<Mascara, Mascara> {
        switch (frasco) {
            case 0:
                return {t.elipse(12, 15, 7.6, 7.2), t.caixa(9.5, 4, 14.5, 10)};
            case 1:
                return {t.simetrico({{12, 8}, {7, 9}, {6, 12}, {6, 21}, {8, 22}, {12, 22}}),
                        t.caixa(9.5, 4, 14.5, 10)};
            case 2:
                return {t.simetrico({{12, 7}, {10, 8}, {4, 19}, {5, 22}, {12, 22}}), t.caixa(10, 3, 14, 10)};
            default:
                return {t.simetrico({{12, 9}, {9, 9}, {3, 14.5}, {9, 22}, {12, 22}}),
                        t.caixa(9.5, 4, 14.5, 11)};
        }
    }();
    t.peca(corpo | gargalo, SNOW, 2, CHAPADO);
    // The starting values lie at the far ends, so the first body pixel found replaces alto, and
    // baixo can only grow.
    int alto = 24, baixo = 0;
    for (int y = 0; y < 24; ++y)
        for (int x = 0; x < 24; ++x)
            if (corpo.em(x, y)) alto = std::min(alto, y), baixo = std::max(baixo, y);
    // With alto 8 and baixo 21, a cheio of 0.62 puts the surface at 22 - 13 * 0.62, about 13.9. A
    // cheio of 0 gives baixo + 1, one row below the body, and so no liquid.
    const double topo = baixo + 1 - (baixo - alto) * cheio;
    // Shifts to both sides and upward leave one pixel of glass at the walls and the floor. There
    // is no downward shift, so no wall closes the body below the neck.
    const Mascara dentro = corpo & corpo.movida(1, 0) & corpo.movida(-1, 0) & corpo.movida(0, -1);
    const Mascara liquido = dentro & t.abaixo(topo);
    t.pintar(dentro - liquido, SNOW, 0);
    t.pintar(liquido, r, 2);
    t.pintar(liquido & t.a_esquerda(13.5) & t.acima(topo + 7), r, 3);
    // The surface line is painted after the lit area, which starts at the same row and would
    // otherwise hide it. The bubble below hangs from topo as well, so it follows the level.
    t.pintar(liquido & t.acima(topo + 1), r, 5);
    t.pintar(t.elipse(14.5, topo + 4.6, 1.1) & liquido, r, 4);
    // The glints go on after the liquid because they lie on the glass in front of it.
    t.pintar(t.caixa(8, 11, 9, 16) & corpo, SNOW, 5);
    t.pintar(t.caixa(7, 12.5, 8, 15) & dentro, SNOW, 5);
    t.pintar(gargalo & t.a_esquerda(11), SNOW, 4);
    t.peca(t.caixa(9, 1.5, 15, 4.6), WOOD, 4);
    t.peca(t.caixa(8.5, 5.5, 15.5, 7.4), frasco ? SAND : GOLD, 3, BISEL, SEM);
    return t.contornar();
}

Tela fruta(Tinta a, Tinta folha) {
    Tela t;
    // Two ellipses six units apart are joined before shading, so they make one round body with a
    // dip at the top where the stem stands.
    t.peca(t.elipse(9, 14, 6.5, 7.4) | t.elipse(15, 14, 6.5, 7.4), a, 3, BOLA);
    t.peca(t.traco({12, 8}, {13.5, 3}, 0.9), WOOD);
    t.peca(t.poligono({{13, 6}, {16, 2.5}, {20.5, 3}, {18, 6.8}}), folha, 4);
    return t.contornar();
}

Tela sopa(Tinta tigela, Tinta caldo) {
    Tela t;
    t.peca(t.simetrico({{12, 11}, {2, 11}, {4, 18}, {8, 21}, {12, 21}}), tigela);
    // Three layers make the opening: bowl, rim and broth. The broth's ellipse is 2 narrower on
    // each side, and that ring is what remains visible as the rim.
    t.peca(t.elipse(12, 11, 10, 3.6), tigela, 4, CHAPADO);
    t.peca(t.elipse(12, 11, 8, 2.5), caldo, 4, CHAPADO);
    t.pintar(t.elipse(9, 10.6, 1.6, 1), GRASS, 4);
    t.pintar(t.elipse(14, 11.6, 1.7, 0.9), caldo, 2);
    for (const double x : {8., 13.})  // steam
        t.pintar(t.poligono({{x, 6.6}, {x + 1, 6.6}, {x + 2, 4}, {x + 1.2, 1.6}, {x + 0.2, 1.6}, {x + 1, 4}}),
                 SNOW, 4);
    return t.contornar();
}

// An unknown name gives the mushroom and raises no error, unlike the lookups for menu icons and
// classes. The apple and the soup return at once because their functions have already called
// contornar; the other branches share the call at the end.
Tela comida(std::string_view k) {
    Tela t;
    if (k == "pao") {
        const Mascara m = t.traco({7, 15}, {17, 9}, 5.6);
        t.peca(m, WOOD, 4, BOLA);
        for (const auto [x, y] : {P2{5, 13}, P2{9.4, 10.4}, P2{13.8, 7.8}}) {
            // The dark stroke goes first, a little lower and to the right, so it shows as a shadow
            // beside the pale cut. The intersection with m keeps both on the loaf.
            t.pintar(t.traco({x + 0.8, y + 0.6}, {x + 4.4, y + 3.6}, 1.1) & m, WOOD, 2);
            t.pintar(t.traco({x, y}, {x + 4, y + 3.4}, 0.9) & m, SAND, 5);
        }
    } else if (k == "carne") {
        t.peca(t.traco({13, 14}, {20.5, 20.5}, 1.4), SAND, 4);
        t.peca(t.elipse(20.5, 19.2, 1.7), SAND, 4, BISEL, SEM);
        t.peca(t.elipse(19.2, 20.8, 1.7), SAND, 3, BISEL, SEM);
        t.peca(t.elipse(9.5, 10, 7.6, 7), EMBER, 2, BOLA);
        t.peca(t.poligono({{12, 10}, {16, 12}, {15, 17}, {11, 16}}), EMBER, 1, CHAPADO, SEM);
        t.pintar(t.traco({6, 8}, {9, 5.6}, 0.8), EMBER, 5);
    } else if (k == "queijo") {
        t.peca(t.poligono({{2, 14}, {17, 5}, {22, 11}, {22, 20}, {2, 20}}), GOLD, 3, CHAPADO);
        t.pintar(t.poligono({{2, 13.6}, {17, 5}, {22, 11}, {22, 13.6}}), GOLD, 5);
        // The lighter disc is 0.7 of the radius and moved down and to the right, so a dark
        // crescent stays at the upper left and the hole looks deep.
        for (const auto& [x, y, r] : {std::array{7., 17., 1.6}, {13.5, 16.5, 2.1}, {19., 17.6, 1.3}}) {
            t.pintar(t.elipse(x, y, r), GOLD, 1);
            t.pintar(t.elipse(x + 0.5, y + 0.7, r * 0.7), GOLD, 2);
        }
    } else if (k == "maca") {
        return fruta(ROSE, GRASS);
    } else if (k == "torta") {
        t.peca(t.elipse(12, 14, 10, 5.6), WOOD);
        t.peca(t.elipse(12, 11, 9.6, 5.4), SAND);
        for (const auto [x, y] : {P2{8, 10}, P2{13, 8.5}, P2{16, 11.6}, P2{11.5, 13}})
            t.peca(t.elipse(x, y, 1.6, 1.2), ROSE, 3, CHAPADO, 1);
    } else if (k == "sopa") {
        return sopa(WOOD, EMBER);
    } else if (k == "cenoura") {
        t.peca(t.poligono({{16, 5}, {20, 9}, {13, 16}, {4, 22}, {2.4, 21}, {8, 12}}), EMBER);
        for (const auto [x, y] : {P2{12, 11}, P2{8, 15}})
            t.pintar(t.traco({x, y}, {x + 1.5, y + 1.5}, 0.5), EMBER, 1);
        for (const P2 ponta : {P2{15, 2}, P2{19, 2.4}, P2{22, 5.5}})
            t.peca(t.traco({17.5, 7}, ponta, 1.2, 1), GRASS, 4);
    } else if (k == "ovo") {
        // The broad ellipse below and the narrower, higher one are merged into one mask, which
        // gives the egg its slimmer top.
        t.peca(t.elipse(12, 14, 7, 7.6) | t.elipse(12, 11, 5.4, 8), SAND, 4, BOLA);
        for (const auto [x, y] : {P2{14, 17}, P2{9, 18}, P2{15, 10.5}})
            t.pintar(t.elipse(x, y, 1.3, 1), SAND, 1);
    } else if (k == "uva") {
        // The grapes are listed from the lowest up, so each row overlaps the one beneath it;
        // reordering them changes the bunch.
        for (const auto [x, y] : {P2{12, 19}, P2{9, 16}, P2{15, 16}, P2{12, 14}, P2{6.5, 12.5},
                                  P2{17.5, 12.5}, P2{9.5, 10.5}, P2{14.5, 10.5}})
            t.peca(t.elipse(x, y, 3), VIOLET, 3, BOLA, SEM);
        t.peca(t.traco({12, 8}, {13, 2.5}, 0.9), WOOD);
        t.peca(t.poligono({{13, 6}, {17, 2}, {21, 5}, {18, 8}}), GRASS, 4);
    } else if (k == "mandioca") {
        t.peca(t.traco({8, 5}, {17, 20}, 3.4, 1.2), WOOD, 3);
        t.peca(t.traco({14, 3.4}, {7, 20.5}, 3.4, 1.2), WOOD, 4);
        t.pintar(t.elipse(14.2, 3.2, 2.2, 1.5), SNOW, 4);
        for (const auto [x, y] : {P2{10.4, 9.4}, P2{8.2, 14.6}})
            t.pintar(t.traco({x, y}, {x + 2.8, y + 1}, 0.5), WOOD, 2);
    } else if (k == "trigo") {
        // The middle ear comes last to stand in front. Grains lean outward as they rise: for s = 1
        // the pair at y = 12 is centred on x = 17, at y = 6 on x = 19, and the tip lies at 20.
        for (const double s : {-1., 1., 0.}) {
            t.peca(t.traco({12, 22}, {12 + s * 5, 10}, 0.8), SAND, 3);
            for (const double y : {12., 9., 6.})
                for (const double lado : {-1.5, 1.5})
                    t.peca(t.elipse(12 + s * (5 + (12 - y) / 3) + lado, y, 1.7, 2), GOLD, lado < 0 ? 4 : 3,
                           BISEL, 1);
            t.peca(t.elipse(12 + s * 8, 3.6, 1.3, 2), GOLD, 5, BISEL, 1);
        }
        t.peca(t.caixa(9, 16.5, 15, 18.6), EMBER, 3);
    } else if (k == "cafe") {
        t.peca(t.poligono({{12, 9}, {3, 7.4}, {1.6, 2.4}, {8, 2.6}}), GRASS, 3);
        t.peca(t.poligono({{12, 9}, {21, 8.4}, {22.6, 3}, {16, 2.8}}), GRASS, 4);
        for (const auto [x, y] : {P2{7, 13}, P2{17, 13}, P2{12, 12}, P2{9.4, 18}, P2{15, 18}}) {
            t.peca(t.elipse(x, y, 3.4), ROSE, 3, BOLA);
            t.pintar(t.elipse(x, y + 2, 0.9, 0.7), WOOD, 1);
        }
    } else if (k == "repolho") {
        // The outer leaves go first so that the round head covers their inner parts, and the veins
        // are painted last over the head.
        t.peca(t.elipse(6.6, 15, 5.4, 6.4) | t.elipse(17.4, 15, 5.4, 6.4), TEAL, 2);
        t.peca(t.elipse(12, 12.6, 8, 8.6), TEAL, 4, BOLA);
        t.pintar(t.traco({12, 20}, {12, 6}, 0.7), SNOW, 4);
        for (const double s : {-1., 1.})
            for (const double y : {17., 13.}) t.pintar(t.traco({12, y}, {12 + s * 5, y - 4.4}, 0.5), SNOW, 4);
    } else if (k == "beterraba") {
        for (const P2 ponta : {P2{6, 2}, P2{18, 2}, P2{12, 1.6}}) {
            t.peca(t.traco({12, 10}, ponta, 1, 2.2), GRASS, 4);
            t.pintar(t.traco({12, 10}, ponta, 0.5), ROSE, 3);
        }
        // Taproot and body follow the stalks because the three stalks meet at (12, 10), inside the
        // body, which hides the joint.
        t.peca(t.traco({12, 17}, {13.4, 23}, 1.6, 0.4), VIOLET, 2);
        t.peca(t.elipse(12, 14.4, 7, 5.8), VIOLET, 3, BOLA);
        t.pintar(t.traco({7.4, 16}, {11, 18.2}, 0.5), VIOLET, 1);
    } else if (k == "pimenta") {
        t.peca(
            t.poligono({{14, 5}, {20, 6.4}, {20.6, 12}, {16, 18}, {7, 22}, {2.6, 21}, {9, 17}, {12.4, 12}}),
            ROSE, 3);
        t.pintar(t.traco({16.6, 8.4}, {14, 14}, 0.9), ROSE, 5);
        t.peca(t.elipse(17, 6, 4, 2.2), GRASS, 3);
        t.peca(t.traco({17.4, 5}, {20.4, 1.6}, 0.9), GRASS, 4);
    } else {  // mushroom
        t.peca(t.simetrico({{12, 12}, {9.5, 12}, {8, 20}, {10, 22}, {12, 22}}), SAND, 4);
        t.peca(t.simetrico({{12, 3}, {7, 4}, {2.5, 9}, {2, 13}, {6, 14.5}, {12, 14.5}}), ROSE);
        for (const auto& [x, y, r] :
             {std::array{8., 8., 1.8}, {15., 6.6, 1.5}, {17.5, 11., 1.4}, {11.6, 11.6, 1.3}})
            t.pintar(t.elipse(x, y, r), SNOW, 5);
    }
    return t.contornar();
}

Tela peixe(Tinta r, Tinta barriga, int corpo, Tinta listras) {
    Tela t;
    // Half length and half height in pixels, picked by corpo from 0 to 2.
    const auto [L, H] = std::array{P2{8.6, 4.8}, P2{9.8, 3.4}, P2{7, 6.4}}[corpo];
    // The fish swims in its own coordinates, turned a little: u from head (-1) to tail (1), v from back to
    // belly.
    constexpr double CX = 10.5, CY = 12.5, K = 0.3;
    // u and v turn and scale a pixel into the fish's frame, and em is their inverse, which is why
    // it divides by 1 + K * K = 1.09. For the plump fish em(-1, 0) is about (2.6, 14.9) and em(1,
    // 0) about (18.4, 10.1), so the head points down to the left.
    const auto u = [=](double x, double y) { return (x - CX - (y - CY) * K) / L; };
    const auto v = [=](double x, double y) { return (y - CY + (x - CX) * K) / H; };
    const auto em = [=](double u, double v) -> P2 {
        return {CX + (u * L + K * v * H) / (1 + K * K), CY + (v * H - K * u * L) / (1 + K * K)};
    };
    // Wraps a test written in u and v so that it can serve as a mask over pixels.
    const auto nos_eixos = [&](auto f) {
        return t.onde([&](double x, double y) { return f(u(x, y), v(x, y)); });
    };

    // The profile is widest just ahead of the middle, still 0.41 of the half height at the head,
    // and 0.14 at the tail. The angle stays within 1.5, below half of pi, so the cosine is
    // positive and pow is not handed a negative base.
    const Mascara m = nos_eixos([](double u, double v) {
        return std::abs(u) <= 1 &&
               std::abs(v) <= std::pow(std::cos(std::clamp(u * 0.92 + 0.08, -1., 1.) * 1.5), 0.75);
    });
    const auto [tx, ty] = em(0.86, 0);
    // Tail and back fin are drawn before the body, which then covers their roots.
    t.peca(t.poligono({{tx - 1, ty + 1}, {21, ty - 5}, {20.4, ty}, {22.6, ty + 4}, {tx, ty + 2}}), r, 2);
    t.peca(t.poligono({em(-0.35, -0.7), em(-0.1, -1.5), em(0.6, -1.25), em(0.5, -0.4)}), r, 2);
    t.peca(m, r, 3, CHAPADO);
    t.pintar(m & nos_eixos([](double, double v) { return v < -0.4; }), r, 4);
    t.pintar(m & nos_eixos([](double, double v) { return v > 0.25; }), barriga, 4);
    t.pintar(m & nos_eixos([](double, double v) { return v > 0.62; }), barriga, 3);
    if (listras != NENHUMA)
        t.pintar(m & nos_eixos([](double u, double v) {
                     // Stripes repeat every 1 / 2.6 of u and fill the middle 0.4 of each period: u
                     // = 0.1 gives q = 0.56 and is striped, u = 0.3 gives 1.08 and is not. Using
                     // floor keeps the fraction positive where q is negative. The other limits
                     // keep stripes off the head and the belly.
                     const double q = u * 2.6 + 0.3;
                     return std::abs(q - std::floor(q) - 0.5) < 0.2 && v < 0.25 && u > -0.4;
                 }),
                 listras, 2);
    t.pintar(m & nos_eixos([](double u, double v) { return std::abs(u + 0.42) < 0.07 && std::abs(v) < 0.6; }),
             r, 1);
    t.peca(t.poligono({em(-0.2, 0.1), em(0.2, 0.5), em(0.25, 0)}), r, 3, CHAPADO, 1);
    const P2 olho = em(-0.64, -0.12);
    // Cutting to whole pixels keeps the eye a crisp 2 x 2 block with one dark pixel at its lower
    // left. For the plump fish em gives about (5.3, 13.5), so the block starts at (5, 13) and the
    // pupil is at (5, 14).
    const int ex = static_cast<int>(olho.x), ey = static_cast<int>(olho.y);
    t.pintar(t.caixa(ex, ey, ex + 2, ey + 2), SNOW, 5);
    t.em(ex, ey + 1) = cor(INK, 0);
    return t.contornar();
}

}  // namespace icones
