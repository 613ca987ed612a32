// EventosCliente is the arena as a player sees it: he is taken to its field and back, sees who is against whom,
// and what became of it. Signing up is a counter: aba_eventos.cpp.
//
//   if (jogo.eventos->no_campo()) return jogo.eventos->inimigo(jid);     // nobody else is to be struck
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "motor/palco/geometria.h"
#include "motor/palco/no.h"

class AneisDaArena;
class Controle;
class Jogo;
class PainelDaArena;
class SetaDoHeroi;

class EventosCliente : public No {
  public:
    explicit EventosCliente(Jogo& jogo) : jogo_(jogo) {}

    // He plays: nobody loses anything by falling, and the server says where he stands up again.
    bool no_campo() const { return !ev_.nulo(); }
    bool inimigo(std::string_view jid) const;

    void ao_entrar() override;

  private:
    void estado(const Valor& d);
    Tarefa<void> ir(Valor d);
    void fim(const Valor& d);
    void mostrar();

    Jogo& jogo_;
    Valor ev_;               // the game that he is in, as the server told it last; null: in none
    bool de_barco_ = false;  // his ship waits for him where he was
    Ref<PainelDaArena> painel_;
    Ref<AneisDaArena> aneis_;
    Ref<SetaDoHeroi> seta_;
    std::optional<Vec2> par_;  // where his prey, or his hunter, was seen last
};
