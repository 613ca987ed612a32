// Fetching a file from a web server that answers in every way.
#include "motor/rede/descarga.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "motor/arquivos/arquivos.h"
#include "motor/rede/porta_web.h"
#include "motor/tempo/laco.h"

namespace {

// resposta is what follows the status line, headers and body alike; certo says whether the
// download may count as whole.
struct Caso {
    const char *nome, *resposta;
    bool certo;
};
constexpr const char* OK = "HTTP/1.1 200 OK\r\n";
// The limit in the test is 5 bytes, just the length of folha. The second case comes as 3 + 2
// bytes, with a capital in Chunked and an extension behind a size, both of which HTTP allows.
// Without a length the end of the connection is the end of the file, but where a length or pieces
// were promised, an early end is a failure.
const Caso CASOS[] = {
    {"whole", "Content-Length: 5\r\n\r\nfolha", true},
    {"in pieces", "Transfer-Encoding: Chunked\r\n\r\n3\r\nfol\r\n2;x=1\r\nha\r\n0\r\n\r\n", true},
    {"until the line closes", "\r\nfolha", true},
    {"broken off", "Content-Length: 50\r\n\r\nfolha", false},
    {"a piece broken off", "Transfer-Encoding: chunked\r\n\r\n5\r\nfol", false},
    {"without the last piece", "Transfer-Encoding: chunked\r\n\r\n5\r\nfolha\r\n", false},
    {"longer than allowed", "Content-Length: 9\r\n\r\nfolhagens", false},
    {"nonsense", "Content-Length: -1\r\n\r\nfolha", false},
};

// Server and download live on the same loop, so it has to be turned by hand until the download is
// over. The 60 seconds keep a hanging download from holding up the tests forever.
void esperar(const Descarga& d) {
    const Monotonico fim = monotonico() + 60000;
    while (!d.acabou() && monotonico() < fim) laco().quadro();
    ASSERT_TRUE(d.acabou());
}

}  // namespace

TEST(Descarga, OnlyWholeAnswersCount) {
    // The process number keeps test runs that go on side by side from writing to the same file.
    const std::string arquivo =
        (std::filesystem::temp_directory_path() / ("orvanth-descarga-" + std::to_string(getpid()))).string();
    PortaWeb porta("/ws");
    std::string resposta;
    // resposta is held by reference, so each case changes what the same server says. The question
    // mark checks that the query is sent along with the path.
    porta.ao_pedir = [&](int64_t id, const CabecaHttp& c, const std::string&) {
        porta.responder(id, c.caminho == "/a?b" ? resposta : "HTTP/1.1 404 Not Found\r\n\r\nfolha");
    };
    // With port 0 the system picks a free one, which is why the address is put together
    // afterwards.
    ASSERT_TRUE(porta.abrir(0));
    const std::string base = "http://127.0.0.1:" + std::to_string(porta.porta());
    for (const Caso& c : CASOS) {
        SCOPED_TRACE(c.nome);
        resposta = std::string(OK) + c.resposta;
        Descarga no_disco({.endereco = base + "/a?b", .arquivo = arquivo, .maximo = 5});
        esperar(no_disco);
        EXPECT_EQ(no_disco.certo(), c.certo);
        // A failed download must leave no file at all, not even the part that had arrived.
        EXPECT_EQ(ler_arquivo(arquivo), c.certo ? std::optional<std::string>("folha") : std::nullopt);
        Descarga na_memoria({.endereco = base + "/a?b", .maximo = 5});
        esperar(na_memoria);
        EXPECT_EQ(na_memoria.certo(), c.certo);
        EXPECT_EQ(na_memoria.certo() ? na_memoria.conteudo() : "folha", "folha");
        // Otherwise the next case, if it should fail, would find the file of this one.
        std::filesystem::remove(arquivo);
    }
    // A 404 whose body would fit, a port where normally nobody listens, and a scheme that is not
    // HTTP: all must end as failures instead of hanging.
    for (const std::string& endereco :
         {base + "/outro", std::string("http://127.0.0.1:1/"), std::string("ftp://x/")}) {
        Descarga d({.endereco = endereco, .maximo = 5});
        esperar(d);
        EXPECT_FALSE(d.certo()) << endereco;
    }
}

TEST(Descarga, ASilentServerIsGivenUp) {
    PortaWeb porta("/ws");
    // The request is taken and left without an answer, so nothing but the limit of 0.2 seconds can
    // end the download, long before esperar loses patience.
    porta.ao_pedir = [](int64_t, const CabecaHttp&, const std::string&) {};
    ASSERT_TRUE(porta.abrir(0));
    Descarga d(
        {.endereco = "http://127.0.0.1:" + std::to_string(porta.porta()), .maximo = 5, .prazo_s = 0.2});
    esperar(d);
    EXPECT_FALSE(d.certo());
}
