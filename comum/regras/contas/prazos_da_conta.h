// How long accounts and sessions are kept (`conta` of the table `servidor`): the server keeps to it, and the player
// reads it before he relies on it.
#pragma once

#include "comum/dados.h"
#include "comum/js.h"

namespace prazos_da_conta {

inline double dias(const char* chave) { return JS::ou(dados().obter("servidor")["conta"][chave], 30.0); }
inline double sessao() { return dias("sessaoDias"); }        // since he last came back
inline double convidado() { return dias("convidadoDias"); }  // the same, for who has no address

}  // namespace prazos_da_conta
