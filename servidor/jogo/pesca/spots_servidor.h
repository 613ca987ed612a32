// Still to be built; until then it changes nothing and forbids nothing.
//
// SpotsServidor moves the schools of fish: they open, empty and go elsewhere.
#pragma once

#include <string>

#include "servidor/rede/conexao.h"

class Servidor;

class SpotsServidor {
  public:
    explicit SpotsServidor(Servidor& s) : s_(s) {}

    bool aberto(const std::string& /*spot*/) { return {}; }

    void entrou(const Conexao::Ref& /*cx*/) {}
    void tick() {}  // each ten seconds

  private:
    Servidor& s_;
};
