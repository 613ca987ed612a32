// Bloqueios is a player's way to be left in peace: whom he blocked sends him neither words nor invitations.
#pragma once

#include <string_view>
#include <unordered_map>
#include <unordered_set>

#include "servidor/rede/rotas.h"

class Servidor;

class Bloqueios {
  public:
    explicit Bloqueios(Servidor& s) : s_(s) {}

    bool bloqueou(int64_t quem, int64_t a_quem) { return de(quem).contains(a_quem); }
    // The refusal when one of them has blocked the other, else null. `o_que`: "mensagens", "convites" …
    Valor barra(int64_t de, int64_t para, std::string_view o_que);
    Valor lista_de(int64_t id);  // [{persId, nome}]
    void esquecer() { blq_.clear(); }

    Valor ver(const Conexao::Ref& cx, const Valor& m);
    Valor bloquear(const Conexao::Ref& cx, const Valor& m);
    Valor desbloquear(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<Bloqueios> TIPOS[] = {{"social:bloqueados", &Bloqueios::ver},
                                                  {"social:bloquear", &Bloqueios::bloquear},
                                                  {"social:desbloquear", &Bloqueios::desbloquear}};

  private:
    std::unordered_set<int64_t>& de(int64_t id);

    Servidor& s_;
    // Every line of the chat asks: so they are read once for each character.
    std::unordered_map<int64_t, std::unordered_set<int64_t>> blq_;
};
