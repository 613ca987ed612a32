// Who is let in, and as whom.
#include <algorithm>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "servidor/admin/dados_banco.h"
#include "servidor/contas/contas.h"
#include "servidor/contas/senha.h"
#include "testes/casa/elenco.h"

// The stored text names the method and the rounds, so a hash can still be checked after the rounds
// for new ones have changed.
TEST(Senha, IsToldFromAnyOther) {
    const std::string hash = senha::hash("cavalo azul", 1000);
    EXPECT_TRUE(hash.starts_with("pbkdf2-sha256$1000$"));
    EXPECT_TRUE(senha::confere("cavalo azul", hash));
    EXPECT_FALSE(senha::confere("cavalo azuL", hash));
    // The same password gives another text each time. Hashes can therefore not be compared with
    // each other; confere has to do it.
    EXPECT_NE(senha::hash("cavalo azul", 1000), hash);
    EXPECT_FALSE(senha::antiga(hash));
}

TEST(Senha, OfAnOlderServerStillCounts) {
    // The published examples of the method, in the form in which they were stored.
    EXPECT_TRUE(senha::confere("",
                               "scrypt$16$1$1$$d9ZXYjhleyA7GcpCwYoEl/FrSETjB0ro39/"
                               "6P+3iFEL80Aad7QlI+DJqdToPyB8X6NPg+y4NNijPNeIMONGJBg=="));
    const std::string nacl =
        "scrypt$1024$8$16$TmFDbA==$/bq+HJ00cgB4VucZDQHp/nxq18vII3gw53N2Y0s3MWIurzDZLiKjiG/"
        "xCSedmDDaxyevuUqD7m2"
        "DYMvfoswGQA==";
    // The older form still lets its owner in, but antiga marks it, while a hash in the present
    // form is not marked.
    EXPECT_TRUE(senha::antiga(nacl));
    EXPECT_TRUE(senha::confere("password", nacl));
    EXPECT_FALSE(senha::confere("passworD", nacl));
}

// A damaged entry has to count as a wrong password, not stop the login with an error or let
// somebody in.
TEST(Senha, NothingFitsABrokenHash) {
    // In turn: nothing at all, a missing field, an unknown method and rounds that are no number.
    // Then scrypt costs that are not allowed: 3 is no power of two, 1 is too small, a zero for
    // either of the others, and 1048576 asks for too much. The last has no hash: comparing zero
    // bytes would fit every password.
    for (const char* hash :
         {"", "pbkdf2-sha256$1000$AAAA", "pbkdf2-sha512$1000$AAAA$AAAA", "pbkdf2-sha256$x$AAAA$AAAA",
          "scrypt$3$8$1$TmFDbA==$AAAA", "scrypt$1$8$1$TmFDbA==$AAAA", "scrypt$16$0$1$TmFDbA==$AAAA",
          "scrypt$16$8$0$TmFDbA==$AAAA", "scrypt$1048576$8$1$TmFDbA==$AAAA", "scrypt$16$8$1$TmFDbA==$"})
        EXPECT_FALSE(senha::confere("", hash)) << hash;
}

namespace {

// The message that conta:criar, conta:entrar and conta:converter all take. The default password
// lets a test that is about the address leave it out.
Valor cadastro(const std::string& email, const std::string& senha = "cavalo azul") {
    return dic({{"email", email}, {"senha", senha}});
}

// Also the answer for an administrator's address without its code, so the tests compare the exact
// text.
constexpr const char* EM_USO = "Já existe uma conta com esse e-mail.";

}  // namespace

// There is no SetUp: some tests change the server's data or its options first, so each one calls
// abrir itself.
class ContasTeste : public Elenco {};

TEST_F(ContasTeste, AnAddressOpensTheSameAccountAgain) {
    abrir();
    Visita a, b;
    ASSERT_TRUE(a.entrar(servidor->porta()) && b.entrar(servidor->porta()));
    // Blanks around the address are dropped and capitals made small before it is stored, so the
    // second attempt in other letters finds it taken.
    const Valor nova = a.pedir("conta:criar", cadastro("  Lia@Orvanth.Test "));
    EXPECT_EQ(nova["conta"],
              dic({{"id", 1}, {"email", "lia@orvanth.test"}, {"convidado", false}, {"admin", false}}));
    EXPECT_EQ(nova["token"].vista().size(), 43u);
    EXPECT_EQ(b.pedir("conta:criar", cadastro("LIA@orvanth.test"))["erro"].vista(), EM_USO);

    // A wrong password and an unknown address get the same answer, which does not give away who
    // has an account. Both are logged, hence 2.
    for (const Valor& errado : {cadastro("lia@orvanth.test", "cavalo verde"), cadastro("ze@orvanth.test")})
        EXPECT_EQ(b.pedir("conta:entrar", errado)["erro"].vista(), "E-mail ou senha errados.");
    EXPECT_EQ(registros("login:falhou"), 2);
    const Valor volta = b.pedir("conta:entrar", cadastro("LIA@orvanth.test"));
    EXPECT_EQ(volta["conta"], nova["conta"]);
    // A new login makes a new token without ending the old one, which opens the session on the
    // third line below.
    EXPECT_NE(volta["token"], nova["token"]);

    Visita c;
    ASSERT_TRUE(c.entrar(servidor->porta()));
    EXPECT_EQ(c.pedir("sessao", dic({{"token", nova["token"]}}))["conta"], nova["conta"]);
    // Leaving the account ends the token too, while the line stays open and can ask again.
    EXPECT_TRUE(c.pedir("conta:sair")["ok"].logico());
    EXPECT_EQ(c.pedir("pers:lista")["erro"].vista(), "Entre na conta primeiro.");
    const Valor de_ninguem = c.pedir("sessao", dic({{"token", nova["token"]}}));
    EXPECT_EQ(de_ninguem["erro"].vista(), "Sessão expirada: entre de novo.");
    // The flag tells the game that this token is done for. The two below, a number and a text of
    // 101 letters, are refused for their form, with other words.
    EXPECT_TRUE(de_ninguem["expirada"].logico());
    EXPECT_EQ(c.pedir("sessao", dic({{"token", 5}}))["erro"].vista(), "Sessão inválida.");
    EXPECT_EQ(c.pedir("sessao", dic({{"token", std::string(101, 'a')}}))["erro"].vista(), "Sessão inválida.");
}

TEST_F(ContasTeste, RefusesWhatIsNoAddressAndNoPassword) {
    abrir();
    Visita j;
    ASSERT_TRUE(j.entrar(servidor->porta()));
    // The last holds a whole address before the line break: a check that stops at the end of the
    // first line would let it through.
    for (const char* email : {"", "lia", "@orvanth.test", "lia@orvanth", "lia@.test", "lia@orvanth.t",
                              "li a@orvanth.test", "lia@or@vanth.test", "lia@orvanth.test\nx@y.zz"})
        EXPECT_EQ(j.pedir("conta:criar", cadastro(email))["erro"].vista(), "E-mail inválido.") << email;
    // One too short, one too long, then a number and nothing at all: a number of eight digits is
    // not taken for a text.
    for (const Valor& senha : {Valor("1234567"), Valor(std::string(21, 'a')), Valor(12345678), Valor()})
        EXPECT_EQ(
            j.pedir("conta:criar", dic({{"email", "lia@orvanth.test"}, {"senha", senha}}))["erro"].vista(),
            "A senha precisa ter de 8 a 20 caracteres.");
    // Both ends of the range are allowed: eight letters here, twenty in the next account.
    EXPECT_TRUE(j.pedir("conta:criar", cadastro("l@a.b.test", "çççççççç"))["ok"].logico());
    // A longer password was cut at the same place by an older game.
    EXPECT_TRUE(j.pedir("conta:criar", cadastro("l@c.test", std::string(20, 'a')))["ok"].logico());
    // At login the 30 letters are cut to the 20 that were stored. A new password of 21 is refused
    // instead, as shown above.
    EXPECT_TRUE(j.pedir("conta:entrar", cadastro("l@c.test", std::string(30, 'a')))["ok"].logico());
}

TEST_F(ContasTeste, TwoWhoWantTheSameAddressAtOnce) {
    abrir();
    Visita a, b;
    ASSERT_TRUE(a.entrar(servidor->porta()) && b.entrar(servidor->porta()));
    std::vector<Valor> respostas;
    // The visitor and the list come in as parameters, not as captures: a coroutine keeps its
    // parameters in its own frame, but captures stay in the lambda. As they are references, both
    // must outlive the request.
    const auto pedir = [](Visita& j, std::vector<Valor>& r) -> Tarefa<void> {
        const Valor quem = cadastro("lia@orvanth.test");
        r.push_back(co_await j.rede.pedir("conta:criar", quem));
    };
    // Both requests are under way before either is answered, so each may find the address free at
    // first. It has to be settled when the account is written.
    laco().iniciar(pedir(a, respostas));
    laco().iniciar(pedir(b, respostas));
    ASSERT_TRUE(ate([&] { return respostas.size() == 2; }));
    // Either of them may win. The index picks the winner's answer for the first check and the
    // loser's for the second.
    const bool primeira = respostas[0]["ok"].logico();  // whose password was ready first
    EXPECT_TRUE(respostas[primeira ? 0 : 1]["ok"].logico());
    EXPECT_EQ(respostas[primeira ? 1 : 0]["erro"].vista(), EM_USO);
}

TEST_F(ContasTeste, ManyAtOnceAreStillTooMany) {
    abrir({"--limite-contas=2"});
    Visita j;
    ASSERT_TRUE(j.entrar(servidor->porta()));
    // Every answer goes into the list, also that of an account that was made, so its size tells
    // when all five are through.
    std::vector<std::string> erros;
    const auto pedir = [](Visita& j, int i, std::vector<std::string>& r) -> Tarefa<void> {
        const Valor quem = cadastro("p" + std::to_string(i) + "@orvanth.test");
        const Valor resposta = co_await j.rede.pedir("conta:criar", quem);
        r.push_back(resposta["erro"].texto());
    };
    // All five are sent before the first is answered. If they were counted only after the account
    // was made, more than two could slip through; 5 less the limit of 2 leaves 3 refusals.
    for (int i = 0; i < 5; ++i) laco().iniciar(pedir(j, i, erros));
    ASSERT_TRUE(ate([&] { return erros.size() == 5; }));
    EXPECT_EQ(std::count(erros.begin(), erros.end(), "Muitas contas criadas daqui: tente mais tarde."), 3);
    EXPECT_EQ(linha("SELECT COUNT(*) n FROM contas")["n"].inteiro(), 2);
}

TEST_F(ContasTeste, ABanIsToldOnlyToWhoKnowsThePasswordAndEnds) {
    abrir();
    Visita j;
    ASSERT_TRUE(j.entrar(servidor->porta()));
    const Valor nova = j.pedir("conta:criar", cadastro("lia@orvanth.test"));
    // Writes the ban straight into the table and returns what the right password then gets to
    // hear. An absent date means without end.
    const auto banir = [&](const Valor& ate, const Valor& motivo) {
        servidor->banco.executar("UPDATE contas SET bloqueado = 1, banAte = ?, banMotivo = ?", {ate, motivo});
        return j.pedir("conta:entrar", cadastro("lia@orvanth.test"))["erro"];
    };
    EXPECT_EQ(banir({}, {}).vista(), "Conta banida.");
    // The time is told in a zone three hours behind UTC: the number is a midnight in UTC, and the
    // text says 21:00.
    EXPECT_EQ(banir(4102444800000, "trapaça").vista(), "Conta banida até 31/12/2099 às 21:00: trapaça");
    // Whoever does not know the password hears nothing of the ban. The token from before it is
    // refused as well.
    EXPECT_EQ(j.pedir("conta:entrar", cadastro("lia@orvanth.test", "errada!!"))["erro"].vista(),
              "E-mail ou senha errados.");
    EXPECT_TRUE(j.pedir("sessao", dic({{"token", nova["token"]}})).tem("erro"));
    // 1000 ms lies far in the past: the login succeeds and clears the ban in the table, too.
    EXPECT_TRUE(banir(1000, {}).nulo());
    EXPECT_EQ(linha("SELECT bloqueado FROM contas")["bloqueado"].inteiro(), 0);
}

TEST_F(ContasTeste, AnAdministratorsAddressTakesTheCodeFromTheLog) {
    // Written with a blank and a capital on purpose; the invitations below are found under the
    // trimmed address in small letters.
    dados().obter("servidor").por("admins", lista({" Dona@orvanth.test", "dono@orvanth.test"}));
    abrir();
    const auto convites = servidor->contas->convites();
    ASSERT_EQ(convites.size(), 2u);
    const Valor da_dona = convites.at("dona@orvanth.test").codigo,
                do_dono = convites.at("dono@orvanth.test").codigo;
    Visita j;
    ASSERT_TRUE(j.entrar(servidor->porta()));
    const auto pedir = [&](const char* tipo, const char* email, const Valor& codigo) {
        const Valor m = cadastro(email);
        m.por("codigo", codigo);
        return j.pedir(tipo, m);
    };
    // A guest is needed for conta:converter, which turns the account of this line into one with an
    // address.
    ASSERT_TRUE(j.pedir("conta:convidado")["ok"].logico());
    for (const char* tipo : {"conta:criar", "conta:converter"}) {
        // Without a code the address just looks taken, whichever of the two ways is tried.
        for (const Valor& nenhum : {Valor(), Valor("")})
            EXPECT_EQ(pedir(tipo, "dona@orvanth.test", nenhum)["erro"].vista(), EM_USO)
                << "on this machine too";
        // One code fits one address. With the other's code, or with an address mistyped, the
        // answer says so, and no attempt uses the code up.
        for (const char* email : {"dona@orvanth.test", "dnoo@orvanth.test"})
            EXPECT_TRUE(erro(pedir(tipo, email, do_dono)).starts_with("O link não vale para este e-mail."))
                << email;
    }
    EXPECT_TRUE(pedir("conta:criar", "dona@orvanth.test", da_dona)["conta"]["admin"].logico());
    // The invitation is gone once it has been used. From then on the password alone is enough, and
    // the right stays.
    EXPECT_EQ(servidor->contas->convites().size(), 1u);
    EXPECT_TRUE(j.pedir("conta:entrar", cadastro("dona@orvanth.test"))["conta"]["admin"].logico());
}

TEST_F(ContasTeste, AnAddressThatAPlayerHadFirstStaysAPlayersWithoutTheCode) {
    abrir();
    Visita j;
    ASSERT_TRUE(j.entrar(servidor->porta()));
    // The account exists before the address is put on the list, so being on the list must not
    // raise it by itself.
    const Valor lembrada = j.pedir("conta:criar", cadastro("dona@orvanth.test"))["token"];
    ASSERT_FALSE(lembrada.nulo());
    dados().obter("servidor").por("admins", lista({"dona@orvanth.test"}));
    const auto convite = servidor->contas->convites().at("dona@orvanth.test");
    // The invitation shows that there is an account already, which lets the operator see that
    // somebody had the address first.
    EXPECT_FALSE(convite.criada.nulo());
    const auto vira_admin = [&](const Valor& codigo) {
        const Valor m = cadastro("dona@orvanth.test");
        m.por("codigo", codigo);
        // The default of true makes a refused login fail the two checks for false: without the
        // code she still has to get in, as a player.
        return j.pedir("conta:entrar", m)["conta"]["admin"].logico(true);
    };
    EXPECT_FALSE(vira_admin({}));
    EXPECT_FALSE(vira_admin("palpite"));
    EXPECT_TRUE(vira_admin(convite.codigo));
    // The old token was given out to a player. If it lived on, whoever holds it would become an
    // administrator along with her.
    EXPECT_NE(erro(j.pedir("sessao", dic({{"token", lembrada}}))), "")
        << "a login from before, on any machine";
    EXPECT_EQ(registros("conta:virou-admin"), 1);
    EXPECT_TRUE(servidor->contas->convites().empty());
}

TEST_F(ContasTeste, WhoIsTakenOffTheListIsAPlayerFromThenOn) {
    abrir();
    // Accounts as an earlier server left them, one with a capital in its address. They have no
    // password, so nobody can log in to them here.
    for (const char* email : {"dona@orvanth.test", "Antigo@orvanth.test"})
        servidor->banco.executar("INSERT INTO contas (email, admin, criado) VALUES (?, 1, 1)", {email});
    const auto admins = [&] { return servidor->contas->admins_com_direito(); };
    // The old server has to be gone before the new one opens. The new one then finds the accounts
    // at its start.
    const auto abrir_de_novo = [&] {
        servidor.reset();
        abrir();
    };
    abrir_de_novo();
    EXPECT_EQ(admins().size(), 2u) << "without a list everybody keeps the right";
    // Nobody publishes a list that would lock him out himself.
    const auto publicar = [&](const Valor& nomes, const char* quem) {
        const Valor conta = servidor->banco.valor("SELECT id FROM contas WHERE email = ?", {quem});
        return erro(servidor->dados_banco->publicar(dic({{"servidor", dic({{"admins", nomes}})}}), conta));
    };
    EXPECT_NE(publicar(lista({"dona@orvanth.test"}), "antigo@orvanth.test"), "");
    Visita antigo;
    ASSERT_TRUE(antigo.entrar(servidor->porta()) && antigo.pedir("conta:convidado")["ok"].logico());
    // A guest's line is made the administrator's by hand, as that account has no password. It is
    // the only line of the server that was just opened, so front() is his.
    const Conexao::Ref linha_dele = servidor->rede.conexoes().front();
    linha_dele->conta->id =
        servidor->banco.valor("SELECT id FROM contas WHERE email = 'Antigo@orvanth.test'").inteiro();
    linha_dele->conta->admin = true;
    EXPECT_EQ(publicar(lista({"Dona@orvanth.test"}), "dona@orvanth.test"), "");
    EXPECT_EQ(admins(), std::vector<std::string>{"dona@orvanth.test"});
    // The mark on the line was true a moment ago: the right has to go at once, not at his next
    // login.
    EXPECT_FALSE(linha_dele->admin()) << "nor on his open line";
}

TEST_F(ContasTeste, WhoKeepsComingBackIsNeverLockedOut) {
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    const Valor token = dic({{"token", conexao(h)->token}});
    // Three rounds of 20 days with the same token. Each return has to renew it, or the 60 days in
    // all would outlast it. The cleaning runs just before, when the last visit is 20 days old.
    for (int dia = 0; dia < 60; dia += 20) {
        demorar(20 * DIA_MS);
        Visita j;
        ASSERT_TRUE(j.entrar(servidor->porta()));
        servidor->contas->limpar();
        EXPECT_TRUE(j.pedir("sessao", token)["ok"].logico()) << dia;
        EXPECT_EQ(j.pedir("pers:lista")["personagens"][0]["nome"].vista(), "Lia");
    }
}

// Who leads a guild is kept, and in a world of one's own everybody is: then he can come back, too.
TEST_F(ContasTeste, AGuestWhoIsKeptComesBackAfterAYear) {
    for (const bool ficam : {false, true}) {
        servidor.reset();
        abrir(ficam ? std::vector<std::string>{"--convidados-ficam"} : std::vector<std::string>{});
        Heroi lider, outro;
        // Another letter in each round keeps the names of players and guilds apart.
        const std::string letra = ficam ? "a" : "o";
        ASSERT_NO_FATAL_FAILURE(nascer(lider, "Lider" + letra));
        ASSERT_NO_FATAL_FAILURE(nascer(outro, "Outr" + letra));
        servidor->banco.executar("INSERT INTO guildas (nome, tag, liderId, criado) VALUES (?, ?, ?, 1)",
                                 {"G" + letra, "G" + letra, lider.id});
        const Valor dele = dic({{"token", conexao(lider)->token}}),
                    do_outro = dic({{"token", conexao(outro)->token}});
        demorar(365 * DIA_MS);
        servidor->contas->limpar();
        Visita j;
        ASSERT_TRUE(j.entrar(servidor->porta()));
        EXPECT_TRUE(j.pedir("sessao", dele)["ok"].logico());
        // The leader comes back in both rounds, the other only where guests are kept.
        EXPECT_EQ(j.pedir("sessao", do_outro)["ok"].logico(), ficam);
    }
}

TEST_F(ContasTeste, GuessingAtOneAccountFromEverywhereEnds) {
    abrir();
    Visita dona, de_casa;
    ASSERT_TRUE(dona.entrar(servidor->porta(), "/?ip=10.1.1.1"));
    ASSERT_TRUE(dona.pedir("conta:criar", cadastro("lia@orvanth.test"))["ok"].logico());
    std::string ultimo;
    // Every attempt comes from another address, so no address makes more than one. Only a count
    // kept for the account itself can stop the last of the 31.
    for (int i = 0; i < 31; ++i) {
        Visita j;
        ASSERT_TRUE(j.entrar(servidor->porta(), "/?ip=10.0.0." + std::to_string(i)));
        ultimo = j.pedir("conta:entrar", cadastro("lia@orvanth.test", "errada!!"))["erro"].texto();
    }
    EXPECT_EQ(ultimo, "Muitas tentativas: espere um minuto.");
    // Its owner comes in from where she was before.
    ASSERT_TRUE(de_casa.entrar(servidor->porta(), "/?ip=10.1.1.1"));
    // The account is still closed to strangers. An address from which she has been in before is
    // exempt, or anybody could lock her out by guessing.
    EXPECT_TRUE(de_casa.pedir("conta:entrar", cadastro("lia@orvanth.test"))["ok"].logico());
}

TEST_F(ContasTeste, AGuestKeepsTheCharacterAndGetsAnAddress) {
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    // The guest's own account gets the address; no new one is made. That is why the character is
    // there when another line logs in.
    const Valor conta = h.pedir("conta:converter", cadastro("lia@orvanth.test"))["conta"];
    EXPECT_FALSE(conta["convidado"].logico(true));
    EXPECT_EQ(h.pedir("conta:converter", cadastro("lia2@orvanth.test"))["erro"].vista(),
              "Esta conta já tem e-mail.");
    Visita outro;
    ASSERT_TRUE(outro.entrar(servidor->porta()));
    ASSERT_TRUE(outro.pedir("conta:entrar", cadastro("lia@orvanth.test"))["ok"].logico());
    EXPECT_EQ(outro.pedir("pers:lista")["personagens"][0]["nome"].vista(), "Lia");
}

TEST_F(ContasTeste, ForgetsGuestsWhoStayedAwayUnlessOthersNeedThem) {
    abrir();
    Heroi velho, lider, rica, novo;
    ASSERT_NO_FATAL_FAILURE(nascer(velho, "Velho"));
    ASSERT_NO_FATAL_FAILURE(nascer(lider, "Lider"));
    ASSERT_NO_FATAL_FAILURE(nascer(rica, "Rica"));
    ASSERT_NO_FATAL_FAILURE(nascer(novo, "Novo"));
    // Accounts are numbered in the order of birth, so this sets back Velho, Lider and Rica. Novo,
    // the fourth, has been here just now.
    servidor->banco.executar("UPDATE contas SET ultimoLogin = 5 WHERE id < 4");
    servidor->banco.executar("INSERT INTO guildas (nome, tag, liderId, criado) VALUES ('G', 'G', " +
                             std::to_string(lider.id) + ", 1)");
    // The letter brings Rica 5 in gold that she has not taken yet. It keeps her although its own
    // time has run out.
    servidor->banco.executar(
        "INSERT INTO correio (deId, deNome, paraId, paraNome, assunto, ouro, criado, expira) "
        "VALUES (?, 'Novo', ?, 'Rica', 'Para a volta', 5, 1, 2)",
        {novo.id, rica.id});
    servidor->contas->limpar();
    // Only Velho is gone: he stayed away, leads no guild and has nothing waiting for him.
    EXPECT_EQ(linha("SELECT group_concat(nome) n FROM personagens")["n"].vista(), "Lider,Novo,Rica");
}

TEST_F(ContasTeste, ManyForgottenGuestsGoOneGroupAfterTheOther) {
    abrir();
    // One transaction for all 120, instead of one for each row.
    servidor->banco.transacao([&] {
        for (int i = 0; i < 120; ++i)
            servidor->banco.executar("INSERT INTO contas (convidado, criado) VALUES (1, 5)", {});
    });
    const auto quantos = [&] { return linha("SELECT COUNT(*) n FROM contas")["n"].inteiro(); };
    // The call removes a first group and returns. The others go while ate lets the loop run, so
    // players are served in between.
    servidor->contas->limpar();
    EXPECT_GT(quantos(), 0) << "nobody waits for all of them";
    EXPECT_TRUE(ate([&] { return quantos() == 0; }));
}

TEST_F(ContasTeste, AnAddressMayTryOnlySoOften) {
    dados().obter("servidor").por("rede", dic({{"convidadosPorHoraIp", 2}}));
    // Small limits, so that each is reached within a few requests: one account, two logins and,
    // from the data, two guests.
    abrir({"--limite-contas=1", "--limite-login=2"});
    Visita j;
    ASSERT_TRUE(j.entrar(servidor->porta()));
    // If an address refused for its form counted, the limit of one would be used up and the next
    // line would fail.
    EXPECT_TRUE(j.pedir("conta:criar", cadastro("ruim")).tem("erro"));  // costs nothing
    EXPECT_TRUE(j.pedir("conta:criar", cadastro("a@orvanth.test"))["ok"].logico());
    EXPECT_EQ(j.pedir("conta:criar", cadastro("b@orvanth.test"))["erro"].vista(),
              "Muitas contas criadas daqui: tente mais tarde.");
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(j.pedir("conta:convidado")["ok"].logico());
    EXPECT_TRUE(j.pedir("conta:convidado").tem("erro"));
    // Logins with the right password count as well.
    for (int i = 0; i < 2; ++i)
        EXPECT_TRUE(j.pedir("conta:entrar", cadastro("a@orvanth.test"))["ok"].logico());
    EXPECT_EQ(j.pedir("conta:entrar", cadastro("a@orvanth.test"))["erro"].vista(),
              "Muitas tentativas: espere um minuto.");
    // Many of one address come back: none of them may take that for the end of his session.
    Valor r;
    for (int i = 0; i < 12; ++i) {
        r = j.pedir("sessao", dic({{"token", "x"}}));
        // The flag has to go with the one text and no other: a game that took a refusal for too
        // many attempts as expired would drop a token that is still good.
        EXPECT_EQ(r["expirada"].logico(), r["erro"].vista() == "Sessão expirada: entre de novo.");
    }
    EXPECT_EQ(r["erro"].vista(), "Muitas tentativas: espere um minuto.");
}

TEST_F(ContasTeste, KeepsOnlySettingsThatMakeSense) {
    abrir();
    Visita j;
    ASSERT_TRUE(j.entrar(servidor->porta()));
    EXPECT_TRUE(j.pedir("config:ver").tem("erro"));
    ASSERT_TRUE(j.pedir("conta:convidado")["ok"].logico());
    // Three groups, each with a switch and three numbers. This one is well formed and has to come
    // back unchanged.
    const std::string pocoes = "1:50,30,5|0:1,2,3|1:10,20,30";
    // Three ways to treat a value: uiScale 3 is brought down to 2, while a value of the wrong kind
    // or form is dropped, such as "1" for master, 1 for showCollision or the blank in guiaMissao.
    // A name that is not known, like segredo, is dropped too.
    const Valor r = j.pedir("config:salvar", dic({{"config", dic({{"uiScale", 3},
                                                                  {"master", "1"},
                                                                  {"showFps", true},
                                                                  {"showCollision", 1},
                                                                  {"controle", "mouse"},
                                                                  {"fonte", "Nova_1"},
                                                                  {"guiaMissao", "a b"},
                                                                  {"autoPocao", pocoes},
                                                                  {"segredo", 1}})}}));
    const Valor fica = dic({{"showFps", true}, {"uiScale", 2}, {"fonte", "Nova_1"}, {"autoPocao", pocoes}});
    EXPECT_EQ(r["config"], fica);
    // The size is judged by what was sent, before unknown names are dropped: x would not have been
    // kept anyway. The refusal leaves what was saved before as it was.
    EXPECT_EQ(
        j.pedir("config:salvar", dic({{"config", dic({{"x", std::string(4000, 'a')}})}}))["erro"].vista(),
        "Configurações grandes demais.");
    EXPECT_EQ(j.pedir("config:ver")["config"], fica);
    // One group is missing, a number is too high, a switch is neither 0 nor 1. The answer is
    // empty, without showFps and the rest, so a save replaces all settings and does not add to
    // them.
    for (const char* errada :
         {"1:50,30,5|0:1,2,3", "1:500,30,5|0:1,2,3|1:10,20,30", "2:5,3,5|0:1,2,3|1:1,2,3"})
        EXPECT_TRUE(
            j.pedir("config:salvar", dic({{"config", dic({{"autoPocao", errada}})}}))["config"].vazio());
}
