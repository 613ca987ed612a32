// Quests as the player's game shows them: whose turn it is, what moves them on, when they are ready.
#include "cena.h"
#include "cliente/jogo/missoes/conselheiro.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "cliente/jogo/missoes/objetivos.h"
#include "cliente/jogo/net_jogo.h"
#include "motor/valores/json.h"

namespace {

// Plays quests from small tables and checks the marks above those who give them, the advice on
// what is too hard or comes first, and the keys by which guidance is told apart. The state they
// share is estado().character: tomar writes a quest into it and emits net->mudou, matar sends a
// kill to missoes, and the checks read the outcome through MissoesCliente, Conselheiro and
// Objetivos. The game is never started with iniciar; the constructor makes just the record's
// keeper and the quests, in that order. Tests that need other quests swap the tables first.
struct Pedidas : CenaDeTeste {
    Jogo& jogo = palco.raiz().criar<Jogo>();
    MissoesCliente* missoes = nullptr;
    std::vector<std::string> ditos;

    Pedidas() {
        dados().trocar("quests",
                       *ler_json(R"({"npcs": {"lia": {"nome": "Lia"}, "rui": {"nome": "Rui"}}, "quests": [
            {"id": "a1", "nome": "Ratos", "npc": "lia", "npcFim": "rui", "etapas": [
                {"objetivos": [{"t": "matar", "alvo": "familia:RATO", "qtd": 2, "texto": "Derrote 2 ratos"}]},
                {"titulo": "Um botão morno", "objetivos": [{"t": "nivel", "texto": "Olhe bem"}]}]},
            {"id": "a2", "nome": "Depois", "npc": "lia", "etapas": [{"objetivos": [{"t": "falar"}]}]}]})"));
        estado().character = dic({{"level", 3}, {"classId", "tanque"}});
        jogo.net = &jogo.criar<NetJogo>(jogo);
        jogo.dito.ligar(jogo.No::vida(), [this](const Dito& d) { ditos.push_back(d.texto); });
        missoes = jogo.missoes = &jogo.criar<MissoesCliente>(jogo);
        quadros(1);
    }
    ~Pedidas() override { jogo.liberar(); }
    // Puts the quest straight into the record with nothing done yet, without asking aceitar. The
    // signal is needed because a change written into the record does not announce itself.
    void tomar(const char* id) {
        estado().character["quests"].juntar(id);
        estado().character["questProg"].por(id, dic({{"e", 0}, {"c", lista()}}));
        jogo.net->mudou.emitir();
    }
    // The name is the same for every kill, so it is the family that decides whether "familia:RATO"
    // is met.
    void matar(const char* familia) { missoes->evento("matar", dic({{"nome", "X"}, {"familia", familia}})); }
};

}  // namespace

TEST_F(Pedidas, AQuestMovesOnUntilItsTakerWaitsForIt) {
    EXPECT_EQ(missoes->marca("lia"), "!");
    // a2 states no condition of its own, yet it has to wait for a1, which stands before it in the
    // table.
    EXPECT_EQ(missoes->falta_para(RegrasMissoes::missao("a2")), "depois de “Ratos”");
    EXPECT_EQ(missoes->aceitar("a2"), "missão indisponível");

    tomar("a1");
    EXPECT_EQ(missoes->marca("lia"), "");  // he has nothing more; the other one waits
    EXPECT_EQ(missoes->marca("rui"), "…");
    // Only the rat counts towards the quest, so 1 of 2 is done.
    matar("RATO"), matar("ORC");
    EXPECT_EQ(missoes->progresso(RegrasMissoes::missao("a1"))[0].fez, 1);
    // A refusal comes back as the reason in words. abandonar, further down, returns an empty text
    // when it has worked.
    EXPECT_EQ(missoes->entregar("a1"), "ainda falta cumprir os objetivos");
    // The second rat ends the first stage. The next one asks for a level without saying which, so
    // it is met already and the quest becomes ready within the same event.
    matar("RATO");
    // The place speaks for itself: its stage is true at once.
    EXPECT_EQ(MissoesCliente::etapa(RegrasMissoes::missao("a1"))["titulo"].vista(), "Um botão morno");
    EXPECT_EQ(missoes->marca("rui"), "?");
    // These are all the lines, in this order: neither taking the quest nor the first rat says
    // anything.
    EXPECT_THAT(ditos, testing::ElementsAre("Ratos: Um botão morno.",
                                            "Missão pronta: Ratos. Volte a falar com Rui."));
    // The count of kills takes in the orc, which the quest passed over.
    EXPECT_EQ(estado().character["stats"]["mortes"].real(), 3);

    // Given up, it is offered again at once.
    EXPECT_EQ(missoes->abandonar("a1"), "");
    EXPECT_EQ(missoes->marca("lia"), "!");
    EXPECT_EQ(missoes->marca("rui"), "");
}

TEST_F(Pedidas, NobodyIsLedAmongMonstersFarAboveHim) {
    // Each call writes the table and the record anew, so the cases do not depend on one another. 0
    // means that nothing speaks against going; any other number is the level to wait for.
    const auto cedo = [&](double nivel, const char* objetivo) {
        dados().trocar("quests",
                       dic({{"quests", lista({*ler_json(R"({"id": "a1", "nivel": 10, "npc": "lia", "etapas": [
            {"objetivos": [)" + std::string(objetivo) + "]}]}")})}}));
        estado().character.por("level", nivel);
        estado().character.por("quests", lista({"a1"}));
        estado().character.por("questProg", dic({{"a1", dic({{"e", 0}, {"c", lista()}})}}));
        return Conselheiro::cedo(RegrasMissoes::missao("a1"));
    };
    // The quest is of level 10, and one level below it is enough: at 5 the answer is 9, and at 9
    // it is 0.
    EXPECT_EQ(cedo(5, R"({"t": "matar", "alvo": "Tabelião Torto"})"), 9);
    EXPECT_EQ(cedo(9, R"({"t": "matar", "alvo": "Tabelião Torto"})"), 0);
    EXPECT_EQ(cedo(5, R"({"t": "falar", "alvo": "lia"})"), 0) << "talking hurts nobody";
    // A walk is as hard as those who live where it ends.
    dados().trocar("world", *ler_json(R"({"widthTiles": 100, "heightTiles": 100, "regions": {
        "CAMPO": {"center": [0.1, 0.1]}, "COVIL": {"center": [0.8, 0.8]}}})"));
    dados().trocar("regions", *ler_json(R"({"regions": [
        {"id": "CAMPO", "monsters": [{"name": "Rato", "familia": "RATO", "level": 5}]},
        {"id": "COVIL", "monsters": [{"name": "Orc", "familia": "ORC", "level": 30}]}]})"));
    EXPECT_EQ(cedo(5, R"({"t": "regiao", "alvo": "CAMPO"})"), 0);
    // The orcs of level 30 make the walk too hard for him, but the level to wait for is still 9,
    // which follows from the quest's 10 and not from theirs.
    EXPECT_EQ(cedo(5, R"({"t": "regiao", "alvo": "COVIL"})"), 9);
}

TEST_F(Pedidas, WhoeverAsksTooMuchOfHimComesLast) {
    estado().character.por("level", 9);
    // The smaller number has its turn first.
    const auto vez = [](const char* q) { return Conselheiro::vez(*ler_json(q)); };
    // For a player of level 9 the story comes first, even one level above him. Then comes a side
    // quest of his own level, then one he has long outgrown, and last a quest four levels above
    // him.
    const int historia = vez(R"({"nivel": 10})"), ao_lado = vez(R"({"nivel": 9, "paralela": true})"),
              velha = vez(R"({"nivel": 3, "paralela": true})"), cedo = vez(R"({"nivel": 13})");
    EXPECT_LT(historia, ao_lado);
    EXPECT_LT(ao_lado, velha);
    EXPECT_LT(velha, cedo);
}

TEST_F(Pedidas, WhatLeftTheBagIsMissingAgain) {
    dados().trocar("items", *ler_json(R"({"items": {"PRISMA": {"stack": 9}}})"));
    dados().trocar("quests", *ler_json(R"({"quests": [{"id": "a1", "npc": "lia", "etapas": [
        {"objetivos": [{"t": "ter", "alvo": "PRISMA", "qtd": 2, "entrega": true}]}],
        "recompensa": {"itens": {"PRISMA": 30}}}]})"));
    // A reference to the record itself: what is written through it is what the quests read.
    const Valor& ch = estado().character;
    ch.por("inventory", lista({dic({{"id", "PRISMA"}, {"qty", 2}}), Valor()}));
    tomar("a1");
    EXPECT_TRUE(missoes->pronta(RegrasMissoes::missao("a1")));
    // 30 prisms in stacks of 9 need 4 places. Handing in the 2 prisms empties the first place and
    // the second is empty already, so 2 more are missing.
    EXPECT_EQ(missoes->entregar("a1"), "inventário cheio: libere 2 espaços para receber a recompensa");
    // The prisms are gone although the objective was met before. Having an item is judged by the
    // bag as it is now, so the quest falls back from ready to merely taken.
    ch["inventory"].por(0, Valor());
    jogo.net->mudou.emitir();
    EXPECT_EQ(missoes->marca("lia"), "…");
}

// Else whoever only sells something would greet him with the story's end.
TEST_F(Pedidas, SomebodyIsSpokenToWhenItsStageHasCome) {
    dados().trocar("quests", *ler_json(R"({"quests": [{"id": "a1", "npc": "lia", "etapas": [
        {"objetivos": [{"t": "matar"}]}, {"objetivos": [{"t": "falar", "alvo": "rui"}]}]}]})"));
    // The same value serves as the question to pedem and as the event, so both speak of the same
    // conversation.
    const Valor conversa = dic({{"t", "falar"}, {"npc", "rui"}});
    tomar("a1");
    EXPECT_FALSE(MissoesCliente::pedem(conversa));
    // The first stage names no target, so any kill ends it, and only then is the talk with rui
    // wanted.
    matar("RATO");
    EXPECT_TRUE(MissoesCliente::pedem(conversa));
    missoes->evento("falar", conversa);
    // Once he has spoken, the same conversation is no longer asked for.
    EXPECT_FALSE(MissoesCliente::pedem(conversa));
}

TEST_F(Pedidas, WhoLostHisPackageIsLedAnew) {
    dados().trocar("quests", *ler_json(R"({"quests": [{"id": "a1", "npc": "lia", "etapas": [{"objetivos": [
        {"t": "pacote", "alvo": "fazer"}, {"t": "pacote", "alvo": "entregar"}]}]}]})"));
    const Valor& ch = estado().character;
    ch.por("inventory", lista({dic({{"id", "ITM_PACOTE_v01"}, {"qty", 1}})}));
    tomar("a1");
    // The first objective is met by the event, which makes the second, still in the same stage,
    // the one he is led to.
    missoes->evento("pacote", dic({{"alvo", "fazer"}}));
    const std::string leva = Objetivos::chave(RegrasMissoes::missao("a1"));
    // The key holds the quest, the objective's index in its stage counted from 0, its kind and its
    // target. Guidance can tell from a changed key that it has to begin anew.
    EXPECT_EQ(leva, "a1|1|pacote|entregar");
    // Without the package there is nothing to deliver, so the key must change although no event
    // came and no objective was undone.
    ch["inventory"].por(0, Valor());
    EXPECT_NE(Objetivos::chave(RegrasMissoes::missao("a1")), leva);
}

TEST_F(Pedidas, WhoSoldWhatHeIsToWearIsLedAnew) {
    dados().trocar("items",
                   *ler_json(R"({"items": {"CAPA": {"use": "equip", "slot": "capa"}, "PANO": {}}})"));
    dados().trocar("quests", *ler_json(R"({"quests": [{"id": "a1", "npc": "lia", "etapas": [
        {"objetivos": [{"t": "equipar", "alvo": "capa"}]}]}]})"));
    const Valor& ch = estado().character;
    // Only CAPA fits the slot the quest asks for. PANO stays in the bag to show that just any item
    // will not do.
    ch.por("inventory", lista({dic({{"id", "PANO"}}), dic({{"id", "CAPA"}})}));
    tomar("a1");
    const std::string veste = Objetivos::chave(RegrasMissoes::missao("a1"));
    EXPECT_EQ(veste, "a1|0|equipar|capa");
    // Place 1 held CAPA. The key is worked out from the bag at each call, so no signal is needed
    // before the next check.
    ch["inventory"].por(1, Valor());
    EXPECT_NE(Objetivos::chave(RegrasMissoes::missao("a1")), veste);
}
