// The tuning desk: numbers of the game change while people play, and go back.
#include "servidor/admin/balanco.h"

#include "comum/dados.h"
#include "motor/valores/json.h"
#include "testes/servidor/escritorio.h"

// Puts small, known tables in the shared data and sends the admin:bal requests as dona. A test can
// then compare the reply with what dados() really holds.
class Ajustes : public Escritorio {
  protected:
    // Runs before a test calls abrir(), so the server opens on these numbers. Siri has neither id
    // nor xp: it is reached as R2:0, its place in the region, and setting its xp adds a field that
    // an undo must take away again.
    Ajustes() {
        const auto tabela = [](const char* nome, const char* json) {
            dados().trocar(nome, json_ou_nulo(json));
        };
        tabela("regions", R"({"regions": [
            {"id": "R1", "name": "Brejo", "continent": "Zavivu", "monsters": [
                {"id": "M1", "name": "Sapão Élfico", "level": 5, "hp": 10, "atq": 7, "def": 0.5, "xp": 3},
                {"id": "M2", "name": "Mosca", "level": 20, "hp": 7, "atq": 7, "def": 2, "xp": 3}]},
            {"id": "R2", "name": "Praia", "continent": "Rerez", "monsters": [
                {"name": "Siri", "level": 20, "hp": 7, "atq": 7, "def": 2}]}]})");
        dados().obter("items")["items"]["ITM_ESPADA_v01"].por("price", 10);
        dados().obter("items").por(
            "shops", json_ou_nulo(R"({"feira": {"name": "Feira", "items": ["ITM_ERVA_v01"]}})"));
    }

    Valor um(const char* alvo, const char* id, const char* campo, const Valor& valor) {
        return dona.pedir("admin:bal:um",
                          dic({{"alvo", alvo}, {"id", id}, {"campo", campo}, {"valor", valor}}));
    }
    // With the default empty filter the rule takes in all three monsters. With previa = true it
    // only works out what would change and leaves the table alone.
    Valor massa(const char* campo, const char* op, double valor, const Valor& filtro = dic(),
                bool previa = false) {
        return dona.pedir("admin:bal:massa", dic({{"alvo", "monstros"},
                                                  {"campo", campo},
                                                  {"op", op},
                                                  {"valor", valor},
                                                  {"filtro", filtro},
                                                  {"previa", previa}}));
    }
    Valor desfazer(const Valor& id) { return dona.pedir("admin:bal:desfazer", dic({{"id", id}})); }
    static Valor monstro(int regiao, int i) {
        return dados().obter("regions")["regions"][regiao]["monsters"][i];
    }
};

TEST_F(Ajustes, OneNumberWithinItsBounds) {
    abrir();
    Heroi ana;
    nascer(ana, "Ana");
    // A case is a request, the file it changes, the path to the number in that file and the number
    // that must end up there. A number out of range is moved to the nearest bound, not refused: hp
    // -5 becomes 1, price -3 becomes 0, velAtaque 500 becomes 300. In range it is rounded to two
    // places: 12.346 gives 12.35.
    const struct {
        const char *alvo, *id, *campo;
        Valor valor;
        const char* arquivo;
        std::vector<Valor> onde;
        Valor ficou;
    } casos[] = {
        {"monstros", "M1", "atq", 12.346, "regions", {"regions", 0, "monsters", 0, "atq"}, 12.35},
        {"monstros", "M1", "hp", -5, "regions", {"regions", 0, "monsters", 0, "hp"}, 1},
        {"monstros", "R2:0", "xp", 9, "regions", {"regions", 1, "monsters", 0, "xp"}, 9},
        {"itens", "ITM_ESPADA_v01", "preco", -3, "items", {"items", "ITM_ESPADA_v01", "price"}, 0},
        {"classes", "tanque", "velAtaque", 500, "game", {"combat", "ataqueVelClasse", "tanque"}, 300},
        {"classes", "tanque", "reducao", 95, "game", {"balanco", "reducaoMonstro", "tanque"}, 90},
    };
    for (const auto& c : casos) {
        SCOPED_TRACE(c.campo);
        const Valor r = um(c.alvo, c.id, c.campo, c.valor);
        EXPECT_TRUE(r["ok"].logico()) << escrever_json(r);
        Valor v = dados().obter(c.arquivo);
        for (const Valor& passo : c.onde) v = passo.eh_numero() ? v[passo.inteiro()] : v[passo.vista()];
        EXPECT_EQ(v, c.ficou);
        EXPECT_EQ(ana.ouvir("dados:mudou")["arquivos"], lista({c.arquivo}));
    }
    // Text is refused even when it reads as a number. Further down, preco fails on a monster
    // because fields belong to their target, and that one is known for itens.
    EXPECT_EQ(um("monstros", "M1", "hp", "12")["erro"], Valor("Valor inválido."));
    EXPECT_EQ(um("monstros", "M9", "hp", 1)["erro"], Valor("Linha ou campo não existe."));
    EXPECT_EQ(um("monstros", "M1", "preco", 1)["erro"], Valor("Linha ou campo não existe."));
    EXPECT_EQ(um("nada", "M1", "hp", 1)["erro"], Valor("Alvo desconhecido."));
}

TEST_F(Ajustes, ARuleOverManyAndBack) {
    abrir();
    const std::string antes = escrever_json(dados().obter("regions"));
    // The filter ignores case and accents and is content with part of a name. A whole number stays
    // whole under a rule: 7 * 1.5 = 10.5, which becomes 11.
    EXPECT_EQ(massa("atq", "mult", 1.5, dic({{"nome", "sapao elf"}}), true)["exemplos"][0]["depois"],
              Valor(11));
    EXPECT_EQ(massa("atq", "mult", 1, dic())["erro"], Valor("Nenhum valor mudaria com essa regra."));
    EXPECT_EQ(massa("atq", "mult", 1, dic(), true)["qtd"], Valor(0));
    // Both conditions must hold, so one monster is left: Mosca. Sapão Élfico is below level 10,
    // and Siri has the level but lives in Rerez. Here a number may come as text.
    EXPECT_EQ(massa("hp", "soma", 1, dic({{"cont", "Zavivu"}, {"nivelMin", "10"}}), true)["de"], Valor(1));
    EXPECT_EQ(escrever_json(dados().obter("regions")), antes);

    const Valor r = massa("def", "mult", 1.1);
    EXPECT_EQ(r["qtd"], Valor(1)) << "0.5 has a fraction to keep; 2.2 is 2 again";
    EXPECT_EQ(monstro(0, 0)["def"], Valor(0.55));
    passar(0.001);  // a rule is known by its moment
    // hp 10, 7 and 7 all stop at 1. Adding 20 would not bring them back, so the undo depends on
    // the old numbers having been kept.
    const Valor de_uma_vez = massa("hp", "soma", -20);
    EXPECT_EQ(monstro(0, 0)["hp"], Valor(1));
    // Undone through the same gate, a number that was not there goes away again.
    const Valor novo = um("monstros", "R2:0", "xp", 9);
    EXPECT_EQ(desfazer(novo["id"])["qtd"], Valor(1));
    EXPECT_FALSE(monstro(1, 0).tem("xp"));
    EXPECT_EQ(desfazer(de_uma_vez["id"])["qtd"], Valor(3));
    EXPECT_TRUE(desfazer(r["id"])["ok"].logico());
    EXPECT_EQ(escrever_json(dados().obter("regions")), antes);

    // Three changes and three undos make six entries. An undo is itself in the history, and it is
    // refused like a change that has already been undone.
    const Valor itens = dona.pedir("admin:bal:historico")["itens"];
    EXPECT_EQ(itens.tamanho(), 6u);
    for (const Valor& item : itens.elementos())
        EXPECT_EQ(desfazer(item["id"])["erro"], Valor("Essa mudança já foi desfeita."));
}

TEST_F(Ajustes, AnUndoTellsWhatElseItWouldWipe) {
    abrir();
    const Valor primeira = um("monstros", "M1", "hp", 100);
    um("monstros", "M1", "hp", 200);
    um("monstros", "M1", "atq", 9);
    // A later change counts as lost only if it touched the same number: hp = 200 is listed, the
    // change to atq is not. The preview starts from the present 200, not from the 100 that this
    // change had set.
    const Valor r = dona.pedir("admin:bal:desfazer", dic({{"id", primeira["id"]}, {"previa", true}}));
    ASSERT_EQ(r["perdidas"].tamanho(), 1u) << escrever_json(r);
    EXPECT_TRUE(r["perdidas"][0].texto().ends_with("= 200"));
    EXPECT_EQ(r["exemplos"][0]["antes"], Valor(200));
    EXPECT_EQ(monstro(0, 0)["hp"], Valor(200)) << "nothing has happened yet";
    desfazer(primeira["id"]);
    EXPECT_TRUE(dona.pedir("admin:bal:historico")["itens"][0]["volta"].logico());
}

TEST_F(Ajustes, WhatCannotBeUndoneIsNotDone) {
    abrir();
    const Valor antes = dados().obter("regions");
    // Without its history table a change could never be taken back, so it must fail as a whole:
    // table untouched, nothing published, nothing in the log.
    servidor->banco.executar("DROP TABLE balanco_historico");
    EXPECT_TRUE(um("monstros", "M1", "hp", 99).tem("erro"));
    EXPECT_TRUE(dados().obter("regions").mesmo(antes));
    EXPECT_EQ(registros("dados:publicar") + registros("admin:balanco"), 0);
}

TEST_F(Ajustes, AShopSellsWhatExists) {
    abrir();
    const auto loja = [&](const Valor& itens) {
        return dona.pedir("admin:bal:loja", dic({{"loja", "feira"}, {"itens", itens}}));
    };
    // An unknown id and an entry that is not text are dropped without failing the request, and the
    // rest keep their order.
    const Valor r = loja(lista({"ITM_PACOTE_v01", "nada", "ITM_ESPADA_v01", 3}));
    ASSERT_TRUE(r["ok"].logico()) << escrever_json(r);
    const auto vende = [] { return dados().obter("items")["shops"]["feira"]["items"]; };
    EXPECT_EQ(vende(), lista({"ITM_PACOTE_v01", "ITM_ESPADA_v01"}));
    EXPECT_TRUE(loja(lista())["ok"].logico());
    EXPECT_EQ(vende(), lista());
    // Undoes the first change although a second came after it. The shop returns to its list from
    // before the first, not to the empty one.
    desfazer(r["id"]);
    EXPECT_EQ(vende(), lista({"ITM_ERVA_v01"}));
    EXPECT_EQ(dona.pedir("admin:bal:loja", dic({{"loja", "nada"}, {"itens", lista()}}))["erro"],
              Valor("Loja não existe."));
}
