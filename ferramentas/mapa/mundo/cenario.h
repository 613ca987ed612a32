// Cenario is the world while it is being laid out: grounds, roads and heights on the corners of tiles, what
// each tile is used for, and everything that stands on it. Towns are built first, then ports, farms and
// landmarks; the wild grows in what is left.
#pragma once

#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "ferramentas/arte_mundo/arte/catalogo.h"
#include "ferramentas/mapa/mundo/estradas.h"
#include "ferramentas/mapa/mundo/grade.h"
#include "ferramentas/mapa/mundo/plano.h"
#include "ferramentas/mapa/mundo/terreno.h"

// What a tile is used for; a tile may have several marks.
enum Uso : uint8_t {
    SOLIDO = 1,       // nobody walks here
    LIVRE = 2,        // must stay open: streets, squares, doorsteps, places where players arrive
    CUIDADO = 4,      // laid out by a planner: nothing wild grows here
    SEM_PORTAL = 8,   // no dungeon or event entrance
    COBERTO = 16,     // hidden behind a building: nobody may stand here to be found
    CONSTRUCAO = 32,  // under a building or wall
    PASSARELA = 64,   // planks over water: a bridge or pier
    ESCADA = 128,     // stairs lead over what is solid
};

// Kinds of road from low to high: a square lies over the ways that lead to it.
enum class Via : uint8_t { Nenhuma, Terra, Areia, Gelo, Nevada, Cinza, Pedra, Barro, Laje };
std::string_view folha_da_via(Via via);
Via via_por_nome(std::string_view folha);  // Nenhuma for an unknown word

struct Coisa {
    const arte::Objeto* objeto;
    int x, y;         // foot point in world pixels
    std::string oid;  // what players may gather has a name of its own, for ever
};

struct Figura {  // whoever or whatever one can talk to, and the doors one can enter
    std::string id, cid, nome, rotulo, loja, missao, regiao;
    int x = 0, y = 0;                       // feet, in world pixels
    bool decor = false, so_rotulo = false;  // nobody to talk to; the caption stands alone
    std::string sala, bau;                  // doors: the room behind it and its chest
    std::string totem;                      // teleporters: the style
    bool porta() const { return !sala.empty(); }
};

struct CenaMontada {
    std::string nome;
    int x, y;  // the tile before it
};

struct MonstroFixo {
    std::string regiao, nome;
    int x, y;
};

class Cenario {
  public:
    Cenario(const Plano& plano, Terreno& terreno, const Estradas& estradas);

    const Plano& plano;
    Terreno& terreno;
    const Estradas& estradas;

    // On corners.
    Grade<uint8_t> chao;  // place in arte::chaos()
    Grade<Via> via;
    Mascara alto;  // high ground
    // On tiles.
    Grade<uint8_t> uso;
    Mascara encosta;                           // the edge of high ground is rock here
    std::vector<std::pair<int, int>> escadas;  // where people want stairs up a height: the tile of its edge
    Mascara isolado;                           // free ground that no way leads to (see alcance.h)
    Mascara a_vista;                           // no tree: its crown would hide a gate or a door
    Mascara procurado;                         // a well or the like stands here: nothing may hide it

    std::vector<Coisa> coisas;
    std::vector<Figura> figuras;
    std::vector<MonstroFixo> monstros;
    std::vector<CenaMontada> cenas;

    bool tem(int tx, int ty, uint8_t marcas) const { return uso.dentro(tx, ty) && (uso.em(tx, ty) & marcas); }
    void marcar(int tx, int ty, uint8_t marcas) {
        if (uso.dentro(tx, ty)) uso.em(tx, ty) |= marcas;
    }
    void marcar(int x0, int y0, int x1, int y1, uint8_t marcas);  // both ends included
    void deixar_a_vista(int tx, int ty, int meia_largura);        // a gate or door whose foot is there
    bool tem_via(int tx, int ty) const;                           // a road touches the tile
    const Regiao& regiao(int tx, int ty) const { return plano.regioes[terreno.regiao.perto(tx, ty)]; }

    // Blocked columns and rows of a thing whose foot point lies on the tile (buildings with an odd front take
    // one more).
    struct Pegada {
        int x0, y0, x1, y1;
    };
    static Pegada pegada(const arte::Objeto& o, int tx, int ty);
    // Nobody walks here: something solid, water without a bridge, or ground that is cut off.
    bool fechado(int tx, int ty) const;
    // It would stand before something that people look for.
    bool tapa(const arte::Objeto& o, int tx, int ty) const;
    // Dry, free of all else, and clear of what must stay open.
    bool cabe(const arte::Objeto& o, int tx, int ty) const;
    // Puts a thing with its foot on the tile, moved by up to half a tile, and blocks its ground.
    void por(const arte::Objeto& o, int tx, int ty, int dx = 0, int dy = 0);
    bool por_se_couber(const arte::Objeto* o, int tx, int ty, int dx = 0, int dy = 0);
    // One of a family, chosen by the place.
    static const arte::Objeto* um_de(std::string_view familia, int tx, int ty);

  private:
    std::unordered_set<std::string> nomes_;
};

// A figure's feet stand at the middle of the tile's lower edge.
inline int pe_x(int tx) { return tx * 32 + 16; }
inline int pe_y(int ty) { return ty * 32 + 30; }
