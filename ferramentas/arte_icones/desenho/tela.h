// Tela is the small indexed canvas on which every icon and every frame of an effect is drawn. A pixel holds a
// colour of the palette or nothing, and a shape is a mask tested at pixel centres: a pixel is in or out, so
// pictures have no half pixels.
//
// Parts name a ramp and a level from 0 (darkest) to 5 (lightest), whatever the length of the ramp. So any
// shape can be recoloured by naming another ramp.
#pragma once

#include <cmath>
#include <cstdint>
#include <string_view>
#include <vector>

#include "motor/arquivos/imagem.h"

namespace icones {

// The ramps of the palette, in its order.
enum Tinta : int {
    INK,
    SKIN_A,
    SKIN_B,
    GRASS,
    MOSS,
    TEAL,
    SEA,
    VIOLET,
    ROSE,
    EMBER,
    GOLD,
    WOOD,
    SAND,
    STONE,
    SNOW
};
constexpr Tinta NENHUMA = static_cast<Tinta>(-1);
Tinta tinta_de_nome(std::string_view nome);  // NENHUMA when there is none

// A colour as stored in a canvas: ramp and place within it, or VAZIO.
using Cor = int16_t;
constexpr Cor VAZIO = -1;
constexpr Cor cor(Tinta tinta, int indice) { return static_cast<Cor>(tinta * 8 + indice); }
Cor cor_de_nivel(Tinta tinta, double nivel);
Cor8 cor8(Cor cor);

constexpr double TAU = 6.283185307179586;

struct P2 {
    double x, y;
};
using Pontos = std::vector<P2>;
// A point (along, across) of the rising diagonal, on which long things lie.
inline P2 na_diagonal(double a, double b, int altura = 24) { return {(a + b) / 2, altura - (a - b) / 2}; }
// The same outline, mirrored about the middle of a 24-pixel picture when `espelhar`.
Pontos espelhados(Pontos pontos, bool espelhar);

class Mascara {
  public:
    Mascara(int largura, int altura)
        : largura_(largura), altura_(altura), m_(static_cast<size_t>(largura) * altura) {}

    int largura() const { return largura_; }
    int altura() const { return altura_; }
    uint8_t& operator[](size_t i) { return m_[i]; }
    uint8_t operator[](size_t i) const { return m_[i]; }
    size_t tamanho() const { return m_.size(); }
    bool em(int x, int y) const {
        return x >= 0 && y >= 0 && x < largura_ && y < altura_ && m_[static_cast<size_t>(y) * largura_ + x];
    }
    bool alguma() const;

    Mascara movida(int dx, int dy) const;  // what comes in from outside is empty
    Mascara crescida() const;              // widened by its four neighbours
    Mascara& operator|=(const Mascara& o);
    friend Mascara operator|(Mascara a, const Mascara& b) { return a |= b; }
    friend Mascara operator&(Mascara a, const Mascara& b);
    friend Mascara operator-(Mascara a, const Mascara& b);  // a without b
    Mascara operator~() const;

  private:
    int largura_, altura_;
    std::vector<uint8_t> m_;
};

// How a part is shaded; light comes from the upper left.
enum Modo {
    BISEL,    // lit upper and left rim, dark lower and right rim
    CHAPADO,  // one level
    BOLA,     // a round volume over the part's own bounds
    LAMINA,   // two planes along the diagonal
};
// In place of the level of a part's seam: no seam.
constexpr double SEM = -1;

class Tela {
  public:
    // With a scale the drawing keeps its units: Tela(16, 16, 2 / 3.) takes the shapes of a 24-pixel canvas.
    explicit Tela(int largura = 24, int altura = 24, double escala = 1);

    int largura() const { return largura_; }
    int altura() const { return altura_; }
    Cor& em(int x, int y) { return c_[static_cast<size_t>(y) * largura_ + x]; }
    Cor em(int x, int y) const { return c_[static_cast<size_t>(y) * largura_ + x]; }
    bool dentro(int x, int y) const { return x >= 0 && y >= 0 && x < largura_ && y < altura_; }
    void por(int x, int y, Cor c) {
        if (dentro(x, y)) em(x, y) = c;
    }
    const std::vector<Cor>& cores() const { return c_; }

    // Masks, in drawing units.
    Mascara poligono(const Pontos& pontos) const;
    Mascara simetrico(Pontos metade, double cx = 12) const;  // the left half from top to bottom
    Mascara diagonal(const Pontos& along_across) const;
    Mascara elipse(double cx, double cy, double rx, double ry = 0) const;
    Mascara caixa(double x0, double y0, double x1, double y1) const;
    Mascara traco(P2 de, P2 ate, double r0, double r1 = -1) const;  // a stroke with round ends
    Mascara faixa(int a0, int a1, int b0, int b1) const;            // a box on the diagonal, edges included
    Mascara acima(double y) const {
        return onde([=](double, double py) { return py < y; });
    }
    Mascara abaixo(double y) const {
        return onde([=](double, double py) { return py > y; });
    }
    Mascara a_esquerda(double x) const {
        return onde([=](double px, double) { return px < x; });
    }
    Mascara a_direita(double x) const {
        return onde([=](double px, double) { return px > x; });
    }
    Mascara pintada() const;

    // The pixels for which f(x, y) holds.
    template <class F>
    Mascara onde(F f) const {
        Mascara m(largura_, altura_);
        size_t i = 0;
        for (int y = 0; y < altura_; ++y)
            for (int x = 0; x < largura_; ++x, ++i) m[i] = f((x + 0.5) / escala_, (y + 0.5) / escala_);
        return m;
    }
    // The same on the diagonal: f(along, across), whole numbers.
    template <class F>
    Mascara onde_diagonal(F f) const {
        Mascara m(largura_, altura_);
        size_t i = 0;
        for (int y = 0; y < altura_; ++y)
            for (int x = 0; x < largura_; ++x, ++i) m[i] = f(x + altura_ - y, x + y - (altura_ - 1));
        return m;
    }

    // Without seam or shading: facets, glints, bands.
    void pintar(const Mascara& m, Tinta tinta, double nivel) { tingir(m, cor_de_nivel(tinta, nivel)); }
    void tingir(const Mascara& m, Cor c);
    // One piece of the picture. Where it lies over older pixels, a dark seam of level `costura` goes round
    // it, so that overlapping pieces stay readable.
    void peca(const Mascara& m, Tinta tinta, double base = 3, Modo modo = BISEL, double costura = 0,
              double k = 1);
    // Comes last: round everything painted runs the darkest colour of what it touches, one step lighter
    // (`lado_da_luz` 1) on the side of the light.
    Tela& contornar(int lado_da_luz = 1);

    Tela& colar(const Tela& outra, int dx = 0, int dy = 0);
    Tela& espelhar();
    void limpar();

    Imagem imagem(int vezes = 1) const;

  protected:
    // Replaces the contents by a part of them.
    void recortar(int x, int y, int largura, int altura);

    int largura_, altura_;
    double escala_;
    std::vector<Cor> c_;
};

}  // namespace icones
