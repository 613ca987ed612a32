// Terrenos is farm land as it looks to who holds a scroll: every area near by, framed and named, golden where the plot
// fits. It is there as long as he looks for a place.
#pragma once

#include <string>
#include <vector>

#include "cliente/jogo/obras/obras_cliente.h"
#include "motor/palco/visual.h"

class Terrenos : public Visual {
  public:
    Terrenos(Jogo& jogo, std::string lote, Valor canteiros);  // which plot; on which ground others build

    ObrasCliente::Exame olhar(int i, int j) const;  // the plot with its middle on that tile

    void ao_quadro(double dt) override;
    void desenhar(Pintor& p) override;

  private:
    struct Area {
        Ret onde;  // in pixels
        bool livre = false;
        std::string diz;
    };
    Area examinar(const Valor& area) const;
    std::string nao_cabe(const Valor& area) const;
    bool ocupado(const Ret& tiles) const;
    void marcar();

    Jogo& jogo_;
    const std::string lote_;
    const int n_, cerca_;
    const bool de_guilda_;
    const Valor canteiros_;
    std::vector<Ret> ocupados_;  // in tiles, with their fences
    std::vector<Area> areas_;
    Vec2 marcadas_de_;
};
