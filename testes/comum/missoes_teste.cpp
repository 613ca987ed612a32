// What a deed counts for, in which order the story goes, what statistics remember.
#include <gtest/gtest.h>

#include <set>

#include "comum/regras/missoes/regras_missoes.h"
#include "testes/comum/tabelas.h"

namespace {

// A player of one side, described by what he has done. The lambda keeps its own copy of the set,
// because the argument is gone by the time the rules call it. With tutorial false he also sees
// quests for the old public.
RegrasMissoes::Quem zavivu(const std::set<std::string>& feitas, bool tutorial = true) {
    return {"Zavivu", tutorial, [feitas](const std::string& id) { return feitas.contains(id); }};
}

}  // namespace

// Each row pairs an objective with a deed and the amount it should add. A prefix such as familia:
// or loja: chooses the field to compare, so a monster merely named RATO does not count for the
// family, nor an npc named mercado for the shop. Five logs count 5 for an open gathering objective
// but 1 for the target lumber. Only an explicit daClasse false refuses a crafted piece; a missing
// one passes.
TEST(Missoes, ADeedCountsForWhatItWas) {
    const struct {
        const char *objetivo, *feito;
        double vale;
    } casos[] = {
        {R"({"t": "matar", "alvo": "familia:RATO"})",
         R"({"t": "matar", "nome": "Ratazana", "familia": "RATO"})", 1},
        {R"({"t": "matar", "alvo": "familia:RATO"})", R"({"t": "matar", "nome": "RATO", "familia": "ORC"})",
         0},
        {R"({"t": "matar", "alvo": "nivel:20"})", R"({"t": "matar", "nome": "Orc", "nivel": 20})", 1},
        {R"({"t": "matar", "alvo": "nivel:20"})", R"({"t": "matar", "nome": "Orc", "nivel": 19})", 0},
        {R"({"t": "matar", "alvo": "elite"})", R"({"t": "matar", "nome": "Orc"})", 0},
        {R"({"t": "matar", "alvo": "Orc*"})", R"({"t": "matar", "nome": "Orc de Convés"})", 1},
        {R"({"t": "coletar", "alvo": "lumber"})",
         R"({"t": "coletar", "tipo": "lumber", "item": "PINHO", "qtd": 5})", 1},
        {R"({"t": "coletar"})", R"({"t": "coletar", "tipo": "lumber", "item": "PINHO", "qtd": 5})", 5},
        {R"({"t": "falar", "alvo": "loja:mercado"})", R"({"t": "falar", "npc": null, "loja": "mercado"})", 1},
        {R"({"t": "falar", "alvo": "loja:mercado"})", R"({"t": "falar", "npc": "mercado", "loja": null})", 0},
        {R"({"t": "craft", "alvo": "ITM_COMIDA_*", "qtd": 3})",
         R"({"t": "craft", "item": "ITM_COMIDA_SOPA", "qtd": 2})", 2},
        {R"({"t": "craft", "alvo": "ITM_COMIDA_*"})", R"({"t": "craft", "item": "ITM_BARRA"})", 0},
        {R"({"t": "craft", "daClasse": true})", R"({"t": "craft", "item": "ESPADA", "daClasse": false})", 0},
        {R"({"t": "craft", "daClasse": true})", R"({"t": "craft", "item": "ESPADA"})", 1},
        {R"({"t": "fazenda", "alvo": "colher", "crop": "milho"})",
         R"({"t": "fazenda", "acao": "colher", "crop": "cafe"})", 0},
        {R"({"t": "chegar", "alvo": "bule"})", R"({"t": "chegar", "alvo": "bule"})", 1},
        {R"({"t": "chegar", "alvo": "bule"})", R"({"t": "falar", "npc": "bule"})", 0},
    };
    for (const auto& c : casos)
        EXPECT_EQ(RegrasMissoes::casa(j(c.objetivo), j(c.feito)), c.vale) << c.objetivo << c.feito;
}

// The order of the table is the order of the story. To find what still blocks a quest, the rules
// look at those before it and pass over the other side's, the parallel ones and those this player
// cannot see.
TEST(Missoes, TheMainLineGoesStepByStepForEachSide) {
    tabela("quests", R"({"quests": [
        {"id": "z1", "lado": "Zavivu"}, {"id": "r1", "lado": "Rerez"}, {"id": "caca", "paralela": true},
        {"id": "velha", "publico": "antigo"}, {"id": "c1"}, {"id": "c2"}]})");
    const auto falta = [](const char* id, const RegrasMissoes::Quem& quem) {
        // Nothing pending comes back as an empty value, whose id then reads as "nada".
        return RegrasMissoes::anterior_pendente(RegrasMissoes::missao(id), quem)["id"].texto("nada");
    };
    EXPECT_EQ(falta("c1", zavivu({})), "z1");
    EXPECT_EQ(falta("c1", zavivu({"z1"})), "nada");  // neither the other side's nor what nobody new can see
    EXPECT_EQ(falta("c1", zavivu({"z1"}, false)), "velha");
    // z1 is done and c1 is the next gap, so c2 waits for c1.
    EXPECT_EQ(falta("c2", zavivu({"z1"})), "c1");
    EXPECT_EQ(falta("caca", zavivu({})), "nada");
    // A quest of the other side reports nothing, even though z1 stands before it and is still
    // open.
    EXPECT_EQ(falta("r1", zavivu({})), "nada");

    // A requirement that he has no way to see counts as done, or he would be stuck for good. An
    // old player must really do it, and an unknown id is not taken as done.
    EXPECT_TRUE(RegrasMissoes::requer_feito("velha", zavivu({})));
    EXPECT_FALSE(RegrasMissoes::requer_feito("velha", zavivu({}, false)));
    EXPECT_FALSE(RegrasMissoes::requer_feito("nenhuma", zavivu({})));
}

TEST(Missoes, AQuestHurriesOnlyWhatItStillWaitsFor) {
    // The second quest has "muito" where a number belongs, which must leave the speed at 1 and not
    // break the sum.
    tabela("quests", R"({"quests": [
        {"id": "c1", "acelera": {"animal": 30}, "etapas": [{"objetivos": [{"t": "animal", "alvo": "OVO", "qtd": 2}]}]},
        {"id": "c2", "acelera": {"animal": 5, "fazenda": "muito"},
         "etapas": [{"objetivos": [{"t": "animal"}, {"t": "fazenda", "alvo": "colher"}]}]}]})");
    // Progress is kept under stage:objective, both counted from 0. With one egg of two the first
    // quest still hurries by 30; with two it is satisfied and the 5 of the second, which takes any
    // animal product, applies. The last two rows test the ceiling on help: 4 × 2 eggs = 8, so 7
    // helped times still pass and 8 do not.
    struct {
        const char *srv, *tipo, *feito;
        double vezes;
    } const casos[] = {
        {R"({"aceitas": {"c1": 5, "c2": 6}, "prog": {"c1": {"0:0": 1}}})", "animal", R"({"t": "animal", "item": "OVO"})", 30},
        {R"({"aceitas": {"c1": 5, "c2": 6}, "prog": {"c1": {"0:0": 2}}})", "animal", R"({"t": "animal", "item": "OVO"})", 5},
        {R"({"aceitas": {"c1": 5}, "prog": {"c1": {}}})", "animal", R"({"t": "animal", "item": "LEITE"})", 1},
        {R"({"aceitas": {"c2": 6}})", "fazenda", R"({"t": "fazenda", "acao": "colher"})", 1},
        {R"({"aceitas": {}})", "animal", R"({"t": "animal", "item": "OVO"})", 1},
        // Four times as often as it asks, however often he begins anew.
        {R"({"aceitas": {"c1": 5}, "prog": {"c1": {}}, "ajuda": {"c1": 7}})", "animal",
         R"({"t": "animal", "item": "OVO"})", 30},
        {R"({"aceitas": {"c1": 5}, "prog": {"c1": {}}, "ajuda": {"c1": 8}})", "animal",
         R"({"t": "animal", "item": "OVO"})", 1},
    };
    for (const auto& c : casos)
        EXPECT_EQ(RegrasMissoes::acelera(dic({{"missoesSrv", j(c.srv)}}), c.tipo, j(c.feito)), c.vezes)
            << c.srv << c.feito;
}

TEST(Missoes, AnEliteIsLookedForUntilItHasFallen) {
    // The elite is the second objective, 0:1, so finished ordinary kills under 0:0 must not end
    // the search.
    tabela("quests", R"({"quests": [
        {"id": "c1", "etapas": [{"objetivos": [{"t": "matar", "alvo": "nivel:1", "qtd": 30},
                                               {"t": "matar", "alvo": "elite"}]}]},
        {"id": "c2", "etapas": [{"objetivos": [{"t": "matar", "alvo": "nivel:1"}]}]}]})");
    const auto procura = [](const char* srv) {
        return RegrasMissoes::procura_elite(dic({{"missoesSrv", j(srv)}}));
    };
    EXPECT_TRUE(procura(R"({"aceitas": {"c1": 5}, "prog": {"c1": {"0:0": 30}}})"));
    EXPECT_FALSE(procura(R"({"aceitas": {"c1": 5}, "prog": {"c1": {"0:0": 3, "0:1": 1}}})"));
    // Help runs out here too: the objective asks for one elite, so after four times the search
    // stops although none is recorded.
    EXPECT_FALSE(procura(R"({"aceitas": {"c1": 5}, "prog": {}, "ajuda": {"c1": 4}})"));
    EXPECT_FALSE(procura(R"({"aceitas": {"c2": 5}, "prog": {}})"));
    // A quest that is paid but no longer accepted asks for nothing.
    EXPECT_FALSE(procura(R"({"pagas": {"c1": 5}})"));
    EXPECT_FALSE(RegrasMissoes::procura_elite({})) << "nobody struck it down";
}

TEST(Missoes, ThingsInTheBagProveWork) {
    // CHA is a herb that can be eaten, MILHO has no kind, and SUMIU is in the bag but not in this
    // table. Each of them tests a different reason for not counting as gathered.
    tabela("items", R"({"items": {"PINHO": {"kind": "lumber"}, "COBRE": {"kind": "mining"},
        "CHA": {"kind": "herbs", "use": "food"}, "MILHO": {}}})");
    tabela("farm", R"({"crops": {"milho": {"harvest": "MILHO"}}})");
    const Valor bolsa = j(R"([{"id": "PINHO", "qty": 3}, null, {"id": "COBRE"}, {"id": "CHA", "qty": 9},
                             {"id": "MILHO", "qty": 4}, {"id": "SUMIU", "qty": 7}])");
    const auto prova = [&](const char* o) { return RegrasMissoes::no_inventario(j(o), bolsa); };
    // Three logs and one copper, as a place without qty holds one piece.
    EXPECT_EQ(prova(R"({"t": "coletar"})"), 4);
    EXPECT_EQ(prova(R"({"t": "coletar", "alvo": "lumber"})"), 3);
    // The tea has the right kind, but being food keeps it from proving any gathering. As a
    // purchase, below, its nine pieces do count.
    EXPECT_EQ(prova(R"({"t": "coletar", "alvo": "herbs"})"), 0);
    EXPECT_EQ(prova(R"({"t": "comprar", "alvo": "CHA"})"), 9);
    EXPECT_EQ(prova(R"({"t": "craft"})"), 0);
    // The crop is looked up in the farm table, and its harvest MILHO is what the bag is searched
    // for.
    EXPECT_EQ(prova(R"({"t": "fazenda", "alvo": "colher", "crop": "milho"})"), 4);
    EXPECT_EQ(prova(R"({"t": "matar", "alvo": "CHA"})"), 0);
}

// Replays a list of deeds on an empty record and compares the whole result, so a stray counter
// fails as well. Totals grow with each deed, while counters of different kinds grow at the first
// meeting only: two Orcs give mortes 2 but bestiario 1. A kill with qtd 0 still counts as one,
// purchases add their amount, and potions count once per deed.
TEST(Missoes, StatisticsRememberEachKindOnce) {
    const Valor s = dic();
    for (const char* feito :
         {R"({"t": "matar", "nome": "Orc", "familia": "ORC", "elite": true})",
          R"({"t": "matar", "nome": "Orc", "qtd": 0})", R"({"t": "chefe", "alvo": "melada"})",
          R"({"t": "chefe", "alvo": "melada"})", R"({"t": "pescar", "raridade": "Raro", "kg": 2.35})",
          R"({"t": "pescar", "kg": 1})", R"({"t": "regiao", "id": "A", "continente": "Ilhas"})",
          R"({"t": "regiao", "id": "A", "continente": "Ilhas"})",
          R"({"t": "regiao", "id": "M", "continente": "Mares", "mar": true})",
          R"({"t": "comprar", "qtd": 4})", R"({"t": "pocao", "qtd": 4})", R"({"t": "falar", "npc": "lia"})"})
        RegrasMissoes::estatistica(s, j(feito));
    // peixe_kg keeps the heaviest fish to one decimal: 2.35 becomes 2.4, and the later 1 does not
    // add to it. The region at sea gets its own key but raises neither regioes nor continentes.
    // Talking leaves no trace.
    EXPECT_EQ(s,
              j(R"({"bestiario": 1, "best:Orc": 2, "mortes": 2, "mortes:ORC": 1, "elites": 1, "elite:Orc": 1,
        "chefes": 2, "chefes_diferentes": 1, "chefe:melada": 2, "peixes": 2, "peixes:Raro": 1, "peixe_kg": 2.4,
        "regiao:A": 1, "regioes": 1, "continentes": 1, "cont:Ilhas": 1, "visitou:Ilhas": 1, "regiao:M": 1,
        "compras": 4, "pocoes": 1})"));
    // Whatever a deed can write must be recognised as the server's own key, so a new statistic has
    // to be made known there too.
    for (const std::string& conta : s.chaves()) EXPECT_TRUE(RegrasMissoes::chave_do_servidor(conta)) << conta;
    EXPECT_FALSE(RegrasMissoes::chave_do_servidor("nivel"));
}
