// What the player's game says of his quests, while the server is still answering.
#include "cliente/base/config_jogo.h"
#include "cliente/jogo/missoes/guia_missao.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "comum/dados.h"
#include "testes/casa/visita_inteira.h"

namespace {

struct Missoes : VisitaInteira {
    // The test framework builds the fixture before it calls SetUp, so this small quest list
    // already lies in place when the visit begins: one quest of a single stage with a single
    // objective.
    Missoes() {
        dados().trocar("quests", json_ou_nulo(R"({"npcs": {"lia": {"nome": "Lia"}}, "quests": [
            {"id": "a1", "nome": "Ratos", "npc": "lia", "etapas": [{"objetivos": [{"t": "matar"}]}]}]})"));
    }
};

}  // namespace

TEST_F(Missoes, AnAbandonedQuestDoesNotComeBack) {
    MissoesCliente& missoes = *jogo->missoes;
    ASSERT_EQ(missoes.aceitar("a1"), "");
    ASSERT_TRUE(jogar_ate([] { return MissoesCliente::ativa("a1"); }));
    // The server has seen nobody fall: refused, the game asks at once what it knows of his quests.
    missoes.evento("matar", dic({{"nome", "Rato"}}));
    // An empty text means that the game itself had nothing against it. The server's refusal comes
    // later, so the next line waits until a1 is no longer being asked for.
    ASSERT_EQ(missoes.entregar("a1"), "");
    ASSERT_TRUE(jogar_ate([&] { return !missoes.pedindo("a1"); }));
    EXPECT_EQ(missoes.abandonar("a1"), "");
    // One more round, so that a late answer still on its way would have the chance to put the
    // quest back before the check.
    jogar(1);
    EXPECT_FALSE(MissoesCliente::ativa("a1"));
}

TEST_F(Missoes, WhatTheServerDoesNotHoldIsTakenOnAgainOrLeavesTheList) {
    // The key is made of the city C and the npc longe of the quests below. a1 hangs on this far
    // npc, while a2 names perto, who is not among the npcs and so has no place at all.
    dados().trocar("cities", json_ou_nulo(R"({"npcAjuste": {"pos": {"npc_C_q_longe": [9000, 9000]}}})"));
    dados().trocar("quests", json_ou_nulo(R"({"npcs": {"longe": {"nome": "Lia", "cidade": "C", "dx": 0}},
        "quests": [
            {"id": "a1", "nome": "Ratos", "npc": "longe", "paralela": true, "etapas": [{"objetivos": [{"t": "matar"}]}]},
            {"id": "a2", "nome": "Orcs", "npc": "perto", "paralela": true, "etapas": [{"objetivos": [{"t": "matar"}]}]}
        ]})"));
    // Written straight into the game's own state, without aceitar: the hero believes that he has
    // both quests and the server holds neither.
    for (const char* id : {"a1", "a2"}) {
        estado().character["quests"].juntar(id);
        estado().character["questProg"].por(id, dic({{"e", 0}, {"c", lista()}}));
    }
    ASSERT_TRUE(jogar_ate([&] { return JS::v(cx->ch["missoesSrv"]["aceitas"]["a2"]); }));
    EXPECT_FALSE(MissoesCliente::ativa("a1"));
    EXPECT_TRUE(MissoesCliente::ativa("a2"));
    // The pattern takes every tipo that ends in falar-longe. That a1 leaves the list must leave no
    // such row behind.
    EXPECT_TRUE(linha("SELECT 1 FROM registros WHERE tipo LIKE '%falar-longe'").nulo());
}

// What he hunted is paid when he comes by; meanwhile others live where he is.
TEST_F(Missoes, TheArrowDoesNotLeadFarBackForAHunt) {
    dados().trocar(
        "cities",
        json_ou_nulo(
            R"({"npcAjuste": {"pos": {"npc_C_q_perto": [900, 400], "npc_C_q_longe": [9000, 400]}}})"));
    // The quest is the same in both rounds; just its npc changes, and with him the distance, 900
    // or 9000 across.
    const Valor quem = json_ou_nulo(R"({"nome": "Lia", "cidade": "C", "dx": 0})"),
                caca = json_ou_nulo(
                    R"({"id": "a1", "nome": "Ratos", "cadeia": "Caçador de Orvanth", "paralela": true,
                                        "etapas": [{"objetivos": [{"t": "nivel"}]}]})");
    estado().character["quests"].juntar("a1");
    estado().character["questProg"].por("a1", dic({{"e", 0}, {"c", lista()}}));
    // The server's side must hold the quest too, or it would be a quest that the server does not
    // know, as in the test above, and could leave the list.
    cx->ch.dic_em("missoesSrv").dic_em("aceitas").por("a1", 1);
    for (const char* onde : {"perto", "longe"}) {
        // Copies of a Valor share their dictionary. Without clonar the second round would write
        // into the quest that dados was given in the first.
        const Valor dela = caca.clonar();
        dela.por("npc", onde);
        dados().trocar("quests",
                       dic({{"npcs", dic({{"perto", quem}, {"longe", quem}})}, {"quests", lista({dela})}}));
        viver(1000);
        const auto& rumo = jogo->guia->rumo();
        // For perto both halves must hold: a target, and a1 as its quest. For longe it is enough
        // that one fails, so the arrow may point to something else. The string_view compares the
        // letters, not the pointers.
        EXPECT_EQ(rumo.alvo && rumo.missao["id"].vista() == "a1", onde == std::string_view("perto")) << onde;
    }
}

TEST_F(Missoes, ThePackagesArrowShowsOnlyWhileHeCarriesOne) {
    config().s = dic({{"pacoteDestino", "porto"}});
    // The destination stays set through all three rounds, so the inventory alone decides. The last
    // false shows that the arrow also goes away again once the package is gone.
    for (const bool leva : {false, true, false}) {
        estado().character["inventory"].por(0, leva ? dic({{"id", "ITM_PACOTE_v01"}, {"qty", 1}}) : Valor());
        viver(1000);
        EXPECT_EQ(jogo->guia->rumo().pacote, leva);
    }
    // The settings are reached through a function and not through the fixture, so they are emptied
    // here lest the next test find them.
    config().s = dic();
}

TEST_F(Missoes, WhomAHeroFollowedTheNextOneDoesNot) {
    // The settings say whose they are: heroi 1. They are saved on the server first, so that
    // loading them for hero 2 brings back what hero 1 followed and puts the rule to the test.
    const Valor dele = dic({{"npcRastreado", "npc_a"}, {"guiaMissao", "a1"}, {"heroi", 1}, {"uiScale", 1.2}});
    ASSERT_TRUE(pedir("config:salvar", dic({{"config", dele}}))["ok"].logico());
    for (const int heroi : {1, 2}) {
        // A clone, because the next line and do_heroi may write into it, and the second round must
        // start from the same settings.
        config().s = dele.clonar();
        config().s.por("pacoteDestino", "porto");
        config().do_heroi(heroi);
        laco().iniciar(config().carregar_servidor());
        jogar(1);
        // For hero 1 all three must still be there, for hero 2 all three must be null, even after
        // the server's copy was loaded.
        for (const char* chave : {"npcRastreado", "guiaMissao", "pacoteDestino"})
            EXPECT_EQ(config().s[chave].nulo(), heroi == 2) << chave;
        EXPECT_EQ(config().s["uiScale"].real(), 1.2) << "that is the player's own";
    }
    // No heroi stands here, and off is a choice of the player rather than a quest, so a change of
    // hero must let it be.
    config().s = dic({{"guiaMissao", "off"}});
    config().do_heroi(3);
    EXPECT_EQ(config().s["guiaMissao"].vista(), "off") << "and so is this";
    config().s = dic();
}
