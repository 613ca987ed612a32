/*
 * Turns the game's tables into flat rows that an administrator can filter and tune. A builder for
 * each target reads dados() and gives every record an id, a name, metadata for filtering, the path
 * to the record and the fields with their own paths. The map in alvos() ties a target to the file
 * that holds its numbers, its builder and its labels, and the functions of balanco look things up
 * there. Rows are built anew on each call, so they show the tables as they are at that moment.
 */
#include "servidor/admin/balanco_linhas.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/texto.h"

namespace {

using Linha = Balanco::Linha;
using Campos = std::vector<std::pair<std::string, Balanco::Caminho>>;
using Rotulos = std::vector<std::pair<std::string, std::string>>;

// Every file that an entry of alvos() names is in this list. "classes" is here besides, although
// the target of that name keeps its numbers in "game".
constexpr const char* EDITAVEIS[] = {"regions", "bosses", "items", "quests", "game", "classes"};
// The prefixes keep nested fields apart from plain ones of the same name. itens() puts them on and
// rotulo_solto() takes them off, so both must use these constants.
constexpr std::string_view STAT = "stats.", CURA = "cura.";
// Compared with the class id letter by letter. A class that is not in this list is shown as "Longe
// / suporte", so a new melee class has to be added here.
constexpr const char* DE_PERTO[] = {"warrior", "berserker",     "assassin",
                                    "vibora",  "ini_guerreiro", "ini_ladino"};
// Each key serves twice, as a name in the filter and as a name in a row's metadata, so the
// builders must spell them the same way.
constexpr const char* IGUAIS[] = {"cont", "reg",  "cat",    "uso", "slot",
                                  "cls",  "tipo", "cadeia", "npc", "raridade"};

std::string ou_vazio(const Valor& v) { return JS::v(v) ? JS::texto(v) : ""; }

std::vector<Linha> monstros() {
    std::vector<Linha> r;
    const Valor regioes = dados().obter("regions")["regions"];
    for (size_t i = 0; i < regioes.tamanho(); ++i) {
        const Valor& reg = regioes[i];
        for (size_t k = 0; k < reg["monsters"].tamanho(); ++k) {
            const Valor& m = reg["monsters"][k];
            // A monster without an id gets one from its region and place: the third monster of
            // region "norte" becomes "norte:2". Such an id changes when the list is reordered.
            const std::string sem_id = JS::texto(reg["id"]) + ":" + std::to_string(k);
            Campos campos = {{"nivel", {"level"}}, {"hp", {"hp"}}, {"atq", {"atq"}}, {"def", {"def"}}};
            // Magic defence is offered only where the record already has a number for it, while
            // the other fields are offered for every monster.
            if (m["mdef"].eh_numero()) campos.push_back({"mdef", {"mdef"}});
            campos.push_back({"xp", {"xp"}});
            // The path goes by index, so it holds only as long as regions and monsters keep their
            // order.
            r.push_back({JS::ou(m["id"], std::string_view(sem_id)),
                         JS::texto(m["name"]),
                         dic({{"cont", reg["continent"]},
                              {"reg", reg["id"]},
                              {"regNome", reg["name"]},
                              {"cat", m["category"]},
                              {"nivel", m["level"]}}),
                         {"regions", i, "monsters", k},
                         std::move(campos)});
        }
    }
    return r;
}

// Bosses lie in a dictionary, so the path goes by key and stays good when others are added or
// removed.
std::vector<Linha> chefes() {
    std::vector<Linha> r;
    for (const auto& [id, c] : dados().obter("bosses")["chefes"].itens())
        r.push_back({std::string(id),
                     JS::ou(c["nome"], id),
                     dic({{"nivel", c["nivel"]}, {"cont", c["continente"]}}),
                     {"chefes", id},
                     {{"nivel", {"nivel"}},
                      {"vida", {"vida"}},
                      {"ataque", {"ataque"}},
                      {"defesa", {"defesa"}},
                      {"xp", {"xp"}}}});
    return r;
}

std::vector<Linha> itens() {
    std::vector<Linha> r;
    for (const auto& [id, it] : dados().obter("items")["items"].itens()) {
        Campos campos;
        // Only prices and levels that are already numbers become fields, so two items may offer
        // different ones.
        for (const auto& [campo, chave] :
             {std::pair("preco", "price"), std::pair("venda", "sell"), std::pair("nivel", "level")})
            if (it[chave].eh_numero()) campos.push_back({campo, {chave}});
        // A record with stats {"atq": 5} yields the field "stats.atq" with the path stats, atq.
        // Entries that are not numbers are left out.
        for (const auto& [prefixo, chave] : {std::pair(STAT, "stats"), std::pair(CURA, "heal")})
            for (const auto& [k, v] : it[chave].itens())
                if (v.eh_numero()) campos.push_back({std::string(prefixo) + std::string(k), {chave, k}});
        // Two entries of the metadata have a second source: the use falls back on "kind" and the
        // level on "nivelMin". The editable field "nivel" comes from "level" alone, so an item can
        // be filtered by a level that it does not offer for editing.
        r.push_back({std::string(id),
                     JS::ou(it["name"], id),
                     dic({{"uso", JS::ou(it["use"], std::string_view(ou_vazio(it["kind"])))},
                          {"slot", ou_vazio(it["slot"])},
                          {"cls", ou_vazio(it["class"])},
                          {"tipo", ou_vazio(it["type"])},
                          {"raridade", ou_vazio(it["rarity"])},
                          {"nivel", JS::ou(it["level"], it["nivelMin"])}}),
                     {"items", id},
                     std::move(campos)});
    }
    return r;
}

std::vector<Linha> quests() {
    std::vector<Linha> r;
    const Valor todas = dados().obter("quests")["quests"];
    for (size_t i = 0; i < todas.tamanho(); ++i) {
        const Valor& q = todas[i];
        Campos campos = {{"nivel", {"nivel"}}};
        // Without a reward there is nothing for the paths to lead into, so only the level is
        // offered. The field "ouro" stands for the number kept under "bronze", with no conversion
        // here.
        if (JS::v(q["recompensa"])) {
            campos.push_back({"xp", {"recompensa", "xp"}});
            campos.push_back({"ouro", {"recompensa", "bronze"}});
        }
        r.push_back({JS::texto(q["id"]),
                     JS::texto(q["nome"]),
                     dic({{"cadeia", q["cadeia"]}, {"nivel", q["nivel"]}, {"npc", q["npc"]}}),
                     {"quests", i},
                     std::move(campos)});
    }
    return r;
}

// The names come from the table "classes" but the numbers lie in "game", keyed by class id. That
// is why the path to the record is empty and each field carries its whole path.
std::vector<Linha> classes() {
    std::vector<Linha> r;
    for (const Valor& c : dados().obter("classes")["classes"].elementos()) {
        const std::string id = JS::texto(c["id"]);
        const bool perto = std::find(std::begin(DE_PERTO), std::end(DE_PERTO), id) != std::end(DE_PERTO);
        r.push_back({id,
                     JS::ou(c["name"], std::string_view(id)),
                     dic({{"tipo", perto ? "Corpo a corpo" : "Longe / suporte"}}),
                     {},
                     {{"reducao", {"balanco", "reducaoMonstro", id}},
                      {"velAtaque", {"combat", "ataqueVelClasse", id}}}});
    }
    return r;
}

struct Alvo {
    const char* arquivo;
    std::vector<Linha> (*linhas)();
    Rotulos rotulos;
};

// Built once, on the first call. A new target needs its entry here, and its file must be in
// EDITAVEIS for editavel() to accept it.
const std::map<std::string, Alvo>& alvos() {
    static const std::map<std::string, Alvo> r = {
        {"monstros",
         {"regions",
          monstros,
          {{"nivel", "Nível"},
           {"hp", "HP"},
           {"atq", "Ataque"},
           {"def", "Defesa"},
           {"mdef", "Def. mágica"},
           {"xp", "XP por kill"}}}},
        {"chefes",
         {"bosses",
          chefes,
          {{"nivel", "Nível"}, {"vida", "Vida"}, {"ataque", "Ataque"}, {"defesa", "Defesa"}, {"xp", "XP"}}}},
        {"itens",
         {"items", itens, {{"preco", "Preço de compra"}, {"venda", "Preço de venda"}, {"nivel", "Nível"}}}},
        {"quests",
         {"quests",
          quests,
          {{"nivel", "Nível"}, {"xp", "XP da recompensa"}, {"ouro", "Ouro da recompensa"}}}},
        {"classes",
         {"game",
          classes,
          {{"reducao", "% a menos de dano de monstro"},
           {"velAtaque", "Velocidade do ataque automático (%)"}}}}};
    return r;
}

// A row without a level lies outside of any bounds.
bool nivel_passa(const Valor& nivel, const Valor& filtro) {
    // The sign lets one comparison serve both bounds. For level 12, a minimum of 10 gives (12 -
    // 10) * 1 = 2 and passes, while a maximum of 10 gives -2 and fails. A level equal to the bound
    // passes.
    for (const auto& [chave, sinal] : {std::pair("nivelMin", 1), std::pair("nivelMax", -1)}) {
        const Valor& limite = filtro[chave];
        // A field left blank on the page arrives as empty text and sets no bound.
        if (limite.nulo() || (limite.eh_texto() && limite.vista().empty())) continue;
        // The test is written as a negation so that a NaN, for which every comparison is false, is
        // refused too.
        if (!JS::v(nivel) || !((JS::num(nivel) - JS::num(limite)) * sinal >= 0)) return false;
    }
    return true;
}

}  // namespace

namespace balanco {

bool existe(const std::string& alvo) { return alvos().contains(alvo); }
// at() throws for an unknown target, here as in linhas(), rotulos() and rotulo(), so callers ask
// existe() first.
std::string arquivo_de(const std::string& alvo) { return alvos().at(alvo).arquivo; }
std::vector<Linha> linhas(const std::string& alvo) { return alvos().at(alvo).linhas(); }
Rotulos rotulos(const std::string& alvo) { return alvos().at(alvo).rotulos; }

bool editavel(const std::string& arquivo) {
    return std::find(std::begin(EDITAVEIS), std::end(EDITAVEIS), arquivo) != std::end(EDITAVEIS);
}

std::string rotulo(const std::string& alvo, const std::string& campo) {
    for (const auto& [nome, rotulo] : alvos().at(alvo).rotulos)
        if (nome == campo) return rotulo;
    return campo;
}

// "stats.atq" becomes "Atributo atq" and "cura.hp" becomes "Cura hp".
std::string rotulo_solto(const std::string& campo) {
    if (campo.starts_with(STAT)) return "Atributo " + campo.substr(STAT.size());
    if (campo.starts_with(CURA)) return "Cura " + campo.substr(CURA.size());
    return campo;
}

// The range depends on the field's name alone, whatever the target. Prefixed names do not match
// the plain ones: "hp" starts at 1, but "stats.hp" falls through to 0.
std::pair<double, double> limites(const std::string& campo) {
    constexpr double SEM_FIM = std::numeric_limits<double>::max();
    if (campo == "nivel" || campo == "hp" || campo == "vida") return {1, SEM_FIM};
    if (campo == "velAtaque") return {10, 300};
    if (campo == "reducao") return {0, 90};
    return {0, SEM_FIM};
}

// All conditions must hold together, and one that the filter leaves out lets every row through.
bool passa(const Linha& l, const Valor& filtro) {
    const std::string nome = texto::sem_acentos(JS::texto(filtro["nome"]));
    if (!nome.empty() && texto::sem_acentos(l.nome).find(nome) == nome.npos &&
        texto::sem_acentos(l.id).find(nome) == nome.npos)
        return false;
    for (const char* chave : IGUAIS)
        if (JS::v(filtro[chave]) && JS::texto(filtro[chave]) != JS::texto(l.meta[chave])) return false;
    if (!nivel_passa(l.meta["nivel"], filtro)) return false;
    // An empty list of ids is still a condition and lets no row pass; only a value that is no list
    // leaves the ids out of account.
    const auto ids = filtro["ids"].elementos();
    return !filtro["ids"].eh_lista() ||
           std::any_of(ids.begin(), ids.end(), [&](const Valor& id) { return JS::texto(id) == l.id; });
}

Valor filtros(const std::string& alvo) {
    const Valor conts = lista(), regs = lista(), vistos = dic();
    if (alvo == "monstros")
        for (const Valor& reg : dados().obter("regions")["regions"].elementos()) {
            // Marks the continent as seen and adds it in one condition, so each is listed once, in
            // the order in which it first appears.
            if (const std::string c = JS::texto(reg["continent"]); !vistos.tem(c) && vistos.por(c, true))
                conts.juntar(reg["continent"]);
            // A region without monsters has no rows to show and is left out, though its continent
            // stays in the list.
            if (!reg["monsters"].vazio())
                regs.juntar(dic({{"id", reg["id"]}, {"nome", reg["name"]}, {"cont", reg["continent"]}}));
        }
    const Valor r = dic({{"conts", conts}, {"regs", regs}});
    // Targets other than "monstros" get both lists empty, so the page finds the same keys each
    // time.
    if (alvo != "itens") return r;
    const Valor lojas = lista();
    for (const auto& [id, loja] : dados().obter("items")["shops"].itens())
        lojas.juntar(
            dic({{"id", id}, {"nome", JS::ou(loja["name"], id)}, {"itens", JS::nz(loja["items"], lista())}}));
    r.por("lojas", lojas);
    return r;
}

}  // namespace balanco
