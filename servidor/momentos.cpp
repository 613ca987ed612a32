// What happens to everyone, and who is told, in order: a character comes in, a line closes, a hero is deleted, a
// second goes by, tables are edited. The order is part of the game.
#include <algorithm>
#include <cstdio>
#include <exception>

#include "comum/dados.h"
#include "comum/js.h"
#include "motor/tempo/laco.h"
#include "servidor/admin/backup.h"
#include "servidor/contas/contas.h"
#include "servidor/contas/personagens.h"
#include "servidor/ficha/ausencia.h"
#include "servidor/ficha/entrada.h"
#include "servidor/ficha/estado_ficha.h"
#include "servidor/ficha/reparos_servidor.h"
#include "servidor/ficha/vivo_servidor.h"
#include "servidor/jogo/antibot/antibot_servidor.h"
#include "servidor/jogo/barcos/naval_servidor.h"
#include "servidor/jogo/chao/chao_servidor.h"
#include "servidor/jogo/chefes/chefe_diretor.h"
#include "servidor/jogo/chefes/chefes_servidor.h"
#include "servidor/jogo/classes/subclasse_ranking.h"
#include "servidor/jogo/combate/combate_servidor.h"
#include "servidor/jogo/correio/correio_servidor.h"
#include "servidor/jogo/eventos/esgoto_servidor.h"
#include "servidor/jogo/eventos/eventos_servidor.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/jogo/fazendas/plantas.h"
#include "servidor/jogo/guildas/guildas.h"
#include "servidor/jogo/habilidades/habilidades_servidor.h"
#include "servidor/jogo/justica/justica_servidor.h"
#include "servidor/jogo/leilao/leilao_servidor.h"
#include "servidor/jogo/masmorras/escuridao_servidor.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/jogo/monstros/monstros_servidor.h"
#include "servidor/jogo/obras/obras.h"
#include "servidor/jogo/passe/passe_servidor.h"
#include "servidor/jogo/pesca/spots_servidor.h"
#include "servidor/jogo/pvp/pvp_servidor.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/jogo/veiculos/passageiros.h"
#include "servidor/mundo/mundo_servidor.h"
#include "servidor/servidor.h"
#include "servidor/teste/modo_teste.h"

namespace {

// Counted in calls of um_segundo; times 1000 it is also the longest step of adiantar, in
// milliseconds. Being a multiple of 5, 10 and 60, its turn brings the shorter rounds with it, and
// adiantar relies on that.
constexpr int RARO_S = 600;  // between two rounds of the rarest work

// A step of its own: a room that fails must neither stop those after it nor lock a player out.
template <class F>
void passo(const char* quem, F f) {
    // Only what derives from std::exception stops here. What the step did before it threw stays
    // done, and the caller goes on with its next step.
    try {
        f();
    } catch (const std::exception& e) {
        std::fprintf(stderr, "[servidor] %s: %s\n", quem, e.what());
    }
}

}  // namespace

void Servidor::entrou(const Conexao::Ref& cx, const Valor& posicao, const Valor& nascer) {
    // Who left at sea has his ship under him before anyone looks where he stands.
    passo("naval", [&] { naval->antes_de_entrar(cx); });
    // The one call here without passo: if it throws, none of the rooms below hears of him and the
    // caller gets the exception. They can therefore count on mundo->entrar having come to its end.
    mundo->entrar(cx, posicao, nascer);
    passo("guildas", [&] { guildas->entrou(cx); });
    passo("social", [&] { social->entrou(cx); });
    passo("pvp", [&] { pvp->entrou(cx); });
    passo("justica", [&] { justica->entrou(cx); });
    passo("correio", [&] { correio->entrou(cx); });
    passo("progresso", [&] { progresso->entrou(cx); });  // completes the record, for all below
    passo("obras", [&] { obras->entrou(cx); });
    passo("fazendas", [&] { fazendas->entrou(cx); });
    passo("spots", [&] { spots->entrou(cx); });
    passo("chao", [&] { chao->entrou(cx); });
    // The record is written only when reparo_veiculos gives back something other than null, so an
    // ordinary entry costs no extra save at this point.
    passo("reparos", [&] {
        if (!reparos->reparo_veiculos(cx).nulo()) pers->gravar(cx);
    });
    passo("ausencia", [&] { ausencia->entrou(cx); });
    passo("plantas", [&] { plantas->entrou(cx); });
    passo("monstros", [&] { monstros->entrou(cx); });
}

// mundo comes last, so the rooms before it do their leaving while mundo has not yet let him go. A
// failure in one of them does not keep him in the world.
void Servidor::saiu(const Conexao::Ref& cx) {
    passo("social", [&] { social->saiu(cx); });
    passo("justica", [&] { justica->saiu(cx); });
    passo("naval", [&] { naval->saiu(cx); });
    passo("passageiros", [&] { passageiros->saiu(cx); });
    passo("eventos", [&] { eventos->saiu(cx); });
    passo("plantas", [&] { plantas->publicas.saiu(cx); });
    passo("mundo", [&] { mundo->sair(cx); });
}

void Servidor::depois_de_sair(const Conexao::Ref& cx) {
    // Read once, before any step runs: social and guildas get only this number, while correio and
    // monstros still need the connection itself.
    const int64_t pers_id = cx->pers_id();
    passo("social", [&] { social->depois_de_sair(pers_id); });
    passo("correio", [&] { correio->depois_de_sair(cx); });
    passo("guildas", [&] { guildas->depois_de_sair(pers_id); });
    passo("monstros", [&] { monstros->depois_de_sair(cx); });
}

// Nothing of his stays behind. With the lead of his guild its farm passes on; all other land is free again.
void Servidor::foi_apagado(int64_t id) {
    passo("justica", [&] { justica->juri.fila.tirar(id); });
    passo("obras", [&] { obras->foi_apagado(id); });
    passo("guildas", [&] { guildas->foi_apagado(id); });
    passo("fazendas", [&] { fazendas->foi_apagado(id); });
}

// entregar_saques tries the same delivery every fifth second for all who are present; this one
// merely spares him the wait once his bag has changed.
void Servidor::mudou_mochila(const Conexao::Ref& cx) {
    passo("social", [&] { social->mudou_mochila(cx); });
    // There may be room now for loot that waits.
    if (!cx->ch["saqueChefe"].vazio()) passo("chefes", [&] { chefes->entregar_saque(cx); });
}

// progresso and plantas both work on the record cx->ch with the same `nova`. habs goes last and so
// meets the record as those two leave it.
void Servidor::completar_ficha(const Conexao::Ref& cx) {
    const Valor nova = cx->estado<EstadoFicha>().nova;
    passo("progresso", [&] { progresso->garantir(cx->ch, nova); });
    passo("plantas", [&] { plantas->garantir_fazenda(cx->ch, nova, cx->pers_id()); });
    passo("habs", [&] { habs->conferir_buffs(cx); });
}

void Servidor::trocaram_jogadores() {
    // Emptied before any room runs, so that none of them finds here what was remembered about the
    // characters from before the exchange.
    entrada->esquecer(), sortes.clear();  // what is remembered about characters
    passo("social", [&] { social->trocaram_jogadores(); });
    passo("subrank", [&] { subrank->trocaram_jogadores(); });
    passo("leilao", [&] { leilao->trocaram_jogadores(); });
    passo("eventos", [&] { eventos->trocaram_jogadores(); });
    passo("pvp", [&] { pvp->trocaram_jogadores(); });
    passo("justica", [&] { justica->trocaram_jogadores(); });
    passo("naval", [&] { naval->trocaram_jogadores(); });
    passo("passageiros", [&] { passageiros->trocaram_jogadores(); });
    passo("chefes", [&] { chefes->trocaram_jogadores(); });
    passo("diretor", [&] { diretor->trocaram_jogadores(); });
    passo("passe", [&] { passe->trocaram_jogadores(); });
    passo("esgoto", [&] { esgoto->trocaram_jogadores(); });
    passo("fazendas", [&] { fazendas->trocaram_jogadores(); });
    passo("plantas", [&] { plantas->trocaram_jogadores(); });
    passo("obras", [&] { obras->trocaram_jogadores(); });
    chamar_admins();  // accounts come back as players'
}

// What vivo still holds back goes first, then the record is saved, and only then does ausencia
// take over. There is no passo here: if one call throws, those after it do not run and the caller
// gets the exception.
void Servidor::linha_caiu(const Conexao::Ref& cx) {
    vivo->gravar_pendente(cx);
    pers->gravar(cx);
    ausencia->ao_desligar(cx);
}

void Servidor::um_segundo() {
    // Raised before the tests below, so they see the number of the second now running: at 60 the
    // rounds of 5, 10 and 60 all fall due, at 600 the rarest one too.
    ++segundos_;
    passo("antibot", [&] { antibot->tick(); });
    passo("plantas", [&] { plantas->tick_publicas(); });
    passo("eventos", [&] { eventos->tick(); });
    passo("social", [&] { social->tick_grupo(), social->tick_trocas(); });
    passo("guildas", [&] { guildas->tick(); });
    passo("pvp", [&] { pvp->tick(); });
    passo("justica", [&] { justica->tick(); });
    passo("ausencia", [&] { ausencia->tick(); });
    passo("backup", [&] { backup->tick(); });
    passo("registros", [&] { registros.esquecer(); });
    passo("chefes", [&] { chefes->tick_grupo(); });
    passo("esgoto", [&] { esgoto->tick(); });
    passo("escuridao", [&] { escuridao->tick(); });
    passo("passe", [&] { passe->tick(); });

    if (segundos_ % 5 == 0) passo("saque", [&] { entregar_saques(); });
    if (segundos_ % 10 == 0) passo("spots", [&] { spots->tick(); });
    if (segundos_ % 60 == 0) {
        passo("chao", [&] { chao->limpar(); });
        passo("chefes", [&] { chefes->limpar(); });
        passo("fazendas", [&] { fazendas->relogio(); });
        passo("obras", [&] { obras->relogio(); });
    }
    if (segundos_ % RARO_S == 0) passo("plantas", [&] { plantas->limpar_publicas(); });
}

// Moves the clock on in steps of at most ten minutes, with one um_segundo for each: 1,500,000 ms
// become 600,000, 600,000 and 300,000. With zero or less nothing moves, and the answer is just the
// present time.
Tarefa<Valor> Servidor::adiantar(double ms) {
    for (double passo_ms; ms > 0; ms -= passo_ms) {
        passo_ms = std::min<double>(ms, RARO_S * 1000);
        JS::desloc += passo_ms;
        // Sets the counter just short of the next multiple of RARO_S, and um_segundo adds the last
        // one: 1234 gets 565 more, is 1799, and becomes 1800. At 1799 it adds nothing. Even a
        // short last step thus runs every round.
        segundos_ += RARO_S - 1 - segundos_ % RARO_S;  // the rarest work is due as well
        um_segundo();
        // Gives way to the loop after each step, so that other work can run at the new time before
        // the clock jumps again.
        co_await proximo_quadro();
    }
    co_return feito({{"agora", JS::agora()}});
}

// Loot of bosses that found no room when it was won.
void Servidor::entregar_saques() {
    // A vector of its own, so that the loop stays valid even if the list of those present changes
    // during a delivery.
    const std::vector<Conexao::Ref> todos = presentes.todos();
    for (const Conexao::Ref& cx : todos)
        if (cx->ch["saqueChefe"].tamanho() > 0) chefes->entregar_saque(cx);
}

void Servidor::tomar_saves() {
    const std::span todos(presentes.todos());
    // Each call takes one of TURNOS slices. If TURNOS were 4, ten players would be split as 0-2,
    // 2-5, 5-7 and 7-10: the end of one slice is the start of the next, so nobody falls between
    // them. With fewer players than turns some slices are empty.
    const size_t de = todos.size() * turno_ / TURNOS, ate = todos.size() * (turno_ + 1) / TURNOS;
    // Moves on before the saves are looked at, so if vivo->tick throws, the next call still goes
    // to the next slice.
    turno_ = (turno_ + 1) % TURNOS;
    for (const Conexao::Ref& cx : vivo->tick(todos.subspan(de, ate - de))) recusar_save(cx, {});
}

void Servidor::tabelas_mudaram(const std::vector<std::string>& nomes) {
    for (const std::string& nome : nomes) {
        if (nome == "items") itens_ = banco.cadastrar_itens(dados().obter("items")["items"]);
        if (nome != "servidor") continue;
        sobrepor_modo_teste();
        limitar_rede();
        marcar_mundo();
        // Holds account ids. The mark is taken from each open connection of those accounts, so the
        // change counts without a new login; connections without an account are passed over.
        // chamar_admins comes after, when the marks are already gone.
        const auto eram = contas->conferir_admins();
        for (const Conexao::Ref& cx : rede.conexoes())
            if (cx->conta && std::ranges::find(eram, cx->conta->id) != eram.end()) cx->conta->admin = false;
        chamar_admins();
    }
    // Once, after the loop, however many names came: both rooms then find the work for every
    // edited table done, the new itens_ included.
    passo("monstros", [&] { monstros->atualizar_tipos(); });
    passo("passe", [&] { passe->esquecer(); });
}
