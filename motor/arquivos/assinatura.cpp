/*
 * Makes Ed25519 keys and appends or checks a 64-byte signature at the end of a file. Signing and
 * checking both build the same short text from the file's SHA-256 digest, through mensagem, and
 * the signature covers that text instead of the file's own bytes. Keys come in as base64 and
 * become OpenSSL keys in ler_chave, where a bad text turns into a null key that the callers
 * reject.
 */
#include "motor/arquivos/assinatura.h"

#include <openssl/evp.h>

#include <filesystem>
#include <fstream>
#include <memory>

#include "motor/arquivos/resumo.h"

namespace {

constexpr size_t CHAVE = 32, ASSINATURA = 64;

using Chave = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>;
using Conta = std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)>;

const unsigned char* crus(std::string_view t) { return reinterpret_cast<const unsigned char*>(t.data()); }
unsigned char* crus(std::string& t) { return reinterpret_cast<unsigned char*>(t.data()); }

Chave ler_chave(std::string_view texto, decltype(&EVP_PKEY_new_raw_public_key) como) {
    const std::string bytes = de_base64(texto).value_or("");
    // Public and private keys are both 32 raw bytes, so the length does not tell them apart;
    // `como` decides how they are taken.
    return {bytes.size() == CHAVE ? como(EVP_PKEY_ED25519, nullptr, crus(bytes), CHAVE) : nullptr,
            EVP_PKEY_free};
}

// What is signed: the digest of the file without its signature, and what it is for.
std::string mensagem(const std::string& arquivo, uint64_t tamanho) {
    const std::string resumo = sha256_de_arquivo(arquivo, tamanho);
    // Changing the fixed words in front would make signatures already given fail.
    return resumo.empty() ? "" : "arquivo sha256 " + resumo;
}

}  // namespace

std::string nova_chave_privada() { return em_base64(bytes_aleatorios(CHAVE)); }

std::string chave_publica_de(std::string_view privada) {
    const Chave chave = ler_chave(privada, EVP_PKEY_new_raw_private_key);
    std::string publica(CHAVE, '\0');
    size_t tamanho = CHAVE;
    if (!chave || EVP_PKEY_get_raw_public_key(chave.get(), crus(publica), &tamanho) != 1) return {};
    return em_base64(publica);
}

bool assinar_arquivo(const std::string& arquivo, std::string_view privada) {
    const Chave chave = ler_chave(privada, EVP_PKEY_new_raw_private_key);
    const Conta conta(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    // The digest must be taken before the signature is appended below, because checking leaves
    // those last 64 bytes out.
    const std::string texto = mensagem(arquivo, UINT64_MAX);
    std::string assinatura(ASSINATURA, '\0');
    size_t tamanho = ASSINATURA;
    if (!chave || texto.empty() ||
        EVP_DigestSignInit(conta.get(), nullptr, nullptr, nullptr, chave.get()) != 1 ||
        EVP_DigestSign(conta.get(), crus(assinatura), &tamanho, crus(texto), texto.size()) != 1)
        return false;
    std::ofstream f(arquivo, std::ios::binary | std::ios::app);
    f.write(assinatura.data(), static_cast<std::streamsize>(assinatura.size()));
    f.close();
    return static_cast<bool>(f);
}

bool assinatura_vale(const std::string& arquivo, std::string_view publica) {
    std::error_code erro;
    const uint64_t tamanho = std::filesystem::file_size(arquivo, erro);
    const Chave chave = ler_chave(publica, EVP_PKEY_new_raw_public_key);
    // Must come before the subtractions below, which would wrap round for a file under 64 bytes.
    if (erro || tamanho < ASSINATURA || !chave) return false;
    std::ifstream f(arquivo, std::ios::binary);
    std::string assinatura(ASSINATURA, '\0');
    f.seekg(static_cast<std::streamoff>(tamanho - ASSINATURA));
    f.read(assinatura.data(), ASSINATURA);
    // A 1000-byte file has 1064 bytes once signed, so this asks for the digest of the first 1000.
    const std::string texto = mensagem(arquivo, tamanho - ASSINATURA);
    const Conta conta(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    return f && !texto.empty() &&
           EVP_DigestVerifyInit(conta.get(), nullptr, nullptr, nullptr, chave.get()) == 1 &&
           EVP_DigestVerify(conta.get(), crus(assinatura), ASSINATURA, crus(texto), texto.size()) == 1;
}
