// A running server with an administrator at her desk, who is not in the world.
#pragma once

#include "testes/casa/elenco.h"

class Escritorio : public Elenco {
  protected:
    Visita dona;

    void abrir(std::vector<std::string> argumentos = {}) {
        Elenco::abrir(std::move(argumentos));
        ASSERT_TRUE(dona.entrar(servidor->porta()));
        const Valor r = dona.pedir("conta:convidado");
        servidor->banco.executar(
            "UPDATE contas SET admin = 1, convidado = 0, email = 'dona@orvanth.test' WHERE id = ?",
            {r["conta"]["id"]});
        ASSERT_TRUE(dona.pedir("sessao", dic({{"token", r["token"]}}))["conta"]["admin"].logico());
    }
};
