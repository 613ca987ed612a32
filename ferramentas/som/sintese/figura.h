// Accompaniment: a pattern of chord tones or drum letters that runs on over the chords of a part.
#pragma once

#include <string>
#include <vector>

#include "ferramentas/som/sintese/notacao.h"

// One sound in a part, in beats from its start.
struct Toque {
    double inicio = 0, dura = 0;
    int tecla = 0;
    char batida = 0;  // of a drum, else 0
    double acento = 1;
};

struct Figura {
    std::string texto;  // the pattern, and after "//" how the part ends
    double passo = 1;   // beats a sign
    double oitava = 4;
    bool tambor = false;
};

std::vector<Toque> tocar_figura(const Figura& figura, const std::vector<Acorde>& acordes, double tempos,
                                double compasso, const Lugar& lugar);
