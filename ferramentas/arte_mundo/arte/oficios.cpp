// Houses in which somebody works. Each tells its craft from afar: by its sign, and by what stands in its open
// front.
#include <array>
#include <cmath>

#include "ferramentas/arte_mundo/arte/coisas.h"
#include "ferramentas/arte_mundo/arte/moldes.h"
#include "ferramentas/arte_mundo/arte/obra.h"

namespace arte {

namespace {

// A wide shop window: shelves of goods in the dark, a counter below.
void vitrine(const Obra& o, int x, int y, int w, const std::array<Cor, 3>& mercadoria) {
    Quadro& p = o.p;
    const Escala moldura = o.rerez ? SAND : WOOD;
    p.caixa(x - 1, y - 1, w + 2, 17, moldura[3]), p.caixa(x - 1, y - 1, w + 2, 1, moldura[5]);
    p.caixa(x, y, w, 14, o.acesa ? gold3 : wood0);
    // The comma ties the glow to the same if as the bright strip, so a dark house adds no light to
    // the picture.
    if (o.acesa) p.caixa(x + 1, y, w - 2, 4, gold4), p.brilhos.push_back({x + w / 2, y + 6, 14});
    // The shelves lie at y + 6 and y + 13, the second on the last row of the 14-high opening.
    for (int fila : {0, 1}) {
        const int base = y + 6 + fila * 7;
        p.caixa(x, base, w, 1, wood4);
        // Goods are 3 broad and stand 5 apart. Stopping before x + w - 3 keeps the last one inside
        // the frame, and the lower row starts one further right so that the two do not line up.
        for (int k = x + 1 + fila; k < x + w - 3; k += 5) {
            // The row shifts the colours by one: the upper shelf begins with wares 0, 1, 2 and the
            // lower with 1, 2, 0. Three colours are enough for a window of any breadth.
            const Cor c = mercadoria[((k - x) / 5 + fila) % 3];
            const int alto = 3 + (k - x + fila) % 2;
            p.caixa(k, base - alto, 3, alto, c), p.ponto(k, base - alto, c + 1);
        }
    }
    p.caixa(x - 2, y + 15, w + 4, 2, moldura[5]), p.caixa(x - 2, y + 17, w + 4, 1, moldura[1]);
}

// An open bay under the roof, with posts; what happens inside is drawn over it.
void vao_aberto(const Obra& o, int x, int w, int h = 22) {
    Quadro& p = o.p;
    // Paints over whatever wall is there, so a bay has to come after nave and before the things
    // that stand in it.
    p.caixa(x, o.chao - h, w, h, wood0), p.caixa(x, o.chao - h, w, 1, wood1),
        p.caixa(x, o.chao - 2, w, 2, wood1);
    for (int k : {x - 2, x + w - 2}) poste(p, k, o.chao - h - 2, h + 2, 4, o.rerez ? SAND : WOOD);
    if (o.acesa)
        p.caixa(x + 4, o.chao - h + 1, w - 8, 3, gold2), p.brilhos.push_back({x + w / 2, o.chao - 8, 14});
}

// Puts up the body and roof on which the caller then paints, and hands back cume so that a chimney
// can be set against the roof. It must run first, since later paint covers earlier.
int nave(const Obra& o, int h, Cobertura c = Cobertura::telha) {
    const int cume = corpo(o.p, o.x, o.w, o.chao, h, o.povo, Telhado::lado, o.semente, c);
    if (!o.rerez) return cume;
    // Nobody in Rerez leaves a roof empty: a room on it, and pots or carpets in the sun.
    const bool direita = o.semente % 2;
    // From here on chao is the level of the flat roof, not the foot line. Either side keeps a
    // margin of 7: with a wall 80 broad the room covers x + 46 to x + 72 on the right, or x + 7 to
    // x + 33 on the left.
    const int chao = o.chao - h - 5, dir = direita ? o.x + o.w - 34 : o.x + 7;
    muro(o.p, dir, chao - 17, 27, 17, Muro::arenito, o.semente + 5);
    terraco(o.p, dir, 27, chao - 17, 6, false);
    o.abrir_janela(dir + 5, chao - 13, {.h = 8}), o.abrir_janela(dir + 15, chao - 13, {.h = 8});
    for (int k = 0; k < 2; ++k) {
        const Escala t = k ? ROSE : TEAL;
        // The two cloths go to the side the room leaves free. With a breadth of 80 they start at x
        // + 9 and x + 22, or at x + 49 and x + 62.
        const int x = (direita ? o.x + 9 : o.x + o.w - 31) + k * 13;
        o.p.caixa(x, chao - 4, 9, 6, t[3]), o.p.caixa(x, chao - 4, 9, 1, t[4]),
            o.p.caixa(x + 2, chao - 2, 5, 2, gold4);
        o.p.caixa(x, chao + 2, 9, 1, t[1]);
    }
    return cume;
}

// In Rerez a sign hangs lower: there is no slope above the wall to hang it before.
void letreiro(const Obra& o, int x, int h, std::string_view oficio) {
    // h has to be the wall height given to nave, or the sign leaves the eaves: for 27 it is placed
    // at chao - 40, and in Rerez at chao - 35.
    placa(o.p, x, o.chao - h - (o.rerez ? 8 : 13), oficio, o.povo);
}

void loja(const Obra& o, std::string_view oficio, const std::array<Cor, 3>& mercadoria) {
    // The call to nave sits in the initialiser, so the body is already painted when the shop
    // window, awning and door go on.
    const int x = o.x, f = o.chao, cume = nave(o, 27);
    if (!o.rerez) chamine(o.p, x + o.w - 18, cume - 4, o.povo, 11);
    vitrine(o, x + 9, f - 21, 31, mercadoria);
    toldo(o.p, x + 5, f - 29, 40, 8, pano_do_povo(o.povo));
    porta(o.p, x + 50, f, o.povo);
    o.abrir_janela(x + o.w - 13, f - 20, {.w = 8});
    letreiro(o, x + 50, 27, oficio);
}

void joalheria(const Obra& o) {
    const int x = o.x, f = o.chao;
    nave(o, 27);
    porta(o.p, x + 34, f, o.povo);
    // Bars go on after each window so that they cross the goods. In a breadth of 19 they fall at k
    // + 3, k + 8 and k + 13, and are as high as the opening.
    for (int k : {x + 7, x + 54}) {
        vitrine(o, k, f - 21, 19, {sea4, gold4, rose3});
        for (int g = k + 3; g < k + 18; g += 5) o.p.caixa(g, f - 21, 1, 14, ink5);
    }
    letreiro(o, x + 34, 27, "joia");
    o.lampiao(x + 28, f - 19), o.lampiao(x + 49, f - 19);
}

void banco_de_moedas(const Obra& o) {
    Quadro& p = o.p;
    const int x = o.x, f = o.chao, h = 38, meio = x + o.w / 2;
    nave(o, h);
    const auto [claro, medio, escuro] =
        de(o.povo, std::array<Cor, 3>{stone6, stone5, stone3}, std::array<Cor, 3>{sand5, sand4, sand1},
           std::array<Cor, 3>{stone4, stone3, stone0});
    // The four windows mirror each other about the middle: with a breadth of 96 they start at 7,
    // 21, 66 and 80, and the last ends 7 short of the wall's edge.
    for (int k : {x + 7, x + 21, x + o.w - 30, x + o.w - 16}) {
        o.abrir_janela(k, f - 26, {.w = 9, .h = 15});
        for (int g : {k + 2, k + 5}) p.caixa(g, f - 26, 1, 15, ink3);
    }
    // The stone front fills the gap between the inner windows. In a house 96 broad it covers x +
    // 33 to x + 62, while those windows end before x + 30 and begin at x + 66, so a broader front
    // soon reaches them.
    p.caixa(meio - 15, f - 33, 30, 33, medio), p.caixa(meio - 15, f - 33, 2, 33, claro),
        p.caixa(meio + 13, f - 33, 2, 33, escuro);
    porta(p, meio - 6, f, o.povo, 22);
    for (int k : {meio - 14, meio + 9})
        p.caixa(k, f - 30, 5, 30, claro), p.caixa(k + 4, f - 30, 1, 30, escuro),
            p.caixa(k - 1, f - 3, 7, 3, claro);
    // The decimal points make every corner a double, since a braced list does not accept an int
    // variable where a floating-point number is wanted.
    p.poligono({{meio - 19., f - 33.}, {1. * meio, f - 45.}, {meio + 19., f - 33.}}, medio);
    p.linha(meio - 19, f - 33, meio, f - 45, claro, 2), p.linha(meio + 18, f - 33, meio, f - 45, escuro);
    p.caixa(meio - 19, f - 34, 39, 3, claro), p.caixa(meio - 19, f - 31, 39, 1, escuro);
    p.elipse(meio, f - 38, 3.4, 3.4, gold2), p.elipse(meio, f - 38, 2.6, 2.6, gold4),
        p.ponto(meio - 1, f - 39, gold5);
    // The steps take the rows f to f + 2, below the foot line, so the picture needs room under
    // chao.
    p.caixa(meio - 18, f, 36, 2, claro), p.caixa(meio - 18, f + 2, 36, 1, escuro);
    o.lampiao(meio - 22, f - 22), o.lampiao(meio + 18, f - 22);
}

void correio(const Obra& o) {
    Quadro& p = o.p;
    const int x = o.x, f = o.chao, cume = nave(o, 27);
    if (!o.rerez) {  // the pigeons' door in a small gable
        // The gable spans x + 6 to x + 33 and is painted over the body, which is why the two
        // windows that fall within it are opened only afterwards. The pigeons' hole, 7 broad from
        // x + 17, sits on its middle at x + 20.
        ala(p, x + 6, 28, f, 27, o.povo, o.semente + 1);
        const int cy = f - 34;
        p.caixa(x + 17, cy, 7, 5, wood1), p.caixa(x + 16, cy + 5, 9, 1, wood5);
        p.caixa(x + 18, cy + 2, 3, 2, snow4), p.ponto(x + 21, cy + 2, gold3);
        chamine(p, x + o.w - 18, cume - 4, o.povo, 11);
    }
    o.abrir_janela(x + 9, f - 20), o.abrir_janela(x + 22, f - 20);
    porta(p, x + 42, f, o.povo);
    // The slot for letters, red so that a child finds it.
    p.caixa(x + 60, f - 18, 13, 14, rose2), p.caixa(x + 60, f - 18, 13, 2, rose3),
        p.caixa(x + 60, f - 18, 1, 14, rose3);
    p.caixa(x + 63, f - 14, 7, 2, ink0), p.caixa(x + 63, f - 9, 7, 3, sand5),
        p.caixa(x + 60, f - 4, 13, 1, rose0);
    letreiro(o, x + 61, 27, "carta");
}

void casa_de_cura(const Obra& o) {
    Quadro& p = o.p;
    const int x = o.x, f = o.chao, cume = nave(o, 27), meio = x + o.w / 2;
    if (!o.rerez) {
        chamine(p, x + 10, cume - 4, o.povo, 11);
        ala(p, meio - 17, 34, f, 27, o.povo, o.semente + 2);
    }
    porta(p, meio - 6, f, o.povo);
    for (int k : {x + 9, x + o.w - 18}) o.abrir_janela(k, f - 20, {.flores = true});
    // The sign of healing sits on the gable, or two rows lower on the plain wall in Rerez, where
    // no gable is built.
    const int cy = o.rerez ? f - 33 : f - 35;
    p.elipse(meio, cy, 5, 5, o.vyrthen ? stone5 : sand2), p.elipse(meio, cy, 4, 4, sand5);
    // Both bars reach 3 to each side of the centre, so the cross stays within the inner disc of
    // radius 4.
    p.caixa(meio - 1, cy - 3, 3, 7, rose3), p.caixa(meio - 3, cy - 1, 7, 3, rose3),
        p.caixa(meio - 1, cy - 3, 1, 7, rose4);
    // Herbs hang to dry beside the door.
    for (int k : {0, 1, 2}) {
        // Bunches are 3 broad and 4 apart, which leaves one column between them. In a house 80
        // broad the last covers x + 58 to x + 60 and just clears the window at x + 62.
        const int hx = meio + 11 + k * 4;
        p.caixa(hx, f - 22, 1, 3, wood4), p.caixa(hx - 1, f - 19, 3, 5, k == 1 ? violet3 : grass3),
            p.ponto(hx - 1, f - 19, k == 1 ? violet4 : grass5);
    }
    o.lampiao(meio - 15, f - 19);
}

void estabulo(const Obra& o) {
    Quadro& p = o.p;
    const int x = o.x, f = o.chao;
    nave(o, 28, o.zavivu ? Cobertura::palha : Cobertura::telha);
    for (int k = 0; k < 3; ++k) {
        // Bays are 21 broad and repeat every 25, which leaves 4 between them for the posts. The
        // third ends at x + 77, short of the door at x + 88.
        const int bx = x + 7 + k * 25;
        vao_aberto(o, bx, 21);
        p.caixa(bx + 2, f - 6, 15, 6, gold2), p.caixa(bx + 3, f - 7, 12, 2, gold3),
            p.caixa(bx + 5, f - 8, 4, 1, gold4);
        if (k == 1) {  // somebody looks out
            p.caixa(bx + 6, f - 16, 7, 10, wood3), p.caixa(bx + 6, f - 16, 2, 10, wood4),
                p.caixa(bx + 4, f - 11, 6, 5, wood3);
            p.caixa(bx + 4, f - 7, 6, 1, wood2), p.caixa(bx + 11, f - 18, 2, 10, wood1),
                p.ponto(bx + 7, f - 13, ink0), p.caixa(bx + 7, f - 18, 2, 2, wood4);
        }
        // The rails go on last so that they pass in front of straw and animal. They are 19 long,
        // not 21, to stop where the right post begins at bx + 19.
        p.caixa(bx, f - 9, 19, 3, wood4), p.caixa(bx, f - 9, 19, 1, wood5), p.caixa(bx, f - 4, 19, 2, wood3);
    }
    porta(p, x + 88, f, o.povo);
    letreiro(o, x + 88, 28, "ferradura");
}

// What fills the open bay of oficina: pano hangs cloth from a beam, while the other two share a
// bench and tools and differ in what lies on it and stands beside it.
enum class Bancada { madeira, pedra, pano };

void oficina(const Obra& o, std::string_view oficio, Bancada bancada) {
    Quadro& p = o.p;
    const int x = o.x, f = o.chao, cume = nave(o, 28), bx = x + 8, bw = 42;
    if (!o.rerez) chamine(p, x + o.w - 20, cume - 4, o.povo, 11);
    vao_aberto(o, bx, bw);
    if (bancada == Bancada::pano) {  // cloth hangs from a beam
        constexpr std::array<Escala, 4> PANOS = {ROSE, SEA, GOLD, VIOLET};
        for (int k = 0; k < 4; ++k) {
            // The remainder gives uneven lengths without chance: 12, 17, 16 and 15. The longest
            // ends at row f - 4, above the lighter floor strip that begins at f - 2.
            const int cx = bx + 3 + k * 9, alto = 12 + (k * 5) % 6;
            p.caixa(cx, f - 20, 8, alto, PANOS[k][3]), p.caixa(cx, f - 20, 2, alto, PANOS[k][4]);
            p.caixa(cx + 6, f - 20, 2, alto, PANOS[k][2]), p.caixa(cx, f - 21 + alto, 8, 1, PANOS[k][1]);
        }
        p.caixa(bx + 1, f - 21, bw - 4, 1, wood5);
    } else {
        p.caixa(bx + 4, f - 9, 26, 3, wood5),
            p.caixa(bx + 4, f - 7, 26, 1, wood3);  // the bench and what lies on it
        for (int k : {bx + 6, bx + 26}) p.caixa(k, f - 6, 2, 6, wood3);
        if (bancada == Bancada::madeira) {
            p.caixa(bx + 6, f - 12, 20, 3, wood6), p.caixa(bx + 6, f - 10, 20, 1, wood4);
            // Each plank starts one row lower and is one shorter, 19, 18, 17, 16, so all of them
            // stand on the foot line.
            for (int k = 0; k < 4; ++k)
                p.caixa(bx + 31 + k * 2, f - 19 + k, 2, 19 - k, k % 2 ? wood4 : wood5);
        } else {
            for (int k : {bx + 7, bx + 15, bx + 21})
                p.caixa(k, f - 13, 6, 4, stone4), p.caixa(k, f - 13, 5, 1, stone5);
            p.caixa(bx + 32, f - 6, 8, 6, skinA2), p.caixa(bx + 32, f - 6, 8, 1, skinA3),
                p.caixa(bx + 33, f - 10, 6, 4, skinA2), p.caixa(bx + 33, f - 10, 6, 1, skinA3);
        }
        // Pairs of place and length for the hanging tools. Only the first names its type, and the
        // others take it from there.
        for (auto [k, h] : {std::pair{5, 5}, {10, 7}, {15, 4}})
            p.caixa(bx + k, f - 20, 1, h, ink5), p.caixa(bx + k - 1, f - 20 + h, 3, 1, wood4);
    }
    porta(p, x + 56, f, o.povo);
    o.abrir_janela(x + o.w - 17, f - 20, {.flores = o.zavivu});
    letreiro(o, x + 56, 28, oficio);
}

void armazem(const Obra& o) {
    Quadro& p = o.p;
    const int x = o.x, f = o.chao, h = 38, meio = x + o.w / 2;
    nave(o, h);
    // The middle front is 44 broad in both styles, so the gate and hoist below can be placed from
    // meio alone. The changed seed sets it apart from the body behind.
    if (o.rerez)
        muro(p, meio - 22, f - 48, 44, 48, Muro::arenito, o.semente + 1),
            terraco(p, meio - 22, 44, f - 48, 10);
    else
        ala(p, meio - 22, 44, f, h, o.povo, o.semente + 1);
    // The great gate, and above it the beam that lifts bales into the loft.
    p.caixa(meio - 15, f - 25, 30, 25, wood1), p.caixa(meio - 13, f - 23, 26, 23, wood3);
    for (int k = meio - 13; k < meio + 13; k += 4) p.caixa(k, f - 23, 1, 23, wood2);
    // Offsets of the two leaves, each 12 broad: meio - 13 to meio - 2 and meio + 1 to meio + 12,
    // with the dark seam at meio between them.
    for (int s : {-13, 1}) {
        p.caixa(meio + s, f - 23, 12, 2, wood4), p.caixa(meio + s, f - 4, 12, 2, wood4);
        p.linha(meio + s + 1, f - 5, meio + s + 10, f - 21, wood4, 2);
    }
    p.caixa(meio, f - 23, 1, 23, wood0), p.caixa(meio - 3, f - 12, 2, 2, ink5),
        p.caixa(meio + 2, f - 12, 2, 2, ink5);
    p.caixa(meio - 16, f, 32, 2, o.rerez ? sand4 : stone5),
        p.caixa(meio - 16, f + 2, 32, 1, o.rerez ? sand1 : stone2);
    // The gate is made of plain boxes and not by porta, so its doorway is entered by hand, on the
    // first row below the sill, which fills f to f + 2. From such points fazer_objetos works out
    // an object's doors.
    p.portas.push_back({meio, f + 3});
    // The bale's lowest row is gy + 16. In Rerez that is f - 26, one row above the gate's top at f
    // - 25, so the hoist cannot hang any lower there.
    const int gy = f - (o.rerez ? 42 : 44);
    p.caixa(meio - 5, gy, 10, 11, wood1), p.caixa(meio - 4, gy + 1, 8, 10, o.acesa ? gold3 : wood0);
    p.caixa(meio - 1, gy - 4, 3, 3, wood5), p.caixa(meio, gy - 1, 1, 12, sand3),
        p.caixa(meio - 4, gy + 11, 9, 6, gold2), p.caixa(meio - 4, gy + 11, 9, 1, gold4),
        p.caixa(meio, gy + 11, 1, 6, wood2);
    for (int k : {x + 8, x + o.w - 17}) o.abrir_janela(k, f - 29, {.h = 10});
    const Quadro c1 = caixote(), c2 = caixote(gold3), b = barril();
    p.colar(c1, x + 3, f - 15), p.colar(c2, x + o.w - 19, f - 15), p.colar(b, x + o.w - 32, f - 14);
}

void casa_de_leilao(const Obra& o) {
    Quadro& p = o.p;
    const int x = o.x, f = o.chao, h = 36, meio = x + o.w / 2;
    nave(o, h);
    if (o.rerez)
        muro(p, meio - 25, f - 46, 50, 46, Muro::arenito, o.semente + 1),
            terraco(p, meio - 25, 50, f - 46, 10);
    else
        ala(p, meio - 25, 50, f, h, o.povo, o.semente + 1);
    // An open hall with the auctioneer's desk and the piece of the day on it.
    vao_aberto(o, meio - 18, 36, 26);
    p.caixa(meio - 17, f - 25, 35, 4, pano_do_povo(o.povo)[2]);
    // Seven tabs, 3 broad and 5 apart, run the length of the 35-broad curtain, from meio - 17 to
    // meio + 15.
    for (int k = meio - 17; k < meio + 18; k += 5) p.caixa(k, f - 21, 3, 2, pano_do_povo(o.povo)[3]);
    p.caixa(meio - 8, f - 10, 17, 10, wood3), p.caixa(meio - 9, f - 11, 19, 2, wood5),
        p.caixa(meio - 8, f - 3, 17, 1, wood2);
    p.caixa(meio - 2, f - 17, 5, 6, gold3), p.caixa(meio - 1, f - 19, 3, 2, gold5),
        p.caixa(meio - 4, f - 16, 2, 2, gold3), p.caixa(meio + 3, f - 16, 2, 2, gold2);
    for (int k : {x + 8, x + 20, x + o.w - 29, x + o.w - 17}) o.abrir_janela(k, f - 26, {.h = 13});
    // The banners flank the raised front, which covers meio - 25 to meio + 24, and so start at
    // meio - 33 and meio + 25.
    for (int k : {meio - 33, meio + 25}) estandarte(p, k, f - 32, pano_do_povo(o.povo), 18, 8);
    p.caixa(meio - 20, f, 40, 2, o.rerez ? sand5 : stone5),
        p.caixa(meio - 20, f + 2, 40, 1, o.rerez ? sand1 : stone3);
    p.portas.push_back({meio, f + 3});
    placa(p, meio - 5, f - (o.rerez ? 43 : 44), "martelo", o.povo);
}

void alquimia(const Obra& o) {
    Quadro& p = o.p;
    const int x = o.x, f = o.chao, tw = 28;
    nave(o, 27);
    // A round tower with a coloured window: something boils there at all hours.
    muro(p, x + 2, f - 52, tw, 52, muro_do_povo(o.povo), o.semente + 1, false);
    // Two bands that overlap: the last 7 columns are shaded once and the last 3 twice, which makes
    // the flat wall look round.
    p.escurecer(x + 2 + tw - 7, f - 52, 7, 52), p.escurecer(x + 2 + tw - 3, f - 52, 3, 52);
    if (o.rerez)
        terraco(p, x + 1, tw + 2, f - 52, 8), cupula(p, x + 2 + tw / 2, f - 58, 10, 13, TEAL);
    else
        cone(p, x + 2 + tw / 2, f - 52, tw / 2 + 4, 30, o.povo, o.semente);
    const int jx = x + 2 + tw / 2;
    p.elipse(jx, f - 40, 5.4, 5.4, o.rerez ? sand5 : wood2), p.elipse(jx, f - 40, 4.3, 4.3, teal2),
        p.elipse(jx - 1, f - 41, 2.4, 2.4, teal4), p.ponto(jx - 2, f - 42, teal5);
    // Added without asking for acesa, unlike the glow of a shop window, so this light is there by
    // day as well.
    p.brilhos.push_back({jx, f - 40, 9});
    vitrine(o, x + 6, f - 21, 19, {teal4, rose3, violet4});
    porta(p, x + 38, f, o.povo);
    o.abrir_janela(x + 57, f - 20), letreiro(o, x + 66, 27, "pocao");
    // The result of nave is not kept here. The height is worked out from the wall's 27 and a
    // figure for each people, so 15 gives f - 46; a change to the wall height must be made here
    // too.
    if (!o.rerez) chamine(p, x + o.w - 14, f - 27 - de(o.povo, 27, 15, 36) - 4, o.povo, 11);
}

// templo puts up the whole building, and the sign and banners go over it. With a breadth of 128
// the banners start at x + 11 and x + 109.
void forum(const Obra& o) {
    templo(o);
    const int meio = o.x + o.w / 2;
    placa(o.p, meio - 5, o.chao - 33, "balanca", o.povo);
    for (int k : {o.x + 11, o.x + o.w - 19}) estandarte(o.p, k, o.chao - 30, pano_do_povo(o.povo), 20, 8);
}

// Builds the mill without sails, so that moinho can add them on top and the table can also offer
// the bare tower.
void torre_de_moinho(const Obra& o) {
    Quadro& p = o.p;
    const int cx = o.x + o.w / 2, f = o.chao, h = 62;
    const Escala t = de(o.povo, SAND, SAND, STONE);
    const int b = de(o.povo, 5, 4, 2);
    torre_conica(p, cx, f, h, 21, 14, [&](double u, int y, int x) {
        // The lit edge is one step lighter, except where the base is already 5, which keeps the
        // index from passing 5. To the right the tone falls by one step and then by two.
        int c = b + (u < -.7 ? (b < 5) : u < .35 ? 0 : u < .75 ? -1 : -2);
        // Mortar lines, left out for Zavivu. A level joint comes every 7 rows and an upright one
        // every 11 columns. The whole-number division moves the uprights only from course to
        // course: by 0 for y 0 to 6, by 5 for y 7 to 13.
        if (!o.zavivu && (y % 7 == 0 || (x + y / 7 * 5 + 60) % 11 == 0)) --c;
        return t[c];
    });
    torre_conica(p, cx, f, 6, 22, 21, [&](double u, int, int x) {
        return o.rerez ? SKIN_A[u < .4 ? 2 : 1] : STONE[(x + 40) % 7 == 0 ? 3 : u < .4 ? 4 : 3];
    });
    porta(p, cx - 6, f, o.povo);
    for (int y : {34, 50}) o.abrir_janela(cx - 4, f - y, {.h = 9});
    if (o.rerez)
        cupula(p, cx, f - h - 1, 15, 16);
    else
        cone(p, cx, f - h, 18, 22, o.povo, o.semente);
    // Twice the tower's foot radius of 21, centred on cx; the two have to change together.
    p.parede = Parede{cx - 21, 42};
}

void moinho(const Obra& o) {
    torre_de_moinho(o);
    // The hub sits 2 rows above the tower's 62, and the seed chooses among four settings of the
    // sails.
    pas_de_moinho(o.p, o.x + o.w / 2, o.chao - 64, o.rerez ? ROSE : o.vyrthen ? SNOW : SAND, o.semente % 4);
}

void farol(const Obra& o) {
    Quadro& p = o.p;
    const int cx = o.x + o.w / 2, f = o.chao, h = 118;
    const Escala faixa = pano_do_povo(o.povo);
    torre_conica(p, cx, f, h, 20, 12, [&](double u, int y, int x) {
        // Stripes of 20 rows: plain for y 0 to 19, coloured for 20 to 39, and so on by turns.
        const bool cor = (y / 20) % 2;
        const int sombra = u < -.72 ? 1 : u < .3 ? 0 : u < .72 ? -1 : -2;
        const bool junta = y % 10 == 0 || (x + y / 10 * 7 + 60) % 13 == 0;
        // junta counts as 1, so a joint is one step darker than the stone around it. The cloth
        // index therefore stays within 0 to 4, and the one into STONE within 1 to 5.
        return cor         ? faixa[3 + sombra - junta]
               : o.vyrthen ? STONE[4 + sombra - junta]
                           : SAND[(sombra < 0 ? 5 : 5) + sombra - junta];
    });
    // The plinth covers the tower's foot. Its radius of 23 takes nearly the whole breadth of 48
    // that the table gives the lighthouse.
    torre_conica(p, cx, f, 8, 23, 21, [&](double u, int y, int) {
        return STONE[y > 5 ? 5 : u < -.6 ? 5 : u < .4 ? 4 : 2];
    });
    porta(p, cx - 6, f, o.povo);
    for (int y : {46, 72, 96}) o.abrir_janela(cx - 4, f - y, {.h = 10});
    const int g = f - h;  // gallery, lamp room, roof
    p.caixa(cx - 17, g - 3, 35, 4, wood3), p.caixa(cx - 17, g - 3, 35, 1, wood5),
        p.caixa(cx - 17, g + 1, 35, 1, wood1);
    for (int k = cx - 17; k < cx + 18; k += 4) p.caixa(k, g - 10, 1, 7, ink3);
    p.caixa(cx - 17, g - 10, 35, 1, ink4);
    p.caixa(cx - 10, g - 22, 21, 19, ink2), p.caixa(cx - 8, g - 20, 17, 16, o.acesa ? gold4 : snow2);
    // By night the lamp fills the room and throws a light of 30, against 14 for a shop window. By
    // day the same glass gets only pale reflections.
    if (o.acesa)
        p.elipse(cx, g - 12, 6, 6, gold5), p.elipse(cx, g - 12, 3.5, 3.5, ember6),
            p.brilhos.push_back({cx, g - 12, 30});
    else
        p.caixa(cx - 8, g - 20, 5, 9, snow4), p.elipse(cx + 1, g - 10, 3, 4, snow1);
    // The glazing bars come after lamp and reflections so that they stand in front of both.
    for (int k : {cx - 3, cx + 4}) p.caixa(k, g - 20, 1, 16, ink3);
    if (o.rerez)
        cupula(p, cx, g - 24, 12, 12);
    else
        cone(p, cx, g - 23, 14, 16, o.povo, 1);
    p.parede = Parede{cx - 20, 40};
}

// The drawing code counts on these breadths: oficina puts its door at x + 56 and a window at x + w
// - 17, so a much smaller w would make them meet. The array takes its length from the rows.
// Lambdas without captures turn into plain function pointers, which lets one builder serve several
// names with different goods or benches.
constexpr std::array TIPOS = {
    TipoDeCasa{"loja", 80, 92,
               [](const Obra& o) {
                   loja(o, "saco", {rose3, gold3, grass4});
               }},
    TipoDeCasa{"banco", 96, 104, banco_de_moedas},
    TipoDeCasa{"correio", 80, 92, correio},
    TipoDeCasa{"cura", 80, 92, casa_de_cura},
    TipoDeCasa{"estabulo", 112, 92, estabulo},
    TipoDeCasa{"oficina", 96, 92, [](const Obra& o) { oficina(o, "martelo", Bancada::pedra); }},
    TipoDeCasa{"armazem", 96, 104, armazem},
    TipoDeCasa{"forum", 128, 124, forum},
    TipoDeCasa{"leilao", 112, 104, casa_de_leilao},
    TipoDeCasa{"joalheria", 80, 92, joalheria},
    TipoDeCasa{"alquimia", 80, 104, alquimia},
    TipoDeCasa{"carpintaria", 96, 92, [](const Obra& o) { oficina(o, "serrote", Bancada::madeira); }},
    TipoDeCasa{"tecelagem", 96, 92, [](const Obra& o) { oficina(o, "novelo", Bancada::pano); }},
    TipoDeCasa{"moinho", 64, 126, moinho},
    TipoDeCasa{"moinho_sem_pas", 64, 126, torre_de_moinho},
    TipoDeCasa{"farol", 48, 176, farol},
};

}  // namespace

// The name has to match exactly, capitals included. The pointer leads into the constant table, so
// it stays good for the whole run and must not be freed.
const TipoDeCasa* casa_de_oficio(std::string_view nome) {
    for (const TipoDeCasa& t : TIPOS)
        if (t.nome == nome) return &t;
    return nullptr;
}

}  // namespace arte
