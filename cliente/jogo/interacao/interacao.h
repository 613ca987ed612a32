// Still to be built; until then it changes nothing and forbids nothing.
//
// Interacao is doors, people, and everything that F does.
#pragma once

#include <vector>

#include "cliente/jogo/interiores/sala.h"
#include "cliente/mundo/npcs_mapa.h"
#include "motor/palco/no.h"
#include "motor/valores/valor.h"

class Jogo;

class Interacao : public No {
  public:
    explicit Interacao(Jogo& jogo) : jogo_(jogo) {}

    void interagir() {}                                    // F
    std::vector<NpcRef> npcs_perto() const { return {}; }  // whom one may talk to
    // {room, label, x, y, inner, bau}; false: no such room
    bool entrar(const Valor& /*porta*/, const Valor& /*extra*/ = dic()) { return {}; }
    bool sair(bool /*a_forca*/ = false) { return {}; }  // false: cell or court hold him
    Ref<Sala> sala;                                     // null in the open
    Valor predio;                                       // the building, with `extra`

  private:
    Jogo& jogo_;
};
