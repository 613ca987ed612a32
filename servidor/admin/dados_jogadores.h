// All players' data at once: counted, wiped, or brought back from a copy of the database. Nobody may be in
// the world meanwhile; see `Backup`, which takes care of that.
//
// It goes as a whole or not at all. Administrators' accounts and sessions stay.
#pragma once

#include <string>

#include "motor/valores/valor.h"

class Banco;

namespace jogadores {

Valor contar(const std::string& arquivo);  // of the database; takes long: for worker threads
// Why nothing can be brought back from that copy; empty when it can.
std::string conferir(Banco& banco, const std::string& copia);
// These give an error text, and then nothing has changed; or "".
std::string apagar(Banco& banco);
std::string trazer(Banco& banco, const std::string& copia);

}  // namespace jogadores
