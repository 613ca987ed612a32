// lancar: makes a release of the game as it was built. LEIAME.md tells how.
#include <spawn.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <exception>
#include <filesystem>
#include <map>
#include <stdexcept>
#include <string>
#include <vector>

#include "ferramentas/lancamento/lancamento.h"
#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/assinatura.h"

namespace {

constexpr const char* USO =
    "lancar --nova-chave=FILE\n"
    "lancar --chave=FILE --servidor=wss://… --saida=FOLDER\n";

// Any text at all counts as failure, the usage text too: it goes to stderr and the exit status is
// 1. Empty text prints nothing and gives 0.
int dizer(const std::string& erro) {
    if (!erro.empty()) std::fprintf(stderr, "%s\n", erro.c_str());
    return erro.empty() ? 0 : 1;
}

std::string criar_chave(const std::string& arquivo) {
    // An installed game carries the public half of one key, so writing over the file would lose
    // the private half that goes with it.
    if (std::filesystem::exists(arquivo)) return arquivo + " exists already";
    umask(077);  // nobody else may read it
    return gravar_arquivo(arquivo, nova_chave_privada()) ? "" : "could not write " + arquivo;
}

void rodar(std::vector<std::string> partes) {
    // argv needs writable, null-terminated strings and a null pointer at its end. The pointers
    // lead into partes, so partes must not change until the child has been started.
    std::vector<char*> argumentos;
    for (std::string& p : partes) argumentos.push_back(p.data());
    argumentos.push_back(nullptr);
    pid_t filho = 0;
    // Starts as a failure, so a program that could not be spawned ends in the same exception as
    // one that was killed or exited with a status other than 0.
    int fim = 1;
    if (posix_spawnp(&filho, argumentos[0], nullptr, nullptr, argumentos.data(), environ) == 0)
        waitpid(filho, &fim, 0);
    if (fim != 0) throw std::runtime_error(partes[0] + " failed");
}

// For players who come to the site: a page, and the game in one file.
void fazer_site(const std::string& saida) {
    // tar writes under the second name and the rename comes last, so the name that players
    // download never holds half an archive.
    const std::string site = saida + "/site", jogo = site + "/orvanth-linux.tar.gz", parte = jogo + ".parte";
    std::filesystem::create_directories(site);
    rodar({"tar", "-C", saida, "--owner=0", "--group=0", "-czf", parte, "orvanth-linux"});
    std::filesystem::rename(parte, jogo);
    std::filesystem::copy_file(PAGINA_DO_SITE, site + "/index.html",
                               std::filesystem::copy_options::overwrite_existing);
    para_todos(site);
}

std::string fazer(const std::string& chave, const std::string& servidor, const std::string& saida) {
    const std::string pacote = ::pacote().raiz(), magro = saida + "/programa";
    std::filesystem::create_directories(saida);
    // Players have no use for what only a debugger reads: most of the program's size.
    rodar({"strip", "-o", magro, std::filesystem::path(pacote).parent_path() / "orvanth"});
    const std::string erro =
        lancar({.pacote = pacote, .programa = magro, .saida = saida, .chave = chave, .servidor = servidor});
    std::filesystem::remove(magro);
    // This packs the orvanth-linux folder that lancar has just put in place, so it has to wait for
    // its success.
    if (erro.empty()) fazer_site(saida);
    return erro;
}

}  // namespace

int main(int argc, char** argv) try {
    std::map<std::string, std::string> dito;
    for (int i = 1; i < argc; ++i) {
        const std::string a = argv[i];
        const size_t igual = a.find('=');
        // Splits at the first =, so a value may contain more of them. Arguments without one are
        // passed over.
        if (igual != a.npos) dito[a.substr(0, igual)] = a.substr(igual + 1);
    }
    if (dito.contains("--nova-chave")) return dizer(criar_chave(dito["--nova-chave"]));
    if (dito["--chave"].empty() || dito["--servidor"].empty() || dito["--saida"].empty()) return dizer(USO);
    return dizer(fazer(ler_arquivo(dito["--chave"]).value_or(""), dito["--servidor"], dito["--saida"]));
} catch (const std::exception& erro) {
    return dizer(erro.what());
}
