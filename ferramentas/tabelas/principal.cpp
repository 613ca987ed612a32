// oficina_tabelas --saida=FOLDER: the tables that people write in dados/, as the game reads them: with their
// series written out.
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

Valor ler(const std::filesystem::path& caminho) {
    ErroJson erro;
    const auto v = ler_json(ler_arquivo(caminho.string()).value_or(""), &erro);
    if (!v) throw std::runtime_error("line " + std::to_string(erro.linha) + ": " + erro.mensagem);
    return *v;
}

}  // namespace

int main(int argc, char** argv) {
    std::string saida;
    for (int i = 1; i < argc; ++i)
        if (const std::string_view a = argv[i]; a.starts_with("--saida=")) saida = a.substr(8);
    if (saida.empty()) {
        std::fprintf(stderr, "usage: oficina_tabelas --saida=FOLDER\n");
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
            if (!gravar_arquivo(saida + "/" + nome,
                                escrever_json_legivel(abrir_series(ler(f.path()), series))))
                throw std::runtime_error("cannot write it");
        });
    }
    return erros ? 1 : 0;
}
