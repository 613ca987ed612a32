#include "servidor/jogo/fazendas/imposto.h"

#include <cmath>

#include "comum/ajustes.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/ficha/negocio.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/servidor.h"

namespace {

constexpr double SEM_PRECO = 1000;

struct Regras {
    double ciclo = 7, prazo = 7;  // days
    Valor valor;
    void campos(auto&& f) { f.ou("cicloDias", ciclo), f.ou("prazoDias", prazo), f("valor", valor); }
};
const Regras& regras() { return ajustes<Regras>("farm", "taxa"); }

}  // namespace

double Imposto::ciclo_ms() { return regras().ciclo * DIA_MS; }
double Imposto::prazo_ms() { return regras().prazo * DIA_MS; }
double Imposto::preco(std::string_view tipo) { return JS::ou(regras().valor[tipo], SEM_PRECO); }

Valor Imposto::pagar(const Conexao::Ref& cx, const Valor& m) {
    const Valor f = s_.fazendas->fazenda(m["id"].texto());
    if (f.nulo() || f["donoId"].inteiro() != cx->pers_id()) return recusa("Só o dono paga a taxa.");
    const double valor = preco(f["kind"].vista()), agora = JS::agora();
    double vence = f["taxaVence"].real();
    if (agora < vence) return recusa("A taxa desta fazenda já está paga.");
    // Terms that went by unpaid are not charged again.
    vence += (std::floor((agora - vence) / ciclo_ms()) + 1) * ciclo_ms();

    const Valor nova = f.clonar();
    nova.por("taxaVence", vence);
    Valor r;
    const bool ok = s_.banco.transacao([&] {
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
    s_.fazendas->avisar(f["id"].texto(), nova);
    return feito({{"taxaVence", vence}, {"valor", valor}});
}

void Imposto::cobrar() {
    const double agora = JS::agora();
    const std::vector<Valor> todas = s_.fazendas->todas();
    for (const Valor& f : todas) {
        const double vence = f["taxaVence"].real();
        if (vence <= 0 || agora < vence) continue;
        const bool acabou = agora >= vence + prazo_ms();
        if (TerraDeTreino::emprestada(f) && (acabou || s_.fazendas->treino.curso_feito_em(f) > 0))
            s_.fazendas->treino.recolher(f);
        else if (acabou)
            perder(f);
    }
}

void Imposto::perder(const Valor& f) {
    if (s_.fazendas->devolver(f, {}, "taxa").tem("erro")) return;  // in a minute again
    s_.social->dizer(f["donoId"].inteiro(),
                     "Uma fazenda sua foi perdida por falta da taxa semanal. O pergaminho voltou (mochila ou "
                     "banco).");
    s_.banco.registrar("fazenda:perdida", {}, {},
                       frase("%s: %s %s (taxa)", f["ownerNick"], f["kind"], f["id"]));
}
