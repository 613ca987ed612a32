/*
 * Runs the auction: players put up items from their bags, others buy all or part of them, and
 * unsold goods and earned money wait in a box until collected. The tables hold the lasting state,
 * where a quantity above zero means an open offer. ofertas_ is an index of the open ones in
 * memory, used for searching and for finding expired ones, and must follow every opening and
 * closing, also when a transaction is undone. Goods and money of a player change through negocio
 * or mexer, together with the rows they belong to.
 */
#include "servidor/jogo/leilao/leilao_servidor.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <vector>

#include "comum/ajustes.h"
#include "comum/duracao.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/texto.h"
#include "motor/valores/json.h"
#include "servidor/ficha/negocio.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/jogo/passe/passe_servidor.h"
#include "servidor/jogo/social/social_servidor.h"
#include "servidor/servidor.h"

namespace {

// Stands for no upper limit when a search names none.
constexpr double NIVEL_MAX = 9999;
constexpr size_t BUSCA_MAX = 40;
constexpr const char *QTD_INVALIDA = "Quantidade inválida.", *MUDOU = "A mochila mudou: tente de novo.",
                     *NAO_CABE = "Mochila sem espaço para esse item.";

struct Regras {
    double duracao = 48, taxa = 0, max_anuncios = 20, por_pagina = 40, qtd_max = 9999, preco_min = 1,
           preco_max = 1e9;
    Valor duracoes, proibidos;

    void campos(auto&& f) {
        f.ou("duracaoHoras", duracao), f.ou("taxaPct", taxa), f.ou("maxAnuncios", max_anuncios);
        f.ou("porPagina", por_pagina), f.ou("qtdMax", qtd_max), f.ou("precoMin", preco_min);
        f.ou("precoMax", preco_max), f("duracoesHoras", duracoes), f("proibidos", proibidos);
    }
    // Without a configured list, the single default duration is the only choice offered.
    Valor horas() const { return duracoes.vazio() ? lista({duracao}) : duracoes; }
};
const Regras& ajuste() { return ajustes<Regras>("servidor", "leilao"); }

// A whole number out of a request; a missing one is none here.
std::optional<int64_t> inteiro(const Valor& v) {
    return v.nulo() ? std::nullopt : SocialServidor::inteiro(v);
}

Valor meta_de(const Valor& linha) { return json_ou_nulo(linha["meta"].vista()); }

// Name, level, rarity and category are not in the row: they are worked out from the item and its
// attributes whenever an offer is shown.
Valor publico(const Valor& a) {
    const Valor meta = meta_de(a);
    const Ofertas::Coisa c = Ofertas::coisa(a["itemId"].vista(), meta);
    return dic({{"id", a["id"]},
                {"itemId", a["itemId"]},
                {"meta", meta},
                {"qtd", a["qtd"]},
                {"precoUnit", a["precoUnit"]},
                {"vendedor", a["persNome"]},
                {"vendedorId", a["persId"]},
                {"expira", a["expira"]},
                {"nome", c.nome},
                {"nivel", c.nivel},
                {"raridade", c.raridade},
                {"categoria", c.categoria}});
}

}  // namespace

// --- the list ---

void LeilaoServidor::trocaram_jogadores() {
    // The index is rebuilt from the open offers alone. Sold, cancelled and expired ones remain in
    // the table with quantity 0 and are left out.
    ofertas_.esvaziar();
    const std::vector<Valor> todos = s_.banco.linhas(
        "SELECT id, itemId, meta, precoUnit, expira FROM leilao WHERE qtd > 0 ORDER BY precoUnit, id");
    for (const Valor& a : todos)
        ofertas_.por(a["id"].inteiro(), a["itemId"].vista(), meta_de(a), a["precoUnit"].real(),
                     a["expira"].inteiro());
}

// Null for a closed offer as well as for an unknown number, so callers need just one check.
Valor LeilaoServidor::anuncio(int64_t id) {
    return s_.banco.linha("SELECT * FROM leilao WHERE id = ? AND qtd > 0", {id});
}

// Call it inside the transaction that closes the offer: the removal takes effect at once, and the
// undo hook puts the offer back if that transaction fails. The hook holds its own handle on the
// row, since it runs after this method has returned.
void LeilaoServidor::fora_da_lista(const Valor& a) {
    const int64_t id = a["id"].inteiro();
    ofertas_.tirar(id, a["precoUnit"].real());
    s_.banco.ao_desfazer([this, a, id] {
        ofertas_.por(id, a["itemId"].vista(), meta_de(a), a["precoUnit"].real(), a["expira"].inteiro());
    });
}

// What is left of it goes into its seller's box.
bool LeilaoServidor::encerrar(const Valor& a, const char* motivo) {
    const int64_t agora = Banco::agora();
    return s_.banco.transacao([&] {
        fora_da_lista(a);
        // The row is emptied, not deleted. The box gets the quantity as it was read before: of 10
        // put up and 4 sold, the remaining 6 go back.
        return s_.banco.executar("UPDATE leilao SET qtd = 0, fim = ?, fimMotivo = ? WHERE id = ?",
                                 {agora, motivo, a["id"]}) &&
               s_.banco.executar(
                   "INSERT INTO leilao_caixa (persId, itemId, meta, qtd, motivo, criado) "
                   "VALUES (?, ?, ?, ?, ?, ?)",
                   {a["persId"], a["itemId"], a["meta"], a["qtd"], motivo, agora});
    });
}

// The index says what has expired, but the row is read again before closing. If closing fails, the
// undo returns the offer to the index, and the next call tries again. The seller is told only of
// those that were really closed.
void LeilaoServidor::vencer() {
    for (const int64_t id : ofertas_.vencidas(Banco::agora()))
        if (const Valor a = anuncio(id); !a.nulo() && encerrar(a, "vencido"))
            avisar(a["persId"].inteiro(),
                   frase("Seu anúncio de %s venceu: o item voltou para a caixa do Leiloeiro.",
                         RegrasItens::nome(a["itemId"].vista())));
}

void LeilaoServidor::avisar(int64_t quem, const std::string& texto) {
    // Told only after the data is saved, so nobody hears of a sale that was undone. The text is
    // copied, because the caller's string may be gone by then.
    s_.banco.depois_de_gravar([=, this] {
        s_.social->avisar(quem, "aviso", dic({{"texto", texto}, {"leilao", true}}));
    });
}

Valor LeilaoServidor::regras(const Conexao::Ref&, const Valor&) {
    const Valor t = dados().obter("servidor")["leilao"];
    const Valor categorias = lista();
    for (const Valor& c : t["categorias"].elementos())
        categorias.juntar(dic({{"id", c["id"]}, {"nome", c["nome"]}}));
    // The default category is configured apart from the list and comes last.
    categorias.juntar(
        dic({{"id", JS::ou(t["categoriaPadrao"], "outros")}, {"nome", JS::ou(t["nomePadrao"], "Outros")}}));
    const Valor raridades = lista({"Comum", "Incomum", "Raro", "Épico", "Heroico", "Lendário", "Ancestral"});
    return dic({{"categorias", categorias},
                {"raridades", JS::ou(t["raridades"], raridades)},
                {"duracaoHoras", t["duracaoHoras"]},
                {"duracoesHoras", ajuste().horas()},
                {"taxaPct", ajuste().taxa},
                {"maxAnuncios", t["maxAnuncios"]}});
}

Valor LeilaoServidor::listar(const Conexao::Ref&, const Valor& m) {
    // Expired offers are closed first, so they neither appear nor count in the total.
    vencer();
    const auto pagina = std::max<int64_t>(0, inteiro(m["pagina"]).value_or(0));
    const auto tamanho = static_cast<size_t>(std::max(1.0, ajuste().por_pagina));
    // A missing maximum and a maximum of 0 both mean no limit.
    const auto max = static_cast<double>(inteiro(m["nivelMax"]).value_or(0));
    // Pages count from 0: with 40 to a page, page 2 skips 80 offers. A negative page has become 0,
    // and the page size is at least 1, so the skip is never negative.
    const Ofertas::Achadas achadas =
        ofertas_.achar({.nome = std::string(texto::primeiros(texto::aparado(m["busca"].vista()), BUSCA_MAX)),
                        .categoria = m["categoria"].texto(),
                        .raridade = m["raridade"].texto(),
                        .nivel_min = static_cast<double>(inteiro(m["nivelMin"]).value_or(0)),
                        .nivel_max = max != 0 ? max : NIVEL_MAX},
                       static_cast<size_t>(pagina) * tamanho, tamanho);
    const Valor anuncios = lista();
    for (const int64_t id : achadas.ids) anuncios.juntar(publico(anuncio(id)));
    return dic(
        {{"anuncios", anuncios}, {"total", achadas.total}, {"pagina", pagina}, {"porPagina", tamanho}});
}

Valor LeilaoServidor::meus(const Conexao::Ref& cx, const Valor&) {
    vencer();
    const Valor anuncios = lista(), caixa = lista();
    const std::vector<Valor> dele = s_.banco.linhas(
                                 "SELECT * FROM leilao WHERE persId = ? AND qtd > 0 ORDER BY id DESC",
                                 {cx->pers_id()}),
                             guardado = s_.banco.linhas(
                                 "SELECT * FROM leilao_caixa WHERE persId = ? ORDER BY id", {cx->pers_id()});
    for (const Valor& a : dele) anuncios.juntar(publico(a));
    for (const Valor& l : guardado) {
        // A row that holds only money has no item, so its name is null.
        const std::string item = l["itemId"].texto();
        caixa.juntar(dic({{"id", l["id"]},
                          {"itemId", l["itemId"]},
                          {"meta", meta_de(l)},
                          {"qtd", l["qtd"]},
                          {"bronze", l["bronze"]},
                          {"motivo", l["motivo"]},
                          {"nome", item.empty() ? Valor() : Valor(RegrasItens::nome(item))}}));
    }
    return dic({{"anuncios", anuncios}, {"caixa", caixa}});
}

// --- selling ---

Valor LeilaoServidor::vender(const Conexao::Ref& cx, const Valor& m) {
    // Done before the offers are counted, so expired ones don't use up the seller's limit.
    vencer();
    const Regras& r = ajuste();
    const auto slot = inteiro(m["slot"]), qtd = inteiro(m["qtd"]), preco = inteiro(m["precoUnit"]);
    const auto quantos = static_cast<double>(qtd.value_or(0)), cada = static_cast<double>(preco.value_or(0));
    // A missing number is refused apart from a bad one, since value_or has turned it into 0, which
    // is not what was asked.
    if (!slot || !qtd || quantos < 1 || quantos > r.qtd_max) return recusa(QTD_INVALIDA);
    if (!preco || cada < r.preco_min || cada > r.preco_max)
        return recusa(frase("Preço por unidade inválido (de %s a %s de ouro).", r.preco_min, r.preco_max));
    const Valor tem =
        s_.banco.valor("SELECT COUNT(*) FROM leilao WHERE persId = ? AND qtd > 0", {cx->pers_id()});
    if (tem.real() >= r.max_anuncios)
        return recusa(frase("Você já tem %d anúncios (máximo %s).", tem, r.max_anuncios));

    // A negative slot never reaches the bag: it becomes an empty value and is refused like an
    // empty place.
    const Valor lugar = *slot < 0 ? Valor() : cx->ch["inventory"][*slot];
    const std::string id = lugar["id"].texto();
    if (id.empty()) return recusa("Esse espaço da mochila está vazio.");
    if (RegrasItens::travado(lugar["meta"])) {
        const Valor nao = recusa(RegrasItens::MSG_TRAVADO);
        // The extra key lets the receiver tell a locked item from other refusals without reading
        // the text.
        nao.por("travado", true);
        return nao;
    }
    if (RegrasItens::def(id).nulo()) return recusa("Item desconhecido.");
    if (RegrasItens::proibido(id, r.proibidos))
        return recusa(frase("%s não pode ir a leilão.", RegrasItens::nome(id)));
    if (quantos > RegrasItens::quantos(lugar))
        return recusa(frase("Você só tem %s.", RegrasItens::quantos(lugar)));

    // Only a duration from the list is accepted. If the list is 12, 24 and 48 and the default 48,
    // a request for 13 gives 48 hours, without a refusal.
    double horas = r.duracao;
    for (const Valor& h : r.duracoes.elementos())
        if (h.real() == JS::num(m["horas"])) horas = h.real();
    // A copy of what is being sold. The sheet is checked against it when the item is taken, so a
    // bag that has changed meanwhile stops the sale.
    const Valor linha = dic({{"slot", *slot}, {"id", id}, {"qtd", *qtd}, {"meta", lugar["meta"].clonar()}});
    const int64_t agora = Banco::agora(), expira = agora + static_cast<int64_t>(horas * HORA_MS);
    int64_t numero = 0;
    // The first step writes the offer, the second takes the item out of the bag. A text from
    // either refuses the deal, so an offer never stands without its goods having been taken.
    const Valor feita = negocio(
        s_, cx->pers_id(), "leilao",
        [&] {
            numero = s_.banco.inserir(
                "INSERT INTO leilao (persId, persNome, itemId, meta, qtdInicial, qtd, precoUnit, criado, "
                "expira) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)",
                {cx->pers_id(), cx->pers->nome, id, linha["meta"], *qtd, *qtd, *preco, agora, expira});
            // Number 0 means that the row was not inserted.
            if (!numero) return NAO_GRAVOU;
            ofertas_.por(numero, id, linha["meta"], cada, expira);
            // The index is not part of the database, so a later failure, such as an item missing
            // from the bag, has to take the offer out again by this hook.
            s_.banco.ao_desfazer([this, numero, cada] { ofertas_.tirar(numero, cada); });
            return "";
        },
        [&](const Valor& ch) {
            if (!RegrasItens::tirar_linha(ch["inventory"], linha)) return MUDOU;
            RegrasItens::aparar(ch);
            return "";
        });
    if (feita.tem("erro")) return feita;
    s_.banco.registrar(cx, "leilao:anunciar",
                       frase("%s: %s ×%d a %d/un (anúncio %d)", cx->pers->nome, id, *qtd, *preco, numero));
    return feito({{"id", numero}});
}

Valor LeilaoServidor::cancelar(const Conexao::Ref& cx, const Valor& m) {
    const Valor a = anuncio(inteiro(m["id"]).value_or(0));
    // Somebody else's offer gets the same answer as one that doesn't exist. What is cancelled goes
    // into the box, not the bag, so a full bag doesn't prevent it.
    if (a.nulo() || a["persId"].inteiro() != cx->pers_id()) return recusa("Anúncio não encontrado.");
    if (!encerrar(a, "cancelado")) return recusa(NAO_GRAVOU);
    s_.banco.registrar(cx, "leilao:cancelar", frase("%s: anúncio %d", cx->pers->nome, a["id"]));
    return feito();
}

// --- buying ---

// Fewer on the list, money in the seller's box, and the sale in the books.
bool LeilaoServidor::entregar_parte(const Conexao::Ref& cx, const Valor& a, double qtd, double recebido) {
    // Expects a quantity between 1 and what is left, and a running transaction, because its writes
    // belong together and the index may need undoing.
    const int64_t agora = Banco::agora(), n = static_cast<int64_t>(qtd), resta = a["qtd"].inteiro() - n,
                  pago = static_cast<int64_t>(recebido);
    const std::string motivo =
        frase("venda: %s ×%d para %s", RegrasItens::nome(a["itemId"].vista()), n, cx->pers->nome);
    // A partial sale leaves price and expiry as they were, so the index changes only when nothing
    // is left.
    if (resta == 0) fora_da_lista(a);
    // Buying 3 of 10 leaves 7, with end and reason null; buying the other 7 leaves 0 and closes
    // the offer as sold. The books keep both the full price and what the seller received after the
    // fee.
    return s_.banco.executar(
               "UPDATE leilao SET qtd = ?, fim = ?, fimMotivo = ? WHERE id = ?",
               {resta, resta ? Valor() : Valor(agora), resta ? Valor() : Valor("vendido"), a["id"]}) &&
           s_.banco.executar("INSERT INTO leilao_caixa (persId, bronze, motivo, criado) VALUES (?, ?, ?, ?)",
                             {a["persId"], pago, motivo, agora}) &&
           s_.banco.executar(
               "INSERT INTO leilao_vendas (anuncioId, vendedorId, compradorId, itemId, meta, "
               "qtd, precoUnit, total, recebido, quando) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
               {a["id"], a["persId"], cx->pers_id(), a["itemId"], a["meta"], n, a["precoUnit"],
                n * a["precoUnit"].inteiro(), pago, agora});
}

Valor LeilaoServidor::comprar(const Conexao::Ref& cx, const Valor& m) {
    vencer();
    // Read before it is known whether the offer exists; nothing here counts until the null check
    // below has passed.
    const Valor a = anuncio(inteiro(m["id"]).value_or(0)), meta = meta_de(a);
    const std::string id = a["itemId"].texto();
    const auto qtd = static_cast<double>(inteiro(m["qtd"]).value_or(0));
    const int64_t vendedor = a["persId"].inteiro();
    if (a.nulo()) return recusa("Esse anúncio não existe mais.");
    if (vendedor == cx->pers_id()) return recusa("Esse anúncio é seu (cancele em \"Meus anúncios\").");
    if (qtd < 1) return recusa(QTD_INVALIDA);
    if (qtd > a["qtd"].real()) return recusa(frase("Só %{resta|restam} %d.", a["qtd"]));
    const double total = qtd * a["precoUnit"].real();
    // An early answer that spares the transaction. The payment inside the deal checks again.
    if (RegrasItens::bronze(cx->ch) < total) return recusa("Dinheiro insuficiente.");
    if (meta.eh_dic() && qtd > 1) return recusa("Item com atributos: compre um de cada vez.");

    // The exemption is the seller's, because the fee comes out of his share. At 5 percent, 3
    // pieces at 33 cost the buyer 99, and the seller gets 94.05 rounded down, that is 94.
    const double taxa = s_.passe->tem_beneficio(vendedor, "leilaoIsento") ? 0 : ajuste().taxa;
    const Valor r = negocio(
        s_, cx->pers_id(), "leilao",
        [&] { return entregar_parte(cx, a, qtd, std::floor(total * (1 - taxa / 100))) ? "" : NAO_GRAVOU; },
        [&](const Valor& ch) {
            if (!RegrasItens::pagar(ch, total)) return "Dinheiro insuficiente.";
            // por tells how many found room. Fewer than bought refuses the deal, although the
            // money has already been taken from this sheet, so the change must be dropped as a
            // whole.
            if (RegrasItens::por(ch["inventory"], id, qtd, meta) < qtd) return NAO_CABE;
            // Counted on the same sheet, so a purchase that fails gives no progress.
            s_.progresso->evento(ch, dic({{"t", "comprar"}, {"item", id}, {"leilao", true}}));
            return "";
        });
    if (r.tem("erro")) return r;
    s_.banco.registrar(cx, "leilao:comprar",
                       frase("%s comprou %s ×%d de %s por %s (anúncio %d)", cx->pers->nome, id, qtd,
                             a["persNome"], total, a["id"]));
    avisar(vendedor, frase("Leilão: %s comprou %d× %s. O dinheiro está na caixa do Leiloeiro.",
                           cx->pers->nome, qtd, RegrasItens::nome(id)));
    return feito({{"total", total}});
}

// --- the box ---

// Row by row, as far as bag and purse reach: what finds no room stays.
Valor LeilaoServidor::receber(const Conexao::Ref& cx, const Valor&) {
    vencer();
    const std::vector<Valor> caixa =
        s_.banco.linhas("SELECT * FROM leilao_caixa WHERE persId = ? ORDER BY id", {cx->pers_id()});
    if (caixa.empty()) return recusa("A caixa está vazia.");
    // Kept outside the change because the log and the reply need the sums afterwards.
    double ouro = 0, itens = 0;
    int ficou = 0;
    const Valor r = s_.mex->mexer(
        cx->pers_id(),
        [&](const Valor& ch) -> std::string {
            // The bag fills as the rows go in, so each row is measured against the room the
            // earlier ones have left.
            const Valor bolsa = ch["inventory"];
            size_t levadas = 0;
            for (const Valor& l : caixa) {
                const std::string_view id = l["itemId"].vista();
                // Money may be taken in part: with 500 in the row and room for 200 in the purse,
                // 200 are paid and 300 stay.
                const double qtd = id.empty() ? 0 : l["qtd"].real(), tem = l["bronze"].real(),
                             pago = std::min(tem, cabe_no_bolso(ch));
                // An item row goes in whole or not at all. A row without an item always fits.
                const bool coube = qtd <= 0 || RegrasItens::cabe(bolsa, id, qtd, meta_de(l));
                if (coube && qtd > 0) RegrasItens::por(bolsa, id, qtd, meta_de(l)), itens += qtd;
                RegrasItens::receber(ch, pago), ouro += pago;
                const bool inteira = coube && pago == tem;
                // A row can count in both: if only part of its money was taken, something was
                // carried off and something stayed.
                ficou += !inteira, levadas += inteira || pago > 0;
                // The row is deleted or reduced in the same step that fills the bag and purse, or
                // it could be collected twice. If the item fitted but the money didn't, the item
                // is cleared from the row and only the remaining money stays.
                const bool ok =
                    inteira ? s_.banco.executar("DELETE FROM leilao_caixa WHERE id = ?", {l["id"]})
                            : s_.banco.executar(
                                  "UPDATE leilao_caixa SET bronze = ?, qtd = ?, itemId = ? WHERE id = ?",
                                  {static_cast<int64_t>(tem - pago), coube ? Valor(0) : l["qtd"],
                                   coube ? Valor() : l["itemId"], l["id"]});
                if (!ok) return NAO_GRAVOU;
            }
            // When not even one row gave anything, the whole call is a refusal; otherwise a
            // partial collection counts as a success, and ficou tells how many rows remain.
            return levadas ? "" : "Mochila sem espaço para o que está na caixa.";
        },
        {.motivo = "leilao"});
    if (r.tem("erro")) return r;
    s_.banco.registrar(cx, "leilao:receber",
                       frase("%s: %s ouro, %s itens%s", cx->pers->nome, ouro, itens,
                             ficou ? frase(", %d na caixa (mochila cheia)", ficou) : ""));
    return feito({{"bronze", ouro}, {"itens", itens}, {"ficou", ficou}});
}
