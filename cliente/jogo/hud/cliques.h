// Cliques is what a press into the world does: on a player, a monster, a thing that lies about. One list
// decides who takes it (cliques.cpp), as teclas.cpp does for keys. A press that lifts soon is a tap; a held
// one counts as the right button.
//
// It stands among the first modules of the game, so that aims and places being picked are asked before it.
#pragma once

#include "motor/palco/no.h"
#include "motor/tempo/laco.h"

class Jogo;

struct Clique {
    Vec2 tela, mundo;      // where: on the screen, and in the scene
    bool direito = false;  // or held
};

class Cliques : public No {
  public:
    static constexpr int64_t TOQUE_MS = 400;
    static constexpr double TREME_PX = 10;  // so far a finger may slip

    explicit Cliques(Jogo& jogo) : jogo_(jogo) { nome = "Cliques"; }

    void ao_evento(Evento& e) override;
    void ao_quadro(double dt) override;

  private:
    bool fazer(Vec2 tela, bool direito);

    Jogo& jogo_;
    struct Aperto {
        Vec2 tela;
        Monotonico quando;
    };
    std::optional<Aperto> aperto_;
};
