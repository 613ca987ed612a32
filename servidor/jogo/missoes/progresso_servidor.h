// ProgressoServidor hears what heroes do and moves on what hangs on it: quests, deeds, statistics, the guild,
// the season. It is also the frame for work that is paid.
//
//   progresso->evento(ch, dic({{"t", "comprar"}, {"item", id}, {"qtd", 2}}));     // inside a change
//   return s_.progresso->fazer(cx, "coleta:coletar", [&](const Valor& ch) -> Valor { … });
//
// What it knows of a character lies in `missoesSrv`: `aceitas`, `pagas`, `kits` and `conquistas` say when
// ({id: time}), `prog` how far ({id: {"stage:goal": count}}), `ajuda` how often a quest has helped him ({id: times}).
#pragma once

#include <functional>
#include <string>

#include "servidor/jogo/missoes/missoes.h"
#include "servidor/rede/conexao.h"

class Servidor;

struct ComoFazer {
    bool sem_registro = false;  // no row in the log
    bool so_olhar = false;      // works on a copy and stores nothing
};

class ProgressoServidor {
  public:
    explicit ProgressoServidor(Servidor& s);

    Missoes missoes;

    // inside a change; whose it is, `mex->atual()` says
    void evento(const Valor& ch, const Valor& d);
    // outside of one: makes the change
    void contar(const Conexao::Ref& cx, const Valor& d, const std::string& motivo);

    // `f` works on the record and gives the fields of the answer; `erro` among them undoes everything.
    // `evento` (one or a list) is counted in the same change and stays in the answer. Adds `ok` and `versao`,
    // writes a log row.
    using Trabalho = std::function<Valor(const Valor& ch)>;
    Valor fazer(const Conexao::Ref& cx, const std::string& tipo, const Trabalho& f, ComoFazer o = {});

    // completes a record, also a live one; true when it was new
    bool garantir(const Valor& ficha, const Valor& nova);
    // levels gained; inside a change
    int dar_xp(const Valor& ch, double n, bool com_bonus = true);
    // {id, ganho, nivel, xp, subiu} or null
    Valor dar_xp_prof(const Valor& ch, const std::string& prof, double n);
    // the deed with that title counts as paid
    void dar_titulo(const Valor& ch, const std::string& titulo);
    // rarity promised for the next forged piece, and counts it
    std::string raro_da_missao(const Valor& ch);

    void entrou(const Conexao::Ref& cx);

    // Beginners stop at a level until a quest lets them go on.
    static void travar(const Valor& ch);

  private:
    static void avancar(const Valor& ch, const Valor& d);
    Valor admin_profissao(const Conexao::Ref& cx, const Valor& m);
    Valor admin_titulo(const Conexao::Ref& cx, const Valor& m);

    Servidor& s_;
};
