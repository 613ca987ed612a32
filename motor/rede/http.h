// What all ends of a line know about HTTP: addresses, heads, and whom to trust.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

struct ssl_st;

// The head of a request or of an answer.
struct CabecaHttp {
    std::string caminho = "/";  // with its query; in an answer its status, "200", stands here
    std::vector<std::pair<std::string, std::string>> campos;

    // By lower-case name; the last of several. Empty when missing.
    std::string_view campo(std::string_view nome) const;
    bool diz(std::string_view nome, std::string_view valor) const;  // in letters of any case
};
CabecaHttp ler_cabeca(std::string_view texto);
// A browser says which site's page asks. True when that is another one than the machine that is asked: pages
// of strangers must not act for whoever looks at them.
bool de_outro_site(const CabecaHttp& cabeca);

struct EnderecoWeb {
    bool tls = false;
    std::string maquina, porta, caminho;
    std::string anfitriao() const;  // as the field "Host" names it
};
// "http://machine:port/path". The scheme is "http" or "ws"; each also takes its safe form, "https" or "wss".
std::optional<EnderecoWeb> ler_endereco(std::string_view texto, std::string_view esquema);

// Before the handshake of a client: the other end must prove with a certificate that it is that machine.
void exigir_certificado(ssl_st* tls, const std::string& maquina);
