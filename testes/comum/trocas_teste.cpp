// Things change places and owners: worn, moved, sorted, sold, forged.
#include <gtest/gtest.h>

#include "comum/regras/fazendas/regras_cercado.h"
#include "comum/regras/itens/regras_itens.h"
#include "testes/comum/tabelas.h"

namespace {

// Fixture for trading rules that read their settings from shared tables. SetUp puts the tables in
// again before each test, so a test that replaced "items" or "game", as ChancesAndCosts does,
// leaves nothing behind for these. Changing a number here can shift expected values in several
// tests below.
class Trocas : public ::testing::Test {
  protected:
    void SetUp() override {
        tabela("classes", R"({"classes": [{"id": "mago", "name": "Mago"}, {"id": "anao", "name": "Anão"}]})");
        // Rarity multiplies the selling price, with one table for equipment (vendaEquip) and one
        // for the rest (venda). Entries without "sell", such as CARTA and ITM_MIN_2, are there to
        // be turned down by the shops. The potion's stack of 5 is the limit that the moving and
        // sorting tests count on.
        tabela("items", R"({"raridade": {"ordem": ["Comum", "Incomum", "Raro"],
                "venda": {"Raro": 2}, "vendaEquip": {"Raro": 3}},
            "vendaRecurso": {"kinds": ["mining"], "prefixos": ["ITM_MIN_"], "foraKinds": ["sucata"]},
            "items": {
            "ESPADA": {"use": "equip", "slot": "arma", "name": "Espada", "level": 5, "sell": 10},
            "ANEL": {"use": "equip", "slot": "anel1", "name": "Anel", "sell": 10, "class": "anao"},
            "PAR": {"use": "equip", "slot": "colar", "stack": 2},
            "TRAJE": {"use": "equip", "slot": "skin", "skin": {"grupo": "g"}},
            "PICARETA": {"use": "equip", "slot": "picareta", "ferramenta": "PICARETA", "level": 40},
            "POCAO": {"use": "potion", "stack": 5, "name": "Poção", "sell": 2.5, "rarity": "Raro"},
            "PEIXE": {"fish": true, "use": "comida", "name": "Atum", "sell": 7}, "ITM_PACOTE_v01": {"material": true},
            "ITM_PEIXE_F1": {"fish": true, "sell": 4},
            "ITM_MIN_1": {"stack": 20, "name": "Zinco", "sell": 1}, "ITM_MIN_2": {"stack": 20, "name": "Érbio", "kind": "sucata"},
            "CARTA": {"name": "Carta"}, "BALDE": {"use": "balde"}},
            "shops": {"feira": {"buys": ["tudo"], "items": ["POCAO", "ESPADA"], "lotes": [{"id": "ESPADA", "price": 9}],
                                "precoFixo": 3, "compraUnicaAteNivel": 5},
                      "cais": {"buys": ["peixe", "recurso"]}, "torre": {}}})");
        // The shops named in "fora" go by their own "buys" list. The torre is not named and has no
        // list, so it shows what a shop buys by default.
        tabela(
            "game",
            R"({"shopping": {"gruposSkin": [{"id": "g", "nome": "Corpo a Corpo", "desc": "Quem bate de perto.", "classes": ["anao"]}]},
            "vendaEmTodosNpcs": {"fora": ["feira", "cais"], "peixe": false, "foraUsos": ["balde"]},
            "inventory": {"slots": 30, "compra": {"primeiro": 100, "aumento": 50}},
            "bank": {"slots": 30, "compra": {"primeiro": 100, "fator": 2, "fator2": 1.5, "apos": 3}}})");
        tabela("fishing", R"({"fish": [{"itemId": "ITM_PEIXE_F1", "priceMinBronze": 300}]})");
    }
};

}  // namespace

TEST_F(Trocas, WhatIsPutOnChangesPlacesWithWhatWasWorn) {
    // The const is on the handle and not on the contents: equipar, desequipar and por below all
    // change this same character.
    const Valor ch = j(
        R"({"classId": "mago", "level": 5, "equipment": {"arma": "ESPADA"}, "equipMeta": {"arma": {"mel": 1}},
                           "inventory": [{"id": "ESPADA", "meta": {"mel": 2}}, {"id": "ESPADA", "meta": {"mel": 3}}]})");
    // The index picks between two swords of the same id. Place 1 holds the one with mel 3, so that
    // goes on, and the worn one with mel 1 comes back into the place just emptied, its meta with
    // it.
    EXPECT_EQ(RegrasItens::equipar(ch, "ESPADA", 1), "");
    EXPECT_EQ(ch["equipMeta"]["arma"], j(R"({"mel": 3})"));
    EXPECT_EQ(ch["inventory"][1], j(R"({"id": "ESPADA", "qty": 1, "meta": {"mel": 1}})"));
    // A bag is full when its array has no null left. Both places are taken here, so its own length
    // counts and not the 30 slots of the table.
    EXPECT_EQ(RegrasItens::desequipar(ch, "arma"), "inventário cheio");
    // A null is an empty place, and freeing place 0 is enough for the same call to succeed.
    ch["inventory"].por(0, Valor());
    EXPECT_EQ(RegrasItens::desequipar(ch, "arma"), "");
    EXPECT_EQ(ch["inventory"][0], j(R"({"id": "ESPADA", "qty": 1, "meta": {"mel": 3}})"));
    // The meta must leave equipMeta along with the item, or the next thing worn in that slot would
    // inherit it.
    EXPECT_FALSE(ch["equipMeta"].tem("arma"));
    EXPECT_EQ(RegrasItens::desequipar(ch, "arma"), "nada equipado aí");
}

// The first five ids are not in the bag, yet they get their own reasons, so what the item table
// and the character forbid is checked before the bag is searched. PICARETA passes those checks and
// fails at the search. The skin's message is put together from its group: the name in lower case
// and the description without its full stop.
TEST_F(Trocas, WhatCannotBePutOnLeavesEverythingAsItWas) {
    const struct {
        const char *id, *motivo;
    } casos[] = {{"POCAO", "não é equipável"},
                 {"nada", "não é equipável"},
                 {"ESPADA", "precisa do nível 5"},
                 {"ANEL", "é de outra classe (Anão)"},
                 {"TRAJE", "essa skin é de corpo a corpo — Quem bate de perto"},
                 {"PICARETA", "item não encontrado"},  // tools ask for no level
                 {"PAR", "inventário cheio"}};         // one of two leaves no room for the old one
    // One place holding two PAR, and a ring worn in the slot PAR goes to. Putting one on leaves
    // the other in that place, so the ring has nowhere to go.
    const Valor ch = j(R"({"classId": "mago", "level": 4, "equipment": {"colar": "ANEL"}, "equipMeta": {},
                           "inventory": [{"id": "PAR", "qty": 2}]})");
    // A deep copy is needed, because a plain copy could share its contents with ch and would then
    // compare equal whatever equipar did.
    const Valor antes = ch.clonar();
    for (const auto& [id, motivo] : casos) EXPECT_EQ(RegrasItens::equipar(ch, id), motivo) << id;
    EXPECT_EQ(ch, antes);
}

// Potions stack to 5. Moving 4 onto 3 lets two across, which leaves 2 and 5. An empty target takes
// the whole stack. An entry with meta does not merge even with its own id, so moving place 3 to 0
// swaps them. Refused are a fraction, a string, an index outside the bag, a move onto itself and a
// move from an empty place.
TEST_F(Trocas, MovingFillsStacksAndElseSwaps) {
    const struct {
        Valor de, para;
        const char* depois;  // "" when it was refused
    } casos[] = {
        {0.0, 1,
         R"([{"id": "POCAO", "qty": 2}, {"id": "POCAO", "qty": 5}, null, {"id": "POCAO", "meta": {}}])"},
        {1, 2,
         R"([{"id": "POCAO", "qty": 4}, null, {"id": "POCAO", "qty": 3}, {"id": "POCAO", "meta": {}}])"},
        {3, 0,
         R"([{"id": "POCAO", "meta": {}}, {"id": "POCAO", "qty": 3}, null, {"id": "POCAO", "qty": 4}])"},
        {0.5, 1, ""},
        {"0", 1, ""},
        {0, 4, ""},
        {-1, 0, ""},
        {1, 1, ""},
        {2, 0, ""}};
    for (const auto& [de, para, depois] : casos) {
        const char* antes =
            R"([{"id": "POCAO", "qty": 4}, {"id": "POCAO", "qty": 3}, null, {"id": "POCAO", "meta": {}}])";
        // Each case starts from a fresh bag, since mover changes it in place. A refused move must
        // leave it exactly as it was.
        const Valor bolsa = j(antes);
        const std::string nao = *depois ? "" : "espaço inválido";
        EXPECT_EQ(RegrasItens::mover(bolsa, de, para), nao) << escrever_json(de);
        EXPECT_EQ(bolsa, j(*depois ? depois : antes)) << escrever_json(de);
    }
}

// Sorting goes by kind first, then by details within it. The two potion stacks, 3 and 4, become 5
// and 2. Érbio comes before Zinco, so names count and not ids, and the accent is set aside; a
// plain comparison of bytes would put É after Z.
TEST_F(Trocas, ASortedBag) {
    const Valor bolsa = j(R"([{"id": "CARTA"}, {"id": "ITM_MIN_1", "qty": 3}, {"id": "POCAO", "qty": 3}, null,
        {"id": "ITM_PACOTE_v01", "meta": {}}, {"id": "ITM_MIN_2"}, {"id": "BALDE"}, {"id": "PEIXE"}, {"id": "ITM_PEIXE_F1"},
        {"id": "PICARETA"}, {"id": "ESPADA", "meta": {"rarity": "Comum"}}, {"id": "POCAO", "qty": 4, "extra": true},
        {"id": "ANEL"}, {"id": "ESPADA", "meta": {"rarity": "Raro"}}])");
    ASSERT_EQ(RegrasItens::organizar(bolsa), "");
    // Writes the bag as one line, with the quantity when it is above one and "-" for an empty
    // place. The bag keeps its 14 places: merging the potions frees none, and the null goes to the
    // end.
    std::string ordem;
    for (const Valor& v : bolsa.elementos())
        ordem +=
            v["id"].texto("-") + (v["qty"].real(1) > 1 ? "x" + std::to_string(v["qty"].inteiro()) : "") + " ";
    EXPECT_EQ(
        ordem,
        "ESPADA ESPADA ANEL PICARETA POCAOx5 POCAOx2 PEIXE ITM_PEIXE_F1 BALDE ITM_MIN_2 ITM_MIN_1x3 CARTA "
        "ITM_PACOTE_v01 - ");
    // The line above shows two swords alike, so the rarer coming first has to be checked by its
    // meta.
    EXPECT_EQ(bolsa[0]["meta"]["rarity"], Valor("Raro"));
    // Place 5 is the second potion stack. Merged stacks keep id and quantity but not stray fields.
    EXPECT_FALSE(bolsa[5].tem("extra"));

    // Eleven potions need three places (5, 5 and 1) and the card a fourth, but the bag has two.
    // The refusal must come before anything is written.
    const Valor cheia = j(R"([{"id": "POCAO", "qty": 11}, {"id": "CARTA"}])"), antes = cheia.clonar();
    EXPECT_EQ(RegrasItens::organizar(cheia), "não coube");
    EXPECT_EQ(cheia, antes);
}

// The sword gives 10, or 10 × 3 = 30 when its meta says Raro. The potion has its rarity in the
// table, so 2.5 × 2 = 5. A fish from the fishing table is worth the value in its meta, held to 600
// here, twice its priceMinBronze of 300. A value that is no number gives 0 and does not fall back
// on "sell". PEIXE is not in that table, so its value is ignored.
TEST_F(Trocas, WhatPeoplePay) {
    const struct {
        const char *id, *meta;
        double vale;
    } casos[] = {{"ESPADA", "{}", 10},
                 {"ESPADA", R"({"rarity": "Raro"})", 30},
                 {"POCAO", "{}", 5},
                 {"nada", "{}", 0},
                 {"ITM_PEIXE_F1", "{}", 4},
                 {"ITM_PEIXE_F1", R"({"value": 900})", 600},
                 {"ITM_PEIXE_F1", R"({"value": 50})", 50},
                 {"ITM_PEIXE_F1", R"({"value": "muito"})", 0},
                 {"PEIXE", R"({"value": 900})", 7}};
    for (const auto& [id, meta, vale] : casos)
        EXPECT_EQ(RegrasItens::valor_venda(id, j(meta)), vale) << id << meta;

    // Even "tudo" leaves out the fish, which the cais takes because it asks for "peixe". CARTA and
    // ITM_MIN_2 have no price and are bought nowhere, though ITM_MIN_2 has the prefix of a
    // resource.
    const std::pair<const char*, const char*> compram[] = {{"feira", "ESPADA POCAO ITM_MIN_1"},
                                                           {"cais", "ITM_PEIXE_F1 ITM_MIN_1"},
                                                           {"torre", "ESPADA POCAO ITM_MIN_1"}};
    for (const auto& [loja, quais] : compram) {
        // Gathers the accepted ids in the order of the loop, so a failure shows the whole answer
        // of that shop at once.
        std::string r;
        for (const char* id : {"ESPADA", "POCAO", "CARTA", "ITM_PEIXE_F1", "ITM_MIN_1", "ITM_MIN_2"})
            if (RegrasItens::loja_compra(loja, id)) r += r.empty() ? id : std::string(" ") + id;
        EXPECT_EQ(r, quais) << loja;
    }
    // The shop's fixed price of 3 stands in place of the potion's own 2.5.
    EXPECT_EQ(RegrasItens::loja_vende("feira", "POCAO")->preco, 3);
    EXPECT_EQ(RegrasItens::loja_vende("feira", "ESPADA")->preco, 9);  // a lot has its own price
    EXPECT_FALSE(RegrasItens::loja_vende("cais", "POCAO"));
}

TEST_F(Trocas, OneMorePlace) {
    // The backpack grows by addition: 100 for the first extra place, then 50 more each time. With
    // 6 places, fewer than the starting 30, it still costs the first price. The vault grows by
    // multiplication: twice doubled is 400 at 32, and from the third on the factor is 1.5, so 600
    // and then 900.
    const struct {
        const char* onde;
        double tem, custo;
    } casos[] = {{"mochila", 30, 100}, {"mochila", 31, 150}, {"mochila", 6, 100}, {"cofre", 30, 100},
                 {"cofre", 32, 400},   {"cofre", 33, 600},   {"cofre", 34, 900}};
    for (const auto& [onde, tem, custo] : casos) {
        const auto r = RegrasItens::espaco_custo(onde, tem);
        EXPECT_EQ(r.custo, custo) << onde << tem;
        EXPECT_EQ(r.novo, tem + 1);
    }
    EXPECT_EQ(RegrasItens::espaco_custo("mochila", 60).erro, "A mochila já está no máximo (60 espaços).");
    EXPECT_EQ(RegrasCercado::limite_pessoa(j("[]")), 10);
    // The list may hold an empty entry, which must not break the count.
    EXPECT_EQ(RegrasCercado::limite_pessoa(j(R"([{"size": 8}, {"size": 16}, null])")), 50);
}

// This test has no fixture and fills "items", "game" and "crafting" itself. Its recipe exists
// twice: the one in the table serves destruir, while the local receita, which needs an ELMO, is
// handed straight to the other rules.
TEST(Oficio, ChancesAndCosts) {
    tabela("items", R"({"items": {"FERRO": {}, "COURO": {}, "BARRA1": {}, "PEDRA": {},
        "ELMO": {"use": "equip", "slot": "cabeca", "level": 30, "pvpId": "ELMO_PVP"}, "ELMO_PVP": {"use": "equip"},
        "ESCUDO": {"use": "equip", "slot": "offhand", "type": "Escudo"}, "TRAJE": {"use": "equip", "slot": "skin"},
        "MARTELO": {"use": "equip", "ferramenta": "MARTELO", "level": 1}}})");
    tabela("game", R"({"melhoria": {"chances": [0.9, 0.8]}, "destruir": {}, "taxaCraft": {"fator": 0.5},
        "gemas": {"encaixes": {"Raro": 1}}, "martelo": {"exigido": true, "niveis": [1, 20, 40]},
        "atributosItem": {"reforjar": {"barras": {"1": "BARRA1", "20": "BARRA20", "40": "BARRA40"}, "qtdBarras": 2,
            "custoOuro": {"custoMax": 3000, "expoente": 1.5}}}})");
    tabela("crafting", R"({"recipes": {"forja": [{"id": "r", "armaPlano": true, "out": "ELMO",
        "need": {"FERRO": 3, "COURO": 2, "ESCUDO": 9}, "nivel": 45}]}})");
    const Valor receita =
        j(R"({"id": "r", "armaPlano": true, "out": "ELMO", "need": {"FERRO": 3, "ELMO": 1}, "nivel": 45})");

    EXPECT_EQ(RegrasItens::mel_cat(RegrasItens::def("ELMO")), "armadura");
    EXPECT_EQ(RegrasItens::mel_cat(RegrasItens::def("ESCUDO")), "armadura");
    for (const char* nada : {"TRAJE", "MARTELO", "FERRO"})
        EXPECT_EQ(RegrasItens::mel_cat(RegrasItens::def(nada)), "");
    // Levels count from one, so 1 reads the first chance. Level 0 and level 3, past the two
    // entries, give 0 instead of reading outside the list.
    EXPECT_EQ(RegrasItens::mel_chance(1), 0.9);
    EXPECT_EQ(RegrasItens::mel_chance(3), 0);
    EXPECT_EQ(RegrasItens::mel_chance(0), 0);
    // A fall stops at the last multiple of five: 15 stays at 15, and 14 drops to 10.
    EXPECT_EQ(RegrasItens::mel_queda(15), 15);
    EXPECT_EQ(RegrasItens::mel_queda(14), 10);
    EXPECT_EQ(RegrasItens::encaixes(j(R"({"rarity": "Raro"})")), 1);
    // Level 30 lies between the steps 20 and 40 and takes the bar of the lower one. The bronze is
    // 3000 × (30/60)^1.5 = 1060.66, rounded to 1061.
    EXPECT_EQ(RegrasItens::reforjar_custo("ELMO"), j(R"({"barra": "BARRA20", "qtd": 2, "bronze": 1061})"));
    // The PVP form has no recipe of its own and is found through the pvpId of ELMO. Of 3 FERRO one
    // comes back, and of 2 COURO none. The 9 ESCUDO are equipment and are not returned either.
    EXPECT_EQ(RegrasItens::destruir("ELMO_PVP"), j(R"({"receita": "r", "itens": {"FERRO": 1}})"));
    EXPECT_TRUE(RegrasItens::destruir("ESCUDO").nulo());
    // 45 × 45 × 0.5 is 1012.5, and the half goes up.
    EXPECT_EQ(RegrasItens::taxa_craft(receita), 1013);

    EXPECT_EQ(RegrasItens::martelo_falta(j("{}"), receita),
              "Equipe um martelo (Nv 20 ou melhor) para craftar.");
    EXPECT_EQ(RegrasItens::martelo_falta(j(R"({"equipment": {"martelo": "MARTELO"}})"), receita),
              "Precisa de um martelo Nv 20 ou melhor (o seu: Nv 1).");

    const Valor bolsa = j(
        R"([{"id": "ELMO"}, {"id": "ELMO_PVP", "meta": {"mel": 4}}, {"id": "ELMO", "meta": {"travadoLoja": true}}])");
    // The PVP form counts as an ELMO, while the one locked by travadoLoja does not, so two of the
    // three remain. They are not alike, since one has mel 4, and the choice is left to the player.
    const Valor base = RegrasItens::base_craft(receita, bolsa);
    EXPECT_EQ(base["cands"].tamanho(), 2u);
    EXPECT_TRUE(base["escolher"].logico());
}
