// Still to be built; until then it changes nothing and forbids nothing.
//
// Plantas is what grows and lives on farms, and the plants that stand in the open world.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "servidor/rede/conexao.h"

class Servidor;

struct DaFazenda {
    bool animais = false, sementes = false;
};

class Plantas {
  public:
    explicit Plantas(Servidor& s) : s_(s) {}

    // Completes `fazendaSrv`, also of a live record; true when it changed something.
    bool garantir_fazenda(const Valor& /*ficha*/, const Valor& /*nova*/, int64_t /*id*/) { return {}; }
    // That farm is gone: so are its plants and animals in this record. With `animais` one release item comes
    // back for each, with `sementes` one seed for each plant: into the bag, else the bank.
    void devolver_da_fazenda(const Valor& /*ch*/, const std::string& /*fazenda*/, DaFazenda /*o*/ = {}) {}
    // Who has plants or animals on that farm.
    std::vector<int64_t> de_quem(const std::string& /*fazenda*/) { return {}; }
    // where a pen is to be
    bool tem_planta(const Valor& /*ch*/, const std::string& /*fazenda*/, const Valor& /*quadras*/) {
        return {};
    }
    void arrancar(const Valor& /*ch*/, const std::string& /*fazenda*/, const Valor& /*quadras*/) {}

    void ao_entrar(const Conexao::Ref& /*cx*/) {}
    void tick_publicas() {}    // each second
    void limpar_publicas() {}  // each ten minutes
    void trocaram_jogadores() {}

  private:
    Servidor& s_;
};
