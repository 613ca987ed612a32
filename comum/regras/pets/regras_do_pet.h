// What the table `game.petsGuilda` says of all pets of a guild. A kind of its own may say otherwise:
// `PetDaGuilda::especie`.
#pragma once

#include "comum/ajustes.h"

struct RegrasDoPet {
    static constexpr double ESCALA_MAX = 2;  // of what others see of any companion

    double minutos = 30, vida = 0.4, defesa = 0.5;  // shares of its owner's
    double vel = 4.4, alcance = 1.2;                // tiles
    double aparece_ms = 600;                        // before it does anything
    double cada_ms = 1400, dano = 0.1, conta_s = 60, pulso_s = 12;

    // Now and then a monster that it strikes turns to it.
    struct Revide {
        double chance = 0, raio = 1.5, ms = 1500;
        void campos(auto&& f) { f("chance", chance), f.ou("raioM", raio), f.ou("ms", ms); }
    } revide;

    // On a test server its life comes back in peace: a share of it a second.
    struct Cura {
        double depois_ms = 5000, por_segundo = 0.02;
        void campos(auto&& f) { f.ou("foraDeLutaMs", depois_ms), f.ou("pctPorS", por_segundo); }
    } cura;

    void campos(auto&& f) {
        f.ou("duracaoMin", minutos), f.ou("vidaFrac", vida), f.ou("defFrac", defesa);
        f.ou("apareceMs", aparece_ms), f.ou("velM", vel), f.ou("alcanceM", alcance), f.ou("cadMs", cada_ms), f("danoFrac", dano);
        f.ou("bonusChatS", conta_s), f.ou("bonusPulsoS", pulso_s), f("revide", revide), f("regen", cura);
    }
    static const RegrasDoPet& agora() { return ajustes<RegrasDoPet>("game", "petsGuilda"); }
};
