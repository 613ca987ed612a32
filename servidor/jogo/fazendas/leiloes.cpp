/*
 * Sells farms by auction: a lot with its bids in the database, and a `leilao` mark on the farm
 * while the lot is open. The gold of the highest bid is held from the moment it is given. `lance`
 * returns it when somebody bids more, `encerrar` when there is no sale, and `vender` pays it to
 * the seller, less the fee. Money, lot and farm change in one transaction, and the people
 * concerned are written to after it has gone through.
 */
#include "servidor/jogo/fazendas/leiloes.h"

#include <algorithm>
#include <cmath>

#include "comum/ajustes.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/numeros.h"
#include "comum/regras/itens/regras_itens.h"
#include "servidor/contas/personagens.h"
#include "servidor/ficha/negocio.h"
#include "servidor/jogo/correio/correio_servidor.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/servidor.h"

namespace {

constexpr const char *MOTIVO = "leilao-fazenda", *NAO_ACHEI = "Leilão não encontrado.",
                     *DE_GUILDA = "A fazenda da guilda não vai a leilão.",
                     *TAXA_VENCIDA = "A taxa desta fazenda está vencida: pague antes de vender.",
                     *MESMA_PESSOA = "Personagens da mesma conta não compram fazenda um do outro.",
                     *SEM_DINHEIRO =
                         "Dinheiro insuficiente (o valor do lance fica guardado até o leilão acabar).";

struct Regras {
    // `passo` and `taxa` are fractions: on a bid of 100 a step of 0.05 asks for 105 next, and a
    // fee of 0.1 would leave the seller 90.
    double preco_min = 1, passo = 0.05, taxa = 0, decidir = 24;  // hours
    Valor duracoes;
    void campos(auto&& f) {
        f.ou("precoMin", preco_min), f.ou("passo", passo), f.ou("taxa", taxa);
        f.ou("decidirHoras", decidir), f("duracoesHoras", duracoes);
    }
};
const Regras& regras() { return ajustes<Regras>("farm", "leilao"); }

// Money that a player names; 0 for what is none.
double dinheiro(const Valor& v) {
    // Rounds halves up, so 99.5 becomes 100. What is not finite, or reaches 1e15, becomes 0, so
    // the later cast to a 64-bit integer stays in range.
    const double n = std::floor(JS::num(v) + 0.5);
    return std::isfinite(n) && std::abs(n) < 1e15 ? n : 0;
}

}  // namespace

// --- the list ---

Valor LeiloesDeFazendas::lote(const Valor& id) {
    // Closed lots are not found, just like ids that are no whole number, so callers give one
    // answer for both.
    const auto n = SocialServidor::inteiro(id);
    return n ? s_.banco.linha("SELECT * FROM fazenda_lotes WHERE id = ? AND estado = 'aberto'", {*n})
             : Valor();
}

Valor LeiloesDeFazendas::topo(const Valor& lote) {
    // Of equal bids the earliest, by `id`, is on top.
    return s_.banco.linha("SELECT * FROM fazenda_lances WHERE loteId = ? ORDER BY valor DESC, id LIMIT 1",
                          {lote["id"]});
}

Valor LeiloesDeFazendas::abertos() {
    const Valor r = lista();
    for (const Valor& l :
         s_.banco.linhas("SELECT * FROM fazenda_lotes WHERE estado = 'aberto' ORDER BY id")) {
        const Valor f = s_.fazendas->fazenda(l["fazendaId"].texto()), lances = lista();
        Valor maior;
        // Rising, with equal bids in reverse order of `id`, so that the last row is the one `topo`
        // would choose and `maior` ends up with its value. Without bids it stays null.
        for (const Valor& b : s_.banco.linhas(
                 "SELECT * FROM fazenda_lances WHERE loteId = ? ORDER BY valor, id DESC", {l["id"]})) {
            lances.juntar(dic({{"bidderId", "p" + JS::texto(b["compradorId"])},
                               {"nick", b["nome"]},
                               {"valor", b["valor"]},
                               {"t", b["t"]}}));
            maior = b["valor"];
        }
        r.juntar(dic({{"id", l["id"]},
                      {"farmId", l["fazendaId"]},
                      {"farm", f.nulo() ? Valor() : FazendasServidor::publica(f)},
                      {"sellerId", "p" + JS::texto(l["vendedorId"])},
                      {"sellerNick", l["vendedorNome"]},
                      {"minimo", l["minimo"]},
                      {"inicio", l["inicio"]},
                      {"until", l["ate"]},
                      {"horas", JS::round((l["ate"].real() - l["inicio"].real()) / HORA_MS)},
                      {"lances", lances},
                      {"topo", maior}}));
    }
    return r;
}

void LeiloesDeFazendas::avisar() {
    // The list is read after the commit, not when this is called: inside a transaction it might
    // show a lot that is then rolled back.
    s_.banco.depois_de_gravar([this] {
        s_.rede.avisar(s_.presentes.todos(), "fazenda:lotes", dic({{"l", abertos()}}));
    });
}

void LeiloesDeFazendas::dizer(const Valor& quem, const std::string& texto) {
    s_.correio->noticia(quem.inteiro(), "Leilão de fazendas", texto, "Leiloeiro");
}

// --- money that was held ---

// Who was deleted meanwhile gets nothing, and holds nobody up.
bool LeiloesDeFazendas::devolver(const Valor& lance) {
    const int64_t quem = lance["compradorId"].inteiro();
    if (s_.banco.valor("SELECT 1 FROM personagens WHERE id = ?", {quem}).nulo()) return true;
    // False means that the gold did not get back to him. The caller must then let its whole change
    // fail, or the bid would be lost to him.
    return !s_.mex
                ->mexer(quem, [&](const Valor& ch) { RegrasItens::receber(ch, lance["valor"].real()); },
                        {.motivo = MOTIVO})
                .tem("erro");
}

bool LeiloesDeFazendas::encerrar(const Valor& l, const char* estado) {
    // Kept outside the transaction because the letter after it still needs the bidder and the sum.
    const Valor maior = topo(l);
    const bool ok = s_.banco.transacao([&] {
        if (!s_.banco.executar("UPDATE fazenda_lotes SET estado = ? WHERE id = ?", {estado, l["id"]}))
            return false;
        // Without the refund the lot does not close; it stays open with the bid on top.
        if (!maior.nulo() && !devolver(maior)) return false;
        const Valor f = s_.fazendas->fazenda(l["fazendaId"].texto());
        // A farm that is gone, or bears the mark of another lot, is left alone. That is still a
        // success: the lot closes and the refund holds.
        if (f.nulo() || f["leilao"] != l["id"]) return true;
        const Valor nova = f.clonar();
        nova.tirar("leilao");
        if (!s_.fazendas->salvar(nova)) return false;
        s_.fazendas->sincronizar_homes(nova["donoId"].inteiro());
        s_.fazendas->avisar(nova["id"].texto(), nova);
        return true;
    });
    if (!ok) return false;
    // Written after the commit, so nobody reads of gold that did not come back.
    if (!maior.nulo())
        dizer(maior["compradorId"],
              frase("O leilão da fazenda de %s acabou sem venda: seu lance de %s de ouro voltou.",
                    l["vendedorNome"], Moeda::milhar(maior["valor"].real())));
    avisar();
    return true;
}

void LeiloesDeFazendas::vencer() {
    // Bidding ends at `ate`, and then the seller has `decidir` hours to accept. With 24, a lot
    // that ended 25 hours ago is closed and one that ended 23 hours ago waits. A lot that fails to
    // close stays 'aberto' and is found again by the next call.
    const double ate = JS::agora() - regras().decidir * HORA_MS;
    // An earlier server sold farms of guilds, too.
    for (const Valor& l :
         s_.banco.linhas("SELECT * FROM fazenda_lotes WHERE estado = 'aberto' AND (ate < ? OR "
                         "fazendaId IN (SELECT id FROM fazendas WHERE guildaId IS NOT NULL))",
                         {static_cast<int64_t>(ate)}))
        encerrar(l, "vencido");
}

bool LeiloesDeFazendas::cancelar(const Valor& fazenda) {
    const std::vector<Valor> dela = s_.banco.linhas(
        "SELECT * FROM fazenda_lotes WHERE estado = 'aberto' AND fazendaId = ?", {fazenda["id"]});
    // True, too, for a farm with no open lot. Stops at the first lot that does not close; those
    // closed before it stay closed.
    return std::ranges::all_of(dela, [&](const Valor& l) { return encerrar(l, "cancelado"); });
}

// Those before him have had their money back: none of their bids can take the place of his.
void LeiloesDeFazendas::foi_apagado(int64_t comprador) {
    for (const Valor& l :
         s_.banco.linhas("SELECT * FROM fazenda_lotes l WHERE estado = 'aberto' AND EXISTS "
                         "(SELECT 1 FROM fazenda_lances WHERE loteId = l.id AND compradorId = ?)",
                         {comprador})) {
        // If somebody has bid over him, the lot goes on as it is. Otherwise all its bids are
        // deleted, not just his, so `topo` finds nothing and `lance` asks for `minimo` again.
        if (topo(l)["compradorId"].inteiro() != comprador ||
            !s_.banco.executar("DELETE FROM fazenda_lances WHERE loteId = ?", {l["id"]}))
            continue;
        dizer(l["vendedorId"],
              "Quem deu o maior lance na sua fazenda deixou o jogo: os lances recomeçam do mínimo.");
        avisar();
    }
}

bool LeiloesDeFazendas::mesma_pessoa(int64_t vendedor, int64_t comprador) {
    return s_.pers->conta(vendedor) == s_.pers->conta(comprador);
}

// --- what players ask ---

Valor LeiloesDeFazendas::leiloar(const Conexao::Ref& cx, const Valor& m) {
    const Regras& r = regras();
    const Valor f = s_.fazendas->fazenda(m["id"].texto());
    if (f.nulo() || f["donoId"].inteiro() != cx->pers_id())
        return recusa("Só o dono põe a fazenda no leilão.");
    if (!f["guildId"].nulo()) return recusa(DE_GUILDA);
    if (TerraDeTreino::emprestada(f)) return recusa("Terreno de treino é emprestado: não vai a leilão.");
    if (Imposto::vencido(f)) return recusa(TAXA_VENCIDA);
    const double minimo = dinheiro(m["minimo"]), horas = JS::num(m["horas"]);
    if (minimo < r.preco_min) return recusa(frase("Lance mínimo de pelo menos %s de ouro.", r.preco_min));
    // Without durations in the settings, 24 hours is the one choice.
    const Valor duracoes = r.duracoes.vazio() ? lista({24}) : r.duracoes;
    if (std::ranges::none_of(duracoes.elementos(), [&](const Valor& h) { return h.real() == horas; }))
        return recusa("Duração inválida.");
    // One open lot for each farm: the farm's `leilao` can hold a single id.
    if (!s_.banco.valor("SELECT 1 FROM fazenda_lotes WHERE estado = 'aberto' AND fazendaId = ?", {f["id"]})
             .nulo())
        return recusa("Essa fazenda já está no leilão.");

    const int64_t agora = Banco::agora();
    // Marked on a clone, so that the farm in use stays unmarked if the transaction fails.
    const Valor nova = f.clonar();
    const bool ok = s_.banco.transacao([&] {
        const int64_t id = s_.banco.inserir(
            "INSERT INTO fazenda_lotes (fazendaId, vendedorId, vendedorNome, minimo, inicio, ate, estado) "
            "VALUES (?, ?, ?, ?, ?, ?, 'aberto')",
            {f["id"], cx->pers_id(), cx->pers->nome, static_cast<int64_t>(minimo), agora,
             agora + static_cast<int64_t>(horas * HORA_MS)});
        nova.por("leilao", id);
        // The lot, the mark on the farm and the seller's own record go together; an `id` of 0
        // means that the lot was not written, and rolls back as well.
        return id && s_.fazendas->salvar(nova) && !s_.fazendas->sincronizar_homes(cx->pers_id()).tem("erro");
    });
    if (!ok) return recusa(NAO_GRAVOU);
    s_.fazendas->avisar(f["id"].texto(), nova);
    avisar();
    s_.banco.registrar(cx, "fazenda:leiloar",
                       frase("%s: %s %s por no mínimo %s", cx->pers->nome, f["kind"], f["id"], minimo));
    return feito();
}

Valor LeiloesDeFazendas::lance(const Conexao::Ref& cx, const Valor& m) {
    const Valor l = lote(m["lote"]);
    if (l.nulo()) return recusa("Esse leilão acabou.");
    if (l["vendedorId"].inteiro() == cx->pers_id()) return recusa("Essa fazenda é sua.");
    if (mesma_pessoa(l["vendedorId"].inteiro(), cx->pers_id())) return recusa(MESMA_PESSOA);
    const int64_t agora = Banco::agora();
    // The lot is still open then, but just for the seller's decision; `vencer` closes it later if
    // he makes none.
    if (agora > l["ate"].inteiro()) return recusa("Os lances já encerraram: o dono está decidindo.");
    const Valor maior = topo(l);
    // Rounded first: 100 and a twentieth make 105, whatever the machine's fractions say.
    const double valor = dinheiro(m["valor"]),
                 menor = maior.nulo() ? l["minimo"].real()
                                      : std::ceil(maior["valor"].real() * (1 + regras().passo) - 1e-6);
    // The first bid need only reach `minimo`. After that the step is rounded up to whole gold: on
    // 101 at 0.05 it is 106.05, so 107 is asked for.
    if (valor < menor) return recusa(frase("O lance precisa ser de pelo menos %s de ouro.", menor));

    // Who raises his own bid pays the difference: with 100 held and a new bid of 120 he pays 20.
    // The hold is then 120, the value of the new top row, which is what a refund would give back.
    const bool dele = maior["compradorId"].inteiro() == cx->pers_id();
    const double paga = valor - (dele ? maior["valor"].real() : 0);
    // The refund of the one before, the new row and the payment are one deal. A text from either
    // function refuses it, so nobody is paid back for a bid that was not replaced.
    const Valor r = negocio(
        s_, cx->pers_id(), MOTIVO,
        [&] {
            if (!maior.nulo() && !dele && !devolver(maior)) return NAO_GRAVOU;
            return s_.banco.inserir(
                       "INSERT INTO fazenda_lances (loteId, compradorId, nome, valor, t) "
                       "VALUES (?, ?, ?, ?, ?)",
                       {l["id"], cx->pers_id(), cx->pers->nome, static_cast<int64_t>(valor), agora})
                       ? ""
                       : NAO_GRAVOU;
        },
        [&](const Valor& ch) { return RegrasItens::pagar(ch, paga) ? "" : SEM_DINHEIRO; });
    if (r.tem("erro")) return r;
    if (!maior.nulo() && !dele)
        dizer(maior["compradorId"], frase("Seu lance na fazenda de %s foi superado: %s de ouro voltaram.",
                                          l["vendedorNome"], Moeda::milhar(maior["valor"].real())));
    avisar();
    return feito();
}

// The farm and all that is said of it pass to who bid most. What its old owner grew there stays behind.
std::string LeiloesDeFazendas::vender(const Valor& l, const Valor& maior, double liquido, Valor& nova) {
    const Valor f = s_.fazendas->fazenda(l["fazendaId"].texto());
    const int64_t vendedor = l["vendedorId"].inteiro(), comprador = maior["compradorId"].inteiro();
    // Emptied first, while the farm's `donoId` still names the seller.
    s_.fazendas->esvaziar(f);
    nova = f.clonar();
    // `ownerId` repeats `donoId` with a letter before it (42 and "p42"), so the two have to change
    // together.
    nova.por("donoId", comprador), nova.por("ownerId", "p" + std::to_string(comprador));
    nova.por("ownerNick", maior["nome"]), nova.por("auth", lista()), nova.por("viaLeilao", true);
    nova.dic_em("quadras"), nova.tirar("leilao");
    // A text from here or below makes `aceitar` roll all of it back, so the farm does not change
    // hands without the payment.
    if (!s_.fazendas->salvar(nova) ||
        !s_.banco.executar("UPDATE fazenda_lotes SET estado = 'vendido' WHERE id = ?", {l["id"]}))
        return NAO_GRAVOU;
    // The seller gets his gold in the same change that brings his homes up to date. Nothing is
    // taken from the buyer here: he paid when he bid.
    const Valor r = s_.fazendas->sincronizar_homes(
        vendedor,
        [&](const Valor& ch) {
            RegrasItens::receber(ch, liquido);
            return "";
        },
        MOTIVO);
    if (r.tem("erro")) return r["erro"].texto();
    return s_.fazendas->sincronizar_homes(comprador)["erro"].texto();
}

Valor LeiloesDeFazendas::aceitar(const Conexao::Ref& cx, const Valor& m) {
    const Valor l = lote(m["lote"]);
    if (l.nulo() || l["vendedorId"].inteiro() != cx->pers_id()) return recusa(NAO_ACHEI);
    // The time is not checked: the seller may accept the top bid before `ate` has come.
    const Valor maior = topo(l), f = s_.fazendas->fazenda(l["fazendaId"].texto());
    if (maior.nulo()) return recusa("Ninguém deu lance ainda.");
    if (f.nulo() || f["donoId"].inteiro() != cx->pers_id())
        return recusa("A fazenda não está mais com você.");
    if (!f["guildId"].nulo()) return recusa(DE_GUILDA);
    // So the buyer always has the time of grace before him.
    if (Imposto::vencido(f)) return recusa(TAXA_VENCIDA);
    if (mesma_pessoa(cx->pers_id(), maior["compradorId"].inteiro())) return recusa(MESMA_PESSOA);

    // The buyer has paid `valor` in full and the fee comes off the seller's side: of 1000 at a
    // `taxa` of 0.1 he gets 900, and nobody receives the rest.
    const double valor = maior["valor"].real(), liquido = JS::round(valor * (1 - regras().taxa));
    std::string nao = NAO_GRAVOU;
    Valor nova;
    // `vender` leaves its reason in `nao`. If it had none and the transaction failed all the same,
    // the general refusal stands in for the empty text.
    if (!s_.banco.transacao([&] { return (nao = vender(l, maior, liquido, nova)).empty(); }))
        return recusa(nao.empty() ? NAO_GRAVOU : nao);
    s_.fazendas->avisar(f["id"].texto(), nova);
    avisar();
    dizer(maior["compradorId"],
          frase("%s aceitou seu lance: a fazenda é sua por %s de ouro! Ela já está no mapa.", cx->pers->nome,
                Moeda::milhar(valor)));
    s_.banco.registrar(cx, "fazenda:vendida",
                       frase("%s → %s: %s %s por %s (líquido %s)", cx->pers->nome, maior["nome"], f["kind"],
                             f["id"], valor, liquido));
    return feito({{"comprador", maior["nome"]}, {"valor", valor}, {"liquido", liquido}});
}

Valor LeiloesDeFazendas::desistir(const Conexao::Ref& cx, const Valor& m) {
    const Valor l = lote(m["lote"]);
    if (l.nulo() || l["vendedorId"].inteiro() != cx->pers_id()) return recusa(NAO_ACHEI);
    // Allowed at any time while the lot is open, also with bids on it: `encerrar` gives the
    // highest one back.
    return encerrar(l, "cancelado") ? feito() : recusa(NAO_GRAVOU);
}
