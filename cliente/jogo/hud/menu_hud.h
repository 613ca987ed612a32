// MenuHud opens the windows that a player needs most: a grid of pictures with their keys, or under fingers
// one button that unfolds them. `ENTRADAS` is its whole list.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "motor/palco/controles/controle.h"

class Botao;
class Hud;
class Painel;

class MenuHud : public Controle {
  public:
    // Title and key are those of the window.
    struct Entrada {
        const char *janela, *icone;
    };
    static std::span<const Entrada> entradas();

    explicit MenuHud(Hud& hud);

    // Under fingers: as many pictures in a row as fit into the width; the button that unfolds them stays at
    // the end from which they come. Gives the room that the menu takes.
    Vec2 fila(double largura, bool da_direita);
    Vec2 grade();

  private:
    Botao& fazer_botao(const Entrada& e);
    bool recolhido() const;

    Hud& hud_;
    std::vector<Botao*> botoes_;
    Botao* abre_ = nullptr;
    Painel* fundo_ = nullptr;
};
