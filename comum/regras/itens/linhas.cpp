// The lines that make one piece of equipment better than another.
#include <algorithm>
#include <cmath>

#include "comum/acaso.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

constexpr const char* COMUM = "Comum";

Valor regras() { return dados().obter("game")["atributosItem"]; }

bool na_lista(const Valor& lista, const Valor& v) {
    const auto e = lista.elementos();
    return std::ranges::find(e, v) != e.end();
}

// The chance of each is taken off before the next is asked.
std::string sortear_nivel(Acaso& acaso) {
    const Valor niveis = regras()["niveis"];
    if (!niveis.eh_dic()) return {};
    static const Valor PADRAO = lista({"Heroico", "Épico", "Raro", "Comum"});
    const Valor ordem = niveis["ordemSorteio"].eh_lista() ? niveis["ordemSorteio"] : PADRAO;
    // One draw is used up along the order: with Heroico 0.05 and Épico 0.15, a draw of 0.12 leaves
    // 0.07 after the first and gives Épico. What no chance catches goes to `resto`.
    double r = acaso();
    for (const Valor& nome : ordem.elementos()) {
        const double p = niveis[nome.vista()]["chance"].real();
        if (r < p) return nome.texto();
        r -= p;
    }
    return niveis["resto"].texto("Incomum");
}

// Every piece above the plainest has one fixed line, by what kind of piece it is.
std::string do_conjunto(const Valor& def) {
    return regras()["conjunto"][RegrasItens::attr_tipo(def).cat][JS::v(def["pvp"]) ? "pvp" : "pve"].texto();
}
void por_conjunto(const Valor& linhas, const Valor& def) {
    const std::string k = do_conjunto(def);
    if (k.empty()) return;
    // `conj` marks the line as the fixed one: `attr_linha_v` may then refresh its value from the
    // table, and `garantir_attrs` sees that it need not add another.
    linhas.juntar(
        dic({{"k", k}, {"v", RegrasItens::attr_valor(k, JS::ou(def["level"], 1.0))}, {"conj", true}}));
}

}  // namespace

RegrasItens::TipoDeAtributo RegrasItens::attr_tipo(const Valor& def) {
    const std::string_view grupo = def["grupo"].vista(), slot = def["slot"].vista();
    if (grupo == "armadura") return {"armadura", def["conjunto"].texto()};
    // Must stand before the question about the slot, or a shield held in the offhand would count
    // as a weapon.
    if (def["type"].vista() == "Escudo") return {"armadura", "PESADO"};
    if (grupo == "acessorio") return {"acessorio", JS::ou(def["conjunto"], "CONTROLE")};
    if (slot == "arma" || slot == "offhand")
        return {"arma", JS::v(def["stats"]["mag"]) ? "armaMagica" : "armaFisica"};
    // Reached only by pieces whose group did not settle it; what is left after these slots counts
    // as medium armour.
    for (const char* s : {"colar", "brinco1", "anel1", "capa"})
        if (slot == s) return {"acessorio", "CONTROLE"};
    return {"armadura", "MEDIO"};
}

Valor RegrasItens::attr_sortear(const Valor& def, const std::vector<std::string>& menos, Acaso& acaso) {
    const Valor R = regras(), de_classe = R["classeAtributos"][def["class"].vista()];
    std::vector<std::pair<std::string, double>> opcoes;
    double soma = 0;
    for (const auto& [chave, peso] : R["pools"][attr_tipo(def).pool].itens()) {
        std::string k(chave);
        // The name is settled before `menos` is asked, because that list holds final names;
        // otherwise the same attribute could be drawn twice.
        if (k == "combate") k = na_lista(R["distancia"], def["type"]) ? "distancia" : "corpoACorpo";
        // Without attributes for the class, "classe" has to go: the pick from `de_classe` further
        // down needs at least one entry.
        if (std::ranges::find(menos, k) != menos.end() || (k == "classe" && de_classe.vazio())) continue;
        opcoes.emplace_back(k, peso.real());
        soma += peso.real();
    }
    if (opcoes.empty()) return {};
    double r = acaso() * soma;
    // Weights 3 and 1 with a draw of 0.8 start at 3.2; the first leaves 0.2, the second goes below
    // zero and is taken. If rounding leaves nothing below zero, the last option serves.
    const auto qual = std::ranges::find_if(opcoes, [&](const auto& o) { return (r -= o.second) < 0; });
    const std::string k = qual == opcoes.end() ? opcoes.back().first : qual->first;

    const std::string nivel = sortear_nivel(acaso);
    const Valor linha = dic({{"k", k}, {"v", attr_valor(k, JS::ou(def["level"], 1.0))}});
    if (const Valor faixa = R["niveis"][nivel]; faixa.eh_dic()) {
        const double min = faixa["min"].real(), x = min + acaso() * (faixa["max"].real() - min);
        const double escala = dados().obter("game")["atributos"][k]["escalaNivel"].real(1);
        linha.por("t", nivel);
        // The range is in percent, in steps of a tenth: 3 to 8 with a draw of 0.4 gives 5, stored
        // as 0.05 times the scale. It replaces the table value set above.
        linha.por("v", JS::round(JS::round(x * 10) / 1000 * escala * 100000) / 100000);
    }
    if (k == "classe") linha.por("c", de_classe[acaso.qual(de_classe.tamanho())]);
    return linha;
}

Valor RegrasItens::garantir_attrs(std::string_view id, const Valor& de, Acaso& acaso) {
    // A record handed in is completed in place and returned; only without one is a new one made.
    const Valor meta = de.eh_dic() ? de : dic(), def = RegrasItens::def(id);
    if (!de_vestir(def) || def["slot"].vista() == "skin" || !regras().eh_dic()) return meta;
    const std::string raridade =
        JS::v(meta["rarity"]) ? meta["rarity"].texto() : JS::ou(def["rarity"], std::string_view(COMUM));
    const Valor& ja = meta["attrs"];
    // Lines already drawn are never drawn again. Such a piece at most gains its missing fixed
    // line, so calling this repeatedly is harmless.
    if (ja.eh_lista()) {
        const auto linhas = ja.elementos();
        const bool tem = std::ranges::any_of(linhas, [](const Valor& l) { return JS::v(l["conj"]); });
        if (raridade != COMUM && !tem) por_conjunto(ja, def);
        return meta;
    }
    meta.por("rarity", raridade);
    const Valor linhas = lista();
    std::vector<std::string> feitas;
    for (int64_t i = regras()["porRaridade"][raridade].inteiro(); i > 0; --i) {
        const Valor linha = attr_sortear(def, feitas, acaso);
        // Once the pool has no attribute left, the piece ends up with fewer lines than its rarity
        // grants.
        if (linha.nulo()) continue;
        feitas.push_back(linha["k"].texto());
        linhas.juntar(linha);
    }
    // The fixed line comes on top of the number that `porRaridade` grants.
    if (raridade != COMUM) por_conjunto(linhas, def);
    meta.por("attrs", linhas);
    return meta;
}
