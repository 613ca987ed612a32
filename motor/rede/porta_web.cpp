/*
 * Accepts connections on an I/O thread and deals with their events on the game thread. Escuta
 * hands each socket to a Ligacao, whose events come through the box to colher; tratar then calls
 * the game's handlers. A line that has used up its share of time has its events put aside, and
 * escoar works them off in turns. What the game sends is gathered per line and handed over by
 * entregar at the end of the frame. Handlers may close lines, so a line must be looked up again
 * after one has run.
 */
#include "motor/rede/porta_web.h"

#include <sys/resource.h>

#include <algorithm>
#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/ip/v6_only.hpp>
#include <asio/post.hpp>
#include <asio/steady_timer.hpp>

#include "motor/rede/fios.h"
#include "motor/rede/quadro_ws.h"
#include "motor/tempo/laco.h"

using asio::ip::tcp;
using Erro = asio::error_code;

namespace {

constexpr auto PAUSA_SEM_VAGA = std::chrono::milliseconds(100);

// Milliseconds of the game thread. An honest player needs less than one a second; to enter the world takes
// some tens at once.
constexpr Cota::Regra DE_UMA_LINHA{.por_segundo = 20, .maximo = 60};
constexpr Cota::Regra DE_QUEM_ESPERA{.por_segundo = 250, .maximo = 8};

// To tell another thread of each message would cost more than many a message does.
constexpr size_t CONTAR_CADA = 16, CONTAR_DESDE = 1 << 14;

// Each player is an open file; the usual first limit is 1024.
void pedir_mais_arquivos() {
    // Raises the soft limit to the hard one, which needs no special rights. If it fails, the old
    // limit stays.
    rlimit l{};
    if (getrlimit(RLIMIT_NOFILE, &l) != 0 || l.rlim_cur >= l.rlim_max) return;
    l.rlim_cur = l.rlim_max;
    setrlimit(RLIMIT_NOFILE, &l);
}

}  // namespace

// Shared, because a pending accept holds it and may outlive PortaWeb. Ids count from 1, which
// leaves 0 free to mean no line.
struct PortaWeb::Escuta : std::enable_shared_from_this<PortaWeb::Escuta> {
    Escuta(asio::io_context& io_, std::shared_ptr<CaixaWeb> c, std::shared_ptr<const Ligacao::Regras> r)
        : io(io_), porta(io), pausa(io), caixa(std::move(c)), regras(std::move(r)) {}

    asio::io_context& io;
    tcp::acceptor porta;
    asio::steady_timer pausa;
    std::shared_ptr<CaixaWeb> caixa;
    std::shared_ptr<const Ligacao::Regras> regras;
    int64_t ultimo = 0;

    bool abrir(const tcp::endpoint& onde) {
        // tanto_faz takes the error of the closing, so that e still tells why opening failed.
        Erro e, tanto_faz;
        porta.open(onde.protocol(), e);
        if (e) return false;
        porta.set_option(tcp::acceptor::reuse_address(true), e);
        if (onde.address().is_v6()) porta.set_option(asio::ip::v6_only(false), e);
        porta.bind(onde, e);
        if (!e) porta.listen(tcp::acceptor::max_listen_connections, e);
        if (e) porta.close(tanto_faz);
        return !e;
    }

    void aceitar() {
        porta.async_accept([eu = shared_from_this(), this](Erro e, tcp::socket soquete) {
            // Closed by fechar_entrada: returning without a new accept drops the last hold on this
            // object.
            if (!porta.is_open()) return;
            if (e) {
                // Out of files: those who wait stay in the system's queue for a moment.
                pausa.expires_after(PAUSA_SEM_VAGA);
                pausa.async_wait([eu, this](Erro e) {
                    if (!e) aceitar();
                });
                return;
            }
            // Asked before release, after which the socket object no longer has the connection.
            // The bare number lets Ligacao attach it to its own I/O thread.
            const bool ipv6 = soquete.local_endpoint(e).protocol() == tcp::v6();
            const int numero = soquete.release(e);
            if (!e) Ligacao::receber(numero, ipv6, ++ultimo, caixa, regras);
            aceitar();
        });
    }
};

PortaWeb::PortaWeb(std::string caminho_ws) : regras_(std::make_shared<Ligacao::Regras>()) {
    regras_->caminho_ws = std::move(caminho_ws);
    Laco& l = laco();
    // Called on an I/O thread, under the lock of the box, so it only posts. Whether this object
    // still lives is checked on the game thread, when the task runs.
    caixa_ = std::make_shared<CaixaWeb>([this, &l, viva = vida_.elo()] {
        l.postar([this, viva] {
            if (!viva.expired()) colher();
        });
    });
    l.ao_fim_do_quadro(vida_, [this] { entregar(); });
}

PortaWeb::~PortaWeb() {
    // First of all, so that no I/O thread can wake an object that is going away. Then each line
    // sends what is stored and closes.
    caixa_->fechar();
    for (auto& [id, linha] : linhas_) linha.ligacao->enviar(std::move(linha.saida), true);
    fechar_entrada();
}

void PortaWeb::fechar_entrada() {
    if (!escuta_) return;
    // The acceptor is in use on its I/O thread and must be closed there; the captured pointer
    // keeps it alive until then.
    asio::post(escuta_->io, [e = escuta_] {
        Erro erro;
        e->porta.close(erro);
        e->pausa.cancel();
    });
}

bool PortaWeb::abrir(int porta) {
    if (porta < 0 || porta > 65535 || escuta_) return false;
    pedir_mais_arquivos();
    auto escuta = std::make_shared<Escuta>(fio_de_rede(), caixa_, regras_);
    const auto numero = static_cast<asio::ip::port_type>(porta);
    // One socket for both families; a machine without IPv6 gets the old one only.
    if (!escuta->abrir({tcp::v6(), numero}) && !escuta->abrir({tcp::v4(), numero})) return false;
    Erro e;
    // Port 0 lets the system choose, so the real number is read back.
    porta_ = escuta->porta.local_endpoint(e).port();
    escuta_ = escuta;
    asio::post(escuta->io, [escuta] { escuta->aceitar(); });
    return true;
}

PortaWeb::Linha* PortaWeb::achar(int64_t id) {
    const auto it = linhas_.find(id);
    return it == linhas_.end() ? nullptr : &it->second;
}

// Once a line has something waiting, its later events wait too, even FECHOU, or they would
// overtake its messages. An id enters em_espera_ with the first event put aside, so it stands
// there once.
void PortaWeb::colher() {
    const Monotonico agora = relogio_ = laco().agora();
    for (EventoWeb& e : caixa_->colher()) {
        Linha* de = achar(e.id);
        const bool atrasa = de && (!de->espera.empty() ||
                                   (e.tipo == EventoWeb::MENSAGEM && !de->tempo.pode(agora, DE_UMA_LINHA)));
        if (!atrasa) {
            tratar(e, de);
            continue;
        }
        if (de->espera.empty()) em_espera_.push_back(e.id);
        de->espera.push_back(std::move(e));
    }
}

// Takes turns among those who wait, one message each.
void PortaWeb::escoar() {
    while (!em_espera_.empty() && folga_.pode(laco().agora(), DE_QUEM_ESPERA)) {
        const int64_t id = em_espera_.front();
        em_espera_.pop_front();
        Linha* de = achar(id);
        // The game closed this line while it waited; its events went with it.
        if (!de) continue;
        EventoWeb e = std::move(de->espera.front());
        de->espera.pop_front();
        const Monotonico antes = relogio_ = laco().agora();
        tratar(e, de);
        folga_.gastar(static_cast<double>(laco().agora() - antes));
        de = achar(id);
        // Back to the end of the queue: with three messages from A and one from B the order is A,
        // B, A, A.
        if (de && !de->espera.empty()) em_espera_.push_back(id);
    }
}

void PortaWeb::tratar(EventoWeb& e, Linha* linha) {
    if (e.tipo == EventoWeb::MENSAGEM) {
        // Messages of a line that the game has already closed are dropped.
        if (linha) receber(e, *linha);
        return;
    }
    switch (e.tipo) {
        case EventoWeb::HTTP:
            // Stored before the handler runs, because responder looks the line up by its id.
            linhas_[e.id].ligacao = std::move(e.ligacao);
            if (ao_pedir)
                ao_pedir(e.id, e.cabeca, e.ip);
            else
                responder(e.id, "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\nConnection: close\r\n\r\n");
            break;
        case EventoWeb::ABRIU: {
            Linha& nova = linhas_[e.id];
            nova.ligacao = std::move(e.ligacao);
            nova.ws = true;
            nova.tempo = Cota(DE_UMA_LINHA.maximo, laco().agora());
            if (ao_abrir) ao_abrir(e.id, e.cabeca, e.ip);
            break;
        }
        case EventoWeb::MENSAGEM:
            break;
        case EventoWeb::FECHOU: {
            if (!linha) break;
            const bool ws = linha->ws;
            // Removed before ao_fechar, so anything sent to this id from there goes nowhere. Lines
            // the game closed itself are already gone and get no ao_fechar.
            linhas_.erase(e.id), ++idas_;
            if (ws && ao_fechar) ao_fechar(e.id);
            break;
        }
    }
    relogio_ = laco().agora();  // nobody else pays for that
}

void PortaWeb::receber(EventoWeb& e, Linha& linha) {
    // idas_ grows with each removal. Only if it changed during the handler can linha be gone, so
    // the lookup is spared in the usual case.
    const uint64_t idas = idas_;
    if (ao_receber) ao_receber(e.id, std::move(e.valor), e.bytes);
    const Monotonico antes = std::exchange(relogio_, laco().agora());
    if (idas != idas_ && !linhas_.contains(e.id)) return;  // it has gone meanwhile
    linha.tempo.gastar(static_cast<double>(relogio_ - antes));
    linha.bytes += e.bytes;
    // Three messages of 6000 bytes reach 16384 and are reported with the third. At most 15
    // messages and 16383 bytes stay unreported, a weight of 24063, too little to hold up the
    // reading.
    if (++linha.tratadas >= CONTAR_CADA || linha.bytes >= CONTAR_DESDE)
        linha.ligacao->tratadas(std::exchange(linha.tratadas, 0), std::exchange(linha.bytes, 0));
}

void PortaWeb::enviar(int64_t id, std::string_view texto) {
    const auto it = linhas_.find(id);
    if (it == linhas_.end() || !it->second.ws) return;
    // An id is noted when its line gets the first bytes of the frame, so com_saida_ names it once.
    if (it->second.saida.empty()) com_saida_.push_back(id);
    ws::acrescentar_quadro(it->second.saida, ws::TEXTO, texto);
}

// Each call writes just its own place in primeiros and the saida of its line, so the calls can run
// side by side as long as no id stands twice in recados. com_saida_ is shared and is filled
// afterwards.
void PortaWeb::enviar(const std::vector<Recado>& recados) {
    std::vector<int64_t> primeiros(recados.size());  // lines for which this frame had nothing yet
    laco().lado_a_lado(recados.size(), [&](size_t i) {
        const auto it = linhas_.find(recados[i].id);
        if (it == linhas_.end() || !it->second.ws) return;
        if (it->second.saida.empty()) primeiros[i] = recados[i].id;
        ws::acrescentar_quadro(it->second.saida, ws::TEXTO, recados[i].texto);
    });
    std::ranges::copy_if(primeiros, std::back_inserter(com_saida_), [](int64_t id) { return id != 0; });
}

void PortaWeb::conhecer(int64_t id) {
    const auto it = linhas_.find(id);
    if (it != linhas_.end()) it->second.ligacao->conhecer();
}

void PortaWeb::entregar() {
    std::vector<Ligacao::Carta> cartas;
    cartas.reserve(com_saida_.size());
    // Lines closed since then are skipped; fechar has already sent their bytes. Emptying saida
    // lets the next enviar note the line again.
    for (const int64_t id : com_saida_)
        if (const auto it = linhas_.find(id); it != linhas_.end())
            cartas.push_back({it->second.ligacao, std::exchange(it->second.saida, {})});
    com_saida_.clear();
    if (!cartas.empty()) Ligacao::enviar(std::move(cartas));
    escoar();  // what comes of that leaves next time, when it is stored
}

// Takes the line out first, then sends what was stored, with the close frame as its last bytes. An
// unknown id does nothing.
void PortaWeb::fechar(int64_t id, int codigo) {
    const auto no = linhas_.extract(id);
    ++idas_;
    if (!no) return;
    std::string& saida = no.mapped().saida;
    if (no.mapped().ws) ws::acrescentar_quadro(saida, ws::FECHAR, ws::codigo_de_fechar(codigo));
    no.mapped().ligacao->enviar(std::move(saida), true);
}

void PortaWeb::responder(int64_t id, std::string resposta) {
    const auto no = linhas_.extract(id);
    ++idas_;
    if (no) no.mapped().ligacao->enviar(std::move(resposta), true);
}

void PortaWeb::responder_arquivo(int64_t id, std::string cabeca, std::string arquivo) {
    const auto no = linhas_.extract(id);
    ++idas_;
    if (no) no.mapped().ligacao->enviar_arquivo(std::move(cabeca), std::move(arquivo));
}
