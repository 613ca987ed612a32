// Characters: made, entered, switched, taken along to another device; and nothing of them lost.
#include "comum/dados.h"
#include "comum/js.h"
#include "motor/valores/json.h"
#include "servidor/admin/manutencao.h"
#include "servidor/contas/contas.h"
#include "servidor/contas/nomes_reservados.h"
#include "servidor/contas/personagens.h"
#include "servidor/ficha/entrada.h"
#include "servidor/ficha/estado_vida.h"
#include "servidor/ficha/mexer.h"
#include "servidor/ficha/vivo_servidor.h"
#include "servidor/mundo/posicao_salva.h"
#include "testes/casa/elenco.h"

// Plays the life of a character through real connections: an account is opened, a hero is born,
// enters, saves, changes device or leaves. Each test opens the server first, since the visitors
// need its port. What the player is told is then compared with the live connection on the server
// and with the record in the database, because a character lives in both and neither may fall
// behind or overwrite the other.
class PersonagensTeste : public Elenco {};

TEST_F(PersonagensTeste, AreMadeByTheRules) {
    abrir();
    Visita j;
    ASSERT_TRUE(j.entrar(servidor->porta()));
    ASSERT_TRUE(j.pedir("conta:convidado")["ok"].logico());
    // Name and side are passed as Valor so that null or a number can be sent as well, as a faulty
    // client might do.
    const auto criar = [&](const Valor& nome, const char* classe = "guerreiro",
                           const Valor& faccao = "zavivu") {
        return j.pedir("pers:criar", dic({{"nome", nome}, {"classe", classe}, {"faccao", faccao}}));
    };
    constexpr const char* NOME = "Nome de 3 a 16 letras ou números (pode ter um espaço).";
    constexpr const char* LADO = "Escolha um lado: Zavivu ou Rerez.";
    // One case for each rule: too short, a sign that is neither letter nor digit, a line break,
    // two spaces, 17 letters and no name at all.
    for (const Valor& nome : {Valor("Li"), Valor("Lia_1"), Valor("Lia\nBia"), Valor("A B C"),
                              Valor("Abcdefghijklmnopq"), Valor(), Valor("Lia%")})
        EXPECT_EQ(criar(nome)["erro"].vista(), NOME) << nome.vista();
    EXPECT_EQ(criar("Lia", "velha")["erro"].vista(), "Classe inválida.");
    EXPECT_EQ(criar("Lia", "tanque")["erro"].vista(),
              "Escolha uma classe inicial (a subclasse vem no nível 10).");
    for (const Valor& lado : {Valor(), Valor("rerez"), Valor("outro"), Valor(1)})
        EXPECT_EQ(criar("Lia", "guerreiro", lado)["erro"].vista(), LADO);

    // The reserved names are put into a clone of the server table, which replaces the table while
    // the server runs. The pattern finds admin unless a b stands before it or istra follows, so
    // adminlia is caught while Badminton and Administra pass.
    const Valor S = dados().obter("servidor").clonar();
    S["personagem"].por("nomesReservados", lista({"Sistema", "Administração", "Moderador", "GM", "Root"}));
    S["personagem"].por("reservadoRegex", "(^|[^b])admin(?!istra)");
    dados().trocar("servidor", S);
    // Disguises must not help: case, accents, spaces, added or look-alike digits, doubled letters,
    // and rn written for m.
    for (const char* nome :
         {"sistema", "Sís tema", "Sistema2", "Administracao", "S1stema", "Lia Sistema", "Sisstema",
          "Rnoderador", "GMLia", "GM Lia", "LiaRoot", "adminlia", "xxAdrninxx"})
        EXPECT_EQ(criar(nome)["erro"].vista(), "Esse nome é de quem cuida do jogo.") << nome;
    // Asks the function directly, since creating these heroes would use up the three places of the
    // account.
    for (const char* nome : {"Rooney", "Administra", "Badminton", "Sigma", "McRooty", "Ecossistema"})
        EXPECT_FALSE(nome_reservado(nome)) << nome;

    // Spaces at the ends are cut and several in the middle become one, so the stored name is what
    // later ones are compared with. The comparison ignores case, also for accented letters.
    const Valor r = criar("  João   Sá ")["personagem"];
    EXPECT_EQ(r["nome"].vista(), "João Sá");
    EXPECT_EQ(r["faccao"].vista(), "zavivu");
    for (const char* nome : {"joão sá", "JoÃo SÁ"})
        EXPECT_EQ(criar(nome)["erro"].vista(), "Esse nome já está em uso.") << nome;
    // Exactly 16 letters are allowed, and three accented ones are enough: letters are counted, not
    // their bytes. With João these two fill the account.
    EXPECT_TRUE(criar("Abcdefghijklmnop")["ok"].logico() && criar("Àéî")["ok"].logico());
    EXPECT_EQ(criar("Quarto")["erro"].vista(), "Cada conta pode ter até 3 personagens.");

    // Whoever is deleted leaves room, but keeps the name.
    EXPECT_TRUE(j.pedir("pers:apagar", dic({{"id", JS::texto(r["id"])}}))["ok"].logico());
    // Two characters are left, so the refusal is about the name and not about the limit of three.
    EXPECT_EQ(criar("João Sá")["erro"].vista(), "Esse nome já está em uso.");
    EXPECT_EQ(j.pedir("pers:lista")["personagens"].tamanho(), 2u);
    EXPECT_TRUE(j.pedir("pers:entrar", dic({{"id", r["id"]}})).tem("erro"));
}

TEST_F(PersonagensTeste, BeginWithWhatTheClassGives) {
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    // The empty offhand is present as null, and the whole comparison would fail if the key were
    // missing.
    EXPECT_EQ(h.ficha["equipment"], dic({{"arma", "ITM_ESPADA_v01"}, {"offhand", Valor()}}));
    EXPECT_EQ(h.ficha["professions"], dic({{"ervas", dic({{"level", 1}, {"xp", 0}})}}));
    EXPECT_EQ(h.ficha["inventory"].tamanho(), 6u);
    EXPECT_EQ(h.ficha["specId"].vista(), "livre");
    // A newborn has no position yet; the answer on entering carries the birth place instead.
    EXPECT_TRUE(h.onde.nulo());
    const Valor r = entrar(h, h.id);
    EXPECT_EQ(r["nascer"], lista({10, 20}));
    // Asks just that admin is a true or false value, whichever it is.
    EXPECT_TRUE(r["admin"].eh_logico() && r["faccoes"]["ativo"].logico());
    EXPECT_EQ(guardada(h.id)["character"], h.ficha);
}

TEST_F(PersonagensTeste, ASecondDeviceFindsWhatTheFirstOneLeft) {
    abrir();
    Heroi a, b;
    ASSERT_NO_FATAL_FAILURE(nascer(a, "Lia"));
    const Valor token = conexao(a)->token;
    // The first save is written at once and the second is put off, so the newer barSet, the
    // position and the health are still to be stored when the other device comes. The server has
    // to gather all three before it reads the record for it.
    a.ficha.por("barSet", 1);
    EXPECT_TRUE(a.salvar(a.ficha)["ok"].logico());
    a.ficha.por("barSet", 2);
    EXPECT_TRUE(a.salvar(a.ficha, false)["adiado"].logico());
    a.rede.mandar("pos", dic({{"x", 700}, {"y", 800}}));
    conexao(a)->estado<EstadoVida>().hp = 7.4;

    ASSERT_TRUE(b.entrar(servidor->porta()));
    ASSERT_TRUE(b.pedir("sessao", dic({{"token", token}}))["ok"].logico());
    // Entering with the same token takes the character over. The health of 7.4 arrives as the
    // whole number 7, and the first line is told the reason with code 4009 before it closes.
    const Valor r = entrar(b, a.id);
    EXPECT_EQ(b.ficha["barSet"].inteiro(), 2);
    EXPECT_EQ(b.ficha["hp"].inteiro(), 7);
    EXPECT_EQ(r["dados"]["position"]["x"].inteiro(), 700);
    ASSERT_TRUE(ate([&] { return !a.rede.conectado(); }));
    EXPECT_EQ(a.aviso("aviso"),
              dic({{"texto", "Este personagem entrou em outro aparelho."}, {"codigo", 4009}}));
    passar(0.05);
    // The old line must leave the list of those present, or Lia would stand in the world twice.
    EXPECT_EQ(servidor->presentes.todos().size(), 1u);
    EXPECT_EQ(conexao(b)->conta->id, 1);
}

// A login on a line that closes meanwhile ends after its character came back on another one.
TEST_F(PersonagensTeste, AClosedLineStoresNothingMore) {
    abrir();
    Heroi a, b;
    ASSERT_NO_FATAL_FAILURE(nascer(a, "Lia"));
    // Keeping the reference holds the server's side of the closed line alive, so that its token
    // and the late login below can still use it.
    const Conexao::Ref velha = conexao(a);
    a.rede.desconectar();
    ASSERT_TRUE(ate([&] { return !conexao(a); }));
    ASSERT_TRUE(b.entrar(servidor->porta()));
    ASSERT_TRUE(b.pedir("sessao", dic({{"token", velha->token}}))["ok"].logico());
    ASSERT_TRUE(entrar(b, a.id)["ok"].logico());
    // The bronze exists just in the character on the new line. If the late login on the old line
    // stored its own copy, the 7 would be lost.
    servidor->mex->mexer(a.id, [](const Valor& ch) { ch["currency"].por("bronze", 7); });
    servidor->contas->convidado(velha);
    EXPECT_EQ(guardada(a.id)["character"]["currency"]["bronze"].inteiro(), 7);
    EXPECT_EQ(conexao(b)->pers->nome, "Lia");
}

TEST_F(PersonagensTeste, ADamagedRecordIsKeptForSomebodyToMend) {
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    // Lia leaves first, so that the server holds no good copy it could write over the damaged
    // text.
    ASSERT_TRUE(h.pedir("conta:sair")["ok"].logico());
    const std::string estragada = R"({"character": {"level": 40)";
    servidor->banco.executar("UPDATE personagens SET dados = ?", {estragada});
    ASSERT_TRUE(h.pedir("conta:convidado")["ok"].logico());
    // The new guest is account 2 and becomes the owner, so that entering gets as far as reading
    // the record. There it must fail with an error, without putting a fresh character in place of
    // the text, which somebody can still repair.
    servidor->banco.executar("UPDATE personagens SET contaId = ?", {2});
    EXPECT_EQ(entrar(h, h.id)["erro"].vista(), "Erro no servidor.");
    EXPECT_EQ(linha("SELECT dados FROM personagens")["dados"].vista(), estragada);

    Heroi bia;
    ASSERT_NO_FATAL_FAILURE(nascer(bia, "Bia"));
    servidor->mex->mexer(bia.id, [](const Valor& ch) { ch.por("obras", dic({{"casa", 1}})); });
    // Reading one part of all records passes over the one that cannot be parsed and still returns
    // Bia's.
    const auto obras = servidor->pers->parte_de_todos("obras");
    ASSERT_EQ(obras.size(), 1) << "it hides nobody else's";
    EXPECT_EQ(obras[0].first, bia.id);
}

TEST_F(PersonagensTeste, AStrangersCharacterIsLeftAlone) {
    abrir();
    Heroi a, b;
    ASSERT_NO_FATAL_FAILURE(nascer(a, "Lia"));
    ASSERT_NO_FATAL_FAILURE(nascer(b, "Bia"));
    // Damage taken just now makes this a flight from a fight, so the character stays in the world
    // after its line closes. That leaves a connection on the server which a stranger's request
    // could reach.
    conexao(a)->estado<EstadoVida>().ult_dano = JS::agora();
    a.rede.desconectar();
    ASSERT_TRUE(ate([&] { return registros("jog:sair-em-combate") == 1; }));
    ASSERT_TRUE(conexao(a)) << "stays behind in the middle of a fight";
    // The owner must be checked before anything is taken over or left: Lia's connection remains,
    // and the asker still plays Bia.
    EXPECT_EQ(entrar(b, a.id)["erro"].vista(), "Personagem não encontrado.");
    EXPECT_TRUE(conexao(a));
    EXPECT_EQ(conexao(b)->pers->nome, "Bia");
}

TEST_F(PersonagensTeste, ChangingTheCharacterBeginsAfresh) {
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    const int64_t lia = h.id;
    // Creating a second character does not switch to it; the connection plays Lia until
    // pers:entrar.
    const Valor bia =
        h.pedir("pers:criar",
                dic({{"nome", "Bia"}, {"classe", "guerreiro"}, {"faccao", "zavivu"}}))["personagem"]["id"];
    const Conexao::Ref cx = conexao(h);
    h.ficha.por("barSet", 5);
    EXPECT_TRUE(h.salvar(h.ficha)["ok"].logico());
    auto& vida = cx->estado<EstadoVida>();
    // A hero with 3 health could escape a lost fight by changing, so both the switch and the
    // logout are refused until 15 seconds pass without damage.
    vida.hp = 3, vida.ult_dano = JS::agora();
    EXPECT_EQ(entrar(h, bia.inteiro())["erro"].vista(),
              "Você está em combate: espere 15 s sem levar dano para trocar de personagem.");
    EXPECT_TRUE(h.pedir("conta:sair")["emCombate"].logico());
    EXPECT_EQ(cx->pers_id(), lia);
    // Sets the last damage far into the past instead of waiting. This is also the last use of
    // vida: the switch below discards the state it refers to.
    vida.ult_dano = 0;

    // Bia gets neither Lia's place nor her health state, while Lia's bar and her 3 health are
    // stored on the way out.
    EXPECT_TRUE(entrar(h, bia.inteiro())["dados"]["position"].nulo());
    EXPECT_FALSE(cx->estado_ou_nada<EstadoVida>());
    EXPECT_EQ(servidor->presentes.todos().size(), 1u);
    EXPECT_EQ(guardada(lia)["character"]["barSet"].inteiro(), 5);
    EXPECT_EQ(guardada(lia)["character"]["hp"].inteiro(), 3);
    EXPECT_TRUE(h.pedir("conta:sair")["ok"].logico());
    EXPECT_TRUE(servidor->presentes.todos().empty());
}

TEST_F(PersonagensTeste, NobodyComesBackToAPlaceThatIsNotThere) {
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    // The first position is good. The next two lie far outside the world and the last is text, so
    // they are ignored and 900 remains.
    for (const Valor& x : {Valor(900), Valor(9e6), Valor(1e9), Valor("12")})
        h.rede.mandar("pos", dic({{"x", x}, {"y", 5}, {"dir", "up"}}));
    EXPECT_EQ(entrar(h, h.id)["dados"]["position"],
              dic({{"world", true}, {"x", 900}, {"y", 5}, {"facing", "up"}}));
    // The stored place is now refused by the map, so the answer holds no position and the hero
    // does not land where nothing is.
    servidor->entrada->no_mapa = [](double, double) { return false; };  // the world was built anew
    EXPECT_TRUE(entrar(h, h.id)["dados"]["position"].nulo());
}

TEST_F(PersonagensTeste, OnePartOfAllRecordsIsRead) {
    abrir();
    Heroi lia, rui;
    ASSERT_NO_FATAL_FAILURE(nascer(lia, "Lia"));
    ASSERT_NO_FATAL_FAILURE(nascer(rui, "Rui"));
    // This writes to the live character without going through mexer, so it has to be stored by
    // hand before it can be read from the records. Rui has no obras and does not appear in the
    // result.
    conexao(lia)->ch.por("obras", lista({dic({{"id", "obra1"}})}));
    ASSERT_TRUE(servidor->pers->gravar(conexao(lia)));
    const auto obras = servidor->pers->parte_de_todos("obras");
    ASSERT_EQ(obras.size(), 1U);
    EXPECT_EQ(obras[0].first, lia.id);
    EXPECT_EQ(obras[0].second[0]["id"].vista(), "obra1");
}

TEST_F(PersonagensTeste, TheDoorIsClosedWhileDataIsRestored) {
    abrir();
    Heroi h;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    // A text here closes the door, and it is shown to the player as the reason. The requests are
    // sent without any data, so the refusal has to come before their contents are looked at.
    // Looking at the list stays possible.
    servidor->manutencao.ocupado = "restaurando os jogadores";
    for (const char* tipo :
         {"conta:criar", "pers:criar", "pers:entrar", "pers:dono", "pers:estado", "salvar"})
        EXPECT_EQ(h.pedir(tipo)["erro"].vista(),
                  "O servidor está em manutenção (restaurando os jogadores): entre de novo daqui a pouco.")
            << tipo;
    EXPECT_TRUE(h.pedir("pers:lista")["ok"].logico());
}

TEST_F(PersonagensTeste, WhoWasDeletedPlaysNowhere) {
    abrir();
    Heroi h, outra;
    ASSERT_NO_FATAL_FAILURE(nascer(h, "Lia"));
    // The second line belongs to the same account but has entered no character. Deleting from
    // there must remove Lia from the world and close the line that plays her, and leave the asking
    // line open.
    ASSERT_TRUE(outra.entrar(servidor->porta()));
    ASSERT_TRUE(outra.pedir("sessao", dic({{"token", conexao(h)->token}}))["ok"].logico());
    ASSERT_TRUE(outra.pedir("pers:apagar", dic({{"id", h.id}}))["ok"].logico());
    EXPECT_TRUE(servidor->presentes.todos().empty());
    EXPECT_TRUE(ate([&] { return !h.rede.conectado(); }));
    EXPECT_TRUE(outra.rede.conectado());
}
