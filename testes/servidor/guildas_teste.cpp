// Guilds: who may do what, chests whose things find their way back, and growth that is paid exactly once.
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/guildas/guilda_evo_servidor.h"
#include "servidor/jogo/guildas/guildas.h"
#include "servidor/mundo/presenca.h"
#include "testes/casa/elenco.h"
#include "testes/comum/tabelas.h"

// Plays whole guild stories against a running test server and checks replies, notices to other
// members, stored rows and rollback. The constructor puts small guild rules in place; fundar()
// then opens the server and makes Lia leader with Bia as member, and the heroes send their
// requests themselves. dar() and ervas() work on records by id, beside the guild requests, to hand
// out goods and count them. Two kinds of state need care: the shifted clock, which the destructor
// sets back, and SQL triggers, which a test plants to make a write fail and drops before it tries
// again.
class GuildasTeste : public Elenco {
  protected:
    GuildasTeste() {
        // A clone, because por() changes a value in place even through a const name; the table is
        // then exchanged as a whole, before any test calls fundar().
        const Valor s = dados().obter("servidor").clonar();
        s.por("social", j(R"({"guilda": {"custoBronze": 100, "tagRegex": "^[A-Za-z0-9]+$",
            "permissoes": {"convidar": ["lider"], "expulsar": ["lider", "oficial"], "cargos": ["lider", "oficial"],
                "guardar": ["lider", "oficial", "membro"], "retirar": ["lider"], "talentos": ["lider"],
                "pedidos": ["membro", "lider"]},
            "talentos": [{"id": "bau", "nome": "Baú", "guilda": "bau", "v": 10}, {"id": "xp", "nome": "Prosa", "bonus": "xp", "v": 0.01}],
            "pedidos": {"lista": [{"item": "ITM_ERVA_v01", "qtd": 10, "pontos": 2}]},
            "loja": {"itens": [{"item": "ITM_ESPADA_v01", "moedas": 15}]}}})"));
        dados().trocar("servidor", s);
    }
    ~GuildasTeste() override { JS::desloc = 0; }

    // A guild of two, led by Lia.
    void fundar() {
        abrir();
        // An ASSERT inside a helper ends just that helper. The wrapper ends this one too, so that
        // no test goes on with a hero who was not born.
        ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
        ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
        // Founding costs custoBronze, 100. The remaining 9900 of Lia's gift go towards donations,
        // and Bia's 1000 pay for guilds that she founds later.
        dar(lia, 0, 10000), dar(bia, 0, 1000);
        const Valor r = lia.pedir("guilda:criar", j(R"({"nome": "Boa Gente", "tag": "BG"})"));
        ASSERT_TRUE(r["ok"].logico()) << escrever_json(r);
        ASSERT_NO_FATAL_FAILURE(juntar(bia));
    }
    // Lia must still lead when this is called, since the rules let no other rank invite. The
    // answer names the invitation by the id that the request returned.
    void juntar(Heroi& h) {
        const Valor convite = lia.pedir("guilda:convidar", dic({{"persId", h.id}}));
        ASSERT_TRUE(convite["ok"].logico()) << escrever_json(convite);
        ASSERT_TRUE(
            h.pedir("social:responder", dic({{"id", convite["convite"]}, {"aceitar", true}}))["ok"].logico());
    }
    void dar(const Heroi& h, int ervas, double bronze) {
        // Goes by id and not through the connection, so it reaches Lia's record after she has
        // logged out as well.
        servidor->mex->mexer(h.id, [&](const Valor& ch) {
            RegrasItens::por(ch["inventory"], "ITM_ERVA_v01", ervas);
            RegrasItens::receber(ch, bronze);
        });
    }
    static Valor cargo(int64_t id, const char* qual) { return dic({{"persId", id}, {"cargo", qual}}); }
    double ervas(int64_t id) {
        return RegrasItens::contar(guardada(id)["character"]["inventory"], "ITM_ERVA_v01");
    }

    Heroi lia, bia;
};

TEST_F(GuildasTeste, OnlyTheStoredLeaderGivesTheLead) {
    ASSERT_NO_FATAL_FAILURE(fundar());
    EXPECT_EQ(conexao(bia)->estado<Presenca>().guilda, "BG");
    EXPECT_EQ(erro(bia.pedir("guilda:criar", j(R"({"nome": "Outra", "tag": "OUT"})"))),
              "Você já está numa guilda.");
    Heroi ana;
    ASSERT_NO_FATAL_FAILURE(nascer(ana, "Ana"));
    dar(ana, 0, 1000);
    EXPECT_EQ(erro(ana.pedir("guilda:criar", j(R"({"nome": "boa gente", "tag": "XY"})"))),
              "Já existe uma guilda com esse nome.");
    // Three characters are a fitting length; it is the space that fails tagRegex.
    EXPECT_EQ(erro(ana.pedir("guilda:criar", j(R"({"nome": "Outra", "tag": "X Y"})"))),
              "Tag: de 2 a 5 letras ou números, sem espaço.");
    ASSERT_NO_FATAL_FAILURE(juntar(ana));

    // An officer who may change ranks still makes no leader, and touches not the one there is.
    ASSERT_TRUE(lia.pedir("guilda:cargo", cargo(bia.id, "oficial"))["ok"].logico());
    // The rule cargos lists officers, so Bia's own view says yes, and yet the requests below that
    // touch the rank of leader are refused.
    EXPECT_TRUE(bia.ouvir("guilda")["guilda"]["permissoes"]["cargos"].logico());
    EXPECT_TRUE(bia.pedir("guilda:cargo", cargo(ana.id, "veterano"))["ok"].logico());
    EXPECT_EQ(erro(bia.pedir("guilda:cargo", cargo(ana.id, "lider"))), "Só o líder muda cargos.");
    EXPECT_EQ(erro(bia.pedir("guilda:cargo", cargo(lia.id, "membro"))), "Só o líder muda cargos.");
    EXPECT_EQ(erro(bia.pedir("guilda:expulsar", dic({{"persId", lia.id}}))),
              "Você só expulsa quem tem cargo menor que o seu.");
    // A leader cannot walk out while she leads; once she has handed the lead over, the same
    // request succeeds.
    EXPECT_FALSE(erro(lia.pedir("guilda:sair")).empty());

    ASSERT_TRUE(lia.pedir("guilda:cargo", cargo(bia.id, "lider"))["ok"].logico());
    const Valor g = ana.ouvir("guilda")["guilda"];
    EXPECT_EQ(g["liderId"].inteiro(), bia.id);
    // The leader comes first in the list, and the old one drops to officer instead of plain
    // member.
    EXPECT_EQ(g["membros"][0]["nome"].vista(), "Bia");
    EXPECT_EQ(g["membros"][1]["cargo"].vista(), "oficial");
    EXPECT_TRUE(lia.pedir("guilda:sair")["ok"].logico());
    EXPECT_EQ(conexao(lia)->estado<Presenca>().guilda, "");
}

TEST_F(GuildasTeste, ChestsGiveBackToWhomTheThingsBelong) {
    ASSERT_NO_FATAL_FAILURE(fundar());
    dar(lia, 10, 0), dar(bia, 5, 0);
    // Both stacks merge in place 0: 10 + 5 = 15 herbs, and the 8 that Bia takes later leave 7. Who
    // put in how many must be kept beside the stack.
    ASSERT_TRUE(lia.pedir("guilda:bauGuardar", dic({{"slot", 0}}))["ok"].logico());
    ASSERT_TRUE(bia.pedir("guilda:bauGuardar", dic({{"slot", 0}}))["ok"].logico());
    EXPECT_EQ(erro(bia.pedir("guilda:bauRetirar", dic({{"j", 0}, {"qtd", 8}}))),
              "Você não pode retirar do baú da guilda: só quem o líder escolher.");
    // A grant to one person goes beyond her rank: Bia is still a plain member, whom the rule
    // retirar leaves out.
    ASSERT_TRUE(lia.pedir("guilda:bauPermissao", dic({{"persId", bia.id}, {"pode", true}}))["ok"].logico());
    ASSERT_TRUE(bia.pedir("guilda:bauRetirar", dic({{"j", 0}, {"qtd", 8}}))["ok"].logico());
    EXPECT_EQ(ervas(bia.id), 8);
    EXPECT_EQ(lia.ouvir("guilda")["guilda"]["bau"][0]["qty"].real(), 7);

    // When the end cannot be stored, there is none.
    servidor->banco.executar(
        "CREATE TRIGGER falha BEFORE UPDATE ON personagens WHEN NEW.id = 1 "
        "BEGIN SELECT RAISE(ABORT, 'disco'); END");
    // The aborted write must undo the whole end: the member list, the chest and Lia's own record
    // are as before.
    EXPECT_FALSE(erro(lia.pedir("guilda:desfazer")).empty());
    EXPECT_EQ(servidor->guildas->membros(1).size(), 2);
    EXPECT_EQ(ervas(lia.id), 0);
    EXPECT_EQ(linha("SELECT qtd FROM guilda_bau")["qtd"].inteiro(), 7);

    // She used up her own five first, then three of Lia's.
    servidor->banco.executar("DROP TRIGGER falha");
    // One return is due: 10 - 3 = 7 herbs for Lia, and nothing for Bia, who keeps the 8 she took.
    EXPECT_EQ(lia.pedir("guilda:desfazer")["devolvidos"].inteiro(), 1);
    EXPECT_EQ(ervas(lia.id), 7);
    EXPECT_EQ(ervas(bia.id), 8);
    EXPECT_EQ(bia.ouvir("aviso")["texto"].vista(), "A guilda Boa Gente foi desfeita pelo líder.");
    EXPECT_TRUE(bia.ouvir("guilda")["guilda"].nulo());
    EXPECT_TRUE(linha("SELECT 1 FROM guilda_membros").nulo() && linha("SELECT 1 FROM guilda_bau_log").nulo());
}

TEST_F(GuildasTeste, GiftsLandWholeOrNotAtAll) {
    ASSERT_NO_FATAL_FAILURE(fundar());
    const double antes = ouro(lia);
    // 5,000 points: two levels of 2,000 and 2,800, and 200 towards the next.
    servidor->banco.executar(
        "CREATE TRIGGER falha BEFORE UPDATE ON guildas BEGIN SELECT RAISE(ABORT, 'disco'); END");
    // The trigger strikes at the guild's row, when money and contribution may already have been
    // touched; both must read as they did before the gift.
    EXPECT_FALSE(erro(lia.pedir("guilda:doar", dic({{"bronze", 9000}}))).empty());
    EXPECT_EQ(ouro(lia), antes);
    EXPECT_EQ(linha("SELECT SUM(moedas) n FROM guilda_contrib")["n"].real(), 0);
    servidor->banco.executar("DROP TRIGGER falha");
    dar(lia, 0, 1000);
    const Valor r = lia.pedir("guilda:doar", dic({{"bronze", 10000}}));
    // Two bronze make one point, while the funds take the full sum. Two levels bring two talent
    // points, spent on xp and bau below, so the third request fails.
    EXPECT_EQ(r["pontos"].real(), 5000) << escrever_json(r);
    EXPECT_EQ(r["evo"]["nivel"].real(), 3);
    EXPECT_EQ(r["evo"]["xp"].real(), 200);
    EXPECT_EQ(r["evo"]["fundos"].real(), 10000);
    EXPECT_EQ(bia.ouvir("aviso")["texto"].vista(),
              "★ A guilda Boa Gente subiu para o nível 3! +4 vagas e +2 pontos de talento.");

    // A talent without a ceiling has five grades, and its bonus reaches the others' records.
    EXPECT_TRUE(lia.pedir("guilda:talento", dic({{"id", "xp"}}))["ok"].logico());
    EXPECT_EQ(bia.ouvir("guilda:bonus")["bonus"][0]["value"].real(), 0.01);
    EXPECT_EQ(conexao(bia)->ch["buffsServidor"][0]["talentBuff"].vista(), "guilda_xp");
    EXPECT_TRUE(lia.pedir("guilda:talento", dic({{"id", "bau"}}))["ok"].logico());
    EXPECT_EQ(bia.ouvir("guilda")["guilda"]["bau"].tamanho(), 50);  // she sees the new places at once
    EXPECT_EQ(erro(lia.pedir("guilda:talento", dic({{"id", "bau"}}))),
              "Sem pontos de talento: a guilda ganha 1 por nível.");

    // The week's order, and its coins spent.
    dar(bia, 12, 0);
    EXPECT_EQ(bia.pedir("guilda:pedido", dic({{"i", 0}}))["qtd"].real(), 10);
    EXPECT_EQ(ervas(bia.id), 2);
    EXPECT_EQ(erro(bia.pedir("guilda:pedido", dic({{"i", 0}}))), "Esse pedido já foi completado.");
    const Valor espada = dic({{"item", "ITM_ESPADA_v01"}, {"qtd", 1}});
    // The order paid 10 herbs at 2 points, which made 20 coins; the sword takes 15 and leaves 5,
    // too few for a second.
    EXPECT_EQ(bia.pedir("guilda:lojaComprar", espada)["moedas"].real(), 5);
    EXPECT_EQ(erro(bia.pedir("guilda:lojaComprar", espada)), "Custa 15 Moedas da Guilda (você tem 5).");
}

TEST_F(GuildasTeste, NobodyLosesHisCoinsByTheEndOfAGuild) {
    ASSERT_NO_FATAL_FAILURE(fundar());
    // A boss is worth 30, so twenty would make 600, but the day ends at 400.
    for (int i = 0; i < 20; ++i) servidor->evo->evento(bia.id, dic({{"t", "chefe"}}));
    ASSERT_TRUE(lia.pedir("guilda:desfazer")["ok"].logico());
    EXPECT_EQ(bia.pedir("guilda:evo")["moedas"].real(), 400);

    // In the next one she begins anew, and her day is as full as it was.
    ASSERT_TRUE(bia.pedir("guilda:criar", j(R"({"nome": "Outra", "tag": "OU"})"))["ok"].logico());
    const Valor evo = bia.pedir("guilda:evo")["evo"];
    // The total belongs to the new guild and starts at 0, whereas today's sum follows the person,
    // so founding anew buys no second day.
    EXPECT_EQ(evo["eu"]["total"].real(), 0) << escrever_json(evo["eu"]);
    EXPECT_EQ(evo["eu"]["hoje"].real(), 400);
    servidor->evo->evento(bia.id, dic({{"t", "chefe"}}));
    EXPECT_EQ(bia.pedir("guilda:evo")["moedas"].real(), 400);
}

TEST_F(GuildasTeste, ALeaderWhoNoLongerComesIsFollowed) {
    ASSERT_NO_FATAL_FAILURE(fundar());
    ASSERT_TRUE(lia.pedir("conta:sair")["ok"].logico());
    EXPECT_FALSE(servidor->evo->lider_inativo(1));
    dias(15);
    dar(lia, 0, 5);  // she is paid for something, and does not come for that
    // Fifteen days exceed the fourteen allowed, and the payment written to her record must not
    // pass for a visit. The second call finds Bia leading and changes nothing.
    EXPECT_TRUE(servidor->evo->lider_inativo(1));
    EXPECT_EQ(servidor->guildas->membro_de(bia.id)["liderId"].inteiro(), bia.id);
    EXPECT_FALSE(servidor->evo->lider_inativo(1));
    // Lia is offline, so she gets a letter; Bia is told at once.
    EXPECT_EQ(
        linha("SELECT texto FROM correio WHERE paraId = ?", {lia.id})["texto"].vista(),
        "Você ficou 14 dias fora: a liderança da guilda Boa Gente passou para Bia. Você agora é oficial.");
    EXPECT_EQ(bia.ouvir("aviso")["texto"].vista(),
              "Lia ficou 14 dias fora: a liderança da guilda Boa Gente passou para você.");
}

TEST_F(GuildasTeste, WhoIsDeletedLeavesHerPlaceHerLeadAndHerThings) {
    ASSERT_NO_FATAL_FAILURE(fundar());
    Heroi ana;
    ASSERT_NO_FATAL_FAILURE(nascer(ana, "Ana"));
    ASSERT_NO_FATAL_FAILURE(juntar(ana));
    dar(ana, 6, 0);
    ASSERT_TRUE(ana.pedir("guilda:bauGuardar", dic({{"slot", 0}}))["ok"].logico());
    const auto apagar = [](Heroi& h) { return h.pedir("pers:apagar", dic({{"id", h.id}}))["ok"].logico(); };
    ASSERT_TRUE(apagar(ana));
    EXPECT_EQ(lia.ouvir("guilda")["guilda"]["membros"].tamanho(), 2u);

    ASSERT_TRUE(apagar(lia));
    const Valor g = bia.ouvir("guilda")["guilda"];
    EXPECT_EQ(g["liderId"].inteiro(), bia.id);
    EXPECT_TRUE(g["permissoes"]["retirar"].logico()) << "she may at once what a leader may";
    EXPECT_EQ(g["membros"].tamanho(), 1u);

    ASSERT_TRUE(bia.pedir("guilda:desfazer")["ok"].logico());
    // Ana's character no longer exists, so her 6 herbs go to the one who leads at the end instead
    // of being lost.
    EXPECT_EQ(ervas(bia.id), 6) << "what Ana had in the chest";

    // The last one takes the guild with her.
    dar(bia, 0, 100);
    ASSERT_TRUE(bia.pedir("guilda:criar", j(R"({"nome": "Sozinha", "tag": "SO"})"))["ok"].logico());
    ASSERT_TRUE(apagar(bia));
    EXPECT_TRUE(linha("SELECT 1 FROM guildas").nulo());
}

TEST_F(GuildasTeste, ADayHasOneLimitForAllHeroesOfAPerson) {
    ASSERT_NO_FATAL_FAILURE(fundar());
    Heroi dela;
    ASSERT_NO_FATAL_FAILURE(nascer(dela, "Bela"));
    // Puts the second hero under Bia's account in the database, for the day's limit is counted by
    // account.
    servidor->banco.executar("UPDATE personagens SET contaId = ? WHERE id = ?",
                             {conexao(bia)->conta_id(), dela.id});
    ASSERT_NO_FATAL_FAILURE(juntar(dela));
    // Returns the hero's total in the guild, not the day's: on the second day the 300 newly earned
    // join her earlier 100, which gives 400.
    const auto cacar = [&](const Heroi& h) {
        for (int i = 0; i < 10; ++i) servidor->evo->evento(h.id, dic({{"t", "chefe"}}));
        return linha("SELECT total FROM guilda_contrib WHERE persId = ?", {h.id})["total"].real();
    };
    EXPECT_EQ(cacar(bia), 300);
    // Bia has used 300 of the day's 400, so ten bosses bring this hero 100 instead of 300.
    EXPECT_EQ(cacar(dela), 100);
    EXPECT_EQ(cacar(lia), 300) << "somebody else";
    EXPECT_EQ(bia.pedir("guilda:evo")["evo"]["eu"]["hoje"].real(), 400);
    dias(1);
    EXPECT_EQ(cacar(dela), 400);
}
