// Land: whose it is, what its owner may do with it, and how it changes hands.
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "testes/comum/tabelas.h"
#include "testes/servidor/elenco.h"

namespace {

class FazendasTeste : public Elenco {
  protected:
    FazendasTeste() {
        tabela("farm", R"({"taxa": {"valor": {"P": 200}},
            "plots": {"P": {"size": 8, "layout": {"quadras": {"tam": 8}}},
                      "M": {"size": 16, "layout": {"quadras": {"tam": 4}, "agua": [{"colisao": [0, 0, 2, 1]}]}},
                      "GUILDA": {"size": 64, "guilda": true, "layout": {"quadras": {"tam": 8}}}}})");
    }
    ~FazendasTeste() override { JS::desloc = 0; }

    void chegar() {
        abrir();
        ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
        ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    }
    FazendasServidor& fazendas() { return *servidor->fazendas; }
    // A new farm, as works end in one.
    std::string fundar(const Heroi& dono, const std::string& nome, int x, int y, const char* tipo = "P",
                       int lado = 8) {
        const std::string id = fazendas().novo_id("faz");
        const Valor f = dic({{"id", id},
                             {"kind", tipo},
                             {"x", x},
                             {"y", y},
                             {"size", lado},
                             {"donoId", dono.id},
                             {"ownerId", "p" + std::to_string(dono.id)},
                             {"ownerNick", nome},
                             {"auth", lista()},
                             {"criadaEm", JS::agora()},
                             {"taxaVence", JS::agora() + 7 * 86400e3}});
        EXPECT_TRUE(fazendas().salvar(f));
        fazendas().avisar(id, f);
        EXPECT_FALSE(fazendas().sincronizar_homes(dono.id).tem("erro"));
        return id;
    }
    static std::string erro(const Valor& r) { return r["erro"].texto(); }

    Heroi lia, bia;
};

}  // namespace

TEST_F(FazendasTeste, TheRegisterAloneSaysWhoseLandItIs) {
    ASSERT_NO_FATAL_FAILURE(chegar());
    const std::string id = fundar(lia, "Lia", 100, 100);
    EXPECT_EQ(bia.ouvir("fazenda:mudou")["f"]["ownerNick"].vista(), "Lia");
    EXPECT_FALSE(bia.aviso("fazenda:mudou")["f"].tem("donoId"));

    const struct {
        int x, y;
        bool encosta;
    } lugares[] = {{110, 100, false}, {109, 100, true},  {90, 90, false},
                   {91, 91, true},    {100, 110, false}, {104, 104, true}};
    for (const auto& l : lugares) EXPECT_EQ(fazendas().encosta(l.x, l.y, 8), l.encosta) << l.x << "," << l.y;
    EXPECT_FALSE(fazendas().encosta(104, 104, 8, id)) << "not with itself";

    // A changed game gives itself land, and leaves out what is its own.
    const Valor mentira = bia.ficha.clonar();
    mentira.por("homes", j(R"([{"id": "faz1", "kind": "M", "x": 5, "y": 5, "size": 16}])"));
    bia.salvar(mentira);
    EXPECT_TRUE(conexao(bia)->ch["homes"].vazio());
    lia.ficha.por("homes", lista());
    lia.salvar(lia.ficha);
    EXPECT_EQ(conexao(lia)->ch["homes"][0]["id"].vista(), id);

    // What a transaction leaves undone, the register has never heard of.
    servidor->banco.transacao([&] {
        const Valor f = fazendas().fazenda(id).clonar();
        f.por("porteira", "cima");
        fazendas().salvar(f);
        fundar(bia, "Bia", 300, 300);
        return false;
    });
    EXPECT_EQ(fazendas().todas().size(), 1u);
    EXPECT_TRUE(fazendas().fazenda(id)["porteira"].nulo());
    EXPECT_TRUE(fazendas().minhas(bia.id).empty());
    fazendas().trocaram_jogadores();
    EXPECT_EQ(fazendas().fazenda(id)["size"], Valor(8)) << "as its row has it";
}
