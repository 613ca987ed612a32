// Leaving in the middle of a fight, coming back, and going far away in a moment.
#include "servidor/ficha/ausencia.h"

#include "comum/dados.h"
#include "comum/js.h"
#include "motor/valores/json.h"
#include "servidor/ficha/entrada.h"
#include "servidor/ficha/estado_vida.h"
#include "servidor/jogo/missoes/chegadas.h"
#include "servidor/mundo/presenca.h"
#include "testes/casa/elenco.h"

namespace {

// Plays the moments in which the server has a character without a line, or one that is suddenly
// elsewhere. `apanhar` puts a character into a fight, `sumir` cuts the line and hands over what
// stays in the world, and `passar_s` lets time go by. The tests then look at the live connection,
// at the stored record and at what other players were told. The tests of the teleport and of
// arrivals put their own tables in after abrir() and move the clock or the character directly.
class AusenciaTeste : public Elenco {
  protected:
    // Recent damage is what counts as a fight. Calling it again later renews the fight.
    void apanhar(const Conexao::Ref& cx) {
        auto& vida = cx->estado<EstadoVida>();
        vida.hp = 12, vida.ult_dano = JS::agora();
    }
    // The player's line is gone; gives what stays behind.
    Conexao::Ref sumir(Heroi& h) {
        // Taken before the line is cut, since the server's network no longer finds it by its id
        // afterwards.
        const Conexao::Ref cx = conexao(h);
        h.rede.desconectar();
        EXPECT_TRUE(ate([&] { return !servidor->rede.conexao(cx->id); }));
        return cx;
    }
    // Moves the clock and runs the check for absent players at once, without real waiting.
    void passar_s(double s) {
        JS::desloc += s * 1000;
        servidor->ausencia->tick();
    }
};

}  // namespace

TEST_F(AusenciaTeste, WhoPullsThePlugIsStillThereAndComesBackWithEverything) {
    abrir();
    Heroi lia, bia, volta;
    ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    const std::string token = conexao(lia)->token;
    const Valor dono = lia.dono();
    dono["inventory"].por(3, dic({{"id", "ITM_ERVA_v01"}, {"qty", 7}}));
    ASSERT_TRUE(lia.mandar_dono(dono)["ok"].logico());
    lia.rede.mandar("pos", dic({{"x", 500}, {"y", 700}}));
    // "pos" gets no answer. The ping behind it on the same line shows that the position has been
    // read.
    lia.pedir("ping");
    apanhar(conexao(lia));

    const Conexao::Ref fica = sumir(lia);
    passar(0.25);
    EXPECT_TRUE(Ausencia::ausente(fica) && servidor->presentes.tem(fica));
    EXPECT_EQ(bia.ouvir("vis")["j"][0][1], Valor(500)) << "seen, and still within reach of a sword";
    EXPECT_TRUE(bia.aviso("jog-").nulo());
    EXPECT_EQ(registros("jog:sair-em-combate"), 1);
    // He is hurt while his player is away. The return must find these 4 points and not the 12 from
    // before.
    fica->estado<EstadoVida>().hp = 4;

    // A new line with the old token. The entry takes over the character that stayed behind.
    ASSERT_TRUE(volta.entrar(servidor->porta()));
    ASSERT_TRUE(volta.pedir("sessao", dic({{"token", token}}))["ok"].logico());
    const Valor r = entrar(volta, lia.id);
    EXPECT_EQ(volta.ficha["inventory"][3], dic({{"id", "ITM_ERVA_v01"}, {"qty", 7}}));
    EXPECT_EQ(volta.ficha["hp"].inteiro(), 4);
    EXPECT_EQ(r["dados"]["position"]["x"].inteiro(), 500);
    EXPECT_FALSE(Ausencia::ausente(conexao(volta)));
    sumir(volta);
    EXPECT_TRUE(conexao(lia)) << "coming back ended no fight";
    ASSERT_TRUE(volta.entrar(servidor->porta()));
    ASSERT_TRUE(volta.pedir("sessao", dic({{"token", token}}))["ok"].logico());
    ASSERT_TRUE(entrar(volta, lia.id)["ok"].logico());
    // Lia and Bia. After two returns no second figure of Lia may be left over.
    EXPECT_EQ(servidor->presentes.todos().size(), 2u);
    ASSERT_TRUE(ate([&] { return bia.aviso("jog-") == dic({{"id", "p1"}}); }));
}

TEST_F(AusenciaTeste, TheFightMayGoOnForAWhile) {
    abrir();
    Heroi lia, bia, rui;
    ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    ASSERT_NO_FATAL_FAILURE(nascer(rui, "Rui"));
    apanhar(conexao(lia)), apanhar(conexao(bia));
    const Conexao::Ref calma = sumir(lia), cercada = sumir(bia);
    sumir(rui);
    EXPECT_FALSE(conexao(rui)) << "was in no fight";

    // At 29 s both are still there, and Bia is hit again. At 30.5 s Lia, who was left alone, is
    // gone.
    passar_s(29), apanhar(cercada);
    EXPECT_TRUE(conexao(lia));
    passar_s(1.5);
    EXPECT_FALSE(conexao(lia));
    // Nine rounds of ten seconds, with a new blow after each. At 110.5 s Bia is still held, and by
    // 122.5 s she is gone although the fight never stopped.
    for (int s = 30; s < 119; s += 10) {
        EXPECT_TRUE(conexao(bia)) << s;
        passar_s(10), apanhar(cercada);
    }
    passar_s(2);
    EXPECT_FALSE(conexao(bia)) << "nobody is held for ever";
    EXPECT_EQ(guardada(bia.id)["character"]["hp"].inteiro(), 12);
}

TEST_F(AusenciaTeste, WhoWasKilledMeanwhileDiesAtTheNextEntry) {
    abrir();
    std::vector<std::string> mortes;
    // Replaces what the server does at such a death with a list, so that the calls can be counted.
    servidor->ausencia->morrer = [&](const Conexao::Ref& cx, const std::string& por_quem) {
        mortes.push_back(cx->pers->nome + ": " + por_quem);
    };
    Heroi lia, volta;
    ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    const std::string token = conexao(lia)->token;
    apanhar(conexao(lia));
    auto& vida = sumir(lia)->estado<EstadoVida>();
    vida.morto = true, vida.hp = 0, vida.por_quem = "Lobo";
    // Past the 30 s the character leaves the world, and the killer's name is stored with him.
    passar_s(31);
    EXPECT_EQ(guardada(lia.id)["character"]["morreuAusente"].vista(), "Lobo");
    ASSERT_TRUE(volta.entrar(servidor->porta()));
    ASSERT_TRUE(volta.pedir("sessao", dic({{"token", token}}))["ok"].logico());
    // The first entry hands the death on and removes the mark. The second must add nothing, so the
    // list keeps its one line.
    for (int vez = 0; vez < 2; ++vez) {
        ASSERT_TRUE(entrar(volta, lia.id)["ok"].logico());
        EXPECT_EQ(mortes, std::vector<std::string>{"Lia: Lobo"});
        EXPECT_FALSE(volta.ficha.tem("morreuAusente"));
    }
}

TEST_F(AusenciaTeste, TheUniversalTeleport) {
    abrir();
    dados().trocar("cities", json_ou_nulo(R"({"teleportadores": {"pos": {"norte": [100, 10], "sul": [12, 30],
                                                                         "leste": [13, 30]}}})"));
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    // Gives an empty text when the request succeeds, which `depois_de` relies on.
    const auto erro = [&](const char* tipo) { return h.pedir(tipo)["erro"].texto(); };
    const Conexao::Ref cx = conexao(h);
    const struct {
        const char *muda, *erro;
    } casos[] = {
        {R"({"shipHold": [null, {"id": "ITM_PACOTE_v01"}]})",
         "Teleporte bloqueado: você está levando um pacote."},
        {R"({"vehicle": "cavalo"})", "Desça do transporte antes de usar o teleporte."},
        {R"({"jailedUntil": 1e15})", "Preso: sem teleporte até o fim da pena."},
    };
    for (const auto& c : casos) {
        // fundir changes the character in place, so only a deep copy can bring the old state back.
        const Valor antes = cx->ch.clonar();
        cx->ch.fundir(json_ou_nulo(c.muda));
        EXPECT_EQ(erro("tele:iniciar"), c.erro);
        cx->ch = antes;
    }
    cx->estado<EstadoVida>().morto = true;
    EXPECT_EQ(erro("tele:ir"), "Você está caído.");
    // Drops the state of the dead character, so that the next use begins with a fresh one.
    cx->largar_estado<EstadoVida>();

    EXPECT_EQ(erro("tele:ir"), "Carregue o teleporte primeiro.");
    EXPECT_EQ(h.pedir("tele:iniciar")["seg"], Valor(5));
    // The charge takes 5 s. It is refused at 4.3 s and accepted at 4.6 s, so a little less than
    // the full time is enough.
    JS::desloc = 4300;
    EXPECT_EQ(erro("tele:ir"), "Carregue o teleporte primeiro.");
    JS::desloc = 4600;
    // The second bonus ran out long ago, and its 9 must not count towards the recharge.
    cx->ch.por("buffsServidor", json_ou_nulo(R"([{"bonus": "teleporte", "value": 0.8, "until": 1e15},
                                                 {"bonus": "teleporte", "value": 9, "until": 1}])"));
    const Valor r = h.pedir("tele:ir");
    EXPECT_EQ(r["regiao"].vista(), "sul");
    // Both coordinates in one number: x = 12 * 32 + 16 = 400, the middle of the tile, and y = 32 *
    // 32 + 6 = 1030, two rows below the stop at 30.
    EXPECT_EQ(r["x"].inteiro() * 10000 + r["y"].inteiro(), (12 * 32 + 16) * 10000 + 32 * 32 + 6);
    EXPECT_NEAR(r["recAte"].real() - JS::agora(), 24000, 1000);
    // The end of the recharge is stored with the character.
    EXPECT_EQ(guardada(h.id)["character"]["teleUniAte"], r["recAte"]);
    // A long way from 400, but right after a teleport it must not be logged as a jump.
    h.rede.mandar("pos", dic({{"x", 3900}, {"y", 10}}));
    EXPECT_EQ(erro("tele:iniciar"), "Teleporte em recarga: 24 s.");
    EXPECT_EQ(registros("seguranca:salto"), 0);

    JS::desloc += 25000;
    cx->ch.por("tpSalvo", "leste");
    h.pedir("tele:iniciar");
    JS::desloc += 5000;
    EXPECT_EQ(h.pedir("tele:ir")["regiao"].vista(), "leste") << "the one that was saved, however far";

    // A charge is no way out of a fight, now or later.
    const auto depois_de = [&](double ms, auto mudanca) {
        cx->ch.por("teleUniAte", 0);
        EXPECT_EQ(erro("tele:iniciar"), "");
        JS::desloc += ms;
        mudanca();
        return erro("tele:ir");
    };
    constexpr const char* CANCELADO = "Teleporte cancelado: você se mexeu ou levou um golpe.";
    EXPECT_EQ(depois_de(5000, [&] { cx->estado<EstadoVida>().ult_dano = JS::agora(); }), CANCELADO);
    EXPECT_EQ(erro("tele:ir"), "Carregue o teleporte primeiro.") << "he begins anew";
    // 70 units away the charge is lost, while the 30 of the last case are forgiven. After 60 s an
    // unused charge has lapsed.
    EXPECT_EQ(depois_de(5000, [&] { cx->estado<Presenca>().pos->x += 70; }), CANCELADO);
    EXPECT_EQ(depois_de(60000, [] {}), "Carregue o teleporte primeiro.");
    EXPECT_EQ(depois_de(5000, [&] { cx->estado<Presenca>().pos->x += 30; }), "") << "his last step";
}

TEST_F(AusenciaTeste, ArrivingIsToldOnce) {
    abrir();
    dados().trocar("quests", json_ou_nulo(R"({"quests": [
        {"id": "m1", "etapas": [{"objetivos": [{"t": "ter", "ponto": [10, 10], "alvo": "nada"}]},
                                {"objetivos": [{"t": "chegar", "ponto": [10, 10], "alvo": "ponte"}]}]},
        {"id": "m2", "etapas": [{"objetivos": [{"t": "chegar", "ponto": [10, 10], "alvo": "outra"}]}]}]})"));
    std::vector<std::string> chegadas;
    servidor->chegadas->contar = [&](const Conexao::Ref&, const Valor& e, const std::string&) {
        chegadas.push_back(e["alvo"].texto());
    };
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    // Only m1 is accepted, and its "ter" is no arrival although it has a point. That leaves
    // "ponte", in the second stage.
    conexao(h)->ch.por("missoesSrv", json_ou_nulo(R"({"aceitas": {"m1": 5}})"));
    // The point is tile 10, so 14.1 is 4.1 tiles away and too far, while exactly 4 counts. Going
    // on to the point itself must not tell it again.
    for (const double x : {14.1, 14.0, 10.0}) {
        passar(1.01);  // it is looked at once a second
        h.rede.mandar("pos", dic({{"x", x * 32}, {"y", 320}}));
        h.pedir("ping");
        EXPECT_EQ(chegadas.size(), x <= 14.0 ? 1u : 0u) << x;
    }
}
