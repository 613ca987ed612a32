// Colours and transforms of everything that is drawn; its points and rectangles are those of all the game (vec2.h).
//
//   Cor ouro = "#f2c14e";
//   Cor da_tabela = Cor::de(cfg["cor"].texto(), ouro);
//   pintor.ret(caixa.crescido(-2), ouro.com_alfa(0.5));
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <optional>
#include <string_view>

#include "motor/valores/vec2.h"

inline constexpr double PI = std::numbers::pi;

// Red, green, blue and opacity from 0 to 1. A tint may go beyond 1: it brightens what it colours (up
// to 7.99).
struct Cor {
    float r, g, b, a;

    constexpr Cor() : r(1), g(1), b(1), a(1) {}  // white
    constexpr Cor(double r_, double g_, double b_, double a_ = 1)
        : r(static_cast<float>(r_)),
          g(static_cast<float>(g_)),
          b(static_cast<float>(b_)),
          a(static_cast<float>(a_)) {}
    // "#rgb", "#rrggbb" or "#rrggbbaa", written in the code. Anything else is a glaring pink.
    template <size_t N>
    constexpr Cor(const char (&hex)[N]) : Cor(ler(std::string_view(hex, N - 1)).value_or(Cor(1, 0, 1))) {}

    // The same notation from a table or a player; what is no colour gives `padrao`.
    static constexpr Cor de(std::string_view hex, Cor padrao = Cor()) { return ler(hex).value_or(padrao); }
    // A whole number 0xRRGGBB.
    static constexpr Cor rgb(int64_t n) {
        return {((n >> 16) & 255) / 255.0, ((n >> 8) & 255) / 255.0, (n & 255) / 255.0};
    }
    constexpr bool operator==(const Cor&) const = default;

    constexpr Cor com_alfa(double alfa) const { return {r, g, b, alfa}; }
    constexpr Cor apagada(double k) const { return {r, g, b, a * k}; }  // its opacity times k
    constexpr Cor vezes(double k) const { return {r * k, g * k, b * k, a}; }
    constexpr Cor operator*(const Cor& o) const {
        Cor c;
        c.r = r * o.r, c.g = g * o.g, c.b = b * o.b, c.a = a * o.a;
        return c;
    }

    static constexpr std::optional<Cor> ler(std::string_view t) {
        if (!t.empty() && t[0] == '#') t.remove_prefix(1);
        if (t.size() != 3 && t.size() != 6 && t.size() != 8) return {};
        int v[8] = {};
        for (size_t i = 0; i < t.size(); ++i) {
            const char c = t[i];
            if (c >= '0' && c <= '9')
                v[i] = c - '0';
            else if (c >= 'a' && c <= 'f')
                v[i] = c - 'a' + 10;
            else if (c >= 'A' && c <= 'F')
                v[i] = c - 'A' + 10;
            else
                return {};
        }
        if (t.size() == 3) return Cor(v[0] * 17 / 255.0, v[1] * 17 / 255.0, v[2] * 17 / 255.0);
        const double a = t.size() == 8 ? (v[6] * 16 + v[7]) / 255.0 : 1;
        return Cor((v[0] * 16 + v[1]) / 255.0, (v[2] * 16 + v[3]) / 255.0, (v[4] * 16 + v[5]) / 255.0, a);
    }
};
inline constexpr Cor BRANCO{1, 1, 1}, PRETO{0, 0, 0}, TRANSPARENTE{0, 0, 0, 0};
constexpr Cor misturar(Cor a, Cor b, double t) {
    return {misturar(a.r, b.r, t), misturar(a.g, b.g, t), misturar(a.b, b.b, t), misturar(a.a, b.a, t)};
}

// Moves, turns, scales and slants: p becomes x * p.x + y * p.y + o.
struct Transforma {
    Vec2 x{1, 0}, y{0, 1}, o;

    static constexpr Transforma mover(Vec2 d) { return {{1, 0}, {0, 1}, d}; }
    static constexpr Transforma escalar(Vec2 k) { return {{k.x, 0}, {0, k.y}, {}}; }
    static constexpr Transforma escalar(double k) { return escalar({k, k}); }
    static Transforma girar(double radianos) {
        const double c = std::cos(radianos), s = std::sin(radianos);
        return {{c, s}, {-s, c}, {}};
    }
    constexpr bool operator==(const Transforma&) const = default;

    constexpr Vec2 operator*(Vec2 p) const {
        return {x.x * p.x + y.x * p.y + o.x, x.y * p.x + y.y * p.y + o.y};
    }
    constexpr Vec2 vetor(Vec2 v) const { return {x.x * v.x + y.x * v.y, x.y * v.x + y.y * v.y}; }
    // First `t`, then this one.
    constexpr Transforma operator*(const Transforma& t) const {
        return {vetor(t.x), vetor(t.y), *this * t.o};
    }
    constexpr double determinante() const { return x.x * y.y - x.y * y.x; }
    constexpr Transforma inversa() const {
        const double d = determinante();
        if (d == 0) return {{0, 0}, {0, 0}, {}};
        const Transforma l{{y.y / d, -x.y / d}, {-y.x / d, x.x / d}, {}};
        return {l.x, l.y, -l.vetor(o)};
    }
    // How much larger lengths get, on average over the directions.
    double escala() const { return std::sqrt(std::abs(determinante())); }
    constexpr bool reta() const { return x.y == 0 && y.x == 0; }  // rectangles stay upright
    // The upright rectangle around the transformed one.
    constexpr Ret caixa(const Ret& r) const {
        const Vec2 a = *this * r.canto(), b = vetor({r.w, 0}), c = vetor({0, r.h});
        const double x0 = a.x + std::min(0.0, b.x) + std::min(0.0, c.x);
        const double y0 = a.y + std::min(0.0, b.y) + std::min(0.0, c.y);
        return {x0, y0, std::max(b.x, -b.x) + std::max(c.x, -c.x), std::max(b.y, -b.y) + std::max(c.y, -c.y)};
    }
};
