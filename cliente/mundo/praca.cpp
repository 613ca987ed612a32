// The round paving on which a teleport stone stands, drawn once for each kind of land. Lengths are in drawn
// points: two pixels of the world, like all its art.
#include <cmath>
#include <map>

#include "cliente/mundo/mundo.h"

namespace {

constexpr int PONTO = 2;

struct Tom {
    int r, g, b;
};
// A kind of land that is not in the table gets the last, greyish tone.
Tom tom_de(const std::string& estilo) {
    static const std::map<std::string, Tom> TONS{{"praia", {214, 198, 150}},     {"deserto", {212, 184, 132}},
                                                 {"neve", {214, 222, 232}},      {"pantano", {120, 124, 108}},
                                                 {"mortos", {100, 100, 112}},    {"rochoso", {160, 156, 148}},
                                                 {"amaldicoada", {104, 84, 118}}};
    const auto t = TONS.find(estilo);
    return t == TONS.end() ? Tom{182, 176, 158} : t->second;
}

// The same stones in every square.
class Sorte {
  public:
    // Each number comes from the one before: 7 gives 117649, then 1977326743, which is about 0.92.
    // The product outgrows 32 bits, hence the 64-bit seed. A seed of zero would stay zero for
    // ever.
    double proxima() {
        semente_ = semente_ * 16807 % 2147483647;
        return static_cast<double>(semente_) / 2147483647;
    }

  private:
    int64_t semente_ = 7;
};

class Pedreiro {
  public:
    Pedreiro(Tom tom, double raio)
        : tom_(tom), raio_(raio), lado_(static_cast<int>(std::ceil(2 * raio + 6))), imagem_(lado_, lado_) {}

    // Paints from the bottom up, each layer over the last. At a radius of 64 the dark disc reaches
    // 64.5, while the stones and the outer ring both end at 62.5, which leaves a dark rim of two
    // points. The picture is moved out at the end, so a `Pedreiro` serves for one call.
    Imagem calcar() {
        const double c = lado_ / 2.0;
        disco({c, c + 1.5}, raio_ + 1, {0, 0, 0, 56});
        disco({c, c}, raio_ + 0.5, tom(0.55));
        pedras();
        anel(raio_ - 3, 3, tom(0.72));
        disco({c, c}, 0.42 * raio_, tom(1.08, 0.5));
        anel(0.42 * raio_, 1, tom(0.6));
        return std::move(imagem_);
    }

  private:
    // `k` above 1 brightens, so the channels must be held at 255: 232 * 1.12 would be 260, which
    // does not fit in a byte.
    Cor8 tom(double k, double alfa = 1) const {
        const auto canal = [&](double v) {
            return static_cast<uint8_t>(std::clamp(std::round(v * k), 0.0, 255.0));
        };
        return {canal(tom_.r), canal(tom_.g), canal(tom_.b), static_cast<uint8_t>(std::round(alfa * 255))};
    }
    // Measured from the middle of the point, hence the half.
    double distancia(int x, int y, Vec2 meio) const { return meio.distancia({x + 0.5, y + 0.5}); }

    // Lays a colour over what is there, with plain alpha that is not multiplied into the channels.
    // Dividing by `soma` keeps a half-clear colour from darkening over an empty point: alpha 56 on
    // nothing stays the same colour at 56. A fully clear colour on an empty point would divide by
    // zero, so callers pass some alpha.
    void por(int x, int y, Cor8 cor) {
        if (!imagem_.dentro(x, y)) return;
        Cor8& de = imagem_.em(x, y);
        const double a = cor.a / 255.0, b = de.a / 255.0 * (1 - a), soma = a + b;
        const auto misto = [&](uint8_t em_cima, uint8_t em_baixo) {
            return static_cast<uint8_t>(std::round((em_cima * a + em_baixo * b) / soma));
        };
        de = {misto(cor.r, de.r), misto(cor.g, de.g), misto(cor.b, de.b),
              static_cast<uint8_t>(std::round(soma * 255))};
    }
    template <class F>
    void onde(F dentro, Cor8 cor) {
        for (int y = 0; y < lado_; ++y)
            for (int x = 0; x < lado_; ++x)
                if (dentro(x, y)) por(x, y, cor);
    }
    void disco(Vec2 meio, double raio, Cor8 cor) {
        onde([&](int x, int y) { return distancia(x, y, meio) <= raio; }, cor);
    }
    void anel(double raio, double largura, Cor8 cor) {
        const Vec2 meio(lado_ / 2.0, lado_ / 2.0);
        onde([&](int x, int y) { return std::abs(distancia(x, y, meio) - raio) <= largura / 2; }, cor);
    }
    void bloco(int x0, int y0, int w, int h, Cor8 cor) {
        const Vec2 meio(lado_ / 2.0, lado_ / 2.0);
        for (int y = y0; y < y0 + h; ++y)
            for (int x = x0; x < x0 + w; ++x)
                if (distancia(x, y, meio) <= raio_ - 1.5) por(x, y, cor);
    }
    // Stones are 5 by 3 in cells of 6 by 4, so one point of the dark disc shows between them as
    // the joint. Odd rows begin at -3, half a stone aside, as in a wall. The second `bloco`
    // darkens the lowest line of the same stone.
    void pedras() {
        Sorte sorte;
        for (int y = 0; y < lado_; y += 4)
            for (int x = y / 4 % 2 ? -3 : 0; x < lado_; x += 6) {
                const double k = 0.86 + 0.26 * sorte.proxima();
                bloco(x, y, 5, 3, tom(k));
                bloco(x, y + 2, 5, 1, tom(0.78 * k));
            }
    }

    Tom tom_;
    double raio_;
    // Must stay declared before `imagem_`, whose size is taken from it.
    int lado_;
    Imagem imagem_;
};

}  // namespace

// Kept by `estilo` alone, so the radius of the first call holds for later ones. A radius of 128
// pixels becomes 64 points and a picture of 134 points a side.
const Textura& NpcsMapa::praca(Mundo& mundo, const std::string& estilo, double raio) {
    Textura& t = mundo.pracas[estilo];
    if (!t) t = nova_textura(Pedreiro(tom_de(estilo), raio / PONTO).calcar());
    return t;
}
