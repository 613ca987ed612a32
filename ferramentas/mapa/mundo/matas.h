// Matas decides where woods stand and where the land stays open. Every screen gets its share of both: masses
// of trees that frame a road or a clearing, and calm ground between them.
#pragma once

#include <vector>

#include "ferramentas/mapa/mundo/cenario.h"
#include "ferramentas/mapa/mundo/ruido.h"

class Matas {
  public:
    explicit Matas(const Cenario& cenario);

    bool em(int x, int y) const { return mata_.perto(x, y); }  // on corners
    // Tiles from the nearest open ground, unevenly: trees grow darker with it.
    double luz(int x, int y) const { return luz_.perto(x, y) + 1.3 * desalinho_.solto(x, y); }
    bool aberto(int x, int y) const { return luz_.perto(x, y) < 1; }
    // The middle of a piece of open ground in every chunk, at least nine tiles each way.
    const std::vector<Ponto>& clareiras() const { return clareiras_; }
    // Room for something that stands in the wood.
    void abrir(int x0, int y0, int x1, int y1);
    // A lane into every clearing that the trees would close.
    void abrir_passagens(const Cenario& cenario);

  private:
    void escolher_clareiras(const Cenario& c, Mascara& aberto);
    void crescer(const Cenario& c);

    Mascara mata_, luz_;
    Grade<float> vontade_;  // how much a wood would like to stand here
    Ruido desalinho_{607, 6};
    std::vector<Ponto> clareiras_;
};
