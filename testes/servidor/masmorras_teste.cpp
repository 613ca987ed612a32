// Dungeons as honest players and changed games meet them: the door, the way back, and light that counts.
#include <gmock/gmock.h>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/masmorras/regras_masmorras.h"
#include "motor/valores/json.h"
#include "servidor/ficha/em_luta.h"
#include "servidor/jogo/chefes/chefe_diretor.h"
#include "servidor/jogo/masmorras/escuridao_servidor.h"
#include "servidor/jogo/masmorras/masmorras_servidor.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/mundo/posicao_salva.h"
#include "servidor/mundo/presenca.h"
#include "testes/casa/elenco.h"

namespace {

constexpr const char* ESCURIDAO = "masm:escuridao";

// Lia is the one player here, and the tests put her where they need her by writing her state on
// the server. What a changed game may claim goes through her connection instead.
class MasmorrasTeste : public Elenco {
  protected:
    // The tables are replaced before abrir(), so the server starts with them. The rotation names
    // toca and escuridao but not gruta, which is why gruta counts as closed until a test summons
    // it.
    void SetUp() override {
        dados().trocar("masmorras", json_ou_nulo(R"({"geral": {"abertaMin": 100000000, "fechadaMin": 0,
            "rotacao": ["toca", "escuridao"], "umaPorVez": false}, "masmorras": {
            "toca": {"nome": "Toca", "regioes": [""], "solid": ["....."], "portao": {"casas": [[4, 0]]},
                "monstros": [{"regiao": "VALE", "nome": "Rato", "x": 16, "y": 16},
                             {"regiao": "VALE", "nome": "Rato", "x": 48, "y": 16}]}, "gruta": {"nome": "Gruta", "regioes": [""]},
            "escuridao": {"nome": "Escuridão", "chefe": "morvath", "chefePos": {"x": 3200, "y": 320},
                "arena": {"x0": 0, "y0": 0, "x1": 6400, "y1": 640}, "escuridao": {"bossPorDia": 2, "sempreAberta": true,
                    "fome": {"curaPorSeg": 0.1}, "fogueira": {"x": 320, "y": 320, "raio": 160}, "vendedor": {"x": 320, "y": 320},
                    "fragmento": "ITM_ERVA_v01", "loja": [{"item": "ITM_ESPADA_v01", "preco": 3},
                                                          {"item": "ITM_SUMIU_v01"}]}}}})"));
        dados().trocar("bosses", json_ou_nulo(R"({"chefes": {"morvath": {"nome": "Morvath", "vida": 100,
            "ataque": 1, "habilidades": []}}})"));
        dados().trocar(
            "world",
            json_ou_nulo(R"({"widthTiles": 128, "net": {"start": [1, 2], "towns": {"porto": [10, 20]}},
            "regions": {"": {"tileX": 0, "tileY": 0, "widthTiles": 128, "heightTiles": 32}}})"));
        dados().trocar("quests", json_ou_nulo(R"({"quests": [
            {"id": "m1", "masmorraMissao": {"id": "toca", "nivel": 3, "ponto": [100, 8]}}]})"));
        abrir();
        // An ASSERT that fails inside a helper ends only that helper; this wrapper ends SetUp too.
        ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    }
    // Sets the last place in the open world, in pixels, and not where she stands now. The door
    // check and the choice of the town to wake in both go by it.
    void esteve(double x, double y) { conexao(lia)->estado<PosicaoSalva>().mundo = {x, y}; }
    // Null means that she may enter; otherwise it is the reason for the refusal.
    const char* barrado(const std::string& mapa) { return servidor->masmorras->barrado(conexao(lia), mapa); }
    Posicao& pos() { return *conexao(lia)->estado<Presenca>().pos; }
    // In the dark dungeon, in pixels from its corner.
    void no_escuro(double x, double y) {
        const auto [ox, oy] = RegrasMasmorras::origem("escuridao");
        pos().mapa = ESCURIDAO, pos().x = ox + x, pos().y = oy + y;
        servidor->mundo->tick();  // who is near whom
    }
    Heroi lia;
};

}  // namespace

TEST_F(MasmorrasTeste, WhoEntersStoodAtTheDoor) {
    using testing::StrEq;
    const auto porta = RegrasMasmorras::porta(*servidor->mapa, "toca");
    ASSERT_TRUE(porta);
    // Nine tiles away is too far and seven is near enough, so the limit lies between them.
    esteve(porta->x + 9 * TILE, porta->y);
    EXPECT_THAT(barrado("masm:toca"), StrEq("longe da porta"));
    esteve(porta->x + 7 * TILE, porta->y);
    EXPECT_EQ(barrado("masm:toca"), nullptr);

    // She stays seven tiles from the door, where she was just let in, so each refusal comes from
    // the one thing changed. The changes reach the character itself, and each is taken back before
    // the next.
    const Valor ela = conexao(lia)->ch;
    ela.por("vehicle", "burro");
    EXPECT_THAT(barrado("masm:toca"), StrEq("montado"));
    ela.por("vehicle", Valor());
    const Valor bolsa = ela["inventory"];
    ela.por("inventory", lista({dic({{"id", "ITM_PACOTE_v01"}, {"qty", 1}})}));
    EXPECT_THAT(barrado("masm:toca"), StrEq("com um pacote"));
    ela.por("inventory", bolsa);

    // One that is closed has an extra door.
    EXPECT_THAT(barrado("masm:gruta"), StrEq("com a entrada fechada"));
    // The extra door is given as a tile, and the real one is looked up near it, so the test need
    // not know where it was put.
    servidor->masmorras->masm_invocar("gruta", 1);
    const Valor extra = servidor->masmorras->masm_extras_lista()[0];
    const auto dela = RegrasMasmorras::porta_perto(*servidor->mapa, static_cast<int>(extra["tx"].inteiro()),
                                                   static_cast<int>(extra["ty"].inteiro()));
    ASSERT_TRUE(dela);
    esteve(dela->x, dela->y + 9 * TILE);
    EXPECT_THAT(barrado("masm:gruta"), StrEq("longe da porta"));
    esteve(dela->x, dela->y);
    EXPECT_EQ(barrado("masm:gruta"), nullptr);

    // A quest has its own copy of the dungeon, named with the player's id. Its door is the quest's
    // point at tile (100, 8), not the gate of toca: fifty tiles off she is refused even with the
    // quest accepted.
    const std::string minha = "masm:toca_q" + std::to_string(lia.id);
    esteve(100 * TILE, 8 * TILE);
    EXPECT_THAT(barrado(minha), StrEq("sem a missão"));
    conexao(lia)->ch.por("missoesSrv", json_ou_nulo(R"({"aceitas": {"m1": 1}})"));
    EXPECT_EQ(barrado(minha), nullptr);
    esteve(50 * TILE, 8 * TILE);
    EXPECT_THAT(barrado(minha), StrEq("longe da porta"));
}

TEST_F(MasmorrasTeste, TheGateOpensWhenNobodyIsLeft) {
    dados().trocar("regions", json_ou_nulo(R"({"regions": [{"id": "VALE", "monsters": [
        {"name": "Rato", "level": 1, "hp": 5, "atq": 1}]}]})"));
    pos().mapa = "masm:toca";
    // Held through both deaths, so that the last line asks the same room that was closed at the
    // start.
    const SalaRef sala = servidor->monstros->sala("masm:toca");
    EXPECT_TRUE(sala->fechada());
    // One rat of the two is left after the first death, none after the second. The list is read
    // anew each round and the dead are skipped, so the second round finds the other rat.
    for (const int faltam : {1, 0}) {
        const auto todos = servidor->monstros->todos();
        const auto rato =
            std::ranges::find_if(todos, [](const MobRef& m) { return !m->morto && m->casa == "masm:toca"; });
        ASSERT_NE(rato, todos.end());
        servidor->monstros->morreu(*rato, conexao(lia));
        const Valor dito = lia.ouvir("masm:portao");
        // With -1 as the fallback, a message without the count cannot pass for "none left".
        EXPECT_EQ(dito["vivos"].inteiro(-1), faltam);
        EXPECT_EQ(dito["aberto"].logico(), faltam == 0);
    }
    EXPECT_FALSE(sala->fechada());
}

TEST_F(MasmorrasTeste, AFightOutlastsTheChangeOfTheCycle) {
    pos().mapa = "masm:toca";
    const SalaRef sala = servidor->monstros->sala("masm:toca");
    // A whole cycle goes by, which would put a new room in place of this one. The blow is struck
    // after the jump, so the fight is fresh by the new time and the old room stays until it is
    // won.
    JS::desloc += RegrasMasmorras::ciclo_ms();
    em_luta::bateu(conexao(lia));
    EXPECT_EQ(servidor->monstros->sala("masm:toca"), sala);
    em_luta::venceu(conexao(lia));
    EXPECT_NE(servidor->monstros->sala("masm:toca"), sala) << "who only stands there holds up nothing";
}

// She wakes at tile 10, which is the town porto and not the start at tile 1. Her place inside the
// dungeon does not decide it.
TEST_F(MasmorrasTeste, WhoFallsInADungeonWakesInTheTownNearItsDoor) {
    no_escuro(320, 320);
    esteve(100 * TILE, 8 * TILE);
    const auto cx = conexao(lia);
    servidor->vida->morrer(cx, "Morvath");
    JS::desloc += 3000;
    lia.pedir("ping");
    ASSERT_FALSE(servidor->vida->pedir_renascer(cx, {}).tem("erro"));
    EXPECT_EQ(pos().mapa, "mundo");
    EXPECT_EQ(pos().x, 10 * TILE);
}

TEST_F(MasmorrasTeste, InTheDarkOnlyLightCounts) {
    // The first product is the start of day 30000 in milliseconds, and eight hours are added. A
    // round's number divided by 100 gives that day back, as the check below shows.
    JS::desloc =
        86400000.0 * 30000 + 8 * 3600e3 - JS::agora();  // at eight, with the first of two rounds begun or not
    no_escuro(320, 320);
    esperar(servidor->adiantar(12 * 3600e3));
    passar(0.3);
    auto& escuro = *servidor->escuridao;
    const int64_t rodada = escuro.rodada();
    ASSERT_EQ(rodada / 100, 30000);
    ASSERT_TRUE(servidor->diretor->encontro(ESCURIDAO));
    // The boss's place is 2880 pixels from the fire, whose radius is 160.
    EXPECT_TRUE(escuro.apagado(nullptr)) << "it is far from the fire";
    // At 170 pixels Lia's own light falls short of the boss, while a torch covers the distance;
    // that is why this number was enough to tell the two apart.
    no_escuro(3200 - 170, 320);
    EXPECT_TRUE(escuro.apagado(nullptr));
    conexao(lia)->ch.por("buffsServidor", lista({dic({{"perg", "tocha"}, {"until", JS::agora() + 60000}})}));
    EXPECT_FALSE(escuro.apagado(nullptr)) << "a torch reaches farther";
    const auto luta = servidor->diretor->encontro(ESCURIDAO)->luta;
    ASSERT_TRUE(luta);
    passar(1.2);  // it wakes
    ASSERT_TRUE(servidor->diretor->encontro(ESCURIDAO)->acordado);
    // Half of its life leaves room to rise, so healing would show. In the light the number must
    // stay exactly the same.
    luta->hp = luta->max / 2;
    passar(1.2);
    EXPECT_EQ(luta->hp, luta->max / 2);
    // The eclipse lasts five seconds, and the one spot given lies 400 pixels above Lia. Her torch
    // still burns but no longer counts, so the next 1.2 seconds heal the boss.
    escuro.iniciar_eclipse(JS::agora(), JS::agora() + 5000, {{pos().x, pos().y - 400}}, 32);
    EXPECT_TRUE(escuro.apagado(nullptr)) << "only sparks are left";
    passar(1.2);
    EXPECT_GT(luta->hp, luta->max / 2) << "the dark heals it";

    // A dead boss leaves no round running, which is told as 0. The message names the next start as
    // a time on the same clock, so the present is subtracted to get the wait, and one second more
    // goes past it.
    escuro.marcar_morto(rodada);
    EXPECT_EQ(escuro.rodada(), 0);
    esperar(servidor->adiantar(1500));
    const Valor dito = lia.ouvir("esc:boss");
    EXPECT_FALSE(dito["ativo"].logico());
    esperar(servidor->adiantar(dito["proximo"].real() - JS::agora() + 1000));
    EXPECT_GT(escuro.rodada(), rodada);
}

TEST_F(MasmorrasTeste, GhornSellsForFragments) {
    // Gives the refusal, or the name of what was bought, so that both kinds of answer fit in one
    // table.
    const auto comprar = [&](const char* json) {
        const Valor r = lia.pedir("escuridao:comprar", json_ou_nulo(json));
        return r.tem("erro") ? r["erro"].texto() : r["nome"].texto();
    };
    const auto dar = [&](double qtd) {
        RegrasItens::por(conexao(lia)->ch["inventory"], "ITM_ERVA_v01", qtd);
    };
    EXPECT_EQ(comprar(R"({"i": 0})"), "Ghorn só atende dentro da Masmorra da Escuridão.");
    no_escuro(320 + 5 * TILE, 320);
    EXPECT_EQ(comprar(R"({"i": 0})"), "Chegue mais perto de Ghorn.");
    no_escuro(320, 320);
    dar(5);
    // The shop has two entries, so 2 and -1 are outside it, and an item's name does not replace
    // the index. One sword costs 3: two would need 6 of her 5 fragments, and the last request buys
    // one. The 2 left over show that the refusals before it took nothing.
    for (const auto& [pedido, resposta] :
         {std::pair(R"({"i": 2})", "Ghorn não vende isso."),
          {R"({"i": -1})", "Ghorn não vende isso."},
          {R"({"item": "ITM_ERVA_v01"})", "Ghorn não vende isso."},
          {R"({"i": 1})", "Ghorn está sem esse item agora."},
          {R"({"i": 0, "qtd": 1.5})", "Quantidade inválida."},
          {R"({"i": 0, "qtd": -1})", "Quantidade inválida."},
          {R"({"i": 0, "qtd": "x"})", "Quantidade inválida."},
          {R"({"i": 0, "qtd": 2})", "Faltam Fragmentos de Lycan (precisa de 6, você tem 5)."},
          {R"({"i": 0})", "Espada"}})
        EXPECT_EQ(comprar(pedido), resposta) << pedido;
    const Valor bolsa = conexao(lia)->ch["inventory"];
    EXPECT_EQ(RegrasItens::contar(bolsa, "ITM_ERVA_v01"), 2);
    EXPECT_EQ(RegrasItens::contar(bolsa, "ITM_ESPADA_v01"), 1);
}

TEST_F(MasmorrasTeste, AChangedGameDoesNotReportItselfInside) {
    const auto [ox, oy] = RegrasMasmorras::origem("toca");
    const auto porta = RegrasMasmorras::porta(*servidor->mapa, "toca");
    ASSERT_TRUE(porta);
    // The report has no answer of its own. The ping sent after it on the same connection is waited
    // for, so the position is read once the report has been handled.
    const auto dizer = [&](const Valor& mapa) {
        lia.rede.mandar("pos", dic({{"mapa", mapa}, {"x", ox + 16}, {"y", oy + 16}}));
        lia.pedir("ping");
        return pos().mapa;
    };
    esteve(porta->x + 20 * TILE, porta->y);
    // Twenty tiles from the door she claims a real dungeon, a quest's copy, an empty name, an
    // unknown one and values that are not text. The coordinates are those of toca each time.
    for (const Valor& mapa : {Valor("masm:toca"), Valor("masm:toca_q1"), Valor("masm:"), Valor("masm:nada"),
                              lista({"masm:toca"}), Valor(7)})
        EXPECT_FALSE(dizer(mapa).starts_with("masm:")) << mapa.texto();
    esteve(porta->x, porta->y);
    // The same report is taken once she stood at the door, so it was her place that had it refused
    // above.
    EXPECT_EQ(dizer("masm:toca"), "masm:toca");
}
