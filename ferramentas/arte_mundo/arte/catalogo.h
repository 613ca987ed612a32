// The catalogue of the world's pictures: what the map may lay on the ground and put on it, by name.
//
// How to use it. Link the library `arte_mundo` and include this header.
//   Sheets   folhas() lists the tile sheets in the order of the table `assets_catalog.tilesets`. The map
//   gives each a
//            first global id; a tile's id is that plus the cell: celula_chao(), celula_borda() and so on.
//   Grounds  stand on the CORNERS of tiles. caso = NW*1 + NE*2 + SW*4 + SE*8 (1: the upper ground is there).
//            0 is empty, 15 full (lay a ground cell), 1 to 14 take a border cell, which is transparent
//            elsewhere. Any ground lies over any lower one (Chao::ordem), so there are no pairs of grounds.
//   Layers   G: water where a corner is wet, else the lowest ground. G2: the shore cell (celula_margem) or
//   the border of
//            the second ground. D: a third ground where three meet. est.estrada: roads. R1: cliffs, R2: their
//            feet.
//   Things   objetos() lists every prop and building; familia("ARV_CARVALHO_CAMPO") those of one kind that
//   differ by
//            chance; construcao("taverna", "rerez") a house. Positions are foot points in world pixels.
//            Put a thing with an odd Objeto::pegada_l on the middle of a tile, an even one on the line
//            between two; its blocked tiles are the row of the foot point and the pegada_a - 1 rows above it.
//            Things marked `deitado` lie flat: write `dabs` 0 for them, or they hide whoever stands north of
//            them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace arte {

// ---------------------------------------------------------------- tile sheets, 32 world pixels a tile
struct Folha {
    std::string nome;    // key of `assets_catalog.tilesets` and of the map's `offsets`
    std::string imagem;  // path in the package
    int colunas = 0;
    int celulas = 0;
};
const std::vector<Folha>& folhas();
int indice_folha(std::string_view nome);  // -1 when there is none

// A ground: the nine biomes, and the second grounds that lie inside one of them in patches.
struct Chao {
    std::string_view nome;    // also the name of its sheet
    int ordem;                // higher grounds lie over lower ones; water is below all
    std::string_view agua;    // the water sheet that its lakes and rivers take ("agua_campo" …)
    std::string_view manta;   // second ground for the middle of its woods and groves, "" when it has none
    std::string_view trilha;  // the road that feet and wheels wear into it
};
const std::vector<Chao>& chaos();
const Chao* chao(std::string_view nome);

// Cells of a ground's sheet (all grounds have the same ones).
inline constexpr int VARIANTES_CHAO = 28;  // 0 bare, 1-15 calm marks, 16-27 something rare
inline constexpr int VARIANTES_BORDA = 3;
int celula_chao(int variante);
int celula_borda(int caso, int variante);  // over land, caso 1 to 14
int celula_margem(int caso,
                  int variante);  // over water, with bank and foam; caso 1 to 14 tells the DRY corners
// The variant for a tile, from its place alone: mostly bare, marks in neighbourhoods, rare things in drifts.
int variante_chao(int tx, int ty);

// Cells of a water sheet ("agua_campo", "agua_pantano", "agua_mortos", "agua_amaldicoada", "agua_neve").
// The sea is "agua_campo", "agua_raso" where one could stand and "agua_fundo" where nobody has.
inline constexpr int VARIANTES_AGUA = 14;
int celula_agua(int variante);
int celula_agua_borda(int caso,
                      int variante);  // this water over the sea's, where a river of another colour ends

// Cells of a cliff sheet ("falesia_rochoso", "_deserto", "_neve", "_campo", "_amaldicoada", "_mortos"). A
// border cell of the high ground goes on its tile; when its south side falls (caso_com_pe), the foot cell
// goes on the tile below.
inline constexpr int VARIANTES_FALESIA = 2;
int celula_falesia(int caso, int variante);
int celula_falesia_pe(int caso, int variante);
bool caso_com_pe(int caso);

// ---------------------------------------------------------------- roads and bridges (chunk lists `est`)
// Sheets "terra" (earth), "pedra" (warm paving), "barro" (clay), "laje" (grey slabs), "areia", "gelo",
// "cinza". A footpath is a line of single corners, a main road two corners wide; caso 15 is a full cell.
struct CelulaEstrada {
    int coluna, linha;  // second and third value of an `est.estrada` entry
};
// Full cells are bare (0-2), then comes paving that joins over so many tiles each way: worn, then whole, each as often
// as it may meet the cells beside it (Emenda).
inline constexpr int CALCADA_TILES = 4, EMENDAS = 2 * 2 + 3 * 3,
                     VARIANTES_CHEIAS = 3 + EMENDAS * CALCADA_TILES * CALCADA_TILES;
CelulaEstrada estrada(int caso, int variante);  // variante 0-2; full cells to VARIANTES_CHEIAS
// `esquerda`, `direita`: the cells beside it are full, too. Only there stones may lie across.
int variante_estrada(int caso, int tx, int ty, bool esquerda, bool direita);

// Whether that road can be told from that ground.
bool se_ve(std::string_view estrada, std::string_view chao);

// Key of `estradasPacote.pontes`: bridge of a culture, `deitada` (runs west-east) or not, 2 or 3 tiles broad.
std::string ponte(std::string_view cultura, bool deitada, int largura = 2);

// ---------------------------------------------------------------- props and buildings
struct Porta {
    int dx, dy;  // where one stands before the door, in world pixels from the foot point
};

struct Objeto {
    std::string id;               // key of `assets_catalog.props`
    std::string familia;          // id without number and version
    std::string categoria;        // arvore pedra flor grama cogumelo junco arbusto (can be gathered), vila,
                                  // construcao, or ""
    std::string cultura;          // zavivu rerez vyrthen, "" for things of no people
    int largura = 0, altura = 0;  // picture in world pixels
    int pe_x = 0, pe_y = 0;       // foot point in the picture
    bool colide = false;
    int pegada_l = 1, pegada_a = 1;  // blocked tiles: breadth round the foot point, rows upwards from it
    int vao = 0;                     // town gates: so many tiles in the middle stay free
    bool deitado = false;            // lies flat on the ground: dunes, stairs, piers
    std::vector<Porta> portas;       // buildings: the main door first
};
const std::vector<Objeto>& objetos();
const Objeto* objeto(std::string_view id);                  // nullptr when there is none
std::vector<const Objeto*> familia(std::string_view nome);  // empty when there is none

// A house. Kinds: casa fazenda ferraria taverna guilda templo torre loja banco correio cura estabulo oficina
// armazem forum leilao joalheria alquimia carpintaria tecelagem moinho farol. nullptr for an unknown kind or
// culture. `estilo`, 0 to 3: the colours of roofs and awnings, one for each town.
const Objeto* construcao(std::string_view tipo, std::string_view cultura, int variante = 0, int estilo = 0);
// The same house in another style: its family's name with the style's ending.
std::string familia_no_estilo(std::string_view familia, int estilo);

// Flowers or tufts that spread over a ground: its kinds, and the family of a kind in size 0 to 2.
int tipos_de_deriva(std::string_view chao);
std::string familia_da_deriva(std::string_view chao, int tipo, int tamanho);

// What gathering finds by band (1 7 13 20 26 33 40 46 53 60): tipo "MIN" ore, "MAD" tree, "ERV" herb; three
// of each.
const Objeto* recurso(std::string_view tipo, int nivel, int variante = 0);

// The landmark of a region, by its id in the list of places ("MARCO_AER_10"); nullptr when there is none.
const Objeto* marco(std::string_view lugar);

// Families that belong together in a biome, for whoever plants it.
struct Flora {
    std::string_view bioma;
    std::vector<std::string_view> fundo;     // the dark inside of a wood
    std::vector<std::string_view> arvores;   // its ordinary trees, groves, single trees
    std::vector<std::string_view> claras;    // young, light trees at the edge of clearings
    std::vector<std::string_view> destaque;  // one or two in a picture
    std::vector<std::string_view> arbustos;
    std::vector<std::string_view> ervas;     // in families of three to seven
    std::vector<std::string_view> pedras;    // big, half as big, small
    std::vector<std::string_view> margem;    // at the water
    std::vector<std::string_view> enfeites;  // small stories: logs, stumps, bones, ruins
};
const Flora& flora(std::string_view lugar);  // a biome or a region's code; "campo" for an unknown word
bool tem_flora(std::string_view lugar);

}  // namespace arte
