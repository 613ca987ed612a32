/*
 * Gives tests a small game world on disk, a server that runs on it in the test's own process, and
 * socket clients that talk to it. The package is made before main() starts, and the server of a
 * Casa works on a database of its own inside it. Server and clients share one thread, so whatever
 * waits does it through ate(), which turns the loop. Game time is a counter, passados, that the
 * loop and JS read alike; it moves by frames, not with the machine's clock.
 */
#include "testes/casa/casa.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include "comum/dados.h"
#include "comum/js.h"
#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/resumo.h"
#include "motor/rede/porta_guardada.h"
#include "motor/rede/quadro_ws.h"
#include "motor/valores/json.h"

namespace {

namespace fs = std::filesystem;

// A meadow of 128 × 64 tiles, the land of VALE. Its lower half, from tile row 32 on, is open water. Near its
// corner stand two trees and a rock; far in the east is a wall, bent like a horseshoe that is open to the west, with
// a tree in it.
void gravar_mapa(const std::string& pasta) {
    constexpr int CH = 32, COLUNAS = 4, LINHAS = 2;
    // One byte for each tile, 32 rows of them, as base64.
    const auto grade = [](int colunas, char valor) {
        return em_base64(std::string(static_cast<size_t>(colunas) * CH, valor));
    };
    const Valor pedacos = dic();
    for (int i = 0; i < COLUNAS * LINHAS; ++i) {
        // The first four pieces are the upper row, land; the others are water. COL and BCOL are
        // opposites: on land COL is 0 and BCOL 1.
        const char terra = i < COLUNAS;
        pedacos.por(std::to_string(i % COLUNAS) + "," + std::to_string(i / COLUNAS),
                    dic({{"COL", grade(CH, !terra)},
                         {"BCOL", grade(CH, terra)},
                         {"V", grade(CH + 1, terra)},
                         {"sp", dic({{"rl", lista({"VALE"})}})}}));
    }
    // Rows 17 and 21 are filled from column 20 to 22, the rows between only at 22: two arms and a
    // back. The piece begins at column 96 of the map, so the wall covers columns 116 to 118.
    std::string muro(static_cast<size_t>(CH) * CH, 0);
    for (size_t y = 17; y <= 21; ++y)
        for (size_t x = y == 17 || y == 21 ? 20 : 22; x <= 22; ++x) muro[y * CH + x] = 1;
    pedacos["3,0"].por("COL", em_base64(muro));
    pedacos["3,0"].por("props", json_ou_nulo(R"([{"id": "ARVORE", "oid": "no muro", "x": 3792, "y": 620}])"));
    pedacos["0,0"].por("props", json_ou_nulo(R"([{"id": "PINHEIRO", "oid": "pinho", "x": 320, "y": 320},
        {"id": "ARVORE", "oid": "arvore", "x": 400.4, "y": 320}, {"id": "ROCHA", "oid": "rocha", "x": 320, "y": 400}])"));
    pedacos["0,0"].por("npcs", json_ou_nulo(R"([{"id": "alguem", "x": 500, "y": 500},
        {"door": true, "room": "casa", "x": 96, "y": 100}, {"door": true, "room": "casa", "x": 330, "y": 650}])"));
    gravar_arquivo(pasta + "/mapa/indice.json", escrever_json(dic({{"larguraTiles", CH * COLUNAS},
                                                                   {"alturaTiles", CH * LINHAS},
                                                                   {"pedacosX", COLUNAS},
                                                                   {"pedacosY", LINHAS}})));
    gravar_arquivo(pasta + "/mapa/pedacos/b_0_0.json.gz",
                   comprimir_gzip(escrever_json(dic({{"pedacos", pedacos}}))));
}

// Made before anything asks for the package.
const std::string PACOTE = [] {
    std::string modelo = (fs::temp_directory_path() / "orvanth-teste-XXXXXX").string();
    const std::string pasta = mkdtemp(modelo.data());
    gravar_arquivo(pasta + "/dados/servidor.json",
                   R"({"admins": ["dona@orvanth.test"], "versaoProtocolo": 3})");
    gravar_arquivo(
        pasta + "/dados/items.json",
        R"({"items": {"ITM_ESPADA_v01": {"name": "Espada", "slot": "arma", "price": 10, "level": 2},
                                 "ITM_ERVA_v01": {"name": "Erva", "stack": 20}}})");
    gravar_arquivo(pasta + "/dados/_rascunho.json", "{}");
    // Nobody wants to steal these passwords.
    gravar_arquivo(pasta + "/config/motor.json", R"({"senha": {"iteracoes": 1000}})");
    // Broken on purpose: a comma stands before the closing brace, on the second line.
    gravar_arquivo(pasta + "/dados/quebrada.json", "{\"a\": 1,\n}");
    gravar_mapa(pasta);
    gravar_arquivo(pasta + "/mapa/lugares.json",
                   R"({"towns": [{"id": "porto", "x": 10, "y": 20}], "fishing": [{"x": 50, "y": 30}]})");
    gravar_arquivo(pasta + "/admin/index.html", "<p>página</p>");
    // Overwrites a value that the tester may have set, so that tests do not run on his package.
    setenv("ORV_PACOTE", pasta.c_str(), 1);
    // Asks the environment for the folder, since the string PACOTE is destroyed before this runs.
    // So ORV_PACOTE must still name this folder at the end: whatever it names is deleted.
    std::atexit([] { fs::remove_all(std::getenv("ORV_PACOTE")); });
    return pasta;
}();

// Both clocks start from the real time once, and from then on only passados moves them.
const Monotonico COMECO = monotonico();
const double EPOCA = epoca_ms();
int64_t passados = 0;          // milliseconds since then: the frames that count
constexpr int DA_LINHA = 100;  // frames in which only the sockets work

}  // namespace

// Turns the loop until pronto() holds; false when the time is up, which is measured by
// monotonico() and not by the counter. The first 100 turns cost no game time, so an answer that is
// merely on its way does not age the world. Then each turn adds 1 ms: what needs 50 ms of game
// time is there after 150 turns.
bool ate(const std::function<bool()>& pronto, double segundos) {
    const Monotonico fim = monotonico() + static_cast<int64_t>(segundos * 1000);
    for (int n = 0; !pronto(); ++n) {
        if (monotonico() >= fim) return false;
        if (n >= DA_LINHA) ++passados;
        laco().quadro();
        std::this_thread::sleep_for(std::chrono::microseconds(300));
    }
    return true;
}

// Lets the game live through this time frame by frame: passar(0.5) takes 100 still turns and 500
// that count.
void passar(double segundos) {
    ate([fim = passados + static_cast<int64_t>(segundos * 1000)] { return passados >= fim; });
}

// The clock jumps without frames in between, so the next one sees a single long gap.
void demorar(int64_t ms) { passados += ms; }

// The newest one of this type, or an empty value when none has come.
Valor Visita::aviso(std::string_view tipo) const {
    for (auto it = avisos.rbegin(); it != avisos.rend(); ++it)
        if (it->first == tipo) return it->second;
    return {};
}

// Connecting may block, as the system completes it before the server accepts. Afterwards the
// socket must not block, or it would stop the loop that has to answer it.
Ponta::Ponta(int porta) : s_(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in onde{};
    onde.sin_family = AF_INET;
    onde.sin_port = htons(static_cast<uint16_t>(porta));
    inet_pton(AF_INET, "127.0.0.1", &onde.sin_addr);
    EXPECT_EQ(connect(s_, reinterpret_cast<sockaddr*>(&onde), sizeof onde), 0);
    fcntl(s_, F_SETFL, O_NONBLOCK);
}

Ponta::~Ponta() { close(s_); }

// Sends in pieces, with turns of the loop between them, so that the server can empty a full
// buffer. Any error but a full buffer ends it quietly; MSG_NOSIGNAL keeps a closed connection from
// killing the test.
void Ponta::mandar(std::string_view bytes) {
    ate([&] {
        const ssize_t n = send(s_, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (n > 0) bytes.remove_prefix(static_cast<size_t>(n));
        return bytes.empty() || (n < 0 && errno != EAGAIN);
    });
}

// Takes all that is there now. Zero bytes mean that the other side has closed; what came before is
// kept.
void Ponta::ler() {
    char bloco[65536];
    ssize_t n;
    while ((n = recv(s_, bloco, sizeof bloco, 0)) > 0) recebido_.append(bloco, static_cast<size_t>(n));
    if (n == 0 || (n < 0 && errno != EAGAIN)) fechada_ = true;
}

// Gives everything received since the connection began, not just the part up to the text. It also
// returns when the connection closes or time runs out, so the caller has to look for the text
// himself.
std::string Ponta::ate_receber(std::string_view texto) {
    ate([&] {
        ler();
        return fechada_ || recebido_.find(texto) != recebido_.npos;
    });
    return recebido_;
}

std::string Ponta::ate_fechar() {
    ate([&] {
        ler();
        return fechada_;
    });
    return recebido_;
}

// The key and the expected answer are the sample pair of the WebSocket standard, so nothing has to
// be computed here. Extra header lines in campos must each bring their own line end.
void Ponta::abrir_ws(const std::string& caminho, const std::string& campos) {
    mandar("GET " + caminho + " HTTP/1.1\r\nHost: x\r\nUpgrade: WebSocket\r\n" + campos +
           "Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n\r\n");
    EXPECT_NE(ate_receber("\r\n\r\n").find("s3pPLMBiTxaQ9kYGzzhZRbK+xOo="), std::string::npos);
}

// Wraps the text in a WebSocket frame, so abrir_ws() has to come first.
void Ponta::mandar_texto(std::string_view json) {
    std::string quadro;
    ws::acrescentar_quadro(quadro, ws::TEXTO, json, true);
    mandar(quadro);
}

// Head and body together. It counts on the server to close the connection after its answer.
std::string pedir_http(int porta, const std::string& caminho) {
    Ponta p(porta);
    p.mandar("GET " + caminho + " HTTP/1.1\r\nHost: x\r\n\r\n");
    return p.ate_fechar();
}

// Overwrites the whole page in which the text begins: found at 10000, it is on page 2, and bytes
// 8192 to 12287 become "x". The length of the file does not change.
void estragar(const std::string& banco, const std::string& texto) {
    constexpr size_t PAGINA = 4096;
    std::string bytes = ler_arquivo(banco).value_or("");
    const size_t onde = bytes.find(texto);
    ASSERT_NE(onde, bytes.npos);
    bytes.replace(onde / PAGINA * PAGINA, PAGINA, PAGINA, 'x');
    gravar_arquivo(banco, bytes);
}

Casa::Casa() {
    // One loop for all the houses of a thread. The counter is not set back between tests, so the
    // loop's time does not run backwards.
    static thread_local Laco o_laco([] { return COMECO + passados; });
    JS::relogio = [] { return EPOCA + static_cast<double>(passados); };
    std::string modelo = PACOTE + "/banco-XXXXXX";
    pasta_ = mkdtemp(modelo.data());
    dados().carregar();
}

Casa::~Casa() {
    // The server goes first, while its folder and the shifted clock are still as it knew them. The
    // shift is global, and the next test would inherit it.
    servidor.reset();
    JS::desloc = 0;
}

// Adds its own arguments to those of the test. The database's name depends only on the house, so a
// second call opens what the first server saved.
void Casa::abrir(std::vector<std::string> argumentos) {
    argumentos.push_back("--banco=" + pasta_ + "/orvanth.db");
    argumentos.push_back("--porta=0");
    // Lives until the end of the function, and so until the server has started.
    const PortaGuardada painel;
    argumentos.push_back("--porta-painel=" + std::to_string(painel.numero()));
    servidor = std::make_unique<Servidor>(Argumentos(argumentos));
    ASSERT_TRUE(servidor->iniciar());
    ASSERT_GT(servidor->porta_painel(), 0);
}
