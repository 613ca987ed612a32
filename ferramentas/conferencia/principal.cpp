// conferir_pacote: reads the finished game package as the game will and lists what is wrong with it. Ends
// with 1 when it found anything. ORV_PACOTE names the package; else it is the one beside the program.
#include <cstdio>
#include <cstring>
#include <exception>

#include "ferramentas/conferencia/conferencias.h"
#include "motor/arquivos/arquivos.h"

int main(int argc, char** argv) try {
    // What ctest takes for "there was nothing to test".
    constexpr int SEM_PACOTE = 77;
    const std::string indice = pacote().arquivo_em_disco("dados/game.json");
    if (indice.empty()) {
        std::fprintf(stderr, "there is no game package\n");
        return SEM_PACOTE;
    }
    const bool so_tabelas = argc > 1 && !std::strcmp(argv[1], "--tabelas");
    Achados achados;
    const Nomes nomes;
    conferir_referencias(nomes, achados);
    conferir_ajustes(nomes, achados);
    conferir_regras(nomes, achados);
    conferir_missoes(nomes, achados);
    if (!so_tabelas) {
        conferir_arquivos(nomes, achados);
        conferir_mapa(indice.substr(0, indice.size() - std::strlen("/dados/game.json")), achados);
    }
    return achados.concluir() ? 0 : 1;
} catch (const std::exception& erro) {
    std::fprintf(stderr, "%s\n", erro.what());
    return 1;
}
