/*
 * Opens a new database file for each test and checks what Banco promises when something goes
 * wrong. A failed statement gives a neutral result instead of throwing, and an undone transaction
 * takes its rows and its waiting callbacks with it. Writes are stored at once until por_quadro is
 * called; from then on they gather until the frame ends, and its callback reports a loss. The last
 * tests look at the schema: migrations, indexes and the table of carried items. A file has one
 * Banco at a time, so tests that open it again close it first.
 */
#include "servidor/banco/banco.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "comum/duracao.h"
#include "motor/banco/sqlite.h"
#include "motor/valores/json.h"
#include "servidor/banco/migracoes.h"
#include "servidor/banco/registros.h"
#include "testes/casa/casa.h"

using testing::ElementsAre;
using testing::HasSubstr;

class BancoAberto : public Casa {
  protected:
    // The folders on the way do not exist yet, so abrir has to make them. When it cannot open a
    // file it returns the reason as text.
    BancoAberto() { EXPECT_EQ(banco.abrir(pasta_ + "/fundo/da/pasta/orvanth.db"), ""); }
    // The account comes first, because the character refers to it. Returns the new id, or 0 if the
    // name is taken; the account has been made even then.
    int64_t criar_personagem(const char* nome) {
        const int64_t conta = banco.inserir("INSERT INTO contas (criado) VALUES (?)", {Banco::agora()});
        return banco.inserir(
            "INSERT INTO personagens (contaId, nome, classe, criado, atualizado) VALUES (?, ?, 'mago', 1, 1)",
            {conta, nome});
    }
    // Asks through the same connection and so also counts rows that are not committed yet.
    int64_t registros() { return banco.valor("SELECT COUNT(*) FROM registros").inteiro(); }
    Banco banco;
};

TEST_F(BancoAberto, FailuresGiveNeutralResults) {
    EXPECT_EQ(banco.valor("SELECT COUNT(*) FROM personagens"), Valor(0));
    EXPECT_TRUE(banco.linha("SELECT * FROM personagens").nulo());
    const int64_t lia = criar_personagem("Lia");
    // An id may arrive as a double, as numbers from JSON do, and must still find its row.
    EXPECT_EQ(
        banco.linha("SELECT id, nome, faccao FROM personagens WHERE id = ?", {static_cast<double>(lia)}),
        dic({{"id", lia}, {"nome", "Lia"}, {"faccao", Valor()}}));
    // Names are unique without regard to case, so LIA collides with Lia.
    EXPECT_EQ(criar_personagem("LIA"), 0);
    EXPECT_THAT(banco.erro(), HasSubstr("UNIQUE"));
    EXPECT_TRUE(banco.valor("SELECT nada FROM lugar").nulo());
    EXPECT_TRUE(banco.linhas("SELEC").empty());
    EXPECT_FALSE(banco.executar("INSERT INTO sessoes VALUES ('a', 999, 1, 1, NULL)"));  // no such account
}

TEST_F(BancoAberto, WhatIsWrittenMovesFromTheLogIntoTheFile) {
    banco.registrar("a mark that only this test makes");
    // Searches the raw bytes of the main file. A query would prove nothing, since SQLite also
    // answers from the log beside it.
    ASSERT_TRUE(ate([&] {
        std::ifstream arquivo(banco.arquivo(), std::ios::binary);
        const std::string tudo(std::istreambuf_iterator<char>(arquivo), {});
        return tudo.find("a mark that only this test makes") != tudo.npos;
    }));
}

TEST_F(BancoAberto, TheLogForgetsWhatNobodyNeeds) {
    for (const char* tipo :
         {"jog:morte", "seguranca:salto", "admin:banir", "veiculo:aprender", "fazenda:perdida"})
        for (const double dias : {100, 20, 0})
            banco.executar("INSERT INTO registros (quando, contaId, tipo) VALUES (?, 7, ?)",
                           {static_cast<int64_t>(Banco::agora() - dias * DIA_MS), tipo});
    Registros log(banco);
    // Of the 15 rows 10 stay, however often this runs. How long a row lives depends on its kind:
    // admin: keeps all three ages, fazenda: loses one, and the other three kinds share the 5 that
    // are left.
    for (int i = 0; i < 10; ++i) log.esquecer();
    EXPECT_EQ(registros(), 10);
    EXPECT_EQ(log.ultimos("admin:", 10).size(), 3u);
    EXPECT_EQ(log.ultimos("fazenda:", 10).size(), 2u);
    EXPECT_EQ(log.ultimos("", 3).size(), 3u);
    EXPECT_TRUE(log.ultimos("adminx", 10).empty());
    const auto n = log.contar("seguranca:", static_cast<double>(Banco::agora() - DIA_MS));
    ASSERT_EQ(n.size(), 1u);
    EXPECT_EQ(n[0]["n"], Valor(1));

    // One player cannot fill it.
    for (int i = 0; i < 500; ++i) banco.registrar("seguranca:dono-recusado", 7);
    banco.registrar("seguranca:dono-recusado", 8);
    // Account 7 got 20 of its 500 rows in, and account 8 still got its one: the limit is per
    // account.
    EXPECT_EQ(log.ultimos("seguranca:dono-recusado", 1000).size(), 21u);
}

TEST_F(BancoAberto, OnlyTheServerReadsIt) {
    // Looks at the whole folder, because the files SQLite keeps beside the database hold the same
    // data.
    for (const auto& arquivo :
         std::filesystem::directory_iterator(std::filesystem::path(banco.arquivo()).parent_path()))
        EXPECT_EQ(arquivo.status().permissions() & std::filesystem::perms::others_all,
                  std::filesystem::perms::none)
            << arquivo;
}

TEST_F(BancoAberto, TransactionsNest) {
    std::vector<std::string> ordem;
    const auto nota = [&](const char* t) { return [&ordem, t] { ordem.push_back(t); }; };

    EXPECT_TRUE(banco.transacao([&] {
        banco.registrar("fora");
        banco.depois_de_gravar(nota("gravou fora"));
        // Returning false undoes this level alone. Its waiting callback is dropped, and the undo
        // callbacks run newest first, including the one from the level inside it that had
        // succeeded.
        EXPECT_FALSE(banco.transacao([&] {
            banco.registrar("dentro, desfeito");
            banco.depois_de_gravar(nota("nunca"));
            banco.ao_desfazer(nota("desfez 1"));
            EXPECT_TRUE(banco.transacao([&] { banco.ao_desfazer(nota("desfez 2")); }));
            return false;
        }));
        EXPECT_TRUE(banco.transacao([&] {
            banco.registrar("dentro, fica");
            banco.depois_de_gravar(nota("gravou dentro"));
        }));
        EXPECT_EQ(registros(), 2);
        // Marks the end of the outer body. Both gravou notes must come after it: nothing counts as
        // stored until the outermost transaction commits.
        ordem.push_back("fim");
    }));
    EXPECT_THAT(ordem, ElementsAre("desfez 2", "desfez 1", "fim", "gravou fora", "gravou dentro"));
    EXPECT_EQ(registros(), 2);

    // What an inner one stored goes with the outer one.
    ordem.clear();
    // An exception undoes everything and still reaches the caller. The inner success does not save
    // its row.
    EXPECT_THROW(banco.transacao([&]() {
        EXPECT_TRUE(banco.transacao([&] {
            banco.registrar("vai junto");
            banco.ao_desfazer(nota("desfez"));
        }));
        throw std::runtime_error("x");
    }),
                 std::runtime_error);
    EXPECT_THAT(ordem, ElementsAre("desfez"));
    EXPECT_EQ(registros(), 2);
    banco.depois_de_gravar(nota("já"));
    EXPECT_EQ(ordem.back(), "já");
}

TEST_F(BancoAberto, ACommitThatFailsIsARefusal) {
    // A deferred reference is checked at COMMIT, so the insert of 77 succeeds and the failure
    // comes only after the body has ended well. Rows and undo callbacks must be treated as if the
    // body had failed.
    banco.executar("CREATE TABLE folha (pai INTEGER REFERENCES contas(id) DEFERRABLE INITIALLY DEFERRED)");
    bool desfez = false;
    EXPECT_FALSE(banco.transacao([&] {
        banco.registrar("x");
        banco.ao_desfazer([&] { desfez = true; });
        EXPECT_TRUE(banco.executar("INSERT INTO folha VALUES (?)", {77}));
    }));
    EXPECT_THAT(banco.erro(), HasSubstr("FOREIGN KEY"));
    EXPECT_TRUE(desfez);
    EXPECT_EQ(registros(), 0);
    EXPECT_TRUE(banco.transacao([] {}));
}

TEST_F(BancoAberto, NothingSurvivesATransactionThatASevereErrorEnded) {
    // RAISE(ROLLBACK) makes SQLite end the whole transaction by itself while the body is still
    // running. Without a guard, the row written after it would be stored alone, outside any
    // transaction.
    banco.executar(
        "CREATE TRIGGER cheio BEFORE INSERT ON contas BEGIN SELECT RAISE(ROLLBACK, 'disco cheio'); END");
    EXPECT_FALSE(banco.transacao([&] {
        banco.registrar("antes");
        EXPECT_EQ(banco.inserir("INSERT INTO contas (criado) VALUES (?)", {1}), 0);
        banco.registrar("depois");
        EXPECT_FALSE(banco.transacao([&] { banco.registrar("por dentro"); }));
    }));
    EXPECT_EQ(registros(), 0);
    banco.registrar("de novo");
    EXPECT_EQ(registros(), 1);
}

TEST_F(BancoAberto, WhatAFrameBringsIsWrittenAtItsEnd) {
    bool perdido = false;
    banco.por_quadro([&] { perdido = true; });
    // A second connection sees committed rows only: 0 here while banco itself counts 2, and 2 once
    // the frame is over.
    Sqlite outro;  // somebody else who reads the file
    ASSERT_TRUE(outro.abrir(banco.arquivo()));
    const auto no_arquivo = [&] {
        return outro.linhas("SELECT COUNT(*) AS n FROM registros", {})->front()["n"].inteiro();
    };
    banco.registrar("solto");
    EXPECT_TRUE(banco.transacao([&] { banco.registrar("junto"); }));
    EXPECT_FALSE(banco.transacao([&] {
        banco.registrar("desfeito");
        return false;
    }));
    EXPECT_EQ(registros(), 2);
    EXPECT_EQ(no_arquivo(), 0);
    laco().quadro();
    EXPECT_EQ(no_arquivo(), 2);

    banco.registrar("antes");
    EXPECT_TRUE(banco.executar("PRAGMA foreign_keys = OFF"));  // no pragma works inside a transaction
    EXPECT_EQ(banco.valor("PRAGMA foreign_keys"), Valor(0));
    EXPECT_EQ(no_arquivo(), 3);
    banco.registrar("ao fechar");
    banco.fechar();
    EXPECT_EQ(no_arquivo(), 4);
    EXPECT_FALSE(perdido);
}

TEST_F(BancoAberto, AFrameThatTheDiskRefusesEndsTheServer) {
    banco.executar(
        "CREATE TRIGGER cheio BEFORE INSERT ON contas BEGIN SELECT RAISE(ROLLBACK, 'disco cheio'); END");
    // The severe error also wipes the row of another player, already accepted in this frame. The
    // loss must be reported exactly once, both when nothing follows the error and when another
    // write comes after it.
    for (const bool depois : {false, true}) {
        int perdidos = 0;
        banco.por_quadro([&] { ++perdidos; });
        banco.registrar("de outro jogador");
        banco.inserir("INSERT INTO contas (criado) VALUES (?)", {1});
        if (depois) banco.registrar("mais um");
        laco().quadro();
        EXPECT_EQ(perdidos, 1);
    }
}

// "There is nobody" would be a lie, and somebody would write over what is left.
TEST_F(BancoAberto, AReadThatFailsByDamageEndsTheServer) {
    // A long run of one letter is easy to find in the raw file, where estragar needs it. The file
    // is closed first, so that the text is there and not in the log.
    const std::string diario(2000, 'm'), arquivo = banco.arquivo();
    banco.executar("UPDATE personagens SET dados = ? WHERE id = ?", {diario, criar_personagem("Lia")});
    banco.fechar();
    estragar(arquivo, diario);
    ASSERT_EQ(banco.abrir(arquivo), "");
    int perdidos = 0;
    banco.por_quadro([&] { ++perdidos; });
    // Opening does not notice the damage, and other tables can still be read. The alarm comes with
    // the first read of the damaged data, and after it writes and transactions are refused.
    EXPECT_EQ(registros(), 0);
    EXPECT_EQ(perdidos, 0);
    EXPECT_TRUE(banco.linhas("SELECT dados FROM personagens").empty());
    EXPECT_EQ(perdidos, 1);
    EXPECT_FALSE(banco.executar("DELETE FROM contas"));
    EXPECT_FALSE(banco.transacao([] {}));
    EXPECT_FALSE(banco.inteiro());
    EXPECT_TRUE(Sqlite::inteiro(arquivo + "/nowhere")) << "what cannot be looked at is not damaged for that";
}

TEST_F(BancoAberto, MigrationsRunOnceAndWhole) {
    const std::string arquivo = banco.arquivo();
    const auto quantas = static_cast<int64_t>(migracoes().size());
    EXPECT_EQ(banco.valor("SELECT MAX(versao) FROM migracoes"), Valor(migracoes().back().numero));
    EXPECT_TRUE(banco.tabelas().tem("passe_historico"));
    EXPECT_THAT(Banco().abrir(arquivo), HasSubstr("outro servidor já o usa"));
    banco.fechar();
    EXPECT_EQ(banco.abrir(arquivo), "");
    EXPECT_EQ(banco.valor("SELECT COUNT(*) FROM migracoes"), Valor(quantas));

    // A file in which the third step cannot run: nothing of it stays, and the next start says so again.
    banco.executar(
        "DELETE FROM migracoes WHERE versao = 3; DROP TABLE obras_guilda; DROP INDEX fazendas_guilda");
    banco.fechar();
    // Step 3 is no longer marked as done, but its columns are still there, hence the duplicate.
    // The table it creates before failing must be gone both times.
    for (int vez = 0; vez < 2; ++vez) {
        EXPECT_THAT(banco.abrir(arquivo), HasSubstr("Migração 3 falhou: duplicate column"));
        EXPECT_FALSE(banco.tabelas().tem("obras_guilda"));
        banco.fechar();
    }
}

// Else whoever deletes an account has everything read that could point to it: seconds, on a large server.
TEST_F(BancoAberto, WhatPointsToAnotherTableIsFoundByAnIndex) {
    // Lists references whose column is neither first in the primary key nor first in an index; a
    // later place in an index does not help a search. With no such column group_concat gives NULL,
    // hence the empty Valor.
    EXPECT_EQ(banco.valor(R"sql(
        SELECT group_concat(t.name || '.' || f."from") FROM sqlite_master t, pragma_foreign_key_list(t.name) f
        WHERE t.type = 'table' AND NOT EXISTS (SELECT 1 FROM pragma_table_info(t.name) WHERE pk = 1 AND name = f."from")
        AND NOT EXISTS (SELECT 1 FROM pragma_index_list(t.name) i, pragma_index_info(i.name) c
                        WHERE c.seqno = 0 AND c.name = f."from"))sql"),
              Valor());
}

TEST_F(BancoAberto, IndexesWhatACharacterCarries) {
    const int64_t lia = criar_personagem("Lia");
    const Valor ch = json_ou_nulo(R"({
        "inventory": [null, {"id": "ITM_A", "qty": "5", "meta": {"rarity": "Raro"}}, {"qty": 3}, {"id": "ITM_B"}],
        "vehicleCargo": [{"id": "ITM_C", "qty": 0}], "shipHold": [{"id": "ITM_D"}], "bankItems": {"0": {"id": "X"}},
        "equipment": {"arma": "ITM_E", "elmo": null, "anel": {"id": "ITM_F", "gema": 1}, "botas": ""}})");
    // Saving twice must give the same rows, so the old ones are replaced and not added to.
    for (int vez = 0; vez < 2; ++vez) banco.gravar_itens(lia, ch);
    std::string tudo;
    for (const Valor& l :
         banco.linhas("SELECT lugar, slot, itemId, qtd, dados FROM personagem_itens ORDER BY itemId")) {
        for (const auto& [chave, valor] : l.itens())
            tudo += (valor.eh_texto() ? valor.texto() : escrever_json(valor)) + " ";
        tudo += "\n";
    }
    // Slots keep their place in the list, so the null at 0 leaves ITM_A at 1. A qty of "5" becomes
    // 5, while 0 or none becomes 1. Entries without an id give no row, nor do the hold and the
    // bank. Equipment may be a plain id or an object, and what an item has beyond id and qty goes
    // into dados.
    EXPECT_EQ(tudo,
              "mochila 1 ITM_A 5 {\"meta\":{\"rarity\":\"Raro\"}} \n"
              "mochila 3 ITM_B 1 null \n"
              "carga 0 ITM_C 1 null \n"
              "equipado arma ITM_E 1 null \n"
              "equipado anel ITM_F 1 {\"gema\":1} \n");
}
