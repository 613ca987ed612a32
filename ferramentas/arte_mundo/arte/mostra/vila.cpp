// One plan of a town, built by three peoples: ground, road, paving, trees and houses are exchanged.
#include <cmath>

#include "ferramentas/arte_mundo/arte/casas.h"
#include "ferramentas/arte_mundo/arte/coisas.h"
#include "ferramentas/arte_mundo/arte/mostra/mostra.h"
#include "ferramentas/arte_mundo/arte/pedras.h"
#include "ferramentas/arte_mundo/arte/plantas.h"
#include "ferramentas/base/sorteio.h"

namespace arte {

namespace {

// What the plan leaves for a people to fill. vila reads arvores[0] to arvores[3], so four makers
// must be there, even if they are the same one. An empty manta means that groves lay no ground of
// their own.
struct Terra {
    std::string chao, caminho, praca, manta;
    std::vector<Fazer> arvores;  // tall, slender, light, small
    Fazer moita;
    Escala fonte;
    int tom_fonte;
};

Terra terra_de(Povo povo) {
    // The makers run after this function has ended, so they copy this lambda instead of referring
    // to it.
    auto semente = [](Sorteio& r) { return r.inteiro(1, 40); };
    auto uma_pedra = [](Sorteio& r) {
        return pedra(r.inteiro(1, 30), 16, 12, STONE, 3, {.musgo = {}, .neve = Capa{snow3, snow5}});
    };
    switch (povo) {
        case Povo::rerez: {
            const Fazer palma = [=](Sorteio& r) { return palmeira(semente(r)); };
            return {"deserto",
                    "areia",
                    "barro",
                    "",
                    {palma, palma, palma, palma},
                    [](Sorteio& r) {
                        // All three are made before one is chosen, so the same draws are spent on
                        // making them whichever wins.
                        std::vector<Quadro> tres;
                        tres.push_back(cacto(r.inteiro(1, 9)));
                        tres.push_back(arbusto(r.inteiro(1, 9), FRESCO, 18));
                        tres.push_back(pedra(r.inteiro(1, 30), 16, 11, SKIN_A, 2));
                        return r.um_de(tres);
                    },
                    SAND,
                    3};
        }
        case Povo::vyrthen:
            return {"neve",
                    "gelo",
                    "laje",
                    "neveazul",
                    {[=](Sorteio& r) { return pinheiro(semente(r), FUNDO, 2); },
                     [=](Sorteio& r) { return pinheiro(semente(r), MAR, 2); },
                     [=](Sorteio& r) { return pinheiro(semente(r), FUNDO, 1); },
                     [=](Sorteio& r) { return pinheiro(semente(r), FUNDO, 2, 32, 20, 3); }},
                    uma_pedra,
                    STONE,
                    4};
        default:
            return {"campo",
                    "terra",
                    "pedra",
                    "relva",
                    {[=](Sorteio& r) {
                         // Drawn on a line of its own: C++ does not fix the order in which
                         // arguments are evaluated, so two draws inside one call could change
                         // places between compilers.
                         const int s = semente(r);
                         return carvalho(s, CAMPO, r.um_de(std::vector{1., 1., .9}));
                     },
                     [=](Sorteio& r) { return arvore_alta(semente(r)); },
                     [=](Sorteio& r) { return betula(semente(r)); },
                     [=](Sorteio& r) {
                         const int s = semente(r);
                         return carvalho(s, FRESCO, r.um_de(std::vector{.8, .9}));
                     }},
                    [](Sorteio& r) {
                        // Seed, foliage and width are drawn in a fixed order; one draw is left for
                        // the call itself, where one bush in three gets rose3.
                        const int s = r.inteiro(1, 99);
                        const Folhagem& f = r.abaixo_de(2) ? FRESCO : CAMPO;
                        const int w = r.abaixo_de(2) ? 22 : 18;
                        return arbusto(s, f, w, r.abaixo_de(3) == 2 ? rose3 : nada);
                    },
                    STONE,
                    4};
    }
}

// The first half of the trees is of kind tipos[0], the others are chosen from the whole list, so a
// kind named twice has double the odds. largura is the reach in pixels.
struct Capao {
    int arvores;
    std::vector<Fazer> tipos;
    double largura = 34;
    int moitas = 2;
};

// A grove: tall trees behind, smaller ones before and beside, bushes at the rim, dark ground beneath.
void capao(Cena& s, double x, double y, const Capao& c, const Terra& t, Sorteio& r) {
    std::vector<Ponto> pes;
    for (int k = 0; k < c.arvores; ++k) {
        double px = 0, py = 0;
        // Sixty tries for a free place; if none is free, the last one tried is used all the same,
        // so the number of trees holds.
        for (int tentativa = 0; tentativa < 60; ++tentativa) {
            // The reach grows with k, so the first tree stands in the centre and later ones
            // farther out. Four trees with a largura of 34 stand at distances 0, 14.8, 22.4 and
            // 28.6, before the height is squeezed to .6.
            const double a = r.entre(0, 6.28),
                         d = c.largura * std::pow(static_cast<double>(k) / c.arvores, .6);
            px = x + std::cos(a) * d, py = y + std::sin(a) * d * .6;
            if (s.livre(px, py, 10)) break;
        }
        s.ocupar(px, py, 10);
        pes.push_back({px, py});
        // Of 5 trees the first two are certain to be of the first kind; the max keeps one when
        // there is a single tree.
        Quadro arvore = k < std::max(1, c.arvores / 2) ? c.tipos[0](r) : r.um_de(c.tipos)(r);
        s.por(std::move(arvore), px, py, r.chance(.5));
    }
    for (int k = 0; k < c.moitas; ++k) {
        // Angles from .2 to 2.9 have a positive sine, so bushes land below the centre, in front. A
        // taken place is skipped without a second try, so fewer than moitas may appear.
        const double a = r.entre(.2, 2.9);
        const double px = x + std::cos(a) * c.largura * 1.15, py = y + std::sin(a) * c.largura * .8;
        if (!s.livre(px, py, 7)) continue;
        s.ocupar(px, py, 7);
        s.por(t.moita(r), px, py);
    }
    if (t.manta.empty()) return;
    // Covers 25 pixels to either side of a tree's foot and about 19 up and down, which is 25 /
    // 1.3.
    s.mancha(t.manta, s.area([&](double a, double b) {
        for (const Ponto& p : pes)
            if ((a - p.x) * (a - p.x) + (b - p.y) * 1.3 * ((b - p.y) * 1.3) < 25 * 25) return true;
        return false;
    }));
}

}  // namespace

Cena vila(Povo povo, bool acesa) {
    const Terra t = terra_de(povo);
    const bool zavivu = povo == Povo::zavivu;
    Cena s(t.chao, 4);
    // The groves below are what draws from r, one after the other from a fixed seed: adding or
    // removing one changes those after it.
    Sorteio r(8);
    const Medida rio =
        distancia(curva({{610, -40}, {572, 30}, {530, 110}, {522, 208}, {540, 290}, {572, 350}, {590, 420}}));
    // Water lies within 31 pixels of the curve, so the river is 62 wide.
    s.molhado = s.area([&](double x, double y) { return rio(x, y) < 31; });
    if (povo == Povo::rerez) s.mancha("campo", s.orla());

    // The main road is broken twice: from x 200 to 340 the paved square takes its place, and from
    // 482 to 568 the bridge does, as the river near y 208 runs from about 491 to 553.
    Mascara vias = s.trilha({{-20, 214}, {100, 216}, {200, 208}}, 2);
    vias |= s.trilha({{340, 208}, {420, 208}, {482, 208}}, 2);
    vias |= s.trilha({{568, 208}, {610, 214}, {660, 236}}, 2);
    vias |= s.trilha({{262, 250}, {250, 300}, {270, 380}}, 2);
    vias |= s.trilha({{93, 152}, {96, 216}});
    vias |= s.trilha({{436, 144}, {432, 208}});
    vias |= s.trilha({{414, 306}, {400, 326}, {340, 336}, {262, 330}});
    vias |= s.trilha({{98, 304}, {120, 326}, {190, 330}, {256, 322}});
    s.estrada(t.caminho, vias);
    // A rounded rectangle about (272, 210), with a strip 52 wide leading up to the guild.
    s.estrada(t.praca, s.area([](double x, double y) {
        return std::pow((x - 272) / 94, 4) + std::pow((y - 210) / 52, 4) < 1 ||
               (std::abs(x - 272) < 26 && 130 < y && y < 200);
    }));

    // Room kept for the five houses set below. It has to be taken before the groves are planted,
    // since capao asks livre for its places.
    for (auto [x, y, raio] :
         {std::array{272, 110, 70}, {92, 130, 62}, {424, 120, 52}, {92, 290, 46}, {412, 290, 46}})
        s.ocupar(x, y, raio);
    auto casa = [&](std::string_view tipo, int x, int y, int semente) {
        s.por(construir(tipo, povo, acesa, semente), x, y);
    };
    casa("guilda", 272, 134, 3), casa("taverna", 92, 148, 2), casa("ferraria", 424, 140, 4);
    casa("casa", 92, 300, 5), casa("fazenda", 408, 302, 7);
    if (zavivu)
        for (auto [x, y, w] : {std::array{58, 306, 36},
                               {376, 308, 34},
                               {226, 142, 32},
                               {318, 142, 32},
                               {52, 154, 44},
                               {128, 154, 30}})
            s.por(canteiro(w), x, y, false, false);

    s.por(fonte(t.fonte, t.tom_fonte), 272, 226);
    s.deitar(ponte_deitada(6, povo), 474, 183);
    for (auto [x, y] : {std::pair{186, 178}, {358, 178}, {186, 262}, {358, 262}, {466, 198}, {28, 204}})
        s.por(lampiao(povo), x, y);
    s.por(barraca(), 330, 258), s.por(barraca(de(povo, SEA, TEAL, VIOLET), {gold4, rose3, grass4}), 212, 262);
    s.por(barril(), 180, 276), s.por(caixote(ember3), 362, 276), s.por(caixote(), 374, 280);
    s.por(barril(), 360, 134), s.por(barril(sea3), 372, 146), s.por(caixote(), 358, 146);
    s.por(banco(), 222, 182), s.por(banco(), 322, 182), s.por(placa_de_caminho(), 296, 318),
        s.por(poco(povo), 30, 262);
    s.por(cerca(4), 60, 344), s.por(cerca(4), 420, 342);
    s.por(povo == Povo::vyrthen ? tronco_caido() : feno(), 462, 330), s.por(barco(), 544, 296);

    const Fazer &A = t.arvores[0], &B = t.arvores[1], &C = t.arvores[2], &D = t.arvores[3];
    auto grupo = [&](double x, double y, const Capao& c) { capao(s, x, y, c, t, r); };
    grupo(182, 112, {3, {B, C}, 16, 2}), grupo(356, 96, {2, {A, C}, 16, 1});
    grupo(16, 44, {4, {A, B}}), grupo(190, 26, {4, {A, A, D}, 40}), grupo(350, 24, {3, {A, B}, 28});
    grupo(462, 46, {4, {A, B, C}, 28}), grupo(626, 96, {5, {A, A, B}, 36}),
        grupo(640, 310, {4, {A, D, C}, 28});
    grupo(10, 350, {3, {A, B}, 24}), grupo(204, 366, {2, {D, C}, 18, 1});
    if (zavivu) s.por(carvalho(5, ROSA), 592, 178), s.por(carvalho(9, ROSA, .8), 618, 190);
    if (povo != Povo::vyrthen)
        for (auto [x, y] : {std::pair{486, 118}, {572, 140}, {498, 262}, {584, 282}, {528, 346}})
            s.por(junco(x), x, y, false, false);

    const std::vector<Ponto> gente = {{242, 240}, {306, 246}, {200, 218}, {344, 270}, {132, 218},
                                      {400, 216}, {520, 214}, {96, 172},  {254, 330}, {276, 162}};
    constexpr Escala CABELOS[] = {WOOD, GOLD, INK, EMBER}, ROUPAS[] = {SEA, ROSE, GRASS, VIOLET, GOLD};
    // Hair, clothes and skin run in cycles of 4, 5 and 3, which repeat together after 60, so the
    // ten people here all differ. For k = 4 they are WOOD, GOLD and SKIN_B.
    for (size_t k = 0; k < gente.size(); ++k)
        s.por(boneco(CABELOS[k % 4], ROUPAS[k % 5], k % 3 == 1 ? SKIN_B : SKIN_A), gente[k].x, gente[k].y);
    return s;
}

}  // namespace arte
