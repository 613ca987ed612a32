// MigrarHtml brings a database up to date that was filled by the earlier version of the game, the one for
// browsers: its map had half the scale and its money was worth a hundredth. It runs at every start, before
// any module reads the database; each repair leaves a mark there and is never done twice.
#pragma once

#include <functional>

#include "motor/valores/valor.h"

class Banco;

class MigrarHtml {
  public:
    static void tudo(Banco& banco);

    // Was this file made by the earlier server?
    static bool do_html(Banco& banco);

    // What is to be done once in such a file, all of it or nothing: `f` returns false when it could not.
    static void uma_vez(Banco& banco, const char* nome, const std::function<bool()>& f);

    // Tables that its administrator edited are those of another game: they stay, but nobody reads them. False when
    // that could not be written.
    static bool tabelas(Banco& banco);
    // Nor are its seasons, "t1", "t2" and so on, those of today.
    static void temporadas(Banco& banco);
    // Positions on the small map can only be carried over by the earlier server: says so until that is done.
    static void mapa2x(Banco& banco);
    // Beginners of Rerez who still stand in a village that is gone come to the town where their side begins.
    // Gives {vistos, movidos}, or null when there was nothing to do.
    static Valor vila_rerez(Banco& banco);
    // All money divided: in bags, banks, auctions, farm sales and letters. Gives what was counted, or null.
    static Valor economia(Banco& banco, int divisor = 100);
};
