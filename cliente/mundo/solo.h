// Solo is what lies flat on the ground of the world: tiles, water that moves, roads, bridges, and the shadows
// of all that stands there. `Mundo` asks it to lay the ground of each chunk.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "cliente/mundo/prop.h"
#include "comum/mapa.h"
#include "motor/palco/mosaico.h"

class Solo {
  public:
    // Drawing orders, from below; everything that stands comes at 0.
    enum Ordem { CHAO = -100, SEGUNDO, DETALHE, ESTRADA, PONTE_DE_TILES, PONTE, RELEVO, RELEVO_CIMA, SOMBRA };
    // Round paving lies over bridges and under cliffs.
    static constexpr int PRACA = RELEVO;

    explicit Solo(const Mapa& mapa);

    // Into the chunk's own node, which stands at the chunk's corner.
    void montar(const Mapa::Pedaco& pedaco, Visual& no);

    // A thing and the place of its foot, in pixels of the world.
    struct Sombra {
        std::shared_ptr<const Aparencia> de;
        Vec2 pe;
        double escala = 1;
    };
    // All shadows that fall on a chunk as one film: where two meet, it is not darker.
    static void sombrear(const Mapa::Pedaco& pedaco, int lado, const std::vector<Sombra>& coisas,
                         Mosaico& film);

  private:
    void estradas(const Mapa::Pedaco& pedaco, Visual& no) const;
    void pontes(const Mapa::Pedaco& pedaco, Visual& no);
    const Textura& compacta(const std::string& caminho, const Valor& faixas);

    Telhas telhas_;
    int lado_;  // of a chunk in tiles
    std::map<std::string, Textura> compactas_;
};
