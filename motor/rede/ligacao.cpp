/*
 * Runs one TCP line on an I/O thread, as server or as client. Bytes go from ler to usar, which
 * first gathers an HTTP head and then feeds WebSocket frames to quadros; what the game must know
 * leaves as events through CaixaWeb. Answers take the way back: the public methods post to the I/O
 * thread, por_na_fila stores the bytes and escrever sends them. An orderly end goes from terminar
 * through despedir to acabar, a failure straight to acabar. The line's state belongs to that one
 * thread and needs no lock; esperando and conhecida are also touched from outside, so they are
 * atomic.
 */
#include "motor/rede/ligacao.h"

#include <netinet/in.h>
#include <netinet/tcp.h>

#include <algorithm>
#include <array>
#include <asio/connect.hpp>
#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/post.hpp>
#include <asio/ssl.hpp>
#include <asio/steady_timer.hpp>
#include <fstream>
#include <map>
#include <optional>

#include "motor/arquivos/resumo.h"
#include "motor/rede/fios.h"
#include "motor/rede/quadro_ws.h"
#include "motor/valores/json.h"

using asio::ip::tcp;
using Erro = asio::error_code;
using Tempo = std::chrono::steady_clock;
using std::chrono::seconds;

namespace {

constexpr size_t CABECA_MAX = 16384, PEDACO_DE_ARQUIVO = 1 << 20;
// What may wait for the game thread before a line is no longer read, and what each message counts beside its
// length: its values take more room than its text.
constexpr size_t ESPERANDO_MAX = 1 << 18, PESO_DA_MENSAGEM = 512;
constexpr size_t JUNTAR_ATE = 1 << 16;          // small pieces that wait to be written become one
constexpr auto PRAZO_DA_CABECA = seconds(10);   // to ask, or to be let in
constexpr auto PRAZO_SEM_AVANCO = seconds(30);  // a reader that takes nothing for so long is gone
constexpr auto PRAZO_DO_ADEUS = seconds(2);
constexpr auto PAUSA_DA_LEITURA = std::chrono::milliseconds(5);
constexpr int CODIGO_COMUM = 4000;
// A machine that vanished (no signal, no power) says no goodbye. The system asks a silent one whether it is
// there, and gives up a line that answers nothing for so long.
constexpr int PERGUNTAR_APOS_S = 30, PERGUNTAR_CADA_S = 10, SEM_SINAL_MAX_MS = 60000;

// A socket that serves both families shows an IPv4 client as an IPv6 address of the form
// ::ffff:a.b.c.d. Unwrapping it gives the same machine the same text on either kind of socket.
std::string texto_do_ip(const tcp::endpoint& ponta) {
    const auto ip = ponta.address();
    if (ip.is_v6() && ip.to_v6().is_v4_mapped())
        return asio::ip::make_address_v4(asio::ip::v4_mapped, ip.to_v6()).to_string();
    return ip.to_string();
}

// Errors are ignored, as a line works without these options too. no_delay lets small messages
// leave at once instead of being held back until earlier ones are acknowledged.
void ajustar(tcp::socket& soquete) {
    Erro e;
    soquete.set_option(tcp::no_delay(true), e);
    soquete.set_option(asio::socket_base::keep_alive(true), e);
    const auto por = [&](int opcao, int valor) {
        setsockopt(soquete.native_handle(), IPPROTO_TCP, opcao, &valor, sizeof valor);
    };
    por(TCP_KEEPIDLE, PERGUNTAR_APOS_S);
    por(TCP_KEEPINTVL, PERGUNTAR_CADA_S);
    por(TCP_USER_TIMEOUT, SEM_SINAL_MAX_MS);
}

}  // namespace

// The wake-up is called when the box goes from empty to one event; the same colher takes along
// those that follow. It runs with the lock held, so it must not call back into the box. After
// fechar, events are dropped.
void CaixaWeb::por(EventoWeb evento) {
    std::lock_guard trava(trava_);
    if (!acordar_) return;
    eventos_.push_back(std::move(evento));
    if (eventos_.size() == 1) acordar_();
}

std::vector<EventoWeb> CaixaWeb::colher() {
    std::lock_guard trava(trava_);
    return std::exchange(eventos_, {});
}

void CaixaWeb::fechar() {
    std::vector<EventoWeb> restos;  // may hold the last share of a line: freed outside the lock
    std::lock_guard trava(trava_);
    // As por calls acordar_ under this same lock, no call of it is running or can begin once
    // fechar has returned. Whoever it refers to may then be destroyed.
    acordar_ = nullptr;
    restos.swap(eventos_);
}

// Everything in here runs on the line's I/O thread.
struct Ligacao::Interna {
    Interna(asio::io_context& io_, int64_t id_, Caixa caixa_, RegrasRef regras_)
        : io(io_),
          soquete(io),
          relogio(io),
          pausa(io),
          resolvedor(io),
          id(id_),
          caixa(std::move(caixa_)),
          regras(std::move(regras_)) {}

    asio::io_context& io;
    tcp::socket soquete;
    std::optional<asio::ssl::context> chaves;
    // Works through soquete by reference, so it is declared after it and destroyed before it.
    // Empty on a plain line.
    std::optional<asio::ssl::stream<tcp::socket&>> tls;
    asio::steady_timer relogio, pausa;
    tcp::resolver resolvedor;
    const int64_t id;
    const Caixa caixa;
    const RegrasRef regras;
    std::string ip;
    std::optional<EnderecoWeb> endereco;  // the client's end
    std::string chave;

    bool ws = false, pedida = false;  // pedida: an HTTP request waits for its answer
    // lendo and escrevendo allow one read and one write at a time. The other three are never set
    // back: terminar means close after the last stored byte, despedida that all is written and the
    // sending side is shut, morta that the socket is closed.
    bool lendo = false, escrevendo = false, terminar = false, despedida = false, morta = false;
    std::string cabeca;
    ws::Leitor leitor;
    std::array<char, 8192> bloco;
    // The weight of the messages posted but not yet reported as handled: quadros adds to it here,
    // tratadas subtracts from the game thread.
    std::atomic<size_t> esperando{0};
    std::atomic<bool> conhecida{false};

    std::vector<std::string> fila;
    // na_fila counts the bytes of fila and all of saindo, even the part already sent; escrito is
    // how much of saindo has gone out.
    size_t na_fila = 0, escrito = 0;
    std::string saindo;
    std::ifstream arquivo;
    Tempo::time_point avanco = Tempo::now();

    void comecar(const std::shared_ptr<Ligacao>& eu) {
        // This one deadline covers everything up to the end of the greeting: for a client the name
        // lookup, the connection, TLS and the server's answer, for a server the arrival of the
        // whole head.
        vigiar(eu, PRAZO_DA_CABECA);
        if (endereco)
            procurar(eu);
        else
            ler(eu);
    }

    void procurar(const std::shared_ptr<Ligacao>& eu) {
        resolvedor.async_resolve(endereco->maquina, endereco->porta, [this, eu](Erro e, auto pontas) {
            if (e || morta) return acabar();
            asio::async_connect(soquete, pontas, [this, eu](Erro e, const tcp::endpoint&) {
                if (e || morta) return acabar();
                ajustar(soquete);
                endereco->tls ? cifrar(eu) : cumprimentar(eu);
            });
        });
    }
    void cifrar(const std::shared_ptr<Ligacao>& eu) {
        chaves.emplace(asio::ssl::context::tls_client);
        tls.emplace(soquete, *chaves);
        // Must come before the handshake, which is where the certificate is checked.
        exigir_certificado(tls->native_handle(), endereco->maquina);
        tls->async_handshake(asio::ssl::stream_base::client,
                             [this, eu](Erro e) { e || morta ? acabar() : cumprimentar(eu); });
    }
    void cumprimentar(const std::shared_ptr<Ligacao>& eu) {
        // Kept until the answer comes: entrar accepts only a server that returns the value derived
        // from this very key.
        chave = em_base64(bytes_aleatorios(16));
        por_na_fila(eu, "GET " + endereco->caminho + " HTTP/1.1\r\nHost: " + endereco->anfitriao() +
                            "\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Version: 13\r\n"
                            "Sec-WebSocket-Key: " +
                            chave + "\r\n\r\n");
        ler(eu);
    }

    // --- reading

    void ler(const std::shared_ptr<Ligacao>& eu) {
        if (lendo || morta) return;
        // Holding back the read lets TCP slow the sender down. A message of 100 bytes weighs 612,
        // so 429 of them (262548) exceed the limit of 262144 and reading waits, looking again
        // every 5 ms. During the goodbye the bytes are thrown away, so there the limit does not
        // matter.
        if (!despedida && esperando > ESPERANDO_MAX) {
            pausa.expires_after(PAUSA_DA_LEITURA);
            pausa.async_wait([this, eu](Erro e) {
                if (!e) ler(eu);
            });
            return;
        }
        lendo = true;
        const auto chegou = [this, eu](Erro e, size_t n) {
            lendo = false;
            if (e || morta) return acabar();
            if (!despedida && !terminar) usar({bloco.data(), n}, eu);
            // While an HTTP request waits for its answer nothing more is read; despedir starts the
            // reading again.
            if (!pedida || despedida) ler(eu);
        };
        if (tls)
            tls->async_read_some(asio::buffer(bloco), chegou);
        else
            soquete.async_read_some(asio::buffer(bloco), chegou);
    }

    void usar(std::string_view bytes, const std::shared_ptr<Ligacao>& eu) {
        if (!ws) {
            // The blank line that ends the head may be split between two reads, so the search goes
            // back three bytes: with 100 bytes stored it starts at 97.
            const size_t desde = cabeca.size() < 3 ? 0 : cabeca.size() - 3;
            cabeca.append(bytes);
            const size_t fim = cabeca.find("\r\n\r\n", desde);
            if (fim == cabeca.npos) {
                if (cabeca.size() > CABECA_MAX) acabar();
                return;
            }
            const std::string resto = cabeca.substr(fim + 4);
            const CabecaHttp c = ler_cabeca(std::string_view(cabeca).substr(0, fim));
            cabeca = {};
            endereco ? entrar(c, eu) : atender(c, eu);
            // A server may speak right after its greeting; a client must wait for it.
            if (!endereco || !ws) return;
            leitor.juntar(resto);
        } else {
            leitor.juntar(bytes);
        }
        quadros(eu);
    }

    // The server's answer to the client's greeting: "HTTP/1.1 101 …", so the code stands where a path would.
    void entrar(const CabecaHttp& c, const std::shared_ptr<Ligacao>& eu) {
        if (c.caminho != "101" || c.campo("sec-websocket-accept") != ws::aceite(chave)) return acabar();
        abrir(c, eu);
    }

    void atender(const CabecaHttp& c, const std::shared_ptr<Ligacao>& eu) {
        const std::string_view chave_dele = c.campo("sec-websocket-key");
        if (!chave_dele.empty() && de_outro_site(c)) {
            // Set before the bytes are queued, because escrever looks at terminar as soon as
            // nothing is left to write.
            terminar = true;
            return por_na_fila(eu,
                               "HTTP/1.1 403 Forbidden\r\nContent-Length: 0\r\nConnection: close\r\n\r\n");
        }
        if (c.caminho.starts_with(regras->caminho_ws) && !chave_dele.empty() &&
            c.diz("upgrade", "websocket")) {
            // Queued before abrir posts ABRIU, so that no frame from the game thread can get ahead
            // of the greeting.
            por_na_fila(eu,
                        "HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
                        "Sec-WebSocket-Accept: " +
                            ws::aceite(chave_dele) + "\r\n\r\n");
            return abrir(c, eu);
        }
        // Keeps the line alive past the deadline for the head: from here vigiar ends it only when
        // written bytes make no progress.
        pedida = true;
        vigiar(eu, PRAZO_SEM_AVANCO);
        caixa->por({.tipo = EventoWeb::HTTP, .id = id, .cabeca = c, .ip = ip, .valor = {}, .ligacao = eu});
    }

    void abrir(const CabecaHttp& c, const std::shared_ptr<Ligacao>& eu) {
        ws = true;
        vigiar(eu, PRAZO_SEM_AVANCO);
        caixa->por({.tipo = EventoWeb::ABRIU, .id = id, .cabeca = c, .ip = ip, .valor = {}, .ligacao = eu});
    }

    // Takes all complete frames out of the reader; the rest of an unfinished one stays there for
    // the next read. A server reports binary frames and broken JSON as a null value, a client
    // skips them. Frames that match de_ninguem are dropped before the JSON is read, neither
    // reported nor counted.
    void quadros(const std::shared_ptr<Ligacao>& eu) {
        ws::Quadro q;
        while (!despedida && !terminar && !morta) {
            const auto r = leitor.ler(q, regras->mensagem_maxima);
            if (r == ws::Leitor::FALTA) return;
            if (r == ws::Leitor::ERRADO || q.codigo == ws::FECHAR) return fechar_quadro(eu);
            if (q.codigo == ws::PING) {
                std::string pong;
                ws::acrescentar_quadro(pong, ws::PONG, q.dados, endereco.has_value());
                por_na_fila(eu, std::move(pong));
            } else if (q.codigo != ws::PONG && !de_ninguem(q)) {
                std::optional<Valor> v;
                if (q.codigo == ws::TEXTO) v = ler_json(q.dados);
                if (!v && endereco) continue;
                // Who sends rubbish to a server is still counted there.
                esperando += q.dados.size() + PESO_DA_MENSAGEM;
                caixa->por({.tipo = EventoWeb::MENSAGEM,
                            .id = id,
                            .cabeca = {},
                            .ip = {},
                            .valor = v ? std::move(*v) : Valor(),
                            .bytes = q.dados.size(),
                            .ligacao = {}});
            }
        }
    }

    bool de_ninguem(const ws::Quadro& q) const {
        return std::ranges::any_of(regras->de_ninguem,
                                   [&](const std::string& comeco) { return q.dados.starts_with(comeco); });
    }

    // Serves both for a broken frame and as the reply to the other end's close frame. With
    // terminar set, quadros stops and later bytes are ignored.
    void fechar_quadro(const std::shared_ptr<Ligacao>& eu) {
        std::string adeus;
        ws::acrescentar_quadro(adeus, ws::FECHAR, ws::codigo_de_fechar(CODIGO_COMUM), endereco.has_value());
        terminar = true;
        por_na_fila(eu, std::move(adeus));
    }

    // --- writing

    void por_na_fila(const std::shared_ptr<Ligacao>& eu, std::string bytes) {
        if (morta || despedida) return;
        // An empty queue takes a message of any size; the limit counts only when something already
        // waits. With a limit of 65536 and 60000 bytes waiting, 6000 more end the line, while
        // 100000 into an empty queue pass.
        if (na_fila > 0 && na_fila + bytes.size() > fila_maxima()) return acabar();
        // Without this a line that was quiet for minutes would look stalled as soon as it had
        // something to write again.
        if (na_fila == 0) avanco = Tempo::now();
        na_fila += bytes.size();
        if (!fila.empty() && fila.back().size() + bytes.size() <= JUNTAR_ATE)
            fila.back() += bytes;
        else if (!bytes.empty())
            fila.push_back(std::move(bytes));
        // Called even for empty bytes: that is how enviar("", true) closes a line with nothing
        // left to send.
        escrever(eu);
    }

    // The small limit holds for a server's WebSocket lines until conhecer is called. HTTP answers
    // and the client's end get the large one.
    size_t fila_maxima() const {
        return ws && !endereco && !conhecida ? regras->fila_de_estranho : regras->fila_maxima;
    }

    // Sends saindo piece by piece, each completed write calling this again. While a write runs
    // saindo must not change, so new bytes gather in fila and become the next saindo together. The
    // file gets its turn once fila is empty, and the goodbye once the file is finished too.
    void escrever(const std::shared_ptr<Ligacao>& eu) {
        if (escrevendo || morta) return;
        if (escrito == saindo.size()) {
            na_fila -= saindo.size();
            escrito = 0;
            saindo.clear();
            if (fila.size() == 1)
                saindo = std::move(fila.front());
            else
                for (const std::string& t : fila) saindo += t;
            fila.clear();
            if (saindo.empty() && arquivo.is_open()) proximo_pedaco();
            if (saindo.empty()) {
                if (terminar) despedir(eu);
                return;
            }
        }
        escrevendo = true;
        const auto pendente = asio::buffer(saindo.data() + escrito, saindo.size() - escrito);
        const auto foi = [this, eu](Erro e, size_t n) {
            escrevendo = false;
            if (e || morta) return acabar();
            escrito += n;
            avanco = Tempo::now();
            escrever(eu);
        };
        if (tls)
            tls->async_write_some(pendente, foi);
        else
            soquete.async_write_some(pendente, foi);
    }

    // Read only when everything before it is sent, so a large file never has more than one piece
    // in memory. A file of 2.5 MiB gives pieces of 1, 1 and 0.5 MiB; the next read yields nothing
    // and closes it.
    void proximo_pedaco() {
        saindo.resize(PEDACO_DE_ARQUIVO);
        arquivo.read(saindo.data(), static_cast<std::streamsize>(saindo.size()));
        saindo.resize(static_cast<size_t>(std::max<std::streamsize>(0, arquivo.gcount())));
        if (saindo.empty()) arquivo.close();
        // escrever subtracts the size of saindo when it is sent, so a piece that did not pass
        // through por_na_fila must be added here.
        na_fila += saindo.size();
    }

    // --- ending

    // Everything is written. What still arrives is read away for a moment: closing over unread bytes would
    // make the system throw away our last words.
    void despedir(const std::shared_ptr<Ligacao>& eu) {
        if (despedida) return;
        despedida = true;
        dizer_fim();
        Erro e;
        soquete.shutdown(tcp::socket::shutdown_send, e);
        vigiar(eu, PRAZO_DO_ADEUS);
        // A paused read would wait for no reason now. If a read is already running, ler returns at
        // once and that one goes on.
        pausa.cancel();
        ler(eu);
    }

    // May be called many times; the first call counts. Closing the socket makes pending operations
    // return with an error, which brings them here again and releases their hold on the line.
    void acabar() {
        if (std::exchange(morta, true)) return;
        Erro e;
        soquete.close(e);
        relogio.cancel();
        pausa.cancel();
        resolvedor.cancel();
        dizer_fim();
    }

    // Both despedir and acabar come through here, so FECHOU is posted once, also for a client that
    // never got through.
    void dizer_fim() {
        if (std::exchange(fim_dito, true)) return;
        caixa->por({.tipo = EventoWeb::FECHOU, .id = id, .cabeca = {}, .ip = {}, .valor = {}, .ligacao = {}});
    }
    bool fim_dito = false;

    // A new deadline replaces the old one, whose wait ends with an error. An open line is checked
    // every 30 s and renewed, so a stalled reader goes between 30 and 60 s after its last
    // progress: if that was 1 s after a check, the next one sees 29 s and the one after it 59.
    void vigiar(const std::shared_ptr<Ligacao>& eu, Tempo::duration prazo) {
        relogio.expires_after(prazo);
        // A weak pointer, so that the clock alone does not keep a line alive that nobody uses.
        relogio.async_wait([this, fraco = std::weak_ptr(eu), prazo](Erro e) {
            const auto eu = fraco.lock();
            if (e || !eu || morta) return;
            const bool parada = na_fila > 0 && Tempo::now() - avanco >= PRAZO_SEM_AVANCO;
            if (despedida || !(ws || pedida) || parada) return acabar();
            vigiar(eu, prazo);
        });
    }
};

Ligacao::Ligacao() = default;
Ligacao::~Ligacao() = default;

void Ligacao::receber(int soquete, bool ipv6, int64_t id, Caixa caixa, RegrasRef regras) {
    const std::shared_ptr<Ligacao> eu(new Ligacao);
    asio::io_context& io = fio_de_rede();
    eu->i_ = std::make_unique<Interna>(io, id, std::move(caixa), std::move(regras));
    // The socket is taken over on the I/O thread, and this task holds the line until its own reads
    // do. The game gets it with the event HTTP or ABRIU.
    asio::post(io, [eu, soquete, ipv6] {
        Interna& i = *eu->i_;
        Erro e;
        i.soquete.assign(ipv6 ? tcp::v6() : tcp::v4(), soquete, e);
        if (e) return i.acabar();
        ajustar(i.soquete);
        const auto ponta = i.soquete.remote_endpoint(e);
        if (e) return i.acabar();
        i.ip = texto_do_ip(ponta);
        i.comecar(eu);
    });
}

std::shared_ptr<Ligacao> Ligacao::chamar(const std::string& endereco, int64_t id, Caixa caixa,
                                         RegrasRef regras) {
    auto para = ler_endereco(endereco, "ws");
    // A bad address gives null and no event. Later failures, such as a machine that cannot be
    // found, are told by FECHOU.
    if (!para) return nullptr;
    const std::shared_ptr<Ligacao> eu(new Ligacao);
    asio::io_context& io = fio_de_rede();
    eu->i_ = std::make_unique<Interna>(io, id, std::move(caixa), std::move(regras));
    eu->i_->endereco = std::move(para);
    asio::post(io, [eu] { eu->i_->comecar(eu); });
    return eu;
}

void Ligacao::enviar(std::string bytes, bool terminar) {
    asio::post(i_->io, [eu = shared_from_this(), bytes = std::move(bytes), terminar]() mutable {
        if (eu->i_->terminar) return;  // nothing comes after a goodbye
        eu->i_->terminar = terminar;
        eu->i_->por_na_fila(eu, std::move(bytes));
    });
}

void Ligacao::enviar(std::vector<Carta> cartas) {
    // Grouped by I/O thread, with the order of the letters kept within each group.
    std::map<asio::io_context*, std::vector<Carta>> por_fio;
    for (Carta& c : cartas) por_fio[&c.para->i_->io].push_back(std::move(c));
    for (auto& [io, deste] : por_fio)
        asio::post(*io, [deste = std::move(deste)]() mutable {
            for (auto& [para, bytes] : deste)
                if (!para->i_->terminar) para->i_->por_na_fila(para, std::move(bytes));
        });
}

void Ligacao::enviar_arquivo(std::string cabeca, std::string arquivo) {
    asio::post(i_->io,
               [eu = shared_from_this(), cabeca = std::move(cabeca), arquivo = std::move(arquivo)]() mutable {
                   // The file must be open and terminar set before the head is queued, since
                   // escrever decides by them what follows it.
                   eu->i_->arquivo.open(arquivo, std::ios::binary);
                   eu->i_->terminar = true;
                   eu->i_->por_na_fila(eu, std::move(cabeca));
               });
}

void Ligacao::conhecer() { i_->conhecida = true; }

// Must mirror what quadros added: 16 messages with 1600 bytes in all give back 1600 + 16 * 512 =
// 9792.
void Ligacao::tratadas(size_t quantas, size_t bytes) { i_->esperando -= bytes + quantas * PESO_DA_MENSAGEM; }
