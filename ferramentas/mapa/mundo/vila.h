// Lays out the towns. Each is built round a square that suits its name and trade; people, size and land give
// it its own houses.
#pragma once

#include "ferramentas/mapa/mundo/cenario.h"
#include "ferramentas/mapa/mundo/cenas.h"

// `cenas` holds what people keep in their yards, `bairros` what one town has and no other.
void construir_vilas(Cenario& cenario, const std::vector<Cena>& cenas, const std::vector<Cena>& bairros,
                     const std::vector<Cena>& pracas);

// Who does which service in a town of this size, and where he stands from the town point unless the square
// has another place for him.
struct Servico {
    std::string_view loja;
    int dx, dy;
    Porte desde;              // smallest town that has it
    std::string_view predio;  // kind of house behind him, "" for an open stall
    std::string_view apetrecho = "";  // what he works with, beside him
};
const std::vector<Servico>& servicos_da_vila();
bool vila_tem(const Vila& vila, const Servico& servico);
