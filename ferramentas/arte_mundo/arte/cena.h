// Cena composes a piece of the world as the game does: layers of tiles, roads, one mask of shadows, then
// things by their foot line. With it the workshop judges its pictures: a town, a wood, a shore.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "ferramentas/arte_mundo/arte/chao.h"

class Sorteio;

namespace arte {

using Onde = std::function<bool(double x, double y)>;      // is it here?
using Medida = std::function<double(double x, double y)>;  // how far?
using Fazer = std::function<Quadro(Sorteio&)>;

std::vector<Ponto> curva(const std::vector<Ponto>& pontos);  // a smooth line through points
Medida distancia(std::vector<Ponto> linha);
Medida elipse(double cx, double cy, double rx, double ry);  // 1 on its edge

// Keeps what holds a block of 2 x 2 corners; the frame counts as full.
Mascara aberta(const Mascara& m);

class Cena {
  public:
    Cena(std::string chao, uint32_t semente, int largura = 640, int altura = 360);

    // Ground on corners, in the order of laying.
    Mascara molhado;
    void mancha(std::string chao, Mascara m) { manchas_.push_back({std::move(chao), std::move(m)}); }
    void estrada(std::string tipo, Mascara m) { estradas_.push_back({std::move(tipo), std::move(m)}); }
    void alto(Mascara m) { altos_.push_back(std::move(m)); }

    Mascara area(const Onde& f) const;  // corners where f is true, without pimples and pinholes
    Mascara trilha(const std::vector<Ponto>& pontos, int largura = 1) const;  // 1: a footpath, 2: a road
    Mascara orla() const;  // one tile round the water: a second ground covers the whole shore or stays away

    void por(Quadro q, double x, double y, bool espelhado = false, bool com_sombra = true);
    void deitar(Quadro q, int x, int y) { deitados_.push_back({std::move(q), x, y}); }

    // Keeps a place free, and tells whether one is. Things may stand closer behind each other than side by
    // side.
    void ocupar(double x, double y, double raio) { ocupados_.push_back({x, y, raio}); }
    bool livre(double x, double y, double raio) const;
    void espalhar(const Fazer& fazer, int quantos, const Onde& onde, double raio, Sorteio& r);

    Quadro desenhar() const;
    Quadro anoitecer(const Quadro& dia) const;  // lamps and lit windows keep the day's colours round them

    int largura() const { return largura_; }
    int altura() const { return altura_; }

  private:
    struct Camada {
        std::string nome;
        Mascara cantos;
    };
    struct Coisa {
        Quadro q;
        int x, y;
        bool com_sombra;
    };
    struct Deitado {
        Quadro q;
        int x, y;
    };
    struct Ocupado {
        double x, y, raio;
    };
    int variante(int i, int j) const;
    void desenhar_chao(Quadro& s) const;

    std::string chao_;
    uint32_t semente_;
    int largura_, altura_, tiles_x_, tiles_y_;
    Ruido detalhe_;
    std::vector<Camada> manchas_, estradas_;
    std::vector<Mascara> altos_;
    std::vector<Coisa> coisas_;
    std::vector<Deitado> deitados_;
    std::vector<Ocupado> ocupados_;
};

}  // namespace arte
