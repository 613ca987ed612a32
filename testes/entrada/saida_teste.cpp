// Out of the world again, by the buttons of the settings.
#include "cliente/entrada/sessoes.h"
#include "cliente/entrada/tela_entrada.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/rede/rede.h"
#include "testes/entrada/sala.h"

using testing::Contains;
using testing::HasSubstr;

namespace {

struct NoMundo : Sala {
    Jogo& jogo = palco.raiz().criar<Jogo>();
    Hud& hud = jogo.criar<Hud>(jogo);
    int saiu = 0;

    NoMundo() {
        Sessoes::guardar("t1");
        rede().conta = dic({{"email", "lia@orvanth.test"}});
        laco().iniciar(
            [](std::string url) -> Tarefa<void> { co_await rede().conectar(url); }(servidor.endereco()));
        for (int i = 0; i < 60000 && !rede().conectado(); ++i) robo.quadros(1);
        hud.sair.ligar([this] { ++saiu; });
        hud.janelas->abrir("settings");
        robo.quadros(2);
        robo.rolar("Áudio", -60);
        robo.esperar(0.5);
    }
};

// The server may refuse or fail: a login that it still knows must not open the account by itself.
TEST_F(NoMundo, SairDaContaEsqueceQuemEra) {
    servidor.responder("conta:sair", R"({"erro": "Tente de novo."})");
    robo.apertar("Sair da conta");
    robo.apertar("Sair da conta");
    while (!saiu) robo.quadros(1);
    robo.quadros(20);
    EXPECT_EQ(saiu, 1);
    EXPECT_EQ(Sessoes::em_uso(), "");
}

TEST_F(NoMundo, QuemSaiNoMeioDaLutaFicaSabendo) {
    servidor.responder("conta:sair", R"({"erro": "Você está em combate", "emCombate": true})");
    robo.apertar("Sair da conta");
    robo.esperar("Em combate: seu personagem fica no mundo");
    EXPECT_EQ(saiu, 0) << "there is time to read it";
    passar(2.6);
    EXPECT_EQ(saiu, 1);
}

// His heroes would be lost: the screens before the world tell him, before anything happens.
TEST_F(NoMundo, ConvidadoPrimeiroFicaSabendoOQuePerde) {
    rede().conta = dic({{"convidado", true}});
    int despedidas = 0;
    hud.despedir.ligar([&] { ++despedidas; });
    robo.apertar("Sair da conta");
    while (!despedidas) robo.quadros(1);
    EXPECT_EQ(saiu, 0);
    EXPECT_EQ(Sessoes::em_uso(), "t1");
}

TEST_F(NoMundo, TrocarDePersonagemFicaNaConta) {
    robo.apertar("Trocar de personagem");
    while (!saiu) robo.quadros(1);
    EXPECT_EQ(Sessoes::em_uso(), "t1");
}

}  // namespace
