/*
 * Once a second, while the hero is in the open world, looks for a farm near him whose weekly tax
 * is due and which he may pay for, and puts up a question about it. One question stands at a time,
 * and it is taken away as soon as its farm no longer owes. Agreeing sends the payment to the
 * server; a farm asked about is left alone for two minutes, whatever the answer.
 */
#include "cliente/jogo/fazendas/lembrete_da_taxa.h"

#include "cliente/jogador/jogador.h"
#include "cliente/jogo/fazendas/fazendas_cliente.h"
#include "cliente/jogo/hud/avisos.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/net_jogo.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/numeros.h"
#include "comum/ponto.h"

namespace {

constexpr double DE_NOVO_MS = 120e3, EM_VOLTA_TILES = 2;

Valor regras() { return dados().obter("farm")["taxa"]; }
// The moment the farm is lost: the due time plus the days of grace, seven when the table has none.
// Due on the 1st, it is lost on the 8th.
double perde_em(const Valor& h) {
    return h["taxaVence"].real() + JS::ou(regras()["prazoDias"], 7.0) * DIA_MS;
}

}  // namespace

void LembreteDaTaxa::ao_entrar() {
    cada(1, [this] {
        // Lost, sold or paid elsewhere: there is nothing left to ask.
        if (pergunta_ && !deve(jogo_.fazendas->fazenda(de_qual_))) pergunta_->liberar();
        if (jogo_.hud() && jogo_.cena().tipo == Cena::Tipo::Mundo) olhar();
    });
}

// True only from the due moment until the farm is lost; a due time of zero means that no tax runs.
bool LembreteDaTaxa::deve(const Valor& h) const {
    const double agora = JS::agora(), vence = h["taxaVence"].real();
    return !h.nulo() && jogo_.fazendas->paga(h) && vence > 0 && agora >= vence && agora < perde_em(h);
}

void LembreteDaTaxa::olhar() {
    if (pergunta_) return;  // neighbouring farms ask one after the other
    const double agora = JS::agora();
    const Vec2 eu = jogo_.jogador->posicao / TILE;
    for (const Valor& h : jogo_.fazendas->todas()) {
        if (!deve(h)) continue;
        // The hero's position is in tiles here, as the farm's rectangle is; two tiles outside its
        // edge still count.
        if (!ret_de(h).crescido(EM_VOLTA_TILES).contem(eu)) continue;
        // A farm not asked about before starts at 0, so its first question comes at once.
        double& antes = lembrou_[h["id"].texto()];
        if (agora - antes <= DE_NOVO_MS) continue;
        // Noted before the question is put, so that cancelling it also buys the two minutes.
        antes = agora;
        return perguntar(h);
    }
}

void LembreteDaTaxa::perguntar(const Valor& h) {
    de_qual_ = h["id"].texto();
    pergunta_ = jogo_.hud()->avisos->confirmar(
        frase(
            "Taxa semanal — %s\n\nA taxa desta fazenda venceu: %s.\nSe não pagar, você tem até %s. Depois disso a "
            "fazenda é perdida e o pergaminho volta %s.",
            JS::ou(FazendasCliente::tipo(h)["name"], "Fazenda"),
            Moeda::fmt(JS::ou(regras()["valor"][h["kind"].vista()], 1000.0)), duracao::data(perde_em(h)),
            jogo_.fazendas->minha(h) ? "pra você" : "para o líder da guilda"),
        [this, id = de_qual_] { iniciar(pagar(id)); }, "Pagar", "Cancelar");
}

// The id comes by value because the coroutine goes on after the server's answer, when the caller's
// string may be gone.
Tarefa<void> LembreteDaTaxa::pagar(std::string fazenda) {
    const Valor qual = dic({{"id", fazenda}});
    const Valor r = co_await jogo_.net->pedir("fazenda:taxa", qual);
    if (!r["erro"].eh_texto())
        jogo_.dizer(frase("Taxa paga. Próxima cobrança: %s.", duracao::data(r["taxaVence"].real())));
}
