/*
 * Compares each deed's counter with its goal, queues those that are reached and claims them from
 * the server one at a time. A deed counts as earned once it stands in the hero's record, which is
 * written only after the server has paid or says that it had done so before. A refused one rests
 * for a while before a later check may queue it again.
 */
#include "cliente/jogo/missoes/conquistas.h"

#include <algorithm>

#include "cliente/base/contas.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/hud/avisos.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "cliente/jogo/net_jogo.h"
#include "cliente/rede/rede.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/motivo.h"
#include "comum/personagem.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

// These hold where the server's data sets no pace of its own.
constexpr double ENTRE_PEDIDOS_MS = 1500, ESPERA_RECUSA_S = 30;

Valor ritmo() { return dados().obter("servidor")["coleta"]["missoes"]; }

}  // namespace

Valor Conquistas::todas() { return dados().obter("achievements")["conquistas"]; }

bool Conquistas::tem(std::string_view id) { return JS::v(ficha()["missoesSrv"]["conquistas"][id]); }

double Conquistas::valor(std::string_view conta) {
    const Valor &ch = ficha(), &srv = ch["missoesSrv"];
    constexpr std::string_view OFICIO = "prof:", MISSAO = "missao:";
    if (conta == "nivel") return Personagem::nivel(ch);
    if (conta == "bronze") return RegrasItens::bronze(ch);
    if (conta == "conquistas") return static_cast<double>(srv["conquistas"].tamanho());
    if (conta == "missoes") {
        const Valor missoes = dados().obter("quests")["quests"];
        return static_cast<double>(std::ranges::count_if(
            missoes.elementos(), [](const Valor& q) { return MissoesCliente::feita(q["id"].vista()); }));
    }
    if (conta.starts_with(OFICIO))
        return JS::ou(ch["professions"][conta.substr(OFICIO.size())]["level"], 0.0);
    // A single quest gives 1 or 0, so a deed without "qtd", whose goal is then 1, is reached as
    // soon as that quest is done.
    if (conta.starts_with(MISSAO)) return MissoesCliente::feita(conta.substr(MISSAO.size()));
    return contou(conta);
}

bool Conquistas::falta_pedir(const Valor& c) const {
    const std::string_view id = c["id"].vista();
    if (tem(id) || std::ranges::any_of(fila_, [&](const Valor& f) { return f["id"].vista() == id; }))
        return false;
    // A new refusal overwrites the time of the last, so the wait starts afresh. With the default,
    // 30 s become 30000 ms, in the unit of the clock's difference.
    if (const auto r = recusadas_.find(id); r != recusadas_.end()) {
        const double espera_ms = JS::ou(ritmo()["esperaRecusaS"], ESPERA_RECUSA_S) * 1000;
        if (static_cast<double>(laco().agora() - r->second) < espera_ms) return false;
    }
    return valor(c["stat"].vista()) >= JS::ou(c["qtd"], 1.0);
}

void Conquistas::conferir() {
    if (ficha().vazio() || !rede().conectado()) return;
    // An empty queue means that no claiming loop is running. Only then is one started; otherwise
    // the running loop reaches the new entries by itself, and two loops never claim side by side.
    const bool parada = fila_.empty();
    const Valor lista = todas();
    for (const Valor& c : lista.elementos())
        if (falta_pedir(c)) fila_.push_back(c);
    if (parada && !fila_.empty()) iniciar(resgatar());
}

Tarefa<void> Conquistas::resgatar() {
    while (!fila_.empty()) {
        const bool paga = co_await resgatar_uma(fila_.front());
        if (!paga) recusadas_.insert_or_assign(fila_.front()["id"].texto(), laco().agora());
        co_await espera(JS::ou(ritmo()["intervaloConquistaMs"], ENTRE_PEDIDOS_MS) / 1000);
        // The entry stays in front through the pause as well. Taken out earlier, it could leave
        // the queue empty while this loop still waits, and the next check would start a second
        // one.
        fila_.pop_front();
    }
}

Tarefa<bool> Conquistas::resgatar_uma(Valor c) {
    const std::string id = c["id"].texto();
    const Valor qual = dic({{"id", id}});
    const Valor r = co_await jogo_.net->pedir("conquista:resgatar", qual, {.dono = true, .calado = true});
    // One already paid is recorded like a new one, but without experience or notice, and it is not
    // asked for again.
    const bool ja = r["motivo"] == Motivo::JA_FEITA;
    if (r.tem("erro") && !ja) co_return false;
    ficha().dic_em("missoesSrv").dic_em("conquistas").por(id, JS::agora());
    if (!ja) {
        jogo_.net->xp_do_servidor(r["nivel"], r["xp"]);
        jogo_.anotar(frase("Conquista: %s! %s", c["nome"], c["desc"]));
        if (Hud* hud = jogo_.hud()) hud->avisos->conquista(c);
    }
    // Comes after the record is written, so that whoever listens already finds the deed earned.
    jogo_.missoes->mudou.emitir();
    co_return true;
}

void Conquistas::usar_titulo(const std::string& titulo) {
    const bool tira = ficha()["titulo"].vista() == titulo;
    ficha().por("titulo", tira ? Valor() : Valor(titulo));
    jogo_.dizer(tira ? "Sem título." : frase("Título em uso: %s.", titulo));
    jogo_.net->mudou.emitir();
}
