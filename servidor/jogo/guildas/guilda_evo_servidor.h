// Still to be built; until then it changes nothing and forbids nothing.
//
// GuildaEvoServidor grows guilds: levels, contribution, talents, orders, banner and shop.
#pragma once

#include <string>

#include "servidor/rede/conexao.h"

class Servidor;

class GuildaEvoServidor {
  public:
    explicit GuildaEvoServidor(Servidor& s) : s_(s) {}

    void evento(int64_t /*id*/, const Valor& /*d*/) {}
    int vagas(int64_t /*guilda*/) { return 20; }
    int bau_espacos(int64_t /*guilda*/) { return 20; }
    std::string cor(int64_t /*guilda*/) { return {}; }                 // of its name
    Valor info(int64_t /*guilda*/, int64_t /*id*/ = 0) { return {}; }  // for the window, with his own part
    // writes his bonuses anew; pushes them when changed
    void aplicar(int64_t /*id*/, bool /*sempre*/ = false) {}
    bool lider_inativo(int64_t /*guilda*/) { return {}; }  // true: the leadership has passed on this moment

  private:
    Servidor& s_;
};
