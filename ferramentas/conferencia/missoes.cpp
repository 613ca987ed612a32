// Quests and deeds as a player meets them: what they ask for exists, and the main line of each side can be
// walked to its end by one hero alone.
#include <algorithm>

#include "ferramentas/conferencia/conferencias.h"

namespace {

// A quest of level 5 may ask for monsters up to level 8; a quest without a level counts as level
// 1, so for it the limit is 4.
constexpr int FOLGA_NIVEL = 3;  // monsters that many levels above a quest are still its monsters

// One run of the checks over one set of tables. todas looks at the quests in list order, linha
// follows those of one side, and conquistas looks at the deeds. They share the tables below but no
// results, so none needs another to run first. A fault is written to achados and the walk goes on,
// so one run can show many of them.
struct Conferencia {
    const Nomes& nomes;
    Achados& achados;
    // These are filled by default initialisers that read nomes, and members are initialised in the
    // order of their declaration, so nomes has to stay above them. conferir_missoes passes just
    // the two references.
    Valor missoes = nomes.tabela("quests"), regioes = nomes.tabela("regions")["regions"],
          lojas = nomes.tabela("items")["shops"], gente = nomes.lugares()["npcs"];

    void falha(const std::string& regra, std::string_view onde) const {
        achados.falha(regra, std::string(onde));
    }

    // Goes through the objectives of a quest stage by stage, as one flat sequence. f doesn't learn
    // which stage an objective came from, so faults found through it name the quest alone.
    template <class F>
    static void cada_objetivo(const Valor& missao, F f) {
        for (const Valor& e : missao["etapas"].elementos())
            for (const Valor& o : e["objetivos"].elementos()) f(o);
    }

    // One row of the table in objetivo: a target is good if it begins with one of palavras or is
    // an id of one of the kinds in nomes. The rows are written by position, so the order of the
    // fields matters.
    struct Alvo {
        std::string_view tipo;                   // of the objective
        std::vector<std::string_view> nomes;     // kinds an id may be of
        std::vector<std::string_view> palavras;  // words with a meaning of their own
    };

    // Checks the kind of an objective first, then its target. Past the kind, the target goes
    // through ever more specific questions and the first one that settles it returns; what is left
    // at the end is unknown.
    void objetivo(const Valor& o, const std::string& onde) const {
        // The names of kinds are handed to Nomes::existe, which throws for a kind it doesn't have,
        // so a new row may use just those that nomes.cpp fills. A row with no kinds, such as
        // "janela", accepts its words and nothing else.
        static const std::vector<Alvo> ALVOS = {
            {"matar", {"monstro"}, {"elite", "familia:", "nivel:"}},
            {"chefe", {"chefe"}, {}},
            {"coletar", {"item"}, {"lumber", "mining", "herbs", "couro", "raio"}},
            {"pescar", {"item", "raridade"}, {}},
            {"fazenda", {}, {"plantar", "regar", "colher", "cortar"}},
            {"animal", {"item"}, {}},
            {"abater", {"item", "animal"}, {}},
            {"esfolar", {"item", "fera"}, {}},
            {"comprar", {"item"}, {}},
            {"vender", {"item"}, {}},
            {"craft", {"item"}, {}},
            {"troca", {"item"}, {}},
            {"destruir", {"item"}, {}},
            {"pocao", {"item"}, {}},
            {"bolsa", {"item"}, {}},
            {"pacote", {"pacote"}, {"fazer", "entregar"}},
            {"falar", {"pessoa"}, {"loja:"}},
            {"ter", {"item"}, {}},
            {"equipar", {"item", "lugar_do_corpo"}, {}},
            {"equipou", {"item", "lugar_do_corpo"}, {"anel"}},
            {"profissao", {"profissao"}, {}},
            {"missao", {"missao"}, {}},
            {"regiao", {"regiao"}, {"cont:"}},
            {"barco", {"barco"}, {}},
            {"terreno", {"terreno"}, {}},
            {"embarcar", {"barco"}, {"tripulante"}},
            {"masmorra", {"masmorra"}, {}},
            {"montaria", {"veiculo"}, {}},
            {"barra", {"habilidade"}, {}},
            {"janela",
             {},
             {"character", "inventory", "skills", "professions", "quests", "bestiary", "map", "social",
              "veiculos", "shopping", "settings", "juri"}},
            {"guardarVeiculo", {}, {"barco"}},
            {"pvp", {}, {"ligar", "desligar"}},
            {"chegar", {}, {""}},
        };
        // Kinds of objective without a row above. Whatever stands in their "alvo" is not looked
        // at, so a kind that gains a meaningful target has to move to ALVOS.
        static const std::set<std::string_view> SEM_ALVO = {
            "gema",  "encantar", "melhorar",   "morrer",     "banco",
            "nivel", "bronze",   "cristal",    "cercado",    "carga",
            "tirou", "acelerar", "peixeBarco", "peixeTirar", "resetTalentos"};
        const std::string tipo = o["t"].texto(), alvo = o["alvo"].texto();
        if (SEM_ALVO.contains(tipo)) return;
        const auto a = std::ranges::find(ALVOS, tipo, &Alvo::tipo);
        if (a == ALVOS.end()) return falha("unknown kind of objective", tipo + " in " + onde);
        // This one doesn't return: the place is a matter apart from the name, and the name is
        // still looked at below. It also has to come before the next line, which would let an
        // arrival without a name leave early.
        if (tipo == "chegar" && !o["ponto"].eh_lista()) falha("nowhere to arrive", onde);
        // No target means that anything of the kind counts, and a target that ends in '*' stands
        // for a group of ids. Neither is an id that could be looked up.
        if (alvo.empty() || alvo.ends_with('*')) return;
        // Has to come before the loop over palavras, where the bare prefix "familia:" would let
        // any family through. The 8 is the length of that prefix. A family that exists goes on and
        // is accepted by the loop in the row of "matar".
        if (alvo.starts_with("familia:") && !nomes.existe("familia", alvo.substr(8)))
            return falha("unknown familia", alvo + " in " + onde);
        // Words are compared as prefixes: "nivel:10" passes by "nivel:", and the empty word in the
        // row of "chegar" lets any name pass, since places to arrive at are named by the quest
        // itself.
        for (const std::string_view palavra : a->palavras)
            if (alvo.starts_with(palavra)) return;
        // One kind that knows the id is enough. For "pescar" a target may thus be an item or a
        // rank of rarity.
        for (const std::string_view nome : a->nomes)
            if (nomes.existe(nome, alvo)) return;
        falha("unknown target of an objective", tipo + " " + alvo + " in " + onde);
    }

    // Only these get good words by themselves.
    static bool sem_palavras(const Valor& o) {
        static const std::set<std::string_view> FALAM_POR_SI = {"matar", "chefe", "ter", "nivel",
                                                                "profissao"};
        // A text of its own settles it. Without one, the kind has to be in the set and the target
        // must not be a family: "matar" with the name of a monster needs no text, "matar" with
        // "familia:" and a family does.
        return !o.tem("texto") &&
               (!FALAM_POR_SI.contains(o["t"].vista()) || o["alvo"].vista().starts_with("familia:"));
    }

    void todas() const {
        // Both sets live through the whole list, not one quest. antes holds the ids met so far,
        // and chegadas the names of places, so two quests that use one name for a place clash as
        // well. std::less<> lets antes be searched with a view, without building a string.
        std::set<std::string, std::less<>> antes, chegadas;
        for (const Valor& m : missoes["quests"].elementos()) {
            const std::string id = m["id"].texto();
            if (!antes.insert(id).second) falha("quest twice", id);
            // The order of the list is part of the rule: moving a quest above one that it requires
            // gives a fault here. A required id that no quest has is reported in the same way,
            // since it never gets into antes.
            for (const Valor& r : m["requer"].elementos())
                if (!antes.contains(r.vista())) falha("quest that waits for a later one", id);
            if (m["etapas"].vazio()) falha("quest without a stage", id);
            if (!m.tem("desc") || !m.tem("nome")) falha("quest without a text", id);
            for (const Valor& e : m["etapas"].elementos())
                if (e["objetivos"].vazio()) falha("stage without an objective", id);
            // The lambda runs at once for each objective, so it may hold id and chegadas by
            // reference.
            cada_objetivo(m, [&](const Valor& o) {
                objetivo(o, id);
                if (sem_palavras(o)) falha("objective without words", o["t"].texto() + " in " + id);
                // Who arrives at one place arrives at all places of that name.
                if (o["t"].vista() == "chegar" && !chegadas.insert(o["alvo"].texto()).second)
                    falha("two places to arrive at under one name", o["alvo"].texto() + " in " + id);
            });
        }
        // A giver stands either at an offset of his own, told by a numeric "dx", or in a dungeon
        // that exists.
        for (const auto& [id, p] : missoes["npcs"].itens())
            if (!p["dx"].eh_numero() && !nomes.existe("masmorra", p["masmorra"].vista()))
                falha("giver without a place", id);
    }

    // ---- the main line

    // Towns in which a quest keeps a player anyway: its giver's and its taker's.
    std::set<std::string_view> vilas(const Valor& m) const {
        // The towns are compared with the "region" of people and the "id" of regions further down,
        // so "cidade" has to be an id of a region. If giver and taker share a town, the set has
        // one entry.
        const Valor& de = missoes["npcs"][m["npc"].vista()];
        const Valor& ate = missoes["npcs"][m["npcFim"].vista()];
        return {de["cidade"].vista(), ate["cidade"].vista()};
    }

    // Is there someone with a shop in one of these regions who also satisfies serve? The cheap
    // questions come first, so serve sees just shopkeepers of the right regions.
    bool loja_em(const std::set<std::string_view>& onde, auto serve) const {
        return std::ranges::any_of(gente.elementos(), [&](const Valor& p) {
            return p.tem("shop") && onde.contains(p["region"].vista()) && serve(p);
        });
    }

    // Goes from the shopkeeper to his shop by its id and looks for the item in what that shop
    // lists. A shop whose keeper stands elsewhere doesn't help.
    bool vendem(const std::set<std::string_view>& onde, std::string_view item) const {
        return loja_em(onde, [&](const Valor& p) {
            return std::ranges::any_of(lojas[p["shop"].vista()]["items"].elementos(),
                                       [&](const Valor& i) { return i.vista() == item; });
        });
    }

    // The counterpart of loja_em for monsters. Elites are left out before serve is asked, so
    // neither a kill nor a drop of the main line can rest on one.
    bool monstro_em(const std::set<std::string_view>& onde, auto serve) const {
        return std::ranges::any_of(regioes.elementos(), [&](const Valor& r) {
            return onde.contains(r["id"].vista()) &&
                   std::ranges::any_of(r["monsters"].elementos(), [&](const Valor& b) {
                       return b["category"].vista() != "elite" && serve(b);
                   });
        });
    }

    // Tells whether one hero alone can do this objective around the towns of the quest. The answer
    // is no unless a branch below or the list at the end says yes, so a new kind of objective is
    // refused on the main line until it is added here.
    bool da_para_fazer(const Valor& m, const Valor& o) const {
        const std::string_view tipo = o["t"].vista(), alvo = o["alvo"].vista();
        const auto onde = vilas(m);
        if (tipo == "matar") {
            // The elite that the quest itself names is the one exception to the rule of
            // monstro_em, and its level isn't compared.
            if (m.tem("eliteQuest") && alvo == m["eliteQuest"]["elite"].vista()) return true;
            const double nivel = m["nivel"].real(1) + FOLGA_NIVEL;
            // The target has to be the name of a monster or "familia:" with its family. Wider
            // words that objetivo accepts, such as "nivel:10", are compared like a name here and
            // find nothing unless a monster is called that.
            return monstro_em(onde, [&](const Valor& b) {
                return b["level"].real() <= nivel &&
                       (b["name"].vista() == alvo || "familia:" + b["familia"].texto() == alvo);
            });
        }
        // One of three sources will do: the quest hands the item over when it is accepted, a shop
        // in its towns sells it, or a monster there that is no elite has it among its "matsKill".
        if (tipo == "ter")
            return m["aoAceitar"]["itens"].tem(alvo) || vendem(onde, alvo) ||
                   monstro_em(onde, [&](const Valor& b) {
                       return std::ranges::any_of(b["matsKill"].elementos(),
                                                  [&](const Valor& d) { return d["item"].vista() == alvo; });
                   });
        if (tipo == "comprar") return vendem(onde, alvo);
        // Has to stand before the list at the end, where "falar" passes without a question. The 5
        // is the length of "loja:". At least one keeper of that shop in the towns must not be a
        // giver of quests.
        if (tipo == "falar" && alvo.starts_with("loja:"))  // whoever gives quests talks of those
            return loja_em(onde, [&](const Valor& p) {
                return p["shop"].vista() == alvo.substr(5) && !p["quest"].logico();
            });
        // Any catch will do, but a certain fish or rank would depend on luck.
        if (tipo == "pescar") return alvo.empty();
        // Kinds that pass wherever the quest is played. Bosses, crafts, parcels, ships and
        // dungeons are missing from it, and so are refused.
        static const std::set<std::string_view> SEMPRE = {"janela", "equipar", "falar", "coletar",
                                                          "chegar", "regiao",  "nivel"};
        return SEMPRE.contains(tipo);
    }

    // A strict chain: where one step cannot be done, nobody sees any of those behind it. So it asks for
    // nothing that takes luck, a crew, a craft or a ship.
    void linha(std::string_view lado) const {
        // A level lock of 0 or less means that there is none, and travado starts out false.
        // Otherwise the walk starts locked and has to meet a quest with "destrava" on its way.
        const double trava = missoes["tutorial"]["nivelMax"].real();
        bool travado = trava > 0, com_classe = false;
        for (const Valor& m : missoes["quests"].elementos()) {
            // A quest without "lado" belongs to both this side and the others. Parallel ones are
            // not part of the chain, so a "destrava" or "subclasse" on them doesn't count either.
            if (m["paralela"].logico() || (m.tem("lado") && m["lado"].vista() != lado)) continue;
            const std::string id = m["id"].texto();
            if (travado && m["nivel"].real(1) > trava) {
                falha("step above the level lock", id);
                // Taken as open from here on, so that one misplaced step gives one fault and not
                // one for each later step, nor another at the end.
                travado = false;
            }
            cada_objetivo(m, [&](const Valor& o) {
                if (!da_para_fazer(m, o))
                    falha("step of the main line that stops players",
                          id + ": " + o["t"].texto() + " " + o["alvo"].texto());
            });
            // Comes after the level check because the quest that opens the lock must itself be
            // within it: with a lock at 5, an opening quest of level 6 is a fault.
            travado = travado && !m["destrava"].logico();
            com_classe = com_classe || m["subclasse"].logico();
        }
        if (travado) falha("level lock that no quest opens", lado);
        // Asked for each side by itself, since the quest with "subclasse" may belong to one side
        // alone.
        if (!com_classe) falha("side without a way to its classes", lado);
    }

    // ---- deeds

    // The server pays a deed on any other count without looking.
    bool contam(std::string_view conta) const {
        static const std::set<std::string_view> CONTAS = {"nivel",
                                                          "bronze",
                                                          "missoes",
                                                          "conquistas",
                                                          "mortes",
                                                          "elites",
                                                          "mortes_mar",
                                                          "quedas",
                                                          "chefes",
                                                          "chefes_diferentes",
                                                          "coletas",
                                                          "coleta:lumber",
                                                          "coleta:mining",
                                                          "coleta:herbs",
                                                          "coleta:raio",
                                                          "peixes",
                                                          "peixe_kg",
                                                          "fazenda:plantar",
                                                          "fazenda:regar",
                                                          "fazenda:colher",
                                                          "fazenda:cortar",
                                                          "arvores",
                                                          "produtos_animais",
                                                          "compras",
                                                          "vendas",
                                                          "bronze_vendas",
                                                          "crafts",
                                                          "pocoes",
                                                          "pacotes_feitos",
                                                          "pacotes_entregues",
                                                          "trocas",
                                                          "depositos",
                                                          "gemas",
                                                          "encantamentos",
                                                          "melhorias",
                                                          "barcos",
                                                          "embarques",
                                                          "terrenos",
                                                          "regioes",
                                                          "continentes",
                                                          "bestiario"};
        // Counts with a part after the colon. The prefix tells the kind of that part: "cont:"
        // needs a known continent, "mortes:" a known family. The colon keeps "chefe:" apart from
        // the plain count "chefes" above.
        static constexpr std::pair<std::string_view, std::string_view> DE_QUEM[] = {
            {"prof:", "profissao"}, {"missao:", "missao"},   {"mortes:", "familia"},    {"elite:", "monstro"},
            {"best:", "monstro"},   {"chefe:", "chefe"},     {"peixes:", "raridade"},   {"barco:", "barco"},
            {"regiao:", "regiao"},  {"cont:", "continente"}, {"visitou:", "continente"}};
        return CONTAS.contains(conta) || std::ranges::any_of(DE_QUEM, [&](const auto& par) {
                   return conta.starts_with(par.first) &&
                          nomes.existe(par.second, conta.substr(par.first.size()));
               });
    }

    // With land, goods and money of others a new hero does it at once. Of heroes there is no end: gold for it could be
    // sent on, experience cannot.
    static bool se_presenteia(std::string_view conta) {
        // Whole names, without prefixes. A count that joins the list in contam and can be filled
        // with the help of others has to be added here too, or its rewards escape both limits in
        // conquistas.
        static const std::set<std::string_view> CONTAS = {
            "fazenda:plantar",  "fazenda:regar", "fazenda:colher", "fazenda:cortar", "arvores",
            "produtos_animais", "compras",       "vendas",         "bronze_vendas",  "crafts",
            "pocoes",           "trocas",        "depositos",      "gemas",          "embarques",
            "quedas",           "regioes",       "continentes"};
        return CONTAS.contains(conta);
    }

    void conquistas() const {
        std::set<std::string, std::less<>> titulos;
        double xp = 0;
        const Valor todas = nomes.tabela("achievements")["conquistas"];
        for (const Valor& c : todas.elementos()) {
            if (!contam(c["stat"].vista())) falha("deed that nobody counts", c["id"].texto());
            if (se_presenteia(c["stat"].vista())) {
                // Gold is refused deed by deed, while experience is allowed within a limit on the
                // sum, which is compared after the loop.
                if (c["recompensa"]["bronze"].real() > 0) falha("gold for a gift", c["id"].texto());
                xp += c["recompensa"]["xp"].real();
            }
            const std::string titulo = c["titulo"].texto();
            // An empty title means a deed without one, and any number of deeds may have that.
            // Others must be unique and free of square brackets.
            if (!titulo.empty() &&
                (!titulos.insert(titulo).second || titulo.find_first_of("[]") != std::string::npos))
                falha("title nobody can wear", titulo);
        }
        const Valor niveis = nomes.tabela("game")["xpTabela"];
        // The entries are added, so each is read as the experience of one level and not as a
        // running total. With 100 and 250, gifts worth 350 still pass and 351 do not. The fault
        // belongs to the sum, so it names no deed.
        if (xp > niveis[0].real() + niveis[1].real())
            falha("gifts that lift a new hero by more than two levels", "");
    }
};

}  // namespace

void conferir_missoes(const Nomes& nomes, Achados& achados) {
    const Conferencia c{nomes, achados};
    c.todas();
    // Sides go by their names here, not by the keys that make up the kind "lado", because linha
    // compares them with the "lado" of a quest.
    for (const std::string& lado : nomes.todos("nome_do_lado")) c.linha(lado);
    c.conquistas();
}
