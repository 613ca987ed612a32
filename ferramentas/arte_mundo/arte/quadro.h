// Quadro is a picture in palette colours while it is being drawn, with what the world needs to know of it:
// the point that stands on the ground, the shadow it throws, what shines at night and where its doors are.
// One point is one art pixel, two by two world pixels. Light comes from the upper left.
#pragma once

#include <array>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "ferramentas/arte_mundo/arte/cores.h"
#include "ferramentas/arte_mundo/arte/mascara.h"

namespace arte {

// A small drawing in letters, one row a line; '.' is nothing and each letter gets its colour from a Chave.
class Molde {
  public:
    Molde(std::string_view texto);
    Molde(const char* texto) : Molde(std::string_view(texto)) {}
    int largura() const { return largura_; }
    int altura() const { return static_cast<int>(linhas_.size()); }
    const std::vector<std::string>& linhas() const { return linhas_; }

  private:
    std::vector<std::string> linhas_;
    int largura_ = 0;
};

class Chave {
  public:
    Chave(std::initializer_list<std::pair<char, Cor>> cores) {
        cores_.fill(nada);
        for (auto [letra, cor] : cores) cores_[static_cast<size_t>(letra) % cores_.size()] = cor;
    }
    Cor operator[](char letra) const { return cores_[static_cast<size_t>(letra) % cores_.size()]; }

  private:
    std::array<Cor, 128> cores_;
};

struct Lugar {
    int x = 0, y = 0;
};
struct Sombra {
    double dx, dy, rx, ry;  // an ellipse, its middle seen from the foot point
};
struct Parede {
    int x, largura;  // the front wall of a house, which throws a broad shadow to the right
};
struct Brilho {
    int x, y;
    double raio;
};

class Quadro {
  public:
    Quadro(int largura, int altura, Cor fundo = nada);

    int largura() const { return largura_; }
    int altura() const { return altura_; }
    Cor em(int x, int y) const { return dentro(x, y) ? pontos_[indice(x, y)] : static_cast<Cor>(nada); }
    bool dentro(int x, int y) const { return x >= 0 && y >= 0 && x < largura_ && y < altura_; }

    // Everything below is cut off at the picture's edge.
    void ponto(int x, int y, Cor c) {
        if (dentro(x, y)) pontos_[indice(x, y)] = c;
    }
    void caixa(int x, int y, int largura, int altura, Cor c);
    void linha(double x0, double y0, double x1, double y1, Cor c, int grossura = 1);
    void elipse(double cx, double cy, double rx, double ry, Cor c);
    void poligono(const std::vector<Ponto>& cantos, Cor c);
    void pintar(const Mascara& onde, Cor c);
    void escurecer(const Mascara& onde);
    void escurecer(int x, int y, int largura, int altura);
    void estampar(const Molde& molde, const Chave& chave, int x, int y, bool espelhado = false);
    void colar(const Quadro& q, int x, int y);

    Mascara solido() const;
    Mascara mascara_vazia() const { return {largura_, altura_}; }
    Quadro espelhado() const;
    Quadro recorte(int x, int y, int largura, int altura) const;
    Quadro ampliado(int vezes) const;
    Imagem imagem(int vezes = 1) const;
    // With a dark line round it, in its own colours, as figures have one. One point larger on each side.
    Quadro contornado() const;

    Lugar pe;  // the foot point
    std::optional<Sombra> sombra;
    std::optional<Parede> parede;
    std::vector<Brilho> brilhos;
    std::vector<Lugar> portas;    // middle of the doorstep
    std::vector<Lugar> chamines;  // where smoke comes out

    // The shadow on the ground when the foot point stands on (x, y).
    void somar_sombra(Mascara& chao, int x, int y) const;

  private:
    size_t indice(int x, int y) const { return static_cast<size_t>(y) * largura_ + x; }
    int largura_, altura_;
    std::vector<Cor> pontos_;
};

}  // namespace arte
