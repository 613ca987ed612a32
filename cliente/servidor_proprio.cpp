#include "cliente/servidor_proprio.h"

#include "motor/arquivos/arquivos.h"
#include "motor/rede/porta_livre.h"

ServidorProprio::ServidorProprio() : trava_(no_usuario("servidor/trava")) {
    if (!trava_.minha()) {
        endereco_ = trava_.recado();
        return;
    }
    const int porta = porta_livre(), painel = porta_livre();
    endereco_ = "ws://127.0.0.1:" + std::to_string(porta);
    trava_.escrever(endereco_);
    processo_ =
        std::make_unique<Processo>(std::vector<std::string>{"--servidor", "--porta=" + std::to_string(porta),
                                                            "--porta-painel=" + std::to_string(painel)},
                                   no_usuario("servidor/registro.txt"));
}
