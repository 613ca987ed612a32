// The drawn pieces of the skills windows: sockets, the emblem that they stand around, talent crystals. They
// take room and draw themselves; `ao_tocar` makes them do something.
#pragma once

#include <string>

#include "motor/palco/controles/controle.h"

// What the sockets of the passives stand around.
class Emblema : public Controle {
  public:
    explicit Emblema(double lado = 96) { por_minimo({lado, lado}); }
    void desenhar(Pintor& p) override;
};

// A place for a passive, or one in the list.
class Bolota : public Controle {
  public:
    explicit Bolota(double lado = 48) { por_minimo({lado, lado}); }
    bool ligada = false, apagada = false;
    Textura icone;
    std::string texto;  // "+" for one that is free
    std::string leitura() const override { return texto.empty() ? dica() : texto; }
    void desenhar(Pintor& p) override;
};

// A talent: dull, or lit when it was chosen.
class Cristal : public Controle {
  public:
    explicit Cristal(double lado = 32) { por_minimo({lado, lado}); }
    Cor claro = "#5be37d", escuro = "#1d7a38";  // of its group
    bool escolhido = false;
    void desenhar(Pintor& p) override;
};
