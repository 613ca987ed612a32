// Who rides, who rides along, and what lies on the road afterwards.
#include "comum/js.h"
#include "comum/personagem.h"
#include "servidor/ficha/estado_vida.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/veiculos/passageiros.h"
#include "servidor/jogo/vida/vida_servidor.h"
#include "servidor/mundo/presenca.h"
#include "testes/casa/elenco.h"
#include "testes/comum/tabelas.h"

namespace {

// Two heroes, Lia and Bia, on a server with a small set of vehicles. ir and embarcar speak as a
// player's game would; mudar and montar write to the stored character. Many tests set one against
// the other.
class VeiculosTeste : public Elenco {
  protected:
    // Each table is cloned, merged and swapped in, so the edit is not made on the one being read.
    // The tests lean on these numbers: the burro has no passageiros, the carroca has one seat,
    // packages 3 and speedMult 1.2.
    VeiculosTeste() {
        const Valor itens = dados().obter("items").clonar();
        itens["items"].fundir(j(R"({"ITM_PACOTE_v01": {"name": "Pacote"}, "ITM_TRUTA": {"name": "Truta", "fish": true},
                                    "ITM_POCAO_ACELERACAO_v01": {"name": "Poção de Aceleração", "stack": 9}})"));
        dados().trocar("items", itens);
        const Valor game = dados().obter("game").clonar();
        game.fundir(j(R"({"vehicles": [{"id": "personagem", "name": "A pé"},
            {"id": "burro", "name": "Burro", "packages": 2, "speedMult": 1.25},
            {"id": "carroca", "name": "Carroça", "packages": 3, "speedMult": 1.2, "passageiros": 1}]})"));
        dados().trocar("game", game);
    }
    // JS::desloc is static and outlives the fixture; without the reset, what one test leaves in it
    // would reach the next.
    ~VeiculosTeste() override { JS::desloc = 0; }

    // Tests that swap tables do so before this call. Lia is born first, which the ids p1 and p2
    // further down rest on, and both end at 300, 300 in one group, as boarding demands.
    void chegar() {
        abrir();
        ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
        ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
        const Valor convite = lia.pedir("grupo:convidar", dic({{"persId", bia.id}}))["convite"];
        ASSERT_TRUE(bia.pedir("social:responder", dic({{"id", convite}, {"aceitar", true}}))["ok"].logico());
        ir(lia, 300, 300), ir(bia, 300, 300);
    }
    void ir(Heroi& h, double x, double y, const char* veic = nullptr) {
        const Valor m = dic({{"x", x}, {"y", y}});
        if (veic) m.por("veic", veic);
        // The position gets no answer of its own. The ping after it does, so once that is back the
        // position has been dealt with and pos can be read.
        h.rede.mandar("pos", m);
        h.pedir("ping");
    }
    void montar(const Heroi& h, const char* veic) {
        mudar(h, [&](const Valor& ch) { ch.por("veiculos", lista({veic})), ch.por("vehicle", veic); });
    }
    Valor embarcar(Heroi& h, const Heroi& em) {
        return h.pedir("veiculo:embarcar", dic({{"dono", "p" + std::to_string(em.id)}}));
    }

    Heroi lia, bia;
};

}  // namespace

// Goes through the ways in which a claimed vehicle lacks backing: nothing stored, stored but not
// learnt, another one stored. It is taken once the position, vehicle and veiculos agree.
TEST_F(VeiculosTeste, OnlyAStoredAndLearntRideCounts) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    ir(lia, 301, 300, "carroca");
    EXPECT_EQ(pos(lia).veic, "");
    mudar(lia, [](const Valor& ch) { ch.por("vehicle", "carroca"); });
    ir(lia, 302, 300, "carroca");
    EXPECT_EQ(pos(lia).veic, "") << "his game wrote it down, but he never learnt it";
    montar(lia, "carroca");
    ir(lia, 303, 300, "burro");
    EXPECT_EQ(pos(lia).veic, "");
    ir(lia, 304, 300, "carroca");
    EXPECT_EQ(pos(lia).veic, "carroca");
}

TEST_F(VeiculosTeste, ACartGoesAsFastAsItsKind) {
    const Valor regras = dados().obter("servidor").clonar();
    regras["seguranca"].por("movimento", dic({{"folgaAPe", 1.65}}));
    dados().trocar("servidor", regras);
    ASSERT_NO_FATAL_FAILURE(chegar());
    montar(lia, "carroca");
    // Rides 120 steps of 500 ms, a minute in all, asking for px_s / 2 each time. i / 10 is whole
    // division, so the direction turns after ten steps. Just the steps that the server lets stand
    // are added up; after a refusal the next try starts from the last place that held.
    const auto foi = [&](double px_s) {  // of a minute's way, eastwards and back
        double longe = 0, x = pos(lia).x;
        for (int i = 0; i < 120; ++i) {
            demorar(500);
            const double para = x + (i / 10 % 2 ? -px_s : px_s) / 2;
            ir(lia, para, 300, "carroca");
            if (pos(lia).x == para) longe += px_s / 2, x = para;
        }
        return longe;
    };
    // 140 is the walking speed and 1.2 the cart's speedMult: 168 px a second, 10080 a minute.
    constexpr double HONESTO = 140 * 1.2;
    EXPECT_GT(foi(HONESTO), 60 * HONESTO - 1);
    // At 504 px a second he asks for 30240 in the minute; what is let through must stay under
    // 10080 * 4 / 3 + 900 = 14340.
    EXPECT_LT(foi(3 * HONESTO), 60 * HONESTO * 4 / 3 + 900);

    // Loaded beside a larger one, it goes no faster than he walks.
    for (const auto& [cargas, rapidez] : {std::pair{3, HONESTO}, {4, 140.0}}) {
        // The carroca has packages 3: three loads keep the 168, a fourth brings it down to 140.
        const Valor carga = lista();
        for (int i = 0; i < cargas; ++i) carga.juntar(dic({{"id", "ITM_PACOTE_v01"}, {"qty", 1}}));
        mudar(lia, [&](const Valor& ch) { ch.por("vehicleCargo", carga); });
        EXPECT_EQ(Passageiros::rapidez(conexao(lia), "carroca"), rapidez) << cargas;
    }
}

TEST_F(VeiculosTeste, AFriendRidesAlongUntilTheDriverGetsOff) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    EXPECT_EQ(erro(embarcar(bia, lia)), "Lia não está dirigindo um veículo.");
    EXPECT_EQ(erro(embarcar(bia, bia)), "Veículo não encontrado.");
    montar(lia, "burro");
    ir(lia, 300, 300, "burro");
    EXPECT_EQ(erro(embarcar(bia, lia)), "Burro não leva passageiros.");
    montar(lia, "carroca");
    ir(lia, 300, 300, "carroca");
    ir(bia, 300 + 153, 300);
    EXPECT_EQ(erro(embarcar(bia, lia)), "Chegue mais perto do veículo.");
    ir(bia, 300 + 152, 300);
    const Valor r = embarcar(bia, lia);
    EXPECT_EQ(r["nome"].vista(), "Carroça");
    EXPECT_EQ(erro(embarcar(bia, lia)), "Você já está dentro de um veículo.");
    EXPECT_EQ(lia.ouvir("veiculo:passageiros")["l"], j(R"([{"id": "p2", "nome": "Bia"}])"));

    Heroi ana;
    ASSERT_NO_FATAL_FAILURE(nascer(ana, "Ana"));
    ir(ana, 300, 300);
    // Bia already fills the one seat, yet Ana hears about the group: that is checked before the
    // room.
    EXPECT_EQ(erro(embarcar(ana, lia)), "Só quem é do grupo de Lia pode entrar no veículo dele.");

    // Wherever she says that she is.
    ir(lia, 340, 320, "carroca");
    ir(bia, 900, 900);
    EXPECT_EQ(pos(bia).x, 340);
    EXPECT_EQ(pos(bia).carona, "p1");
    EXPECT_EQ(erro(bia.pedir("veiculo:acelerar")), "Só quem dirige acelera o veículo.");

    // No veic, so Lia is on foot. Bia is put down at 340, where the cart last was, not at Lia's
    // 345; from then on her own positions count again.
    ir(lia, 345, 320);
    EXPECT_EQ(bia.ouvir("veiculo:fora")["motivo"].vista(), "Lia desceu do veículo: você desceu também.");
    EXPECT_EQ(bia.aviso("veiculo:fora")["x"], Valor(340));
    ir(bia, 342, 320);
    EXPECT_EQ(pos(bia).x, 342);
    EXPECT_EQ(pos(bia).carona, "");
    EXPECT_EQ(erro(bia.pedir("veiculo:descer")), "Você não está de passageiro.");
}

TEST_F(VeiculosTeste, APotionMakesOneFasterAndReconnectingDoesNotHelp) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    EXPECT_EQ(erro(lia.pedir("veiculo:acelerar")), "Só dá para acelerar dirigindo um veículo.");
    montar(lia, "carroca");
    EXPECT_EQ(erro(lia.pedir("veiculo:acelerar")), "Precisa de Poção de Aceleração na mochila.");
    mudar(lia, [](const Valor& ch) {
        ch["inventory"].por(size_t{0}, j(R"({"id": "ITM_POCAO_ACELERACAO_v01", "qty": 3})"));
    });
    EXPECT_EQ(lia.pedir("veiculo:acelerar")["pocoes"], Valor(2));
    // The wait is 90 s from the first use, so after 40 s there are 50 left. It outlasts a new
    // connection, and refused tries cost nothing: 3 potions become 2, then 1 at the second use.
    demorar(40'000);
    EXPECT_EQ(erro(lia.pedir("veiculo:acelerar")), "Aceleração recarregando (50 s).");
    EXPECT_TRUE(entrar(lia, lia.id)["ok"].logico());
    EXPECT_GT(lia.pedir("veiculo:acelerar")["recarga"].real(), 49'000);
    demorar(50'000);
    EXPECT_EQ(lia.pedir("veiculo:acelerar")["pocoes"], Valor(1));
}

TEST_F(VeiculosTeste, ACartIsLoadedByWhoStandsBesideIt) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    mudar(lia, [](const Valor& ch) { ch["inventory"].por(0, j(R"({"id": "ITM_PACOTE_v01", "qty": 1})")); });
    // Parks the cart at parada, then sends the owner's part of the character with the package
    // moved from bag to cart, as his game would. Lia stands at x 300, so 350 is beside him and 900
    // far off. Gives back ok or the first reason against it.
    const auto carregar = [&](double parada) {
        const Valor ch = conexao(lia)->ch.clonar(), dono = Personagem::parte_dono(ch).clonar();
        ch.por("veicEstacionado", dic({{"vid", "carroca"}, {"x", parada}, {"y", 300}}));
        EXPECT_FALSE(lia.salvar(ch, true).tem("erro"));
        dono.por("vehicleCargo", lista({dono["inventory"][0]})), dono["inventory"].por(0, Valor());
        const Valor r = lia.pedir("pers:dono", dic({{"dono", dono}}));
        return r["ok"].logico() ? std::string("ok") : r["motivos"][0].texto();
    };
    EXPECT_EQ(carregar(350), "1 na carga do transporte (cabe 0)") << "he has none";
    mudar(lia, [](const Valor& ch) { ch.por("veiculos", lista({"carroca"})); });
    EXPECT_EQ(carregar(900), "mexeu de longe em vehicleCargo");
    EXPECT_EQ(carregar(350), "ok");
}

TEST_F(VeiculosTeste, WhatFallsIsWhoseWhoTakesItFirst) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    const Valor pacote = j(R"({"id": "ITM_PACOTE_v01", "qty": 1, "meta": {"name": "Mel", "originName": "Costa"}})");
    montar(lia, "carroca");
    mudar(lia, [&](const Valor& ch) {
        ch["inventory"].por(size_t{0}, j(R"({"id": "ITM_ERVA_v01", "qty": 5})"));
        ch["inventory"].por(size_t{2}, j(R"({"id": "ITM_TRUTA", "qty": 1, "meta": {"kg": 3.5}})"));
        ch.por("vehicleCargo", lista({pacote.clonar(), pacote.clonar()}));
    });
    // Six entries, of which two fall: the trout in slot 2 and the package at index 1. The herb
    // stays, the second mention of slot 2 finds it empty, and equipment 0 and cargo 7 add nothing.
    const char* tudo = R"({"x": 300, "y": 300, "itens": [
        {"lugar": "inventory", "idx": 0}, {"lugar": "inventory", "idx": 2}, {"lugar": "inventory", "idx": 2},
        {"lugar": "vehicleCargo", "idx": 1}, {"lugar": "equipment", "idx": 0}, {"lugar": "vehicleCargo", "idx": 7}]})";
    // Dropping is for the dead: morto is set for this one request and taken back, so that Lia acts
    // as a living hero in between.
    const auto soltar = [&](const Valor& o_que) {
        EstadoVida& vida = conexao(lia)->estado<EstadoVida>();
        vida.morto = true;
        const Valor r = lia.pedir("chao:soltar", o_que);
        vida.morto = false;
        return r;
    };
    EXPECT_EQ(erro(lia.pedir("chao:soltar", j(tudo))), "Nada para soltar.") << "nobody throws them ahead";
    const Valor longe = j(tudo);
    longe.por("x", 701);
    EXPECT_EQ(erro(soltar(longe)), "Longe demais.");
    const Valor caiu = soltar(j(tudo))["l"];
    ASSERT_EQ(caiu.tamanho(), 2U);
    EXPECT_EQ(caiu[0]["kind"].vista(), "peixe");
    EXPECT_EQ(conexao(lia)->ch["vehicleCargo"], lista({pacote}));
    EXPECT_EQ(conexao(lia)->ch["inventory"][0]["qty"], Valor(5)) << "herbs stay in the bag";
    EXPECT_EQ(erro(soltar(j(tudo))), "Nada para soltar.");

    EXPECT_EQ(bia.ouvir("chao:add")["l"].tamanho(), 2U);
    const auto pegar = [&](Heroi& h, const Valor& qual, const char* onde) {
        return h.pedir("chao:pegar", dic({{"id", qual["id"]}, {"onde", onde}, {"cap", 99}, {"barco", true}}));
    };
    for (const char* onde : {"vehicleCargo", "shipHold"})
        EXPECT_EQ(erro(pegar(bia, caiu[1], onde)), "Chegue perto do seu transporte.")
            << "she has none, whatever her game says";
    EXPECT_TRUE(pegar(bia, caiu[1], "inventory")["ok"].logico());
    EXPECT_EQ(erro(pegar(lia, caiu[1], "vehicleCargo")), "Já não está aqui.");
    EXPECT_EQ(erro(pegar(bia, caiu[0], "inventory")), "Sem espaço.") << "one is carried by hand";
    ir(bia, 300, 500);
    EXPECT_EQ(erro(pegar(bia, caiu[0], "inventory")), "Chegue mais perto.");
    EXPECT_TRUE(pegar(lia, caiu[0], "vehicleCargo")["ok"].logico());
    EXPECT_EQ(conexao(lia)->ch["vehicleCargo"][1]["meta"]["kg"], Valor(3.5));

    // The trout now lies at cargo index 1, so it falls again while the package at index 0 stays.
    // After 0.3 h, 18 minutes, the road is empty.
    EXPECT_EQ(soltar(j(tudo))["l"].tamanho(), 1U);
    horas(0.3);
    EXPECT_TRUE(lia.pedir("chao:lista")["l"].vazio());

    // His game says nothing of it.
    mudar(lia, [&](const Valor& ch) { ch["inventory"].por(size_t{2}, pacote.clonar()); });
    // No chao:soltar is sent this time. The package in slot 2 and the one left in the cargo make
    // the two, and a minute is too short for them to vanish.
    lia.pedir("jogador:morri");
    demorar(60000);
    EXPECT_TRUE(lia.pedir("jog:renascer")["ok"].logico());
    EXPECT_EQ(lia.pedir("chao:lista")["l"].tamanho(), 2U) << "what he carried lies where he fell";
    EXPECT_TRUE(conexao(lia)->ch["vehicleCargo"].vazio());
}

// His cart waits in its window with what lies on it: wherever he wakes, it comes to him.
TEST_F(VeiculosTeste, NobodyFallsInOrderToCarryPackages) {
    tabela("regions", R"({"regions": [{"id": "brava", "levelMin": 30}]})");
    tabela("world", R"({"net": {"start": [1, 2], "towns": {"porto": [10, 20], "brava": [90, 20]}}})");
    ASSERT_NO_FATAL_FAILURE(chegar());
    // Writes the position straight, tile 80, 20 at 32 px a tile, has Lia killed there and gives
    // the column where he wakes: 10 for porto, 90 for brava. Brava is the nearer, 10 tiles against
    // 70.
    const auto acorda = [&] {
        pos(lia).x = 80 * 32, pos(lia).y = 20 * 32;
        servidor->vida->morrer(conexao(lia), "um lobo");
        demorar(60000);
        EXPECT_TRUE(lia.pedir("jog:renascer")["ok"].logico());
        return pos(lia).x / 32;
    };
    EXPECT_EQ(acorda(), 10) << "far from monsters that are too strong";
    // origin is the town that the package comes from. Waking there gains no ground: a load from
    // brava wakes him at 90, one from porto at 10.
    const auto carregar = [&](const char* feito) {
        mudar(lia, [&](const Valor& ch) {
            ch.por("vehicleCargo",
                   lista({dic({{"id", "ITM_PACOTE_v01"}, {"meta", dic({{"origin", feito}})}})}));
        });
    };
    carregar("brava");
    EXPECT_EQ(acorda(), 90);
    carregar("porto");
    EXPECT_EQ(acorda(), 10) << "the other town is nearer, but there he was going";
    EXPECT_EQ(conexao(lia)->ch["vehicleCargo"].tamanho(), 1) << "only who rides it loses its load";
}
