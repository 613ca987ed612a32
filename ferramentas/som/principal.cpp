// oficina_som --saida=FOLDER [id …]: plays all music and effects of the game into the game package, with the
// table that says when each is heard. With ids, only these sounds and tracks.
#include <filesystem>
#include <fstream>
#include <functional>
#include <iostream>
#include <set>

#include "ferramentas/base/paralelo.h"
#include "ferramentas/som/sintese/catalogo.h"
#include "ferramentas/som/sintese/conselhos.h"
#include "motor/valores/json.h"

namespace {

// Both paths are relative: the tool has to be started in the folder that holds `ferramentas`.
constexpr const char* TEXTOS = "ferramentas/som";
constexpr const char* PLANO = "ferramentas/mapa/plano";

// One sound file still to be made. `arquivo` is its path within the package.
struct Trabalho {
    std::string arquivo;
    std::function<Onda()> gravar;
    double demora = 0;  // grows with the time it takes
};

// Lists one work for each track and each take of an effect. The works hold references to `estudio`
// and its effects, so it must outlive the list.
std::vector<Trabalho> trabalhos(const Estudio& estudio, const std::set<std::string>& so_estes) {
    const auto quero = [&](const std::string& id) { return so_estes.empty() || so_estes.contains(id); };
    std::vector<Trabalho> lista;
    for (const std::string& id : estudio.faixas()) {
        if (!quero(id)) continue;
        const Partitura& peca = estudio.partituras().at(id);
        // A score of 90 s with two entries in `segue` counts as 270. Effects below are weighed by
        // `laco` instead; the value only decides the order.
        const double demora = peca.segundos * static_cast<double>(1 + peca.segue.size());
        lista.push_back(
            {Estudio::arquivo_da_faixa(id), [&estudio, id] { return estudio.gravar_faixa(id); }, demora});
    }
    for (const Efeito& e : estudio.efeitos())
        for (int k = 0; quero(e.id) && k < e.tomadas; ++k)
            lista.push_back({Estudio::arquivo_do_efeito(e.id, k),
                             [&estudio, &e, k] { return estudio.gravar_efeito(e, k); }, e.laco});
    // The longest first, so that no core waits for a late one.
    std::ranges::stable_sort(lista, std::greater{}, &Trabalho::demora);
    return lista;
}

// Sounds that no text names any more must not stay in the package.
void tirar_velhos(const std::string& saida, const std::vector<Trabalho>& todos) {
    std::set<std::string> ficam;
    for (const auto& t : todos) ficam.insert(t.arquivo);
    for (const char* pasta : {"assets/musica", "assets/som"}) {
        // Paths are gathered first and removed afterwards, because a directory changed during the
        // walk may or may not show it.
        std::vector<std::filesystem::path> saem;
        for (const auto& e : std::filesystem::directory_iterator(saida + "/" + pasta))
            if (!ficam.contains(std::string(pasta) + "/" + e.path().filename().string()))
                saem.push_back(e.path());
        for (const auto& p : saem) std::filesystem::remove(p);
    }
}

void trabalhar(const std::string& saida, const std::set<std::string>& so_estes) {
    const Estudio estudio(TEXTOS);
    // Made before anything is played, so that an error thrown here leaves the package untouched.
    const Valor tabela = tabela_audio(estudio, TEXTOS, PLANO);
    const auto lista = trabalhos(estudio, so_estes);
    // Counted from several threads at once, hence atomic. One failure does not stop the other
    // works.
    std::atomic<int> faltas{0};
    para_cada_em_paralelo(lista.size(), [&](size_t i) {
        if (!gravar_onda(lista[i].gravar(), saida + "/" + lista[i].arquivo)) ++faltas;
    });
    // Stops before the clearing and the new table, so both wait for a run in which each file was
    // written.
    if (faltas) throw std::runtime_error(saida + ": sounds could not be written");
    // With ids the list is only a part, and tirar_velhos would delete all other sounds.
    if (!so_estes.empty()) return;
    tirar_velhos(saida, lista);
    std::filesystem::create_directories(saida + "/dados");
    std::ofstream texto(saida + "/dados/audio.json");
    texto << escrever_json_legivel(tabela);
    // The flush brings out a failed opening as well as a full disk.
    if (!texto.flush()) throw std::runtime_error(saida + "/dados/audio.json could not be written");
}

// Prints the length and the advice for each score asked for, and writes no file.
void aconselhar(const std::set<std::string>& so_estas) {
    const Estudio estudio(TEXTOS);
    for (const auto& [id, peca] : estudio.partituras()) {
        if (!so_estas.empty() && !so_estas.contains(id)) continue;
        std::cout << id << ": " << std::lround(peca.segundos) << " s\n";
        for (const std::string& c : conselhos(peca)) std::cout << "  " << c << '\n';
    }
}

}  // namespace

// Each word that is no option counts as an id. `--conselhos` wins over `--saida`; the exit code is
// 2 for wrong use and 1 for a failure.
int main(int quantos, char** palavras_dadas) {
    std::string saida;
    std::set<std::string> so_estes;
    bool conselhos_pedidos = false;
    for (const std::string& p : std::vector<std::string>(palavras_dadas + 1, palavras_dadas + quantos))
        if (p.starts_with("--saida="))
            saida = p.substr(8);
        else if (p == "--conselhos")
            conselhos_pedidos = true;
        else
            so_estes.insert(p);
    if (saida.empty() && !conselhos_pedidos) {
        std::cerr << "usage: oficina_som --saida=FOLDER [id ...]\n"
                     "       oficina_som --conselhos [score ...]\n";
        return 2;
    }
    try {
        if (conselhos_pedidos)
            aconselhar(so_estes);
        else
            trabalhar(saida, so_estes);
        return 0;
    } catch (const std::exception& e) {
        std::cerr << e.what() << '\n';
        return 1;
    }
}
