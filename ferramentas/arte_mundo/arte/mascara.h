// Mascara is a set of points of a picture: shapes are cut out, joined and moved as masks before they get a
// colour.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace arte {

struct Ponto {
    double x, y;
};

class Mascara {
  public:
    Mascara() = default;
    Mascara(int largura, int altura, bool cheia = false)
        : largura_(largura), altura_(altura), pontos_(static_cast<size_t>(largura) * altura, cheia) {}

    int largura() const { return largura_; }
    int altura() const { return altura_; }
    bool dentro(int x, int y) const { return x >= 0 && y >= 0 && x < largura_ && y < altura_; }
    // Outside the picture nothing is set.
    bool operator()(int x, int y) const { return dentro(x, y) && pontos_[indice(x, y)]; }
    void por(int x, int y, bool v = true) {
        if (dentro(x, y)) pontos_[indice(x, y)] = v;
    }

    Mascara& operator|=(const Mascara& m);
    Mascara& operator&=(const Mascara& m);
    Mascara operator~() const;
    Mascara movida(int dx, int dy) const;  // empty comes in
    Mascara crescida() const;              // one point to each of the four sides
    bool vazia() const;

    void elipse(double cx, double cy, double rx, double ry);
    void poligono(const std::vector<Ponto>& cantos);

    // The lower and right edge: where an outline darkens the silhouette.
    bool borda_escura(int x, int y) const {
        return (*this)(x, y) && (!(*this)(x + 1, y) || !(*this)(x, y + 1));
    }

    template <class F>
    void cada(F f) const {
        for (int y = 0; y < altura_; ++y)
            for (int x = 0; x < largura_; ++x)
                if ((*this)(x, y)) f(x, y);
    }

  private:
    size_t indice(int x, int y) const { return static_cast<size_t>(y) * largura_ + x; }
    int largura_ = 0, altura_ = 0;
    std::vector<uint8_t> pontos_;
};

inline Mascara operator|(Mascara a, const Mascara& b) { return a |= b; }
inline Mascara operator&(Mascara a, const Mascara& b) { return a &= b; }

// Smooth noise, 0 to 1, with one knot every `celula` points.
class Ruido {
  public:
    Ruido(int largura, int altura, double celula, uint32_t semente);
    double operator()(int x, int y) const;

  private:
    double celula_;
    int colunas_;
    std::vector<double> nos_;
};

}  // namespace arte
