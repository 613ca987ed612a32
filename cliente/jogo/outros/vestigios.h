// Vestigios are what a skill of another player leaves behind for a while: statues, a cloud, an aura round
// him. They are only to be seen: what they do, his own game knows.
//
//   const double ms = Vestigios::mostrar(jogo, habilidade, quem, onde_mirou, no_alvo);
#pragma once

#include <optional>

#include "cliente/jogo/habilidades/fx.h"

class Ator;

class Vestigios {
  public:
    // Without an aim, all of it is round him. `alvo` is the middle of a monster he aimed at. The answer is in
    // how many ms the effect of the skill itself is due; below 0 this was all of it.
    static double mostrar(Jogo& jogo, const Valor& sk, const Ator& quem, std::optional<Vec2> mira,
                          PontoDeFx alvo);
};
