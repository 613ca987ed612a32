// Vestigios are what a skill of another player leaves behind for a while: statues, a cloud, an aura round
// him. They are only to be seen: what they do, his own game knows.
//
//   Vestigios::mostrar(jogo, habilidade, quem, onde_mirou);
#pragma once

#include <optional>

#include "cliente/jogo/habilidades/fx.h"

class Ator;

class Vestigios {
  public:
    // Without an aim, all of it is round him.
    static void mostrar(Jogo& jogo, const Valor& sk, const Ator& quem, std::optional<Vec2> mira);
};
