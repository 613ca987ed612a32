/*
 * Hands bytes on between players and a server on this machine, unread and in order, each piece
 * after a delay. The constructor opens a listening port and starts one thread, which does all the
 * rest in `servir`: it accepts players, opens a connection to the server for each, and lets every
 * `Passagem` move its bytes in both directions. Sockets are closed by that loop, when a side hangs
 * up or when a stop is asked for.
 */
#include "ferramentas/galeria/linha_lenta.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <cstdlib>
#include <deque>
#include <list>
#include <stdexcept>
#include <vector>

namespace {

// The longest sleep of the loop. Pieces fall due without any socket waking it, so this bounds how
// much later than planned they leave an idle line.
constexpr int OLHAR_MS = 1;

sockaddr_in aqui(int porta) {
    sockaddr_in a{};
    a.sin_family = AF_INET;
    a.sin_port = htons(static_cast<uint16_t>(porta));
    a.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    return a;
}
const sockaddr* crua(const sockaddr_in& a) { return reinterpret_cast<const sockaddr*>(&a); }

// End 0 is the player, end 1 the server; `1 - de` is the other one.
struct Passagem {
    struct Trecho {
        Monotonico quando;
        std::vector<char> bytes;
    };
    std::array<int, 2> pontas;
    std::array<std::deque<Trecho>, 2> a_caminho;  // from that end to the other

    // False once one end has hung up and all that it said is delivered.
    bool mover(int de, int ms, Monotonico agora) {
        std::array<char, 1 << 16> bytes{};
        const ssize_t n = recv(pontas[de], bytes.data(), bytes.size(), MSG_DONTWAIT);
        // Zero means the end has hung up; a negative count, mostly that nothing is there yet,
        // leaves the passage alive.
        if (n > 0) a_caminho[de].push_back({agora + ms, {bytes.data(), bytes.data() + n}});
        while (!a_caminho[de].empty() && a_caminho[de].front().quando <= agora) {
            const auto& b = a_caminho[de].front().bytes;
            for (size_t dito = 0; dito < b.size();) {
                // May take only part of the piece, hence the loop. Without `MSG_NOSIGNAL` a closed
                // peer would raise SIGPIPE and end the program.
                const ssize_t foi = send(pontas[1 - de], b.data() + dito, b.size() - dito, MSG_NOSIGNAL);
                if (foi <= 0) return false;
                dito += static_cast<size_t>(foi);
            }
            a_caminho[de].pop_front();
        }
        return n != 0 || !a_caminho[de].empty();
    }
};

}  // namespace

LinhaLenta::LinhaLenta(const std::string& servidor, int ms, Relogio relogio) : ms_(ms), relogio_(relogio) {
    servidor_ = std::atoi(servidor.substr(servidor.rfind(':') + 1).c_str());
    ouvinte_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    // Port 0 lets the system pick a free one, which `getsockname` then tells.
    sockaddr_in a = aqui(0);
    socklen_t n = sizeof a;
    if (bind(ouvinte_, crua(a), sizeof a) != 0 || listen(ouvinte_, 16) != 0 ||
        getsockname(ouvinte_, reinterpret_cast<sockaddr*>(&a), &n) != 0)
        throw std::runtime_error("no port for the slow line");
    porta_ = ntohs(a.sin_port);
    // Last, because the thread reads the fields set above.
    fio_ = std::jthread([this](const std::stop_token& fim) { servir(fim); });
}

void LinhaLenta::servir(const std::stop_token& fim) const {
    std::list<Passagem> todas;
    while (!fim.stop_requested()) {
        std::vector<pollfd> quem{{ouvinte_, POLLIN, 0}};
        for (const Passagem& p : todas)
            for (const int ponta : p.pontas) quem.push_back({ponta, POLLIN, 0});
        poll(quem.data(), quem.size(), OLHAR_MS);
        if (quem[0].revents & POLLIN) {
            const int jogador = accept(ouvinte_, nullptr, nullptr);
            const int casa = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
            const sockaddr_in a = aqui(servidor_);
            const int ja = 1;
            // Otherwise TCP could hold small pieces back and add a delay of its own.
            for (const int ponta : {jogador, casa})
                setsockopt(ponta, IPPROTO_TCP, TCP_NODELAY, &ja, sizeof ja);
            if (connect(casa, crua(a), sizeof a) == 0)
                todas.push_back({{jogador, casa}, {}});
            else
                close(jogador), close(casa);
        }
        std::erase_if(todas, [this](Passagem& p) {
            // `ms_` is there and back, so each way gets half: 150 becomes 75.
            if (p.mover(0, ms_ / 2, relogio_()) && p.mover(1, ms_ / 2, relogio_())) return false;
            for (const int ponta : p.pontas) close(ponta);
            return true;
        });
    }
    for (const Passagem& p : todas)
        for (const int ponta : p.pontas) close(ponta);
    close(ouvinte_);
}
