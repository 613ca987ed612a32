// The wild of five biomes: one path, one goal on it, open space round both, masses that frame it, then small
// stories.
#include <array>
#include <cmath>

#include "ferramentas/arte_mundo/arte/casas.h"
#include "ferramentas/arte_mundo/arte/coisas.h"
#include "ferramentas/arte_mundo/arte/mostra/mostra.h"
#include "ferramentas/arte_mundo/arte/pedras.h"
#include "ferramentas/arte_mundo/arte/plantas.h"
#include "ferramentas/base/sorteio.h"

namespace arte {

namespace {

// Each mode fills one cover and leaves the other empty, so a stone bears snow or moss but not
// both.
const ModoPedra COM_NEVE{.musgo = {}, .neve = Capa{snow3, snow5}};
const ModoPedra COM_MUSGO{.musgo = Capa{grass3, grass5}, .neve = {}};

// The radius is the reach to the sides; perto_de scales it and flattens it in height.
struct Nucleo {
    double x, y, raio;
};
// Near one of the knots in which things gather.
Onde perto_de(std::vector<Nucleo> nucleos, double fator) {
    // The knots are copied into the returned function, which outlives this call; a reference to
    // the parameter would dangle.
    return [=](double x, double y) {
        for (const Nucleo& n : nucleos) {
            // Height counts one and a half times, so a knot covers a flat oval: radius 60 with
            // factor .8 reaches 48 points sideways but 32 up and down.
            const double dx = x - n.x, dy = (y - n.y) * 1.5, r = n.raio * fator;
            if (dx * dx + dy * dy < r * r) return true;
        }
        // An empty list of knots therefore allows no place at all.
        return false;
    };
}

// The scatterings take their numbers from the one r in turn, so adding, removing or reordering one
// changes what the later ones draw. The same holds for the other biomes.
Cena floresta(Sorteio& r) {
    Cena s("floresta", 2);
    // The road starts and ends at negative coordinates, outside the picture, so that it runs out
    // of view instead of stopping at the border.
    const std::vector<Ponto> via = {{-30, 262}, {90, 250},  {200, 214}, {330, 214},
                                    {450, 180}, {520, 100}, {540, -40}};
    // The ground, the clear places and the planting are all derived from these three measures, so
    // moving a centre moves everything that depends on it. For the ellipses, below 1 means inside.
    const Medida caminho = distancia(curva(via)), clareira = elipse(318, 196, 128, 66),
                 lagoa = elipse(420, 268, 56, 28);
    s.molhado = s.area([&](double x, double y) { return lagoa(x, y) < 1; });
    s.mancha("campo", s.orla() | s.area([&](double x, double y) {
        return clareira(x, y) < 1 || caminho(x, y) < 24 || lagoa(x, y) < 2;
    }));
    s.estrada("terra", s.trilha(via));
    // A crown hides 40 pixels above its foot: what lies south of an open place is kept clear further out.
    const Onde livre = [&](double x, double y) {
        // The tests with y - 28, y - 34 and y - 26 look north of the point. Below the middle of
        // the clearing, which ends at y 262, a tree at y 280 would pass the first clearing test,
        // but 28 points higher, at 252, it is inside and so it is refused.
        return clareira(x, y) < 1.25 || caminho(x, y) < 30 || lagoa(x, y) < 2.5 ||
               clareira(x, y - 28) < 1.05 || lagoa(x, y - 34) < 1.3 || caminho(x, y - 26) < 14;
    };
    // livre, beira and fundo split the picture without overlap: open ground, a belt round it, and
    // the rest. Along the road the belt runs from 30 to 50 points.
    const Onde beira = [&](double x, double y) {
        return !livre(x, y) && (clareira(x, y) < 2.1 || caminho(x, y) < 50);
    };
    // These rules hold references to the locals of this function, so they must not be kept beyond
    // its return.
    const Onde fundo = [&](double x, double y) { return !livre(x, y) && !beira(x, y); };
    s.por(totem(), 300, 182), s.ocupar(300, 176, 30);
    s.por(tronco_caido(), 226, 246), s.por(erva("cogumelo"), 244, 240), s.por(erva("cogumelo"), 210, 250);
    // Reaches 1 at 84 points from the road or at 3.4 times the clearing, and the nearer opening
    // decides. A place 100 points from the road where the clearing measures 4 gets about 1.18 and
    // counts as dark.
    const Medida luz = [&](double x, double y) { return std::min(clareira(x, y) / 3.4, caminho(x, y) / 84); };
    // This call and the next share fundo and divide it at luz 1, dark crowns beyond and lighter
    // ones towards the openings. The two comparisons must stay complementary, or a strip gets both
    // kinds or none.
    s.espalhar([](Sorteio& q) { return carvalho(q.inteiro(1, 12), FUNDO); }, 130,
               [&](double x, double y) { return fundo(x, y) && luz(x, y) > 1; }, 10, r);
    s.espalhar([](Sorteio& q) { return carvalho(q.inteiro(1, 12), CAMPO); }, 70,
               [&](double x, double y) { return fundo(x, y) && luz(x, y) <= 1; }, 10, r);
    s.espalhar(
        [](Sorteio& q) {
            // All four trees are built before one is chosen. That costs some work, but the draws
            // then come in a fixed order and do not depend on which tree wins.
            std::vector<Quadro> v;
            v.push_back(carvalho(q.inteiro(1, 9), CAMPO, .8));
            v.push_back(arvore_alta(q.inteiro(1, 5)));
            v.push_back(betula(q.inteiro(1, 5)));
            v.push_back(carvalho(q.inteiro(1, 9), FRESCO, .7));
            return q.um_de(v);
        },
        26, beira, 10, r);
    s.espalhar(
        [](Sorteio& q) {
            // The seed is drawn in a statement of its own, since C++ leaves open in which order
            // the arguments of a call are evaluated. Two draws inside one call could swap from
            // compiler to compiler.
            const int semente = q.inteiro(1, 9);
            const Folhagem& f = q.abaixo_de(2) ? FRESCO : CAMPO;
            return arbusto(semente, f, 20, q.abaixo_de(3) == 2 ? rose3 : nada);
        },
        18,
        [&](double x, double y) {
            // A bush may stand where a point 6 above or 8 below lies in the belt, so it can step a
            // little into the open ground. livre is not asked here, hence the separate distances
            // to road and pond.
            return (beira(x, y - 6) || beira(x, y + 8)) && caminho(x, y) > 16 && lagoa(x, y) > 1.6;
        },
        7, r);
    // Only the outer part of the clearing is allowed, which leaves its middle bare round the goal.
    const Onde anel = [&](double x, double y) {
        return .55 < clareira(x, y) && clareira(x, y) < 1.1 && caminho(x, y) > 18 && lagoa(x, y) > 1.7;
    };
    for (int k = 0; k < 4; ++k) {  // flowers and tall grass in families
        // Both arrays are read with k and belong together: family 1 has its centre at (170, 180).
        // A new family needs an entry in each, a higher loop bound and a case in the choice below.
        const double ax = std::array{250, 170, 360, 400}[k], ay = std::array{150, 180, 150, 216}[k];
        s.espalhar(
            [k](Sorteio& q) {
                // Both numbers are drawn even when the plant needs neither, so the four families
                // use up r in the same way.
                const int a = q.inteiro(1, 5), b = q.inteiro(1, 9);
                return k == 0 ? erva("flor") : k == 1 ? capim(a) : k == 2 ? erva("erva") : capim(b);
            },
            4,
            [&](double x, double y) {
                return (x - ax) * (x - ax) + (y - ay) * (y - ay) < 26 * 26 && anel(x, y);
            },
            4, r);
    }
    // Reeds keep to a narrow band round the water, and x > 420, the pond's own centre, leaves them
    // only on its right side.
    s.espalhar([](Sorteio& q) { return junco(q.inteiro(1, 9)); }, 5,
               [&](double x, double y) { return 1.4 < lagoa(x, y) && lagoa(x, y) < 2.0 && x > 420; }, 4, r);
    s.por(pedra(4, 22, 17, STONE, 3, COM_MUSGO), 356, 254), s.por(pedra(2, 14, 10), 372, 260);
    s.por(boneco(GOLD, SEA), 336, 222), s.por(boneco(WOOD, ROSE), 200, 226);
    return s;
}

Cena deserto(Sorteio& r) {
    Cena s("deserto", 7);
    const std::vector<Ponto> via = {{-30, 120}, {100, 140}, {230, 206}, {370, 216}, {500, 262}, {670, 280}};
    // The green is wider than the water and its centre lies 18 points further left, so the grass
    // reaches 52 points beyond the left shore but only 16 beyond the right.
    const Medida caminho = distancia(curva(via)), oasis = elipse(470, 128, 74, 38),
                 verde = elipse(452, 134, 108, 58);
    s.molhado = s.area([&](double x, double y) { return oasis(x, y) < 1; });
    s.mancha("campo", s.orla() | s.area([&](double x, double y) { return verde(x, y) < 1; }));
    // Dunes all bow the same way and come in twos and threes, the lower one shifted.
    int n = 0;
    // Each row is x, y and width, and n gives each dune a number of its own. Only the first row
    // spells out its type; the plain braces after it rely on that.
    for (auto [x, y, w] : {std::array{40, 54, 120},
                           {96, 76, 90},
                           {250, 30, 130},
                           {250, 300, 120},
                           {306, 322, 90},
                           {470, 318, 140},
                           {540, 342, 100},
                           {540, 196, 90},
                           {20, 216, 90}})
        s.deitar(duna(n++, w), x, y);
    s.estrada("areia", s.trilha(via));
    s.por(arco_quebrado(SKIN_A, 2), 190, 150), s.por(coluna_quebrada(SKIN_A, 2), 236, 140);
    s.por(coluna_quebrada(SKIN_A, 2), 146, 176, true), s.por(pedra(5, 14, 9, SKIN_A, 2), 214, 164);
    s.ocupar(190, 150, 50);
    const Fazer palma = [](Sorteio& q) { return palmeira(q.inteiro(1, 9)); };
    // The palms stand in two groups, left of x 430 and right of x 500. The strip between them
    // stays free of palms, so the water is open to view from the front.
    s.espalhar(
        palma, 4,
        [&](double x, double y) { return 1.5 < oasis(x, y) && oasis(x, y) < 2.4 && x < 430 && y < 170; }, 11,
        r);
    s.espalhar(
        palma, 5, [&](double x, double y) { return 1.5 < oasis(x, y) && oasis(x, y) < 2.6 && x > 500; }, 11,
        r);
    s.espalhar(
        [](Sorteio& q) {
            // The seeds are fixed, so only the choice among the four drawings changes from plant
            // to plant.
            return q.um_de(std::vector{arbusto(3, FRESCO, 18), capim(2), capim(4), junco(2)});
        },
        12, [&](double x, double y) { return 1.45 < oasis(x, y) && oasis(x, y) < 2.1; }, 6, r);
    const std::vector<Nucleo> nos = {{60, 270, 64},  {330, 96, 40}, {610, 190, 44},
                                     {400, 330, 50}, {30, 30, 50},  {600, 30, 44}};
    // Makes a rule for one spread f: away from the road and the oasis, and near a knot. perto_de
    // runs at once and its result is stored in the rule, because f itself is gone when em returns.
    auto em = [&](double f) -> Onde {
        return [&, no = perto_de(nos, f)](double x, double y) {
            return caminho(x, y) > 30 && oasis(x, y) > 3.2 && no(x, y);
        };
    };
    // The count starts over, so the six mesas get the numbers 1 to 6 whatever the number of dunes
    // above.
    n = 1;
    for (auto [x, y, w, h] : {std::array{34, 84, 74, 62},
                              {78, 98, 40, 34},
                              {606, 66, 84, 70},
                              {556, 74, 40, 34},
                              {408, 340, 62, 54},
                              {372, 352, 34, 28}})
        s.por(mesa(n++, w, h), x, y), s.ocupar(x, y - 4, w * .42);
    // The factor grows as things get smaller: for the knot of radius 64, large rocks reach 57.6
    // points sideways, small ones 70.4 and cacti 96. That makes each group dense in the middle and
    // loose at the rim.
    s.espalhar(
        [](Sorteio& q) {
            // Width and height are drawn apart, which gives four sizes, 30 x 18 and 24 x 22 among
            // them.
            const int semente = q.inteiro(1, 30), w = q.abaixo_de(2) ? 30 : 24, h = q.abaixo_de(2) ? 22 : 18;
            return pedra(semente, w, h, SKIN_A, 2);
        },
        7, em(.9), 12, r);
    s.espalhar([](Sorteio& q) { return pedra(q.inteiro(1, 30), 16, 11, SKIN_A, 2); }, 12, em(1.1), 7, r);
    s.espalhar([](Sorteio& q) { return cacto(q.inteiro(1, 9)); }, 10, em(1.5), 10, r);
    s.por(arvore_seca(8), 290, 290);
    s.por(boneco(INK, ROSE, SKIN_B), 330, 220), s.por(boneco(EMBER, SEA), 356, 228);
    return s;
}

Cena neve(Sorteio& r) {
    Cena s("neve", 9);
    const std::vector<Ponto> via = {{290, 400}, {290, 310}, {330, 230}, {306, 150}, {340, 60}, {330, -40}};
    const Medida caminho = distancia(curva(via)), lago = elipse(520, 262, 90, 46);
    s.molhado = s.area([&](double x, double y) { return lago(x, y) < 1; });
    // The side path to the house is joined to the road as one mask before it is laid, so the two
    // meet without an edge between them.
    s.estrada("gelo", s.trilha(via) | s.trilha({{142, 204}, {200, 216}, {320, 216}}));
    s.por(construir("casa", Povo::vyrthen, true, 2), 130, 196);
    s.ocupar(100, 186, 40), s.ocupar(156, 190, 44), s.ocupar(130, 150, 34);
    for (auto [x, y] : {std::pair{190, 200}, {312, 262}, {284, 118}}) s.por(lampiao(Povo::vyrthen), x, y);
    s.por(tronco_caido(), 66, 206), s.por(toco(1, true), 206, 236), s.por(toco(2, true), 226, 246);
    // caminho knows only the main road. The box from x 40 to 290 and y 190 to 256 keeps the side
    // path and the yard clear, and its last stretch up to x 320 falls under the 32 points of the
    // road.
    const Onde livre = [&](double x, double y) {
        return caminho(x, y) < 32 || lago(x, y) < 1.9 || (40 < x && x < 290 && 190 < y && y < 256);
    };
    const Ruido bosque(700, 460, 120, 12);
    // The distance from x 330 is added to the noise, so the wood thickens towards the sides:
    // nothing at 330, a third at x 30. A lower t allows all that a higher one does and more. The
    // shift by 10 and the limit of 459 keep the lookup within the 460 rows of noise and let x go
    // down to -10.
    auto mata = [&](double t) -> Onde {
        return [&, t](double x, double y) {
            return !livre(x, y) && bosque(static_cast<int>(x + 10), static_cast<int>(std::min(459., y))) +
                                           std::abs(x - 330) / 900 >
                                       t;
        };
    };
    // The blue ground asks for .6 and the trees below for .56, so the wood reaches a little beyond
    // its own patch. Past x 640 the value at 640 is carried on.
    s.mancha("neveazul", s.area([&, m = mata(.6)](double x, double y) { return m(std::min(x, 640.), y); }));
    s.espalhar(
        [](Sorteio& q) {
            const int semente = q.inteiro(1, 20);
            const Folhagem& f = q.abaixo_de(3) == 2 ? MAR : FUNDO;
            // The 2 stands twice in the table, so two of the four draws lead to it.
            return pinheiro(semente, f, std::array{1, 2, 2, 3}[q.abaixo_de(4)]);
        },
        130, mata(.56), 8, r);
    // The threshold falls from .56 through .47 here to .38 for the rocks, so these smaller groups
    // spread out past the edge of the dense wood.
    s.espalhar([](Sorteio& q) { return pinheiro(q.inteiro(1, 20), FUNDO, 2, 32, 20, 3); }, 16, mata(.47), 9,
               r);
    s.espalhar(
        [](Sorteio& q) {
            const int semente = q.inteiro(1, 20), w = q.abaixo_de(2) ? 26 : 16, h = q.abaixo_de(2) ? 19 : 12;
            return pedra(semente, w, h, STONE, 3, COM_NEVE);
        },
        7, mata(.38), 12, r);
    // Ice plants keep to a band round the lake and to x < 480, the side that faces the road.
    s.espalhar([](Sorteio&) { return erva("gelo"); }, 5,
               [&](double x, double y) { return 1.5 < lago(x, y) && lago(x, y) < 2 && x < 480; }, 6, r);
    s.por(boneco(WOOD, VIOLET), 330, 236), s.por(boneco(GOLD, EMBER), 254, 222);
    return s;
}

Cena rochoso(Sorteio& r) {
    Cena s("rochoso", 5);
    const std::vector<Ponto> via = {{-30, 300}, {120, 296}, {250, 262}, {304, 214},
                                    {304, 120}, {400, 90},  {520, 112}, {670, 96}};
    const Medida caminho = distancia(curva(via)), lago = elipse(500, 292, 78, 34);
    // Gives the y of the cliff's edge at x. It is level at 152 between 230 and 370, where road and
    // steps cross it; to the left it waves, to the right it sinks evenly to 198 at x 480 and stays
    // there. The point in 152. matters, as all returns of this lambda must have the same type.
    auto degrau = [](double x) {
        if (230 < x && x < 370) return 152.;
        return x < 300 ? 152 + 30 * std::sin((x - 300) / 80) : 152 + 46 * std::min(1., (x - 370) / 110);
    };
    s.alto(s.area([&](double x, double y) { return y < degrau(x); }));
    // Both ovals end at y 58 and 76, while the edge above does not rise past 122, so this second
    // area lies wholly within the first.
    s.alto(s.area([](double x, double y) {
        return elipse(520, 6, 170, 52)(x, y) < 1 || elipse(80, 0, 120, 76)(x, y) < 1;
    }));
    s.molhado = s.area([&](double x, double y) { return lago(x, y) < 1; });
    s.mancha("campo", s.orla() | s.area([](double x, double y) {
        return elipse(150, 262, 96, 32)(x, y) < 1 || elipse(240, 84, 56, 20)(x, y) < 1;
    }));
    s.estrada("terra", s.trilha(via));
    s.deitar(escada(28, 30), 290, 150);
    // Besides road and lake, the strip from 10 points above the edge to 40 below it stays clear, y
    // 142 to 192 on the level part, so that nothing hides the cliff. The two ovals are those of
    // the upper ground, taken somewhat larger.
    const Onde livre = [&](double x, double y) {
        const double d = degrau(x);
        return caminho(x, y) < 28 || lago(x, y) < 1.8 || (d - 10 < y && y < d + 40) ||
               elipse(520, 20, 186, 72)(x, y) < 1 || elipse(80, 14, 136, 96)(x, y) < 1;
    };
    const std::vector<Nucleo> nos = {{40, 240, 60},  {200, 340, 60}, {400, 250, 56}, {612, 250, 50},
                                     {150, 110, 50}, {620, 150, 50}, {420, 140, 40}, {360, 340, 50}};
    // Unlike in the desert, the clear places are refused here through livre, so a knot may overlap
    // the road or the cliff without planting anything on them.
    auto em = [&](double f) -> Onde {
        return [&, no = perto_de(nos, f)](double x, double y) { return !livre(x, y) && no(x, y); };
    };
    // Pines use .8 of a knot's radius, large rocks all of it, small stones and bushes 1.3: for
    // radius 60 that is 48, 60 and 78 points sideways.
    s.espalhar(
        [](Sorteio& q) {
            const int semente = q.inteiro(1, 20);
            return pinheiro(semente, q.abaixo_de(3) == 2 ? MAR : FUNDO);
        },
        26, em(.8), 10, r);
    s.espalhar(
        [](Sorteio& q) {
            // Width and height come from separate draws, so nine shapes of rock are possible; the
            // seed and the width are fixed before the call, which leaves only one draw inside it.
            const int semente = q.inteiro(1, 40), w = std::array{22, 28, 34}[q.abaixo_de(3)];
            return pedra(semente, w, std::array{17, 21, 25}[q.abaixo_de(3)]);
        },
        12, em(1), 12, r);
    s.espalhar([](Sorteio& q) { return pedra(q.inteiro(1, 40), 14, 10); }, 12, em(1.3), 7, r);
    s.espalhar([](Sorteio& q) { return arbusto(q.inteiro(1, 9), MUSGO, 18); }, 8, em(1.3), 8, r);
    // The five ores get the numbers 3 to 7 in the order of the list, so inserting one in the
    // middle renumbers those after it.
    int n = 3;
    for (auto [nome, x, y] : {std::tuple{"ouro", 346, 206},
                              {"cobre", 372, 212},
                              {"ferro", 216, 214},
                              {"safira", 560, 232},
                              {"rubi", 60, 122}})
        s.por(minerio(minerio_por_nome(nome), n++), x, y);
    // livre keeps the scattering off the upper ground, so its pines are set by hand. x also serves
    // as the seed: no number is taken from r, but a pine moved sideways changes its shape.
    for (auto [x, y] : {std::pair{22, 66}, {64, 40}, {110, 58}, {470, 34}, {520, 44}, {590, 30}, {560, 12}})
        s.por(pinheiro(x, FUNDO, 1), x, y);
    s.por(placa_de_caminho(), 262, 246), s.por(boneco(GOLD, SEA), 304, 208),
        s.por(boneco(INK, EMBER), 352, 226);
    return s;
}

Cena amaldicoada(Sorteio& r) {
    Cena s("amaldicoada", 13);
    const std::vector<Ponto> via = {{-30, 300}, {100, 286}, {220, 226}, {330, 200},
                                    {440, 208}, {560, 160}, {670, 130}};
    const Medida caminho = distancia(curva(via)), poca = elipse(500, 296, 84, 38),
                 poca2 = elipse(100, 150, 60, 28);
    s.molhado = s.area([&](double x, double y) { return poca(x, y) < 1 || poca2(x, y) < 1; });
    const Ruido bosque(700, 460, 100, 5);
    // The last two ovals keep room for the arch with its paving and for the graves; whoever moves
    // those must move the ovals as well.
    const Onde livre = [&](double x, double y) {
        return caminho(x, y) < 32 || poca(x, y) < 1.8 || poca2(x, y) < 2 ||
               elipse(330, 180, 96, 60)(x, y) < 1 || elipse(240, 120, 46, 34)(x, y) < 1;
    };
    // The noise alone decides here, with no push towards the sides as in the snow, so the wood can
    // close in anywhere outside the clear places.
    auto mata = [&](double t) -> Onde {
        return [&, t](double x, double y) {
            return !livre(x, y) && bosque(static_cast<int>(x + 10), static_cast<int>(std::min(459., y))) > t;
        };
    };
    // The dark ground starts at .5, between the red trees at .55 and the dead trees and bushes at
    // .42. The red wood thus stands wholly on it, while the others stray beyond its edge.
    s.mancha("treva",
             s.orla() | s.area([&, m = mata(.5)](double x, double y) { return m(std::min(x, 640.), y); }));
    s.estrada("cinza", s.trilha(via));
    s.estrada("laje", s.area([](double x, double y) { return elipse(330, 184, 66, 34)(x, y) < 1; }));
    s.por(arco_quebrado(INK, 3), 330, 160), s.ocupar(330, 150, 50);
    s.por(totem(true, ROSE), 330, 180);
    s.espalhar(
        [](Sorteio& q) {
            // All three are built and one is kept, so that each tree takes its seeds in the same
            // order whichever is chosen.
            std::vector<Quadro> v;
            v.push_back(carvalho(q.inteiro(1, 9), SANGUE, .9));
            v.push_back(carvalho(q.inteiro(1, 9), SANGUE));
            v.push_back(arvore_seca(q.inteiro(1, 30), INK, {rose2, rose3}));
            return q.um_de(v);
        },
        60, mata(.55), 11, r);
    s.espalhar(
        [](Sorteio& q) {
            // Drawn ahead of the call because the ember colour needs a second draw in the same
            // argument list.
            const int semente = q.inteiro(1, 40);
            return arvore_seca(semente, INK, {}, q.abaixo_de(2) ? ember4 : nada);
        },
        14, mata(.42), 13, r);
    s.espalhar(
        [](Sorteio& q) {
            std::vector<Quadro> v;
            v.push_back(arbusto(q.inteiro(1, 9), SANGUE, 20));
            v.push_back(pedra(q.inteiro(1, 20), 20, 14, INK, 3));
            v.push_back(erva("raiz"));
            return q.um_de(v);
        },
        14, mata(.42), 8, r);
    // Three columns 23 apart and two rows 27 apart, each grave nudged a little so that the rows do
    // not look ruled. Grave 4 starts from (241, 139) and has shape 2; the shapes run 0, 2, 1 and
    // repeat. The nudges come last from r, so a change to any scattering above moves the graves
    // too.
    for (int k = 0; k < 6; ++k) {
        const int x = 218 + k % 3 * 23 + r.inteiro(-2, 2), y = 112 + k / 3 * 27 + r.inteiro(-2, 2);
        s.por(tumulo(k * 2 % 3), x, y);
    }
    s.por(boneco(GOLD, SEA), 300, 220), s.por(boneco(INK, TEAL), 424, 214);
    return s;
}

}  // namespace

Cena mato(std::string_view bioma) {
    // The seed depends only on the length of the name: 59 for floresta, and 52 for both deserto
    // and rochoso. Renaming a biome to another length therefore reshuffles its scene.
    Sorteio r(bioma.size() * 7 + 3);
    if (bioma == "floresta") return floresta(r);
    if (bioma == "deserto") return deserto(r);
    if (bioma == "neve") return neve(r);
    if (bioma == "rochoso") return rochoso(r);
    // Any name not matched above also ends here, without an error.
    return amaldicoada(r);
}

}  // namespace arte
