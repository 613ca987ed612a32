// Entrada is the door of the world: through it a character comes in, is stored while it is there, and goes.
//
// A character is in the world on one connection at a time. Entering on a second device, or again after
// leaving in the middle of a fight, first stores and ends what was there, and reads the record only then.
#pragma once

#include <functional>
#include <string>
#include <unordered_map>

#include "motor/tempo/relogio.h"
#include "servidor/rede/conexao.h"

class Personagens;
class Presentes;
class RedeServidor;
class VivoServidor;

class Entrada {
  public:
    Entrada(RedeServidor& rede, Presentes& presentes, Personagens& pers, VivoServidor& vivo)
        : rede_(rede), presentes_(presentes), pers_(pers), vivo_(vivo) {}

    // Set in criacao.cpp; one that is missing is skipped.
    std::function<bool(double x, double y)> no_mapa;  // a place outside the map counts as no place
    std::function<void(const Conexao::Ref&)> acabar_ausencia;
    // The modules that want to know, in their order: `cx->pers` and `cx->ch` are there in both.
    std::function<void(const Conexao::Ref&, const Valor& posicao, const Valor& nascer)> ao_entrar;
    std::function<void(const Conexao::Ref&)> ao_sair;         // while others still see it …
    std::function<void(const Conexao::Ref&)> depois_de_sair;  // … and when it has left

    Valor entrar(const Conexao::Ref& cx, const Valor& m);  // "pers:entrar"
    // Called often; each time some of those in the world are stored, so that everyone's turn comes in half a
    // minute.
    void gravar_alguns();

    // The character goes; the connection keeps it for whoever still asks. Store it before.
    void sair(const Conexao::Ref& cx);
    // Stores it and takes it out; the connection is free for another one.
    void deixar(const Conexao::Ref& cx);
    // For a player who logs out: the same, or a refusal in the middle of a fight.
    Valor largar(const Conexao::Ref& cx);
    // Stores it, takes it out and closes the line: another device, a character that is no person.
    void expulsar(const Conexao::Ref& cx, int codigo, const std::string& texto);

    // The tile where characters of that side begin.
    static Valor nascer_de(const Valor& faccao);
    // What modules remember about characters that are not in the world (`DO_PERSONAGEM` in conexao.h) is kept
    // for two hours. This drops it at once: those characters are others now.
    void esquecer() { lembrancas_.clear(); }

    // Can a character come back to that place?
    bool vale(const Valor& posicao) const;

  private:
    struct Lembrado {
        Conexao::Lembrancas estados;
        Monotonico ate;
    };

    RedeServidor& rede_;
    Presentes& presentes_;
    Personagens& pers_;
    VivoServidor& vivo_;
    size_t proximo_ = 0;  // whose turn it is to be stored
    std::unordered_map<int64_t, Lembrado> lembrancas_;
};
