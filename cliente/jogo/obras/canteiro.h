// Canteiro is a building site as it stands in the world, with its name over it: a hull on the water, or posts,
// rails and planks around a plot. Freed, it leaves nothing behind.
#pragma once

#include <string_view>
#include <vector>

#include "motor/palco/textura.h"
#include "motor/palco/visual.h"
#include "motor/valores/valor.h"

class Jogo;

class Canteiro {
  public:
    Canteiro(Jogo& jogo, const Valor& obra);
    ~Canteiro();
    Canteiro(const Canteiro&) = delete;

    static Textura barco(const Valor& tipo, std::string_view qual, int fase);  // empty beyond the last

    // What stands round a plot of that size in pixels, from the back to the front.
    struct Peca {
        Textura textura;
        Vec2 pe;             // its foot; of one that is turned, its middle
        bool de_pe = false;  // a plank along the side
    };
    static std::vector<Peca> cerca(Vec2 tamanho, double passo, int fase);

  private:
    std::vector<Ref<Visual>> partes_;
};
