// The words of a written tune: scale steps, rests, bar lines and quoted motifs (see README.md).
#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "ferramentas/som/sintese/texto.h"

// Seven steps of a scale over a keynote, in semitones.
struct Escala {
    int tonica = 0;
    std::array<int, 7> graus{};

    // Any step, also beyond the octave: -1 is the seventh below.
    int altura(int passo) const;
};

struct Escrito {
    enum class Tipo { Nota, Pausa, Compasso } tipo = Tipo::Nota;
    int passo = 0, alteracao = 0;  // steps above the keynote; sharps up, flats down
    double tempos = 0;             // 0: as long as the one before
    double acento = 1;
};

struct Acorde {
    double inicio = 0, dura = 0;  // in beats
    int baixo = 0, raiz = 0;      // pitch classes
    std::vector<int> notas;
};

Escala ler_escala(const std::string& texto, const Lugar& lugar);

// Motifs by name, each made of notes and of motifs named before it.
using Motivos = std::map<std::string, std::vector<Escrito>>;
Motivos ler_motivos(const std::string& arquivo);

std::vector<Escrito> ler_melodia(const std::string& texto, const Motivos& motivos, const Lugar& lugar);
// Chords share their bar evenly.
std::vector<Acorde> ler_acordes(const std::string& texto, const Escala& escala, double compasso,
                                const Lugar& lugar);
