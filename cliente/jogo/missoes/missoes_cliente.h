// Still to be built; until then it changes nothing and forbids nothing.
//
// MissoesCliente is what is asked of the player, how far he is, and what he has achieved.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "cliente/jogo/interacao/conversa_npc.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "motor/palco/no.h"
#include "motor/valores/valor.h"

class Jogo;

class MissoesCliente : public No {
  public:
    explicit MissoesCliente(Jogo& jogo) : jogo_(jogo) {}

    bool falar(const ConversaNpc& /*n*/) { return {}; }  // his talk, if he gives quests; else false
    std::string marca(std::string_view /*npc*/) const { return {}; }  // "?", "!", "…" or "" over his head
    // After experience: full life, sound, quests that open.
    void subiu_nivel(double /*antes*/) {}
    // its materials join the tracker
    std::optional<AcaoDeItem> acao_anotar(std::string_view /*item*/) { return {}; }
    // The player has done it: goals and statistics hear it from `Jogo::evento`.
    void evento(std::string_view /*tipo*/, const Valor& /*d*/) {}
    Sinal<std::string> subclasse_liberada;  // by that quest

  private:
    Jogo& jogo_;
};
