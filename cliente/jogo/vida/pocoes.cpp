/*
 * Drinks potions for the hero, on a press or by rule, and leaves the last word to the server. A
 * press goes through `usar`, which lets `para` pick the potion, checks cooldown, fullness and
 * connection, and starts `beber`; the bag changes after the answer. `tick` reads the rules afresh
 * from one config text and drinks through the same `usar`, so both ways obey the same checks. They
 * also share one map of cooldowns, kept by item id.
 */
#include "cliente/jogo/vida/pocoes.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "cliente/base/config_jogo.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

// The pause is kept for each rule by itself, so a life potion does not hold up the mana rule.
constexpr double ENTRE_AUTOMATICAS_MS = 1200;
// The order is that of `Regra::perdido`: index 0 is P, 1 is M, 2 is G.
constexpr const char* TAMANHOS[] = {"P", "M", "G"};

// In this process: a potion that was drunk cools down also for the next hero's buttons only until then.
std::map<std::string, double>& recargas() {
    // The value is the moment in `JS::agora()` ms at which the item is ready again. Old entries
    // stay in the map; `recarga_de` reads them as 0.
    static thread_local std::map<std::string, double> r;
    return r;
}

// `tamanho` must be 0 to 2. The VIDA rule with 1 gives "ITM_POCAO_VIDA_M_v01".
std::string pocao(const Pocoes::Regra& r, size_t tamanho) {
    return "ITM_POCAO_" + std::string(r.palavra) + "_" + TAMANHOS[tamanho] + "_v01";
}

// The server has drunk it: the bag follows. What it gave him came before, with the server's word on his life.
Tarefa<void> beber(Jogo& jogo, std::string id) {
    // `id` is taken by value because this goes on after `usar` has returned and its string is
    // gone.
    const Valor d = dic({{"id", id}});
    const Valor r = co_await jogo.net->pedir("pocao:usar", d, {.dono = true, .antes = "Poção"});
    if (JS::v(r["erro"])) co_return;
    // The server's time replaces the guess that `usar` wrote, and counts from now. Without one the
    // guess stands.
    if (r["recargaMs"].real() > 0) recargas()[id] = JS::agora() + r["recargaMs"].real();
    jogo.net->espelhar(r["versao"],
                       [&](const Valor& ch) { return RegrasItens::tirar(ch["inventory"], id, 1); });
    jogo.evento("pocao", dic({{"item", id}}));
}

}  // namespace

// A potion that was asked for, or that lies in the bubble, is the sole answer if it heals `tipo`
// and is in the bag. Otherwise the bag is searched, so a bubble that has run out still gives
// something.
std::vector<std::string> Pocoes::para(std::string_view tipo, std::string_view item) {
    const Valor& ch = estado().character;
    const std::string fixa = item.empty() ? ch["atalhoPot"][tipo].texto() : std::string(item);
    if (!fixa.empty() && JS::v(RegrasItens::def(fixa)["heal"][tipo]) &&
        RegrasItens::contar(ch["inventory"], fixa) > 0)
        return {fixa};
    // What heals both is dear: he drinks it only when he has put it there.
    std::vector<std::pair<double, std::string>> todas;
    for (const Valor& it : ch["inventory"].elementos()) {
        const std::string id = it["id"].texto();
        const Valor cura = RegrasItens::def(id)["heal"];
        // One potion may lie in several places of the bag; it is listed once.
        const bool ja = std::ranges::any_of(todas, [&](const auto&p) { return p.second == id; }),
                   dos_dois = JS::v(cura["hp"]) && JS::v(cura["mana"]);
        if (!ja && !dos_dois && JS::v(cura[tipo])) todas.emplace_back(cura[tipo].real(), id);
    }
    // Weakest first: heals of 120, 50 and 200 come out as 50, 120, 200, and `usar` takes the 50.
    // Equal ones keep the order of the bag.
    std::ranges::stable_sort(todas, {}, &std::pair<double, std::string>::first);
    std::vector<std::string> r;
    for (const auto& [cura, id] : todas) r.push_back(id);
    return r;
}

double Pocoes::recarga_de(const std::string& item) {
    const auto r = recargas().find(item);
    return r == recargas().end() ? 0 : std::max(0.0, r->second - JS::agora());
}

std::string Pocoes::usar(Jogo& jogo, std::string_view tipo, std::string item) {
    const Valor& ch = estado().character;
    // A stored `false` is a bubble that was emptied, unlike a missing value, which lets `para`
    // choose. A named item skips this test, so the rules work with an empty bubble too.
    const Valor& atalho = ch["atalhoPot"][tipo];
    if (item.empty() && atalho.eh_logico() && !atalho.logico())
        return "a bolinha está vazia (arraste uma poção do inventário)";
    const auto servem = para(tipo, item);
    if (servem.empty()) return std::string("sem poção de ") + (tipo == "mana" ? "mana" : "vida");
    // Just the first one counts: while it cools down the press is refused, even if another kind is
    // ready.
    const std::string id = servem.front();
    if (recarga_de(id) > 0) return "poção em recarga";

    const Valor def = RegrasItens::def(id), st = estado().stats();
    const bool vida = ch["hp"].real() >= st["maxHp"].real(), mana = ch["mana"].real() >= st["maxMana"].real();
    // What heals both is refused only when both are full; with full life and half the mana it is
    // still drunk.
    if (JS::v(def["heal"]["hp"]) && JS::v(def["heal"]["mana"])) {
        if (vida && mana) return "a vida e a mana já estão cheias";
    } else if (tipo == "mana" ? mana : vida) {
        return tipo == "mana" ? "a mana já está cheia" : "a vida já está cheia";
    }
    if (!rede().conectado()) return "sem conexão com o servidor";
    // Set before the answer, so that a second press or the next `tick` does not send the same
    // potion again. It comes after the connection check: a press while offline costs no cooldown.
    recargas()[id] = JS::agora() + RegrasCombate::recarga_da_pocao(id);
    jogo.vida->iniciar(beber(jogo, id));
    return "";
}

// --- by itself ---

// "1:35,55,80|0:35,55,80|0:35,55,80"
std::array<Pocoes::Regra, 3> Pocoes::regras() {
    // These defaults, all off, stand for each part that is missing or cannot be read.
    std::array<Regra, 3> r{
        {{"hp", "VIDA", "Vida"}, {"mana", "MANA", "Mana"}, {"ambos", "VIGOR", "Revigorante"}}};
    const std::string escritas = config().get_("autoPocao").texto();
    size_t i = 0, de = 0;
    while (i < r.size() && de <= escritas.size()) {
        const size_t ate = std::min(escritas.find('|', de), escritas.size());
        int liga = 0, p = 0, m = 0, g = 0, fim = 0;
        const std::string parte = escritas.substr(de, ate - de);
        // `%n` is not counted among the four, and `fim` must reach the end, so "1:35,55,80x" is
        // refused whole.
        if (std::sscanf(parte.c_str(), "%1d:%2d,%2d,%2d%n", &liga, &p, &m, &g, &fim) == 4 &&
            fim == static_cast<int>(parte.size()) && (liga == 0 || liga == 1)) {
            r[i].ligada = liga == 1;
            for (const auto& [k, v] : {std::pair{0, p}, {1, m}, {2, g}})
                r[i].perdido[static_cast<size_t>(k)] = std::clamp(v, 1, 99);
        }
        // A bad part still uses up its place, or the next one would land on the wrong rule.
        ++i, de = ate + 1;
    }
    return r;
}

// Writes what `regras` reads, in the order of the array. Rounding and the limits 1 to 99 keep each
// number within the two digits that are read back.
void Pocoes::salvar(const std::array<Regra, 3>& todas) {
    std::string t;
    for (const Regra& r : todas) {
        t += t.empty() ? "" : "|";
        t += r.ligada ? "1:" : "0:";
        for (size_t i = 0; i < 3; ++i)
            t += (i ? "," : "") +
                 std::to_string(static_cast<int>(std::clamp(std::round(r.perdido[i]), 1.0, 99.0)));
    }
    config().mudar("autoPocao", t);
}

bool Pocoes::ligada() {
    const auto todas = regras();
    return std::ranges::any_of(todas, &Regra::ligada);
}

// Drinks one potion at most per call. With 60% lost and 35, 55, 80 set, P and M qualify; M is
// tried first, and P if M is missing, cooling down or refused.
void Pocoes::tick(Jogo& jogo) {
    // The views used as keys point at literals in `regras`, so they stay valid.
    static thread_local std::map<std::string_view, double> espera;
    const Valor& ch = estado().character;
    if (ch.vazio() || jogo.vida->morto || ch["hp"].real() <= 0 || config().get_("autoPocao").texto().empty())
        return;
    const Valor st = estado().stats();
    // The 1.0 guards against dividing by zero. 30 of 120 life is 75% lost.
    const double vida = 100 * (1 - ch["hp"].real() / std::max(1.0, st["maxHp"].real())),
                 mana = 100 * (1 - ch["mana"].real() / std::max(1.0, st["maxMana"].real()));
    const double agora = JS::agora();
    for (const Regra& r : regras()) {
        if (!r.ligada || agora < espera[r.chave]) continue;
        const double perdeu = r.chave == "hp" ? vida : r.chave == "mana" ? mana : std::max(vida, mana);
        std::vector<size_t> servem;
        for (size_t i = 0; i < 3; ++i)
            if (perdeu >= r.perdido[i]) servem.push_back(i);
        // Sorted by the percentage, not by size: the player may have set P higher than G.
        std::ranges::sort(servem, std::ranges::greater(), [&](size_t i) { return r.perdido[i]; });
        for (const size_t i : servem) {
            const std::string id = pocao(r, i);
            if (RegrasItens::contar(ch["inventory"], id) <= 0 || recarga_de(id) > 0) continue;
            if (!usar(jogo, r.chave == "mana" ? "mana" : "hp", id).empty()) continue;
            espera[r.chave] = agora + ENTRE_AUTOMATICAS_MS;
            return jogo.dizer("Poção automática: " + RegrasItens::nome(id) + ".");
        }
    }
}
