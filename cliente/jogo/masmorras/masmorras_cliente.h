// Still to be built; until then it changes nothing and forbids nothing.
//
// MasmorrasCliente is doors that wander, and what lies behind them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/mapa/marcas.h"
#include "motor/palco/no.h"
#include "motor/valores/valor.h"

class Jogo;

class MasmorrasCliente : public No {
  public:
    explicit MasmorrasCliente(Jogo& jogo) : jogo_(jogo) {}

    Valor dentro;  // the visit {id, def, mapa, origem, volta, missao}; null outside
    std::string perto() const { return {}; }  // that dungeon's id, or ""
    void entrar_perto() {}
    bool saida_perto() const { return {}; }
    void sair(bool /*calada*/ = false) {}  // without words and without the boat
    void chefe_fim() {}
    std::vector<MarcaDeMapa> marcas() const { return {}; }

  private:
    Jogo& jogo_;
};
