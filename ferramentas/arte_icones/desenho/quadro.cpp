/*
 * Builds the scales of colours and draws the frames of an effect. `rastro` and `brilho` only leave
 * heat in `calor_`; nothing shows until `queimar` turns it into colours in `c_`. `nuvem` and
 * `faisca` write colours at once, so a later burn covers them wherever there is heat. `arrumar`
 * and `recortar` work on finished colours and belong at the end.
 */
#include "ferramentas/arte_icones/desenho/quadro.h"

#include <array>
#include <map>
#include <stdexcept>

namespace icones {
namespace {

// Joins the pieces in the order given: "luz" takes four golds, one ember and one snow, so place 0
// is GOLD 2 and place -1 is SNOW 5.
Escala de(std::initializer_list<std::pair<Tinta, std::vector<int>>> trechos) {
    Escala e;
    for (const auto& [tinta, lugares] : trechos)
        for (const int i : lugares) e.cores.push_back(cor(tinta, i));
    return e;
}

// Every scale begins dark: its first colour is the outline on bright ground and vanishes on dark ground. The
// meadow is grass 3 and 4, so no scale uses these as its main surface.
const std::map<std::string_view, Escala>& escalas() {
    // Built at the first call and kept until the program ends, so references from `escala` stay
    // valid. The keys are views and need text that lives as long, as literals do.
    static const std::map<std::string_view, Escala> todas = {
        {"fogo", de({{EMBER, {1, 2, 3, 4, 5, 6}}})},
        {"gelo", de({{SEA, {2, 3, 4, 5, 6}}, {SNOW, {5}}})},
        {"luz", de({{GOLD, {2, 3, 4, 5}}, {EMBER, {6}}, {SNOW, {5}}})},
        {"sombra", de({{VIOLET, {0, 1, 2, 3, 4, 5}}})},
        {"veneno", de({{TEAL, {0, 1}}, {GRASS, {4, 5, 6}}, {EMBER, {6}}})},
        {"natureza", de({{GRASS, {0, 2, 4, 5, 6}}})},
        {"jade", de({{TEAL, {0, 1, 2, 3, 4, 5}}})},
        {"sangue", de({{ROSE, {0, 1, 2, 3, 4}}})},
        {"aco", de({{SNOW, {0, 1, 2, 3, 4, 5}}})},
        {"raio", de({{VIOLET, {2, 3}}, {SEA, {4, 5}}, {SNOW, {5, 5}}})},
        {"agua", de({{SEA, {1, 2, 3, 4, 5, 6}}})},
        {"arcano", de({{VIOLET, {1, 2, 3, 4, 5}}, {SNOW, {5}}})},
        {"terra", de({{WOOD, {1, 2, 3, 4, 5}}})},
        {"fumaca", de({{INK, {2, 3, 4, 5, 6}}})},
        {"po", de({{SAND, {0, 1, 2, 3, 4}}})},
        {"ouro", de({{GOLD, {1, 2, 3, 4, 5}}})},
        {"toxina", de({{MOSS, {1, 2, 3, 4, 5}}, {GRASS, {6}}})},
    };
    return todas;
}

}  // namespace

Escala Escala::parte(std::initializer_list<int> lugares) const {
    Escala e;
    // Goes through `operator[]`, so negative places work here too: `parte({0, -1})` of "fogo"
    // gives its first and last colour.
    for (const int i : lugares) e.cores.push_back((*this)[i]);
    return e;
}

const Escala& escala(std::string_view nome) {
    const auto achada = escalas().find(nome);
    if (achada == escalas().end()) throw std::runtime_error("no scale of colours named " + std::string(nome));
    return achada->second;
}

Quadro::Quadro(int largura, int altura, double ox, double oy)
    : Tela(largura, altura), ox_(ox), oy_(oy), calor_(static_cast<size_t>(largura) * altura) {}

Mascara Quadro::figura(Pontos pontos) const {
    // The points came by value, so shifting them leaves the caller's list alone.
    for (P2& p : pontos) p = na_tela(p);
    return poligono(pontos);
}

void Quadro::rastro(P2 a, P2 b, double r0, double r1, double calor) {
    // The small addend avoids a division by zero when both ends are the same point; the stroke is
    // then a dot.
    const double dx = b.x - a.x, dy = b.y - a.y, d2 = dx * dx + dy * dy + 1e-9;
    aquecer([=](double x, double y) {
        // The nearest point of the stroke, as a share of its length. Clamping it makes the ends
        // round.
        const double t = std::clamp(((x - a.x) * dx + (y - a.y) * dy) / d2, 0., 1.);
        const double d = std::hypot(x - a.x - t * dx, y - a.y - t * dy),
                     r = std::max(r0 + (r1 - r0) * t, 0.01);
        // For radius 4 the heat falls from 1.12 on the axis to 0.37 at the rim. Dividing by at
        // least 0.8 keeps hairlines hot: at radius 0.4 the rim still has about 0.75.
        return d <= r ? calor * (1.12 - 0.75 * d / std::max(r, 0.8)) : 0;
    });
}

void Quadro::brilho(P2 c, double rx, double ry, double calor) {
    if (ry == 0) ry = rx;
    // Tiny glows draw nothing, which also keeps the divisions below away from zero.
    if (std::min(rx, ry) <= 0.3) return;
    aquecer([=](double x, double y) {
        const double d = std::hypot((x - c.x) / rx, (y - c.y) / ry);
        return d <= 1 ? calor * (1.15 - d) : 0;
    });
}

Quadro& Quadro::queimar(const Escala& e) {
    // With six colours a heat of 0.37 gives step 2, and 1.12 gives 6, which the scale holds at its
    // last colour. Pixels at 0.02 or less keep what they had.
    for (size_t i = 0; i < c_.size(); ++i)
        if (calor_[i] > 0.02) c_[i] = e[static_cast<int>(calor_[i] * e.tamanho())];
    // Clearing the heat lets the next shapes burn in another scale over this one.
    std::ranges::fill(calor_, 0);
    return *this;
}

void Quadro::nuvem(P2 c, double r, const Escala& e, double quente, double achatada) {
    if (r < 0.9) return;
    size_t i = 0;
    for (int j = 0; j < altura_; ++j)
        for (int k = 0; k < largura_; ++k, ++i) {
            const double x = k + 0.5 - ox_ - c.x, y = (j + 0.5 - oy_ - c.y) / achatada;
            // Puffs are no balls: their rims billow, and light and shade lie in folds.
            const double a = std::atan2(y, x),
                         dobra = std::sin(a * 3 + c.x) * 0.11 + std::sin(a * 5 - c.y) * 0.09;
            if (std::hypot(x, y) / r > 1 + dobra) continue;
            const double l = std::hypot(x + r * 0.3, y + r * 0.42) / r + dobra * 1.4;
            // The step must not fall below 0, because a negative place counts from the core:
            // `quente` -2 on the shaded side would give the brightest colour.
            c_[i] = e[std::max(0, arredondar((l < 0.4 ? 3 : l < 1.06 ? 2 : 1) + quente))];
        }
}

void Quadro::faisca(P2 p, Cor centro, Cor lados, bool grande) {
    // `floor` sends -0.5 to -1, outside the canvas; a plain cast would pull it into column 0.
    const int x = static_cast<int>(std::floor(p.x + ox_)), y = static_cast<int>(std::floor(p.y + oy_));
    por(x, y, centro);
    por(x, y - 1, lados);
    if (!grande) return;
    por(x + 1, y, lados);
    por(x - 1, y, lados);
    por(x, y + 1, lados);
}

Quadro& Quadro::arrumar() {
    // Neighbours are read from a copy, so a pixel already changed does not affect the next ones.
    const std::vector<Cor> antes = c_;
    const auto ler = [&](int x, int y) {
        return dentro(x, y) ? antes[static_cast<size_t>(y) * largura_ + x] : VAZIO;
    };
    for (int y = 0; y < altura_; ++y)
        for (int x = 0; x < largura_; ++x) {
            std::array<Cor, 8> v;
            size_t n = 0;
            bool so = true;
            for (int dy = -1; dy <= 1; ++dy)
                for (int dx = -1; dx <= 1; ++dx)
                    if (dx || dy) {
                        v[n] = ler(x + dx, y + dy);
                        so &= v[n++] != ler(x, y);
                    }
            // Empty pixels count as well: a lone hole is filled, and a lone pixel on empty ground
            // is wiped out.
            if (!so) continue;
            std::ranges::sort(v);
            long melhor = 0;
            // The neighbours are sorted and only a higher count wins, so a tie goes to the lowest
            // colour value.
            for (const Cor c : v)
                if (const long k = std::ranges::count(v, c); k > melhor) melhor = k, em(x, y) = c;
        }
    return *this;
}

Sequencia& recortar(Sequencia& s) {
    // The box starts inside out, so the first painted pixel sets all four sides. `s` must hold at
    // least one frame.
    int x0 = s[0].largura(), x1 = -1, y0 = s[0].altura(), y1 = -1;
    for (const Quadro& q : s)
        for (int y = 0; y < q.altura(); ++y)
            for (int x = 0; x < q.largura(); ++x)
                if (q.em(x, y) >= 0)
                    x0 = std::min(x0, x), x1 = std::max(x1, x), y0 = std::min(y0, y), y1 = std::max(y1, y);
    if (x1 < 0) return s;
    for (Quadro& q : s) {
        q.Tela::recortar(x0, y0, x1 - x0 + 1, y1 - y0 + 1);
        // Heat not yet burned is lost here; the buffer has to match the new size.
        q.calor_.assign(q.c_.size(), 0);
        // Moves the effect's point with the cut: a point at 32 becomes 22 when 10 columns go, and
        // still marks the same pixel.
        q.mover_ponto(-x0, -y0);
    }
    return s;
}

}  // namespace icones
