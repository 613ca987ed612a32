// Draws heroes and townspeople: a recipe in a pose, seen from one of four sides.
#pragma once

#include "ferramentas/arte_figuras/desenho/pose.h"

struct Figura {
    Camada camada;
    std::vector<Centelha> centelhas;
    Lugar mao;  // corner in the middle of the main fist: missiles and spells start there

    Imagem revelar() const { return camada.revelar(centelhas); }
};

Figura desenhar_pessoa(const GuardaRoupa& roupas, const Receita& quem, Lado lado, const Pose& pose = {});
