// Vec2 is a place in the world or on the screen, or the way between two; Ret an upright rectangle. x grows to the
// right, y downwards.
//
//   if (mob.pos.distancia(la) > alcance) …
//   Vec2 passo = (alvo - posicao).normal() * 140 * dt;
#pragma once

#include <algorithm>
#include <cmath>

struct Vec2 {
    double x = 0, y = 0;

    constexpr Vec2() = default;
    constexpr Vec2(double x_, double y_) : x(x_), y(y_) {}
    // Angle 0 points right and, since y grows downwards, a growing angle turns clockwise on the
    // screen: pi / 2 gives (0, 1), which is down.
    static Vec2 do_angulo(double radianos, double comprimento = 1) {
        return {std::cos(radianos) * comprimento, std::sin(radianos) * comprimento};
    }

    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2 operator*(double k) const { return {x * k, y * k}; }
    // Axis by axis, as for a scale that differs in x and y; the scalar product is `escalar`.
    constexpr Vec2 operator*(Vec2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vec2 operator/(double k) const { return {x / k, y / k}; }
    constexpr Vec2 operator/(Vec2 o) const { return {x / o.x, y / o.y}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr Vec2& operator*=(double k) { return *this = *this * k; }
    // Exact comparison of both doubles, without tolerance: places that were computed in different
    // ways may differ in the last bit.
    constexpr bool operator==(const Vec2&) const = default;

    constexpr bool nulo() const { return x == 0 && y == 0; }
    constexpr double escalar(Vec2 o) const { return x * o.x + y * o.y; }
    // Asked a million times a second: std::hypot guards against sizes that no world has.
    double comprimento() const { return std::sqrt(x * x + y * y); }
    double distancia(Vec2 o) const { return (*this - o).comprimento(); }
    // The inverse of `do_angulo`, between -pi and pi. The null vector gives 0 and needs no check.
    double angulo() const { return std::atan2(y, x); }
    // Length 1; the null vector stays null.
    Vec2 normal() const {
        const double c = comprimento();
        // The check keeps 0 / 0, and so NaN, out of every position computed from the result.
        return c > 0 ? *this / c : Vec2();
    }
    // Only shortens, keeping the direction: (6, 8) with a maximum of 5 has length 10, is
    // multiplied by 0.5 and gives (3, 4). The maximum must not be negative, or the factor would
    // turn the vector round.
    Vec2 limitado(double maximo) const {
        const double c = comprimento();
        return c > maximo ? *this * (maximo / c) : *this;
    }
    constexpr Vec2 ao_lado() const { return {-y, x}; }  // turned by a quarter, clockwise on the screen
    Vec2 girado(double radianos) const {
        const double c = std::cos(radianos), s = std::sin(radianos);
        return {x * c - y * s, x * s + y * c};
    }
    // Halves go away from zero here, while `piso` always goes down: 2.5 gives 3 and 2, -2.5 gives
    // -3 and -3.
    Vec2 arredondado() const { return {std::round(x), std::round(y)}; }
    Vec2 piso() const { return {std::floor(x), std::floor(y)}; }
    // Hands out each field by reference with its name, so the visitor can read as well as write
    // it.
    void campos(auto&& f) { f("x", x), f("y", y); }
};
constexpr Vec2 operator*(double k, Vec2 v) { return v * k; }
// t is not held to 0..1: 10 and 20 give 12.5 at 0.25, and 30 at 2.
constexpr double misturar(double a, double b, double t) { return a + (b - a) * t; }
constexpr Vec2 misturar(Vec2 a, Vec2 b, double t) { return a + (b - a) * t; }

struct Ret {
    double x = 0, y = 0, w = 0, h = 0;

    constexpr Ret() = default;
    constexpr Ret(double x_, double y_, double w_, double h_) : x(x_), y(y_), w(w_), h(h_) {}
    constexpr Ret(Vec2 canto, Vec2 tamanho) : x(canto.x), y(canto.y), w(tamanho.x), h(tamanho.y) {}
    static constexpr Ret ao_redor(Vec2 meio, Vec2 tamanho) { return {meio - tamanho / 2, tamanho}; }
    constexpr bool operator==(const Ret&) const = default;

    constexpr double direita() const { return x + w; }
    constexpr double baixo() const { return y + h; }
    constexpr Vec2 canto() const { return {x, y}; }
    constexpr Vec2 tamanho() const { return {w, h}; }
    constexpr Vec2 meio() const { return {x + w / 2, y + h / 2}; }
    constexpr bool vazio() const { return w <= 0 || h <= 0; }
    // The left and top edges belong to the rectangle, the right and bottom ones do not. So a point
    // on the border between two neighbours lies in just one of them.
    constexpr bool contem(Vec2 p) const { return p.x >= x && p.y >= y && p.x < x + w && p.y < y + h; }
    // Rectangles that only touch do not cross: 0..10 and 10..20 fail at 10 < 10.
    constexpr bool cruza(const Ret& o) const {
        return x < o.x + o.w && o.x < x + w && y < o.y + o.h && o.y < y + h;
    }
    constexpr Ret operator*(double k) const { return {x * k, y * k, w * k, h * k}; }
    constexpr Ret movido(Vec2 d) const { return {x + d.x, y + d.y, w, h}; }
    // Each edge on the nearest whole number.
    Ret arredondado() const {
        // The edges are rounded, not the size, so neighbours with a common edge keep it without a
        // gap. With x 0.4 and w 1.2 the edges 0.4 and 1.6 become 0 and 2: the width is 2, not 1.
        const Vec2 a = canto().arredondado();
        return {a, Vec2(direita(), baixo()).arredondado() - a};
    }
    // Each edge moved outwards; a negative number shrinks it.
    constexpr Ret crescido(double m) const { return {x - m, y - m, w + 2 * m, h + 2 * m}; }
    // Without an overlap the size is held at 0 instead of going negative, so `vazio` tells it.
    constexpr Ret intersecao(const Ret& o) const {
        const double x0 = std::max(x, o.x), y0 = std::max(y, o.y);
        return {x0, y0, std::max(0.0, std::min(x + w, o.x + o.w) - x0),
                std::max(0.0, std::min(y + h, o.y + o.h) - y0)};
    }
    // An empty rectangle counts as well: a default Ret stretches the result to the origin.
    constexpr Ret uniao(const Ret& o) const {
        const double x0 = std::min(x, o.x), y0 = std::min(y, o.y);
        return {x0, y0, std::max(x + w, o.x + o.w) - x0, std::max(y + h, o.y + o.h) - y0};
    }
};
