// LutaDeChefe is one fight with one boss: what life is left, and who has taken part in it.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "motor/valores/valor.h"

struct LutaDeChefe {
    // What one character has done. Times are game time; 0: never.
    struct Parte {
        int64_t id = 0;
        std::string nome, rede;  // from where he came
        double dano = 0, cura = 0;
        double tocou = 0, bateu = 0, curou = 0;  // when last
        const char* fora = nullptr;              // nothing is due to him: he came too late, or stood by
    };

    std::string chefe, mapa;
    Valor tipo;  // its record as fights know it
    double hp = 0, max = 0, base = 0, ataque = 0;
    std::vector<Parte> partes;  // in the order in which they came
    double tocada = 0;          // when last, by anybody
    bool fim = false;
    double fim_em = 0;
    int64_t rodada = 0;  // of the dark dungeon

    double avisada_em = 0;
    bool avisar = false;  // its life has changed, and nobody has been told yet
};
using LutaRef = std::shared_ptr<LutaDeChefe>;
