// PortaGuardada is a port of this machine that nobody listens on, kept for a server until that one does. A
// server that takes its time to start finds it free, however many programs ask for ports meanwhile.
#pragma once

class PortaGuardada {
  public:
    PortaGuardada();
    ~PortaGuardada();
    PortaGuardada(const PortaGuardada&) = delete;

    int numero() const { return numero_; }  // 0: there is none

  private:
    int soquete_, numero_ = 0;
};
