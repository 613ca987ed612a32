// What people pay for things, what they ask for them, and what one more place costs.
#include <algorithm>
#include <array>
#include <cmath>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/itens/espacos.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

// A `slot` found here makes mult_venda read the "vendaEquip" table; another slot, or none, leaves
// the item with "venda".
constexpr std::array SLOTS_VENDA_EQUIP{"arma",  "offhand", "cabeca", "peito",   "luvas",   "botas", "pernas",
                                       "anel1", "anel2",   "colar",  "brinco1", "brinco2", "capa"};
constexpr std::array PRODUTOS{"ITM_OVO_v01",   "ITM_LA_v01",    "ITM_LEITE_v01",
                              "ITM_CARNE_v01", "ITM_COURO_v01", "ITM_PENA_v01"};

// Empty prefixes are skipped because every id starts with the empty text, and one blank entry
// would then match all items.
bool comeca_com_um(std::string_view id, const Valor& prefixos) {
    return std::ranges::any_of(prefixos.elementos(), [&](const Valor& p) {
        return !p.vista().empty() && id.starts_with(p.vista());
    });
}
bool ligado(const Valor& v) { return v.logico(true); }  // only a plain no is one

Valor ficha_da_loja(std::string_view loja) { return dados().obter("items")["shops"][loja]; }

// The most that a fish of that kind is worth, whatever is written on it.
std::optional<double> teto_do_peixe(std::string_view id) {
    std::optional<double> teto;
    const Valor peixes = dados().obter("fishing")["fish"];
    // The loop does not stop at a match, so of two records with the same id the later one sets the
    // ceiling. A `priceMinBronze` of 12 gives 24.
    for (const Valor& p : peixes.elementos())
        if (JS::texto(JS::ou(p["itemId"], p["id"])) == id) teto = JS::round(2 * p["priceMinBronze"].real());
    return teto;
}

}  // namespace

double RegrasItens::mult_venda(std::string_view id, std::string_view raridade) {
    const Valor d = def(id), r = dados().obter("items")["raridade"];
    const bool veste = std::ranges::find(SLOTS_VENDA_EQUIP, d["slot"].vista()) != SLOTS_VENDA_EQUIP.end();
    const std::string qual = raridade.empty() ? JS::ou(d["rarity"], "Comum") : std::string(raridade);
    // Equipment falls back to "venda" while "vendaEquip" is not a dictionary, and a rarity that
    // the table does not name multiplies by 1.
    return JS::ou(r[veste && r["vendaEquip"].eh_dic() ? "vendaEquip" : "venda"][qual], 1);
}

// A value written on the item can lower its price freely but raise it only up to a ceiling: twice
// the bronze price for a fish, the common price for the rest. With a common price of 15, a written
// 40 pays 15, 9 pays 9 and -3 pays 0; on a fish whose ceiling is 24, the 40 pays 24.
double RegrasItens::valor_venda(std::string_view id, const Valor& meta) {
    const Valor d = def(id);
    if (d.nulo()) return 0;
    const double comum = JS::round(d["sell"].real() * mult_venda(id, meta["rarity"].vista()));
    if (meta["value"].nulo()) return comum;
    // A missing value was dealt with above and pays the common price; one that is there but not
    // finite counts as 0 and pays nothing.
    const double dele = JS::finito(meta["value"]) ? meta["value"].real() : 0,
                 teto = JS::ou(Valor(teto_do_peixe(id).value_or(0)), comum);
    return std::max(0.0, std::min(dele, teto));
}

// What runs on him makes people pay more.
double RegrasItens::total_venda(const Valor& ch, std::string_view id, const Valor& meta, double qtd) {
    // Rounded once, after quantity and bonus: three things worth 7 with a bonus of 0.1 make 23.1,
    // so 23, where rounding each first would make 24.
    return JS::round(valor_venda(id, meta) * qtd * (1 + RegrasCombate::bonus_comida(ch, "venda")));
}

bool RegrasItens::eh_recurso(std::string_view id) {
    const Valor d = def(id), regra = dados().obter("items")["vendaRecurso"];
    if (d.nulo() || !regra.eh_dic() || JS::v(d["fish"]) || d["use"].vista() == "equip") return false;
    const std::string kind = JS::texto(d["kind"]);
    // Exclusions come before the reasons to accept, so an id in `fora` stays out even when its
    // kind is listed.
    if (comeca_com_um(id, regra["foraPrefixos"]) || contem(regra["foraKinds"], kind) ||
        contem(regra["fora"], id))
        return false;
    return (!kind.empty() && contem(regra["kinds"], kind)) || d["use"].vista() == "material" ||
           comeca_com_um(id, regra["prefixos"]);
}

// A missing `ativo` counts as on, but the rule itself and the shop's record must both exist.
bool RegrasItens::venda_geral(std::string_view loja) {
    const Valor regra = dados().obter("game")["vendaEmTodosNpcs"];
    return regra.eh_dic() && ligado(regra["ativo"]) && ficha_da_loja(loja).eh_dic() &&
           !contem(regra["fora"], loja);
}

bool RegrasItens::aceita_venda_geral(std::string_view id) {
    const Valor regra = dados().obter("game")["vendaEmTodosNpcs"], d = def(id);
    if (!regra.eh_dic() || !ligado(regra["ativo"]) || d.nulo()) return false;
    // Fish pass as long as `peixe` is not a plain no.
    if (JS::v(d["fish"]) && !ligado(regra["peixe"])) return false;
    if (contem(regra["foraUsos"], d["use"].vista()) || contem(regra["foraIds"], id) ||
        comeca_com_um(id, regra["foraPrefixos"]))
        return false;
    // What would round to nothing is refused: a `sell` of 1 at a multiplier of 0.4 gives 0.
    return JS::round(d["sell"].real() * mult_venda(id)) > 0;
}

bool RegrasItens::loja_compra(std::string_view loja, std::string_view id) {
    const Valor d = def(id), quer = ficha_da_loja(loja)["buys"];
    if (d.nulo()) return false;
    // The general rule is enough by itself; the shop's own `buys` list is looked at only when it
    // says no.
    if (venda_geral(loja) && aceita_venda_geral(id)) return true;
    // Asked of "tudo" and "recurso" only. Fish, harvests and animal products are taken by their
    // group even if this price rounds to 0.
    const bool vale = JS::round(d["sell"].real() * mult_venda(id)) > 0;
    const auto colhe = [&] {
        const Valor plantas = dados().obter("farm")["crops"];
        return std::ranges::any_of(plantas.itens(),
                                   [&](const auto& p) { return p.valor["harvest"].vista() == id; });
    };
    return (contem(quer, "tudo") && vale && !JS::v(d["fish"])) || (contem(quer, "peixe") && eh_peixe(id)) ||
           (contem(quer, "colheita") && colhe()) ||
           (contem(quer, "produto") && std::ranges::find(PRODUTOS, id) != PRODUTOS.end()) ||
           (contem(quer, "recurso") && vale && eh_recurso(id));
}

std::optional<RegrasItens::Oferta> RegrasItens::loja_vende(std::string_view loja, std::string_view id) {
    const Valor ficha = ficha_da_loja(loja);
    std::optional<Oferta> r;
    // Lots go before the plain list, and a later lot with the same id replaces an earlier one.
    for (const Valor& lote : ficha["lotes"].elementos())
        if (lote["id"].vista() == id) r = Oferta{.preco = JS::num(lote["price"]), .lote = true};
    // The shop's fixed price goes before the item's own.
    if (!r && contem(ficha["items"], id))
        r = Oferta{.preco = JS::num(JS::nz(ficha["precoFixo"], def(id)["price"]))};
    // The offer stays with a price of 0, so an empty result means that the shop does not sell it,
    // and 0 that it has no usable price.
    if (r && !(std::isfinite(r->preco) && r->preco > 0)) r->preco = 0;
    return r;
}

bool RegrasItens::compra_unica(std::string_view loja, std::string_view id) {
    const double ate = ficha_da_loja(loja)["compraUnicaAteNivel"].real();
    const Valor d = def(id);
    // A limit of 0 turns the rule off. With a limit of 10, equipment of level 10 is included and
    // level 11 is not; without a level it counts as 1.
    return ate > 0 && d["use"].vista() == "equip" && JS::ou(d["level"], 1) <= ate;
}

RegrasItens::Espaco RegrasItens::espaco_custo(std::string_view onde, double atual) {
    const bool cofre = onde == "cofre";
    const Espacos& regra = Espacos::de(cofre ? "bankItems" : "inventory");
    const Valor& compra = regra.compra;
    if (atual >= regra.maximo)
        return {frase("%s já está no máximo (%d espaços).", cofre ? "O cofre" : "A mochila", regra.maximo)};
    // `k` numbers the place to be bought, counted from the starting size: with 20 at the start,
    // holding 20 gives 1 and holding 24 gives 5. Holding fewer than the start still gives 1.
    const double k = std::max(1.0, atual - regra.no_comeco + 1), primeiro = JS::ou(compra["primeiro"], 1);
    double custo = 0;
    if (JS::v(compra["fator"])) {
        // Each costs that much more than the one before; beyond `apos`, by another factor.
        const bool dobra = JS::v(compra["fator2"]) && JS::v(compra["apos"]);
        // `a` is the part of `k` that grows by the first factor. With a first price of 100,
        // factors 1.5 and 1.2, and `apos` 3, the fifth place costs 100 * 1.5^2 * 1.2^2 = 324.
        const double a = dobra ? std::min(k, compra["apos"].real()) : k;
        custo = std::max(1.0, JS::round(primeiro * std::pow(compra["fator"].real(), a - 1) *
                                        (k > a ? std::pow(compra["fator2"].real(), k - a) : 1)));
    } else {
        // Without a factor the price climbs by a fixed step: from 100 with a step of 50, the third
        // place costs 200.
        custo = std::max(0.0, JS::round(primeiro + (k - 1) * JS::ou(compra["aumento"], 1)));
    }
    return {.erro = "", .custo = custo, .novo = atual + 1};
}
