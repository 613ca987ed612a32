/*
 * Runs the game from the user's folder to the exit code: it opens the packages, then the window,
 * lets an update go first if packages are on, and turns a missing window into words for the
 * player. mostrar holds the window, the loop and the world on this machine as locals, so they are
 * gone before rodar_jogo restarts anything.
 */
#include "cliente/rodar_jogo.h"

#include <cstdio>
#include <filesystem>
#include <optional>

#include "cliente/atualizacao/atualizador.h"
#include "cliente/atualizacao/pacotes.h"
#include "cliente/base/config_jogo.h"
#include "cliente/principal.h"
#include "cliente/rede/rede.h"
#include "cliente/servidor_proprio.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "motor/arquivos/arquivos.h"
#include "motor/palco/palco.h"

namespace {

constexpr const char* TITULO = "Orvanth";
constexpr int QUADROS_DE_PROVA = 2;

// Said in a box too: who starts a game from a menu sees no terminal.
int nao_abre(const Argumentos& argumentos, const std::string& por_que) {
    std::fprintf(stderr, "[orvanth] %s\n", por_que.c_str());
    if (!argumentos.tem("autoteste")) Palco::avisar(TITULO, por_que);
    return 1;
}

int mostrar(const Argumentos& argumentos) {
    // Declared before the window, so it is destroyed after it. It exists even when an address was
    // given, but then no world is opened.
    std::optional<ServidorProprio> proprio;
    if (dados().motor()["cliente"]["servidorProprio"].logico()) proprio.emplace();
    // It reads its world while the window opens.
    if (proprio && TelaEntrada::endereco_dito(argumentos).empty()) proprio->abrir();
    Palco janela({.titulo = TITULO});
    Ref<Principal> principal;
    const auto jogar = [&] { principal = &janela.raiz().criar<Principal>(argumentos); };
    if (pacotes().ligado() && !argumentos.tem("autoteste")) {
        auto& atualizador = janela.raiz().criar<Atualizador>();
        // jogar is copied into the listener, yet it refers to janela and principal, which live
        // until mostrar returns.
        atualizador.pronto.ligar([&atualizador, jogar] {
            atualizador.liberar();
            jogar();
        });
    } else {
        jogar();
    }
    // An update that falls before this could never fetch the one that mends it.
    for (int quadros = 0; janela.quadro();)
        if (principal && ++quadros == QUADROS_DE_PROVA) pacotes().vingou();
    pacotes().vingou();  // closed by the player, and not by a fall
    // The last save needs the line, so it goes out before the line is closed.
    if (principal) principal->concluir();
    config().concluir();
    rede().desconectar();
    return janela.codigo();
}

}  // namespace

int rodar_jogo(Argumentos argumentos) {
    std::error_code erro;
    // A folder that is already there is no error.
    std::filesystem::create_directories(pasta_do_usuario(), erro);
    if (erro)
        return nao_abre(argumentos,
                        frase("Não deu para criar a pasta em que o Orvanth guarda o que é seu, %s: %s.",
                              pasta_do_usuario(), em_palavras(erro)));
    pacotes().abrir(argumentos);
    try {
        const int codigo = mostrar(argumentos);
        pacotes().reiniciar();
        return codigo;
    } catch (const SemJanela& e) {
        if (e.ha_tela) std::fprintf(stderr, "[orvanth] %s\n", e.what());
        return nao_abre(
            argumentos,
            e.ha_tela ? "Este computador não tem OpenGL 3.3 nem OpenGL ES 3.0, de que o Orvanth precisa "
                        "para desenhar. Um driver de vídeo mais novo costuma resolver."
                      : "O Orvanth não achou uma tela para abrir a sua janela.");
    }
}
