// PortaWeb is a listening port that speaks HTTP and WebSocket: the game port and the administration port.
//
// Sockets, frames and JSON are the business of I/O threads. The functions below are called on the game
// thread, once a frame, in the order in which things happened; all that one frame sends to one player leaves
// in one write. Who reads too slowly is closed and never holds the others up. Who keeps the game thread busy
// for longer than his share has to wait for it: his messages are dealt with in the time that others leave.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "motor/rede/ligacao.h"
#include "motor/tempo/cota.h"
#include "motor/tempo/vida.h"

class PortaWeb {
  public:
    // Lines are numbered from 1 in the order in which they came; a number is never used again.
    std::function<void(int64_t id, const CabecaHttp&, const std::string& ip)> ao_pedir;  // answer it once
    std::function<void(int64_t id, const CabecaHttp&, const std::string& ip)> ao_abrir;  // now a WebSocket
    std::function<void(int64_t id, Valor mensagem, size_t bytes)> ao_receber;
    std::function<void(int64_t id)> ao_fechar;  // a WebSocket that was open has gone

    // WebSocket requests are taken on paths that begin so; everything else is `ao_pedir`.
    explicit PortaWeb(std::string caminho_ws = "/");
    ~PortaWeb();
    PortaWeb(const PortaWeb&) = delete;

    // Port 0 takes any free one. False when it cannot be opened.
    bool abrir(int porta);
    int porta() const { return porta_; }
    void fechar_entrada();  // nobody new comes in; who is there stays
    void limitar_mensagem(size_t bytes) { regras_->mensagem_maxima = bytes; }

    void enviar(int64_t id, std::string_view texto);
    struct Recado {
        int64_t id = 0;
        std::string_view texto;
    };
    void enviar(const std::vector<Recado>& recados);  // each to another line: written side by side
    // Somebody who has signed in: more may wait for him than for a stranger.
    void conhecer(int64_t id);
    // After all that was sent before. `ao_fechar` is not called for it.
    void fechar(int64_t id, int codigo);

    void responder(int64_t id, std::string resposta);  // head and body, then closes
    void responder_arquivo(int64_t id, std::string cabeca, std::string arquivo);

  private:
    struct Linha {
        std::shared_ptr<Ligacao> ligacao;
        std::string saida;  // what this frame sends
        bool ws = false;
        Cota tempo;                      // of the game thread, in milliseconds
        std::deque<EventoWeb> espera;    // until there is time for them
        size_t tratadas = 0, bytes = 0;  // messages of which the line's own thread has not heard yet
    };
    struct Escuta;
    void colher();
    void tratar(EventoWeb& e, Linha* linha);  // null: that line is not known
    void receber(EventoWeb& e, Linha& linha);
    Linha* achar(int64_t id);
    void escoar();
    void entregar();

    Vida vida_;
    int porta_ = 0;
    std::shared_ptr<Ligacao::Regras> regras_;
    std::shared_ptr<CaixaWeb> caixa_;
    std::shared_ptr<Escuta> escuta_;
    std::unordered_map<int64_t, Linha> linhas_;
    uint64_t idas_ = 0;   // lines that have gone: where none has, a `Linha` stays in its place
    Monotonico relogio_;  // when the last message was done with
    std::vector<int64_t> com_saida_;
    std::deque<int64_t> em_espera_;  // lines with messages that wait, the next one first
    Cota folga_;                     // time for all of them together, in milliseconds
};
