// From the title to the hero that the server lets in, pressed and typed as a player does it.
#include "cliente/entrada/tela_entrada.h"

#include <cstdlib>
#include <filesystem>

#include "cliente/entrada/pad_da_entrada.h"
#include "cliente/entrada/pagina_conta.h"
#include "cliente/entrada/pagina_criacao.h"
#include "cliente/entrada/sessoes.h"
#include "cliente/rede/rede.h"
#include "cliente/servidor_proprio.h"
#include "comum/js.h"
#include "motor/arquivos/arquivos.h"
#include "testes/entrada/sala.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

// Answers both a new guest and a session taken up again, which is why t1 is the token in so many
// checks.
constexpr const char* CONVIDADO = R"({"ok": true, "token": "t1", "conta": {"id": 1, "convidado": true}})";
// One hero for each side and one with none. Sem Lado is listed beside Lia under POVO DO RIO.
constexpr const char* TRES_HEROIS = R"({"personagens": [
    {"id": 1, "nome": "Lia", "classe": "ini_mago", "nivel": 3, "faccao": "zavivu"},
    {"id": 2, "nome": "Brás", "classe": "ini_ladino", "nivel": 9, "faccao": "rerez"},
    {"id": 3, "nome": "Sem Lado", "classe": "ini_mago", "nivel": 1, "faccao": null}]})";

// Points the client at the fake server and prepares the answers a new guest needs. A test changes
// them, or stores a session or an address, before the step that uses them. entradas and cobriu
// keep what the screen announced, in order, and tela is null until a screen is opened.
struct NaEntrada : Sala {
    TelaEntrada* tela = nullptr;
    std::vector<QuemEntrou> entradas;
    std::vector<bool> cobriu;

    NaEntrada() {
        dados().motor()["cliente"].por("servidorUrl", servidor.endereco());
        servidor.responder("pers:lista", R"({"personagens": []})");
        servidor.responder("conta:convidado", CONVIDADO);
        servidor.responder("dados:hashes", R"({"hashes": {}})");
    }
    // May be called again in the same test: tela then means the new screen, while entradas and
    // cobriu keep what they had. The tests that do so let go of the old screen first.
    void abrir() {
        tela = &palco.raiz().criar<TelaEntrada>(Argumentos());
        tela->entrou.ligar([this](const QuemEntrou& e) { entradas.push_back(e); });
        tela->entrando.ligar([this](bool sim) { cobriu.push_back(sim); });
    }
    // The session is stored before the screen opens, so it is taken up without a login. Once the
    // button for deleting shows, the list has arrived; the requests so far are then cleared, and a
    // test sees just its own.
    void abrir_com_herois(const char* lado) {
        Sessoes::guardar("t1");
        servidor.responder("sessao", CONVIDADO);
        servidor.responder("pers:lista", TRES_HEROIS);
        abrir();
        robo.apertar(lado);
        robo.esperar("Apagar personagem");
        servidor.pedidos.clear();
    }
    // Runs frames until the request has arrived, word for word with its JSON, or 60000 frames have
    // passed. A request that never comes is reported by the check, and the test goes on.
    void ate_pedir(const std::string& pedido) {
        for (int i = 0; i < 60000 && std::ranges::find(servidor.pedidos, pedido) == servidor.pedidos.end();
             ++i)
            robo.quadros(1);
        EXPECT_THAT(servidor.pedidos, Contains(pedido));
    }
};

TEST_F(NaEntrada, ConvidadoFazUmHeroiEEntra) {
    // Refuses "Ana" and takes any other name, so the first try fails and the second gets hero 7.
    servidor.respostas["pers:criar"] = [](const Valor& m) {
        return m["nome"].vista() == "Ana" ? dic({{"erro", "Esse nome já está em uso."}})
                                          : dic({{"personagem", dic({{"id", 7}})}});
    };
    servidor.responder("pers:entrar", R"({"personagem": {"id": 7, "nome": "Ana Lua", "faccao": "rerez"},
                                          "dados": null, "nascer": [10, 20]})");
    abrir();
    robo.apertar("JOGAR COMO CONVIDADO");
    robo.apertar("POVO DO SAL");
    robo.apertar("Ladino");
    robo.apertar("CRIAR PERSONAGEM");
    robo.esperar("O nome precisa de pelo menos 3 letras.");
    robo.digitar("Ana");
    robo.apertar("CRIAR PERSONAGEM");
    robo.esperar("Esse nome já está em uso.");
    // Typed behind the "Ana" that is still there, this makes "Ana  Lua ". The request below has
    // "Ana Lua": the double space became one and the last one went away.
    robo.digitar("  Lua ");
    // Cleared here so that the list below starts with the second pers:criar and leaves out the
    // refused one.
    servidor.pedidos.clear();
    robo.tecla("ENTER");
    robo.tecla("ENTER");  // once is enough
    robo.esperar("Carregando o mundo do servidor…");

    // The whole list in its order: one pers:criar in spite of two ENTERs, then the clock and the
    // data, and the hero enters last.
    EXPECT_THAT(servidor.pedidos,
                ElementsAre(R"(pers:criar {"nome":"Ana Lua","classe":"ini_ladino","faccao":"rerez"})",
                            "ping {}", "dados:hashes {}", R"(pers:entrar {"id":7,"faccao":"rerez"})"));
    ASSERT_EQ(entradas.size(), 1u);
    EXPECT_EQ(entradas[0].nascer, Vec2(10, 20));
    EXPECT_EQ(entradas[0].faccao, "rerez");
    EXPECT_THAT(cobriu, ElementsAre(true));
    EXPECT_EQ(Sessoes::em_uso(), "t1");
}

TEST_F(NaEntrada, QuemSoTemUmControleEscreveOSeuNome) {
    abrir();
    robo.apertar("JOGAR COMO CONVIDADO");
    robo.apertar("POVO DO SAL");
    robo.apertar("Nome do personagem");
    PadDaEntrada* controle = nullptr;
    // The pad is looked for among the direct children of the screen; the ASSERT stops the test
    // before a null pointer is used.
    for (const auto& f : tela->filhos())
        if (auto* c = dynamic_cast<PadDaEntrada*>(f.get())) controle = c;
    ASSERT_TRUE(controle);
    // Counts up from 12: BAIXO is 13, ESQUERDA 14 and DIREITA 15.
    enum { CIMA = 12, BAIXO, ESQUERDA, DIREITA };
    for (const int botao : {CIMA, CIMA, DIREITA, CIMA, DIREITA, DIREITA, ESQUERDA}) {
        // One frame pressed and one released. Without the second, CIMA twice in a row would look
        // like one long press.
        for (const bool baixo : {true, false}) {
            controle->emprestado = Palco::Pad{};
            controle->emprestado->botoes[botao] = baixo;
            robo.quadros(1);
        }
    }
    EXPECT_EQ(tela->novo.nome, "Bba");
}

TEST_F(NaEntrada, FormularioErradoNaoIncomodaOServidor) {
    struct Caso {
        const char *email, *senha, *erro;
    };
    abrir();
    // Each case fails at a later check than the one before: no e-mail, one without a domain, a
    // password one character short, and a good one whose repetition was left empty.
    for (const Caso& c : {Caso{"", "12345678", "Digite o seu e-mail."},
                          {"lia", "12345678", "Esse e-mail não parece completo."},
                          {"lia@orvanth.test", "1234567", "A senha precisa ter pelo menos 8 caracteres."},
                          {"lia@orvanth.test", "12345678", "As senhas não são iguais."}}) {
        // Goes to the login and back, so that the case is typed into a form opened anew.
        robo.apertar("CRIAR CONTA");
        robo.apertar("ENTRAR");
        robo.apertar("CRIAR CONTA");
        robo.quadros(2);
        robo.digitar(c.email);
        robo.tecla("TAB");
        robo.digitar(c.senha);
        robo.tecla("ENTER");
        EXPECT_TRUE(robo.achar(c.erro)) << c.erro;
    }
    EXPECT_THAT(servidor.pedidos, IsEmpty());
}

TEST_F(NaEntrada, SoLembraDeQuemQuer) {
    Sessoes::guardar("de antes");
    servidor.responder("sessao", R"({"erro": "Sessão expirada: entre de novo."})");
    servidor.responder("conta:entrar",
                       R"({"token": "novo", "conta": {"id": 2, "email": "lia@orvanth.test"}})");
    abrir();
    robo.esperar("Lembrar de mim neste aparelho");
    EXPECT_EQ(Sessoes::em_uso(), "de antes") << "a refused session stays until somebody logs in";
    // This press turns remembering off, as the file at the end shows.
    robo.apertar("Lembrar de mim neste aparelho");
    robo.apertar("voce@exemplo.com.br");
    robo.digitar("lia@orvanth.test");
    robo.tecla("TAB");
    robo.digitar("12345678");
    robo.tecla("ENTER");
    robo.esperar("ESCOLHA O SEU LADO");
    // "novo" appears nowhere in the file and no token is in use, but the older session is still in
    // the list.
    EXPECT_EQ(guardado("sessao.json"), R"({"token":"","sessoes":["de antes"],"outros":{}})");
}

TEST_F(NaEntrada, ConvidadoNaoPerdeSeusHeroisSemQuerer) {
    abrir_com_herois("POVO DO RIO");
    robo.apertar("Sair da conta");
    // The warning names Brás although the list on the screen is that of the other side: what would
    // be lost is counted over the whole account.
    robo.esperar("Brás, nível 9");
    robo.apertar("Voltar");
    robo.esperar("Apagar personagem");
    robo.apertar("Sair da conta");
    robo.apertar("Criar conta e guardar");
    robo.esperar("REPITA A SENHA");
    // Going to the form for an account, and coming back from it, leaves the guest's session in
    // use.
    EXPECT_EQ(Sessoes::em_uso(), "t1");
    robo.apertar("Voltar");
    robo.esperar("Apagar personagem");
    robo.apertar("Sair da conta");
    robo.apertar("Sair e perder tudo");
    // Giving up for good is what sends conta:sair and empties the session; the presses before it
    // did neither.
    ate_pedir("conta:sair {}");
    robo.esperar("JOGAR COMO CONVIDADO");
    EXPECT_EQ(Sessoes::em_uso(), "");
}

TEST_F(NaEntrada, ConvidadoBanidoNaoViraOutro) {
    Sessoes::guardar("t1");
    servidor.responder("sessao", R"({"erro": "Conta banida até amanhã: brigas", "banida": true})");
    abrir();
    robo.esperar("Conta banida até amanhã: brigas");
    // Opening the screen has already asked for the session once. Cleared here, the list shows that
    // the button asks again.
    servidor.pedidos.clear();
    robo.apertar("JOGAR COMO CONVIDADO");
    ate_pedir(R"(sessao {"token":"t1"})");
    // Gives a wrong conta:convidado twenty frames to arrive; checked at once, its absence would
    // prove little.
    robo.quadros(20);
    EXPECT_THAT(servidor.pedidos, Not(Contains("conta:convidado {}")));
    EXPECT_EQ(Sessoes::em_uso(), "t1");
    // Over at last.
    servidor.responder("sessao", CONVIDADO);
    robo.apertar("JOGAR COMO CONVIDADO");
    robo.esperar("ESCOLHA O SEU LADO");
}

// Only a session that the server does not know makes way for another one.
TEST_F(NaEntrada, ConvidadoQueTemDeEsperarNaoViraOutro) {
    Sessoes::guardar("t1");
    // Neither answer says "expirada", so the client may not take the session for a lost one.
    for (const char* recusa : {"Muitas tentativas: espere um minuto.", "Erro no servidor."}) {
        servidor.respostas["sessao"] = [recusa](const Valor&) { return dic({{"erro", recusa}}); };
        abrir();
        robo.esperar(recusa);
        robo.apertar("CRIAR CONTA");
        robo.apertar("JOGAR COMO CONVIDADO");
        robo.esperar(recusa);
        EXPECT_THAT(servidor.pedidos, Not(Contains("conta:convidado {}")));
        EXPECT_EQ(Sessoes::em_uso(), "t1");
        // The next round needs a new screen and a new connection. The requests are not cleared, so
        // the check above covers both rounds.
        tela->liberar();
        rede().desconectar();
    }
}

// For an hour the server had the wrong database.
TEST_F(NaEntrada, OHeroiDeAntesVoltaQuandoOServidorOConheceDeNovo) {
    // Stands for the database: the handler below reads it at each request, so changing the list
    // changes which sessions the server knows.
    std::vector<std::string> conhecidos;
    servidor.respostas["sessao"] = [&](const Valor& m) {
        const std::string token = m["token"].texto();
        // An unknown token is refused with "expirada", the word that lets the client make another
        // guest.
        if (std::ranges::find(conhecidos, token) == conhecidos.end())
            return json_ou_nulo(R"({"erro": "Sessão expirada: entre de novo.", "expirada": true})");
        return dic({{"token", token}, {"conta", dic({{"convidado", true}})}});
    };
    // Like closing the game and starting it again. The first time there is no screen to let go of.
    const auto voltar = [&] {
        if (tela) tela->liberar();
        rede().desconectar();
        abrir();
    };
    Sessoes::guardar("t0");
    voltar();
    robo.esperar("apagados depois de 30 dias sem jogar");
    robo.apertar("JOGAR COMO CONVIDADO");
    robo.esperar("ESCOLHA O SEU LADO");
    EXPECT_EQ(Sessoes::em_uso(), "t1");

    // t0 is still refused, and t1, made a moment ago, must be taken up without a third guest being
    // made.
    conhecidos = {"t1"};  // still the wrong one
    voltar();
    robo.esperar("ESCOLHA O SEU LADO");
    EXPECT_EQ(Sessoes::em_uso(), "t1");
    // With both known the older t0 wins. The second round starts with t0 already in use and must
    // not swing back to t1.
    for (int vez = 0; vez < 2; ++vez) {
        conhecidos = {"t0", "t1"};
        voltar();
        robo.esperar("ESCOLHA O SEU LADO");
        EXPECT_EQ(Sessoes::em_uso(), "t0") << "he has played longer as that one";
    }
    // Who leaves is not let in again by an older session.
    robo.apertar("Sair da conta");
    robo.esperar("JOGAR COMO CONVIDADO");
    // t0 is gone for good. t1 stays in the list, but the empty token says that it is not in use.
    EXPECT_EQ(guardado("sessao.json"), R"({"token":"","sessoes":["t1"],"outros":{}})");
}

TEST_F(NaEntrada, NinguemViraConvidadoOndeSeriaEsquecido) {
    // A folder with the name of the file: the session cannot be written there.
    std::filesystem::create_directories(no_usuario("sessao.json/no lugar dela"));
    abrir();
    robo.apertar("JOGAR COMO CONVIDADO");
    robo.esperar("Libere espaço no disco");
    // The client has to notice this before it asks, or the server would make a guest whom nobody
    // could return to.
    EXPECT_THAT(servidor.pedidos, Not(Contains("conta:convidado {}")));
}

// Whoever reads a session can play as its owner.
TEST_F(NaEntrada, NenhumServidorOuveASessaoDeOutro) {
    Sessoes::guardar("t0");
    ServidorFalso amigo;
    // The friend's server would accept a session just as well, so the client alone keeps t0 back.
    amigo.respostas = servidor.respostas;
    // This file goes before the address in the settings, so the screen opens on the friend's
    // server.
    gravar_arquivo(no_usuario("servidor_url.txt"), amigo.endereco());
    abrir();
    robo.apertar("JOGAR COMO CONVIDADO");
    robo.esperar("ESCOLHA O SEU LADO");
    // HasSubstr looks inside every request, so t0 may not appear in any field of any of them.
    EXPECT_THAT(amigo.pedidos, Not(Contains(HasSubstr("t0"))));
    EXPECT_EQ(Sessoes::em_uso(), "t1");

    servidor.responder("sessao", CONVIDADO);
    // Back home t0 is offered again, although t1 was in use a moment ago: sessions are kept apart
    // by server.
    robo.apertar("Voltar ao servidor de sempre");
    ate_pedir(R"(sessao {"token":"t0"})");
    robo.esperar("ESCOLHA O SEU LADO");
    EXPECT_FALSE(robo.achar("Voltar ao servidor de sempre"));
}

TEST_F(NaEntrada, ListaDoLadoEscolhido) {
    abrir_com_herois("POVO DO RIO");
    const auto textos = robo.textos();
    EXPECT_THAT(textos, Contains("Lia"));
    EXPECT_THAT(textos, Contains("Sem Lado"));
    EXPECT_THAT(textos, Not(Contains("Brás")));
    // One hero on this side would leave room for the button, but Brás and Sem Lado count too.
    EXPECT_THAT(textos, Not(Contains("+ Novo personagem"))) << "three on the account are enough";
    robo.apertar("Sem Lado");
    robo.esperar("passa para Zavivu ao entrar");
}

TEST_F(NaEntrada, ApagaSoComONomeCerto) {
    abrir_com_herois("POVO DO SAL");
    // Twenty frames after ENTER a request that should not have been sent would have arrived.
    const auto apagar = [this](const char* nome) {
        robo.apertar("Apagar personagem");
        robo.digitar(nome);
        robo.tecla("ENTER");
        robo.quadros(20);
    };
    // Differs from the name by its first letter only, and that is enough to send nothing.
    apagar("brás");
    EXPECT_THAT(servidor.pedidos, IsEmpty());
    apagar("Brás");
    ate_pedir(R"(pers:apagar {"id":2})");
}

TEST_F(NaEntrada, JogarDepoisDeUmaQueda) {
    abrir_com_herois("POVO DO RIO");
    servidor.responder("pers:entrar", R"({"erro": "Aguarde: seu personagem ainda está em combate."})");
    servidor.cair();
    while (rede().conectado()) robo.quadros(1);
    robo.apertar("JOGAR");
    robo.esperar("Aguarde: seu personagem ainda está em combate.");
    // The new connection knows nobody yet, so the session goes first and the hero last.
    EXPECT_THAT(servidor.pedidos, ElementsAre(R"(sessao {"token":"t1"})", "ping {}", "dados:hashes {}",
                                              R"(pers:entrar {"id":1,"faccao":"zavivu"})"));
    // The page was covered while waiting and uncovered by the refusal.
    EXPECT_THAT(cobriu, ElementsAre(true, false));
    robo.apertar("JOGAR");  // the page can be used again
}

// A device whose clock is wrong still measures what the server tells with the server's.
TEST_F(NaEntrada, ORelogioDoServidorVale) {
    // The offset is shared by the whole program, so it is put back at the end for the tests that
    // follow.
    const double antes = JS::desloc;
    constexpr double DEZ_MINUTOS = 600000;
    abrir_com_herois("POVO DO RIO");
    servidor.respostas["ping"] = [](const Valor&) {
        // The server's clock runs ten minutes behind, so the offset must come out near -600000 ms.
        // Five seconds are allowed for the time the answer takes.
        return dic({{"ok", true}, {"agora", JS::relogio() - DEZ_MINUTOS}});
    };
    robo.apertar("JOGAR");
    ate_pedir(R"(pers:entrar {"id":1,"faccao":"zavivu"})");
    EXPECT_NEAR(JS::desloc, -DEZ_MINUTOS, 5000);
    JS::desloc = antes;
}

TEST_F(NaEntrada, QuemVoltaDoMundoAchaOSeuHeroiEscolhido) {
    Sessoes::guardar("t1");
    servidor.responder("sessao", CONVIDADO);
    servidor.responder("pers:lista", TRES_HEROIS);
    // Opened without abrir, so entradas and cobriu stay empty here. The side comes from Volta, and
    // no button for it is pressed.
    tela = &palco.raiz().criar<TelaEntrada>(Argumentos(), TelaEntrada::Volta{.heroi = 3, .lado = "zavivu"});
    robo.esperar("Apagar personagem");
    EXPECT_EQ(tela->escolhido, 3);
    robo.apertar("JOGAR");
    // Hero 3 is the last in the list, so the first one was not simply taken.
    ate_pedir(R"(pers:entrar {"id":3,"faccao":"zavivu"})");
}

// What the server says right after letting a hero in is heard once the game exists, in its order.
TEST_F(NaEntrada, AvisosEsperamPeloJogo) {
    abrir_com_herois("POVO DO RIO");
    servidor.respostas["pers:entrar"] = [this](const Valor&) {
        // Both notices are sent before the answer is returned, when there is no game yet to hear
        // them.
        servidor.avisar("jog+", R"({"id": "p2"})");
        servidor.avisar("correio", "{}");
        return json_ou_nulo(R"({"personagem": {"id": 1}, "dados": null, "nascer": [0, 0]})");
    };
    std::vector<std::string> avisos;
    // The link is tied to the life of the screen.
    rede().mensagem.ligar(tela->vida(),
                          [&](const std::string& tipo, const Valor&) { avisos.push_back(tipo); });
    robo.apertar("JOGAR");
    robo.esperar("Carregando o mundo do servidor…");
    EXPECT_THAT(avisos, IsEmpty());
    // Letting go delivers both at once: the check follows without another frame.
    rede().segurar_avisos(false);
    EXPECT_THAT(avisos, ElementsAre("jog+", "correio"));
}

TEST_F(NaEntrada, SemServidorOJogadorDizOutroEndereco) {
    // The spaces and the line end are not part of the address: the field below shows it without
    // them.
    gravar_arquivo(no_usuario("servidor_url.txt"), " ws://127.0.0.1:9 \n");
    abrir();
    robo.esperar("Endereço do servidor");
    ASSERT_TRUE(robo.achar("ws://127.0.0.1:9"));
    robo.apertar("ws://127.0.0.1:9");
    // Typed at the end, this turns port 9 into 99. Nobody answers there either, yet the new
    // address is stored.
    robo.digitar("9");
    robo.apertar("Usar este endereço");
    robo.esperar("Endereço do servidor");
    EXPECT_EQ(guardado("servidor_url.txt"), "ws://127.0.0.1:99");
    // An address given at the start of the program goes before the stored one.
    EXPECT_EQ(TelaEntrada::endereco_dito(Argumentos({"--servidor-url=ws://outro"})), "ws://outro");
}

// Another game on this machine has the world of one's own: this one joins it, as soon as it says where it is.
struct NoMundoProprio : NaEntrada {
    ServidorProprio proprio;
    Trava do_outro{no_usuario("servidor/trava")};
};

TEST_F(NoMundoProprio, QuemChegaJuntoEsperaPeloEndereco) {
    do_outro.escrever("ws://127.0.0.1:9");  // of the last time
    abrir();
    // Leaves the client a moment with the old address, so it must read the lock again to find the
    // new one.
    robo.esperar(1);
    do_outro.escrever(servidor.endereco());
    robo.esperar("JOGAR COMO CONVIDADO");
    EXPECT_TRUE(robo.achar("guardado só neste aparelho (a sessão). Crie")) << "he is kept for ever";
}

TEST_F(NoMundoProprio, OEnderecoDeleNuncaFica) {
    // What earlier games stored is forgotten once nobody answers there.
    gravar_arquivo(no_usuario("servidor_url.txt"), "ws://127.0.0.1:59999");
    do_outro.escrever(servidor.endereco());
    abrir();
    robo.esperar("JOGAR COMO CONVIDADO");
    EXPECT_EQ(guardado("servidor_url.txt"), "");
    // Even when chosen by hand the address of the world next door is not written down, while any
    // other may be used.
    tela->usar_endereco(servidor.endereco());
    EXPECT_EQ(guardado("servidor_url.txt"), "");
    tela->usar_endereco("ws://amigo:8080");
    EXPECT_EQ(tela->endereco(), "ws://amigo:8080");
}

TEST_F(NaEntrada, OMundoProprioQueNaoAbreDizPorQue) {
    // A file named like the folder keeps the world from being opened.
    gravar_arquivo(no_usuario("servidor"), "");
    ServidorProprio proprio;
    abrir();
    robo.esperar("há um arquivo no lugar da pasta");
    EXPECT_TRUE(robo.achar(no_usuario("servidor/registro.txt")));
    // The file has to go first, because the lock lies in a folder of that name.
    std::filesystem::remove(no_usuario("servidor"));
    Trava do_outro(no_usuario("servidor/trava"));
    do_outro.escrever(servidor.endereco());
    // The same screen must get over the failure: trying again finds the other game's world.
    robo.apertar("Tentar de novo");
    robo.esperar("JOGAR COMO CONVIDADO");
}

TEST(Entrada, ForcaDaSenha) {
    // Anything typed gives at least 1. A digit, a capital, a sign and a length of twelve each add
    // one here, while the accents of "coração" add nothing.
    const std::pair<const char*, int> CASOS[] = {{"", 0},         {"abcdefgh", 1},  {"abcdefg1", 2},
                                                 {"Abcdefg1", 3}, {"Abcdefg1!", 4}, {"abcdefghijkl", 2},
                                                 {"coração", 1},  {"a", 1}};
    for (const auto& [senha, forca] : CASOS) EXPECT_EQ(PaginaConta::forca_senha(senha), forca) << senha;
}

TEST(Entrada, DescricaoCurta) {
    // The "de" behind a placeholder goes with it, or "Causa de dano" would be left.
    EXPECT_EQ(Estilo::limpa_desc("Causa {dano} de dano e cura {cura} de vida."), "Causa dano e cura vida.");
    EXPECT_EQ(Estilo::limpa_desc("ação rápida", 11), "ação rápida");
    // The limit counts letters: "ação rápida" is 11 in 14 bytes and fits. One more and the cut
    // goes back to the end of a word.
    EXPECT_EQ(Estilo::limpa_desc("ação rápida!", 11), "ação…");
    EXPECT_EQ(Estilo::limpa_desc("Dói. Quem leva fica lento.", 20), "Dói.") << "no sentence is cut";
    // A semicolon ends a sentence too, and is shown as a full stop.
    EXPECT_EQ(Estilo::limpa_desc("Solta tudo; ganha uma barreira.", 20), "Solta tudo.");
}

}  // namespace
