// Still to be built; until then it changes nothing and forbids nothing.
//
// ProgressoServidor hears what heroes do and moves on what hangs on it: quests, deeds, statistics, the guild,
// the season. It is also the frame for work that is paid.
//
//   progresso->evento(ch, dic({{"t", "comprar"}, {"item", id}, {"qtd", 2}}));     // inside a change
//   return s_.progresso->fazer(cx, "coleta:coletar", [&](const Valor& ch) -> Valor { … });
#pragma once

#include <functional>
#include <string>

#include "servidor/rede/conexao.h"

class Servidor;

struct ComoFazer {
    bool sem_registro = false;  // no row in the log
    bool so_olhar = false;      // works on a copy and stores nothing
};

class ProgressoServidor {
  public:
    explicit ProgressoServidor(Servidor& s) : s_(s) {}

    // inside a change; whose it is, `mex->atual()` says
    void evento(const Valor& /*ch*/, const Valor& /*d*/) {}
    // outside of one: makes the change
    void contar(const Conexao::Ref& /*cx*/, const Valor& /*d*/, const std::string& /*motivo*/) {}

    // `f` works on the record and gives the fields of the answer; `erro` among them undoes everything.
    // `evento` (one or a list) is counted in the same change and stays in the answer. Adds `ok` and `versao`,
    // writes a log row.
    using Trabalho = std::function<Valor(const Valor& ch)>;
    Valor fazer(const Conexao::Ref& /*cx*/, const std::string& /*tipo*/, const Trabalho& /*f*/,
                ComoFazer /*o*/ = {}) {
        return {};
    }

    // completes a record, also a live one; true when it was new
    bool garantir(const Valor& /*ficha*/, const Valor& /*nova*/) { return {}; }
    // levels gained; inside a change
    int dar_xp(const Valor& ch, double n, bool com_bonus = true);
    // {id, ganho, nivel, xp, subiu} or null
    Valor dar_xp_prof(const Valor& /*ch*/, const std::string& /*prof*/, double /*n*/) { return {}; }
    double nivel_prof(const Valor& /*ch*/, const std::string& /*prof*/) { return 1; }
    // how much faster quests make a wait
    double acelera(const Valor& /*ch*/, const std::string& /*tipo*/) { return 1; }
    // the deed with that title counts as paid
    void dar_titulo(const Valor& /*ch*/, const std::string& /*titulo*/) {}
    // rarity promised for the next forged piece, and counts it
    std::string raro_da_missao(const Valor& /*ch*/) { return {}; }

    void ao_entrar(const Conexao::Ref& /*cx*/) {}

  private:
    Servidor& s_;
};
