// The figures workshop: draws everybody in the game into the package folder, with the table `characters`.
#include <chrono>
#include <exception>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <mutex>
#include <set>
#include <string>

#include "ferramentas/arte_figuras/pacote/lista.h"
#include "ferramentas/arte_figuras/pacote/tabela.h"
#include "ferramentas/base/paralelo.h"
#include "motor/valores/json.h"

namespace {

constexpr std::string_view SAIDA = "--saida=";

// The old drawings go before the lists are read, so a run that fails later leaves the package
// without them.
void fazer(const std::string& pacote) {
    // Figures that left the cast must not stay in the package.
    std::filesystem::remove_all(pacote + "/assets/figuras");
    std::filesystem::remove_all(pacote + "/assets/heroi_selecao");

    const Lista lista("ferramentas/arte_figuras/dados");
    const auto& pedidos = lista.pedidos();
    // Sized before the parallel loop, so that each task writes its own slot without a lock and the
    // order matches `pedidos`.
    std::vector<Medidas> medidas(pedidos.size());
    std::mutex trava;
    std::string erro;
    para_cada_em_paralelo(pedidos.size(), [&](size_t i) {
        try {
            medidas[i] = gravar_folhas(pedidos[i], pacote);
        } catch (const std::exception& e) {
            // Tasks share `erro`, hence the lock. When several figures fail, the last one to get
            // here is the one reported.
            const std::lock_guard tranca(trava);
            erro = pedidos[i].id + ": " + e.what();
        }
    });
    if (!erro.empty()) throw std::runtime_error(erro);

    // A set, because many figures share a width. Half widths 9 and 0 add only 9, while 9 and 14
    // add both.
    std::set<int> sombras;
    for (const Medidas& m : medidas)
        sombras.insert({m.meia_sombra, std::max(m.meia_sombra, m.meia_sombra_de_lado)});
    for (int meia : sombras) gravar_sombra(meia, pacote);

    std::filesystem::create_directories(pacote + "/dados");
    std::ofstream tabela(pacote + "/dados/characters.json");
    tabela << escrever_json(tabela_de_figuras(pedidos, medidas));
    // The flush pushes out what is still buffered, so a full disk or a file that did not open is
    // noticed here.
    if (!tabela.flush()) throw std::runtime_error("cannot write the table of figures");
    std::cout << pedidos.size() << " figures\n";
}

}  // namespace

// The last --saida wins and other arguments are ignored. Returns 2 for a missing folder and 1 for
// a failed run.
int main(int quantos, char** argumentos) {
    std::string pacote;
    for (int i = 1; i < quantos; ++i) {
        const std::string_view a = argumentos[i];
        if (a.starts_with(SAIDA)) pacote = a.substr(SAIDA.size());
    }
    if (pacote.empty()) {
        std::cerr << "usage: oficina_figuras --saida=<package folder>\n";
        return 2;
    }
    try {
        fazer(pacote);
    } catch (const std::exception& e) {
        std::cerr << "oficina_figuras: " << e.what() << "\n";
        return 1;
    }
}
