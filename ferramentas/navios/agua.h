// What happens on the water round ships and fishers: schools of fish, leaps, the float, cannonballs that hit
// planks or waves, and what floats after a ship went down. Each is one sheet, its pictures side by side; the
// file assets_catalog.json here names them for the game.
#pragma once

#include <span>
#include <string_view>

#include "motor/arquivos/imagem.h"

struct EfeitoDeAgua {
    std::string_view nome;
    int quadros, largura, altura;  // art pixels
    void (*pintar)(Imagem& p, int quadro);
};

std::span<const EfeitoDeAgua> efeitos_de_agua();
Imagem folha_de(const EfeitoDeAgua& efeito);
