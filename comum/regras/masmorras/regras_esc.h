// RegrasEsc is light in the dungeon where only light counts, and what its trader sells. Lengths are pixels.
#pragma once

#include <vector>

#include "motor/valores/valor.h"

class RegrasEsc {
  public:
    struct Luz {
        double x = 0, y = 0, r = 0;
    };
    // Of a hero; `buffs` are the server's own, `consumido` is what the boss has eaten of it.
    static double raio_luz(const Valor& buffs, double agora, double consumido = 0);
    static bool iluminado(const std::vector<Luz>& luzes, double x, double y, bool chefe = false);
    // What the boss eats of a light at that distance; `fome` is {alcanceTiles, minimo}.
    static double fome_de_luz(double raio, double distancia, const Valor& fome);
    // [{item, preco}], of the dungeon's record `escuridao`. He takes fragments.
    static Valor ofertas(const Valor& escuridao);
};
