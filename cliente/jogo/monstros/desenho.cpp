// How a monster looks, by its name, its level and where it lives.
#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/texto.h"

namespace {

std::string figura(const std::string& arte, int64_t grau) {
    // figura("RATO", 2) gives "MOB_RATO_02_v01".
    return "MOB_" + arte + "_0" + std::to_string(grau) + "_v01";
}

// Counts from 1, so that 0 can mean that the name is none of this family's. nome must already be
// in lower case.
int64_t variante(const Valor& familia, const std::string& nome) {
    int64_t i = 0;
    for (const Valor& v : familia["variants"].elementos()) {
        ++i;
        if (texto::minusculo(v.vista()) == nome) return i;
    }
    return 0;
}

std::pair<std::string, Valor> familia_de(const std::string& nome, std::string_view regiao) {
    const Valor S = dados().obter("game")["mobSystem"], todas = S["families"];
    // The name decides before the region does, so a monster keeps its family wherever it stands.
    // Only an unknown name falls back to the region's family, then to the default.
    for (const auto& [id, f] : todas.itens())
        if (variante(f, nome) > 0 || texto::minusculo(f["elite"].vista()) == nome)
            return {std::string(id), f};
    const Valor& dela = S["regionFamily"][regiao];
    const std::string id = JS::v(dela) ? dela.texto() : JS::ou(S["default"], "RATO");
    return {id, todas[id]};
}

int64_t grau_de(const Valor& familia, const std::string& nome, double nivel, std::string_view regiao) {
    if (texto::minusculo(familia["elite"].vista()) == nome) return familia["eliteVariant"].inteiro(3);
    if (const int64_t v = variante(familia, nome); v > 0) return v;
    const Valor r = Lugares::regiao(regiao);
    if (r.nulo()) return nivel > 40 ? 3 : nivel > 20 ? 2 : 1;
    const auto [de, ate] = Lugares::faixa(r);
    // The region's levels are cut into thirds. For 10 to 19 a third is 3, so grade 2 begins at 13
    // and grade 3 at 16. The lower bound of 1 keeps the thirds apart where a region has a single
    // level.
    const double terco = std::max(1.0, ate - de) / 3;
    return nivel >= de + 2 * terco ? 3 : nivel >= de + terco ? 2 : 1;
}

}  // namespace

// Goes from the most particular to the most general and takes the first that fits: the model's own
// sprite if it has an idle animation, an animal of that name, a sea alias, then the family's
// figure.
LookDeMonstro MonstrosCliente::desenho(const Valor& modelo, std::string_view regiao) {
    if (const std::string_view sprite = modelo["sprite"].vista(); Ator::dados_de(sprite)["anims"].tem("idle"))
        return {std::string(sprite), modelo["tint"], JS::ou(modelo["scale"], 1.0)};
    const std::string_view nome_ = modelo["name"].vista();
    const double nivel = JS::ou(modelo["level"], 1.0);
    const std::string nome = texto::minusculo(nome_);
    for (const char* quais : {"wild", "farm"})
        for (const auto& [chave, a] : dados().obter("animals")[quais].itens()) {
            const std::string id = JS::ou(a["sprite"], chave);
            if (texto::minusculo(a["name"].vista()) == nome && Ator::existe(id))
                return {id, {}, JS::ou(a["scale"], 1.0)};
        }
    // The aliases are looked up by the name as it is written, not in lower case as everywhere else
    // here.
    if (const Valor mar = dados().obter("game")["mobSystem"]["seaAliases"][nome_]; mar.eh_lista())
        return {figura(mar[0].texto(), mar[1].inteiro(1)), {}, 1};
    const auto [id, familia] = familia_de(nome, regiao);
    const std::string arte = JS::ou(familia["art"], std::string_view(id));
    // If the figure for his grade does not exist, the family's first one is tried; the rat below
    // is returned without such a test.
    for (const std::string& qual : {figura(arte, grau_de(familia, nome, nivel, regiao)), figura(arte, 1)})
        if (Ator::existe(qual)) return {qual, {}, 1};
    return {figura("RATO", 1), {}, 1};
}
