// ClienteWeb is the player's end of a WebSocket. Its functions are called on the game thread, once a frame.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "motor/rede/ligacao.h"
#include "motor/tempo/vida.h"

class ClienteWeb {
  public:
    enum class Estado { FECHADO, ABRINDO, ABERTO };

    std::function<void()> ao_abrir;
    std::function<void(Valor mensagem)> ao_receber;
    std::function<void()> ao_fechar;      // also when it never opened; not after `fechar`
    std::vector<std::string> de_ninguem;  // beginnings of messages that nobody here reads; before `abrir`

    ClienteWeb();
    ~ClienteWeb();
    ClienteWeb(const ClienteWeb&) = delete;

    // "ws://…" or "wss://…". False for an address of another kind. Leaves the line that was open before.
    bool abrir(const std::string& endereco);
    Estado estado() const { return estado_; }
    void enviar(std::string_view texto);
    void fechar();

  private:
    void colher();
    void entregar();

    Vida vida_;
    Estado estado_ = Estado::FECHADO;
    int64_t numero_ = 0;
    std::string saida_;
    std::shared_ptr<CaixaWeb> caixa_;
    std::shared_ptr<Ligacao> ligacao_;
};
