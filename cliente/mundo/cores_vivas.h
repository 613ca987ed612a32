// CoresVivas makes the colours of the world stronger: deeper greens, warmer earth, bluer water. Players
// choose how strong and in which taste.
//
//   CoresVivas::aplicar(jogo);                       // as the table `game` says
//   CoresVivas::aplicar(jogo, "suave", 0.6);         // as the player says: replaces what was there
#pragma once

#include <string>
#include <string_view>

#include "motor/arquivos/imagem.h"
#include "motor/palco/visual.h"
#include "motor/valores/valor.h"

class CoresVivas {
  public:
    // A taste: how much greens, earth and water are saturated, how light greens are, and how their lightness
    // and hue spread.
    struct Preset {
        double verde = 2, fundo = 0.31, contraste = 1.2, luz = 1.35, terra = 1.4, agua = 1.45, tom = 10;
        static Preset de(const Valor& v);
    };

    // The layer that it laid over the world, a child of `no` named "CoresVivas"; null when it is off.
    static Visual* aplicar(No& no, std::string_view tom = "", double intensidade = -1);
    static Valor presets();  // by name
    static Cor regra(const Preset& p, Cor c);
    // What becomes of every colour: 32 slices of 32 × 32, one a blue level, red across and green down.
    static Imagem tabela(const Preset& p);
};
