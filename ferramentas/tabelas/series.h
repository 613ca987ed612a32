// Series write many alike entries of the game's tables as one: ten swords, one a level band, are one line.
//
// The table of series (dados/_series.json) lists the members of each series and what is said of them, either
// member by member or, for curves, word by word (null: nothing is said):
//
//   "N": {"membros": ["01", "07"], "metal": ["Cobre", "Estanho"], "arma": [6, 11], "antes": [null, "01"]}
//   "PECA": {"ELMO": {"slot": "cabeca"}, "BOTAS": {"slot": "botas"}}
//
// An entry that names a series in its key, or a list's record that names one in its `id`, stands for one
// entry a member:
//
//   "ITM_ESPADA_N<N>": {"name": "Espada de <metal>", "stats": {"atq": "=arma*1.2"}, "melhora?":
//   "ITM_ESPADA_N<antes>"}
//
// Inside it, <word> is what the member says; a text that is nothing else takes the word's own type; "="
// reckons a product and rounds it, "~" keeps its fraction. Where a member lacks a word, the whole entry is
// left out for it, or, when its key ends in "?", only that key; <word?> is nothing then. A word that no member
// has is a mistake and throws std::runtime_error.
//
// A record {"como": "SKL_01", "unlockLevel": 3} is the one with that `id` in the same table, but for what it
// says itself. A list of that name is a key like any other.
//
// Anywhere in a table, a text with a range of numbers is a list: "FX_CORTE_[01-08]_v01" names eight pictures.
#pragma once

#include "motor/valores/valor.h"

Valor abrir_series(const Valor& tabela, const Valor& series);
