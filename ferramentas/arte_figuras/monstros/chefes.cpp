// The lords of the dungeons. They are more than twice as tall as a hero, so their faces are made of solids
// too.
#include "ferramentas/arte_figuras/monstros/familias.h"

#include <cmath>
#include <numbers>

namespace {

constexpr double VOLTA = 2 * std::numbers::pi;

// An eye that glows: `brilho` is what is left of it in the dark.
void olho_grande(Solido& m, double x, double y, double raio, Tinta branco, Tinta brilho) {
    m.face(x, y, raio, raio, branco, {.tom = 4});
    m.brilho(x + (m.perfil() ? -raio * 0.3 : 0), y + raio * 0.15, raio * 0.55, brilho);
}

void boca(Solido& m, double x, double y, double largura, double altura, int dentes) {
    if (m.costas()) return;
    m.ovo(x, y, largura, altura, "ink", {.n = 2.6, .tom = 0, .brilho = false});
    for (int i = 0; i < dentes; ++i) {
        const double dx = x - largura * 0.75 + (i + 0.5) * largura * 1.5 / dentes,
                     meio = largura * 0.6 / dentes;
        m.placa({{dx - meio, y - altura * 0.85}, {dx + meio, y - altura * 0.85}, {dx, y}}, "snow",
                {.tom = 5, .sombra = false});
    }
}

void coroa(Solido& m, double x, double y, double largura, Tinta cor, Tinta pedra) {
    const double a = largura * 0.8;
    m.placa({{x - largura, y},
             {x - largura * 1.15, y - a},
             {x - largura * 0.5, y - a * 0.5},
             {x, y - a * 1.3},
             {x + largura * 0.5, y - a * 0.5},
             {x + largura * 1.15, y - a},
             {x + largura, y}},
            cor, {.tom = 4});
    if (!m.costas()) m.ovo(x, y - a * 0.45, 1.5, 1.7, pedra, {.tom = 4});
}

void manto(Solido& m, double ombro, double largura, double barra, Tinta cor) {
    // A ragged hem that stays on the ground.
    std::vector<Vetor> pontos = {
        {-largura * 0.5, ombro}, {largura * 0.5, ombro}, {largura * 0.85, ombro * 0.5}};
    for (int i = 0; i <= 8; ++i) pontos.push_back({barra - i * barra / 4, i % 2 ? -4.0 : -0.6});
    pontos.push_back({-largura * 0.85, ombro * 0.5});
    m.placa(pontos, cor);
}

}  // namespace

// A mill wheel that swallowed its river.
void engasgo(Solido& m) {
    const double meio = -29, raio = m.frente() ? 26 : 11, x = m.frente() ? 0 : -1;
    m.ovo(0, -2, 25, 3.4, "sea", {.tom = 4});
    m.membro({-16, -20}, {-21, -2}, 2.6, 3, "wood");
    m.membro({16, -20}, {21, -2}, 2.6, 3, "wood");
    const double giro = m.quadro() * VOLTA / 72;
    for (int i = 0; i < 12; ++i) {
        const double a = VOLTA * i / 12 + giro;
        const Vetor ponta = {std::cos(a) * (raio + 3.4), meio + std::sin(a) * 28};
        m.membro({std::cos(a) * raio * 0.7, meio + std::sin(a) * 18}, ponta, 2, 2.6, "wood", {.tom = 2});
        if (i % 3 == 0) m.ovo(ponta.x, ponta.y + 2, 2.2, 2.6, "sea", {.tom = 4});
    }
    m.ovo(x, meio, raio, 25, "wood");
    m.ovo(x, meio, raio * 0.84, 21, "wood", {.tom = 1, .brilho = false});
    m.ovo(x, meio, raio * 0.74, 18.5, "sea");
    if (m.costas()) {
        m.ovo(x, meio, 5, 5, "wood");
        return;
    }
    const double fx = m.frente() ? 0 : -3;
    if (m.frente()) olho_grande(m, -8, meio - 6, 4.4, "snow", "gold");
    olho_grande(m, m.frente() ? 8 : -6, meio - 6, 4.4, "snow", "gold");
    boca(m, fx, meio + 7, m.frente() ? 11 : 5, 6.4, m.frente() ? 6 : 3);
    m.placa({{fx - 5, meio + 9}, {fx + 5, meio + 9}, {fx + 7, -2}, {fx - 7, -2}}, "sea",
            {.tom = 5, .sombra = false});
}

// Salt all through, and everything white is his.
void salgrosso(Solido& m) {
    const double x = m.frente() ? 0 : -2;
    for (double k : {-1.0, 1.0}) {
        m.perna(k > 0, {k * 6, -10}, {k * 7, -2}, 4.4, 4, "snow");
        m.ovo(k * 7.4 + m.passo(k > 0).x - (m.perfil() ? 1 : 0), -1.6 + m.passo(k > 0).y, 5, 2.2, "ink+1");
    }
    m.placas({{10, -30}, {19, -44}, {20, -26}}, "snow", {.tom = 4});
    m.ovo(0, -23, m.frente() ? 17 : 14, 16, "snow", {.n = 2.8});
    m.placas({{7, -12}, {18, -20}, {16, -9}}, "snow", {.tom = 2});
    m.placa({{-3 + x, -36}, {3 + x, -36}, {2 + x, -10}, {-2 + x, -10}}, "rose", {.tom = 3, .sombra = false});
    for (double y : {-30.0, -23.0, -16.0}) m.face(x, y, 1.5, 1.5, "gold", {.tom = 4});
    m.ovo(x, -43, 10, 9, "snow", {.n = 2.8, .tom = 4});
    if (m.frente()) olho_grande(m, -4.4, -44, 2.6, "snow", "ember");
    olho_grande(m, m.frente() ? 4.4 : -7, -44, 2.6, "snow", "ember");
    if (m.frente()) {
        m.face(4.4, -44, 4, 4, "gold", {.tom = 3});  // a monocle
        olho_grande(m, 4.4, -44, 2.8, "snow", "ember");
        m.placas({{0, -39}, {5, -40.4}, {11, -38}, {5, -36}}, "stone", {.tom = 4});
    } else {
        m.placa({{-9, -39}, {-3, -40}, {0, -37}, {-10, -36}}, "stone", {.tom = 4});
    }
    m.placa({{x - 12, -50}, {x + 12, -50}, {x + 12, -52.4}, {x - 12, -52.4}}, "ink", {.tom = 2});
    m.placa({{x - 7.4, -52}, {x + 7.4, -52}, {x + 8.4, -66}, {x - 8.4, -66}}, "ink", {.tom = 3});
    m.placa({{x - 7.4, -52}, {x + 7.4, -52}, {x + 7.6, -55.4}, {x - 7.6, -55.4}}, "rose",
            {.tom = 3, .sombra = false});
    for (double k : m.frente() ? std::vector<double>{-1, 1} : std::vector<double>{-0.2}) {
        m.membro({k * 15, -31}, {k * 21, -18}, 4.4, 3.6, "snow");
        m.ovo(k * 21.4, -16, 4, 3.8, "snow", {.n = 2.8, .tom = 4});
    }
    const double mao = m.frente() ? -21.4 : -4.4;
    m.membro({mao, -30}, {mao, -1.4}, 1.1, 1.1, "wood");
    m.ovo(mao, -32, 3, 3, "gold", {.n = 3});
    m.ovo(mao, -16, 3.4, 2.8, "snow", {.tom = 4});
}

// Forty thousand daughters.
void melada(Solido& m) {
    const double x = m.frente() ? 0 : -3, bate = m.quadro() % 2 ? 5 : 0;
    m.marcar_cabeca(x, -58);
    if (m.frente()) {
        m.placas({{4, -34}, {22, -50 + bate}, {29, -42 + bate}, {24, -32}, {8, -29}}, "snow", {.tom = 4});
        m.placas({{4, -30}, {20, -30}, {24, -22}, {14, -20}}, "snow", {.tom = 3});
    } else {
        m.placa({{2, -34}, {14, -54 + bate}, {24, -48 + bate}, {18, -32}}, "snow", {.tom = 4});
    }
    const double bx = m.frente() ? 0 : 7;
    m.placa({{bx - 2.4, -7}, {bx + 2.4, -7}, {bx, -0.6}}, "ink", {.tom = 3});
    m.ovo(bx, -17, 13, 13.4, "gold");
    for (double y : {-23.0, -16.4, -10.0})
        m.ovo(bx, y, 12.6 - std::abs(y + 17) * 0.42, 1.7, "ink",
              {.n = 3, .tom = 2, .sombra = false, .brilho = false});
    for (double k : {-1.0, 1.0})
        for (double i : {0.0, 1.0}) {
            m.membro({k * 6, -30 + i * 3}, {k * (14 + i * 3), -24 + i * 7}, 1.3, 1, "ink+1");
            m.membro({k * (14 + i * 3), -24 + i * 7}, {k * (11 + i * 3), -15 + i * 8}, 1, 0.8, "ink+1");
        }
    m.ovo(x * 0.5, -33, 9, 6.6, "sand");
    m.ovo(x, -45, 10.4, 9, "ink+1");
    if (m.frente()) olho_grande(m, -5.4, -46, 4, "rose", "ember");
    olho_grande(m, m.frente() ? 5.4 : -6.4, -46, 4, "rose", "ember");
    if (!m.costas()) m.estampa("W......W\nWW....WW\n.W....W.", x + (m.perfil() ? -4 : 0), -38.4, {"snow"});
    for (double k : m.frente() ? std::vector<double>{-1, 1} : std::vector<double>{-0.4}) {
        m.membro({x + k * 5, -52}, {x + k * 11, -60}, 0.9, 0.8, "ink+1");
        m.ovo(x + k * 11.4, -61, 2, 2, "gold");
    }
    coroa(m, x, -52, 6.4, "gold", "rose");
}

// He has been blowing for a hundred years.
void semfolego(Solido& m) {
    const double x = m.frente() ? 0 : -3, folego = m.quadro() % 3;
    for (double k : {-1.0, 1.0}) {
        m.perna(k > 0, {k * 6, -12}, {k * 7.4, -2}, 4.4, 3.8, "ink+1");
        m.ovo(k * 8 + m.passo(k > 0).x - (m.perfil() ? 1.4 : 0), -1.6 + m.passo(k > 0).y, 5.4, 2.4, "wood-1");
    }
    // The bellows that are his chest.
    for (int i = 0; i < 6; ++i) {
        const double y = -12 - i * (4.2 + folego * 0.25), cheio = (m.frente() ? 15 : 11) + (i % 2 ? 2.6 : 0);
        m.ovo(0, y, cheio, 3.4, i % 2 ? "ember-1" : "wood", {.n = 3});
    }
    const double ombro = -12 - 5 * (4.2 + folego * 0.25);
    if (!m.costas()) {
        m.ovo(x, -20, 6, 5, "ink", {.n = 3, .tom = 1});
        m.brilho(x, -20, 4.4, "ember");
    }
    m.ovo(0, ombro - 3, m.frente() ? 17 : 12, 5, "ink+2", {.n = 3});
    m.ovo(x, ombro - 12, 9, 9, "ink+2", {.n = 2.6});
    if (m.frente()) olho_grande(m, -4, ombro - 13.4, 2.3, "ink", "ember");
    olho_grande(m, m.frente() ? 4 : -6, ombro - 13.4, 2.3, "ink", "ember");
    if (m.frente())
        m.face(0, ombro - 7, 3.4, 3.4, "gold", {.n = 3});
    else
        m.membro({x - 6, ombro - 8}, {x - 14, ombro - 8}, 2.4, 3.6, "gold");
    if (m.frente()) m.face(0, ombro - 7, 1.8, 1.8, "ink", {.tom = 0});
    m.membro({x + 4, ombro - 20}, {x + 7, ombro - 27}, 2.2, 2.6, "ink+1");
    m.ovo(x + 7, ombro - 30 - folego, 3 + folego, 2.4 + folego * 0.6, "stone", {.tom = 4});
    for (double k : m.frente() ? std::vector<double>{-1, 1} : std::vector<double>{-0.3}) {
        m.membro({k * 16, ombro - 1}, {k * 21, ombro + 15}, 4.6, 3.8, "ember-1");
        m.ovo(k * 21.4, ombro + 18, 4.6, 4.2, "wood-1");
    }
    const double mao = m.frente() ? -21.4 : -6.4;
    m.membro({mao, ombro + 24}, {mao, ombro - 10}, 1.5, 1.5, "wood");
    m.placa({{mao - 9, ombro - 18}, {mao + 7, ombro - 18}, {mao + 7, ombro - 8}, {mao - 9, ombro - 8}},
            "ink+2", {.tom = 4});
    m.ovo(mao, ombro + 18, 4, 3.4, "wood-1");
}

// Captain of no ship.
void vazante(Solido& m) {
    const double x = m.frente() ? 0 : -2;
    manto(m, -36, 15, 17, "teal");
    m.ovo(0, -28, m.frente() ? 12 : 10, 12, "sea", {.n = 2.6});
    m.placas({{2, -38}, {11, -30}, {8, -14}, {3, -16}}, "sea", {.tom = 2, .sombra = false});
    m.placa({{x - 3, -38}, {x + 3, -38}, {x + 2, -18}, {x - 2, -18}}, "snow", {.tom = 4, .sombra = false});
    for (double y : {-34.0, -28.0, -22.0}) m.face(x, y, 1.3, 1.3, "gold", {.tom = 4});
    m.ovo(x, -47, 9.4, 9, "teal", {.tom = 4});
    // A beard of sea-weed.
    for (double k : {-2.0, -1.0, 0.0, 1.0, 2.0})
        if (!m.costas())
            m.membro({x + k * 3, -42}, {x + k * 3.4 + (m.quadro() % 2 ? 0.8 : -0.4), -33 + std::abs(k) * 2},
                     2.2, 1, "grass");
    if (m.frente()) olho_grande(m, -4, -48, 2.7, "ink", "sea");
    olho_grande(m, m.frente() ? 4 : -6, -48, 2.7, "ink", "sea");
    m.placa({{x - 17, -53},
             {x - 12, -60},
             {x - 4, -66},
             {x + 4, -66},
             {x + 12, -60},
             {x + 17, -53},
             {x + 9, -55},
             {x, -56},
             {x - 9, -55}},
            "sea", {.tom = 2});
    m.placa({{x - 17, -53},
             {x - 9, -55},
             {x, -56},
             {x + 9, -55},
             {x + 17, -53},
             {x + 9, -57},
             {x, -58.4},
             {x - 9, -57}},
            "gold", {.tom = 4, .sombra = false});
    if (!m.costas()) m.estampa(".WWW.\nWKWKW\nWWWWW\n.WKW.", x, -61, {"snow"}, true);
    for (double k : m.frente() ? std::vector<double>{-1, 1} : std::vector<double>{-0.4}) {
        m.ovo(k * 13, -37, 4.6, 3, "gold", {.n = 3});
        m.membro({k * 13, -35}, {k * 19, -23}, 3.6, 3, "sea");
        m.ovo(k * 19.4, -20, 3.4, 3.2, "teal", {.tom = 4});
    }
    const double mao = m.frente() ? -19.4 : -8.4;
    m.membro({mao, -20}, {mao - 9, -46}, 1.6, 0.9, "snow", {.tom = 4});
    m.membro({mao - 3.4, -21}, {mao + 2.6, -24}, 1.1, 1.1, "gold");
    m.ovo(mao, -20, 3, 2.8, "teal", {.tom = 4});
}

// A loose page of the Case, and all that it tore along.
void ventania(Solido& m) {
    const double x = m.frente() ? 0 : -3, vira = m.quadro() % 4;
    for (int i = 0; i < 9; ++i) {
        const double t = i / 9.0, a = i * 1.9 + vira * 0.5, raio = 4 + t * 15;
        const double px = std::cos(a) * raio * 0.55, py = -3 - t * 30;
        m.placa({{px - raio * 0.8, py + 2},
                 {px + raio * 0.7, py + 3.4},
                 {px + raio * 0.9, py - 4},
                 {px - raio * 0.6, py - 5.4}},
                "snow", {.tom = 3 + i % 2});
        m.estampa("1111.11\n.......\n11.1111", px, py - 1, {"snow"});
    }
    m.placas({{4, -34}, {22, -42 - vira}, {25, -32 - vira}, {10, -27}}, "snow", {.tom = 4});
    m.placas({{4, -33}, {20, -38 - vira}, {14, -32}}, "sea", {.tom = 4, .sombra = false});
    m.ovo(x, -44, 9.4, 9.6, "snow", {.tom = 4});
    m.placa({{x - 11, -40},
             {x - 12, -50},
             {x - 4, -57},
             {x + 8, -56},
             {x + 22, -61 - vira},
             {x + 16, -53},
             {x + 25, -50 + vira},
             {x + 12, -47},
             {x + 11, -40},
             {x + 6, -49},
             {x - 4, -50}},
            "ink", {.tom = 3});
    if (m.costas()) m.ovo(0, -45, 10, 9, "ink", {.tom = 3});
    if (m.frente()) olho_grande(m, -4.2, -43, 2.6, "snow", "violet");
    olho_grande(m, m.frente() ? 4.2 : -6, -43, 2.6, "snow", "violet");
    boca(m, m.frente() ? 0 : -6, -37.4, 3, 1.8, 2);
    m.placa({{x - 7, -55}, {x, -65}, {x + 7, -55}}, "snow", {.tom = 5});  // a paper hat
    m.placa({{x - 9, -54}, {x + 9, -54}, {x + 7, -57.4}, {x - 7, -57.4}}, "snow", {.tom = 4});
}

// Two hundred years with the file under his arm.
void nevasca(Solido& m) {
    const double x = m.frente() ? 0 : -2;
    m.placas({{6, -34}, {16, -56}, {22, -40}, {24, -24}}, "sea", {.tom = 5});
    manto(m, -38, 16, 19, "sea-1");
    m.placa({{x - 3, -38}, {x + 3, -38}, {x + 4, -3}, {x - 4, -3}}, "snow", {.tom = 4, .sombra = false});
    m.placas({{1, -36}, {15, -42}, {13, -30}}, "snow", {.tom = 4});
    m.ovo(x, -47, 8.6, 8.6, "snow", {.tom = 4});
    if (!m.costas())
        m.ovo(x + (m.perfil() ? -2 : 0), -40.4, 5.4, 3.4, "snow", {.n = 3, .tom = 4, .sombra = false});
    if (m.frente()) olho_grande(m, -3.8, -47.4, 3, "ink", "sea");
    olho_grande(m, m.frente() ? 3.8 : -6, -47.4, 3, "ink", "sea");
    if (!m.costas()) m.estampa("K3K3K3K\nK3K3K3K", x + (m.perfil() ? -2.4 : 0), -39.6, {"snow"});
    m.ovo(x, -52, 11, 7, "snow", {.tom = 4, .so_acima = -49});
    if (m.costas()) m.ovo(0, -48, 10, 9, "snow", {.tom = 4});
    for (double k : m.frente() ? std::vector<double>{-1, 1} : std::vector<double>{0.8})
        for (int c = 0; c < 4; ++c)
            m.ovo(x + k * (10 + c * 0.4), -48 + c * 4.4, 3.2, 2.6, "snow", {.tom = 4});
    coroa(m, x, -57, 7, "sea", "snow");
    for (double k : m.frente() ? std::vector<double>{-1, 1} : std::vector<double>{-0.4}) {
        m.membro({k * 12, -34}, {k * 20, -22}, 4, 6, "sea-1");
        m.ovo(k * 20.4, -18, 3.2, 3, "snow", {.tom = 4});
    }
    const double mao = m.frente() ? -20.4 : -8.4;
    m.membro({mao, -4}, {mao, -36}, 1.3, 1.3, "wood");
    m.placa({{mao - 9, -44}, {mao + 9, -44}, {mao + 9, -35}, {mao - 9, -35}}, "sea", {.tom = 5});
    m.ovo(mao, -18, 3, 2.8, "snow", {.tom = 4});
}

// Interest upon interest.
void usura(Solido& m) {
    const double x = m.frente() ? 0 : -2;
    if (m.frente())
        m.placas({{3, -38}, {18, -58}, {31, -50}, {26, -42}, {30, -32}, {22, -33}, {20, -22}, {10, -24}},
                 "violet-1");
    else
        m.placa({{3, -38}, {14, -60}, {30, -52}, {24, -42}, {29, -32}, {20, -32}, {12, -24}}, "violet-1");
    manto(m, -38, 15, 17, "gold-1");
    for (double k : {-1.0, 1.0}) {
        m.perna(k > 0, {k * 4, -14}, {k * 4.4, -2}, 3, 2.6, "ink");
        m.ovo(k * 4.8 + m.passo(k > 0).x - (m.perfil() ? 1 : 0), -1.4 + m.passo(k > 0).y, 4, 1.9, "ink-1");
    }
    m.ovo(0, -26, m.frente() ? 10 : 8, 13, "ink", {.n = 2.6});
    m.placa({{x - 3, -38}, {x + 3, -38}, {x + 2, -18}, {x - 2, -18}}, "snow", {.tom = 4, .sombra = false});
    m.placas({{2, -36}, {15, -50}, {13, -32}}, "gold", {.tom = 3});
    m.ovo(x, -47, 9, 9.6, "violet+1", {.tom = 4});
    if (m.costas()) m.ovo(0, -48, 9.6, 9, "ink", {.tom = 3});
    if (m.frente()) olho_grande(m, -4, -48, 2.6, "snow", "gold");
    olho_grande(m, m.frente() ? 4 : -6, -48, 2.6, "snow", "gold");
    if (!m.costas()) m.estampa("KKKKKKK\n.W...W.\n.W...W.", x + (m.perfil() ? -3 : 0), -40.6, {"ink"});
    m.placa({{x - 12, -54}, {x + 12, -54}, {x + 12, -56.6}, {x - 12, -56.6}}, "ink", {.tom = 2});
    m.placa({{x - 7, -56}, {x + 7, -56}, {x + 8, -72}, {x - 8, -72}}, "ink", {.tom = 3});
    m.placa({{x - 7, -56}, {x + 7, -56}, {x + 7.2, -59.6}, {x - 7.2, -59.6}}, "gold",
            {.tom = 4, .sombra = false});
    for (double k : m.frente() ? std::vector<double>{-1, 1} : std::vector<double>{-0.5}) {
        m.membro({k * 11, -35}, {k * 17, -24}, 3, 2.6, "ink");
        m.ovo(k * 17.4, -21, 2.8, 2.6, "violet+1", {.tom = 4});
    }
    // A bag that is never full.
    const double saco = m.frente() ? 18 : -9;
    m.ovo(saco, -14, 6, 6.4, "wood");
    m.ovo(saco, -20, 2.6, 1.6, "gold");
    if (!m.costas()) m.estampa(".33.\n3443\n3443\n.33.", saco, -13.4, {"gold"});
}

// What was left when the light went out.
void morvath(Solido& m) {
    const double x = m.frente() ? 0 : -4, onda = m.quadro() % 2 ? 1.4 : -1;
    for (int i = 0; i < 7; ++i) {
        const double k = i - 3.0;
        m.membro({k * 4, -16}, {k * 8 + onda * (i % 2 ? 1 : -1), -5}, 5, 3.4, "ink", {.tom = 2});
        m.membro({k * 8 + onda * (i % 2 ? 1 : -1), -5}, {k * 9.4, -1}, 3.2, 1.2, "ink", {.tom = 2});
    }
    if (m.frente())
        m.placas({{6, -36}, {20, -62}, {34, -58}, {27, -48}, {33, -36}, {23, -36}, {22, -24}, {10, -22}},
                 "violet-1", {.tom = 2});
    else
        m.placa({{4, -36}, {16, -62}, {34, -56}, {26, -46}, {32, -34}, {20, -30}}, "violet-1", {.tom = 2});
    m.ovo(0, -27, m.frente() ? 19 : 16, 20, "ink", {.n = 2.4});
    m.ovo(x, -46, 13, 12, "ink", {.sombra = false});
    m.placas({{6, -54}, {15, -60}, {17, -74}, {22, -60}, {13, -49}}, "violet", {.tom = 2});
    if (m.costas()) return;
    const double fx = m.frente() ? 0 : -8;
    if (m.frente()) m.brilho(-6, -48, 2.8, "gold");
    m.brilho(m.frente() ? 6 : -10, -48, 2.8, "gold");
    for (double k : m.frente() ? std::vector<double>{-1, 1} : std::vector<double>{-0.9}) {
        m.brilho(k * 11, -43, 1.5, "ember");
        m.brilho(k * 9.4, -54, 1.3, "ember");
    }
    boca(m, fx, -28, m.frente() ? 14 : 8, 11, m.frente() ? 8 : 5);
    m.brilho(fx, -25, 4.4, "ember");
    for (double k : m.frente() ? std::vector<double>{-1, 1} : std::vector<double>{-0.6}) {
        m.membro({k * 17, -32}, {k * 25, -18}, 4.4, 3, "ink");
        m.estampa("W..W..W\nW..W..W\n.W.W.W.", k * 25.6, -12, {"snow"});
        m.ovo(k * 25.4, -15.6, 4, 3.4, "ink");
    }
}

// Swore not to tell.
void sentinela(Solido& m) {
    const double x = m.frente() ? 0 : -3;
    for (double k : {-1.0, 1.0}) {
        const Vetor p = m.passo(k > 0);
        m.ovo(k * 8 + p.x, -6 + p.y, 6, 7, "stone", {.n = 4});
    }
    m.ovo(0, -26, m.frente() ? 18 : 14, 16, "stone", {.n = 3.4});
    m.placa({{x - 8, -36}, {x + 8, -36}, {x + 6, -14}, {x, -10}, {x - 6, -14}}, "sea",
            {.tom = 3, .sombra = false});
    if (!m.costas())
        m.estampa("...44...\n..4444..\n.444444.\n44433444\n.444444.\n..4444..\n...44...", x, -26, {"gold"});
    m.ovo(x, -47, 10, 9, "stone", {.n = 3.6, .tom = 4});
    if (m.frente()) olho_grande(m, -4.4, -48, 2.2, "ink", "teal");
    olho_grande(m, m.frente() ? 4.4 : -7, -48, 2.2, "ink", "teal");
    // Three seals on the mouth.
    if (!m.costas())
        for (double k : m.frente() ? std::vector<double>{-1, 0, 1} : std::vector<double>{-1.6, -0.6})
            m.ovo(x + k * 4.6, -41.4, 1.9, 1.9, "rose", {.n = 3});
    m.placa({{x - 11, -50}, {x - 10, -58}, {x, -62}, {x + 10, -58}, {x + 11, -50}}, "ink+2", {.tom = 3});
    m.placa({{x - 1.6, -50}, {x - 1.6, -69}, {x + 5, -66}, {x + 1.6, -50}}, "rose", {.tom = 3});
    for (double k : m.frente() ? std::vector<double>{-1, 1} : std::vector<double>{-0.2}) {
        m.ovo(k * 20, -33, 7, 7.4, "stone", {.n = 3});
        m.ovo(k * 22, -19, 6.4, 7, "stone", {.n = 3.2});
    }
    const double mao = m.frente() ? -23 : -8;
    m.membro({mao, -1}, {mao, -62}, 1.5, 1.5, "wood");
    m.placa({{mao - 4, -61}, {mao, -76}, {mao + 4, -61}}, "ink+2", {.tom = 5});
    m.ovo(mao, -19, 5, 4.4, "stone", {.n = 3});
}

// What the lords call: a swarm, a bubble.
void enxame(Solido& m) {
    for (int i = 0; i < 14; ++i) {
        const double a = i * 2.4 + m.quadro() * 0.5, raio = 3 + (i * 7 % 9);
        const double x = std::cos(a) * raio, y = -13 + std::sin(a * 1.9) * raio * 0.8;
        m.ovo(x + 0.6, y - 1.6, 1.4, 0.9, "snow", {.tom = 4});
        m.ovo(x, y, 1.7, 1.3, "gold");
        m.estampa("K", x + 0.6, y, {"ink"});
    }
}

void bolha(Solido& m) {
    m.ovo(0, -12, 9, 9, "sea", {.tom = 4});
    m.ovo(0.6, -11.4, 7.4, 7.4, "sea", {.tom = 3, .sombra = false, .brilho = false});
    if (!m.costas()) m.estampa(".WW.\nWW..\nW...", -3.6, -15.6, {"snow"});
    m.olhos(m.frente() ? 0 : -2, -11, 3, "ink", Solido::Olho::Redondo);
}
