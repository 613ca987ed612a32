// CasaPropria is a server inside the robot (--casa=FILE names its database). Both halves live on one loop,
// whose clock counts frames: sixty make a second, however long a busy machine takes for them. So a film shows
// every frame of a blow, and ten minutes of play are over in a few.
//
//   CasaPropria casa("/tmp/eu/mundo.db");
//   entrar(casa.endereco());
//   casa.passar(CasaPropria::QUADRO_S);     // before each frame
#pragma once

#include <memory>
#include <string>

#include "motor/tempo/laco.h"

class Servidor;

class CasaPropria {
  public:
    static constexpr double QUADRO_S = 1 / 60.0;

    // `teste`: the server's --teste-config, if any (servidor/teste/modo_teste.h).
    explicit CasaPropria(const std::string& banco, const std::string& teste = "");
    ~CasaPropria();
    CasaPropria(const CasaPropria&) = delete;

    std::string endereco() const;
    void passar(double segundos);
    static Monotonico agora();  // from any thread

  private:
    Laco laco_{agora};
    std::unique_ptr<Servidor> servidor_;
};
