/*
 * Keeps the session tokens of one server at a time in a JSON file. Reading and changing both start
 * from the file, so nothing but the chosen server is held in memory, and `em` has to name that
 * before the rest is used. The usual server stands at the top level, the others under their
 * address.
 */
#include "cliente/entrada/sessoes.h"

#include <algorithm>
#include <utility>

#include "comum/js.h"
#include "motor/arquivos/arquivos.h"
#include "motor/valores/json.h"

namespace {

constexpr const char *ARQUIVO = "sessao.json", *OUTROS = "outros";  // of servers that somebody has named
constexpr size_t QUANTAS = 4;

std::string servidor;

Valor arquivo() { return json_ou_nulo(ler_arquivo(no_usuario(ARQUIVO)).value_or("")); }

}  // namespace

void Sessoes::em(std::string qual) { servidor = std::move(qual); }

Sessoes Sessoes::ler() {
    const Valor tudo = arquivo();
    // Earlier games remembered one session, wherever it was from.
    const Valor v = servidor.empty() || !tudo.tem(OUTROS) ? tudo : tudo[OUTROS][servidor];
    Sessoes s;
    s.em_uso_ = JS::texto(v["token"]);
    for (const Valor& t : v["sessoes"].elementos()) s.todas_.push_back(t.texto());
    // `gravar` leaves the list out when it holds just the token in use.
    if (s.todas_.empty() && !s.em_uso_.empty()) s.todas_ = {s.em_uso_};
    return s;
}

bool Sessoes::gravar() const {
    const Valor v = dic({{"token", em_uso_}}), l = lista();
    for (const std::string& t : todas_) l.juntar(t);
    if (!todas_.empty() && todas_ != std::vector{em_uso_}) v.por("sessoes", l);
    // For the usual server a new top level takes over the others; for a named one the old top
    // level stays.
    const Valor antes = arquivo(), tudo = servidor.empty() ? v : JS::ou(antes, dic());
    const Valor outros = JS::ou(antes[OUTROS], dic());
    if (!servidor.empty()) outros.por(servidor, v);
    tudo.por(OUTROS, outros);
    return gravar_arquivo(no_usuario(ARQUIVO), escrever_json(tudo));
}

std::string Sessoes::em_uso() { return ler().em_uso_; }
std::vector<std::string> Sessoes::todas() { return ler().todas_; }
bool Sessoes::ha_lugar() { return ler().gravar(); }

void Sessoes::guardar(const std::string& token, bool novo_convidado) {
    Sessoes s = ler();
    std::vector<std::string>& todas = s.todas_;
    if (!token.empty() && std::ranges::find(todas, token) == todas.end())
        todas.insert(novo_convidado ? todas.end() : todas.begin(), token);
    // Spares the new token and the one used until now, hence `em_uso_` changes only afterwards: A
    // B C D with A in use and E new becomes E A C D.
    for (auto velha = todas.begin(); todas.size() > QUANTAS;)
        velha = *velha == s.em_uso_ || *velha == token ? std::next(velha) : todas.erase(velha);
    s.em_uso_ = token;
    s.gravar();
}

void Sessoes::esquecer() {
    Sessoes s = ler();
    std::erase(s.todas_, std::exchange(s.em_uso_, ""));
    s.gravar();
}
