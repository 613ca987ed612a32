/*
 * Takes apart the text of HTTP heads and web addresses, and sets up the certificate check for a
 * TLS line. `ler_cabeca` stores field names in lower case, which `campo` and `diz` rely on.
 * `ler_endereco` yields the machine, port and path from which a caller connects and builds its
 * request.
 */
#include "motor/rede/http.h"

#include <openssl/ssl.h>
#include <openssl/x509v3.h>

#include <algorithm>
#include <cctype>

namespace {

std::string aparado(std::string_view t) {
    // A text of nothing but blanks finds no first character and becomes empty.
    const size_t a = t.find_first_not_of(" \t"), b = t.find_last_not_of(" \t");
    return std::string(a == t.npos ? "" : t.substr(a, b - a + 1));
}

std::string minusculo(std::string t) {
    for (char& c : t) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    return t;
}

}  // namespace

std::string_view CabecaHttp::campo(std::string_view nome) const {
    // Searched from the back, so the last of several equal names counts. `nome` must be in lower
    // case; the result points into this head and lives no longer than it.
    for (auto it = campos.rbegin(); it != campos.rend(); ++it)
        if (it->first == nome) return it->second;
    return {};
}

// Only the field's value is lowered here, so `valor` must come in lower case.
bool CabecaHttp::diz(std::string_view nome, std::string_view valor) const {
    return minusculo(std::string(campo(nome))) == valor;
}

CabecaHttp ler_cabeca(std::string_view texto) {
    CabecaHttp c;
    bool primeira = true;
    while (!texto.empty()) {
        const size_t fim = texto.find("\r\n");
        const std::string_view linha = texto.substr(0, fim);
        texto.remove_prefix(fim == texto.npos ? texto.size() : fim + 2);
        // Takes the second word: "GET /a HTTP/1.1" gives "/a", "HTTP/1.1 200 OK" gives "200".
        // Without one, `caminho` stays as it was.
        if (std::exchange(primeira, false)) {
            const size_t a = linha.find(' ');
            if (a != linha.npos && a + 1 < linha.size() && linha[a + 1] != ' ')
                c.caminho = linha.substr(a + 1, linha.find(' ', a + 1) - a - 1);
        } else if (const size_t dois = linha.find(':'); dois != linha.npos && dois > 0) {
            c.campos.emplace_back(minusculo(aparado(linha.substr(0, dois))), aparado(linha.substr(dois + 1)));
        }
    }
    return c;
}

// Compares machine and port but not the scheme. No origin counts as the same site; an origin
// without "://", such as "null", as another.
bool de_outro_site(const CabecaHttp& cabeca) {
    std::string_view origem = cabeca.campo("origin");
    if (origem.empty()) return false;
    const size_t esquema = origem.find("://");
    if (esquema == origem.npos) return true;
    origem.remove_prefix(esquema + 3);
    return !cabeca.diz("host", minusculo(std::string(origem)));
}

std::string EnderecoWeb::anfitriao() const {
    const bool ipv6 = maquina.find(':') != std::string::npos;
    return (ipv6 ? "[" + maquina + "]" : maquina) + ":" + porta;
}

std::optional<EnderecoWeb> ler_endereco(std::string_view texto, std::string_view esquema) {
    EnderecoWeb e;
    if (!texto.starts_with(esquema)) return {};
    texto.remove_prefix(esquema.size());
    // `esquema` comes without the s: for "http", a following "s" means TLS and port 443 unless the
    // address names one.
    e.tls = texto.starts_with('s');
    if (e.tls) texto.remove_prefix(1);
    if (!texto.starts_with("://")) return {};
    texto.remove_prefix(3);
    const size_t barra = texto.find_first_of("/?");
    e.caminho = barra == texto.npos ? "/" : std::string(texto.substr(barra));
    if (e.caminho.front() == '?') e.caminho.insert(0, "/");
    std::string_view ponta = texto.substr(0, barra);
    e.porta = e.tls ? "443" : "80";
    // Only a colon behind the bracket starts a port: "[::1]:8080" gives machine "::1" and port
    // "8080", while "[::1]" keeps the default.
    const size_t colchete = ponta.rfind(']'), dois = ponta.rfind(':');
    if (dois != ponta.npos && (colchete == ponta.npos || dois > colchete)) {
        e.porta = ponta.substr(dois + 1);
        ponta = ponta.substr(0, dois);
    }
    if (ponta.starts_with('[') && ponta.ends_with(']')) ponta = ponta.substr(1, ponta.size() - 2);
    e.maquina = ponta;
    const bool certa =
        !e.maquina.empty() && !e.porta.empty() && e.porta.size() <= 5 &&
        std::all_of(e.porta.begin(), e.porta.end(), [](char c) { return c >= '0' && c <= '9'; });
    // What stands in a request line must not be able to begin another one.
    const bool limpo = std::none_of(texto.begin(), texto.end(), [](char c) { return c >= 0 && c <= ' '; });
    if (!certa || !limpo) return {};
    return e;
}

// Must run before the handshake, which then fails on a certificate that does not fit.
void exigir_certificado(ssl_st* tls, const std::string& maquina) {
    SSL_CTX_set_default_verify_paths(SSL_get_SSL_CTX(tls));
    SSL_set_verify(tls, SSL_VERIFY_PEER, nullptr);
    // Succeeds only for a numeric address, which is then compared with the addresses in the
    // certificate. Names go on below and are also sent to the server, so that it can choose its
    // certificate.
    if (X509_VERIFY_PARAM_set1_ip_asc(SSL_get0_param(tls), maquina.c_str()) == 1) return;
    SSL_set1_host(tls, maquina.c_str());
    SSL_set_tlsext_host_name(tls, maquina.c_str());
}
