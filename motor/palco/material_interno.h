// What a Material is made of. Only the stage's own sources include this.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "motor/palco/material.h"

struct ReceitaDeMaterial {
    std::string_view nome, fonte;
    std::vector<std::pair<std::string_view, std::vector<float>>> padroes;
    std::vector<std::string_view> suaves;  // textures that are always smoothed
};
const ReceitaDeMaterial* receita_de_material(std::string_view nome);  // null when unknown

struct Material::Dados {
    const ReceitaDeMaterial* receita = nullptr;
    std::map<std::string, std::vector<float>, std::less<>> numeros;
    std::map<std::string, Textura, std::less<>> texturas;
    // It asks where on the picture it is: pictures then cannot share a draw call.
    bool usa_lugar = false;
};
