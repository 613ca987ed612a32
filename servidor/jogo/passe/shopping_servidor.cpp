/*
 * Sells products for diamonds and lets administrators set prices and balances. Diamonds are kept
 * in `contas`, so the characters of an account share one balance. A purchase takes the diamonds
 * and fills the bag within one `negocio`, and a changed balance is announced after it is stored.
 * The two price commands differ in the `Precos` they fill in and then share the same path into the
 * table `game`.
 */
#include "servidor/jogo/passe/shopping_servidor.h"

#include <algorithm>
#include <map>
#include <set>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/passe/regras_shopping.h"
#include "comum/texto.h"
#include "servidor/admin/admin_servidor.h"
#include "servidor/admin/balanco.h"
#include "servidor/ficha/negocio.h"
#include "servidor/servidor.h"

namespace {

constexpr const char* CHEIA = "Mochila sem espaço.";
// The most an account is credited up to, and also the highest price of a product and the highest
// balance an administrator may set.
constexpr int64_t SALDO_MAX = 1000000000;
// Lengths at which the text of the price log and an unknown id repeated in a refusal are cut.
constexpr size_t LOG_MAX = 400, ID_MAX = 40;

}  // namespace

// What an administrator may set the price of, and how he is told no.
struct ShoppingServidor::Precos {
    // `registro` is the name in the log, `tabela` the key under `game.shopping` that receives the
    // prices, and `campo` the field that holds the price in a request. The last two are the
    // refusals.
    const char *registro, *tabela, *campo, *desconhecido, *invalido;
    int64_t maximo;
    // How many prices one request may bring.
    size_t de_uma_vez;
    std::set<std::string> conhecidos;
};

// The commands keep `this`, so this object has to live as long as they can be called. `s_.admin`
// must already exist here.
ShoppingServidor::ShoppingServidor(Servidor& s) : s_(s) {
    using Cx = const Conexao::Ref&;
    s_.admin->comando("admin:shopping:ler", [this](Cx, const Valor&) { return admin_ler(); });
    s_.admin->comando("admin:shopping:preco", [this](Cx cx, const Valor& m) {
        Precos p{"admin:shopping-preco",
                 "precos",
                 "preco",
                 "Produto que não está na loja: ",
                 "Preço inválido (inteiro de 0 a 1.000.000.000 diamantes).",
                 SALDO_MAX,
                 500,
                 {}};
        // The known ids are collected at each request, so they follow the tables as they are at
        // that moment. Ids of all tabs go into one set, because a price is stored by product id
        // without its tab.
        const Valor abas = dados().obter("game")["shopping"]["abas"];
        for (const Valor& a : abas.elementos())
            for (const auto& produto : RegrasShopping::produtos(a["id"].vista()))
                p.conhecidos.insert(produto.id);
        return admin_precos(cx, m, p);
    });
    s_.admin->comando("admin:shopping:pacote", [this](Cx cx, const Valor& m) {
        Precos p{"admin:shopping-pacote",
                 "precosPacotes",
                 "centavos",
                 "Pacote que não existe: ",
                 "Preço inválido (centavos inteiros de 0 a 100.000.000).",
                 100000000,
                 50,
                 {}};
        for (const auto& pacote : RegrasShopping::pacotes()) p.conhecidos.insert(pacote.id);
        return admin_precos(cx, m, p);
    });
    s_.admin->muda_heroi("admin:diamantes", [this](Cx cx, const Valor& m) { return admin_diamantes(cx, m); });
}

// --- diamonds ---

int64_t ShoppingServidor::saldo(int64_t conta) {
    // A balance below zero is shown and compared as zero.
    return std::max<int64_t>(0,
                             s_.banco.valor("SELECT diamantes FROM contas WHERE id = ?", {conta}).inteiro());
}

bool ShoppingServidor::debitar(int64_t conta, int64_t n) {
    // Zero succeeds without touching the account, as for a free product. A negative amount is
    // refused, since subtracting it would add diamonds.
    if (n <= 0) return n == 0;
    // The balance is tested by the same statement that lowers it, so no other change can come
    // between the two. With 30 diamonds and a price of 50 no row matches, `mudancas` is 0 and the
    // answer is false.
    const bool pagou =
        s_.banco.executar("UPDATE contas SET diamantes = diamantes - ? WHERE id = ? AND diamantes >= ?",
                          {n, conta, n}) &&
        s_.banco.mudancas() == 1;
    if (pagou) avisar(conta);
    return pagou;
}

bool ShoppingServidor::creditar(int64_t conta, int64_t n) {
    if (n <= 0) return n == 0;
    // The sum stops at SALDO_MAX and still counts as credited: 999,999,990 plus 50 is stored as
    // 1,000,000,000. False means that the account was not found or the write failed.
    const bool chegou = s_.banco.executar("UPDATE contas SET diamantes = MIN(diamantes + ?, ?) WHERE id = ?",
                                          {n, SALDO_MAX, conta}) &&
                        s_.banco.mudancas() == 1;
    if (chegou) avisar(conta);
    return chegou;
}

// Everybody who plays with that account reads the new balance.
void ShoppingServidor::avisar(int64_t conta) {
    // The change may be part of a larger one that is still open. Waiting for it to be stored, and
    // reading the balance only then, keeps players from seeing an amount that was undone.
    s_.banco.depois_de_gravar([this, conta] {
        const Valor aviso = dic({{"diamantes", saldo(conta)}});
        for (const Conexao::Ref& cx : s_.presentes.todos())
            if (cx->conta && cx->conta->id == conta) s_.rede.avisar(cx, "shopping:saldo", aviso);
    });
}

// --- the counter ---

Valor ShoppingServidor::ver(const Conexao::Ref& cx, const Valor&) {
    return feito({{"diamantes", saldo(cx->conta->id)}});
}

// The checks before `negocio` give the player a precise reason and change nothing. Balance and
// room are tested again inside it, where the result counts.
Valor ShoppingServidor::comprar(const Conexao::Ref& cx, const Valor& m) {
    if (!RegrasShopping::aberto()) return recusa("A loja está fechada.");
    // The request only names the tab and the product; item and price come from the shop's own
    // table.
    const auto p = RegrasShopping::produto(m["aba"].vista(), JS::texto(m["id"]));
    if (!p) return recusa("Esse produto não está à venda.");
    const Valor def = RegrasItens::def(p->item);
    if (!def.eh_dic()) return recusa("Produto indisponível.");
    if (const std::string nao = RegrasItens::skin_grupo_erro(cx->ch, def); !nao.empty())
        return recusa(frase("Não dá para comprar: %s.", nao));
    if (RegrasShopping::tem(cx->ch, p->item))
        return recusa(frase("Você já tem %s.", RegrasItens::nome(p->item)));
    if (!RegrasItens::cabe(cx->ch["inventory"], p->item, 1)) return recusa(CHEIA);
    const int64_t conta = cx->conta->id, tem = saldo(conta), preco = static_cast<int64_t>(p->preco);
    if (tem < preco) return recusa(frase("Custa %d %{diamante|diamantes} (você tem %d).", preco, tem));

    // The first step changes the account and the second the hero. An empty text means that the
    // step went well, any other is the reason for refusing.
    const Valor r = negocio(
        s_, cx->pers_id(), "shopping",
        [&] { return debitar(conta, preco) ? "" : "Diamantes insuficientes."; },
        [&](const Valor& ch) -> std::string {
            // `por` tells how many found room, so less than 1 means a full bag.
            return RegrasItens::por(ch.lista_em("inventory"), p->item, 1) < 1 ? CHEIA : "";
        });
    if (r.tem("erro")) return r;
    // Reached only when the purchase went through, so refused ones leave no record here.
    s_.banco.registrar(
        cx, "shopping:comprar",
        frase("%s: %s (%s/%s) por %d diamantes", cx->pers->nome, p->item, m["aba"], p->id, preco));
    // The balance is read again after the debit: from 120 diamonds and a price of 50 the player is
    // told 70.
    return feito({{"item", p->item}, {"preco", preco}, {"diamantes", saldo(conta)}});
}

// --- the administrator's side of it ---

Valor ShoppingServidor::admin_ler() {
    const Valor s = dados().obter("game")["shopping"], abas = lista(), pacotes = lista();
    for (const Valor& a : s["abas"].elementos()) {
        // This tab has packages instead of products; they are listed on their own below.
        if (a["tipo"].vista() == "pacotes") continue;
        const Valor produtos = lista();
        for (const auto& p : RegrasShopping::produtos(a["id"].vista()))
            produtos.juntar(dic({{"id", p.id},
                                 {"item", p.item},
                                 {"nome", RegrasItens::nome(p.item)},
                                 {"icone", RegrasItens::def(p.item)["icon"]},
                                 {"grupo", p.grupo},
                                 {"preco", p.preco},
                                 {"base", p.base}}));
        abas.juntar(dic({{"id", a["id"]}, {"nome", JS::ou(a["nome"], a["id"])}, {"produtos", produtos}}));
    }
    for (const auto& p : RegrasShopping::pacotes())
        pacotes.juntar(dic({{"id", p.id},
                            {"nome", p.nome},
                            {"icone", p.icone},
                            {"selo", p.selo},
                            {"diamantes", p.diamantes},
                            {"bonus", p.bonus},
                            {"centavos", p.centavos},
                            {"base", p.base}}));
    return feito({{"moeda", JS::nz(s["moeda"], dic())},
                  {"ativo", RegrasShopping::aberto()},
                  {"abas", abas},
                  {"pacotes", pacotes},
                  {"pagamento", JS::nz(s["pagamento"], dic())}});
}

// Takes a list in `precos`, or the request itself as a list of one. Everything is checked before
// anything is written, so one bad entry refuses the whole request.
Valor ShoppingServidor::admin_precos(const Conexao::Ref& cx, const Valor& m, const Precos& quais) {
    const Valor pedidos = m["precos"].eh_lista() ? m["precos"] : lista({m});
    if (pedidos.vazio() || pedidos.tamanho() > quais.de_uma_vez) return recusa("Nada para mudar.");
    // An id that comes twice keeps its last price: `a` at 10 and then at 20 is stored as 20 and
    // counts as one change. The map also puts the log in order of id.
    std::map<std::string, int64_t> novos;
    for (const Valor& p : pedidos.elementos()) {
        const std::string id = JS::texto(p["id"]);
        if (!quais.conhecidos.contains(id))
            return recusa(quais.desconhecido + std::string(texto::primeiros(id, ID_MAX)) + ".");
        const auto preco = AdminServidor::inteiro(p[quais.campo]);
        // A missing price is refused by a test of its own, so it cannot pass for 0, which is a
        // valid price.
        if (p[quais.campo].nulo() || !preco || *preco < 0 || *preco > quais.maximo)
            return recusa(quais.invalido);
        novos[id] = *preco;
    }
    const Valor precos = dic();
    std::string registro;
    for (const auto& [id, preco] : novos) {
        precos.por(id, preco);
        registro += (registro.empty() ? "" : ", ") + frase("%s=%d", id, preco);
    }
    // Only the ids of this request go into the edit, nested as the table is: `game`, `shopping`,
    // then `precos` or `precosPacotes`.
    const Valor r =
        s_.balanco->editar(cx, dic({{"game", dic({{"shopping", dic({{quais.tabela, precos}})}})}}),
                           "loja de diamantes: " + registro);
    // After a failed edit no table is announced and nothing is logged as changed.
    if (r.tem("erro")) return r;
    s_.admin->avisar_tabelas(r["arquivos"]);
    s_.admin->registrar(quais.registro, cx, std::string(texto::primeiros(registro, LOG_MAX)));
    return feito({{"mudou", novos.size()}});
}

// Sets the balance instead of adding to it: 500 leaves 500, whatever was there. The request names
// a character, but the amount applies to his whole account.
Valor ShoppingServidor::admin_diamantes(const Conexao::Ref& cx, const Valor& m) {
    const auto n = AdminServidor::inteiro(m["diamantes"]);
    if (m["diamantes"].nulo() || !n || *n < 0 || *n > SALDO_MAX)
        return recusa("Valor inválido (0 a 1.000.000.000).");
    // An id that is not an integer is looked up as 0.
    const Valor conta = s_.banco.valor("SELECT contaId FROM personagens WHERE id = ?",
                                       {AdminServidor::inteiro(m["id"]).value_or(0)});
    if (conta.nulo()) return recusa("Personagem não encontrado.");
    if (!s_.banco.executar("UPDATE contas SET diamantes = ? WHERE id = ?", {*n, conta}))
        return recusa(NAO_GRAVOU);
    // Other characters of the account may be online too, so the notice goes out by account.
    avisar(conta.inteiro());
    s_.admin->registrar("admin:diamantes", cx,
                        frase("conta %s (pers %s): diamantes = %d", conta, m["id"], *n));
    return feito({{"diamantes", *n}});
}
