/*
 * Paints the standing things of the world, one picture per call: posts with light, wells, fences,
 * bridge edges, market goods, boats. A picture is built from back to front, so a later stroke
 * covers an earlier one and the order of the calls is part of the shape. Colours are steps on a
 * ramp, lower ones for shade and higher ones for light, which mostly falls from the left. Before
 * it is returned, a picture gets its foot point `pe`, and many also a ground shadow `sombra`; lit
 * things add an entry to `brilhos`. What looks irregular comes from remainders of positions, not
 * from chance.
 */
#include "ferramentas/arte_mundo/arte/coisas.h"

#include "ferramentas/arte_mundo/arte/moldes.h"

namespace arte {

namespace {

// The flame of a torch: its tip sways, and now and then it ducks.
void chama(Quadro& p, int x, int y, int quadro) {
    // The flame is cut at row 3: the three rows above move with `quadro`, the four below stay
    // where they are. Frame 1 takes the tip one right and one up, frame 3 one left and one down,
    // and other frames leave it at rest. The lower piece is pasted last, so a ducking tip goes
    // under it.
    Quadro f(7, 7);
    f.estampar(CHAMA, {{'a', ember2}, {'b', ember3}, {'c', ember5}, {'d', ember6}}, 0, 0);
    const int dx = quadro == 1 ? 1 : quadro == 3 ? -1 : 0;
    p.colar(f.recorte(0, 0, 7, 3), x + dx, y - (quadro == 1) + (quadro == 3)),
        p.colar(f.recorte(0, 3, 7, 4), x, y + 3);
}

}  // namespace

// `quadro` matters only for a lit fire bowl; the lantern looks the same in all frames. Both shapes
// end on row 34, which lets them share one foot point and one shadow.
Quadro lampiao(Povo povo, bool aceso, int quadro) {
    Quadro p(16, 38);
    if (povo == Povo::rerez) {  // a fire bowl on a post of clay
        p.caixa(5, 32, 7, 3, sand2), p.caixa(5, 32, 7, 1, sand4);
        p.caixa(7, 14, 3, 18, skinA2), p.caixa(9, 14, 1, 18, skinA0), p.caixa(7, 14, 1, 18, skinA3);
        p.caixa(3, 11, 11, 3, gold3), p.caixa(3, 11, 11, 1, gold5), p.caixa(4, 14, 9, 1, gold1);
        // The flame fills rows 4 to 10 and so stands right on the rim at row 11. Unlit, a line of
        // dark wood takes its place.
        if (aceso)
            chama(p, 5, 4, quadro);
        else
            p.caixa(5, 10, 7, 1, wood1);
    } else {
        const Escala t = povo == Povo::zavivu ? INK : STONE;
        // `b` is the darkest step used of the ramp; the lantern's metal also takes b + 1 and b +
        // 2, so changing `b` shifts the whole body and keeps its contrast.
        const int b = povo == Povo::zavivu ? 2 : 1;
        p.caixa(4, 33, 8, 2, t[b]), p.caixa(5, 31, 6, 2, t[b + 1]), p.caixa(4, 33, 8, 1, t[b + 2]);
        p.caixa(7, 12, 2, 20, t[b + 1]), p.caixa(8, 12, 1, 20, t[b]), p.caixa(7, 20, 1, 4, t[b + 2]);
        p.caixa(5, 13, 6, 1, t[b]);
        p.caixa(4, 5, 8, 8, t[b]), p.caixa(5, 6, 6, 6, aceso ? gold4 : snow2);
        if (aceso)
            p.caixa(5, 6, 4, 4, gold5), p.caixa(6, 7, 2, 3, ember6), p.caixa(9, 10, 2, 2, ember4);
        else
            p.caixa(5, 6, 2, 3, snow4), p.caixa(8, 10, 3, 2, snow1);
        p.caixa(3, 4, 10, 1, t[b + 1]), p.caixa(5, 2, 6, 2, t[b]), p.caixa(5, 2, 3, 1, t[b + 2]),
            p.caixa(7, 1, 2, 1, t[b]);
        // Snow has to come after the cap and the eave, as it covers the same rows.
        if (povo == Povo::vyrthen) p.caixa(4, 2, 7, 2, snow5), p.caixa(3, 4, 10, 1, snow3);
    }
    if (aceso) p.brilhos.push_back({8, 9, 15});
    p.pe = {8, 34};
    p.sombra = {2, 0, 6, 2};
    return p;
}

Quadro poco(Povo povo) {
    Quadro p(34, 40);
    const Escala t = povo == Povo::rerez ? SAND : STONE;
    const int b = povo == Povo::zavivu ? 4 : 3;
    p.elipse(17, 33, 13, 5, t[b - 1]), p.caixa(4, 24, 27, 9, t[b - 1]);
    // Three courses of stones, 4 rows apart, with the middle one pushed 3 to the right so that the
    // joints do not line up. Stones are 6 wide on a step of 7, and the gap shows the darker wall
    // behind. The last one is cut at column 31: in the middle course k runs 7, 14, 21, 28, and the
    // stone at 28 is 3 wide.
    for (int j = 0; j < 3; ++j)
        for (int y = 25 + 4 * j, k = 4 + (j % 2) * 3; k < 31; k += 7) {
            p.caixa(k, y, k < 25 ? 6 : 31 - k, 3, t[k < 18 ? b : b - 1]);
            p.caixa(k, y, k < 25 ? 5 : 1, 1, t[k < 18 ? b + 1 : b]);
        }
    // Wipes out what the round base left below row 35, so the wall ends in a flat foot. It must
    // follow the ellipse and come before anything meant to stay in those rows.
    p.caixa(0, 36, 34, 4, nada);
    p.elipse(17, 23, 13, 5, t[b + 1]), p.elipse(17, 23, 10, 3.4, ink1), p.elipse(17, 24, 8, 2, sea2);
    p.caixa(13, 24, 4, 1, sea4);
    // The posts start at row 7, behind the roof that is painted next and reaches down to row 11.
    for (int k : {5, 26}) poste(p, k, 7, 18);
    const Escala teto = de(povo, SEA, ROSE, INK);
    Mascara m = p.mascara_vazia();
    m.poligono({{5, 1}, {28, 1}, {33, 11}, {0, 11}});
    escamas(p, m, teto, 3, 0, 1);
    p.caixa(0, 11, 34, 1, teto[1]), p.caixa(5, 1, 24, 1, teto[5]);
    if (povo == Povo::vyrthen) {
        p.caixa(5, 0, 24, 5, snow5), p.caixa(3, 4, 9, 2, snow5), p.caixa(18, 4, 10, 3, snow4);
        p.caixa(5, 0, 24, 1, snow2), p.caixa(0, 10, 34, 2, snow5);
    }
    p.caixa(16, 12, 1, 8, wood5), p.caixa(14, 18, 6, 4, wood3), p.caixa(14, 18, 6, 1, wood5),
        p.caixa(14, 20, 6, 1, ink4);
    p.pe = {17, 34};
    p.sombra = {3, -1, 16, 5};
    return p;
}

// The heart of a square: a basin 56 broad, a column with a second bowl.
Quadro fonte(Escala tons, int b, int quadro) {
    // The tones run from t(b - 3) to t(b + 2), so the ramp needs three steps below `b` and two
    // above it.
    Quadro p(62, 52);
    auto t = [&](int i) { return tons[i]; };
    p.elipse(30.5, 38, 29, 12, t(b - 2)), p.elipse(30.5, 35, 29, 12, t(b)), p.caixa(2, 35, 58, 3, t(b - 1));
    // The basin's mask less the same ellipse 4 rows higher leaves the crescent of outer wall that
    // faces the player.
    Mascara bacia = p.mascara_vazia(), borda = bacia;
    bacia.elipse(30.5, 38, 29, 12), borda.elipse(30.5, 34, 29, 12);
    p.pintar(bacia & ~borda, t(b - 1));
    // Joints go only on pixels that still have the wall's colour, read back from the picture. This
    // must therefore run before the rim and the water are painted, and it breaks if the wall gets
    // another tone.
    for (int x = 5; x < 58; x += 9)
        for (int y = 34; y < 51; ++y)
            if (bacia(x, y) && p.em(x, y) == t(b - 1)) p.ponto(x, y, t(b - 2));
    // A basin pixel with none below it is the lowest of its column; these together make the dark
    // line at the foot.
    bacia.cada([&](int x, int y) {
        if (!bacia(x, y + 1)) p.ponto(x, y, t(b - 3));
    });
    p.elipse(30.5, 33.5, 28, 11, t(b + 1)), p.elipse(30.5, 34, 25, 9, t(b - 2)),
        p.elipse(30.5, 35, 24, 8, sea3);
    p.elipse(29, 34, 17, 5, sea4), p.elipse(30, 35, 12, 3.2, sea3);
    p.caixa(12, 34, 7, 1, sea6), p.caixa(41, 37, 6, 1, sea5), p.caixa(22, 40, 8, 1, sea5);
    p.caixa(27, 18, 8, 17, t(b)), p.caixa(27, 18, 2, 17, t(b + 2)), p.caixa(33, 18, 2, 17, t(b - 2));
    p.caixa(25, 33, 12, 3, t(b)), p.caixa(25, 35, 12, 1, t(b - 2));
    p.elipse(30.5, 17, 12, 4.5, t(b - 1)), p.elipse(30.5, 15.5, 12, 4, t(b + 1)),
        p.elipse(30.5, 15.5, 10, 2.8, sea4);
    p.caixa(29, 5, 3, 11, sea5), p.caixa(30, 3, 1, 12, sea6);
    for (int s : {-1, 1}) {
        p.linha(30 + s * 2, 5, 30 + s * 6, 9, sea6), p.linha(30 + s * 6, 9, 30 + s * 7, 14, sea5);
        // One pixel in five is bright, and it falls one row per frame: k = 4, 9, 14 in frame 0,
        // then 0, 5, 10, 15 in frame 1. The cycle closes after 5 frames. The 15 keeps the
        // remainder from going negative for `quadro` up to 15.
        for (int k = 0; k < 16; ++k)
            p.ponto(30 + s * 12, 17 + k, (k + 15 - quadro) % 5 < 4 ? sea5 : sea6),
                p.ponto(30 + s * 11, 18 + k, sea4);
        p.caixa(30 + s * 12 - 2, 33, 5, 1, sea6);
    }
    p.pe = {31, 47};
    p.sombra = {3, -4, 31, 12};
    return p;
}

Quadro totem(bool ligado, Escala tons) {
    Quadro p(36, 52);
    const Cor runa = tons[ligado ? 5 : 1];
    // A sleeping crystal keeps its facets but loses its range: steps 3, 4 and 5 all fall to 2, and
    // step 2 falls to 1.
    auto g = [&](int i) { return tons[ligado ? i : 1 + i / 3]; };
    p.elipse(17.5, 45, 16, 5.5, stone2), p.elipse(17.5, 43.5, 16, 5.5, stone4),
        p.elipse(17, 43, 13, 4, stone3);
    // The smaller ellipse covers the middle of the larger one, leaving a thin ring that takes the
    // crystal's colour when lit.
    p.elipse(17.5, 43, 11.5, 3.2, ligado ? tons[3] : stone2), p.elipse(17.5, 43, 9.5, 2.4, stone4);
    p.poligono({{8, 42}, {10, 24}, {14, 22}, {14, 42}}, stone4),
        p.poligono({{27, 42}, {25, 24}, {21, 22}, {21, 42}}, stone3);
    p.caixa(8, 41, 7, 2, stone2), p.caixa(21, 41, 7, 2, stone1);
    p.linha(10, 24, 8, 41, stone6), p.linha(25, 24, 27, 41, stone1);
    p.estampar(RUNA[0], {{'a', runa}}, 10, 30), p.estampar(RUNA[1], {{'a', runa}}, 23, 30);
    p.poligono({{17.5, 3}, {23, 13}, {17.5, 26}, {12, 13}}, g(3)),
        p.poligono({{17, 3}, {12, 13}, {17, 15}}, g(5));
    p.poligono({{12, 14}, {17, 16}, {17, 25}}, g(4)), p.poligono({{18, 16}, {23, 13}, {18, 25}}, g(2));
    p.ponto(24, 13, g(2));  // the edge catches the eye there
    p.linha(18, 3, 18, 25, g(3)), p.caixa(14, 9, 1, 3, ligado ? snow5 : g(4));
    if (ligado) p.brilhos.push_back({17, 14, 18});
    p.pe = {18, 46};
    p.sombra = {2, 0, 18, 6};
    return p;
}

namespace {

// The order is light, middle, dark; both fences unpack it by position.
std::array<Cor, 3> cores_da_cerca(Cerca tipo) {
    switch (tipo) {
        case Cerca::branca:
            return {snow5, stone6, stone4};
        case Cerca::pedra:
            return {stone5, stone3, stone1};
        case Cerca::osso:
            return {sand5, stone5, ink3};
        default:
            return {wood5, wood4, wood2};
    }
}

}  // namespace

// Posts are 4 wide and stand 16 apart, so the picture ends with its last post: 3 posts give 36
// columns, with posts at 0, 16 and 32. `postes` must be at least 1. The rails come first and the
// posts cover them.
Quadro cerca(int postes, Cerca tipo) {
    Quadro p(postes * 16 - 12, 17);
    const auto [claro, medio, escuro] = cores_da_cerca(tipo);
    const int w = p.largura();
    for (int y : {5, 10})
        p.caixa(1, y, w - 2, 2, medio), p.caixa(1, y, w - 2, 1, claro), p.caixa(1, y + 2, w - 2, 1, escuro);
    for (int k = 0; k < w; k += 16) {
        p.caixa(k, 2, 4, 13, medio), p.caixa(k, 2, 1, 13, claro), p.caixa(k + 3, 2, 1, 13, escuro);
        p.caixa(k, 1, 3, 1, claro), p.caixa(k, 14, 4, 1, escuro);
    }
    p.pe = {w / 2, 14};
    p.sombra = {2, 0, w / 2., 1.6};
    return p;
}

// The same fence running away from the player, with a post on every second tile. For `postes` = 2
// the height is 46 and the posts start at rows 0 and 32. The shadow is moved up by half the
// height, since it lies along the whole run and not just at the foot.
Quadro cerca_em_pe(int postes, Cerca tipo) {
    Quadro p(5, postes * 16 + 14);
    const auto [claro, medio, escuro] = cores_da_cerca(tipo);
    const int h = p.altura();
    p.caixa(1, 4, 1, h - 9, medio), p.caixa(2, 4, 1, h - 9, escuro);
    for (int k = 0; k <= postes * 16; k += 32) {
        p.caixa(0, k + 1, 5, 11, medio), p.caixa(0, k + 1, 1, 11, claro), p.caixa(4, k + 1, 1, 11, escuro);
        p.caixa(0, k, 5, 3, claro), p.caixa(4, k + 1, 1, 2, medio), p.caixa(0, k + 12, 5, 1, escuro);
    }
    p.pe = {2, h - 3};
    p.sombra = {3, -h / 2., 4, h / 2. + 1};
    return p;
}

// `cantos` has the corner bits of `caso`: NW 1, NE 2, SW 4, SE 8. The tile sits 7 rows down in the
// picture, leaving room above for the parapet and below for a wall of 15 rows. With no corner or
// all four set, nothing is painted.
Quadro beira_de_ponte(int cantos) {
    constexpr int ALTO = 7, LADO = 16, MURO = 15, GROSSO = 2;
    Quadro p(LADO, ALTO + LADO + MURO);
    // Blends the four corners at the pixel's centre and calls it firm above one half. With
    // `cantos` = 3 the value is 1 - v, so rows 0 to 7 are firm. Clamping lets probes past the tile
    // read its border, so a deck that runs on into the next tile gets no edge there.
    const auto firme = [cantos](int x, int y) {
        const double u = std::clamp((x + .5) / LADO, 0., 1.), v = std::clamp((y + .5) / LADO, 0., 1.);
        const auto canto = [cantos](int qual) { return cantos & qual ? 1. : 0.; };
        return (canto(1) * (1 - u) + canto(2) * u) * (1 - v) + (canto(4) * (1 - u) + canto(8) * u) * v > .5;
    };
    const bool reta = cantos == 3;  // room for an arch
    for (int x = 0; x < LADO; ++x)
        for (int y = 0; y < LADO; ++y) {
            // Only a firm pixel with none below it drops a wall; sides and back edges have no face
            // to show.
            if (!firme(x, y) || firme(x, y + 1)) continue;
            // Half an ellipse, 12 columns wide, opened from the bottom of the wall. At x = 7 `vao`
            // is 9, so k from 7 to 15 is open, the first of them dark as the underside of the
            // arch; at x = 2 it is 3.
            const double u = (x - 7.5) / 6;
            const int vao = reta && std::abs(u) < 1 ? static_cast<int>(10 * std::sqrt(1 - u * u)) : 0;
            for (int k = 1; k <= MURO; ++k) {
                // A level joint every 5 rows, and upright ones every 8 columns that shift by 4
                // from course to course.
                const bool junta = k % 5 == 0 || (x + k / 5 * 4) % 8 == 0;
                const Cor pedra = junta ? stone1 : stone2, sombra = k == MURO - vao + 1 ? ink2 : sea0;
                p.ponto(x, ALTO + y + k, k > MURO - vao ? sombra : pedra);
            }
        }
    // Rows go from back to front, after the wall, so that a nearer piece of parapet covers what
    // stands behind it. Swapping the two loops would spoil that overlap.
    for (int y = 0; y < LADO; ++y)
        for (int x = 0; x < LADO; ++x) {
            bool beira = false;
            // A pixel belongs to the parapet when open space lies within 2 pixels of it, straight
            // in any of four directions.
            for (int k = 1; k <= GROSSO; ++k)
                beira = beira || !firme(x - k, y) || !firme(x + k, y) || !firme(x, y - k) || !firme(x, y + k);
            if (!firme(x, y) || !beira) continue;
            for (int k = 0; k < ALTO - 1; ++k)
                p.ponto(x, ALTO + y - k, x % 8 == 3 || k == 0 ? stone1 : stone3);
            // The cap lies just above the 6 rows of side, as ALTO + y - 6 is y + 1. It is brighter
            // where the left or the upper neighbour is open.
            p.ponto(x, y + 1, !firme(x - 1, y) || !firme(x, y - 1) ? stone6 : stone5);
        }
    p.pe = {LADO / 2, ALTO + LADO / 2};
    return p;
}

Quadro placa_de_caminho(int bracos) {
    Quadro p(26, 28);
    poste(p, 11, 2, 24);
    p.caixa(3, 5, 18, 6, wood4), p.caixa(3, 5, 18, 1, wood6), p.caixa(3, 10, 18, 1, wood2);
    p.caixa(21, 6, 1, 4, wood4), p.caixa(22, 7, 1, 2, wood4), p.caixa(6, 7, 5, 1, wood2),
        p.caixa(12, 7, 6, 1, wood2);
    if (bracos > 1) {
        p.caixa(5, 13, 16, 5, wood3), p.caixa(5, 13, 16, 1, wood5), p.caixa(5, 17, 16, 1, wood1);
        p.caixa(4, 14, 1, 3, wood3), p.ponto(3, 15, wood3), p.caixa(8, 15, 8, 1, wood1);
    }
    p.pe = {12, 25};
    p.sombra = {2, 0, 6, 2};
    return p;
}

Quadro barril(Cor dentro) {
    Quadro p(14, 17);
    for (int y = 3; y < 16; ++y) {
        // The two rows at either end are one pixel narrower on both sides, which gives the barrel
        // its belly.
        const int e = y == 3 || y == 4 || y == 14 || y == 15;
        for (int x = 1 + e; x < 13 - e; ++x) {
            // Shades the staves by their place from 0 to 1 across: column 3 (.18) catches the
            // light, column 7 (.55) is in half shade, and columns from 10 on are dark.
            const double k = (x - 1) / 11.;
            p.ponto(x, y, .1 < k && k < .25 ? wood5 : k < .5 ? wood4 : k < .8 ? wood3 : wood2);
        }
    }
    for (int y : {6, 12}) p.caixa(1, y, 12, 1, ink4), p.caixa(2, y, 3, 1, ink6), p.caixa(9, y, 4, 1, ink2);
    p.caixa(3, 15, 8, 1, wood1);
    p.elipse(6.5, 3, 5, 2, wood5), p.elipse(6.5, 3, 3.6, 1.2, dentro == nada ? wood4 : dentro);
    p.pe = {7, 14};
    p.sombra = {2, 0, 7, 2.5};
    return p;
}

// `nada` leaves the crate empty. Any other colour is also used one step up and one step down, so
// it should have neighbours on its ramp.
Quadro caixote(Cor dentro) {
    Quadro p(16, 17);
    p.caixa(1, 5, 14, 11, wood3), p.caixa(1, 1, 14, 5, wood5);
    p.caixa(2, 2, 12, 3, dentro == nada ? wood4 : dentro);
    if (dentro != nada)
        for (int k = 2; k < 13; k += 3)
            p.caixa(k, 1, 3, 3, dentro), p.ponto(k, 1, dentro + 1), p.ponto(k + 2, 3, dentro - 1);
    p.caixa(1, 6, 14, 2, wood4), p.caixa(1, 13, 14, 2, wood4), p.caixa(1, 8, 14, 1, wood2),
        p.caixa(1, 15, 14, 1, wood1);
    p.caixa(1, 5, 2, 11, wood4), p.caixa(13, 5, 2, 11, wood2);
    p.pe = {8, 15};
    p.sombra = {2, 0, 8, 2};
    return p;
}

Quadro barraca(Escala pano, const std::array<Cor, 3>& mercadoria) {
    Quadro p(48, 44);
    for (int k : {3, 42}) poste(p, k, 8, 34);
    p.caixa(4, 26, 40, 15, wood3), p.caixa(4, 26, 40, 2, wood5), p.caixa(4, 40, 40, 1, wood1);
    for (int k = 9; k < 44; k += 8) p.caixa(k, 28, 1, 12, wood2);
    p.caixa(6, 14, 36, 12, wood1);
    for (int i = 0; i < 3; ++i) {
        const int x = 7 + i * 12;
        const Cor g = mercadoria[i];
        // Six pieces of a heap, the lowest three first, so that the upper ones rest on them. `g`
        // needs a ramp step on both sides here too.
        for (auto [a, b] : {std::pair{0, 5}, {3, 5}, {6, 5}, {1, 2}, {5, 2}, {3, 0}})
            p.caixa(x + a, 18 + b, 4, 3, g), p.caixa(x + a, 18 + b, 2, 1, g + 1),
                p.ponto(x + a + 3, 20 + b, g - 1);
        p.caixa(x - 1, 25, 12, 2, wood6), p.caixa(x - 1, 27, 12, 1, wood3);
    }
    auto listra = [](int x) { return ((x + 24) / 6) % 2; };
    // The edge moves out by one every 4 rows, from column 3 at the top to 0 at the last row, while
    // the cloth darkens from step 4 to 2.
    for (int y = 0; y < 13; ++y)  // the roof slopes to the player
        for (int a = 3 - y / 4, x = a; x < 48 - a; ++x) {
            const bool cor = listra(x);
            const Cor branco = y > 9 ? sand3 : sand5;
            p.ponto(x, y + 1, cor ? pano[y > 9 ? 2 : y > 1 ? 3 : 4] : branco);
        }
    // The hanging hem: under each stripe of 6 columns a tongue 4 wide, then 2 wide. It shares the
    // period of `listra`, so the tongues and the stripes stay in line.
    for (int x = 0; x < 48; ++x) {
        const int k = x % 6;
        if (k != 0 && k != 5) p.ponto(x, 14, listra(x) ? pano[2] : sand3);
        if (k == 2 || k == 3) p.ponto(x, 15, listra(x) ? pano[1] : sand2);
    }
    p.pe = {24, 40};
    p.sombra = {3, 0, 24, 4};
    return p;
}

Quadro banco() {
    Quadro p(26, 14);
    p.caixa(1, 1, 24, 3, wood5), p.caixa(1, 3, 24, 1, wood3);
    p.caixa(0, 6, 26, 3, wood4), p.caixa(0, 6, 26, 1, wood6), p.caixa(0, 9, 26, 1, wood2);
    for (int k : {2, 22}) p.caixa(k, 4, 2, 2, wood2), p.caixa(k, 10, 2, 3, wood2);
    p.pe = {13, 12};
    p.sombra = {2, 0, 13, 2};
    return p;
}

Quadro feno() {
    Quadro p(24, 18);
    Mascara m = p.mascara_vazia();
    m.poligono({{3, 5}, {7, 1}, {17, 1}, {21, 5}, {22, 16}, {1, 16}});
    palha(p, m, 0, 1, 2);
    p.caixa(1, 15, 22, 2, gold1), p.caixa(2, 8, 20, 1, rose2);
    p.pe = {12, 15};
    p.sombra = {2, 0, 12, 3};
    return p;
}

Quadro carroca() {
    Quadro p(38, 26);
    p.caixa(4, 6, 26, 10, wood3), p.caixa(4, 6, 26, 2, wood5), p.caixa(4, 15, 26, 1, wood1);
    p.caixa(12, 8, 1, 7, wood2), p.caixa(21, 8, 1, 7, wood2);
    for (auto [a, b] : {std::pair{6, 3}, {11, 1}, {16, 3}, {21, 2}, {25, 4}})
        p.elipse(a, b + 2, 3, 3, moss4), p.elipse(a - 1, b + 1, 1.5, 1.2, moss5),
            p.ponto(a + 2, b + 4, moss2);
    // The upper board is painted again over the load, so that the load sits inside the cart.
    p.caixa(4, 7, 26, 2, wood5), p.caixa(30, 13, 8, 2, wood4);
    for (int x : {10, 24}) {
        p.elipse(x, 17, 6, 6, wood1), p.elipse(x, 17, 4.4, 4.4, wood4);
        p.caixa(x - 4, 17, 9, 1, wood1), p.caixa(x, 13, 1, 9, wood1), p.caixa(x - 1, 16, 3, 3, ink4);
    }
    p.pe = {18, 22};
    p.sombra = {2, 0, 18, 3};
    return p;
}

// A strip of earth with flowers in groups of one colour.
Quadro canteiro(int w, const std::array<Cor, 4>& flores) {
    Quadro p(w, 8);
    p.caixa(0, 2, w, 5, wood3), p.caixa(0, 2, w, 1, wood2), p.caixa(0, 6, w, 1, wood4);
    // Tufts 4 apart, with flowers that alternate in height and place. The colour changes every 12
    // pixels: k = 1, 5, 9 take the first, 13 the second, and after four it starts again. The bound
    // keeps the last tuft inside the strip.
    for (int k = 1; k < w - 3; k += 4) {
        const int passo = (k / 4) % 2;
        p.caixa(k, 2, 3, 3, grass3), p.ponto(k + 1, 4, grass5);
        p.caixa(k + passo, passo, 2, 2, flores[(k / 12) % flores.size()]);
    }
    p.pe = {w / 2, 6};
    return p;
}

Quadro barco(Cor vela, bool em_terra) {
    // A sail needs 26 more rows on top; the hull, the foot point and what lies under the keel all
    // move down by `o`, so one drawing serves both boats.
    const int o = vela == nada ? 0 : 26;
    Quadro p(52, 24 + o);
    const double y = o;
    p.poligono({{2, y + 7}, {8, y + 18}, {42, y + 18}, {50, y + 5}, {42, y + 9}, {8, y + 9}}, wood3);
    p.poligono({{2, y + 6}, {9, y + 10}, {42, y + 10}, {50, y + 4}, {40, y + 5}, {10, y + 5}}, wood1);
    p.linha(2, y + 6, 9, y + 10, wood5), p.linha(9, y + 10, 42, y + 10, wood5),
        p.linha(42, y + 10, 50, y + 4, wood5);
    p.linha(9, y + 13, 43, y + 13, wood4), p.linha(8, y + 18, 42, y + 18, wood1),
        p.linha(7, y + 16, 44, y + 16, em_terra ? wood2 : sea2);
    p.caixa(17, o + 6, 3, 4, wood4), p.caixa(32, o + 6, 3, 4, wood4);
    if (vela != nada) {
        p.caixa(25, 2, 2, o + 6, wood4), p.caixa(26, 2, 1, o + 6, wood2);
        p.poligono({{28, 4}, {28, y + 1}, {45, y + 1}}, sand5);
        p.poligono({{36, y - 5}, {45, y + 1}, {28, y + 1}, {28, y - 3}}, sand4);
        p.poligono({{23, 8}, {23, y + 1}, {9, y + 1}}, vela), p.linha(23, 8, 9, y + 1, vela + 1);
        p.caixa(27, 1, 6, 3, rose3);
    }
    if (em_terra)  // it lies on its keel, a log under each end
        p.caixa(13, o + 18, 6, 2, wood2), p.caixa(33, o + 18, 6, 2, wood2), p.sombra = {2, 0, 25, 5};
    else
        p.caixa(6, o + 19, 38, 1, sea5), p.caixa(10, o + 20, 30, 1, sea4);
    p.pe = {26, o + 18};
    return p;
}

// Runs out to the south, two tiles broad.
Quadro pier(int tiles) {
    constexpr int TABUA = 5;
    const int h = tiles * 16;
    Quadro p(36, h + 12);
    p.caixa(30, 4, 4, h + 2, sea2), p.caixa(6, h + 3, 28, 5, sea2);  // its shadow on the water
    // Planks are 5 rows deep and `h` need not be a multiple of 5, so the last may run up to 4 rows
    // past it. The beam and the end piles, painted later, cover that.
    for (int k = 0; k * TABUA < h; ++k) {
        const int y = k * TABUA, x = 2 + k * 7 % 3, w = 27 + k * 5 % 3;
        const Cor tom = k * 7 % 11 < 3 ? wood4 : wood5;  // some have been replaced, some should be
        p.caixa(x, y, w, TABUA, tom), p.caixa(x, y, w, 1, mais_clara(tom)),
            p.caixa(x, y + TABUA - 1, w, 1, wood2);
        // The crack is one step darker than its plank: wood3 on wood4, wood4 on wood5.
        p.caixa(x + 5 + k * 11 % 14, y + 2, 5, 1, wood4 - (tom == wood4));
        for (int prego : {5, 27}) p.ponto(prego, y + 2, wood1);
    }
    p.caixa(3, h, 27, 3, wood3), p.caixa(3, h, 27, 1, wood1), p.caixa(3, h + 3, 27, 1, wood0);
    auto estacas = [&](int y) {
        for (int x : {0, 28})
            p.caixa(x, y - 4, 5, 12, wood3), p.caixa(x, y - 4, 1, 12, wood4),
                p.caixa(x + 4, y - 3, 1, 11, wood1), p.caixa(x, y - 5, 5, 3, wood6),
                p.caixa(x + 1, y - 4, 3, 1, wood5), p.caixa(x, y + 1, 5, 2, sand4),
                p.caixa(x, y + 3, 5, 1, sand1), p.caixa(x ? x + 3 : -1, y + 8, 3, 1, sea6);
    };
    // Pairs of piles every 24 rows, stopping early enough not to crowd the pair at the end. With 2
    // tiles they stand at 6 and 30; with 1 tile only the end pair is left.
    for (int y = 6; y < h - 12; y += 24) estacas(y);
    estacas(h - 2);
    p.pe = {16, h};
    return p;
}

}  // namespace arte
