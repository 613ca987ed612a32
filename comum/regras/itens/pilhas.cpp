/*
 * Counts, places and takes things in lists of places, and answers what kind of thing an id is.
 * Placing and taking rest on small tests: a place is vazio, a stack aceita more, a piece is solto
 * and may be taken. cabe works out what por would do without changing the list. tirar and
 * tirar_need count first and take only when there is enough, so a refusal leaves the list as it
 * was. How many fit in one place comes from pilha, which reads the content data on each call.
 */
#include <algorithm>
#include <array>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

constexpr double PILHA_MAX = 2147483647;

bool vazio(const Valor& lugar) { return !lugar.eh_dic() || lugar.vazio(); }
bool eh(const Valor& lugar, std::string_view id) {
    return lugar["id"].eh_texto() && lugar["id"].vista() == id;
}
// A stack that more of the same may join.
bool aceita(const Valor& lugar, std::string_view id) {
    // Lent stacks are left out; por_missao fills those itself.
    return eh(lugar, id) && lugar["meta"].nulo() && !JS::v(lugar["extra"]);
}
bool solto(const Valor& lugar, std::string_view id) {
    return eh(lugar, id) && !RegrasItens::travado(lugar["meta"]);
}

// Lowers resto by what it took, so a caller can go from place to place with the same variable. An
// emptied place becomes null and the list keeps its length, so indices stay good.
void tirar_do_lugar(const Valor& lugares, size_t i, double& resto) {
    const double tem = RegrasItens::quantos(lugares[i]), leva = std::min(tem, resto);
    resto -= leva;
    if (leva >= tem)
        lugares.por(i, Valor());
    else
        lugares[i].por("qty", tem - leva);
}

}  // namespace

Valor RegrasItens::def(std::string_view id) { return dados().obter("items")["items"][id]; }
std::string RegrasItens::nome(std::string_view id) { return JS::ou(def(id)["name"], id); }

double RegrasItens::quantos(const Valor& lugar) { return JS::ou(lugar["qty"], 1.0); }

double RegrasItens::pilha(std::string_view id) {
    const Valor d = def(id);
    // A size that is NaN or not above 1 becomes 1.
    const double tamanho = JS::num(d["stack"]), base = tamanho > 1 ? tamanho : 1;
    const Valor regra = dados().obter("game")["pilhaSemLimite"];
    const bool ligada = regra["ativo"].logico(true);
    const std::string use = JS::texto(d["use"]);
    if (d.nulo() || !regra.eh_dic() || !ligada || use == "equip" || contem(regra["fora"], id)) return base;

    // A material qualifies only if it stacks already and has no other use.
    const bool material = JS::v(regra["materiais"]) && base > 1 && (use.empty() || use == "material");
    if (!material && !(!use.empty() && contem(regra["usos"], use)) && !contem(regra["ids"], id)) return base;
    const double maximo = std::floor(JS::num(regra["max"]));
    // The rule can only enlarge: a max of 50 leaves a stack of 100 as it is.
    return maximo > base ? std::min(PILHA_MAX, maximo) : base;
}

bool RegrasItens::cabe(const Valor& lugares, std::string_view id, double qtd, const Valor& meta) {
    // Each special piece needs an empty place of its own. For the rest, take 150 with stacks of
    // 100, one stack of 80 and one empty place: 150 - 20 - 100 leaves 30, so it does not fit.
    const double limite = meta.eh_dic() ? 1 : pilha(id);
    for (const Valor& lugar : lugares.elementos()) {
        if (qtd <= 0) break;
        if (vazio(lugar))
            qtd -= limite;
        else if (!meta.eh_dic() && aceita(lugar, id))
            qtd -= std::max(0.0, limite - RegrasItens::quantos(lugar));
    }
    return qtd <= 0;
}

double RegrasItens::por(const Valor& lugares, std::string_view id, double qtd, const Valor& meta) {
    const bool especial = meta.eh_dic();
    const double limite = especial ? 1 : pilha(id);
    double postos = 0;
    for (const Valor& lugar : lugares.elementos()) {
        // Stacks already begun are filled before empty places are used. Of 30 with stacks of 20, a
        // stack of 15 takes 5, and two empty places take 20 and 5. Special pieces skip this pass.
        if (especial || !(postos < qtd)) break;
        const double tem = RegrasItens::quantos(lugar);
        if (!aceita(lugar, id) || tem >= limite) continue;
        const double mais = std::min(limite - tem, qtd - postos);
        lugar.por("qty", tem + mais);
        postos += mais;
    }
    for (size_t i = 0; i < lugares.tamanho() && postos < qtd; ++i) {
        if (!vazio(lugares[i])) continue;
        const double mais = especial ? 1 : std::min(limite, qtd - postos);
        const Valor novo = dic({{"id", id}, {"qty", mais}});
        // Each piece gets its own copy, so that pieces placed together do not share one record.
        if (especial) novo.por("meta", meta.clonar());
        lugares.por(i, novo);
        postos += mais;
    }
    return postos;
}

double RegrasItens::contar(const Valor& lugares, std::string_view id) {
    double n = 0;
    for (const Valor& lugar : lugares.elementos())
        if (solto(lugar, id)) n += RegrasItens::quantos(lugar);
    return n;
}

bool RegrasItens::tirar(const Valor& lugares, std::string_view id, double qtd) {
    if (!(contar(lugares, id) >= qtd)) return false;
    for (size_t i = 0; i < lugares.tamanho() && qtd > 0; ++i)
        if (solto(lugares[i], id)) tirar_do_lugar(lugares, i, qtd);
    return true;
}

double RegrasItens::bronze(const Valor& ch) {
    const Valor& tem = ch["currency"]["bronze"];
    return JS::finito(tem) ? tem.real() : 0;
}

bool RegrasItens::pagar(const Valor& ch, double quanto) {
    // A negative price would add money, and the negated comparison refuses NaN as well.
    if (!(quanto >= 0) || bronze(ch) < quanto) return false;
    ch.dic_em("currency").por("bronze", bronze(ch) - quanto);
    return true;
}

void RegrasItens::receber(const Valor& ch, double quanto) {
    if (quanto > 0) ch.dic_em("currency").por("bronze", bronze(ch) + quanto);
}

std::vector<std::string> RegrasItens::equivalentes(std::string_view id) {
    // Works one way: only the pvpId of the given id is read, and nothing searches for an item that
    // names it as twin.
    const Valor gemeo = def(id)["pvpId"];
    if (!JS::v(gemeo)) return {std::string(id)};
    return {std::string(id), JS::texto(gemeo)};
}

double RegrasItens::contar_need(const Valor& lugares, std::string_view id) {
    double n = 0;
    for (const std::string& um : equivalentes(id)) n += contar(lugares, um);
    return n;
}

bool RegrasItens::tirar_need(const Valor& lugares, std::string_view id, double qtd) {
    // What is not equipment is taken in the order in which it lies, without twins.
    if (JS::texto(def(id)["use"]) != "equip") return tirar(lugares, id, qtd);
    if (!(contar_need(lugares, id) >= qtd)) return false;

    const Valor ordem = raridades();
    const auto valia = [&](const Valor& peca) {
        const Valor& meta = peca["meta"];
        const std::string id_dela = peca["id"].texto();
        const std::string raridade =
            JS::texto(JS::ou(meta["rarity"], JS::ou(def(id_dela)["rarity"], Valor("Comum"))));
        // Rarity weighs 100 a rank, each rune 10, an enchantment 5 and being the twin 1. In the
        // default order, a Comum with two runes and an enchantment is 25 and goes before a bare
        // Incomum of 100.
        double peso = id_dela != id ? 1 : 0;
        for (size_t i = 0; i < ordem.tamanho(); ++i)
            if (JS::texto(ordem[i]) == raridade) peso += 100 * static_cast<double>(i);
        for (const Valor& runa : meta["gemas"].elementos()) peso += JS::v(runa) ? 10 : 0;
        return peso + (JS::v(meta["encant"]) ? 5 : 0);
    };
    std::vector<std::pair<double, size_t>> pecas;
    for (const std::string& um : equivalentes(id))
        for (size_t i = 0; i < lugares.tamanho(); ++i)
            if (solto(lugares[i], um)) pecas.emplace_back(valia(lugares[i]), i);
    // Lightest first; equal weights go by their place in the list.
    std::sort(pecas.begin(), pecas.end());
    for (const auto& [peso, i] : pecas)
        if (qtd > 0) tirar_do_lugar(lugares, i, qtd);
    return true;
}

bool RegrasItens::travado(const Valor& meta) { return JS::v(meta["travadoLoja"]); }

bool RegrasItens::eh_peixe(std::string_view id) {
    return id.starts_with("ITM_PEIXE_") || JS::v(def(id)["fish"]);
}

bool RegrasItens::eh_pacote(std::string_view id) { return id == "ITM_PACOTE_v01"; }

bool RegrasItens::eh_material(std::string_view id) {
    constexpr std::array TIPOS{"DROP", "DROPM", "DROPV2", "MAT",   "MIN", "MIN2",  "ERV",  "ERV2",
                               "MAD",  "MAD2",  "BARRA",  "TABUA", "PO",  "COURO", "CHEFE"};
    const Valor d = def(id);
    // A use that is set decides alone; the fields and the id are asked only without one.
    if (JS::v(d["use"])) return d["use"].vista() == "material";
    if (JS::v(d["material"]) || JS::v(d["kind"])) return true;
    if (!id.starts_with("ITM_")) return false;
    // ITM_ is four characters long: in ITM_BARRA_01 the next underscore is at 9, which leaves
    // BARRA. An id without a second underscore is refused by the test below.
    const std::string_view tipo = id.substr(4, id.find('_', 4) - 4);
    return id.find('_', 4) != id.npos && std::ranges::find(TIPOS, tipo) != TIPOS.end();
}

bool RegrasItens::de_vestir(const Valor& def) {
    return def["use"].vista() == "equip" && !JS::v(def["ferramenta"]);
}

bool RegrasItens::nos_bracos(const Valor& lugar) {
    const std::string_view id = lugar["id"].vista();
    return eh_pacote(id) || eh_peixe(id);
}

bool RegrasItens::leva_pacote(const Valor& ch) {
    constexpr std::array LUGARES{"inventory", "vehicleCargo", "shipHold", "boatFish"};
    return std::ranges::any_of(LUGARES, [&](const char* onde) {
        return std::ranges::any_of(ch[onde].elementos(),
                                   [](const Valor& l) { return eh_pacote(l["id"].vista()); });
    });
}

Valor RegrasItens::raridades() {
    // The position in this list is the rank that organizar and tirar_need work with, so the order
    // matters as much as the names.
    return JS::nz(dados().obter("items")["raridade"]["ordem"],
                  lista({"Comum", "Incomum", "Raro", "Épico", "Heroico"}));
}
