/*
 * Turns shapes, pictures and letters into triangles in pixels and adds them to a Lote. The public
 * methods apply the transform in `estado`, build an outline and hand it to encher, riscar, faixa
 * or figura. These write through a Peca, which opens a command when made and clips and counts its
 * triangles when destroyed, so two of them must not be open at once. Soft edges are part of the
 * geometry: a strip one pixel wide that fades to alpha 0. The outline buffers are shared by all
 * painters and hold their contents until the next shape.
 */
#include "motor/palco/pintor.h"

#include <array>
#include <cmath>

#include "motor/palco/gpu.h"

namespace {

struct Tinta {
    uint16_t c[4];
};
// Stores 1.0 as 8192, which leaves room for light up to about 8 before the 16 bits are full.
// Negative values become 0.
Tinta codificar(const Cor& c) {
    const auto n = [](float v) {
        return static_cast<uint16_t>(std::clamp(v * 8191.875F + 0.5F, 0.0F, 65535.0F));
    };
    return {{n(c.r), n(c.g), n(c.b), n(c.a)}};
}

// Looks at the vertices from `desde` on. If all corners lie inside, so do their triangles, and the
// costlier cutting can be skipped.
bool dentro(const Lote& l, size_t desde, const Ret& r) {
    const auto x0 = static_cast<float>(r.x), y0 = static_cast<float>(r.y);
    const auto x1 = static_cast<float>(r.direita()), y1 = static_cast<float>(r.baixo());
    for (size_t i = desde; i < l.vertices.size(); ++i) {
        const Vertice& v = l.vertices[i];
        if (v.x < x0 || v.y < y0 || v.x > x1 || v.y > y1) return false;
    }
    return true;
}

// The point at `t` between two vertices, with its place in the picture and its colour. Layer and
// mode are taken from `a`, as they are the same throughout a piece.
Vertice entre(const Vertice& a, const Vertice& b, float t) {
    Vertice v = a;
    v.x += (b.x - a.x) * t, v.y += (b.y - a.y) * t;
    v.u += (b.u - a.u) * t, v.v += (b.v - a.v) * t;
    for (int i = 0; i < 4; ++i)
        v.cor[i] =
            static_cast<uint16_t>(static_cast<float>(a.cor[i]) + static_cast<float>(b.cor[i] - a.cor[i]) * t);
    return v;
}

// Cuts each triangle, from the index `desde` on, at the four edges of the clipping rectangle.
void cortar(Lote& l, size_t desde, const Ret& r) {
    // The order is left, right, top, bottom. Odd sides are upper limits, which `folga` uses to
    // give a positive distance inside for all four.
    const float limites[4] = {static_cast<float>(r.x), static_cast<float>(r.direita()),
                              static_cast<float>(r.y), static_cast<float>(r.baixo())};
    // The old indices are copied out and cut off the batch, then written back triangle by
    // triangle. They must therefore be the last ones in it.
    const std::vector<uint32_t> antes(l.indices.begin() + static_cast<long>(desde), l.indices.end());
    l.indices.resize(desde);
    std::vector<Vertice> forma, cortada;
    for (size_t i = 0; i + 2 < antes.size(); i += 3) {
        forma = {l.vertices[antes[i]], l.vertices[antes[i + 1]], l.vertices[antes[i + 2]]};
        bool mudou = false;
        // Each side cuts what the one before it left over, so a triangle can grow to seven corners
        // or vanish.
        for (int lado = 0; lado < 4 && !forma.empty(); ++lado) {
            const auto folga = [&](const Vertice& v) {
                const float n = lado < 2 ? v.x : v.y;
                return lado % 2 ? limites[lado] - n : n - limites[lado];
            };
            cortada.clear();
            for (size_t k = 0; k < forma.size(); ++k) {
                const Vertice &a = forma[k], &b = forma[(k + 1) % forma.size()];
                const float fa = folga(a), fb = folga(b);
                if (fa >= 0) cortada.push_back(a);
                // Where the edge crosses the limit: with distances 3 and -1 that is at 3 / 4 of
                // the way from `a` to `b`.
                if ((fa >= 0) != (fb >= 0)) cortada.push_back(entre(a, b, fa / (fa - fb)));
                mudou |= fa < 0;
            }
            std::swap(forma, cortada);
        }
        // An uncut triangle goes on using its shared vertices. The others get new ones, and the
        // old stay behind in the batch without an index.
        if (!mudou) {
            l.indices.insert(l.indices.end(), antes.begin() + static_cast<long>(i),
                             antes.begin() + static_cast<long>(i) + 3);
            continue;
        }
        const auto base = static_cast<uint32_t>(l.vertices.size());
        l.vertices.insert(l.vertices.end(), forma.begin(), forma.end());
        // What is left is convex, so a fan from its first corner fills it. An empty shape adds
        // nothing.
        for (uint32_t k = 1; k + 1 < forma.size(); ++k)
            l.indices.insert(l.indices.end(), {base, base + k, base + k + 1});
    }
}

// Points and triangles of one piece; clips them when it is finished.
class Peca {
  public:
    // Remembers where its vertices and indices start, for the clipping at the end. The colour mode
    // also carries the mark for additive light.
    Peca(Pintor& p, const Vaga* vaga, uint8_t modo, const Ret& regiao = {0, 0, 1, 1})
        : e_(p.estado),
          l_(p.lote()),
          modo_(static_cast<uint8_t>(modo | (p.estado.aditivo ? LUZ : 0))),
          camada_(static_cast<uint8_t>(vaga ? vaga->camada : 0)),
          v0_(l_.vertices.size()),
          i0_(l_.indices.size()) {
        static const std::shared_ptr<Pagina> nenhuma;
        Comando& c = l_.abrir(vaga ? vaga->pagina : nenhuma, e_.material);
        // Only a material reads the region and the way back to local and world space, so the
        // inverse is not worked out for plain pieces.
        if (e_.material) {
            c.regiao = regiao;
            c.para_local = e_.t.inversa();
            c.para_mundo = e_.mundo;
        }
    }
    Peca(const Peca&) = delete;
    ~Peca() {
        if (!dentro(l_, v0_, e_.recorte)) cortar(l_, i0_, e_.recorte);
        // Counted after clipping, which changes the number. It is added and not set, since the
        // command may already hold triangles of earlier pieces.
        l_.comandos.back().quantos += static_cast<uint32_t>(l_.indices.size() - i0_);
    }

    // Gives the index within the whole batch. Points added one after another get consecutive
    // indices, and the shapes below count on that.
    uint32_t ponto(Vec2 p, const Tinta& t, Vec2 uv = {}) {
        l_.vertices.push_back({static_cast<float>(p.x),
                               static_cast<float>(p.y),
                               static_cast<float>(uv.x),
                               static_cast<float>(uv.y),
                               {t.c[0], t.c[1], t.c[2], t.c[3]},
                               camada_,
                               modo_,
                               {}});
        return static_cast<uint32_t>(l_.vertices.size() - 1);
    }
    void tri(uint32_t a, uint32_t b, uint32_t c) {
        const uint32_t i[] = {a, b, c};
        l_.indices.insert(l_.indices.end(), i, i + 3);
    }
    // The corners go around the outline; the cut runs from `a` to `c`.
    void quadro(uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
        const uint32_t i[] = {a, b, c, a, c, d};
        l_.indices.insert(l_.indices.end(), i, i + 6);
    }

  private:
    const Pintor::Estado& e_;
    Lote& l_;
    uint8_t modo_, camada_;
    size_t v0_, i0_;
};

// Where a piece surely lies outside the clipping rectangle there is nothing to do.
bool longe(const Pintor& p, const Ret& r) { return !p.estado.t.caixa(r).crescido(1).cruza(p.estado.recorte); }

// The signed area. The unit square (0, 0), (1, 0), (1, 1), (0, 1) gives +1; going around the other
// way gives -1.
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
    // The sign of the area turns the normals outwards whichever way the outline runs.
    const double lado = area(p) > 0 ? 1 : -1;
    const auto fora = [&](size_t i) {
        const Vec2 d = (p[(i + 1) % p.size()] - p[i]).normal();
        return Vec2(d.y, -d.x) * lado;
    };
    n.resize(p.size());
    Vec2 antes = fora(p.size() - 1);
    for (size_t i = 0; i < p.size(); ++i) {
        // Dividing the mean of both normals by its squared length gives the mitre. At a right
        // angle the mean is (-0.5, -0.5) with square 0.5, which makes (-1, -1): both edges move by
        // one pixel.
        const Vec2 depois = fora(i), soma = (antes + depois) / 2;
        const double q = soma.escalar(soma);
        // The floor of 0.25 keeps the mitre at no more than two pixels at sharp corners. Where the
        // edges fold back on each other the mean vanishes, and the next edge's normal is used.
        n[i] = q > 0.01 ? soma / std::max(q, 0.25) : depois;
        antes = depois;
    }
}

// Scratch space that keeps its memory between shapes. The next call of normais on it overwrites
// it.
std::vector<Vec2> normais_de_trabalho;

// A convex outline in pixels, its edge faded over one pixel.
void encher(Pintor& p, std::span<const Vec2> px, const Cor& cor) {
    if (px.size() < 3) return;
    auto& n = normais_de_trabalho;
    normais(px, n);
    Peca peca(p, nullptr, LISO);
    const Cor c = cor * p.estado.tinta;
    const Tinta cheia = codificar(c), fim = codificar(c.com_alfa(0));
    const auto total = static_cast<uint32_t>(px.size());
    uint32_t base = 0;
    // Two points for each corner, half a pixel inside and outside, so that the middle of the fade
    // lies on the true outline. Inner points get the even places after `base`, outer ones the odd.
    for (uint32_t i = 0; i < total; ++i) {
        const uint32_t k = peca.ponto(px[i] - n[i] * 0.5, cheia);
        if (i == 0) base = k;
        peca.ponto(px[i] + n[i] * 0.5, fim);
    }
    // A fan over the inner points; this is why the outline has to be convex.
    for (uint32_t i = 2; i < total; ++i) peca.tri(base, base + 2 * (i - 1), base + 2 * i);
    for (uint32_t i = 0; i < total; ++i) {
        const uint32_t a = base + 2 * i, b = base + 2 * ((i + 1) % total);
        peca.quadro(a, a + 1, b + 1, b);
    }
}

// A line in pixels, smoothed on both sides.
void riscar(Pintor& p, std::span<const Vec2> px, const Cor& cor, double largura, bool fechada) {
    if (px.size() < 2) return;
    Cor c = cor * p.estado.tinta;
    // A line thinner than a pixel is drawn one pixel wide but fainter: 0.4 pixels keep 0.4 of the
    // alpha.
    if (largura < 1) c.a *= static_cast<float>(largura), largura = 1;
    const Tinta cheia = codificar(c), fim = codificar(c.com_alfa(0));
    const double fora = largura / 2 + 0.5, dentro = largura / 2 - 0.5;
    Peca peca(p, nullptr, LISO);
    const size_t n = px.size();
    const auto direcao = [&](size_t i) { return (px[(i + 1) % n] - px[i]).normal(); };
    // Four points across the line: faded, full, full, faded. `ligar` joins two such rows with
    // three strips.
    const auto par = [&](Vec2 q, Vec2 lado) {
        const uint32_t k = peca.ponto(q + lado * fora, fim);
        peca.ponto(q + lado * dentro, cheia);
        peca.ponto(q - lado * dentro, cheia);
        peca.ponto(q - lado * fora, fim);
        return k;
    };
    const auto ligar = [&](uint32_t a, uint32_t b) {
        for (uint32_t k = 0; k < 3; ++k) peca.quadro(a + k, a + k + 1, b + k + 1, b + k);
    };
    const size_t trechos = fechada ? n : n - 1;
    uint32_t primeiro = 0, antes = 0;
    for (size_t i = 0; i < trechos; ++i) {
        const Vec2 d = direcao(i), lado = d.ao_lado();
        const bool tem_antes = i > 0 || fechada, tem_depois = i + 1 < trechos || fechada;
        const Vec2 da = tem_antes ? direcao((i + n - 1) % n) : d, dd = tem_depois ? direcao((i + 1) % n) : d;
        // A joint that is not too sharp is mitred; at a sharp one both ends stay square.
        const auto junta = [&](Vec2 outra) {
            // The same mitre as in normais. The limit of 0.2 allows turns up to about 126 degrees,
            // where the mitre reaches some 2.2 times the half width.
            const Vec2 meio = (lado + outra.ao_lado()) / 2;
            const double q = meio.escalar(meio);
            return q > 0.2 ? std::optional(meio / q) : std::nullopt;
        };
        const auto inicio = junta(da), final = junta(dd);
        // A mitred joint goes on from the row that the last section ended with. A sharp one begins
        // a row of its own at the same point.
        if (i == 0 || !inicio) antes = par(px[i], inicio.value_or(lado));
        if (i == 0) primeiro = antes;
        // The last section of a closed line ends on the very first row, so there is no seam. At a
        // sharp joint it gets its own row instead.
        const bool volta = fechada && i + 1 == trechos && final;
        const uint32_t b = volta ? primeiro : par(px[(i + 1) % n], final.value_or(lado));
        ligar(antes, b);
        antes = b;
    }
}

// How many corners a circle of so many pixels needs to look round.
int cantos(double raio_px) {
    // As many corners as keep the straight pieces within about 0.2 pixels of the circle: a radius
    // of 10 needs 16. The limits are 8 and 128.
    return std::clamp(
        static_cast<int>(std::ceil(PI / std::acos(1 - std::min(0.2 / std::max(raio_px, 0.3), 0.5)))), 8, 128);
}

void juntar_arco(std::vector<Vec2>& v, const Transforma& t, Vec2 meio, Vec2 raios, double de, double ate,
                 int n) {
    // Adds n + 1 points, both ends included; with n = 0 just the one at `de`.
    for (int i = 0; i <= n; ++i) {
        const double a = n ? de + (ate - de) * i / n : de;
        v.push_back(t * (meio + Vec2(std::cos(a) * raios.x, std::sin(a) * raios.y)));
    }
}

void juntar_circulo(std::vector<Vec2>& v, const Transforma& t, Vec2 meio, Vec2 raios, double px) {
    const int n = cantos(std::max(raios.x, raios.y) * px);
    // Stops one step before the full turn. Repeating the first point would make an edge without
    // length, which has no direction.
    juntar_arco(v, t, meio, raios, 0, 2 * PI * (n - 1) / n, n - 1);
}

// A quarter of a circle in `n` steps, from the left up to the top; kept, since every box asks for the same
// few.
const std::vector<Vec2>& quarto(int n) {
    // cantos gives at most 128 for a whole circle, so a quarter has at most 32 steps and fits.
    // Zero steps give one point, which is enough for a square corner.
    static std::array<std::vector<Vec2>, 40> prontos;
    auto& q = prontos[static_cast<size_t>(n)];
    if (q.empty())
        for (int i = 0; i <= n; ++i) q.push_back(Vec2::do_angulo(PI + (n ? i * PI / 2 / n : 0)));
    return q;
}

// The outline of a box with round corners: always the same number of points for the same counts, so that two
// of them can be joined to a border.
void juntar_caixa(std::vector<Vec2>& v, const Transforma& t, const Ret& r, const std::array<Vec2, 4>& raios,
                  const std::array<int, 4>& n) {
    // Centres of the roundings, from the top left clockwise. With a radius of zero the centre is
    // the corner itself.
    const Vec2 c[4] = {{r.x + raios[0].x, r.y + raios[0].y},
                       {r.direita() - raios[1].x, r.y + raios[1].y},
                       {r.direita() - raios[2].x, r.baixo() - raios[2].y},
                       {r.x + raios[3].x, r.baixo() - raios[3].y}};
    for (int i = 0; i < 4; ++i)
        for (const Vec2 q : quarto(n[i])) {
            // The stored quarter is the top left one; each further corner turns it by 90 degrees,
            // so the outline runs on without a jump.
            const Vec2 d = i == 0 ? q : i == 1 ? Vec2(-q.y, q.x) : i == 2 ? -q : Vec2(q.y, -q.x);
            v.push_back(t * (c[i] + d * raios[i]));
        }
}

// Between two outlines of equally many points; `a` outside.
void faixa(Pintor& p, std::span<const Vec2> a, std::span<const Vec2> b, const Cor& ca, const Cor& cb) {
    Peca peca(p, nullptr, LISO);
    const Tinta ta = codificar(ca * p.estado.tinta), tb = codificar(cb * p.estado.tinta);
    const auto n = static_cast<uint32_t>(a.size());
    uint32_t base = 0;
    for (uint32_t i = 0; i < n; ++i) {
        const uint32_t k = peca.ponto(a[i], ta);
        if (i == 0) base = k;
        peca.ponto(b[i], tb);
    }
    for (uint32_t i = 0; i < n; ++i) {
        const uint32_t k = base + 2 * i, m = base + 2 * ((i + 1) % n);
        peca.quadro(k, k + 1, m + 1, m);
    }
}

// Rectangles in whole pixels; thinner ones are one pixel wide.
void ret_em_pixels(Pintor& p, double x0, double y0, double x1, double y1, const Tinta& cima,
                   const Tinta& baixo) {
    // Edges are rounded, not widths, so neighbours stay flush: boxes from 0 to 10.4 and from 10.4
    // to 20 meet at 10. On whole pixels no faded rim is needed.
    x0 = std::round(x0), y0 = std::round(y0), x1 = std::round(x1), y1 = std::round(y1);
    if (x1 <= x0) x1 = x0 + 1;
    if (y1 <= y0) y1 = y0 + 1;
    const Ret r(x0, y0, x1 - x0, y1 - y0);
    if (!r.cruza(p.estado.recorte)) return;
    Peca peca(p, nullptr, LISO);
    const uint32_t a = peca.ponto({x0, y0}, cima, {0, 0});
    peca.ponto({x1, y0}, cima, {1, 0});
    peca.ponto({x1, y1}, baixo, {1, 1});
    peca.ponto({x0, y1}, baixo, {0, 1});
    peca.quadro(a, a + 1, a + 2, a + 3);
}

// A picture over a parallelogram given in pixels.
void figura(Pintor& p, const Textura& t, bool suave, Vec2 canto, Vec2 x, Vec2 y, const Cor& cor,
            Vec2 uv0 = {0, 0}, Vec2 uv1 = {1, 1}) {
    const Vaga* v = t.vaga();
    if (!v || !v->pagina) return;
    const Ret caixa = Transforma{x, y, canto}.caixa({0, 0, 1, 1});
    if (!caixa.cruza(p.estado.recorte)) return;
    const Ret& q = t.recorte();
    const double pw = v->pagina->largura, ph = v->pagina->altura;
    // From the picture's pixels to fractions of its page: a part at x = 8 of a picture that lies
    // at 64 on a page 512 wide begins at 72 / 512.
    Ret regiao((v->x + q.x) / pw, (v->y + q.y) / ph, q.w / pw, q.h / ph);
    // A smoothed part takes nothing from what lies beside it on its picture.
    if (suave && (q.w < v->w || q.h < v->h))
        regiao = {regiao.x + 0.5 / pw, regiao.y + 0.5 / ph, regiao.w - 1 / pw, regiao.h - 1 / ph};
    // Gives a material room around the picture. With a margin of 4 on a width of 32 the area
    // becomes 1.25 times as wide, and the coordinates run from -0.125 to 1.125, so the picture
    // itself keeps its place and size.
    if (const double m = p.estado.material ? p.estado.material.margem() : 0; m > 0) {
        const Vec2 f(m / q.w, m / q.h);
        // The corner must move before the sides are lengthened, as the fraction refers to their
        // old length.
        canto -= x * f.x + y * f.y;
        x *= 1 + 2 * f.x, y *= 1 + 2 * f.y;
        // Taken from the difference, so it has the right sign for a mirrored picture as well.
        const Vec2 d = (uv1 - uv0) * f;
        uv0 -= d, uv1 += d;
    }
    Peca peca(p, v, suave ? SUAVE : NITIDO, regiao);
    const Tinta c = codificar(cor * p.estado.tinta);
    const auto uv = [&](double a, double b) {
        return Vec2(regiao.x + regiao.w * misturar(uv0.x, uv1.x, a),
                    regiao.y + regiao.h * misturar(uv0.y, uv1.y, b));
    };
    const uint32_t a = peca.ponto(canto, c, uv(0, 0));
    peca.ponto(canto + x, c, uv(1, 0));
    peca.ponto(canto + x + y, c, uv(1, 1));
    peca.ponto(canto + y, c, uv(0, 1));
    peca.quadro(a, a + 1, a + 2, a + 3);
}

// Outlines under construction, kept to reuse their memory. Drawing another shape may overwrite
// them; encher, riscar and faixa leave them alone.
std::vector<Vec2> contorno_a, contorno_b;

// Cuts ears off until nothing is left: for outlines that are not convex.
std::vector<std::array<uint32_t, 3>> triangular(std::span<const Vec2> p) {
    std::vector<uint32_t> resta(p.size());
    for (uint32_t i = 0; i < p.size(); ++i) resta[i] = i;
    const double lado = area(p) > 0 ? 1 : -1;
    // Positive where the outline turns towards its inside, for either direction of going around.
    const auto cruz = [&](Vec2 a, Vec2 b, Vec2 c) {
        return ((b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x)) * lado;
    };
    std::vector<std::array<uint32_t, 3>> tris;
    // `sem_sorte` counts corners refused in a row. Once all have been refused, as can happen when
    // the outline crosses itself, the search ends instead of going around forever.
    size_t i = 0, sem_sorte = 0;
    while (resta.size() > 3 && sem_sorte <= resta.size()) {
        const size_t n = resta.size();
        const uint32_t a = resta[(i + n - 1) % n], b = resta[i % n], c = resta[(i + 1) % n];
        bool orelha = cruz(p[a], p[b], p[c]) > 0;
        // An ear may not have another corner inside it or on its edge, or the cut would run
        // through the outline.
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
        // Moves on around the outline after a cut too, which avoids a fan of thin triangles from
        // one corner.
        i = (i + 1) % resta.size();
    }
    // The last three corners are the last triangle. With n corners and no failure there are n - 2
    // in all, numbered by their place in `p`.
    if (resta.size() >= 3) tris.push_back({resta[0], resta[1], resta[2]});
    return tris;
}

}  // namespace

// --- pictures ---

void Pintor::imagem(const Textura& t, Vec2 canto, Cor cor) {
    figura(*this, t, t.eh_suave(), estado.t * canto, estado.t.x * t.largura(), estado.t.y * t.altura(), cor);
}

void Pintor::imagem(const Textura& t, const Ret& onde, const Colagem& como) {
    Vec2 canto = onde.canto(), x(onde.w, 0), y(0, onde.h);
    if (como.girar != 0) {
        x = x.girado(como.girar), y = y.girado(como.girar);
        // Turned around the middle of `onde`, so the corner is worked out again from there.
        canto = onde.meio() - (x + y) / 2;
    }
    // Mirroring swaps the two ends of the coordinates; the area on the screen stays as it is.
    const Vec2 uv0(como.espelhar_x ? 1 : 0, como.espelhar_y ? 1 : 0), uv1 = Vec2(1, 1) - uv0;
    figura(*this, t, t.eh_suave(), estado.t * canto, estado.t.vetor(x), estado.t.vetor(y), como.cor, uv0,
           uv1);
}

void Pintor::repetir(const Textura& t, const Ret& onde, Vec2 desvio, Vec2 escala, Cor cor) {
    if (!t || onde.vazio()) return;
    // One copy measures `lado`. With 32 units for it, a width of 100 and a shift of 8, the
    // coordinates run from -0.25 to 2.875, that is 3.125 copies.
    const Vec2 lado = t.tamanho() * escala;
    const Vec2 uv0 = (Vec2() - desvio) / lado, uv1 = (onde.tamanho() - desvio) / lado;
    figura(*this, t, t.eh_suave(), estado.t * onde.canto(), estado.t.x * onde.w, estado.t.y * onde.h, cor,
           uv0, uv1);
}

void Pintor::remendo(const Textura& t, const Ret& onde, const Quatro& m, Cor cor, double k) {
    // Nine parts: corners keep their size times `k`, the middle stretches. A picture 30 wide with
    // margins of 10 on a box of 100 is cut at 0, 10, 20, 30 and laid at 0, 10, 90, 100.
    const double u[4] = {0, m.esquerda, t.largura() - m.direita, t.largura()};
    const double v[4] = {0, m.cima, t.altura() - m.baixo, t.altura()};
    const double x[4] = {onde.x, onde.x + m.esquerda * k, onde.direita() - m.direita * k, onde.direita()};
    const double y[4] = {onde.y, onde.y + m.cima * k, onde.baixo() - m.baixo * k, onde.baixo()};
    // Parts without width or height are skipped, such as the middle of a box no wider than its two
    // margins.
    for (int j = 0; j < 3; ++j)
        for (int i = 0; i < 3; ++i)
            if (x[i + 1] > x[i] && y[j + 1] > y[j] && u[i + 1] > u[i] && v[j + 1] > v[j])
                imagem(t.regiao({u[i], v[j], u[i + 1] - u[i], v[j + 1] - v[j]}),
                       Ret(x[i], y[j], x[i + 1] - x[i], y[j + 1] - y[j]), {.cor = cor});
}

void Pintor::glifo(const Textura& t, Vec2 pena, Vec2 desvio, double escala, Cor cor) {
    // `escala` is the one that the letter's picture was made for. At `k` = 1 one of its pixels is
    // one pixel of the target.
    const double k = estado.px / escala;
    const Transforma& m = estado.t;
    // Upright letters at their own size go on whole pixels without smoothing and stay sharp.
    // Turned, mirrored or scaled ones are smoothed.
    if (m.reta() && std::abs(k - 1) < 0.02 && m.x.x > 0 && m.y.y > 0) {
        const Vec2 canto = (m * pena + desvio).arredondado();
        figura(*this, t, false, canto, {t.largura(), 0}, {0, t.altura()}, cor);
        return;
    }
    figura(*this, t, true, m * (pena + desvio / escala), m.x * (t.largura() / escala),
           m.y * (t.altura() / escala), cor);
}

// --- filled shapes ---

void Pintor::ret(const Ret& r, Cor cor) { degrade(r, cor, cor); }

void Pintor::degrade(const Ret& r, Cor cima, Cor baixo) {
    if (r.vazio() || (cima.a <= 0 && baixo.a <= 0)) return;
    const Transforma& t = estado.t;
    // Without rotation the rectangle snaps to whole pixels. Otherwise a single colour gets a faded
    // rim, while two colours go out as bare triangles.
    if (t.reta()) {
        const Ret c = t.caixa(r);
        ret_em_pixels(*this, c.x, c.y, c.direita(), c.baixo(), codificar(cima * estado.tinta),
                      codificar(baixo * estado.tinta));
        return;
    }
    const Vec2 px[] = {t * r.canto(), t * Vec2(r.direita(), r.y), t * Vec2(r.direita(), r.baixo()),
                       t * Vec2(r.x, r.baixo())};
    if (cima == baixo) return encher(*this, px, cima);
    triangulos({r.canto(),
                {r.direita(), r.y},
                {r.direita(), r.baixo()},
                r.canto(),
                {r.direita(), r.baixo()},
                {r.x, r.baixo()}},
               {cima, cima, baixo, cima, baixo, baixo});
}

void Pintor::degrade_lado(const Ret& r, Cor e, Cor d) {
    const Vec2 a = r.canto(), b(r.direita(), r.y), c(r.direita(), r.baixo()), f(r.x, r.baixo());
    triangulos({a, b, c, a, c, f}, {e, d, d, e, d, e});
}

void Pintor::caixa(const Ret& r, const Caixa& c) {
    if (r.vazio() || longe(*this, r.crescido(c.sombra_tamanho).uniao(r.movido(c.sombra_desvio)))) return;
    const Transforma& t = estado.t;
    // A radius reaches at most half the shorter side: a box of 100 by 40 that asks for 50 gets 20.
    const double maior = std::min(r.w, r.h) / 2;
    std::array<Vec2, 4> raios;
    std::array<int, 4> n;
    // The four sides of `raio` stand for corners here: top left, top right, bottom right, bottom
    // left.
    const double pedidos[4] = {c.raio.esquerda, c.raio.cima, c.raio.direita, c.raio.baixo};
    for (int i = 0; i < 4; ++i) {
        const double k = std::clamp(pedidos[i], 0.0, maior);
        raios[i] = {k, k};
        // A rounding under half a pixel cannot be seen and counts as square, which keeps the quick
        // way below open.
        n[i] = k * estado.px < 0.5 ? 0 : std::max(2, cantos(k * estado.px) / 4);
    }
    const bool redonda = n[0] + n[1] + n[2] + n[3] > 0;

    if (c.sombra.a > 0) {
        const Ret s = r.movido(c.sombra_desvio);
        // A shadow without blur is the same box in one colour. The inner call has no shadow of its
        // own, so it goes no deeper.
        if (c.sombra_tamanho <= 0) {
            caixa(s, {.fundo = c.sombra, .raio = c.raio});
        } else {
            // Rings that fade out softly, from the box's own outline.
            std::array<int, 4> m = n;
            // Square corners get steps as well, since their rings become round further out. All
            // rings share these counts, as faixa needs equal numbers of points.
            for (int& k : m) k = std::max(k, std::max(3, cantos(c.sombra_tamanho * estado.px) / 4));
            auto &fora = contorno_a, &dentro = contorno_b;
            dentro.clear();
            juntar_caixa(dentro, t, s, raios, m);
            encher(*this, dentro, c.sombra);
            constexpr int ANEIS = 4;
            for (int i = 1; i <= ANEIS; ++i) {
                // The shadow falls off as a square: over the four rings the strength goes 1,
                // 0.5625, 0.25, 0.0625, 0.
                const auto forca = [](double f) { return (1 - f) * (1 - f); };
                const double f = static_cast<double>(i) / ANEIS, d = c.sombra_tamanho * f;
                std::array<Vec2, 4> maiores = raios;
                for (Vec2& k : maiores) k += {d, d};
                fora.clear();
                juntar_caixa(fora, t, s.crescido(d), maiores, m);
                faixa(*this, fora, dentro, c.sombra.apagada(forca(f)),
                      c.sombra.apagada(forca(f - 1.0 / ANEIS)));
                // The outer outline of this ring is the inner one of the next.
                std::swap(fora, dentro);
            }
        }
    }

    const bool borda = c.borda.a > 0 && !c.largura.nulo();
    const Cor baixo = c.fundo_baixo.value_or(c.fundo);
    if (!redonda && t.reta()) {
        // Borders of equal numbers get equally many pixels, wherever the box stands.
        const Ret p = t.caixa(r);
        const double x0 = std::round(p.x), y0 = std::round(p.y), x1 = std::round(p.direita()),
                     y1 = std::round(p.baixo());
        // A border with any width gets at least one pixel: 0.3 becomes 1, while 2.4 becomes 2.
        const auto px = [&](double w) { return w <= 0 ? 0.0 : std::max(1.0, std::round(w * estado.px)); };
        const double e = px(borda ? c.largura.esquerda : 0), d = px(borda ? c.largura.direita : 0);
        const double a = px(borda ? c.largura.cima : 0), b = px(borda ? c.largura.baixo : 0);
        const Tinta tc = codificar(c.fundo * estado.tinta), tb = codificar(baixo * estado.tinta);
        // The ground fills what the borders leave free and does not run under them, so a
        // translucent border keeps its colour.
        if ((c.fundo.a > 0 || baixo.a > 0) && x1 - d > x0 + e && y1 - b > y0 + a)
            ret_em_pixels(*this, x0 + e, y0 + a, x1 - d, y1 - b, tc, tb);
        if (borda) {
            const Tinta k = codificar(c.borda * estado.tinta);
            // Top and bottom take the full width and the sides fit between them, so no corner is
            // painted twice.
            if (a > 0) ret_em_pixels(*this, x0, y0, x1, y0 + a, k, k);
            if (b > 0) ret_em_pixels(*this, x0, y1 - b, x1, y1, k, k);
            if (e > 0) ret_em_pixels(*this, x0, y0 + a, x0 + e, y1 - b, k, k);
            if (d > 0) ret_em_pixels(*this, x1 - d, y0 + a, x1, y1 - b, k, k);
        }
        return;
    }

    auto &fora = contorno_a, &dentro = contorno_b;
    Ret miolo = r;
    std::array<Vec2, 4> menores = raios;
    if (borda) {
        const Quatro& l = c.largura;
        miolo = l.dentro(r);
        // The border's width comes off each inner radius, on each axis by itself: a radius of 10
        // with 4 at the left and 2 above leaves (6, 8).
        const Vec2 tira[4] = {
            {l.esquerda, l.cima}, {l.direita, l.cima}, {l.direita, l.baixo}, {l.esquerda, l.baixo}};
        for (int i = 0; i < 4; ++i)
            menores[i] = {std::max(0.0, raios[i].x - tira[i].x), std::max(0.0, raios[i].y - tira[i].y)};
    }
    if ((c.fundo.a > 0 || baixo.a > 0) && !miolo.vazio()) {
        dentro.clear();
        // Half a pixel under the border, so that nothing shines through between them.
        const double m = borda ? 0.5 / estado.px : 0;
        juntar_caixa(dentro, t, miolo.crescido(m), menores, n);
        if (c.fundo_baixo && *c.fundo_baixo != c.fundo) {
            std::vector<Cor> cores;
            // Each point's colour follows its height in the box, so it is taken back to local
            // space first. This keeps the gradient right in a turned box.
            const Transforma volta = t.inversa();
            for (const Vec2 q : dentro)
                cores.push_back(misturar(c.fundo, baixo, ((volta * q).y - miolo.y) / miolo.h));
            Peca peca(*this, nullptr, LISO);
            uint32_t base = 0;
            for (uint32_t i = 0; i < dentro.size(); ++i) {
                const uint32_t k = peca.ponto(dentro[i], codificar(cores[i] * estado.tinta));
                if (i == 0) base = k;
                if (i >= 2) peca.tri(base, k - 1, k);
            }
        } else {
            encher(*this, dentro, c.fundo);
        }
    }
    if (!borda) return;
    // The border is faded over one pixel on either side.
    const double m = 0.5 / estado.px;
    const auto contorno_em = [&](std::vector<Vec2>& v, const Ret& q, const std::array<Vec2, 4>& k,
                                 double cresce) {
        std::array<Vec2, 4> z = k;
        // Radii grow with the rectangle, which keeps the outlines at an even distance. They stop
        // at zero when shrinking.
        for (Vec2& u : z) u = {std::max(0.0, u.x + cresce), std::max(0.0, u.y + cresce)};
        v.clear();
        juntar_caixa(v, t, q.crescido(cresce), z, n);
    };
    const Cor nada = c.borda.com_alfa(0);
    // From the outside in: a fading strip, the full border, a fading strip. Each step overwrites
    // the outline that is no longer needed, so two buffers are enough for four outlines.
    contorno_em(fora, r, raios, m);
    contorno_em(dentro, r, raios, -m);
    faixa(*this, fora, dentro, nada, c.borda);
    contorno_em(fora, miolo, menores, m);
    faixa(*this, dentro, fora, c.borda, c.borda);
    contorno_em(dentro, miolo, menores, -m);
    faixa(*this, fora, dentro, c.borda, nada);
}

void Pintor::disco(Vec2 meio, double raio, Cor cor) { elipse(meio, {raio, raio}, cor); }

void Pintor::elipse(Vec2 meio, Vec2 raios, Cor cor) {
    if (raios.x <= 0 || raios.y <= 0 || longe(*this, Ret::ao_redor(meio, raios * 2))) return;
    contorno_a.clear();
    juntar_circulo(contorno_a, estado.t, meio, raios, estado.px);
    encher(*this, contorno_a, cor);
}

// One point in the middle and a ring around it let the colour run from `cor` to `borda`. This disc
// has no faded rim.
void Pintor::disco(Vec2 meio, double raio, Cor cor, Cor borda) {
    if (raio <= 0 || longe(*this, Ret::ao_redor(meio, {raio * 2, raio * 2}))) return;
    contorno_a.clear();
    juntar_circulo(contorno_a, estado.t, meio, {raio, raio}, estado.px);
    Peca peca(*this, nullptr, LISO);
    const uint32_t c = peca.ponto(estado.t * meio, codificar(cor * estado.tinta));
    const Tinta fim = codificar(borda * estado.tinta);
    const auto n = static_cast<uint32_t>(contorno_a.size());
    for (const Vec2 p : contorno_a) peca.ponto(p, fim);
    for (uint32_t i = 0; i < n; ++i) peca.tri(c, c + 1 + i, c + 1 + (i + 1) % n);
}

void Pintor::fatia(Vec2 meio, double raio, double de, double ate, Cor cor, double furo) {
    // A slice with a hole is a thick arc: radius 10 with a hole of 6 becomes a line of width 4 at
    // radius 8.
    if (furo > 0) return arco(meio, (raio + furo) / 2, de, ate, cor, raio - furo);
    if (raio <= 0 || longe(*this, Ret::ao_redor(meio, {raio * 2, raio * 2}))) return;
    const double volta = std::min(std::abs(ate - de), 2 * PI);
    // A full turn is drawn as a disc, so that no seam runs from the middle to the edge.
    if (volta >= 2 * PI - 1e-6) return disco(meio, raio, cor);
    const int n = std::max(1, static_cast<int>(std::ceil(cantos(raio * estado.px) * volta / (2 * PI))));
    contorno_a.clear();
    juntar_arco(contorno_a, estado.t, meio, {raio, raio}, de, ate, n);
    contorno_a.push_back(estado.t * meio);
    // Up to half a circle the slice is convex. Beyond that the centre is a dent, and poligono has
    // to cut it into triangles.
    if (volta <= PI) return encher(*this, contorno_a, cor);
    std::vector<Vec2> locais;
    const Transforma inversa = estado.t.inversa();
    // poligono applies the transform itself, so it has to be given local points.
    for (const Vec2 p : contorno_a) locais.push_back(inversa * p);
    poligono(locais, cor);
}

void Pintor::poligono(Serie<Vec2> pontos, Cor cor) {
    if (pontos.size() < 3) return;
    std::vector<Vec2> px;
    px.reserve(pontos.size());
    for (const Vec2 p : pontos) px.push_back(estado.t * p);
    bool convexo = true;
    double giro = 0;
    for (size_t i = 0; convexo && i < px.size(); ++i) {
        const Vec2 a = px[(i + 1) % px.size()] - px[i], b = px[(i + 2) % px.size()] - px[(i + 1) % px.size()];
        const double c = a.x * b.y - a.y * b.x;
        // Convex means that all corners turn the same way; two neighbouring turns of opposite sign
        // end the search. Straight corners do not count.
        if (c * giro < -1e-9) convexo = false;
        if (c != 0) giro = c;
    }
    if (convexo) return encher(*this, px, cor);

    auto& n = normais_de_trabalho;
    normais(px, n);
    const auto tris = triangular(px);
    Peca peca(*this, nullptr, LISO);
    const Cor c = cor * estado.tinta;
    const Tinta cheia = codificar(c), fim = codificar(c.com_alfa(0));
    const auto total = static_cast<uint32_t>(px.size());
    uint32_t base = 0;
    for (uint32_t i = 0; i < total; ++i) {
        // Laid out as in encher, with inner and outer points in turn. Only the inside differs,
        // filled by ears and not by a fan.
        const uint32_t k = peca.ponto(px[i] - n[i] * 0.5, cheia);
        if (i == 0) base = k;
        peca.ponto(px[i] + n[i] * 0.5, fim);
    }
    // triangular numbers the corners; the inner point of corner i lies at twice i.
    for (const auto& [i, j, k] : tris) peca.tri(base + 2 * i, base + 2 * j, base + 2 * k);
    for (uint32_t i = 0; i < total; ++i) {
        const uint32_t a = base + 2 * i, b = base + 2 * ((i + 1) % total);
        peca.quadro(a, a + 1, b + 1, b);
    }
}

void Pintor::poligono(Serie<Vec2> pontos, const Textura& t, Serie<Vec2> lugares, Cor cor) {
    const Vaga* v = t.vaga();
    // The shorter list decides how many points there are.
    const size_t n = std::min(pontos.size(), lugares.size());
    if (n < 3 || !v || !v->pagina) return;
    const double pw = v->pagina->largura, ph = v->pagina->altura;
    const Ret regiao((v->x + t.recorte().x) / pw, (v->y + t.recorte().y) / ph, t.largura() / pw,
                     t.altura() / ph);
    Peca peca(*this, v, t.eh_suave() ? SUAVE : NITIDO, regiao);
    const Tinta c = codificar(cor * estado.tinta);
    uint32_t base = 0;
    for (size_t i = 0; i < n; ++i) {
        const uint32_t k =
            peca.ponto(estado.t * pontos[i], c,
                       {regiao.x + regiao.w * lugares[i].x, regiao.y + regiao.h * lugares[i].y});
        if (i == 0) base = k;
        // A fan from the first point, so the outline should be convex or at least fully in sight
        // of that point.
        if (i >= 2) peca.tri(base, k - 1, k);
    }
}

void Pintor::triangulos(Serie<Vec2> pontos, Serie<Cor> cores) {
    Peca peca(*this, nullptr, LISO);
    // Left-over points are dropped: 7 of them make 2 triangles.
    const size_t n = std::min(pontos.size(), cores.size()) / 3 * 3;
    for (size_t i = 0; i < n; ++i) {
        const uint32_t k = peca.ponto(estado.t * pontos[i], codificar(cores[i] * estado.tinta));
        if (i % 3 == 2) peca.tri(k - 2, k - 1, k);
    }
}

// --- lines ---

void Pintor::linha(Vec2 a, Vec2 b, Cor cor, double largura) {
    // Level and upright lines become rectangles on whole pixels, which keeps them sharp and at
    // least one pixel wide.
    if (estado.t.reta() && (a.x == b.x || a.y == b.y)) {
        const double m = largura / 2;
        const Ret r = Ret(std::min(a.x, b.x), std::min(a.y, b.y), std::abs(b.x - a.x), std::abs(b.y - a.y));
        const Ret cheio = a.x == b.x ? Ret(r.x - m, r.y, largura, r.h) : Ret(r.x, r.y - m, r.w, largura);
        return ret(cheio, cor);
    }
    const Vec2 px[] = {estado.t * a, estado.t * b};
    riscar(*this, px, cor, largura * estado.px, false);
}

void Pintor::linhas(Serie<Vec2> pontos, Cor cor, double largura, const Traco& traco) {
    if (pontos.size() < 2) return;
    std::vector<Vec2> px;
    if (traco.traco > 0 && traco.vao > 0) {
        // Dashes run on around the corners.
        const size_t n = pontos.size(), trechos = traco.fechada ? n : n - 1;
        // What is left of the current dash or gap. With dashes of 6, gaps of 4 and a section of 8,
        // the gap has used 2 at the corner and the other 2 fall in the next section.
        double resta = traco.traco;
        bool cheio = true;
        px.push_back(estado.t * pontos[0]);
        for (size_t i = 0; i < trechos; ++i) {
            const Vec2 a = pontos[i], b = pontos[(i + 1) % n];
            const double comprimento = a.distancia(b);
            double feito = 0;
            while (comprimento - feito > resta) {
                feito += resta;
                const Vec2 q = estado.t * misturar(a, b, feito / comprimento);
                px.push_back(q);
                if (cheio) riscar(*this, px, cor, largura * estado.px, false);
                // The next dash or gap begins exactly where this one ended.
                px.assign(1, q);
                cheio = !cheio;
                resta = cheio ? traco.traco : traco.vao;
            }
            resta -= comprimento - feito;
            // A very short rest is left out, as a section with hardly any length has no dependable
            // direction.
            if (comprimento - feito > 0.3) px.push_back(estado.t * b);
        }
        if (cheio) riscar(*this, px, cor, largura * estado.px, false);
        return;
    }
    px.reserve(pontos.size());
    for (const Vec2 p : pontos) {
        const Vec2 q = estado.t * p;
        // Points that fall together on the screen are merged, for the same reason.
        if (px.empty() || px.back().distancia(q) > 0.05) px.push_back(q);
    }
    // A closed line may name its first point again at the end; riscar closes it by itself.
    if (traco.fechada && px.size() > 2 && px.front().distancia(px.back()) < 0.05) px.pop_back();
    riscar(*this, px, cor, largura * estado.px, traco.fechada && px.size() > 2);
    if (!traco.redonda || traco.fechada) return;
    for (const auto& [ponta, vizinho] : {std::pair(px.front(), px[std::min<size_t>(1, px.size() - 1)]),
                                         std::pair(px.back(), px[px.size() > 1 ? px.size() - 2 : 0])}) {
        const double a = (ponta - vizinho).angulo(), r = largura * estado.px / 2;
        contorno_a.clear();
        // Half a disc beyond each end, turned away from the neighbouring point. The points are
        // already in pixels, so the transform here is the empty one.
        juntar_arco(contorno_a, {}, ponta, {r, r}, a - PI / 2, a + PI / 2, std::max(4, cantos(r) / 2));
        encher(*this, contorno_a, cor);
    }
}

// The line lies inside `r`, because caixa takes its border off inwards.
void Pintor::contorno(const Ret& r, Cor cor, double largura) { caixa(r, {.borda = cor, .largura = largura}); }

void Pintor::anel(Vec2 meio, double raio, Cor cor, double largura) {
    if (raio <= 0 || longe(*this, Ret::ao_redor(meio, Vec2(2, 2) * (raio + largura)))) return;
    contorno_a.clear();
    juntar_circulo(contorno_a, estado.t, meio, {raio, raio}, estado.px);
    riscar(*this, contorno_a, cor, largura * estado.px, true);
}

void Pintor::arco(Vec2 meio, double raio, double de, double ate, Cor cor, double largura) {
    if (raio <= 0 || de == ate) return;
    // A full turn becomes a ring, whose ends are joined.
    if (std::abs(ate - de) >= 2 * PI - 1e-6) return anel(meio, raio, cor, largura);
    const int n =
        std::max(2, static_cast<int>(std::ceil(cantos(raio * estado.px) * std::abs(ate - de) / (2 * PI))));
    contorno_a.clear();
    juntar_arco(contorno_a, estado.t, meio, {raio, raio}, de, ate, n);
    riscar(*this, contorno_a, cor, largura * estado.px, false);
}

// --- space ---

double Pintor::escala() const { return estado.px; }

Pintor::Guarda Pintor::com(const Transforma& t) {
    Estado novo = estado;
    // The new transform acts on local points first, then the one in force. `px` must follow, since
    // widths and corner counts are derived from it.
    novo.t = estado.t * t;
    novo.px *= t.escala();
    return {*this, std::move(novo)};
}
Pintor::Guarda Pintor::recortado(const Ret& r) {
    Estado novo = estado;
    // Kept in pixels and only ever made smaller. Under a rotation the upright box around `r` is
    // used.
    novo.recorte = estado.recorte.intersecao(estado.t.caixa(r));
    return {*this, std::move(novo)};
}
Pintor::Guarda Pintor::tingido(Cor cor) {
    Estado novo = estado;
    novo.tinta = estado.tinta * cor;
    return {*this, std::move(novo)};
}
Pintor::Guarda Pintor::com(const Material& m) {
    Estado novo = estado;
    novo.material = m;
    return {*this, std::move(novo)};
}
Pintor::Guarda Pintor::aditivo() {
    Estado novo = estado;
    novo.aditivo = true;
    return {*this, std::move(novo)};
}

// Under a rotation this is the box around the visible part and can be larger than it.
Ret Pintor::visivel() const { return estado.t.inversa().caixa(estado.recorte); }

void Pintor::malha(const Malha& m) {
    if (!m.quadros || !estado.t.caixa(m.limites).cruza(estado.recorte)) return;
    Comando& c = lote_->comandos.emplace_back();
    c.pagina = m.pagina;
    c.material = estado.material ? estado.material : m.material;
    c.regiao = {0, 0, 1, 1};
    // The command keeps a pointer and copies no vertices, so the mesh has to live until the batch
    // is drawn.
    c.malha = &m;
    c.t = estado.t;
    c.para_local = estado.t.inversa();
    c.para_mundo = estado.mundo;
    c.tinta = estado.tinta;
    // Meshes are not cut here; the clipping rectangle travels with the command.
    c.recorte = estado.recorte;
}

void Pintor::copiar(const Lote& gravado) {
    Transforma t = estado.t;
    if (t.reta()) t.o = t.o.arredondado();  // letters were put on whole pixels
    const Cor& k = estado.tinta;
    const bool tingida = k != BRANCO;
    for (const Comando& de : gravado.comandos) {
        // Meshes in a recording are not carried over. A command without indices would leave the
        // search for the range below without a result.
        if (de.malha || !de.quantos) continue;
        const size_t v0 = lote_->vertices.size(), i0 = lote_->indices.size();
        const auto base = static_cast<uint32_t>(v0);
        Comando& c = lote_->abrir(de.pagina, estado.material ? estado.material : de.material);
        c.regiao = de.regiao;
        c.para_local = estado.t.inversa();
        c.para_mundo = estado.mundo;
        // Finds the stretch of vertices that this command uses and copies it in one piece. An
        // index of 130 with the smallest at 120 and `base` at 500 becomes 510.
        uint32_t menor = ~0U, maior = 0;
        for (uint32_t i = 0; i < de.quantos; ++i) {
            const uint32_t v = gravado.indices[de.indice + i];
            menor = std::min(menor, v), maior = std::max(maior, v);
        }
        for (uint32_t i = menor; i <= maior; ++i) {
            Vertice v = gravado.vertices[i];
            const Vec2 p = t * Vec2(v.x, v.y);
            v.x = static_cast<float>(p.x), v.y = static_cast<float>(p.y);
            if (tingida)
                for (int n = 0; n < 4; ++n) {
                    const float f = n == 0 ? k.r : n == 1 ? k.g : n == 2 ? k.b : k.a;
                    // The factor works on the stored 16-bit value directly, as that is
                    // proportional to the colour; the result is kept in range.
                    v.cor[n] =
                        static_cast<uint16_t>(std::clamp(static_cast<float>(v.cor[n]) * f, 0.0F, 65535.0F));
                }
            lote_->vertices.push_back(v);
        }
        for (uint32_t i = 0; i < de.quantos; ++i)
            lote_->indices.push_back(gravado.indices[de.indice + i] - menor + base);
        // The recording was made without limits, so the clipping of this place is done now, as
        // Peca does at its end.
        if (!dentro(*lote_, v0, estado.recorte)) cortar(*lote_, i0, estado.recorte);
        c.quantos += static_cast<uint32_t>(lote_->indices.size() - i0);
    }
}

Textura assar(Vec2 tamanho, double escala, const std::function<void(Pintor&)>& desenhar) {
    Gpu* g = Gpu::atual();
    // Rounded up, so that nothing is cut off: 10.2 points at a scale of 1.5 are 15.3 pixels and
    // get 16.
    const int w = static_cast<int>(std::ceil(tamanho.x * escala)),
              h = static_cast<int>(std::ceil(tamanho.y * escala));
    // Without a GPU or with an empty size `desenhar` is not called and the picture is empty.
    if (!g || w <= 0 || h <= 0) return {};
    const auto alvo = g->novo_alvo(w, h);
    Lote lote;
    Pintor p(lote);
    p.estado.t = Transforma::escalar(escala);
    p.estado.px = escala;
    p.estado.recorte = {0, 0, static_cast<double>(w), static_cast<double>(h)};
    desenhar(p);
    // Drawn at once, while what the batch refers to is still there; where nothing was painted the
    // picture stays transparent.
    g->desenhar(lote, *alvo, TRANSPARENTE);
    return Gpu::do_alvo(*alvo).suave();
}
