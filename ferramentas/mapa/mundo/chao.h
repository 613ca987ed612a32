// The ground of the world: which ground lies on each corner of the tiles, and the roads over it.
#pragma once

#include "ferramentas/mapa/mundo/cenario.h"

// Place of a ground in arte::chaos().
uint8_t indice_do_chao(std::string_view nome);

// The ground that a region's land shows, before beaches, woods and banks.
std::string_view chao_da_regiao(const Regiao& regiao);
// The ground whose cliffs stand in a region: not every ground has its own.
std::string_view chao_da_falesia(const Regiao& regiao);
// What kind of country it is to plants and people: red rock is desert.
std::string_view terra_da_regiao(const Regiao& regiao);
// The plants and stones of a region.
const arte::Flora& flora_da_regiao(const Regiao& regiao);
// The people whose houses and paving a region shows.
std::string_view cultura_da_regiao(const Regiao& regiao);
// What a way is made of where it runs over a ground.
Via calcada_do_povo(std::string_view cultura);  // what they pave their squares with
Via via_do_chao(std::string_view chao);

void assentar_chao(Cenario& cenario);
void abrir_estradas(Cenario& cenario);
// Last step, when woods and clearings have laid their patches: no specks, one ground alone at every shore, and no
// road that looks like the ground it runs over.
void arrematar_chao(Cenario& cenario);
