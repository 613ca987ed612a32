/*
 * Wraps OpenSSL for digests, base64, password keys, random bytes and comparison of secrets,
 * passing raw bytes around in strings. The hexadecimal digests of memory go through one helper and
 * then through em_hexa, while a file is fed to the digest piece by piece. Failure shows in two
 * ways: a missing digest, PBKDF2 or random source throws, while an unreadable file, bad base64 or
 * refused scrypt parameters give an empty result.
 */
#include "motor/arquivos/resumo.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <algorithm>
#include <fstream>
#include <memory>
#include <stdexcept>

namespace {

std::string digerir(const EVP_MD* qual, std::string_view bytes) {
    // Room for the longest digest; the library reports the real length, such as 20 for SHA-1, and
    // the rest is cut off.
    std::string saida(EVP_MAX_MD_SIZE, '\0');
    unsigned tamanho = 0;
    if (!EVP_Digest(bytes.data(), bytes.size(), reinterpret_cast<unsigned char*>(saida.data()), &tamanho,
                    qual, nullptr))
        throw std::runtime_error("digest indisponível");
    saida.resize(tamanho);
    return saida;
}

}  // namespace

std::string em_hexa(std::string_view bytes) {
    static constexpr char DIGITOS[] = "0123456789abcdef";
    std::string s;
    // The bytes have to be unsigned, or those from 128 up could give a negative index. 175 gives
    // 10 and 15, so "af".
    for (const unsigned char b : bytes) s += DIGITOS[b >> 4], s += DIGITOS[b & 15];
    return s;
}

std::string md5_hexa(std::string_view bytes) { return em_hexa(digerir(EVP_md5(), bytes)); }
std::string sha1(std::string_view bytes) { return digerir(EVP_sha1(), bytes); }
std::string sha256_hexa(std::string_view bytes) { return em_hexa(digerir(EVP_sha256(), bytes)); }

std::string sha256_de_arquivo(const std::string& arquivo, uint64_t bytes) {
    constexpr uint64_t PEDACO = 1 << 20;
    std::ifstream f(arquivo, std::ios::binary);
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> conta(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    if (!f || !EVP_DigestInit_ex(conta.get(), EVP_sha256(), nullptr)) return {};
    // A limit beyond the end of the file does no harm: the short read is counted, and the next one
    // brings nothing and ends the loop.
    for (std::string pedaco(PEDACO, '\0'); bytes > 0;) {
        f.read(pedaco.data(), static_cast<std::streamsize>(std::min(bytes, PEDACO)));
        const auto n = static_cast<size_t>(f.gcount());
        if (n == 0) break;
        EVP_DigestUpdate(conta.get(), pedaco.data(), n);
        bytes -= n;
    }
    std::string saida(EVP_MAX_MD_SIZE, '\0');
    unsigned tamanho = 0;
    // Reaching the end sets other flags than bad(), so only a real read error discards the digest
    // here.
    if (f.bad() || !EVP_DigestFinal_ex(conta.get(), reinterpret_cast<unsigned char*>(saida.data()), &tamanho))
        return {};
    return em_hexa({saida.data(), tamanho});
}

std::string em_base64(std::string_view bytes) {
    // Every three bytes begun take four characters: 5 bytes give 7 / 3 = 2 groups, so 8 characters
    // and the zero, which the resize below drops.
    std::string s((bytes.size() + 2) / 3 * 4 + 1, '\0');  // the library ends it with a zero
    const int n =
        EVP_EncodeBlock(reinterpret_cast<unsigned char*>(s.data()),
                        reinterpret_cast<const unsigned char*>(bytes.data()), static_cast<int>(bytes.size()));
    s.resize(static_cast<size_t>(n));
    return s;
}

std::optional<std::string> de_base64(std::string_view texto) {
    if (texto.size() % 4) return std::nullopt;
    std::string s(texto.size() / 4 * 3, '\0');
    const int n =
        EVP_DecodeBlock(reinterpret_cast<unsigned char*>(s.data()),
                        reinterpret_cast<const unsigned char*>(texto.data()), static_cast<int>(texto.size()));
    if (n < 0) return std::nullopt;
    // The library counts padding as zero bytes. "TWE=" decodes to 3 bytes, and its one '=' takes
    // the last away, leaving "Ma".
    const auto iguais =
        std::count(texto.end() - std::min<std::ptrdiff_t>(2, std::ssize(texto)), texto.end(), '=');
    s.resize(static_cast<size_t>(n - iguais));
    return s;
}

std::string pbkdf2_sha256(std::string_view senha, std::string_view sal, int voltas) {
    std::string s(32, '\0');
    if (PKCS5_PBKDF2_HMAC(senha.data(), static_cast<int>(senha.size()),
                          reinterpret_cast<const unsigned char*>(sal.data()), static_cast<int>(sal.size()),
                          std::max(1, voltas), EVP_sha256(), static_cast<int>(s.size()),
                          reinterpret_cast<unsigned char*>(s.data())) != 1)
        throw std::runtime_error("pbkdf2 indisponível");
    return s;
}

std::string scrypt(std::string_view senha, std::string_view sal, uint64_t n, uint64_t r, uint64_t p,
                   size_t tamanho) {
    // Scrypt needs about 128 * n * r bytes, so a product of 2^22 means 512 MiB. The library's own
    // limit is higher because it also counts working blocks that grow with p.
    constexpr uint64_t NR_MAX = 1 << 22, MEMORIA_MAX = 640ull << 20;
    // n has to be a power of two: 16 & 15 is 0, but 12 & 11 is 8. Dividing NR_MAX by n, instead of
    // multiplying n by r, keeps huge values from overflowing.
    if (n < 2 || (n & (n - 1)) || r < 1 || p < 1 || n > NR_MAX || r > NR_MAX / n || !tamanho) return {};
    std::string s(tamanho, '\0');
    if (EVP_PBE_scrypt(senha.data(), senha.size(), reinterpret_cast<const unsigned char*>(sal.data()),
                       sal.size(), n, r, p, MEMORIA_MAX, reinterpret_cast<unsigned char*>(s.data()),
                       s.size()) != 1)
        return {};
    return s;
}

std::string bytes_aleatorios(size_t quantos) {
    std::string s(quantos, '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(s.data()), static_cast<int>(quantos)) != 1)
        throw std::runtime_error("sem fonte de acaso segura");
    return s;
}

bool iguais_em_tempo_fixo(std::string_view a, std::string_view b) {
    // The sizes are compared first because CRYPTO_memcmp reads the same number of bytes from both.
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}
