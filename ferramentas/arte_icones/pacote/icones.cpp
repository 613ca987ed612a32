// Icons of things, skills and effects: one for each name that the game's tables use.
#include <algorithm>
#include <array>
#include <filesystem>
#include <iostream>
#include <set>
#include <stdexcept>

#include "ferramentas/arte_icones/desenho/composicao.h"
#include "ferramentas/arte_icones/desenho/sinais.h"
#include "ferramentas/arte_icones/pacote/encomendas.h"
#include "ferramentas/arte_icones/pacote/regras.h"
#include "motor/arquivos/arquivos.h"
#include "motor/valores/json.h"

namespace icones {
namespace {

constexpr std::string_view HABILIDADES = "assets/icones_v3/habilidades/",
                           EFEITOS = "assets/icones_v3/efeitos/", EXTRAS = "assets/icones_v3/extras/",
                           ITENS = "assets/items/";
constexpr int LADO_DE_EFEITO = 22;  // how the game shows them over a head

// Sets, so a name used by many tables is ordered once, and the sorted order makes each run treat
// the names alike.
struct Pedidos {
    std::set<std::string> itens, habilidades, efeitos, extras;  // names without folder and ending
};

// The caller must have checked that the path begins with the folder. "assets/items/espada.png"
// gives "espada"; without a dot the whole rest is the name.
std::string sem_pasta(std::string_view caminho, std::string_view pasta) {
    const std::string_view nome = caminho.substr(pasta.size());
    return std::string(nome.substr(0, nome.rfind('.')));
}

// Sorts one text of a table into its set, or drops it. Full paths are tested first, because the
// test for "/" and blanks below, which drops ordinary sentences, would discard them too. ICO_BUFF_
// and the skill prefixes must come before the plain ICO_, which would otherwise take them as
// extras.
void anotar(Pedidos& p, std::string_view texto, bool icone_de_classe) {
    if (texto.starts_with(ITENS))
        p.itens.insert(sem_pasta(texto, ITENS));
    else if (texto.starts_with(HABILIDADES))
        p.habilidades.insert(sem_pasta(texto, HABILIDADES));
    else if (texto.starts_with(EFEITOS))
        p.efeitos.insert(sem_pasta(texto, EFEITOS));
    else if (texto.starts_with(EXTRAS))
        p.extras.insert(sem_pasta(texto, EXTRAS));
    else if (texto.find_first_of("/ ") != std::string_view::npos || texto.empty())
        return;
    else if (texto.starts_with("ICO_BUFF_"))
        p.efeitos.insert(std::string(texto));
    else if (texto.starts_with("ICO_HAB_") || texto.starts_with("ICO_PAS_") ||
             texto.starts_with("ICO_ULT_") || icone_de_classe)
        p.habilidades.insert(std::string(texto));
    else if (texto.starts_with("ICO_"))
        p.extras.insert(std::string(texto));
}

// Walks the whole table. Elements of a list inherit the key of the list, so the texts in "icon":
// ["A", "B"] count as icons just like "icon": "A".
void percorrer(Pedidos& p, const Valor& v, bool classes, std::string_view chave = {}) {
    if (v.eh_texto()) anotar(p, v.vista(), classes && chave == "icon");
    for (const Valor& e : v.elementos()) percorrer(p, e, classes, chave);
    for (const auto& [c, e] : v.itens()) percorrer(p, e, classes, c);
}

// "ICO_HAB_BOLAFOGO_v01" is written HAB_BOLAFOGO in the recipes.
std::string curto(std::string_view nome) {
    if (nome.starts_with("ICO_")) nome.remove_prefix(4);
    // Cuts the version only when exactly two characters follow "_v"; a name ending in "_v1" keeps
    // it.
    if (const size_t v = nome.rfind("_v"); v != std::string_view::npos && v + 4 == nome.size())
        nome.remove_suffix(4);
    return std::string(nome);
}

// Chooses a recipe for each thing through the rules and draws it right here to compare the pixels;
// the order itself draws it again on delivery.
void pedir_itens(Encomendas& e, const std::set<std::string>& nomes, const Valor& tabela) {
    const Regras regras("itens.txt");
    // From the pixels of a picture to the first thing that got it.
    std::map<std::vector<Cor>, std::string> feitos;
    size_t iguais = 0;
    for (const std::string& nome : nomes) {
        const std::string caminho = std::string(ITENS) + nome + ".png";
        e.icone(nome, caminho);
        // A path ordered earlier keeps its picture, and only the name is entered. That picture
        // takes no part in the comparison below.
        if (e.tem(caminho)) continue;
        const Valor& item = tabela[nome];
        const Coisa c = coisa(nome, item["name"].texto(), static_cast<int>(item["level"].inteiro()));
        std::string linha = regras.receita(c);
        if (linha.empty()) {
            std::cout << "no rule draws " << nome << " (" << item["name"].texto() << ")\n";
            linha = "caixote";
        }
        // Two things must not look the same: where the rule leaves a choice, another one is taken.
        try {
            // Up to 39 other draws. Pixels are compared, not recipe texts, as two different texts
            // can give the same picture. A rule without a choice gives the same text each time,
            // and a thing without a rule stays "caixote" because its answers are empty.
            for (int t = 1; t < 40 && feitos.contains(compor(linha).cores()); ++t)
                if (std::string outra = regras.receita(c, t); !outra.empty()) linha = std::move(outra);
            // emplace does not overwrite, so later lookalikes are reported against the first
            // owner. Five are printed by name, but the count covers all.
            if (const auto [igual, novo] = feitos.emplace(compor(linha).cores(), nome); !novo) {
                if (iguais++ < 5) std::cout << nome << " looks like " << igual->second << '\n';
            }
        } catch (const std::exception& erro) {
            throw std::runtime_error(nome + ": " + erro.what());
        }
        e.png(
            caminho, [linha] { return compor(linha); }, 2);
    }
    if (iguais) std::cout << iguais << " of " << nomes.size() << " things share their picture with another\n";
}

// A skill without a recipe is reported and still gets a picture, put together from the number of
// its name, so that it looks the same on each run.
void pedir_habilidades(Encomendas& e, const std::set<std::string>& nomes,
                       const std::map<std::string, std::string>& receitas) {
    static constexpr std::array ESCOLAS = {"lamina",   "fogo",   "gelo",  "sagrado",
                                           "natureza", "sombra", "veneno"};
    static constexpr std::array TIPOS = {"golpe", "area", "si"};
    const std::vector<std::string_view> sinais = nomes_dos_sinais();
    for (const std::string& nome : nomes) {
        const std::string caminho = std::string(HABILIDADES) + nome + ".png";
        e.icone(nome, caminho);
        const std::string chave = curto(nome);
        std::string linha;
        if (const auto r = receitas.find(chave); r != receitas.end()) {
            linha = r->second;
        } else {
            std::cout << "no recipe for the skill icon " << chave << '\n';
            // One number is split into independent choices: the remainder by 7 is the school, the
            // next by 3 the kind, the rest the sign. For 100 that is "gelo" (2), "si" (14 % 3 = 2)
            // and sign 4, as long as there are more than four signs. Names with PAS_ are "passiva"
            // whatever the number says.
            const size_t h = numero_de(chave);
            linha = std::string(ESCOLAS[h % 7]) + " " +
                    (chave.starts_with("PAS_") ? "passiva" : TIPOS[h / 7 % 3]) + " | sinal " +
                    std::string(sinais[h / 21 % sinais.size()]);
        }
        e.png(
            caminho, [linha] { return icone_de_habilidade(linha); }, 2);
    }
}

// A recipe here is a sign followed by up to two inks; an ink left out is NENHUMA. The pictures are
// drawn at the size of display, so unlike the other icons they are not ordered at double scale.
void pedir_sinais(Encomendas& e, const std::set<std::string>& nomes,
                  const std::map<std::string, std::string>& receitas) {
    for (const std::string& nome : nomes) {
        const std::string caminho = std::string(EFEITOS) + nome + ".png", chave = curto(nome);
        e.icone(nome, caminho);
        const auto r = receitas.find(chave);
        if (r == receitas.end()) std::cout << "no recipe for the effect icon " << chave << '\n';
        // The recipe is copied into the closure: the map belongs to pedir_icones() and is gone
        // when the order is carried out.
        e.png(caminho, [linha = r == receitas.end() ? "estrela" : r->second] {
            const std::vector<std::string> p = palavras(linha);
            return sinal(p.at(0), p.size() > 1 ? tinta_de_nome(p[1]) : NENHUMA,
                         p.size() > 2 ? tinta_de_nome(p[2]) : NENHUMA, LADO_DE_EFEITO);
        });
    }
}

}  // namespace

// First gathers names from every JSON table in the folder, then orders a picture for each. A table
// that cannot be parsed stops everything, with its path and line.
void pedir_icones(Encomendas& e, const std::string& pasta_de_dados) {
    Pedidos pedidos;
    Valor itens;
    std::vector<std::filesystem::path> tabelas;
    for (const auto& arquivo : std::filesystem::directory_iterator(pasta_de_dados))
        if (arquivo.path().extension() == ".json") tabelas.push_back(arquivo.path());
    // The order of a directory listing is unspecified; sorted, the first broken table reported is
    // the same on each run.
    std::ranges::sort(tabelas);
    for (const auto& caminho : tabelas) {
        ErroJson erro;
        const std::optional<Valor> v = ler_json(ler_arquivo(caminho).value_or(""), &erro);
        if (!v)
            throw std::runtime_error(caminho.string() + " line " + std::to_string(erro.linha) + ": " +
                                     erro.mensagem);
        // Only in the classes table may a bare name under "icon" lack the usual prefix and still
        // count as a skill.
        percorrer(pedidos, *v, caminho.stem() == "classes");
        // The items table is kept, because the rules need the name and level of each thing.
        if (caminho.stem() == "items") itens = (*v)["items"];
    }
    std::map<std::string, std::string> receitas;
    // One recipe file serves skills, effects and extras, keyed by the short name. A later line
    // replaces an earlier one with the same name.
    for (const Linha& l : ler_receitas("habilidades.txt")) receitas[l.antes] = l.depois;
    pedidos.efeitos.insert("ICO_BUFF_SAQUE_v01");  // the archer's mark, which no table names

    pedir_itens(e, pedidos.itens, itens);
    pedir_habilidades(e, pedidos.habilidades, receitas);
    pedir_sinais(e, pedidos.efeitos, receitas);
    for (const std::string& nome : pedidos.extras) {
        const std::string caminho = std::string(EXTRAS) + nome + ".png";
        e.icone(nome, caminho);
        // As with the things, an earlier order for the path stands. An extra without a recipe gets
        // a star.
        if (e.tem(caminho)) continue;
        const auto r = receitas.find(curto(nome));
        if (r == receitas.end()) std::cout << "no recipe for the icon " << curto(nome) << '\n';
        e.png(
            caminho, [linha = r == receitas.end() ? "sinal estrela" : r->second] { return compor(linha); },
            2);
    }
}

}  // namespace icones
