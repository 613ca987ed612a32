/*
 * Turns the map entry of a person or a door into the name, the invitation and the icon that are
 * offered for it. Nothing is kept between calls: each answer comes from the entry, from the actor
 * data under its `cid` and, for quests, from the marks of the mission module. Both `convite` and
 * `icone` go from the particular to the general, with doors first and a plain person as what is
 * left, so a new case must stand before the broader ones.
 */
#include "cliente/jogo/interacao/pessoas.h"

#include <algorithm>
#include <array>

#include "cliente/atores/ator.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "comum/frase.h"
#include "comum/js.h"

namespace {

constexpr std::array<std::string_view, 7> LOJAS_COM_ICONE{"troca",   "caldeirao", "cozinha", "banco",
                                                          "pacotes", "obras",     "arena"};

}  // namespace

std::string Pessoas::nome(const Valor& n) {
    const Valor nome = Ator::dados_de(n["cid"].vista())["name"], oficio = n["label"];
    // `soLabel` only swaps which of the two wins; the other stays as the fallback. With label
    // "Ferreiro" and name "Juvina" it gives "Juvina", or "Ferreiro" with the flag set.
    return JS::ou(JS::v(n["soLabel"]) ? JS::ou(oficio, nome) : JS::ou(nome, oficio), "NPC");
}

std::string Pessoas::oficio(const Valor& n) { return Ator::dados_de(n["cid"].vista())["role"].texto(); }

std::string Pessoas::convite(const Valor& n) {
    if (JS::v(n["door"])) return frase("Entrar: %s (F)", JS::ou(n["label"], "prédio"));
    if (!eh_balcao(n)) return frase("Falar com %s (F)", nome(n));
    const std::string o = oficio(n);
    if (o == "banco") return "Abrir o Baú do Banco (F)";
    if (o == "cozinha")
        return n["shop"].vista() == "caldeirao" ? "Preparar poções no Caldeirão (F)"
                                                : "Cozinhar na Fogueira (F)";
    // Comes here when the shop is a kitchen but the role is neither bank nor kitchen: somebody
    // cooks there, so he is named.
    if (n["shop"].vista() == "cozinha") return frase("Cozinhar com %s (F)", nome(n));
    return frase("Falar com %s (F)", nome(n));
}

bool Pessoas::tem_missao(const Jogo& jogo, const Valor& n) {
    if (!JS::v(n["quest"])) return false;
    const std::string marca = jogo.missoes->marca(n["quest"].vista());
    return marca == "?" || marca == "!";
}

std::string Pessoas::icone(const Jogo& jogo, const Valor& n) {
    if (JS::v(n["door"])) return "porta";
    if (tem_missao(jogo, n)) return jogo.missoes->marca(n["quest"].vista()) == "?" ? "entrega" : "missao";
    const std::string_view loja = n["shop"].vista();
    // The shop's own name serves as icon name, but only while it is served and stands in the list;
    // other shops fall through to "vendedor".
    if (atende(loja) && std::ranges::find(LOJAS_COM_ICONE, loja) != LOJAS_COM_ICONE.end())
        return std::string(loja);
    if (loja == "correio" || oficio(n) == "correio") return "correio";
    if (JS::v(n["teleporte"]) || loja.starts_with("teleporte")) return "teleporte";
    return loja.empty() ? "npc" : "vendedor";
}

bool Pessoas::eh_balcao(const Valor& n) {
    // A served shop alone makes no counter: its keeper needs a role too. The kitchen is the
    // exception and counts without one.
    return atende(n["shop"].vista()) && (!oficio(n).empty() || n["shop"].vista() == "cozinha");
}

bool Pessoas::so_enfeita(const Valor& n) {
    if (JS::v(n["decor"])) return true;
    const std::string o = oficio(n);
    // A bank keeps out of this even when its shop is not served, unless the entry is also a
    // teleporter.
    const bool coisa = JS::v(n["teleporte"]) || (!o.empty() && o != "banco");
    return coisa && !atende(n["shop"].vista());
}
