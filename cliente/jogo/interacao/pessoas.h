// Pessoas is how somebody of the map, or a door, is offered: the words on the button and the icon of the
// bubble. `n` is the map's entry of him: {cid, label, shop, quest, door, teleporte}.
#pragma once

#include <string>

#include "motor/valores/valor.h"

class Jogo;

struct Pessoas {
    static std::string nome(const Valor& n);     // as it stands over his head
    static std::string oficio(const Valor& n);   // "banco", "cozinha", "correio", "maquina" or ""
    static std::string convite(const Valor& n);  // "Falar com Juvina (F)"
    static std::string icone(const Jogo& jogo, const Valor& n);
    static bool tem_missao(const Jogo& jogo, const Valor& n);  // to give, or to take back
    // There to be looked at: also a letter box that nobody empties yet.
    static bool so_enfeita(const Valor& n);
    // Chests, cauldrons, letter boxes: they open without a word.
    static bool eh_balcao(const Valor& n);
};
