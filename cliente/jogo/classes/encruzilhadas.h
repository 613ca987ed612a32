// Encruzilhadas are the two moments at which a hero chooses what he becomes: his subclass, and later his
// third class. It opens their windows when he may choose.
#pragma once

#include <string>
#include <vector>

#include "motor/palco/no.h"

class JanelasHud;

class Encruzilhadas : public No {
  public:
    explicit Encruzilhadas(JanelasHud& janelas) : janelas_(janelas) { nome = "Encruzilhadas"; }

    // What he may become, as classes; empty unless his class is a starting one.
    static std::vector<std::string> subclasses();
    static bool subclasse_pendente();  // he may choose one now
    static double nivel_da_subclasse();

    void ao_entrar() override;

  private:
    void abrir_se();
    void olhar_nivel();

    JanelasHud& janelas_;
    double nivel_ = 0;  // seen last
    bool espera_ = false;
};
