/*
 * Works out what an hour of each trade brings at six levels, prints it as a table and judges the
 * spread between best and worst. Hunting comes first, since its time from one monster to the next
 * prices the kills that quests ask for. Gathering, fishing and crops each take their best single
 * source, while parcels and workshops first ask custo, which calls itself through the recipes, for
 * the seconds and money behind every ingredient. The numbers mix plain formulas with averages over
 * many rolls, and all prices come from the game's own data. A second table then sets stories
 * against hunting, level by level, and both verdicts have to hold.
 */
#include "ferramentas/medir_lutas/ganhos.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>
#include <optional>
#include <string>

#include "comum/acaso.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/medidas.h"
#include "comum/regras/coleta/regras_coleta.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/fazendas/regras_lavoura.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_oficios.h"
#include "comum/regras/oficios/regras_pacotes.h"
#include "comum/regras/pesca/regras_pesca.h"
#include "ferramentas/medir_lutas/luta.h"
#include "motor/palco/geometria.h"

namespace {

// Rolls for each monster and each crop; fishing spots get a tenth of them.
constexpr int VEZES = 4000;
constexpr double HORA_S = HORA_MS / SEGUNDO_MS, ENTRE_NOS_S = 8, CANTEIRO_S = 8;
constexpr double PEIXE_S = 11, PEIXE_60_S = 16,
                 AO_PORTO_S = 90;  // a fish, at level 1 and at 60; home with all that a boat holds
constexpr double DESVIO = 1.25, PASSOS_S = 4.4, NO_BALCAO_S = 15,
                 COLHE_S = 3;  // roads; tiles a second on foot; at both ends
constexpr double FAZ_S = 2, EMBALA_S = 7,
                 ATE_O_CAIS_S = 20;  // one thing made, one parcel packed, one carried aboard
constexpr double COURO_S = 5;        // a hide, its animal felled
constexpr double PERTO = 3;          // levels: quests for him
// With 0.2 a monster leaves the thing one time in five, so each thing asked for costs five kills.
constexpr double ELITE_S = 60, CHEFE_S = 900, NO_LUGAR_S = 5,
                 NA_BOLSA = 0.2;                // a monster leaves what a quest asks for
constexpr double AO_MATO = 60, AO_TOTEM = 150;  // tiles: from a town to its monsters; the longest way back
constexpr std::string_view LADO = "Zavivu", OUTRO_LADO = "Rerez";

// Trades that pay only money fill just the first field and leave the others at 0.
struct Ganho {
    double ouro = 0, xp = 0;  // an hour; xp: the hero's, where the trade gives any
    double morte_s = 0;       // from one monster to the next
};

// A thing without a selling price counts as 0, so it adds nothing to loot or harvest.
double vende(std::string_view id) { return JS::ou(RegrasItens::def(id)["sell"], 0.0); }

double vale_o_saque(const Valor& saque, double nivel, Acaso& acaso) {
    double r = saque["bronze"].real();
    for (const Valor& it : saque["itens"].elementos()) {
        const double q = it["q"].real();
        // A bag is opened once and its content multiplied by q, so three bags count one roll three
        // times; over thousands of rolls the average stays the same. Null means that the thing is
        // no bag and sells as it is.
        const Valor dentro = RegrasCombate::bolsa(it["id"].vista(), nivel, 0, acaso);
        if (dentro.nulo()) {
            r += q * vende(it["id"].vista());
            continue;
        }
        r += q * dentro["dinheiro"].real();
        for (const auto& [id, n] : dentro["itens"].itens()) r += q * n.real() * vende(id);
        for (const Valor& e : dentro["equips"].elementos()) r += q * vende(e["id"].vista());
    }
    return r;
}

// Experience, for the average of all classes.
double caca_uma_hora(double nivel) {
    const Valor tabela = dados().obter("classes");
    double horas = 0;
    int classes = 0;
    for (const Valor& c : tabela["classes"].elementos()) {
        // Below the level of choice only the starting classes count, from that level on only the
        // others.
        if (JS::v(c["inicial"]) != (nivel < tabela["iniciante"]["nivelEscolha"].real())) continue;
        horas += Luta(c, c["specializations"][0], nivel).medir(true).horas_nivel, ++classes;
    }
    // Hours are averaged, not speeds. Two classes that need 1 and 3 hours for 1000 points give
    // 1000 * 2 / 4 = 500 an hour, where the average of their speeds would be 667.
    return RegrasCombate::xp_nivel(nivel) * classes / horas;
}

// Loot is not timed here: the rolls give money per point of experience, and the simulated fights
// say how many points an hour holds.
Ganho caca(double nivel) {
    const double xp_hora = caca_uma_hora(nivel);
    Acaso acaso;
    RegrasCombate::Saque como;
    como.nivel = nivel;
    double ouro = 0, xp = 0;
    int n = 0;
    for (const Valor& r : dados().obter("regions")["regions"].elementos())
        for (const Valor& m : r["monsters"].elementos()) {
            // Elites would distort the average, as the fights behind xp_hora are against common
            // monsters only.
            if (m["category"].vista() == "elite" || std::abs(m["level"].real() - nivel) > 1) continue;
            const Valor morte = RegrasCombate::tipo(dic({{"r", r["id"]}, {"n", m["name"]}}));
            // n runs on over all monsters, so that xp / n below is the average of every roll and
            // not of the last monster.
            for (int i = 0; i < VEZES; ++i, ++n) {
                const Valor s = RegrasCombate::saque(morte, como, acaso);
                ouro += vale_o_saque(s, nivel, acaso), xp += s["xp"].real();
            }
        }
    // The last value turns experience into time: 50 points a kill at 6000 an hour make 50 / 6000 *
    // 3600 = 30 seconds, with walking and resting included. Without any experience rolled the
    // money is 0.
    return {xp > 0 ? ouro / xp * xp_hora : 0, xp_hora, xp / n / xp_hora * HORA_S};
}

// He works the one resource that pays best among those open to him, with the tool of his level.
Ganho coleta(std::string_view tipo, double nivel) {
    double melhor = 0;
    for (const auto& [nome, r] : dados().obter("resources")[tipo].itens()) {
        const double dele = r["level"].real();
        if (dele > nivel) continue;
        const auto* o = RegrasColeta::oficio(tipo);
        const std::string ferramenta = RegrasColeta::ferr_da_faixa(o->ferramenta, nivel);
        // A node is worked until it is empty, and the walk to the next is paid once for it: 4
        // strokes of 3 seconds make 4 * 3 + 8 = 20 seconds.
        const double golpes = RegrasColeta::cargas_de(dele).max,
                     s = golpes * RegrasColeta::work_time(tipo, dele, nivel) / 1000 + ENTRE_NOS_S;
        // The chance of a double counts as its average, so 0.25 makes each stroke worth 1.25
        // pieces and no rolls are needed.
        melhor = std::max(melhor, golpes * (1 + RegrasColeta::chance_dobro(nivel, ferramenta, dele)) *
                                      vende(r["id"].vista()) / s);
    }
    return {melhor * HORA_S};
}

// The time for a fish grows evenly with the level: at 30 it is halfway, 13.5 seconds. At sea the
// trip home is shared by the whole load, so a boat for 30 fish adds 3 seconds to each.
double peixe_s(double nivel, bool no_mar = false) {
    return std::lerp(PEIXE_S, PEIXE_60_S, nivel / 60) +
           (no_mar ? AO_PORTO_S / dados().obter("fishing")["boat"].real(1) : 0);
}

Ganho pesca(double nivel, bool no_mar = false) {
    Acaso acaso;
    double melhor = 0;
    for (const Valor& p : dados().obter("fishing")["spots"].elementos()) {
        // Sea spots and the others never mix: the flag must match the spot. A spot without a
        // lowest level is open from 1.
        if ((p["env"].vista() == "Mar") != no_mar || JS::ou(p["minFishing"], 1.0) > nivel) continue;
        double soma = 0;
        for (int i = 0; i < VEZES / 10; ++i) {
            const RegrasPesca::Peixe peixe = RegrasPesca::roll_fish(p, nivel, acaso);
            const Valor& e = peixe.especie;
            // Fish that are materials sell at their item's price, the others at the value rolled
            // with them.
            soma += JS::v(e["material"]) ? vende(e["itemId"].vista()) : peixe.valor;
        }
        // The divisor is a floating 400, the same number as the rolls above.
        melhor = std::max(melhor, soma / (VEZES / 10.0));
    }
    return {melhor * HORA_S / peixe_s(nivel, no_mar)};
}

Ganho lavoura(double nivel) {
    Acaso acaso;
    double melhor = 0;
    for (const auto& [id, c] : dados().obter("farm")["crops"].itens()) {
        // Trees and crops of other kinds stay out, because the time for one bed is meant for
        // vegetables.
        if (c["tipo"].vista() != "verdura" || JS::v(c["arvore"]) || c["level"].real() > nivel) continue;
        const double semente = RegrasItens::def(c["seed"].vista())["price"].real(),
                     pes = RegrasLavoura::colheita_mult(c);
        const Valor planta = dic({{"crop", id}});
        double ganha = 0;
        // Harvest and returning seeds are multiplied by the plants, the seeds sown are paid once.
        // With 2 plants, 3 pieces each at 10 and one seed of 5 that does not return, a bed leaves
        // 2 * 30 - 5 = 55.
        for (int i = 0; i < VEZES; ++i)
            ganha += pes * (RegrasLavoura::qtd_colheita(c, nivel, acaso) * vende(c["harvest"].vista()) +
                            (RegrasLavoura::semente_volta(planta, acaso) ? semente : 0)) -
                     RegrasLavoura::sementes(c) * semente;
        // The best starts at 0, so a crop that loses money never shows as a negative income.
        melhor = std::max(melhor, ganha / VEZES);
    }
    return {melhor * HORA_S / CANTEIRO_S};
}

// What a thing takes him that he neither finds nor wins: seconds of work and money.
struct Custo {
    // Both are for a single piece; callers multiply by the amount they need.
    double s = 0, ouro = 0;
};
// The middle of a pair from least to most: [2, 4] gives 3.
double media(const Valor& de_ate) { return (de_ate[0].real() + de_ate[1].real()) / 2; }

// Some of the seeds come back.
Custo da_horta(std::string_view cultura, const Valor& c) {
    const double pes = RegrasLavoura::colheita_mult(c), colhe = pes * media(c["yield"]);
    const Valor planta = dic({{"crop", cultura}});
    Acaso acaso;
    double voltam = 0;
    // Each roll adds its share at once, so the sum is already the average number of seeds that
    // come back from one bed.
    for (int i = 0; i < VEZES; ++i) voltam += RegrasLavoura::semente_volta(planta, acaso) * pes / VEZES;
    const double semente = RegrasItens::def(c["seed"].vista())["price"].real();
    // Time and lost seeds are shared by all pieces of the bed: 4 pieces, one seed of 8 sown and
    // half a seed back make 2 seconds and (1 - 0.5) * 8 / 4 = 1 in money.
    return {CANTEIRO_S / colhe, (RegrasLavoura::sementes(c) - voltam) * semente / colhe};
}

// Eggs or fruit he could sell as they are; meat takes a young animal.
Custo do_sitio(std::string_view id) {
    // The item list is searched for young ones whose grown form gives this meat, and the cheapest
    // per piece wins: bought for 60, with 2 to 4 pieces, it comes to 20 each. Still infinite after
    // the loop means that no animal gives it, and then the selling price he forgoes is the cost.
    const Valor bichos = dados().obter("animals")["farm"];
    double carne = HUGE_VAL;
    for (const auto& [filhote, d] : dados().obter("items")["items"].itens())
        if (const Valor b = bichos[bichos[d["animal"].vista()]["growsInto"].vista()];
            b["carne"].vista() == id)
            carne = std::min(carne, d["price"].real() / media(b["carneQtd"]));
    return {0, std::isfinite(carne) ? carne : vende(id)};
}

// The order of the sources matters, as the first that fits is taken: gathered, grown, fished,
// skinned, from the farm, made, and bought last of all. What lies above his level is passed over
// and may end as bought.
Custo custo(std::string_view id, double nivel) {
    // One stroke and its share of the walk: 3 seconds and a node of 4 strokes make 3 + 8 / 4 = 5.
    for (const char* tipo : {"lumber", "mining", "herbs"})
        for (const auto& [nome, r] : dados().obter("resources")[tipo].itens())
            if (r["id"].vista() == id && r["level"].real() <= nivel)
                return {RegrasColeta::work_time(tipo, r["level"].real(), nivel) / 1000 +
                        ENTRE_NOS_S / RegrasColeta::cargas_de(r["level"].real()).max};
    for (const auto& [cultura, c] : dados().obter("farm")["crops"].itens())
        if (c["harvest"].vista() == id && c["tipo"].vista() == "verdura" && c["level"].real() <= nivel)
            return da_horta(cultura, c);
    // Fish are priced through the time in which fishing earns as much: one that sells for 10, at
    // 1200 an hour, takes 30 seconds.
    if (id.starts_with("ITM_MAT_PESCADO")) return {vende(id) / pesca(nivel).ouro * HORA_S};
    if (id.starts_with("ITM_COURO_N")) return {COURO_S};
    if (const Valor tipo = RegrasItens::def(id)["kind"];
        tipo.vista() == "produto" || tipo.vista() == "colheita")
        return do_sitio(id);
    // Ingredients are priced by the same function, down to raw materials, so recipes must not lead
    // back to their own product.
    for (const auto& [estacao, delas] : dados().obter("crafting")["recipes"].itens())
        for (const Valor& r : delas.elementos())
            if (r["out"].vista() == id && r["nivelCraft"].real() <= nivel) {
                Custo soma{estacao == "fundicao" ? 0 : FAZ_S};  // a furnace takes a whole bag at once
                for (const auto& [que, n] : r["need"].itens()) {
                    const Custo c = custo(que, nivel);
                    soma.s += n.real() * c.s, soma.ouro += n.real() * c.ouro;
                }
                // A recipe may yield several pieces at once, and each bears its part of the cost.
                const double quantos = JS::ou(r["qty"], 1.0);
                return {soma.s / quantos, soma.ouro / quantos};
            }
    // What nobody sells costs infinitely much. A parcel or product that needs it then ends at
    // minus infinity and loses every comparison for the best.
    const double preco = RegrasItens::def(id)["price"].real();
    return {0, preco > 0 ? preco : HUGE_VAL};
}

// What carries parcels: so many of them, so many tiles a second.
struct Transporte {
    // The defaults are a hero on foot with one parcel, which is what an empty Transporte means to
    // pacotes.
    double cabem = 1, passos_s = PASSOS_S;
    bool navio = false;
};
Transporte carro(double nivel) {
    // Without a vehicle for his level the capacity stays 0, and pacotes then brings 0 instead of
    // walking.
    Transporte r{.cabem = 0};
    for (const Valor& v : dados().obter("game")["vehicles"].elementos())
        if (v["level"].real() > 1 && v["level"].real() <= nivel && v["packages"].real() > r.cabem)
            r = {v["packages"].real(), PASSOS_S * v["speedMult"].real(1)};
    return r;
}
Transporte navio(double nivel) {
    Transporte r{.cabem = 0, .navio = true};
    // Level and hold come from two places, the item and the ship's own entry. Speed is divided by
    // TILE to become tiles a second, like that on foot.
    for (const auto& [id, d] : dados().obter("items")["ships"].itens())
        if (RegrasItens::def(id)["level"].real() <= nivel && d["packages"].real() > r.cabem)
            r.cabem = d["packages"].real(), r.passos_s = d["speed"].real() / TILE;
    return r;
}

// Between towns of his level; first he gathers what he packs. Each parcel makes the next one cheaper.
Ganho pacotes(double nivel, const Transporte& com) {
    const Valor procura = dados().obter("packages")["regras"]["demanda"];
    // Each parcel delivered lowers the price by the first, but never under the second, which is a
    // share of the full price.
    const double menos = procura["porEntrega"].real(), metade = procura["minimo"].real(1);
    double melhor = 0;
    for (const std::string& de : RegrasPacotes::cidades_entrega())
        for (const Valor& p : RegrasPacotes::da_maquina(de))
            for (const std::string& para : RegrasPacotes::cidades_entrega()) {
                const auto caminho = RegrasPacotes::viagem(de, para);
                const auto paga = RegrasPacotes::valor(p, de, para);
                const Valor la = Lugares::regiao(para), ca = Lugares::regiao(de);
                // Carts and walkers stay on one continent, ships must change it. Both towns have
                // to be open at his level, judged by the lower end of their range.
                if (!caminho || !paga || (la["continent"] == ca["continent"]) == com.navio ||
                    std::max(Lugares::faixa(la).first, Lugares::faixa(ca).first) > nivel)
                    continue;
                Custo um{EMBALA_S + (com.navio ? ATE_O_CAIS_S : 0), p["costGold"].real()};
                for (const Valor& l : p["receita"].elementos()) {
                    // An ingredient that names a group instead of an item is taken as one fish.
                    const Custo c =
                        JS::v(l["grupo"]) ? Custo{peixe_s(nivel)} : custo(l["item"].vista(), nivel);
                    um.s += l["qtd"].real() * c.s, um.ouro += l["qtd"].real() * c.ouro;
                }
                // One round: 440 tiles take 440 * 1.25 / 4.4 = 125 seconds, and with 15 at the
                // counters and one parcel of 60 it lasts 200.
                const double viagem = caminho->tiles * DESVIO / com.passos_s + NO_BALCAO_S + com.cabem * um.s;
                double quer = 1, s = 0, ouro = 0;  // what the town still wants of them
                // The last round may run past the hour, which is why the money is divided by s and
                // not by HORA_S.
                for (; s < HORA_S; s += viagem) {
                    // The price falls after each parcel, not before: with steps of 0.05 a load of
                    // three is paid at 1, 0.95 and 0.9.
                    for (double i = 0; i < com.cabem; ++i, quer = std::max(metade, quer - menos))
                        ouro += *paga * quer - um.ouro;
                    // The time of the round wins back part of the demand: 200 seconds, where one
                    // step takes 10 minutes, give back a third of a step, up to the full price at
                    // most.
                    quer = std::min(1.0, quer + menos * viagem / 60 / procura["recuperaMin"].real());
                }
                melhor = std::max(melhor, ouro / s);
            }
    return {melhor * HORA_S};
}

// Shops buy the best that he makes of what he gathers himself.
Ganho oficina(std::string_view profissao, double nivel) {
    double melhor = 0;
    for (const auto& [estacao, delas] : dados().obter("crafting")["recipes"].itens())
        for (const Valor& r : delas.elementos()) {
            if (RegrasOficios::profissao(r) != profissao || r["nivelCraft"].real() > nivel) continue;
            const std::string feito = r["out"].texto();
            const Custo c = custo(feito, nivel);
            // Profit is set against the time for the whole chain of materials: sold for 50, with
            // 10 in bought things and 20 seconds of work, it makes 2 a second or 7200 an hour.
            melhor = std::max(melhor, (vende(feito) - c.ouro) / c.s);
        }
    return {melhor * HORA_S};
}

// Where somebody stands who gives quests; nothing for who has no place of his own.
std::optional<Vec2> de_quem(std::string_view npc) {
    // A giver's place is stored as an offset from his town, so the town's position has to be
    // added.
    const Valor quem = dados().obter("quests")["npcs"][npc], cidades = Lugares::cidades();
    for (const Valor& c : cidades.elementos())
        if (c["id"] == quem["cidade"])
            return Vec2(c["x"].real() + quem["dx"].real(), c["y"].real() + quem["dy"].real());
    return {};
}

// What one goal takes beside the way there, for somebody who fells a monster in `morte_s`.
double objetivo_s(const Valor& o, double nivel, double morte_s) {
    const std::string_view t = o["t"].vista();
    const double n = JS::ou(o["qtd"], 1.0);
    // An elite costs a fixed time, whatever the amount asked for.
    if (t == "matar") return o["alvo"].vista() == "elite" ? ELITE_S : n * morte_s;
    // Things with neither a place nor a delivery have to come from monsters: 4 of them at 30
    // seconds a kill take 4 * 30 / 0.2 = 600 seconds.
    if (t == "ter" && o["onde"].vazio() && !JS::v(o["entrega"])) return n * morte_s / NA_BOLSA;
    if (t == "coletar") return n * COLHE_S;
    if (t == "pescar") return n * peixe_s(nivel);
    if (t == "chefe") return CHEFE_S;
    return t == "nivel" || t == "chegar" ? NO_LUGAR_S : NO_BALCAO_S;
}

// All that one side is offered at about that level. Ways lead over roads to the place that a goal names, or out into
// the country; from the one who asks to the one who pays.
Ganho missoes(double nivel, double morte_s) {
    Ganho r;
    double s = 0;
    for (const Valor& q : dados().obter("quests")["quests"].elementos()) {
        // A quest without a level counts as level 1, and one without a side is open to both.
        if (std::abs(JS::ou(q["nivel"], 1.0) - nivel) > PERTO || q["lado"].vista() == OUTRO_LADO) continue;
        const auto de = de_quem(q["npc"].vista()), ate = de_quem(JS::ou(q["npcFim"], q["npc"]).vista());
        // Skipped before anything is added, so neither the time nor the reward of such a quest
        // counts.
        if (!de || !ate) continue;
        Vec2 aqui = *de;
        double tiles = 0;
        // Once to take the quest and once to hand it in.
        s += 2 * NO_BALCAO_S;
        for (const Valor& e : q["etapas"].elementos())
            for (const Valor& o : e["objetivos"].elementos()) {
                s += objetivo_s(o, nivel, morte_s);
                const Valor& onde = o["ponto"].eh_lista() ? o["ponto"] : o["onde"]["ponto"];
                // A goal without a point adds no way, since he does it where he is; only for
                // monsters must he leave the place.
                if (!onde.eh_lista() && o["t"].vista() != "matar") continue;
                const Vec2 la =
                    onde.eh_lista() ? Vec2(onde[0].real(), onde[1].real()) : aqui + Vec2(AO_MATO, 0);
                // The way goes on from goal to goal, so their order in the quest decides its
                // length.
                tiles += aqui.distancia(la), aqui = la;
            }
        // The way back is capped, because a totem shortens it: 200 tiles out and 400 back count as
        // 350, or 1.25 * 350 / 4.4 = 99 seconds.
        s += DESVIO * (tiles + std::min(aqui.distancia(*ate), AO_TOTEM)) / PASSOS_S;
        const Valor& paga = q["recompensa"];
        r.ouro += paga["bronze"].real(), r.xp += paga["xp"].real();
        for (const auto& [id, n] : paga["itens"].itens()) r.ouro += n.real() * vende(id);
    }
    // Totals are divided by total time, so long quests weigh more than short ones. No quests at
    // this level give zeros and no division by 0.
    return s > 0 ? Ganho{r.ouro * HORA_S / s, r.xp * HORA_S / s} : Ganho{};
}

// How much of the way at about that level quests are, for one side.
double parte_das_missoes(double nivel) {
    double pagam = 0, falta = 0;
    // The same span of levels as the quests below: at 30 it runs from 27 to 33, at 1 only from 1
    // to 4.
    for (double n = std::max(1.0, nivel - PERTO); n <= nivel + PERTO; ++n)
        falta += RegrasCombate::xp_nivel(n);
    for (const Valor& q : dados().obter("quests")["quests"].elementos())
        if (std::abs(JS::ou(q["nivel"], 1.0) - nivel) <= PERTO && q["lado"].vista() != OUTRO_LADO)
            pagam += q["recompensa"]["xp"].real();
    return pagam / falta;
}

// What that side's stories of a level pay. Who only wants monsters felled tells none.
double pagam_historias(double nivel, std::string_view lado) {
    const Valor cacas = dados().obter("game")["missoesCaca"]["cadeia"];
    // Every goal of every stage must be a kill or a level for this to hold; a single other goal
    // makes the quest a story.
    const auto so_luta = [](const Valor& q) {
        return std::ranges::all_of(q["etapas"].elementos(), [](const Valor& e) {
            return std::ranges::all_of(e["objetivos"].elementos(), [](const Valor& o) {
                return o["t"].vista() == "matar" || o["t"].vista() == "nivel";
            });
        });
    };
    double xp = 0;
    // Here the level must match exactly, as each level is judged alone. Elite quests count even
    // when they are all fighting, but the hunting chain never does.
    for (const Valor& q : dados().obter("quests")["quests"].elementos())
        if (q["nivel"].real() == nivel && (!JS::v(q["lado"]) || q["lado"].vista() == lado) &&
            q["cadeia"] != cacas && (q["eliteQuest"].eh_dic() || !so_luta(q)))
            xp += q["recompensa"]["xp"].real();
    return xp;
}

// How each level goes by: part of it stories, the rest plain hunting.
bool listar_ritmo() {
    constexpr double DESDE = 17, PARTE = 0.25, HORAS = 1.5;
    std::printf("\nhours of plain hunting (paid by stories)\nlevel          Zavivu           Rerez\n");
    bool bom = true;
    for (double nivel = DESDE; nivel <= dados().obter("game")["levelCap"].real(); ++nivel) {
        const double falta = RegrasCombate::xp_nivel(nivel), hora = caca_uma_hora(nivel);
        std::printf("%-5.0f", nivel);
        for (const std::string_view lado : {LADO, OUTRO_LADO}) {
            // What stories pay is taken off before hunting starts: 10000 points, 3000 of them from
            // stories, leave 7000, which at 5000 an hour take 1.4 hours.
            const double pagam = pagam_historias(nivel, lado), horas = (falta - pagam) / hora;
            std::printf(" %8.1f (%2.0f %%)", horas, 100 * pagam / falta);
            // Both limits must hold for both sides. A miss is only remembered, so that the table
            // is still printed to its end.
            bom &= horas <= HORAS && pagam >= PARTE * falta;
        }
        std::printf("\n");
    }
    return bom;
}

}  // namespace

bool listar_ganhos() {
    constexpr double VEZES_MAX = 3;
    const Valor oficios = dados().obter("game")["professions"]["crafting"];
    std::printf("gold an hour (the hero's experience in thousands)\n%-5s %15s %15s %5s %5s %5s %5s %5s %7s",
                "level", "hunting", "quests", "wood", "ore", "herbs", "fish", "crops", "parcels");
    for (const Valor& o : oficios.elementos()) std::printf(" %11s", o["id"].texto().c_str());
    std::printf(" best/worst | %8s %7s %7s %s\n", "sea fish", "by cart", "by ship", "quests of a level");
    bool justo = true;
    for (const double nivel : {1, 10, 20, 30, 45, 60}) {
        double menos = HUGE_VAL, mais = 0;
        // Prints a value and takes it into the comparison, so only what passes through here can
        // become best or worst.
        const auto conta = [&](int largura, const Ganho& g) {
            std::printf(" %*.0f", largura, g.ouro);
            if (g.ouro > 0)
                menos = std::min(menos, g.ouro), mais = std::max(mais, g.ouro);  // 0: nowhere to go yet
        };
        // missoes needs morte_s from caca, so this order is fixed.
        const Ganho c = caca(nivel), m = missoes(nivel, c.morte_s);
        std::printf("%-5.0f", nivel);
        for (const Ganho& g : {c, m}) conta(7, g), std::printf(" (%5.1f)", g.xp / 1000);
        for (const char* tipo : {"lumber", "mining", "herbs"}) conta(5, coleta(tipo, nivel));
        conta(5, pesca(nivel)), conta(5, lavoura(nivel)), conta(7, pacotes(nivel, {}));
        for (const Valor& o : oficios.elementos()) conta(11, oficina(o["id"].vista(), nivel));
        // These columns call printf directly and not conta, so sea fish, carts and ships do not
        // move best or worst.
        std::printf(" %10.1f | %8.0f %7.0f %7.0f %4.0f %%\n", mais / menos, pesca(nivel, true).ouro,
                    pacotes(nivel, carro(nivel)).ouro, pacotes(nivel, navio(nivel)).ouro,
                    100 * parte_das_missoes(nivel));
        justo &= mais <= VEZES_MAX * menos && m.xp <= VEZES_MAX * c.xp;
    }
    // The second table comes first in the condition: the other way round, an unfair first table
    // would keep it from being printed.
    return listar_ritmo() && justo;
}
