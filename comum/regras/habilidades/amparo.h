// Amparo is what a hero's skills do for his own life: heals, shields, and what they take off blows. His game plays it,
// the server believes so much of it. What goes beyond that is refused, and noted as "seguranca:cura". `ampara` of
// `vale` tells it (vale.h):
//
//   "ampara": [{"de": "vida", "parte": "curaFrac", "vezes": 1.1, "duraMs": 3000}]
//
// So often such a share, within so long; of a passive, once in so long. With `fica` a shield stays until it is used up;
// `com` names another talent of the skill, without which it does nothing, `sem` one of any skill of his, with
// which it does nothing. A share of what, `de`:
//
//   vida      his full life                          golpe     each blow that he takes, as long as it lasts
//   cura      what the skill heals by its numbers    carga     … for each charge that he has gathered by blocking
//   dano      what this cast deals                   dor       … the more the less life he has left
//   tudo      what his blows deal as long as it      solta     his life, for each charge that it lets go
//             lasts, one by one                      preco     his life, which he pays
//   marcas    … of what he left on monsters          queda     his life, for each monster that he fells
//   pancadas  … of his plain blows alone             curas     his own heals, which grow by it
//   pets      what his companions deal               regenera  so many ms of "Regeneração"
#pragma once

#include <string>
#include <string_view>
#include <vector>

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
    std::string buff, skill = {};
    double ms = 20000;
    bool cresce = false;  // his life is larger meanwhile
    double valor = 0;     // so much it raises, when that is more than its table says
};
std::vector<Dadiva> dadivas();
Dadiva dadiva(std::string_view buff);
