/*
 * Turns a description of a scene into one picture. The caller first marks wet corners, patches,
 * roads and high ground and adds things; masks of tile corners then choose a tile for each square,
 * and desenhar lays ground, flat things, shadows and standing things in that order. anoitecer
 * recolours a picture made by desenhar and reads the same list of things to find the lamps, so
 * nothing should be added between the two. The masks made here have one corner more than there are
 * tiles each way.
 */
#include "ferramentas/arte_mundo/arte/cena.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "ferramentas/arte_mundo/arte/catalogo.h"
#include "ferramentas/arte_mundo/arte/lugar.h"
#include "ferramentas/base/sorteio.h"

namespace arte {

// A Catmull-Rom curve, which passes through each given point: at t = 0 the formula leaves only b.
// Every stretch needs a neighbour on both sides, so the two ends are doubled. Three points give 2
// x 40 + 1 = 81 samples, a single point gives itself, and an empty list is not allowed because of
// front().
std::vector<Ponto> curva(const std::vector<Ponto>& pontos) {
    constexpr int PASSOS = 40;
    std::vector<Ponto> p = pontos, r;
    p.insert(p.begin(), pontos.front()), p.push_back(pontos.back());
    for (size_t i = 1; i + 2 < p.size(); ++i)
        for (int k = 0; k < PASSOS; ++k) {
            const double t = static_cast<double>(k) / PASSOS;
            auto eixo = [&](double Ponto::*d) {
                const double a = p[i - 1].*d, b = p[i].*d, c = p[i + 1].*d, e = p[i + 2].*d;
                return .5 * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - e) * t * t +
                             (3 * b - a - 3 * c + e) * (t * t * t));
            };
            r.push_back({eixo(&Ponto::x), eixo(&Ponto::y)});
        }
    r.push_back(pontos.back());
    return r;
}

// Measures to the nearest sample, not to the stretch between two, so the line must be dense, as
// curva makes it. Squares are compared and the root is taken once; an empty line is 1e9 away from
// everything.
Medida distancia(std::vector<Ponto> linha) {
    return [linha = std::move(linha)](double x, double y) {
        double menor = 1e18;
        for (const Ponto& p : linha) menor = std::min(menor, (p.x - x) * (p.x - x) + (p.y - y) * (p.y - y));
        return std::sqrt(menor);
    };
}

Medida elipse(double cx, double cy, double rx, double ry) {
    return [=](double x, double y) {
        const double u = (x - cx) / rx, v = (y - cy) / ry;
        return u * u + v * v;
    };
}

Mascara aberta(const Mascara& m) {
    const int w = m.largura(), h = m.altura();
    auto v = [&](int x, int y) { return m(std::clamp(x, 0, w - 1), std::clamp(y, 0, h - 1)); };
    Mascara r(w, h);
    // Starting at -1 lets blocks hang over the frame, where v repeats the outermost corner: a lone
    // corner in the middle goes, one at (0, 0) stays. por is thereby called with positions outside
    // the mask.
    for (int y = -1; y < h; ++y)
        for (int x = -1; x < w; ++x)
            if (v(x, y) && v(x + 1, y) && v(x, y + 1) && v(x + 1, y + 1))
                r.por(x, y), r.por(x + 1, y), r.por(x, y + 1), r.por(x + 1, y + 1);
    return r;
}

namespace {

// One bit for each corner of the tile: north-west 1, north-east 2, south-west 4, south-east 8.
// mascara_cantos reads the same bits, so their order must not change.
int caso(const Mascara& m, int i, int j) {
    return m(i, j) + 2 * m(i + 1, j) + 4 * m(i, j + 1) + 8 * m(i + 1, j + 1);
}

}  // namespace

Cena::Cena(std::string chao, uint32_t semente, int largura, int altura)
    : chao_(std::move(chao)),
      semente_(semente),
      largura_(largura),
      altura_(altura),
      tiles_x_((largura + TILE - 1) / TILE),
      tiles_y_((altura + TILE - 1) / TILE),
      detalhe_(tiles_x_ + 1, tiles_y_ + 1, 5, semente + 40) {
    // molhado stands before tiles_x_ and tiles_y_ in the class, so an initialiser would read them
    // before they are set; it gets its size here instead.
    molhado = Mascara(tiles_x_ + 1, tiles_y_ + 1);
}

Mascara Cena::area(const Onde& f) const {
    Mascara m(tiles_x_ + 1, tiles_y_ + 1);
    for (int j = 0; j <= tiles_y_; ++j)
        for (int i = 0; i <= tiles_x_; ++i) m.por(i, j, f(i * TILE, j * TILE));
    // The inner pass takes away spots thinner than 2 x 2 corners, the outer one does the same to
    // holes by working on the inverse.
    return ~aberta(~aberta(m));
}

// Where the line steps diagonally a corner is put in, or the path would break into islands.
Mascara Cena::trilha(const std::vector<Ponto>& pontos, int largura) const {
    Mascara m(tiles_x_ + 1, tiles_y_ + 1);
    auto marcar = [&](int i, int j) {
        for (int a = 0; a < largura; ++a)
            for (int b = 0; b < largura; ++b) m.por(i + a, j + b);
    };
    bool primeiro = true;
    int ui = 0, uj = 0;
    for (const Ponto& p : curva(pontos)) {
        // A footpath takes the nearest corner. A wider road takes the one north-west of the line
        // and marks on towards the south-east: at 2.6 tiles a road of 2 gets corners 2 and 3, with
        // the line between them.
        const int i = static_cast<int>(largura == 1 ? std::nearbyint(p.x / TILE) : std::floor(p.x / TILE));
        const int j = static_cast<int>(largura == 1 ? std::nearbyint(p.y / TILE) : std::floor(p.y / TILE));
        marcar(i, j);
        // From (3, 4) to (4, 5) this adds (4, 4). Longer leaps are not filled, so the given points
        // must lie well under 40 tiles apart.
        if (!primeiro && ui != i && uj != j) marcar(i, uj);
        ui = i, uj = j, primeiro = false;
    }
    return m;
}

Mascara Cena::orla() const {
    Mascara m = molhado | molhado.movida(1, 0) | molhado.movida(-1, 0);
    return m | m.movida(0, 1) | m.movida(0, -1);
}

void Cena::por(Quadro q, double x, double y, bool espelhado, bool com_sombra) {
    coisas_.push_back(
        {espelhado ? q.espelhado() : std::move(q), static_cast<int>(x), static_cast<int>(y), com_sombra});
}

bool Cena::livre(double x, double y, double raio) const {
    return std::all_of(ocupados_.begin(), ocupados_.end(), [&](const Ocupado& o) {
        // Depth counts one and a half times: two things of radius 6 need more than 12 pixels side
        // by side, but only more than 8 behind each other.
        const double dx = x - o.x, dy = (y - o.y) * 1.5, r = raio + o.raio;
        return dx * dx + dy * dy > r * r;
    });
}

void Cena::espalhar(const Fazer& fazer, int quantos, const Onde& onde, double raio, Sorteio& r) {
    // At most 40 tries for each thing wanted, so a crowded or narrow place ends with fewer things
    // instead of looping for ever.
    for (int k = 0, tentativa = 0; k < quantos && tentativa < quantos * 40; ++tentativa) {
        const double x = r.entre(-10, largura_ + 10), y = r.entre(0, altura_ + 40);
        if (!onde(x, y) || !livre(x, y, raio)) continue;
        ocupar(x, y, raio);
        // Made in its own statement: as arguments of one call, fazer and chance could use up the
        // random numbers in either order.
        Quadro q = fazer(r);
        por(std::move(q), x, y, r.chance(.5));
        ++k;
    }
}

int Cena::variante(int i, int j) const {
    const double d = detalhe_(i, j);
    const uint32_t q = lugar(i, j, semente_);
    if (d < .5) return q % 14 ? 0 : 1 + q / 14 % 11;
    if (d < .68) return q % 3 == 0 ? 1 + q / 3 % 11 : 0;
    // One rare kind holds for a whole block of 6 x 6 tiles, and q only varies its shape: kind 2
    // and shape 1 make 16 + 6 + 1 = 23, which tile_chao takes apart again.
    if (q % 7 == 0) return 16 + (lugar(i / 6, j / 6, semente_) % 4) * 3 + q / 7 % 3;
    return q % 7 < 4 ? 1 + q / 7 % 15 : 0;
}

void Cena::desenhar_chao(Quadro& s) const {
    auto cada_tile = [&](auto f) {
        for (int j = 0; j < tiles_y_; ++j)
            for (int i = 0; i < tiles_x_; ++i) f(i, j);
    };
    const Mascara seco = ~molhado;
    cada_tile([&](int i, int j) {
        const uint32_t q = lugar(i, j, semente_);
        const int c = caso(seco, i, j), x = i * TILE, y = j * TILE;
        if (c < 15) s.colar(tile_agua(chao_, q % 8), x, y);
        if (c == 15) return s.colar(tile_chao(chao_, variante(i, j)), x, y);
        if (c == 0) return;
        // The shore is made of the second ground where that covers all dry corners.
        std::string_view chao = chao_;
        for (const Camada& m : manchas_)
            if (caso(m.cantos | molhado, i, j) == 15) chao = m.nome;
        s.colar(tile_margem(chao, c, q % 3, chao_), x, y);
    });
    for (const Camada& m : manchas_) {
        const Mascara cantos = m.cantos | (molhado & m.cantos.crescida());
        cada_tile([&](int i, int j) {
            const int c = caso(cantos, i, j);
            // Tiles with a wet corner are finished already; a patch laid over them would bury the
            // shore.
            if (caso(molhado, i, j) || c == 0) return;
            if (c == 15)
                s.colar(tile_chao(m.nome, variante(i, j)), i * TILE, j * TILE);
            else
                s.colar(tile_borda(m.nome, c, lugar(i, j, 5) % 3), i * TILE, j * TILE);
        });
    }
    for (const Camada& e : estradas_)
        cada_tile([&](int i, int j) {
            if (const int c = caso(e.cantos, i, j)) {
                const auto cheia = [&](int x) { return caso(e.cantos, x, j) == 15; };
                const int v = variante_estrada(c, i, j, cheia(i - 1), cheia(i + 1));
                s.colar(tile_estrada(e.nome, c, v), i * TILE, j * TILE);
            }
        });
    for (const Mascara& m : altos_) {
        // The foot of a cliff lies on the tile below, which is drawn later in the same round. Kept
        // back until all tops are laid, it is not painted over.
        std::vector<Deitado> pes;
        cada_tile([&](int i, int j) {
            const int c = caso(m, i, j);
            if (c == 0 || c == 15) return;
            Falesia f = tile_falesia(chao_, c, lugar(i, j, 2) % 2);
            s.colar(f.alto, i * TILE, j * TILE);
            pes.push_back({std::move(f.pe), i * TILE, j * TILE + TILE});
        });
        for (const Deitado& p : pes) s.colar(p.q, p.x, p.y);
    }
}

Quadro Cena::desenhar() const {
    Quadro s(tiles_x_ * TILE, tiles_y_ * TILE, cor_do_chao(chao_));
    desenhar_chao(s);
    for (const Deitado& d : deitados_) s.colar(d.q, d.x, d.y);

    // All shadows in one mask, so that they do not get darker where they overlap.
    Mascara sombras = s.mascara_vazia();
    std::vector<const Coisa*> ordem;
    for (const Coisa& c : coisas_) {
        if (c.com_sombra) c.q.somar_sombra(sombras, c.x, c.y);
        ordem.push_back(&c);
    }
    s.escurecer(sombras);
    // Stable, so that things on the same foot line keep the order in which they were added.
    std::stable_sort(ordem.begin(), ordem.end(), [](const Coisa* a, const Coisa* b) { return a->y < b->y; });
    for (const Coisa* c : ordem) s.colar(c->q, c->x - c->q.pe.x, c->y - c->q.pe.y);
    return s.recorte(0, 0, largura_, altura_);
}

namespace {

// Every palette colour sent to the nearest one of a changed self.
template <class F>
std::array<Cor, TINTAS> trocar_cores(F f) {
    std::array<Cor, TINTAS> r{};
    for (Cor c = 0; c < TINTAS; ++c) {
        const std::array<double, 3> quer = f(cor8(c));
        double menor = 1e18;
        for (Cor k = 0; k < TINTAS; ++k) {
            const Cor8 v = cor8(k);
            const double dr = quer[0] - v.r, dg = quer[1] - v.g, db = quer[2] - v.b,
                         d = dr * dr + dg * dg + db * db;
            if (d < menor) menor = d, r[c] = k;
        }
    }
    return r;
}

}  // namespace

Quadro Cena::anoitecer(const Quadro& dia) const {
    const auto fundo = trocar_cores([](Cor8 c) { return std::array{c.r * .34, c.g * .42, c.b * .66 + 10}; });
    const auto meia = trocar_cores([](Cor8 c) {
        return std::array{c.r * .74 + 12, c.g * .66 + 6, c.b * .62};
    });
    Mascara perto = dia.mascara_vazia(), anel = perto;
    for (const Coisa& c : coisas_)
        for (const Brilho& b : c.q.brilhos) {
            const double x = c.x - c.q.pe.x + b.x, y = c.y - c.q.pe.y + b.y, r = b.raio;
            // For a light of radius 10 the day stays within 7 pixels, the ring reaches 12.5, and
            // the pool at the foot is 22 by 9.5.
            perto.elipse(x, y, std::min(7., r * .8), std::min(7., r * .8));
            anel.elipse(x, y, r * 1.25, r * 1.25);
            anel.elipse(x, c.y + 3, r * 2.2, r * .95);  // the pool of light on the ground
        }
    Quadro q = dia;
    for (int y = 0; y < q.altura(); ++y)
        for (int x = 0; x < q.largura(); ++x) {
            const Cor c = dia.em(x, y);
            // A negative colour has no entry in either table and stays as it is.
            if (c >= 0 && !perto(x, y)) q.ponto(x, y, anel(x, y) ? meia[c] : fundo[c]);
        }
    return q;
}

}  // namespace arte
