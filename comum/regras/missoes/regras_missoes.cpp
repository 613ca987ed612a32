/*
 * Judges what a player did or has against what quests ask. A deed is a dictionary with its kind in
 * `t`: casa says how much it counts for an objective, estatistica adds it to his counters, and
 * ajuda, ajudou and acelera decide whether a quest he has accepted still favours it. State is read
 * the other way, by quanto and no_inventario, from the character and his bag. Quest records come
 * through missao; progress and the count of helps lie in the character's `missoesSrv`. recompensa
 * works out the pay but does not hand it over.
 */
#include "comum/regras/missoes/regras_missoes.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <map>

#include "comum/dados.h"
#include "comum/derivado.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/bestiario/regras_bestiario.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

constexpr std::array<std::string_view, 27> CONTA_SERVIDOR = {
    "matar",  "chefe",  "coletar",  "pescar", "fazenda",  "animal",   "comprar", "vender",  "craft",
    "pacote", "troca",  "banco",    "gema",   "encantar", "melhorar", "pocao",   "terreno", "barco",
    "falar",  "regiao", "embarcar", "morrer", "destruir", "esfolar",  "abater",  "bolsa",   "chegar"};
// "barco", "terreno" and "regiao" are in both lists, so conta_servidor and de_estado can be true
// of the same kind.
constexpr std::array<std::string_view, 13> DE_ESTADO = {
    "ter",    "equipar", "nivel",   "profissao", "barco", "terreno", "bronze",
    "missao", "regiao",  "cristal", "cercado",   "carga", "retirar"};
constexpr std::array<std::string_view, 3> RECURSOS = {"lumber", "mining", "herbs"};
constexpr double AJUDA_VEZES = 4;  // as often as a quest asks for something, it helps him to it

// A deed that names no quantity counts as one.
double quantos(const Valor& feito) { return JS::ou(feito["qtd"], 1); }

// Compares in two pieces, which spares building the joined text: "familia:lobo" fits "familia:"
// and "lobo".
bool depois_de(std::string_view texto, std::string_view comeco, std::string_view resto) {
    return texto.starts_with(comeco) && texto.substr(comeco.size()) == resto;
}

bool matou(std::string_view alvo, const Valor& d) {
    if (alvo == "elite") return JS::v(d["elite"]);
    if (alvo.starts_with("familia:")) return depois_de(alvo, "familia:", d["familia"].vista());
    // The 6 is the length of "nivel:". A target of "nivel:20" takes enemies of level 20 and above.
    if (alvo.starts_with("nivel:")) return d["nivel"].real() >= JS::num(alvo.substr(6));
    return RegrasMissoes::serve(alvo, d["nome"].vista());
}

using PorId = std::map<std::string, Valor, std::less<>>;
PorId por_id() {
    PorId r;
    // `emplace` keeps the first of two quests with the same id.
    for (const Valor& m : dados().obter("quests")["quests"].elementos()) r.emplace(m["id"].texto(), m);
    return r;
}

// Does that quest, which he has taken on, still help him to something like this that it waits for?
bool ainda_ajuda(const Valor& ch, const std::string& id,
                 const std::function<bool(const Valor& objetivo)>& assim) {
    const Valor etapas = RegrasMissoes::missao(id)["etapas"], srv = ch["missoesSrv"], viu = srv["prog"][id];
    // Helps are counted for the quest as a whole, not for each objective.
    const double ajudou = srv["ajuda"][id].real();
    for (size_t e = 0; e < etapas.tamanho(); ++e)
        for (size_t i = 0; i < etapas[e]["objetivos"].tamanho(); ++i) {
            const Valor& o = etapas[e]["objetivos"][i];
            const double quer = JS::ou(o["qtd"], 1.0);
            // Both limits must hold. An objective asking for 5 is helped while the quest has
            // helped fewer than 20 times and its own progress is below 5; one asking for 2 in the
            // same quest drops out at 8 helps, whichever objective those went to.
            if (assim(o) && ajudou < quer * AJUDA_VEZES &&
                viu[std::to_string(e) + ":" + std::to_string(i)].real() < quer)
                return true;
        }
    return false;
}

}  // namespace

bool RegrasMissoes::conta_servidor(std::string_view tipo) { return std::ranges::count(CONTA_SERVIDOR, tipo); }
bool RegrasMissoes::de_estado(std::string_view tipo) { return std::ranges::count(DE_ESTADO, tipo); }

// "lobo*" fits "lobo" and "lobo_cinza", and "*" alone fits everything. Without the star the whole
// id must be equal.
bool RegrasMissoes::serve(const Valor& alvo, std::string_view id) {
    const std::string_view a = alvo.vista();
    return a == id || (a.ends_with('*') && id.starts_with(a.substr(0, a.size() - 1)));
}

// Here the deed carries the pattern and the quest's id is tested against it; a deed that names no
// quest is good for all.
bool RegrasMissoes::vale_para(const Valor& feito, std::string_view missao) {
    return !JS::v(feito["missao"]) || serve(feito["missao"], missao);
}

double RegrasMissoes::raio(const Valor& objetivo) { return JS::ou(objetivo["raio"], 4); }

// Gives the amount to add, with 0 for no match. Some kinds give the deed's quantity and others 1,
// which is why several returns below are a plain comparison.
double RegrasMissoes::casa(const Valor& o, const Valor& d) {
    const std::string_view tipo = d["t"].vista(), alvo = o["alvo"].vista();
    if (o["t"].vista() != tipo) return 0;
    // Refused only when the deed says outright that it was not of his class; a deed that is silent
    // about it passes.
    if (JS::v(o["daClasse"]) && d["daClasse"].eh_logico() && !d["daClasse"].logico()) return 0;
    const double n = quantos(d);
    // Without a target, any deed of the right kind counts in full, before the rules of each kind
    // are reached.
    if (alvo.empty() || alvo == "*") return n;

    const auto um_de = [&](const char* a, const char* b) {
        return d[a].vista() == alvo || d[b].vista() == alvo;
    };
    if (tipo == "matar") return matou(alvo, d) ? n : 0;
    if (tipo == "chefe") return d["alvo"].vista() == alvo;
    if (tipo == "coletar") return um_de("tipo", "item");  // a blow counts as one, whatever it yields
    if (tipo == "pescar") return um_de("item", "raridade") ? n : 0;
    // An objective without a crop takes the action on any crop.
    if (tipo == "fazenda")
        return d["acao"].vista() == alvo && (!JS::v(o["crop"]) || o["crop"] == d["crop"]) ? n : 0;
    // The target is either one npc or, as "loja:" and a name, whoever keeps that shop.
    if (tipo == "falar") return d["npc"].vista() == alvo || depois_de(alvo, "loja:", d["loja"].vista());
    if (tipo == "regiao") return d["id"].vista() == alvo || depois_de(alvo, "cont:", d["continente"].vista());
    // The remaining kinds match by exact item or target first, then by a pattern with a star; the
    // item is preferred for the pattern when the deed has both.
    return um_de("item", "alvo") || serve(alvo, JS::ou(d["item"], d["alvo"]).vista()) ? n : 0;
}

double RegrasMissoes::no_inventario(const Valor& o, const Valor& bolsa) {
    const std::string_view tipo = o["t"].vista(), alvo = o["alvo"].vista();
    const auto conta = [&](auto vale) {
        double soma = 0;
        // Places whose id has no definition, empty ones among them, are passed over before `vale`
        // sees them.
        for (const Valor& lugar : bolsa.elementos())
            if (const Valor def = RegrasItens::def(lugar["id"].vista()); def.eh_dic() && vale(lugar, def))
                soma += RegrasItens::quantos(lugar);
        return soma;
    };
    const auto do_item = [&](std::string_view id) {
        return conta([&](const Valor& lugar, const Valor&) { return lugar["id"].vista() == id; });
    };
    const bool qualquer = alvo.empty() || alvo == "*";
    // Gathering may ask for a kind of resource instead of one item, so this goes before the lookup
    // by id.
    if (tipo == "coletar" && (qualquer || std::ranges::count(RECURSOS, alvo)))
        return conta([&](const Valor&, const Valor& def) {
            const std::string_view especie = def["kind"].vista();
            // Things that have a use are left out even when their kind fits, so tools of a trade
            // are not counted as its yield.
            return !JS::v(def["use"]) &&
                   (qualquer ? std::ranges::count(RECURSOS, especie) > 0 : especie == alvo);
        });
    // With no target, gathering alone can be counted from the bag.
    if (qualquer) return 0;
    if (tipo == "coletar" || tipo == "pescar" || tipo == "craft" || tipo == "animal" || tipo == "comprar")
        return do_item(alvo);
    // The objective names the crop, but the bag holds what it yields, so the crop's `harvest` is
    // the id to count.
    if (tipo == "fazenda" && (alvo == "colher" || alvo == "cortar") && JS::v(o["crop"]))
        if (const Valor colheita = dados().obter("farm")["crops"][o["crop"].vista()]["harvest"];
            JS::v(colheita))
            return do_item(colheita.vista());
    return 0;
}

bool RegrasMissoes::visivel(const Valor& missao, bool tutorial) {
    const std::string_view publico = missao["publico"].vista();
    // "tutorial" is shown only to players in the tutorial, "antigo" only to the others, and any
    // other value to both.
    return publico == "tutorial" ? tutorial : publico != "antigo" || !tutorial;
}

Valor RegrasMissoes::missao(std::string_view id) {
    // Each thread keeps its own map, so lookups here share none between threads.
    static thread_local Derivado<PorId> todas(por_id);
    const auto m = todas().find(id);
    return m == todas().end() ? Valor() : m->second;
}

bool RegrasMissoes::ganhou_titulo(const Valor& ch, std::string_view titulo) {
    // An achievement without a title would otherwise match the empty text and grant it.
    if (titulo.empty()) return false;
    const Valor &ganhas = ch["missoesSrv"]["conquistas"], todas = dados().obter("achievements")["conquistas"];
    return std::ranges::any_of(todas.elementos(),
                               [&](const Valor& c) {
                                   return c["titulo"].vista() == titulo && JS::v(ganhas[c["id"].vista()]);
                               }) ||
           RegrasBestiario::ganhou_titulo(ch, titulo);
}

// Finds the first quest of his line, in the table's order, that stands before this one and is not
// done. Parallel quests, those of the other side and those he cannot see neither wait nor hold
// others up. With A done, B parallel and C open, D has to wait for C, while B waits for nothing.
Valor RegrasMissoes::anterior_pendente(const Valor& missao, const Quem& quem) {
    const auto dele = [&](const Valor& m) {
        return !JS::v(m["paralela"]) && (!JS::v(m["lado"]) || m["lado"].vista() == quem.lado) &&
               visivel(m, quem.tutorial);
    };
    if (!dele(missao)) return {};
    const Valor todas = dados().obter("quests")["quests"];
    for (const Valor& m : todas.elementos()) {
        // Reaching the quest itself means that all before it are done; later ones do not matter.
        if (m["id"] == missao["id"]) return {};
        if (dele(m) && !quem.feita(m["id"].texto())) return m;
    }
    return {};
}

bool RegrasMissoes::requer_feito(const std::string& id, const Quem& quem) {
    if (quem.feita(id)) return true;
    const Valor m = missao(id);
    // A quest hidden from him counts as done, since it would otherwise block him for good. An
    // unknown id does not.
    return !m.nulo() && !visivel(m, quem.tutorial);
}

double RegrasMissoes::acelera(const Valor& ch, std::string_view tipo, const Valor& feito) {
    double maior = 1;
    // The largest factor wins and they are not multiplied: quests with 2 and 3 give 3. Starting
    // from 1, no factor can slow him down. The walk through the objectives comes last, after the
    // cheap tests.
    for (const std::string& id : ch["missoesSrv"]["aceitas"].chaves())
        if (const Valor fator = missao(id)["acelera"][tipo];
            JS::finito(fator) && fator.real() > maior && ajuda(ch, id, feito))
            maior = fator.real();
    return maior;
}

bool RegrasMissoes::procura_elite(const Valor& ch) {
    return std::ranges::any_of(ch["missoesSrv"]["aceitas"].chaves(), [&](const std::string& id) {
        // Looks for objectives with the target "elite" itself; one that names an enemy does not
        // count, even if that enemy may be elite.
        return ainda_ajuda(ch, id, [](const Valor& o) { return o["alvo"].vista() == "elite"; });
    });
}

bool RegrasMissoes::ajuda(const Valor& ch, const std::string& missao, const Valor& feito) {
    // Asks whether the deed would count at all, not how much, and changes nothing.
    return JS::v(ch["missoesSrv"]["aceitas"][missao]) &&
           ainda_ajuda(ch, missao, [&](const Valor& o) { return casa(o, feito) > 0; });
}

// Call it once for each deed that was helped: it raises the count that ainda_ajuda compares with
// its limit, and so uses the help up.
bool RegrasMissoes::ajudou(const Valor& ch, const Valor& feito) {
    const Valor srv = ch["missoesSrv"];
    bool alguma = false;
    for (const std::string& id : srv["aceitas"].chaves())
        if (ajuda(ch, id, feito)) {
            const Valor vezes = srv.dic_em("ajuda");
            // One deed adds one help to each quest it fits, whatever its quantity.
            vezes.por(id, vezes[id].real() + 1);
            alguma = true;
        }
    return alguma;
}

Valor RegrasMissoes::venceu_elite(const Valor& nome) {
    // Has the shape of a kill as casa reads it, with no quantity, so it counts as one for "elite"
    // and for its name.
    return dic({{"t", "matar"}, {"nome", nome}, {"elite", true}});
}

// Adds the deed to the counters in `s`, in place. Names ending in a colon are followed by what was
// counted, such as "best:lobo", beside the plain totals. Each new name also needs a beginning in
// chave_do_servidor.
void RegrasMissoes::estatistica(const Valor& s, const Valor& d) {
    const double n = quantos(d);
    const auto soma = [&](const std::string& conta, double quanto) {
        s.por(conta, JS::ou(s[conta], 0.0) + quanto);
    };
    // Skips a field that the deed lacks, which keeps counters without a name from appearing.
    const auto de = [&](const char* comeco, const char* campo, double quanto) {
        if (JS::v(d[campo])) soma(comeco + JS::texto(d[campo]), quanto);
    };
    // Counts how many different ones there were; true at the first one.
    const auto novo = [&](const std::string& qual, const char* diferentes) {
        if (JS::v(s[qual])) return false;
        soma(diferentes, 1);
        return true;
    };
    const std::string_view tipo = d["t"].vista();
    if (tipo == "matar") {
        // Must run before the counter below is raised, because `novo` knows a new thing by its
        // counter still being empty. The first wolf makes "bestiario" 1, later ones leave it.
        if (JS::v(d["nome"])) novo("best:" + JS::texto(d["nome"]), "bestiario");
        de("best:", "nome", n);
        soma("mortes", n);
        de("mortes:", "familia", n);
        if (JS::v(d["elite"])) soma("elites", n), soma("elite:" + JS::texto(d["nome"]), n);
        if (JS::v(d["naval"])) soma("mortes_mar", n);
    } else if (tipo == "chefe") {
        soma("chefes", 1);
        // The same order holds here: first whether the boss is new, then his count.
        if (JS::v(d["alvo"])) novo("chefe:" + JS::texto(d["alvo"]), "chefes_diferentes");
        de("chefe:", "alvo", 1);
    } else if (tipo == "coletar") {
        soma("coleta:" + JS::texto(d["tipo"]), 1);
        soma("coletas", 1);
    } else if (tipo == "pescar") {
        soma("peixes", n);
        de("peixes:", "raridade", n);
        // Keeps the heaviest fish, not a sum, to a tenth of a kilo: 2.36 becomes 2.4 and replaces
        // 2.3.
        if (const double kg = JS::round(d["kg"].real() * 10) / 10; kg > JS::ou(s["peixe_kg"], 0.0))
            s.por("peixe_kg", kg);
    } else if (tipo == "fazenda") {
        soma("fazenda:" + JS::texto(d["acao"]), n);
        if (JS::v(d["arvore"]) && d["acao"].vista() == "plantar") soma("arvores", n);
    } else if (tipo == "vender") {
        soma("vendas", n);
        if (JS::v(d["bronze"])) soma("bronze_vendas", d["bronze"].real());
    } else if (tipo == "pacote") {
        soma(d["alvo"].vista() == "entregar" ? "pacotes_entregues" : "pacotes_feitos", n);
    } else if (tipo == "barco") {
        soma("barcos", 1);
        de("barco:", "alvo", 1);
    } else if (tipo == "regiao") {
        const bool terra = !JS::v(d["mar"]);
        // A mark, not a count: it stays 1 however often he returns. Regions at sea get their mark
        // but are left out of "regioes".
        if (const std::string r = "regiao:" + JS::texto(d["id"]); JS::v(d["id"]) && !JS::v(s[r])) {
            s.por(r, 1);
            if (terra) soma("regioes", 1);
        }
        // `novo` raises "continentes" and reads the mark that the next line sets, so later visits
        // change neither.
        if (terra && JS::v(d["continente"]) && novo("cont:" + JS::texto(d["continente"]), "continentes")) {
            de("cont:", "continente", 1);
            de("visitou:", "continente", 1);
        }
    } else {
        struct Conta {
            std::string_view tipo;
            const char* conta;
            bool todos;  // counts each thing, not each time
        };
        static constexpr Conta SIMPLES[] = {
            {"comprar", "compras", true},     {"craft", "crafts", true},
            {"troca", "trocas", true},        {"animal", "produtos_animais", true},
            {"pocao", "pocoes", false},       {"banco", "depositos", false},
            {"embarcar", "embarques", false}, {"terreno", "terrenos", false},
            {"gema", "gemas", false},         {"encantar", "encantamentos", false},
            {"melhorar", "melhorias", false}, {"morrer", "quedas", false}};
        const auto* c = std::ranges::find(SIMPLES, tipo, &Conta::tipo);
        // Buying 5 adds 5 to "compras", while a deposit adds 1 to "depositos" whatever its
        // quantity. A kind missing from the table leaves no trace.
        if (c != std::end(SIMPLES)) soma(c->conta, c->todos ? n : 1);
    }
}

bool RegrasMissoes::chave_do_servidor(std::string_view conta) {
    static constexpr std::string_view COMECOS[] = {
        "regioes",  "regiao:",  "cont:",         "visitou:",  "continentes",     "bestiario",
        "best:",    "quedas",   "chefes",        "chefe:",    "embarques",       "mortes",
        "elites",   "elite:",   "coleta:",       "coletas",   "peixes",          "peixe_kg",
        "fazenda:", "arvores",  "compras",       "vendas",    "bronze_vendas",   "crafts",
        "pocoes",   "pacotes_", "trocas",        "depositos", "barcos",          "barco:",
        "terrenos", "gemas",    "encantamentos", "melhorias", "produtos_animais"};
    // Beginnings are enough, so "mortes" covers "mortes_mar" and "mortes:lobo" too, and "chefes"
    // covers "chefes_diferentes".
    return std::ranges::any_of(COMECOS, [&](std::string_view c) { return conta.starts_with(c); });
}

// --- what he is or has ---

std::optional<double> RegrasMissoes::quanto(const Valor& ch, const Valor& o) {
    // An empty result means that the kind cannot be read from the state here, which is not the
    // same as 0. That is so for "missao" and "regiao", though de_estado is true of them.
    const std::string_view tipo = o["t"].vista();
    const Valor& alvo = o["alvo"];
    if (tipo == "nivel") return Personagem::nivel(ch);
    if (tipo == "profissao") return JS::ou(ch["professions"][alvo.vista()]["level"], 0.0);
    if (tipo == "bronze") return RegrasItens::bronze(ch);
    if (tipo == "ter") {
        double soma = 0;
        for (const Valor& lugar : ch["inventory"].elementos())
            if (lugar["id"].eh_texto() && serve(alvo, lugar["id"].vista()))
                soma += RegrasItens::quantos(lugar);
        return soma;
    }
    if (tipo == "equipar") {
        const Valor& usa = ch["equipment"];
        // The target may be the name of a slot, met by anything worn in it, or an item. Slot names
        // are tried first.
        if (usa.tem(alvo.vista())) return JS::v(usa[alvo.vista()]);
        return std::ranges::any_of(usa.chaves(), [&](const std::string& lugar) {
            // A slot holds either the bare id or a record with the id inside.
            const Valor& id = usa[lugar].eh_dic() ? usa[lugar]["id"] : usa[lugar];
            return id.eh_texto() && serve(alvo, id.vista());
        });
    }
    const Valor &contas = ch["statsSrv"], casas = ch["homes"];
    const auto quantos_em = [](const Valor& onde, auto vale) {
        return static_cast<double>(std::ranges::count_if(onde.elementos(), vale));
    };
    if (tipo == "barco") {
        const Valor& meu = ch["ship"]["type"];
        // The ship he has now is enough; failing that, the counters tell whether he ever got one.
        // Both ways give 1 or 0, not how many.
        if (JS::v(meu) && (alvo.vista().empty() || meu == alvo)) return 1;
        return contas[alvo.vista().empty() ? "barcos" : "barco:" + alvo.texto()].real() > 0;
    }
    if (tipo == "terreno")
        return std::max(contas["terrenos"].real(),
                        quantos_em(casas, [](const Valor& casa) { return !JS::v(casa["guildId"]); }));
    if (tipo == "cercado")
        return std::ranges::any_of(casas.elementos(), [](const Valor& casa) {
            const Valor& quadras = casa["quadras"];
            return std::ranges::any_of(quadras.chaves(),
                                       [&](const std::string& q) { return quadras[q].vista() == "cercado"; });
        });
    if (tipo == "cristal")
        return static_cast<double>(std::ranges::count_if(ch["talents"].itens(), [](const auto& t) {
            return JS::v(t.valor["verde"]) || JS::v(t.valor["roxo"]) || JS::v(t.valor["vermelha"]);
        }));
    if (tipo == "carga") return quantos_em(ch["vehicleCargo"], [](const Valor& l) { return JS::v(l["id"]); });
    if (tipo == "retirar")
        return quantos_em(ch["inventory"],
                          [](const Valor& l) { return RegrasItens::eh_pacote(l["id"].vista()); });
    return {};
}

// --- what it pays ---

double RegrasMissoes::xp(const Valor& quanto) {
    // The multiplier applies unless `missoesXpSegueMult` is a plain no, and a missing `xpMult`
    // leaves the amount as it is.
    const Valor game = dados().obter("game");
    return JS::round(quanto.real() *
                     (game["missoesXpSegueMult"].logico(true) ? JS::ou(game["xpMult"], 1.0) : 1));
}

Valor RegrasMissoes::recompensa(const Valor& ch, const Valor& paga) {
    // Copied because the items of the class are added below, and without the copy they would pile
    // up in the quest's own record.
    const Valor itens = paga["itens"].eh_dic() ? paga["itens"].clonar() : dic();
    const std::string classe = ch["classId"].texto();
    const Valor& por_classe = paga["porClasse"];
    // The list of his own class replaces that of its base class; the two are not added together.
    const Valor& dela =
        por_classe[classe].vazio() ? por_classe[RegrasClasses::base(classe)] : por_classe[classe];
    // Adds to what everyone gets: 2 of an item for all and 1 more for the class make 3.
    for (const auto& [id, n] : dela.itens()) itens.por(id, JS::ou(itens[id], 0.0) + n.real());
    return dic({{"xp", xp(paga["xp"])}, {"bronze", JS::ou(paga["bronze"], 0.0)}, {"itens", itens}});
}
