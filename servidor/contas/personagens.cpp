/*
 * Keeps the characters of each account as rows of the table `personagens`: it makes, lists, finds,
 * deletes, opens and saves them. A request reaches a character by its id together with the account
 * of the connection, so one of another account looks like one that does not exist. Deleting just
 * sets `apagado`; the row stays, and with it the name. A save starts from the live state of the
 * connection and goes on to the save by id, which writes the record, the level and the items in
 * one transaction.
 */
#include "servidor/contas/personagens.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <string>

#include "comum/argumentos.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/personagem.h"
#include "comum/regras/combate/regras_combate.h"
#include "comum/texto.h"
#include "servidor/banco/banco.h"
#include "servidor/contas/nomes_reservados.h"
#include "servidor/ficha/estado_vida.h"
#include "servidor/mundo/posicao_salva.h"
#include "servidor/rede/resultado.h"
#include "servidor/teste/modo_teste.h"

namespace {

// Least time between two writes of `atualizado` for one character while he is being saved.
constexpr int64_t VISTO_CADA_MS = 60000;

// Runs of spaces shrink to one before length and pattern are checked: "Ana   Lia" becomes "Ana
// Lia", so two names cannot differ by the number of spaces alone.
std::string nome_limpo(const Valor& v) {
    const std::string t = JS::texto(v);
    std::string r;
    for (const char c : texto::aparado(t))
        if (c != ' ' || !r.ends_with(' ')) r += c;
    return r;
}

// The row must hold all six columns, so a query that feeds this has to name them all.
Conexao::Pers pers_de(const Valor& l) {
    return {.id = l["id"].inteiro(),
            .nome = l["nome"].texto(),
            .classe = l["classe"].texto(),
            .nivel = l["nivel"].inteiro(1),
            .faccao = l["faccao"].texto(),
            .atualizado = l["atualizado"].inteiro()};
}

// A class that says nothing about it counts as enabled.
bool habilitada(const Valor& classe) { return classe["habilitada"].logico(true); }

// Why nobody may begin with that class; empty when one may.
std::string recusar_classe(const std::string& id, bool qualquer) {
    const Valor tabela = dados().obter("classes");
    // The loop goes on after the class is found, because `ha_iniciais` needs the whole table:
    // where no class is marked `inicial`, the rule for beginners would leave nobody a choice, and
    // so it does not apply.
    bool existe = false, inicial = false, ha_iniciais = false;
    for (const Valor& c : tabela["classes"].elementos()) {
        const bool eh_inicial = JS::v(c["inicial"]);
        ha_iniciais |= eh_inicial;
        if (JS::texto(c["id"]) != id) continue;
        // A disabled class ends up like an unknown one, with the same answer.
        existe = habilitada(c);
        inicial = eh_inicial;
    }
    if (!existe) return "Classe inválida.";
    const Valor& regra = tabela["iniciante"];
    const bool so_iniciais = regra["ligado"].logico(true) && JS::v(regra["criarSoIniciais"]);
    if (so_iniciais && ha_iniciais && !inicial && !qualquer)
        return "Escolha uma classe inicial (a subclasse vem no nível 10).";
    return "";
}

// A request may name a character by number or by text.
int64_t id_de(const Valor& v) {
    // As a number, true would be 1 and so name a real character. Booleans, blank text and whatever
    // is not finite become 0, which `criar` treats as no id at all. Both 12 and "12" give 12.
    if (v.eh_logico()) return 0;
    const double n = v.eh_texto() && texto::aparado(v.vista()).empty() ? 0 : JS::num(v);
    return std::isfinite(n) ? Valor(n).inteiro() : 0;
}

}  // namespace

Valor Personagens::lista(const Conexao::Ref& cx) {
    // The `::` is needed: inside the class, `lista` alone would mean this method.
    const Valor todos = ::lista();
    for (const Valor& l : banco_.linhas("SELECT id, nome, classe, nivel, faccao, atualizado FROM personagens "
                                        "WHERE contaId = ? AND apagado = 0 ORDER BY id",
                                        {cx->conta->id}))
        todos.juntar(pers_de(l).valor());
    return feito({{"personagens", todos}});
}

Valor Personagens::criar(const Conexao::Ref& cx, const Valor& m) {
    const Valor regras = dados().obter("servidor")["personagem"];
    const auto minimo = static_cast<size_t>(regras["nomeMin"].real(3));
    const auto maximo = static_cast<size_t>(regras["nomeMax"].real(16));
    const std::string nome = nome_limpo(m["nome"]), classe = JS::texto(m["classe"]);
    const size_t letras = texto::tamanho(nome);
    if (letras < minimo || letras > maximo || !texto::casa(nome, regras["nomeRegex"].vista()))
        return recusa("Nome de " + std::to_string(minimo) + " a " + std::to_string(maximo) +
                      " letras ou números (pode ter um espaço).");
    if (!cx->admin() && nome_reservado(nome)) return recusa("Esse nome é de quem cuida do jogo.");
    // `qualquer` lifts the rule of the initial classes alone; a disabled class stays refused to
    // administrators too.
    if (const std::string erro = recusar_classe(classe, cx->admin() || modo_teste().criar_subclasse);
        !erro.empty())
        return recusa(erro);
    if (!faccao_valida(m["faccao"])) return recusa("Escolha um lado: Zavivu ou Rerez.");

    const int64_t quantos =
        banco_.valor("SELECT COUNT(*) FROM personagens WHERE contaId = ? AND apagado = 0", {cx->conta->id})
            .inteiro();
    const auto por_conta = static_cast<int64_t>(regras["porConta"].real(3));
    if (quantos >= por_conta)
        return recusa("Cada conta pode ter até " + std::to_string(por_conta) + " personagens.");

    // Counts deleted rows as well, or deleting and creating in turn would get round the limit.
    // With the default of 10, the eleventh within the time is refused even if the first ten are
    // gone. Administrators are exempt here, but not from `porConta`.
    const auto por_dia = static_cast<int64_t>(regras["novosPorDia"].real(10));
    const Valor novos =
        banco_.valor("SELECT COUNT(*) FROM personagens WHERE contaId = ? AND criado > ?",
                     {cx->conta->id, Banco::agora() - static_cast<int64_t>(DIA_MS)});  // deleted ones too
    if (!cx->admin() && novos.inteiro() >= por_dia)
        return recusa("Você já criou " + std::to_string(por_dia) +
                      " personagens hoje: amanhã dá para criar outro.");

    constexpr const char* EM_USO = "Esse nome já está em uso.";
    // This search does not look at `apagado`, so the name of a deleted character remains taken.
    if (quem_se_chama(banco_, "personagens", nome)) return recusa(EM_USO);
    // With factions off, whatever side the request names is dropped and null is stored.
    const Valor faccao = com_faccoes() ? m["faccao"] : Valor();
    const int64_t agora = Banco::agora();
    const int64_t id = banco_.inserir(
        "INSERT INTO personagens (contaId, nome, classe, nivel, faccao, criado, atualizado) "
        "VALUES (?, ?, ?, 1, ?, ?, ?)",
        {cx->conta->id, nome, classe, faccao, agora, agora});
    // The insert has the last word after the search above: no id, no character.
    if (!id) return recusa(EM_USO);
    if (ao_criar) ao_criar(nome);
    banco_.registrar("pers:criar", cx->conta_id(), cx->ip,
                     faccao.nulo() ? nome : nome + " (" + faccao.texto() + ")");
    const Conexao::Pers pers{
        .id = id, .nome = nome, .classe = classe, .nivel = 1, .faccao = faccao.texto(), .atualizado = agora};
    return feito({{"personagem", pers.valor()}});
}

Valor Personagens::apagar(const Conexao::Ref& cx, const Valor& m) {
    // Looking it up with the account is what keeps players from deleting the characters of others.
    const auto pers = achar(cx->conta->id, m["id"]);
    if (!pers) return recusa("Personagem não encontrado.");
    if (!banco_.executar("UPDATE personagens SET apagado = 1 WHERE id = ?", {pers->id}))
        return recusa("Erro no servidor.");
    banco_.registrar("pers:apagar", cx->conta_id(), cx->ip, pers->nome);
    if (ao_apagar) ao_apagar(cx, pers->id);
    return feito();
}

void Personagens::apagar_de(int64_t conta) {
    // Read before the update, which would leave this query nothing to find. Those deleted earlier
    // are not reported a second time.
    const std::vector<Valor> dela =
        banco_.linhas("SELECT id FROM personagens WHERE contaId = ? AND apagado = 0", {conta});
    banco_.executar("UPDATE personagens SET apagado = 1 WHERE contaId = ?", {conta});
    // There is no connection here: whoever sets `ao_apagar` must cope with an empty one.
    for (const Valor& l : dela)
        if (ao_apagar) ao_apagar({}, l["id"].inteiro());
}

std::optional<Conexao::Pers> Personagens::achar(int64_t conta_id, const Valor& id) {
    const Valor l = banco_.linha(
        "SELECT id, nome, classe, nivel, faccao, atualizado FROM personagens "
        "WHERE id = ? AND contaId = ? AND apagado = 0",
        {id_de(id), conta_id});
    if (l.nulo()) return {};
    return pers_de(l);
}

// Answers for deleted characters too, as `nome` does.
int64_t Personagens::conta(int64_t id) {
    return banco_.valor("SELECT contaId FROM personagens WHERE id = ?", {id}).inteiro();
}

std::string Personagens::nome(int64_t id) {
    return banco_.valor("SELECT nome FROM personagens WHERE id = ?", {id}).texto();
}

// Three outcomes: nothing when the row is missing or its record is damaged, a null value when the
// character was never saved, as right after `criar`, and otherwise the record. Callers must tell
// the first two apart, or a damaged record would pass for a new character.
std::optional<Valor> Personagens::abrir(int64_t id) {
    const Valor l = banco_.linha("SELECT dados FROM personagens WHERE id = ?", {id});
    if (l.nulo()) return {};
    if (l["dados"].nulo()) return Valor();
    auto registro = ler_json(l["dados"].vista());
    if (!registro)
        std::fprintf(stderr, "[banco] a ficha do personagem %lld está estragada\n",
                     static_cast<long long>(id));
    return registro;
}

// `chave` is joined to a JSON path below `character`. It should name an object or a list: SQLite
// hands those over as JSON text, but a plain string without its quotes.
std::vector<std::pair<int64_t, Valor>> Personagens::parte_de_todos(const std::string& chave) {
    std::vector<std::pair<int64_t, Valor>> r;
    // One damaged record must not hide those of all others.
    for (const Valor& l :
         banco_.linhas("SELECT id, parte FROM (SELECT id, CASE WHEN json_valid(dados) THEN "
                       "json_extract(dados, '$.character.' || ?1) END AS parte FROM personagens "
                       "WHERE apagado = 0) WHERE parte IS NOT NULL",
                       {chave}))
        if (auto parte = ler_json(l["parte"].vista())) r.emplace_back(l["id"].inteiro(), std::move(*parte));
    return r;
}

bool Personagens::gravar(const Conexao::Ref& cx, const Valor& antes) {
    if (!cx->pers || !cx->ch.eh_dic()) return false;
    // Health and mana change in `EstadoVida` during play, so they are copied back as whole numbers
    // before the write.
    if (const auto* vida = cx->estado_ou_nada<EstadoVida>()) {
        cx->sinais().por("hp", JS::round(vida->hp));
        cx->sinais().por("mana", JS::round(vida->mana));
    }
    const Valor onde = cx->estado<PosicaoSalva>().para_gravar();
    const int64_t id = cx->pers->id, agora = Banco::agora();
    return banco_.transacao([&] {
        if (!gravar(id, dic({{"character", cx->ch}, {"position", onde}}), antes)) return false;
        // Whom an administrator finds first, by when he played last: to move him up costs half a save.
        int64_t& visto = visto_em_[id];
        // A character not yet in the map has 0 and is written at once. After a write at 100000, a
        // save at 130000 skips this and one at 160000 does it. If the clock was set back, `agora`
        // is below `visto` and the time is written without waiting.
        if (agora >= visto && agora - visto < VISTO_CADA_MS) return true;
        visto = agora;
        return banco_.executar("UPDATE personagens SET atualizado = ? WHERE id = ?", {agora, id});
    });
}

bool Personagens::gravar(int64_t id, const Valor& registro, const Valor& antes) {
    const double nivel = Personagem::nivel(registro["character"]);
    // The column repeats the level of the record so that lists need not open it. It is kept from 1
    // to the highest level: 0 becomes 1, and 7.9 is stored as 7. NaN would pass through `clamp`,
    // hence the test before it.
    const double certo = std::isfinite(nivel) ? std::clamp(nivel, 1.0, RegrasCombate::nivel_max()) : 1;
    return banco_.transacao([&] {
        if (!banco_.executar("UPDATE personagens SET dados = ?, nivel = ? WHERE id = ?",
                             {escrever_json(registro), static_cast<int64_t>(certo), id}))
            return false;
        // Items share the transaction with the record, so the two cannot drift apart. A record
        // whose `character` is no dictionary has no items to write.
        return !registro["character"].eh_dic() || banco_.gravar_itens(id, registro["character"], antes);
    });
}

// Does not check the side; that is up to the caller, with `faccao_valida`.
bool Personagens::por_faccao(int64_t id, const Valor& faccao) {
    return banco_.executar("UPDATE personagens SET faccao = ? WHERE id = ?", {faccao, id});
}

bool Personagens::com_faccoes() { return JS::v(dados().obter("game")["faccoes"]["ativo"]); }

bool Personagens::faccao_valida(const Valor& faccao) {
    // With factions off any value passes, even a missing one, since `criar` does not store it.
    if (!com_faccoes()) return true;
    const Valor lados = dados().obter("game")["faccoes"]["lista"];
    if (!faccao.eh_texto() || !lados.tem(faccao.vista())) return false;
    // A closed side opens just for a server whose ORV_LADOS_TESTE is exactly "1".
    return !JS::v(lados[faccao.vista()]["fechada"]) || ambiente("ORV_LADOS_TESTE") == "1";
}
