// Makes the geography of the game package from the plan of the world.
#include <chrono>
#include <cstdio>
#include <exception>
#include <string>
#include <string_view>

#include "ferramentas/mapa/mundo/alcance.h"
#include "ferramentas/mapa/mundo/chao.h"
#include "ferramentas/mapa/mundo/lugares.h"
#include "ferramentas/mapa/mundo/natureza.h"
#include "ferramentas/mapa/mundo/pedacos.h"
#include "ferramentas/mapa/mundo/pessoas.h"
#include "ferramentas/mapa/mundo/tabelas.h"
#include "ferramentas/mapa/mundo/vila.h"

// Turns the plan of the world into the files of the package. Land comes first, roads are traced
// over it, and one Cenario then goes through every building step and on to the writers, so the
// order of the calls is the order in which the world takes shape. A call without --saida ends with
// 2; a std::exception from any step is printed and ends with 1.
int main(int argc, char** argv) try {
    std::string saida, dados = "dados";
    for (int i = 1; i < argc; ++i) {
        const std::string_view a = argv[i];
        // Both prefixes are 8 characters long, hence substr(8). The last of two equal options
        // wins, and other arguments are passed over.
        if (a.starts_with("--saida=")) saida = a.substr(8);
        if (a.starts_with("--dados=")) dados = a.substr(8);
    }
    if (saida.empty()) {
        std::fprintf(stderr, "usage: oficina_mapa --saida=<package folder> [--dados=<folder of tables>]\n");
        return 2;
    }
    auto antes = std::chrono::steady_clock::now();
    // Sets the clock back after printing, so each figure covers only the time since the line
    // before it.
    auto feito = [&](const char* que) {
        const auto agora = std::chrono::steady_clock::now();
        std::printf("[mapa] %s %.1f s\n", que, std::chrono::duration<double>(agora - antes).count());
        antes = agora;
    };
    const Plano plano = ler_plano("ferramentas/mapa/plano");
    std::vector<Cena> cenas = ler_cenas("ferramentas/mapa/plano/cenas.txt");
    // From here on cenas holds both lists, and towns and nature alike draw on it.
    for (Cena& daqui : ler_cenas("ferramentas/mapa/plano/terras.txt")) cenas.push_back(std::move(daqui));
    const std::vector<Cena> bairros = ler_cenas("ferramentas/mapa/plano/vilas.txt");
    const std::vector<Cena> pracas = ler_cenas("ferramentas/mapa/plano/pracas.txt");
    const std::vector<Cena> marcos = ler_cenas("ferramentas/mapa/plano/marcos.txt");
    const std::vector<Cena> paisagens = ler_cenas("ferramentas/mapa/plano/paisagens.txt");
    Terreno terreno(plano);
    feito("land");
    const Estradas estradas = tracar_estradas(plano, terreno);
    // These lines only warn: the run goes on and can still end with 0.
    for (const std::string& f : estradas.faltas) std::fprintf(stderr, "[mapa] %s\n", f.c_str());
    feito("roads");
    Cenario cenario(plano, terreno, estradas);
    assentar_chao(cenario);
    abrir_estradas(cenario);
    construir_lugares(cenario, marcos);
    construir_vilas(cenario, cenas, bairros, pracas);
    feito("places");
    abrir_pocas(cenario);
    erguer_serras(cenario);
    plantar(cenario, cenas, paisagens);
    ligar_clareiras(cenario);
    arrematar_chao(cenario);
    dar_lugar_a_todos(cenario);
    feito("nature");
    // Writing waits until land, places and nature are done, so an exception in those steps skips
    // all the writers.
    gravar_pedacos(cenario, saida + "/mapa");
    gravar_tabelas(cenario, saida);
    gravar_pesca(cenario, saida, dados);
    gravar_recursos(cenario, saida, dados);
    completar_missoes(cenario, saida, dados);
    gravar_guia(cenario, saida + "/mapa");
    gravar_retratos(cenario, saida);
    feito("files");
    std::printf("[mapa] %zu things, %zu people and doors\n", cenario.coisas.size(), cenario.figuras.size());
    return 0;
} catch (const std::exception& erro) {
    std::fprintf(stderr, "[mapa] %s\n", erro.what());
    return 1;
}
