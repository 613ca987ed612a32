// Talking to people: what they say, when their shop opens, what one may answer.
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/interacao/dialogo_npc.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "cliente/jogo/net_jogo.h"
#include "motor/valores/json.h"
#include "testes/hud/na_hud.h"

namespace {

// Tables just large enough for two people: `bento` has a shop and gets his name from `characters`
// by his `cid`, while `rui` has no shop, brings his own name and stands in a region that is not in
// the table.
struct Conversa : NaHud {
    Conversa() {
        jogo.net = &jogo.criar<NetJogo>(jogo);
        jogo.missoes = &jogo.criar<MissoesCliente>(jogo);
        dados().trocar("quests", dic());
        dados().trocar("characters", *ler_json(R"({"characters": {"BENTO": {"name": "Bento"}}})"));
        dados().trocar("regions", *ler_json(R"({"regions": [{"id": "R1", "name": "Baía"}]})"));
        // The three shops differ in `buys`: `ferreiro` has an empty list, `eventos` has none at
        // all, and `mercado` takes everything.
        dados().trocar(
            "items", *ler_json(R"({"shops": {"ferreiro": {"name": "Ferreiro", "items": ["PREGO"], "buys": []},
            "eventos": {"name": "Eventos", "eventos": true},
            "mercado": {"name": "Venda", "buys": ["tudo"]}}})"));
        // Whoever has no shop sells through `mercado`. `ferreiro` is listed in `fora`, so no
        // selling is offered at his talk.
        dados().trocar("game", *ler_json(R"({"vendaEmTodosNpcs": {"ativo": true, "lojaSemLoja": "mercado",
            "fora": ["ferreiro"]}})"));
        // `{nome}` stands twice in one line to show that each occurrence is filled in, not just
        // the first.
        dados().trocar(
            "dialogues",
            *ler_json(R"({"generic": ["Olá."], "shops": {"eventos": ["Hoje tem."], "ferreiro":
            ["{nome}, aqui em {regiao} só {nome} compra.", "Aço ou nada."]}})"));
        estado().character = dic({{"name", "Lia"}});
    }
    const ConversaNpc bento{.cid = "BENTO", .quest = "", .loja = "ferreiro", .nome = "", .regiao = "R1"};
    const ConversaNpc rui{.cid = "RUI", .quest = "", .loja = "", .nome = "Rui", .regiao = "R9"};
    const Balcao& balcao() { return hud.janelas->estado<Balcao>(); }
};

}  // namespace

// The first talk goes through both lines and, after the last, starts over. Saying goodbye opens no
// shop. The second time `falar` skips the talk and goes straight to the shop, unless `forcar` asks
// for the talk again.
TEST_F(Conversa, AKeeperIsHeardOnceAndThenOpensHisShop) {
    hud.conversa->falar(bento);
    quadro(2);
    EXPECT_TRUE(robo.achar("Lia, aqui em Baía só Lia compra."));
    EXPECT_FALSE(robo.achar("VENDER")) << "he buys nothing";
    robo.apertar("toque para continuar");
    EXPECT_TRUE(robo.achar("Aço ou nada."));
    robo.apertar("toque para continuar");
    EXPECT_TRUE(robo.achar("Lia, aqui em Baía"));
    robo.apertar("TCHAU");
    EXPECT_FALSE(hud.conversa->aberto());
    EXPECT_FALSE(hud.janelas->aberta("shop"));

    hud.conversa->falar(bento);
    EXPECT_FALSE(hud.conversa->aberto());
    EXPECT_TRUE(hud.janelas->aberta("shop"));
    EXPECT_EQ(balcao().loja, "ferreiro");

    ConversaNpc insiste = bento;
    insiste.forcar = true;
    hud.conversa->falar(insiste);
    EXPECT_TRUE(hud.conversa->aberto());
}

// `eventos` lists nothing that it buys, yet selling is offered: its keeper is not in `fora`, and
// the button opens his own counter.
TEST_F(Conversa, WhoOnlyServesOpensHisCounterAndBuysAtIt) {
    ConversaNpc otavio = rui;
    otavio.loja = "eventos";
    hud.conversa->falar(otavio);
    quadro(2);
    EXPECT_TRUE(robo.achar("Hoje tem."));
    robo.apertar("VENDER");
    quadro(2);
    EXPECT_TRUE(robo.achar("Eventos"));
}

// The counter that opens is that of `mercado`, already on the selling tab, but it bears the name
// of the person spoken to.
TEST_F(Conversa, PeopleWithoutAShopBuyWhatTheGeneralOneDoes) {
    hud.conversa->falar(rui);
    quadro(2);
    EXPECT_TRUE(robo.achar("Orvanth")) << "an unknown place";
    robo.apertar("VENDER");
    EXPECT_EQ(balcao().loja, "mercado");
    EXPECT_EQ(balcao().aba, "vender");
    EXPECT_EQ(balcao().nome, "Rui");
}

TEST_F(Conversa, AnAnswerMayOpenTheNextTalk) {
    ConversaNpc n = rui;
    n.falas = {"Aceita?"};
    // The answer opens another talk from within its own button. Closing the old talk must not take
    // the new one with it.
    n.botoes = {{"ACEITAR", [&] { hud.conversa->abrir(bento); }, true}};
    hud.conversa->abrir(n);
    quadro(2);
    robo.apertar("ACEITAR");
    EXPECT_TRUE(hud.conversa->aberto());
    EXPECT_TRUE(robo.achar("Bento"));
    // The key is spent on the talk: had it gone further, the settings would have opened as well.
    teclar(Tecla::Esc);
    EXPECT_FALSE(hud.conversa->aberto());
    EXPECT_FALSE(hud.janelas->aberta("settings"));
}

TEST_F(Conversa, WhoWalksAwayCannotAcceptFromAfar) {
    auto& eu = jogo.criar<Jogador>("");
    jogo.jogador = &eu;
    hud.conversa->falar(rui);
    // At 1.5 tiles the talk stays open and at 3 it is closed, so the limit lies somewhere between
    // them.
    for (const double tiles : {1.5, 3.0}) {
        eu.posicao = {tiles * TILE, 0};
        quadro(2);
        EXPECT_EQ(hud.conversa->aberto(), tiles < 2) << tiles;
    }
    // The fixture outlives this body, so the pointer is cleared before everything is taken down.
    jogo.jogador = nullptr;
}
