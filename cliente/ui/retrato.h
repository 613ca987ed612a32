// Retrato is a face in a brass ring: who speaks, who belongs to the party, whom one fights.
//
//   linha.criar<Retrato>("CHR_JUVINA_v01", 120);
//   linha.criar<Retrato>(PainelUnidade::icone_da_classe(classe), 44).por_presenca(online);
//
// The table `characters` may say where the face is (`retrato`); else it is looked for in the figure's
// picture.
#pragma once

#include <optional>
#include <string_view>

#include "motor/palco/controles/controle.h"

class Retrato : public Controle {
  public:
    explicit Retrato(std::string_view cid, double lado = 64);
    explicit Retrato(Textura emblema, double lado = 44);  // a class's medal, which has a ring of its own

    Retrato& por_presenca(bool presente);  // a dot at its lower right: green, or grey for who is away
    Retrato& por_nivel(double nivel);      // a plate on its lower edge

    void desenhar(Pintor& p) override;

  private:
    Textura rosto_;
    bool emblema_ = false;
    std::optional<bool> presente_;
    std::string nivel_;
};
