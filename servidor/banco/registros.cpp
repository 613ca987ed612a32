/*
 * Reads the log by the beginning of a type and deletes what is past its time. `tipos` turns that
 * beginning into the exact types in the table, so `ultimos` and `contar` ask for one type at a
 * time and put the answers together; `da_conta` filters by account instead. `esquecer` walks
 * through the same list, one type and one batch a call, and keeps what is left of it in
 * `a_esquecer_` in between.
 */
#include "servidor/banco/registros.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/texto.h"
#include "servidor/banco/banco.h"

namespace {

constexpr int POR_VEZ = 300;  // takes about a millisecond
constexpr double GUARDAR_MS = 2 * SEMANA_MS, SEMPRE = std::numeric_limits<double>::infinity();
// Who lost something while he was away asks when he comes back.
constexpr double ATE_VOLTAR_MS = 90 * DIA_MS;
constexpr std::pair<std::string_view, double> GUARDAR_MAIS[] = {{"admin:", SEMPRE},
                                                                {"conta:", SEMPRE},
                                                                {"veiculo:aprender", SEMPRE},
                                                                {"obra:entregar", SEMPRE},
                                                                {"fazenda:perdida", ATE_VOLTAR_MS},
                                                                {"guilda:lider-auto", ATE_VOLTAR_MS},
                                                                {"obra:expirou", ATE_VOLTAR_MS}};

double guardar_ms(const std::string& tipo) {
    for (const auto& [comeco, ms] : GUARDAR_MAIS)
        if (tipo.starts_with(comeco)) return ms;
    return GUARDAR_MS;
}

std::vector<Valor> os_mais_novos(std::vector<Valor> r, int64_t quantos) {
    std::ranges::sort(r, std::greater(), [](const Valor& l) { return l["id"].inteiro(); });
    r.resize(std::min(r.size(), static_cast<size_t>(std::max<int64_t>(0, quantos))));
    return r;
}

}  // namespace

// From one type to the next by the index: to look at every row would take as long as the log is.
std::vector<std::string> Registros::tipos(std::string_view comeco) {
    // The query starts at the smallest type, and each step asks for the smallest one above the
    // last, until there is none and NULL ends it.
    const std::string procurado = texto::minusculo(comeco);
    std::vector<std::string> r;
    for (const Valor& l :
         banco_.linhas("WITH RECURSIVE t(tipo) AS (SELECT MIN(tipo) FROM registros UNION ALL "
                       "SELECT (SELECT MIN(tipo) FROM registros WHERE tipo > t.tipo) FROM t "
                       "WHERE t.tipo IS NOT NULL) SELECT tipo FROM t WHERE tipo IS NOT NULL"))
        if (texto::minusculo(l["tipo"].vista()).starts_with(procurado)) r.push_back(l["tipo"].texto());
    return r;
}

std::vector<Valor> Registros::ultimos(std::string_view comeco, int64_t quantos) {
    if (comeco.empty()) return banco_.linhas("SELECT * FROM registros ORDER BY id DESC LIMIT ?", {quantos});
    std::vector<Valor> r;
    // The newest `quantos` of all are surely among the newest `quantos` of each type; the rest is
    // cut after merging.
    for (const std::string& tipo : tipos(comeco))
        for (Valor& l :
             banco_.linhas("SELECT * FROM registros WHERE tipo = ? ORDER BY quando DESC, id DESC LIMIT ?",
                           {tipo, quantos}))
            r.push_back(std::move(l));
    return os_mais_novos(std::move(r), quantos);
}

std::vector<Valor> Registros::contar(std::string_view comeco, double desde_ms) {
    std::vector<Valor> r;
    for (const std::string& tipo : tipos(comeco)) {
        // A count gives a row even when nothing matches, with `n` 0: hence the test below.
        const Valor l = banco_.linha(
            "SELECT ? AS tipo, COUNT(*) n, COUNT(DISTINCT contaId) contas, MAX(quando) ultimo "
            "FROM registros WHERE tipo = ? AND quando >= ?",
            {tipo, tipo, desde_ms});
        if (l["n"].inteiro() > 0) r.push_back(l);
    }
    std::ranges::stable_sort(r, std::greater(), [](const Valor& l) { return l["n"].inteiro(); });
    return r;
}

// Two queries that cannot overlap: the second leaves out the rows of the account itself. The space
// added to `detalhe` lets `conta 12` match when it is the whole text or goes on with a space or
// colon, but `conta 123` does not. The limit `admin;` closes the range of types that begin with
// `admin:`, as `;` is the character after `:`.
std::vector<Valor> Registros::da_conta(int64_t conta_id, std::string_view comeco, int64_t quantos) {
    std::vector<Valor> r = banco_.linhas(
        "SELECT * FROM registros WHERE contaId = ? AND instr(lower(tipo), lower(?)) = 1 "
        "ORDER BY quando DESC, id DESC LIMIT ?",
        {conta_id, comeco, quantos});
    // What an administrator did stands under his own account, and begins with whom it concerns.
    for (Valor& l : banco_.linhas(
             "WITH dele(comeco) AS (SELECT 'conta ' || ?1 UNION ALL "
             "SELECT 'pers ' || id FROM personagens WHERE contaId = ?1) "
             "SELECT * FROM registros WHERE tipo >= 'admin:' AND tipo < 'admin;' AND contaId IS NOT ?1 AND "
             "instr(lower(tipo), lower(?2)) = 1 AND "
             "EXISTS (SELECT 1 FROM dele WHERE detalhe || ' ' GLOB dele.comeco || '[ :]*') "
             "ORDER BY quando DESC, id DESC LIMIT ?3",
             {conta_id, comeco, quantos}))
        r.push_back(std::move(l));
    return os_mais_novos(std::move(r), quantos);
}

// Conditions joined by OR, such as `tipo GLOB 'admin:*' OR tipo GLOB 'conta:*'`: it needs brackets
// around it before an AND is added.
std::string Registros::ficam() {
    std::string r;
    for (const auto& [comeco, _] : GUARDAR_MAIS)
        r += (r.empty() ? "tipo GLOB '" : " OR tipo GLOB '") + std::string(comeco) + "*'";
    return r;
}

void Registros::esquecer() {
    if (a_esquecer_.empty()) {
        a_esquecer_ = tipos("");
        return;
    }
    const std::string& tipo = a_esquecer_.back();
    banco_.executar(
        "DELETE FROM registros WHERE id IN (SELECT id FROM registros WHERE tipo = ? AND quando < ? LIMIT ?)",
        {tipo, JS::agora() - guardar_ms(tipo), POR_VEZ});
    // A full batch means that more may be left, so the type stays: 700 old rows go in calls of
    // 300, 300 and 100. For types kept forever the time limit is minus infinity, and nothing is
    // older than that.
    if (banco_.mudancas() < POR_VEZ) a_esquecer_.pop_back();
}
