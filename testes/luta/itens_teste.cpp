// What the player's game does with his things, through the server's answers.
#include <algorithm>
#include <string>
#include <vector>

#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/usar.h"
#include "cliente/jogo/janelas/janelas.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/numeros.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/ficha/mexer.h"
#include "testes/casa/visita_inteira.h"

namespace {

// gtest builds the fixture before it calls SetUp, so both tables already know BOLSA by then. The
// stack limit of 999 lets one place hold all the pouches of the test.
struct Bolsinhas : VisitaInteira {
    Bolsinhas() {
        dados().obter("items").por("bolsas", json_ou_nulo(R"({"BOLSA": {"nivel": 1, "dinheiroBase": 2}})"));
        dados().obter("items")["items"].por(
            "BOLSA", json_ou_nulo(R"({"name": "Bolsinha", "use": "bolsa", "stack": 999})"));
    }
};

}  // namespace

TEST_F(Bolsinhas, AllAreOpenedHoweverManyTheServerTakesAtATime) {
    auto& hud = jogo->criar<Hud>(*jogo);
    servidor->mex->mexer(cx->pers_id(),
                         [](const Valor& ch) { RegrasItens::por(ch["inventory"], "BOLSA", 250); });
    const auto tem = [] { return RegrasItens::contar(estado().character["inventory"], "BOLSA"); };
    // The pouches went into the server's record, and the label sought below carries the count, so
    // the game must have heard of all 250 before its actions are asked for.
    ASSERT_TRUE(jogar_ate([&] { return tem() == 250; }));
    const auto acoes = acoes_do_lugar(*hud.janelas, 0);
    const auto todas = std::ranges::find(acoes, "Abrir todas (250)", &AcaoDeItem::texto);
    ASSERT_NE(todas, acoes.end());
    std::vector<std::string> saques;
    jogo->dito.ligar(jogo->No::vida(), [&](const Dito& d) { saques.push_back(d.texto); });
    todas->acao();
    EXPECT_TRUE(jogar_ate([&] { return !saques.empty(); }));
    EXPECT_EQ(tem(), 0);
    EXPECT_EQ(RegrasItens::contar(cx->ch["inventory"], "BOLSA"), 0);
    // Comparing whole vectors also demands that there is exactly one message. Its sum is set
    // against all the bronze in the server's record, so the hero must start with none.
    EXPECT_EQ(saques, std::vector{frase("Saque: %s.", Moeda::fmt(RegrasItens::bronze(cx->ch)))})
        << "all of it is told at once";
}
