// A hero's bag, and the people who buy and sell.
#include <gtest/gtest.h>

#include "comum/dados.h"
#include "comum/js.h"
#include "motor/valores/json.h"
#include "servidor/contas/personagens.h"
#include "servidor/jogo/itens/itens_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/posicao_salva.h"
#include "testes/servidor/no_balcao.h"

namespace {

// Shorthand for parsing the JSON tables below.
constexpr Valor (*J)(std::string_view) = json_ou_nulo;

// The fixture first puts its own items, farm and game tables in place, then lets the hero arrive
// with 100 bronze and four empty places. Requests go out through lia; cx->ch is the server's
// record of her, so a test can set up a state there and read what a request did to it.
class ItensTeste : public NoBalcao {
  protected:
    void SetUp() override {
        // The sums below rest on these prices. CAJADO has no price and can be sold for 8; POCAO
        // stacks to 10; feira buys "tudo", cais just fish; escola sells at a fixed price and
        // rarity and limits how often a low item is bought.
        dados().trocar("items", J(R"({"raridade": {"ordem": ["Comum", "Raro"], "porItem": {}}, "items": {
            "ESPADA": {"use": "equip", "slot": "arma", "price": 40, "sell": 10}, "CAJADO": {"use": "equip", "slot": "arma", "sell": 8},
            "PEITORAL": {"use": "equip", "slot": "peito", "stats": {"maxHp": 50}},
            "POCAO": {"use": "potion", "stack": 10, "price": 5, "sell": 2}, "GALINHA": {"use": "placeAnimal", "stack": 50},
            "TERRA": {"use": "claimPlot", "plot": "P"}, "TERRA_G": {"use": "claimPlot", "plot": "G"},
            "SEMENTE": {"use": "plant", "crop": "TRIGO"}, "RARO": {"nivelCompra": 9}, "ITM_PEIXE_F1": {"fish": true, "sell": 4}},
            "shops": {"feira": {"buys": ["tudo"], "items": ["ESPADA", "POCAO", "GALINHA", "TERRA", "TERRA_G", "SEMENTE", "RARO"]},
                      "escola": {"items": ["ESPADA"], "compraUnicaAteNivel": 1, "precoFixo": 1, "raridadeFixa": "Raro"},
                      "cais": {"buys": ["peixe"]}}})"));
        dados().trocar("farm",
                       J(R"({"plots": {"P": {}, "G": {"guilda": true}}, "crops": {"TRIGO": {"level": 3}}})"));
        const Valor game = dados().obter("game").clonar();
        // Things bought at feira come out locked. The bag starts with 4 places, may grow to 6, and
        // the first extra place costs 7.
        game.fundir(J(
            R"({"itensTravadosLoja": {"lojas": ["feira"]}, "inventory": {"slots": 4, "max": 6, "compra": {"primeiro": 7}}})"));
        dados().trocar("game", game);
        chegar(
            R"({"currency": {"bronze": 100}, "equipment": {}, "equipMeta": {}, "inventory": [null, null, null, null]})");
    }
    // Returns the server's answer, with "total" or "ok" on success and "erro" on refusal. The
    // quantity is a Valor so that a test can also send a fraction or a text.
    Valor comprar(const char* loja, const char* id, const Valor& qtd = 1) {
        return lia.pedir("loja:comprar", dic({{"loja", loja}, {"itemId", id}, {"qtd", qtd}}));
    }
    Valor vender(const char* loja, int slot, double qtd, const char* lugar = "inventory") {
        return lia.pedir("loja:vender",
                         dic({{"loja", loja}, {"lugar", lugar}, {"slot", slot}, {"qtd", qtd}}));
    }
    // Fetched from the record at each call, so it also shows a bag that the server has replaced.
    const Valor& bolsa() { return cx->ch["inventory"]; }
    double ouro() { return cx->ch["currency"]["bronze"].real(); }
};

}  // namespace

TEST_F(ItensTeste, ASwordIsBoughtWornAndTheOldOneSold) {
    // The staff is worn beforehand, so that putting on the sword pushes it into the bag.
    cx->ch.por("equipment", dic({{"arma", "CAJADO"}}));
    ASSERT_EQ(comprar("feira", "ESPADA")["total"].real(), 40);
    EXPECT_EQ(ouro(), 60);
    // feira is listed in itensTravadosLoja, hence the mark on the sword.
    EXPECT_TRUE(bolsa()[0]["meta"]["travadoLoja"].logico());

    const Valor r = lia.pedir("inv:equipar", dic({{"id", "ESPADA"}, {"i", 0.0}}));
    EXPECT_EQ(r["equipment"]["arma"], Valor("ESPADA"));
    // The update sent to her carries the same version as the reply, so both speak of one state of
    // the record.
    EXPECT_EQ(lia.ouvir("pers:atualizar")["versao"], r["versao"]);
    // Place 0 now holds the staff that the sword replaced: it sells for 8, and 60 + 8 makes 68.
    EXPECT_EQ(vender("feira", 0, 1)["total"].real(), 8);
    EXPECT_EQ(ouro(), 68);

    // What a shop locked can be worn, and goes back to no shop.
    ASSERT_TRUE(lia.pedir("inv:tirar", dic({{"slot", "arma"}}))["ok"].logico());
    // Taken off, the sword lies in place 0 again and still has its lock, so the sale is refused
    // with "travado".
    EXPECT_TRUE(vender("feira", 0, 1)["travado"].logico());
    // One purchase and one sale. The refused sale adds no record.
    EXPECT_EQ(registros("loja:comprar") + registros("loja:vender"), 2);

    servidor->pers->gravar(cx);
    EXPECT_EQ(guardada(lia.id)["character"]["inventory"][0]["id"], Valor("ESPADA"));
}

TEST_F(ItensTeste, LifeThatABreastplateGaveEndsWithIt) {
    // Heals by far more than a hero can hold, so the life it returns is the maximum of that
    // moment.
    const auto cheia = [this] {
        servidor->vida->curar(cx, 1e9);
        return servidor->vida->estado(cx).hp;
    };
    const double sem = cheia();
    bolsa().por(0, dic({{"id", "PEITORAL"}, {"qty", 1}}));
    ASSERT_FALSE(lia.pedir("inv:equipar", dic({{"id", "PEITORAL"}, {"i", 0}})).tem("erro"));
    // The breastplate raises the maximum by its maxHp, but the life he has stays where it was
    // until he is healed.
    EXPECT_EQ(servidor->vida->estado(cx).hp, sem) << "putting it on heals nobody";
    ASSERT_GT(cheia(), sem);
    ASSERT_FALSE(lia.pedir("inv:tirar", dic({{"slot", "peito"}})).tem("erro"));
    // Waits for life to come down to the old maximum instead of expecting it at the moment of the
    // reply.
    EXPECT_TRUE(ate([&] { return servidor->vida->estado(cx).hp == sem; }));
}

TEST_F(ItensTeste, WhatAShopRefusesCostsNothing) {
    // One place is free and the potion stack has room for two more. The P scroll is owned already
    // and nine animals are carried, one below the limit of ten.
    cx->ch.fundir(
        J(R"({"inventory": [{"id": "POCAO", "qty": 8}, {"id": "GALINHA", "qty": 9}, null, {"id": "RARO"}],
                        "pergaminhos": {"P": true}, "currency": {"bronze": 900}})"));
    // Each row breaks one rule. Thirty swords cost 1200 of 900 bronze; two cost just 80 but need
    // two places where one is free. Thirteen potions are one too many: 2 fit on the stack of 8 and
    // 10 in the free place.
    const struct {
        const char *loja, *id;
        Valor qtd;
        const char* erro;
    } casos[] = {
        {"nada", "POCAO", 1, "Loja ou item desconhecido."},
        {"freeitens", "POCAO", 1, "Loja ou item desconhecido."},
        {"feira", "CAJADO", 1, "Esse NPC não vende esse item."},
        {"feira", "POCAO", 0, "Quantidade inválida."},
        {"feira", "POCAO", 1.5, "Quantidade inválida."},
        {"feira", "POCAO", "2", "Quantidade inválida."},
        {"feira", "POCAO", -3, "Quantidade inválida."},
        {"escola", "ESPADA", 2, "Esse item de nível 1 só pode ser comprado 1 vez."},
        {"feira", "TERRA", 2, "Pergaminho de fazenda: só 1."},
        {"feira", "TERRA", 1, "Você já adquiriu esse pergaminho."},
        {"feira", "TERRA_G", 1, "Só o líder da guilda compra a fazenda da guilda."},
        {"feira", "GALINHA", 2, "Limite de 10 animais (10 a cada 8×8 das suas fazendas; você já tem 9)."},
        {"feira", "SEMENTE", 1, "Precisa agricultura nível 3 (você: 1)."},
        {"feira", "RARO", 1, "Precisa do nível 9 (você: 1)."},
        {"feira", "ESPADA", 30, "Ouro insuficiente. Derrote monstros para ganhar ouro."},
        {"feira", "ESPADA", 2, "Inventário cheio."},
        {"feira", "POCAO", 13, "Inventário cheio."}};
    // A clone, because the record itself would change along with whatever the requests did.
    const Valor antes = cx->ch.clonar();
    for (const auto& [loja, id, qtd, erro] : casos)
        EXPECT_EQ(comprar(loja, id, qtd)["erro"].texto(), erro) << id << escrever_json(qtd);
    EXPECT_EQ(cx->ch["inventory"], antes["inventory"]);
    EXPECT_EQ(ouro(), 900);
    // Exactly what fits, 2 + 10, at 5 each.
    EXPECT_EQ(comprar("feira", "POCAO", 12)["total"].real(), 60);

    // The new potions filled the last free place; it is emptied so that the school's sword has
    // somewhere to go.
    cx->ch["inventory"].por(2, Valor());
    ASSERT_TRUE(comprar("escola", "ESPADA")["ok"].logico());
    EXPECT_EQ(bolsa()[2]["meta"]["rarity"], Valor("Raro"));
    // The first purchase used up the single one allowed for an item of this level.
    EXPECT_TRUE(comprar("escola", "ESPADA")["erro"].vista().starts_with("Você já comprou esse item"));
}

TEST_F(ItensTeste, WhatPeopleDoNotBuyStays) {
    // Two bags are in play, the inventory and boatFish, and a bonus of half on sales that does not
    // run out during the test.
    cx->ch.fundir(J(R"({"inventory": [{"id": "POCAO", "qty": 8}, {"id": "ESPADA", "qty": 3, "meta": {}}, null,
                                      {"id": "ITM_PEIXE_F1", "meta": {"value": 3}}],
        "boatFish": [{"id": "ITM_PEIXE_F1"}, {"id": "POCAO"}], "buffsServidor": [{"bonus": "venda", "value": 0.5, "until": 9e15}]})"));
    // The rows cover an empty place, places beyond either end of the bag, more than the stack
    // holds, and two at once of a thing with "meta". The fish in place 3 shows that "tudo" at
    // feira does not include fish.
    const struct {
        const char* loja;
        int slot;
        double qtd;
        const char *lugar, *erro;
    } casos[] = {{"nada", 0, 1, "", "Loja desconhecida."},
                 {"feira", 2, 1, "", "Esse espaço está vazio."},
                 {"feira", 9, 1, "", "Esse espaço está vazio."},
                 {"feira", -1, 1, "", "Esse espaço está vazio."},
                 {"feira", 0, 9, "", "Quantidade inválida."},
                 {"feira", 1, 2, "", "Item com atributos: venda um de cada vez."},
                 {"feira", 3, 1, "", "Esse NPC não compra esse item."},
                 {"feira", 1, 1, "boatFish", "Esse NPC só compra o que está na sua mochila."},
                 {"cais", 0, 1, "", "Esse NPC não compra esse item."}};
    for (const auto& [loja, slot, qtd, lugar, erro] : casos)
        EXPECT_EQ(vender(loja, slot, qtd, lugar)["erro"].texto(), erro) << erro;
    EXPECT_EQ(ouro(), 100);
    // Eight potions at 2 are 16, and the bonus adds 8.
    EXPECT_EQ(vender("feira", 0, 8)["total"].real(), 24);  // he has the ear of the people: half as much again
    // A sold stack leaves a null in the bag, so the other places keep their numbers; the list of
    // boat fish below gets shorter instead.
    EXPECT_TRUE(bolsa()[0].nulo());
    ASSERT_TRUE(vender("cais", 0, 1, "boatFish")["ok"].logico());
    EXPECT_EQ(cx->ch["boatFish"].tamanho(), 1u);
}

TEST_F(ItensTeste, ABagGrowsBeforeTheLentPlaces) {
    // Four places of his own are full, and a fifth, lent one holds the potion marked "extra".
    cx->ch.fundir(J(
        R"({"invExtra": 1, "inventory": [{"id": "CAJADO"}, {"id": "RARO"}, {"id": "CAJADO"}, {"id": "CAJADO"},
                                                    {"id": "POCAO", "extra": true}]})"));
    ASSERT_EQ(lia.pedir("inv:tirar", dic({{"slot", "arma"}}))["erro"], Valor("nada equipado aí"));
    // The bag grows from 4 to 5 for the first price, 7.
    const Valor r = lia.pedir("mochila:espaco");
    EXPECT_EQ(r["espacos"].real(), 5);
    EXPECT_EQ(r["custo"].real(), 7);
    // The lent place has ended: there is room now.
    EXPECT_EQ(bolsa()[4], J(R"({"id": "POCAO"})"));
    // The potion stays at index 4, but that place is now his own: its mark is gone and the count
    // of lent places drops to 0.
    EXPECT_EQ(cx->ch["invExtra"].real(), 0);
    EXPECT_TRUE(lia.pedir("mochila:espaco")["ok"].logico());
    // The second purchase reached 6, the maximum in the game table.
    EXPECT_EQ(lia.pedir("mochila:espaco")["erro"], Valor("A mochila já está no máximo (6 espaços)."));
}

TEST_F(ItensTeste, PeopleServeOnlyWhoStandsInTheirTown) {
    const Valor s = dados().obter("servidor").clonar();
    // With npcPerto out of the table, the distance to the people counts in this test.
    s["seguranca"].tirar("npcPerto");
    dados().trocar("servidor", s);
    cx->estado<PosicaoSalva>().mundo = Vec2{-99999, -99999};
    EXPECT_EQ(comprar("feira", "POCAO")["erro"], Valor("Chegue perto do NPC para usar."));
    EXPECT_EQ(vender("feira", 0, 1)["erro"], Valor("Chegue perto do NPC para usar."));
    // Both refusals, the purchase and the sale, are recorded.
    EXPECT_EQ(registros("seguranca:npc-longe"), 2);

    // On farm land only whoever lives there serves, in the open or in his house; to anybody one may sell.
    dados().trocar("farm_areas", J(R"({"areas": [{"id": "F", "x": 0, "y": 0, "w": 30, "h": 30}]})"));
    // The sprite in this room is what makes escola the shop that serves on farm land.
    dados().trocar("interiors", J(R"({"rooms": {"casa": {"sprites": [{"loja": "escola"}]}}})"));
    cx->estado<PosicaoSalva>().mundo = Vec2{300, 300};
    EXPECT_EQ(comprar("feira", "POCAO")["erro"], Valor("Chegue perto do NPC para usar."));
    // escola does not sell potions, so this is still refused, but for another reason: the check of
    // distance has been passed.
    EXPECT_NE(comprar("escola", "POCAO")["erro"], Valor("Chegue perto do NPC para usar."));
    cx->ch.por("inventory", J(R"([{"id": "POCAO", "qty": 2}, null, null, null])"));
    EXPECT_EQ(vender("feira", 0, 1)["erro"], Valor("Chegue perto do NPC para usar."));
    const Valor game = dados().obter("game").clonar();
    // From here on a sale at feira succeeds from the very place where it was just refused.
    game.por("vendaEmTodosNpcs", J(R"({"ativo": true, "lojaSemLoja": "feira"})"));
    dados().trocar("game", game);
    EXPECT_TRUE(vender("feira", 0, 1)["ok"].logico());
    cx->estado<PosicaoSalva>().mundo = Vec2{-99999, -99999};
    // An administrator buys from however far away.
    cx->conta->admin = true;
    EXPECT_TRUE(comprar("feira", "POCAO")["ok"].logico());
}
