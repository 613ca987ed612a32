// Copies of the database, and players who come back from them.
#include "servidor/admin/backup.h"

#include <gmock/gmock.h>

#include <chrono>
#include <filesystem>

#include "comum/js.h"
#include "comum/personagem.h"
#include "motor/arquivos/arquivos.h"
#include "motor/banco/sqlite.h"
#include "motor/valores/json.h"
#include "servidor/admin/dados_banco.h"
#include "servidor/ficha/estado_vida.h"
#include "testes/servidor/escritorio.h"

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::StartsWith;

namespace fs = std::filesystem;

namespace {

// Makes copies of the database through the administrator's requests, restores them, prunes them
// and hands them out. The usual course is that a copy is made, the live database or the folder is
// changed, and what comes back or remains is compared with what was there before. A reset or a
// restore first empties the world and keeps `manutencao` occupied until it is done, so these tests
// also watch the players who are connected meanwhile. The wait for players to leave is cut to 30
// ms here, except where a test needs to look into it.
constexpr const char* SEM_ESPERA = R"(--teste-config={"backup": {"esperaSairMs": 30}})";

}  // namespace

// The helpers send the confirming words exactly as the server demands them. The "arquivo" in the
// answer of `copiar` is the bare file name that `restaurar` takes.
class Copias : public Escritorio {
  protected:
    std::string pasta() const { return pasta_ + "/backups"; }
    Valor copiar() { return dona.pedir("admin:backupFazer"); }
    Valor restaurar(const Valor& arquivo) {
        return dona.pedir("admin:restaurarJogadores",
                          dic({{"confirmar", "RESTAURAR"}, {"arquivo", arquivo}}));
    }
    Valor resetar() { return dona.pedir("admin:resetJogadores", dic({{"confirmar", "RESETAR JOGADORES"}})); }
    // A table name cannot be bound as a parameter, so it is joined to the text. Pass fixed names
    // only.
    int64_t quantos(const char* tabela) {
        return linha("SELECT COUNT(*) n FROM " + std::string(tabela))["n"].inteiro();
    }
    // All that players have, as text. When somebody in the world was stored last is no matter.
    std::string jogadores() {
        // Two of these texts are compared letter by letter, so the rows need a fixed order.
        // Accounts of administrators are left out, and so is the column `atualizado`.
        std::string r;
        for (const char* sql :
             {"SELECT id, email, senha, convidado, diamantes FROM contas WHERE admin = 0 ORDER BY id",
              "SELECT id, contaId, nome, classe, nivel, faccao, dados, criado, apagado FROM personagens "
              "ORDER BY id",
              "SELECT * FROM personagem_itens ORDER BY 1, 2, 3", "SELECT * FROM guildas",
              "SELECT * FROM guilda_membros ORDER BY persId", "SELECT * FROM correio ORDER BY id",
              "SELECT * FROM amigos ORDER BY 1, 2"})
            for (const Valor& l : servidor->banco.linhas(sql)) r += escrever_json(l) + "\n";
        return r;
    }
    // Gives each new player an account, a character with an item, a place in the guild and a
    // letter, so that each of these tables has rows to lose. The parameter hides the method of the
    // same name.
    void povoar(int quantos) {
        Banco& b = servidor->banco;
        // One transaction for everything, as a thousand players would otherwise mean thousands of
        // commits.
        b.transacao([&] {
            for (int i = 0; i < quantos; ++i) {
                const int64_t conta =
                    b.inserir("INSERT INTO contas (email, senha, criado, diamantes) VALUES (?, 'x', 5, ?)",
                              {"p" + std::to_string(i) + "@orvanth.test", i});
                const Valor ch = Personagem::novo("Povo " + std::to_string(i), "guerreiro");
                // Amounts run from 1 to 20 and begin again: i = 19 gives 20, i = 20 gives 1.
                ch["inventory"].por(0, dic({{"id", "ITM_ERVA_v01"}, {"qty", 1 + i % 20}}));
                const int64_t id = b.inserir(
                    "INSERT INTO personagens (contaId, nome, classe, faccao, dados, criado, atualizado) "
                    "VALUES (?, ?, 'guerreiro', 'zavivu', ?, 5, ?)",
                    {conta, "Povo " + std::to_string(i), dic({{"character", ch}}), i});
                // The items also have a table of their own, which `jogadores` reads.
                b.gravar_itens(id, ch);
                // The first character founds the guild before any member is written, because the
                // member rows point to guild 1. This needs a guild table that has never been used.
                if (i == 0)
                    b.inserir("INSERT INTO guildas (nome, tag, liderId, criado) VALUES ('Casa', 'CAS', ?, 5)",
                              {id});
                b.executar(
                    "INSERT INTO guilda_membros (persId, guildaId, cargo, desde) VALUES (?, 1, 'membro', 5)",
                    {id});
                b.inserir(
                    "INSERT INTO correio (deId, deNome, paraId, paraNome, assunto, criado, expira) "
                    "VALUES (0, 'Orvanth', ?, 'x', 'Oi', 5, 6)",
                    {id});
            }
        });
    }
};

TEST_F(Copias, AThousandCharactersAreWipedBroughtBackAndPlayedOn) {
    abrir({SEM_ESPERA});
    povoar(1000);
    Heroi ana;
    nascer(ana, "Ana");
    const Valor token = ana.pedir("sessao", dic({{"token", conexao(ana)->token}}))["token"];
    passar(1);  // her life begins, and is stored too
    // The rat is stored before the copy and the dragon after it, so the restored record must know
    // the rat alone.
    ana.ficha["bestiary"].por("rato", 1);
    ASSERT_TRUE(ana.salvar(ana.ficha)["ok"].logico());
    const Valor copia = copiar();
    ASSERT_TRUE(copia["ok"].logico()) << escrever_json(copia);
    // Taken before anything else changes, as this is the state that the restore has to reach.
    const std::string antes = jogadores();

    // She goes on, is hit, and pulls the plug: her character is still in the world when the wiping begins.
    ana.ficha["bestiary"].por("dragao", 1);
    ASSERT_TRUE(ana.salvar(ana.ficha)["ok"].logico());
    conexao(ana)->estado<EstadoVida>().ult_dano = JS::agora();
    ana.rede.desconectar();
    ASSERT_TRUE(ate([&] { return registros("jog:sair-em-combate") == 1; }));

    // What she has told about the game itself is nobody's to lose.
    servidor->banco.executar(
        "INSERT INTO reportes (quando, tipo, texto) VALUES (5, 'bug', 'A ponte afunda')");

    const Valor r = resetar();
    ASSERT_TRUE(r["ok"].logico()) << escrever_json(r);
    // The 1000 and Ana, whose character was still in the world without a line.
    EXPECT_EQ(r["apagado"]["personagens"], Valor(1001));
    EXPECT_EQ(quantos("personagens") + quantos("guildas") + quantos("correio"), 0);
    EXPECT_EQ(quantos("contas"), 1) << "the administrator";
    EXPECT_TRUE(servidor->presentes.todos().empty());

    const Valor volta = restaurar(copia["arquivo"]);
    ASSERT_TRUE(volta["ok"].logico()) << escrever_json(volta);
    EXPECT_EQ(volta["restaurado"]["personagens"], Valor(1001));
    // Compared inside EXPECT_TRUE, so that a failure does not print both long texts.
    EXPECT_TRUE(jogadores() == antes);
    // Reports take no part in either step, so the one written after the copy is still there.
    EXPECT_EQ(quantos("reportes"), 1);

    // A guest has only his session to come back with.
    ASSERT_TRUE(ana.entrar(servidor->porta()));
    ASSERT_TRUE(ana.pedir("sessao", dic({{"token", token}}))["conta"]["convidado"].logico());
    ASSERT_TRUE(entrar(ana, ana.id)["ok"].logico());
    EXPECT_EQ(escrever_json(ana.ficha["bestiary"]), R"({"rato":1})");
    EXPECT_TRUE(ana.salvar(ana.ficha)["ok"].logico());
    Heroi nova;
    nascer(nova, "Nova");
    // The numbering goes on behind the restored characters, so a new one cannot take the number of
    // an old one.
    EXPECT_GT(nova.id, 1001);
}

TEST_F(Copias, NobodyIsThrownOutForNothing) {
    abrir({SEM_ESPERA});
    Heroi ana;
    nascer(ana, "Ana");
    // Both names have the right form, so these files get past the check of the name and fail only
    // when they are opened or read.
    const std::string boa = copiar()["arquivo"].texto(), vazia = "orvanth-20260101-000000-manual.db",
                      ruim = "orvanth-20260102-000000-manual.db";
    gravar_arquivo(pasta() + "/" + vazia, "");
    // A true copy that is then damaged in the middle of a character's data.
    gravar_arquivo(pasta() + "/" + ruim, *ler_arquivo(pasta() + "/" + boa));
    estragar(pasta() + "/" + ruim, "\"classId\"");
    gravar_arquivo(pasta() + "/outra.db", "");

    EXPECT_EQ(dona.pedir("admin:resetJogadores", dic({{"confirmar", "resetar jogadores"}}))["erro"],
              Valor("Para confirmar, escreva RESETAR JOGADORES."));
    EXPECT_EQ(ana.pedir("admin:resetJogadores", dic({{"confirmar", "RESETAR JOGADORES"}}))["erro"],
              Valor("Só o administrador pode fazer isso."));
    // A file that exists but is not named like a copy, a path that leaves the folder, a
    // well-formed name without a file, and no name. The answer is the same for all four.
    for (const char* nome : {"outra.db", "../orvanth.db", "orvanth-20260101-000001-manual.db", ""})
        EXPECT_EQ(restaurar(nome)["erro"], Valor("Backup não encontrado.")) << nome;
    for (const std::string& nome : {vazia, ruim})
        EXPECT_THAT(restaurar(nome)["erro"].texto(), StartsWith("A restauração falhou (nada mudou): "))
            << nome;

    // No safety copy, no change.
    const Valor sem_disco = dic({{"servidor", dic({{"backup", dic({{"pasta", "/dev/null/x"}})}})}});
    // /dev/null is no folder, so nothing can be created below it and the copy that precedes a
    // reset must fail.
    ASSERT_TRUE(servidor->dados_banco->publicar(sem_disco, 1)["ok"].logico());
    EXPECT_THAT(resetar()["erro"].texto(), StartsWith("O backup falhou: a pasta /dev/null/x não existe"));
    EXPECT_FALSE(dona.pedir("admin:backups")["falha"]["detalhe"].texto().empty()) << "and the page tells why";
    EXPECT_TRUE(dona.pedir("admin:resumo")["semBackup"].logico());
    EXPECT_EQ(registros("admin:backup-falhou"), 1);

    EXPECT_EQ(quantos("personagens"), 1);
    EXPECT_TRUE(ana.salvar(ana.ficha)["ok"].logico()) << "she is still playing, and the door is open again";
}

TEST_F(Copias, AnOldCopyMakesNobodyAnAdministrator) {
    abrir({SEM_ESPERA});
    Banco& b = servidor->banco;
    // The characters Povo 0, 1 and 2 belong to accounts 2, 3 and 4 in this order.
    povoar(3);  // accounts 2 to 4
    b.executar("UPDATE contas SET admin = 1 WHERE id IN (2, 4)");
    const Valor copia = copiar();
    // Since then: one lost the right; the other's account has another number, and his old one belongs to a
    // new administrator.
    b.executar("PRAGMA foreign_keys = OFF; UPDATE contas SET admin = 0 WHERE id = 2");
    // The foreign keys are off by now, so the number can change while the character still points
    // to 4.
    b.executar("UPDATE contas SET id = 9 WHERE id = 4");
    // Number 3 is p1's in the copy. The conflict clause turns that row into the new
    // administrator's.
    b.executar(
        "INSERT INTO contas (id, email, criado, admin) VALUES (3, 'nova@orvanth.test', 7, 1) "
        "ON CONFLICT(id) DO UPDATE SET email = excluded.email, criado = 7, admin = 1");

    ASSERT_TRUE(restaurar(copia["arquivo"])["ok"].logico());
    const auto dono = [&](const char* nome) {
        return escrever_json(
            linha("SELECT c.email, c.admin FROM personagens p JOIN contas c ON c.id = p.contaId "
                  "WHERE p.nome = ?",
                  {nome}));
    };
    // The right comes from the present and not from the copy, and the e-mail decides who is who.
    // p0 had it in the copy and has lost it since, p1 does not inherit it with number 3, and p2
    // keeps it although his number changed to 9.
    EXPECT_EQ(dono("Povo 0"), R"({"email":"p0@orvanth.test","admin":0})");
    EXPECT_EQ(dono("Povo 1"), R"({"email":"p1@orvanth.test","admin":0})");
    EXPECT_EQ(dono("Povo 2"), R"({"email":"p2@orvanth.test","admin":1})");
    EXPECT_EQ(linha("SELECT admin FROM contas WHERE email = 'nova@orvanth.test'")["admin"], Valor(1));
    // Lists rows whose reference leads nowhere. An empty answer means that the restored rows fit
    // together.
    EXPECT_TRUE(b.linhas("PRAGMA foreign_key_check").empty());
}

TEST_F(Copias, TheDoorIsClosedMeanwhile) {
    // 400 ms leave time to look at the closed door. With one manual copy allowed, a further copy
    // could push out the very file that is being restored.
    abrir({R"(--teste-config={"backup": {"esperaSairMs": 400, "manterManuais": 1}})"});
    Heroi ana;
    nascer(ana, "Ana");
    const Valor copia = copiar();
    // Sent without waiting for the answer, because the checks below belong to the time before it
    // is finished.
    dona.rede.mandar("admin:restaurarJogadores",
                     dic({{"confirmar", "RESTAURAR"}, {"arquivo", copia["arquivo"]}}));
    ASSERT_TRUE(ate([&] { return !ana.aviso("aviso").nulo(); }));
    EXPECT_THAT(ana.aviso("aviso")["texto"].texto(), HasSubstr("restaurando os jogadores"));
    EXPECT_EQ(resetar()["erro"], Valor("Já está restaurando os jogadores."));
    Visita outro;
    ASSERT_TRUE(outro.entrar(servidor->porta()));
    EXPECT_EQ(
        outro.pedir("conta:criar")["erro"],
        Valor("O servidor está em manutenção (restaurando os jogadores): entre de novo daqui a pouco."));
    // The name of the running work is emptied at its end, which opens the door again.
    ASSERT_TRUE(ate([&] { return servidor->manutencao.ocupado.empty(); }));
    EXPECT_EQ(registros("admin:restaurar-jogadores"), 1) << "its own file was spared when old copies went";
}

TEST_F(Copias, OldCopiesMakeRoom) {
    abrir({R"(--teste-config={"backup": {"manterHoras": 2, "manterDias": 3, "manterManuais": 2}})"});
    // Writes a small file and sets its time of change back by so many hours. JS::agora() is in
    // milliseconds, hence the division by 1000.
    const auto por = [&](const std::string& nome, double horas) {
        gravar_arquivo(pasta() + "/" + nome, "x");
        const std::chrono::sys_seconds quando(
            std::chrono::seconds(static_cast<int64_t>(JS::agora() / 1000 - horas * 3600)));
        fs::last_write_time(pasta() + "/" + nome, std::chrono::file_clock::from_sys(quando));
    };
    // Of the automatic copies those aged 1, 3 and 28 hours stay, and those aged 4 and 100 go.
    por("orvanth-20260110-120000-auto.db", 1);
    por("orvanth-20260110-110000-auto.db", 3);
    por("orvanth-20260110-100000-auto.db", 4);
    por("orvanth-20260109-100000-auto.db", 28);
    por("orvanth-20260105-100000-auto.db", 100);
    // The copy made before a reset counts as a manual one. With two allowed, the one aged 300
    // hours goes and those of 200 and 100 stay.
    por("orvanth-20260101-100000-manual.db", 300);
    por("orvanth-20260102-100000-antes-do-reset.db", 200);
    por("orvanth-20260103-100000-manual.db", 100);
    // Remains of an unfinished copy are removed, journal included.
    por("orvanth-20260103-100000-manual.db.parcial", 100);
    por("orvanth-20260103-100000-manual.db.parcial-journal", 100);
    // The capital letter makes this a foreign name, like the note below. Foreign files are left
    // alone at any age.
    por("orvanth-20260103-100000-Manual.db", 900);
    por("lembrete.txt", 900);
    servidor->backup->podar();
    std::vector<std::string> ficaram;
    for (const auto& e : fs::directory_iterator(pasta())) ficaram.push_back(e.path().filename().string());
    // A folder is listed in no fixed order. In the sorted list the capital M comes before the
    // small one.
    std::sort(ficaram.begin(), ficaram.end());
    EXPECT_THAT(ficaram, ElementsAre("lembrete.txt", "orvanth-20260102-100000-antes-do-reset.db",
                                     "orvanth-20260103-100000-Manual.db", "orvanth-20260103-100000-manual.db",
                                     "orvanth-20260109-100000-auto.db", "orvanth-20260110-110000-auto.db",
                                     "orvanth-20260110-120000-auto.db"));
}

TEST_F(Copias, ALinkServesOnce) {
    abrir();
    const Valor copia = copiar();
    const auto link = [&](const Valor& arquivo) {
        return dona.pedir("admin:backupBaixar", dic({{"arquivo", arquivo}}))["link"].texto();
    };
    const int painel = servidor->porta_painel();
    const std::string um = link(copia["arquivo"]);
    // A second link to the same file, with another file name put in its place. The link holds for
    // the name it was made for, so this one is refused. `replace` would throw if the name were not
    // in the link.
    std::string outro_nome = link(copia["arquivo"]);
    outro_nome.replace(outro_nome.find("manual"), 6, "autoxx");
    EXPECT_THAT(pedir_http(painel, outro_nome), StartsWith("HTTP/1.1 403"));
    // The body begins with the words that open each SQLite file, so the database itself was sent.
    // The same link is used up afterwards.
    EXPECT_THAT(pedir_http(painel, um), HasSubstr("\r\n\r\nSQLite format 3"));
    EXPECT_THAT(pedir_http(painel, um), EndsWith("Link vencido: peça de novo no painel."));
    // A refused request carries no link, which reads as an empty text.
    EXPECT_EQ(link("../orvanth.db"), "");
}

TEST_F(Copias, LeaveOutWhatTheLogWillForget) {
    abrir();
    servidor->banco.registrar("mob:morte", 1, {}, "um rato");
    servidor->banco.registrar("veiculo:aprender", 1, {}, "Ana: cavalo");
    const std::string copia = pasta() + "/" + copiar()["arquivo"].texto();
    Sqlite s;
    ASSERT_TRUE(s.abrir(copia));
    const auto um = [&](const char* sql) { return escrever_json(s.linhas(sql, {}).value()[0]); };
    // Of the two rows just written only one is in the copy.
    EXPECT_EQ(um("SELECT COUNT(*) n FROM registros WHERE tipo IN ('mob:morte', 'veiculo:aprender')"),
              R"({"n":1})");
    // The indexes must come along, and so must the counter for new account numbers, which stands
    // at 1 for the administrator.
    EXPECT_EQ(um("SELECT (SELECT COUNT(*) FROM sqlite_master WHERE type = 'index') > 20 AS i, "
                 "(SELECT seq FROM sqlite_sequence WHERE name = 'contas') AS s"),
              R"({"i":1,"s":1})");
}

TEST_F(Copias, TheServerMayEndInTheMiddleOfOne) {
    abrir();
    dona.rede.mandar("admin:backupFazer");
    // The folder appears when the copying has begun, so the server is taken down while the work
    // may still be going on.
    ASSERT_TRUE(ate([&] { return fs::exists(pasta()); }));
    servidor.reset();
    // Gives work that is still waiting a chance to run after the server is gone. The test passes
    // if nothing breaks.
    passar(0.5);
}
