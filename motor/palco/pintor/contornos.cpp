/*
 * Turns circles, arcs and round boxes into points in pixels and fills such outlines with
 * triangles. The `juntar_` functions put points through a transform and append them to a vector
 * without clearing it; `encher` and `faixa` take them as finished pixels and add only the
 * painter's tint. The last point joins the first by wrapping the index, so no closing point is
 * needed. Both fillers write two points per corner, one after the other, and find them again by
 * counting on from the first index.
 */
#include "motor/palco/pintor/contornos.h"

#include <cmath>

#include "motor/palco/pintor/peca.h"

namespace pintura {

namespace {

// Shoelace sum, whose sign tells the turning sense: (0,0), (1,0), (1,1), (0,1) gives 1, the same
// corners backwards -1.
double area(std::span<const Vec2> p) {
    double a = 0;
    for (size_t i = 0; i < p.size(); ++i) {
        const Vec2 u = p[i], v = p[(i + 1) % p.size()];
        a += u.x * v.y - v.x * u.y;
    }
    return a / 2;
}

// For each corner the way outwards by which an edge moves one pixel.
void normais(std::span<const Vec2> p, std::vector<Vec2>& n) {
    const double lado = area(p) > 0 ? 1 : -1;
    const auto fora = [&](size_t i) {
        const Vec2 d = (p[(i + 1) % p.size()] - p[i]).normal();
        return Vec2(d.y, -d.x) * lado;
    };
    n.resize(p.size());
    Vec2 antes = fora(p.size() - 1);
    for (size_t i = 0; i < p.size(); ++i) {
        const Vec2 depois = fora(i), soma = (antes + depois) / 2;
        const double q = soma.escalar(soma);
        // Dividing the mean by its squared length moves both edges by a full pixel: at a right
        // angle (-0.5, -0.5) has q = 0.5 and becomes (-1, -1). The 0.25 keeps sharp tips from
        // growing longer than 2; edges that almost turn back take the next edge's way.
        n[i] = q > 0.01 ? soma / std::max(q, 0.25) : depois;
        antes = depois;
    }
}

// A quarter of a circle in `n` steps, from the left up to the top; kept, since every box asks for the same
// few.
const std::vector<Vec2>& quarto(int n) {
    static std::array<std::vector<Vec2>, 40> prontos;
    // `n` must stay below 40: `cantos` gives at most 128, and boxes ask for a quarter of that.
    auto& q = prontos[static_cast<size_t>(n)];
    if (q.empty())
        for (int i = 0; i <= n; ++i) q.push_back(Vec2::do_angulo(PI + (n ? i * PI / 2 / n : 0)));
    return q;
}

// Cuts ears off until nothing is left: for outlines that are not convex.
std::vector<std::array<uint32_t, 3>> triangular(std::span<const Vec2> p) {
    std::vector<uint32_t> resta(p.size());
    for (uint32_t i = 0; i < p.size(); ++i) resta[i] = i;
    const double lado = area(p) > 0 ? 1 : -1;
    const auto cruz = [&](Vec2 a, Vec2 b, Vec2 c) {
        return ((b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x)) * lado;
    };
    std::vector<std::array<uint32_t, 3>> tris;
    size_t i = 0, sem_sorte = 0;
    // A whole round without finding an ear ends the loop, so an outline that has none cannot hang
    // it.
    while (resta.size() > 3 && sem_sorte <= resta.size()) {
        const size_t n = resta.size();
        const uint32_t a = resta[(i + n - 1) % n], b = resta[i % n], c = resta[(i + 1) % n];
        bool orelha = cruz(p[a], p[b], p[c]) > 0;
        for (size_t k = 0; orelha && k < n; ++k) {
            const uint32_t q = resta[k];
            if (q == a || q == b || q == c) continue;
            orelha =
                !(cruz(p[a], p[b], p[q]) >= 0 && cruz(p[b], p[c], p[q]) >= 0 && cruz(p[c], p[a], p[q]) >= 0);
        }
        if (orelha) {
            tris.push_back({a, b, c});
            resta.erase(resta.begin() + static_cast<long>(i % n));
            sem_sorte = 0;
        } else {
            ++sem_sorte;
        }
        i = (i + 1) % resta.size();
    }
    if (resta.size() >= 3) tris.push_back({resta[0], resta[1], resta[2]});
    return tris;
}

}  // namespace

void encher(Pintor& p, std::span<const Vec2> px, const Cor& cor, bool convexo) {
    if (px.size() < 3) return;
    static std::vector<Vec2> n;
    normais(px, n);
    Peca peca(p, nullptr, LISO);
    const Cor c = cor * p.estado.tinta;
    const Tinta cheia = codificar(c), fim = codificar(c.com_alfa(0));
    const auto total = static_cast<uint32_t>(px.size());
    uint32_t base = 0;
    for (uint32_t i = 0; i < total; ++i) {
        // Even points lie half a pixel inside in full colour, odd ones half a pixel outside with
        // alpha 0; the quads at the end blend between them.
        const uint32_t k = peca.ponto(px[i] - n[i] * 0.5, cheia);
        if (i == 0) base = k;
        peca.ponto(px[i] + n[i] * 0.5, fim);
    }
    if (convexo)
        for (uint32_t i = 2; i < total; ++i) peca.tri(base, base + 2 * (i - 1), base + 2 * i);
    else
        for (const auto& [i, j, k] : triangular(px)) peca.tri(base + 2 * i, base + 2 * j, base + 2 * k);
    for (uint32_t i = 0; i < total; ++i) {
        const uint32_t a = base + 2 * i, b = base + 2 * ((i + 1) % total);
        peca.quadro(a, a + 1, b + 1, b);
    }
}

int cantos(double raio_px) {
    // A chord may leave the circle by 0.2 pixels: radius 10 gives acos(0.98) = 0.2003, so 15.7,
    // rounded up to 16 corners.
    return std::clamp(
        static_cast<int>(std::ceil(PI / std::acos(1 - std::min(0.2 / std::max(raio_px, 0.3), 0.5)))), 8, 128);
}

void juntar_arco(std::vector<Vec2>& v, const Transforma& t, Vec2 meio, Vec2 raios, double de, double ate,
                 int n) {
    for (int i = 0; i <= n; ++i) {
        const double a = n ? de + (ate - de) * i / n : de;
        v.push_back(t * (meio + Vec2(std::cos(a) * raios.x, std::sin(a) * raios.y)));
    }
}

void juntar_circulo(std::vector<Vec2>& v, const Transforma& t, Vec2 meio, Vec2 raios, double px) {
    const int n = cantos(std::max(raios.x, raios.y) * px);
    // Stops one step short of the whole turn, so the first point is not repeated: with 16 corners
    // the last lies at 15/16.
    juntar_arco(v, t, meio, raios, 0, 2 * PI * (n - 1) / n, n - 1);
}

void juntar_caixa(std::vector<Vec2>& v, const Transforma& t, const Ret& r, const std::array<Vec2, 4>& raios,
                  const std::array<int, 4>& n) {
    const Vec2 c[4] = {{r.x + raios[0].x, r.y + raios[0].y},
                       {r.direita() - raios[1].x, r.y + raios[1].y},
                       {r.direita() - raios[2].x, r.baixo() - raios[2].y},
                       {r.x + raios[3].x, r.baixo() - raios[3].y}};
    for (int i = 0; i < 4; ++i)
        for (const Vec2 q : quarto(n[i])) {
            // Each corner turns the same quarter by 90 degrees more, so the points run on around
            // the box; corner i adds n[i] + 1 of them.
            const Vec2 d = i == 0 ? q : i == 1 ? Vec2(-q.y, q.x) : i == 2 ? -q : Vec2(q.y, -q.x);
            v.push_back(t * (c[i] + d * raios[i]));
        }
}

void faixa(Pintor& p, std::span<const Vec2> a, std::span<const Vec2> b, const Cor& ca, const Cor& cb) {
    Peca peca(p, nullptr, LISO);
    const Tinta ta = codificar(ca * p.estado.tinta), tb = codificar(cb * p.estado.tinta);
    const auto n = static_cast<uint32_t>(a.size());
    uint32_t base = 0;
    for (uint32_t i = 0; i < n; ++i) {
        // Point i of `a` is joined to point i of `b`, so `b` must have at least as many.
        const uint32_t k = peca.ponto(a[i], ta);
        if (i == 0) base = k;
        peca.ponto(b[i], tb);
    }
    for (uint32_t i = 0; i < n; ++i) {
        const uint32_t k = base + 2 * i, m = base + 2 * ((i + 1) % n);
        peca.quadro(k, k + 1, m + 1, m);
    }
}

}  // namespace pintura
