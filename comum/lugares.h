// Lugares is where things of the open world are: people, towns, farm land, villages and regions. Read once;
// both halves ask it.
//
//   for (const Valor& npc : Lugares::npcs().elementos()) …          // x and y in pixels
//   const std::string onde = Lugares::nome_da_regiao(id);
#pragma once

#include <string>
#include <string_view>
#include <utility>

#include "motor/valores/valor.h"

struct Lugares {
    static Valor npcs();                       // {id, x, y in pixels, nome, shop, quest, teleporte, region}
    static Valor cidades();                    // {id, name, x, y, area in tiles}
    static Valor areas();                      // of farms; none when they are switched off
    static Valor pesca();                      // fishing villages: {x, y, w, h} in tiles
    static Valor vilas();                      // by id
    static Valor regiao(std::string_view id);  // of the table `regions`; null
    static std::string nome_da_regiao(std::string_view id);
    static std::pair<double, double> faixa(const Valor& regiao);  // levels of its monsters
    static std::string nome_do_npc(const Valor& npc);
    static std::string cidade_perto(double x, double y);  // the town nearest to that point in pixels; its id
    static bool perto_de_vila(double tx, double ty, double folga);  // less than so many tiles beyond its rim
    // Where somebody wakes who fell at that point in pixels: [x, y] in tiles. The nearest town, but one whose
    // monsters are too strong for him counts as farther away. Null without any.
    static Valor vila_para_acordar(double x, double y, double nivel);
};
