// ConfigJogo is what a player has set: volumes, the size of the interface, where the chat stands, how the
// controls lie under the fingers. It is kept on the device and with the account, so that it follows the
// player to another computer.
//
//   const double volume = config().get_("music", 0.5).real();
//   config().mudar("showFps", true);              // kept half a second later, together with what follows
//   config().ao_mudar.ligar(vida(), [this] { arrumar(); });
//
// Keys that nobody has set read as the caller's own default.
#pragma once

#include <string_view>

#include "motor/tempo/sinal.h"
#include "motor/tempo/tarefa.h"
#include "motor/valores/valor.h"

class ConfigJogo {
  public:
    ConfigJogo();

    Valor s;           // key to plain value; may be written directly, `mudar` of any key then keeps it all
    Sinal<> ao_mudar;  // by `aplicar`, in the order of registration

    void carregar_local();
    // Who plays now. What another hero followed is forgotten: a quest, a person, a package's way.
    void do_heroi(int64_t id);
    // What the account has stored wins over what the device has.
    Tarefa<void> carregar_servidor();

    Valor get_(std::string_view k, const Valor& padrao = {}) const;
    void mudar(std::string_view k, const Valor& v);
    void salvar();    // after a short silence, so that a slider writes once
    void concluir();  // what waits for that silence is kept now: the game or the account ends
    void aplicar();   // tells everybody who must react

  private:
    void gravar();
    Vida vida_;
    int espera_ = 0;  // the timer of the next write; 0 when there is nothing new
};

ConfigJogo& config();
