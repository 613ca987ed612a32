// Camada is one layer of a figure. Its points are no colours yet: each is a ramp of the palette and a shade
// in it, so that light and shadow are steps along the ramp. Colours appear only in `revelar`.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "motor/arquivos/imagem.h"

// A ramp, and steps lighter or darker: "ink+2", "wood-1", "sea".
struct Tinta {
    int8_t rampa = -1;  // -1: no colour
    int8_t passos = 0;

    Tinta() = default;
    Tinta(int rampa, int passos) : rampa(static_cast<int8_t>(rampa)), passos(static_cast<int8_t>(passos)) {}
    // So that recipes in code can say "ink+2". Throws std::invalid_argument for a ramp that does not exist.
    Tinta(const char* nome);

    bool nenhuma() const { return rampa < 0; }
    Tinta mais(int passos_a_mais) const { return {rampa, passos + passos_a_mais}; }
    bool operator==(const Tinta&) const = default;
};
Tinta tinta(std::string_view nome);

struct Lugar {
    int x = 0, y = 0;
    bool operator==(const Lugar&) const = default;
};

// The size of a picture, and the corner between its points on which the figure stands.
struct Moldura {
    int lado;
    Lugar pe;
};
inline constexpr Moldura MOLDURA_COMUM{64, {31, 44}};
inline constexpr Moldura MOLDURA_GRANDE{176, {87, 140}};

// Loose light on top of everything, without outline. A negative shade counts from the lightest.
struct Centelha {
    int x, y;
    Tinta cor;
    int tom;
};

// The trail of a blow: a crescent, thin where it began and widest near its end.
struct Arco {
    double cx, cy, raio, de, ate, largura = 6;  // from and to: degrees, 0 right, 90 down

    // The shade of a point in it, -1 beside it.
    int tom(int x, int y) const;
};

class Camada {
  public:
    struct Ponto {
        int8_t rampa = -1;  // -1: nothing here
        int8_t tom = 0;
        bool fixo = false;   // light leaves it alone
        bool olho = false;   // shines in the dark
        bool solto = false;  // loose light: no outline around it
        bool cheio() const { return rampa >= 0; }
    };

    explicit Camada(Moldura moldura = MOLDURA_COMUM);

    const Moldura& moldura() const { return moldura_; }
    int lado() const { return moldura_.lado; }
    Ponto& em(int x, int y) { return pontos_[static_cast<size_t>(y) * moldura_.lado + x]; }
    const Ponto& em(int x, int y) const { return pontos_[static_cast<size_t>(y) * moldura_.lado + x]; }
    bool cheio(int x, int y) const;
    std::span<Ponto> linha(int y) { return {&em(0, y), static_cast<size_t>(moldura_.lado)}; }
    std::span<Ponto> pontos() { return pontos_; }

    void ponto(int x, int y, Tinta cor, int tom, bool fixo = false);
    // Stamps a text grid: 0-7 shades of the first colour, a-h second, A-H third, s-z fourth, K black, W
    // white.
    void carimbar(std::span<const std::string> linhas, int x, int y, std::span<const Tinta> cores,
                  bool espelhado = false);
    // The trail of a blow, over what is drawn or behind it.
    void rastro(const Arco& arco, Tinta cor, bool por_tras);

    // Left and right exchanged around the feet.
    Camada espelhada() const;
    // A quarter turn: the figure lies on its back, head to the left.
    Camada tombada() const;
    // Edges towards the upper left get lighter, edges towards the lower right darker.
    void iluminar(int claro = 1, int escuro = 1);
    // Lays another layer on top. What it touches underneath gets darker: this shadow replaces all inner
    // lines.
    void assentar(const Camada& cima, bool sombra = true);

    // The finished picture, with an outline in the figure's own colours.
    Imagem revelar(std::span<const Centelha> centelhas = {}) const;
    // Only what shines in the dark.
    Imagem revelar_olhos() const;

  private:
    // Is there nothing to the left, right, above, below?
    struct Beira {
        bool esquerda, direita, acima, abaixo;
    };
    Beira beira(int x, int y) const;

    Moldura moldura_;
    std::vector<Ponto> pontos_;
};
