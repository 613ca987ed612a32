// AntiBotServidor asks somebody who farms, every hour or so, to prove that he is a person: to read some letters, or
// with fingers to tap numbers in their order. Until then he gathers, hunts and harvests no more; who does not answer in
// time is put out.
//
// Only lines to paint leave the server (letras_tortas), never what they say. In a fight nobody is asked,
// and it stops the clock: who hunts is asked when it is over.
#pragma once

#include <optional>
#include <string>

#include "servidor/rede/rotas.h"

class Servidor;

class AntiBotServidor {
  public:
    explicit AntiBotServidor(Servidor& s);

    // Nothing: go on. Else the answer instead: the guard `humano` asks before work that pays.
    std::optional<Valor> conferir(const Conexao::Ref& cx, const std::string& tipo);
    void tick();  // each second

    Valor responder(const Conexao::Ref& cx, const Valor& m);
    Valor novo(const Conexao::Ref& cx, const Valor& m);
    Valor modo(const Conexao::Ref& cx, const Valor& m);
    Valor certa(const Conexao::Ref& cx) const;  // the answer that is right, for test servers

    static constexpr Pedido<AntiBotServidor> TIPOS[] = {{"antibot:responder", &AntiBotServidor::responder},
                                                        {"antibot:novo", &AntiBotServidor::novo},
                                                        {"antibot:modo", &AntiBotServidor::modo}};

  private:
    struct Desafio;
    struct Estado;
    struct Erros;
    void gerar(const Conexao::Ref& cx, double ate);
    void marcar(const Conexao::Ref& cx);  // when he is asked next
    void abrir(const Conexao::Ref& cx);
    static bool em_luta(const Conexao::Ref& cx);
    void registrar(const Conexao::Ref& cx, const char* que, const std::string& detalhe);

    Servidor& s_;
};
