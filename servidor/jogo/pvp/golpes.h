// Golpes is a player's blow on another player ("pvp:golpe"). His game claims it; the server looks whether he may,
// whether he can, and rolls what it takes. The target's game then tells what was left of it, as with every blow.
#pragma once

#include <string>
#include <vector>

#include "motor/tempo/vida.h"
#include "servidor/rede/rotas.h"

class Servidor;

class Golpes {
  public:
    explicit Golpes(Servidor& s);

    Valor golpe(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<Golpes> TIPOS[] = {{"pvp:golpe", &Golpes::golpe}};

    void esquecer() { ferimentos_.clear(); }

  private:
    // A harm that goes on. Its target's game takes the life; whoever did it gets his mana here.
    struct Ferimento {
        int64_t de = 0, em = 0;  // characters
        std::string tipo;
        double dano = 0, ate = 0, proximo = 0;
    };

    double alcance(const Conexao::Ref& cx, const std::string& hab, bool de_longe);
    double conta(const Conexao::Ref& cx, const Conexao::Ref& alvo, double dano, double maximo);
    void acertar(const Conexao::Ref& de, const Conexao::Ref& em, const Valor& rolagem, const Valor& aviso);
    void ferir(const Conexao::Ref& cx, const Conexao::Ref& alvo, const Valor& efeito);
    void passo();
    void devolver(const Conexao::Ref& cx, const Conexao::Ref& alvo, double dano);

    Vida vida_;
    Servidor& s_;
    std::vector<Ferimento> ferimentos_;
};
