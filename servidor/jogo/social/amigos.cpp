/*
 * Keeps friendships and the questions that lead to them in two tables, and answers players'
 * requests about them. A friendship is two rows, one for each direction, while a question is one
 * row from the asker to the asked. A request first finds its target through `alvo_de`, then
 * checks, writes, logs, and sends the other side his new lists by `contar`. Nothing is kept in
 * memory here: lists are read from the database each time, and only presence and the level of
 * those online come from the connections.
 */
#include "servidor/jogo/social/amigos.h"

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/mundo/seguranca.h"
#include "servidor/rede/resultado.h"
#include "servidor/servidor.h"

namespace {

size_t max_amigos() {
    return static_cast<size_t>(JS::ou(dados().obter("servidor")["social"]["amigos"]["max"], 100.0));
}
int64_t max_pedidos() {
    return static_cast<int64_t>(JS::ou(dados().obter("servidor")["social"]["amigos"]["pedidosMax"], 50.0));
}

}  // namespace

// One direction is enough to ask for, since `unir` writes both rows and `desfazer` deletes both.
bool Amigos::eh_amigo(int64_t a, int64_t b) {
    return !s_.banco.valor("SELECT 1 FROM amigos WHERE persId = ? AND amigoId = ?", {a, b}).nulo();
}

bool Amigos::pediu(int64_t de, int64_t para) {
    return !s_.banco.valor("SELECT 1 FROM amigos_pedidos WHERE deId = ? AND paraId = ?", {de, para}).nulo();
}

// Friends whose character is marked as deleted are left out though their rows stay, so they take
// up no room in the limit that `pedir` and `responder` check by the size of this list.
std::vector<int64_t> Amigos::de(int64_t id) {
    std::vector<int64_t> r;
    for (const Valor& l :
         s_.banco.linhas("SELECT a.amigoId FROM amigos a JOIN personagens p ON p.id = a.amigoId "
                         "WHERE a.persId = ? AND p.apagado = 0",
                         {id}))
        r.push_back(l["amigoId"].inteiro());
    return r;
}

// People as the window shows them: who they are, and whether they are here.
Valor Amigos::gente(const char* tabela_e_ordem, int64_t id) {
    const Valor r = lista();
    // `tabela_e_ordem` is pasted into the SQL as it stands: it must be fixed text from this code,
    // never a player's words, and hold exactly one `?`, which takes `id`.
    for (const Valor& l : s_.banco.linhas(
             std::string("SELECT p.id AS persId, p.nome, p.classe, p.nivel FROM personagens p JOIN ") +
                 tabela_e_ordem,
             {id})) {
        const Conexao::Ref cx = s_.presentes.do_personagem(l["persId"].inteiro());
        // For somebody online the level comes from his connection and replaces the one read from
        // the table.
        if (cx) l.por("nivel", SocialServidor::nivel_de(cx));
        l.por("online", cx != nullptr);
        r.juntar(l);
    }
    return r;
}

// Both kinds of question come from the same table, read from its two ends: by `paraId` those he
// received, by `deId` those he sent.
Valor Amigos::listas(int64_t id) {
    return dic(
        {{"amigos",
          gente("amigos a ON p.id = a.amigoId WHERE a.persId = ? AND p.apagado = 0 ORDER BY p.nome", id)},
         {"pedidos",
          gente("amigos_pedidos a ON p.id = a.deId WHERE a.paraId = ? AND p.apagado = 0 ORDER BY a.criado",
                id)},
         {"enviados",
          gente("amigos_pedidos a ON p.id = a.paraId WHERE a.deId = ? AND p.apagado = 0 ORDER BY a.criado",
                id)}});
}

// Whoever is offline is passed over, and nothing is stored for him: the tables already hold the
// change.
void Amigos::contar(int64_t id) {
    if (const Conexao::Ref cx = s_.presentes.do_personagem(id))
        s_.rede.avisar(cx, "social:amigos", listas(id));
}

// These are two separate deletions with no transaction of their own, so the caller has to open
// one, as `remover` and `Bloqueios::bloquear` do.
bool Amigos::desfazer(int64_t a, int64_t b) {
    return s_.banco.executar(
               "DELETE FROM amigos WHERE (persId = ? AND amigoId = ?) OR (persId = ? AND amigoId = ?)",
               {a, b, b, a}) &&
           s_.banco.executar(
               "DELETE FROM amigos_pedidos WHERE (deId = ? AND paraId = ?) OR (deId = ? AND paraId = ?)",
               {a, b, b, a});
}

// Questions go and friendship comes in one transaction, so neither is left half done. `unir(3, 7)`
// deletes the questions 3→7 and 7→3 and writes the rows (3, 7) and (7, 3). A row that already
// exists keeps its old `desde`.
bool Amigos::unir(int64_t a, int64_t b) {
    return s_.banco.transacao([&] {
        const double agora = static_cast<double>(Banco::agora());
        return s_.banco.executar(
                   "DELETE FROM amigos_pedidos WHERE (deId = ? AND paraId = ?) OR (deId = ? AND paraId = ?)",
                   {a, b, b, a}) &&
               s_.banco.executar(
                   "INSERT OR IGNORE INTO amigos (persId, amigoId, desde) VALUES (?, ?, ?), (?, ?, ?)",
                   {a, b, agora, b, a, agora});
    });
}

// The lists sent to friends show him online only if `presentes` already finds him, so this has to
// run after he is entered there.
void Amigos::entrou(const Conexao::Ref& cx) {
    for (const int64_t id : de(cx->pers_id())) {
        if (!s_.presentes.do_personagem(id)) continue;
        s_.social->dizer(id, frase("Seu amigo %s entrou no jogo.", cx->pers->nome));
        contar(id);
    }
}

// The reverse of `entrou`: he must be gone from `presentes` before this, or his friends would be
// sent lists that still show him online.
void Amigos::depois_de_sair(int64_t id) {
    for (const int64_t amigo : de(id)) contar(amigo);
}

// --- requests ---

Valor Amigos::ver(const Conexao::Ref& cx, const Valor&) { return listas(cx->pers_id()); }

Valor Amigos::pedir(const Conexao::Ref& cx, const Valor& m) {
    const int64_t eu = cx->pers_id();
    const std::string& nome = cx->pers->nome;
    const Valor alvo = s_.social->alvo_de(m);
    if (alvo.nulo()) return recusa("Jogador não encontrado.");
    const int64_t ele = alvo["id"].inteiro();
    if (ele == eu) return recusa("Você não pode ser seu próprio amigo.");
    if (eh_amigo(eu, ele)) return recusa(frase("%s já é seu amigo.", alvo["nome"]));
    if (const Valor nao = s_.social->bloqueios.barra(eu, ele, "pedidos de amizade"); !nao.nulo()) return nao;
    if (de(eu).size() >= max_amigos())
        return recusa(frase("Você já tem %d amigos (o máximo).", Valor(max_amigos())));

    // The other had already asked, so this question counts as a yes: the two become friends at
    // once and no new question is stored.
    if (pediu(ele, eu)) {  // both want it
        if (!unir(eu, ele)) return recusa(NAO_GRAVOU);
        s_.banco.registrar(cx, "amigos:aceitar", frase("%s + %s", nome, alvo["nome"]));
        contar(eu), contar(ele);
        s_.social->dizer(ele, frase("%s agora é seu amigo.", nome));
        return feito({{"amigos", true}});
    }
    const Valor esperando = s_.banco.valor("SELECT COUNT(*) FROM amigos_pedidos a JOIN personagens p ON p.id = a.deId "
                                          "WHERE a.paraId = ? AND p.apagado = 0",
                                          {ele});
    // Asking again adds no row, so a full queue does not stop it. With a limit of 50 and 50
    // waiting, a new asker is refused, but one of those 50 gets through.
    if (!pediu(eu, ele) && esperando.inteiro() >= max_pedidos())
        return recusa(frase("%s tem pedidos de amizade demais esperando.", alvo["nome"]));
    if (!s_.banco.executar("INSERT OR IGNORE INTO amigos_pedidos (deId, paraId, criado) VALUES (?, ?, ?)",
                           {eu, ele, Banco::agora()}))
        return recusa(NAO_GRAVOU);
    s_.banco.registrar(cx, "amigos:pedir", frase("%s → %s", nome, alvo["nome"]));
    // The key holds the id of the asked, so the limit of one message an hour runs apart for each
    // of them. The lists below are sent regardless.
    if (Seguranca::janela(cx, "quer ser amigo de " + std::to_string(ele), 1, HORA_MS))
        s_.social->dizer(ele, frase("%s quer ser seu amigo (Social → Amigos).", nome));
    contar(ele);
    return feito({{"pedido", true}});
}

Valor Amigos::responder(const Conexao::Ref& cx, const Valor& m) {
    const int64_t eu = cx->pers_id();
    const Valor alvo = s_.social->alvo_de(m);
    const int64_t ele = alvo["id"].inteiro();
    if (alvo.nulo() || !pediu(ele, eu)) return recusa("Pedido de amizade não encontrado.");
    const bool aceita = JS::v(m["aceitar"]);
    // Only a yes needs room; a player whose list is full can still refuse.
    if (aceita && de(eu).size() >= max_amigos()) return recusa("Você já tem amigos demais.");
    const bool gravou =
        aceita ? unir(eu, ele)
               : s_.banco.executar("DELETE FROM amigos_pedidos WHERE deId = ? AND paraId = ?", {ele, eu});
    if (!gravou) return recusa(NAO_GRAVOU);
    // Who is refused gets no message; he can tell only by the lists from `contar`, where his
    // question is gone.
    if (aceita) s_.social->dizer(ele, frase("%s aceitou ser seu amigo.", cx->pers->nome));
    s_.banco.registrar(cx, aceita ? "amigos:aceitar" : "amigos:recusar",
                       frase("%s ← %s", cx->pers->nome, alvo["nome"]));
    contar(eu), contar(ele);
    const Valor r = feito();
    r.fundir(listas(eu));
    return r;
}

Valor Amigos::remover(const Conexao::Ref& cx, const Valor& m) {
    const int64_t eu = cx->pers_id();
    const Valor alvo = s_.social->alvo_de(m);
    if (alvo.nulo()) return recusa("Jogador não encontrado.");
    const int64_t ele = alvo["id"].inteiro();
    // Friendship is not checked first, and `desfazer` deletes questions too, so this also
    // withdraws a question that is still waiting.
    if (!s_.banco.transacao([&] { return desfazer(eu, ele); })) return recusa(NAO_GRAVOU);
    s_.banco.registrar(cx, "amigos:remover", frase("%s × %s", cx->pers->nome, alvo["nome"]));
    contar(ele);
    const Valor r = feito();
    r.fundir(listas(eu));
    return r;
}
