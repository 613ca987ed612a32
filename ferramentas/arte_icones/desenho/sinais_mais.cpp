// Signs of beasts, weather, war and everyday things.
#include <array>

#include "ferramentas/arte_icones/desenho/sinais_mais.h"

namespace icones::tracos {
namespace {

P2 volta(double a, double r, double cx = 12, double cy = 12) {
    return {cx + std::cos(a) * r, cy + std::sin(a) * r};
}

// Both eyes at once, mirrored about the middle.
void olhos(Tela& t, double x, double y, double r, Tinta cor, double nivel) {
    t.pintar(t.elipse(x, y, r) | t.elipse(24 - x, y, r), cor, nivel);
}

}  // namespace

// ------------------------------------------------------------------ beasts

void lobo(Tela& t, Tinta r, Tinta) {
    const Mascara m =
        t.simetrico({{12, 6}, {9, 6.5}, {3.5, 1.5}, {3, 9}, {1.5, 14}, {6, 16.5}, {9.5, 22.5}, {12, 23}});
    t.peca(m, r, 3, CHAPADO);
    t.pintar(m & t.a_esquerda(12), r, 3.8);
    t.pintar(t.simetrico({{12, 10}, {9.4, 13}, {9.6, 20}, {12, 21.5}}), r, 5);
    t.pintar(
        t.poligono({{4.6, 4.5}, {7.6, 7.5}, {4.8, 9}}) | t.poligono({{19.4, 4.5}, {16.4, 7.5}, {19.2, 9}}), r,
        1);
    t.pintar(t.simetrico({{12, 18.6}, {10, 18.6}, {11, 21}, {12, 21.4}}), INK, 0);
    t.pintar(t.poligono({{5.4, 11.4}, {9.6, 13}, {8.4, 14.6}, {6, 13.6}}) |
                 t.poligono({{18.6, 11.4}, {14.4, 13}, {15.6, 14.6}, {18, 13.6}}),
             EMBER, 5);
}

void urso(Tela& t, Tinta r, Tinta) {
    t.peca(t.elipse(5.4, 6, 3.6) | t.elipse(18.6, 6, 3.6), r, 2.6);
    t.peca(t.elipse(12, 12.6, 9.8, 9.2), r, 3.2, BOLA);
    t.peca(t.elipse(12, 16.6, 5, 4), SAND, 3.4, CHAPADO, SEM);
    t.pintar(t.elipse(12, 14.6, 2.2, 1.5), INK, 0);
    t.pintar(t.caixa(11.4, 15, 12.6, 18.4), INK, 0);
    olhos(t, 7.6, 10.6, 1.4, INK, 0);
}

void javali(Tela& t, Tinta r, Tinta) {
    const Mascara m =
        t.simetrico({{12, 3}, {8, 4}, {3, 2.5}, {3.6, 8}, {4.4, 14}, {7, 19}, {9, 21.5}, {12, 21.5}});
    t.peca(m, r, 2.6);
    t.pintar(t.simetrico({{12, 1.5}, {10.6, 5}, {10.8, 10}, {12, 11}}), r, 0.6);  // the crest
    t.peca(t.elipse(12, 18, 4.6, 3.4), ROSE, 3.4, BISEL, 1);
    t.pintar(t.elipse(10.4, 18, 0.9, 1.3) | t.elipse(13.6, 18, 0.9, 1.3), ROSE, 0.6);
    t.peca(t.poligono({{6.6, 18}, {3, 12.5}, {7.8, 15}}) | t.poligono({{17.4, 18}, {21, 12.5}, {16.2, 15}}),
           SAND, 5, CHAPADO);
    olhos(t, 8, 10.6, 1.3, EMBER, 4.6);
}

void falcao(Tela& t, Tinta r, Tinta) {
    const Mascara m =
        t.poligono({{2, 21}, {3, 11}, {7, 4}, {13, 2}, {18, 4.5}, {19, 9}, {15, 12}, {14, 16}, {16, 22}});
    t.peca(m, r, 3);
    t.pintar(t.poligono({{8, 12}, {14, 12.5}, {13.6, 16}, {15, 21}, {8, 21}}), SAND, 4.6);
    t.pintar(t.poligono({{9, 14.5}, {11, 17}, {13, 15}, {12.6, 18}, {10, 20}, {9, 17}}), SAND, 2.4);
    t.peca(t.poligono({{17.4, 6.6}, {22.6, 9.4}, {21.6, 13.6}, {18.6, 11.4}, {15.6, 11.6}}), GOLD, 4);
    t.pintar(t.elipse(14.6, 7.4, 1.9), GOLD, 5);
    t.pintar(t.elipse(14.9, 7.5, 0.9), INK, 0);
}

void aranha(Tela& t, Tinta r, Tinta) {
    for (const double s : {-1., 1.})
        for (const auto& [y, jx, jy, px, py] : {std::array{9., 6., 3.4, 9., 7.4},
                                                {11., 8., 7.4, 10.6, 12.},
                                                {13., 8., 13., 10., 18.6},
                                                {14.4, 5.8, 18., 6.6, 22.4}}) {
            t.pintar(t.traco({12, y}, {12 + s * jx, jy}, 1.05), r, 2.4);
            t.pintar(t.traco({12 + s * jx, jy}, {12 + s * px, py}, 1, 0.5), r, 3.4);
        }
    t.peca(t.elipse(12, 15.6, 5.4, 5.6), r, 2.4, BOLA);
    t.peca(t.elipse(12, 8.8, 3.4, 3), r, 2.6, BOLA);
    t.pintar(t.simetrico({{12, 13}, {10, 14.6}, {11.6, 16}, {10, 18.4}, {12, 18.4}}), ROSE, 4);
    olhos(t, 10.7, 8, 0.8, EMBER, 5);
}

void morcego(Tela& t, Tinta r, Tinta) {
    for (const bool d : {false, true}) {
        const Mascara m = t.poligono(espelhados(
            {{11, 9}, {7, 5}, {1, 4}, {3, 9}, {1.4, 14}, {5, 13}, {6.4, 17}, {9, 14.6}, {11, 18}}, d));
        t.peca(m, r, d ? 2.2 : 2.8);
        t.pintar(t.traco({d ? 13. : 11., 10}, {d ? 21. : 3., 6}, 0.5), r, 4.2);
    }
    t.peca(t.elipse(12, 12, 3.4, 5) | t.poligono({{9, 9}, {9, 4}, {12, 8}, {15, 4}, {15, 9}}), r, 3.4);
    olhos(t, 10.7, 10, 0.8, EMBER, 5);
    t.pintar(t.poligono({{10.6, 13}, {11.2, 15.4}, {11.8, 13}}) |
                 t.poligono({{12.2, 13}, {12.8, 15.4}, {13.4, 13}}),
             SNOW, 5);
}

void dragao(Tela& t, Tinta r, Tinta) {
    t.peca(t.poligono({{5, 8}, {1.5, 1.5}, {10, 5}}) | t.poligono({{9, 6}, {8, 0.8}, {14, 5.6}}), SAND, 3.6);
    const Mascara m = t.poligono({{4, 22},
                                  {3, 13},
                                  {5, 7},
                                  {11, 4.6},
                                  {16, 7},
                                  {22.4, 10.6},
                                  {22.4, 13.4},
                                  {16, 14.4},
                                  {20, 17},
                                  {14, 18.6},
                                  {11, 16.4},
                                  {12, 22}});
    t.peca(m, r, 3);
    t.pintar(m & t.a_esquerda(8) & t.abaixo(11), r, 2);
    t.pintar(t.poligono({{12, 14.6}, {21.6, 13}, {16, 14.4}, {18, 16.4}, {14, 17}}), ROSE, 3);
    t.pintar(
        t.poligono({{17, 14}, {18, 16}, {18.8, 13.8}}) | t.poligono({{20, 13.6}, {20.6, 15.2}, {21.4, 13.4}}),
        SNOW, 5);
    t.pintar(t.poligono({{11, 8.6}, {15, 9.6}, {13, 11.4}}), EMBER, 5);
    t.pintar(t.caixa(20, 11, 21.2, 12), r, 0.6);
}

void escorpiao(Tela& t, Tinta r, Tinta) {
    const std::array cauda = {P2{12, 15}, P2{17, 12.4}, P2{19.6, 8}, P2{17, 4}, P2{12.4, 3.6}};
    for (size_t i = 0; i < cauda.size(); ++i)
        t.peca(t.elipse(cauda[i].x, cauda[i].y, 2.9 - i * 0.25), r, 3, BOLA, 0);
    t.peca(t.poligono({{12, 1.6}, {7.6, 5.6}, {12.4, 6}}), EMBER, 4);
    for (const double s : {-1., 1.}) {
        for (const double y : {15., 17.4, 19.6})
            t.pintar(t.traco({12, y}, {12 + s * 7.6, y + 2.4}, 0.8, 0.5), r, 2);
        t.pintar(t.traco({12, 17}, {12 + s * 6, 21.6}, 1.2), r, 2.6);
    }
    t.peca(t.elipse(12, 17.4, 4.4, 4), r, 3, BOLA);
    t.peca(t.elipse(4.6, 20.6, 2.9, 2.2) | t.elipse(19.4, 20.6, 2.9, 2.2), r, 3.4);
    t.pintar(t.caixa(3.6, 20.4, 4.6, 23) | t.caixa(19.4, 20.4, 20.4, 23), INK, 0);
}

// ------------------------------------------------------------------ weather and powers

void raio(Tela& t, Tinta r, Tinta) {
    const Mascara m =
        t.poligono({{14, 1}, {4, 13.6}, {10.6, 13.6}, {7.6, 23}, {20, 9.4}, {13, 9.4}, {18, 1}});
    t.peca(m, r, 3.6, CHAPADO);
    t.pintar(m & t.onde([](double x, double y) { return x + y * 0.55 < 16; }), r, 5);
}

void nuvem(Tela& t, Tinta r, Tinta) {
    t.peca(t.elipse(7, 14.6, 5.6, 4.8) | t.elipse(17, 15, 5.4, 4.4) | t.elipse(12.4, 10.6, 6.2, 6) |
               t.caixa(7, 14, 17, 19.4),
           r, 3.4, BOLA);
}

void vento(Tela& t, Tinta r, Tinta) {
    for (const auto& [y, ate, raio_] : {std::array{7., 15., 3.2}, {12.6, 18.6, 3.4}, {18., 12.6, 2.6}}) {
        t.pintar(t.traco({2, y + 1}, {ate, y}, 0.9, 1.3), r, 4);
        const double cy = y + (y > 10 ? raio_ : -raio_);
        t.pintar((t.elipse(ate, cy, raio_ + 1.2) - t.elipse(ate, cy, raio_ - 1.2)) &
                     ~(t.a_esquerda(ate - 0.4) & (y > 10 ? t.abaixo(cy - 0.4) : t.acima(cy + 0.4))),
                 r, 5);
    }
}

void ondas(Tela& t, Tinta r, Tinta) {  // a war horn
    t.peca(t.poligono({{1.6, 17.4},
                       {3.6, 20.6},
                       {9, 20.4},
                       {13, 17.6},
                       {14.8, 14.4},
                       {10.4, 10},
                       {8.4, 13},
                       {6, 15.8}}),
           SAND, 3.2);
    t.pintar(t.poligono({{6.6, 16.4}, {9.4, 12.6}, {11, 14}, {8, 18}}), SAND, 5);
    t.peca(t.poligono({{9, 8.6}, {11, 7.4}, {17.4, 13.6}, {16, 15.6}}), GOLD, 3.6);
    t.peca(t.poligono({{4.6, 15.8}, {7, 20}, {5, 21}, {2.6, 17.4}}), GOLD, 3.4);
    for (const double q : {4.4, 8.}) {  // what it calls
        const P2 a = {12.6 + q * 0.2, 9.4 - q * 0.9}, b = {13.4 + q * 0.72, 10.6 - q * 0.72},
                 c = {14.6 + q * 0.9, 11.4 - q * 0.2};
        t.pintar(t.traco(a, b, 1) | t.traco(b, c, 1), r, q > 5 ? 3.8 : 5);
    }
}

void portal(Tela& t, Tinta r, Tinta) {  // light that turns into the dark, as in the effect of that name
    const auto giro = [&](double de) {
        return t.onde([=](double x, double y) {
            const double px = (x - 12) / 6.6, py = (y - 12) / 9.4, d = std::hypot(px, py);
            return d < 1 && std::sin(std::atan2(py, px) * 2 + std::log(d + 0.06) * 4.2 + 1) + d - 0.5 > de;
        });
    };
    t.peca(t.elipse(12, 12, 7.8, 10.8), r, 5, CHAPADO);
    for (const auto [de, nivel] : {P2{-9, 0.4}, P2{-0.2, 2}, P2{0.4, 3.4}, P2{0.9, 5}})
        t.pintar(giro(de), r, nivel);
    t.pintar(t.elipse(12, 12, 1.5), SNOW, 5);
}

void flor(Tela& t, Tinta r, Tinta) {
    for (int k = 0; k < 6; ++k) {
        const P2 p = volta(k * M_PI / 3 + 0.5, 6.4);
        t.peca(t.elipse(p.x, p.y, 3.9), r, k < 3 ? 3 : 4, BISEL, 1);
    }
    t.peca(t.elipse(12, 12, 3.9), GOLD, 3.4, BOLA);
}

void espinhos(Tela& t, Tinta r, Tinta) {  // a thorn that flies
    const Mascara m = t.diagonal({{5, 0}, {16, -5}, {43, 0}, {16, 5}});
    t.peca(m, r, 3, LAMINA);
    t.peca(t.diagonal({{14, -3}, {9, -11}, {21, -4}}) | t.diagonal({{14, 3}, {9, 11}, {21, 4}}), r, 3.6);
}

// ------------------------------------------------------------------ war

void alvo(Tela& t, Tinta r, Tinta) {
    t.peca(t.elipse(12, 12, 8.6) - t.elipse(12, 12, 6), r, 4, BISEL);
    t.peca(t.caixa(10.8, 1.4, 13.2, 7.4) | t.caixa(10.8, 16.6, 13.2, 22.6) | t.caixa(1.4, 10.8, 7.4, 13.2) |
               t.caixa(16.6, 10.8, 22.6, 13.2),
           r, 4.4, CHAPADO, 1);
    t.pintar(t.elipse(12, 12, 1.7), SNOW, 5);
}

void sobe(Tela& t, Tinta r, Tinta) {  // stronger
    for (const double y : {0., 8.}) {
        const Mascara m = t.simetrico({{12, 2.5 + y}, {3.4, 10.6 + y}, {3.4, 14.6 + y}, {12, 7 + y}});
        t.peca(m, r, y > 0 ? 3 : 4.4, BISEL, 1);
    }
}

void desce(Tela& t, Tinta r, Tinta) {  // weaker
    for (const double y : {8., 0.}) {
        const Mascara m = t.simetrico({{12, 13.4 + y}, {3.4, 5.4 + y}, {3.4, 1.6 + y}, {12, 9 + y}});
        t.peca(m, r, y > 0 ? 4 : 2.8, BISEL, 1);
    }
}

void bomba(Tela& t, Tinta r, Tinta) {
    t.peca(t.elipse(10.6, 14.6, 7.6), r, 2, BOLA);
    t.peca(t.diagonal({{20, -3}, {25, -3}, {25, 3}, {20, 3}}), STONE, 3.4);
    t.pintar(t.traco({16.4, 8}, {19.6, 4.6}, 0.9), SAND, 3);
    t.pintar(t.elipse(20, 4, 2.6), EMBER, 4);
    t.pintar(t.elipse(20, 4, 1.3), EMBER, 5);
}

void rede(Tela& t, Tinta r, Tinta) {
    const Mascara m = t.elipse(12, 12, 9.8);
    t.pintar(m, r, 0.6);
    t.pintar(m & t.onde([](double x, double y) {
        const double u = std::fmod(x + y + 48, 5), v = std::fmod(x - y + 50, 5);
        return u < 1.6 || v < 1.6;
    }),
             r, 4.2);
    t.pintar(m - t.elipse(12, 12, 8.2), r, 5);
    for (int k = 0; k < 6; ++k) {
        const P2 p = volta(k * M_PI / 3 + 0.3, 9.8);
        t.peca(t.elipse(p.x, p.y, 1.7), STONE, 3.4);
    }
}

void fantasma(Tela& t, Tinta r, Tinta) {
    const Mascara m =
        t.simetrico({{12, 2}, {7, 3.4}, {4, 8}, {3.6, 20}, {6, 22}, {8, 19.6}, {10, 22.4}, {12, 20}});
    t.peca(m, r, 4, CHAPADO);
    t.pintar(m & t.a_direita(15), r, 2.8);
    t.pintar(t.elipse(9, 10, 1.7, 2.4) | t.elipse(15, 10, 1.7, 2.4) | t.elipse(12, 15, 1.6, 1.8), INK, 0);
}

void mascara(Tela& t, Tinta r, Tinta) {  // somebody else's face
    const Mascara m = t.simetrico({{12, 4}, {7, 2.6}, {3, 5}, {4, 13}, {8, 20}, {12, 22}});
    t.peca(m, r, 3.8);
    t.pintar(m & t.a_direita(12), r, 2.6);
    t.pintar(t.poligono({{5.6, 9}, {10, 8.6}, {10.4, 11.4}, {7, 12}}) |
                 t.poligono({{18.4, 9}, {14, 8.6}, {13.6, 11.4}, {17, 12}}),
             INK, 0);
    t.pintar(t.poligono({{9, 16}, {15, 16}, {12, 18.6}}), ROSE, 2);
}

void ampulheta(Tela& t, Tinta r, Tinta) {
    t.peca(t.simetrico({{12, 4}, {6, 4}, {6.6, 8}, {10.8, 12}, {6.6, 16}, {6, 20}, {12, 20}}), SNOW, 2,
           CHAPADO);
    t.pintar(t.simetrico({{12, 8}, {7.6, 8}, {11.4, 11.6}, {12, 12}}) |
                 t.simetrico({{12, 15}, {7.4, 19}, {12, 19}}) | t.caixa(11.4, 11, 12.6, 17),
             r, 4.4);
    t.peca(t.caixa(4, 1.6, 20, 4.6) | t.caixa(4, 19.4, 20, 22.4), WOOD, 3.6);
}

void silencio(Tela& t, Tinta r, Tinta) {
    t.peca(t.poligono({{2, 12},
                       {7, 8},
                       {10, 8.6},
                       {12, 9.6},
                       {14, 8.6},
                       {17, 8},
                       {22, 12},
                       {16, 17},
                       {12, 18},
                       {8, 17}}),
           ROSE, 3.2);
    t.pintar(t.caixa(4, 11.6, 20, 12.8), ROSE, 0.6);
    for (const double x : {7., 12., 17.}) t.peca(t.caixa(x - 1, 7, x + 1, 17.4), r, 4, BISEL, 1);
}

void muro(Tela& t, Tinta r, Tinta) {
    t.peca(t.caixa(2, 5, 22, 21), r, 3, CHAPADO);
    for (int j = 0; j < 4; ++j)
        for (int k = 0; k < 3; ++k) {
            const double x = 2 + k * 8 - (j % 2) * 4, y = 5 + j * 4;
            const Mascara m = t.caixa(std::max(2., x), y, std::min(22., x + 7), y + 3);
            t.peca(m, r, 3.4, BISEL, SEM);
        }
    for (const double x : {2., 9., 16.}) t.peca(t.caixa(x, 2, x + 6, 5.4), r, 4, BISEL, 1);
}

void espadas(Tela& t, Tinta r, Tinta) {  // three blades that rain down
    for (const auto [x, y] : {P2{5.6, 1}, P2{18.4, 1}, P2{12, 4}}) {
        t.peca(
            t.poligono({{x - 2, y + 4.6}, {x + 2, y + 4.6}, {x + 2, y + 13}, {x, y + 17.4}, {x - 2, y + 13}}),
            r, 3.6, CHAPADO);
        t.pintar(t.caixa(x - 2, y + 4.6, x - 0.4, y + 13), r, 5);
        t.peca(t.caixa(x - 3.6, y + 3.4, x + 3.6, y + 5.4), GOLD, 3.6);
        t.peca(t.caixa(x - 1, y, x + 1, y + 3.6), WOOD, 3);
    }
}

void coroa(Tela& t, Tinta r, Tinta) {
    t.peca(t.simetrico({{12, 4}, {9, 12}, {2, 6}, {4, 20}, {12, 20}}), r, 3.6);
    t.peca(t.caixa(4, 17, 20, 21), r, 3);
    for (const auto [x, y] : {P2{12, 4}, P2{2.8, 6}, P2{21.2, 6}, P2{12, 19}})
        t.peca(t.elipse(x, y, 1.8), x == 12 ? ROSE : SEA, 4, BOLA, SEM);
}

// ------------------------------------------------------------------ figures that stand in the world

void martelo(Tela& t, Tinta r, Tinta) {  // upright, falling head first
    t.peca(t.caixa(10.6, 1.5, 13.4, 13), WOOD, 3);
    t.pintar(t.caixa(10.6, 3, 13.4, 4) | t.caixa(10.6, 6, 13.4, 7), r, 4);
    t.peca(t.poligono({{3, 12}, {21, 12}, {22.4, 14}, {22.4, 20}, {21, 22}, {3, 22}, {1.6, 20}, {1.6, 14}}),
           r, 3.2, BISEL, 0, 1.3);
    t.pintar(t.caixa(3, 13, 21, 14.4), r, 5);
    t.peca(t.caixa(6, 12, 8.4, 22) | t.caixa(15.6, 12, 18, 22), r, 1.8, BISEL, SEM);
    t.peca(t.poligono({{12, 13.6}, {15, 17}, {12, 20.4}, {9, 17}}), SNOW, 4, BISEL, 0);
}

void totem(Tela& t, Tinta r, Tinta) {
    t.peca(t.caixa(6, 12, 18, 23), r, 2.4);
    for (const double y : {15.4, 19.4}) t.pintar(t.caixa(6, y, 18, y + 1), r, 0.8);
    t.pintar(t.poligono({{8, 17}, {12, 19}, {16, 17}, {16, 18.6}, {12, 20.6}, {8, 18.6}}), GRASS, 5);
    t.peca(t.poligono({{2, 9}, {6, 10}, {6, 14}, {1.6, 13}}) |
               t.poligono({{22, 9}, {18, 10}, {18, 14}, {22.4, 13}}),
           r, 3.4);
    t.peca(t.elipse(6.6, 3.6, 2.4) | t.elipse(17.4, 3.6, 2.4), r, 2.8);
    t.peca(t.caixa(5, 3, 19, 13), r, 3.4);
    t.pintar(t.poligono({{7, 6}, {10.6, 7}, {10, 8.6}, {7, 8}}) |
                 t.poligono({{17, 6}, {13.4, 7}, {14, 8.6}, {17, 8}}),
             GRASS, 6);
    t.pintar(t.caixa(8, 10, 16, 12), INK, 0);
    t.pintar(t.caixa(9, 10, 10, 11.4) | t.caixa(14, 10, 15, 11.4), SAND, 5);
}

void barricada(Tela& t, Tinta r, Tinta) {
    for (const auto [x, y] : {P2{3.6, 6}, P2{8, 4}, P2{12.6, 5}, P2{17, 4}, P2{21, 6.4}})
        t.peca(
            t.poligono({{x - 1.9, 22}, {x - 1.9, y + 2.6}, {x, y - 1.6}, {x + 1.9, y + 2.6}, {x + 1.9, 22}}),
            r, 3.2);
    for (const double y : {10., 16.})
        t.peca(t.poligono({{1.4, y}, {22.6, y - 1}, {22.6, y + 1.4}, {1.4, y + 2.4}}), r, 4, BISEL, 0);
    for (const double x : {5., 12., 19.}) t.pintar(t.elipse(x, 10.8, 0.7) | t.elipse(x, 16.8, 0.7), STONE, 5);
    t.peca(t.elipse(12, 20.6, 10.4, 2.4), MOSS, 2.4);
}

void eclipse(Tela& t, Tinta r, Tinta) {
    for (int k = 0; k < 12; ++k) {
        const P2 de = volta(k * M_PI / 6 + 0.1, 8), ate = volta(k * M_PI / 6 + 0.1, k % 2 ? 11.4 : 10);
        t.pintar(t.traco(de, ate, 1.3, 0.4), r, 4);
    }
    t.pintar(t.elipse(12, 12, 8.6), r, 5);
    t.pintar(t.elipse(12, 12, 7.6), VIOLET, 0);
    t.pintar(t.elipse(12, 12, 7.6) - t.elipse(13, 13, 7.4), VIOLET, 2);
}

void espantalho(Tela& t, Tinta r, Tinta) {
    t.peca(t.caixa(11, 10, 13, 23), WOOD, 3);
    t.peca(t.caixa(2, 11, 22, 13), WOOD, 3.4);
    t.peca(t.simetrico({{12, 10}, {7, 10.4}, {4.4, 14.4}, {7, 15}, {6.6, 20}, {12, 20.6}}), ROSE, 2.6);
    t.pintar(t.caixa(8, 16, 11, 18.6), SEA, 3.4);
    t.peca(t.elipse(12, 6.8, 4.4), r, 4, BOLA);
    t.pintar(t.elipse(10.4, 6.6, 0.8) | t.elipse(13.6, 6.6, 0.8), INK, 0);
    t.pintar(t.traco({10.4, 8.8}, {13.6, 8.8}, 0.4), INK, 0);
    t.peca(t.poligono({{5.6, 5.2}, {9, 4}, {10, 0.8}, {14.4, 0.8}, {15, 4}, {18.4, 5.2}}), WOOD, 2.4);
}

void pedregulho(Tela& t, Tinta r, Tinta) {
    t.peca(t.poligono({{7, 3}, {16, 2.4}, {21.6, 8}, {21, 17}, {15, 21.6}, {6, 20.6}, {2.4, 13}}), r, 2.4);
    t.pintar(t.poligono({{7.6, 4.6}, {15, 4}, {13, 10}, {5.4, 12}}), r, 4.2);
    t.pintar(t.poligono({{14, 12}, {20, 9}, {19.6, 16}, {14.6, 19.6}}), r, 1.4);
}

void lamina(Tela& t, Tinta r, Tinta) {  // a sword, point down
    const Mascara m = t.poligono({{9, 9}, {15, 9}, {15, 18}, {12, 23}, {9, 18}});
    t.peca(m, r, 3.2, CHAPADO);
    t.pintar(m & t.a_esquerda(11), r, 5);
    t.pintar(m & t.a_direita(13.4), r, 2);
    t.peca(t.caixa(5, 6.6, 19, 9.4), GOLD, 3.6);
    t.peca(t.caixa(11, 2, 13, 7), WOOD, 3);
    t.peca(t.elipse(12, 2.2, 1.6), GOLD, 4, BOLA, SEM);
}

void estatua(Tela& t, Tinta r, Tinta) {  // a guardian with sword and shield
    t.peca(t.caixa(4, 20, 20, 23.4), r, 2.2);
    t.peca(t.caixa(6, 18.4, 18, 20.6), r, 3.4);
    t.peca(t.poligono({{8, 18.6}, {8.6, 8}, {15.4, 8}, {16, 18.6}}), r, 3);
    t.pintar(t.caixa(11.6, 13, 12.4, 18.4), r, 1.4);
    t.peca(t.elipse(12, 5.2, 3), r, 3.6, BOLA);
    t.peca(t.poligono({{8.8, 4.6}, {10, 1.6}, {12, 0.6}, {14, 1.6}, {15.2, 4.6}}), r, 4);
    t.pintar(t.caixa(10.4, 5, 13.6, 5.9), r, 0.4);
    t.peca(t.poligono({{3, 9}, {9, 9}, {9, 14}, {6, 17.6}, {3, 14}}), r, 4);
    t.pintar(t.poligono({{5.4, 10.4}, {6.6, 10.4}, {6.6, 15}, {5.4, 14.4}}), GOLD, 4);
    t.peca(t.caixa(17, 5, 18.8, 18.4), r, 4.4);
    t.peca(t.caixa(15.4, 12, 20.4, 13.6), r, 2.4);
}

void ceifador(Tela& t, Tinta r, Tinta) {
    t.peca(t.poligono({{12, 2},
                       {7, 5},
                       {5.6, 11},
                       {2.6, 16},
                       {4, 22},
                       {7, 20},
                       {9.4, 23},
                       {12, 20.6},
                       {15, 23},
                       {17, 19},
                       {17.4, 11},
                       {16, 5}}),
           r, 1.6, BISEL);
    t.pintar(t.poligono({{8, 7}, {7, 14}, {5, 19}, {8, 18}, {9.4, 12}}), r, 2.8);
    t.peca(t.elipse(12, 8.4, 3.4, 4), INK, 0, CHAPADO, SEM);
    t.pintar(t.elipse(10.6, 8, 0.9) | t.elipse(13.4, 8, 0.9), ROSE, 4.6);
    t.peca(t.traco({19, 23}, {19, 4}, 0.9), WOOD, 3);
    t.peca((t.elipse(14, 7.4, 9.4, 6.4) - t.elipse(14, 9.6, 8.6, 6)) & t.acima(8) & t.a_esquerda(20.4), SNOW,
           4);
    t.peca(t.elipse(18, 13, 2, 1.6), SAND, 4);
}

// ------------------------------------------------------------------ everyday things

void carta(Tela& t, Tinta r, Tinta) {
    t.peca(t.caixa(2, 5, 22, 20), r, 4, BISEL);
    t.pintar(t.traco({3, 6}, {12, 13.6}, 0.8) | t.traco({21, 6}, {12, 13.6}, 0.8), r, 1);
    t.peca(t.elipse(12, 14, 2.4), ROSE, 3, BOLA, SEM);
}

void cadeado(Tela& t, Tinta r, Tinta) {
    t.peca((t.elipse(12, 9, 6.4, 7) - t.elipse(12, 9, 3.8, 4.4)) & t.acima(11), STONE, 4);
    t.peca(t.caixa(4, 10, 20, 22), r, 3.4);
    t.pintar(t.elipse(12, 14.6, 2) | t.caixa(11, 15, 13, 19), r, 0);
}

void espadim(Tela& t, Tinta r, Tinta) {
    t.peca(t.onde_diagonal([&](int a, int b) {
        const double k = t.altura() / 24.;
        return a >= 17 * k && std::abs(b) <= 3 * k && std::abs(b) <= 44 * k - a;
    }),
           r, 3.4, LAMINA);
    t.peca(t.traco({4.4, 12}, {12, 19.6}, 1.5), GOLD, 3.6);
    t.peca(t.traco({3.4, 20.6}, {7, 17}, 1.5), WOOD, 3.4);
}

void mais(Tela& t, Tinta r, Tinta) { t.peca(t.caixa(9, 3, 15, 21) | t.caixa(3, 9, 21, 15), r, 3.8); }

}  // namespace icones::tracos
