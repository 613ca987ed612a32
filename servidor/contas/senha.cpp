/*
 * Makes the text that is stored for a password, and tells later whether a password fits such a
 * text. New texts use PBKDF2 with a fresh random salt; a check splits the text at its dollar
 * signs, and the method named in front decides which of the two functions derives the key again,
 * with the stored parameters. A text of the wrong shape is simply no match.
 */
#include "servidor/contas/senha.h"

#include <charconv>
#include <mutex>
#include <optional>
#include <vector>

#include "motor/arquivos/resumo.h"

namespace {

constexpr std::string_view ATUAL = "pbkdf2-sha256", ANTIGA = "scrypt";

std::vector<std::string_view> campos(std::string_view t) {
    std::vector<std::string_view> r;
    for (size_t fim; (fim = t.find('$')) != t.npos; t.remove_prefix(fim + 1)) r.push_back(t.substr(0, fim));
    r.push_back(t);
    return r;
}

// The whole field must be a plain decimal number that fits 32 bits: an empty one, "-1" or "12x"
// gives nothing.
std::optional<uint32_t> numero(std::string_view t) {
    uint32_t n = 0;
    const auto [fim, erro] = std::from_chars(t.data(), t.data() + t.size(), n);
    if (erro != std::errc() || fim != t.data() + t.size()) return {};
    return n;
}

bool confere_atual(std::string_view senha, const std::vector<std::string_view>& c) {
    const auto voltas = numero(c[1]);
    const auto sal = de_base64(c[2]), chave = de_base64(c[3]);
    // The rounds are cast to int below, where a greater number would not fit.
    if (!voltas || *voltas > INT32_MAX || !sal || !chave) return false;
    return iguais_em_tempo_fixo(pbkdf2_sha256(senha, *sal, static_cast<int>(*voltas)), *chave);
}

bool confere_antiga(std::string_view senha, const std::vector<std::string_view>& c) {
    const auto n = numero(c[1]), r = numero(c[2]), p = numero(c[3]);
    const auto sal = de_base64(c[4]), chave = de_base64(c[5]);
    if (!n || !r || !p || !sal || !chave || chave->empty()) return false;
    // Each may take half a gigabyte.
    static std::mutex um_de_cada_vez;
    const std::lock_guard trava(um_de_cada_vez);
    return iguais_em_tempo_fixo(scrypt(senha, *sal, *n, *r, *p, chave->size()), *chave);
}

}  // namespace

namespace senha {

std::string hash(std::string_view senha, int voltas) {
    const std::string sal = bytes_aleatorios(16);
    return std::string(ATUAL) + "$" + std::to_string(voltas) + "$" + em_base64(sal) + "$" +
           em_base64(pbkdf2_sha256(senha, sal, voltas));
}

bool antiga(std::string_view guardado) {
    return guardado.starts_with(ANTIGA) && guardado.substr(ANTIGA.size()).starts_with("$");
}

bool confere(std::string_view senha, std::string_view guardado) {
    // The fields are views into `guardado`. Their number is checked before either function reads
    // them by index.
    const auto c = campos(guardado);
    if (antiga(guardado)) return c.size() == 6 && confere_antiga(senha, c);
    return c.size() == 4 && c[0] == ATUAL && confere_atual(senha, c);
}

}  // namespace senha
