#include "servidor/admin/dados_jogadores.h"

#include <cctype>
#include <map>
#include <set>
#include <utility>
#include <vector>

#include "motor/banco/sqlite.h"
#include "servidor/banco/banco.h"

namespace {

// What hangs on others comes first: so they are wiped, and brought back the other way round. Reports of what is
// wrong with the game (`reportes`) are no player's belongings, and stay.
constexpr const char* TABELAS[] = {
    "passe_resgates",     "passe_missoes",  "passe_atividade",  "passe_compras",
    "passe_historico",    "passe_jogador",  "plantas_publicas", "obras_guilda",
    "personagem_itens",   "guilda_contrib", "guilda_bau_log",   "guilda_bau",
    "guilda_bau_faz_log", "guilda_bau_faz", "guilda_membros",   "guildas",
    "bloqueios",          "amigos_pedidos", "amigos",           "leilao_vendas",
    "leilao_caixa",       "leilao",         "trocas",           "correio",
    "chao_itens",         "fazenda_lances", "fazenda_lotes",    "fazendas",
    "juri_fila",          "julgamentos",    "denuncias",        "personagens"};

// Accounts that have another number here than in the copy: the copy's, and the one here.
using Numeros = std::vector<std::pair<int64_t, int64_t>>;

// Wiping and bringing back go through states that no foreign key would allow.
struct SemChaves {
    explicit SemChaves(Banco& b) : banco(b) { banco.executar("PRAGMA foreign_keys = OFF"); }
    ~SemChaves() { banco.executar("PRAGMA foreign_keys = ON"); }
    Banco& banco;
};

// The copy beside the live database, for reading only.
struct Anexo {
    Anexo(Banco& b, const std::string& arquivo) : banco(b) {
        std::string uri = "file:";
        for (const char c : arquivo) {
            constexpr const char* HEXA = "0123456789ABCDEF";
            const auto byte = static_cast<unsigned char>(c);
            if (std::isalnum(byte) || c == '/' || c == '-' || c == '_' || c == '.')
                uri += c;
            else
                uri += {'%', HEXA[byte >> 4], HEXA[byte & 15]};
        }
        aberto = banco.executar("ATTACH ? AS bk", {uri + "?mode=ro"});
    }
    ~Anexo() {
        if (aberto) banco.executar("DETACH bk");
    }
    Banco& banco;
    bool aberto = false;
};

std::set<std::string> colunas(Banco& banco, const std::string& base, const std::string& tabela) {
    std::set<std::string> r;
    for (const Valor& l : banco.linhas("SELECT name FROM pragma_table_info(?, ?)", {tabela, base}))
        r.insert(l["name"].texto());
    return r;
}

bool existe(Banco& banco, const std::string& tabela) { return !colunas(banco, "main", tabela).empty(); }

bool apagar_tudo(Banco& banco) {
    for (const char* tabela : TABELAS)
        if (existe(banco, tabela) && !banco.executar("DELETE FROM " + std::string(tabela))) return false;
    return banco.executar(
               "DELETE FROM sessoes WHERE contaId NOT IN (SELECT id FROM contas WHERE admin = 1)") &&
           banco.executar("DELETE FROM contas WHERE admin = 0");
}

// The number of an account in the copy, as the live one.
std::string renumerado(const std::string& coluna, const Numeros& numeros) {
    if (numeros.empty()) return coluna;
    std::string r = "CASE " + coluna;
    for (const auto& [velho, novo] : numeros)
        r += " WHEN " + std::to_string(velho) + " THEN " + std::to_string(novo);
    return r + " ELSE " + coluna + " END";
}

bool de_conta(const std::string& coluna) {
    return coluna == "contaId" || coluna == "deContaId" || coluna == "alvoContaId";
}

// `trocas` take the places of columns' values. A column that the copy lacks gets its default.
bool copiar(Banco& banco, const std::string& tabela, const Numeros& numeros, const std::string& onde = "",
            const std::map<std::string, std::string>& trocas = {}) {
    const auto minhas = colunas(banco, "main", tabela), dela = colunas(banco, "bk", tabela);
    std::string nomes, valores;
    for (const std::string& c : minhas) {
        if (!dela.contains(c)) continue;
        const auto troca = trocas.find(c);
        const char* virgula = nomes.empty() ? "" : ", ";
        nomes += virgula + c;
        valores += virgula;
        valores += troca != trocas.end() ? troca->second : de_conta(c) ? renumerado(c, numeros) : c;
    }
    return nomes.empty() || banco.executar("INSERT INTO main." + tabela + " (" + nomes + ") SELECT " +
                                           valores + " FROM bk." + tabela + " " + onde);
}

// The accounts of the copy beside those that stayed.
struct Contas {
    Numeros numeros;
    std::string ficaram = "0";  // numbers in the copy of accounts that are here already, for SQL
};

// An administrator who stayed keeps his account, and his characters come back into it. Whoever had the number
// of another administrator's account gets a new one.
Contas comparar_contas(Banco& banco) {
    Contas r;
    int64_t livre =
        banco
            .valor(
                "SELECT MAX((SELECT MAX(id) FROM bk.contas), COALESCE((SELECT MAX(id) FROM main.contas), 0))")
            .inteiro();
    for (const Valor& l :
         banco.linhas("SELECT b.id, k.id AS daqui FROM bk.contas b LEFT JOIN main.contas k "
                      "ON k.email = b.email OR (k.id = b.id AND k.criado = b.criado) "
                      "WHERE k.id IS NOT NULL OR b.id IN (SELECT id FROM main.contas) GROUP BY b.id")) {
        const int64_t velho = l["id"].inteiro();
        if (!l["daqui"].nulo()) r.ficaram += "," + std::to_string(velho);
        r.numeros.emplace_back(velho, l["daqui"].nulo() ? ++livre : l["daqui"].inteiro());
    }
    return r;
}

bool trazer_tudo(Banco& banco) {
    if (!apagar_tudo(banco)) return false;
    const Contas contas = comparar_contas(banco);
    const std::string fora = " NOT IN (" + contas.ficaram + ")";
    // Who may do what an administrator does is decided by his address at login, not by an old copy.
    if (!copiar(banco, "contas", {}, "WHERE id" + fora,
                {{"id", renumerado("id", contas.numeros)}, {"admin", "0"}}))
        return false;
    for (size_t i = std::size(TABELAS); i-- > 0;)
        if (!copiar(banco, TABELAS[i], contas.numeros)) return false;
    // Players sign in again. But a guest has nothing except his session to come back with.
    return copiar(banco, "sessoes", contas.numeros,
                  "WHERE contaId" + fora + " AND contaId IN (SELECT id FROM bk.contas WHERE convidado = 1)");
}

// Why nothing can be brought back from the copy; empty when it can.
std::string conferir_copia(Banco& banco) {
    for (const char* tabela : {"contas", "personagens"}) {
        const std::string nome(tabela);
        if (colunas(banco, "bk", nome).empty())
            return banco.erro().empty() ? "a cópia está vazia" : banco.erro();
        if (banco.valor("SELECT 1 FROM bk." + nome + " LIMIT 1").nulo())
            return banco.erro().empty() ? "a cópia não tem " + nome : banco.erro();
    }
    return "";
}

// Runs `f` in one transaction. Gives the reason why it failed.
std::string inteiro_ou_nada(Banco& banco, bool (*f)(Banco&)) {
    std::string motivo;
    const SemChaves sem_chaves(banco);
    const bool ok = banco.transacao([&] {
        const bool certo = f(banco);
        if (!certo) motivo = banco.erro();
        return certo;
    });
    return ok ? "" : motivo.empty() ? banco.erro() : motivo;
}

}  // namespace

Valor jogadores::contar(const std::string& arquivo) {
    Sqlite banco;
    banco.abrir(arquivo);
    const auto n = [&](const std::string& tabela, const char* onde = "") {
        const auto linhas = banco.linhas("SELECT COUNT(*) AS n FROM " + tabela + onde, {});
        return linhas ? linhas->front()["n"] : Valor(0);
    };
    return dic({{"contas", n("contas", " WHERE admin = 0")},
                {"contasAdmin", n("contas", " WHERE admin = 1")},
                {"personagens", n("personagens")},
                {"itens", n("personagem_itens")},
                {"guildas", n("guildas")},
                {"fazendas", n("fazendas")},
                {"leilao", n("leilao")},
                {"correio", n("correio")}});
}

std::string jogadores::apagar(Banco& banco) { return inteiro_ou_nada(banco, apagar_tudo); }

std::string jogadores::conferir(Banco& banco, const std::string& copia) {
    const Anexo anexo(banco, copia);
    return anexo.aberto ? conferir_copia(banco) : banco.erro();
}

std::string jogadores::trazer(Banco& banco, const std::string& copia) {
    const Anexo anexo(banco, copia);
    if (!anexo.aberto) return banco.erro();
    if (const std::string erro = conferir_copia(banco); !erro.empty()) return erro;
    return inteiro_ou_nada(banco, trazer_tudo);
}
