// Presenca is a character as the others in the world see it: where it stands and how it looks.
//
//   const Presenca& p = cx->estado<Presenca>();
//   if (p.pos && p.pos->no_mundo()) …                // in the world, and there in the open one
#pragma once

#include <optional>
#include <string>

#include "servidor/mundo/posicao.h"

struct Presenca {
    std::optional<Posicao> pos;  // nothing out of the world; MundoServidor alone writes it
    std::string skin, titulo;    // the figure that he wears, "" for that of his class; as he chose

    // Each written by the module whose matter it is. After a change of the texts: MundoServidor::anunciar.
    std::string guilda, guilda_nome, guilda_cor;  // `guilda` is the short name before the character's own
    std::string cor;                              // of its name, for what it did to others
    double vida_pct = 100, mana_pct = 100;        // 0 life: it lies dead
    double furtivo_ate = 0;                       // unseen until then, in game time

    void campos(auto&& f) {
        f("pos", pos), f("skin", skin), f("titulo", titulo), f("guilda", guilda);
        f("guildaNome", guilda_nome), f("guildaCor", guilda_cor), f("cor", cor), f("vidaPct", vida_pct);
        f("manaPct", mana_pct), f("furtivoAte", furtivo_ate);
    }
};
