/*
 * Builds the lists of the shop from the table `shopping` and tells what a character already has.
 * `produtos` lists what is sold for diamonds in a tab and `pacotes` the bundles of diamonds sold
 * for money; `produto` searches the first list, so both go by the same prices. The lists are built
 * anew on each call, and all amounts pass through `inteiro`.
 */
#include "comum/regras/passe/regras_shopping.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

Valor loja() { return dados().obter("game")["shopping"]; }

// Cuts to a whole number that is at least 0: 9.9 gives 9, while negative prices and those that are
// no finite number give 0.
double inteiro(const Valor& preco) {
    const double n = std::floor(JS::num(preco));
    return std::isfinite(n) ? std::max(0.0, n) : 0;
}

// A price in diamonds that was set by hand counts also when it is 0: then the thing is free. Money is another
// matter: there 0 is no price.
double preco_de(const Valor& a_mao, const std::string& id, const Valor& base) {
    return inteiro(JS::nz(a_mao[id], base));
}

Valor aba_de(std::string_view id) { return com_id(loja()["abas"], id); }

}  // namespace

bool RegrasShopping::aberto() { return loja()["ativo"].logico(true); }

std::vector<RegrasShopping::Produto> RegrasShopping::produtos(std::string_view qual) {
    const Valor aba = aba_de(qual), s = loja();
    std::vector<Produto> r;
    // A closed shop, an unknown tab and the tab of bundles all give an empty list.
    if (!aberto() || aba.nulo() || aba["tipo"].vista() == "pacotes") return r;
    const auto juntar = [&](const Valor& oferta, const Valor& base) {
        // An offer without an id of its own goes by that of its item, and this is also the key
        // under which `precos` is searched.
        const std::string item = JS::texto(oferta["item"]), id = JS::ou(oferta["id"], std::string_view(item));
        if (item.empty()) return;
        // The group comes from the offer, or else from the item's skin. The base price is kept
        // beside the one in force, so that the two can be compared.
        r.push_back({id, item, JS::texto(JS::ou(oferta["grupo"], RegrasItens::def(item)["skin"]["grupo"])),
                     preco_de(s["precos"], id, base), inteiro(base)});
    };
    // Pets are not listed in their tab: they come from the guild's table, and one base price holds
    // for them all unless `precos` names another.
    if (qual == "pets") {
        const Valor pets = dados().obter("game")["petsGuilda"]["lista"];
        for (const Valor& pet : pets.elementos()) juntar(pet, s["precoPadraoPet"]);
    } else {
        for (const Valor& oferta : aba["itens"].elementos()) juntar(oferta, oferta["preco"]);
    }
    return r;
}

// Of two with the same name the later one is sold.
std::optional<RegrasShopping::Produto> RegrasShopping::produto(std::string_view aba, std::string_view id) {
    std::optional<Produto> r;
    for (Produto& p : produtos(aba))
        if (p.id == id) r = std::move(p);
    return r;
}

std::vector<RegrasShopping::Pacote> RegrasShopping::pacotes() {
    const Valor s = loja();
    std::vector<Pacote> r;
    for (const Valor& p : s["pacotes"].elementos()) {
        const std::string id = JS::texto(p["id"]);
        r.push_back({id, JS::texto(p["nome"]), JS::texto(p["icone"]), JS::texto(p["selo"]),
                     inteiro(p["diamantes"]), inteiro(p["bonus"]),
                     inteiro(JS::ou(s["precosPacotes"][id], p["centavos"])), inteiro(p["centavos"])});
    }
    return r;
}

bool RegrasShopping::tem(const Valor& ch, std::string_view item) {
    // A place may hold the bare id as text or a record with `id`; both forms count.
    const auto la = [&](const Valor& v) {
        return v.eh_texto() ? v.vista() == item : v["id"].vista() == item;
    };
    for (const char* lugar : {"inventory", "bankItems", "houseChest"})
        if (std::ranges::any_of(ch[lugar].elementos(), la)) return true;
    // What is worn counts as owned too, and is looked at after bag, bank and chest.
    return std::ranges::any_of(ch["equipment"].itens(),
                               [&](const auto& vestida) { return la(vestida.valor); });
}

// The first group that lists his class is his; "" when none does.
std::string RegrasShopping::grupo_de(const Valor& ch) {
    const Valor grupos = loja()["gruposSkin"];
    for (const Valor& g : grupos.elementos())
        if (contem(g["classes"], ch["classId"].vista())) return JS::texto(g["id"]);
    return {};
}
