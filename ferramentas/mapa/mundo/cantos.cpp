/*
 * Works on masks of tile corners and on the lines drawn into them. The cleaning steps drop or fill
 * whatever is narrower than two corners, and `crescida` widens a mask. For paths, `curva` turns a
 * few points into a dense line, which `abrir_trilha` stamps into a mask as overlapping squares.
 * Only `abrir_trilha` changes the mask it is given; the others return a new one.
 */
#include "ferramentas/mapa/mundo/cantos.h"

#include <cmath>

Mascara sem_espinhos(const Mascara& c) {
    const int w = c.largura(), h = c.altura();
    Mascara fica(w, h);
    // The frame counts as full: a ground that leaves the picture goes on behind it.
    for (int y = -1; y < h; ++y)
        for (int x = -1; x < w; ++x) {
            // A corner survives if any of the four blocks around it is full. A lone corner
            // sticking out of a 3 x 3 square has none and goes. Starting at -1 also tests the
            // blocks that straddle the frame.
            if (!(c.perto(x, y) && c.perto(x + 1, y) && c.perto(x, y + 1) && c.perto(x + 1, y + 1))) continue;
            fica.por(x, y, 1), fica.por(x + 1, y, 1), fica.por(x, y + 1, 1), fica.por(x + 1, y + 1, 1);
        }
    return fica;
}

Mascara oposta(const Mascara& c) {
    Mascara o = c;
    for (uint8_t& v : o.dados()) v = !v;
    return o;
}

Mascara limpa(const Mascara& c) {
    // Cleans the ground first, then the gaps as if they were ground, which fills the narrow ones.
    Mascara m = oposta(sem_espinhos(oposta(sem_espinhos(c))));
    // A gap that was filled may be a spike itself: such places grow until they hold.
    for (bool mudou = true; mudou;) {
        mudou = false;
        // Both are taken before the round's changes, so corners added now are judged only in the
        // next round.
        const Mascara antes = m, firme = sem_espinhos(m);
        for (int y = 0; y < m.altura(); ++y)
            for (int x = 0; x < m.largura(); ++x) {
                if (!antes.em(x, y) || firme.em(x, y)) continue;
                mudou = true;
                // Completes the block to the right and below, which makes this corner hold.
                // Corners are only ever added in this loop, so it comes to an end.
                for (int j = 0; j <= 1; ++j)
                    for (int i = 0; i <= 1; ++i) m.por(x + i, y + j, 1);
            }
        if (mudou) m = oposta(sem_espinhos(oposta(m)));
    }
    return m;
}

Mascara crescida(const Mascara& c, int passos) {
    const int w = c.largura(), h = c.altura();
    // Rows first, then columns: a square grows by its sides.
    Mascara deitada(w, h), toda(w, h);
    for (int y = 0; y < h; ++y) {
        // Just too far away to count: at x = 0 the distance is passos + 1. With `passos` 2, a
        // corner at 5 marks 5 to 7 in this sweep and 3 to 5 in the one back.
        int ultimo = -passos - 1;
        for (int x = 0; x < w; ++x) {
            if (c.em(x, y)) ultimo = x;
            if (x - ultimo <= passos) deitada.em(x, y) = 1;
        }
        ultimo = w + passos;
        for (int x = w - 1; x >= 0; --x) {
            if (c.em(x, y)) ultimo = x;
            if (ultimo - x <= passos) deitada.em(x, y) = 1;
        }
    }
    // One last row for each column, so the columns can be swept together, row by row.
    std::vector<int> ultimo(w, -passos - 1);
    for (int y = 0; y < h; ++y)
        for (int x = 0; x < w; ++x) {
            if (deitada.em(x, y)) ultimo[x] = y;
            if (y - ultimo[x] <= passos) toda.em(x, y) = 1;
        }
    ultimo.assign(w, h + passos);
    for (int y = h - 1; y >= 0; --y)
        for (int x = 0; x < w; ++x) {
            if (deitada.em(x, y)) ultimo[x] = y;
            if (ultimo[x] - y <= passos) toda.em(x, y) = 1;
        }
    return toda;
}

// A Catmull-Rom spline, which passes through each given point. The end points are doubled to serve
// as their own missing neighbours.
std::vector<Ponto> curva(const std::vector<Ponto>& p) {
    if (p.size() < 2) return p;
    std::vector<Ponto> linha;
    auto em = [&](long i) { return p[std::clamp<long>(i, 0, static_cast<long>(p.size()) - 1)]; };
    for (size_t i = 0; i + 1 < p.size(); ++i) {
        const Ponto a = em(static_cast<long>(i) - 1), b = p[i], c = p[i + 1],
                    d = em(static_cast<long>(i) + 2);
        // Two points 3 tiles apart give ceil(7.5) = 8 steps. The minimum of 1 avoids dividing by
        // zero when points coincide.
        const int partes = std::max(1, static_cast<int>(std::ceil(distancia(b, c) * 2.5)));
        // Stops short of t = 1, since the next stretch begins with that point; the very last one
        // is added after the loop.
        for (int k = 0; k < partes; ++k) {
            const double t = static_cast<double>(k) / partes;
            auto misturar = [t](double e, double f, double g, double h) {
                return 0.5 * (2 * f + (g - e) * t + (2 * e - 5 * f + 4 * g - h) * t * t +
                              (3 * f - e - 3 * g + h) * t * t * t);
            };
            linha.push_back({misturar(a.x, b.x, c.x, d.x), misturar(a.y, b.y, c.y, d.y)});
        }
    }
    linha.push_back(p.back());
    return linha;
}

void abrir_trilha(Mascara& cantos, const std::vector<Ponto>& linha, int largura) {
    bool primeiro = true;
    int antes_x = 0, antes_y = 0;
    auto marcar = [&](int x, int y) {
        for (int j = 0; j < largura; ++j)
            for (int i = 0; i < largura; ++i) cantos.por(x + i, y + j, 1);
    };
    for (const Ponto& p : linha) {
        // An odd breadth lies round the nearest corner, an even one round the tile's middle.
        const double meio = (largura - 1) / 2.0;
        // First corner of the square: with breadth 3 and p.x = 10.2 it is 9, covering 9 to 11.
        const int x = static_cast<int>(std::lround(p.x - meio)),
                  y = static_cast<int>(std::lround(p.y - meio));
        // From (4, 4) to (5, 5) this also stamps (5, 4). It bridges one corner step, so the line
        // must be dense, as `curva` makes it.
        if (!primeiro && x != antes_x && y != antes_y) marcar(x, antes_y);
        marcar(x, y);
        primeiro = false, antes_x = x, antes_y = y;
    }
}
