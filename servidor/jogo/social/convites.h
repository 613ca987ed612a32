// Convites is what players offer each other and answer within a minute: to trade, to join a party or a guild.
// An answer uses the invitation up, whatever comes of it.
#pragma once

#include <map>
#include <string>

#include "servidor/rede/rotas.h"

class Servidor;

class Convites {
  public:
    explicit Convites(Servidor& s) : s_(s) {}

    Valor mandar(const std::string& tipo, const Conexao::Ref& de, const Conexao::Ref& para,
                 const Valor& extra);
    Valor para(int64_t id) const;  // the list of those that he may still answer
    void esquecer(int64_t id);     // from him and to him
    void esquecer(int64_t a, int64_t b);
    void esquecer() { convites_.clear(); }

    Valor responder(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<Convites> TIPOS[] = {{"social:responder", &Convites::responder}};

  private:
    Servidor& s_;
    std::map<int64_t, Valor> convites_;  // {id, tipo, de, deNome, para, expira} and what its type adds
    int64_t ultimo_ = 0;
};
