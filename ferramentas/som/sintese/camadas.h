// A layer is what every sound that is no note is made of: a breath of noise, a gliding tone, a struck thing,
// a throat. One line of efeitos.txt or of a drum is one layer.
#pragma once

#include <string>
#include <vector>

#include "ferramentas/base/sorteio.h"
#include "ferramentas/som/sintese/som.h"
#include "ferramentas/som/sintese/texto.h"

class Orquestra;

struct Camada {
    enum class Tipo { Ruido, Tom, Modos, Voz, Nota, Lencol, Partitura };

    Tipo tipo = Tipo::Ruido;
    // Shape: seconds to start, rise, hold and fall by 60 dB.
    double inicio = 0, ataque = 0.002, sustento = 0, queda = 0.2, ganho = 0.5;
    // Repeats, each a little different, so many times as loud and as high as the one before.
    int vezes = 1;
    double cada = 0.08, variacao = 0, cai = 1, sobe = 1;
    // Pitch: points through which it glides within `deslize` seconds (0: the whole length).
    std::vector<double> frequencia{440};
    double deslize = 0, q = 1;
    bool passa_baixa = false;
    std::vector<double> harmonicos{1}, vibrato, fm, tremor;
    std::vector<double> razoes;                  // of a struck thing
    double abafa = 0.7;                          // how much sooner its high tones die
    std::vector<std::vector<double>> formantes;  // of a throat
    double aspereza = 0.3, ar = 0.2;
    std::string nome;  // instrument, or score
    double tecla = 69, forca = 0.7;
    // A sheet of noise for weather: tilt of its colour, and swells of so many turns in a loop.
    double rosa = 0.25, ondas_db = 6;
    std::vector<double> ondas;

    double duracao() const { return ataque + sustento + queda; }
};

Camada ler_camada(const Linha& linha);

// One sound of one layer.
Mono tocar_camada(const Camada& camada, const Orquestra& orquestra, Sorteio& sorteio);
// All layers together, everything `afinacao` times as high.
Mono tocar_camadas(const std::vector<Camada>& camadas, const Orquestra& orquestra, uint64_t semente,
                   double afinacao = 1);

// White noise of level 1.
inline double chiado(Sorteio& sorteio) { return sorteio.entre(-std::numbers::sqrt3, std::numbers::sqrt3); }
