// What the game says of a bag that fills up.
#include "cena.h"
#include "cliente/jogo/hud/hud.h"
#include "motor/palco/robo.h"
#include "motor/valores/json.h"

// Fills the bag to 5 and then to 6 places, where 6 is the maximum, and looks on the screen for the
// message that fits: one more place can be bought, or none.
TEST_F(CenaDeTeste, AFullBagTellsOfTheNextPlaceWhileThereIsOne) {
    dados().trocar("game", *ler_json(R"({"inventory": {"slots": 4, "max": 6}})"));
    Jogo& jogo = palco.raiz().criar<Jogo>();
    jogo.criar<Hud>(jogo);
    const Robo robo(palco);
    for (const size_t lugares : {5, 6}) {
        const Valor cheia = lista();
        while (cheia.tamanho() < lugares) cheia.juntar(dic({{"id", "SOPA"}}));
        estado().character.por("inventory", cheia);
        segundos(1);
        EXPECT_EQ(robo.achar("O “+” no fim da mochila compra mais um lugar.") != nullptr, lugares == 5);
        EXPECT_EQ(robo.achar("A mochila já está no tamanho máximo.") != nullptr, lugares == 6);
        // Two empty places and a second of play end the full state, so the next round fills the
        // bag afresh.
        estado().character.por("inventory", lista({Valor(), Valor()}));
        segundos(1);
    }
    jogo.liberar();
    palco.quadro(QUADRO);
}
