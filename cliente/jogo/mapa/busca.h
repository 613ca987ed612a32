// What can be looked for on the map of the world, and where it is found.
//
//   for (const OpcaoDeBusca& o : opcoes_da_busca("mining")) …         // {"Cobre", "Cobre (Nv 1)"}
//   const Achados a = procurar({.tipo = "mining", .item = "Cobre"});
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/mapa/mapa_mundo.h"
#include "cliente/jogo/mapa/marcas.h"

struct OpcaoDeBusca {
    std::string id, texto;
};
const std::vector<OpcaoDeBusca>& tipos_de_busca();
std::vector<OpcaoDeBusca> opcoes_da_busca(std::string_view tipo);

struct Achados {
    struct Regiao {
        std::string id, o_que;
    };
    struct Cardume {
        Vec2 tile;
        std::string texto;
    };
    std::vector<Regiao> regioes;
    std::vector<Cardume> cardumes;
    std::vector<Ret> areas;  // of farm land, in tiles
    std::vector<marcas::Pessoa> pessoas;
    std::string resumo;  // one sentence for the player; "" when nothing is looked for
};
Achados procurar(const BuscaNoMapa& busca);
