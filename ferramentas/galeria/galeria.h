// Galeria shows everything at once that screens and the world are drawn with: shapes, pictures, materials,
// particles, animations, texts, controls. Whoever changes the stage looks here first.
//
// Something new is a card: a function that fills it, in cartoes/, and its line in `cartoes()` of galeria.cpp.
// Cards hang where there is room; each is one column wide, or two.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "motor/palco/controles/controles.h"

inline constexpr double UMA = 288, DUAS = 612;  // points inside a card of one column, and of two

struct Cartao {
    std::string titulo;
    int colunas;
    std::function<void(Controle& corpo)> montar;  // `corpo` is a Coluna
};

// cartoes/mundo.cpp, formas.cpp, kit.cpp …
std::vector<Cartao> cartoes_do_mundo();
std::vector<Cartao> cartoes_de_formas();
std::vector<Cartao> cartoes_de_materiais();
std::vector<Cartao> cartoes_de_movimento();
std::vector<Cartao> cartoes_de_textos();
std::vector<Cartao> cartoes_de_controles();
std::vector<Cartao> cartoes_do_kit();

class Galeria : public Controle {
  public:
    void ao_entrar() override;
};

// A picture that draws itself, as large as it says: most cards are made of these.
class Quadrinho : public Controle {
  public:
    Quadrinho(Vec2 tamanho, std::function<void(Pintor&, Vec2 tamanho)> desenho)
        : desenho_(std::move(desenho)) {
        ponteiro = Ponteiro::Ignora;
        por_minimo(tamanho);
    }
    void desenhar(Pintor& p) override { desenho_(p, tamanho()); }

  private:
    std::function<void(Pintor&, Vec2)> desenho_;
};
