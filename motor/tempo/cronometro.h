// Cronometro measures by the clock of the loop, by which tasks wait and skills end. A frame's `dt` is cut short
// when the machine is slow: what is seen of a skill asks here instead, so that it ends with the skill.
#pragma once

#include <utility>

#include "motor/tempo/laco.h"

class Cronometro {
  public:
    double ms() const { return static_cast<double>(laco().agora() - inicio_); }  // since it was made
    // Seconds since it was asked last, for what moves step by step.
    double passo() {
        const Monotonico agora = laco().agora();
        return static_cast<double>(agora - std::exchange(ultimo_, agora)) / 1000;
    }

  private:
    const Monotonico inicio_ = laco().agora();
    Monotonico ultimo_ = inicio_;
};
