// ConfigJogador keeps a copy of each player's own settings (sound, zoom, the place of the chat box), so that
// they follow the account to another device. What it does not know is dropped.
#pragma once

#include <cstdint>

#include "servidor/rede/rotas.h"

class Banco;

class ConfigJogador {
  public:
    explicit ConfigJogador(Banco& banco) : banco_(banco) {}

    Valor ver(const Conexao::Ref& cx, const Valor&);
    Valor salvar(const Conexao::Ref& cx, const Valor& m);  // {config}, as it was kept
    static constexpr Pedido<ConfigJogador> TIPOS[] = {{"config:ver", &ConfigJogador::ver},
                                                      {"config:salvar", &ConfigJogador::salvar}};

    // Only known settings, each within its range.
    static Valor limpar(const Valor& config);

  private:
    Valor do_banco(int64_t conta_id);

    Banco& banco_;
};
