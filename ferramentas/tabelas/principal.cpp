// oficina_tabelas --saida=FOLDER [--pacote=FOLDER]: the tables that people write in dados/, as the game reads
// them: with their series written out. They also join the package, but for those that a workshop finishes
// there.
#include <algorithm>
#include <array>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>

#include "ferramentas/tabelas/series.h"
#include "motor/arquivos/arquivos.h"
#include "motor/valores/json.h"

namespace {

// The map says where fish, plants and people are, the rooms' workshop lays the dungeons.
constexpr std::array<std::string_view, 4> TERMINADAS_ADIANTE = {"fishing.json", "masmorras.json",
                                                                "quests.json", "resources.json"};

Valor ler(const std::filesystem::path& caminho) {
    ErroJson erro;
    const auto v = ler_json(ler_arquivo(caminho.string()).value_or(""), &erro);
    if (!v) throw std::runtime_error("line " + std::to_string(erro.linha) + ": " + erro.mensagem);
    return *v;
}

}  // namespace

int main(int argc, char** argv) {
    std::string saida, pacote;
    for (int i = 1; i < argc; ++i) {
        const std::string_view a = argv[i];
        if (a.starts_with("--saida=")) saida = a.substr(8);
        if (a.starts_with("--pacote=")) pacote = a.substr(9);
    }
    if (saida.empty()) {
        std::fprintf(stderr, "usage: oficina_tabelas --saida=FOLDER [--pacote=FOLDER]\n");
        return 2;
    }
    int erros = 0;
    const auto com_erro = [&](const std::filesystem::path& arquivo, auto f) {
        try {
            f();
        } catch (const std::exception& e) {
            std::fprintf(stderr, "%s: %s\n", arquivo.c_str(), e.what());
            ++erros;
        }
    };
    const std::filesystem::path pasta = "dados", lista_de_series = pasta / "_series.json";
    Valor series;
    com_erro(lista_de_series, [&] { series = ler(lista_de_series); });
    for (const auto& f : std::filesystem::directory_iterator(pasta)) {
        const std::string nome = f.path().filename().string();
        if (nome.starts_with('_') || f.path().extension() != ".json") continue;
        com_erro(f.path(), [&] {
            const std::string tabela = escrever_json_legivel(abrir_series(ler(f.path()), series));
            const std::string no_pacote = pacote + "/" + nome;
            const bool terminada =
                std::ranges::count(TERMINADAS_ADIANTE, nome) && std::filesystem::exists(no_pacote);
            if (!gravar_se_mudou(saida + "/" + nome, tabela) ||
                (!pacote.empty() && !terminada && !gravar_arquivo(no_pacote, tabela)))
                throw std::runtime_error("cannot write it");
        });
    }
    return erros ? 1 : 0;
}
