// The hero's hands: which carcass is offered, and what ends the work.
#include "cliente/jogo/coleta/coleta_cliente.h"

#include "cena.h"
#include "cliente/jogador/trabalho.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/interacao/interacao.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/rede/rede.h"
#include "motor/valores/json.h"

namespace {

// Lets a hero with a knife skin carcasses, and breaks off his work in several ways. The fixture
// fills the tables that the game reads, starts it and adds the Hud; morto() then lays carcasses at
// measured distances. Work is begun and ended across frames, so the tests let two pass before they
// look at the result. The last test leaves the hands alone and watches the version number that the
// network part keeps of his belongings.
struct Maos : CenaDeTeste {
    Jogo& jogo = palco.raiz().criar<Jogo>();

    Maos() {
        for (const char* t : {"assets_catalog", "resources", "fishing", "interiors"})
            dados().trocar(t, dic());
        dados().trocar("characters", *ler_json(R"({"characters": {"RATO": {"frame": 32}}})"));
        dados().trocar("items", *ler_json(R"({"items": {"FACA": {"ferramenta": "FACA", "slot": "faca"}}})"));
        estado().character = *ler_json(R"({"hp": 50, "mana": 5, "level": 1, "equipment": {"faca": "FACA"}})");
        jogo.iniciar("CHR", {300, 300});
        jogo.criar<Hud>(jogo);
        quadros(2);
    }
    ~Maos() override {
        jogo.liberar();
        palco.quadro(QUADRO);
    }
    Alvo morto(const char* nome, bool fauna, double longe) {
        // Fauna decides both fauna and passive, and the distance runs straight to the right of the
        // hero's start at (300, 300).
        const Alvo m = jogo.monstros->criar(
            dic({{"name", nome}, {"level", 1}, {"hp", 10}, {"fauna", fauna}, {"passive", fauna}}),
            {300 + longe, 300});
        m->dead = true;
        return m;
    }
};

}  // namespace

TEST_F(Maos, OnlyDeadAnimalsInReachAreSkinnedAndOneThingAtATime) {
    const Alvo lebre = morto("Lebre", true, 60), coelho = morto("Coelho", true, 20);
    morto("Rato", false, 10), morto("Cervo", true, 90);
    // Of four carcasses two remain: the Rato is no fauna, and the Cervo at 90 is too far. The
    // nearer comes first, 20 before 60, whatever the order in which they were made.
    EXPECT_EQ(jogo.coleta->corpos_perto(), (std::vector{coelho, lebre}));

    jogo.interacao->interagir();
    quadros(2);
    EXPECT_TRUE(jogo.jogador->trabalho->fazendo("esfolar"));
    // A second carcass is asked for while the first is in work. One interruption must then end
    // everything, with nothing left waiting to start.
    jogo.coleta->esfolar(lebre);
    quadros(2);
    EXPECT_TRUE(jogo.interromper_coleta("dano"));
    EXPECT_FALSE(jogo.coleta->ocupada());
    quadros(2);
    EXPECT_FALSE(jogo.jogador->trabalho->fazendo());

    jogo.coleta->esfolar(lebre);
    quadros(2);
    // Five pixels are enough to count as leaving.
    jogo.jogador->posicao.x += 5;
    quadros(2);
    EXPECT_FALSE(jogo.coleta->ocupada()) << "he walked off";

    // A null in the slot takes the knife away, and without it no carcass is offered, though the
    // animals still lie there.
    estado().character["equipment"].por("faca", Valor());
    EXPECT_TRUE(jogo.coleta->corpos_perto().empty());
}

// He drank as it fell: the answer to that may come later, and has the same version.
TEST_F(Maos, ADeathThatLeavesNothingIsNoNewsOfTheBag) {
    jogo.net->dono_v = 7;
    // Sends one death under version 8 and returns the version held afterwards: still 7 if it
    // brought neither items nor bronze, 8 once there are 5 bronze.
    const auto cai = [&](int bronze) {
        const Valor morte = dic({{"id", "w1"}, {"itens", lista()}, {"bronze", bronze}});
        rede().mensagem.emitir("mob:mortes", dic({{"versao", 8}, {"l", lista({morte})}}));
        return jogo.net->dono_v;
    };
    EXPECT_EQ(cai(0), 7);
    EXPECT_EQ(cai(5), 8);
}
