// Terreno is the farm as its owner sees it in the window: fields in their furrows, pens with their fence, and what
// lives in each. He changes a square by pressing it.
//
//   auto& t = corpo.criar<Terreno>(fazenda, lado, pode, [=](const Terreno::Quadra& q) { … });
#pragma once

#include <functional>
#include <string>

#include "comum/regras/fazendas/quina.h"
#include "motor/palco/controles/controles.h"
#include "motor/valores/valor.h"

class Terreno : public Controle {
  public:
    enum class Uso : uint8_t { Plantacao, Cercado, Travada };
    static constexpr Cor COR[] = {"#7fbf5a", "#c9a15a", "#5a6478"};
    struct Quadra {
        Quina canto;
        Uso uso = Uso::Plantacao;
        int plantas = 0, animais = 0;
        std::string quem;  // the crop or animal of which there are most
    };
    // How it is divided now, row by row; empty when that plot has no squares.
    static std::vector<Quadra> quadras(const Valor& fazenda);

    Terreno(const Valor& fazenda, double lado, bool pode, std::function<void(const Quadra&)> ao_tocar);
    void desenhar(Pintor& p) override;

  private:
    int g_ = 1;
    std::string porteira_;
};
