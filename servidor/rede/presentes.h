// Presentes is who is in the world now: the connections whose character is there, in the order in which they
// came. Whoever left in the middle of a fight stays on this list until the character may go, though the
// player's line is closed.
//
//   for (const Conexao::Ref& cx : presentes.todos()) …      // nobody may come or go meanwhile: else copy it
//   if (const auto cx = presentes.do_personagem(id)) …
#pragma once

#include <cstdint>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "servidor/rede/conexao.h"

class Presentes {
  public:
    const std::vector<Conexao::Ref>& todos() const { return todos_; }
    // Null when that character is not in the world.
    Conexao::Ref do_personagem(int64_t pers_id) const;
    Conexao::Ref do_jid(std::string_view jid) const;  // "p17", as players' games name him
    bool tem(const Conexao::Ref& cx) const { return do_personagem(cx->pers_id()) == cx; }

    // The connection's character has come, or goes. Call `tirar` while the connection still holds it.
    void por(const Conexao::Ref& cx);
    void tirar(const Conexao::Ref& cx);

  private:
    std::vector<Conexao::Ref> todos_;
    std::unordered_map<int64_t, Conexao::Ref> por_personagem_;
};
