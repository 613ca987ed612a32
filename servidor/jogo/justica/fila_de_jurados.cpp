#include "servidor/jogo/justica/fila_de_jurados.h"

#include <algorithm>
#include <tuple>

#include "comum/personagem.h"
#include "servidor/servidor.h"

namespace {

constexpr size_t RANKING = 10;

// The first of `juizes` when those with more of `por` stand before the others.
template <class Por>
Valor os_primeiros(std::vector<Valor> juizes, Por por) {
    std::ranges::stable_sort(juizes, [&](const Valor& a, const Valor& b) { return por(a) > por(b); });
    const Valor r = lista();
    for (const Valor& j : juizes)
        if (r.tamanho() < RANKING) r.juntar(j);
    return r;
}

}  // namespace

std::vector<int64_t> FilaDeJurados::todos() const {
    std::vector<int64_t> r;
    for (const Valor& l : s_.banco.linhas("SELECT persId FROM juri_fila ORDER BY desde, persId"))
        r.push_back(l["persId"].inteiro());
    return r;
}

void FilaDeJurados::tirar(int64_t id) { s_.banco.executar("DELETE FROM juri_fila WHERE persId = ?", {id}); }

Valor FilaDeJurados::ver(const Conexao::Ref& cx, const Valor&) {
    const auto fila = todos();
    const auto eu = std::ranges::find(fila, cx->pers_id());
    return feito({{"posicao", eu == fila.end() ? 0 : eu - fila.begin() + 1}, {"total", fila.size()}});
}

Valor FilaDeJurados::cadastrar(const Conexao::Ref& cx, const Valor& m) {
    if (Personagem::preso(cx->ch)) return recusa("Preso não pode ser jurado.");
    // Two who come within one moment keep their order; who stands there already keeps his place.
    if (!s_.banco.executar("INSERT OR IGNORE INTO juri_fila (persId, desde) "
                           "SELECT ?, MAX(?, COALESCE(MAX(desde) + 1, 0)) FROM juri_fila",
                           {cx->pers_id(), Banco::agora()}))
        return recusa("O servidor não conseguiu gravar: tente de novo.");
    return ver(cx, m);
}

Valor FilaDeJurados::sair(const Conexao::Ref& cx, const Valor&) {
    tirar(cx->pers_id());
    return feito();
}

Valor FilaDeJurados::estatisticas(const Conexao::Ref&, const Valor&) {
    std::vector<Valor> juizes = s_.banco.linhas(
        "SELECT juizId, juizNome AS nome, COUNT(*) AS vezes, SUM(subornoAceito) AS subornos, "
        "SUM(subornoBronze) AS bronze, COUNT(*) - SUM(subornoAceito) AS honesto "
        "FROM julgamentos WHERE juizId IS NOT NULL GROUP BY juizId ORDER BY vezes DESC");
    const auto n = [](const char* campo) { return [campo](const Valor& j) { return j[campo].real(); }; };
    const auto honesto = n("honesto"), vezes = n("vezes"), subornos = n("subornos"), bronze = n("bronze");
    const Valor participacao = os_primeiros(juizes, vezes),
                honestos =
                    os_primeiros(juizes, [&](const Valor&j) { return std::tuple(honesto(j), vezes(j)); });
    std::erase_if(juizes, [&](const Valor& j) { return subornos(j) <= 0; });
    return feito({{"honestos", honestos},
                  {"corruptos",
                   os_primeiros(juizes, [&](const Valor& j) { return std::tuple(subornos(j), bronze(j)); })},
                  {"participacao", participacao},
                  {"total", s_.banco.linha("SELECT COUNT(*) AS n, SUM(subornoAceito) AS s, "
                                           "SUM(subornoBronze) AS b FROM julgamentos")}});
}
