// What will hurt, and when, drawn on the ground: `pintar_area` for many of them, and what bosses do besides.
//
//   auto& perigos = mundo.criar<Perigos>(objetos);
//   perigos.zonas.push_back({.area = {.onde = p, .raio = 48}, .dura = 1.2});
//
// The rims shine through whoever stands on them, so that they can be read under ten people.
#pragma once

#include <vector>

#include "cliente/jogo/classes/uso.h"
#include "motor/palco/visual.h"

struct Zona {
    enum Forma : uint8_t { Area, Onda, Poca, Lentidao } forma = Area;
    Mira area = {};    // Onda: its left upper corner, and how far below it the gap lies and how wide
    double livre = 0;  // Area: nobody is hurt so near
    Vec2 arena = {};   // Onda: the whole of it
    double nasce = 0, dura = 1;  // seconds
};

class Perigos : public Visual {
  public:
    explicit Perigos(Visual& sobre_as_figuras);
    ~Perigos() override;

    std::vector<Zona> zonas;
    double idade = 0, ciclo = 0;  // sketches begin again after so many seconds; 0 for never
    bool parada = false;

    void ao_quadro(double dt) override;
    void desenhar(Pintor& p) override;

  private:
    class Bordas;
    Ref<Bordas> bordas_;
};
