// A cast lets the hits of a hero be larger for a while. Both halves reckon that alike: the server believes no
// more, and the client cuts its hits there, so that nothing is refused.
#pragma once

#include <string>
#include <vector>

#include "motor/valores/valor.h"

struct JanelaDeDano {
    Valor sk;  // whose damage: its own, or that of a skill that a talent does as well
    double dura_ms = 0, max = 0;
};

// `st` is what `RegrasCombate::status` made of `ch`; whoever has none leaves it out.
std::vector<JanelaDeDano> janelas_de_dano(const Valor& ch, const Valor& sk, const Valor& st = {});

// Of the basic attack, for which no skill is needed.
double maior_golpe_basico(const Valor& ch, const Valor& st = {});
