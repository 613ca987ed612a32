// Still to be built; until then it changes nothing and forbids nothing.
//
// BarcoCliente is the hero's own ship.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "motor/palco/geometria.h"
#include "motor/palco/no.h"
#include "motor/valores/valor.h"

class Jogo;

class BarcoCliente : public No {
  public:
    explicit BarcoCliente(Jogo& jogo) : jogo_(jogo) {}

    bool dentro = false;  // he stands at its point then: `jogador->posicao` is enough
    bool perto() const { return {}; }
    void entrar() {}
    bool sair() { return {}; }        // ashore; false: no ground near
    void largar() {}                  // off it, wherever it floats
    void voltar_a(Vec2 /*ponto*/) {}  // it comes there, and he boards
    void invocar(std::string /*item*/) {}
    void retirar() {}                   // from aboard: ashore first, or it refuses
    Valor navio() const { return {}; }  // the one that floats, with all its gear; null
    std::optional<Vec2> onde() const { return {}; }
    double extra() const { return {}; }  // half its hull in px: added to every reach to it
    void criar_em(Vec2 /*ponto*/, std::string /*item*/) {}
    std::string reparar(std::string /*item*/) { return {}; }
    bool porao_perto() const { return {}; }
    bool peixe_perto() const { return {}; }
    std::string porao_guardar(int /*lugar*/) { return {}; }
    std::string peixe_guardar(int /*lugar*/) { return {}; }
    double peixe_cap() const { return {}; }
    double porao_livre() const { return {}; }
    void posto(std::string /*qual*/) {}      // "leme", "canhao", "radar", "conves"
    void mirar() {}                          // the crew too
    bool largar_mira() { return {}; }        // false: nobody was aiming
    Valor estado_pos() const { return {}; }  // for the presence

  private:
    Jogo& jogo_;
};
