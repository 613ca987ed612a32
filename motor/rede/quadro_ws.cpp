/*
 * Cuts WebSocket frames out of a stream of bytes and builds frames for the other direction. What
 * has arrived stays in one string with a read offset; `ler` takes single frames from it through
 * `ler_um` and joins fragments in `partes_` until the last one is there. One call gives at most
 * one message, so it has to be called again until it says FALTA.
 */
#include "motor/rede/quadro_ws.h"

#include <utility>

#include "motor/arquivos/resumo.h"

namespace ws {
namespace {

constexpr size_t LIDO_MAX = 64 << 10;  // bytes already used that a reader keeps before it moves the rest down
constexpr size_t CONTROLE_MAX = 125;
constexpr const char* GUID = "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";

uint8_t byte(const std::string& t, size_t i) { return static_cast<uint8_t>(t[i]); }

void mascarar(char* dados, size_t tamanho, const char* mascara) {
    for (size_t i = 0; i < tamanho; ++i) dados[i] = static_cast<char>(dados[i] ^ mascara[i % 4]);
}

}  // namespace

Leitor::Resultado Leitor::ler(Quadro& quadro, size_t maximo) {
    while (true) {
        bool ultimo = true;
        if (const Resultado r = ler_um(quadro, maximo, ultimo); r != PRONTO) return r;
        if (quadro.codigo >= FECHAR) return PRONTO;  // may come between the frames of another message
        if (quadro.codigo != CONTINUA) {
            if (ultimo) return PRONTO;
            partes_ = std::move(quadro);
        } else {
            partes_.dados += quadro.dados;
        }
        if (!ultimo) continue;
        quadro = std::exchange(partes_, {});
        return PRONTO;
    }
}

Leitor::Resultado Leitor::ler_um(Quadro& quadro, size_t maximo, bool& ultimo) {
    const size_t ha = bytes_.size() - lido_;
    if (ha < 2) return FALTA;
    const uint8_t segundo = byte(bytes_, lido_ + 1);
    const bool mascarado = segundo & 0x80;
    uint64_t tamanho = segundo & 0x7F;
    size_t cabeca = 2;
    if (tamanho >= 126) {
        cabeca = tamanho == 126 ? 4 : 10;
        if (ha < cabeca) return FALTA;
        tamanho = 0;
        // The length has its high byte first: after 126, the bytes 1 and 44 give 1 << 8 | 44 =
        // 300.
        for (size_t i = 2; i < cabeca; ++i) tamanho = tamanho << 8 | byte(bytes_, lido_ + i);
    }
    // The first test also keeps the sum in the second from wrapping round. Fragments already
    // joined count, so a message cannot pass the limit piece by piece.
    if (tamanho > maximo || tamanho + partes_.dados.size() > maximo) return ERRADO;
    ultimo = byte(bytes_, lido_) & 0x80;
    quadro.codigo = byte(bytes_, lido_) & 0x0F;
    if (quadro.codigo >= FECHAR && (tamanho > CONTROLE_MAX || !ultimo)) return ERRADO;
    const size_t inicio = lido_ + cabeca + (mascarado ? 4 : 0);
    // Nothing has been consumed so far: `lido_` moves only with a whole frame, and the next call
    // reads the same head again.
    if (bytes_.size() < inicio || bytes_.size() - inicio < tamanho) return FALTA;

    quadro.dados.assign(bytes_, inicio, tamanho);
    if (mascarado) mascarar(quadro.dados.data(), tamanho, bytes_.data() + inicio - 4);
    lido_ = inicio + tamanho;
    // Erasing at the front moves all that follows, so it waits until nothing follows or enough has
    // been used.
    if (lido_ == bytes_.size() || lido_ > LIDO_MAX) {
        bytes_.erase(0, lido_);
        lido_ = 0;
    }
    return PRONTO;
}

void acrescentar_quadro(std::string& saida, Codigo codigo, std::string_view dados, bool mascarado) {
    const uint8_t mascara = mascarado ? 0x80 : 0;
    saida += static_cast<char>(0x80 | codigo);
    int bytes = 0;
    if (dados.size() < 126) {
        saida += static_cast<char>(mascara | dados.size());
    } else {
        // 300 bytes of data give 126 and then two length bytes, 1 and 44; below 126 the loop
        // writes nothing.
        bytes = dados.size() < 65536 ? 2 : 8;
        saida += static_cast<char>(mascara | (bytes == 2 ? 126 : 127));
    }
    for (int i = bytes - 1; i >= 0; --i)
        saida += static_cast<char>(static_cast<uint64_t>(dados.size()) >> (8 * i));
    if (!mascarado) {
        saida += dados;
        return;
    }
    const std::string chave = bytes_aleatorios(4);
    saida += chave;
    const size_t inicio = saida.size();
    saida += dados;
    mascarar(saida.data() + inicio, dados.size(), chave.data());
}

std::string codigo_de_fechar(int codigo) {
    // High byte first: 1000 becomes 3 and 232.
    return {static_cast<char>(codigo >> 8), static_cast<char>(codigo & 0xFF)};
}

std::string aceite(std::string_view chave) { return em_base64(sha1(std::string(chave) + GUID)); }

}  // namespace ws
