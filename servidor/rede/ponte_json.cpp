/*
 * Answers plain HTTP requests and carries JSON messages between browsers and `RedeServidor`. A
 * socket becomes a `Conexao` marked as panel, its messages lose their envelope and go to
 * `tratar_pedido`, and answers and notices get the envelope back on the way out. Ids change sign
 * at this border: the port counts upwards, the rest of the server sees the negative, so they never
 * meet those of the game port.
 */
#include "servidor/rede/ponte_json.h"

#include <algorithm>
#include <filesystem>

#include "motor/arquivos/arquivos.h"
#include "motor/valores/json.h"

namespace {

constexpr size_t IP_MAX = 64;
constexpr std::string_view BACKUP = "/admin/backup/";
constexpr std::string_view PAGINAS[] = {"/", "/admin", "/admin/", "/admin/index.html"};
constexpr const char* TEXTO = "text/plain; charset=utf-8";
constexpr const char* IMAGEM = "image/png";
constexpr const char* HTML = "text/html; charset=utf-8";

// `tipo` is compared by address, not by its letters, so pass the constants `IMAGEM` and `HTML`
// themselves; an equal text from elsewhere could miss the cache rule or the content policy.
std::string resposta_http(const char* estado, const char* tipo, const std::string& corpo) {
    std::string r = std::string("HTTP/1.1 ") + estado + "\r\nContent-Type: " + tipo +
                    "\r\nContent-Length: " + std::to_string(corpo.size()) +
                    "\r\nCache-Control: " + (tipo == IMAGEM ? "max-age=3600" : "no-store") +
                    "\r\n"
                    "X-Content-Type-Options: nosniff\r\n"
                    "X-Frame-Options: DENY\r\n"
                    "Referrer-Policy: no-referrer\r\n"
                    "Permissions-Policy: camera=(), microphone=(), geolocation=()\r\n"
                    "Strict-Transport-Security: max-age=31536000\r\n";
    if (tipo == HTML)
        r += "Content-Security-Policy: default-src 'self'; script-src 'self' 'unsafe-inline'; "
             "style-src 'self' 'unsafe-inline'; img-src 'self' data:; connect-src 'self' ws: wss:; "
             "frame-ancestors 'none'\r\n";
    return r + "Connection: close\r\n\r\n" + corpo;
}

// A picture of the game that the page shows: the map, things. Players have them all.
std::string imagem_de(const std::string& caminho) {
    constexpr std::string_view PASTA = "/admin/assets/", FIM = ".png";
    const auto serve = [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_' ||
               c == '-' || c == '/' || c == '.';
    };
    // The dot is among the permitted characters, so ".." needs its own test. A percent sign is
    // not, so encoded paths fail. "/admin/assets/mapa/a.png" is read as "assets/mapa/a.png"; an
    // empty result means that there is no such picture.
    if (!caminho.starts_with(PASTA) || !caminho.ends_with(FIM) || caminho.find("..") != caminho.npos ||
        !std::ranges::all_of(caminho, serve))
        return "";
    return pacote().ler("assets/" + caminho.substr(PASTA.size())).value_or("");
}

// The keys of `dados` with `t` and `r` laid over them; the original stays as it is.
std::string com_tipo(const Valor& dados, const Valor& tipo, const Valor& numero) {
    // The envelope is laid on last, so a key "t" in the data gives way to the message type.
    // Notices pass a null number and carry no "r".
    const Valor m = dic();
    m.fundir(dados);
    m.por("t", tipo);
    if (!numero.nulo()) m.por("r", numero);
    return escrever_json(m);
}

}  // namespace

PonteJson::PonteJson(RedeServidor& rede) : rede_(rede), porta_("/ws") {
    porta_.limitar_mensagem(static_cast<size_t>(rede.limites().maior_mensagem()));
    // Pages keep the port's own id, because `pagina` answers straight through `porta_`; the three
    // below turn it round, so socket 7 is line -7.
    porta_.ao_pedir = [this](int64_t id, const CabecaHttp& c, const std::string&) { pagina(id, c); };
    porta_.ao_abrir = [this](int64_t id, const CabecaHttp& c, const std::string& ip) { abrir(-id, c, ip); };
    porta_.ao_receber = [this](int64_t id, const Valor& m, size_t bytes) { receber(-id, m, bytes); };
    porta_.ao_fechar = [this](int64_t id) { rede_.perder(-id); };
}

// `rede_` holds a bare pointer to this object, so it must outlive it and be told to let go.
PonteJson::~PonteJson() { rede_.ligar_ponte(nullptr); }

bool PonteJson::escutar(int porta) {
    // Linked only once the port is open; after a failure `rede_` knows nothing of this bridge.
    if (!porta_.abrir(porta)) return false;
    rede_.ligar_ponte(this);
    return true;
}

void PonteJson::abrir(int64_t id, const CabecaHttp& cabeca, const std::string& ip) {
    const auto cx = std::make_shared<Conexao>();
    cx->id = id;
    cx->painel = true;
    cx->ip = cx->ip_direto = ip;
    // A proxy on this machine names the browser's address.
    const std::string_view dito = cabeca.campo("x-orvanth-ip");
    // The header counts only when the socket's other end is this machine; otherwise a browser
    // could claim any address. `ip_direto` keeps the socket's address either way.
    if (RedeServidor::eh_local(ip) && !dito.empty()) cx->ip = dito.substr(0, IP_MAX);
    rede_.receber(cx);
}

void PonteJson::receber(int64_t id, const Valor& m, size_t bytes) {
    // A message without a text type is counted for its line but not handled.
    if (!m["t"].eh_texto()) return void(rede_.contar(id));
    const std::string tipo = m["t"].texto();
    const int64_t numero = m["r"].inteiro();
    // Type and number are copied out first, because `tirar` changes the message itself; the
    // handlers then see the data alone.
    m.tirar("t");
    m.tirar("r");
    rede_.tratar_pedido(id, numero, tipo, m, bytes);
}

void PonteJson::responder(int64_t id, int64_t numero, const Valor& resposta) {
    porta_.enviar(-id, com_tipo(resposta, "resp", numero));
}

void PonteJson::avisar(int64_t id, std::string_view tipo, const Valor& dados) {
    porta_.enviar(-id, com_tipo(dados, tipo, {}));
}

void PonteJson::fechar(int64_t id, int codigo) { porta_.fechar(-id, codigo); }

void PonteJson::pagina(int64_t id, const CabecaHttp& cabeca) {
    const std::string caminho = cabeca.caminho.substr(0, cabeca.caminho.find('?'));
    // The path is matched without its query, but `servir_backup` gets it whole. If no function was
    // set, the request falls through to the 404.
    if (caminho.starts_with(BACKUP) && servir_backup) {
        const std::string arquivo = servir_backup(cabeca.caminho);
        std::error_code erro;
        // With `erro` given, a file that has vanished does not throw but ends in the same 403 as
        // an empty name.
        const auto tamanho = arquivo.empty() ? 0 : std::filesystem::file_size(arquivo, erro);
        if (arquivo.empty() || erro)
            return porta_.responder(
                id, resposta_http("403 Forbidden", TEXTO, "Link vencido: peça de novo no painel."));
        return porta_.responder_arquivo(
            id,
            "HTTP/1.1 200 OK\r\nContent-Type: application/octet-stream\r\nContent-Disposition: attachment; "
            "filename=\"" +
                std::filesystem::path(arquivo).filename().string() + "\"\r\nContent-Length: " +
                std::to_string(tamanho) + "\r\nCache-Control: no-store\r\nConnection: close\r\n\r\n",
            arquivo);
    }
    if (const std::string imagem = imagem_de(caminho); !imagem.empty())
        return porta_.responder(id, resposta_http("200 OK", IMAGEM, imagem));
    if (caminho == "/saude") return porta_.responder(id, resposta_http("200 OK", TEXTO, "ok"));
    // If the package has no page, this too ends in the 404 below.
    if (std::find(std::begin(PAGINAS), std::end(PAGINAS), caminho) != std::end(PAGINAS))
        if (const auto html = pacote().ler("admin/index.html"))
            return porta_.responder(id, resposta_http("200 OK", HTML, *html));
    porta_.responder(id, resposta_http("404 Not Found", TEXTO, "Orvanth: abra /admin"));
}
