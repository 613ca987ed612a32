/*
 * Keeps a batch of triangles within the clipping rectangle. A caller notes both array sizes before
 * it adds a piece, asks dentro about the new vertices, and calls cortar on the new indices when
 * one of them lies outside. Cutting appends vertices and rewrites only the tail of the index list,
 * so indices must be counted afterwards.
 */
#include "motor/palco/pintor/peca.h"

namespace pintura {

// Points on the edge count as inside, and a range without vertices gives true.
bool dentro(const LoteDaGpu& l, size_t desde, const Ret& r) {
    const auto x0 = static_cast<float>(r.x), y0 = static_cast<float>(r.y);
    const auto x1 = static_cast<float>(r.direita()), y1 = static_cast<float>(r.baixo());
    for (size_t i = desde; i < l.vertices.size(); ++i) {
        const Vertice& v = l.vertices[i];
        if (v.x < x0 || v.y < y0 || v.x > x1 || v.y > y1) return false;
    }
    return true;
}

namespace {

Vertice entre(const Vertice& a, const Vertice& b, float t) {
    Vertice v = a;
    v.x += (b.x - a.x) * t, v.y += (b.y - a.y) * t;
    v.u += (b.u - a.u) * t, v.v += (b.v - a.v) * t;
    for (int i = 0; i < 4; ++i)
        v.cor[i] =
            static_cast<uint16_t>(static_cast<float>(a.cor[i]) + static_cast<float>(b.cor[i] - a.cor[i]) * t);
    return v;
}

}  // namespace

// Cuts each triangle, from the index `desde` on, at the four edges of the clipping rectangle.
void cortar(LoteDaGpu& l, size_t desde, const Ret& r) {
    const float limites[4] = {static_cast<float>(r.x), static_cast<float>(r.direita()),
                              static_cast<float>(r.y), static_cast<float>(r.baixo())};
    // The tail is copied out first, because l.indices is shortened here and filled again below.
    const std::vector<uint32_t> antes(l.indices.begin() + static_cast<long>(desde), l.indices.end());
    l.indices.resize(desde);
    std::vector<Vertice> forma, cortada;
    for (size_t i = 0; i + 2 < antes.size(); i += 3) {
        forma = {l.vertices[antes[i]], l.vertices[antes[i + 1]], l.vertices[antes[i + 2]]};
        bool mudou = false;
        for (int lado = 0; lado < 4 && !forma.empty(); ++lado) {
            const auto folga = [&](const Vertice& v) {
                const float n = lado < 2 ? v.x : v.y;
                // Distance to the edge, negative outside: with the right edge at 100, x = 130
                // gives -30.
                return lado % 2 ? limites[lado] - n : n - limites[lado];
            };
            cortada.clear();
            for (size_t k = 0; k < forma.size(); ++k) {
                const Vertice &a = forma[k], &b = forma[(k + 1) % forma.size()];
                const float fa = folga(a), fb = folga(b);
                if (fa >= 0) cortada.push_back(a);
                // One distance is negative and the other is not, so the divisor is never zero: 20
                // and -30 give t = 0.4.
                if ((fa >= 0) != (fb >= 0)) cortada.push_back(entre(a, b, fa / (fa - fb)));
                mudou |= fa < 0;
            }
            std::swap(forma, cortada);
        }
        // An uncut triangle keeps its old indices, so shared vertices stay shared.
        if (!mudou) {
            l.indices.insert(l.indices.end(), antes.begin() + static_cast<long>(i),
                             antes.begin() + static_cast<long>(i) + 3);
            continue;
        }
        const auto base = static_cast<uint32_t>(l.vertices.size());
        l.vertices.insert(l.vertices.end(), forma.begin(), forma.end());
        // A fan around the first point: four points give two triangles, and an empty shape gives
        // none.
        for (uint32_t k = 1; k + 1 < forma.size(); ++k)
            l.indices.insert(l.indices.end(), {base, base + k, base + k + 1});
    }
}

}  // namespace pintura
