// How bodies make room for each other (`game.colisao`): the server's monsters and the players' games go by
// the same radii.
#pragma once

#include <algorithm>
#include <string_view>

#include "comum/ajustes.h"

// Pairs the keys of the table with the fields through `campos`, whose visitor gets each field by
// reference, and turns a monster's width or a boat's type into a radius. `barcos` stays a raw
// table, since its keys are boat types that are looked up only when asked.
struct RegrasColisao {
    bool ativo = true, antecipar = true, jogadores = true;
    bool monstros = true, monstros_solidos = true, monstros_entre_si = true;
    double personagem = 10, veiculo = 16, monstro_min = 10, monstro_max = 40, monstro_fator = 0.45;
    double vel_separar = 60, ganho = 4, empurrao_max = 140;
    Valor barcos;

    void campos(auto&& f) {
        f("ativo", ativo), f("antecipar", antecipar), f("jogadores", jogadores);
        f("monstros", monstros), f("monstrosSolidos", monstros_solidos);
        f("monstrosEntreSi", monstros_entre_si);
        f("raioPersonagem", personagem), f("raioVeiculo", veiculo), f("raioBarco", barcos);
        f("raioMonstroMin", monstro_min), f("raioMonstroMax", monstro_max);
        f("raioMonstroFator", monstro_fator);
        f("velSeparar", vel_separar), f("ganho", ganho), f("empurraoMax", empurrao_max);
    }

    // With the defaults a width of 60 gives 27, while 10 is raised to 10 from 4.5 and 100 is cut
    // to 40 from 45. The minimum is applied last, so it wins if the two bounds ever cross.
    double monstro(double largura) const {
        return std::max(monstro_min, std::min(monstro_max, largura * monstro_fator));
    }
    // The boat's own entry comes first, then "padrao", then 40.
    double barco(std::string_view tipo) const { return barcos[tipo].real(barcos["padrao"].real(40)); }
    static const RegrasColisao& agora() { return ajustes<RegrasColisao>("game", "colisao"); }
};
