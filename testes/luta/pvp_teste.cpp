// Two players fight: what the hero's game shows of it is what the server counts.
#include "cliente/jogo/classes/ultimates.h"
#include "cliente/jogo/habilidades/buffs_jogo.h"
#include "cliente/jogo/habilidades/habilidades_cliente.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/jogo/pvp/pvp_cliente.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "comum/dados.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/mundo_servidor.h"
#include "testes/casa/visita_inteira.h"

namespace {

// Each attribute has the same value at level 1 and at level 60, so the numbers of a fight do not
// hang on the level. COLHEITA starts from the hero himself and FURIA from an enemy; PROVOCA and
// REDE have neither base60 nor coefficient, which is what sets them apart as skills without
// damage.
constexpr const char* CLASSES = R"({"iniciante": {"ligado": true, "criarSoIniciais": true}, "classes": [
    {"id": "guerreiro", "inicial": true, "specializations": [{"id": "livre",
    "attributes": {"hp1": 500, "hp60": 500, "mana1": 100, "mana60": 100, "atq1": 50, "atq60": 50, "mag1": 10,
                   "mag60": 10, "def1": 1, "def60": 1, "mdef1": 1, "mdef60": 1},
    "skills": [{"id": "CORTE", "name": "Corte", "targetType": "enemy", "areaShape": "single", "coefficient": 1},
               {"id": "COLHEITA", "name": "Colheita", "combatProfile": "bxColheita", "targetType": "self", "areaShape": "circle",
                "areaRadiusTiles": 8, "cooldownMs": 1000, "base60": 59, "coefficient": 1.8, "costPercent": 1,
                "bx": {"fracaFator": 0.5, "velM": 9, "partMs": 6000, "curaPctVida": 0.04}},
               {"id": "FURIA", "name": "Fúria", "combatProfile": "furiaEspirito", "targetType": "enemy", "areaShape": "single",
                "rangeTiles": 9, "cooldownMs": 1000, "base60": 85, "coefficient": 2.6, "costPercent": 1,
                "furia": {"semPetRecarga": 0.25, "buffMs": 10000, "danoMult": 2, "durMaisMs": 5000}},
               {"id": "PROVOCA", "name": "Provoca", "targetType": "enemy", "areaShape": "single", "rangeTiles": 9, "cooldownMs": 1000},
               {"id": "REDE", "name": "Rede", "targetType": "enemy", "areaShape": "circle", "rangeTiles": 9,
                "areaRadiusTiles": 2, "cooldownMs": 1000}]}]}]})";

// Brings a second hero, Rui, into the visited world as an enemy, and lets a test begin only once
// the hero's game both sees him and may attack him. Rui is driven through his own connection,
// while ele is the same man as the server holds him.
class PvpNoCliente : public VisitaInteira {
  protected:
    void SetUp() override {
        // Before the base SetUp and before Rui is born, so that both already find these classes.
        dados().trocar("classes", json_ou_nulo(CLASSES));
        VisitaInteira::SetUp();
        // A fatal failure inside nascer leaves just nascer. This wrapper makes SetUp stop as well,
        // instead of going on with half a hero.
        ASSERT_NO_FATAL_FAILURE(nascer(rui, "Rui"));
        ele = conexao(rui);
        ele->pers->faccao = "rerez";  // their sides are at war
        jogo->outros->minha_faccao = "zavivu";
        rui.rede.mandar("pos", dic({{"x", 520}, {"y", 395}}));
        jid = MundoServidor::jid(*ele);
        ASSERT_TRUE(jogar_ate([&] { return jogo->outros->onde(jid).has_value(); }));
        // His faction was changed directly in the server's memory after he had come in, so he is
        // announced again. Until that news arrives the game cannot know that he is an enemy, hence
        // the second wait.
        servidor->mundo->anunciar(ele);
        ASSERT_TRUE(jogar_ate([&] { return jogo->pvp->atacavel(jid); }));
        acaso({0.5});  // nobody dodges
    }
    Heroi rui;
    Conexao::Ref ele;
    // The name by which the game knows Rui, taken from his connection. It is valid only after
    // SetUp.
    std::string jid;
};

}  // namespace

TEST_F(PvpNoCliente, AChosenPlayerIsFollowedAndStruckUntilHeFalls) {
    // Choosing an enemy is enough to start the fight: no skill is used before the wait for his
    // loss of life.
    jogo->pvp->selecionar(jid);
    const double cheia = servidor->vida->estado(ele).hp;
    ASSERT_TRUE(jogar_ate([&] { return servidor->vida->estado(ele).hp < cheia; }));
    // He falls on the server alone. The game has to hear of it and drop him as its target, which
    // shows as an empty atacando.
    servidor->vida->morrer(ele, "Lia");
    ASSERT_TRUE(jogar_ate([&] { return jogo->pvp->atacando().empty(); }));
    std::string dito;
    jogo->dito.ligar(jogo->No::vida(), [&](const Dito& d) { dito = d.texto; });
    // One bar with CORTE in its first place, so that usar(0) means that skill. The refusal is told
    // through dito and carries the skill's name.
    estado().character.por("barSets", lista({lista({"CORTE"})}));
    jogo->habilidades->usar(0);
    EXPECT_EQ(dito, "Corte: o alvo já caiu.");
    servidor->vida->renascer(ele, true);
    ASSERT_TRUE(jogar_ate([&] { return jogo->pvp->atacavel(jid); }));
    EXPECT_EQ(jogo->pvp->atacando(), "") << "who wakes up is not hunted on";
}

// Of a harvest of souls, and of a spirit that he has not called.
TEST_F(PvpNoCliente, SkillsStrikeAPlayerWhereNoMonsterIs) {
    for (const char* id : {"COLHEITA", "FURIA"}) {
        // The server's hero and the game's copy of him get the same bar, so that both mean the
        // same skill by place 0.
        for (const Valor& ch : {cx->ch, estado().character})
            ch.por("barSets", lista({lista({id})})), ch.por("barSet", 0);
        jogo->pvp->alvo = jid;
        // Read anew in each round: the second skill must take life from what the first one left.
        const double cheia = servidor->vida->estado(ele).hp;
        jogo->habilidades->usar(0);
        EXPECT_TRUE(jogar_ate([&] { return servidor->vida->estado(ele).hp < cheia; })) << id;
    }
}

TEST_F(PvpNoCliente, WhatOnlyHoldsMonstersIsNotSpentOnAPlayer) {
    std::vector<std::string> dito;
    jogo->dito.ligar(jogo->No::vida(), [&](const Dito& d) { dito.push_back(d.texto); });
    estado().character.por("barSets", lista({lista({"PROVOCA", "REDE"})})),
        estado().character.por("barSet", 0);
    jogo->pvp->selecionar(jid);
    for (const int i : {0, 1}) {
        jogo->habilidades->usar(i);
        // Both skills have a cooldown of 1000 ms, so a remaining time of 0 proves that the refused
        // use did not start it.
        EXPECT_EQ(jogo->habilidades->falta(jogo->habilidades->skill_da_barra(i)), 0) << i;
    }
    // The whole list is compared: one message for each try, in the order of the places, and
    // nothing else said in between.
    EXPECT_EQ(dito, (std::vector<std::string>{"Provoca: só funciona em monstros.",
                                              "Rede: só funciona em monstros."}));
}

// It strikes one, and he has chosen a monster that is too far away.
TEST_F(PvpNoCliente, AnUltimateIsNotSpentOnNobody) {
    dados().obter("classes").por("terceira", json_ou_nulo(R"({"classes": {"guerreiro": {"ultimates": [
        {"id": "U", "ult": "atk", "fx": "execucao", "targetType": "enemy", "rangeTiles": 9, "base60": 85}]}}})"));
    // The hero's own part: the third class is switched on and its ultimate U is chosen. The line
    // above supplies what U is.
    estado().character.por("terceira", dic({{"on", true}, {"ult", "U"}}));
    jogo->pvp->selecionar(jid);
    const Alvo longe = jogo->monstros->criar(dic({{"name", "Alvo"}, {"level", 1}, {"hp", 9}}),
                                             jogo->jogador->centro() + Vec2(900, 0));
    // The round that must refuse comes first. The other way round, the charge begun for the player
    // could still be running when the monster's turn came.
    for (const bool em_monstro : {true, false}) {
        // A chosen monster goes before the chosen player, even out of reach. With an empty Alvo
        // the choice falls back on Rui, who is still selected, and the charge begins.
        jogo->monstros->selecionado = em_monstro ? longe : Alvo();
        jogo->ultimates->usar();
        EXPECT_EQ(jogo->ultimates->carregando(), !em_monstro);
    }
}

TEST_F(PvpNoCliente, WhoRisesInSightIsReadAtHisNewLevel) {
    Heroi lia;
    // No new hero is born: this one takes the id of the hero who is already playing, so that the
    // change of level falls on him while Rui looks on.
    lia.id = cx->pers_id();
    mudar(lia, [](const Valor& ch) { ch.por("level", 12); });
    EXPECT_TRUE(jogar_ate([&] { return rui.aviso("jog+")["nivel"] == Valor(12); }));
}

TEST_F(PvpNoCliente, AnothersBlowCostsTheHeroWhatTheServerCounts) {
    rui.rede.mandar("pos", dic({{"x", 430}, {"y", 395}}));
    // A request waits for its answer, so by then the new position sent just before has been read,
    // and the blow is struck from close by.
    rui.pedir("ping");
    const double cheia = estado().character["hp"].real();
    const Valor golpe = dic({{"alvo", MundoServidor::jid(*cx)}, {"d", 30}});
    // The 30 is what Rui claims. What counts is the dano in the server's answer, and both checks
    // below reckon with that.
    const double dano = rui.pedir("pvp:golpe", golpe)["dano"].real();
    ASSERT_GT(dano, 0);
    jogar(1);
    EXPECT_EQ(estado().character["hp"].real(), cheia - dano);
    EXPECT_EQ(servidor->vida->estado(cx).hp, cheia - dano);
}

TEST_F(PvpNoCliente, WhatKeepsHurtingIsSoftenedByWhatHeWears) {
    // Cloned first, so that the marks are not written into the game data in use; males is a part
    // of the clone, and what is put there shows in game.
    const Valor game = dados().obter("game").clonar(), males = game.dic_em("buffsTalento");
    for (const char* k : {"queimadura", "queimaduraFrio", "sangramentoHeroi", "veneno"})
        males.por(k, dic({{"dot", true}}));
    dados().trocar("game", game);
    // The game is asked for sangramento, while the data keeps its mark under sangramentoHeroi. The
    // other three have one name in both places.
    const std::pair<const char*, const char*> casos[] = {{"queimadura", "resFogo"},
                                                         {"queimaduraFrio", "resGelo"},
                                                         {"sangramento", "resSangue"},
                                                         {"veneno", "resVeneno"}};
    for (const auto& [dano, contra] : casos) {
        const Valor veste =
            dic({{"soma", dic({{contra, 0.75}})}, {"value", 1}, {"until", JS::agora() + 60000}});
        // The list is replaced in each round, so just the resistance against the present harm is
        // worn.
        estado().character.por("buffsServidor", lista({veste}));
        const double antes = estado().character["hp"].real();
        jogo->buffs->aplicar_no_heroi(dano, 1000, 1, 40, true);  // one beat of it
        viver(1100);
        // Of 40 a resistance of 0.75 leaves 40 * (1 - 0.75) = 10. The 1100 ms reach past one beat
        // of 1000 and not to a second, so the difference must be exactly one beat.
        EXPECT_EQ(antes - estado().character["hp"].real(), 10) << dano;
    }
}

TEST_F(PvpNoCliente, AFriendWhoIsChosenToBeHealedIsNotStruck) {
    estado().character.por("party", dic({{"id", 1}, {"members", lista({jogo->jid, jid})}}));
    PvpCliente& pvp = *jogo->pvp;
    // Opening the card of a party member chooses him for help and not for a fight: he is neither
    // in aim nor handed out as a target at 400.
    pvp.membro(jid);  // his card
    EXPECT_FALSE(pvp.atacar());
    EXPECT_FALSE(pvp.na_mira());
    EXPECT_EQ(pvp.alvo_jogador({}, 400), "");
    // Even choosing him outright does not aim at him yet. It takes the explicit atacar that
    // follows, which now answers true.
    pvp.selecionar(jid);
    EXPECT_FALSE(pvp.na_mira());
    EXPECT_TRUE(pvp.atacar()) << "whoever wants to can";
    EXPECT_TRUE(pvp.na_mira());
}
