// The ground that the player's game shows as free for seeds, and what the server says to them.
#include "cliente/jogo/fazendas/fazendas_cliente.h"
#include "cliente/jogo/fazendas/lavoura.h"
#include "cliente/jogo/obras/obras_cliente.h"
#include "comum/dados.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/jogo/fazendas/plantas.h"
#include "servidor/jogo/obras/obras.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "testes/casa/visita_inteira.h"

namespace {

// The farm table is replaced by one with a single plot kind, P, of size 4. Crops are left out here
// because each test hands com_sementes the crop it needs.
struct Semeadura : VisitaInteira {
    Semeadura() { dados().trocar("farm", json_ou_nulo(R"({"plots": {"P": {"size": 4}}})")); }

    // She stands on her own land, with seeds in her bag.
    Lavoura& com_sementes(const char* trevo) {
        dados().obter("farm").por("crops", dic({{"TREVO", json_ou_nulo(trevo)}}));
        dados().obter("items")["items"].por(
            "ITM_TREVO", json_ou_nulo(R"({"name": "Trevo", "use": "plant", "crop": "TREVO"})"));
        const Valor f = FazendasServidor::nova("faz1", "P", {10, 10, 4, 4}, cx->pers_id(), "Lia");
        EXPECT_TRUE(servidor->fazendas->salvar(f));
        servidor->fazendas->avisar("faz1", f);
        servidor->mex->mexer(cx->pers_id(),
                             [](const Valor& ch) { RegrasItens::por(ch["inventory"], "ITM_TREVO", 9); });
        auto& lavoura = *jogo->fazendas->achar<Lavoura>("Lavoura");
        jogo->jid = "p" + std::to_string(cx->pers_id());
        // Planting is offered only after the game has heard of the land and the seeds, which the
        // server sends on its own. Callers may therefore use acao() at once without looking
        // whether it is empty.
        EXPECT_TRUE(jogar_ate([&] { return lavoura.acao() && lavoura.acao()->tipo == "plantar"; }));
        servidor->vida->renascer(cx, true);
        return lavoura;
    }
};

}  // namespace

TEST_F(Semeadura, PublicLandIsFreeForBothHalvesOrForNone) {
    Heroi bia;
    nascer(bia, "Bia");
    const Valor f = FazendasServidor::nova("faz1", "P", {4, 4, 4, 4}, bia.id, "Bia");
    ASSERT_TRUE(servidor->fazendas->salvar(f));
    servidor->fazendas->avisar("faz1", f);
    // The work is written straight into the hero's record, without a request from a game. The id
    // is made from x, so two works need different x: 14 gives o14 and 4 gives o4.
    const auto construir = [&](int64_t quem, int x) {
        servidor->mex->mexer(quem, [&](const Valor& ch) {
            ch.lista_em("obras").juntar(dic({{"id", "o" + std::to_string(x)},
                                             {"kind", "fazenda"},
                                             {"plot", "P"},
                                             {"x", x},
                                             {"y", 12},
                                             {"size", 4}}));
        });
        servidor->obras->trocaram_jogadores();
    };
    construir(bia.id, 14);
    // Two places are taken by now: Bia's farm at 4,4 and her work at 14,12.
    ASSERT_TRUE(jogar_ate([&] { return jogo->obras->ocupados().size() == 2; }));
    construir(cx->pers_id(), 4);  // her own, which she has just begun
    // Her own work is awaited in her own record, not among the places of ocupados().
    ASSERT_TRUE(jogar_ate([&] { return !estado().character["obras"].vazio(); }));

    const auto& lavoura = *jogo->fazendas->achar<Lavoura>("Lavoura");
    int livres = 0;
    for (int i = 0; i < 24; ++i)
        for (int j = 0; j < 24; ++j) {
            const bool livre = servidor->plantas->publicas.terra_livre({i, j}, 2);
            // An empty text from sem_lugar means that the game has no objection, so it must be
            // empty exactly where the server calls the ground free. Each of the 576 cells is asked
            // on both sides.
            EXPECT_EQ(lavoura.sem_lugar(lavoura.de_todos(), {i, j}, 2).empty(), livre) << i << "," << j;
            livres += livre;
        }
    // Two halves that refused every cell would agree as well, so a fair number must be free.
    EXPECT_GT(livres, 50);
}

TEST_F(Semeadura, WhoPressesTwiceSowsOnceAndIsNoCheat) {
    Lavoura& lavoura = com_sementes(R"({"name": "Trevo", "seed": "ITM_TREVO"})");
    lavoura.fazer(*lavoura.acao());
    // No frame is played between the two presses, so the second is made while the game still
    // offers an action.
    lavoura.fazer(*lavoura.acao());
    jogar(1);
    EXPECT_EQ(cx->ch["fazendaSrv"]["plantas"].tamanho(), 1);
    // The query gives a null value when no row matches, so one entry of any seguranca kind fails
    // the test.
    EXPECT_EQ(linha("SELECT detalhe FROM registros WHERE tipo LIKE 'seguranca:%'"), Valor());
}

TEST_F(Semeadura, WhoWatersBrisklyUprootsNothing) {
    Lavoura& lavoura = com_sementes(
        R"({"name": "Trevo", "arvore": 1, "seed": "ITM_TREVO", "stages": ["a", "b", "c"], "growMinutes": 60})");
    lavoura.fazer(*lavoura.acao());
    ASSERT_TRUE(jogar_ate([&] { return lavoura.acao() && lavoura.acao()->tipo == "regar"; }));
    for (int i = 0; i < 12; ++i) {
        // The action is asked for anew at each press. Twelve presses 0.15 seconds apart take 1.8
        // seconds, and once the watering is done those left over can meet the offer to uproot,
        // which must not cost her the plant.
        ASSERT_TRUE(lavoura.acao());
        lavoura.fazer(*lavoura.acao());
        jogar(0.15);
    }
    EXPECT_EQ(lavoura.acao()->tipo, "arrancar") << "it is watered";
    EXPECT_EQ(cx->ch["fazendaSrv"]["plantas"].tamanho(), 1);
}

TEST_F(Semeadura, WhoComesFromAnotherDeviceHasHisAnimalsAtOnce) {
    ASSERT_TRUE(estado().character["animals"].vazio());
    servidor->mex->mexer(cx->pers_id(), [](const Valor& ch) {
        ch.por("fazendaSrv",
               json_ou_nulo(R"({"animais": {"Aab1": {"cid": "galinha", "food": 1, "home": "faz1"}}})"));
    });
    // The hero is already in the world when his record changes, so the entry is repeated by hand.
    // It has to carry the animals from the server's fazendaSrv into the game's own list, which was
    // empty before.
    servidor->fazendas->entrou(cx);
    jogar(1);
    EXPECT_EQ(estado().character["animals"].tamanho(), 1) << "which the farm's window counts";
}
