/*
 * Paints buildings, town walls, gates and bridges box by box into a Quadro, where later strokes
 * cover earlier ones, so the order of calls within a function is also the depth of the picture.
 * For a building, construir finds the kind, sizes the picture and passes an Obra with canvas,
 * people, light, seed, left edge, ground row and width to a builder, which draws upwards from the
 * ground row. The walls, the gate and the bridges need no builder and make their own picture.
 * Every finished picture leaves with its foot point in p.pe. Colours and materials that differ by
 * people go through de, whose values stand in the order zavivu, rerez, vyrthen.
 */
#include "ferramentas/arte_mundo/arte/casas.h"

#include <array>
#include <cmath>

#include "ferramentas/arte_mundo/arte/moldes.h"
#include "ferramentas/arte_mundo/arte/obra.h"
#include "ferramentas/base/sorteio.h"

namespace arte {

namespace {

// Variants of the one plan in casa; a default Planta is the plain house with its wing on the left.
struct Planta {
    bool fazenda = false;
    bool canhota = false;  // the wing on the right, the door on the left
};

// Draws the plain house, its mirror image and the farm. The rerez form is a different building and
// returns early, so everything after that branch concerns the other two peoples.
void casa(const Obra& o, Planta planta) {
    Quadro& p = o.p;
    const bool fazenda = planta.fazenda;
    const int f = o.chao, h = 27;
    // Turns an offset from the left wall into a picture column, mirrored for canhota. The width of
    // the part is needed because the mirrored part is still placed by its left edge: in a house 80
    // wide the door em(47, 12) lies 47 from the wall, mirrored 80 - 47 - 12 = 21.
    auto em = [&](int dx, int largura) { return o.x + (planta.canhota ? o.w - dx - largura : dx); };
    const Cobertura teto = fazenda && o.zavivu ? Cobertura::palha : Cobertura::telha;
    const int cume = corpo(p, o.x, o.w, f, h, o.povo, Telhado::lado, o.semente, teto);
    if (o.rerez) {
        const int sala = em(4, 40);
        corpo(p, sala, 40, f - 2, 36, o.povo, fazenda ? Telhado::lado : Telhado::frente, o.semente);
        // The sandstone lies over the front room just drawn, so windows, awning and door have to
        // come after it.
        muro(p, sala, f - 34, 40, 34, Muro::arenito, o.semente + 3);
        o.abrir_janela(em(o.w - 14, 7), f - 20);
        toldo(p, em(46, 25), f - 27, 25, 8);
        porta(p, em(52, 12), f, o.povo);
        o.abrir_janela(sala + 9, f - 22), o.abrir_janela(sala + 24, f - 22);
        if (fazenda)
            for (int k = 0; k < 4; ++k)
                p.caixa(sala + 4 + k * 9, f - 36, 2, 4, wood3), p.ponto(sala + 4 + k * 9, f - 36, wood5);
        return;
    }
    chamine(p, em(o.w - 20, 8), cume - 5, o.povo);
    constexpr int ASA = 34;
    // The wing's left edge is already mirrored here; what is placed by asa or meio must not go
    // through em again.
    const int asa = em(5, ASA), meio = asa + ASA / 2;
    ala(p, asa, ASA, f, h, o.povo, o.semente + 1, teto);
    for (int k : {7, 19}) o.abrir_janela(asa + k, f - 20, {.flores = o.zavivu});
    porta(p, em(47, 12), f, o.povo);
    o.abrir_janela(em(o.w - 16, 9), f - 20, {.venezianas = o.zavivu && !fazenda});
    if (o.zavivu) {
        p.elipse(meio, f - h - 6, 3, 3, wood2), p.elipse(meio, f - h - 6, 2, 2, o.acesa ? gold4 : sea1);
    } else {
        o.lampiao(em(41, 5), f - 19);
        // The seed chooses among the first four runes: 1 gives RUNA[1], 6 gives RUNA[2], so seeds
        // four apart share a rune.
        p.estampar(RUNA[o.semente % 4], {{'a', teal4}}, meio - 1, f - h - 11);
    }
    // The farm is 96 wide, so the window at o.w - 16 has moved to 80. This one fills the place at
    // 64 where a house 80 wide has that window.
    if (fazenda) o.abrir_janela(em(64, 9), f - 20);
}

// A town house of two storeys, its gable to the street.
void sobrado(const Obra& o) {
    Quadro& p = o.p;
    // The offsets below are fixed numbers that suit the width of 80 given in TIPOS; another width
    // there needs new offsets here.
    const int x = o.x, f = o.chao, w = o.w, h = 46, meio = x + w / 2;
    if (o.rerez) {
        corpo(p, x, w, f, h, o.povo, Telhado::lado, o.semente);
        muro(p, x + w - 34, f - h - 20, 28, 16, Muro::arenito, o.semente + 1);
        terraco(p, x + w - 34, 28, f - h - 20, 7);
        o.abrir_janela(x + w - 28, f - h - 17, {.h = 8}), o.abrir_janela(x + w - 19, f - h - 17, {.h = 8});
    } else {
        // The chimney comes before wall and gable, so that these cover its lower part.
        chamine(p, x + w - 18, f - h - 34, o.povo, 20);
        muro(p, x, f - h, w, h, muro_do_povo(o.povo), o.semente);
        empena(p, meio, w / 2, f - h, o.povo, o.semente, {o.zavivu ? 32 : 44, 14, -1});
        o.abrir_janela(meio - 4, f - h - 14, {.h = 9, .flores = o.zavivu});
    }
    const Escala viga = o.rerez ? SKIN_A : WOOD;
    // The beam between the storeys, with a lit top row and one row beneath it, takes f - 25 to f -
    // 22. The upper windows start at f - 41 with a height of 11 and end above it, the lower ones
    // start at f - 19.
    p.caixa(x, f - 25, w, 3, viga[3]), p.caixa(x, f - 25, w, 1, viga[4]);
    p.caixa(x, f - 22, w, 1, o.zavivu ? sand4 : viga[1]);
    for (int k : {9, 27, 45, 62}) o.abrir_janela(x + k, f - 41, {.h = 11});
    porta(p, x + 26, f, o.povo);
    o.abrir_janela(x + 9, f - 19, {.flores = o.zavivu}), o.abrir_janela(x + 46, f - 19, {.flores = o.zavivu});
    o.abrir_janela(x + 61, f - 19, {.flores = o.zavivu});
    if (o.rerez) toldo(p, x + 21, f - 25, 23, 5);
    if (o.vyrthen) o.lampiao(x + 18, f - 19);
}

// Both branches must set cume, since the chimney and the glow at its mouth are placed from it.
void ferraria(const Obra& o) {
    Quadro& p = o.p;
    const int x = o.x, f = o.chao;
    int cume;
    if (o.zavivu) {  // stone instead of timber near the fire
        muro(p, x, f - 29, o.w, 29, Muro::pedra_escura, o.semente);
        cume = telhado(p, x, o.w, f - 29, o.povo, o.semente);
    } else {
        cume = corpo(p, x, o.w, f, 29, o.povo, Telhado::lado, o.semente);
    }
    chamine(p, x + 14, cume - 12, o.povo, 24, 13);
    // One row above the chimney's own top, inset by two columns from its left edge.
    p.caixa(x + 16, cume - 13, 9, 1, ember3);
    // The open forge under the roof.
    p.caixa(x + 8, f - 22, 34, 22, wood0), p.caixa(x + 8, f - 22, 34, 1, wood1);
    p.caixa(x + 13, f - 12, 16, 9, stone3), p.caixa(x + 13, f - 12, 16, 1, stone5),
        p.caixa(x + 13, f - 4, 16, 1, stone1);
    // The fire is three boxes painted from the outside in, each smaller and brighter than the one
    // before, so their order matters.
    p.caixa(x + 15, f - 11, 12, 5, ember2), p.caixa(x + 16, f - 10, 9, 4, ember4),
        p.caixa(x + 18, f - 9, 5, 2, ember6);
    // The forge adds its glow whether or not o.acesa is set: the fire burns by day, too.
    p.brilhos.push_back({x + 21, f - 8, 18});
    for (int k : {x + 6, x + 40}) poste(p, k, f - 24, 24, 4, o.rerez ? SAND : WOOD);
    // Tools hanging from f - 19: k is the column, h the length of the handle, and the head sits at
    // its lower end. The pair {34, 12} has its head at f - 7.
    for (auto [k, h] : {std::pair{31, 9}, {34, 12}, {37, 8}})
        p.caixa(x + k, f - 19, 1, h, ink5), p.caixa(x + k - 1, f - 19 + h, 3, 2, ink4);
    porta(p, x + 54, f, o.povo);
    o.abrir_janela(x + 76, f - 21);
    placa(p, x + 41, o.rerez ? f - 36 : f - 41, "bigorna", o.povo);
    if (o.rerez) toldo(p, x + 8, f - 26, 34, 7);
    if (o.vyrthen) o.lampiao(x + 69, f - 20);
}

// The middle part, 40 wide from x + 36, is laid over the long body and its chimneys. The beam
// follows after both, so that it runs unbroken across the whole front.
void taverna(const Obra& o) {
    Quadro& p = o.p;
    const int x = o.x, f = o.chao, w = o.w, ax = x + 36, aw = 40;
    const int cume = corpo(p, x, w, f, 46, o.povo, Telhado::lado, o.semente);
    if (o.rerez) {
        corpo(p, ax, aw, f, 54, o.povo, Telhado::frente, o.semente + 2);
        muro(p, ax, f - 54, aw, 54, Muro::arenito, o.semente + 4);
    } else {
        chamine(p, x + w - 24, cume - 6, o.povo), chamine(p, x + 12, cume - 4, o.povo, 11);
        ala(p, ax, aw, f, 46, o.povo, o.semente + 2);
    }
    // The beam between the storeys, a balcony over the door.
    const Escala viga = o.rerez ? SKIN_A : WOOD;
    p.caixa(x, f - 25, w, 3, viga[3]), p.caixa(x, f - 25, w, 1, viga[4]);
    p.caixa(x, f - 22, w, 1, o.zavivu ? sand4 : viga[1]);
    for (int k : {x + 8, x + 22, x + w - 31, x + w - 17}) o.abrir_janela(k, f - 41, {.h = 10});
    o.abrir_janela(ax + 9, f - 42, {.h = 12}), o.abrir_janela(ax + 22, f - 42, {.h = 12});
    // One window fewer than upstairs: the place near x + w - 31 is left to the sign that hangs at
    // x + w - 33.
    for (int k : {x + 8, x + 22, x + w - 17}) o.abrir_janela(k, f - 19, {.flores = o.zavivu});
    porta(p, ax + 14, f, o.povo);
    p.caixa(ax + 5, f - 29, 30, 2, wood5), p.caixa(ax + 5, f - 27, 30, 1, wood3);
    for (int k = ax + 5; k < ax + 36; k += 4) p.caixa(k, f - 27, 1, 5, wood4);
    if (o.rerez) toldo(p, ax + 4, f - 24, 32, 5);
    o.lampiao(ax + 5, f - 18), o.lampiao(ax + 31, f - 18);
    placa(p, x + w - 33, f - 20, "caneca", o.povo);
}

void guilda(const Obra& o) {
    Quadro& p = o.p;
    const int x = o.x, f = o.chao, w = o.w, aw = 36;
    corpo(p, x, w, f, 38, o.povo, Telhado::lado, o.semente);
    // Left and right wing, each two pixels in from the end of the body. k is the wing's left edge
    // and also goes into the seeds, so that the two walls do not get the same one.
    for (int k : {x + 2, x + w - aw - 2}) {
        if (o.rerez) {
            muro(p, k, f - 48, aw, 48, Muro::arenito, o.semente);
            terraco(p, k, aw, f - 48, 12, false);
            // k > x + 9 holds for the right wing only, which gets the teal dome; the left one is
            // at x + 2.
            cupula(p, k + aw / 2, f - 55, aw / 2 - 5, 15, k > x + 9 ? TEAL : EMBER);
            // The same rectangle as before, laid again so that whatever terrace and dome put
            // within it ends up behind the wall.
            muro(p, k, f - 48, aw, 48, Muro::arenito, k);
        } else {
            ala(p, k, aw, f, 38, o.povo, o.semente + k);
        }
        o.abrir_janela(k + 6, f - 31, {.h = 12}), o.abrir_janela(k + 21, f - 31, {.h = 12});
        estandarte(p, k + 14, o.rerez ? f - 42 : f - 30, pano_do_povo(o.povo), 20, 8);
    }
    // The porch with its steps and double door.
    const int cx = x + w / 2;
    p.caixa(cx - 20, f - 28, 40, 28, de<Cor>(o.povo, sand3, sand1, stone1));
    // Two doors of 12 side by side make the double door: cx - 13 to cx - 2 and cx + 1 to cx + 12,
    // with two columns between them around the middle.
    porta(p, cx - 13, f, o.povo), porta(p, cx + 1, f, o.povo);
    for (int k : {cx - 22, cx + 18}) poste(p, k, f - 30, 31, 4, o.rerez ? SAND : WOOD);
    p.caixa(cx - 24, f - 33, 48, 4, o.rerez ? sand4 : wood4),
        p.caixa(cx - 24, f - 33, 48, 1, o.rerez ? sand5 : wood5);
    p.caixa(cx - 24, f - 30, 48, 1, o.rerez ? sand1 : wood2);
    p.caixa(cx - 20, f, 40, 3, o.rerez ? sand5 : stone5),
        p.caixa(cx - 20, f + 3, 40, 1, o.rerez ? sand1 : stone3);
    placa(p, cx - 5, f - 46, "escudo", o.povo);
    o.lampiao(cx - 28, f - 21), o.lampiao(cx + 24, f - 21);
}

void torre(const Obra& o) {
    Quadro& p = o.p;
    // The shaft has its own width of 34 and does not use o.w, which is 48 to leave room for the
    // roof. construir repeats the 34 in the wall it reports and chooses the left edge to match, so
    // these numbers change together.
    constexpr int w = 34, h = 84;
    const int x = o.x, f = o.chao;
    muro(p, x, f - h, w, h, muro_do_povo(o.povo), o.semente, false);
    if (o.zavivu) {  // stone as high as a man, then plaster between beams
        muro(p, x, f - 26, w, 26, Muro::pedra_clara, o.semente);
        for (int y : {28, 53}) {
            p.caixa(x, f - y, w, 3, wood4), p.caixa(x, f - y, w, 1, wood5),
                p.caixa(x, f - y + 2, w, 1, wood2);
            for (int k = 3; k < w; k += 9) p.caixa(x + k, f - y + 3, 3, 2, wood3);
        }
    }
    // The strips overlap at the right edge: columns 26 to 29 are darkened once, 30 to 33 twice,
    // which gives two steps of shade.
    for (int k : {w - 8, w - 4}) p.escurecer(x + k, f - h, w - k, h);  // round shading
    p.caixa(x - 2, f - h - 2, w + 4, 6, de<Cor>(o.povo, wood3, sand4, stone3));
    p.caixa(x - 2, f - h - 2, w + 4, 1, de<Cor>(o.povo, wood5, sand5, stone5));
    p.caixa(x - 2, f - h + 3, w + 4, 1, de<Cor>(o.povo, wood1, sand1, stone0));
    p.escurecer(x, f - h + 4, w, 3);
    if (o.rerez)
        terraco(p, x - 2, w + 4, f - h, 10), cupula(p, x + w / 2, f - h - 7, 12, 17);
    else
        cone(p, x + w / 2, f - h - 2, w / 2 + 5, o.vyrthen ? 44 : 36, o.povo, o.semente);
    for (int y : {70, 47}) o.abrir_janela(x + w / 2 - 4, f - y, {.flores = o.zavivu});
    if (o.zavivu) {  // ivy that nobody has asked to leave
        // Seeded from the house, so the same seed always grows the same ivy.
        Sorteio r(o.semente + 5);
        for (int k = 0; k < 34; ++k) {
            // The leaves climb by one and two rows in turn, up to f - 51 at k = 33. The sine bends
            // the stem, and the random spread shrinks from 5 at the ground to 1.7 at the top, so
            // the ivy thins out as it rises.
            const int y = f - 2 - k * 3 / 2,
                      dx = static_cast<int>(3 + std::sin(k * .5) * 2 + r.entre(0, 5 - k * .1));
            p.caixa(x + dx - 1, y, 3, 2, k % 3 ? grass2 : grass3),
                p.ponto(x + dx - 1, y, k % 4 ? grass3 : grass4);
        }
    }
    porta(p, x + w / 2 - 6, f, o.povo);
    if (o.vyrthen)
        p.estampar(RUNA[0], {{'a', teal4}}, x + 6, f - 32),
            p.estampar(RUNA[2], {{'a', teal4}}, x + w - 10, f - 32);
    if (o.rerez) estandarte(p, x + 4, f - 34, ROSE, 20, 7), estandarte(p, x + w - 11, f - 34, ROSE, 20, 7);
}

}  // namespace

// A long body with a taller front laid over its middle: with w = 112 the front starts at x + 24
// and is 64 wide. The columns come after the dark recess and the door, the lintel after the
// columns.
void templo(const Obra& o) {
    Quadro& p = o.p;
    const int x = o.x, f = o.chao, w = o.w, h = 44, gx = x + 24, gw = w - 48, meio = gx + gw / 2;
    corpo(p, x + 6, w - 12, f, 34, o.povo, Telhado::lado, o.semente);
    if (o.rerez) {
        muro(p, gx, f - h, gw, h, Muro::arenito, o.semente);
        terraco(p, gx, gw, f - h, 12, false);
        cupula(p, meio, f - h - 8, 25, 27);
        for (int k : {x, x + w - 12}) {
            muro(p, k, f - 66, 12, 66, Muro::arenito, k);
            p.caixa(k - 1, f - 67, 14, 3, sand5);
            cupula(p, k + 6, f - 69, 5, 9);
            p.caixa(k + 4, f - 58, 4, 8, wood0);
        }
    } else {
        muro(p, gx, f - h, gw, h, muro_do_povo(o.povo), o.semente, false);
        empena(p, meio, gw / 2, f - h, o.povo, o.semente, {o.zavivu ? 30 : 44, 14, 8});
    }
    const auto [claro, corpo_, escuro] =
        de(o.povo, std::array<Cor, 3>{stone6, stone5, stone3}, std::array<Cor, 3>{sand5, sand4, sand2},
           std::array<Cor, 3>{stone4, stone3, stone1});
    p.caixa(gx + 2, f - h + 8, gw - 4, h - 8, de<Cor>(o.povo, sand3, sand1, stone1));
    porta(p, meio - 6, f, o.povo, 24);
    // Five places at equal distance, the middle one left out for the door. With gw = 64 the step
    // is 14, so the columns stand at 1, 15, 43 and 57 from gx, and the door takes 26 to 37.
    for (int k : {0, 1, 3, 4}) {
        const int c = gx + 1 + k * (gw - 8) / 4;
        p.caixa(c, f - h + 6, 6, h - 5, corpo_), p.caixa(c, f - h + 6, 2, h - 5, claro),
            p.caixa(c + 5, f - h + 6, 1, h - 5, escuro);
        p.caixa(c - 1, f - h + 5, 8, 3, claro), p.caixa(c - 1, f - h + 7, 8, 1, escuro),
            p.caixa(c - 1, f - 2, 8, 3, claro);
    }
    p.caixa(gx - 2, f - h + 1, gw + 4, 4, claro), p.caixa(gx - 2, f - h + 4, gw + 4, 1, escuro);
    // The steps reach down to row f + 4, the last row that construir leaves below the ground line.
    p.caixa(gx - 3, f, gw + 6, 2, claro), p.caixa(gx - 3, f + 2, gw + 6, 2, corpo_),
        p.caixa(gx - 3, f + 4, gw + 6, 1, escuro);
    // The sandstone temple ends here: its towers stand at both ends, where the side windows below
    // would go.
    if (o.rerez) return;
    const int cy = f - h - 10;
    p.elipse(meio, cy, 6, 6, gold2), p.elipse(meio, cy, 5, 5, gold4),
        p.elipse(meio, cy, 3.5, 3.5, o.zavivu ? sea2 : teal1);
    p.estampar(RUNA[2], {{'a', o.zavivu ? gold5 : teal5}}, meio - 1, cy - 3);
    for (int k : {x + 10, x + w - 19}) o.abrir_janela(k, f - 26, {.h = 14});
}

namespace {

// Name, width of the plot, height of the picture, builder. The first entry is what construir falls
// back on for an unknown name, so the plain house has to stay in front. The builders count on
// these widths and heights for their fixed offsets.
constexpr std::array TIPOS = {
    TipoDeCasa{"casa", 80, 92, [](const Obra& o) { casa(o, {}); }},
    TipoDeCasa{"casa_canhota", 80, 92, [](const Obra& o) { casa(o, {.canhota = true}); }},
    TipoDeCasa{"sobrado", 80, 116, sobrado},
    TipoDeCasa{"fazenda", 96, 92, [](const Obra& o) { casa(o, {.fazenda = true}); }},
    TipoDeCasa{"ferraria", 96, 92, ferraria},
    TipoDeCasa{"taverna", 112, 112, taverna},
    TipoDeCasa{"guilda", 128, 112, guilda},
    TipoDeCasa{"torre", 48, 150, torre},
    TipoDeCasa{"templo", 112, 124, templo},
};

struct Pedras {
    Cor clara, media, escura;
};
// Callers unpack the result by position as light, middle, dark, so the order of the fields in
// Pedras counts.
Pedras ameias(Povo povo) {
    return de(povo, Pedras{stone6, stone5, stone3}, Pedras{sand5, sand4, sand1},
              Pedras{snow5, stone3, stone1});
}
Muro pedra_da_muralha(Povo povo) { return de(povo, Muro::pedra_clara, Muro::arenito, Muro::pedra_escura); }

}  // namespace

// Never fails for an unknown kind: it draws the plain house instead. A name in TIPOS wins over one
// from casa_de_oficio, since the loop runs second and overwrites t.
Quadro construir(std::string_view tipo, Povo povo, bool acesa, int semente) {
    const TipoDeCasa* t = casa_de_oficio(tipo);
    for (const TipoDeCasa& k : TIPOS)
        if (k.nome == tipo) t = &k;
    if (!t) t = &TIPOS.front();
    // Sixteen columns more than the plot: eight on each side for roofs and other parts that stand
    // out.
    Quadro p(t->w + 16, t->altura);
    // Five rows stay free below the ground line for steps.
    const int f = t->altura - 5;
    const bool estreita = t->nome == "torre";  // its wall is narrower than its roof
    // The tower's shaft of 34 is centred in its picture of 48 + 16 = 64 columns, with 15 on either
    // side.
    t->erguer({p, povo, acesa, semente, estreita ? 15 : 8, f, t->w});
    p.pe = {p.largura() / 2, f};
    // A builder may have set the wall itself; only when it has not is it filled in here.
    if (!p.parede) p.parede = estreita ? Parede{15, 34} : Parede{8, t->w};
    return p;
}

Quadro muralha(Povo povo, int tiles, int semente) {
    const auto [claro, medio, escuro] = ameias(povo);
    const int w = tiles * 16;
    Quadro p(w, 46);
    muro(p, 0, 16, w, 28, pedra_da_muralha(povo), semente);
    const Cor emenda = de(povo, stone4, sand3, stone2);  // no lit or dark end where the next piece follows
    p.caixa(0, 16, 1, 28, emenda), p.caixa(w - 3, 17, 3, 25, emenda);
    // Each box covers part of the one before: the dark one fills rows 9 to 12, the middle tone
    // then takes 10 to 12 back, and a single dark line remains at row 9.
    p.caixa(0, 6, w, 10, medio), p.caixa(0, 6, w, 1, claro), p.caixa(0, 9, w, 4, escuro),
        p.caixa(0, 10, w, 3, medio);
    // Merlons five wide with gaps of three. As w is a multiple of 16, the beat runs on across the
    // seam: the last column of one piece and the first two of the next make up a gap.
    for (int x = 2; x < w; x += 8) {
        p.caixa(x, 10, 5, 7, medio), p.caixa(x, 10, 5, 1, claro), p.caixa(x, 10, 1, 6, claro);
        p.caixa(x + 4, 11, 1, 6, escuro);
    }
    p.caixa(0, 17, w, 1, escuro), p.escurecer(0, 18, w, 1);
    p.pe = {w / 2, 43};
    return p;
}

// The walk seen from above between two low parapets; it throws its shadow to the right.
Quadro muralha_de_lado(Povo povo) {
    const auto [claro, medio, escuro] = ameias(povo);
    const Cor piso = de(povo, stone4, sand3, stone3), junta = de(povo, stone3, sand2, stone2);
    Quadro p(22, 32);
    p.caixa(0, 0, 20, 32, piso);
    // A joint every eight rows, with the upright joints in turn at column 12 and 8. That pattern
    // repeats after 16 rows and the merlons below do, too, so pieces of 32 can be stacked without
    // a break.
    for (int y = 0; y < 32; y += 8) p.caixa(5, y + 7, 10, 1, junta), p.caixa(y % 16 ? 8 : 12, y, 1, 7, junta);
    for (int x : {0, 15}) {
        p.caixa(x, 0, 5, 32, medio), p.caixa(x, 0, 1, 32, claro), p.caixa(x + 4, 0, 1, 32, escuro);
        for (int y = 2; y < 32; y += 16)
            p.caixa(x, y, 5, 9, claro), p.caixa(x + 1, y + 1, 4, 8, medio), p.caixa(x, y + 9, 5, 2, escuro);
    }
    p.caixa(20, 0, 2, 32, de(povo, stone2, sand1, stone0));
    // The middle of the walk's 20 columns; the two columns of shadow are not counted.
    p.pe = {10, 31};
    return p;
}

Quadro torre_da_muralha(Povo povo) {
    constexpr int f = 87;
    Quadro p(40, 90);
    const auto [claro, medio, escuro] = ameias(povo);
    muro(p, 4, f - 48, 32, 48, pedra_da_muralha(povo), 7);
    // Columns 26 to 30 are darkened once and 31 to 35 twice, for a round look.
    for (int k : {26, 31}) p.escurecer(k, f - 48, 36 - k, 48);
    p.caixa(2, f - 56, 36, 10, medio), p.caixa(2, f - 56, 36, 1, claro), p.caixa(2, f - 47, 36, 1, escuro);
    for (int x = 3; x < 36; x += 8)
        p.caixa(x, f - 59, 5, 7, medio), p.caixa(x, f - 59, 5, 1, claro),
            p.caixa(x + 4, f - 58, 1, 6, escuro);
    if (povo == Povo::rerez)
        cupula(p, 20, f - 58, 12, 14);
    else
        cone(p, 20, f - 57, 16, povo == Povo::zavivu ? 22 : 25, povo, 3);
    estandarte(p, 16, f - 42, pano_do_povo(povo), 20, 8);
    p.caixa(18, f - 17, 4, 9, ink0), p.caixa(17, f - 17, 1, 9, claro), p.caixa(18, f - 8, 4, 1, claro);
    p.pe = {20, f};
    return p;
}

// 96 wide, its opening 24.
Quadro portao(Povo povo) {
    const auto [claro, medio, escuro] = ameias(povo);
    const Muro pedra = pedra_da_muralha(povo);
    constexpr int f = 81;
    Quadro p(96, 84);
    muro(p, 26, f - 40, 44, 40, pedra, 1);
    p.caixa(26, f - 48, 44, 8, medio), p.caixa(26, f - 48, 44, 1, claro);
    for (int x = 29; x < 68; x += 8)
        p.caixa(x, f - 46, 5, 8, medio), p.caixa(x, f - 46, 5, 1, claro),
            p.caixa(x + 4, f - 45, 1, 6, escuro);
    auto arco = [](int y, int ombro, int raio) {  // half the opening's breadth in row y
        // Above the shoulder the breadth follows an ellipse, below it stays at raio. Dividing by
        // ombro + 1 keeps the top row open: for ombro 8 and raio 12, row 0 has t = 8/9 and gives
        // 5, row 8 has t = 0 and gives the full 12.
        const double t = static_cast<double>(ombro - y) / (ombro + 1);
        return y > ombro ? raio : static_cast<int>(raio * std::sqrt(std::max(0., 1 - t * t)));
    };
    // The stone frame comes first and the dark opening over it. Both end at the ground line, and
    // below the shoulders the frame is 16 to each side against 12, so four columns of stone
    // remain.
    for (int y = 0; y < 34; ++y) {
        const int meia = arco(y, 9, 14) + 2;
        p.caixa(48 - meia, f - 34 + y, 2 * meia, 1, y < 12 ? claro : medio);
    }
    for (int y = 0; y < 32; ++y) {
        const int meia = arco(y, 8, 12);
        p.caixa(48 - meia, f - 32 + y, 2 * meia, 1, y < 12 ? ink0 : ink1);
    }
    for (int x = 38; x < 60; x += 5) p.caixa(x, f - 31, 1, 9, ink4);
    p.caixa(37, f - 27, 22, 1, ink4);
    p.caixa(36, f - 3, 24, 3, sand1), p.caixa(36, f - 1, 24, 1, sand2);
    // The towers cover columns 2 to 29 and 66 to 93 and thereby hide the ends of the wall, which
    // runs from 26 to 69. They have to follow it.
    for (int x : {2, 66}) {
        muro(p, x, f - 56, 28, 56, pedra, 1 + x);
        p.escurecer(x + 22, f - 56, 6, 56);
        if (povo == Povo::rerez)
            terraco(p, x, 28, f - 56, 8), cupula(p, x + 14, f - 61, 9, 11);
        else
            cone(p, x + 14, f - 56, 17, povo == Povo::zavivu ? 22 : 25, povo, x);
        estandarte(p, x + 10, f - 44, pano_do_povo(povo), 20, 8);
        lanterna(p, x + 12, f - 17);
    }
    p.pe = {48, f};
    return p;
}

namespace {

// Both arrays run from light to dark. For the floor these are lit edge, surface and joint.
struct Ponte {
    std::array<Cor, 3> piso, guarda;
};
// em_pe changes only the wooden bridge, whose rail gets a lighter top when it runs north-south.
Ponte madeira_ou_laje(Povo povo, bool em_pe) {
    return de(povo, Ponte{{wood5, wood4, wood3}, {em_pe ? wood5 : wood4, wood3, wood1}},
              Ponte{{sand4, sand3, sand2}, {sand5, sand3, sand1}},
              Ponte{{stone4, stone3, stone2}, {stone5, stone2, stone0}});
}

}  // namespace

namespace {

// Place within a plank: five pixels wide, in a run of 16 once six.
int na_tabua(int k, bool emenda) {
    if (!emenda) return k % 5;
    // A run of 16 is split into planks of 5, 5 and 6, so that it starts anew with every tile. Row
    // 14 gives 4 and row 15 gives 5, the extra pixel of the last plank; row 16 is 0 again.
    const int u = k % 16;
    return u < 10 ? u % 5 : u - 10;
}

}  // namespace

Quadro ponte_deitada(int tiles, Povo povo, int largura, bool emenda) {
    const int w = tiles * 16, b = largura * 16;
    const bool tabuas = povo == Povo::zavivu;
    const auto [piso, guarda] = madeira_ou_laje(povo, false);
    Quadro p(w, b + 16);
    for (int x = 0; x < w; ++x) {
        // The deck rises in a half sine. For two tiles y is 11 at the ends and 7 in the middle,
        // because the fraction is cut off before the product reaches 5.
        const int y = 11 - static_cast<int>(5 * std::sin(3.141592653589793 * (x + .5) / w));
        for (int k = 0; k < b - 3; ++k) {
            Cor c = piso[1];
            // Planks lie across the way and are told by column, slabs lie in courses of seven
            // rows. Each course shifts its joints by five columns: with emenda the second has them
            // at x = 3, 11, 19. Their distance of 8 divides 16, so they meet in the next piece,
            // which 11 would not do.
            if (tabuas)
                c = x % 5 == 0 ? piso[2] : x % 5 == 1 ? piso[0] : c;
            else if (k % 7 == 6 || (x + k / 7 * 5) % (emenda ? 8 : 11) == 0)
                c = piso[2];
            else if (k % 7 == 0)
                c = piso[0];
            p.ponto(x, y + k, k < 3 ? piso[2] : c);
        }
        for (int k = 0; k < 5; ++k) p.ponto(x, y + b - 3 + k, k < 2 ? guarda[1] : guarda[2]);
        for (int g : {y - 6, y + b - 9}) {  // rails behind and in front
            for (int k = 0; k < 3; ++k) p.ponto(x, g + k, guarda[k]);
            // Stone has no open rail: the rows below the top are filled down to a dark foot, which
            // makes a solid parapet.
            if (!tabuas) p.caixa(x, g + 2, 1, 5, guarda[1]), p.ponto(x, g + 7, guarda[2]);
        }
        // Posts take columns 6 to 8 of each tile, and the column within the post picks its shade
        // from light to dark. They come after the rails in order to cross them.
        if (const int poste = x % 16 - 6; poste >= 0 && poste < 3)
            for (int g : {y - 8, y + b - 11}) p.caixa(x, g, 1, 11, guarda[poste]);
    }
    p.pe = {w / 2, b + 8};
    return p;
}

Quadro ponte_em_pe(int tiles, Povo povo, int largura, bool emenda) {
    // With emenda the deck gives up four rows to the front edge drawn below it, so the whole
    // picture is exactly tiles * 16 high: one tile has 12 rows of deck and 4 of edge. Otherwise
    // the edge is added below the full length.
    const int w = largura * 16 + 6, h = tiles * 16 - (emenda ? 4 : 0);
    const auto [piso, guarda] = madeira_ou_laje(povo, true);
    Quadro p(w, h + (emenda ? 4 : 6));
    for (int y = 0; y < h; ++y) {
        // fiada numbers the course that row y belongs to. Row 15 of a tile would count as course
        // 3, so it is held at 2, the course of the plank of six.
        const int u = na_tabua(y, emenda), fiada = emenda ? std::min(y % 16 / 5, 2) : y / 5;
        p.caixa(2, y, w - 4, 1, u == 4 ? piso[2] : u == 0 ? piso[0] : piso[1]);
        if (povo != Povo::zavivu && emenda)  // joints of slabs, spread over any breadth
            for (int x = 9 + fiada * 5; x < w - 8; x += 14) p.ponto(x, y, piso[2]);
        else if (povo != Povo::zavivu)
            p.ponto(8 + (fiada * 9) % 22, y, piso[2]), p.ponto(12 + (fiada * 13) % 20, y, piso[2]);
        // Dark dots along both rails, left out in the row that is already dark as a joint.
        if (u != 4) p.ponto(6, y, piso[2]), p.ponto(w - 7, y, piso[2]);
    }
    // The rails come after the deck and cover its outer columns. A post of six rows starts every
    // 16 rows, its last row dark.
    for (int x : {0, w - 4}) {
        p.caixa(x, 0, 4, h, guarda[1]), p.caixa(x, 0, 1, h, guarda[0]), p.caixa(x + 3, 0, 1, h, guarda[2]);
        for (int y = 2; y < h; y += 16)
            p.caixa(x, y - 2, 4, 6, guarda[0]), p.caixa(x + 3, y - 2, 1, 6, guarda[2]),
                p.caixa(x, y + 3, 4, 1, guarda[2]);
    }
    p.caixa(0, h, w, 2, guarda[1]), p.caixa(0, h + 2, w, 2, guarda[2]);
    p.pe = {w / 2, h};
    return p;
}

}  // namespace arte
