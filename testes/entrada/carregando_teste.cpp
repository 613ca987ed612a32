// The screen between the last button and the first step.
#include "cliente/entrada/carregando.h"

#include "testes/entrada/sala.h"

using testing::Contains;
using testing::HasSubstr;
using testing::Not;

namespace {

// No ground ever comes: the player is not kept waiting without end.
TEST_F(Sala, SemChaoOJogadorPodeVoltar) {
    auto& tela = palco.raiz().criar<Carregando>();
    int desistiu = 0;
    tela.desistiu.ligar([&] { ++desistiu; });
    Carregando::etapa = "Entrando com o seu personagem";
    passar(7);
    EXPECT_THAT(robo.textos(), Contains("Entrando com o seu personagem…"));
    EXPECT_THAT(robo.textos(), Contains(HasSubstr("O jogo NÃO travou")));

    tela.conta_ok = true;
    passar(0.1);
    EXPECT_THAT(robo.textos(), Contains("2%"));
    tela.jogo = &palco.raiz().criar<Jogo>();
    passar(0.1);
    EXPECT_THAT(robo.textos(), Contains("5%"));
    EXPECT_THAT(robo.textos(), Not(Contains("Voltar aos personagens")));
    passar(18);
    robo.apertar("Voltar aos personagens");
    EXPECT_EQ(desistiu, 1);
}

}  // namespace
