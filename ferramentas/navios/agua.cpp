#include "ferramentas/navios/agua.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "ferramentas/base/paleta.h"

namespace {

constexpr double VOLTA = 2 * std::numbers::pi;

// Nothing is checked here: step i must exist in that ramp, and alfa must lie within 0 to 255 or
// the cast wraps it round.
Cor8 tinta(std::string_view rampa, int i, int alfa = 255) {
    Cor8 c = paleta()[static_cast<size_t>(indice_rampa(rampa))].cores[static_cast<size_t>(i)];
    c.a = static_cast<uint8_t>(alfa);
    return c;
}

// Rounds down, not towards zero: x = -0.5 belongs to column -1, and a plain cast would pull it
// into column 0.
void ponto(Imagem& p, double x, double y, Cor8 c) {
    p.pintar(static_cast<int>(std::floor(x)), static_cast<int>(std::floor(y)), c);
}

// Holds pixel centres against the ellipse. Both radii must be above 0, since they divide.
void mancha(Imagem& p, double x, double y, double rx, double ry, Cor8 c) {
    for (int j = static_cast<int>(y - ry) - 1; j <= y + ry + 1; ++j)
        for (int i = static_cast<int>(x - rx) - 1; i <= x + rx + 1; ++i)
            if (std::hypot((i + 0.5 - x) / rx, (j + 0.5 - y) / ry) <= 1) p.pintar(i, j, c);
}

// The steps outnumber the pixels of the girth as long as ry is no larger than rx, so the line has
// no holes. With `falha` = 3 the first of every three groups of four steps is left out; 1 would
// leave nothing at all.
void anel(Imagem& p, double x, double y, double rx, double ry, Cor8 c, int falha = 0) {
    const int passos = static_cast<int>(rx * 8) + 8;
    for (int k = 0; k < passos; ++k)
        if (falha == 0 || k / 4 % falha != 0)
            ponto(p, x + rx * std::cos(VOLTA * k / passos), y + ry * std::sin(VOLTA * k / passos), c);
}

// A fish seen from above, swimming along `a`.
void sombra_de_peixe(Imagem& p, double x, double y, double a, double tamanho, double rabo) {
    const Cor8 c = tinta("sea", 1, 150);
    for (double k = -tamanho; k <= tamanho; k += 0.4) {
        const double gordo = k < -tamanho * 0.5 ? 0.7 : 1.3 * std::cos(k / tamanho * 1.3);
        // The bend grows with the square of the distance behind the middle and reaches `rabo` at
        // the tip of the tail.
        const double torto = k < 0 ? rabo * (k / tamanho) * (k / tamanho) : 0;
        for (double l = -gordo; l <= gordo; l += 0.4)
            ponto(p, x + k * std::cos(a) - (l + torto) * std::sin(a),
                  y + (k * std::sin(a) + (l + torto) * std::cos(a)) * 0.7, c);
    }
}

void cardume(Imagem& p, int q) {
    for (int k = 0; k < 6; ++k) {
        const double a = VOLTA * (k / 6.0 + q / 48.0), r = k % 2 ? 11.5 : 7;
        sombra_de_peixe(p, 18 + r * std::cos(a), 11 + r * 0.62 * std::sin(a), a + VOLTA / 4, 3.2,
                        (q + k) % 4 < 2 ? 0.8 : -0.8);
    }
}

void ondas(Imagem& p, int q) {
    for (int k = 0; k < 2; ++k) {
        // The two rings are half a cycle apart and t wraps at 1, so a picture 8 would equal
        // picture 0 and the sheet can loop.
        const double t = std::fmod(q / 8.0 + k * 0.5, 1.0);
        anel(p, 20, 11, 5 + 14 * t, (5 + 14 * t) * 0.5,
             tinta("sea", t < 0.5 ? 5 : 4, static_cast<int>(230 * (1 - t))), 3);
    }
}

void boia(Imagem& p, int q) {
    const bool puxa = q >= 8;
    // Pictures 0 to 7 bob around 8; from 8 on the float is pulled down, y going 10, 12, 14, 16.
    const double y = 8 + (puxa ? (q - 7) * 2.0 : std::sin(VOLTA * q / 8) * 0.9);
    anel(p, 8, 11, puxa ? 3 + (q - 8) * 1.2 : 3.4 + q % 4 * 0.5, puxa ? 1.5 + (q - 8) * 0.6 : 1.8,
         tinta("sea", 5, 220), puxa ? 0 : 3);
    const int agua = 11;
    for (int j = -4; j < 4; ++j)
        for (int i = -2; i < 2; ++i) {
            if ((i == -2 || i == 1) && (j == -3 || j == 3)) continue;
            const int v = static_cast<int>(std::lround(y)) + j;
            // Rows from the waterline down stay hidden: in picture 11 the topmost row would be 16
            // - 4 = 12, so nothing of the float is left.
            if (v >= agua || (j == -4 && i != -1)) continue;
            p.pintar(8 + i, v,
                     j == -4 ? tinta("wood", 2)
                     : j < 0 ? tinta("rose", i < 0 ? 4 : 3)
                             : tinta("snow", i < 0 ? 5 : 4));
        }
    if (puxa)
        for (int k = -1; k <= 1; k += 2) ponto(p, 8 + k * (q - 5), 8 - (q - 8) % 3, tinta("sea", 6));
}

void peixe(Imagem& p, double x, double y, double a, double t) {
    for (double k = -t; k <= t; k += 0.35) {
        // Behind 0.55 t the half height grows again towards the end, from 0.4 to 1.12, which makes
        // the tail fin.
        const double gordo = k < -t * 0.55 ? 1.6 * (-k / t - 0.3) : t * 0.42 * std::cos(k / t * 1.35);
        for (double l = -gordo; l <= gordo; l += 0.35)
            ponto(p, x + k * std::cos(a) - l * std::sin(a), y + k * std::sin(a) + l * std::cos(a),
                  tinta(l > gordo * 0.3 ? "snow" : "sea", l > gordo * 0.3    ? 4
                                                          : l < -gordo * 0.4 ? 2
                                                                             : 3));
    }
    ponto(p, x + t * 0.6 * std::cos(a), y + t * 0.6 * std::sin(a) - 0.5, tinta("ink", 0));
}

void respingo(Imagem& p, double x, double y, double t, double forca) {
    anel(p, x, y, 2 + 6 * t * forca, 1 + 2.6 * t * forca,
         tinta("sea", 5, static_cast<int>(255 * (1 - t * 0.7))));
    for (int k = 0; k < 7; ++k) {
        const double vx = (k - 3) * 1.5 * forca, vy = (9 - std::abs(k - 3) * 1.6) * forca;
        // Rise and fall both scale with forca, so the timing does not change with it: the
        // outermost drops are back at the surface at t = 4.2 * 1.7 / 11, about 0.65, and are not
        // drawn after that.
        const double gy = y - vy * t * 1.7 + 11 * t * t * forca;
        if (gy <= y)
            ponto(p, x + vx * t, gy, tinta("sea", k % 2 ? 6 : 5)),
                ponto(p, x + vx * t, gy + 1, tinta("sea", 5));
    }
}

void salto(Imagem& p, int q, double tamanho) {
    // As y grows downwards, the negative angle at the start points the nose up.
    const double t = q / 7.0, ang = -1.15 + 2.3 * t, chao = 19;
    const double x = 6 + 16 * t, y = chao - std::sin(std::numbers::pi * t) * 13;
    if (q > 0 && q < 7) peixe(p, x, y, ang, tamanho);
    if (q < 4) respingo(p, 6, chao, (q + 0.5) / 4, 0.6);
    if (q > 5) respingo(p, 22, chao, (q - 5) / 3.0, 0.7);
    // Comes last, to empty the rows from 22 down of whatever fish or splash left there.
    for (int j = static_cast<int>(chao) + 3; j < p.altura(); ++j)
        for (int i = 0; i < p.largura(); ++i) p.em(i, j) = {};
}

// Splinters fly where a ball meets wood.
void impacto(Imagem& p, int q) {
    const double t = q / 5.0;
    if (q < 2)
        mancha(p, 14, 14, 5 - q, 5 - q, tinta("ember", 6)), mancha(p, 14, 14, 3 - q, 3 - q, tinta("snow", 5));
    if (q > 0 && q < 5)
        for (int k = 0; k < 5; ++k)
            mancha(p, 14 + 6 * t * std::cos(k * 1.3), 13 - 4 * t + 4 * t * std::sin(k * 1.3), 3.4 - 2.4 * t,
                   3 - 2.2 * t, tinta("ink", 5 - k % 2, 235 - q * 30));
    for (int k = 0; k < 9; ++k) {
        const double a = VOLTA * k / 9 + 0.3, r = 3 + 10 * t, y = 14 + r * 0.8 * std::sin(a) + 5 * t * t;
        ponto(p, 14 + r * std::cos(a), y, tinta("wood", 3 + k % 3)),
            ponto(p, 15 + r * std::cos(a), y, tinta("wood", 2));
    }
}

void coluna_de_agua(Imagem& p, int q) {
    // min stops the sine at half a turn; beyond it the height would become negative.
    const double t = q / 6.0, alto = 20 * std::sin(std::numbers::pi * std::min(1.0, t * 0.9 + 0.12)),
                 chao = 27;
    for (int j = 0; j < alto; ++j) {
        const double largo = 2.4 + 1.6 * std::sin(j * 0.9 + q) + (j < 4 ? 2 : 0) - j * 0.07;
        for (int i = static_cast<int>(-largo); i <= largo; ++i)
            if (t < 0.6 || (i + j + q) % 3 != 0)
                ponto(p, 14 + i, chao - j, tinta("sea", i < 0 ? 6 : std::abs(i) < largo - 1 ? 5 : 4));
    }
    respingo(p, 14, chao, t, 1.3);
}

// Painted before the thing that floats, which then covers part of the ring.
void boiando(Imagem& p, int q) { anel(p, 8, 11.5, 6 + q % 2 * 0.8, 2.6, tinta("sea", 5, 210), 3); }

void pacote(Imagem& p, int q) {
    boiando(p, q);
    const int y = 4 + (q == 1 || q == 2 ? 1 : 0);
    for (int j = 0; j < 8; ++j)
        for (int i = 0; i < 9; ++i) {
            const bool beira = i == 0 || j == 0 || i == 8 || j == 7, fita = i == 4 || j == 3;
            if (y + j < 12)
                p.pintar(4 + i, y + j, tinta(fita ? "rose" : "wood", fita ? 3 : beira ? 2 : j < 3 ? 5 : 4));
        }
}

void pescado(Imagem& p, int q) {
    boiando(p, q);
    peixe(p, 8, 8.5 + (q == 1 || q == 2 ? 1 : 0), 0.15, 5.2);
}

// The counts fit the painters' own divisors: salto divides by 7 and lands in its eighth picture,
// impacto divides by 5 and has six, coluna_de_agua by 6 and has seven.
constexpr std::array<EfeitoDeAgua, 9> TODOS = {{
    {"cardume", 8, 36, 22, cardume},
    {"ondas", 8, 40, 22, ondas},
    {"boia", 12, 16, 16, boia},
    {"salto_mar", 8, 28, 24, [](Imagem& p, int q) { salto(p, q, 5); }},
    {"salto_lago", 8, 28, 24, [](Imagem& p, int q) { salto(p, q, 3.6); }},
    {"impacto", 6, 28, 28, impacto},
    {"agua", 7, 28, 32, coluna_de_agua},
    {"pacote", 4, 16, 16, pacote},
    {"peixe", 4, 16, 16, pescado},
}};

}  // namespace

std::span<const EfeitoDeAgua> efeitos_de_agua() { return TODOS; }

Imagem folha_de(const EfeitoDeAgua& e) {
    Imagem folha(e.largura * e.quadros, e.altura);
    for (int q = 0; q < e.quadros; ++q) {
        // A picture of its own for each number keeps a painter's strokes out of the neighbouring
        // cells.
        Imagem p(e.largura, e.altura);
        e.pintar(p, q);
        folha.colar(p, q * e.largura, 0);
    }
    return folha.ampliada(2);
}
