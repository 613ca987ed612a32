#include "cliente/servidor_proprio.h"

#include "motor/arquivos/arquivos.h"

namespace {
ServidorProprio* este = nullptr;
}

bool ServidorProprio::trabalha() { return este && este->processo_ && este->processo_->vivo(); }

ServidorProprio::~ServidorProprio() { este = nullptr; }

ServidorProprio::ServidorProprio() : trava_(no_usuario("servidor/trava")) {
    este = this;
    if (!trava_.minha()) {
        endereco_ = trava_.recado();
        return;
    }
    const std::string porta = std::to_string(porta_.numero()), painel = std::to_string(painel_.numero());
    endereco_ = "ws://127.0.0.1:" + porta;
    trava_.escrever(endereco_);
    processo_ = std::make_unique<Processo>(
        std::vector<std::string>{"--servidor", "--porta=" + porta, "--porta-painel=" + painel},
        no_usuario("servidor/registro.txt"));
}
