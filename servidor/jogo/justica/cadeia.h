// Cadeia keeps prisoners in their cell. His game takes him there; a changed one finds that nothing counts that he does
// elsewhere: the server sees him in the cell. When his time is over he stands in the town of his trial at once.
// Packages stay where he was caught.
#pragma once

#include <string>
#include <string_view>

#include "servidor/rede/conexao.h"

class Servidor;

class Cadeia {
  public:
    static constexpr const char *TRIBUNAL = "julgamento", *CELA = "int:cela";

    explicit Cadeia(Servidor& s) : s_(s) {}

    static bool no_tribunal(std::string_view mapa);
    // Why he may not be in that map; nothing when he may.
    static const char* barrado(const Conexao::Ref& cx, std::string_view mapa);
    void tick();  // each second

  private:
    void trancar(const Conexao::Ref& cx);
    void soltar(const Conexao::Ref& cx);
    void tirar_pacotes(const Conexao::Ref& cx);

    Servidor& s_;
};
