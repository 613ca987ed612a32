#include "ferramentas/arte_icones/desenho/sinais.h"

#include <algorithm>
#include <array>
#include <map>
#include <stdexcept>

#include "ferramentas/arte_icones/desenho/sinais_mais.h"

namespace icones {
namespace {

// A stroke through all points, drawn as one body.
void cordao(Tela& t, const Pontos& p, double raio, Tinta r, double nivel, double dx = 0, double dy = 0) {
    for (size_t i = 0; i + 1 < p.size(); ++i)
        t.pintar(t.traco({p[i].x + dx, p[i].y + dy}, {p[i + 1].x + dx, p[i + 1].y + dy}, raio), r, nivel);
}

void chama(Tela& t, Tinta r, Tinta) {
    t.peca(
        t.poligono(
            {{12, 1}, {14, 6}, {18, 8}, {20, 14}, {17, 20}, {12, 22.5}, {7, 20.5}, {4, 15}, {6, 9}, {9, 10}}),
        r, 2.4, CHAPADO);
    t.pintar(t.poligono({{12.5, 6}, {16, 11}, {17, 15}, {14.6, 20}, {9, 20}, {6.6, 15}, {8, 12}, {10.5, 13}}),
             r, 3.4);
    t.pintar(t.poligono({{12.3, 12}, {14.5, 16}, {13, 20.5}, {10.4, 20.5}, {9, 17}}), r, 5);
}

void gota(Tela& t, Tinta r, Tinta) {
    const Mascara m = t.elipse(12, 15, 6.8) | t.poligono({{12, 1.5}, {17.8, 11.6}, {6.2, 11.6}});
    t.peca(m, r, 3, CHAPADO);
    t.pintar(m & t.onde([](double x, double y) { return x - y * 0.2 > 12; }), r, 2);
    t.pintar(t.elipse(9.4, 14, 2.1, 3), r, 5);
}

void floco(Tela& t, Tinta r, Tinta) {
    for (int a = 0; a < 3; ++a) {
        const double q = a * M_PI / 3 + M_PI / 2, c = std::cos(q) * 9.6, s = std::sin(q) * 9.6;
        t.pintar(t.traco({12 - c, 12 - s}, {12 + c, 12 + s}, 1.25), r, 5);
        for (const double d : {-1., 1.})
            for (const double w : {-0.75, 0.75}) {
                const P2 p{12 + d * c * 0.6, 12 + d * s * 0.6};
                t.pintar(t.traco(p, {p.x + d * std::cos(q + w) * 4, p.y + d * std::sin(q + w) * 4}, 0.9), r,
                         4);
            }
    }
    t.pintar(t.elipse(12, 12, 2.4), r, 3.6);
}

void cruz(Tela& t, Tinta r, Tinta) {
    t.peca(t.caixa(9, 2.5, 15, 21.5) | t.caixa(2.5, 9, 21.5, 15), r, 4);
    t.pintar(t.caixa(10.5, 4.5, 12, 19) | t.caixa(4.5, 10.5, 19, 12), r, 5);
}

void broquel(Tela& t, Tinta r, Tinta campo) {
    t.peca(t.simetrico({{12, 1.5}, {4, 4}, {4, 12}, {7, 18.5}, {12, 22.5}}), r);
    const Mascara i = t.simetrico({{12, 5}, {7, 6.5}, {7, 12}, {9, 16.6}, {12, 19}});
    if (campo == NENHUMA) campo = r;
    t.pintar(i, campo, 2);
    t.pintar(i & t.a_esquerda(12), campo, 4);
}

void caveira(Tela& t, Tinta r, Tinta) {
    const Mascara m = t.elipse(12, 10, 8.6, 8.2) | t.caixa(7.6, 14, 16.4, 21);
    t.peca(m, r, 4, CHAPADO);
    t.pintar(m & t.a_direita(16), r, 2.6);
    t.pintar(m & t.a_esquerda(7) & t.acima(9), r, 5);
    for (const double x : {8.6, 15.4}) t.pintar(t.elipse(x, 11.4, 2.5, 2.7), INK, 0);
    t.pintar(t.poligono({{12, 13.4}, {10.6, 16.4}, {13.4, 16.4}}), INK, 0);
    for (const double x : {10., 13.}) t.pintar(t.caixa(x, 18, x + 1, 21), INK, 1);
}

void olho(Tela& t, Tinta r, Tinta) {
    t.peca(t.poligono({{1.5, 12}, {6, 7}, {12, 5}, {18, 7}, {22.5, 12}, {18, 17}, {12, 19}, {6, 17}}), SNOW,
           4.4, CHAPADO);
    t.pintar(t.elipse(12, 12, 5.2), r, 2.4);
    t.pintar(t.elipse(12, 12, 5.2) & t.acima(11), r, 1.4);
    t.pintar(t.elipse(12, 12, 2), INK, 0);
    t.pintar(t.elipse(10, 9.8, 1.4), SNOW, 5);
}

void estrela(Tela& t, Tinta r, Tinta) {
    constexpr double R = 10.4;
    Pontos p;
    for (int k = 0; k < 10; ++k) {
        const double a = k * M_PI / 5, raio = k % 2 ? R * 0.45 : R;
        p.push_back({12 + std::sin(a) * raio, 12 - std::cos(a) * raio});
    }
    const Mascara m = t.poligono(p);
    t.peca(m, r, 3.4, CHAPADO);
    t.pintar(m & t.onde([](double x, double y) { return x + y < 23; }), r, 5);
    t.pintar(m & t.onde([](double x, double y) { return x + y > 24 + R * 0.7; }), r, 2.4);
}

void coracao(Tela& t, Tinta r, Tinta) {
    const Mascara m =
        t.elipse(7.8, 8.6, 5.6) | t.elipse(16.2, 8.6, 5.6) | t.poligono({{2.8, 11}, {21.2, 11}, {12, 21.8}});
    t.peca(m, r, 3, CHAPADO);
    t.pintar(m & t.onde([](double x, double y) { return x + y > 27; }), r, 2);
    t.pintar(t.elipse(7, 7.2, 2.1), r, 5);
}

void bota(Tela& t, Tinta r, Tinta) {  // winged: speed
    t.peca(t.poligono({{8, 3}, {15, 3}, {15, 13}, {22, 17}, {22, 21.5}, {7, 21.5}, {8, 13}}), WOOD, 4);
    for (int k = 0; k < 3; ++k)
        t.peca(t.poligono({{9, 6. + k * 4}, {1.4 + k, 4 + k * 4.6}, {3. + k, 8 + k * 4.2}, {9, 9.4 + k * 4}}),
               r, 4.4, BISEL, 1);
}

void folha(Tela& t, Tinta r, Tinta) {
    const Mascara m = t.poligono({{21, 2}, {21.6, 10}, {17, 18}, {9, 20}, {5, 17}, {5, 10}, {11, 4}});
    t.peca(m, r, 3.4, CHAPADO);
    t.pintar(m & t.onde([](double x, double y) { return x + y < 23; }), r, 4.6);
    t.pintar(t.traco({2.5, 21.6}, {17, 7}, 0.8), r, 1);
    t.pintar(t.traco({10.5, 14}, {10.5, 9.4}, 0.6) | t.traco({13, 11.4}, {13.5, 7}, 0.6) |
                 t.traco({11, 14}, {16, 14.4}, 0.6),
             r, 1.6);
}

void pata(Tela& t, Tinta r, Tinta) {
    t.peca(t.elipse(12, 16, 6.6, 5.4), r, 4, BOLA);
    for (const auto [x, y] : {P2{4.4, 10.6}, P2{9.2, 6}, P2{14.8, 6}, P2{19.6, 10.6}})
        t.peca(t.elipse(x, y, 2.5, 3.1), r, 4, BOLA);
}

void cobra(Tela& t, Tinta r, Tinta) {
    const Pontos p = {{7, 21}, {15, 21}, {19, 18.4}, {17, 15}, {10, 14}, {6.6, 11}, {8.6, 7.4}, {13, 6}};
    cordao(t, p, 2.9, r, 0);
    for (size_t i = 0; i + 1 < p.size(); ++i) {
        cordao(t, {p[i], p[i + 1]}, 2.1, r, 3.4);
        cordao(t, {p[i], p[i + 1]}, 0.7, r, 5, -0.5, -0.9);
    }
    t.peca(t.poligono({{11, 3}, {17, 2}, {21, 5.6}, {17, 9.4}, {11, 9}}), r, 3.8);
    t.pintar(t.caixa(15, 4, 17, 6), EMBER, 5);
    t.pintar(t.traco({20.5, 6}, {23, 8}, 0.6), ROSE, 3.4);
}

void lua(Tela& t, Tinta r, Tinta) {
    const Mascara m = t.elipse(11, 12, 9.8) - t.elipse(15.4, 9.6, 8);
    t.peca(m, r, 4, CHAPADO);
    t.pintar(m - t.elipse(12.2, 13, 9.8), r, 5);
}

void asas(Tela& t, Tinta r, Tinta) {
    const std::array<Pontos, 3> penas = {{{{11, 8}, {2, 2}, {1, 8}, {4, 12}, {11, 13}},
                                          {{11, 11}, {3, 10}, {4, 15}, {11, 16}},
                                          {{11, 14}, {6, 14.6}, {7, 19}, {11, 19}}}};
    for (const bool direita : {false, true})
        for (int k = 0; k < 3; ++k)
            t.peca(t.poligono(espelhados(penas[k], direita)), r, 4.4 - direita * 0.8 - k * 0.3, BISEL, 1);
    t.peca(t.elipse(12, 12, 2.4, 7), GOLD, 4);
}

void corrente(Tela& t, Tinta r, Tinta) {
    for (const auto [x, y] : {P2{6, 18}, P2{18, 6}, P2{12, 12}})
        t.peca(t.elipse(x, y, 4.6) - t.elipse(x, y, 2.1), r, x == 12 ? 3 : 4);
}

void punho(Tela& t, Tinta r, Tinta) {
    t.peca(t.poligono({{7, 14}, {17, 14}, {17, 23}, {7, 23}}), ROSE, 2.4);
    t.peca(t.poligono({{4, 6}, {18, 5}, {20, 9}, {19, 15}, {15, 17}, {6, 16}, {4, 13}}), r, 3.4);
    for (const double x : {7.5, 11., 14.5}) t.pintar(t.caixa(x, 5, x + 1, 10.4), r, 1);
    t.peca(t.poligono({{4, 10}, {12, 10}, {13, 13}, {6, 14}}), r, 4, BISEL, 1);
}

void sol(Tela& t, Tinta r, Tinta) {
    for (int k = 0; k < 8; ++k) {
        const double a = k * M_PI / 4 + 0.2, c = std::cos(a), s = std::sin(a);
        t.peca(t.traco({12 + c * 6, 12 + s * 6}, {12 + c * 10.6, 12 + s * 10.6}, 1.9, 0.5), r, 4, CHAPADO,
               SEM);
    }
    t.peca(t.elipse(12, 12, 5.8), r, 3.6, BOLA);
}

void aurora(Tela& t, Tinta r, Tinta) {  // the sun looks over the edge of the land
    sol(t, r, r);
    t.tingir(t.abaixo(13), VAZIO);
    t.peca(t.caixa(1, 14, 23, 17), EMBER, 3);
    t.peca(t.caixa(4, 19, 20, 21), EMBER, 2);
}

void arvore(Tela& t, Tinta r, Tinta) {
    t.peca(t.poligono({{10.4, 12}, {13.6, 12}, {14, 19}, {17, 22.6}, {7, 22.6}, {10, 19}}), WOOD, 3.4);
    if (t.largura() <= 48) {
        for (const auto& [x, y, q] : {std::array{6.4, 11., 5.}, {17.4, 11., 5.}, {12., 6.6, 6.}})
            t.peca(t.elipse(x, y, q, q * 0.9), r, 3.4, BOLA);
        return;
    }
    // As tall as a real one it needs bark, roots and leaves.
    for (const auto& [x, pe] : {P2{11, 8.6}, P2{12.2, 12.4}, P2{13.2, 15.4}})
        t.pintar(t.traco({x, 13}, {x + (pe - x) * 0.2, 19}, 0.16) |
                     t.traco({x + (pe - x) * 0.2, 19}, {pe, 22}, 0.16),
                 WOOD, 1);
    const double tufo = 6.5 * 24 / t.largura();
    const int quantos = static_cast<int>(150 / (tufo * tufo));
    Pontos copa;
    for (int k = 0; k < quantos; ++k) {
        const double raio = std::sqrt((k + 0.5) / quantos), a = k * 2.4;
        copa.push_back({12 + std::cos(a) * raio * 9.6, 8 + std::sin(a) * raio * 6});
    }
    std::ranges::sort(copa, {}, &P2::y);
    for (const P2& p : copa)
        t.peca(t.elipse(p.x, p.y, tufo, tufo * 0.8), r, 2.8 - (p.x - 12) * 0.05 - (p.y - 8) * 0.13, BOLA,
               1.8);
}

void raiz(Tela& t, Tinta r, Tinta) {  // one thorny root that rises and curls
    const Pontos q = {{4.5, 23}, {5.6, 17}, {9.6, 13.4}, {15, 12},
                      {19, 8.6}, {18, 4},   {13.6, 3},   {11.4, 6.4}};
    static constexpr std::array W = {3.3, 3., 2.7, 2.5, 2.2, 1.8, 1.4, 0.9};
    for (const Pontos& espinho :
         {Pontos{{6.4, 15}, {2, 11.4}, {8.4, 12}}, Pontos{{12, 14}, {13.4, 19}, {15.6, 13.4}},
          Pontos{{19, 10}, {23, 11.6}, {20.4, 6.6}}})
        t.peca(t.poligono(espinho), SAND, 4);
    for (const auto& [f, nivel, o] : {std::array{1.4, 0., 0.}, {1., 3., 0.}, {0.4, 4.4, -0.7}})
        for (size_t i = 0; i + 1 < q.size(); ++i)
            t.pintar(
                t.traco({q[i].x + o, q[i].y + o}, {q[i + 1].x + o, q[i + 1].y + o}, W[i] * f, W[i + 1] * f),
                r, nivel);
    t.peca(t.poligono({{10, 20.6}, {13, 17.6}, {18, 18}, {16, 22}, {12, 22.6}}), GRASS, 4);
}

void espiral(Tela& t, Tinta r, Tinta) {
    const auto faixa = [&](double de) {
        return t.onde([=](double px, double py) {
            const double x = px - 12, y = py - 12, d = std::hypot(x, y);
            return d < 10.8 && std::sin(std::atan2(y, x) * 2 + d * 0.72) > de;
        });
    };
    for (const auto [de, nivel] : {P2{-2, 0.2}, P2{-0.2, 3}, P2{0.35, 4}, P2{0.75, 5}})
        t.pintar(faixa(de), r, nivel);
    t.pintar(t.elipse(12, 12, 2.4), SNOW, 5);
}

void fenda(Tela& t, Tinta r, Tinta) {
    const Pontos tronco = {{13, 1}, {9.6, 7}, {14, 11}, {9, 16.4}, {12, 23}};
    for (const bool brilho : {false, true}) {
        const double mais = brilho ? 0 : 1.7, nivel = brilho ? 4 : 0;
        const Tinta c = brilho ? r : WOOD;
        cordao(t, tronco, 2.1 + mais, c, nivel);
        cordao(t, {{14, 11}, {19, 12}, {22.6, 9}}, 1.2 + mais, c, nivel);
        cordao(t, {{9, 16.4}, {4.6, 15}, {1.4, 18}}, 1.2 + mais, c, nivel);
    }
    cordao(t, tronco, 0.9, r, 5);
}

struct Sinal {
    void (*desenhar)(Tela&, Tinta, Tinta);
    Tinta cor;
};
const std::map<std::string_view, Sinal>& sinais() {
    static const std::map<std::string_view, Sinal> todos = {
        {"chama", {chama, EMBER}},
        {"gota", {gota, ROSE}},
        {"floco", {floco, SEA}},
        {"cruz", {cruz, GOLD}},
        {"escudo", {broquel, SNOW}},
        {"caveira", {caveira, SAND}},
        {"olho", {olho, VIOLET}},
        {"estrela", {estrela, GOLD}},
        {"coracao", {coracao, ROSE}},
        {"bota", {bota, TEAL}},
        {"folha", {folha, GRASS}},
        {"pata", {pata, WOOD}},
        {"cobra", {cobra, GRASS}},
        {"lua", {lua, VIOLET}},
        {"asas", {asas, SNOW}},
        {"corrente", {corrente, STONE}},
        {"punho", {punho, SKIN_A}},
        {"sol", {sol, GOLD}},
        {"aurora", {aurora, GOLD}},
        {"arvore", {arvore, GRASS}},
        {"raiz", {raiz, WOOD}},
        {"espiral", {espiral, VIOLET}},
        {"fenda", {fenda, EMBER}},
        {"lobo", {tracos::lobo, STONE}},
        {"urso", {tracos::urso, WOOD}},
        {"javali", {tracos::javali, SKIN_B}},
        {"falcao", {tracos::falcao, WOOD}},
        {"aranha", {tracos::aranha, INK}},
        {"morcego", {tracos::morcego, VIOLET}},
        {"dragao", {tracos::dragao, GRASS}},
        {"escorpiao", {tracos::escorpiao, SKIN_B}},
        {"raio", {tracos::raio, GOLD}},
        {"nuvem", {tracos::nuvem, SNOW}},
        {"vento", {tracos::vento, SNOW}},
        {"ondas", {tracos::ondas, EMBER}},
        {"portal", {tracos::portal, SEA}},
        {"flor", {tracos::flor, ROSE}},
        {"espinhos", {tracos::espinhos, MOSS}},
        {"alvo", {tracos::alvo, ROSE}},
        {"sobe", {tracos::sobe, EMBER}},
        {"desce", {tracos::desce, VIOLET}},
        {"bomba", {tracos::bomba, INK}},
        {"rede", {tracos::rede, SAND}},
        {"fantasma", {tracos::fantasma, SNOW}},
        {"mascara", {tracos::mascara, SNOW}},
        {"ampulheta", {tracos::ampulheta, GOLD}},
        {"silencio", {tracos::silencio, STONE}},
        {"muro", {tracos::muro, STONE}},
        {"martelo", {tracos::martelo, GOLD}},
        {"totem", {tracos::totem, WOOD}},
        {"barricada", {tracos::barricada, WOOD}},
        {"eclipse", {tracos::eclipse, GOLD}},
        {"espantalho", {tracos::espantalho, SAND}},
        {"pedregulho", {tracos::pedregulho, STONE}},
        {"lamina", {tracos::lamina, SNOW}},
        {"estatua", {tracos::estatua, STONE}},
        {"ceifador", {tracos::ceifador, VIOLET}},
        {"espadas", {tracos::espadas, SNOW}},
        {"coroa", {tracos::coroa, GOLD}},
        {"carta", {tracos::carta, SAND}},
        {"cadeado", {tracos::cadeado, GOLD}},
        {"espadim", {tracos::espadim, SNOW}},
        {"mais", {tracos::mais, GRASS}},
    };
    return todos;
}

const std::map<std::string_view, Tinta> ESCOLAS = {
    {"lamina", INK},     {"fogo", EMBER},    {"gelo", SEA},    {"sagrado", GOLD},
    {"natureza", GRASS}, {"sombra", VIOLET}, {"veneno", TEAL},
};

}  // namespace

std::vector<std::string_view> nomes_dos_sinais() {
    std::vector<std::string_view> nomes;
    for (const auto& [nome, _] : sinais()) nomes.push_back(nome);
    return nomes;
}

void tracar_sinal(Tela& t, std::string_view nome, Tinta cor, Tinta segunda) {
    const auto achado = sinais().find(nome);
    if (achado == sinais().end()) throw std::runtime_error("no sign named " + std::string(nome));
    achado->second.desenhar(t, cor == NENHUMA ? achado->second.cor : cor, segunda);
}

Tela sinal(std::string_view nome, Tinta cor, Tinta segunda, int lado) {
    Tela t(lado, lado, lado / 24.);
    tracar_sinal(t, nome, cor, segunda);
    return t.contornar(0);
}

bool ha_escola(std::string_view escola) { return ESCOLAS.contains(escola); }

Tela campo(std::string_view escola, std::string_view tipo) {
    const Tinta r = ESCOLAS.at(escola);
    const int mais = r == INK ? 1 : 0;
    const Cor fundo = cor(r, 1 + mais), claro = cor(r, 2 + mais), canto = cor(r, mais);
    Tela t;
    t.tingir(~t.pintada(), fundo);
    if (tipo == "golpe") {  // slanting strokes
        t.tingir(t.onde([](double x, double y) {
            const double d = x + y;
            return std::abs(d - 22) < 7.5 || std::abs(d - 33) < 1.1 || std::abs(d - 11) < 1.1;
        }),
                 claro);
    } else if (tipo == "area") {  // ground below
        t.tingir(t.elipse(12, 19, 12.5, 6.5), claro);
        t.tingir(t.elipse(12, 19, 9.5, 4.4) - t.elipse(12, 19, 8, 3.5), fundo);
    } else if (tipo == "si") {  // a halo
        t.tingir(t.elipse(12, 12, 10.2), claro);
        t.tingir(t.elipse(12, 12, 8.4) - t.elipse(12, 12, 7.4), fundo);
    } else {  // a lozenge with four studs
        t.tingir(t.onde([](double x, double y) { return std::abs(x - 12) + std::abs(y - 12) < 12; }), claro);
        for (const int x : {2, 21})
            for (const int y : {2, 21}) t.em(x, y) = cor(r, 3 + mais);
    }
    for (const int x : {0, 23})
        for (const int y : {0, 23}) {
            t.em(x, y) = canto;
            t.em(x ? 22 : 1, y) = canto;
            t.em(x, y ? 22 : 1) = canto;
        }
    return t;
}

}  // namespace icones
