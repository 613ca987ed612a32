// Things are made of other things: in kitchens, at the furnace, at the forge, of runes.
#include "comum/dados.h"
#include "comum/js.h"
#include "motor/valores/json.h"
#include "servidor/contas/personagens.h"
#include "servidor/ficha/entrada.h"
#include "servidor/ficha/sorte_guardada.h"
#include "testes/servidor/no_balcao.h"

namespace {

// Sends crafting requests to the shop people as one player and checks both the answer and what is
// left in bag and purse. The fixture swaps in small tables of items, recipes and game rules, so
// that each price and chance can be worked out by hand. A test then fills the bag with bolsa,
// fixes the luck with acaso where it matters, calls pedir with an action, a shop and a JSON body,
// and counts with tem. Refusals are checked as closely as successes, because a refused request
// must take nothing.
constexpr Valor (*J)(std::string_view) = json_ou_nulo;

class ProducaoTeste : public NoBalcao {
  protected:
    // The tables have to be in place before chegar brings the player in.
    void SetUp() override {
        // Stack sizes matter to the tests on room: a slot holds 10 bars. The two swords form the
        // chain in which VELHA is used up to make NOVA.
        dados().trocar("items", J(R"({
            "raridade": {"ordem": ["Comum", "Incomum", "Raro", "Heroico"], "porItem": {"Raro": 0.1, "Incomum": 0.2}},
            "items": {
              "ERVA": {"name": "Erva", "stack": 50}, "SOPA": {"name": "Sopa", "stack": 5}, "BARRA": {"name": "Barra", "stack": 10},
              "VELHA": {"name": "Espada Velha", "use": "equip", "slot": "arma", "level": 13},
              "NOVA": {"name": "Espada Nova", "use": "equip", "slot": "arma", "level": 20, "class": "outra"},
              "PICARETA": {"name": "Picareta", "use": "equip", "slot": "picareta", "ferramenta": "PICARETA"},
              "MARTELO": {"use": "equip", "slot": "martelo", "ferramenta": "MARTELO", "tier": 1},
              "PEDRA": {"use": "pedraChance", "stack": 9, "pedra": {"tipo": "gema", "chance": 0.5}},
              "RUNA": {"name": "Runa"}, "RUNA_HER": {"name": "Runa Eterna", "rarity": "Heroico"}},
            "shops": {"cozinha": {"craft": "cozinha"}, "ferreiro": {"craft": "forja", "fundir": "minerio"},
                      "serraria": {"fundir": "madeira", "fundirSo": true}, "joalheiro": {"gemas": true}}})"));
        // Each list belongs to a kind of shop, and the same id can be unknown in another one.
        // ANTIGA is marked guardado, which takes it out of use.
        dados().trocar("crafting", J(R"({"recipes": {
            "cozinha": [{"id": "SOPA", "out": "SOPA", "qty": 2, "profissao": "cozinheiro", "nivelCraft": 1, "xp": 10, "bronze": 5, "need": {"ERVA": 3}},
                        {"id": "FINA", "out": "SOPA", "profissao": "cozinheiro", "nivelCraft": 7, "need": {"ERVA": 1}},
                        {"id": "ANTIGA", "out": "SOPA", "guardado": true, "need": {"ERVA": 1}}],
            "fundicao": [{"id": "BARRA", "out": "BARRA", "profissao": "ferreiro", "need": {"ERVA": 3}}],
            "forja": [{"id": "NOVA", "out": "NOVA", "armaPlano": true, "profissao": "ferreiro", "nivel": 20, "xp": 100, "need": {"VELHA": 1, "BARRA": 4}},
                      {"id": "PICARETA", "out": "PICARETA", "armaPlano": true, "need": {"BARRA": 1}}]}})"));
        // The game table is merged into a clone rather than replaced, so settings that are not
        // named here keep their values.
        const Valor game = dados().obter("game").clonar();
        game.fundir(J(R"({"inventory": {"slots": 1},
            "professions": {"gathering": [], "crafting": [{"id": "cozinheiro", "name": "Cozinheiro"}, {"id": "ferreiro", "name": "Ferreiro"}]},
            "taxaCraft": {"fator": 0.5}, "martelo": {"exigido": true, "niveis": [1, 20], "folgaNiveis": 0, "semMarteloFerramentas": true},
            "melhoria": {"max": 20}, "craftAuxiliares": {"tabelas": {"Raro": {"Heroico": 1}}},
            "atributosItem": {"porRaridade": {}}, "destruir": {"pct": 0.5, "lojas": ["ferreiro"]},
            "gemas": {"raridadeGema": {"Heroico": {"suf": "_HER"}}, "receitas": [{"out": "RUNA", "tipo": "gema", "raridadeGema": true, "need": {"ERVA": 1}}]}})"));
        dados().trocar("game", game);
        chegar(R"({"currency": {"bronze": 1000}, "equipment": {"martelo": "MARTELO"}, "equipMeta": {}})");
        // A high draw makes chances fail unless a test sets its own.
        acaso({0.99});
    }
    std::string na_bolsa() { return escrever_json(cx->ch["inventory"]); }
};

}  // namespace

TEST_F(ProducaoTeste, ACookTakesHerbsAndMoneyAndLearns) {
    // A null in the list is a free slot; bags written without one are full.
    bolsa(R"([{"id": "ERVA", "qty": 7}, null])");
    const Valor r = pedir("npc:produzir", "cozinha", R"({"receita": "SOPA"})");
    ASSERT_TRUE(r["ok"].logico()) << escrever_json(r);
    EXPECT_EQ(r["prof"]["ganho"].real(), 10);
    EXPECT_EQ(r["evento"]["loja"], Valor("cozinha"));
    EXPECT_EQ(tem("SOPA"), 2);
    // One making takes 3 of the 7 herbs and 5 of the 1000 bronze, and gives 2 soups.
    EXPECT_EQ(tem("ERVA"), 4);
    EXPECT_EQ(cx->ch["currency"]["bronze"].real(), 995);

    // Four refusals in turn: level too low, recipe withdrawn, recipe of another shop, and a list
    // where a name belongs.
    const std::string antes = na_bolsa();
    for (const auto& [receita, erro] :
         {std::pair(R"({"receita": "FINA"})", "Precisa de Cozinheiro nível 7 (você: 1)."),
          {R"({"receita": "ANTIGA"})", "Essa receita não é mais feita."},
          {R"({"receita": "NOVA"})", "Receita não encontrada."},
          {R"({"receita": ["SOPA"]})", "Receita não encontrada."}})
        EXPECT_EQ(pedir("npc:produzir", "cozinha", receita)["erro"].texto(), erro);
    ASSERT_TRUE(pedir("npc:produzir", "cozinha", R"({"receita": "SOPA"})")["ok"].logico());
    // The number also shows that the refusals took no herbs: 4 less 3 leaves 1, and 2 of the
    // needed 3 are missing.
    EXPECT_EQ(pedir("npc:produzir", "cozinha", R"({"receita": "SOPA"})")["erro"].texto(), "Faltam 2 Erva.");
    EXPECT_NE(na_bolsa(), antes);
}

TEST_F(ProducaoTeste, TheFurnaceMakesAsManyAsThereIsRoomAndMaterialFor) {
    // Each bar takes 3 herbs. Eleven herbs give 3 bars and leave 2, whether all or 10 are asked
    // for, and a negative number counts as one. In the last case 36 herbs are used up entirely, so
    // their slot can take the bars beyond the tenth.
    const struct {
        const char *bolsa, *vezes;
        double feitas, sobra;
    } casos[] = {
        {R"([{"id": "ERVA", "qty": 11}, null])", R"("todos")", 3, 2},
        {R"([{"id": "ERVA", "qty": 11}, null])", "10", 3, 2},
        {R"([{"id": "ERVA", "qty": 11}, null])", "-4", 1, 8},
        // What a shop has locked is no material.
        {R"([{"id": "ERVA", "qty": 30, "meta": {"travadoLoja": true}}, {"id": "ERVA", "qty": 3}])", "2", 1,
         30},
        // Eight bars fill the stack; the herbs for more stay.
        {R"([{"id": "ERVA", "qty": 40}, {"id": "BARRA", "qty": 2}])", R"("todos")", 8, 16},
        // All herbs gone make room for more.
        {R"([{"id": "ERVA", "qty": 36}, {"id": "BARRA", "qty": 2}])", R"("todos")", 12, 0},
    };
    for (const auto& c : casos) {
        bolsa(c.bolsa);
        // Some bags start with bars in them, so the gain is measured against the count before the
        // request.
        const double antes = tem("BARRA");
        const Valor r = pedir("npc:fundir", "ferreiro",
                              (std::string(R"({"receita": "BARRA", "vezes": )") + c.vezes + "}").c_str());
        EXPECT_EQ(r["vezes"].real(), c.feitas) << c.bolsa << escrever_json(r);
        EXPECT_EQ(tem("BARRA") - antes, c.feitas) << c.bolsa;
        // Locked herbs are counted here too, which is why 30 remain in the case where just 3 could
        // be used.
        EXPECT_EQ(tem("ERVA"), c.sobra) << c.bolsa;
        // The recipe names no xp, yet each bar brings 5: three bars give 15.
        EXPECT_EQ(r["xp"]["v"].real(), 5 * c.feitas);
    }
    // The bar stack is full at 10, and the herbs used for one more bar would leave 37 in their
    // slot, so no room appears.
    bolsa(R"([{"id": "ERVA", "qty": 40}, {"id": "BARRA", "qty": 10}])");
    EXPECT_EQ(pedir("npc:fundir", "ferreiro", R"({"receita": "BARRA", "vezes": "todos"})")["erro"].texto(),
              "Inventário cheio.");
    // This shop melts madeira and the smith minerio, so the bar recipe does not exist here.
    EXPECT_EQ(pedir("npc:fundir", "serraria", R"({"receita": "BARRA"})")["erro"].texto(),
              "Receita não encontrada.");
}

TEST_F(ProducaoTeste, ANewSwordInheritsWhatTheOldOneHad) {
    bolsa(
        R"([{"id": "VELHA", "qty": 1, "meta": {"rarity": "Raro"}}, {"id": "VELHA", "qty": 1, "meta": {"rarity": "Comum", "mel": 3}},
              {"id": "BARRA", "qty": 9}, null])");
    // Two swords would do as the base, so the server makes nothing yet and sends back the choices
    // with their properties.
    const Valor qual = pedir("npc:produzir", "ferreiro", R"({"receita": "NOVA"})");
    EXPECT_EQ(qual["escolherBase"][1]["mel"].real(), 3) << escrever_json(qual);
    // Slot 2 holds the bars, which are not the earlier piece that the recipe needs.
    EXPECT_EQ(pedir("npc:produzir", "ferreiro", R"({"receita": "NOVA", "base": 2})")["erro"].texto(),
              "Escolha o item anterior da receita (o que vai ser usado).");
    // The piece that it is made of cannot help besides; nothing is lost by trying.
    EXPECT_TRUE(pedir("npc:produzir", "ferreiro", R"({"receita": "NOVA", "base": 0, "aux": [0]})")["erro"]
                    .vista()
                    .starts_with("Um item auxiliar não está mais"));
    // Neither the open question nor the two refusals may have cost anything.
    EXPECT_EQ(tem("BARRA"), 9);
    EXPECT_EQ(cx->ch["currency"]["bronze"].real(), 1000);

    // 0.2 lies below the chance of a quarter that the rare helper brings, so the sword comes out
    // Heroico.
    acaso({0.2});
    const Valor r = pedir("npc:produzir", "ferreiro", R"({"receita": "NOVA", "base": 1, "aux": [0]})");
    ASSERT_TRUE(r["ok"].logico()) << escrever_json(r);
    // The 3 comes from the mel of the base in slot 1; the rare sword in slot 0 gives its help and
    // is used up as well.
    EXPECT_EQ(r["herdou"].real(), 3);
    EXPECT_EQ(r["rarity"], Valor("Heroico")) << "a quarter, by the rare one thrown in";
    EXPECT_FALSE(r["evento"]["daClasse"].logico());
    EXPECT_EQ(tem("VELHA"), 0);
    EXPECT_EQ(tem("BARRA"), 5);
    // The recipe names no price in bronze, but 200 are taken all the same.
    EXPECT_EQ(cx->ch["currency"]["bronze"].real(), 800);
    EXPECT_EQ(registros("craft:auxiliares"), 1);
    // Saving and reading back proves that the inherited value reaches the stored character, not
    // just the one in memory.
    servidor->pers->gravar(cx);
    EXPECT_NE(escrever_json(guardada(lia.id)["character"]["inventory"]).find(R"("mel":3)"),
              std::string::npos);
}

TEST_F(ProducaoTeste, WhatAQuestHasPromisedNeedsNoHelp) {
    dados().trocar("quests",
                   J(R"({"quests": [{"id": "q", "etapas": [], "craftRaro": {"raridade": "Heroico"}}]})"));
    // The promise holds for quests that the player has accepted, so this one is entered as
    // accepted by hand.
    cx->ch.dic_em("missoesSrv").dic_em("aceitas").por("q", 1);
    // The first sword gets the promised rarity and the helper stays in the bag. That uses the
    // promise up: the second, with luck still at 0.99, is Comum and the helper is gone.
    for (const auto& [raridade, sobram] : {std::pair("Heroico", 1), {"Comum", 0}}) {
        bolsa(
            R"([{"id": "VELHA", "qty": 1}, {"id": "VELHA", "qty": 1, "meta": {"rarity": "Raro"}}, {"id": "BARRA", "qty": 4}, null])");
        // No base is named. With slot 1 given as helper, one old sword is left to be the base, and
        // the request goes through without a question.
        const Valor r = pedir("npc:produzir", "ferreiro", R"({"receita": "NOVA", "aux": [1]})");
        EXPECT_EQ(r["rarity"].texto(), raridade) << escrever_json(r);
        EXPECT_EQ(tem("VELHA"), sobram);
    }
}

TEST_F(ProducaoTeste, WhatTheSmithRefuses) {
    // The same things as in boa, but without the free slot at the end.
    const char* cheia = R"([{"id": "VELHA", "qty": 1}, {"id": "BARRA", "qty": 9}, {"id": "ERVA", "qty": 1}])";
    const char* boa =
        R"([{"id": "VELHA", "qty": 1}, {"id": "BARRA", "qty": 9}, {"id": "ERVA", "qty": 1}, null])";
    // The helper list is refused for a wrong kind of thing, a slot named twice, a string for a
    // number and a slot outside the bag. The pickaxe case has no hammer and still gets as far as
    // the complaint about helpers, so tools can be made without one.
    const struct {
        const char *bolsa, *martelo, *pedido, *erro;
    } casos[] = {
        {boa, "", R"({"receita": "NOVA"})", "Equipe um martelo (Nv 20 ou melhor) para craftar."},
        {cheia, "MARTELO", R"({"receita": "NOVA"})", "Inventário cheio."},
        {boa, "MARTELO", R"({"receita": "NOVA", "aux": [2]})",
         "Só equipamentos (ou a Pedra de Equipamento Heroico) servem como auxiliares."},
        {boa, "MARTELO", R"({"receita": "NOVA", "aux": [2, 2]})", "Itens auxiliares inválidos."},
        {boa, "MARTELO", R"({"receita": "NOVA", "aux": ["2"]})", "Itens auxiliares inválidos."},
        {boa, "MARTELO", R"({"receita": "NOVA", "aux": [99]})", "Itens auxiliares inválidos."},
        {boa, "", R"({"receita": "PICARETA", "aux": [2]})", "Ferramenta não usa itens auxiliares."},
        {R"([{"id": "BARRA", "qty": 9}, null])", "MARTELO", R"({"receita": "NOVA"})",
         "Faltam 1 Espada Velha (na mochila, não equipado)."},
    };
    for (const auto& c : casos) {
        bolsa(c.bolsa);
        // Set anew for each case, or the empty hand of one would carry over to the next.
        cx->ch["equipment"].por("martelo", c.martelo);
        EXPECT_EQ(pedir("npc:produzir", "ferreiro", c.pedido)["erro"].texto(), c.erro) << c.pedido;
        // Whatever the reason, the nine bars are still there.
        EXPECT_EQ(tem("BARRA"), 9);
    }
}

TEST_F(ProducaoTeste, AStoneMayMakeARuneHeroic) {
    for (const double sorte : {0.4, 0.6}) {
        bolsa(R"([{"id": "PEDRA", "qty": 2}, {"id": "ERVA", "qty": 2}, null])");
        // The second value is the one set against the stone's chance of 0.5: 0.4 gives the heroic
        // rune and 0.6 the plain one.
        acaso({0.95, sorte});
        const Valor r = pedir("npc:joia", "joalheiro", R"({"out": "RUNA", "pedra": 0})");
        EXPECT_EQ(r["out"].texto(), sorte < 0.5 ? "RUNA_HER" : "RUNA") << escrever_json(r);
        EXPECT_EQ(tem("PEDRA"), 1) << "spent either way";
    }
    // Slot 1 holds the remaining herb, which is no stone.
    EXPECT_EQ(pedir("npc:joia", "joalheiro", R"({"out": "RUNA", "pedra": 1})")["erro"].texto(),
              "Para runa só vale a Pedra de Runa Heroico.");
}

TEST_F(ProducaoTeste, AFullBagDoesNotTellWhichRuneWillCome) {
    const Valor itens = dados().obter("items").clonar();
    // Half of all runes come out heroic, so both kinds are real possibilities in each request.
    itens["raridade"].por("porItem", dic({{"Heroico", 0.5}}));
    // Runes must stack here, so that a bag without a free slot can still have room for one kind.
    for (const char* runa : {"RUNA", "RUNA_HER"}) itens["items"][runa].por("stack", 999);
    dados().trocar("items", itens);
    // Real luck replaces the fixed draw of the fixture.
    servidor->acaso = Acaso();
    const auto fazer = [&] { return pedir("npc:joia", "joalheiro", R"({"out": "RUNA"})"); };
    // Each bag has room for one of the two runes. If the check waited for the draw, one bag or the
    // other would let the rune in, and the player could learn what was coming by asking. So both
    // must refuse every time.
    for (const char* so_uma : {R"([{"id": "ERVA", "qty": 50}, {"id": "RUNA", "qty": 1}])",
                               R"([{"id": "ERVA", "qty": 50}, {"id": "RUNA_HER", "qty": 1}])"})
        for (int vez = 0; vez < 20; ++vez) {
            bolsa(so_uma);
            ASSERT_EQ(fazer()["erro"].texto(), "Inventário cheio.") << vez;
        }
    // With a stack of each kind there is room whatever comes.
    bolsa(R"([{"id": "ERVA", "qty": 50}, {"id": "RUNA_HER", "qty": 1}, {"id": "RUNA", "qty": 1}])");
    EXPECT_TRUE(fazer()["ok"].logico());
}

TEST_F(ProducaoTeste, LuckOnceDrawnStaysDrawnHoweverOftenHeAsks) {
    // With the fixed draw every value would be the same and the comparisons below would prove
    // nothing.
    servidor->acaso = Acaso();
    const auto tirar = [&](const char* coisa, bool guarda) {
        double sorte = 0;
        // The comma makes the lambda return guarda after storing the draw: true keeps the
        // transaction, false undoes it like a request that failed.
        servidor->banco.transacao([&] { return sorte = sorte_guardada(*servidor, cx, coisa)(), guarda; });
        return sorte;
    };
    const double sorte = tirar("bolsa", false);
    // An undone request must not buy a new draw, or one could ask until the luck was good.
    EXPECT_EQ(tirar("bolsa", false), sorte);
    // Each name has a luck of its own.
    EXPECT_NE(tirar("outra", true), sorte);
    // Leaving and then forgetting drops the character from memory, so the login has to bring the
    // luck back from storage.
    servidor->entrada->deixar(cx);
    servidor->entrada->esquecer();
    ASSERT_TRUE(entrar(lia, lia.id)["ok"].logico());
    // The old connection belongs to the session that ended.
    cx = conexao(lia);
    EXPECT_EQ(tirar("bolsa", true), sorte) << "however long she was away";
    // The kept transaction just above spent the value, so the next one is fresh.
    EXPECT_NE(tirar("bolsa", true), sorte);
}

TEST_F(ProducaoTeste, ForgedThingsAreTakenApart) {
    bolsa(
        R"([{"id": "NOVA", "qty": 1, "meta": {"rarity": "Raro"}}, {"id": "NOVA", "qty": 1, "meta": {"travadoLoja": true}}, {"id": "BARRA", "qty": 1}])");
    // The recipe takes 4 bars and half of them come back: 2, which with the one in the bag makes
    // 3.
    EXPECT_EQ(pedir("npc:destruir", "ferreiro", R"({"ref": "inv:0"})")["devolve"]["BARRA"].real(), 2);
    EXPECT_EQ(tem("BARRA"), 3);
    EXPECT_EQ(tem("NOVA"), 1);
    // None of these may be destroyed: the sword already gone, the locked one, plain bars, slots
    // outside the bag, a worn hammer and a reference without its prefix.
    for (const char* ref : {"inv:0", "inv:1", "inv:2", "inv:99", "inv:-1", "eq:martelo", "0"})
        EXPECT_TRUE(pedir("npc:destruir", "ferreiro", (std::string(R"({"ref": ")") + ref + "\"}").c_str())
                        .tem("erro"))
            << ref;
}
