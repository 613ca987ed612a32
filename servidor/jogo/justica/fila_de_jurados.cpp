#include "servidor/jogo/justica/fila_de_jurados.h"

#include <algorithm>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/personagem.h"
#include "servidor/servidor.h"

namespace {

// The ten first judges, by what they did until now.
Valor ranking(Banco& banco, const std::string& por, const std::string& depois) {
    // `por` and `depois` become part of the SQL itself, so they must be column names of this query
    // and never a player's text. A judge with three trials and one bribe taken has vezes 3,
    // subornos 1 and honesto 2; whoever has 0 in `por` is left out.
    const Valor r = lista();
    for (const Valor& j :
         banco.linhas("SELECT juizNome AS nome, COUNT(*) AS vezes, SUM(subornoAceito) AS subornos, "
                      "SUM(subornoBronze) AS bronze, SUM(1 - subornoAceito) AS honesto FROM julgamentos "
                      "WHERE juizId IS NOT NULL GROUP BY juizId HAVING " +
                      por + " > 0 ORDER BY " + por + " DESC, " + depois + " DESC LIMIT 10"))
        r.juntar(j);
    return r;
}

// The court pays each time: whoever has many heroes could else live on trying one of them after another.
bool cansado(Banco& banco, const Valor& conta) {
    // Counts the trials of the last DIA_MS, not of the calendar day, over all characters of the
    // account. The judge has a column of his own and is not in `jurados`, so both are searched.
    // With the limit at 5, the fifth trial closes the queue to him.
    const double vezes = dados().obter("servidor")["pvp"]["juri"]["vezesPorDia"].real(5);
    const Valor l = banco.linha(
        "WITH seus AS (SELECT id FROM personagens WHERE contaId = ?) "
        "SELECT COUNT(*) AS n FROM julgamentos AS j WHERE quando > ? AND (juizId IN seus OR EXISTS "
        "(SELECT 1 FROM json_each(j.jurados) WHERE json_extract(value, '$.persId') IN seus))",
        {conta, Banco::agora() - DIA_MS});
    return l["n"].real() >= vezes;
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
    // Counts the rows up to and including his own: the first in the queue reads 1, and who is not
    // in it reads 0.
    const Valor l = s_.banco.linha(
        "SELECT (SELECT COUNT(*) FROM juri_fila) AS total, (SELECT COUNT(*) FROM juri_fila AS f JOIN juri_fila AS eu "
        "ON (f.desde, f.persId) <= (eu.desde, eu.persId) WHERE eu.persId = ?) AS posicao",
        {cx->pers_id()});
    return feito({{"posicao", l["posicao"]}, {"total", l["total"]}});
}

Valor FilaDeJurados::cadastrar(const Conexao::Ref& cx, const Valor& m) {
    if (Personagem::preso(cx->ch)) return recusa("Preso não pode ser jurado.");
    if (cansado(s_.banco, cx->conta_id())) return recusa("Por hoje você já julgou bastante: volte amanhã.");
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
    // The total takes in trials without a judge as well, which the three rankings leave out.
    return feito({{"honestos", ranking(s_.banco, "honesto", "vezes")},
                  {"corruptos", ranking(s_.banco, "subornos", "bronze")},
                  {"participacao", ranking(s_.banco, "vezes", "vezes")},
                  {"total", s_.banco.linha("SELECT COUNT(*) AS n, SUM(subornoAceito) AS s, "
                                           "SUM(subornoBronze) AS b FROM julgamentos")}});
}
