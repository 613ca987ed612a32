#include "cliente/rodar_jogo.h"

#include <memory>

#include "cliente/atualizacao/atualizador.h"
#include "cliente/atualizacao/pacotes.h"
#include "cliente/base/config_jogo.h"
#include "cliente/principal.h"
#include "cliente/rede/rede.h"
#include "cliente/servidor_proprio.h"
#include "comum/dados.h"
#include "motor/palco/palco.h"

namespace {

int mostrar(Argumentos argumentos) {
    std::unique_ptr<ServidorProprio> proprio;
    if (TelaEntrada::endereco_dito(argumentos).empty() &&
        dados().motor()["cliente"]["servidorProprio"].logico()) {
        proprio = std::make_unique<ServidorProprio>();
        argumentos.juntar("--servidor-proprio=" + proprio->endereco());
    }
    Palco janela({.titulo = "Orvanth"});
    Ref<Principal> principal;
    const auto jogar = [&] { principal = &janela.raiz().criar<Principal>(argumentos); };
    if (pacotes().ligado() && !argumentos.tem("autoteste")) {
        auto& atualizador = janela.raiz().criar<Atualizador>();
        atualizador.pronto.ligar([&atualizador, jogar] {
            atualizador.liberar();
            jogar();
        });
    } else {
        jogar();
    }
    if (janela.quadro()) pacotes().vingou();
    while (janela.quadro()) {
    }
    if (principal) principal->concluir();
    config().concluir();
    rede().desconectar();
    return janela.codigo();
}

}  // namespace

int rodar_jogo(Argumentos argumentos) {
    pacotes().abrir(argumentos);
    const int codigo = mostrar(std::move(argumentos));
    pacotes().reiniciar();
    return codigo;
}
