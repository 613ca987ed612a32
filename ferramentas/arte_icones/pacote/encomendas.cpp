/*
 * Keeps orders as functions under their target path and runs them only when entregar() is called,
 * so that drawing can be spread over threads. After the writing, files in the workshop's own
 * folders that nobody ordered are removed, and the two name tables are written last. All orders
 * therefore have to be in before entregar(): a path that is missing by then counts as stale. The
 * recipe reader shared by the ordering functions is here too.
 */
#include "ferramentas/arte_icones/pacote/encomendas.h"

#include <filesystem>
#include <mutex>
#include <stdexcept>

#include "ferramentas/arte_icones/desenho/composicao.h"
#include "ferramentas/base/paralelo.h"
#include "motor/arquivos/arquivos.h"
#include "motor/valores/json.h"

namespace icones {
namespace {

// "\r" is cut as well, so recipes with Windows line ends read the same. Text of blanks alone gives
// "".
std::string aparar(std::string_view s) {
    const size_t de = s.find_first_not_of(" \t\r"), ate = s.find_last_not_of(" \t\r");
    return de == std::string_view::npos ? "" : std::string(s.substr(de, ate - de + 1));
}

}  // namespace

// A second order for the same path replaces the first.
void Encomendas::arquivo(const std::string& caminho, Fazer fazer) { pedidos_[caminho] = std::move(fazer); }

// Copies its arguments into the closure, because the drawing happens long after this call has
// returned.
void Encomendas::png(const std::string& caminho, std::function<Tela()> desenhar, int vezes) {
    arquivo(caminho, [=] { return codificar_png(desenhar().imagem(vezes)); });
}

std::vector<std::string> Encomendas::entregar(const std::string& pasta) const {
    // Parallel tasks need access by index, which a map lacks. The pointers stay valid because
    // nothing alters the map during delivery.
    std::vector<const std::pair<const std::string, Fazer>*> todos;
    for (const auto& p : pedidos_) todos.push_back(&p);
    std::vector<std::string> erros;
    std::mutex trava;
    para_cada_em_paralelo(todos.size(), [&](size_t i) {
        const auto& [caminho, fazer] = *todos[i];
        try {
            if (!gravar_se_mudou(pasta + "/" + caminho, fazer())) throw std::runtime_error("cannot write");
        } catch (const std::exception& e) {
            const std::lock_guard guarda(trava);
            erros.push_back(caminho + ": " + e.what());
        }
    });
    // Goes by what was ordered, not by what was written, so a picture that failed this time keeps
    // its earlier file.
    tirar_velhos(pasta);
    const Valor tabela = dic(), indice = dic();
    for (const auto& [nome, caminho] : icones_) tabela.por(nome, dic({{"image", caminho}}));
    for (const auto& [nome, caminho] : quadros_) indice.por(nome, caminho);
    if (!gravar_se_mudou(pasta + "/dados/icons.json", escrever_json_legivel(dic({{"icons", tabela}}))) ||
        !gravar_se_mudou(pasta + "/comum/fx_indice.json", escrever_json(indice)))
        erros.push_back("cannot write the tables");
    return erros;
}

// A sequence that became shorter, or a thing that left the tables, must not live on: the game counts the
// frames.
void Encomendas::tirar_velhos(const std::string& pasta) const {
    // Only these folders are swept; a file elsewhere stays even when its order is gone.
    for (const char* minha : {"assets/efeitos", "assets/items", "assets/icones_v3"}) {
        if (!std::filesystem::exists(pasta + "/" + minha)) continue;
        // Collected first and removed afterwards, since it is unspecified whether a directory
        // iterator notices changes made during the walk.
        std::vector<std::filesystem::path> saem;
        for (const auto& f : std::filesystem::recursive_directory_iterator(pasta + "/" + minha))
            if (f.is_regular_file() &&
                !pedidos_.contains(std::filesystem::relative(f.path(), pasta).generic_string()))
                saem.push_back(f.path());
        for (const auto& f : saem) std::filesystem::remove(f);
    }
}

std::vector<Linha> ler_receitas(const std::string& arquivo) {
    const std::string caminho = "ferramentas/arte_icones/receitas/" + arquivo;
    const std::optional<std::string> texto = ler_arquivo(caminho);
    if (!texto) throw std::runtime_error("cannot read " + caminho);
    std::vector<Linha> linhas;
    for (const std::string& bruta : palavras(*texto, '\n')) {
        const std::string linha = aparar(bruta);
        if (linha.empty() || linha[0] == '#') continue;
        // The blanks around "=" matter: "cor FERRO = stone" is cut, while a setting such as
        // "ms=80" stays whole. Without a cut, `depois` is empty.
        const size_t igual = linha.find(" = ");
        linhas.push_back({aparar(linha.substr(0, igual)),
                          igual == std::string::npos ? "" : aparar(linha.substr(igual + 3))});
    }
    return linhas;
}

}  // namespace icones
