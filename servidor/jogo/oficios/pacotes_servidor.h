// PacotesServidor is trade between towns: a machine packs what a town grows, and whoever carries it to another is
// paid there: the farther, the better, and less where many of the same have arrived lately.
//
// What still lies in the machine stands in `pkgQueue` of the character: [{pkg, ready}].
#pragma once

#include <map>
#include <string>
#include <utility>

#include "servidor/jogo/oficios/atendimento.h"

class Servidor;

class PacotesServidor {
  public:
    explicit PacotesServidor(Servidor& s) : s_(s) {}

    Valor produzir(const Atendimento& a);
    Valor retirar(const Atendimento& a);
    Valor entregar(const Atendimento& a);
    static constexpr Servico<PacotesServidor> TIPOS[] = {
        {"npc:pacoteProduzir", &PacotesServidor::produzir, "packages"},
        {"npc:pacoteRetirar", &PacotesServidor::retirar, "packages"},
        {"npc:pacoteEntregar", &PacotesServidor::entregar, "delivery"}};

  private:
    // How much of it a town has had lately, at that time.
    struct Fartura {
        double quanto = 0, quando = 0;
    };
    using Onde = std::pair<std::string, std::string>;  // the town, the package
    double fartura(const Onde& onde) const;
    double procura(const Onde& onde) const;  // what is left of its price

    bool na_vila(const Atendimento& a, const std::string& regiao);

    Servidor& s_;
    std::map<Onde, Fartura> farturas_;
};
