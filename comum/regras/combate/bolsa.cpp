// What a pouch holds, and the one thing more that a boss may leave.
#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/combate/sorteio_saque.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

// Draws what an opened pouch holds and what a boss may leave besides. A pouch gives material,
// perhaps a piece of gear, and money, each by its own draws; the looter's level and bonus form one
// multiplier that runs through all three. For a boss, premios gathers everything that fits the
// step of the player's level, and boss_item picks one and gives it an amount or a rarity. The
// order of the draws belongs to the result: moving one changes everything drawn after it.
constexpr double POR_NIVEL = 0.01, CHANCE_EQUIP = 0.01;

// One of them by weight; `peso` gives an element's.
template <class Peso>
size_t por_peso(size_t n, Acaso& acaso, Peso peso) {
    // With weights 3 and 1 a draw of 0.8 becomes 3.2, passes the first and stops at the second.
    double soma = 0;
    for (size_t i = 0; i < n; ++i) soma += peso(i);
    double resto = acaso() * soma;
    for (size_t i = 0; i < n; ++i)
        if ((resto -= peso(i)) < 0) return i;
    // Catches a rest from rounding or weights that are all zero. n must not be 0.
    return n - 1;
}

void material(const Valor& saiu, const Valor& extra, double mult, double taxa, Acaso& acaso) {
    const Valor& itens = extra["itens"];
    // A pouch without such items makes no draw at all.
    if (itens.vazio() || !(acaso() < extra["chance"].real() * mult * taxa)) return;
    const size_t i = por_peso(itens.tamanho(), acaso, [&](size_t k) { return JS::ou(extra["pesos"][k], 1); });
    const Valor cadeia = JS::ou(extra["cadeia"], lista({1, 0.5, 0.25}));
    // One draw is held against every link of the chain. At mult 1 the built-in chain gives two
    // pieces for 0.3, being below 1 and 0.5, and three for 0.1.
    const double r = acaso();
    double n = 0;
    for (const Valor& c : cadeia.elementos()) n += r < c.real() * mult;
    // Withdrawn items are dropped after the draws, so whether one is withdrawn does not shift the
    // draws that follow.
    if (!RegrasCombate::retirado(itens[i].vista())) saiu.por(itens[i].vista(), std::max(1.0, n));
}

Valor peca(double nivel, double mult, Acaso& acaso) {
    const Valor itens = dados().obter("items")["items"];
    std::vector<std::string_view> servem;
    for (const auto& [id, def] : itens.itens())
        if (def["use"].vista() == "equip" && JS::v(def["plano"]) && !JS::v(def["pvp"]) &&
            !JS::v(def["legacy"]) && def["level"].real(-1) == nivel)
            servem.push_back(id);
    if (servem.empty()) return {};
    std::string id(servem[acaso.qual(servem.size())]);
    const Valor& def = itens[id];
    // The extra draw is made only for a piece that has a pvp counterpart.
    if (JS::v(def["pvpId"]) && acaso() < def["chancePvp"].real(0.5)) id = def["pvpId"].texto();
    return dic({{"id", id}, {"rarity", RegrasItens::roll_raridade(RegrasItens::Origem::Saque, mult, acaso)}});
}

double dinheiro(const Valor& bolsa, const Valor& drops, const Valor& faixas, double mult, Acaso& acaso) {
    const Valor todas = JS::ou(faixas, lista({lista({1, 1, 3})}));
    double resto = acaso();
    const auto e = todas.elementos();
    // A band is {share, from, to}. Shares are parts of 1 and are not scaled: with 0.7 and 0.2 a
    // draw of 0.95 fits neither and takes the first band.
    const auto certa =
        std::find_if(e.begin(), e.end(), [&](const Valor& f) { return (resto -= f[0].real()) < 0; });
    const Valor& faixa = certa != e.end() ? *certa : todas[0];

    // The draw for the band has already been made here, so switching money off still uses one.
    if (!drops["ouroNaBolsa"].logico(true)) return 0;
    // A fixed amount for the pouch's level stands as it is, without band or multiplier.
    if (const Valor& certo = drops["ouroBolsa"][texto_de_numero(bolsa["nivel"].real())]; !certo.nulo())
        return certo.real();
    const double base = bolsa["dinheiroBase"].real(), de = faixa[1].real(), ate = faixa[2].real();
    // Base 100 in a band from 1 to 3 with a draw of 0.5 and mult 1.2 gives 100 * 2 * 1.2 = 240. A
    // base above 0 yields at least 1.
    return std::max(base > 0 ? 1.0 : 0.0, JS::round(base * (de + acaso() * (ate - de)) * mult));
}

// What a boss may leave besides its own loot, to somebody of that level.
struct Premio {
    std::string id;
    enum { PECA, COISA, MATERIAL, RARIDADE } tipo;
};

struct Degrau {
    double este, proximo;
};
Degrau degrau(const Valor& game, double nivel) {
    const Valor todos =
        JS::ou(game["craftAuxiliares"]["degraus"], lista({1, 7, 13, 20, 26, 33, 40, 46, 53, 60}));
    // Level 15 gives 13 and 20. On the last step the next one is infinite, so nothing lies above
    // it; below the first step, the first is used.
    Degrau d{todos[0].real(), HUGE_VAL};
    // The last step reached wins, so the list must ascend.
    for (const Valor& n : todos.elementos())
        if (n.real() <= nivel) d.este = n.real();
    for (const Valor& n : todos.elementos())
        if (n.real() > d.este) d.proximo = std::min(d.proximo, n.real());
    return d;
}

bool acaba_em_n(std::string_view id) {  // "…_N07"
    const auto cifra = [&](size_t do_fim) {
        return id[id.size() - do_fim] >= '0' && id[id.size() - do_fim] <= '9';
    };
    // The length is checked first, since cifra counts back from the end without a check of its
    // own.
    return id.size() > 4 && id.substr(id.size() - 4, 2) == "_N" && cifra(2) && cifra(1);
}

std::vector<Premio> premios(const Valor& cfg, double nivel, std::string_view classe) {
    const Valor game = dados().obter("game"), itens = dados().obter("items")["items"];
    const Valor &incluir = cfg["incluir"], &gemas = game["gemas"];
    const Degrau d = degrau(game, nivel);
    const auto entra = [&](const char* o_que) { return incluir[o_que].logico(true); };
    const auto runa = [&](const Valor& def, std::string_view id, const char* uso, const char* o_que) {
        // Runes and enchantments are matched to the exact step and need the level in their id;
        // porNivelForaDoCraft shuts them all out.
        return def["use"].vista() == uso && entra(o_que) && !JS::v(gemas["porNivelForaDoCraft"]) &&
               def["level"].real() == d.este && acaba_em_n(id);
    };

    std::vector<Premio> r;
    for (const auto& [chave, def] : itens.itens()) {
        const std::string id(chave);
        const bool peca = RegrasItens::de_vestir(def) && entra("equipamento") &&
                          def["slot"].vista() != "skin" && !JS::v(def["legacy"]) && !JS::v(def["pvp"]) &&
                          JS::ou(def["level"], 1) == d.este;
        // Without soDaClasse, or when no class is given, gear of every class is let in.
        const bool dele = !JS::v(cfg["soDaClasse"]) || classe.empty() ||
                          RegrasClasses::pode_usar(classe, def["class"].vista());
        if (peca && dele)
            r.push_back({id, Premio::PECA});
        else if (runa(def, id, "gema", "runa") || runa(def, id, "encantamento", "encantamento"))
            r.push_back({id, Premio::COISA});
        else if (def["kind"].vista() == "drop" && entra("material") && d.este <= def["nivel"].real() &&
                 def["nivel"].real() < d.proximo)
            r.push_back({id, Premio::MATERIAL});
    }
    // Recipes need only a level already reached, not the present step. One item made by several
    // recipes enters several times and is likelier to be picked.
    for (const Valor& receita : gemas["receitas"].elementos())
        if (JS::v(receita["raridadeGema"]) &&
            entra(receita["tipo"].vista() == "gema" ? "runa" : "encantamento") &&
            JS::ou(receita["nivelPers"], 1) <= nivel && itens.tem(receita["out"].vista()))
            r.push_back({receita["out"].texto(), Premio::RARIDADE});
    return r;
}

}  // namespace

Valor RegrasCombate::bolsa(std::string_view id, double nivel_saqueador, double bonus, Acaso& acaso) {
    const Valor itens = dados().obter("items"), drops = dados().obter("game")["drops"];
    const Valor& bolsa = itens["bolsas"][id];
    if (!JS::v(bolsa)) return {};
    // Level 20 with a bonus of 0.5 gives 1.2 * 1.5 = 1.8. `taxa` changes the chances of material
    // and gear, but not the money.
    const double mult = (1 + nivel_saqueador * POR_NIVEL) * (1 + bonus), taxa = SorteioSaque::taxa(drops);

    const Valor materiais = dic(), pecas = lista();
    if (drops["bolsaMateriais"].logico(true)) material(materiais, bolsa["extra"], mult, taxa, acaso);
    // The chance is drawn before peca looks for candidates, so a pouch may win the draw and still
    // hold no gear when none fits its level.
    if (acaso() < bolsa["equipChance"].real(CHANCE_EQUIP) * mult * taxa)
        if (const Valor p = peca(bolsa["nivel"].real(), mult, acaso); !p.nulo()) pecas.juntar(p);
    return dic({{"itens", materiais},
                {"equips", pecas},
                {"dinheiro", dinheiro(bolsa, drops, itens["bolsasDinheiro"], mult, acaso)},
                {"xpSaqueador", JS::round(4 + bolsa["nivel"].real() / 2)}});
}

Valor RegrasCombate::boss_item(double nivel, std::string_view classe, Acaso& acaso) {
    const Valor cfg = dados().obter("bosses")["geral"]["saqueAleatorio"];
    if (!cfg.eh_dic() || !cfg["ativo"].logico(true)) return {};
    const std::vector<Premio> todos = premios(cfg, nivel, classe);
    if (todos.empty()) return {};

    const Premio& p = todos[acaso.qual(todos.size())];
    const Valor r = dic({{"id", p.id}, {"q", 1}, {"de", "chefeAleatorio"}});
    if (p.tipo == Premio::MATERIAL) {
        const Valor qtd = JS::ou(cfg["qtdMaterial"], lista({3, 6}));
        r.por("q", acaso.inteiro(qtd[0].inteiro(), qtd[1].inteiro()));
    }
    // Plain things and material are finished here and draw no rarity.
    if (p.tipo != Premio::PECA && p.tipo != Premio::RARIDADE) return r;

    const std::string raridade =
        RegrasItens::roll_raridade(RegrasItens::Origem::Oficio, cfg["raridadeMult"].real(1), acaso);
    if (p.tipo == Premio::PECA) {
        r.por("meta", dic({{"rarity", raridade}}));
    } else {
        const Valor sufixos = dados().obter("game")["gemas"]["raridadeGema"];
        // A gem has its rarity in its id, not in `meta` as gear does, so each rarity is an item of
        // its own. If there is no item by that id, the plain one stays.
        const std::string com = p.id + sufixos[raridade]["suf"].texto();
        if (!RegrasItens::def(com).nulo()) r.por("id", com);
    }
    return r;
}
