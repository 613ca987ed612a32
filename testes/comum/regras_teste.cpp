// Things and places, growing, classes: on small tables whose sums can be done by hand.
#include <gtest/gtest.h>

#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/coleta/regras_coleta.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/regras/itens/regras_itens.h"
#include "motor/valores/json.h"
#include "testes/comum/tabelas.h"

namespace {

// Small item, game and quest tables for the bag tests. FERRO is a material whose pile grows to the
// common maximum, POCAO has a use and keeps its own 10, and ELMO has a twin for PvP. A test that
// calls tabela again replaces that table for itself.
class Itens : public ::testing::Test {
  protected:
    void SetUp() override {
        tabela("items", R"({"raridade": {"ordem": ["Comum", "Incomum", "Raro"]}, "items": {
            "POCAO": {"stack": 10, "use": "potion"}, "FERRO": {"stack": 20}, "PEDRA": {},
            "ELMO": {"use": "equip", "stack": 5, "pvpId": "ELMO_PVP"}, "ELMO_PVP": {"use": "equip"}}})");
        tabela("game", R"({"pilhaSemLimite": {"materiais": true, "max": 5000.7, "fora": ["PEDRA"]}})");
        // Only the first objective is about having things. The helmet stands in a kill objective,
        // so it must not earn places in the bag.
        tabela("quests", R"({"quests": [{"id": "m1", "etapas": [{"objetivos": [
            {"t": "ter", "alvo": "PO*", "qtd": 25}, {"t": "matar", "alvo": "ELMO", "qtd": 9}]}]}]})");
    }
};

}  // namespace

TEST_F(Itens, StacksFillUpThenTakeEmptyPlaces) {
    // The maximum of 5000.7 is cut to a whole number and replaces the item's own 20.
    EXPECT_EQ(RegrasItens::pilha("FERRO"), 5000);
    EXPECT_EQ(RegrasItens::pilha("POCAO"), 10);
    EXPECT_EQ(RegrasItens::pilha("ELMO"), 5);  // worn things never pile up without limit
    EXPECT_EQ(RegrasItens::pilha("nada"), 1);

    // Room for 23: three on the first pile and ten each in the two empty places, null and {}
    // alike. The places with meta or extra take nothing, even though they hold the same potion.
    const Valor bolsa = j(R"([{"id": "POCAO", "qty": 7}, null, {"id": "POCAO", "qty": 1, "meta": {}},
                              {"id": "POCAO", "qty": 2, "extra": true}, {}])");
    EXPECT_TRUE(RegrasItens::cabe(bolsa, "POCAO", 23));
    EXPECT_FALSE(RegrasItens::cabe(bolsa, "POCAO", 24));
    // NaN fails every comparison, so without a check of its own it could slip past a test such as
    // "more than fits".
    EXPECT_FALSE(RegrasItens::cabe(bolsa, "POCAO", std::nan("")));
    EXPECT_EQ(RegrasItens::por(bolsa, "POCAO", std::nan("")), 0);
    // Unlike taking, putting may succeed in part: the answer is how many found room, and the
    // caller has to deal with the other two.
    EXPECT_EQ(RegrasItens::por(bolsa, "POCAO", 25), 23);
    EXPECT_EQ(bolsa, j(R"([{"id": "POCAO", "qty": 10}, {"id": "POCAO", "qty": 10},
                           {"id": "POCAO", "qty": 1, "meta": {}}, {"id": "POCAO", "qty": 2, "extra": true},
                           {"id": "POCAO", "qty": 10}])"));

    const Valor duas = j("[null, null, null]"), meta = j(R"({"rarity": "Raro"})");
    // Pieces with meta lie one to a place, although the pile for helmets is 5.
    EXPECT_EQ(RegrasItens::por(duas, "ELMO", 2, meta), 2);
    // Changing one piece must leave the other alone, which shows that each place received its own
    // copy of the meta.
    duas[0]["meta"].por("mel", 3);
    EXPECT_EQ(duas, j(R"([{"id": "ELMO", "qty": 1, "meta": {"rarity": "Raro", "mel": 3}},
                          {"id": "ELMO", "qty": 1, "meta": {"rarity": "Raro"}}, null])"));
}

TEST_F(Itens, TakingIsAllOrNothingAndSparesWhatAShopLocked) {
    // A place without qty counts as one piece, so 1 + 5 can be used. The nine locked by the shop
    // neither count nor get taken.
    const std::string antes = R"([{"id": "FERRO"}, {"id": "FERRO", "qty": 5},
                                  {"id": "FERRO", "qty": 9, "meta": {"travadoLoja": true}}])";
    const Valor bolsa = j(antes);
    EXPECT_EQ(RegrasItens::contar(bolsa, "FERRO"), 6);
    EXPECT_FALSE(RegrasItens::tirar(bolsa, "FERRO", 7));
    EXPECT_FALSE(RegrasItens::tirar(bolsa, "FERRO", std::nan("")));
    // Neither refusal may have touched the bag: the amount is checked before the first piece
    // leaves.
    EXPECT_EQ(bolsa, j(antes));
    // One comes from the first place, which becomes null and keeps its position, and three from
    // the second.
    EXPECT_TRUE(RegrasItens::tirar(bolsa, "FERRO", 4));
    EXPECT_EQ(bolsa, j(R"([null, {"id": "FERRO", "qty": 2},
                           {"id": "FERRO", "qty": 9, "meta": {"travadoLoja": true}}])"));
}

TEST_F(Itens, WhatWasOfferedLeavesFromItsOwnPlaceOrNotAtAll) {
    const Valor bolsa =
        j(R"([{"id": "FERRO", "qty": 3}, null, {"id": "ELMO", "meta": {"mel": 1, "cor": 2}}])");
    const auto tira = [&](const char* linha) { return RegrasItens::tirar_linha(bolsa, j(linha)); };
    // A deep copy, because the bag changes in place even through a const value.
    const Valor antes = bolsa.clonar();
    // Refused in turn: more than the place holds, a negative amount, an empty place, one past the
    // end, and a piece whose meta is no longer the one offered.
    EXPECT_FALSE(tira(R"({"slot": 0, "id": "FERRO", "qtd": 4})"));
    EXPECT_FALSE(tira(R"({"slot": 0, "id": "FERRO", "qtd": -1})"));
    EXPECT_FALSE(tira(R"({"slot": 1, "id": "FERRO", "qtd": 1})"));
    EXPECT_FALSE(tira(R"({"slot": 9, "id": "FERRO", "qtd": 1})"));
    EXPECT_FALSE(tira(R"({"slot": 2, "id": "ELMO", "qtd": 1, "meta": {"mel": 0}})"));
    EXPECT_EQ(bolsa, antes);
    EXPECT_TRUE(tira(R"({"slot": 0, "id": "FERRO", "qtd": 2})"));
    // The meta is compared by content, so the order of its keys does not matter. The missing qty
    // again stands for one.
    EXPECT_TRUE(tira(R"({"slot": 2, "id": "ELMO", "qtd": 1, "meta": {"cor": 2, "mel": 1}})"));
    EXPECT_EQ(bolsa, j(R"([{"id": "FERRO", "qty": 1}, null, null])"));
}

// The free places depend on the kind of hold, its cap and what already lies in it. The galleon has
// 8 minus one filled place, null being free, and carries no fish at all. The boat's mixed hold
// shares its single place, so a package leaves no room for fish.
TEST_F(Itens, AHoldTakesOnlyWhatItIsFor) {
    tabela("items", R"({"ships": {"BOTE": {"tipo3": "bote"}, "GALEAO": {"tipo3": "galeao"}}})");
    tabela("game",
           R"({"vehicles": [{"id": "personagem"}, {"id": "burro", "packages": 2}], "barcos3": {"tipos": {
        "bote": {"porao": {"tipo": "misto", "cap": 1}}, "galeao": {"porao": {"tipo": "carga", "cap": 8}}}}})");
    const auto vagas = [](const char* ch, const char* onde) {
        return RegrasItens::vagas_de_carga(j(ch), onde);
    };
    EXPECT_EQ(vagas(R"({"ship": {"type": "GALEAO"}, "shipHold": [{"id": "P"}, null]})", "shipHold"), 7);
    EXPECT_EQ(vagas(R"({"ship": {"type": "GALEAO"}})", "boatFish"), 0);
    EXPECT_EQ(vagas(R"({"ship": {"type": "BOTE"}, "shipHold": [{"id": "P"}]})", "boatFish"), 0);
    // He is on foot, so the parked donkey's two places count.
    EXPECT_EQ(vagas(R"({"vehicle": "personagem", "veicEstacionado": {"vid": "burro"}})", "vehicleCargo"), 2);
    EXPECT_EQ(vagas("{}", "vehicleCargo"), 0);
}

TEST_F(Itens, ARecipeTakesThePlainestPieceOfEitherTwin) {
    const Valor bolsa = j(R"([{"id": "ELMO", "meta": {"rarity": "Raro"}}, {"id": "ELMO_PVP"},
        {"id": "ELMO", "meta": {"gemas": ["R", null]}}, {"id": "ELMO", "meta": {"encant": "E"}}, {"id": "ELMO"}])");
    // Collects the places in the order in which they become empty.
    std::string ordem;
    for (int vez = 0; vez < 5; ++vez) {
        ASSERT_TRUE(RegrasItens::tirar_need(bolsa, "ELMO", 1));
        for (size_t i = 0; i < 5; ++i)
            if (bolsa[i].nulo() && ordem.find(std::to_string(i)) == ordem.npos) ordem += std::to_string(i);
    }
    // First the plain piece of the very id asked for, then the plain twin, then the enchanted one,
    // the one with a gem and last the rare one. What would hurt most to lose goes last.
    EXPECT_EQ(ordem, "41320");
    EXPECT_FALSE(RegrasItens::tirar_need(bolsa, "ELMO", 1));
}

// When the bag is full, missing quest items get borrowed places marked extra, counted in invExtra.
// Trimming gives them back as soon as ordinary places become free.
TEST_F(Itens, AFullBagLendsPlacesForWhatAQuestAsksFor) {
    const Valor ch = j(
        R"({"missoesSrv": {"aceitas": {"m1": 1}}, "inventory": [{"id": "FERRO"}, {"id": "POCAO", "qty": 9}]})");
    EXPECT_EQ(RegrasItens::por_missao(ch, "ELMO", 1), 0);
    // One fills the pile to 10. The quest wants 25, so 15 more come as borrowed piles of 10 and 5,
    // and the remaining 14 are refused.
    EXPECT_EQ(RegrasItens::por_missao(ch, "POCAO", 30), 16);  // 1 fits, then up to 25 of them
    EXPECT_EQ(ch["inventory"], j(R"([{"id": "FERRO"}, {"id": "POCAO", "qty": 10},
        {"id": "POCAO", "qty": 10, "extra": true}, {"id": "POCAO", "qty": 5, "extra": true}])"));
    EXPECT_EQ(ch["invExtra"].inteiro(), 2);

    RegrasItens::aparar(ch);
    // Nothing is free yet, so trimming must not throw a borrowed pile away.
    EXPECT_EQ(ch["inventory"].tamanho(), 4u);
    ch["inventory"].por(0, Valor());
    // The first borrowed pile moves into the freed place and loses its mark, and the bag shrinks
    // by one.
    RegrasItens::aparar(ch);
    EXPECT_EQ(ch["inventory"], j(R"([{"id": "POCAO", "qty": 10}, {"id": "POCAO", "qty": 10},
                                     {"id": "POCAO", "qty": 5, "extra": true}])"));
    EXPECT_EQ(ch["invExtra"].inteiro(), 1);
    ch["missoesSrv"].por("pagas", dic({{"m1", true}}));
    // Once the quest is paid it asks for nothing more, although it is still listed as accepted.
    EXPECT_EQ(RegrasItens::falta_missao(ch, "POCAO"), 0);
}

// The bank grows past its two places rather than lose what is returned, and shrinks again when
// there is room. As in the bag, the first surplus pile fills the hole; a surplus place that is
// itself empty simply disappears.
TEST_F(Itens, WhatComesBackToAFullBankLeavesNoPlaceBehind) {
    const Valor ch = j(R"({"inventory": [{"id": "FERRO"}], "bankItems": [{"id": "FERRO"}, {"id": "ELMO"}]})");
    RegrasItens::devolver(ch, "POCAO", 3), RegrasItens::devolver(ch, "ELMO");
    RegrasItens::aparar(ch);
    ASSERT_EQ(ch["bankItems"].tamanho(), 4u);
    ch["bankItems"].por(0, Valor());
    RegrasItens::aparar(ch);
    EXPECT_EQ(ch["bankItems"], j(R"([{"id": "POCAO", "qty": 3}, {"id": "ELMO"}, {"id": "ELMO", "qty": 1}])"));
    ch["bankItems"].por(2, Valor());
    RegrasItens::aparar(ch);
    EXPECT_EQ(ch["bankItems"].tamanho(), 2u);
}

TEST(Nivel, CostsAndCeilings) {
    tabela("game", "{}");
    // Without a table, a level costs 100 × 1.2 to the power of level - 1, rounded: level 4 is
    // 172.8, so 173.
    const double custos[] = {100, 120, 144, 173, 207, 249, 299, 358, 430, 516};
    for (int i = 0; i < 10; ++i) EXPECT_EQ(RegrasCombate::xp_nivel(i + 1), custos[i]);
    EXPECT_EQ(RegrasCombate::nivel_max(), 60);

    tabela(
        "game",
        R"({"xpTabela": [10, 0, 30], "xpMult": 2, "levelCap": 3, "nivelAlem": {"teto": 6, "status": 0.5}})");
    // Level 1 takes 10 × 2 from the table. The 0 of level 2 means no entry, so the curve's 120 × 2
    // applies. From the cap of 3 on, the price doubles from level to level, and the 30 is not
    // used.
    for (const auto& [nivel, custo] : {std::pair{1, 20.0}, {2, 240.0}, {3, 480.0}, {4, 960.0}})
        EXPECT_EQ(RegrasCombate::xp_nivel(nivel), custo) << nivel;
    EXPECT_EQ(RegrasCombate::nivel_max(), 6);
    // Two steps up to the cap count in full and two beyond it by half, measured against the 59
    // steps from level 1 to 60.
    EXPECT_DOUBLE_EQ(RegrasCombate::nivel_status(5), (2 + 2 * 0.5) / 59);
    // Total and level must convert back and forth without loss, at the bottom of a level and one
    // point below the next, where rounding errors would show first.
    for (double nivel = 1; nivel < 6; ++nivel)
        for (const double xp : {0.0, RegrasCombate::xp_nivel(nivel) - 1})
            EXPECT_EQ(RegrasCombate::de_total(RegrasCombate::xp_total(nivel, xp)),
                      dic({{"level", nivel}, {"xp", xp}}));
    // Going down gives a negative amount: both full levels and the 100 are lost, less the 5 that
    // remain.
    EXPECT_EQ(RegrasCombate::xp_entre(3, 100, 1, 5), -(20 + 240 + 100 - 5));
}

// 35 points pay 10 and 20 and leave 5 on level 3. Reaching the cap keeps the surplus, 5 + 999 - 30
// = 974, but at the cap nothing more is added. A lock stops one point short of the next level,
// here at 19 of 20, and whoever is already above it gains nothing.
TEST(Nivel, ExperienceIsAddedUpToTheLock) {
    tabela("game", R"({"xpTabela": [10, 20, 30, 40], "levelCap": 4})");
    struct Caso {
        const char* antes;
        double mais;
        int ganhos;
        const char* depois;
    };
    for (const Caso& c : {Caso{"{}", 35, 2, R"({"level": 3, "xp": 5})"},
                          Caso{R"({"level": 3, "xp": 5})", -9, 0, R"({"level": 3, "xp": 5})"},
                          Caso{R"({"level": 3, "xp": 5})", 999, 1, R"({"level": 4, "xp": 974})"},
                          Caso{R"({"level": 4, "xp": 7})", 5, 0, R"({"level": 4, "xp": 7})"},
                          Caso{R"({"nivelTrava": 2})", 500, 1, R"({"nivelTrava": 2, "level": 2, "xp": 19})"},
                          Caso{R"({"nivelTrava": 2, "level": 2, "xp": 3})", 5, 0,
                               R"({"nivelTrava": 2, "level": 2, "xp": 8})"},
                          Caso{R"({"nivelTrava": 2, "level": 3, "xp": 3})", 5, 0,
                               R"({"nivelTrava": 2, "level": 3, "xp": 3})"}}) {
        const Valor ch = j(c.antes);
        EXPECT_EQ(RegrasCombate::somar_xp(ch, c.mais), c.ganhos) << c.antes;
        EXPECT_EQ(ch, j(c.depois)) << escrever_json(ch);
    }
}

// One character touches each source of attributes: class, weapon, armour, gems, enchantment,
// rolled lines, title and buffs. The shovel is a tool, so its 999 attack must not appear, and the
// second buff ends exactly at the moment asked for and is already over.
TEST(Status, AddsUpWhatACharacterWears) {
    tabela("classes", R"({"classes": [
        {"id": "guerreiro", "subclasses": ["paladino"], "inicial": true, "specializations": [{"id": "g", "attributes": {
            "hp1": 100, "hp60": 1600, "mana1": 50, "mana60": 50, "atq1": 10, "atq60": 1000, "mag1": 1, "mag60": 1,
            "def1": 10, "def60": 10, "mdef1": 10, "mdef60": 10}}]}]})");
    tabela("items", R"({"items": {
        "ESPADA": {"use": "equip", "stats": {"atq": 10.25, "alcance": 0.5}}, "ELMO": {"use": "equip", "stats": {"def": 4}},
        "PA": {"use": "equip", "ferramenta": "PA"}, "RUNA": {"gema": {"k": "bloqueio", "v": 0.4}},
        "RUNA2": {"gema": {"k": "magia", "v": 0.4}}, "ENC": {"encant": {"stats": {"poderAtqPct": 0.1}}}}})");
    // bloqueio reaches the warrior through his subclass paladino, and magia belongs to mages,
    // which decides whose gems work. The ceilings are set low so that both the 0.4 rune and the
    // title's 0.5 run into them.
    tabela("game", R"({"balanco": {"fClasse": {"guerreiro": {"vida": [1.5]}}},
        "atributos": {"magia": {"classes": ["mago"]}, "bloqueio": {"classes": ["paladino"]}},
        "atributosItem": {"tetos": {"gemasPorAtributo": 0.3}}, "combat": {"regenVidaCap": 0.01}})");
    tabela("achievements",
           R"({"conquistas": [{"id": "c1", "titulo": "Herói", "tituloBonus": {"regenVida": 0.5}}]})");
    const Valor ch =
        j(R"({"classId": "guerreiro", "level": 1, "titulo": "Herói", "missoesSrv": {"conquistas": {"c1": 1}},
        "equipment": {"arma": "ESPADA", "cabeca": {"id": "ELMO"}, "pa": "PA", "capa": null},
        "equipMeta": {"arma": {"mel": 20, "gemas": ["RUNA", null, "RUNA2"], "encant": "ENC",
                               "attrs": [{"k": "classe", "c": "magia", "v": 0.1}, {"k": "vidaMaxPct", "v": 0.5}]},
                      "pa": {"attrs": [{"k": "atq", "v": 999}]}},
        "buffsServidor": [{"until": 2000, "stats": ["def", "nada"], "value": 0.5, "soma": {"sorte": 2}},
                          {"until": 1000, "stat": "atq", "value": 9}]})");

    const Valor s = RegrasCombate::status(ch, 1000);
    const std::pair<const char*, double> esperados[] = {
        {"maxHp", 233},     // 100 × 1.5, then +55 % of a line that +20 made a tenth stronger
        {"atq", 23},        // 10 + 10.25 × 1.1, rounded, then +10 %
        {"alcance", 1},     // 0.55, rounded because the sword is improved
        {"def", 21},        // 10 + 4, +50 %
        {"bloqueio", 0.3},  // a rune under its ceiling
        {"magia", 0.11},    // a rolled line counts for every class, the rune only for mages
        {"sorte", 1},      {"regenVida", 0.01}, {"critDmg", 1.75}, {"power", 23}, {"curaRecebida", 0}};
    // A missing attribute reads as -1, so it fails even where 0 is expected.
    for (const auto& [k, v] : esperados) EXPECT_NEAR(s[k].real(-1), v, 1e-9) << k;
    // A name in a buff that is no attribute must not create one.
    EXPECT_FALSE(s.tem("nada"));
    EXPECT_EQ(s["spec"]["id"].vista(), "g");

    const Valor no_fim = RegrasCombate::status(j(R"({"classId": "?", "level": 60})"), 0);
    EXPECT_EQ(no_fim["atq"].inteiro(), 1000);  // an unknown class plays as the first one
    tabela("classes", "{}");
    // Without a class table there is nothing to build on, so the answer is empty rather than a row
    // of zeros.
    EXPECT_TRUE(RegrasCombate::status(ch, 0).nulo());
}

// With custoMana in the table, the cost follows from unlock level, cooldown and coefficient, and
// an empty skill still costs 3. Without it the skill's own costPercent is used.
TEST(Habilidade, ManaCost) {
    tabela("game", R"({"combat": {"custoMana": {}, "manaPorDano": {"teto": 0.5}}})");
    EXPECT_EQ(RegrasCombate::custo_mana_pct(j("{}")), 3);
    EXPECT_EQ(
        RegrasCombate::custo_mana_pct(j(R"({"unlockLevel": 30, "cooldownMs": 10000, "coefficient": 2})")),
        6.8);
    // The share arrives as text and is cut to the ceiling: 0.5 × 10.
    EXPECT_EQ(RegrasCombate::mana_por_dano("0.7", 10), 5);
    tabela("game", "{}");
    EXPECT_EQ(RegrasCombate::custo_mana_pct(j(R"({"costPercent": 7})")), 7);
}

// A starter may use the weapons of the classes he can become. mago borrows those of clerigo, so
// ini can use them too, but not the other way round. falta is listed as a subclass without being a
// class.
TEST(Classes, AStartingClassBecomesOneOfItsSubclasses) {
    tabela("classes", R"({"iniciante": {"nivelEscolha": 10}, "classes": [
        {"id": "ini", "inicial": true, "subclasses": ["mago", "bruxo", "falta"],
         "specializations": [{"id": "i", "skills": [{"id": "a"}, {"id": "b"}, {"id": "c"}]}]},
        {"id": "mago", "armasDe": "clerigo", "specializations": [{"id": "velha", "guardada": true},
         {"id": "m", "passives": [{"id": "p1"}], "skills": [{"id": "b"}, {"id": "d"}, {"id": "e", "foraDaBarraPadrao": true},
          {"id": "f", "unlockLevel": 20}, {"id": "g"}, {"id": "h"}, {"id": "i"}, {"id": "k"}]}]},
        {"id": "bruxo"}, {"id": "clerigo"}]})");
    tabela("quests", R"({"quests": [{"id": "elite", "subclasse": true}]})");

    EXPECT_EQ(RegrasClasses::base("ini"), "mago");
    EXPECT_TRUE(RegrasClasses::pode_usar("ini", "clerigo"));
    EXPECT_TRUE(RegrasClasses::pode_usar("ini", "bruxo"));
    EXPECT_FALSE(RegrasClasses::pode_usar("mago", "ini"));
    EXPECT_TRUE(RegrasClasses::pode_usar("mago", ""));

    const Valor ch =
        j(R"({"classId": "ini", "specId": "i", "level": 9, "talents": {"a": {}, "b": {}}, "barSet": 1,
        "barSets": [["a", "d", null, null, null], ["b", "a", "c", null, null]], "passBar": ["p1", "p9"]})");
    // No value means the choice is allowed, shown here as an empty text. The refusals are checked
    // in order: foreign class, unknown class, level, then quest.
    const auto texto = [&](const char* alvo) { return RegrasClasses::pode_escolher(ch, alvo).value_or(""); };
    EXPECT_EQ(texto("clerigo"), "essa subclasse não é da sua classe");
    EXPECT_EQ(texto("falta"), "subclasse desconhecida");
    EXPECT_EQ(texto("mago"), "só no nível 10");
    ch.por("level", 10.9);
    EXPECT_EQ(texto("mago"), "entregue antes a missão da subclasse (o elite do nível 10)");
    ch.por("questsDone", lista({"elite"}));
    EXPECT_EQ(texto("mago"), "");

    // a and c go because mago does not have them, while b is in both and stays. Of the new skills,
    // d already stands on the other bar, e is kept off the standard bar and f needs level 20. The
    // remaining four fill the active bar.
    EXPECT_EQ(RegrasClasses::aplicar_escolha(ch, "mago"),
              j(R"({"removidas": ["a", "c"], "novas": ["g", "h", "i", "k"]})"));
    // The inactive bar just loses what is gone and keeps the gap.
    EXPECT_EQ(ch["barSets"], j(R"([[null, "d", null, null, null], ["b", "g", "h", "i", "k"]])"));
    EXPECT_EQ(ch["talents"], j(R"({"b": {}})"));
    EXPECT_EQ(ch["passBar"], j(R"(["p1", null])"));
    // The first specialization is marked guardada, so the next one is taken.
    EXPECT_EQ(ch["specId"].vista(), "m");
    EXPECT_EQ(texto("bruxo"), "você já tem subclasse");
}

// A 0 or a missing entry in the list means the curve: level 1 costs 100 × 1.5 and level 3 costs
// 121 × 1.5 = 181.5, rounded up. Level 2 has its own 50, and the multiplier applies to that as
// well.
TEST(Profissoes, ALevelCostsWhatItsListSaysOrTheCurve) {
    tabela("game",
           R"({"xpCurve": {"base": 100, "growth": 1.1}, "xpProf": {"pesca": [0, 50]}, "xpMult": 1.5})");
    EXPECT_EQ(RegrasColeta::xp_prof_nivel("pesca", 1), 150);
    EXPECT_EQ(RegrasColeta::xp_prof_nivel("pesca", 2), 75);
    EXPECT_EQ(RegrasColeta::xp_prof_nivel("pesca", 3), 182);
    EXPECT_EQ(RegrasColeta::xp_prof_nivel("caca", 2), 165);
}
