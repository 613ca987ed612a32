// A released client in a clean user folder, and every kind of update that it may meet. Whatever happens, its
// player ends up in the world.
#include <fcntl.h>
#include <gmock/gmock.h>
#include <signal.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <functional>
#include <thread>

#include "ferramentas/lancamento/lancamento.h"
#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/assinatura.h"
#include "motor/arquivos/resumo.h"
#include "motor/rede/porta_web.h"
#include "motor/tempo/laco.h"
#include "motor/valores/json.h"

namespace fs = std::filesystem;
using testing::HasSubstr;
using testing::Not;

namespace {

// How long jogar() waits for the game to end before it kills it.
constexpr double PACIENCIA_S = 240;

// The publisher's server: the game's requests, and the updates of the release that is offered now.
struct Publicador {
    PortaWeb porta{"/jogo"};
    std::string oferta;                 // a folder made by `lancar`; empty: no service
    // It gets the parsed document and changes it in place; entregar() writes it out afterwards.
    // The file on disk stays as it was signed.
    std::function<void(Valor)> mentir;  // changes the document on its way
    bool cortar = false;                // packs break off half way

    // Two kinds of traffic share one port: plain HTTP requests go to entregar(), messages of the
    // game are answered here.
    Publicador() {
        porta.ao_pedir = [this](int64_t id, const CabecaHttp& c, const std::string&) {
            entregar(id, c.caminho);
        };
        porta.ao_receber = [this](int64_t id, const Valor& m, size_t) {
            // A message is a list of a number, a type and more. [7, "pers:lista"] gets [7,
            // {"personagens": ...}]; a type that is not in the table gets {"ok": true}, so the
            // client goes on. A number of 0 or less asks for no answer and gets none.
            static const Valor RESPOSTAS = json_ou_nulo(R"({"dados:hashes": {"hashes": {}},
                "pers:lista": {"personagens": [{"id": 1, "nome": "Lia", "classe": "mago", "nivel": 1}]},
                "pers:entrar": {"personagem": {"id": 1, "nome": "Lia"}, "dados": null, "nascer": [1, 1]}})");
            const Valor resposta = RESPOSTAS[m[1].vista()];
            if (m[0].inteiro() > 0)
                porta.enviar(id,
                             escrever_json(lista({m[0], resposta.nulo() ? dic({{"ok", true}}) : resposta})));
        };
        // Port 0 lets the system pick a free one, so tests can run side by side. endereco() is of
        // use only after this.
        EXPECT_TRUE(porta.abrir(0));
    }
    std::string endereco() const { return "ws://127.0.0.1:" + std::to_string(porta.porta()) + "/jogo"; }

    // Maps a request to a file of the release by what follows from "/atualizacao/" on:
    // "/a/atualizacao/linux/x.tar" becomes oferta + "/atualizacao/linux/x.tar". Without a service,
    // without that folder in the path or without such a file the answer is 404.
    void entregar(int64_t id, const std::string& caminho) {
        const size_t pasta = caminho.find("/atualizacao/");
        // substr() throws when it starts past the end, and npos is past it; hence the min.
        const std::string arquivo = oferta + caminho.substr(std::min(pasta, caminho.size()));
        if (oferta.empty() || pasta == caminho.npos || !fs::is_regular_file(arquivo))
            return porta.responder(id, "HTTP/1.1 404 Not Found\r\n\r\n");
        if (arquivo.ends_with(".json")) {
            // Read anew for each request, so what mentir changes in one answer does not stay for
            // the next.
            const Valor documento = json_ou_nulo(*ler_arquivo(arquivo));
            if (mentir) mentir(documento);
            return porta.responder(id, "HTTP/1.1 200 OK\r\n\r\n" + escrever_json(documento));
        }
        // With cortar the head promises twice what the file holds: 1000 bytes are announced as
        // 2000, and the client still waits for the rest when the file is through.
        const uint64_t tamanho = fs::file_size(arquivo) * (cortar ? 2 : 1);
        porta.responder_arquivo(
            id, "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(tamanho) + "\r\n\r\n", arquivo);
    }
};

// One temporary folder holds a whole publisher and a whole player: oficina is the source of a
// release, saida the release, instalado the client on the player's machine, casa his user data.
// Members are public because the functions in CASOS reach them from outside.
class Atualizacao : public testing::Test {
  public:
    // Makes a first release, "velho" and "velha", and moves its client out of saida. The move
    // matters: lancar_com() wipes saida, and the installed client must outlive the next release.
    Atualizacao() {
        std::string modelo = (fs::temp_directory_path() / "orvanth-atualizacao-XXXXXX").string();
        // mkdtemp writes the real name over the X's, so it needs a string that may be changed.
        pasta = mkdtemp(modelo.data());
        oficina = pasta + "/oficina";
        gravar_arquivo(oficina + "/config/motor.json", "{}");
        for (const char* fonte : {"Nunito.ttf", "Cinzel.ttf"})
            if (const auto bytes = pacote().ler(std::string("assets/fontes/") + fonte))
                gravar_arquivo(oficina + "/assets/fontes/" + fonte, *bytes);
        // Lies where the game looks for its user data, since jogar() points XDG_DATA_HOME at casa.
        gravar_arquivo(pasta + "/casa/orvanth/sessao.json", R"({"token": "t"})");
        lancar_com("velho", "velha");
        fs::rename(pasta + "/saida/orvanth-linux", pasta + "/instalado");
    }
    ~Atualizacao() override { fs::remove_all(pasta); }

    // A release whose tables and pictures carry these words.
    void lancar_com(const std::string& dados, const std::string& arte) {
        // The game prints both words back in its "joga" line, tables before pictures; that is how
        // a test sees which pack is in use.
        gravar_arquivo(oficina + "/dados/game.json", R"({"qual": ")" + dados + "\"}");
        gravar_arquivo(oficina + "/assets/qual.txt", arte);
        const std::string saida = pasta + "/saida";
        fs::remove_all(saida);
        // An empty string means that the release was made; anything else is a complaint. On
        // failure the function returns here, and the offer stays what it was.
        ASSERT_EQ(lancar({.pacote = oficina,
                          .programa = programa,
                          .saida = saida,
                          .chave = chave,
                          .servidor = publicador.endereco()}),
                  "");
        publicador.oferta = saida;
    }
    // Turns a copy of the test player into another program by changing its bytes. The word goes
    // right behind "programa:", which is 9 letters long, and may have five letters at most, or it
    // would run over the closing zero. A shorter one leaves the tail: "!" gives "programa:!elho",
    // and main() aborts on that first letter. It takes effect with the next lancar_com().
    void outro_programa(const std::string& palavra) {
        std::string bytes = *ler_arquivo(JOGADOR);
        const std::string antes = "programa:velho";
        const size_t onde = bytes.find(antes);
        ASSERT_NE(onde, bytes.npos);
        bytes.replace(onde + 9, palavra.size(), palavra);
        programa = pasta + "/jogador";
        gravar_arquivo(programa, bytes);
        // The patched copy has to be executable before it goes into a release.
        fs::permissions(programa, fs::perms(0755));
    }

    // Starts what was installed, as a player does, and gives all that it says until it ends.
    std::string jogar() {
        // The reading must not block: the publisher runs in this same thread, and a game that
        // waits for an answer would wait for a reader that waits for the game. Close-on-exec keeps
        // the two ends themselves out of the child; the copies made by dup2 stay open there.
        int cano[2];
        EXPECT_EQ(pipe2(cano, O_NONBLOCK | O_CLOEXEC), 0);
        posix_spawn_file_actions_t para_ca;
        posix_spawn_file_actions_init(&para_ca);
        posix_spawn_file_actions_adddup2(&para_ca, cano[1], STDOUT_FILENO);
        posix_spawn_file_actions_adddup2(&para_ca, cano[1], STDERR_FILENO);
        std::string instalado = pasta + "/instalado/orvanth", casa = "XDG_DATA_HOME=" + pasta + "/casa";
        char* argumentos[] = {instalado.data(), nullptr};
        // This is the child's whole environment; nothing of the tester's own leaks in. The strings
        // must live until posix_spawn returns, as variaveis only points into them.
        std::vector<std::string> ambiente = {casa, "SDL_VIDEODRIVER=offscreen", "ALSOFT_DRIVERS=null",
                                             "ASAN_OPTIONS=detect_leaks=0", mais_ambiente};
        std::vector<char*> variaveis;
        for (std::string& v : ambiente) variaveis.push_back(v.data());
        variaveis.push_back(nullptr);
        pid_t filho = 0;
        EXPECT_EQ(posix_spawn(&filho, instalado.c_str(), &para_ca, nullptr, argumentos, variaveis.data()), 0);
        posix_spawn_file_actions_destroy(&para_ca);
        // As long as this process held a writing end, read() would not report the end of the
        // output.
        close(cano[1]);

        std::string disse;
        char bloco[4096];
        const Monotonico fim = monotonico() + static_cast<int64_t>(PACIENCIA_S * 1000);
        // read() gives -1 while there is nothing to read and 0 once no process holds the writing
        // end any more. So the loop outlasts a game that opens itself again with the same output,
        // and disse holds the words of both.
        for (ssize_t n = 1; n != 0 && monotonico() < fim;) {
            // Lets the publisher answer; without it the child would get neither document nor
            // packs.
            laco().quadro();
            while ((n = read(cano[0], bloco, sizeof bloco)) > 0) disse.append(bloco, static_cast<size_t>(n));
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        close(cano[0]);
        kill(filho, SIGKILL);  // it has ended, or never will
        // Collects the dead child, so that no zombie stays behind.
        waitpid(filho, nullptr, 0);
        return disse;
    }
    // What the client keeps in its update folder. With the error code a folder that does not exist
    // gives an empty list instead of an exception.
    std::vector<std::string> guardados() const {
        std::vector<std::string> r;
        std::error_code erro;
        for (const auto& e : fs::directory_iterator(pasta + "/casa/orvanth/atualizacao", erro))
            r.push_back(e.path().filename());
        return r;
    }

    // Stands first because members are built in this order: the port must be open when the
    // constructor makes a release with its address. It also goes last.
    Publicador publicador;
    // mais_ambiente is one more variable for the child; "X=" is a harmless one that fills the
    // place until a test needs it.
    std::string pasta, oficina, programa = JOGADOR, chave = nova_chave_privada(), mais_ambiente = "X=";
};

// What a client finds at its first start, and what its player ends up with.
struct Caso {
    const char* nome;
    const char *dados, *arte;  // of the release that is offered
    // Runs after the release is made and before the game starts; empty when the release is offered
    // as it is.
    std::function<void(Atualizacao&)> estragar;
    const char* joga;
    int pacotes;            // that it keeps
    bool pergunta = false;  // it has to ask before it goes on
};
// GoogleTest picks this up for its messages; otherwise it would print the bytes of the struct.
void PrintTo(const Caso& c, std::ostream* onde) { *onde << c.nome; }

class AtualizacaoDe : public Atualizacao, public testing::WithParamInterface<Caso> {};

// Makes the publisher put this value under this key in every JSON document it hands out. The
// pointers are kept, not the text, so both have to be literals.
std::function<void(Atualizacao&)> dizer(const char* chave, const char* valor) {
    return [=](Atualizacao& t) { t.publicador.mentir = [=](const Valor& d) { d.por(chave, valor); }; };
}

// The signature is good and the digest is left empty, so neither stops the file; only opening it
// shows that it is no archive. That is why this case expects one pack kept and yet the old game
// played.
void assinar_o_que_nao_e_arquivo(Atualizacao& t) {
    const std::string arquivo = t.publicador.oferta + "/atualizacao/linux/x.tar";
    gravar_arquivo(arquivo, "nada");
    assinar_arquivo(arquivo, t.chave);
    t.publicador.mentir = [](const Valor& d) {
        d.por("codigo_arquivo", "x.tar");
        d.por("codigo_sha256", "");
    };
}

// The words are, in this order, the program, the tables and the pictures.
constexpr const char* VELHO = "joga velho velho velha\n";

// The words after the name are those of the offered release. A case with VELHO and true was
// refused: the player is asked, and then plays what he had.
const Caso CASOS[] = {
    {"NothingNew", "velho", "velha", {}, VELHO, 0},
    {"NoService", "novo", "nova", [](Atualizacao& t) { t.publicador.oferta.clear(); }, VELHO, 0},
    {"PicturesOnly", "velho", "nova", {}, "joga velho velho nova\n", 1},
    {"TablesOnly", "novo", "velha", {}, "joga velho novo velha\n", 1},
    {"Both", "novo", "nova", {}, "joga velho novo nova\n", 2},
    {"WithoutADigest", "novo", "velha", dizer("codigo_sha256", ""), "joga velho novo velha\n", 1},
    {"WrongDigest", "novo", "velha", dizer("codigo_sha256", "0000"), VELHO, 0, true},
    {"SomebodyElsesSignature", "novo", "velha",
     [](Atualizacao& t) {
         // The installed client came with the first key. The release has to be made again, as a
         // new key alone would not change the signatures already written.
         t.chave = nova_chave_privada();
         t.lancar_com("novo", "velha");
     },
     VELHO, 0, true},
    {"BrokenOff", "novo", "velha", [](Atualizacao& t) { t.publicador.cortar = true; }, VELHO, 0, true},
    {"APathForAName", "novo", "velha", dizer("codigo_arquivo", "../../../instalado/x.tar"), VELHO, 0, true},
    {"TheNameOfTheRecord", "novo", "velha", dizer("codigo_arquivo", "aplicada.json"), VELHO, 0, true},
    {"OlderThanHis", "novo", "velha",
     [](Atualizacao& t) {
         // A number this large makes the installed game count as later than the offered one.
         gravar_arquivo(t.pasta + "/instalado/pacote/versao_codigo_quando.txt", "99999999999");
     },
     VELHO, 0, true},
    {"SignedButNoArchive", "novo", "velha", assinar_o_que_nao_e_arquivo, VELHO, 1, true},
};

}  // namespace

// Checks the question in both directions: it must come when something is wrong, and must not when
// all went well. Unfinished downloads, named ".parte", may not stay in either case.
TEST_P(AtualizacaoDe, EndsInTheWorld) {
    const Caso& c = GetParam();
    lancar_com(c.dados, c.arte);
    if (c.estragar) c.estragar(*this);
    const std::string disse = jogar();
    EXPECT_THAT(disse, HasSubstr(c.joga));
    EXPECT_EQ(disse.find("aperta Jogar assim mesmo") != disse.npos, c.pergunta) << disse;
    int pacotes = 0;
    for (const std::string& nome : guardados()) {
        // Counts packs only; the record aplicada.json lies in the same folder and is left out.
        pacotes += nome.ends_with(".tar");
        EXPECT_THAT(nome, Not(HasSubstr(".parte")));
    }
    EXPECT_EQ(pacotes, c.pacotes);
}
// The case names become test names, and GoogleTest wants those unique and made of letters and
// digits; hence no spaces in them.
INSTANTIATE_TEST_SUITE_P(, AtualizacaoDe, testing::ValuesIn(CASOS),
                         [](const auto& caso) { return std::string(caso.param.nome); });

// In turn: no scheme, the wrong scheme, no host, a space at the end, nothing at all. The missing
// folder shows that the address is looked at before anything is written.
TEST_F(Atualizacao, AnAddressThatFindsNoServerIsRefused) {
    for (const char* endereco :
         {"play.example.org", "https://play.example.org", "wss://", "wss://play.example.org ", ""})
        EXPECT_THAT(lancar({.pacote = oficina,
                            .programa = programa,
                            .saida = pasta + "/errada",
                            .chave = chave,
                            .servidor = endereco}),
                    HasSubstr("no server's address"));
    EXPECT_FALSE(fs::exists(pasta + "/errada"));
}

// The server runs as a user of its own, and so does the one that hands out updates.
TEST_F(Atualizacao, EverybodyMayReadWhatACarefulPublisherMade) {
    // With this mask new files come out as 0600 and folders as 0700. So the modes expected below
    // can only come from lancar() setting them itself.
    const mode_t antes = umask(077);
    outro_programa("novos");
    // A mode that was merely copied from the program would then be wrong as well.
    fs::permissions(programa, fs::perms(0700));
    lancar_com("novo", "nova");
    // The mask belongs to the whole process, so the other tests would inherit it.
    umask(antes);
    const std::string saida = pasta + "/saida", jogo = saida + "/orvanth-linux";
    for (const auto& e : fs::recursive_directory_iterator(saida)) {
        const auto precisa = fs::perms(e.is_directory() || e.path() == jogo + "/orvanth" ? 0755 : 0644);
        EXPECT_EQ(e.status().permissions(), precisa) << e.path();
    }
}

TEST_F(Atualizacao, AReleaseThatWasCutOffIsFollowedByAWholeOne) {
    const std::string saida = pasta + "/saida", jogo = saida + "/orvanth-linux",
                      estorvo = oficina + "/estorvo";
    // Calls lancar() directly, because lancar_com() would wipe saida, and what stays in it is the
    // point here.
    const auto de_novo = [&] {
        return lancar({.pacote = oficina,
                       .programa = programa,
                       .saida = saida,
                       .chave = chave,
                       .servidor = publicador.endereco()});
    };
    ASSERT_EQ(mkfifo(estorvo.c_str(), 0600), 0);  // nobody can copy that
    // On the first turn there is no client in saida, as the constructor moved it away, and the
    // failure must not leave half of one. On the second turn the whole one from the first turn is
    // there and must survive.
    for (const bool primeira : {true, false}) {
        EXPECT_ANY_THROW(de_novo());
        EXPECT_EQ(fs::exists(jogo), !primeira) << "the last whole one stays";
        fs::remove(estorvo);
        ASSERT_EQ(de_novo(), "");
        ASSERT_EQ(mkfifo(estorvo.c_str(), 0600), 0);
    }
    std::vector<std::string> ha;
    for (const auto& e : fs::directory_iterator(saida)) ha.push_back(e.path().filename());
    // Nothing that the broken attempts had begun may lie beside the release.
    EXPECT_THAT(ha, testing::UnorderedElementsAre("orvanth-linux", "atualizacao"));
}

// The second release differs only in its pictures, so the tables must come from the pack kept at
// the first start. The third start has no service and plays from the kept packs alone.
TEST_F(Atualizacao, WhatWasInstalledStays) {
    lancar_com("novo", "nova");
    jogar();
    lancar_com("novo", "outra");
    EXPECT_THAT(jogar(), HasSubstr("joga velho novo outra\n"))
        << "the tables lie over the new pictures again";
    publicador.oferta.clear();
    EXPECT_THAT(jogar(), HasSubstr("joga velho novo outra\n"));
    EXPECT_EQ(guardados().size(), 3u) << "one pack of each kind, and the record";
}

// Both lines come out of one jogar(): the old program installs the new one and opens it by itself.
TEST_F(Atualizacao, ANewProgramTakesThePlaceOfTheOldOne) {
    outro_programa("novos");
    lancar_com("novo", "velha");
    const std::string disse = jogar();
    EXPECT_THAT(disse, HasSubstr("precisa reabrir"));
    EXPECT_THAT(disse, HasSubstr("joga novos novo velha\n"));
}

// The first start installs the program, opens it, and it aborts before it can say anything. The
// second start must notice that, return to the old program with its old tables, and ask.
TEST_F(Atualizacao, AProgramThatFallsGivesWayToTheOldOne) {
    outro_programa("!");
    lancar_com("novo", "velha");
    EXPECT_THAT(jogar(), Not(HasSubstr("joga ")));
    const std::string disse = jogar();
    EXPECT_THAT(disse, HasSubstr("aperta Jogar assim mesmo")) << "it is not tried again by itself";
    EXPECT_THAT(disse, HasSubstr(VELHO));
}

// The next one has come, and there is no room to take its program out.
TEST_F(Atualizacao, OnAFullDiskTheGameOpensAsItWasLastTime) {
    outro_programa("novos");
    lancar_com("novo", "velha");
    jogar();
    outro_programa("maior");
    lancar_com("melhor", "velha");
    // The client then installs the update but does not open itself again, so the new program is
    // first taken out at the next start, when the disk is full. The variable stays set for the
    // starts below.
    mais_ambiente = "ORV_SEM_REINICIAR=1";
    EXPECT_THAT(jogar(), HasSubstr("instalada (reabrir)"));

    // Writing past the limit sends this signal, which would kill the game; ignored, it turns into
    // an ordinary write error, as on a full disk. The child inherits both the ignored signal and
    // the limit.
    const auto antes = signal(SIGXFSZ, SIG_IGN);
    rlimit livre{};
    getrlimit(RLIMIT_FSIZE, &livre);
    // No file may grow by a single byte, but pipes are not counted, so the game is still heard.
    // The hard limit is kept, or the soft one could not be raised again.
    const rlimit cheio{.rlim_cur = 0, .rlim_max = livre.rlim_max};
    setrlimit(RLIMIT_FSIZE, &cheio);
    const std::string disse = jogar();
    setrlimit(RLIMIT_FSIZE, &livre);
    signal(SIGXFSZ, antes);
    EXPECT_THAT(disse, HasSubstr("joga novos novo velha\n"));
    EXPECT_THAT(jogar(), HasSubstr("joga maior melhor velha\n")) << "with room again";
}

// He has started the game twice, and the other one was faster.
TEST_F(Atualizacao, AProgramThatFallsGivesWayAlsoWhenTwoGamesHaveInstalledIt) {
    outro_programa("!");
    lancar_com("novo", "velha");
    // The document goes out unchanged. The hook only serves as the right moment: while this game
    // is asking, the record already names the offered pack, as if the other game had written it.
    publicador.mentir = [this](const Valor& d) {
        gravar_arquivo(pasta + "/casa/orvanth/atualizacao/aplicada.json",
                       escrever_json(dic({{"codigo", d["codigo_arquivo"]}})));
    };
    EXPECT_THAT(jogar(), HasSubstr("precisa reabrir"));
    // The second start meets an honest publisher and must still find out that the program fell.
    publicador.mentir = {};
    EXPECT_THAT(jogar(), HasSubstr(VELHO));
}

// The pack "novo" from the first start is still in the user folder when "melhor" is installed by
// hand. The older pack must not be laid over the newer game.
TEST_F(Atualizacao, WhoInstallsANewerGamePlaysIt) {
    lancar_com("novo", "velha");
    EXPECT_THAT(jogar(), HasSubstr("joga velho novo velha\n"));
    lancar_com("melhor", "velha");
    fs::remove_all(pasta + "/instalado");
    fs::rename(pasta + "/saida/orvanth-linux", pasta + "/instalado");
    // Makes the installed game clearly the later of the two, however quickly the releases followed
    // each other.
    gravar_arquivo(pasta + "/instalado/pacote/versao_codigo_quando.txt", "99999999999");
    publicador.oferta.clear();
    EXPECT_THAT(jogar(), HasSubstr("joga velho melhor velha\n"));
}
