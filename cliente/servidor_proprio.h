// ServidorProprio is the world on this machine: a server that comes and goes with the game, for who plays
// alone or tries something out. A second game on the same machine joins the first one's, and begins one itself
// when that has ended.
//
//   ServidorProprio proprio;             // one for the whole run; `deste_jogo` finds it
//   proprio.abrir();                     // unless one lives
//   while (proprio.procurar()) { … try proprio.endereco() …; co_await espera(0.2); }
//   mostrar(proprio.problema());
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "motor/arquivos/processo.h"
#include "motor/rede/porta_guardada.h"

class ServidorProprio {
  public:
    ServidorProprio();
    ~ServidorProprio();
    ServidorProprio(const ServidorProprio&) = delete;
    // Null in a game that never brings one.
    static ServidorProprio* deste_jogo();

    void abrir();
    // False when there will be no world: then `problema` says why. Ask it again while you wait.
    bool procurar();
    const std::string& problema() const { return problema_; }
    // What keeps any world from being stored here, such as a full disk; "" when nothing does.
    static std::string obstaculo();
    // Where it is, or was last; "" while another game has not said it yet.
    const std::string& endereco() const { return endereco_; }
    // This game has started it, and it runs: it may still be reading its world.
    bool trabalha() const { return processo_ && processo_->vivo(); }

    // Does the address look like that of such a world, from this run of the game or an earlier one?
    static bool parece_de_um(std::string_view endereco);

  private:
    void comecar(const Trava& trava);
    void falhou(const std::string& por_que);
    std::string por_que_fechou() const;

    std::unique_ptr<PortaGuardada> porta_, painel_;
    std::unique_ptr<Processo> processo_;
    std::string endereco_, problema_;
    uintmax_t registrado_ = 0;  // how long its log was when it began
};
