// Perigos is what a boss lays on the ground: what will hurt, and when; and what stays there and hurts whoever
// stands in it. The point that counts is between the hero's feet, and has a ring of its own.
//
//   perigos.por({.area = {.onde = p, .raio = 48}, .dura = 1.2, .fim = [=](bool dentro) { … }});
//
// The rims shine through whoever stands on them, so that they can be read under ten people.
#pragma once

#include <functional>
#include <vector>

#include "cliente/jogo/classes/uso.h"
#include "motor/palco/visual.h"
#include "motor/tempo/cronometro.h"

class Jogo;

struct Zona {
    // An area, or the whole hall, strikes once at its end. A wall runs through the hall after its warning, but
    // for one gap. Puddles and places that hold the feet stay for their time.
    enum Forma : uint8_t { Area, Sala, Onda, Poca, Lentidao } forma = Area;
    Mira area = {};
    Ret sala = {};
    double brecha = 0, meia = 0;                // Onda: where the gap's middle is, and half of it
    double vel = 0;                             // … px a second; below 0 from right to left
    double dura = 1;                            // seconds
    std::function<void(bool dentro)> fim = {};  // it strikes; the wall: it has reached the hero, once
    std::function<void()> pisou = {};           // every frame in which he stands in it
    double nasce = 0;

    double frente(double idade) const;  // where the wall is by then
};

class Perigos : public Visual {
  public:
    explicit Perigos(Jogo& jogo);

    void por(Zona z);
    bool doi(Vec2 onde, double folga) const;  // will it hurt there, or so near to it?

    void ao_quadro(double dt) override;
    void ao_sair() override;
    void desenhar(Pintor& p) override;

  private:
    class Bordas;
    double idade() const { return relogio_.ms() / 1000; }
    bool acabou(Zona& z, Vec2 heroi);

    Jogo& jogo_;
    Cronometro relogio_;
    std::vector<Zona> zonas_;
    Ref<Bordas> bordas_;
};
