/*
 * Drawing here happens in two stages: shape methods test pixel centres and return a Mascara, then
 * peca, pintar or tingir turn that mask into palette indices in c_. Masks and canvas are row-major
 * arrays matched by index, so those combined must have equal dimensions. Mask cells hold only 0 or
 * 1, which the set operators rely on. Contouring reads what is already painted, so it follows the
 * pieces, and imagem finally looks the indices up in the palette.
 */
#include "ferramentas/arte_icones/desenho/tela.h"

#include <algorithm>
#include <array>

#include "ferramentas/base/paleta.h"

namespace icones {
namespace {

// Ramps without a true dark borrow their outline from a neighbour, or they glow like frost.
struct Borda {
    Cor escura, clara;
};
// Expects a painted colour, since the ramp comes from c / 8. By default the outline uses the
// ramp's first two places: EMBER place 3 is 75, giving 72 and 73.
Borda borda(Cor c) {
    switch (c / 8) {
        case SNOW:
            return {cor(SEA, 0), cor(SEA, 1)};
        case SAND:
            return {cor(WOOD, 1), cor(WOOD, 2)};
        case SKIN_A:
            return {cor(SKIN_B, 0), cor(SKIN_B, 1)};
        default:
            return {static_cast<Cor>(c / 8 * 8), static_cast<Cor>(c / 8 * 8 + 1)};
    }
}

}  // namespace

Tinta tinta_de_nome(std::string_view nome) { return static_cast<Tinta>(indice_rampa(nome)); }

// Spreads levels 0 to 5 over however many colours the ramp has, rounding to the nearest. Level 3
// gives place 4 in a ramp of eight and place 2 in a ramp of five. Shading may overshoot the range,
// because the level is clamped first.
Cor cor_de_nivel(Tinta tinta, double nivel) {
    const double n = static_cast<double>(paleta()[tinta].cores.size());
    return cor(tinta, static_cast<int>(std::floor(std::clamp(nivel, 0., 5.) / 5 * (n - 1) + 0.5)));
}

Cor8 cor8(Cor c) { return c < 0 ? Cor8{} : paleta()[c / 8].cores[c % 8]; }

Pontos espelhados(Pontos pontos, bool espelhar) {
    if (espelhar)
        for (P2& p : pontos) p.x = 24 - p.x;
    return pontos;
}

// ------------------------------------------------------------------ masks

bool Mascara::alguma() const { return std::ranges::find(m_, 1) != m_.end(); }

// The loop bounds visit only targets whose source pixel exists. With dx = 1, x starts at 1 and
// column 0 keeps its initial zero.
Mascara Mascara::movida(int dx, int dy) const {
    Mascara o(largura_, altura_);
    for (int y = std::max(0, dy); y < std::min(altura_, altura_ + dy); ++y)
        for (int x = std::max(0, dx); x < std::min(largura_, largura_ + dx); ++x)
            o.m_[static_cast<size_t>(y) * largura_ + x] = m_[static_cast<size_t>(y - dy) * largura_ + x - dx];
    return o;
}

// Every shift starts from the original mask, so growth is exactly one pixel and diagonal
// neighbours stay out.
Mascara Mascara::crescida() const {
    return *this | movida(1, 0) | movida(-1, 0) | movida(0, 1) | movida(0, -1);
}

Mascara& Mascara::operator|=(const Mascara& o) {
    for (size_t i = 0; i < m_.size(); ++i) m_[i] |= o.m_[i];
    return *this;
}
Mascara operator&(Mascara a, const Mascara& b) {
    for (size_t i = 0; i < a.m_.size(); ++i) a.m_[i] &= b.m_[i];
    return a;
}
Mascara operator-(Mascara a, const Mascara& b) {
    for (size_t i = 0; i < a.m_.size(); ++i) a.m_[i] &= !b.m_[i];
    return a;
}
Mascara Mascara::operator~() const {
    Mascara o = *this;
    // Logical rather than bitwise negation keeps cells at 0 or 1; alguma searches for exactly 1.
    for (uint8_t& v : o.m_) v = !v;
    return o;
}

// ------------------------------------------------------------------ canvas

Tela::Tela(int largura, int altura, double escala)
    : largura_(largura), altura_(altura), escala_(escala), c_(static_cast<size_t>(largura) * altura, VAZIO) {}

// Even-odd fill: each edge flips all pixels left of where it crosses the row's centre line, so a
// pixel ends up set when an odd number of edges lie to its right.
Mascara Tela::poligono(const Pontos& p) const {
    Mascara m(largura_, altura_);
    for (size_t k = 0; k < p.size(); ++k) {
        const P2 a = p[k], b = p[(k + 1) % p.size()];
        if (a.y == b.y) continue;
        size_t i = 0;
        for (int y = 0; y < altura_; ++y) {
            const double py = (y + 0.5) / escala_;
            // The half-open test counts a vertex shared by two edges once when the outline passes
            // through it. The skipped row still advances i.
            if ((a.y <= py) == (b.y <= py)) {
                i += largura_;
                continue;
            }
            // The small offset settles ties: a centre exactly on a left edge is out, and one on a
            // right edge is in.
            const double corte = (b.x - a.x) * (py - a.y) / (b.y - a.y) + a.x + 1e-6;
            for (int x = 0; x < largura_; ++x, ++i) m[i] ^= (x + 0.5) / escala_ < corte;
        }
    }
    return m;
}

Mascara Tela::simetrico(Pontos metade, double cx) const {
    // Walks the original points backwards, so the outline goes down the left half and returns up
    // the right without crossing itself.
    for (size_t k = metade.size(); k-- > 0;) metade.push_back({2 * cx - metade[k].x, metade[k].y});
    return poligono(metade);
}

Mascara Tela::diagonal(const Pontos& along_across) const {
    Pontos p;
    for (const P2& q : along_across) p.push_back(na_diagonal(q.x, q.y, altura_));
    return poligono(p);
}

Mascara Tela::elipse(double cx, double cy, double rx, double ry) const {
    // A zero ry means a circle. At scale 1, radius 1 around (12, 12) covers a 2 by 2 block.
    if (ry == 0) ry = rx;
    return onde([=](double x, double y) {
        const double u = (x - cx) / rx, v = (y - cy) / ry;
        return u * u + v * v <= 1;
    });
}

Mascara Tela::caixa(double x0, double y0, double x1, double y1) const {
    return onde([=](double x, double y) { return x > x0 && x < x1 && y > y0 && y < y1; });
}

Mascara Tela::traco(P2 a, P2 b, double r0, double r1) const {
    if (r1 < 0) r1 = r0;
    // The tiny term keeps d2 above zero when both ends coincide, which then gives a dot of radius
    // r0.
    const double dx = b.x - a.x, dy = b.y - a.y, d2 = dx * dx + dy * dy + 1e-9;
    return onde([=](double x, double y) {
        // t is the nearest position on the segment; clamping it makes the round ends, and the
        // radius runs from r0 to r1 along it.
        const double t = std::clamp(((x - a.x) * dx + (y - a.y) * dy) / d2, 0., 1.);
        return std::hypot(x - a.x - t * dx, y - a.y - t * dy) <= r0 + (r1 - r0) * t;
    });
}

Mascara Tela::faixa(int a0, int a1, int b0, int b1) const {
    // Along plus across is 2x + 1, always odd, so a band with b0 = b1 = 0 holds only pixels with
    // odd along values.
    return onde_diagonal([=](int a, int b) { return a >= a0 && a <= a1 && b >= b0 && b <= b1; });
}

Mascara Tela::pintada() const {
    Mascara m(largura_, altura_);
    for (size_t i = 0; i < c_.size(); ++i) m[i] = c_[i] >= 0;
    return m;
}

// Passing VAZIO erases the masked pixels.
void Tela::tingir(const Mascara& m, Cor c) {
    for (size_t i = 0; i < c_.size(); ++i)
        if (m[i]) c_[i] = c;
}

void Tela::peca(const Mascara& m, Tinta tinta, double base, Modo modo, double costura, double k) {
    // An empty mask must leave here, or BOLA would divide by a zero pixel count.
    if (!m.alguma()) return;
    // The seam is the one-pixel ring outside the mask, limited to pixels already painted, so it
    // never spills onto empty canvas.
    if (costura >= 0) pintar((m.crescida() - m) & pintada(), tinta, costura);

    // bounds, for BOLA
    double soma_x = 0, soma_y = 0, n = 0;
    int x0 = largura_, x1 = 0, y0 = altura_, y1 = 0;
    if (modo == BOLA)
        for (int y = 0; y < altura_; ++y)
            for (int x = 0; x < largura_; ++x)
                if (m.em(x, y)) {
                    soma_x += x, soma_y += y, ++n;
                    x0 = std::min(x0, x), x1 = std::max(x1, x), y0 = std::min(y0, y), y1 = std::max(y1, y);
                }
    // Centroid and half extents in drawing units; the added 0.5 moves from pixel index to pixel
    // centre. Other modes leave n at 0 and never read these.
    const double cx = (soma_x / n + 0.5) / escala_, cy = (soma_y / n + 0.5) / escala_;
    const double rx = (x1 - x0 + 1) / 2. / escala_, ry = (y1 - y0 + 1) / 2. / escala_;

    for (int y = 0; y < altura_; ++y)
        for (int x = 0; x < largura_; ++x) {
            if (!m.em(x, y)) continue;
            double nivel = base;
            if (modo == BISEL) {
                // Pixels beyond the canvas count as outside, so its border forms a rim too. Where
                // lit and dark rims meet, as on a one-pixel line, they cancel and the base level
                // stays.
                const bool luz = !m.em(x - 1, y) || !m.em(x, y - 1),
                           sombra = !m.em(x + 1, y) || !m.em(x, y + 1);
                nivel += k * (luz - sombra);
            } else if (modo == LAMINA) {
                // Zero on the rising diagonal, which becomes the bright ridge; negative is the
                // upper left plane. k has no effect in this mode.
                const int b = x + y - (altura_ - 1);
                nivel += b < 0 ? 1 : b > 0 ? -1 : 2;
            } else if (modo == BOLA) {
                const double px = (x + 0.5) / escala_, py = (y + 0.5) / escala_;
                // Distance is measured from a highlight shifted up and left. With base 3 and k 1,
                // the centre of the volume has d of about 0.55 and gets level 4, while the far
                // lower right rim drops to 2.
                const double d = std::hypot((px - cx + rx * 0.35) / rx, (py - cy + ry * 0.42) / ry);
                nivel += k * (d < 0.32 ? 2 : d < 0.78 ? 1 : d < 1.14 ? 0 : -1);
            }
            em(x, y) = cor_de_nivel(tinta, nivel);
        }
}

Tela& Tela::contornar(int lado_da_luz) {
    // Neighbours are read from this copy, so fresh outline pixels are not outlined in turn and the
    // line stays one pixel thick.
    const std::vector<Cor> antes = c_;
    const auto ler = [&](int x, int y) {
        return dentro(x, y) ? antes[static_cast<size_t>(y) * largura_ + x] : VAZIO;
    };
    for (int y = 0; y < altura_; ++y)
        for (int x = 0; x < largura_; ++x) {
            if (ler(x, y) >= 0) continue;
            // The dark side wins where both touch: a neighbour above or to the left means this is the dark
            // side.
            if (const Cor c = ler(x, y - 1); c >= 0)
                em(x, y) = borda(c).escura;
            else if (const Cor e = ler(x - 1, y); e >= 0)
                em(x, y) = borda(e).escura;
            else if (const Cor b = ler(x, y + 1); b >= 0)
                em(x, y) = lado_da_luz ? borda(b).clara : borda(b).escura;
            else if (const Cor d = ler(x + 1, y); d >= 0)
                em(x, y) = lado_da_luz ? borda(d).clara : borda(d).escura;
        }
    return *this;
}

// Clips to this canvas, negative offsets included, and empty source pixels leave what lies
// beneath.
Tela& Tela::colar(const Tela& o, int dx, int dy) {
    for (int y = std::max(0, dy); y < std::min(altura_, dy + o.altura_); ++y)
        for (int x = std::max(0, dx); x < std::min(largura_, dx + o.largura_); ++x)
            if (const Cor c = o.em(x - dx, y - dy); c >= 0) em(x, y) = c;
    return *this;
}

Tela& Tela::espelhar() {
    for (int y = 0; y < altura_; ++y) std::reverse(&em(0, y), &em(0, y) + largura_);
    return *this;
}

void Tela::limpar() { std::ranges::fill(c_, VAZIO); }

Imagem Tela::imagem(int vezes) const {
    Imagem im(largura_, altura_);
    for (size_t i = 0; i < c_.size(); ++i) im.dados()[i] = cor8(c_[i]);
    return vezes > 1 ? im.ampliada(vezes) : im;
}

// Unlike colar this does not clip: the rectangle must lie inside the canvas. The new dimensions
// are stored last because the copy still steps by the old row width; the scale is unchanged.
void Tela::recortar(int x0, int y0, int largura, int altura) {
    std::vector<Cor> novo;
    novo.reserve(static_cast<size_t>(largura) * altura);
    for (int y = y0; y < y0 + altura; ++y)
        novo.insert(novo.end(), c_.begin() + static_cast<ptrdiff_t>(y) * largura_ + x0,
                    c_.begin() + static_cast<ptrdiff_t>(y) * largura_ + x0 + largura);
    c_ = std::move(novo);
    largura_ = largura;
    altura_ = altura;
}

}  // namespace icones
