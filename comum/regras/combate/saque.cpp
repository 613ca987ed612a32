/*
 * Rolls what a killed monster leaves: items, bronze and experience. The constructor works out once
 * the factors that the steps share; tudo then runs the steps, and the item steps here hand their
 * finds to dar, which gathers them in saiu_. They all draw from the same Acaso, so changing the
 * order of steps, or how many draws one takes, changes what the later ones give. The game table
 * switches whole steps off, and its `materialProprio` section chooses between two ways of giving
 * material and money.
 */
#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/derivado.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/combate/sorteio_saque.h"

namespace {

constexpr double POCAO_CHANCE = 0.1, LIMITE_CINZA = 3, ELITE_PEDRA = 3, CHEFE_PEDRA = 10;

// A section that is there but has no `ativo` counts as on; a section that is absent counts as off.
bool ligado(const Valor& secao) { return JS::v(secao) && secao["ativo"].logico(true); }

// Potions by id, with the monsters that carry them.
struct Pocao {
    std::string id;
    double de, ate;
};
std::vector<Pocao> listar_pocoes() {
    std::vector<Pocao> r;
    const Valor itens = dados().obter("items")["items"];
    for (const auto& [id, def] : itens.itens())
        if (def["use"].vista() == "potion" && JS::v(def["heal"]))
            r.push_back({std::string(id), def["nivelMin"].real(1), def["nivelMax"].real(999)});
    // A fixed order by id matters because pocoes rolls or picks by position, so the same draws
    // lead to the same potions.
    std::sort(r.begin(), r.end(), [](const Pocao& a, const Pocao& b) { return a.id < b.id; });
    return r;
}

// Takes the first matching line of the boss's loot and gives an empty view when there is none. The
// view points into the data, so it is good only while that data lives.
std::string_view material_do_chefe(const Valor& chefe) {
    for (const Valor& s : chefe["saque"].elementos())
        if (s["item"].vista().find("_DROPM_") != std::string_view::npos) return s["item"].vista();
    return {};
}

// How many links of the chain hold.
double elos(const Valor& cadeia, double r, double fator) {
    // One draw is held against all links, so they are not independent chances. With 0.14, 0.04,
    // 0.01 and a factor of 1, a draw of 0.03 holds two links and gives 2 pieces.
    const auto e = cadeia.elementos();
    return static_cast<double>(
        std::count_if(e.begin(), e.end(), [&](const Valor& c) { return r < c.real() * fator; }));
}

}  // namespace

// `drops_` refers into `game_` and `t_` is read from the kill, so those members have to be
// declared in that order. `como_` and `acaso_` are references too: the caller's objects must
// outlive this one.
SorteioSaque::SorteioSaque(const Valor& morte, const RegrasCombate::Saque& como, Acaso& acaso)
    : game_(dados().obter("game")),
      itens_(dados().obter("items")),
      drops_(game_["drops"]),
      morte_(morte),
      t_(morte["t"]),
      como_(como),
      acaso_(acaso),
      elite_(JS::v(morte["elite"]) || t_["category"].vista() == "elite"),
      marcada_(JS::v(morte["elite"])),
      taxa_(taxa(drops_)) {
    const bool chefe =
        como.chefe || JS::v(morte["boss"]) || JS::v(t_["boss"]) || t_["category"].vista() == "chefe";
    if (!como.masm.empty() && !chefe) masmorra_ = std::max(1.0, JS::ou(drops_["masmorraNaoChefeMult"], 1));
    // The loot bonus and the dungeon multiply each other: a bonus of 0.5 in a dungeon of 2 makes
    // 3. Bosses get no dungeon factor, and the factor never falls below 1.
    bonus_ = (1 + como.bonus) * masmorra_;
}

double SorteioSaque::taxa(const Valor& drops) {
    // A rate of 0 is kept and stops whatever is multiplied by it; a missing, infinite or negative
    // one counts as 1.
    return JS::finito(drops["taxaDrop"]) && drops["taxaDrop"].real() >= 0 ? drops["taxaDrop"].real() : 1;
}

void SorteioSaque::dar(std::string_view id, double q, const char* de, const Valor& mais) {
    // The one gate for items: ids unknown to the item table, retired ones and amounts below 1
    // vanish here, so the steps may pass a count of 0. The negated test also turns away NaN.
    if (itens_["items"][id].nulo() || !(q >= 1) || RegrasCombate::retirado(id)) return;
    const Valor um = dic({{"id", id}, {"q", q}, {"de", de}});
    um.fundir(mais);
    saiu_.juntar(um);
}

double SorteioSaque::entre(const Valor& de_ate) {
    return static_cast<double>(acaso_.inteiro(de_ate[0].inteiro(), de_ate[1].inteiro()));
}

Valor SorteioSaque::tudo() {
    pedras_melhoria();
    pedra_cambiante();
    pocoes();
    if (como_.chefe) pedras_chance();

    const Valor &proprio = drops_["materialProprio"], &bolsa = t_["bolsa"];
    // A pouch counts only when its id exists in the item table; otherwise the monster is treated
    // as having none.
    const bool tem_bolsa = !itens_["items"][bolsa.vista()].nulo(), fauna = JS::v(t_["fauna"]);
    double bronze = 0;
    if (JS::v(proprio["ativo"]) && (tem_bolsa || fauna)) {
        if (tem_bolsa) bolsas(bolsa.vista());
        if (!fauna) material_proprio();
        if (proprio["materialChefe"].logico(true)) material_chefe();
        if (proprio["ouroMonstro"].logico(true) && !(fauna && JS::v(proprio["faunaSemOuro"])))
            bronze = moedas();
    } else {
        // With a pouch, the material comes from the kill chains of mats_kill; without one,
        // linhas_de_material and arma take the place of those two steps.
        tem_bolsa ? bolsas(bolsa.vista()) : linhas_de_material();
        criatura();
        tem_bolsa ? mats_kill() : arma();
        material_chefe();
        bronze = moedas();
    }
    return dic({{"itens", saiu_}, {"bronze", bronze}, {"xp", JS::ou(t_["xp"], 0.0)}});
}

void SorteioSaque::pedras_melhoria() {
    const Valor &m = game_["melhoria"], &chances = m["drop"];
    if (!ligado(m) || !JS::v(chances) || JS::v(t_["fauna"]) || JS::v(morte_["dummy"])) return;
    // Being a boss outranks being an elite; the two factors are not multiplied together. A chance
    // of 0.01 for a boss with a bonus of 1.5 becomes 0.01 * 10 * 1.5 = 0.15.
    double fator = como_.chefe ? chances["chefe"].real(CHEFE_PEDRA)
                   : elite_    ? chances["elite"].real(ELITE_PEDRA)
                               : 1;
    // Against a monster of level 46 a player of level 50 gets the reduced chance, since 50 > 49;
    // against level 47 he does not. Levels beyond the last ordinary one count as that one, so
    // heroes are not punished for them.
    if (RegrasCombate::nivel_comum(como_.nivel) > t_["level"].real() + LIMITE_CINZA)
        fator *= chances["cinza"].real(0.25);
    for (const char* tipo : {"armadura", "acessorio", "arma", "naoRegredir"})
        if (JS::v(m["pedras"][tipo]) && sorte(chances[tipo].real() * fator * bonus_))
            dar(m["pedras"][tipo].vista(), 1, "melhoria");
}

void SorteioSaque::pedra_cambiante() {
    const Valor& pedra = game_["atributosItem"]["reforjar"]["pedra"];
    if (!ligado(pedra) || !JS::v(pedra["item"]) || JS::v(t_["fauna"]) || JS::v(morte_["dummy"])) return;
    // Elites default to 2 here, not to ELITE_PEDRA, and a player's level plays no part.
    const double fator = como_.chefe ? pedra["chefe"].real(CHEFE_PEDRA) : elite_ ? pedra["elite"].real(2) : 1;
    if (sorte(pedra["drop"].real() * fator * bonus_)) dar(pedra["item"].vista(), 1, "melhoria");
}

void SorteioSaque::pocoes() {
    static thread_local Derivado<std::vector<Pocao>> todas(listar_pocoes);
    const Valor& cfg = drops_["pocoes"];
    if (!ligado(cfg) || JS::v(t_["fauna"]) || JS::v(morte_["dummy"])) return;
    const double nivel = JS::ou(t_["level"], 1), chance = cfg["chance"].real(POCAO_CHANCE) * bonus_;
    // These views point into the strings of the thread's potion list, which outlives the call.
    std::vector<std::string_view> ids;
    for (const Pocao& p : todas())
        if (p.de <= nivel && nivel <= p.ate) ids.push_back(p.id);
    if (ids.empty()) return;
    // Mode "uma" rolls once and then picks a potion; otherwise each fitting potion has its own
    // roll. With five of them at 0.1 that is 0.1 against 0.5 potions on average.
    if (cfg["modo"].vista() == "uma") {
        if (sorte(chance)) dar(ids[acaso_.qual(ids.size())], 1, "pocao");
        return;
    }
    for (const std::string_view id : ids)
        if (sorte(chance)) dar(id, 1, "pocao");
}

void SorteioSaque::pedras_chance() {
    const Valor& cfg = game_["melhoria"]["pedrasChance"];
    if (!ligado(cfg) || JS::v(morte_["dummy"])) return;
    const auto tipos = cfg["pedras"].itens();
    // Each strength has its own roll, under the keys "p25", "p50" and "p100", and only a success
    // takes a second draw for the kind. The test for an empty list comes first so that none is
    // picked from nothing.
    for (const char* faixa : {"25", "50", "100"})
        if (!tipos.empty() && sorte(cfg["drop"][std::string("p") + faixa].real() * bonus_))
            dar(tipos[acaso_.qual(tipos.size())].valor[faixa].vista(), 1, "melhoria");
    if (JS::v(cfg["perfeita"]) && sorte(cfg["drop"]["perfeita"].real() * bonus_))
        dar(cfg["perfeita"].vista(), 1, "melhoria");
}

void SorteioSaque::bolsas(std::string_view bolsa) {
    const double p = drops_["bolsaChance"].real(1);
    double n = 0;
    // Elites try twice. A chance of 1 or more takes no draw, and if all tries fail dar drops the
    // 0.
    for (int vez = 0; vez < (elite_ ? 2 : 1); ++vez) n += p >= 1 || sorte(p);
    dar(bolsa, n, "bolsa");
}

void SorteioSaque::material_proprio() {
    for (const Valor& m : t_["matsKill"].elementos()) {
        // Skips material marked as below or above; the first one left is the only one rolled, as
        // the return ends the loop. Its own chain goes before the general one.
        if (JS::v(m["abaixo"]) || JS::v(m["acima"])) continue;
        const Valor& geral = drops_["materialProprio"]["cadeia"];
        const Valor cadeia = m["cadeiaPropria"].eh_lista() ? m["cadeiaPropria"]
                             : JS::v(geral)                ? geral
                                                           : lista({0.14, 0.04, 0.01});
        dar(m["item"].vista(), elos(cadeia, acaso_(), bonus_), "mats");
        return;
    }
}

void SorteioSaque::mats_kill() {
    for (const Valor& m : t_["matsKill"].elementos())
        dar(m["item"].vista(), elos(m["cadeia"], acaso_(), bonus_ * taxa_), "mats",
            dic({{"ab", JS::v(m["abaixo"])}, {"ac", JS::v(m["acima"])}}));
}

void SorteioSaque::material_chefe() {
    const Valor &cfg = game_["materiaisChefe"], chefes = dados().obter("bosses")["chefes"];
    if (!JS::v(cfg["ativo"]) || !JS::v(chefes) || JS::v(morte_["naval"])) return;
    if (!como_.masm.empty()) {
        const Valor masm = dados().obter("masmorras")["masmorras"][como_.masm];
        const std::string_view id = material_do_chefe(chefes[masm["chefe"].vista()]);
        if (!id.empty() && sorte(cfg["chanceDentro"].real() * bonus_ * taxa_)) dar(id, 1, "chefeMat");
        // Inside a dungeon only its own boss's material can fall; failing the roll does not lead
        // on to the pool for outside.
        return;
    }
    if (JS::ou(t_["level"], 1) < cfg["nivelMinFora"].real(55)) return;
    std::vector<std::string_view> ids;
    for (const auto& [chefe, def] : chefes.itens())
        if (const std::string_view id = material_do_chefe(def); !id.empty()) ids.push_back(id);
    const double chance = cfg["chanceFora"].real() * (elite_ ? JS::ou(cfg["eliteMult"], 1) : 1);
    if (!ids.empty() && sorte(chance * bonus_ * taxa_)) dar(ids[acaso_.qual(ids.size())], 1, "chefeMat");
}

double SorteioSaque::moedas() {
    const double fator = (marcada_ ? JS::ou(drops_["eliteCoinMult"], 2) : 1) * JS::ou(t_["coinMult"], 1),
                 nivel = t_["level"].real(1);
    const Valor &por_nivel = drops_["ouroMonstroPorNivel"], &linhas = drops_["coinByLevel"];
    if (!por_nivel.vazio()) {
        std::vector<std::pair<double, double>> degraus;
        // The keys are text, so they are turned into numbers before sorting. With steps 1: 5, 10:
        // 20 and 20: 50, level 15 gets 20; a level below the first step gets the first value.
        for (const auto& [n, valor] : por_nivel.itens()) degraus.emplace_back(JS::num(n), valor.real());
        std::sort(degraus.begin(), degraus.end());
        double valor = degraus.front().second;
        for (const auto& [n, v] : degraus)
            if (n <= nivel) valor = v;
        return JS::round(valor * fator);
    }
    // Marked elites and bosses by category always pay and take no draw here.
    if (!marcada_ && t_["category"].vista() != "chefe" && !(acaso_() < drops_["moedaChance"].real(1)))
        return 0;
    const auto todas = linhas.elementos();
    // Rows are {highest level, least, most} and have to ascend, since the first that reaches the
    // level is taken. Levels above the last row use the last one.
    const auto linha =
        std::find_if(todas.begin(), todas.end(), [&](const Valor& l) { return l[0].real() >= nivel; });
    const Valor certa = linha != todas.end() ? *linha : todas.empty() ? lista({60, 8, 30}) : todas.back();
    return JS::round(entre(lista({certa[1], certa[2]})) * fator);
}

Valor RegrasCombate::saque(const Valor& morte, const Saque& como, Acaso& acaso) {
    return SorteioSaque(morte, como, acaso).tudo();
}

bool RegrasCombate::retirado(std::string_view item) {
    return contem(dados().obter("game")["drops"]["retirados"], item);
}

double RegrasCombate::xp_caca(const Valor& t) {
    // Level 1 gives the least, 2; a passive animal of level 40 gives 20 * 3 = 60.
    return std::max(2.0, JS::round(JS::ou(t["level"], 1) / 2)) * (JS::v(t["passive"]) ? 3 : 1);
}
