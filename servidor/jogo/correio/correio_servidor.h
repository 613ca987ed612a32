// Still to be built; until then it changes nothing and forbids nothing.
//
// CorreioServidor carries letters with gold and things.
#pragma once

#include <string>

#include "servidor/rede/conexao.h"

class Servidor;

class CorreioServidor {
  public:
    explicit CorreioServidor(Servidor& s) : s_(s) {}

    // Gives the letter's number, 0 when it was not written. `para` {id, nome}, `anexos` [{itemId, qtd,
    // meta}].
    int64_t sistema(const Valor& /*para*/, const std::string& /*assunto*/, const std::string& /*texto*/,
                    const Valor& /*anexos*/ = {}, const std::string& /*de*/ = "Sistema") {
        return {};
    }

    void ao_entrar(const Conexao::Ref& /*cx*/) {}

  private:
    Servidor& s_;
};
