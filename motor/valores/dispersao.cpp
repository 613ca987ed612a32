/*
 * Hashes a text with SipHash under a key drawn once per process: full 8-byte words are mixed
 * first, then a last word with the rest and the length, and fim() folds the four state words into
 * one.
 */
#include "motor/valores/dispersao.h"

#include <array>
#include <bit>
#include <cstdint>
#include <cstring>

#include "motor/arquivos/resumo.h"

namespace {

using Chave = std::array<uint64_t, 2>;

Chave sortear() {
    Chave k;
    std::memcpy(k.data(), bytes_aleatorios(sizeof k).data(), sizeof k);
    return k;
}

struct Sip {
    uint64_t a, b, c, d;

    explicit Sip(const Chave& k)
        : a(k[0] ^ 0x736f6d6570736575),
          b(k[1] ^ 0x646f72616e646f6d),
          c(k[0] ^ 0x6c7967656e657261),
          d(k[1] ^ 0x7465646279746573) {}
    void volta() {
        a += b, b = std::rotl(b, 13) ^ a, a = std::rotl(a, 32);
        c += d, d = std::rotl(d, 16) ^ c;
        a += d, d = std::rotl(d, 21) ^ a;
        c += b, b = std::rotl(b, 17) ^ c, c = std::rotl(c, 32);
    }
    void misturar(uint64_t palavra) {
        d ^= palavra;
        volta();
        a ^= palavra;
    }
    // One round for each word and three at the end: the usual choice for tables.
    uint64_t fim() {
        c ^= 0xff;
        volta(), volta(), volta();
        return a ^ b ^ c ^ d;
    }
};

uint64_t palavra(const char* de, size_t bytes) {
    uint64_t p = 0;
    if (bytes > 0) std::memcpy(&p, de, bytes);  // an empty text may lie nowhere
    return p;
}

}  // namespace

size_t Dispersao::operator()(std::string_view t) const {
    // Drawn on the first call and kept until the process ends, so a hash must not be stored or
    // sent.
    static const Chave CHAVE = sortear();
    Sip s(CHAVE);
    const size_t inteiras = t.size() / 8 * 8;
    for (size_t i = 0; i < inteiras; i += 8) s.misturar(palavra(t.data() + i, 8));
    // At most 7 bytes are left, so the top byte is free for the length modulo 256: 11 bytes give
    // one full word, then 3 bytes with 11 on top.
    s.misturar(palavra(t.data() + inteiras, t.size() - inteiras) | static_cast<uint64_t>(t.size()) << 56);
    return s.fim();
}
