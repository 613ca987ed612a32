// Estradas is the net of ways through the world: main roads from town to town and to the ports, footpaths to
// farms and landmarks, and the bridges where they cross a river. The quest guide walks the same lines that
// are drawn.
#pragma once

#include <string>
#include <vector>

#include "ferramentas/mapa/mundo/plano.h"
#include "ferramentas/mapa/mundo/terreno.h"

struct Estrada {
    std::string a, b;  // town at the first and last point, "rede" where it joins another road, "" for an end
    std::vector<Ponto> pontos;
    bool trilha = false;  // a footpath
};

struct PonteDeRio {
    int x = 0, y = 0, w = 0, h = 0;  // its walkable tiles
    bool deitada = false;            // runs west to east
};

struct Estradas {
    std::vector<Estrada> todas;
    std::vector<PonteDeRio> pontes;
    std::vector<std::string> faltas;  // ways that could not be laid
};

// The street level of every town: its main street runs this many tiles south of the town point.
constexpr int RUA_DA_VILA = 6;

Estradas tracar_estradas(const Plano& plano, const Terreno& terreno);
