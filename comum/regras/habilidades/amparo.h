// Amparo is what a hero's skills do for his own life: heals, shields, and what they take off blows. His game plays it,
// the server believes so much of it. Whoever makes a skill, a talent or a passive protect changes its row in amparo.cpp;
// its numbers are those of the record. What goes beyond the rows is refused, and noted as "seguranca:cura".
#pragma once

#include <span>
#include <string_view>

#include "motor/valores/valor.h"

struct Amparo {
    double vida = 0;         // of his full life: what it heals, or keeps from harm
    double fica = 0;         // the same of shields that stay until they are used up
    double reduz = 0;        // the share that it takes off each blow, …
    double bebe = 0;         // … and that of all his blows which comes back to him as life, …
    double dura_ms = 0;      // … as long as this lasts
    double regenera_ms = 0;  // so long runs "Regeneração"; there is only one at a time
    double por_carga = 0;    // of his full life, for each charge that it lets go
    double preco = 0;        // so much of it he pays at least
};
// One cast, with its talents. `st` is what `RegrasCombate::status` made of `ch`.
Amparo ampara_um_uso(const Valor& ch, const Valor& sk, const Valor& st);

// His passives, and what his skills do without a cast.
struct AmparoConstante {
    static constexpr double REGENERA = 0.00002;  // "Regeneração", each ms
    double vida_ms = 0, cabe = 0;                // of his full life: each ms, and how much of it may gather
    double reduz = 0;                            // the share that they take off each blow, …
    double dor = 0;         // … when hardly any of his life is left, and less before …
    double por_carga = 0;   // … and for each charge that he has gathered by blocking, …
    double carrega_ms = 0;  // … or in time as well, once in so long
    double queda = 0;       // of his full life, for each monster that he fells
    double regenera_ms = 0;
};
AmparoConstante ampara_sempre(const Valor& ch, const Valor& st);

// A buff that only one skill gives, and for how long after its cast; without a skill where many do.
struct Dadiva {
    std::string_view buff, skill = {};
    double ms = 20000;
    bool cresce = false;  // his life is larger meanwhile
};
std::span<const Dadiva> dadivas();
Dadiva dadiva(std::string_view buff);
