// ConfigJogador keeps a copy of each player's own settings (sound, zoom, the place of the chat box), so that
// they follow the account to another device. What it does not know is dropped.
#pragma once

#include <cstdint>
#include <string_view>

#include "servidor/rede/conexao.h"

class Banco;

class ConfigJogador {
  public:
    static constexpr std::string_view TIPOS[] = {"config:ver", "config:salvar"};

    explicit ConfigJogador(Banco& banco) : banco_(banco) {}

    Valor tratar(const Conexao::Ref& cx, const Valor& m);

    // Only known settings, each within its range.
    static Valor limpar(const Valor& config);

  private:
    Valor do_banco(int64_t conta_id);

    Banco& banco_;
};
