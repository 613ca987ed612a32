// A database that the earlier version of the game left behind, and what heroes get back when they return.
#include <gmock/gmock.h>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "motor/valores/json.h"
#include "servidor/admin/dados_banco.h"
#include "servidor/banco/migrar_html.h"
#include "servidor/contas/personagens.h"
#include "servidor/ficha/mexer.h"
#include "servidor/ficha/reparos_servidor.h"
#include "testes/casa/elenco.h"

using testing::HasSubstr;
using testing::Not;

namespace {

// Fixture for starts on an old database. The constructor prepares the game tables in memory,
// `encher` writes the database file, and a later `abrir()` starts the server on it, which does the
// repairs. Tests then read the result back by SQL or through a returning hero. Whatever a repair
// should find has to be in place before `abrir()`.
class Legado : public Elenco {
  protected:
    Legado() {
        // Towns are given in tiles, heroes in pixels: with 32 pixels to a tile, `vila` at [100,
        // 200] is the 3200, 6400 expected of hero 1 below.
        remendar("world", R"({"mapa2x": true, "tileSize": 32, "net": {"towns": {"vila": [100, 200]}}})");
        // The exchanges form a chain, FOLHA to MATO to ERVA, so an old FOLHA has to end as ERVA
        // and not stop halfway. `_nota` stands among them without being an item.
        remendar("game", R"({"faccoes": {"lista": {"rerez": {"nascer": "vila"}}}, "itensTrocados": {
            "_nota": "ITM_NADA", "ITM_FOLHA_v01": "ITM_MATO_v01", "ITM_MATO_v01": "ITM_ERVA_v01"},
            "vehicles": [{"id": "carroca", "name": "Carroça"}, {"id": "mula", "name": "Mula"}]})");
        // Targets of an exchange have to exist as items, or the exchange does not take place;
        // ANewDatabaseKeepsItsMoney shows that case.
        dados().obter("items")["items"].por("ITM_MATO_v01", dic({{"name", "Mato"}}));
        // `tipo3` links the word in a building record to the item, so "barco bote" leads to
        // ITM_BOTE. The jangada is the ship that the `barco` objective of q1 stands for.
        dados().obter("items").por(
            "ships", json_ou_nulo(R"({"ITM_BOTE": {"tipo3": "bote"}, "ITM_GALE": {"tipo3": "galeao"},
                                      "ITM_PERGAMINHO_BARCO_v01": {"tipo3": "jangada"}})"));
        dados().trocar("quests", json_ou_nulo(R"({"quests": [
            {"id": "q1", "etapas": [{"objetivos": [{"t": "barco"}, {"t": "matar", "alvo": "ITM_GALE"}]}]}]})"));
    }
    // This offset belongs to no fixture object, so a shift made in one test would otherwise last
    // into the next.
    ~Legado() override { JS::desloc = 0; }

    // Merges into the table and keeps its other keys, while `trocar` puts a whole new table in
    // place. Later calls can therefore add to what the constructor set.
    static void remendar(const char* tabela, const char* json) {
        DadosBanco::aplicar_remendo(dados().obter(tabela), json_ou_nulo(json));
    }

    // As a server finds it: `passos` steps made by whoever filled it.
    void encher(int passos, const std::vector<std::string>& sql) {
        // The handle is local, so it is gone before `abrir()` opens the same file.
        Banco banco;
        ASSERT_EQ(banco.abrir(pasta_ + "/orvanth.db"), "");
        // OR IGNORE leaves rows alone that opening the file may already have written. With
        // `passos` at 0 nothing is added and the database passes for a new one.
        for (int64_t i = 1; i <= passos; ++i) banco.executar("INSERT OR IGNORE INTO migracoes VALUES (?, 1)", {i});
        banco.executar("INSERT INTO contas (id, criado) VALUES (1, 1)");
        // A failed ASSERT leaves only `encher`, not the test that called it, so later failures in
        // that test may merely follow from this one.
        for (const std::string& s : sql) ASSERT_TRUE(banco.executar(s)) << s;
    }
    // Builds the row by joining text, so `dados` and `faccao` must not contain a single quote.
    // Heroes belong to account 1, which `encher` creates first, and are named after their id, as
    // in Heroi1.
    static std::string heroi(int id, const char* faccao, int nivel, const char* dados) {
        const std::string n = std::to_string(id);
        return "INSERT INTO personagens (id, contaId, nome, classe, nivel, faccao, dados, criado, "
               "atualizado) "
               "VALUES (" +
               n + ", 1, 'Heroi" + n + "', 'guerreiro', " + std::to_string(nivel) + ", '" + faccao + "', '" +
               dados + "', 1, 1)";
    }
    // Everything that a repair may touch, as one text.
    std::string tudo() {
        // Tables outside this list can change without the comparison noticing, so a repair that
        // touches another table needs it added here.
        Valor r = lista();
        for (const char* t : {"personagens", "leilao", "correio", "fazenda_lotes", "personagem_itens",
                              "ajustes_mapa", "dados_forcados", "registros"})
            for (const Valor& l : servidor->banco.linhas("SELECT * FROM " + std::string(t))) r.juntar(l);
        return escrever_json(r);
    }
};

}  // namespace

// Money is divided by 100 and rounded to the nearest, halves upwards: 12345 gives 123, 99 gives 1,
// 250 gives 3 and 1049 gives 10. A second pass would turn 123 into 1, which is why the start is
// repeated at the end. Hero 4 holds broken JSON and one table is gone, and neither may keep the
// other rows from being repaired.
TEST_F(Legado, IsRepairedOnceAndLeftAloneAfterwards) {
    encher(25, {heroi(1, "Rerez", 10, R"({"character":{"currency":{"bronze":12345},"bank":99,
                    "inventory":[{"id":"ITM_FOLHA_v01"},{"id":"ITM_FOLHA_v01_b"}]},"position":{"x":115200,"y":81920}})"),
                heroi(2, "rerez", 11,
                      R"({"character":{"currency":{"bronze":0}},"position":{"x":115200,"y":81920}})"),
                heroi(3, "rerez", 2, R"({"character":{"bank":50},"position":{"x":118400,"y":81664}})"),
                heroi(4, "zavivu", 1, "{\"character\": quebrada"),
                "INSERT INTO leilao VALUES (1, 1, 'L', 'ITM_FOLHA_v01', NULL, 1, 1, 250, 1, 1, NULL, NULL)",
                "INSERT INTO correio (id, deId, deNome, paraId, paraNome, assunto, anexos, ouro, criado, "
                "expira, retirada) "
                "VALUES (1, 0, '', 1, '', '', '[{\"id\":\"ITM_MATO_v01\"}]', 1049, 1, 1, 0), (2, 0, '', 1, "
                "'', '', NULL, 50, 1, 1, 1)",
                "INSERT INTO personagem_itens VALUES (1, 'mochila', '0', 'ITM_FOLHA_v01', 1, NULL)",
                "DROP TABLE fazenda_lances"});
    abrir();
    // Hero 1 is level 10 and stood on the old village, so he moves to the new one, although his
    // faction is written with a capital. ITM_FOLHA_v01_b stays, because ids are compared whole and
    // not by their beginning.
    EXPECT_EQ(guardada(1), json_ou_nulo(R"({"character":{"currency":{"bronze":123},"bank":1,
        "inventory":[{"id":"ITM_ERVA_v01"},{"id":"ITM_FOLHA_v01_b"}]},"position":{"x":3200,"y":6400}})"));
    // Same spot as hero 1 but level 11, one above the last level that is moved.
    EXPECT_EQ(guardada(2)["position"]["x"], Valor(115200)) << "no beginner";
    // He stands 3200 pixels, or 100 tiles, east of the spot that hero 1 left. He had no purse, and
    // the repair gives him one with 0 bronze.
    EXPECT_EQ(guardada(3), json_ou_nulo(R"({"character":{"bank":1,"currency":{"bronze":0}},
        "position":{"x":118400,"y":81664}})"))
        << "far from the old village";
    EXPECT_EQ(linha("SELECT itemId, precoUnit FROM leilao"),
              dic({{"itemId", "ITM_ERVA_v01"}, {"precoUnit", 3}}));
    EXPECT_EQ(linha("SELECT anexos, ouro FROM correio WHERE id = 1"),
              dic({{"anexos", R"([{"id":"ITM_ERVA_v01"}])"}, {"ouro", 10}}));
    EXPECT_EQ(linha("SELECT ouro FROM correio WHERE id = 2")["ouro"], Valor(50)) << "taken out before";
    EXPECT_EQ(linha("SELECT itemId FROM personagem_itens")["itemId"], Valor("ITM_ERVA_v01"));
    // Positions of the small map cannot be mended here: that is said again at each start, and nothing else.
    EXPECT_EQ(registros("mapa2x"), 1);
    // A finished adjustment leaves a row here, as the new database below shows. Without one the
    // notice returns at the next start.
    EXPECT_TRUE(linha("SELECT * FROM ajustes_mapa WHERE nome = 'mapa2x'").nulo());

    // Each start writes its notice again, so the records are emptied before both snapshots;
    // otherwise they would differ by that alone.
    servidor->banco.executar("DELETE FROM registros");
    const std::string depois = tudo();
    servidor.reset();
    abrir();
    EXPECT_EQ(registros("mapa2x"), 1);
    servidor->banco.executar("DELETE FROM registros");
    EXPECT_EQ(tudo(), depois);
}

// It counted some thirty steps of its own, so that ours seem to have run.
TEST_F(Legado, AnInheritedDatabaseGetsWhatItLacks) {
    // The 25 steps are marked as done although indexes, a table and a column are missing. The
    // start therefore has to look at what is really there instead of trusting the count.
    encher(25, {heroi(1, "zavivu", 5, R"({"character":{"level":5}})"),
                "DROP INDEX personagens_busca; DROP INDEX registros_tipo; DROP INDEX contas_banidas; "
                "DROP TABLE esgoto_estado; ALTER TABLE dados_jogo DROP COLUMN semente"});
    // Capturing has to begin before `abrir()`, since the complaints looked for would be printed
    // during the start.
    testing::internal::CaptureStderr();
    // With this setting the guest below may use the admin requests.
    abrir({R"(--teste-config={"testeTodosAdmin": true})"});
    EXPECT_THAT(testing::internal::GetCapturedStderr(), Not(HasSubstr("[banco]")));
    Visita dona;
    ASSERT_TRUE(dona.entrar(servidor->porta()) && dona.pedir("conta:convidado")["ok"].logico());
    EXPECT_EQ(dona.pedir("admin:buscar", dic({{"texto", "heroi1"}}))["personagens"][0]["id"], Valor(1));
    // Publishing goes through `dados_jogo`, the table that had lost its `semente` column.
    const Valor edicao = dic({{"remendos", dic({{"game", dic({{"levelCap", 70}})}})}});
    EXPECT_EQ(erro(dona.pedir("admin:dados:publicar", edicao)), "");
    // Filling the gaps must not hide where the database came from: it is still recognised
    // afterwards.
    EXPECT_TRUE(MigrarHtml::do_html(servidor->banco));
}

// Old game data is set aside under an `html:` name and not applied, apart from the list of admins,
// which carries over. The season gets the same prefix, so that level 60 in the old t1 does not
// count for a present season called t1.
TEST_F(Legado, TablesAndSeasonsOfTheEarlierGameAreNotThoseOfToday) {
    encher(25, {heroi(1, "zavivu", 5, R"({"character":{"level":5}})"),
                "INSERT INTO dados_jogo (arquivo, conteudo, hash, origem, atualizado) VALUES "
                "('game', '{\"levelCap\":5}', 'x', 'admin', 1), "
                "('servidor', '{\"admins\":[\"chefe@velho.test\"],\"versaoProtocolo\":1}', 'x', 'admin', 1)",
                "INSERT INTO passe_jogador (persId, temporada, nivel, criado) VALUES (1, 't1', 60, 1)"});
    // The second round shows that nothing is set aside twice: there is still one `html:game` row,
    // and the season has not become html:html:t1.
    for (int i = 0; i < 2; ++i) {
        abrir();
        EXPECT_NE(dados().obter("game")["levelCap"], Valor(5));
        EXPECT_NE(dados().obter("servidor")["versaoProtocolo"], Valor(1));
        EXPECT_EQ(dados().obter("servidor")["admins"], lista({"chefe@velho.test"})) << "he stays one";
        EXPECT_EQ(linha("SELECT COUNT(*) n FROM dados_jogo WHERE arquivo = 'html:game'")["n"], Valor(1));
        EXPECT_EQ(linha("SELECT temporada FROM passe_jogador")["temporada"].vista(), "html:t1");
        servidor.reset();
    }
}

// It wrote nowhere when somebody had brought anything last, and let works stand for ever.
TEST_F(Legado, WorksThatWereBegunLongAgoAreNotGivenUpAtOnce) {
    // The work has a creation time of 1 and no word of a last delivery. Counted from its creation
    // it would be overdue at once, so the waiting time has to begin with this server.
    encher(25, {heroi(1, "zavivu", 5, R"({"character": {"obras": [
        {"id": "o1", "kind": "fazenda", "plot": "P", "size": 8, "x": 12, "y": 14, "fase": 2, "criadaEm": 1}]}})")});
    abrir();
    // Reads the stored record anew at each call, so it sees what the server has written since.
    const auto obras = [&] { return guardada(1)["character"]["obras"].tamanho(); };
    horas(0.1);
    EXPECT_EQ(obras(), 1);
    dias(15);
    EXPECT_EQ(obras(), 0);
}

// Land that no longer fits is turned back into its scroll, along with the seeds, animals and
// building materials that belonged to it. The repair has two halves: rows in `fazendas` are
// handled at the start, homes kept in a hero's own record when he enters.
TEST_F(Legado, LandThatHasNoPlaceOnThisMapGoesBackOnce) {
    dados().trocar("farm",
                   json_ou_nulo(R"({"plots": {"P": {"size": 8}, "GUILDA": {"size": 8, "guilda": true}},
        "pergaminhos": {"P": "ITM_SITIO", "GUILDA": "ITM_SEDE"},
        "crops": {"TREVO": {"seed": "ITM_ERVA_v01"}}})"));
    // Below row 32 lies the sea.
    dados().trocar("farm_areas",
                   json_ou_nulo(R"({"areas": [{"id": "CAMPO", "x": 10, "y": 12, "w": 60, "h": 26}]})"));
    // What is given back has to exist as an item. ITM_SUMIU is left out on purpose, so the two of
    // it that hero 4 delivered are not returned.
    for (const char* item : {"ITM_SITIO", "ITM_SEDE", "ITM_GALO"})
        dados().obter("items")["items"].por(item, dic());
    // This is how an animal finds its way back to an item: the one whose use places a `galo`.
    dados().obter("items")["items"]["ITM_GALO"].fundir(dic({{"use", "placeAnimal"}, {"animal", "galo"}}));
    // Hero 4 is in phase 2 with one ERVA delivered, so he gets the 3 of the finished first phase
    // and that 1, which makes 4.
    remendar("game",
             R"({"construcao": {"fazendas": {"P": {"fases": [{"ITM_ERVA_v01": 3}, {"ITM_ERVA_v01": 5}]}}}})");
    // `onde` holds x and y, `tipo` holds kind and guild id, both as ready SQL text.
    const auto fazenda = [](const std::string& id, const std::string& dono, const std::string& onde,
                            const std::string& tipo = "'P', NULL") {
        return "INSERT INTO fazendas (id, donoId, donoNome, x, y, kind, guildaId, size, dados, criado) VALUES ('" +
               id + "', " + dono + ", 'Heroi" + dono + "', " + onde + ", " + tipo + ", 8, '{}', 1)";
    };
    // One slot, and it is taken, so whatever hero 2 gets back has to go by mail.
    const char* CHEIA = R"({"character":{"inventory":[{"id":"ITM_ESPADA_v01"}]}})";
    // Size 8 decides `na_agua`: it begins at row 28, inside CAMPO, but reaches past row 32 into
    // the sea. `longe` and `sede` lie outside the area, and `fica` fits. The `sede` row names hero
    // 2 as owner, while guild 7 is led by hero 3.
    encher(25,
           {heroi(1, "zavivu", 5, R"({"character": {"inventory": [null, null, null, null, null],
                    "fazendaSrv": {"plantas": {"longe|0,0": {"crop": "TREVO", "t0": 1, "v": 2}},
                                   "animais": {"a1": {"cid": "galo", "home": "longe"}}}}})"),
            heroi(2, "zavivu", 5, CHEIA), heroi(3, "zavivu", 5, R"({"character": {"inventory": [null]}})"),
            heroi(4, "zavivu", 5, R"({"character": {"inventory": [null, null], "obras": [
                    {"id": "o1", "kind": "fazenda", "plot": "P", "scroll": "ITM_SITIO", "size": 8, "x": 900, "y": 14,
                     "fase": 2, "entregue": {"ITM_ERVA_v01": 1, "ITM_SUMIU": 2}, "criadaEm": 1}]}})"),
            "INSERT INTO guildas (id, nome, tag, liderId, criado) VALUES (7, 'Boa', 'BG', 3, 1)",
            fazenda("longe", "1", "900, 900"), fazenda("na_agua", "2", "12, 28"),
            fazenda("fica", "2", "12, 14"), fazenda("sede", "2", "-40, 14", "'GUILDA', 7")});
    abrir();
    const auto bolsa = [&](int64_t id, const char* item) {
        return RegrasItens::contar(guardada(id)["character"]["inventory"], item);
    };
    const auto terras = [&] {
        return linha("SELECT group_concat(id) ids FROM (SELECT id FROM fazendas ORDER BY id)")["ids"];
    };
    EXPECT_EQ(terras(), Valor("fica"));
    EXPECT_EQ(bolsa(1, "ITM_SITIO"), 1);
    EXPECT_EQ(bolsa(1, "ITM_ERVA_v01"), 1) << "its seed";
    EXPECT_EQ(bolsa(1, "ITM_GALO"), 1);
    EXPECT_EQ(bolsa(3, "ITM_SEDE"), 1) << "who leads the guild now";
    EXPECT_EQ(bolsa(4, "ITM_SITIO"), 1);
    EXPECT_EQ(bolsa(4, "ITM_ERVA_v01"), 4) << "of both phases";
    EXPECT_TRUE(guardada(4)["character"]["obras"].vazio());
    for (const int64_t id : {1, 2, 3, 4})
        EXPECT_THAT(linha("SELECT texto FROM correio WHERE paraId = ?", {id})["texto"].texto(),
                    HasSubstr("O mapa do mundo mudou"));
    EXPECT_THAT(linha("SELECT anexos FROM correio WHERE paraId = 2")["anexos"].texto(),
                HasSubstr("ITM_SITIO"))
        << "his bag was full";

    // What lay in a record alone comes back when its owner does.
    Heroi h;
    nascer(h, "Lia");
    // `velha` is off the map and `em_cima` begins at column 15, on top of `fica`, which covers 12
    // to 19. Both become scrolls, hence the 2 below, while `boa` finds free ground and becomes a
    // row.
    conexao(h)->ch.por("homes", json_ou_nulo(R"([
        {"id": "velha", "kind": "P", "x": 800, "y": 14, "ownerId": "local"},
        {"id": "em_cima", "kind": "P", "x": 15, "y": 14, "ownerId": "local"},
        {"id": "boa", "kind": "P", "x": 30, "y": 14, "ownerId": "local"}])"));
    ASSERT_TRUE(entrar(h, h.id)["ok"].logico());
    EXPECT_EQ(terras(), Valor("boa,fica"));
    EXPECT_EQ(tem(h, "ITM_SITIO"), 2);

    // A misplaced farm added after the repair stays through the next start, which shows that the
    // land is checked once per database and not at each start.
    servidor->banco.executar(fazenda("depois", "1", "900, 900"));
    servidor.reset();
    abrir();
    EXPECT_EQ(terras(), Valor("boa,depois,fica"));
}

TEST_F(Legado, ANewDatabaseKeepsItsMoney) {
    encher(0, {heroi(1, "zavivu", 1, R"({"character":{"currency":{"bronze":500}}})")});
    // Lengthens the chain with a target that is no item. The whole exchange is then left undone,
    // not just this link.
    remendar("game", R"({"itensTrocados": {"ITM_ERVA_v01": "ITM_SUMIU"}})");
    abrir();
    EXPECT_EQ(guardada(1)["character"]["currency"]["bronze"], Valor(500));
    EXPECT_EQ(linha("SELECT detalhe FROM ajustes_mapa WHERE nome = 'mapa2x'")["detalhe"],
              Valor("banco novo: nada para levar"));
    EXPECT_EQ(registros("itens:trocados"), 0) << "one new item does not exist";
}

// Vehicles are won back from the server's own records, ships also from paid quests. A record
// counts if the account and the full name before the colon match and the vehicle exists, so `nave`
// and the three `mula` lines give nothing. A ship needs the word PRONTO, which the galeao lacks.
TEST_F(Legado, HeroesGetEarnedVehiclesBack) {
    abrir();
    Heroi h;
    nascer(h, "Lia");
    const auto anotar = [&](const char* tipo, const char* detalhe, int64_t conta = 1) {
        servidor->banco.registrar(tipo, conta, {}, detalhe);
    };
    anotar("veiculo:aprender", "Lia: carroca");
    anotar("veiculo:aprender", "Lia: nave");
    anotar("veiculo:aprender", "Lia Lua: mula");
    anotar("veiculo:aprender", "L_a: mula");
    anotar("veiculo:aprender", "Lia: mula", 99);  // somebody else had that name before
    anotar("obra:entregar", "Lia: 12 materiais em barco bote — PRONTO");
    anotar("obra:entregar", "Lia: 12 materiais em barco galeao (fase 2)");
    const auto cx = conexao(h);
    cx->ch.por("barcosFeitos", lista({"ITM_VELHO"}));
    cx->ch.por("missoesSrv", json_ou_nulo(R"({"pagas": {"q1": true}})"));

    ASSERT_TRUE(entrar(h, h.id)["ok"].logico());
    EXPECT_EQ(h.ficha["veiculos"], lista({"carroca"}));
    // What he already had stays in front and is not repeated. ITM_GALE is missing because q1 names
    // it as something to kill, not to build.
    EXPECT_EQ(h.ficha["barcosFeitos"], lista({"ITM_VELHO", "ITM_BOTE", "ITM_PERGAMINHO_BARCO_v01"}));
    EXPECT_EQ(guardada(h.id)["character"]["veiculos"], lista({"carroca"}));
    EXPECT_TRUE(ate([&] { return !h.aviso("aviso").nulo(); }));
    // Only what is new is announced, so ITM_VELHO does not appear.
    EXPECT_THAT(h.aviso("aviso")["texto"].texto(),
                HasSubstr("(V): Carroça, ITM_BOTE, ITM_PERGAMINHO_BARCO_v01."));

    // Entering again must not repair again: the count stays at 1.
    ASSERT_TRUE(entrar(h, h.id)["ok"].logico());
    EXPECT_EQ(registros("veiculo:reparo"), 1);
}

TEST_F(Legado, WhatAHeroRidesProvesNothingUnlessAnEarlierServerWroteIt) {
    abrir();
    Heroi h;
    nascer(h, "Lia");
    h.ficha.fundir(json_ou_nulo(R"({"ship": {"type": "ITM_BOTE"}, "vehicle": "carroca"})"));
    // The save is accepted, yet the ship and vehicle in it come from the player's game and so earn
    // him nothing when he enters.
    ASSERT_TRUE(h.salvar(h.ficha)["ok"].logico());
    ASSERT_TRUE(entrar(h, h.id)["ok"].logico());
    EXPECT_TRUE(h.ficha["veiculos"].vazio() && h.ficha["barcosFeitos"].vazio());

    ASSERT_TRUE(h.pedir("conta:sair")["ok"].logico());
    // Makes the row look as if it was last saved long ago. The change by `mexer` that follows is
    // made by the server, not by his game, and must not spoil the proof.
    servidor->banco.executar("UPDATE personagens SET atualizado = 5");
    demorar(61000);
    servidor->mex->mexer(h.id, [](const Valor& ch) { ch.por("obras", lista()); });  // he was away
    // A connection built by hand lets the repair run directly on a record holding the ship and
    // vehicle, without passing through `salvar` or `entrar`. It needs both `pers` and `ch` set
    // first.
    const Conexao::Ref cx = std::make_shared<Conexao>();
    cx->pers = servidor->pers->achar(linha("SELECT contaId FROM personagens")["contaId"].inteiro(), h.id);
    cx->ch = guardada(h.id)["character"];
    // An earlier server took them from his game.
    cx->ch.fundir(json_ou_nulo(R"({"ship": {"type": "ITM_BOTE"}, "vehicle": "carroca"})"));
    servidor->reparos->reparo_veiculos(cx);
    EXPECT_EQ(cx->ch["veiculos"], lista({"carroca"}));
    EXPECT_EQ(cx->ch["barcosFeitos"], lista({"ITM_BOTE"}));
}
