// A cast lets the hits of a hero be larger for a while. Both halves reckon that alike: the server believes no
// more, and the client cuts its hits there, so that nothing is refused.
#pragma once

#include <string>
#include <vector>

#include "comum/ajustes.h"
#include "motor/valores/valor.h"

// So many times what it deals by itself may a hit be, and so long after its cast (`game.habilidadesServidor`).
struct FolgaDosGolpes {
    double hab = 8, basico = 1.6, janela_ms = 30000;
    void campos(auto&& f) { f("folgaHab", hab), f("folgaBasico", basico), f("janelaDanoMs", janela_ms); }
    static const FolgaDosGolpes& agora() { return ajustes<FolgaDosGolpes>("game", "habilidadesServidor"); }
};

struct JanelaDeDano {
    Valor sk;  // whose damage: its own, or that of a skill that a talent does as well
    double dura_ms = 0, max = 0;
};

// `st` is what `RegrasCombate::status` made of `ch`; whoever has none leaves it out.
std::vector<JanelaDeDano> janelas_de_dano(const Valor& ch, const Valor& sk, const Valor& st = {});

// What the basic attack may deal, for which no skill is needed.
struct GolpeComum {
    static constexpr double VALE_MS = 2000;  // so long both halves keep it before they reckon anew
    double max = 0;
    // Some gather strength for one blow that is larger, in so many ms.
    double carregado = 0, cada_ms = 0;
};
GolpeComum golpe_comum(const Valor& ch, const Valor& st = {});
