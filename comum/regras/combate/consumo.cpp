// What is eaten, drunk, read or paid for at a counter, and what of it still works.
#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

// Each of these stands in only where the data gives no figure: seconds for a service, minutes for
// food, a share of 1 for scrolls, milliseconds between potions.
constexpr double SERVICO_S = 30, COMIDA_MIN = 30, VALOR_PERGAMINHO = 0.1, RECARGA_MS = 3000;

// The end is exclusive: a buff whose until equals the present moment has already stopped counting.
bool corre(const Valor& buff) { return buff["until"].real() > JS::agora(); }

}  // namespace

// Adds up the running buffs that name qual as their food kind or as their bonus. One that matches
// both ways is still added once, and two foods of 0.05 and 0.1 give 0.15.
double RegrasCombate::bonus_comida(const Valor& ch, Extra qual) {
    double soma = 0;
    for (const Valor& buff : ch["buffsServidor"].elementos())
        if (corre(buff) && (buff["comida"].vista() == qual.nome || buff["bonus"].vista() == qual.nome))
            soma += JS::ou(buff["value"], 0.0);
    return soma;
}

double RegrasCombate::bonus_perg(const Valor& ch, Extra qual) {
    double pergaminho = 0;
    // The scroll's share is assigned, not added, so two running scrolls of one kind still give
    // 0.1, while food comes on top through bonus_comida.
    for (const Valor& buff : ch["buffsServidor"].elementos())
        if (corre(buff) && buff["perg"].vista() == qual.nome)
            pergaminho = dados().obter("game")["pergaminhosBuff"]["valor"].real(VALOR_PERGAMINHO);
    return pergaminho + bonus_comida(ch, qual);
}

// Builds a new list of the buffs that still run and that meu does not claim, puts novos after them
// and writes it back. Expired entries leave the character here.
void RegrasCombate::trocar_buffs(const Valor& ch, const std::function<bool(const Valor&)>& meu,
                                 const Valor& novos) {
    const Valor todos = lista();
    for (const Valor& buff : ch["buffsServidor"].elementos())
        if (corre(buff) && !meu(buff)) todos.juntar(buff);
    for (const Valor& buff : novos.elementos()) todos.juntar(buff);
    ch.por("buffsServidor", todos);
}

void RegrasCombate::trocar_buffs(const Valor& ch, const Valor& novos) {
    // Two missing fields must not count as equal: a new scroll has no comida, and without the null
    // test it would remove every old buff that has none either.
    const auto igual = [](const Valor& a, const Valor& b) { return !a.nulo() && a == b; };
    const auto velho = [&](const Valor& buff) {
        return std::ranges::any_of(novos.elementos(), [&](const Valor& novo) {
            // The bencao exception guards only the scroll match, so a blessed entry outlives a new
            // scroll of the same kind.
            return igual(novo["comida"], buff["comida"]) ||
                   (igual(novo["perg"], buff["perg"]) && !JS::v(buff["bencao"]));
        });
    };
    trocar_buffs(ch, velho, novos);
}

// Gives null when the item is no food or its main kind is not in the table, otherwise one buff for
// the main part and one for each known extra. The entries carry ms, a length of time, and no
// until, which is the field corre reads.
Valor RegrasCombate::buffs_comida(std::string_view item) {
    const Valor def = RegrasItens::def(item), comidas = dados().obter("game")["comidas"];
    const Valor& comida = def["comida"];
    if (!JS::v(comida) || !JS::v(comidas["tipos"][comida["k"].vista()])) return {};

    // The item's own minutes come first, then the table's, then COMIDA_MIN. All parts of one meal
    // share the result.
    const double ms = JS::ou(comida["min"], JS::ou(comidas["duracaoMin"], COMIDA_MIN)) * MINUTO_MS;
    const Valor buffs = lista();
    const auto juntar = [&](const Valor& parte) {
        const Valor& tipo = comidas["tipos"][parte["k"].vista()];
        if (!JS::v(tipo)) return;
        buffs.juntar(dic({{"nome", def["name"]},
                          {"comida", parte["k"]},
                          {"talentBuff", JS::ou(parte["tb"], Valor("comida_" + parte["k"].texto()))},
                          {"stats", JS::ou(tipo["stats"], Valor())},
                          {"bonus", JS::ou(tipo["bonus"], Valor())},
                          {"value", parte["v"]},
                          {"icon", def["icon"]},
                          {"ms", ms}}));
    };
    juntar(comida);
    for (const Valor& mais : comida["mais"].elementos()) juntar(mais);
    return buffs;
}

Valor RegrasCombate::buff_pergaminho(std::string_view qual) {
    const Valor todos = dados().obter("game")["pergaminhosBuff"], &dele = todos[qual];
    // Only a scroll with stats or xpProf carries the figure in its buff. The others carry 0, and
    // bonus_perg reads their share from the table by the scroll's name.
    const bool estudo = JS::v(dele["xpProf"]), conta = estudo || !dele["stats"].vazio();
    const Valor r = dic({{"nome", dele["nome"]},
                         {"perg", qual},
                         {"talentBuff", "perg_" + std::string(qual)},
                         {"stats", dele["stats"]},
                         {"value", conta ? todos["valor"].real(VALOR_PERGAMINHO) : 0.0}});
    if (estudo) r.por("bonus", "xpProf");
    return r;
}

// Works out what a potion restores without applying it. The item's figures are percents of the
// maxima that defesa gives, buffs included, and curaRecebida raises life but not mana: 30 on a
// maxHp of 2000 with curaRecebida 0.1 gives 660.
Valor RegrasCombate::pocao(const Valor& ch, std::string_view item) {
    const Valor cura = RegrasItens::def(item)["heal"];
    const bool vida = JS::v(cura["hp"]), mana = JS::v(cura["mana"]);
    if (!vida && !mana) return {};
    const Valor d = defesa(ch);
    if (d.nulo()) return {};

    const double de_vida =
        JS::round(d["maxHp"].real() * cura["hp"].real() / 100 * (1 + d["curaRecebida"].real()));
    const double de_mana = JS::round(d["maxMana"].real() * cura["mana"].real() / 100);
    // Mana sits in curaMana only when both are restored. A potion of mana alone reports its amount
    // in cura, so readers must look at kind first.
    if (vida && mana) return dic({{"kind", "ambos"}, {"cura", de_vida}, {"curaMana", de_mana}});
    return vida ? dic({{"kind", "hp"}, {"cura", de_vida}}) : dic({{"kind", "mana"}, {"cura", de_mana}});
}

double RegrasCombate::recarga_da_pocao(std::string_view item) {
    return JS::ou(RegrasItens::def(item)["recargaMs"],
                  dados().obter("servidor")["combate"]["pocaoRecargaMs"].real(RECARGA_MS));
}

// A service with cura only heals, even if it also lists buffs. The healing is merely reported,
// whereas buffs are both reported and stored on the character. Nothing to give means an empty
// record, not null.
Valor RegrasCombate::efeito_servico(const Valor& ch, std::string_view servico) {
    const Valor cfg = dados().obter("servidor")["combate"]["servicos"][servico];
    if (JS::v(cfg["cura"])) {
        const Valor s = status(ch, JS::agora());
        if (s.nulo()) return dic();
        // Fractions of 1 here, unlike the percents of pocao: 0.25 of a maxHp of 1000 is 250.
        const auto parte = [&](const char* de, const char* fracao) {
            return JS::round(s[de].real() * cfg["cura"][fracao].real());
        };
        return dic({{"cura", dic({{"hp", parte("maxHp", "vida")}, {"mana", parte("maxMana", "mana")}})}});
    }
    if (cfg["buffs"].vazio()) return dic();

    const double segundos = JS::ou(cfg["segundos"], SERVICO_S), fim = JS::agora() + segundos * 1000;
    // The mark goes on every buff of the service, so that buying it again finds and replaces the
    // earlier ones instead of stacking.
    const std::string marca = JS::ou(cfg["id"], servico);
    const Valor novos = lista(), ditos = lista();
    for (const Valor& b : cfg["buffs"].elementos()) {
        const Valor um = dic({{"stat", b["stat"]}, {"value", b["valor"]}, {"skillId", marca}});
        // One sign for all that it does.
        if (JS::v(cfg["nome"]) && ditos.vazio()) um.por("nome", cfg["nome"]), um.por("icon", cfg["icon"]);
        ditos.juntar(um);
        // The stored copy is a clone because it alone receives until; the reply gives the length
        // in seconds instead.
        novos.juntar(um.clonar());
        novos[novos.tamanho() - 1].por("until", fim);
    }
    trocar_buffs(
        ch, [&](const Valor& b) { return b["skillId"].vista() == marca; }, novos);
    return dic({{"buff", dic({{"segundos", segundos}, {"buffs", ditos}})}});
}
