// lancar: makes a release of the game as it was built. LEIAME.md tells how.
#include <sys/stat.h>

#include <cstdio>
#include <exception>
#include <filesystem>
#include <map>
#include <string>

#include "ferramentas/lancamento/lancamento.h"
#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/assinatura.h"

namespace {

constexpr const char* USO =
    "lancar --nova-chave=FILE\n"
    "lancar --chave=FILE --servidor=wss://… --saida=FOLDER\n";

int dizer(const std::string& erro) {
    if (!erro.empty()) std::fprintf(stderr, "%s\n", erro.c_str());
    return erro.empty() ? 0 : 1;
}

std::string criar_chave(const std::string& arquivo) {
    if (std::filesystem::exists(arquivo)) return arquivo + " exists already";
    umask(077);  // nobody else may read it
    return gravar_arquivo(arquivo, nova_chave_privada()) ? "" : "could not write " + arquivo;
}

}  // namespace

int main(int argc, char** argv) try {
    std::map<std::string, std::string> dito;
    for (int i = 1; i < argc; ++i) {
        const std::string a = argv[i];
        const size_t igual = a.find('=');
        if (igual != a.npos) dito[a.substr(0, igual)] = a.substr(igual + 1);
    }
    if (dito.contains("--nova-chave")) return dizer(criar_chave(dito["--nova-chave"]));
    if (dito["--chave"].empty() || dito["--servidor"].empty() || dito["--saida"].empty()) return dizer(USO);
    const std::string pacote = ::pacote().raiz();
    return dizer(lancar({.pacote = pacote,
                         .programa = std::filesystem::path(pacote).parent_path() / "orvanth",
                         .saida = dito["--saida"],
                         .chave = ler_arquivo(dito["--chave"]).value_or(""),
                         .servidor = dito["--servidor"]}));
} catch (const std::exception& erro) {
    return dizer(erro.what());
}
