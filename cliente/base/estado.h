// EstadoJogo is the player's own character while the game runs: the record as the client knows it, and what
// it is worth right now.
//
//   estado().character["level"].inteiro();
//   const Valor st = estado().stats();
//   if (ch["mana"].real() < custo) …
//
// Every module reads the record and writes its own keys into it; NetJogo saves the whole of it and lays the
// server's word over it.
#pragma once

#include <string_view>

#include "motor/valores/valor.h"

class EstadoJogo {
  public:
    Valor character = dic();
    // What changed the hero's life and mana since the last report, for the life module.
    Valor vs = dic({{"golpes", lista()}, {"ign", 0.0}, {"ignM", 0.0}});

    // Takes a record into play and fills in what a new or an old one lacks. Gives the same record.
    Valor iniciar(const Valor& ch);

    // Life, attack, chances and all else, with passives, running buffs, party and ceilings. Empty without a
    // class. Worked out anew each time: ask once and keep it for the moment.
    Valor stats() const;

    double nivel() const;
    // The level by which monsters measure themselves: that of the weakest in the party.
    double nivel_ref_monstro() const;
    double kills(std::string_view nome) const;  // how many of that monster were defeated
};

EstadoJogo& estado();
inline const Valor& ficha() { return estado().character; }
