// Mapa is the ground of the open world: where one may walk, sail or drown, which region and which kind of
// land lies there, and what stands on it.
//
// The world is a grid of tiles of 32 pixels, kept in chunks (`Pedaco`) that are read when somebody comes
// near. Ask about a point in pixels, or take a whole chunk to draw it:
//
//   if (mapa.bloqueado(x, y)) return;
//   if (const Mapa::PedacoRef p = mapa.pedaco(cx, cy)) desenhar(p->G);     // null where there is none
//
// Who draws calls `pre_carregar` for what comes into view soon and `recolher` once a frame: then no frame
// waits for a file.
#pragma once

#include <cstdint>
#include <deque>
#include <future>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "motor/valores/valor.h"

class Mapa {
  public:
    // Grids run row by row, CH cells a row; `V` has one more column. One that the map leaves out is empty.
    struct Pedaco {
        using Camada = std::vector<int32_t>;  // global tile ids; 0 and below draw nothing
        using Grade = std::vector<uint8_t>;
        static constexpr uint8_t ISOLADO = 2;

        int cx = 0, cy = 0;  // which chunk
        int x0 = 0, y0 = 0;  // its first tile

        Camada G, G2, D, BR, BRV, R1, R2;
        Grade COL;                       // not 0: nobody walks there (ISOLADO: though the ground is free)
        Grade BCOL;                      // 0: open water, for ships only; 2: with something moored there
        Grade V;                         // 0: water of any depth
        Grade nomob;                     // not 0: no entrance of a dungeon or event
        std::vector<std::string> packs;  // the kinds of land in this chunk ("campo", "praia"), and
        Grade pk;                        // which of them a cell has
        Valor est, props, npcs, mobs;    // roads and bridges, things, people, monsters with a fixed place

        // Where monsters appear, and whose land it is.
        struct Sp {
            int cid = 0;                 // not 0: a town, no wild monsters
            std::vector<uint16_t> land;  // cells where they may stand
            std::string rid, pack;       // whose monsters; the kind of land for wild animals
            std::vector<std::string> gl, rl;
            Grade rg, rr;  // region of a cell, as an index into gl; the same for its resources, into rl
            Grade f4;      // not 0: near a farm
        } sp;

        const std::string& pack(size_t celula) const;  // "" without one
    };
    using PedacoRef = std::shared_ptr<const Pedaco>;

    // The server asks for rules only: it leaves out what is there to be seen, and keeps everything it read.
    enum class Uso { DESENHO, REGRAS };

    explicit Mapa(Uso uso = Uso::DESENHO, std::string pasta = "mapa");  // a folder of the game package

    bool pronto() const { return !indice.vazio(); }  // false: there is no map at all
    int largura_tiles() const { return largura_; }
    int altura_tiles() const { return altura_; }
    int colunas() const { return colunas_; }  // of chunks
    int linhas() const { return linhas_; }

    const Valor indice;  // the map's own description; `offsets` holds the first tile id of each sheet
    const int CH;        // side of a chunk in tiles
    const int bloco;     // side of a block in chunks: a file, read at once

    PedacoRef pedaco(int cx, int cy);  // null outside the map and where it holds nothing
    void pre_carregar(int bx, int by);
    bool lido(int cx, int cy) const;  // asking for that chunk waits for nothing
    void recolher();
    // For the server: whoever asks later never waits.
    void ler_tudo();

    bool dentro(double px, double py) const;
    // Of a point in pixels of the open world. Outside the map all is blocked, dry and nobody's.
    bool bloqueado(double px, double py);
    bool isolado(double px, double py);  // only because no way leads there, as between the trees of a wood
    bool agua(double px, double py);
    bool agua_aberta(double px, double py);
    bool agua_vazia(double px, double py);  // open, and nothing is moored there
    std::string regiao_em(double px, double py, bool recursos = false);  // `recursos`: whose ores and herbs
    bool perto_fazenda(double px, double py);
    // Is the square around that tile free for something that stands there, or, `mar`, floats?
    bool livre(int tx, int ty, int r, bool mar = false);
    std::string pack_em(double px, double py);  // the kind of land

  private:
    using Bloco = std::vector<PedacoRef>;  // row by row
    struct Celula {
        const Pedaco* pedaco = nullptr;  // null: outside
        int x = 0, y = 0;                // inside the chunk
        size_t n(int colunas) const { return static_cast<size_t>(y * colunas + x); }
    };

    std::string arquivo_de(int bx, int by) const;
    Celula celula(double px, double py, bool so_dentro = true);
    const PedacoRef& achar(int cx, int cy);
    const Bloco& bloco_de(int bx, int by);
    const Bloco& guardar(int chave, Bloco b);

    const std::string pasta_;
    const Uso uso_;
    const int largura_, altura_, colunas_, linhas_;
    std::unordered_map<int, Bloco> blocos_;
    std::deque<int> ordem_;  // of the blocks, as they were read
    std::unordered_map<int, std::future<Bloco>> lendo_;
};
