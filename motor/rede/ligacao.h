// Ligacao is one TCP line that speaks WebSocket, or HTTP for a single question. It lives on an I/O thread:
// there it reads, takes frames apart, reads JSON and writes. The game thread sees finished events and hands
// over bytes. Game code uses PortaWeb and ClienteWeb, not this class.
#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "motor/rede/http.h"
#include "motor/valores/valor.h"

class Ligacao;

struct EventoWeb {
    enum Tipo { HTTP, ABRIU, MENSAGEM, FECHOU };
    Tipo tipo;
    int64_t id;
    CabecaHttp cabeca;                 // HTTP, ABRIU
    std::string ip;                    // HTTP, ABRIU: the other end of the socket
    Valor valor;                       // MENSAGEM: the JSON value of one text frame; null for anything else
    size_t bytes = 0;                  // MENSAGEM: the length of that frame's payload
    std::shared_ptr<Ligacao> ligacao;  // HTTP, ABRIU: to answer through
};

// Where the I/O threads leave events for the game thread. The first one wakes its loop.
class CaixaWeb {
  public:
    explicit CaixaWeb(std::function<void()> acordar) : acordar_(std::move(acordar)) {}
    void por(EventoWeb evento);
    std::vector<EventoWeb> colher();
    // Nobody collects any more.
    void fechar();

  private:
    std::mutex trava_;
    std::function<void()> acordar_;
    std::vector<EventoWeb> eventos_;
};

class Ligacao : public std::enable_shared_from_this<Ligacao> {
  public:
    struct Regras {
        std::string caminho_ws = "/";  // what the path of a WebSocket request must begin with
        std::atomic<size_t> mensagem_maxima{size_t{4} << 20};
        // Bytes that may wait for a slow reader. One single message may be larger.
        size_t fila_maxima = size_t{16} << 20;
        // The same for somebody who has not said who he is.
        size_t fila_de_estranho = size_t{64} << 10;
        // Text frames that begin like one of these are not unpacked: nobody here reads them.
        std::vector<std::string> de_ninguem;
    };
    using Caixa = std::shared_ptr<CaixaWeb>;
    using RegrasRef = std::shared_ptr<const Regras>;

    // The server's end of an accepted socket.
    static void receber(int soquete, bool ipv6, int64_t id, Caixa caixa, RegrasRef regras);
    // The client's end: connects to "ws://machine:port/path" or "wss://…". Null for another kind of address.
    static std::shared_ptr<Ligacao> chamar(const std::string& endereco, int64_t id, Caixa caixa,
                                           RegrasRef regras);
    ~Ligacao();

    // From any thread. Bytes go out as they are; `terminar` closes after the last of them.
    void enviar(std::string bytes, bool terminar = false);
    // What many lines are told at the same time: each I/O thread is woken once.
    struct Carta {
        std::shared_ptr<Ligacao> para;
        std::string bytes;
    };
    static void enviar(std::vector<Carta> cartas);
    // Sends a file in pieces, as fast as the other side takes them, and closes.
    void enviar_arquivo(std::string cabeca, std::string arquivo);
    // The other end is no stranger any more.
    void conhecer();
    // So many messages, with so many bytes in all, were dealt with. While too many wait, nothing more is
    // read.
    void tratadas(size_t quantas, size_t bytes);

  private:
    struct Interna;
    Ligacao();
    std::unique_ptr<Interna> i_;
};
