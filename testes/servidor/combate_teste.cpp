// Hits as a changed game would report them.
#include <gtest/gtest.h>

#include "comum/dados.h"
#include "comum/js.h"
#include "motor/valores/json.h"
#include "servidor/ficha/em_luta.h"
#include "servidor/ficha/entrada.h"
#include "servidor/ficha/estado_vida.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/posicao_salva.h"
#include "servidor/mundo/presenca.h"
#include "testes/casa/elenco.h"

namespace {

// A short name for the parser, so that test data can stand as JSON text where they are used.
constexpr Valor (*J)(std::string_view) = json_ou_nulo;

// A running server with one region and one hero standing in it. The region's Rato has 1 hp and
// gives 14 xp, so a single hit of 1 fells it and a kill shows as exactly 14. Tests that need a
// tougher monster raise hp and max on the MobRef itself.
class CombateTeste : public Elenco {
  protected:
    void SetUp() override {
        dados().trocar("regions", J(R"({"regions": [{"id": "VALE", "levelMin": 1, "monsters": [
            {"name": "Rato", "level": 1, "hp": 1, "xp": 14, "category": "comum"}]}]})"));
        // The change goes into a clone, which then takes the place of the old data. With base 100
        // and growth 1 a level stays cheap: 8 kills of 14 xp already make 112.
        const Valor game = dados().obter("game").clonar();
        game.fundir(J(R"({"xpCurve": {"base": 100, "growth": 1}})"));
        dados().trocar("game", game);
        abrir();
        // A failed ASSERT inside nascer leaves only that function; without the macro the setup
        // would go on with a hero who is not there.
        ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
        auto& pos = conexao(lia)->estado<Presenca>().pos;
        pos->x = pos->y = 330;
    }
    // What he has gained by it.
    double bater(const std::string& id, const char* descricao) {
        const double antes = conexao(lia)->ch["xp"].real();
        const Valor golpe = dic({{"id", id}, {"d", J(descricao)}, {"g", lista({1})}, {"x", 330}, {"y", 330}});
        // The hit is sent without waiting for an answer. The ping does wait, and by then the
        // server has gone through the hit, so the xp can be compared. The 1 in g is the damage: a
        // monster of 50 hp is left with 49.
        lia.rede.mandar("mob:golpes", dic({{"k", 1}, {"l", lista({golpe})}}));
        lia.pedir("ping");
        return conexao(lia)->ch["xp"].real() - antes;
    }
    Heroi lia;
};

}  // namespace

TEST_F(CombateTeste, OnlyMonstersOfTheServerCanBeKilledAndOnlyOnce) {
    const MobRef rato = servidor->monstros->criar(J(R"({"r": "VALE", "n": "Rato"})"), {330, 350});
    ASSERT_TRUE(rato);
    // These describe a monster instead of naming one that the server made, and the server must not
    // make one up from them. The last is not even an object.
    for (const char* inventado : {R"({"r": "VALE", "n": "Rato"})", R"({"pi": "VALE"})", "{}", "[]"})
        EXPECT_EQ(bater("inventado", inventado), 0) << inventado;
    EXPECT_TRUE(lia.aviso("mob:recusa")["l"][0].vista().starts_with("inventado: monstro que não existe"));
    // A monster that was made counts, for 14 xp. The second hit finds it dead; rato still holds
    // the object, so its id can be read.
    EXPECT_EQ(bater(rato->id, R"({"sv": 1})"), 14);
    EXPECT_EQ(bater(rato->id, R"({"sv": 1})"), 0);
}

// Whoever passes through stronger land is not hunted by the strongest of it.
TEST_F(CombateTeste, AnEliteComesOnlyForWhoIsNotFarBelowIt) {
    // A chance of 1 takes luck out of it: whether the elite comes depends on the levels alone.
    dados().trocar("game", [] {
        const Valor game = dados().obter("game").clonar();
        game.fundir(J(R"({"elite": {"spawnChance": 1}})"));
        return game;
    }());
    // Kills a Rato as a hero of the given level and tells by the log whether an elite came for it.
    // The region is replaced each time because the elite's level is part of its data.
    const auto vem_para = [&](int nivel, int elite) {
        const Valor terras = J(R"({"regions": [{"id": "VALE", "levelMin": 1, "monsters": [
            {"name": "Rato", "level": 1, "hp": 1, "xp": 14, "category": "comum"},
            {"name": "Rei", "hp": 900, "category": "elite"}]}]})");
        terras["regions"][0]["monsters"][1].por("level", elite);
        dados().trocar("regions", terras);
        conexao(lia)->ch.por("level", nivel);
        const MobRef rato = servidor->monstros->criar(J(R"({"r": "VALE", "n": "Rato"})"), {330, 350});
        rato->casa = "0,0";
        bater(rato->id, R"({"sv": 1})");
        passar(2);
        return registros("mob:elite") > 0;
    };
    // At level 9 an elite 3 levels higher stays away. At level 10 the bound is wider: 5 above is
    // too much, 4 is not.
    EXPECT_FALSE(vem_para(9, 12)) << "two levels are enough for a beginner";
    EXPECT_FALSE(vem_para(10, 15));
    EXPECT_TRUE(vem_para(10, 14));
}

// Else it bites on, and nobody can aim at it.
TEST_F(CombateTeste, WhatHardlyLivesIsNotToldAsFallen) {
    const MobRef rato = servidor->monstros->criar(J(R"({"r": "VALE", "n": "Rato"})"), {330, 350});
    ASSERT_TRUE(rato);
    rato->hp = 50;
    passar(1);  // he has seen it
    // Cut or rounded to the nearest, 0.3 would be told as 0, which reads as fallen. What still has
    // any hp must be told as at least 1.
    rato->hp = 0.3;
    passar(1);
    const Valor visto = lia.aviso("mobs:v");
    EXPECT_EQ(visto["l"][0][3], Valor(1)) << escrever_json(visto);
}

// His own game is often the first to say so.
TEST_F(CombateTeste, WhoFellReadsByWhom) {
    // The blow carries the name, the report of the death does not. So the name in jog:morte has to
    // be what the server kept from the blow.
    servidor->vida->golpe(conexao(lia), dic({{"dano", 10}}), "Rato");
    passar(3);  // it lands by itself
    lia.pedir("jogador:morri");
    EXPECT_EQ(lia.ouvir("jog:morte")["por"], Valor("Rato"));
}

TEST_F(CombateTeste, ANewLevelMakesAHeroWhole) {
    passar(1);
    EstadoVida& vida = conexao(lia)->estado<EstadoVida>();
    // A copy of the hp from before, while vida refers to the live state and shows what the new
    // level does to it.
    const double cheia = vida.hp;
    vida.hp = 1;
    // The bound ends the loop if the level never rises: 20 kills would give 280 xp.
    for (int i = 0; i < 20 && conexao(lia)->ch["level"].real() < 2; ++i) {
        const MobRef rato = servidor->monstros->criar(J(R"({"r": "VALE", "n": "Rato"})"), {330, 350});
        bater(rato->id, R"({"sv": 1})");
    }
    ASSERT_EQ(conexao(lia)->ch["level"], Valor(2));
    passar(1);
    // At least as much, not equal: a higher level may have more hp.
    EXPECT_GE(vida.hp, cheia);
}

TEST_F(CombateTeste, LootInTurnsGoesRoundThoseWhoAreNear) {
    Heroi bia, ana;
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    ASSERT_NO_FATAL_FAILURE(nascer(ana, "Ana"));
    for (Heroi* h : {&bia, &ana}) {
        // The invitation's number comes back to lia and is what the invited one has to answer
        // with.
        const Valor convite = lia.pedir("grupo:convidar", dic({{"persId", h->id}}))["convite"];
        ASSERT_TRUE(h->pedir("social:responder", dic({{"id", convite}, {"aceitar", true}}))["ok"].logico());
        auto& pos = conexao(*h)->estado<Presenca>().pos;
        // Bia stands beside lia, Ana 41 * 32 = 1312 px to the east, which is too far for a share.
        pos->x = h == &ana ? 330 + 41 * 32 : 330, pos->y = 330;
    }
    ASSERT_TRUE(lia.pedir("grupo:loot", dic({{"modo", "sequencia"}}))["ok"].logico());
    // Both count as having just acted, so that Ana is left out for the distance and not for
    // idleness. Lia acts by her own hits.
    for (Heroi* h : {&bia, &ana}) em_luta::agiu(conexao(*h));

    std::string quem;  // got the coins of each kill
    const auto ouro = [&](const Heroi& h) { return conexao(h)->ch["currency"]["bronze"].real(); };
    for (int i = 0; i < 4; ++i) {
        const double dela = ouro(lia), da_bia = ouro(bia), da_ana = ouro(ana);
        const MobRef rato = servidor->monstros->criar(J(R"({"r": "VALE", "n": "Rato"})"), {330, 350});
        bater(rato->id, R"({"sv": 1})");
        quem += ouro(lia) > dela ? "L" : ouro(bia) > da_bia ? "B" : ouro(ana) > da_ana ? "A" : "-";
    }
    // Lia deals every blow, yet the coins alternate, and Ana's turn is skipped rather than lost to
    // nobody, which would show as "-".
    EXPECT_EQ(quem, "LBLB");

    // A quest's elite is a deed for whom it was sent, and who stands there idle has no part in anything.
    dados().trocar("regions", J(R"({"regions": [{"id": "VALE", "levelMin": 1, "monsters": [
        {"name": "Rei", "level": 1, "hp": 1, "xp": 14, "category": "elite"}]}]})"));
    dados().trocar("quests", J(R"({"quests": [
        {"id": "e1", "etapas": [{"objetivos": [{"t": "matar", "alvo": "Rei"}]}]}]})"));
    ASSERT_TRUE(lia.pedir("missao:aceitar", dic({{"id", "e1"}}))["ok"].logico());
    const auto elites = [&](const Heroi& h) { return conexao(h)->ch["statsSrv"]["elites"].real(); };
    // Lia fells a Rei that carries sem_drop; the result tells whether bia got xp from it, though
    // she did not strike.
    const auto vencer = [&] {
        const MobRef rei = servidor->monstros->criar(J(R"({"r": "VALE", "n": "Rei"})"), {330, 350},
                                                     [](MobDoServidor& m) { m.sem_drop = true; });
        // One hit of 1 has to be enough, whatever hp the elite was made with.
        rei->hp = 1;
        const double xp = conexao(bia)->ch["xp"].real();
        bater(rei->id, R"({"sv": 1})");
        return conexao(bia)->ch["xp"].real() > xp;
    };
    EXPECT_TRUE(vencer());
    // Both share the xp, but the deed goes to lia alone, who has taken the quest. The second Rei
    // adds nothing, as the quest's one kill is done.
    EXPECT_EQ(elites(lia), 1);
    EXPECT_EQ(elites(bia), 0);
    vencer();
    EXPECT_EQ(elites(lia), 1) << "she has beaten it";
    // Bia last acted before the four kills, so 61 seconds more put her past the minute.
    JS::desloc += 61000;
    EXPECT_FALSE(vencer()) << "for a minute she has done nothing";
    // The shift is shared by the whole process and would reach into the tests after this one.
    JS::desloc = 0;
}

// From a ship, out of a town, across the water.
TEST_F(CombateTeste, WhoCannotBeStruckStrikesNobody) {
    const MobRef rato = servidor->monstros->criar(J(R"({"r": "VALE", "n": "Rato"})"), {330, 350});
    ASSERT_TRUE(rato);
    Posicao& pos = *conexao(lia)->estado<Presenca>().pos;
    // From the boat the hit must fail in three ways: no xp, no hp lost, and a mob:hp notice that
    // puts her game right, since it has already shown the damage.
    pos.barco = dic({{"t", "bote"}});
    EXPECT_EQ(bater(rato->id, R"({"sv": 1})"), 0);
    EXPECT_EQ(rato->hp, rato->max);
    EXPECT_EQ(lia.aviso("mob:hp")["l"][0][1].real(), rato->max) << "his game sees it whole";
    pos.barco = {};
    // Asks whether the monster may strike back at her at a given y. Her x stays the same, so 900
    // is 550 px away from it and 1200 is 850.
    const auto revida = [&](double y) {
        demorar(1100);
        pos.y = y;
        return servidor->monstros->revide.pode(*rato, conexao(lia));
    };
    EXPECT_TRUE(revida(900));
    EXPECT_FALSE(revida(1200)) << "it does not swim";
    pos.y = 330;
    demorar(1100);
    // The same hit counts once she is ashore and near, so it was the place that made it fail
    // before.
    EXPECT_EQ(bater(rato->id, R"({"sv": 1})"), 14);
}

// He stands behind a wall: it comes round, as hurt as it is. Whom a skill holds does not give up either.
TEST_F(CombateTeste, AMonsterFindsTheWayAroundAWall) {
    const MobRef rato =
        servidor->monstros->criar(J(R"({"r": "VALE", "n": "Rato"})"), {117.5 * 32, 19.5 * 32});
    ASSERT_TRUE(rato);
    // It has to outlive the hit that angers it. The two stand in one row, 4.5 tiles or 144 px
    // apart, with the wall between them.
    rato->max = rato->hp = 50;
    Posicao& pos = *conexao(lia)->estado<Presenca>().pos;
    pos.x = 122 * 32, pos.y = 19.5 * 32;
    bater(rato->id, R"({"sv": 1})");
    // The stamp in perto is a minute old, as if it had come no nearer for that long, while raiz
    // holds it for another 300 ms. Being held must not make it turn home.
    rato->perto = {rato->pos, 0, JS::agora() - 60000};
    rato->ef.raiz = JS::agora() + 300;
    EXPECT_TRUE(ate([&] { return rato->st == 'a'; }, 12));
    EXPECT_LT(rato->pos.distancia({pos.x, pos.y}), 64);
    passar(0.2);
    demorar(5000);
    pos.x += 5 * 32;  // he leaps back, after a while
    passar(0.5);
    EXPECT_EQ(rato->st, 'c');
    // 50 less the one hit: had it given up and been healed in between, it would be whole again.
    EXPECT_EQ(rato->hp, 49);
}

// Without any skill, four times a second.
TEST_F(CombateTeste, NobodyKeepsAMonsterAwayOrLeadsItToBeginners) {
    constexpr double SEGUNDOS = 15, CADA_MS = 250, PASSO_PX = 80;
    const MobRef rato = servidor->monstros->criar(J(R"({"r": "VALE", "n": "Rato"})"), {330, 350});
    ASSERT_TRUE(rato);
    // Reports a push along x and returns how far the server let it go, or 0 if it took none. The
    // reset keeps an earlier push from being counted again.
    const auto empurrar = [&](double px) {
        rato->empurra.reset();
        lia.rede.mandar(
            "mob:empurrar",
            dic({{"l", lista({dic({{"id", rato->id}, {"x", rato->pos.x + px}, {"y", rato->pos.y}})})}}));
        lia.pedir("ping");
        return rato->empurra ? std::abs(rato->empurra->para.x - rato->empurra->de.x) : 0;
    };
    double longe = 0;
    for (double ms = 0; ms < SEGUNDOS * 1000; ms += CADA_MS) {
        demorar(static_cast<int64_t>(CADA_MS));
        longe += empurrar(PASSO_PX);
    }
    // It walks back at some hundred pixels a second: for most of the time it stands beside him.
    EXPECT_GT(longe, 0);
    // 60 pushes of 80 px would make 4800 px if all were granted. The bound is 15 * 100 / 4 = 375,
    // so fewer than five full ones may pass.
    EXPECT_LT(longe, SEGUNDOS * 100 / 4);

    demorar(60000);
    // Its home lies 13 * 32 = 416 px to the west, and the push goes east.
    rato->lar = {rato->pos.x - 13 * 32, rato->pos.y};
    EXPECT_EQ(empurrar(PASSO_PX), 0) << "not farther from its home";
    // Monster and home now share one spot, so the distance from home is out of the question. The
    // push away from her is granted right after the one towards her is refused: it is the
    // direction that counts.
    rato->pos = rato->lar = pos(lia) + Vec2(200, 0);
    EXPECT_EQ(empurrar(-PASSO_PX), 0) << "to his feet it walks";
    EXPECT_GT(empurrar(PASSO_PX), 0);
    lia.rede.mandar("mob:efeito", dic({{"l", lista({dic({{"id", rato->id}, {"provAte", 20000}})})}}));
    lia.pedir("ping");
    EXPECT_EQ(rato->ef.provocado, 0) << "he knows no skill that provokes";
}

TEST_F(CombateTeste, WhoComesInAnewFindsTheFightAsItWas) {
    const MobRef rato = servidor->monstros->criar(J(R"({"r": "VALE", "n": "Rato"})"), {330, 350});
    ASSERT_TRUE(rato);
    rato->max = rato->hp = 500;
    rato->atq_em = JS::agora() + 1e6;                         // its first blow would fell her
    conexao(lia)->estado<PosicaoSalva>().mundo = {700, 330};  // far enough from the town
    pos(lia).x = rato->pos.x = 700;
    bater(rato->id, R"({"sv": 1})");
    ASSERT_EQ(rato->alvo.jogador, conexao(lia));
    // Leaves and comes back after the given seconds. The monster must let go of her at once, since
    // nobody is there to be its target.
    const auto voltar = [&](double depois_s) {
        servidor->entrada->deixar(conexao(lia));
        EXPECT_FALSE(rato->alvo);
        passar(depois_s);
        ASSERT_TRUE(entrar(lia, lia.id)["ok"].logico());
    };
    // After 0 and 2 seconds it hunts her again with its threat kept; after 11 the threat is gone.
    for (const double s : {0.0, 2.0}) {
        voltar(s);
        EXPECT_EQ(rato->alvo.jogador, conexao(lia)) << s;
        EXPECT_GT(rato->ameaca_de(conexao(lia)->id), 0);
    }
    voltar(11);
    EXPECT_EQ(rato->ameaca_de(conexao(lia)->id), 0);
}

TEST_F(CombateTeste, WhoComesInOnAnotherLineIsStruckAllTheSame) {
    // A second line to the same account, opened with lia's token. It plays Bia first, so that it
    // is already in the world when it takes over lia.
    Heroi volta;
    ASSERT_TRUE(volta.entrar(servidor->porta()));
    ASSERT_TRUE(volta.pedir("sessao", dic({{"token", conexao(lia)->token}}))["ok"].logico());
    const Valor bia = volta.pedir(
        "pers:criar",
        dic({{"nome", "Bia"}, {"classe", "guerreiro"}, {"faccao", "zavivu"}}))["personagem"]["id"];
    ASSERT_TRUE(entrar(volta, bia.inteiro())["ok"].logico());
    const Conexao::Ref outra_linha = conexao(volta);

    conexao(lia)->estado<PosicaoSalva>().mundo = {700, 330};  // far enough from the town
    pos(lia).x = 700;
    const MobRef rato = servidor->monstros->criar(J(R"({"r": "VALE", "n": "Rato"})"), {700, 350});
    ASSERT_TRUE(rato);
    rato->atq_em = JS::agora() + 1e6;  // but for this blow
    // The blow is aimed at the old line. entrar is called directly, with no time passing in
    // between, so the hero changes lines while the blow is on its way.
    servidor->monstros->golpes.atacar(rato, {conexao(lia), nullptr}, GolpesDeMonstros::Tipo::Corpo,
                                      JS::agora());
    ASSERT_TRUE(servidor->entrada->entrar(outra_linha, dic({{"id", lia.id}}))["ok"].logico());
    passar(0.5);
    EXPECT_EQ(volta.ouvir("jog:golpe")["de"].vista(), rato->id);
}

TEST_F(CombateTeste, WhoLeavesIsOutOfReachOfEachBlowOnItsWay) {
    using Tipo = GolpesDeMonstros::Tipo;
    const MobRef rato = servidor->monstros->criar(J(R"({"r": "VALE", "n": "Rato"})"), {330, 350});
    ASSERT_TRUE(rato);
    // Each kind of blow is under way when its target leaves, and 1.5 seconds let it run out.
    // Nothing is expected of the blow itself; the server must bear it and let her in again.
    for (const Tipo tipo : {Tipo::Corpo, Tipo::Projetil, Tipo::Skill}) {
        servidor->monstros->golpes.atacar(rato, {conexao(lia), nullptr}, tipo, JS::agora());
        servidor->entrada->deixar(conexao(lia));
        passar(1.5);
        ASSERT_TRUE(entrar(lia, lia.id)["ok"].logico());
    }
}
