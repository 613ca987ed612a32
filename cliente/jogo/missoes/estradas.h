// Estradas is the roads of the world as a walker uses them: where the next one begins, and how to go along
// them. Places are in tiles.
//
//   for (Vec2 passo : Estradas::do_mundo().rota(eu, alvo)) …        // begins with `eu`, ends with `alvo`
#pragma once

#include <vector>

#include "motor/palco/geometria.h"
#include "motor/valores/valor.h"

class Estradas {
  public:
    // Each road is {pts, a, b}: its points and the towns at both ends. Ends that lie closer together than
    // `emenda` are one road.
    Estradas(const Valor& estradas, double emenda);
    static const Estradas& do_mundo();

    // Straight on where the way is shorter than `direto`, and where roads would be a detour.
    std::vector<Vec2> rota(Vec2 de, Vec2 ate, double direto = 40) const;

  private:
    struct Ponto {
        Vec2 onde;
        int estrada = 0;  // the first that came by
        struct Vizinho {
            int ponto;
            double tiles;
        };
        std::vector<Vizinho> vizinhos = {};
    };
    // Shortest ways from one point to all others, or to `ate` at least.
    struct Caminhos {
        std::vector<double> tiles;  // infinite where no road leads
        std::vector<int> antes;
    };

    void ligar(int a, int b);
    void emendar(int ponta, int estrada, double emenda);
    int mais_perto(Vec2 tile) const;  // -1 without any road
    Caminhos caminhar(int de, int ate) const;

    std::vector<Ponto> pontos_;
};
