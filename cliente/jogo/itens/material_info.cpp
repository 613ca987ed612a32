/*
 * Gathers what the data tables say about each item id into one Indice, and turns that into the
 * level and lines of a MaterialInfo. `montar` runs the readers, each adding to the maps from its
 * own tables, and sorts the lists once they are full. `MaterialInfo::de` then only looks up an id
 * and words what it finds, leaving out lines with nothing to say. `pacote_texto` stands apart and
 * needs no index.
 */
#include "cliente/jogo/itens/material_info.h"

#include <algorithm>
#include <array>
#include <functional>
#include <map>
#include <set>

#include "comum/dados.h"
#include "comum/derivado.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/fazendas/regras_lavoura.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/missoes/regras_missoes.h"
#include "comum/regras/oficios/regras_balcao.h"
#include "comum/regras/oficios/regras_pacotes.h"
#include "motor/valores/json.h"

namespace {

// Longer lists are cut: of six monsters four are named, followed by " e mais 2".
constexpr size_t MOSTRADOS = 4;

struct Monstro {
    std::string nome;
    double de = 0, ate = 0;
};
struct Receita {
    std::string nome;
    double nivel = 0;
};
// Maps are keyed by item id. `std::less<>` lets `MaterialInfo::de` search them with a string_view
// without building a string first.
struct Indice {
    std::map<std::string, std::vector<Monstro>, std::less<>> monstros;
    std::map<std::string, std::vector<Receita>, std::less<>> receitas;
    std::map<std::string, std::string, std::less<>> feito_de;  // what goes into it
    std::map<std::string, std::string, std::less<>> colhido;   // what land, animals and fields give, and how
    std::map<std::string, std::string, std::less<>> gostam;    // which animals like it best
    std::set<std::string, std::less<>> pacotes;                // what goes into packages of trade
    std::map<std::string, double, std::less<>> catalogo;       // levels of the table `materials`
    std::vector<Valor> pedidos;                                // what quests ask for
    std::string alquimista;  // the table as text: who names a thing asks for it
    std::string regras;      // likewise: what a rule of the game names has a use of its own
    std::map<std::string, std::string, std::less<>> vendido;  // by whom
};

// Monsters of one name share one entry per item, and its range widens: met at level 12 and then at
// 9, it holds 9 to 12. An entry whose item is not text is passed over.
void cai_de(Indice& i, const Valor& item, const Valor& monstro) {
    if (!item.eh_texto()) return;
    auto& lista = i.monstros[item.texto()];
    const std::string nome = monstro["name"].texto();
    const double nivel = monstro["level"].real();
    const auto m = std::ranges::find(lista, nome, &Monstro::nome);
    if (m == lista.end()) return void(lista.push_back({nome, nivel, nivel}));
    m->de = std::min(m->de, nivel), m->ate = std::max(m->ate, nivel);
}

void ler_monstros(Indice& i) {
    const Valor regioes = dados().obter("regions")["regions"],
                saques = dados().obter("drop_tables")["tables"];
    const bool proprio = JS::v(dados().obter("game")["drops"]["materialProprio"]["ativo"]);
    for (const Valor& regiao : regioes.elementos())
        for (const Valor& m : regiao["monsters"].elementos()) {
            // While the rule `materialProprio` is on, a monster with a `bolsa` is listed only for
            // those `matsKill` entries that set neither `abaixo` nor `acima`. Its own drops and
            // its drop table are then left out, as the `continue` below does.
            const bool so_dele = proprio && JS::v(m["bolsa"]);
            for (const Valor& d : m["matsKill"].elementos())
                if (!so_dele || (d["abaixo"].nulo() && d["acima"].nulo())) cai_de(i, d["item"], m);
            if (so_dele) continue;
            for (const Valor& d : m["ownDrops"].elementos()) cai_de(i, d["item"], m);
            for (const Valor& d : saques[m["dropTable"].vista()].elementos()) cai_de(i, d["item"], m);
        }
}

// Files one recipe in both directions: under each ingredient as a use, and under its result as
// what it is made of. Name and level fall back step by step, from the recipe to the record of the
// thing made, and last to the recipe's id or to 0.
void ler_receita(Indice& i, const Valor& r) {
    const Valor feito = RegrasItens::def(r["out"].vista());
    const std::string nome = JS::texto(JS::ou(r["name"], JS::ou(feito["name"], r["id"])));
    const double nivel = JS::ou(r["nivelCraft"], JS::ou(r["nivel"], JS::ou(feito["level"], 0.0)));
    std::string de;
    for (const auto& [item, quantos] : r["need"].itens()) {
        de += frase("%s%s %s", de.empty() ? "" : " + ", quantos, RegrasItens::nome(item));
        i.receitas[std::string(item)].push_back({nome, nivel});
    }
    // `emplace` keeps the text that is there already. When two recipes make the same thing, the
    // one read first tells what it is made of, though the ingredients of both list it as a use.
    i.feito_de.emplace(r["out"].texto(), de);
}

// The jeweller cuts either crystal.
void ler_cristais(Indice& i) {
    // Appends to whatever a recipe has already written for this result, joined by " ou ", so it
    // has to run after the recipes. The entry it adds to each crystal has no level, which stays 0
    // and is not shown.
    std::string& de = i.feito_de[RegrasBalcao::LAPIDADO];
    for (const char* cristal : RegrasBalcao::CRISTAIS) {
        de += frase("%s1 %s", de.empty() ? "" : " ou ", RegrasItens::nome(cristal));
        i.receitas[cristal].push_back({RegrasItens::nome(RegrasBalcao::LAPIDADO)});
    }
}

void ler_natureza(Indice& i) {
    // One item may come from several sources; they are joined by commas in the order in which they
    // are read.
    const auto vem = [&i](const Valor& item, const std::string& de) {
        std::string& lista = i.colhido[item.texto()];
        lista += (lista.empty() ? "" : ", ") + de;
    };
    const Valor recursos = dados().obter("resources"), bichos = dados().obter("animals")["wild"],
                criacao = dados().obter("animals")["farm"], plantas = dados().obter("farm")["crops"];
    // Each row gives the key in `resources`, the words before the name of the source, the words
    // for the common ones of the same lands, and the trade named beside the level.
    constexpr std::array<const char*, 4> NOS[] = {{"lumber", "árvores de", "árvores comuns", "Lenhador"},
                                                  {"mining", "pedras de", "pedras comuns", "Mineração"},
                                                  {"herbs", "pés de", "plantas comuns", "Herbalismo"}};
    for (const auto& [tipo, onde, comuns, oficio] : NOS)
        for (const auto& [nome, r] : recursos[tipo].itens())
            vem(r["id"],
                frase("%s %s e %s das mesmas terras (%s Nv %s)", onde, nome, comuns, oficio, r["level"]));
    for (const auto& [id, b] : bichos.itens())
        if (b["couro"].eh_texto()) vem(b["couro"], b["name"].texto());
    for (const auto& [id, p] : plantas.itens())
        if (p["harvest"].eh_texto()) vem(p["harvest"], RegrasItens::nome(p["seed"].vista()));
    for (const auto& [id, b] : criacao.itens()) {
        for (const char* da : {"product", "pena", "carne"})
            if (b[da].eh_texto()) vem(b[da], b["name"].texto());
        std::string& gostam = i.gostam[b["favorita"].texto()];
        gostam += (gostam.empty() ? "" : ", ") + b["name"].texto();
    }
}

void ler_lojas(Indice& i) {
    const Valor lojas = dados().obter("items")["shops"];
    for (const auto& [loja, ficha] : lojas.itens())
        for (const Valor& item : ficha["items"].elementos()) {
            std::string& lista = i.vendido[item.texto()];
            lista += (lista.empty() ? "" : ", ") + ficha["name"].texto();
        }
}

// Walks the table to any depth, since entries may lie inside lists or dictionaries. A node counts
// when it has a text `id` and a `nivel`; if an id comes up again, the later level replaces the
// earlier.
void ler_catalogo(Indice& i, const Valor& v) {
    if (v["id"].eh_texto() && !v["nivel"].nulo()) i.catalogo[v["id"].texto()] = JS::num(v["nivel"]);
    for (const Valor& dentro : v.elementos()) ler_catalogo(i, dentro);
    for (const auto& [k, dentro] : v.itens()) ler_catalogo(i, dentro);
}

Indice montar() {
    Indice i;
    ler_monstros(i);
    ler_natureza(i);
    const Valor estacoes = dados().obter("crafting")["recipes"];
    // A station holds either a single recipe, as a dictionary, or a list of them.
    for (const auto& [estacao, receitas] : estacoes.itens()) {
        if (receitas.eh_dic()) ler_receita(i, receitas);
        for (const Valor& r : receitas.elementos()) ler_receita(i, r);
    }
    const Valor regras = dados().obter("game"), runas = regras["gemas"]["receitas"];
    for (const Valor& r : runas.elementos()) ler_receita(i, r);
    ler_cristais(i);
    const Valor pacotes = dados().obter("packages")["packages"];
    for (const Valor& p : pacotes.elementos())
        for (const Valor& linha : p["receita"].elementos()) i.pacotes.insert(linha["item"].texto());
    i.regras = escrever_json(regras);
    ler_lojas(i);
    // Lowest level first, so that `alguns` names the easiest sources and `MaterialInfo::de` can
    // take the front entry as the lowest. This must follow every reader that adds monsters or
    // recipes. A stable sort leaves equal levels in reading order.
    for (auto& [item, monstros] : i.monstros) std::ranges::stable_sort(monstros, {}, &Monstro::de);
    for (auto& [item, receitas] : i.receitas) std::ranges::stable_sort(receitas, {}, &Receita::nivel);
    ler_catalogo(i, dados().obter("materials"));
    const Valor missoes = dados().obter("quests")["quests"];
    // Only targets that begin with "ITM_" are kept, and only from quests visible under at least
    // one of the two values of the flag. The same target may be stored more than once, which does
    // no harm because the list is only searched for a match.
    for (const Valor& q : missoes.elementos())
        for (const Valor& e : q["etapas"].elementos())
            for (const Valor& o : e["objetivos"].elementos())
                if (o["alvo"].vista().starts_with("ITM_") &&
                    (RegrasMissoes::visivel(q, false) || RegrasMissoes::visivel(q, true)))
                    i.pedidos.push_back(o["alvo"]);
    i.alquimista = escrever_json(dados().obter("alchemist"));
    return i;
}

template <class T>
std::string alguns(const std::vector<T>& todos, const std::function<std::string(const T&)>& escrever) {
    std::string r;
    for (size_t i = 0; i < std::min(MOSTRADOS, todos.size()); ++i) r += (i ? ", " : "") + escrever(todos[i]);
    return todos.size() > MOSTRADOS ? r + frase(" e mais %d", todos.size() - MOSTRADOS) : r;
}

// A range of 9 to 12 reads "(Nv 9–12)"; with equal ends it reads "(Nv 9)".
std::string um_monstro(const Monstro& m) {
    return frase("%s (Nv %d%s)", m.nome, m.de, m.ate > m.de ? frase("–%d", m.ate) : "");
}
std::string uma_receita(const Receita& r) {
    return r.nome + (r.nivel != 0 ? frase(" (Nv %s)", r.nivel) : "");
}

// What monsters of the other side leave is had for what those here leave.
std::string da_permuta(std::string_view id) {
    const Valor pares = dados().obter("game")["trocaMateriais"]["pares"];
    // Each pair is tried both ways, so either material leads to the other. The first pair that
    // names the id decides, and an empty text means it is in none.
    for (const Valor& par : pares.elementos())
        for (const auto& [este, outro] : {std::pair("zavivu", "rerez"), {"rerez", "zavivu"}})
            if (par[este].vista() == id) return par[outro].texto();
    return {};
}

}  // namespace

MaterialInfo MaterialInfo::de(std::string_view id) {
    // Each thread has an index of its own, kept between calls.
    static thread_local Derivado<Indice> indice(montar);
    const Indice& i = indice();
    // Gives a copy of what the map holds for the id, or an empty value of that type: no text, an
    // empty list, or level 0.
    const auto de = [&](const auto& mapa) {
        const auto achado = mapa.find(id);
        return achado == mapa.end() ? typename std::decay_t<decltype(mapa)>::mapped_type() : achado->second;
    };
    const bool retirado = RegrasCombate::retirado(id);
    // A retired thing counts as dropped by nobody, whatever the tables say. So it gets no "Cai de"
    // line, and no level from monsters either.
    const auto monstros = retirado ? std::vector<Monstro>() : de(i.monstros);
    const auto receitas = de(i.receitas);

    MaterialInfo r;
    const Valor def = RegrasItens::def(id);
    // The first level above 0 wins: the item's own `level`, its `nivel`, the catalogue, the lowest
    // monster, the lowest recipe. With 0, 0, 0, 9 and 12 the answer is 9; if all are 0, `nivel`
    // stays null.
    for (const double n :
         {def["level"].real(), def["nivel"].real(), de(i.catalogo),
          monstros.empty() ? 0 : monstros.front().de, receitas.empty() ? 0 : receitas.front().nivel})
        if (n > 0 && !r.nivel) r.nivel = n;

    if (!monstros.empty()) r.linhas.push_back("Cai de: " + alguns<Monstro>(monstros, um_monstro));
    if (const std::string colhido = de(i.colhido); !colhido.empty())
        r.linhas.push_back("Vem de: " + colhido);
    if (const std::string lojas = de(i.vendido); !lojas.empty()) r.linhas.push_back("À venda: " + lojas);
    const std::string feito_de = de(i.feito_de);
    if (!feito_de.empty()) r.linhas.push_back("Feito de: " + feito_de);
    if (const std::string por = da_permuta(id); !por.empty())
        r.linhas.push_back(frase("Na Permuta das capitais, troca-se por %s.", RegrasItens::nome(por)));
    if (!receitas.empty()) r.linhas.push_back("Usado para fazer: " + alguns<Receita>(receitas, uma_receita));
    const bool alimenta = RegrasLavoura::alimenta(id);
    const std::string gostam = de(i.gostam);
    if (alimenta)
        r.linhas.push_back("Alimenta os bichos da fazenda" +
                           (gostam.empty() ? "." : frase(" (vale o dobro para: %s).", gostam)));
    std::string pedem;
    const auto pede = [&](bool sim, const char* quem) {
        if (sim) pedem += (pedem.empty() ? "" : ", ") + std::string(quem);
    };
    // The quotes make the search match a whole JSON string: "ab" in quotes is not found inside
    // "abc".
    const std::string entre_aspas = '"' + std::string(id) + '"';
    pede(std::ranges::any_of(i.pedidos, [&](const Valor& alvo) { return RegrasMissoes::serve(alvo, id); }),
         "missões");
    pede(i.pacotes.contains(id), "pacotes de comércio");
    pede(i.alquimista.find(entre_aspas) != std::string::npos, "Alquimista");
    if (!pedem.empty()) r.linhas.push_back("Pedido em: " + pedem);
    // What sells for less than 1 ends here, because both notes below advise selling it.
    if (RegrasItens::valor_venda(id) < 1) return r;
    // A retired thing gets the first note even if recipes still use it. The other needs every sign
    // of a use to be absent: no recipe, no request, no making of its own, no feeding, and no
    // mention in the game's rules.
    if (retirado)
        r.linhas.emplace_back("Item antigo: não cai mais dos monstros. Venda no comerciante.");
    else if (receitas.empty() && pedem.empty() && feito_de.empty() && !alimenta &&
             i.regras.find(entre_aspas) == std::string::npos)
        r.linhas.emplace_back("Ainda não entra em nenhuma receita: venda no comerciante.");
    return r;
}

// What the package itself carries in `meta` goes before the record of its kind. Levels come from
// the region of origin: 10 and 15 read "Nv 10–15", equal ones give a single number, and a missing
// minimum gives "?".
std::string MaterialInfo::pacote_texto(const Valor& meta) {
    const Valor pacote = RegrasPacotes::pacote(meta["pkg"].vista());
    const Valor regiao = Lugares::regiao(JS::ou(meta["origin"], pacote["origin"]).vista());
    const Valor &de = regiao["levelMin"], &ate = regiao["levelMax"];
    return frase("Pacote %s — Nv %s%s%s (de %s)", JS::ou(meta["name"], pacote["name"]),
                 de.nulo() ? "?" : JS::texto(de), ate.real() > de.real() ? frase("–%s", ate) : "",
                 JS::v(pacote["difficulty"]) ? frase(" · dificuldade %s", pacote["difficulty"]) : "",
                 JS::ou(meta["originName"], JS::ou(regiao["name"], Valor("?"))));
}
