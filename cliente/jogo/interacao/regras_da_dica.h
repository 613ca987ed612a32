// How things to do are offered in the world under fingers (`game.interacaoDica`).
#pragma once

#include "comum/ajustes.h"

struct RegrasDaDica {
    bool ativo = true;
    size_t maximo = 4;            // people at once
    double raio = 19, acima = 6;  // of a bubble, and its gap to what it marks
    double porta_acima = 0;       // from a door's point to the bubble's middle; 0: above its name
    Valor icones;                 // other icons than the usual: {"porta": "🚪"}

    void campos(auto&& f) {
        f("ativo", ativo), f.ou("maximo", maximo), f.ou("raioPx", raio), f.ou("acimaPx", acima);
        f("portaAcimaPx", porta_acima), f("icones", icones);
    }
    static const RegrasDaDica& agora() { return ajustes<RegrasDaDica>("game", "interacaoDica"); }
};
