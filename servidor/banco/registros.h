// Registros is the server's log in the database, for those who read it: what happened, newest first, by the
// beginning of its type ("admin:", "seguranca:"). `Banco::registrar` writes it.
//
// Every kill leaves a row, so the log is searched by type and time only, and most of it is forgotten after
// two weeks, what somebody lost while he was away after 90 days. What administrators did stays, and what proves
// that a hero owns something.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "motor/valores/valor.h"

class Banco;

class Registros {
  public:
    explicit Registros(Banco& banco) : banco_(banco) {}

    std::vector<Valor> ultimos(std::string_view comeco, int64_t quantos);
    // How many of each type since then, from how many accounts, and the latest: tipo, n, contas, ultimo.
    std::vector<Valor> contar(std::string_view comeco, double desde_ms);
    // The rows that are kept for longer, as a condition in SQL.
    static std::string ficam();
    // Of one account, the newest first: what it did, and what administrators did to it.
    std::vector<Valor> da_conta(int64_t conta_id, std::string_view comeco, int64_t quantos);
    // Once a second: forgets a few old rows of the next type.
    void esquecer();

  private:
    std::vector<std::string> tipos(std::string_view comeco);
    Banco& banco_;
    std::vector<std::string> a_esquecer_;
};
