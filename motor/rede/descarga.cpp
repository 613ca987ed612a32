/*
 * Fetches one file over HTTP or HTTPS in a coroutine on an I/O thread, while the game thread only
 * reads atomics and, at the end, the content. `baixar` connects, `conversar` asks and reads the
 * answer, and every piece of the body passes through `guardar`. Failures are thrown and arrive in
 * `terminar`, which settles the result. A timer or the destructor ends the transfer early through
 * `desistir`.
 */
#include "motor/rede/descarga.h"

#include <algorithm>
#include <asio/awaitable.hpp>
#include <asio/co_spawn.hpp>
#include <asio/connect.hpp>
#include <asio/detached.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/post.hpp>
#include <asio/redirect_error.hpp>
#include <asio/ssl.hpp>
#include <asio/steady_timer.hpp>
#include <asio/use_awaitable.hpp>
#include <asio/write.hpp>
#include <atomic>
#include <charconv>
#include <filesystem>
#include <fstream>
#include <stdexcept>

#include "motor/rede/fios.h"
#include "motor/rede/http.h"

using asio::use_awaitable;
using asio::ip::tcp;

namespace {

constexpr size_t CABECA_MAX = 16384, PEDACO = 1 << 16;
// A line over which nothing has come for so long is dead: nobody should look at a bar that stands still.
constexpr std::chrono::seconds SEM_AVANCO(60);
constexpr const char* FIM_DA_LINHA = "\r\n";

// Reads the digits at the start and ignores what follows them: "1a;x" in base 16 gives 26. No
// digit at all, or a number beyond 64 bits, throws.
uint64_t numero(std::string_view texto, int base) {
    uint64_t n = 0;
    const auto [fim, erro] = std::from_chars(texto.data(), texto.data() + texto.size(), n, base);
    if (erro != std::errc() || fim == texto.data()) throw std::runtime_error("tamanho inválido");
    return n;
}

}  // namespace

// What the game thread looks at, and what the I/O thread works with. Whatever goes wrong there is thrown and
// ends the transfer.
struct Descarga::Andamento : std::enable_shared_from_this<Andamento> {
    Andamento(asio::io_context& io_, Pedido p)
        : io(io_), pedido(std::move(p)), soquete(io), resolvedor(io), relogio(io) {}

    asio::io_context& io;
    const Pedido pedido;
    // Written on the I/O thread and read by the game. `conteudo` has no such protection, so it may
    // be read only after `acabou`.
    std::atomic<uint64_t> baixados{0}, total{0};
    std::atomic<bool> acabou{false}, certo{false};
    std::string conteudo;

    tcp::socket soquete;
    tcp::resolver resolvedor;
    asio::steady_timer relogio;
    std::ofstream arquivo;
    bool desistiu = false;

    // Runs on the I/O thread. Closing the socket makes a pending read or write return with an
    // error, which unwinds the coroutine into `terminar`. With a file open, `acabou` waits for
    // `terminar`, which first closes and deletes it.
    void desistir() {
        desistiu = true;
        asio::error_code ignorado;
        soquete.close(ignorado);
        resolvedor.cancel();
        relogio.cancel();
        // Looking a machine up cannot be broken off: nobody has to wait for that.
        if (!arquivo.is_open()) acabou = true;
    }

    // Setting a new expiry cancels the wait before it, whose handler then gets an error and does
    // nothing. So each call replaces the deadline. The handler holds a share of the object, which
    // keeps it alive until the timer ends.
    void vigiar(std::chrono::steady_clock::duration prazo) {
        relogio.expires_after(prazo);
        relogio.async_wait([eu = shared_from_this()](asio::error_code e) {
            if (!e) eu->desistir();
        });
    }

    // Counts before it stores: with `maximo` 100 and 90 bytes there, 20 more make 110 and throw,
    // and none of the 20 is kept. A `maximo` of 0 therefore admits only an empty body.
    void guardar(std::string_view bytes) {
        baixados += bytes.size();
        if (baixados > pedido.maximo) throw std::runtime_error("maior do que pode ser");
        if (pedido.arquivo.empty())
            conteudo.append(bytes);
        else if (!arquivo.write(bytes.data(), static_cast<std::streamsize>(bytes.size())))
            throw std::runtime_error("não gravou");
    }

    asio::awaitable<void> baixar() {
        const auto endereco = ler_endereco(pedido.endereco, "http");
        if (!endereco) throw std::runtime_error("endereço inválido");
        // A given time is set once and covers everything: 12 becomes 12000 ms. Without one, `ler`
        // winds the clock up again after each read.
        vigiar(pedido.prazo_s > 0 ? std::chrono::milliseconds(static_cast<int64_t>(pedido.prazo_s * 1000))
                                  : SEM_AVANCO);
        const auto pontas =
            co_await resolvedor.async_resolve(endereco->maquina, endereco->porta, use_awaitable);
        co_await asio::async_connect(soquete, pontas, use_awaitable);
        if (!endereco->tls) {
            co_await conversar(soquete, *endereco);
            co_return;
        }
        asio::ssl::context chaves(asio::ssl::context::tls_client);
        // Borrows `soquete` instead of owning one, so that `desistir` breaks off an encrypted
        // transfer by closing the same socket.
        asio::ssl::stream<tcp::socket&> tls(soquete, chaves);
        exigir_certificado(tls.native_handle(), endereco->maquina);
        co_await tls.async_handshake(asio::ssl::stream_base::client, use_awaitable);
        co_await conversar(tls, *endereco);
    }

    // Reads on into `chegou`; false at the end of the line.
    template <class Linha>
    asio::awaitable<bool> ler(Linha& linha, std::string& chegou) {
        std::string pedaco(PEDACO, '\0');
        asio::error_code erro;
        const size_t n =
            co_await linha.async_read_some(asio::buffer(pedaco), asio::redirect_error(use_awaitable, erro));
        // `desistiu` is asked too, since a read may have succeeded just before the transfer was
        // given up.
        if (desistiu || (erro && erro != asio::error::eof)) throw std::runtime_error("linha interrompida");
        if (pedido.prazo_s <= 0) vigiar(SEM_AVANCO);
        chegou.append(pedaco, 0, n);
        co_return !erro;
    }

    // The text up to a mark, which goes with it.
    template <class Linha>
    asio::awaitable<std::string> ler_ate(Linha& linha, std::string& chegou, std::string_view marca) {
        // What came behind the mark stays in `chegou` for the next reader. The bound leaves room
        // for one full read on top of `CABECA_MAX`, because a single read may bring the head and
        // much of the body.
        size_t fim;
        while ((fim = chegou.find(marca)) == chegou.npos) {
            const bool ha_mais = co_await ler(linha, chegou);
            if (!ha_mais || chegou.size() > CABECA_MAX + PEDACO) throw std::runtime_error("resposta cortada");
        }
        std::string texto = chegou.substr(0, fim);
        chegou.erase(0, fim + marca.size());
        co_return texto;
    }

    template <class Linha>
    asio::awaitable<void> ler_bytes(Linha& linha, std::string& chegou, uint64_t quantos) {
        // Uses up `chegou` before it reads: of 10 wanted bytes with 4 there, it stores 4 and reads
        // for the other 6. Anything beyond them stays for the caller.
        while (quantos > 0) {
            const size_t agora = static_cast<size_t>(std::min<uint64_t>(quantos, chegou.size()));
            guardar(std::string_view(chegou).substr(0, agora));
            chegou.erase(0, agora);
            quantos -= agora;
            // Without this it would wait for bytes that belong to nobody, or to the next piece.
            if (quantos == 0) break;
            const bool ha_mais = co_await ler(linha, chegou);
            if (!ha_mais) throw std::runtime_error("resposta cortada");
        }
    }

    template <class Linha>
    asio::awaitable<void> conversar(Linha& linha, const EnderecoWeb& endereco) {
        const std::string pergunta = "GET " + endereco.caminho +
                                     " HTTP/1.1\r\nHost: " + endereco.anfitriao() +
                                     "\r\nCache-Control: no-cache\r\nConnection: close\r\n\r\n";
        co_await asio::async_write(linha, asio::buffer(pergunta), use_awaitable);
        std::string chegou;
        const std::string texto = co_await ler_ate(linha, chegou, "\r\n\r\n");
        const CabecaHttp cabeca = ler_cabeca(texto);
        // In an answer the second word of the first line is the status, and `ler_cabeca` puts it
        // into `caminho`.
        if (cabeca.caminho != "200") throw std::runtime_error("resposta " + cabeca.caminho);
        // Opened only after a 200, so a refused request leaves an older file of that name
        // untouched.
        if (!pedido.arquivo.empty()) arquivo.open(pedido.arquivo, std::ios::binary | std::ios::trunc);

        if (cabeca.diz("transfer-encoding", "chunked")) {
            for (;;) {
                // Each piece is a hexadecimal length on a line, that many bytes, and a line end:
                // "1a" announces 26 bytes. Length 0 ends the body.
                const std::string linha_do_pedaco = co_await ler_ate(linha, chegou, FIM_DA_LINHA);
                const uint64_t tamanho = numero(linha_do_pedaco, 16);
                if (tamanho == 0) break;
                co_await ler_bytes(linha, chegou, tamanho);
                co_await ler_ate(linha, chegou, FIM_DA_LINHA);
            }
        } else if (const std::string_view tamanho = cabeca.campo("content-length"); !tamanho.empty()) {
            total = numero(tamanho, 10);
            co_await ler_bytes(linha, chegou, total);
        } else {
            // With no length announced, the end of the line is the end of the body.
            bool ha_mais = true;
            while (ha_mais) {
                guardar(std::exchange(chegou, {}));
                ha_mais = co_await ler(linha, chegou);
            }
            guardar(chegou);
        }
    }

    void terminar(std::exception_ptr erro) {
        bool tudo = !erro && !desistiu;
        if (arquivo.is_open()) {
            // Closing writes out what is still buffered, so a full disk may show only now; hence
            // the stream is asked afterwards.
            arquivo.close();
            tudo = tudo && arquivo;
            std::error_code ignorado;
            if (!tudo) std::filesystem::remove(pedido.arquivo, ignorado);
        }
        // `certo` before `acabou`: whoever sees the end must find the result already there.
        certo = tudo;
        acabou = true;
        // Stops the timer, whose handler would otherwise hold the object until the deadline.
        // `tudo` was worked out earlier, as this sets `desistiu`.
        desistir();
    }
};

Descarga::Descarga(Pedido pedido) : a_(std::make_shared<Andamento>(fio_de_rede(), std::move(pedido))) {
    // The coroutine uses a bare pointer; the share in the completion handler keeps the object
    // alive until it has ended, even when the Descarga goes first.
    asio::co_spawn(
        a_->io, [a = a_.get()] { return a->baixar(); },
        [a = a_](std::exception_ptr erro) { a->terminar(erro); });
}

Descarga::~Descarga() {
    // Posted, so that the socket and timer are touched only on their own thread. The game does not
    // wait for it.
    asio::post(a_->io, [a = a_] { a->desistir(); });
}

bool Descarga::acabou() const { return a_->acabou; }
uint64_t Descarga::baixados() const { return a_->baixados; }
uint64_t Descarga::total() const { return a_->total; }
bool Descarga::certo() const { return a_->acabou && a_->certo; }
const std::string& Descarga::conteudo() const { return a_->conteudo; }
