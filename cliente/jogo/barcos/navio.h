// Still to be built; until then it changes nothing and forbids nothing.
//
// Navio is a ship on the water, the hero's or another's: hull, wake, rocking. Its point is the ship's.
//
//   auto& n = jogo.cena().objetos->criar<Navio>("galeao");
//   n.mostrar("SE", navegando, 190);
#pragma once

#include <string>
#include <string_view>

#include "motor/palco/visual.h"
#include "motor/valores/valor.h"

class Navio : public Visual {
  public:
    explicit Navio(std::string /*tipo*/) {}
    // Of `barcos3.tipos`, with the look that it shares; null.
    static Valor dados_de(std::string_view /*tipo*/) { return {}; }

    void mostrar(std::string_view /*dir*/, bool /*navegando*/, double /*px_por_s*/ = 0) {}
    void afundar() { liberar(); }  // then it is gone
};
