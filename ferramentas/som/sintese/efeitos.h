// The effects of the game: what is heard when something happens. One entry of efeitos.txt is one sound with
// its layers; it is made in several takes, so that a sound that is heard often is never twice the same.
#pragma once

#include <string>
#include <vector>

#include "ferramentas/som/sintese/camadas.h"
#include "ferramentas/som/sintese/partitura.h"

struct Efeito {
    std::string id, grupo, nome, onde;
    Lugar lugar;
    int tomadas = 1;
    double tom = 0;  // pitch spread when it is played
    double lufs = -25;
    double sala = 0, cauda = 0.8;
    double fim = 0;   // seconds of a score that are kept
    double laco = 0;  // seconds of a weather loop
    std::vector<Camada> camadas;

    bool eh_laco() const { return laco > 0; }
    bool eh_musica() const { return camadas.front().tipo == Camada::Tipo::Partitura; }
};

std::vector<Efeito> ler_efeitos(const std::string& arquivo, const Orquestra& orquestra);

struct Gravado {
    Estereo som;
    bool mono = true;  // both ears hear the same
};
// `cue` is the score that a musical notice plays, else null.
Gravado gravar_efeito(const Efeito& efeito, int tomada, const Orquestra& orquestra, const Partitura* toque);
