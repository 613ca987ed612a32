// oficina_icones --saida=FOLDER [--dados=FOLDER]: draws icons, effects and interface pictures into the game
// package, with the tables that name them. The icons follow from what the game's tables ask for.
// oficina_icones --lista prints the names of all effects with their frames, --ultfx the entries of
// game.ultFx.
#include <iostream>

#include "ferramentas/arte_icones/pacote/efeitos.h"
#include "ferramentas/arte_icones/pacote/encomendas.h"

int main(int argc, char** argv) {
    std::string saida, dados = "dados";
    for (int i = 1; i < argc; ++i) {
        const std::string_view a = argv[i];
        if (a.starts_with("--saida="))
            saida = a.substr(8);
        else if (a.starts_with("--dados="))
            dados = a.substr(8);
        else if (a == "--lista") {
            for (const icones::Efeito& e : icones::ler_efeitos())
                std::cout << e.nome << ' ' << icones::efeito(e.receita).size() << '\n';
            return 0;
        } else if (a == "--ultfx")
            return std::cout << icones::tabela_ult_fx(), 0;
    }
    if (saida.empty()) {
        std::cerr << "usage: oficina_icones --saida=FOLDER [--dados=FOLDER]\n";
        return 2;
    }
    try {
        icones::Encomendas e;
        icones::pedir_interface(e);
        icones::pedir_efeitos(e);
        icones::pedir_icones(e, dados);
        const std::vector<std::string> erros = e.entregar(saida);
        for (const std::string& erro : erros) std::cerr << erro << '\n';
        std::cout << e.quantas() << " pictures\n";
        return erros.empty() ? 0 : 1;
    } catch (const std::exception& erro) {
        std::cerr << "oficina_icones: " << erro.what() << '\n';
        return 1;
    }
}
