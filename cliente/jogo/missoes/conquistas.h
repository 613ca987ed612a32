// Conquistas is what the hero has achieved. It notices a finished deed and claims its prize, one after the
// other; earned is what the server has paid.
//
//   if (Conquistas::tem(c["id"].vista())) …
//   barra_fina(em, Conquistas::valor(c["stat"].vista()) / c["qtd"].real());
#pragma once

#include <deque>
#include <map>
#include <string>
#include <string_view>

#include "motor/palco/no.h"
#include "motor/tempo/tarefa.h"

class Jogo;

class Conquistas : public No {
  public:
    explicit Conquistas(Jogo& jogo) : jogo_(jogo) {}

    static Valor todas();
    static bool tem(std::string_view id);
    static double valor(std::string_view conta);  // of what a deed counts

    void conferir();
    // Wears the title, or takes it off when it is the one he wears.
    void usar_titulo(const std::string& titulo);

  private:
    bool falta_pedir(const Valor& c) const;
    Tarefa<void> resgatar();
    Tarefa<bool> resgatar_uma(Valor c);

    Jogo& jogo_;
    std::deque<Valor> fila_;  // the first is being claimed
    std::map<std::string, Monotonico, std::less<>> recusadas_;
};
