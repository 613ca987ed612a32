/*
 * Keeps whom each character has blocked, in a table and in a copy in memory that is filled at the
 * first question about him. `barra` is what other parts ask before one player reaches another, as
 * `Amigos::pedir` does. Blocking and unblocking write to the database first and change the copy
 * only once that has worked, so that the two agree.
 */
#include "servidor/jogo/social/bloqueios.h"

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/rede/resultado.h"
#include "servidor/servidor.h"

// `try_emplace` tells whether the id is new, and only then is the table read. An empty set is kept
// too, so somebody who blocked nobody is not read again.
std::unordered_set<int64_t>& Bloqueios::de(int64_t id) {
    const auto [it, novo] = blq_.try_emplace(id);
    if (novo)
        for (const Valor& l : s_.banco.linhas("SELECT bloqueadoId FROM bloqueios WHERE persId = ?", {id}))
            it->second.insert(l["bloqueadoId"].inteiro());
    return it->second;
}

Valor Bloqueios::barra(int64_t de, int64_t para, std::string_view o_que) {
    const auto nome = [&](std::string_view sem_nome) {
        return JS::ou(s_.social->personagem(para)["nome"], sem_nome);
    };
    // The block set by the receiver is looked at first, so when both have blocked each other the
    // sender reads this answer. "mensagens" is feminine and needs "suas".
    if (bloqueou(para, de))
        return recusa(frase("%s não aceita %s %s.", nome("Esse jogador"), o_que,
                            o_que == "mensagens" ? "suas" : "seus"));
    if (bloqueou(de, para))
        return recusa(frase("Você bloqueou %s: desbloqueie para isso (Social → Amigos → Bloqueados).",
                            nome("esse jogador")));
    return {};
}

// Read from the table and not from the copy, as it needs names and their order. Deleted characters
// are left out, so it can be shorter than the set that `bloquear` measures against the limit.
Valor Bloqueios::lista_de(int64_t id) {
    const Valor r = lista();
    for (const Valor& l :
         s_.banco.linhas("SELECT p.id AS persId, p.nome FROM bloqueios b "
                         "JOIN personagens p ON p.id = b.bloqueadoId WHERE b.persId = ? AND p.apagado = 0 "
                         "ORDER BY p.nome",
                         {id}))
        r.juntar(l);
    return r;
}

Valor Bloqueios::ver(const Conexao::Ref& cx, const Valor&) {
    return dic({{"bloqueados", lista_de(cx->pers_id())}});
}

Valor Bloqueios::bloquear(const Conexao::Ref& cx, const Valor& m) {
    const int64_t eu = cx->pers_id();
    const Valor alvo = s_.social->alvo_de(m);
    if (alvo.nulo()) return recusa("Jogador não encontrado.");
    const int64_t ele = alvo["id"].inteiro();
    if (ele == eu) return recusa("Você não pode bloquear você mesmo.");
    if (bloqueou(eu, ele)) return recusa(frase("%s já está bloqueado.", alvo["nome"]));
    const double max = JS::ou(dados().obter("servidor")["social"]["bloqueiosMax"], 200.0);
    if (static_cast<double>(de(eu).size()) >= max)
        return recusa(frase("Você já bloqueou %d jogadores (o máximo).", max));

    // The block and the end of the friendship are written together, so that nobody stays friends
    // with someone he has blocked.
    const bool ok = s_.banco.transacao([&] {
        return s_.banco.executar(
                   "INSERT OR IGNORE INTO bloqueios (persId, bloqueadoId, desde) VALUES (?, ?, ?)",
                   {eu, ele, Banco::agora()}) &&
               s_.social->amigos.desfazer(eu, ele);
    });
    if (!ok) return recusa(NAO_GRAVOU);
    de(eu).insert(ele);
    s_.social->convites.esquecer(eu, ele);
    s_.social->trocas.separar(eu, ele);
    s_.banco.registrar(cx, "social:bloquear", frase("%s bloqueou %s", cx->pers->nome, alvo["nome"]));
    // The blocked player gets no message, only lists in which the other no longer appears.
    s_.social->amigos.contar(ele);
    const Valor r = feito({{"bloqueados", lista_de(eu)}});
    r.fundir(s_.social->amigos.listas(eu));
    return r;
}

// Lifts only his own block: one set by the other stays, and the friendship that `bloquear` ended
// does not come back.
Valor Bloqueios::desbloquear(const Conexao::Ref& cx, const Valor& m) {
    const Valor alvo = s_.social->alvo_de(m);
    if (alvo.nulo()) return recusa("Jogador não encontrado.");
    const int64_t ele = alvo["id"].inteiro();
    if (!bloqueou(cx->pers_id(), ele)) return recusa(frase("%s não está bloqueado.", alvo["nome"]));
    if (!s_.banco.executar("DELETE FROM bloqueios WHERE persId = ? AND bloqueadoId = ?",
                           {cx->pers_id(), ele}))
        return recusa(NAO_GRAVOU);
    de(cx->pers_id()).erase(ele);
    s_.banco.registrar(cx, "social:desbloquear", frase("%s desbloqueou %s", cx->pers->nome, alvo["nome"]));
    return feito({{"bloqueados", lista_de(cx->pers_id())}});
}
