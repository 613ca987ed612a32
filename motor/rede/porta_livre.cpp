/*
 * Binds a socket to port 0 so that the system chooses, reads the number back and closes the
 * socket, after which the port is free for others.
 */
#include "motor/rede/porta_livre.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

int porta_livre() {
    const int s = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in onde{};
    socklen_t tamanho = sizeof onde;
    onde.sin_family = AF_INET;
    const bool achou = s >= 0 && bind(s, reinterpret_cast<sockaddr*>(&onde), sizeof onde) == 0 &&
                       getsockname(s, reinterpret_cast<sockaddr*>(&onde), &tamanho) == 0;
    if (s >= 0) close(s);
    return achou ? ntohs(onde.sin_port) : 0;
}
