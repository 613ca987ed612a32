// Where the program begins: with "--servidor" it is the server, without it the game.
#include <sys/prctl.h>

#include <csignal>
#include <cstdio>
#include <utility>

#include "cliente/rodar_jogo.h"
#include "comum/argumentos.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "motor/tempo/laco.h"
#include "servidor/banco/reserva.h"
#include "servidor/servidor.h"

// Memory that nobody needs any more goes back to the system on a thread of its own: the game does not wait
// for it.
extern "C" const char* malloc_conf;
const char* malloc_conf = "background_thread:true";

namespace {

constexpr double FPS_DO_SERVIDOR = 60;
constexpr double OLHAR_O_FIM_S = 0.1, AVISAR_S = 0.2, CUIDAR_DO_DISCO_S = 1;
constexpr int REINICIO = 4015;

volatile std::sig_atomic_t pediram_o_fim = 0;

// Everybody is told, and stored as if he had left; then the server ends.
void fechar(Servidor& servidor, const char* aviso) {
    servidor.rede.fechar_entrada();
    for (const auto& cx : servidor.rede.conexoes()) servidor.rede.derrubar(cx->id, aviso, REINICIO);
    laco().depois(AVISAR_S, [&servidor] {
        for (const auto& cx : servidor.rede.conexoes()) servidor.rede.perder(cx->id);
        if (servidor.manutencao.tirar_ausentes) servidor.manutencao.tirar_ausentes();  // nobody stays behind
        laco().parar();
    });
}

int rodar_servidor(const Argumentos& argumentos) {
    // Whoever watches the log through a pipe sees each line when it is written.
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    // Where the kernel joins small pages into large ones by itself, thousands of players wait for it.
    prctl(PR_SET_THP_DISABLE, 1, 0, 0, 0);
    // Without them players would come back with one life and no skills.
    if (dados().nomes().empty()) {
        std::fprintf(stderr, "[servidor] não achei o jogo: a pasta \"pacote\" fica ao lado do programa\n");
        return 1;
    }
    Servidor servidor(argumentos);
    if (!servidor.iniciar()) return 1;
    for (const int sinal : {SIGTERM, SIGINT}) std::signal(sinal, [](int) { pediram_o_fim = 1; });
    // Guests stay for ever where a game has brought its own world, and the next game brings it again.
    const char* aviso =
        argumentos.tem("convidados-ficam")
            ? "O jogo que abriu este mundo fechou. Volte quando quiser: ele abre de novo com você."
            : "O servidor vai reiniciar. Volte em um minuto.";
    laco().cada(OLHAR_O_FIM_S, [&servidor, aviso] {
        if (std::exchange(pediram_o_fim, 0)) fechar(servidor, aviso);
    });
    laco().cada(CUIDAR_DO_DISCO_S, [&servidor] { reserva::cuidar(servidor.banco.arquivo()); });
    laco().fatiar_temporizadores();
    laco().rodar(static_cast<int>(JS::ou(dados().motor()["servidor"]["fpsMax"], FPS_DO_SERVIDOR)));
    return 0;
}

}  // namespace

int main(int argc, char** argv) {
    const Argumentos argumentos(argc, argv);
    if (argumentos.tem("help")) return std::fwrite(AJUDA.data(), AJUDA.size(), 1, stdout) == 1 ? 0 : 1;
    if (const std::string estranho = argumentos.desconhecido(); !estranho.empty()) {
        std::fprintf(stderr, "[orvanth] não conheço \"%s\": --help mostra o que há\n", estranho.c_str());
        return 2;
    }
    return argumentos.tem("servidor") ? rodar_servidor(argumentos) : rodar_jogo(argumentos);
}
