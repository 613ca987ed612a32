/*
 * Looks for settings in the game's tables that no source file mentions. The words between quotes
 * in the source folders are gathered first; then each listed table is walked from its root while a
 * dotted path grows along the way. A key passes when it is among those words, consists of digits,
 * or sits at a place whose keys are ids; keys that begin with an underscore are passed over, and
 * the rest become findings. Ids turn into "*" in the path, so that patterns for deeper places
 * still match.
 */
#include <algorithm>
#include <filesystem>
#include <set>
#include <stdexcept>

#include "ferramentas/conferencia/conferencias.h"
#include "motor/arquivos/arquivos.h"

namespace {

using Palavras = std::set<std::string, std::less<>>;

// Everything that the game's sources have in quotes.
Palavras palavras_do_codigo() {
    Palavras r;
    // The folders are relative to the working directory, and the iterator throws when one cannot
    // be opened, so this has to run from the root of the sources.
    for (const char* pasta : {"cliente", "comum", "motor", "servidor", "admin"})
        for (const auto& arquivo : std::filesystem::recursive_directory_iterator(pasta)) {
            if (!arquivo.is_regular_file()) continue;
            const std::string texto = ler_arquivo(arquivo.path().string()).value_or("");
            size_t de = std::string::npos;
            for (size_t i = 0; i < texto.size(); ++i) {
                if (texto[i] == '\n') de = std::string::npos;
                if (texto[i] != '"') continue;
                if (de != std::string::npos) r.insert(texto.substr(de, i - de));
                de = i + 1;  // what lies between two texts is no word, and does no harm
            }
        }
    return r;
}

// An empty key gives true as well, since all_of holds over nothing.
bool so_numeros(std::string_view t) {
    return std::ranges::all_of(t, [](char c) { return c >= '0' && c <= '9'; });
}

// "game.*.materiais" means that place, whatever stands for the star.
bool casa(std::string_view molde, std::string_view caminho) {
    while (!molde.empty() && !caminho.empty()) {
        const size_t fim = std::min(molde.find('.'), molde.size()),
                     ate = std::min(caminho.find('.'), caminho.size());
        if (molde.substr(0, fim) != "*" && molde.substr(0, fim) != caminho.substr(0, ate)) return false;
        // The min keeps the last part from being cut beyond its end. Both sides run out together
        // only when they have equally many parts: "a.*" fits "a.b" but not "a.b.c".
        molde.remove_prefix(std::min(fim + 1, molde.size()));
        caminho.remove_prefix(std::min(ate + 1, caminho.size()));
    }
    return molde.empty() && caminho.empty();
}

class Leitura {
  public:
    Leitura(Palavras codigo, Achados& achados) : codigo_(std::move(codigo)), achados_(achados) {
        for (const std::string& caminho : caminhos_das_referencias())
            if (caminho.ends_with(".#")) ids_.push_back(caminho.substr(0, caminho.size() - 2));
        for (const std::string_view caminho : Nomes::definicoes())
            if (caminho.ends_with(".#")) ids_.emplace_back(caminho.substr(0, caminho.size() - 2));
    }

    // `caminho` has "*" for every entry whose key is an id, as in referencias.txt.
    void descer(const Valor& v, const std::string& caminho) {
        for (const Valor& e : v.elementos()) descer(e, caminho + ".*");
        const bool ids = std::ranges::any_of(ids_, [&](const auto& molde) { return casa(molde, caminho); });
        for (const auto& [chave, e] : v.itens()) {
            if (chave.starts_with('_')) continue;
            const bool id = ids || so_numeros(chave);
            // Nothing beneath an unread key is visited, so one dead branch gives one finding.
            if (!id && !codigo_.contains(chave))
                achados_.falha("setting that no code reads", caminho + "." + std::string(chave));
            else
                descer(e, caminho + "." + (id ? "*" : std::string(chave)));
        }
    }

  private:
    const Palavras codigo_;
    Achados& achados_;
    std::vector<std::string> ids_;  // places whose keys are ids
};

}  // namespace

void conferir_ajustes(const Nomes& nomes, Achados& achados) {
    Leitura leitura(palavras_do_codigo(), achados);
    for (const char* tabela : {"game", "servidor", "classes", "bosses", "farm", "fishing", "animals",
                               "resources", "eventos", "esgoto", "passe"})
        leitura.descer(nomes.tabela(tabela), tabela);
}
