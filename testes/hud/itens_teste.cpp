// Things in windows: the counters of people, the card of a thing, the bag.
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/pecas.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/itens/usar.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/jogo/oficios/bancada.h"
#include "motor/valores/json.h"
#include "testes/hud/na_hud.h"

namespace {

// Reads a table written as JSON. A mistake in it fails the test with the text shown and gives an
// empty value, so the test goes on without reading a result that is not there.
Valor j(const char* json) {
    const auto v = ler_json(json);
    EXPECT_TRUE(v) << json;
    return v.value_or(Valor());
}

// Small tables with round numbers, so that every price and bonus on the screen can be worked out
// by hand, and a hero who has something worn, something to wear, a stack and two empty places.
struct Itens : NaHud {
    Itens() {
        dados().trocar("items",
                       j(R"({"raridade": {"ordem": ["Comum", "Raro"], "vendaEquip": {"Raro": 2}}, "items": {
            "FACA": {"name": "Faca", "use": "equip", "slot": "arma", "stats": {"atq": 4}, "sell": 6, "price": 40},
            "ESPADA": {"name": "Espada", "use": "equip", "slot": "arma", "stats": {"atq": 9}, "level": 3, "price": 60},
            "POCAO": {"name": "Poção", "use": "potion", "heal": {"hp": 1, "mana": 2}, "stack": 99, "price": 30, "sell": 3},
            "SOPA": {"name": "Sopa", "use": "comida", "comida": {"k": "vida", "v": 0.1, "min": 5}, "stack": 99},
            "ITM_MAT_X": {"name": "Ferro", "stack": 99, "sell": 1},
            "ITM_MAT_AFIA": {"name": "Pedra", "stack": 99}, "ITM_MAT_RESTO": {"name": "Resto", "stack": 99, "sell": 1},
            "TERRA": {"name": "Escritura", "use": "claimPlot", "plot": "P", "desc": "Um palmo."}},
            "shops": {"feira": {"name": "Feira", "items": ["POCAO", "ESPADA", "ITM_MAT_AFIA"], "buys": ["tudo"]}}})"));
        // The attributes are equal at level 1 and level 60, so the hero's level does not disturb
        // the numbers.
        dados().trocar("classes",
                       j(R"({"classes": [{"id": "g", "name": "Guerreiro", "specializations": [{"id": "e",
            "attributes": {"atq1": 10, "atq60": 10, "hp1": 50, "hp60": 50}}]}]})"));
        dados().trocar("game", j(R"({"melhoria": {"bonusPorNivel": 0.005, "pedras": {"arma": "ITM_MAT_AFIA"}},
            "construcao": {"fazendas": {"P": {"fases": [{"ITM_MAT_X": 2}, {"ITM_MAT_X": 3}, {"ITM_MAT_AFIA": 1}]}}}, "gemas": {"encaixes": {"Raro": 2}},
            "inventory": {"slots": 4, "max": 6, "compra": {"primeiro": 200}},
            "comidas": {"tipos": {"vida": {"stats": {}}}}, "atributos": {"crit": {"nome": "Acerto Crítico"}, "frenesi": {"nome": "Frenesi"}}})"));
        dados().trocar(
            "crafting",
            j(R"({"recipes": {"forja": [{"name": "Lança", "need": {"ITM_MAT_X": 1}, "nivel": 5}]}})"));
        dados().trocar("regions", j(R"({"regions": [{"id": "R", "monsters": [
            {"name": "Rato", "level": 5, "ownDrops": [{"item": "ITM_MAT_X"}]},
            {"name": "Rato", "level": 9, "ownDrops": [{"item": "ITM_MAT_X"}]}]}]})"));
        estado().character =
            j(R"({"name": "Lia", "classId": "g", "specId": "e", "level": 3, "currency": {"bronze": 100},
            "equipment": {"arma": "FACA"}, "equipMeta": {},
            "inventory": [{"id": "ESPADA", "qty": 1, "meta": {}}, {"id": "POCAO", "qty": 7}, null, null]})");
        // The game owns both parts as its children and the pointers only refer to them. They are
        // made last, when the tables and the hero are already in place.
        jogo.net = &jogo.criar<NetJogo>(jogo);
        jogo.missoes = &jogo.criar<MissoesCliente>(jogo);
    }
    // Replaces the whole item table by a single shop and joins the ids of its tabs with spaces, so
    // one string checks both which tabs there are and their order. The things defined above are
    // gone after this call.
    std::string abas(const char* loja) {
        dados().trocar("items", dic({{"shops", dic({{"x", j(loja)}})}}));
        std::string r;
        for (const kit::Aba& a : abas_da_loja("x")) r += (r.empty() ? "" : " ") + a.id;
        return r;
    }
};

}  // namespace

TEST_F(Itens, WhatAShopDoesDecidesItsTabs) {
    // The order of the tabs is fixed and does not follow the order of the keys. Some keys shut out
    // others: a chest hides the bank, and "fundirSo" leaves only the melting even where goods are
    // listed. A shop without any key still buys.
    const std::pair<const char*, const char*> casos[] = {
        {R"({"items": ["A"], "buys": ["tudo"]})", "comprar vender"},
        {R"({"buys": ["tudo"]})", "vender"},
        {"{}", "vender"},
        {R"({"items": ["A"], "buys": ["recurso"], "craft": "forja", "fundir": "m", "melhoria": true, "fusao": true})",
         "comprar vender craft melhoria fundir fusao"},
        {R"({"craft": "forja"})", "craft"},
        {R"({"bank": true, "bau": true})", "bau"},
        {R"({"bank": true, "bencao": true})", "banco bencao"},
        {R"({"heal": true, "bencao": true})", "curar bencao"},
        {R"({"gemas": true, "lapidar": true})", "lapidar gemas engastar retirargema"},
        {R"({"gemas": true})", "gemas engastar retirargema"},
        {R"({"gemas": true, "lapidar": true, "items": ["A"]})",
         "comprar vender lapidar gemas engastar retirargema"},
        {R"({"encantamentos": true, "encantar": true})", "encantar encantamentos aplicarenc removerenc"},
        {R"({"montaria": true, "items": ["A"]})", "comprar montaria"},
        {R"({"reparoNaval": true, "craft": "e", "items": ["A"]})", "comprar reparo craft"},
        {R"({"fundir": "m", "fundirSo": true, "items": ["A"]})", "fundir"},
        {R"({"teleporte": true})", "teleporte"}};
    for (const auto& [loja, quais] : casos) EXPECT_EQ(abas(loja), quais) << loja;

    // Works on a copy, which becomes the table in use only when it is handed back.
    const Valor game = dados().obter("game").clonar();
    game.por("vendaEmTodosNpcs", dic({{"ativo", true}}));
    dados().trocar("game", game);
    // With the setting on, people who buy nothing themselves get the selling tab too, after their
    // own.
    EXPECT_EQ(abas(R"({"guildaMestre": true, "name": "Mestre"})"), "funcao vender");
    EXPECT_EQ(abas(R"({"heal": true})"), "curar vender");
}

TEST_F(Itens, ACardTellsWhatAThingIsWorthToThisHero) {
    // Five levels at 0.005 each give 2.5%. The attack shows 4 × 1.025 = 4.1 and the bonus of the
    // class 5% × 1.025 = 5.125%, cut to 5,1%. The price is 6 × 2 for a rare piece, 12, and one of
    // two sockets is filled.
    const Valor meta = j(R"({"rarity": "Raro", "mel": 5, "gemas": ["R", null],
        "attrs": [{"k": "crit", "v": 0.02, "t": "Raro"}, {"k": "classe", "c": "frenesi", "v": 0.05, "conj": true, "t": "Raro"}]})");
    cartao_item(*hud.janelas, "FACA", meta, {300, 300}, {{"Equipar", [] {}}});
    quadro(3);
    for (const char* linha : {"Faca +5", "+4,1", "Dano Físico", "Acerto Crítico (Raro)", "+5,1%", "Frenesi",
                              "12", "Melhoria +5: +2,5% nos atributos · 1/2 runas", "Equipar"})
        EXPECT_TRUE(robo.achar(linha)) << linha;

    // The card compares with the piece worn in the same slot: attack 9 against 4 for the plain
    // knife, so 5 more.
    cartao_item(*hud.janelas, "ESPADA", {}, {300, 300});
    quadro(3);
    for (const char* linha : {"No lugar de Faca:", "▲ 5", "Poder de Ataque"})
        EXPECT_TRUE(robo.achar(linha)) << linha;
    // The sword asks for level 3, so one level less turns the comparison into a refusal.
    estado().character.por("level", 2);
    cartao_item(*hud.janelas, "ESPADA", {}, {300, 300});
    quadro(3);
    EXPECT_TRUE(robo.achar("Você não pode vestir: precisa do nível 3."));

    cartao_item(*hud.janelas, "ITM_MAT_X", {}, {300, 300});
    quadro(3);
    // Two monsters of the same name, at levels 5 and 9, become one entry with a range.
    EXPECT_TRUE(robo.achar("Cai de: Rato (Nv 5–9)"));
    EXPECT_TRUE(robo.achar("Usado para fazer: Lança (Nv 5)"));
    const char* vender = "Ainda não entra em nenhuma receita: venda no comerciante.";
    cartao_item(*hud.janelas, "ITM_MAT_RESTO", {}, {300, 300});
    quadro(3);
    EXPECT_TRUE(robo.achar(vender));
    // No recipe uses this stone either, but the table of upgrades names it. That is reason enough
    // not to advise selling it.
    cartao_item(*hud.janelas, "ITM_MAT_AFIA", {}, {300, 300});
    quadro(3);
    EXPECT_TRUE(robo.achar("À venda: Feira"));
    EXPECT_FALSE(robo.achar(vender)) << "smiths need it";
    cartao_item(*hud.janelas, "TERRA", {}, {300, 300});
    quadro(3);
    // The phases are added up by material: 2 + 3 = 5 of iron and 1 stone.
    EXPECT_TRUE(robo.achar("Para construir: 5× Ferro, 1× Pedra")) << "before it is paid for";
    // The card from before is closed first; otherwise it would still be open and hide that an
    // unknown id opens none.
    hud.popups->fechar("cartao");
    cartao_item(*hud.janelas, "nada", {}, {300, 300});
    EXPECT_FALSE(hud.popups->aberto("cartao"));
}

TEST_F(Itens, BubblesTakeWhatBelongsInThem) {
    const Valor& ch = estado().character;
    // Soup is no potion, so the bubble refuses it and nothing is stored.
    por_na_bolinha(jogo, "hp", "SOPA");
    EXPECT_TRUE(ch["atalhoPot"].nulo());
    por_na_bolinha(jogo, "hp", "POCAO");
    por_na_bolinha(jogo, "mana", "");
    EXPECT_EQ(ch["atalhoPot"], j(R"({"hp": "POCAO", "mana": false})"));
    // The explicit type picks the food bubbles, which go by number; a bare 0 could also be read as
    // a null pointer. Putting the same soup in the second bubble takes it out of the first, so a
    // food is never in two.
    por_na_bolinha(jogo, size_t{0}, "SOPA");
    por_na_bolinha(jogo, size_t{1}, "SOPA");
    EXPECT_EQ(ch["atalhoComida"], j(R"([null, "SOPA"])"));
    // The reverse of the first check: a potion does not enter a food bubble, which stays empty.
    por_na_bolinha(jogo, size_t{0}, "POCAO");
    EXPECT_TRUE(ch["atalhoComida"][0].nulo());
}

TEST_F(Itens, APressInTheBagShowsWhatCanBeDone) {
    hud.janelas->abrir("inventory");
    quadro(3);
    EXPECT_TRUE(robo.achar("100 ouro"));
    robo.apertar("Poção");
    quadro(3);
    for (const char* acao : {"Usar", "Pôr na bolinha Q", "Pôr na bolinha E", "Separar", "Jogar fora"})
        EXPECT_TRUE(robo.achar(acao)) << acao;
    // The first press chooses the action and the second confirms the suggested amount, which is
    // half rounded down. Of 7 potions 3 go to the first empty place and 4 remain. The frames
    // between let the question appear.
    robo.apertar("Separar");
    quadro(3);
    robo.apertar("Separar");
    quadro(3);
    EXPECT_EQ(estado().character["inventory"][1]["qty"].real(), 4);
    EXPECT_EQ(estado().character["inventory"][2], j(R"({"id": "POCAO", "qty": 3})"));
}

TEST_F(Itens, AWorkshopSeesHisGearAndSaysWhatIsMissing) {
    // What is worn comes before what is carried, and the empty places of the bag give no entry.
    // The reference tells slot and index apart: "eq:arma" is worn, "inv:0" is the first place in
    // the bag.
    const auto pecas = pecas_do_heroi([](const Valor& it) { return it["id"].vista() != "POCAO"; });
    ASSERT_EQ(pecas.size(), 2U);
    EXPECT_EQ(pecas[0].ref + " " + pecas[0].onde, "eq:arma Arma principal");
    EXPECT_EQ(pecas[1].ref + " " + pecas[1].onde, "inv:0 mochila");

    abrir_loja(*hud.janelas, "feira");
    quadro(3);
    const Bancada b = bancada(*hud.janelas->aberta("shop")->corpo);
    // Each entry is a material, the amount needed and the amount there is. Potions suffice with 7
    // for 5, iron is short with 1 for 3, so only iron is named.
    const std::string falta = materiais(b.detalhe, *hud.janelas, {{"POCAO", 5, 7}, {"ITM_MAT_X", 3, 1}});
    EXPECT_EQ(falta, "Falta Ferro");
    int feitas = 0;
    // A shortage takes the place of the label and the button does nothing when pressed. With no
    // shortage the label stays and the action runs, so the two presses below make one piece.
    fazer_no_pe(*hud.janelas, "Forjar", falta, [&] { ++feitas; });
    fazer_no_pe(*hud.janelas, "Cozinhar", "", [&] { ++feitas; });
    quadro(3);
    robo.apertar("Falta Ferro");
    robo.apertar("Cozinhar");
    EXPECT_EQ(feitas, 1);
}

TEST_F(Itens, ACounterAsksWhatOneCanPay) {
    abrir_loja(*hud.janelas, "feira");
    quadro(3);
    EXPECT_TRUE(robo.achar("Comprar 1× · 30 ouro"));
    // With 100 in hand and a price of 30 the most is 3, for 90. Selling counts the stack instead:
    // 7 × 3 = 21, and 7 × 5 = 35 once the price has changed.
    robo.apertar("Máx");
    quadro(2);
    EXPECT_TRUE(robo.achar("Comprar 3× · 90 ouro"));
    robo.apertar("Vender");
    quadro(3);
    EXPECT_TRUE(robo.achar("Vender todos · 21 ouro"));

    // New prices are there at once.
    const Valor items = dados().obter("items").clonar();
    items["items"]["POCAO"].por("sell", 5);
    dados().trocar("items", items);
    // The open window still shows the old price; this makes it build itself again from the new
    // table.
    hud.janelas->atualizar_todas();
    quadro(3);
    EXPECT_TRUE(robo.achar("Vender todos · 35 ouro"));
}
