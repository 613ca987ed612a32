// Rumo is a piece of the map beside a list of places to go: where one stands, where one could go, and the way
// to the chosen one. Presses on it choose, too.
//
//   auto& r = coluna.criar<Rumo>(janelas, aqui, lugares, escolhido);
//   r.escolheu.ligar([&](const std::string& id) { … });
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "cliente/jogo/mapa/terra.h"
#include "motor/palco/controles/controle.h"

class JanelasHud;

class Rumo : public Controle {
  public:
    struct Lugar {
        std::string id, nome;
        Vec2 tile;
        Cor cor;
    };
    Rumo(JanelasHud& janelas, Vec2 aqui, std::vector<Lugar> lugares, std::string escolhido);

    Sinal<const std::string&> escolheu;

    std::optional<Ret> recorte() const override { return area(); }
    void desenhar(Pintor& p) override;
    void ao_ponteiro(Evento& e) override;
    void ao_quadro(double dt) override;

  private:
    NoMapa mapa() const;
    const Lugar* em(Vec2 ponto) const;

    JanelasHud& janelas_;
    Terra& terra_;
    Vec2 aqui_;
    std::vector<Lugar> lugares_;
    std::string escolhido_;
    std::optional<Vec2> apertou_;  // where in the window, on a place
    double t_ = 0;
};
