// What follows a murder: reports, trials, bribes and jail.
#include <gtest/gtest.h>

#include <array>
#include <utility>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "motor/valores/json.h"
#include "servidor/jogo/justica/justica_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/presenca.h"
#include "testes/casa/elenco.h"

namespace {

// T is the side of a tile in pixels. SEGUNDO_H is a second in hours, the unit that horas() takes.
constexpr double T = 32, SEGUNDO_H = 1 / 3600.0;

// Lia is the one who kills; the others may become her judges.
class JusticaTeste : public Elenco {
  protected:
    // The clock's offset is shared by the whole process. Left shifted, it would carry the time one
    // test skipped into the next.
    ~JusticaTeste() override { JS::desloc = 0; }
    // Two reports mark a killer, a court has two jurors, and a player may serve six times a day.
    // These settings go in before abrir() starts the server.
    void SetUp() override {
        const Valor servidor_ = dados().obter("servidor").clonar();
        servidor_.fundir(
            json_ou_nulo(R"({"pvp": {"denunciasParaMarcar": 2, "juri": {"jurados": 2, "vezesPorDia": 6}},
            "social": {"troca": {"proibidos": {"ids": ["ITM_PACOTE_v01"]}}}})"));
        dados().trocar("servidor", servidor_);
        const Valor itens = dados().obter("items").clonar();
        // A scroll made for these tests; its use, "redencao", is what pvp:redencao looks for.
        itens["items"].por("ITM_PERDAO", dic({{"name", "Perdão"}, {"use", "redencao"}, {"stack", 5}}));
        dados().trocar("items", itens);
        dados().trocar("interiors", json_ou_nulo(R"({"rooms": {"cela": {"spawn": {"x": 160, "y": 212}}}})"));
        abrir();
        for (size_t i = 0; i < GENTE; ++i) {
            // A fatal failure inside nascer() would leave just that function; the macro ends SetUp
            // too. All four then stand on the same tile, 50 by 20.
            ASSERT_NO_FATAL_FAILURE(nascer(*todos[i], NOMES[i]));
            por(*todos[i], 50);
        }
        acaso({0});  // the first who came is judge
    }

    // Writes the place straight into the server's state, in tiles, without a movement message that
    // might be refused.
    void por(const Heroi& h, double tx) {
        auto& pos = conexao(h)->estado<Presenca>().pos;
        pos->x = tx * T, pos->y = 20 * T, pos->mapa = "mundo";
    }
    Valor pk(const Heroi& h) { return conexao(h)->ch["pkSrv"]; }
    // The state of the trial as last sent to Lia. It is null once the trial is over.
    Valor j() { return lia.ouvir("juri:estado")["j"]; }
    std::string fase() { return j()["fase"].texto(); }
    void segundos(double n) { horas(n * SEGUNDO_H); }

    // Lia falls, marked; Rui is judge, Nico and Tomé are jurors, and the talk is over.
    void julgar() {
        // A dead hero cannot fall again, so a test that calls this repeatedly first needs her
        // alive.
        servidor->vida->renascer(conexao(lia), true);  // from the last time
        // The order matters: with the draw fixed at 0, the first in the queue becomes judge, and
        // the other two jurors.
        for (Heroi* h : {&rui, &nico, &tome}) h->pedir("juri:cadastrar");
        // The mark is what turns her death into a trial. A conviction wipes it, so it is set anew
        // each time.
        conexao(lia)->sinais().por("pkSrv", dic({{"marcado", true}, {"denuncias", 2}}));
        servidor->vida->morrer(conexao(lia), "um rato");
        for (Heroi* h : {&rui, &nico, &tome}) {
            // The answer must name the invitation that this hero received.
            const Valor sim = dic({{"id", h->ouvir("juri:convite")["id"]}, {"aceitar", true}});
            ASSERT_TRUE(h->pedir("juri:responder", sim)["ok"].logico());
        }
        ASSERT_EQ(fase(), "conversa");
        // The talk lasts four minutes; one second more opens the vote.
        segundos(241);
    }
    // The replies are not looked at, so a vote from somebody absent simply does not count.
    void votar(bool a, bool b) {
        nico.pedir("juri:votar", dic({{"culpado", a}}));
        tome.pedir("juri:votar", dic({{"culpado", b}}));
    }

    static constexpr size_t GENTE = 4;
    static constexpr const char* NOMES[GENTE] = {"Lia", "Rui", "Nico", "Tomé"};
    Heroi lia, rui, nico, tome;
    std::array<Heroi*, GENTE> todos{&lia, &rui, &nico, &tome};
};

}  // namespace

TEST_F(JusticaTeste, BloodIsReportedOnceByEachWhoStandsThere) {
    const auto denunciar = [](Heroi& h, int poca) { return h.pedir("pvp:denunciar", dic({{"poca", poca}})); };
    // The victim comes first, then the killer. These become pools 1 and 2, and the flag turns the
    // second into "destrocos".
    servidor->justica->poca(conexao(rui), conexao(lia));
    servidor->justica->poca(conexao(tome), conexao(lia), true);
    EXPECT_TRUE(lia.ouvir("pvp:pocas")["l"][0]["meu"].logico());
    // The key is left out for everybody but the killer.
    EXPECT_FALSE(rui.ouvir("pvp:pocas")["l"][0].tem("meu"));
    EXPECT_EQ(rui.aviso("pvp:pocas")["l"][1]["tipo"].vista(), "destrocos");

    EXPECT_EQ(denunciar(lia, 1)["erro"].vista(), "Você não pode denunciar a si mesmo.");
    // Four tiles from the pool is too far; three, just below, is near enough.
    por(rui, 54);
    EXPECT_EQ(denunciar(rui, 1)["erro"].vista(), "Chegue perto da poça para denunciar.");
    por(rui, 53);
    EXPECT_EQ(denunciar(rui, 1)["denuncias"].inteiro(), 1);
    EXPECT_EQ(denunciar(rui, 1)["erro"].vista(), "Você já denunciou esta morte.");
    // Reports add up for each killer over all her pools: one from pool 1 and one from pool 2 reach
    // the two that mark her.
    EXPECT_TRUE(denunciar(rui, 2)["marcado"].logico()) << "the second report of this killer";
    EXPECT_TRUE(lia.ouvir("pvp:pk").tem("aviso"));
    // The answer says whether this very report marked her. It still counts, which makes three
    // further down.
    EXPECT_FALSE(denunciar(nico, 1)["marcado"].logico()) << "she is marked already";
    // Tomé is lent Nico's account for one request, to show that a death is reported once per
    // account and not once per hero.
    const auto de_tome = std::exchange(conexao(tome)->conta, conexao(nico)->conta);
    EXPECT_EQ(denunciar(tome, 1)["erro"].vista(), "Você já denunciou esta morte.") << "another hero of Nico's";
    conexao(tome)->conta = de_tome;
    EXPECT_EQ(pk(lia)["denuncias"].inteiro(), 3);
    // After half an hour the pool is dry. Tomé, on his own account again, has not reported it yet,
    // so its age is the one reason left to refuse him.
    segundos(30 * 60);
    EXPECT_EQ(denunciar(tome, 1)["erro"].vista(), "Essa poça já secou.");
    EXPECT_TRUE(rui.pedir("pvp:pocas")["l"].vazio());
}

TEST_F(JusticaTeste, AScrollForgivesMurdersAndNothingElse) {
    const auto ler = [&](const char* qual) { return lia.pedir("pvp:redencao", dic({{"id", qual}})); };
    const auto cx = conexao(lia);
    EXPECT_EQ(ler("ITM_ERVA_v01")["erro"].vista(), "Isso não é Pergaminho de Redenção.");
    // The count of deaths is checked before the bag: he owns no scroll either, but hears about the
    // count.
    EXPECT_EQ(ler("ITM_PERDAO")["erro"].vista(), "Sua contagem de PK já está zerada.");
    cx->sinais().por("pkSrv", dic({{"mortes", 13}, {"pecado", 50}, {"marcado", true}}));
    // Now there is something to forgive, and the missing scroll is noticed.
    EXPECT_EQ(ler("ITM_PERDAO")["erro"].vista(), "A mochila mudou: tente de novo.");
    RegrasItens::por(cx->sinais()["inventory"], "ITM_PERDAO", 2);
    // One scroll takes off ten deaths, 13 to 3; the next stops at 0 instead of going below.
    EXPECT_EQ(ler("ITM_PERDAO")["pk"]["mortes"].inteiro(), 3);
    EXPECT_EQ(ler("ITM_PERDAO")["pk"]["mortes"].inteiro(), 0);
    // Sin and mark stay as they were.
    EXPECT_EQ(pk(lia)["pecado"].inteiro(), 50);
    EXPECT_TRUE(pk(lia)["marcado"].logico());
}

TEST_F(JusticaTeste, TheQueueIsCalledInItsOrderAndWhoRefusesLeavesIt) {
    for (Heroi* h : {&tome, &nico, &rui}) h->pedir("juri:cadastrar");
    // Enlisting twice neither moves him to the end nor gives him a second place.
    EXPECT_EQ(tome.pedir("juri:cadastrar")["posicao"].inteiro(), 1) << "he keeps his first place";
    const auto responder = [](Heroi& h, bool sim) {
        return h.pedir("juri:responder", dic({{"id", h.ouvir("juri:convite")["id"]}, {"aceitar", sim}}));
    };
    conexao(lia)->sinais().por("pkSrv", dic({{"marcado", true}}));
    servidor->vida->morrer(conexao(lia), "um rato");
    EXPECT_TRUE(lia.pedir("jogador:morri")["julgamento"].logico());
    EXPECT_FALSE(lia.ouvir("juri:reu").nulo());
    // Lia was never invited, so the id she sends belongs to no open invitation.
    EXPECT_EQ(responder(lia, true)["erro"].vista(), "Convite vencido.");
    EXPECT_TRUE(responder(tome, false)["saiuDaFila"].logico());
    // Position 0 means that he is not in the queue.
    EXPECT_EQ(tome.pedir("juri:fila")["posicao"].inteiro(), 0);
    EXPECT_TRUE(responder(nico, true)["ok"].logico());
    // An invitation lasts a minute. Silence costs Rui his place as a refusal would, and the queue
    // is empty afterwards.
    segundos(61);  // Rui says nothing
    EXPECT_TRUE(rui.ouvir("juri:convite")["fim"].logico());
    EXPECT_EQ(rui.pedir("juri:fila")["total"].inteiro(), 0);
    // Tomé was first but refused, so the next in order is judge, here without a single juror.
    EXPECT_EQ(j()["juiz"].vista(), "Nico");
    // First the talk runs out, then the vote. Zero against zero is a tie, which leaves the verdict
    // to the judge.
    segundos(241), segundos(61);
    EXPECT_TRUE(j()["empate"].logico()) << "nobody against nobody";
}

TEST_F(JusticaTeste, WithoutAJuryTheJailerDecides) {
    conexao(lia)->sinais().por("pkSrv", dic({{"marcado", true}}));
    servidor->vida->morrer(conexao(lia), "um rato");
    // Nobody is enlisted. When the minute for gathering a court ends, she gets 30 minutes without
    // one, and the mark is cleared.
    segundos(61);
    EXPECT_EQ(lia.ouvir("juri:estado")["fimJulgamento"]["pena"].inteiro(), 30);
    EXPECT_FALSE(pk(lia)["marcado"].logico());
    const Valor l = linha("SELECT * FROM julgamentos");
    // Such a verdict is stored too, with no judge and an empty list of jurors.
    EXPECT_TRUE(l["juizId"].nulo());
    EXPECT_EQ(l["jurados"].vista(), "[]");
    EXPECT_EQ(lia.pedir("juri:cadastrar")["erro"].vista(), "Preso não pode ser jurado.");
}

// Two jurors vote; the judge says something, or lets his time run out.
TEST_F(JusticaTeste, VotesAndJudgeMakeTheVerdict) {
    struct Caso {
        bool a, b;
        Valor decide;  // null: silence
        bool culpado;
        int pena;
    };
    // Two guilty votes settle the guilt, so the judge's "no" in the first row is ignored and his
    // term kept; his silence means 30 minutes. With one vote each he decides, and silence acquits.
    // Two votes for innocence end the trial at once.
    const Caso CASOS[] = {
        {true, true, dic({{"culpado", false}, {"pena", 120}}), true, 120},  // he has but the term to choose
        {true, true, {}, true, 30},
        {true, false, dic({{"culpado", true}, {"pena", 60}}), true, 60},
        {true, false, dic({{"culpado", false}}), false, 0},
        {true, false, {}, false, 0},
        {false, false, {}, false, 0},
    };
    for (const Caso& c : CASOS) {
        SCOPED_TRACE(::testing::Message() << c.a << c.b << " " << escrever_json(c.decide));
        // Undoes the previous row's sentence; a prisoner could not be tried again, and an
        // acquittal must leave 0 here.
        conexao(lia)->sinais().por("jailedUntil", 0);
        // Each row comes from another address. One house is paid for four trials an hour, so with
        // a shared address rows five and six would bring no pay.
        for (const Heroi* h : todos) conexao(*h)->ip = "10.0.0." + std::to_string(&c - CASOS);
        ASSERT_NO_FATAL_FAILURE(julgar());
        const double juiz = ouro(rui), jurado = ouro(tome);
        EXPECT_EQ(rui.pedir("juri:votar")["erro"].vista(), "Só os jurados votam.");
        EXPECT_EQ(rui.pedir("juri:decidir")["erro"].vista(), "Não é hora de decidir.");
        votar(c.a, c.b);
        // Without a guilty vote the trial is over already, and there is nothing to bribe or
        // decide.
        if (c.a) {
            ASSERT_TRUE(lia.pedir("juri:oferecer")["nada"].logico());
            // 45 is not among the terms on offer; the refusal leaves the decision open for the
            // next line.
            EXPECT_EQ(rui.pedir("juri:decidir", dic({{"culpado", true}, {"pena", 45}}))["erro"].vista(),
                      "Escolha a pena: 30, 60, 120 min.");
            // Silence is a minute passing by. The cast to void gives both branches the same type.
            c.decide.nulo() ? segundos(61) : void(rui.pedir("juri:decidir", c.decide));
        }
        const Valor fim = lia.ouvir("juri:estado")["fimJulgamento"];
        EXPECT_EQ(fim["culpado"].logico(), c.culpado);
        EXPECT_EQ(fim["pena"].inteiro(), c.pena);
        // The two seconds of tolerance cover the time that runs between the verdict and this line.
        EXPECT_NEAR(conexao(lia)->ch["jailedUntil"].real(), c.culpado ? JS::agora() + c.pena * 60e3 : 0,
                    2000);
        // The judge's pay is 2000 and a juror's 1000, whatever the verdict, and even when the
        // judge said nothing.
        EXPECT_EQ(ouro(rui) - juiz, 2000);
        EXPECT_EQ(ouro(tome) - jurado, 1000);
        EXPECT_TRUE(lia.pedir("juri:estado")["j"].nulo());
    }
}

// Who has many heroes would else live on the pay.
TEST_F(JusticaTeste, APlayerJudgesButAFewTimesADay) {
    const auto cadastrar = [](Heroi& h) { return h.pedir("juri:cadastrar")["ok"].logico(); };
    // Six trials use up vezesPorDia. Two votes for innocence end each one without a wait.
    for (int i = 0; i < 6; ++i) {
        ASSERT_NO_FATAL_FAILURE(julgar());
        votar(false, false);
    }
    EXPECT_FALSE(cadastrar(rui)) << "the judge";
    EXPECT_FALSE(cadastrar(tome)) << "a juror";
    EXPECT_TRUE(cadastrar(lia)) << "she was but accused";
    // Tomé now belongs to Lia's account. The refusal that follows shows that service is counted by
    // account, over all its heroes.
    servidor->banco.executar("UPDATE personagens SET contaId = ? WHERE id = ?",
                             {conexao(lia)->conta_id(), tome.id});
    EXPECT_FALSE(cadastrar(lia)) << "her other hero judged";
    dias(1);
    EXPECT_TRUE(cadastrar(rui));
}

TEST_F(JusticaTeste, ABribeChangesHandsWholeOrNotAtAll) {
    const auto cx = conexao(lia);
    // Shares its contents with her record: what is put in here lies in her bag.
    const Valor bolsa = cx->sinais()["inventory"];
    // Place 0 holds a stack that may be offered, 1 a forbidden package, 2 a sword locked by a
    // shop, 3 a sword that may be offered. Place 4 stays empty.
    bolsa.por(0, dic({{"id", "ITM_ERVA_v01"}, {"qty", 7}}));
    bolsa.por(1, dic({{"id", "ITM_PACOTE_v01"}, {"qty", 1}}));
    bolsa.por(2, dic({{"id", "ITM_ESPADA_v01"}, {"meta", dic({{"travadoLoja", true}})}}));
    bolsa.por(3, dic({{"id", "ITM_ESPADA_v01"}, {"meta", dic({{"rarity", "raro"}})}}));
    RegrasItens::receber(cx->sinais(), 500);
    ASSERT_NO_FATAL_FAILURE(julgar());
    // A guilty vote is needed to reach the judge's turn, when bribes are possible.
    votar(true, true);

    // The things are passed as JSON text, so that malformed offers can be sent as well.
    const auto oferecer = [&](const char* itens, double ouro) {
        return lia.pedir("juri:oferecer", dic({{"bronze", ouro}, {"itens", json_ou_nulo(itens)}}));
    };
    EXPECT_EQ(oferecer("[]", 1e9)["erro"].vista(), "Ouro insuficiente.");
    // In order: 8 out of 7, one place named twice, the package, the locked sword, an empty place,
    // a negative one, a text for a number, and an entry that is no object.
    for (const char* nao :
         {R"([{"slot": 0, "qtd": 8}])", R"([{"slot": 0}, {"slot": 0}])", R"([{"slot": 1}])",
          R"([{"slot": 2}])", R"([{"slot": 4}])", R"([{"slot": -1}])", R"([{"slot": "a"}])", R"([7])"})
        EXPECT_EQ(oferecer(nao, 0)["erro"].vista(), "Item inválido na oferta.") << nao;
    ASSERT_TRUE(oferecer(R"([{"slot": 0, "qtd": 7}, {"slot": 3}])", 400)["ok"].logico());
    EXPECT_EQ(rui.ouvir("juri:estado")["j"]["suborno"]["itens"][1]["rarity"].vista(), "raro");

    const Valor sim = dic({{"aceitar", true}});
    const auto aceitar = [&] { return rui.pedir("juri:suborno", sim); };
    const double tinha = ouro(rui);
    // Six herbs where seven were promised. The judge's acceptance checks the bag again and moves
    // nothing, neither herbs nor bronze.
    bolsa.por(0, dic({{"id", "ITM_ERVA_v01"}, {"qty", 6}}));  // she ate one meanwhile
    cx->sinais().por("inventory", bolsa);
    EXPECT_EQ(aceitar()["erro"].vista(), "O réu não tem mais o que ofereceu.");
    EXPECT_EQ(RegrasItens::contar(conexao(rui)->ch["inventory"], "ITM_ERVA_v01"), 0);
    EXPECT_EQ(ouro(rui), tinha);
    cx->sinais()["inventory"].por(0, dic({{"id", "ITM_ERVA_v01"}, {"qty", 7}}));
    // Cloned before the loop overwrites the bag place by place, so that it can be given back
    // afterwards.
    const Valor cheia = conexao(rui)->ch["inventory"].clonar();
    for (size_t i = 0; i < cheia.tamanho(); ++i)
        conexao(rui)->sinais()["inventory"].por(i, dic({{"id", "ITM_PACOTE_v01"}, {"qty", 1}}));
    // No room on the judge's side stops the exchange as well, and Lia keeps her 500.
    EXPECT_EQ(aceitar()["erro"].vista(), "Sua mochila não tem espaço.");
    EXPECT_EQ(ouro(lia), 500);
    conexao(rui)->sinais().por("inventory", cheia);
    ASSERT_TRUE(aceitar()["ok"].logico());
    // An accepted offer is gone; a second acceptance cannot pay twice.
    EXPECT_EQ(aceitar()["erro"].vista(), "Não há negociação.");
    // The 400 leave Lia's 500 and arrive whole.
    EXPECT_EQ(ouro(rui), tinha + 400);
    EXPECT_EQ(ouro(lia), 100);
    EXPECT_EQ(RegrasItens::contar(conexao(rui)->ch["inventory"], "ITM_ERVA_v01"), 7);
    EXPECT_TRUE(conexao(lia)->ch["inventory"][3].nulo());

    rui.pedir("juri:decidir", dic({{"pena", 30}}));
    const Valor r = nico.pedir("juri:estatisticas");
    // Taking the bribe puts the judge among the corrupt with the amount, and keeps him off the
    // list of the honest.
    EXPECT_EQ(r["corruptos"][0]["nome"].vista(), "Rui");
    EXPECT_EQ(r["corruptos"][0]["bronze"].inteiro(), 400);
    EXPECT_TRUE(r["honestos"].vazio());
    EXPECT_EQ(r["total"]["s"].inteiro(), 1);
}

// His own game would take him to the cell and keep him there; this one does not.
TEST_F(JusticaTeste, TheCellHoldsWhateverHisGameSays) {
    const auto cx = conexao(lia);
    // Sends a position as the game would, then waits for a ping to be answered, by which time the
    // position has been handled. Returns the map that the server holds to be true.
    const auto andar = [&](const char* mapa, double tx) {
        lia.rede.mandar("pos", dic({{"mapa", mapa}, {"x", tx * T}, {"y", 20 * T}}));
        lia.pedir("ping");
        return cx->estado<Presenca>().pos->mapa;
    };
    cx->sinais().por("jailedUntil", JS::agora() + 3600e3), cx->sinais().por("jailCity", "porto");
    // The sentence alone does not move her. She is fetched by the ticks further down.
    EXPECT_EQ(andar("mundo", 50.2), "mundo");
    mudar(lia, [](const Valor& ch) {
        const Valor pacotes = json_ou_nulo(R"([{"id": "ITM_PACOTE_v01"}])");
        // One package in the bag and one in the cart. The clone keeps the two from sharing a
        // single list.
        ch.por("inventory", pacotes), ch.por("vehicleCargo", pacotes.clonar());
    });
    servidor->vida->morrer(cx, "um rato");
    for (int i = 0; i < 30; ++i) servidor->justica->tick();
    EXPECT_FALSE(servidor->vida->morto(cx)) << "nobody lies dead in the cell";
    EXPECT_EQ(cx->estado<Presenca>().pos->mapa, "int:cela");
    // Both packages lie within 60 pixels of tile 50.2, where she last stood.
    EXPECT_EQ(linha("SELECT COUNT(*) n FROM chao_itens WHERE mapa = 'mundo' AND ABS(x - ?) < 60", {50.2 * T})["n"],
              Valor(2))
        << "the jailer is no carter";
    EXPECT_EQ(lia.ouvir("aviso")["texto"].vista(),
              "Na prisão não entram pacotes: os seus ficaram no chão, onde você estava.");
    // The server keeps her in the cell whatever map her game reports, be it the open world or a
    // dungeon.
    EXPECT_EQ(andar("mundo", 50.2), "int:cela");
    EXPECT_EQ(andar("masm:poco", 50.2), "int:cela");
    // Mail, auction and guild chest are ways to pass things out of the cell, and all three are
    // closed to her.
    for (const char* tipo : {"correio:enviar", "leilao:vender", "guilda:bauGuardar"})
        EXPECT_TRUE(lia.pedir(tipo)["erro"].texto().starts_with("Preso")) << tipo;
    EXPECT_EQ(rui.pedir("pvp:estado", dic({{"on", true}}))["ok"].logico(), true);
    servidor->justica->tick();
    // The term ended a millisecond ago; the next tick lets her out.
    cx->sinais().por("jailedUntil", JS::agora() - 1);
    servidor->justica->tick();
    EXPECT_EQ(cx->estado<Presenca>().pos->mapa, "mundo");
    // jailCity decides where she comes out, not tile 50.2, where she was taken.
    EXPECT_EQ(cx->estado<Presenca>().pos->x, 10 * T) << "in the town of his trial";
    // A late message that still names the cell must not put her back there.
    EXPECT_EQ(andar("int:cela", 5), "mundo") << "his game has not heard yet";
}

TEST_F(JusticaTeste, ACourtCarriesNoPackagesFromTownToTown) {
    ASSERT_NO_FATAL_FAILURE(julgar());
    // As above, one package in the bag and one in the cart, this time for a juror.
    mudar(nico, [](const Valor& ch) {
        const Valor pacotes = json_ou_nulo(R"([{"id": "ITM_PACOTE_v01"}])");
        ch.por("inventory", pacotes), ch.por("vehicleCargo", pacotes.clonar()), ch.por("vehicle", "burro");
    });
    nico.rede.mandar("pos", dic({{"mapa", "int:julgamento_1"}, {"x", 300}, {"y", 300}}));
    nico.pedir("ping");
    // Makes sure that he is in the courtroom before he dies; otherwise the rest would prove
    // nothing.
    ASSERT_EQ(conexao(nico)->estado<Presenca>().pos->mapa, "int:julgamento_1");
    servidor->vida->morrer(conexao(nico), "a própria mão");
    passar(2.1);
    ASSERT_TRUE(nico.pedir("jog:renascer")["ok"].logico());
    EXPECT_TRUE(nico.pedir("chao:lista")["l"].vazio());
    // The packages from bag and cart both lie in the open world, so a court cannot be used to
    // carry them to another town.
    EXPECT_EQ(linha("SELECT COUNT(*) n FROM chao_itens WHERE mapa = 'mundo'")["n"], Valor(2)) << "at his door";
}

// The court sits a minute later.
TEST_F(JusticaTeste, WhoIsMarkedAndFallsInADungeonWakesInATownLikeAnybody) {
    // Somebody is in the queue, so an invitation is out and the trial exists, though it has not
    // begun.
    rui.pedir("juri:cadastrar");
    conexao(lia)->sinais().por("pkSrv", dic({{"marcado", true}, {"denuncias", 2}}));
    pos(lia).mapa = "masm:poco";
    servidor->vida->morrer(conexao(lia), "um rato");
    ASSERT_TRUE(servidor->justica->julgamento_de(lia.id));
    passar(2.1);
    // The pending trial neither keeps her from waking nor leaves her in the dungeon.
    ASSERT_TRUE(lia.pedir("jog:renascer")["ok"].logico());
    EXPECT_EQ(pos(lia).mapa, "mundo");
}

TEST_F(JusticaTeste, WhoLeavesFindsHisPlaceInCourtAgain) {
    ASSERT_NO_FATAL_FAILURE(julgar());
    // Id and token are read while he is still connected; both are needed to come back.
    const int64_t id = nico.id;
    const std::string token = conexao(nico)->token;
    nico.rede.desconectar();
    // The server notices a lost connection in its own time, so this waits for it.
    ASSERT_TRUE(ate([&] { return !servidor->presentes.do_personagem(id); }));
    // Tomé's vote counts alone, and the trial stays open for the other.
    votar(true, true);  // his vote is missing
    Heroi volta;
    ASSERT_TRUE(volta.entrar(servidor->porta()));
    // A new connection takes up the old session by its token and then enters with the same hero,
    // who is still a juror.
    ASSERT_TRUE(volta.pedir("sessao", dic({{"token", token}}))["ok"].logico());
    ASSERT_TRUE(entrar(volta, id)["ok"].logico());
    EXPECT_EQ(volta.ouvir("juri:estado")["papel"].vista(), "juri");
    // No against Tomé's yes: the tie proves that the late vote was counted.
    EXPECT_TRUE(volta.pedir("juri:votar", dic({{"culpado", false}}))["ok"].logico());
    EXPECT_TRUE(j()["empate"].logico());
}

TEST_F(JusticaTeste, OnlyWhoJudgedIsPaid) {
    ASSERT_NO_FATAL_FAILURE(julgar());
    const int64_t juiz = rui.id;
    // The judge leaves during the trial, after having accepted.
    rui.rede.desconectar();
    ASSERT_TRUE(ate([&] { return !servidor->presentes.do_personagem(juiz); }));
    const double nada = ouro(tome), antes = ouro(nico);
    nico.pedir("juri:votar", dic({{"culpado", false}}));
    // The vote closes without Tomé. He gets no bronze, and his last message has no "recebe" at
    // all.
    segundos(61);  // Tomé says nothing
    EXPECT_EQ(ouro(nico), antes + 1000);
    EXPECT_EQ(nico.ouvir("juri:estado")["recebe"].real(), 1000);
    EXPECT_EQ(ouro(tome), nada);
    EXPECT_FALSE(tome.ouvir("juri:estado").tem("recebe"));
    // The judge who left is looked up in the stored record, as he is not connected; nothing was
    // added there either.
    EXPECT_EQ(guardada(juiz)["character"]["currency"]["bronze"].real(), 0);
}

// Else who has many guests would try one of them after another.
TEST_F(JusticaTeste, ACourtOfOneHouseIsPaidForFourTrialsAnHour) {
    // What one trial brings the whole court: 2000 for the judge and twice 1000 for the jurors.
    const auto pago = [&] {
        const double antes = ouro(rui) + ouro(nico) + ouro(tome);
        julgar(), votar(false, false);
        return ouro(rui) + ouro(nico) + ouro(tome) - antes;
    };
    for (int i = 0; i < 4; ++i) EXPECT_EQ(pago(), 4000) << i;
    // The fifth within the hour is still held, but brings nothing.
    EXPECT_EQ(pago(), 0);
    // After an hour the house is paid again. This sixth trial is also the last that the daily
    // limit of six allows.
    demorar(3600000);
    EXPECT_EQ(pago(), 4000);
}
