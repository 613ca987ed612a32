// FilaDeJurados is who is ready to judge others, in the order in which they came, and what is told of the judges
// until now: who listened, and who took money for it. The jailer shows both.
//
// Who is away or in jail keeps his place, and is passed over. A player judges but a few times a day.
#pragma once

#include <vector>

#include "servidor/rede/rotas.h"

class Servidor;

class FilaDeJurados {
  public:
    explicit FilaDeJurados(Servidor& s) : s_(s) {}

    std::vector<int64_t> todos() const;  // characters
    void tirar(int64_t id);

    Valor cadastrar(const Conexao::Ref& cx, const Valor& m);
    Valor sair(const Conexao::Ref& cx, const Valor& m);
    Valor ver(const Conexao::Ref& cx, const Valor& m);
    Valor estatisticas(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<FilaDeJurados> TIPOS[] = {{"juri:cadastrar", &FilaDeJurados::cadastrar},
                                                      {"juri:sairFila", &FilaDeJurados::sair},
                                                      {"juri:fila", &FilaDeJurados::ver},
                                                      {"juri:estatisticas", &FilaDeJurados::estatisticas}};

  private:
    Servidor& s_;
};
