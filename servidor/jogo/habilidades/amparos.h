// Amparos are what still keeps a hero alive: heals and shields that a cast, a passive or a friend has paid for, and
// what his skills take off each blow. His game says what became of a blow; so much of that is believed. All of it is
// reckoned in shares of his full life.
//
//   amparos.abrir(cx, ampara_um_uso(ch, sk, st));       // he has cast it
//   const double falta = amparos.pagar(cx, 0.2);        // his game says that it healed a fifth
//
// What each skill is worth stands in its record: comum/regras/habilidades/amparo.h.
#pragma once

#include <algorithm>
#include <vector>

#include "comum/regras/habilidades/amparo.h"
#include "servidor/rede/conexao.h"

class Amparos {
  public:
    void abrir(const Conexao::Ref& cx, const Amparo& a);
    void regenerar(double ms);
    void emprestar(double vida, double ms);  // a shield or a heal of somebody else's
    void bateu(double vida, double falta);   // some skills drink of it, up to what he lacks of his life, …
    void bloqueou() { carregar(1); }         // … some heroes gather charges when they block, …
    void derrubou(const Conexao::Ref& cx);   // … and some live on monsters that fall
    // His game says that he lost so much by himself: it may be the price of a cast.
    void perdeu(double vida) { deve_ = std::max(0.0, deve_ - vida); }

    // The share of a blow that his skills leave of it; `perdida`: so much of his life is gone.
    double resta(const Conexao::Ref& cx, double perdida);
    // His game says that he was healed so much, or that a shield held so much off. Gives what nobody has paid for.
    double pagar(const Conexao::Ref& cx, double pede);
    double negado = 0;  // all of that

    void campos(auto&& f) { f("todos", todos_), f("folego", folego_), f("negado", negado); }

  private:
    // What a cast still does: for his life, and off each blow.
    struct Um {
        double ate = 0, vida = 0, reduz = 0, bebe = 0;
        void campos(auto&& f) { f("ate", ate), f("vida", vida), f("reduz", reduz), f("bebe", bebe); }
    };
    void juntar(double vida, double ms, double reduz = 0, double bebe = 0);
    double gastar(double falta);
    void carregar(double quantas);
    double cargas(const Conexao::Ref& cx);
    const AmparoConstante& sempre(const Conexao::Ref& cx);

    std::vector<Um> todos_;
    AmparoConstante sempre_;  // what his passives do for him, …
    Valor sempre_de_;         // … these ones
    double sempre_em_ = 0, regenera_ate_ = 0, cargas_ = 0, cargas_ate_ = 0, cargas_em_ = 0;
    double emprestado_ = 0, emprestado_em_ = 0;
    double deve_ = 0, deve_desde_ = 0;  // the life that his casts cost, and that his game keeps quiet about
    // Life that passives have brought him, and luck, and that nothing has used; below 0: as much as can be.
    double folego_ = -1, folego_em_ = 0;
};
