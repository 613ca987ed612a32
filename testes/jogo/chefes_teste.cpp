// A boss: known to the server, drawn by this game.
#include "cena.h"
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/masmorras/masmorras_cliente.h"
#include "cliente/jogo/monstros/monstros_cliente.h"
#include "cliente/rede/rede.h"
#include "cliente/som/som.h"
#include "motor/valores/json.h"

namespace {

// Plays a boss through the client with the server's part acted by the test. The fixture puts the
// boss table and the character in place before it starts the game, and the tests then call the
// game's own parts or emit the server's messages on rede(). Tables, character, network and sound
// are reached through global functions, so what a test changes there is what the running game
// sees.
struct ComChefe : CenaDeTeste {
    Jogo& jogo = palco.raiz().criar<Jogo>();

    ComChefe() {
        dados().trocar("bosses", *ler_json(R"({"chefes": {"gula": {"passivo": {"atordoado": 3}}}})"));
        estado().character = dic({{"hp", 50}, {"mana", 5}, {"level", 1}});
        jogo.iniciar("CHR", {500, 500});
        quadros(2);
    }
    ~ComChefe() override {
        jogo.liberar();
        palco.quadro(QUADRO);
    }
};

}  // namespace

TEST_F(ComChefe, FallsWhenTheServerSaysSo) {
    const Alvo m =
        jogo.monstros->criar(dic({{"name", "Gula"}, {"level", 1}, {"hp", 1e6}, {"def", 0}}), {540, 500});
    m->boss = true;
    jogo.monstros->conhecer(m, "ch:gula", dic({{"ch", "gula"}}));
    EXPECT_TRUE(jogo.monstros->do_id("ch:gula") == m);

    // The first blow is the yardstick for the second. Both are of 1000, but the second falls on a
    // stunned boss whose table says 3, so the quotient must lie between 2.6 and 3.4.
    const double antes = jogo.combate->hit_mob(m, 1000, {});
    m->estados.por(Estado::Atordoamento, 5000);
    EXPECT_NEAR(jogo.combate->hit_mob(m, 1000, {}) / antes, 3, 0.4);

    jogo.monstros->matar(m);
    // Killing it here brings it down without marking it dead or counting it in the bestiary.
    EXPECT_TRUE(m->caido());
    EXPECT_FALSE(m->dead);
    EXPECT_FALSE(estado().character["bestiary"].tem("Gula"));
}

TEST_F(ComChefe, MusicKnowsDungeonsAndTheSea) {
    jogo.barco->dentro = true;
    segundos(0.6);
    EXPECT_TRUE(som().lugar_atual.mar);
    jogo.masmorras->dentro = dic({{"id", "cripta"}});
    // A copy of the present scene, so everything but type and map stays as the game had it.
    Cena sala = jogo.cena();
    sala.tipo = Cena::Tipo::Masmorra, sala.mapa = "masm:cripta";
    jogo.trocar_cena(sala);
    segundos(0.6);
    EXPECT_EQ(som().lugar_atual.masmorra, "cripta");
}

TEST_F(ComChefe, WhoFellBeforeItHearsWhatTheFightHasBroughtHim) {
    std::string ditos;
    // Declared after ditos and therefore destroyed before it, while the listener below holds that
    // string by reference.
    const Vida ouve;
    jogo.dito.ligar(ouve, [&](const Dito& d) { ditos += d.texto + "\n"; });
    rede().mensagem.emitir("chefe:morte", dic({{"chefe", "gula"}, {"bronze", 2080}, {"xp", 8900}}));
    EXPECT_THAT(ditos, testing::HasSubstr("2.080 ouro, 8.900 XP"));

    ditos.clear();
    dados().trocar(
        "bosses", *ler_json(R"({"chefes": {"gula": {}}, "geral": {"grupo": {"saqueIntervaloMs": 240000}}})"));
    rede().mensagem.emitir("chefe:morte", dic({{"chefe", "gula"}, {"semSaque", true}, {"motivo", "parou"}}));
    // The minutes come from the table: 240000 ms / 60000 = 4.
    EXPECT_THAT(ditos, testing::HasSubstr("mais de 4 min sem atacar"));
}
