/*
 * Charges the recurring tax on farms and ends those left unpaid. Paying moves the due date in the
 * register and takes the gold in one transaction, while a regular pass over the farms looks for
 * those whose term of grace has run out. Both compare the clock with `taxaVence`, in milliseconds.
 */
#include "servidor/jogo/fazendas/imposto.h"

#include <cmath>

#include "comum/ajustes.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/ficha/negocio.h"
#include "servidor/jogo/correio/correio_servidor.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/jogo/guildas/guildas.h"
#include "servidor/servidor.h"

namespace {

// Asked for a kind that has no price in the settings.
constexpr double SEM_PRECO = 1000;

struct Regras {
    // These hold where the settings give no other number.
    double ciclo = 7, prazo = 7;  // days
    Valor valor;
    void campos(auto&& f) { f.ou("cicloDias", ciclo), f.ou("prazoDias", prazo), f("valor", valor); }
};
const Regras& regras() { return ajustes<Regras>("farm", "taxa"); }

}  // namespace

double Imposto::ciclo_ms() { return regras().ciclo * DIA_MS; }
double Imposto::prazo_ms() { return regras().prazo * DIA_MS; }
double Imposto::preco(std::string_view tipo) { return JS::ou(regras().valor[tipo], SEM_PRECO); }

bool Imposto::vencido(const Valor& f) { return JS::agora() >= f["taxaVence"].real(); }

bool Imposto::pode_pagar(int64_t quem, const Valor& f) {
    if (f["donoId"].inteiro() == quem) return true;
    // Without a guild on the farm this stays null, and nobody but the owner may pay.
    const Valor sua = f["guildId"].nulo() ? Valor() : s_.guildas->guilda_de(quem);
    return !sua.nulo() && sua["guildaId"].inteiro() == f["guildId"].inteiro() &&
           s_.guildas->pode(sua["cargo"].texto(), "taxa");
}

Valor Imposto::pagar(const Conexao::Ref& cx, const Valor& m) {
    const Valor f = s_.fazendas->fazenda(m["id"].texto());
    if (f.nulo() || !pode_pagar(cx->pers_id(), f))
        return recusa(f["guildId"].nulo() ? "Só o dono paga a taxa."
                                          : "Só o líder e os oficiais da guilda pagam a taxa.");
    const double valor = preco(f["kind"].vista()), agora = JS::agora();
    // The new date counts from the old one, not from today. With terms of 7 days, due on day 10
    // and paid on day 26: floor(16 / 7) + 1 = 3 terms, so day 31. Paid at the very moment it falls
    // due, it moves by one term.
    double vence = f["taxaVence"].real();
    if (!vencido(f)) return recusa("A taxa desta fazenda já está paga.");
    // Terms that went by unpaid are not charged again.
    vence += (std::floor((agora - vence) / ciclo_ms()) + 1) * ciclo_ms();

    const Valor nova = f.clonar();
    nova.por("taxaVence", vence);
    Valor r;
    const bool ok = s_.banco.transacao([&] {
        // Saved before the gold is taken, so that `homes` get the new date; too little gold undoes
        // it.
        if (!s_.fazendas->salvar(nova)) return false;
        r = s_.fazendas->sincronizar_homes(
            cx->pers_id(),
            [&](const Valor& ch) {
                return RegrasItens::pagar(ch, valor) ? "" : frase("Ouro insuficiente (a taxa é %s).", valor);
            },
            "taxa");
        return !r.tem("erro");
    });
    if (!ok) return r.tem("erro") ? r : recusa(NAO_GRAVOU);
    const int64_t dono = f["donoId"].inteiro();
    // When an officer of the guild paid, the owner's record still shows the old date.
    if (dono != cx->pers_id()) s_.fazendas->sincronizar_homes(dono);
    s_.fazendas->avisar(f["id"].texto(), nova);
    return feito({{"taxaVence", vence}, {"valor", valor}});
}

void Imposto::cobrar() {
    const double agora = JS::agora();
    // A copy, since farms may leave the register during the loop.
    const std::vector<Valor> todas = s_.fazendas->todas();
    for (const Valor& f : todas) {
        const double vence = f["taxaVence"].real();
        if (vence <= 0 || agora < vence) continue;
        // Due on day 10 with 7 days of grace, a farm is lost from day 17 on.
        const bool acabou = agora >= vence + prazo_ms();
        // Lent land is taken back and never goes through `perder`. Once overdue, a finished course
        // is enough; otherwise it stays until the grace ends.
        if (TerraDeTreino::emprestada(f) && (acabou || s_.fazendas->treino.curso_feito_em(f) > 0))
            s_.fazendas->treino.recolher(f);
        else if (acabou)
            perder(f);
    }
}

void Imposto::perder(const Valor& f) {
    // The letter and the log entry follow only when the farm has really ended.
    if (s_.fazendas->devolver(f, {}, "taxa").tem("erro")) return;  // in a minute again
    s_.correio->noticia(
        f["donoId"].inteiro(), "Fazenda perdida",
        frase("%s foi perdida por falta da taxa semanal. O pergaminho voltou (mochila ou banco).",
              f["guildId"].nulo() ? "Uma fazenda sua" : "A fazenda da sua guilda"));
    s_.banco.registrar("fazenda:perdida", {}, {},
                       frase("%s: %s %s (taxa)", f["ownerNick"], f["kind"], f["id"]));
}
