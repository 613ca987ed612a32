// Quadro is one frame of an effect. Its coordinates are measured from the effect's own point: where it hits,
// or the feet of the one it surrounds.
//
// Light, cuts and bolts are drawn as heat: shapes write numbers from 0 to 1, the larger one wins, and
// `queimar` turns them into steps of a scale of colours. Hot cores with crisp steps come by themselves.
#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "ferramentas/arte_icones/desenho/tela.h"

namespace icones {

// Colours from the dim edge to the white-hot core. A negative place counts from the core; one beyond it
// gives the core, so that every recipe can be drawn in every scale.
struct Escala {
    std::vector<Cor> cores;

    int tamanho() const { return static_cast<int>(cores.size()); }
    Cor operator[](int i) const { return cores[std::clamp(i < 0 ? i + tamanho() : i, 0, tamanho() - 1)]; }
    Escala parte(std::initializer_list<int> lugares) const;
};
const Escala& escala(std::string_view nome);  // "fogo", "gelo", "luz" …

class Quadro : public Tela {
  public:
    Quadro(int largura, int altura, double ox, double oy);
    Quadro(int largura, int altura) : Quadro(largura, altura, largura / 2., altura / 2.) {}

    P2 ponto() const { return {ox_, oy_}; }
    void mover_ponto(double dx, double dy) { ox_ += dx, oy_ += dy; }
    // From the effect's coordinates to those of the canvas.
    P2 na_tela(P2 p) const { return {p.x + ox_, p.y + oy_}; }
    Mascara figura(Pontos pontos) const;
    Mascara risco(P2 de, P2 ate, double r0, double r1 = -1) const {
        return traco(na_tela(de), na_tela(ate), r0, r1);
    }

    // f(x, y) in the effect's coordinates.
    template <class F>
    Mascara area(F f) const {
        return onde([&](double x, double y) { return f(x - ox_, y - oy_); });
    }
    template <class F>
    void tinge(Cor c, F f) {
        tingir(area(f), c);
    }
    template <class F>
    void aquecer(F calor) {
        size_t i = 0;
        for (int y = 0; y < altura_; ++y)
            for (int x = 0; x < largura_; ++x, ++i)
                calor_[i] = std::max(calor_[i], static_cast<double>(calor(x + 0.5 - ox_, y + 0.5 - oy_)));
    }

    void rastro(P2 de, P2 ate, double r0, double r1, double calor = 1);  // a glowing stroke
    void brilho(P2 centro, double rx, double ry = 0, double calor = 1);
    Quadro& queimar(const Escala& e);
    // A round billow lit from the upper left; `quente` moves it up the scale.
    void nuvem(P2 centro, double raio, const Escala& e, double quente = 0, double achatada = 1);
    void faisca(P2 p, Cor centro, Cor lados, bool grande = false);
    // A pixel without a like neighbour takes the colour of the most common one.
    Quadro& arrumar();

  private:
    friend std::vector<Quadro>& recortar(std::vector<Quadro>& s);

    double ox_, oy_;
    std::vector<double> calor_;
};

using Sequencia = std::vector<Quadro>;

// Cuts all frames to the one box that holds them all.
Sequencia& recortar(Sequencia& s);

// Time runs from 0 to 1 over an effect.
inline double lancado(double t) { return 1 - std::pow(1 - std::clamp(t, 0., 1.), 2.4); }  // fast, then slow
inline double caindo(double t) {
    t = std::clamp(t, 0., 1.);
    return t * t;
}  // slow, then fast
inline double vaivem(double t) {
    return std::pow(std::max(0., std::sin(M_PI * std::clamp(t, 0., 1.))), 0.7);
}  // comes and goes

inline double resto(double a, double b) {
    const double r = std::fmod(a, b);
    return r < 0 ? r + b : r;
}
inline int arredondar(double v) { return static_cast<int>(std::nearbyint(v)); }

}  // namespace icones
