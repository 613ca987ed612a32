// LinhaLenta stands between the robot and its server and hands everything on later, both ways: how the game
// plays on a bad line. The robot makes one when it is started with --atraso=MS, the time there and back.
//
//   const LinhaLenta linha("ws://127.0.0.1:8080", 150);
//   entrar(linha.endereco());
#pragma once

#include <string>
#include <thread>

#include "motor/tempo/relogio.h"

class LinhaLenta {
  public:
    using Relogio = Monotonico (*)();  // by whose time it is late; asked on a thread of its own

    LinhaLenta(const std::string& servidor, int ms, Relogio relogio = monotonico);

    std::string endereco() const { return "ws://127.0.0.1:" + std::to_string(porta_); }

  private:
    void servir(const std::stop_token& fim) const;

    int ouvinte_ = -1, porta_ = 0, servidor_ = 0, ms_ = 0;
    Relogio relogio_;
    std::jthread fio_;
};
