// PadVirtual is a gamepad that nobody has plugged in: the robot holds it, and the system reports it like any
// other. Buttons and axes are numbered as in `Palco::Pad`.
#pragma once

#include <memory>

class PadVirtual {
  public:
    PadVirtual();  // plugged in; throws when the system has no such thing
    ~PadVirtual();

    void botao(int qual, bool baixo);
    void eixo(int qual, double valor);  // left x, y, right x, y; from -1 to 1

  private:
    struct Aparelho;
    std::unique_ptr<Aparelho> aparelho_;
};
