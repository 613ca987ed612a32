// What a character in the world is worth now (`RegrasCombate::status`), worked out once and kept until its
// record, the tables or a timed effect change. Ask as often as you like.
//
//   const Valor& st = status_vivo(cx);
//   const double vida = st["maxHp"].real();
#pragma once

#include "servidor/rede/conexao.h"

// Null without a class. Good for the moment: keep no reference, and change nothing in it.
const Valor& status_vivo(Conexao& cx);
inline const Valor& status_vivo(const Conexao::Ref& cx) { return status_vivo(*cx); }
