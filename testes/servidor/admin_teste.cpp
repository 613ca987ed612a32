// What an administrator does about players: finding, muting, banning, complaints, the log.
#include <gmock/gmock.h>

#include "comum/dados.h"
#include "comum/js.h"
#include "motor/valores/json.h"
#include "servidor/contas/contas.h"
#include "servidor/ficha/estado_vida.h"
#include "servidor/mundo/presenca.h"
#include "testes/servidor/escritorio.h"

using testing::EndsWith;
using testing::HasSubstr;
using testing::StartsWith;

// Sends the admin:* requests over real connections and checks both the answers and the traces they
// leave. In each test abrir() starts the server, `dona` asks as the administrator, and Heroi or
// Visita connections play the people she acts upon. What a request changed is then read back from
// the database through `ultimo`, `conta` and plain SQL, or from the player's live connection on
// the server. Players hear of it through their own line, so several checks wait with ate() until
// the message or the cut has arrived.
class Admin : public Escritorio {
  protected:
    // The log grows by id, so the descending order makes the newest row of exactly this type the
    // one that is read.
    std::string ultimo(const char* tipo) {
        return linha("SELECT detalhe FROM registros WHERE tipo = ? ORDER BY id DESC", {tipo})["detalhe"]
            .texto();
    }
    // A Heroi carries the number of his character, not of his account, hence the join. The row is
    // read afresh on each call, so a call after a request shows what that request stored.
    Valor conta(const Heroi& h) {
        return linha("SELECT c.* FROM contas c JOIN personagens p ON p.contaId = c.id WHERE p.id = ?",
                     {h.id});
    }
};

TEST_F(Admin, OnlyAdministratorsAreServed) {
    // Set before abrir(), so that the limit is there when the server starts. The 100000 letters
    // sent further down stay below it.
    dados().obter("servidor")["personagem"].por("salvarMaxBytes", 200000);
    abrir();
    Visita estranho;
    ASSERT_TRUE(estranho.entrar(servidor->porta(), "/?ip=20.1.1.1"));
    EXPECT_EQ(estranho.pedir("admin:buscar")["erro"], Valor("Entre na conta primeiro."));
    // Without an account he is refused and no row is written. Once he is a guest the same kind of
    // refusal is logged, with the address he came from and the command he tried.
    EXPECT_EQ(registros("seguranca:admin-negado"), 0);
    estranho.pedir("conta:convidado");
    EXPECT_EQ(estranho.pedir("admin:resumo")["erro"], Valor("Só o administrador."));
    EXPECT_EQ(escrever_json(linha("SELECT ip, detalhe FROM registros WHERE tipo = 'seguranca:admin-negado'")),
              R"({"ip":"20.1.1.1","detalhe":"admin:resumo"})");
    EXPECT_EQ(dona.pedir("admin:nada")["erro"], Valor("Comando desconhecido."));

    // A long edit of a table is fine from her, and from nobody else.
    const Valor longo = dic({{"remendos", dic({{"game", dic({{"x", std::string(100000, 'x')}})}})}});
    EXPECT_TRUE(dona.pedir("admin:dados:publicar", longo)["ok"].logico());
    // Here the line itself is to be cut, so the message goes out with mandar and the test does not
    // wait for an answer.
    estranho.rede.mandar("admin:dados:publicar", longo);
    EXPECT_TRUE(ate([&] { return !estranho.rede.conectado(); }));
}

TEST_F(Admin, FindsPlayersAndShowsWhatTheyHave) {
    abrir();
    Heroi ana, rui;
    nascer(ana, "Ana Clara");
    nascer(rui, "Rui Ônix");
    // Position and level are changed in the server's memory and not stored, so the answers below
    // can hold them only if they are read from the live connection.
    conexao(ana)->estado<Presenca>().pos->x = 47;
    conexao(ana)->estado<Presenca>().pos->y = 48;
    conexao(ana)->ch.por("level", 7);

    const Valor r = dona.pedir("admin:resumo");
    EXPECT_EQ(r["online"].tamanho(), 2u);
    // The summary gives tiles of 32, rounded to the nearest: 47 / 32 = 1.47 gives 1, and 48 / 32 =
    // 1.5 gives 2. The single record further down keeps the plain 47.
    EXPECT_EQ(r["online"][0]["x"], Valor(1));
    EXPECT_EQ(r["online"][0]["y"], Valor(2));
    const auto achar = [&](const char* texto) {
        return dona.pedir("admin:buscar", dic({{"texto", texto}}))["personagens"];
    };
    // The search trims the text, takes any part of a name and ignores case, accented letters
    // included: "ôNI" finds "Rui Ônix". SQLite's own LIKE folds only ASCII letters by default. An
    // empty text lists everybody.
    EXPECT_EQ(achar("  ana cl ")[0]["online"], Valor(true));
    EXPECT_EQ(achar("ôNI")[0]["nome"].vista(), "Rui Ônix");
    EXPECT_EQ(achar("'; DROP TABLE personagens").tamanho(), 0u);
    EXPECT_EQ(achar("").tamanho(), 2u);

    const Valor ficha = dona.pedir("admin:personagem", dic({{"id", ana.id}}));
    EXPECT_EQ(ficha["personagem"]["nivel"], Valor(7)) << "the live record";
    EXPECT_EQ(ficha["personagem"]["pos"]["x"], Valor(47));
    EXPECT_EQ(ficha["character"]["shipHold"], lista());
    // A row without stored data is a character that has never been played. The record must still
    // open, with no character and no position, and with level 1.
    servidor->banco.executar(
        "INSERT INTO personagens (contaId, nome, classe, criado, atualizado) VALUES (1, 'Nunca', "
        "'guerreiro', 1, 1)");
    const Valor nunca =
        dona.pedir("admin:personagem", dic({{"id", linha("SELECT MAX(id) i FROM personagens")["i"]}}));
    EXPECT_TRUE(nunca["character"].nulo() && nunca["personagem"]["pos"].nulo());
    EXPECT_EQ(nunca["personagem"]["nivel"], Valor(1));
    EXPECT_EQ(dona.pedir("admin:personagem", dic({{"id", "x"}}))["erro"],
              Valor("Personagem não encontrado."));
}

TEST_F(Admin, MutesKicksAndBans) {
    abrir();
    Heroi ana;
    nascer(ana, "Ana");
    const Valor conta_id = conta(ana)["id"];
    // Some commands go by character and others by account, so both numbers are sent and the extra
    // fields are merged over them.
    const auto pedir = [&](const char* tipo, const Valor& mais) {
        const Valor m = dic({{"id", ana.id}, {"contaId", conta_id}});
        m.fundir(mais);
        return dona.pedir(tipo, m);
    };

    const double agora = JS::agora();
    // Ten minutes are 600000 ms. The margin of 20 s allows for the time the test itself takes.
    EXPECT_NEAR(pedir("admin:silenciar", dic({{"minutos", 10}}))["ate"].real(), agora + 600000, 20000);
    EXPECT_THAT(ana.ouvir("aviso")["texto"].texto(), StartsWith("Você foi silenciado no chat até "));
    // Zero minutes lifts the mute. The end and the reason are both cleared, even though a new
    // reason is sent along.
    EXPECT_TRUE(pedir("admin:silenciar", dic({{"minutos", 0}, {"motivo", "x"}}))["ate"].nulo());
    EXPECT_EQ(ana.ouvir("aviso")["texto"], Valor("Você pode falar no chat de novo."));
    EXPECT_TRUE(conta(ana)["mudoAte"].nulo() && conta(ana)["mudoMotivo"].nulo());
    EXPECT_THAT(ultimo("admin:silenciar"), EndsWith("(Ana) liberada"));

    // In the middle of a fight the character stays when its player goes. The kick ends that too.
    conexao(ana)->estado<EstadoVida>().ult_dano = JS::agora();
    ana.rede.desconectar();
    // The server notices the lost line a little later. The log row shows that it has done so and
    // has kept the character because of the recent damage.
    ASSERT_TRUE(ate([&] { return registros("jog:sair-em-combate") == 1; }));
    ASSERT_TRUE(conexao(ana));
    EXPECT_TRUE(pedir("admin:expulsar", dic())["ok"].logico());
    EXPECT_FALSE(conexao(ana));
    EXPECT_EQ(pedir("admin:expulsar", dic())["erro"], Valor("Esse personagem não está online."));

    Heroi rui;
    nascer(rui, "Rui");
    // A second line on the same session, with no character in the world. A ban has to cut this one
    // as well as the line that plays.
    Visita painel;
    ASSERT_TRUE(painel.entrar(servidor->porta()));
    // Copied now, because the connection is gone after the ban and the token is needed to come
    // back.
    const std::string token = conexao(rui)->token;
    ASSERT_TRUE(painel.pedir("sessao", dic({{"token", token}}))["ok"].logico());
    // An hour and a half is 1.5 * 3600000 = 5400000 ms. The reason of 300 letters is cut to 200
    // when it is stored.
    const Valor m = dic({{"contaId", conta(rui)["id"]}, {"horas", 1.5}, {"motivo", std::string(300, 'x')}});
    ASSERT_TRUE(dona.pedir("admin:banir", m)["ok"].logico());
    EXPECT_NEAR(conta(rui)["banAte"].real(), JS::agora() + 5400000, 20000);
    EXPECT_EQ(conta(rui)["banMotivo"].texto().size(), 200u);
    EXPECT_TRUE(ate([&] { return !rui.rede.conectado() && !painel.rede.conectado(); }));
    EXPECT_EQ(rui.aviso("aviso")["codigo"], Valor(4012));
    ASSERT_TRUE(painel.entrar(servidor->porta()));
    // The session outlives the ban: the token is still recognised, and the answer says that the
    // account is banned.
    EXPECT_TRUE(painel.pedir("sessao", dic({{"token", token}}))["banida"].logico());
    EXPECT_EQ(dona.pedir("admin:resumo")["banidos"], Valor(1));
    // A guest has only his session: when the ban is over his hero is still there.
    demorar(6000000);
    // 6000000 ms is more than the 5400000 of the ban, so it has run out without anybody lifting
    // it.
    EXPECT_EQ(dona.pedir("admin:resumo")["banidos"], Valor(0));
    // The cleaning of accounts is run by hand here, since it must not take the guest's session or
    // his character away.
    servidor->contas->limpar();
    ASSERT_TRUE(painel.entrar(servidor->porta()));
    EXPECT_TRUE(painel.pedir("sessao", dic({{"token", token}}))["ok"].logico());
    EXPECT_EQ(painel.pedir("pers:lista")["personagens"][0]["nome"], Valor("Rui"));

    // Hours that are no number mean a ban without end, and a missing reason is replaced by a fixed
    // text in the log.
    dona.pedir("admin:banir", dic({{"contaId", conta(rui)["id"]}, {"horas", "abc"}}));
    EXPECT_THAT(ultimo("admin:banir"), EndsWith("para sempre: sem motivo informado"));
    EXPECT_TRUE(dona.pedir("admin:desbanir", dic({{"contaId", conta(rui)["id"]}}))["ok"].logico());
    EXPECT_EQ(dona.pedir("admin:desbanir", dic({{"contaId", 9999}}))["erro"], Valor("Conta não encontrada."));
    // Account 1 is the administrator's own.
    EXPECT_EQ(dona.pedir("admin:banir", dic({{"contaId", 1}}))["erro"],
              Valor("Não dá para banir um administrador."));
}

TEST_F(Admin, WorksThroughComplaintsReportsAndTheLog) {
    abrir();
    Banco& b = servidor->banco;
    // Two rows for account 7 and one for account 8.
    for (const int conta : {7, 8, 7}) b.registrar("jog:colher", conta, {}, "erva");
    // His log also holds what administrators did to him, and to nobody whose number only begins alike.
    b.executar("INSERT INTO contas (id, email, criado) VALUES (8, 'rui@orvanth.test', 1)");
    b.executar(
        "INSERT INTO personagens (id, contaId, nome, classe, criado, atualizado) VALUES (70, 8, 'Rui', 'mage', 1, 1)");
    // For account 8 the first three count, by account number or by its character 70. With the row
    // "erva" that makes 4. "conta 80" and "pers 7" must match neither 8 nor 70, and "pers 7" does
    // not belong to account 7 either.
    for (const char* quem : {"conta 8 (Rui): x", "pers 70: nível 3", "pers 70", "conta 80 (Bia)", "pers 7"})
        b.registrar("admin:teste", 1, {}, quem);
    EXPECT_EQ(dona.pedir("admin:registros", dic({{"conta", 8}}))["registros"].tamanho(), 4u);
    EXPECT_EQ(dona.pedir("admin:registros", dic({{"tipo", "admin:"}}))["registros"][0]["email"],
              Valor("dona@orvanth.test"));
    EXPECT_EQ(dona.pedir("admin:registros", dic({{"conta", 7}}))["registros"].tamanho(), 2u);
    EXPECT_EQ(dona.pedir("admin:registros", dic({{"conta", 7}, {"tipo", "admin:"}}))["registros"].tamanho(),
              0u);
    // The ids run from 1 to 3. Report 1 is a "melhoria", 2 and 3 are bugs. Their `onde` is not
    // valid JSON, and the list must come back all the same.
    for (int i = 0; i < 3; ++i) {
        b.executar("INSERT INTO denuncias (quando, motivo, provas) VALUES (?, 'Outro', '{\"nivel\": 3}')",
                   {i});
        b.executar("INSERT INTO reportes (quando, tipo, texto, onde) VALUES (?, ?, 'x', 'quebrado')",
                   {i, i ? "bug" : "melhoria"});
    }
    EXPECT_TRUE(dona.pedir("admin:denuncia:resolver", dic({{"id", 2}, {"nota", "ok"}}))["ok"].logico());
    EXPECT_EQ(ultimo("admin:denuncia"), "denúncia 2 resolvida: ok");
    EXPECT_EQ(dona.pedir("admin:denuncia:resolver", dic({{"id", 9}}))["erro"],
              Valor("Denúncia não encontrada."));
    const auto denuncias = [&](const char* estado) {
        return dona.pedir("admin:denuncias", dic({{"estado", estado}}))["denuncias"];
    };
    EXPECT_EQ(denuncias("aberta").tamanho(), 2u);
    EXPECT_EQ(denuncias("resolvida")[0]["resolvidoPor"], Valor("dona@orvanth.test"));
    EXPECT_EQ(denuncias("todas")[0]["provas"]["nivel"], Valor(3));

    // An unknown state counts as corrected. That leaves report 2 as the one open bug, while the
    // totals ignore the type filter and still count the open "melhoria".
    EXPECT_TRUE(dona.pedir("admin:reporte:marcar", dic({{"id", 3}, {"estado", "x"}, {"nota", "feito"}}))["ok"]
                    .logico());
    const Valor r = dona.pedir("admin:reportes", dic({{"estado", "aberto"}, {"tipo", "bug"}}));
    EXPECT_EQ(r["reportes"].tamanho(), 1u);
    EXPECT_EQ(escrever_json(r["abertos"]) + escrever_json(r["corrigidos"]),
              R"({"bug":1,"melhoria":1}{"bug":1})");
    // Opening a report again removes who resolved it but keeps the note.
    dona.pedir("admin:reporte:marcar", dic({{"id", 3}, {"estado", "aberto"}}));
    EXPECT_EQ(linha("SELECT estado, resolvidoPor, nota FROM reportes WHERE id = 3"),
              dic({{"estado", "aberto"}, {"resolvidoPor", {}}, {"nota", "feito"}}));

    // One transaction spares a commit for each of the 600 rows. Odd numbers give 300 rows of
    // "seguranca:salto", even ones 300 of "login".
    b.transacao([&] {
        for (int i = 0; i < 600; ++i) b.registrar(i % 2 ? "seguranca:salto" : "login");
    });
    const auto registros = [&](const Valor& tipo, const Valor& limite) {
        return dona.pedir("admin:registros", dic({{"tipo", tipo}, {"limite", limite}}))["registros"]
            .tamanho();
    };
    // The limit is held between 1 and 500, and is 100 when it is no number. The type is matched by
    // its beginning without regard to case, so "npc:tps" finds "npc:tpSalvar".
    EXPECT_EQ(registros({}, 10000), 500u);
    EXPECT_EQ(registros("SEGURANCA:", 10000), 300u);
    b.registrar("npc:tpSalvar");
    EXPECT_EQ(registros("npc:tps", 10), 1u);
    EXPECT_EQ(registros({}, "abc"), 100u);
    EXPECT_EQ(registros({}, -5), 1u);
}
