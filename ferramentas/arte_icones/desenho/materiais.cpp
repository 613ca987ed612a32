// Raw materials, tools and all other things.
#include <array>

#include "ferramentas/arte_icones/desenho/itens.h"

namespace icones {

// Draws materials, tools, vessels and containers, one function to a picture, with the caller
// choosing colours and, for some, a variant by number, name or flag. Each function builds its own
// Tela from back to front and closes it with contornar, so moving a call changes what covers what.
// Upright things are placed in canvas x and y; long ones such as tools, the key and the feather
// use diagonal coordinates, a along the length and b to the side, through faixa, diagonal and
// onde_diagonal. A mask kept in a variable is drawn once and then cut with & so that shading stays
// inside the shape. NENHUMA as a colour leaves a part out or picks a fallback, depending on the
// picture.
Tela erva(Tinta folha, Tinta flor, int forma) {
    Tela t;
    t.peca(t.traco({12, 22}, {12.5, 10}, 1, 0.8), folha, 2, CHAPADO);
    if (forma == 0) {
        // Each entry is side, height of the root on the stem, and length. With -1, 18, 8 the leaf
        // has corners (12, 18), (8.4, 13), (4, 12.5) and (6, 17). Only the first entry names
        // std::array; it fixes the type for the bare braces after it.
        for (const auto& [s, y, l] :
             {std::array{-1., 18., 8.}, {1., 16., 8.5}, {-1., 12.5, 7.}, {1., 10.5, 6.5}})
            t.peca(
                t.poligono(
                    {{12, y}, {12 + s * l * 0.45, y - 5}, {12 + s * l, y - 5.5}, {12 + s * l * 0.75, y - 1}}),
                folha, s < 0 ? 4 : 3, BISEL, 1);
        if (flor != NENHUMA) {
            // 1.257 is about a fifth of a full turn in radians, so five petals close the ring of
            // radius 3 around (12.5, 6). The first one, a = 0, sits straight above at (12.5, 3).
            for (int a = 0; a < 5; ++a)
                t.peca(t.elipse(12.5 + 3 * std::sin(a * 1.257), 6 - 3 * std::cos(a * 1.257), 2), flor, 4,
                       CHAPADO, 1);
            pedrinha(t, {12.5, 6}, GOLD, 1.4);
        }
    } else if (forma == 1) {  // bell flowers
        // Here P2 is a real point, the top of a bell. The stalk is drawn first, so that the bell
        // covers its end.
        for (const auto [x, y] : {P2{5, 8}, P2{19, 7}, P2{12.6, 3.5}}) {
            t.peca(t.traco({12, 15}, {x, y}, 0.8), folha, 3, CHAPADO, SEM);
            t.peca(
                t.poligono({{x - 1, y - 1}, {x + 1, y - 1}, {x + 3.2, y + 5}, {x, y + 4}, {x - 3.2, y + 5}}),
                flor == NENHUMA ? SEA : flor);
        }
        // s mirrors one leaf about x = 12, and the left one gets a higher level than the right.
        for (const double s : {-1., 1.})
            t.peca(t.poligono({{12, 21}, {12 + s * 4, 15.5}, {12 + s * 9, 15}, {12 + s * 5, 20.5}}), folha,
                   s < 0 ? 4 : 3);
    } else {  // tall ears
        // Any forma other than 0 and 1 ends up in this branch. Each point is the tip of an ear.
        for (const auto [x, y] : {P2{6, 4}, P2{12, 2}, P2{18, 5}}) {
            t.peca(t.traco({12, 22}, {x, y + 5}, 0.8), folha, 3, CHAPADO, SEM);
            // The foot of the ear is pulled 16 percent of the way towards x = 12, so the outer
            // ones lean: x = 6 gives 6.96, x = 18 gives 17.04, and the middle one stays upright.
            t.peca(t.traco({x, y + 1.6}, {x + (12 - x) * 0.16, y + 8}, 1.9), flor == NENHUMA ? GOLD : flor);
        }
        // The tie comes last because it has to cover the stems where they run together.
        t.peca(t.caixa(9, 15.6, 15, 17.8), ROSE);
    }
    return t.contornar();
}

Tela minerio(Tinta veio, Tinta rocha) {
    Tela t;
    t.peca(t.poligono({{7, 6}, {14, 3}, {20, 8}, {22, 16}, {18, 21}, {6, 21}, {2, 15}}), rocha, 2, CHAPADO);
    // The facets reuse corners of the outline, such as (7, 6), (2, 15) and (18, 21), so a change
    // to the outline must be carried over here or the shading will stick out or fall short.
    t.pintar(t.poligono({{7, 6}, {14, 3}, {16, 9}, {9, 12}}), rocha, 4);
    t.pintar(t.poligono({{7, 6}, {9, 12}, {7, 18}, {2, 15}}), rocha, 3);
    t.pintar(t.poligono({{18, 13}, {22, 16}, {18, 21}, {14, 21}}), rocha, 1);
    const std::array<Pontos, 3> veios = {{{{10, 7}, {13, 5.4}, {14.5, 8}, {12, 10}},
                                          {{4.5, 13}, {7, 11.4}, {8.4, 15}, {6, 17}},
                                          {{12, 13}, {16.5, 12}, {18, 16}, {14, 18.6}, {11, 16.5}}}};
    for (const Pontos& p : veios) t.peca(t.poligono(p), veio, 3, BISEL, SEM, 1.5);
    return t.contornar();
}

Tela barra(Tinta metal) {
    Tela t;
    // Front, end and top are separate polygons that meet at (9, 11.5) and share their edges.
    // Moving a shared corner in just one of them opens a gap.
    t.peca(t.poligono({{9, 11.5}, {20.5, 6.5}, {22, 13.5}, {8, 20}}), metal, 2, CHAPADO);
    t.peca(t.poligono({{6, 8}, {9, 11.5}, {8, 20}, {2.5, 14.5}}), metal, 3, CHAPADO, SEM);
    t.peca(t.poligono({{6, 8}, {17, 3.5}, {20.5, 6.5}, {9, 11.5}}), metal, 4, CHAPADO, SEM);
    t.pintar(t.poligono({{7.4, 8.4}, {16.6, 4.7}, {17.8, 5.8}, {8.6, 9.7}}), metal, 5);
    t.pintar(t.poligono({{11.5, 14}, {18, 11.2}, {18.4, 12.8}, {11.4, 15.8}}), metal, 1);
    return t.contornar();
}

Tela tora(Tinta casca, Tinta cerne) {
    Tela t;
    const Mascara m = t.traco({7, 15.5}, {17, 9.5}, 5.6);
    t.peca(m, casca, 2);
    // The grain runs on to x = 19, past the end of the log's axis, and & m trims it. Only the line
    // at -2.6 gets level 4; 0.4 and 3 are above zero and get 1.
    for (const double o : {-2.6, 0.4, 3.})
        t.pintar(t.traco({9, 13 + o}, {19, 7 + o}, 0.5) & m, casca, o > 0 ? 1 : 4);
    // The cut face is centred on the start of the log's axis and covers the bark there. The rings
    // after it go from large to small, since a larger one drawn later would hide the smaller.
    t.peca(t.elipse(7, 15.5, 4.6, 5.6), cerne, 3, CHAPADO, SEM);
    t.pintar(t.elipse(7, 15.5, 3.2, 4.1), cerne, 1);
    t.pintar(t.elipse(7, 15.5, 2.2, 3), cerne, 3);
    t.pintar(t.elipse(7, 15.5, 0.9, 1.3), cerne, 1);
    return t.contornar();
}

Tela tabua(Tinta r) {
    Tela t;
    // P2 carries a vertical shift and a level. The lowest plank, shifted by 5, comes first, so
    // each next one lies over it.
    for (const auto [dy, nivel] : {P2{5, 2}, P2{0, 3}, P2{-5, 4}}) {
        const Mascara m = t.poligono({{2, 14 + dy}, {17, 6.5 + dy}, {22, 9 + dy}, {7, 17 + dy}});
        // This piece is only the edge of the plank, 2 units thick, along the near sides. The top
        // face m is painted separately and meets it at (2, 14), (7, 17) and (22, 9), each plus dy.
        t.peca(
            t.poligono({{2, 14 + dy}, {7, 17 + dy}, {22, 9 + dy}, {22, 11 + dy}, {7, 19 + dy}, {2, 16 + dy}}),
            r, 1, CHAPADO, SEM);
        t.pintar(m, r, nivel);
        t.pintar(t.traco({7, 14 + dy}, {17, 9 + dy}, 0.45), r, nivel - 1);
    }
    return t.contornar();
}

Tela couro(Tinta r) {
    Tela t;
    t.peca(t.simetrico(
               {{12, 4}, {9, 2}, {7, 5}, {2, 4}, {4, 9}, {5, 13}, {2, 19}, {6, 18}, {9, 20}, {12, 22.5}}),
           r);
    t.pintar(t.simetrico({{12, 7}, {8.6, 8}, {7.5, 13}, {9, 17}, {12, 18.5}}), r, 4);
    t.pintar(t.traco({12, 8}, {12, 17}, 0.6), r, 2);
    return t.contornar();
}

Tela tecido(Tinta r) {
    Tela t;
    // The loose end goes first so that the roll lies on top of it.
    t.peca(t.poligono({{5, 14}, {18, 14}, {22, 21}, {8, 22}}), r, 2);
    const Mascara m = t.traco({7, 11}, {17, 11}, 5.4);
    t.peca(m, r, 3, CHAPADO);
    t.pintar(m & t.acima(9), r, 4);
    t.pintar(m & t.abaixo(13.6), r, 2);
    t.peca(t.elipse(18, 11, 4, 5.4), r, 4, CHAPADO, SEM);
    t.pintar(t.elipse(18, 11, 2.8, 4), r, 2);
    t.pintar(t.elipse(18, 11, 1.6, 2.4), r, 4);
    // The band spans 5.6 to 16.4, which is 11 plus and minus 5.4, the full height of the roll.
    // Change the roll's radius and these two must follow.
    t.peca(t.caixa(8.5, 5.6, 11, 16.4), GOLD, 3, BISEL, SEM);
    return t.contornar();
}

// k picks the tool by exact name. A name that matches no branch draws nothing, and the outline is
// then taken of an empty canvas.
Tela ferramenta(std::string_view k, const Liga& l) {
    const Tinta me = l.metal;
    Tela t;
    if (k == "picareta") {
        haste(t, 4, 40, WOOD);
        // The middle line of the pick's head: 37 along the shaft at b = 0, 35 at b = 8 and 29 at b
        // = 16. The point in 16. is needed, since b is an int and whole division would give 0 for
        // anything short of 16.
        const auto curva = [](int b) { return 37 - 8 * (b / 16.) * (b / 16.); };
        const Mascara m = t.onde_diagonal([&](int a, int b) {
            const double v = std::abs(b / 16.);
            // The head thins out towards its tips: the half thickness is 3.36 in the middle, 1.76
            // at b = 8 and 0.16 at b = 16. The 1.05 keeps it just above zero there, and v <= 1
            // ends the head.
            return v <= 1 && std::abs(a - curva(b)) <= 3.2 * (1.05 - v);
        });
        t.peca(m, me);
        t.pintar(m & t.onde_diagonal([&](int a, int b) { return a > curva(b) + 0.9; }), me, 5);
        t.peca(t.faixa(32, 40, -2, 2), l.guarnicao);
    } else if (k == "foice") {
        // One disc less a smaller, shifted one leaves a crescent, and the band then cuts away the
        // part beside the handle.
        const Mascara m = t.elipse(13.5, 10, 9) - t.elipse(15.4, 12.2, 7.4) - t.faixa(0, 19, -1, 24);
        t.peca(m, me);
        // Taking away a disc with the same centre but radius 8 instead of 9 leaves an outer rim 1
        // unit wide, the cutting edge.
        t.pintar(m - t.elipse(13.5, 10, 8), me, 5);
        haste(t, 4, 19, WOOD);
        t.peca(t.faixa(16, 20, -3, 3), l.guarnicao);
    } else if (k == "vara") {
        haste(t, 4, 44, WOOD, 0, 4);
        punho(t, 4, 13, ROSE);
        // The line ends at y = 17, inside the float drawn next, so its end stays hidden.
        t.pintar(t.caixa(20.6, 3, 21.4, 17), SNOW, 4);
        t.peca(t.elipse(20.5, 16.5, 2), ROSE, 3, CHAPADO);
        t.pintar(t.elipse(20.5, 15.6, 1.4, 0.8), SNOW, 5);
        const P2 carretel = na_diagonal(16, 3.6);
        t.peca(t.elipse(carretel.x, carretel.y, 2.2), me, 3, BOLA);
    } else if (k == "faca") {
        const Mascara m = t.diagonal({{18, -3}, {35, -3}, {41, 3.6}, {37, 4}, {18, 3}});
        t.peca(m, me, 3, CHAPADO);
        // The bands reach from 2 to 24 and from -24 to -2 only to be wider than the blade; & m
        // does the real cutting.
        t.pintar(m & t.faixa(0, 48, 2, 24), me, 5);
        t.pintar(m & t.faixa(0, 48, -24, -2), me, 2);
        punho(t, 7, 17, l.punho, 2);
        t.peca(t.faixa(17, 19, -3, 3), l.guarnicao);
    } else if (k == "martelo") {
        haste(t, 5, 37, WOOD);
        t.peca(t.faixa(26, 35, -8, 6), me);
        // The cap overlaps the head from -8 to -7, so no gap can show between them.
        t.peca(t.faixa(25, 35, -10, -7), me, 4, BISEL, 1);
    } else if (k == "machadinha") {
        haste(t, 6, 37, WOOD);
        const Mascara m = t.diagonal({{27, -1}, {21, -9}, {25, -12}, {33, -11}, {36, -7}, {33, -1}});
        t.peca(m, me);
        // The border of the edge drifts with a: it lies at b = -8.6 for a = 28 and at -9 for a =
        // 36.
        t.pintar(m & t.onde_diagonal([](int a, int b) { return b < -8.6 - (a - 28) * 0.05; }), me, 5);
    } else if (k == "balde") {
        t.peca(t.simetrico({{12, 8}, {3.5, 8}, {6, 21}, {12, 22}}), WOOD);
        t.peca(t.elipse(12, 8, 8.6, 3), WOOD, 4, CHAPADO);
        t.peca(t.elipse(12, 8.4, 7, 2), SEA, 4, CHAPADO);
        t.pintar(t.elipse(10, 8, 2.5, 0.8), SEA, 5);
        t.peca(t.poligono({{4.6, 13}, {19.4, 13}, {19, 15}, {5, 15}}), me, 3, CHAPADO, SEM);
        // Only the part of the ring above 7 is kept; the rest would run across the water and the
        // staves.
        t.pintar((t.elipse(12, 8, 9, 7) - t.elipse(12, 8, 7.9, 6)) & t.acima(7), me, 4);
    }
    return t.contornar();
}

Tela pergaminho(Tinta selo, bool selado) {
    Tela t;
    t.peca(t.poligono({{5, 6}, {18, 4}, {19, 18}, {6, 20}}), SAND, 4, CHAPADO);
    // The pairs are a height and an end x, and the lines rise by 1 to follow the tilt of the
    // sheet.
    for (const auto [y, ate] : {P2{9, 16}, P2{11.4, 16}, P2{13.8, 13}})
        t.pintar(t.traco({8, y}, {ate, y - 1}, 0.5), SAND, 1);
    t.peca(t.traco({5, 5.6}, {19, 3.6}, 2.1), SAND, 4);
    t.peca(t.traco({6, 20}, {20, 18}, 2.1), SAND, 4);
    for (const auto [x, y] : {P2{4, 5.8}, P2{20, 3.5}, P2{5, 20.2}, P2{21, 17.9}})
        t.peca(t.elipse(x, y, 1.5, 2), WOOD, 3, CHAPADO, SEM);
    // selo has no effect unless selado is set.
    if (selado) {
        t.peca(t.elipse(14.5, 14.5, 3.5), selo, 3, BOLA);
        t.pintar(t.elipse(14.5, 14.5, 1.2), selo, 1);
    }
    return t.contornar();
}

Tela chave(Tinta metal, Tinta pedra) {
    Tela t;
    haste(t, 5, 30, metal);
    t.peca(t.diagonal({{8, 1}, {8, 5.5}, {11, 5.5}, {11, 3.4}, {13, 3.4}, {13, 8}, {16, 8}, {16, 1}}), metal,
           3, BISEL, SEM);
    const auto [x, y] = na_diagonal(34, 0);
    t.peca(t.elipse(x, y, 5.4) - t.elipse(x, y, 2.5), metal);
    t.peca(t.faixa(26, 28, -3, 3), metal, 4);
    // At 2.6 the stone is slightly larger than the 2.5 hole in the ring, so it fills it to the
    // edge. Without a stone the hole stays open.
    if (pedra != NENHUMA) t.peca(t.elipse(x, y, 2.6), pedra, 3, BOLA);
    return t.contornar();
}

Tela barco(Tinta vela, Tinta casco, int tamanho) {
    Tela t;
    t.peca(t.poligono({{2, 15}, {22, 15}, {19, 21.5}, {5.5, 21.5}}), casco);
    t.pintar(t.poligono({{3.4, 18}, {20.6, 18}, {20, 19.4}, {4.4, 19.4}}), casco, 1);
    t.peca(t.poligono({{1, 12.4}, {4, 14}, {19, 14}, {23, 11.4}, {22.4, 16}, {2, 16}}), casco, 4, BISEL, 1);
    t.peca(t.caixa(11, 1, 13, 14), WOOD);
    // Sizes above 1 get one square sail on a yard, while 1 and below get two triangular ones that
    // leave the mast visible between x = 11 and 13.
    if (tamanho > 1) {
        const Mascara m = t.poligono({{5, 3}, {19, 3}, {20.5, 8}, {18.5, 12.4}, {5.5, 12.4}, {6.6, 8}});
        t.peca(m, vela, 4, CHAPADO);
        t.pintar(m & t.a_esquerda(9), vela, 5);
        t.pintar(m & t.a_direita(16.5), vela, 3);
        t.pintar(m & t.abaixo(11), vela, 2);
        // The emblem changes to ROSE on a gold sail, where GOLD would hardly stand out.
        t.pintar(t.elipse(12.6, 7.4, 2.4), vela == GOLD ? ROSE : GOLD, 4);
        t.peca(t.caixa(4, 2, 20, 4), WOOD, 3, CHAPADO, SEM);
    } else {
        t.peca(t.poligono({{13, 2.5}, {21, 12.5}, {13, 12.5}}), vela, 4);
        t.peca(t.poligono({{11, 4}, {4, 12.5}, {11, 12.5}}), vela, 3);
    }
    return t.contornar();
}

Tela caixote(Tinta madeira, Tinta fita) {
    Tela t;
    t.peca(t.poligono({{2, 8}, {13, 4}, {22, 7}, {22, 17}, {12, 22}, {2, 18}}), madeira, 3, CHAPADO);
    t.pintar(t.poligono({{2, 8}, {13, 4}, {22, 7}, {12, 11.5}}), madeira, 5);
    t.pintar(t.poligono({{12, 11.5}, {22, 7}, {22, 17}, {12, 22}}), madeira, 2);
    // One outline bends over the edge of the box: the slanted part crosses the top, the strip from
    // x = 15 to 18 hangs down the front. The next call lightens the top part alone.
    t.peca(t.poligono({{6, 6.6}, {9, 5.5}, {18, 8.8}, {18, 19}, {15, 20.4}, {15, 10.2}}), fita, 3, CHAPADO,
           1);
    t.pintar(t.poligono({{6, 6.6}, {9, 5.5}, {18, 8.8}, {15, 10.2}}), fita, 4);
    return t.contornar();
}

Tela bau(Tinta madeira, Tinta ferragem) {
    Tela t;
    t.peca(t.caixa(2.5, 11, 21.5, 21), madeira);
    t.peca(t.simetrico({{12, 4}, {5, 4}, {2.5, 8}, {2.5, 12}, {12, 12}}), madeira, 4);
    for (const double x : {5., 19.}) t.peca(t.caixa(x - 1.5, 4, x + 1.5, 21), ferragem, 3, BISEL, 1);
    // The lid reaches down to 12 and the box starts at 11; this band, from 11 to 13, covers the
    // seam.
    t.peca(t.caixa(2.5, 11, 21.5, 13), ferragem, 3, CHAPADO, 1);
    t.peca(t.caixa(9.6, 10, 14.4, 16), ferragem, 4);
    t.pintar(t.caixa(11, 12, 13, 14.6), ferragem, 0);
    return t.contornar();
}

Tela bolsa(Tinta pano, Tinta fita) {
    Tela t;
    t.peca(t.elipse(12, 15, 8.6, 7.2), pano, 3, BOLA);
    t.peca(t.simetrico({{12, 3}, {6, 2.5}, {8.6, 8}, {12, 9}}), pano, 4);
    t.peca(t.caixa(7.5, 7, 16.5, 9.4), fita);
    t.peca(t.elipse(12, 15, 3.4), GOLD, 3, BOLA);
    return t.contornar();
}

Tela moedas(Tinta r) {
    Tela t;
    for (const auto [x, y] : {P2{14.5, 17}, P2{8, 16}, P2{12.5, 8.5}}) {
        t.peca(t.elipse(x, y, 5.6, 5), r, 2);
        t.pintar(t.elipse(x, y, 4, 3.5), r, 3);
        // The lit side is where px + py stays under x + y - 0.5: for the coin at (8, 16) the limit
        // is 23.5. The bindings are copied with x = x because lambdas could not capture structured
        // bindings directly before C++20.
        t.pintar(t.elipse(x - 0.4, y, 3.6, 3.2) &
                     t.onde([x = x, y = y](double px, double py) { return px + py < x + y - 0.5; }),
                 r, 4);
        t.pintar(t.caixa(x - 0.8, y - 2, x + 0.7, y + 2), r, 1);
    }
    return t.contornar();
}

Tela dente(Tinta r, Tinta raiz) {
    Tela t;
    t.peca(t.poligono({{5, 3}, {12, 2}, {19, 5}, {20, 12}, {16, 19}, {8, 22.5}, {12, 16}, {12, 10}}), r, 4);
    t.peca(t.poligono({{4, 2.6}, {11, 2}, {12.5, 7.4}, {9, 9}, {4.5, 7}}), raiz, 2);
    return t.contornar();
}

Tela pena(Tinta r) {
    Tela t;
    t.peca(t.diagonal({{12, 0}, {16, -5}, {30, -7}, {43, -1}, {40, 5}, {28, 6}, {16, 3}}), r, 3, LAMINA);
    t.pintar(t.faixa(6, 39, 0, 0), SAND, 4);
    // Barbs fall on one side only, at a = 9, 17, 25 and so on. pintada() holds them to what is
    // already drawn, so this must come after the feather itself.
    t.pintar(t.onde_diagonal([](int a, int b) { return b > 0 && a % 8 == 1; }) & t.pintada(), r, 1);
    return t.contornar();
}

Tela gosma(Tinta r) {
    Tela t;
    t.peca(t.simetrico({{12, 6}, {7, 7}, {3, 13}, {2, 19}, {6, 21.5}, {12, 21.5}}), r, 4, BOLA);
    t.pintar(t.elipse(8, 11, 1.6), SNOW, 5);
    t.pintar(t.elipse(15.5, 16, 1.6), r, 1);
    t.pintar(t.elipse(15.1, 15.7, 0.9), r, 5);
    return t.contornar();
}

Tela semente(Tinta r, Tinta saco) {
    Tela t;
    t.peca(t.simetrico({{12, 6}, {5, 7}, {4, 20}, {7, 22}, {12, 22}}), saco, 2);
    t.peca(t.simetrico({{12, 4.5}, {4.5, 4}, {5.5, 8.6}, {12, 9.6}}), saco);
    // Without a colour the sack gets a blank label and the function ends here, skipping the seed
    // below.
    if (r == NENHUMA) {  // a label for the picture of what comes of it
        t.peca(t.elipse(12, 15.2, 6.6, 5.8), SAND, 5, CHAPADO, 1);
        return t.contornar();
    }
    t.peca(t.elipse(12, 15.4, 4.3), r, 2, CHAPADO, 1);
    t.pintar(t.poligono({{12, 18.6}, {9, 15}, {9.4, 12.6}, {12, 14.6}, {14.6, 12.6}, {15, 15}}), r, 5);
    return t.contornar();
}

Tela pote(Tinta r, Tinta tampa) {
    Tela t;
    t.peca(t.elipse(12, 14.5, 8, 7.4), r, 2, BOLA);
    t.peca(t.caixa(7, 4.6, 17, 8.2), r);
    t.peca(t.caixa(6, 2.6, 18, 5.4), tampa);
    return t.contornar();
}

}  // namespace icones
