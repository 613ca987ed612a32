/*
 * Binds a socket to port 0, which makes the system choose a free port, and holds it open without
 * listening until the object is destroyed.
 */
#include "motor/rede/porta_guardada.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

PortaGuardada::PortaGuardada() : soquete_(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    sockaddr_in onde{};
    socklen_t tamanho = sizeof onde;
    onde.sin_family = AF_INET;
    // The server may share it, as long as this socket does not listen.
    const int sim = 1;
    // SO_REUSEADDR must be set before bind; numero_ stays 0 if a step fails.
    if (setsockopt(soquete_, SOL_SOCKET, SO_REUSEADDR, &sim, sizeof sim) == 0 &&
        bind(soquete_, reinterpret_cast<sockaddr*>(&onde), sizeof onde) == 0 &&
        getsockname(soquete_, reinterpret_cast<sockaddr*>(&onde), &tamanho) == 0)
        numero_ = ntohs(onde.sin_port);
}

PortaGuardada::~PortaGuardada() {
    if (soquete_ >= 0) close(soquete_);
}
