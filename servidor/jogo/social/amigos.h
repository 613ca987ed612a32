// Amigos is friendships, and the questions that lead to them. A friendship holds both ways and outlasts the
// day; friends see each other come and go.
#pragma once

#include <vector>

#include "servidor/rede/rotas.h"

class Servidor;

class Amigos {
  public:
    explicit Amigos(Servidor& s) : s_(s) {}

    bool eh_amigo(int64_t a, int64_t b);
    bool pediu(int64_t de, int64_t para);
    std::vector<int64_t> de(int64_t id);
    Valor listas(int64_t id);             // {amigos, pedidos, enviados}
    void contar(int64_t id);              // his lists have changed
    bool desfazer(int64_t a, int64_t b);  // friendship and questions, both ways

    void entrou(const Conexao::Ref& cx);
    void depois_de_sair(int64_t id);

    Valor ver(const Conexao::Ref& cx, const Valor& m);
    Valor pedir(const Conexao::Ref& cx, const Valor& m);
    Valor responder(const Conexao::Ref& cx, const Valor& m);
    Valor remover(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<Amigos> TIPOS[] = {{"amigos:lista", &Amigos::ver},
                                               {"amigos:pedir", &Amigos::pedir},
                                               {"amigos:responder", &Amigos::responder},
                                               {"amigos:remover", &Amigos::remover}};

  private:
    Valor gente(const char* tabela_e_ordem, int64_t id);
    bool unir(int64_t a, int64_t b);

    Servidor& s_;
};
