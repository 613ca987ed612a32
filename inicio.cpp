// Where the program begins: with "--servidor" it is the server, without it the game.
#include <cstdio>

#include "comum/argumentos.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "motor/tempo/laco.h"
#include "servidor/servidor.h"

namespace {

constexpr double FPS_DO_SERVIDOR = 60;

int rodar_servidor(const Argumentos& argumentos) {
    // Whoever watches the log through a pipe sees each line when it is written.
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    Servidor servidor(argumentos);
    if (!servidor.iniciar()) return 1;
    laco().rodar(static_cast<int>(JS::ou(dados().motor()["servidor"]["fpsMax"], FPS_DO_SERVIDOR)));
    return 0;
}

}  // namespace

int main(int argc, char** argv) {
    const Argumentos argumentos(argc, argv);
    if (argumentos.tem("servidor")) return rodar_servidor(argumentos);
    std::fprintf(stderr, "O jogo ainda não abre: falta o cliente. O servidor abre com --servidor.\n");
    return 1;
}
