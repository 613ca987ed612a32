// What the player's game says of his quests, while the server is still answering.
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "comum/dados.h"
#include "testes/casa/visita_inteira.h"

namespace {

struct Missoes : VisitaInteira {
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
    ASSERT_EQ(missoes.entregar("a1"), "");
    ASSERT_TRUE(jogar_ate([&] { return !missoes.pedindo("a1"); }));
    EXPECT_EQ(missoes.abandonar("a1"), "");
    jogar(1);
    EXPECT_FALSE(MissoesCliente::ativa("a1"));
}
