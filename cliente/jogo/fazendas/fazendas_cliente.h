// Still to be built; until then it changes nothing and forbids nothing.
//
// FazendasCliente is every farm of the world, and the hero's work on them.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/mapa/marcas.h"
#include "motor/palco/no.h"
#include "motor/valores/valor.h"

class Jogo;

class Coluna;
class JanelasHud;

class FazendasCliente : public No {
  public:
    explicit FazendasCliente(Jogo& jogo) : jogo_(jogo) {}

    const std::vector<Valor>& todas() const { return todas_; }
    bool minha(const Valor& /*h*/) const { return {}; }
    bool pode(const Valor& /*h*/) const { return {}; }  // owner, friend, guild
    std::optional<Vec2> espantalho_pos(const Valor& /*h*/) const { return {}; }
    Valor espantalho_perto(double /*tiles*/ = 1.7) const { return {}; }
    struct Acao {
        std::string tipo, texto;
        std::optional<Vec2> onde;
        Valor alvo;
    };
    std::optional<Acao> acao() const { return {}; }  // the most useful thing at hand
    void fazer(const Acao& /*a*/) {}
    // A press on something that is ripe, on an animal, on a plot; false: there is none.
    bool tocar(Vec2 /*mundo*/, Vec2 /*tela*/) { return {}; }
    void janela(const std::string& /*fazenda*/) {}
    void semear(std::string /*item*/) {}
    void soltar_animal(std::string /*item*/) {}
    void alimentar_perto(std::string /*item*/) {}
    void encher_balde() {}
    void listar_leiloes(JanelasHud& /*janelas*/, Coluna& /*em*/, const std::string& /*janela*/) {}
    // where on the own farms that is done
    std::optional<MarcaDeMapa> onde(std::string_view /*acao*/) const { return {}; }

  private:
    Jogo& jogo_;
    std::vector<Valor> todas_;
};
