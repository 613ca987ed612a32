// The WebSocket wire (RFC 6455) as the game speaks it, on both ports and on both sides: frames in, frames
// out.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace ws {

enum Codigo : uint8_t { CONTINUA = 0, TEXTO = 1, FECHAR = 8, PING = 9, PONG = 10 };

struct Quadro {
    uint8_t codigo = 0;
    std::string dados;
};

// Takes the messages out of a stream of bytes. A browser sends a long one in several frames: they are joined.
class Leitor {
  public:
    enum Resultado { FALTA, PRONTO, ERRADO };

    void juntar(std::string_view bytes) { bytes_.append(bytes); }
    // ERRADO as soon as a message announces more than `maximo` bytes, before they arrive. A ping and its like
    // are short and whole: what comes back for them must not pile up.
    Resultado ler(Quadro& quadro, size_t maximo);

  private:
    Resultado ler_um(Quadro& quadro, size_t maximo, bool& ultimo);

    std::string bytes_;
    size_t lido_ = 0;
    Quadro partes_;  // of a message whose last frame has not come yet
};

// Frames of a client are masked, those of a server never.
void acrescentar_quadro(std::string& saida, Codigo codigo, std::string_view dados, bool mascarado = false);
// The payload of a close frame.
std::string codigo_de_fechar(int codigo);
// What a server answers to the client's key.
std::string aceite(std::string_view chave);

}  // namespace ws
