// Tables that an administrator edits while people play, through restarts and new versions of the game.
#include "servidor/admin/dados_banco.h"

#include <filesystem>

#include "comum/dados.h"
#include "motor/arquivos/arquivos.h"
#include "motor/valores/json.h"
#include "testes/servidor/escritorio.h"

namespace {

// A text that does not parse fails the test and names itself, but an empty Valor still comes back,
// so the remaining checks run instead of reading an empty optional.
Valor j(const char* texto) {
    const auto v = ler_json(texto);
    EXPECT_TRUE(v) << texto;
    return v.value_or(Valor());
}

}  // namespace

TEST(Remendo, ChangesWhatItNames) {
    // Places in a list patch mean places before the patch: on [1, 2, 3], removing "0" and "1"
    // leaves [3], and removing "0" while setting "2" to 9 gives [2, 9]. So removed entries must
    // drop out after the values are set. A place past the end fills the gap with nulls, and
    // $replace overrides whatever stands beside it. With $replace a null is stored as a value,
    // while a plain null deletes the key.
    const struct {
        const char *alvo, *remendo, *depois;
    } casos[] = {
        {R"({"a": 1, "b": 2})", R"({"a": null, "c": null})", R"({"b": 2})"},
        {R"({})", R"({"vida": {"max": 3}})", R"({"vida": {"max": 3}})"},
        {R"({"l": [1, 2, 3]})", R"({"l": {"$replace": [7, 8], "0": 5}})", R"({"l": [7, 8]})"},
        {R"({"l": [1, 2, 3]})", R"({"l": [9]})", R"({"l": [9]})"},
        {R"({"l": [1, 2, 3]})", R"({"l": {"0": null, "1": null}})", R"({"l": [3]})"},
        {R"({"l": [1, 2, 3]})", R"({"l": {"0": null, "2": 9}})", R"({"l": [2, 9]})"},
        {R"({"l": [1, 2, 3]})", R"({"l": {"5": 6}})", R"({"l": [1, 2, 3, null, null, 6]})"},
        {R"({"l": [{"hp": 1, "id": "x"}]})", R"({"l": {"0": {"hp": 2}}})",
         R"({"l": [{"hp": 2, "id": "x"}]})"},
        {R"({"a": 1})", R"({"__proto__": {"x": 1}, "constructor": 2, "prototype": 3})", R"({"a": 1})"},
        {R"({"a": 1})", R"({"a": {"$replace": null}})", R"({"a": null})"},
    };
    for (const auto& c : casos) {
        SCOPED_TRACE(c.remendo);
        // Both sides are written out as text, so the order of the keys counts as well as their
        // values.
        EXPECT_EQ(escrever_json(DadosBanco::aplicar_remendo(j(c.alvo), j(c.remendo))),
                  escrever_json(j(c.depois)));
    }
    // A place must be a whole number from 0 up and of a sensible size. Place 5 is padded with
    // nulls, but 999999999 is refused with the same exception as "x" or "1.5".
    for (const char* indice : {"x", "-1", "1.5", "", "999999999"})
        EXPECT_THROW(DadosBanco::aplicar_remendo(j("[1]"), dic({{indice, 1}})), std::invalid_argument)
            << indice;
}

// mesclar_novo knows no common base, so what is in the edited table wins: preco stays 5 and the
// plain list pesos stays [1, 2]. Lists of entries with ids are matched by id, where 2 and "2" are
// the same: that entry keeps hp 99 and gains cor. The unknown id 1 goes to the end, after the
// administrator's own novo_meu.
TEST(Remendo, ANewVersionBringsOnlyWhatIsNew) {
    const Valor editada = j(R"({"preco": 5, "so_minha": 1, "pesos": [1, 2],
        "bichos": [{"id": 2, "hp": 99}, {"id": "novo_meu"}]})");
    const Valor nova = j(R"({"preco": 7, "chegou": {"x": 1}, "pesos": [3],
        "bichos": [{"id": 1, "hp": 10}, {"id": "2", "hp": 20, "cor": "azul"}]})");
    EXPECT_EQ(DadosBanco::mesclar_novo(editada, nova),
              j(R"({"preco": 5, "so_minha": 1, "pesos": [1, 2], "chegou": {"x": 1},
        "bichos": [{"id": 2, "hp": 99, "cor": "azul"}, {"id": "novo_meu"}, {"id": 1, "hp": 10}]})"));
}

TEST(Remendo, ANewVersionKeepsWhatWasChangedHere) {
    // With the base at hand, refazer_edicao can tell an edit from an old value. In the first case
    // a went from 1 to 9 here and stays 9, while b was left at 1 and takes the new 2. A deletion
    // counts as an edit: a stays away, and so does the entry with id 3. Matched lists follow the
    // order of the new version. A list of plain numbers is one value, so [1, 3] wins whole and is
    // not mixed into [7, 3].
    const struct {
        const char *base, *editada, *nova, *depois;
    } casos[] = {
        {R"({"a": 1, "b": 1})", R"({"a": 9, "b": 1})", R"({"a": 2, "b": 2, "c": 2})",
         R"({"a": 9, "b": 2, "c": 2})"},
        {R"({"a": 1, "b": 1})", R"({"b": 1, "x": 5})", R"({"a": 1, "b": 1})", R"({"b": 1, "x": 5})"},
        {R"({"a": 1, "b": {"c": 1}})", R"({"a": 1, "b": {"c": 9}})", "{}", R"({"b": {"c": 9}})"},
        {R"([{"id": 1, "hp": 1}, {"id": 2, "hp": 1}, {"id": 3}])",
         R"([{"id": 1, "hp": 9}, {"id": 2, "hp": 1}])",
         R"([{"id": 3}, {"id": 2, "hp": 5}, {"id": 1, "hp": 5, "cor": 1}])",
         R"([{"id": 2, "hp": 5}, {"id": 1, "hp": 9, "cor": 1}])"},
        {"[1, 2]", "[1, 3]", "[7, 2]", "[1, 3]"},
        // Talents have no ids: their places tell them apart, while there are as many.
        {R"([{"dano": 1}, {"dano": 1}])", R"([{"dano": 9}, {"dano": 1}])",
         R"([{"dano": 2, "vale": 1}, {"dano": 2, "vale": 1}])",
         R"([{"dano": 9, "vale": 1}, {"dano": 2, "vale": 1}])"},
        {R"([{"dano": 1}])", R"([{"dano": 9}])", R"([{"dano": 2}, {"dano": 3}])", R"([{"dano": 9}])"},
        // Those with names take what was changed along to another place; one that is new begins as it is.
        {R"([{"name": "Fogo", "dano": 1}, {"name": "Gelo", "dano": 1}])",
         R"([{"name": "Fogo", "dano": 8}, {"name": "Gelo", "dano": 9}])",
         R"([{"name": "Gelo", "dano": 2}, {"name": "Vento", "cura": 2}])",
         R"([{"name": "Gelo", "dano": 9}, {"name": "Vento", "cura": 2}])"},
    };
    for (const auto& c : casos)
        EXPECT_EQ(escrever_json(DadosBanco::refazer_edicao(j(c.base), j(c.editada), j(c.nova))),
                  escrever_json(j(c.depois)))
            << c.nova;
}

class TabelasVivas : public Escritorio {
  protected:
    // The patches are keyed by table name, so one call can change several tables, and they go the
    // way of the administrator's own request.
    Valor publicar(const char* remendos) {
        return dona.pedir("admin:dados:publicar", dic({{"remendos", j(remendos)}}));
    }
    // The server starts again, with that version of the table `game`.
    void reabrir(const Valor& game) {
        // The old server has to be gone before the table is swapped and the database opened again.
        // Elenco::abrir brings no administrator, so after this the tests publish through
        // servidor->dados_banco and not through dona.
        servidor.reset();
        // The clone keeps the caller's value apart from the live table, since tests hand in the
        // same version again later.
        dados().trocar("game", game.clonar());
        Elenco::abrir();
    }
};

TEST_F(TabelasVivas, EditsOutliveRestartsAndNewVersions) {
    const Valor v1 = j(R"({"zeta": 1, "levelCap": 60, "alfa": 1})");
    // What dados() holds when a server opens counts as the game's own version, so it must be in
    // place before abrir.
    dados().trocar("game", v1.clonar());
    abrir();
    ASSERT_TRUE(publicar(R"({"game": {"levelCap": 70}})")["ok"].logico());
    EXPECT_EQ(escrever_json(dados().obter("game")), R"({"zeta":1,"levelCap":70,"alfa":1})")
        << "the order stays";

    // The same version comes back: the edit from 60 to 70 is laid over it again, and as the game
    // did not touch levelCap there is no conflict to record.
    reabrir(v1);
    EXPECT_EQ(dados().obter("game")["levelCap"], Valor(70));
    EXPECT_EQ(registros("dados:conflito"), 0);

    // Now the game itself moves levelCap from 60 to 65 where the administrator had put 70. The
    // edit wins and one conflict is recorded. zeta and beta were not edited and simply arrive.
    reabrir(j(R"({"zeta": 2, "levelCap": 65, "alfa": 1, "beta": 3})"));
    EXPECT_EQ(dados().obter("game"), j(R"({"zeta": 2, "levelCap": 70, "alfa": 1, "beta": 3})"));
    EXPECT_EQ(registros("dados:conflito"), 1);
    // What was taken back is the game's own again.
    ASSERT_TRUE(servidor->dados_banco->publicar(j(R"({"game": {"levelCap": 65}})"), 1)["ok"].logico());
    // Publishing 65, the game's own value, ended the edit. The step to 80 therefore comes through,
    // and the count of conflicts stays at 1.
    reabrir(j(R"({"zeta": 3, "levelCap": 80, "alfa": 1, "beta": 3})"));
    EXPECT_EQ(dados().obter("game")["levelCap"], Valor(80));
    EXPECT_EQ(registros("dados:conflito"), 1);
    // Nobody edited this one.
    EXPECT_EQ(servidor->dados_banco->hashes()["items"], Valor(DadosBanco::hash_de(dados().obter("items"))));
}

// A damaged file, or a full disk: players would lose whatever they do.
TEST_F(TabelasVivas, NobodyComesInWhereTablesCannotBeStored) {
    // Both the tables of the game and the list of items have to be storable, so each is broken in
    // a round of its own.
    for (const std::string tabela : {"dados_jogo", "itens"}) {
        Elenco::abrir();
        const std::string arquivo = servidor->banco.arquivo();
        // Emptying the table makes the next server write its rows anew, and the trigger lets those
        // inserts fail. The trigger is stored in the database file, so it also holds for the
        // server opened afterwards.
        servidor->banco.executar("DELETE FROM " + tabela + "; CREATE TRIGGER estragado BEFORE INSERT ON " +
                                 tabela + " BEGIN SELECT RAISE(FAIL, 'malformed'); END");
        servidor.reset();
        Servidor outro(Argumentos({"--banco=" + arquivo, "--porta=0"}));
        // iniciar has to report the failure before a port is opened: port 0 means that nobody
        // could connect.
        EXPECT_FALSE(outro.iniciar()) << tabela;
        EXPECT_EQ(outro.porta(), 0);
        // The next round opens the same database again and would otherwise still meet this
        // trigger.
        outro.banco.executar("DROP TRIGGER estragado");
    }
}

TEST_F(TabelasVivas, WhatWasPublishedCanBeTakenBack) {
    const Valor antes = j(R"({"bichos": [{"id": "a", "hp": 1}, {"id": "b", "hp": 2}], "cor": {"r": 1},
        "muitos": [1, 2, 3, 4, 5, 6, 7, 8, 9, 10]})");
    dados().trocar("game", antes.clonar());
    abrir();
    // One patch loses the ten entries by replacing the whole table, the other by emptying the
    // list, and both are refused. Shortening muitos to a single entry is allowed, as the last edit
    // below does.
    for (const char* vazio : {R"({"game": {"$replace": {}}})", R"({"game": {"muitos": []}})"})
        EXPECT_EQ(publicar(vazio)["erro"], Valor("A tabela game ficaria sem \"muitos\": nada mudou."));

    // The edits cover the ways in which a table can change: values set and keys added, an entry
    // removed so that the next moves up, an entry put at place 2 just past the end, and the whole
    // table replaced. Undoing must restore places and removed keys too, not only changed values.
    for (const char* edicao :
         {R"({"game": {"bichos": {"1": {"hp": 9}}, "cor": {"g": 2}, "nova": 1}})",
          R"({"game": {"bichos": {"0": null}}})", R"({"game": {"bichos": {"2": {"id": "c"}}, "cor": null}})",
          R"({"game": {"$replace": {"muitos": [1], "x": 1}}})"}) {
        ASSERT_TRUE(publicar(edicao)["ok"].logico()) << edicao;
        EXPECT_NE(dados().obter("game"), antes);
        // The history begins with the latest publish, so its first entry is the edit just made.
        // Each round ends with the table it began with, which lets the next one compare with antes
        // again.
        const Valor ultima = dona.pedir("admin:bal:historico")["itens"][0];
        ASSERT_TRUE(dona.pedir("admin:bal:desfazer", dic({{"id", ultima["id"]}}))["ok"].logico());
        EXPECT_EQ(dados().obter("game"), antes) << edicao;
    }
}

TEST_F(TabelasVivas, CorrectionsArePressedInOnce) {
    const std::string pasta = std::string(std::getenv("ORV_PACOTE")) + "/dados_forcados";
    // A correction names paths whose values go back to the game's own. Here they use an id (#b), a
    // place (0) and a path that leads nowhere, which must do no harm. remover takes out the entry
    // with the id c.
    gravar_arquivo(pasta + "/1.json", R"({"id": "cura", "arquivos": {
        "game": [["bichos", "#b", "hp"], ["bichos", 0, "hp"], ["nada", "x"]], "items": [["items"]]},
        "remover": {"game": {"bichos": ["c"]}}})");
    // A correction that cannot be read must stop neither the server nor the other file.
    gravar_arquivo(pasta + "/2.json", "{quebrado");
    const Valor original = j(R"({"bichos": [{"id": "a", "hp": 1}, {"id": "b", "hp": 2}]})");
    dados().trocar("game", original.clonar());
    Elenco::abrir();
    // The file was applied before anybody edited: a new server has a new database.
    servidor->banco.executar("DELETE FROM dados_forcados");
    const Valor remendo = j(R"({"game": {"cor": "azul", "bichos": {"$replace":
        [{"id": "a", "hp": 50}, {"id": "b", "hp": 60}, {"id": "c", "hp": 70}]}}})");
    ASSERT_TRUE(servidor->dados_banco->publicar(remendo, 1)["ok"].logico());

    // The edit had hp 50 and 60 and an entry c. The correction puts hp back to 1 and 2 and removes
    // c, but leaves cor, which it does not name.
    reabrir(original);
    const Valor corrigida = j(R"({"cor": "azul", "bichos": [{"id": "a", "hp": 1}, {"id": "b", "hp": 2}]})");
    EXPECT_EQ(dados().obter("game"), corrigida);
    EXPECT_EQ(linha("SELECT detalhe FROM dados_forcados WHERE id = 'cura'")["detalhe"], Valor("3 valores"));

    // The correction is on record by now. The administrator's later hp of 80 must outlive the next
    // start, though the file still lies in the folder.
    ASSERT_TRUE(
        servidor->dados_banco->publicar(j(R"({"game": {"bichos": {"0": {"hp": 80}}}})"), 1)["ok"].logico());
    reabrir(original);
    EXPECT_EQ(dados().obter("game")["bichos"][0]["hp"], Valor(80));
    // The folder belongs to the package, so another server started from it would apply this
    // correction too.
    std::filesystem::remove_all(pasta);
}

TEST_F(TabelasVivas, APublishIsWholeAndTheServerFollowsIt) {
    abrir();
    Heroi h;
    nascer(h, "Ana");
    const Valor antes = dados().obter("game").clonar();
    // In each case the change of levelCap is fine by itself and something else is wrong. A publish
    // is checked as a whole, so the good part must not go in either.
    const struct {
        const char *remendos, *erro;
    } casos[] = {{R"({"game": {"levelCap": 9}, "nada": {}})", "Arquivo desconhecido: nada"},
                 {R"({"game": {"levelCap": 9}, "items": null})", "Edição inválida em items."},
                 {R"({"game": {"levelCap": 9}, "items": {"$replace": 3}})", "Edição inválida em items."},
                 {R"({"game": {"levelCap": 9, "equipmentSlots": {"x": 1}}})", "Edição inválida em game."}};
    for (const auto& c : casos) {
        EXPECT_EQ(publicar(c.remendos)["erro"], Valor(c.erro));
        EXPECT_EQ(dados().obter("game"), antes);
    }
    // A refused publish must not tell the players of an update.
    EXPECT_TRUE(h.ouvir("aviso").nulo());

    // One publish has to reach several places: the limits of the running network, the items table
    // of the database and the players' screens, without a restart.
    const Valor r = publicar(
        R"({"servidor": {"rede": {"mensagemMaxBytes": 2000}}, "items": {"items": {"ITM_X": {"name": "X"}}}})");
    EXPECT_EQ(r["arquivos"], lista({"servidor", "items"}));
    EXPECT_EQ(servidor->rede.limites().mensagem_max_bytes, 2000);
    EXPECT_EQ(linha("SELECT nome FROM itens WHERE id = 'ITM_X'")["nome"], Valor("X"));
    EXPECT_TRUE(ate([&] { return h.aviso("aviso")["texto"].texto().starts_with("O jogo foi atualizado"); }));

    // Inside a transaction that fails, the game keeps the table that it has.
    const Valor agora = dados().obter("items");
    // Returning false rolls the transaction back. publicar has already answered ok inside it, so
    // the table in memory must wait for the outcome: afterwards both memory and the stored text
    // still have the items.
    servidor->banco.transacao([&] {
        EXPECT_TRUE(servidor->dados_banco->publicar(j(R"({"items": {"items": null}})"), 1)["ok"].logico());
        return false;
    });
    EXPECT_TRUE(dados().obter("items").mesmo(agora));
    EXPECT_TRUE(json_ou_nulo(servidor->dados_banco->texto("items").vista()).tem("items"));
}
