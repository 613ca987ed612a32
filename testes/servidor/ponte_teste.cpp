// The administration port: pages, downloads and its WebSocket.
#include "servidor/rede/ponte_json.h"

#include <gmock/gmock.h>

#include "motor/arquivos/arquivos.h"
#include "motor/rede/quadro_ws.h"
#include "testes/casa/casa.h"

using testing::AllOf;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

// Drives the administration port from outside with raw sockets: plain HTTP requests first, then a
// large download, then WebSocket frames built byte by byte. Ponta sends the bytes and gathers the
// answer up to a given text or up to the close, and the tests compare that with exact status
// lines, headers and closing frames. Most of the tests talk to the bridge that the server opens
// itself; the backup test starts a second one in order to supply its own lookup function.
class Ponte : public Casa {};

TEST_F(Ponte, Pages) {
    abrir();
    const int porta = servidor->porta_painel();
    const struct {
        const char *caminho, *estado, *corpo;
    } casos[] = {{"/saude", "HTTP/1.1 200 OK\r\n", "\r\n\r\nok"},
                 {"/", "HTTP/1.1 200 OK\r\n", "<p>página</p>"},
                 {"/admin?x=1", "HTTP/1.1 200 OK\r\n", "<p>página</p>"},
                 {"/ws", "HTTP/1.1 404 Not Found\r\n", "Orvanth: abra /admin"},
                 {"/admin/../dados/servidor.json", "HTTP/1.1 404 Not Found\r\n", "Orvanth: abra /admin"}};
    // The last path tries to climb out of /admin and must get the same 404 as any unknown page.
    for (const auto& c : casos) {
        SCOPED_TRACE(c.caminho);
        const std::string r = pedir_http(porta, c.caminho);
        EXPECT_THAT(r,
                    AllOf(StartsWith(c.estado), EndsWith(c.corpo), HasSubstr("X-Frame-Options: DENY\r\n")));
        // The policy header must come with HTML and stay away from everything else, so the two
        // searches have to agree.
        EXPECT_EQ(r.find("Content-Security-Policy") != r.npos, r.find("text/html") != r.npos);
    }
    // A header of 20000 bytes that does not end is cut off without a word of answer.
    Ponta gigante(porta);
    gigante.mandar("GET / HTTP/1.1\r\nX: " + std::string(20000, 'a'));
    EXPECT_EQ(gigante.ate_fechar(), "");
}

TEST_F(Ponte, BackupsNeedATicketAndNeverHoldTheGameUp) {
    abrir();
    // The root gives the bridge this function; here it knows one address.
    const std::string arquivo = pasta_ + "/copia.db";
    // 30 << 20 is 31457280 bytes, the figure expected in Content-Length below.
    gravar_arquivo(arquivo, std::string(30 << 20, 'b'));
    PonteJson ponte(servidor->rede);
    ponte.servir_backup = [&](const std::string& c) {
        return c == "/admin/backup/copia.db?k=certo" ? arquivo : "";
    };
    ASSERT_TRUE(ponte.escutar(0));

    EXPECT_THAT(
        pedir_http(ponte.porta(), "/admin/backup/copia.db?k=errado"),
        AllOf(StartsWith("HTTP/1.1 403 Forbidden"), EndsWith("Link vencido: peça de novo no painel.")));

    // This client asks for the file and does not read yet. The login and ping that follow must
    // succeed while the transfer is still open.
    Ponta lenta(ponte.porta());
    lenta.mandar("GET /admin/backup/copia.db?k=certo HTTP/1.1\r\n\r\n");
    Visita j;
    ASSERT_TRUE(j.entrar(servidor->porta()));
    EXPECT_TRUE(j.pedir("ping")["ok"].logico());
    const std::string tudo = lenta.ate_fechar();
    EXPECT_THAT(tudo.substr(0, 400),
                AllOf(HasSubstr("filename=\"copia.db\""), HasSubstr("Content-Length: 31457280")));
    // What follows the blank line is the body; the 4 is the length of that separator.
    EXPECT_EQ(tudo.size() - tudo.find("\r\n\r\n") - 4, size_t{30} << 20);
}

TEST_F(Ponte, SpeaksJsonFrames) {
    abrir();
    Ponta p(servidor->porta_painel());
    p.abrir_ws("/ws", "X-Orvanth-IP: 200.1.2.3\r\n");
    EXPECT_THAT(p.ate_receber("\"t\":\"ola\""), HasSubstr("{\"versao\":3,\"itens\":2,\"t\":\"ola\"}"));
    EXPECT_EQ(servidor->rede.conexoes().front()->ip, "200.1.2.3");
    // Connections that come through the bridge carry negative ids.
    EXPECT_LT(servidor->rede.conexoes().front()->id, 0);
    p.mandar_texto(R"({"t": "ping", "r": 3})");
    EXPECT_THAT(p.ate_receber("\"r\":3"), HasSubstr("\"t\":\"resp\",\"r\":3}"));
    // A request number sent as a string is not taken over: the answer carries 0.
    p.mandar_texto(R"({"t": "ping", "r": "3"})");
    EXPECT_THAT(p.ate_receber("\"r\":0"), HasSubstr("\"r\":0}"));
    std::string ping;
    ws::acrescentar_quadro(ping, ws::PING, "cinco", true);
    // A browser sends a long message in several frames. Others may come between them.
    const auto parte = [](ws::Codigo codigo, std::string_view dados, bool ultima) {
        std::string q;
        ws::acrescentar_quadro(q, codigo, dados, true);
        // Clears the FIN bit, the top bit of the first byte, so that 0x81 becomes 0x01 and more
        // frames must follow.
        if (!ultima) q[0] = static_cast<char>(q[0] & 0x7F);
        return q;
    };
    // The three pieces join into {"t": "ping", "r": 77}, with a control frame between the first
    // two.
    p.mandar(parte(ws::TEXTO, R"({"t": "pi)", false) + ping + parte(ws::CONTINUA, "ng\", ", false) +
             parte(ws::CONTINUA, R"("r": 77})", true));
    // 0x8A is a final pong and 0x05 its length. The literal is split because the c of cinco would
    // otherwise be read as another hex digit.
    EXPECT_THAT(p.ate_receber("\"r\":77}"), HasSubstr("\x8A\x05"
                                                      "cinco"));
}

TEST_F(Ponte, ClosesWithItsCode) {
    abrir({R"(--teste-config={"rede": {"conexoesPorIp": 1}})"});
    int sairam = 0;
    servidor->rede.saiu.ligar([&](const Conexao::Ref&) { ++sairam; });
    const auto adeus = [](int codigo) {
        std::string q;
        ws::acrescentar_quadro(q, ws::FECHAR, ws::codigo_de_fechar(codigo));
        return q;
    };
    {
        // The block ends both connections before the next ones open, since one address may hold
        // just one.
        Ponta primeira(servidor->porta_painel()), segunda(servidor->porta_painel());
        primeira.abrir_ws();
        primeira.ate_receber("ola");
        segunda.abrir_ws();
        EXPECT_THAT(segunda.ate_fechar(), EndsWith(adeus(4013)));
        std::string fim;
        ws::acrescentar_quadro(fim, ws::FECHAR, "", true);
        primeira.mandar(fim);
        EXPECT_THAT(primeira.ate_fechar(), EndsWith(adeus(4000)));
        ASSERT_TRUE(ate([&] { return sairam == 2; }));
    }
    // Three megabytes announced, none of them sent.
    Ponta enorme(servidor->porta_painel());
    enorme.abrir_ws();
    // 0xFF means masked with an eight-byte length, here 0x2DC6C0, or 3000000. The explicit 10
    // keeps the zero bytes in the string.
    enorme.mandar(std::string("\x81\xFF\0\0\0\0\0\x2D\xC6\xC0", 10));
    EXPECT_THAT(enorme.ate_fechar(), EndsWith(adeus(4000)));
    Ponta aos_poucos(servidor->porta_painel());
    aos_poucos.abrir_ws();
    // Every frame is a megabyte and none is final, so it is the running sum that has to end the
    // connection.
    for (int i = 0; i < 3; ++i) {
        std::string q;
        ws::acrescentar_quadro(q, i ? ws::CONTINUA : ws::TEXTO, std::string(1 << 20, 'a'), true);
        q[0] = static_cast<char>(q[0] & 0x7F);
        aos_poucos.mandar(q);
    }
    EXPECT_THAT(aos_poucos.ate_fechar(), EndsWith(adeus(4000)));
}
