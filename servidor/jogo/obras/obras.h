// Still to be built; until then it changes nothing and forbids nothing.
//
// Obras leads from a scroll and materials to a farm or a boat; and teaches vehicles.
#pragma once

#include <string>
#include <vector>

#include "servidor/jogo/obras/garagem.h"
#include "servidor/rede/conexao.h"

class Servidor;

class Obras {
  public:
    explicit Obras(Servidor& s) : garagem(s), s_(s) {}

    Garagem garagem;

    struct Quadrado {
        int x = 0, y = 0, n = 0;  // tiles
        std::string obra;
    };
    std::vector<Quadrado> todas() { return {}; }  // of all works, also of players who are away
    // the scroll that claims such a plot, or ""
    std::string pergaminho_de(const std::string& /*tipo*/) { return {}; }
    void devolver_pergaminho(const Valor& /*ch*/, const std::string& /*tipo*/) {}
    Valor treino_de(int /*x*/, int /*y*/, int /*n*/) { return {}; }  // training ground of a quest there
    bool treino_ativo(const Valor& /*ch*/, const Valor& /*area*/) { return {}; }
    // its work is gone; gives the scroll that began it, or ""
    std::string esquecer_guilda(int64_t /*guilda*/) { return {}; }
    // a quest's ship; false when he has it
    bool dar_barco(const Valor& ch, const std::string& barco) { return Garagem::ganhar_barco(ch, barco); }

    void entrou(const Conexao::Ref& /*cx*/) {}
    void relogio() {}  // each minute
    void trocaram_jogadores() {}

  private:
    Servidor& s_;
};
