/*
 * Draws menu icons, class medallions, the two peoples' emblems and their banners by laying masks
 * on a Tela from back to front, so the order of calls decides what covers what. Small pictures are
 * built first and pasted into larger ones: a class lookup draws its sign, sets it in a ring, and
 * hands back the finished medallion. The emblems scale with the side they are asked for, which
 * lets the banners and the double medallion reuse them. Pasting an emblem comes after the large
 * picture's contornar call, so that call works on the cloth or ring alone. Lookups by name throw
 * when nothing matches.
 */
#include "ferramentas/arte_icones/desenho/emblemas.h"

#include <array>
#include <map>
#include <stdexcept>

#include "ferramentas/arte_icones/desenho/itens.h"
#include "ferramentas/arte_icones/desenho/quadro.h"
#include "ferramentas/arte_icones/desenho/sinais.h"

namespace icones {
namespace {

// The straps' gap is painted on the handle before the body goes on, since the body starts at row 4
// and hides the lower end of both. Outlines given to simetrico list the left half only, up to the
// axis at x = 12.
Tela mochila() {
    Tela t;
    t.peca(t.caixa(8, 1.5, 16, 6), WOOD, 2);
    t.pintar(t.caixa(10, 3.4, 14, 6), INK, 1);
    t.peca(t.simetrico({{12, 4}, {6, 4}, {3.5, 8}, {3.5, 20}, {5.5, 22.5}, {12, 22.5}}), WOOD);
    t.peca(t.simetrico({{12, 4}, {6.5, 4}, {4.5, 8}, {4.5, 12}, {12, 14}}), WOOD, 4, BISEL, SEM);
    t.peca(t.caixa(6.5, 15, 17.5, 21), WOOD, 3.6, BISEL, SEM);
    t.peca(t.caixa(10, 11, 14, 16), GOLD, 4);
    return t.contornar();
}

Tela livro_das_feras() {
    Tela t = grimorio(liga("jade"));
    t.tingir(t.caixa(7, 4, 17, 17), cor_de_nivel(TEAL, 3));
    // The scale 10 / 24 lets the paw, drawn in 24-unit coordinates, fit 10 pixels. Pasted at (7,
    // 5) it ends at column 17 and row 15, inside the tinted cover.
    Tela pegada(10, 10, 10 / 24.);
    tracar_sinal(pegada, "pata", SAND);
    return t.colar(pegada, 7, 5);
}

Tela mapa() {
    Tela t;
    t.peca(t.poligono({{1.5, 5}, {8, 3}, {16, 5}, {22.5, 3}, {22.5, 19}, {16, 21}, {8, 19}, {1.5, 21}}), SAND,
           4, CHAPADO);
    // Only the middle panel, from x = 8 to 16, gets the lower tone; the step in tone at both edges
    // is what reads as folds. Sea and grass therefore keep to the outer panels.
    t.pintar(t.poligono({{8, 3}, {16, 5}, {16, 21}, {8, 19}}), SAND, 3);
    t.pintar(t.poligono({{1.5, 15}, {8, 11}, {8, 19}, {1.5, 21}}), SEA, 4);
    t.pintar(t.poligono({{16, 5}, {22.5, 3}, {22.5, 10}, {16, 11}}), GRASS, 4);
    for (const auto [x, y] : {P2{5, 9}, P2{8.6, 11}, P2{11.6, 14}, P2{14.6, 14}})
        t.pintar(t.caixa(x, y, x + 2, y + 1), ROSE, 2);
    t.pintar(t.traco({17, 14.6}, {20, 17.6}, 0.8) | t.traco({20, 14.6}, {17, 17.6}, 0.8), ROSE, 3);
    return t.contornar();
}

Tela amigos() {
    Tela t;
    struct Pessoa {
        double x;
        Tinta cabelo, roupa;
    };
    // The figure at 16.5 comes first and the one at 8 stands in front. Their shoulders reach 6.5
    // to each side, so they overlap from 10 to 14.5, and swapping the entries would swap who is in
    // front.
    for (const auto [x, cabelo, roupa] : {Pessoa{16.5, EMBER, ROSE}, Pessoa{8, WOOD, SEA}}) {
        t.peca(t.poligono({{x - 6.5, 22}, {x - 5.5, 15.6}, {x, 14}, {x + 5.5, 15.6}, {x + 6.5, 22}}), roupa);
        t.peca(t.elipse(x, 9.4, 5), SKIN_A, 4, CHAPADO);
        t.peca(
            t.poligono(
                {{x - 5.4, 10}, {x - 5, 5}, {x, 3.4}, {x + 5, 5}, {x + 5.4, 10}, {x + 3, 7.6}, {x - 3, 7.6}}),
            cabelo, 2.6, BISEL, SEM);
    }
    return t.contornar();
}

Tela roda() {
    Tela t;
    t.peca(t.elipse(12, 12, 10.4) - t.elipse(12, 12, 7.4), WOOD);
    // Each stroke is a whole diameter, so four of them, about an eighth of a turn apart, give
    // eight spokes. They reach radius 8, just past the rim's inner edge at 7.4, which leaves no
    // gap. The hub follows to cover the crossing.
    for (int k = 0; k < 4; ++k) {
        const double c = std::cos(k * 0.785) * 8, s = std::sin(k * 0.785) * 8;
        t.peca(t.traco({12 - c, 12 - s}, {12 + c, 12 + s}, 0.9), WOOD, 4, CHAPADO, SEM);
    }
    t.peca(t.elipse(12, 12, 3.2), GOLD, 3, BOLA);
    return t.contornar();
}

Tela engrenagem() {
    Tela t;
    // Disc and teeth are joined into one mask so that they are shaded as a single piece. The tooth
    // strokes start at the centre, so the hole has to be cut after the loop or they would fill it.
    // The 0.39 is about half a step and keeps teeth off the axes.
    Mascara m = t.elipse(12, 12, 7.6);
    for (int k = 0; k < 8; ++k) {
        const double a = k * 0.785 + 0.39;
        m |= t.traco({12, 12}, {12 + std::cos(a) * 9.4, 12 + std::sin(a) * 9.4}, 1.9);
    }
    t.peca(m - t.elipse(12, 12, 3.2), SNOW, 2.6);
    return t.contornar();
}

Tela missao() {
    Tela t = pergaminho(ROSE, false);
    // The two bars, one unit apart, make an exclamation mark on the parchment, which is asked for
    // with selado false.
    t.peca(t.caixa(11, 7.5, 14, 13.5), ROSE, 3, BISEL, SEM);
    t.peca(t.caixa(11, 14.5, 14, 17.5), ROSE, 3, BISEL, SEM);
    return t;
}

// All coordinates assume a 24-unit square; the scale lado / 24 fits them to the side requested, so
// 96 gives four pixels to a unit.
Tela zavivu(int lado) {
    Tela t(lado, lado, lado / 24.);
    t.peca(t.elipse(12, 12, 11.3), SNOW, 2.4, BISEL, 0, 1.4);
    for (int k = 0; k < 8; ++k)  // rivets
        t.pintar(t.elipse(12 + std::cos(k * 0.785) * 10.2, 12 + std::sin(k * 0.785) * 10.2, 0.6), SEA, 1);
    const Mascara f = t.elipse(12, 12, 9.1);
    t.peca(f, SEA, 1.5, CHAPADO, SEM);
    t.pintar(f & t.elipse(12, 9, 8.4), SEA, 2.2);
    // The bands start near y = 15.4, 17.2 and 19, each painted over the lower part of the one
    // before in a darker tone (4, 3, 2). The term k * 2 shifts the phase so the crests do not line
    // up. The hull comes later and sits in front of the water.
    for (int k = 0; k < 3; ++k)  // waves
        t.pintar(f & t.onde([=](double x, double y) {
            return y > 15.4 + k * 1.8 + 0.55 * std::sin(x * 1.6 + k * 2);
        }),
                 SEA, 4 - k);
    t.peca(t.poligono({{6.6, 15}, {17.6, 15}, {16, 17.4}, {8.4, 17.4}}), WOOD, 3.4, BISEL, SEM);
    t.peca(t.poligono({{12.3, 5}, {17.4, 14}, {12.3, 14}}), SNOW, 4.4, CHAPADO, SEM);
    t.pintar(t.poligono({{12.3, 9}, {17.4, 14}, {12.3, 14}}), SNOW, 3.2);
    t.peca(t.poligono({{11.5, 6.6}, {11.5, 14}, {7.2, 14}}), SNOW, 5, CHAPADO, SEM);
    Pontos estrela;
    for (int k = 0; k < 8; ++k) {
        // Radii alternate between 2.9 and 0.8, so eight points make a star with four rays. The
        // first, at k = 0, lies straight up at (15.6, 3.5).
        const double r = k % 2 ? 0.8 : 2.9;
        estrela.push_back({15.6 + std::sin(k * M_PI / 4) * r, 6.4 - std::cos(k * M_PI / 4) * r});
    }
    t.pintar(t.poligono(estrela), GOLD, 5);
    return t.contornar(0);
}

Tela rerez(int lado) {
    Tela t(lado, lado, lado / 24.);
    t.peca(t.simetrico({{12, 1}, {8.6, 2.8}, {2, 2}, {1.6, 8}, {3, 14}, {7, 19.6}, {12, 23}}), GOLD, 3, BISEL,
           0, 1.2);
    const Mascara i =
        t.simetrico({{12, 3.6}, {9, 4.8}, {4, 4.4}, {3.8, 8}, {5, 13}, {8.2, 17.6}, {12, 20.4}});
    t.peca(i, ROSE, 1.3, CHAPADO, SEM);
    // Lightening the left half alone leaves a ridge down the middle of the shield.
    t.pintar(i & t.a_esquerda(12), ROSE, 2);
    t.peca(t.poligono({{12.4, 4.2},
                       {13.6, 7},
                       {16.2, 7.8},
                       {18, 11},
                       {17, 15},
                       {13.6, 17.4},
                       {10, 17.4},
                       {7, 15},
                       {6, 11},
                       {7.6, 8},
                       {9.4, 8.8},
                       {10.2, 6.2}}),
           EMBER, 2.6, CHAPADO, SEM);
    t.pintar(t.poligono({{12.2, 7},
                         {14, 9.4},
                         {16, 11},
                         {15.4, 15},
                         {13, 16.8},
                         {10.6, 16.8},
                         {8.4, 14.6},
                         {8.2, 11.4},
                         {10.4, 10}}),
             EMBER, 4);
    // The handle starts at 11, beneath the hammer head that spans 9.4 to 13.6, so it must be drawn
    // before the head.
    t.peca(t.caixa(11, 11, 13, 19.4), WOOD, 3, BISEL, SEM);
    t.peca(t.poligono({{7.6, 10},
                       {8.6, 9.4},
                       {15.4, 9.4},
                       {16.4, 10},
                       {16.4, 13},
                       {15.4, 13.6},
                       {8.6, 13.6},
                       {7.6, 13}}),
           SNOW, 2.8, BISEL, SEM, 1.4);
    t.pintar(t.caixa(9.4, 9.8, 14.6, 10.5), SNOW, 5);
    t.pintar(t.caixa(8.4, 10.4, 9, 12.6) | t.caixa(15, 10.4, 15.6, 12.6), SNOW, 1.2);
    return t.contornar(0);
}

// The sign is a plain function pointer, so table entries may only use lambdas without captures.
// Nothing is drawn until it is called.
struct Classe {
    std::string_view nome;
    Tinta campo;
    Tela (*sinal)();
};
// Built once, on the first call. The names view string literals, so they stay valid for the whole
// run, and the order here is the order that classes_com_emblema reports.
const std::vector<Classe>& classes() {
    static const std::vector<Classe> todas = {
        {"MAGO", SEA, [] { return cajado(liga("aco")); }},
        {"GUERREIRO", ROSE, [] { return machado(liga("ferro")); }},
        {"CURANDEIRO", GOLD, [] { return sinal("cruz", SNOW); }},
        {"ARQUEIRO", GRASS, [] { return arco(liga("ouro")); }},
        {"LADINO", VIOLET, [] { return adaga(liga("aco")); }},
        {"ARCANISTA", VIOLET, [] { return sinal("estrela", SNOW); }},
        {"CRUZADO", GOLD, [] { return escudo(liga("aco")); }},
        {"BERSERKER", EMBER, [] { return sinal("punho"); }},
        {"DRUIDA", GRASS, [] { return sinal("folha"); }},
        {"BRUXO", INK, [] { return sinal("caveira"); }},
        {"VIBORA", TEAL, [] { return sinal("cobra"); }},
        {"ALQUIMISTA", SEA, [] { return pocao(EMBER, 0, 0.7); }},
        {"DOMADOR", MOSS, [] { return sinal("pata", SAND); }},
        {"SOBREVIVENTE", WOOD, [] { return besta(liga("aco")); }},
        {"ASSASSINO", ROSE, [] { return adaga(liga("sombra")).espelhar().colar(adaga(liga("aco"))); }},
    };
    return todas;
}

}  // namespace

Tela icone_de_menu(std::string_view k) {
    if (k == "personagem") return elmo(traje("placa"));
    if (k == "inventario") return mochila();
    if (k == "skills") return espada(liga("aco")).colar(espada(liga("aco")).espelhar());
    if (k == "profissoes")
        return ferramenta("martelo", liga("ferro")).espelhar().colar(ferramenta("picareta", liga("ferro")));
    if (k == "quests") return missao();
    if (k == "bestiario") return livro_das_feras();
    if (k == "mapa") return mapa();
    if (k == "social") return amigos();
    if (k == "veiculos") return roda();
    if (k == "shop") return gema(SEA);
    if (k == "config") return engrenagem();
    throw std::runtime_error("no menu icon named " + std::string(k));
}

Tela emblema(Povo povo, int lado) { return povo == Povo::ZAVIVU ? zavivu(lado) : rerez(lado); }

Tela bandeira(Povo povo) {
    const bool r = povo == Povo::REREZ;
    const Tinta pano = r ? ROSE : SEA, borda = r ? GOLD : SNOW;
    Tela t(44, 84);
    const Mascara m = t.poligono(r ? Pontos{{4, 6}, {40, 6}, {40, 70}, {22, 80}, {4, 70}}
                                   : Pontos{{4, 6}, {40, 6}, {40, 78}, {22, 68}, {4, 78}});
    t.peca(m, borda, 2.6, CHAPADO);
    // Keeps only the pixels that are still cloth after a shift in each direction, which leaves a
    // border 2 wide at the sides and 3 at top and bottom that follows the hem's point or notch.
    const Mascara i = m & m.movida(2, 0) & m.movida(-2, 0) & m.movida(0, -3) & m.movida(0, 3);
    t.pintar(i, pano, 2);
    // Folds repeat every 13 / 0.9, about 14 columns, and the sine makes them sway down the cloth.
    // Values below 4 are lit, those above 9 are shaded, and the rest keep tone 2.
    const auto dobra = [](double x, double y) { return resto(x * 0.9 + std::sin(y * 0.08) * 3, 13); };
    t.pintar(i & t.onde([&](double x, double y) { return dobra(x, y) < 4; }), pano, 2.8);
    t.pintar(i & t.onde([&](double x, double y) { return dobra(x, y) > 9; }), pano, 1.2);
    t.pintar(i & t.acima(10), pano, 1);
    t.peca(t.caixa(1, 3, 43, 7), WOOD, 3.4);
    t.peca(t.elipse(2.5, 5, 2.6), GOLD, 3, BOLA, SEM);
    t.peca(t.elipse(41.5, 5, 2.6), GOLD, 3, BOLA, SEM);
    // The emblem is centred: 5 + 34 / 2 = 22, half of the width 44.
    return t.contornar(0).colar(emblema(povo, 34), 5, 20);
}

Tela estandarte(Povo povo) {
    const bool r = povo == Povo::REREZ;
    const Tinta pano = r ? ROSE : SEA, borda = r ? GOLD : SNOW;
    Tela t(256, 440);
    const Mascara m = t.poligono(r ? Pontos{{14, 14}, {242, 14}, {242, 402}, {128, 436}, {14, 402}}
                                   : Pontos{{14, 14}, {242, 14}, {242, 434}, {128, 404}, {14, 434}});
    // Insets the cloth by k pixels from every side. Using 4 and then 6 leaves a dark line two
    // pixels wide between border and field.
    const auto dentro = [&](int k) {
        return m & m.movida(k, 0) & m.movida(-k, 0) & m.movida(0, -k) & m.movida(0, k);
    };
    t.peca(m, borda, 2.2, BISEL);
    t.tingir(dentro(4), cor(pano, 0));
    t.tingir(dentro(6), cor(pano, 1));
    // Folds show above and at the hem only: words stand between.
    const auto dobra = [](double x, double y) { return resto(x * 0.9 + std::sin(y * 0.03) * 6, 44); };
    const Mascara livre = dentro(6) & (t.acima(134) | t.abaixo(398));
    t.tingir(livre & t.onde([&](double x, double y) { return dobra(x, y) < 14; }), cor(pano, 2));
    // Must follow the folds, since it darkens the top of the cloth over them.
    t.tingir(dentro(6) & t.acima(26), cor(pano, 0));
    for (const double y : {138., 396.}) {  // a braid closes the cloth for words off
        t.tingir(t.caixa(22, y, 234, y + 2), cor(GOLD, 1));
        for (int x = 26; x < 232; x += 6) t.tingir(t.caixa(x, y - 1, x + 3, y + 1), cor(GOLD, 3));
        t.peca(t.poligono({{128, y - 6}, {135, y + 1}, {128, y + 8}, {121, y + 1}}), GOLD, 3.4, BISEL, 0);
    }
    t.peca(t.caixa(4, 6, 252, 17), WOOD, 3);
    t.pintar(t.caixa(5, 8, 251, 9), WOOD, 5);
    for (const double x : {7., 249.}) t.peca(t.elipse(x, 11.5, 7), GOLD, 3, BOLA);
    for (const double x : {40., 128., 216.}) t.peca(t.caixa(x - 6, 4, x + 6, 20), borda, 2.6);
    t.contornar(0);
    // Centred at 80 + 48 = 128 and ending at row 128, the emblem clears the upper braid, whose
    // diamond begins at row 132.
    return t.colar(emblema(povo, 96), 80, 32);
}

Tela medalhao_dos_povos() {
    constexpr int L = 136;
    constexpr double C = L / 2.;
    Tela t(L, L);
    t.peca(t.elipse(C, C, 66), GOLD, 2.4, BISEL, 0, 1.4);
    t.tingir(t.elipse(C, C, 63) - t.elipse(C, C, 61.6), cor(GOLD, 4));
    t.peca(t.elipse(C, C, 57), GOLD, 1, CHAPADO, SEM);
    const Mascara campo = t.elipse(C, C, 55);
    // The border between the fields zigzags: the absolute value runs from 6 to 0 and back every 12
    // rows, so the edge swings between x = 71 and x = 65 around the centre 68.
    const auto leste = [](double x, double y) {
        return x > C + std::abs(std::fmod(y, 12) - 6) - 3;
    };  // a seam of teeth
    t.tingir(campo, cor(SEA, 1));
    t.tingir(campo & t.onde(leste), cor(ROSE, 1));
    for (int k = 0; k < 13; ++k) {  // one sun rises over both
        // Rows grow downward, so angles between pi and 2 pi point up. The 13 rays run from 1.08 pi
        // to 1.92 pi, evenly about the vertical, and odd ones are longer.
        const double a = M_PI * (1.08 + k * 0.07), r0 = k % 2 ? 24 : 20;
        t.tingir(t.traco({C + std::cos(a) * 14, 52 + std::sin(a) * 14},
                         {C + std::cos(a) * r0, 52 + std::sin(a) * r0}, 1.3, 0.5) &
                     campo,
                 cor(GOLD, 4));
    }
    t.peca(t.elipse(C, 52, 10) & t.acima(52), EMBER, 4, BOLA, SEM);
    for (int k = 0; k < 16; ++k) {
        const double a = k * TAU / 16 + TAU / 32;
        t.peca(t.elipse(C + std::cos(a) * 61.5, C + std::sin(a) * 61.5, 2), GOLD, 4, BOLA, SEM);
    }
    t.contornar(0);
    // The emblems cover columns 16 to 66 and 70 to 120, leaving two pixels on each side of the
    // centre 68.
    return t.colar(emblema(Povo::ZAVIVU, 50), 16, 50).colar(emblema(Povo::REREZ, 50), 70, 50);
}

Tela medalhao(Tinta campo, const Tela& sinal) {
    Tela t(34, 34);
    t.peca(t.elipse(17, 17, 16), GOLD, 2.4, BISEL, 0, 1.4);
    t.peca(t.elipse(17, 17, 13.4), campo, 1.4, CHAPADO, SEM);
    t.pintar(t.elipse(16, 15, 11), campo, 2);
    // A copy of the ring and field before the sign goes on. The sign's 24-pixel square reaches
    // past the field, and its corners lie about 16 from the centre, so pixels beyond 14.4 are put
    // back from this copy to keep the brass ring whole.
    const Tela fundo = t;
    t.colar(sinal, 5, 5);
    const Mascara fora = ~t.elipse(17, 17, 14.4);
    for (int y = 0; y < 34; ++y)
        for (int x = 0; x < 34; ++x)
            if (fora.em(x, y)) t.em(x, y) = fundo.em(x, y);
    return t.contornar(0);
}

// The match is exact, including upper case, and the sign is drawn afresh on each call.
Tela emblema_de_classe(std::string_view nome) {
    for (const Classe& c : classes())
        if (c.nome == nome) return medalhao(c.campo, c.sinal());
    throw std::runtime_error("no class named " + std::string(nome));
}

const std::vector<std::string_view>& classes_com_emblema() {
    static const std::vector<std::string_view> nomes = [] {
        std::vector<std::string_view> v;
        for (const Classe& c : classes()) v.push_back(c.nome);
        return v;
    }();
    return nomes;
}

}  // namespace icones
