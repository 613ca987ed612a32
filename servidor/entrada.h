// Entrada is the door of the world: through it a character comes in, is stored while it is there, and goes.
//
// A character is in the world on one connection at a time. Entering on a second device, or again after
// leaving in the middle of a fight, first stores and ends what was there, and reads the record only then.
#pragma once

#include <functional>
#include <string>

#include "servidor/conexao.h"

class Banco;
class Personagens;
class Presentes;
class RedeServidor;
class VivoServidor;

class Entrada {
  public:
    Entrada(Banco& banco, RedeServidor& rede, Presentes& presentes, Personagens& pers, VivoServidor& vivo);

    // Set in criacao.cpp; one that is missing is skipped.
    std::function<bool(double x, double y)> no_mapa;      // a place outside the map counts as no place
    std::function<bool(const Conexao::Ref&)> em_combate;  // then nobody changes to another character
    std::function<void(const Conexao::Ref&)> acabar_ausencia;
    // The modules that want to know, in their order: `cx->pers` and `cx->ch` are there in both.
    std::function<void(const Conexao::Ref&, const Valor& posicao, const Valor& nascer)> ao_entrar;
    std::function<void(const Conexao::Ref&)> ao_sair;

    Valor entrar(Conexao::Ref cx, Valor m);  // "pers:entrar"
    // Stores the live record with its life and position. Nothing without a character.
    bool gravar(const Conexao::Ref& cx);
    // The character goes; the connection keeps it for whoever still asks. Store it before.
    void sair(const Conexao::Ref& cx);
    // Stores it, takes it out and closes the line: another device, a character that is no person.
    void expulsar(const Conexao::Ref& cx, int codigo, const std::string& texto);

    // The tile where characters of that side begin.
    static Valor nascer_de(const Valor& faccao);

  private:
    Banco& banco_;
    RedeServidor& rede_;
    Presentes& presentes_;
    Personagens& pers_;
    VivoServidor& vivo_;
};
