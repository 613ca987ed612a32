// What a hand can hold: how it lies in the hand, and how one attacks with it.
#pragma once

#include "ferramentas/arte_figuras/desenho/camada.h"
#include "ferramentas/arte_figuras/desenho/receita.h"

enum class Lado { Baixo, Esquerda, Direita, Cima };
std::string_view nome_do_lado(Lado lado);  // "down", "left", "right", "up"

struct Empunhadura {
    std::string_view ataque;           // "swing", "stab", "cast", "throw", "shoot", "aim"
    int baixo, esquerda, cima;         // direction at rest: eighths clockwise from up, 8 = up mirrored
    int alcance_frente, alcance_lado;  // how far the fist is pushed forward

    int em_repouso(Lado lado) const;
};
const Empunhadura& empunhadura(std::string_view objeto);

// Things that give light name their light first: it colours sparks too.
bool tem_brilho(std::string_view objeto);

// The thing as a layer, with (x, y) the corner in the middle of the fist.
Camada desenhar_objeto(const GuardaRoupa& roupas, const Peca& objeto, Lugar punho, int direcao,
                       Moldura moldura = MOLDURA_COMUM);
