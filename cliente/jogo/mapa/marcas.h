// What both maps show, and how it is drawn: so that a door of a dungeon looks the same on either.
//
//   std::vector<MarcaDeMapa> MasmorrasCliente::marcas() const;      // a room wants to be seen on both
//
//   const NoMapa onde{.centro = heroi, .ppt = 2, .meio = tamanho() / 2};
//   marcas::alfinete(p, onde(marca.tile), marca.cor, marca.glifo);
//
// Which of them a map draws, and in which order, stands in minimapa.cpp and carta_marcas.cpp.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/missoes/guia_missao.h"
#include "motor/palco/geometria.h"

class Jogo;
class Pintor;

struct MarcaDeMapa {
    Vec2 tile;
    std::string nome, glifo = "M";
    Cor cor = "#b36bff";
    bool na_beira = true;  // beyond the edge of the minimap it stays at the edge
};

// The place of a tile on a map.
struct NoMapa {
    Vec2 centro;     // the tile in its middle
    double ppt = 1;  // points for a tile
    Vec2 meio;

    Vec2 operator()(Vec2 tile) const { return meio + (tile - centro) * ppt; }
    Ret operator()(const Ret& tiles) const { return {(*this)(tiles.canto()), tiles.tamanho() * ppt}; }
    Vec2 tile_em(Vec2 ponto) const { return centro + (ponto - meio) / ppt; }
};

namespace marcas {

inline constexpr Cor ESCURO = "#2a160b", GRUPO = "#6cab48", VEICULO = "#8fd0ff";

// Somebody of the map's list of people: the same in each map, read once for each build.
struct Pessoa {
    std::string id, nome, papel, regiao;  // `papel`: what he does there
    Vec2 tile;
    bool totem = false;  // carries one away: a teleporter
};
std::vector<Pessoa> pessoas();

struct Fazenda {
    Ret tiles;
    bool minha = false;
};
std::vector<Fazenda> fazendas(Jogo& jogo);
std::vector<Vec2> pontes();
Cor cor_do_totem();
// Where the guide leads, on the "mapa" or the "minimapa": what the tables switch off is left out.
std::vector<GuiaMissao::Rota> rotas(const Jogo& jogo, std::string_view onde);

// A disc with a dark rim and a sign; the smaller ones have no room for one.
void alfinete(Pintor& p, Vec2 onde, Cor cor, std::string_view sinal, double raio = 8);
void totem(Pintor& p, Vec2 onde, double raio);
void fazenda(Pintor& p, const Ret& onde, bool minha);
void ponte(Pintor& p, Vec2 onde, double altura);
// A way over the land, its dashes long enough to be seen on any ground.
void caminho(Pintor& p, const NoMapa& mapa, const std::vector<Vec2>& tiles, Cor cor, double largura = 3);
// Written with an outline, its middle there.
void escrito(Pintor& p, std::string_view texto, Vec2 onde, double tam, Cor cor = "#fff4c9", int peso = 800);
std::string inicial(std::string_view nome);

}  // namespace marcas
