// From a scroll to a boat or a farm: works, their materials, and the garage in which boats lie.
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/obras/obras.h"
#include "testes/comum/tabelas.h"
#include "testes/servidor/elenco.h"

namespace {

class ObrasTeste : public Elenco {
  protected:
    ObrasTeste() {
        const Valor itens = dados().obter("items").clonar();
        itens.por("ships", j(R"({"ITM_BOTE": {"tipo3": "bote", "hp": 500, "packages": 1},
                                 "ITM_GALEAO": {"tipo3": "galeao", "hp": 4000, "cannonSlots": 6}})"));
        itens["items"].fundir(
            j(R"({"ITM_CAVALO": {"name": "Cavalo", "use": "vehicle", "vehicle": "cavalo"}})"));
        dados().trocar("items", itens);
    }
    void chegar() {
        abrir();
        ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    }
    void mudar(const std::function<void(const Valor&)>& f) {
        EXPECT_FALSE(servidor->mex->mexer(lia.id, f).tem("erro"));
    }
    void dar(const char* item, int n = 1) {
        mudar([&](const Valor& ch) { RegrasItens::por(ch["inventory"], item, n); });
    }
    double tem(const char* item) { return RegrasItens::contar(ficha()["inventory"], item); }
    Valor ficha() { return conexao(lia)->ch; }
    Valor pedir(const std::string& tipo, const char* json) { return lia.pedir(tipo, j(json)); }
    static std::string erro(const Valor& r) { return r["erro"].texto(); }

    Heroi lia;
};

}  // namespace

TEST_F(ObrasTeste, BoatsComeBackFromTheGarageAsTheyWereLeft) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    const Valor nao = pedir("barco:usar", R"({"item": "ITM_BOTE"})");
    EXPECT_EQ(erro(nao), "Esse barco ainda não foi construído.");
    EXPECT_TRUE(nao["construir"].logico());
    EXPECT_EQ(erro(pedir("barco:usar", R"({"item": "ITM_CANOA"})")), "Barco desconhecido.");

    mudar([](const Valor& ch) {
        EXPECT_TRUE(Garagem::ganhar_barco(ch, "ITM_BOTE") && Garagem::ganhar_barco(ch, "ITM_GALEAO"));
        EXPECT_FALSE(Garagem::ganhar_barco(ch, "ITM_BOTE"));
    });
    EXPECT_EQ(pedir("barco:usar", R"({"item": "ITM_GALEAO"})")["ship"],
              j(R"({"type": "ITM_GALEAO", "hp": 4000, "maxHp": 4000, "leme": 100, "velas": 100, "canhoes": 0,
                    "maxCanhoes": 6, "packages": 0})"));

    // He fights with it, then calls the other one: the galleon waits as it is.
    mudar([](const Valor& ch) {
        ch["ship"].por("hp", 1200), ch["ship"].por("velas", 40);
        ch["ship"].por("slots", lista({"canhao"}));
    });
    EXPECT_EQ(pedir("barco:usar", R"({"item": "ITM_BOTE"})")["ship"]["hp"], Valor(500));
    const Valor volta = pedir("barco:usar", R"({"item": "ITM_GALEAO"})")["ship"];
    EXPECT_EQ(volta["hp"], Valor(1200));
    EXPECT_EQ(volta["velas"], Valor(40));
    EXPECT_EQ(volta["slots"], lista({"canhao"}));

    mudar([](const Valor& ch) { ch.por("boatFish", lista({Valor(), dic({{"id", "ITM_ERVA_v01"}})})); });
    EXPECT_EQ(erro(pedir("barco:remover", "{}")),
              "Tire os peixes e os pacotes do porão antes de retirar o barco.");
    mudar([](const Valor& ch) { ch.por("boatFish", lista({Valor()})); });
    EXPECT_TRUE(pedir("barco:remover", "{}")["ok"].logico());
    EXPECT_TRUE(ficha()["ship"].nulo());
    EXPECT_TRUE(pedir("barco:remover", "{}")["ja"].logico());
    EXPECT_EQ(registros("barco:remover"), 1);
    EXPECT_EQ(pedir("barco:usar", R"({"item": "ITM_GALEAO"})")["ship"]["hp"], Valor(1200));
}

TEST_F(ObrasTeste, AShipThatAChangedGameClaimsIsNotHis) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    const Valor mentira = lia.ficha.clonar();
    mentira.por("ship", dic({{"type", "ITM_GALEAO"}, {"hp", 4000}}));
    lia.salvar(mentira);
    EXPECT_TRUE(pedir("barco:remover", "{}")["ok"].logico());
    EXPECT_TRUE(ficha()["ship"].nulo());
    EXPECT_FALSE(pedir("barco:usar", R"({"item": "ITM_GALEAO"})").tem("ship"));
}

TEST_F(ObrasTeste, AVehicleIsLearntOnce) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    EXPECT_EQ(erro(pedir("veiculo:aprender", R"({"item": "ITM_CAVALO"})")), "Você não tem esse pergaminho.");
    EXPECT_EQ(erro(pedir("veiculo:aprender", R"({"item": "ITM_ERVA_v01"})")),
              "Isso não é pergaminho de veículo.");
    dar("ITM_CAVALO"), dar("ITM_CAVALO");
    EXPECT_EQ(pedir("veiculo:aprender", R"({"item": "ITM_CAVALO"})")["veiculo"].vista(), "cavalo");
    EXPECT_TRUE(pedir("veiculo:aprender", R"({"item": "ITM_CAVALO"})")["ja"].logico());
    EXPECT_EQ(tem("ITM_CAVALO"), 1) << "the second one stays";
    EXPECT_EQ(ficha()["veiculos"], lista({"cavalo"}));
    EXPECT_EQ(linha("SELECT detalhe FROM registros WHERE tipo = 'veiculo:aprender'")["detalhe"].vista(),
              "Lia: cavalo");
}
