// Where the program begins: with "--servidor" it is the server, without it the game.
#include <csignal>
#include <cstdio>
#include <memory>

#include "cliente/principal.h"
#include "cliente/servidor_proprio.h"
#include "comum/argumentos.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/rede.h"
#include "motor/palco/palco.h"
#include "motor/tempo/laco.h"
#include "servidor/servidor.h"

namespace {

constexpr double FPS_DO_SERVIDOR = 60;
constexpr double OLHAR_O_FIM_S = 0.1;

volatile std::sig_atomic_t pediram_o_fim = 0;

// Who is in the world is stored there as if the player had left, then the server ends.
void fechar(Servidor& servidor) {
    for (const auto& cx : servidor.rede.conexoes()) servidor.rede.perder(cx->id);
    laco().parar();
}

int rodar_servidor(const Argumentos& argumentos) {
    // Whoever watches the log through a pipe sees each line when it is written.
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    Servidor servidor(argumentos);
    if (!servidor.iniciar()) return 1;
    for (const int sinal : {SIGTERM, SIGINT}) std::signal(sinal, [](int) { pediram_o_fim = 1; });
    laco().cada(OLHAR_O_FIM_S, [&servidor] {
        if (pediram_o_fim) fechar(servidor);
    });
    laco().rodar(static_cast<int>(JS::ou(dados().motor()["servidor"]["fpsMax"], FPS_DO_SERVIDOR)));
    return 0;
}

int rodar_jogo(Argumentos argumentos) {
    std::unique_ptr<ServidorProprio> proprio;
    if (TelaEntrada::endereco_dito(argumentos).empty() &&
        dados().motor()["cliente"]["servidorProprio"].logico()) {
        proprio = std::make_unique<ServidorProprio>();
        argumentos.juntar("--servidor-proprio=" + proprio->endereco());
    }
    Palco janela({.titulo = "Orvanth"});
    janela.raiz().criar<Principal>(std::move(argumentos));
    while (janela.quadro()) {
    }
    rede().desconectar();
    return janela.codigo();
}

}  // namespace

int main(int argc, char** argv) {
    const Argumentos argumentos(argc, argv);
    return argumentos.tem("servidor") ? rodar_servidor(argumentos) : rodar_jogo(argumentos);
}
