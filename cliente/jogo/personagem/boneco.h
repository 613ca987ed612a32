// Boneco is a character standing still in a window, as large as fits: between the places of the body
// in "Personagem", for whoever wants to see before choosing.
//
//   linha.criar<Boneco>(Ator::heroi_de(estado().character));
#pragma once

#include <string_view>

#include "motor/palco/controles/controle.h"

class Ator;

class Boneco : public Controle {
  public:
    explicit Boneco(std::string_view cid, Vec2 lugar = {128, 226});

  protected:
    void arrumar_filhos() override;

  private:
    Ator* ator_;
};
