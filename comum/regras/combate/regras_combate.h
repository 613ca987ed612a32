// RegrasCombate is what both halves reckon alike about growing and fighting, so that the server can check
// what the player's game foresaw. Here: experience and levels, and what a character is worth with all that it
// wears.
//
// `game.levelCap` is the last ordinary level. Beyond it (`game.nivelAlem`) each level costs a multiple of the
// last.
#pragma once

#include <string_view>

#include "motor/valores/valor.h"

class RegrasCombate {
  public:
    static double xp_nivel(double nivel);  // experience needed to pass that level
    static double nivel_max();
    static double nivel_status(double nivel);  // how far the stats have grown: 0 at level 1, 1 at level 60
    // The experience of a whole life and back. Exact only while it fits a real: to compare two states of one
    // character, or to add to it, use `xp_entre` and `somar_xp`.
    static double xp_total(const Valor& nivel, const Valor& xp);
    static Valor de_total(double total);  // {level, xp}
    // From one state to the other; below 0 when the second is the lower one.
    static double xp_entre(double nivel_a, double xp_a, double nivel_b, double xp_b);
    // Gives the levels gained. A level lock (`nivelTrava`) stops one point short of the next level.
    static int somar_xp(const Valor& ch, double quanto);

    struct FatorClasse {
        double dano = 1, vida = 1, def_monstro = 1, dano_monstro = 1;
    };
    static FatorClasse f_classe(std::string_view classe, double nivel);

    // What the chosen title adds: a stat map, or null when it adds nothing or was not earned.
    static Valor titulo_bonus(const Valor& ch, const Valor& conquistas);
    // Life, attack and all else that the character has at that moment of game time, with its class (`cls`)
    // and specialization (`spec`). The record belongs to the caller, those two to the tables. Null without
    // any class.
    static Valor status(const Valor& ch, double agora);

    static double mana_por_dano_pct(const Valor& valor);  // share of the damage dealt that comes back as mana
    static double mana_por_dano(const Valor& valor, double dano);
    static double custo_mana_pct(const Valor& habilidade);  // percent of the full mana, one decimal
};
