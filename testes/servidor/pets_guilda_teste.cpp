// The guild's creature: called once, as strong as its owner makes it, and gone when it dies.
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/ficha/mexer.h"
#include "servidor/ficha/status_vivo.h"
#include "servidor/jogo/pets/pets_guilda_servidor.h"
#include "testes/casa/elenco.h"
#include "testes/comum/tabelas.h"

// Runs one guild pet through its whole life against a live server: refused without the item,
// called, struck, healed, killed, then run out by the clock. The constructor adds a pet item and
// its list entry to the shared tables, so it must finish before abrir starts the server. Each test
// step builds on the state left by the one before it. The destructor sets the shifted clock back
// so that later tests start at the true time.
struct PetsGuildaTeste : Elenco {
    PetsGuildaTeste() {
        const Valor itens = dados().obter("items").clonar(), game = dados().obter("game").clonar();
        itens["items"].por("ITM_PET",
                           j(R"({"name": "Gosma", "use": "petGuilda", "petGuilda": "FOLHA", "stack": 1})"));
        game.por(
            "petsGuilda",
            j(R"({"lista": [{"id": "FOLHA", "nome": "Gosma Folha", "buff": {"bonus": "xp", "v": 0.1}}]})"));
        dados().trocar("items", itens), dados().trocar("game", game);
    }
    ~PetsGuildaTeste() override { JS::desloc = 0; }
};

TEST_F(PetsGuildaTeste, ItIsCalledOnceFightsAndDies) {
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    const Valor chamar = dic({{"item", "ITM_PET"}});
    EXPECT_EQ(h.pedir("pet:invocar", chamar)["erro"].vista(), "Você não tem esse pet.");
    EXPECT_EQ(h.pedir("pet:invocar", dic({{"item", "ITM_ERVA_v01"}}))["erro"].vista(),
              "Isso não é um pet da guilda.");
    // Two items, because the first is spent on the pet that dies and the second on the one whose
    // time runs out.
    servidor->mex->mexer(h.id, [](const Valor& ch) { RegrasItens::por(ch["inventory"], "ITM_PET", 2); });
    EXPECT_FALSE(servidor->pets->provocacao(conexao(h)));

    const Valor r = h.pedir("pet:invocar", chamar);
    ASSERT_TRUE(r["ok"].logico()) << escrever_json(r);
    // The pet gets 40 percent of its owner's full life, rounded: an owner with 100 has a pet with
    // 40.
    const double max = JS::round(JS::ou(status_vivo(conexao(h))["maxHp"], 100.0) * 0.4);
    EXPECT_EQ(r["pet"]["max"].real(), max);
    EXPECT_EQ(conexao(h)->ch["buffsServidor"][0]["bonus"].vista(), "xp");
    EXPECT_EQ(RegrasItens::contar(conexao(h)->ch["inventory"], "ITM_PET"), 1);
    EXPECT_EQ(h.pedir("pet:invocar", chamar)["erro"].vista(), "Gosma Folha já está com você (um por vez).");
    EXPECT_EQ(servidor->pets->provocacao(conexao(h))->raio, 48);

    acaso({0.99});  // dodges nothing
    EXPECT_FALSE(servidor->pets->golpe(conexao(h), 5, 1));
    const Valor vida = h.ouvir("pet:vida");
    EXPECT_EQ(vida["hp"].real(), max - vida["dano"].real()) << escrever_json(vida);
    EXPECT_GT(vida["dano"].real(), 0);
    // It gets better in peace alone.
    servidor->pets->curar(conexao(h), 60, false);
    // The call just before came right after the blow and must not heal. Five seconds on, healing
    // still fails while the last argument is true, and works once it is false.
    JS::desloc = 5000;
    servidor->pets->curar(conexao(h), 60, true);
    EXPECT_EQ(conexao(h)->ch["petGuilda"]["hp"].real(), vida["hp"].real());
    servidor->pets->curar(conexao(h), 60, false);
    EXPECT_EQ(h.ouvir("pet:vida")["hp"].real(), max);
    EXPECT_TRUE(servidor->pets->golpe(conexao(h), 1e6, 1));
    EXPECT_FALSE(h.ouvir("pet:morreu").nulo());
    EXPECT_TRUE(conexao(h)->ch["buffsServidor"].vazio());
    EXPECT_FALSE(servidor->pets->golpe(conexao(h), 5, 1));

    // Half an hour goes by for the next one, also while nobody looks.
    ASSERT_TRUE(h.pedir("pet:invocar", chamar)["ok"].logico());
    // The extra millisecond carries the clock just past the half hour.
    JS::desloc += 30 * 60000 + 1;
    EXPECT_EQ(h.pedir("pet:guardar")["erro"].vista(), "Nenhum pet com você.");
}
