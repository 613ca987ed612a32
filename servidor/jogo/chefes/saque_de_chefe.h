// SaqueDeChefe is what a fallen boss leaves, and for whom. Everybody who took his part draws for himself; in
// dungeons whose table says so (`saqueDados`) all throw dice for one pile. A dungeon gives each character its
// prize once in a cycle. What finds no room in the bag waits in `saqueChefe` of the record.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "servidor/ficha/ouro_por_casa.h"
#include "servidor/jogo/chefes/luta.h"
#include "servidor/rede/conexao.h"

class Servidor;

class SaqueDeChefe {
  public:
    explicit SaqueDeChefe(Servidor& s) : s_(s) {}

    void pagar(const LutaDeChefe& l);
    void entregar(const Conexao::Ref& cx);  // what has been waiting, as far as it fits

  private:
    // Who throws dice.
    struct Jogador {
        int64_t id = 0;
        std::string nome;
        double nivel = 1;
    };
    struct Monte {
        std::map<int64_t, Valor> de;  // what each has won
        Valor registro;               // who threw what; null when nobody threw
    };
    struct Onde {
        std::string masm;     // the dungeon, also a quest's
        bool missao = false;  // which pays by itself
        int64_t ciclo = 0;
    };

    static const char* nada_para(const LutaDeChefe& l, const LutaDeChefe::Parte& p);
    // Who finds no place in `ouro` gets experience only.
    void dar(const LutaDeChefe& l, const LutaDeChefe::Parte& p, const Onde& onde, const Monte& monte,
             OuroPorCasa& ouro);
    // What one character, or all of them, get: {itens, bronze, xp}.
    Valor sortear(const LutaDeChefe& l, const Onde& onde, const Valor& ch, double nivel, bool peca = true);
    Monte repartir(const LutaDeChefe& l, const Onde& onde);
    std::string raridade(const Valor& pesos);
    void por_peca(const Valor& itens, double ate, bool so_esse, const Valor& pesos, const char* de);
    Valor ficha(int64_t id) const;
    void avisar(int64_t id, const Valor& d);

    Servidor& s_;
};
