// AneisDaArena are the rings under the feet of all who play on the arena's field: their colour tells the team.
// One's own has a white one around it.
#pragma once

#include <map>
#include <string>

#include "motor/palco/visual.h"

class Jogo;

class AneisDaArena : public Visual {
  public:
    static constexpr Cor VERMELHO = "#e8553b", AZUL = "#4a9ee8";

    explicit AneisDaArena(Jogo& jogo);
    void mostrar(const Valor& eu);  // {time or papel, inimigos, aliados} of the event's record
    void desenhar(Pintor& p) override;

  private:
    Jogo& jogo_;
    Cor minha_;
    std::map<std::string, Cor, std::less<>> deles_;
};
