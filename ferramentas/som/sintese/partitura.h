// A score: a head, its voices, its parts, and the order in which the parts are played. Reading it also works
// out who plays what, when and how strongly. Texts in partituras/, notation in README.md.
#pragma once

#include <string>
#include <vector>

#include "ferramentas/som/sintese/figura.h"
#include "ferramentas/som/sintese/notacao.h"
#include "ferramentas/som/sintese/orquestra.h"

struct Evento {
    double segundo = 0, dura = 0;
    int tecla = 0;
    char batida = 0;
    double forca = 0.8;
};

struct Voz {
    std::string nome, instrumento;
    double nivel = 0;  // dB against a full tune
    double lado = 0;   // -1 left … 1 right
    double eco = 1;    // share that goes into the room
    std::optional<double> oitava;
    std::vector<Evento> eventos;
};

// A written tune as it stands in one part, for whoever looks at the craft of it.
struct Melodia {
    std::string onde;  // part and voice
    std::vector<Toque> notas;
    std::vector<Acorde> acordes;
    double compasso = 4;
};

struct Partitura {
    std::string id, nome, onde;
    std::vector<std::string> segue;  // pieces that follow in the same track
    double lufs = -16, sala = 0.25, cauda = 1.9;
    std::vector<Voz> vozes;
    std::vector<Melodia> melodias;
    double segundos = 0;  // until the last bar ends
    double fim = 3.2;     // so long it rings on
};

// Throws ErroDeTexto at the first line that cannot be played.
Partitura ler_partitura(const std::string& arquivo, const Motivos& motivos, const Orquestra& orquestra);
