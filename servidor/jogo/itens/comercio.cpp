/*
 * Handles what a character buys from and sells to the shops. A purchase is first looked up in the
 * shop and item tables, then checked and delivered inside one edit of the character's record; a
 * sale does its checks, payout and progress event in one edit too. In both, the callback returns
 * an empty text for success and the reason for a refusal otherwise. The line in the log is written
 * after the edit, and not at all if it came back with an error.
 */
#include "servidor/jogo/itens/comercio.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/inteiros.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/personagem.h"
#include "comum/regras/fazendas/regras_cercado.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_oficios.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/jogo/guildas/guildas.h"
#include "servidor/jogo/missoes/progresso_servidor.h"
#include "servidor/jogo/veiculos/poroes.h"
#include "servidor/servidor.h"

namespace {

constexpr double QTD_MAX = 1000000;
constexpr const char* CHEIO = "Inventário cheio.";
constexpr const char* JA_COMPROU =
    "Você já comprou esse item (equipamento de nível 1 das lojas iniciais: só 1 de cada por personagem).";

// What is bought joins any stack of its kind, also one that lies in a lent place.
double por_comprado(const Valor& bolsa, const std::string& id, double qtd, bool so_ver = false) {
    // Tops up stacks of the same id first, then fills empty places, and answers how many found
    // room. With a pile of 99, a stack of 90 and one empty place, 20 bought become 9 and 11. With
    // so_ver it counts without writing.
    const double limite = RegrasItens::pilha(id);
    double postos = 0;
    for (const Valor& lugar : bolsa.elementos()) {
        // A thing with meta is passed over, so plain goods do not mix with it.
        if (lugar["id"].vista() != id || !lugar["meta"].nulo()) continue;
        const double tem = RegrasItens::quantos(lugar), mais = std::clamp(limite - tem, 0.0, qtd - postos);
        if (!so_ver && mais > 0) lugar.por("qty", tem + mais);
        postos += mais;
    }
    for (size_t i = 0; i < bolsa.tamanho() && postos < qtd; ++i) {
        if (!bolsa[i].nulo()) continue;
        const double mais = std::min(limite, qtd - postos);
        if (!so_ver) bolsa.por(i, dic({{"id", id}, {"qty", mais}}));
        postos += mais;
    }
    return postos;
}

// Marks {id: true} in a record of the character.
void marcar(const Valor& ch, const char* onde, const std::string& qual) { ch.dic_em(onde).por(qual, true); }

double animais_de(const Valor& ch) {
    // Animals still in the bag, bank or chest count like those already placed, so 6 on the farm
    // and 3 in the bag make 9 against the limit.
    auto todos = static_cast<double>(ch["fazendaSrv"]["animais"].tamanho());
    for (const char* onde : {"inventory", "bankItems", "houseChest"})
        for (const Valor& lugar : ch[onde].elementos())
            if (RegrasItens::def(lugar["id"].vista())["use"].vista() == "placeAnimal")
                todos += RegrasItens::quantos(lugar);
    return todos;
}

}  // namespace

// What one purchase needs, looked up before the record is opened. It holds cx by reference and
// lives no longer than comprar; total needs oferta to be set, which comprar checks first.
struct Comercio::Compra {
    const Conexao::Ref& cx;
    std::string loja, id;
    Valor ficha, def, qtd_pedida;  // the shop's record, the item's
    std::optional<RegrasItens::Oferta> oferta;
    bool unica = false, de_graca = false;
    double qtd() const { return qtd_pedida.real(); }
    double total() const { return oferta->preco * qtd(); }
    std::string_view uso() const { return def["use"].vista(); }
};

Valor Comercio::comprar(const Conexao::Ref& cx, const Valor& m) {
    Compra c{.cx = cx,
             .loja = m["loja"].texto(),
             .id = m["itemId"].texto(),
             .ficha = dados().obter("items")["shops"][m["loja"].vista()],
             .def = RegrasItens::def(m["itemId"].vista()),
             .qtd_pedida = m["qtd"],
             .oferta = RegrasItens::loja_vende(m["loja"].vista(), m["itemId"].vista()),
             .de_graca = cx->admin() && JS::v(m["infinito"])};
    // A shop switched off in the table is refused before the lookups are judged; a missing ativo
    // counts as on.
    const Valor gratis = dados().obter("cities")["freeItens"];
    if (c.loja == JS::ou(gratis["shop"], "freeitens") && !gratis["ativo"].logico(true))
        return recusa("A loja FREE ITENS não existe mais.");
    if (!c.ficha.eh_dic() || c.def.nulo()) return recusa("Loja ou item desconhecido.");
    if (!c.oferta) return recusa("Esse NPC não vende esse item.");
    if (!inteiro_entre(c.qtd_pedida, 1, QTD_MAX)) return recusa("Quantidade inválida.");
    // Reads oferta, so it stands after the check that there is one; offers with a lote are not
    // held to one for each character.
    c.unica = !c.oferta->lote && RegrasItens::compra_unica(c.loja, c.id);

    // Check and delivery share one edit, so the gold and space that were checked are those of the
    // record that is changed.
    const Valor r = s_.mex->mexer(cx->pers_id(),
                                  [&](const Valor& ch) {
                                      const std::string nao = pode_comprar(c, ch);
                                      return nao.empty() ? entregar(c, ch) : nao;
                                  },
                                  {.motivo = "loja"});
    if (r.tem("erro")) return r;
    const double total = c.de_graca ? 0 : c.total();
    registrar(cx, "loja:comprar", c.id, c.qtd(), total, c.loja);
    return feito({{"total", total}});
}

std::string Comercio::pode_comprar(const Compra& c, const Valor& ch) {
    const double qtd = c.qtd();
    if (c.unica && qtd != 1) return "Esse item de nível 1 só pode ser comprado 1 vez.";
    if (c.unica && JS::v(ch["comprasUnicas"][c.id])) return JA_COMPROU;

    const Valor farm = dados().obter("farm");
    if (c.uso() == "claimPlot") {
        if (qtd != 1) return "Pergaminho de fazenda: só 1.";
        const std::string terra = JS::texto(c.def["plot"]);
        // Land for a person is sold once to each character; guild land needs the guild's leader
        // and a guild without land.
        if (!JS::v(farm["plots"][terra]["guilda"])) {
            if (JS::v(ch["pergaminhos"][terra])) return "Você já adquiriu esse pergaminho.";
        } else {
            const Valor guilda = s_.guildas->guilda_de(c.cx->pers_id());
            if (guilda.nulo() || guilda["liderId"].inteiro() != c.cx->pers_id())
                return "Só o líder da guilda compra a fazenda da guilda.";
            if (s_.fazendas->guilda_tem_terra(guilda["guildaId"].inteiro()))
                return "Sua guilda já tem uma fazenda (ou uma em construção).";
        }
    }
    if (c.uso() == "placeAnimal") {
        // The whole quantity must fit: with a limit of 10 and 8 owned, 3 more are refused and 2
        // pass.
        const double limite = RegrasCercado::limite_pessoa(ch["homes"]), tem = animais_de(ch);
        if (tem + qtd > limite)
            return frase("Limite de %s animais (10 a cada 8×8 das suas fazendas; você já tem %s).", limite,
                         tem);
    }
    if (c.uso() == "plant" && !c.cx->admin()) {
        const Valor planta = farm["crops"][JS::texto(c.def["crop"])];
        const std::string prof = JS::ou(planta["prof"], "agricultura");
        const double quer = JS::ou(planta["level"], 1), tem = RegrasOficios::nivel(ch, prof);
        if (quer > tem) return frase("Precisa %s nível %s (você: %s).", prof, quer, tem);
    }
    const double nivel = Personagem::nivel(ch);
    if (const double quer = c.def["nivelCompra"].real(); quer > nivel && !c.cx->admin())
        return frase("Precisa do nível %s (você: %s).", quer, nivel);
    if (!c.de_graca && RegrasItens::bronze(ch) < c.total())
        return "Ouro insuficiente. Derrote monstros para ganhar ouro.";
    // A dry run over the bag, so that missing room is refused before entregar takes any payment.
    if (por_comprado(ch.lista_em("inventory"), c.id, qtd, true) < qtd) return CHEIO;
    return {};
}

// Payment comes first, then the goods, then the marks that pode_comprar reads next time, and the
// progress event last. A failure on the way returns its text before anything is marked.
std::string Comercio::entregar(const Compra& c, const Valor& ch) {
    if (!c.de_graca && !RegrasItens::pagar(ch, c.total())) return "Ouro insuficiente.";
    const Valor bolsa = ch["inventory"];
    // Things to wear that do not pile are made one at a time, each with its own call for
    // attributes; the rest goes through the stacks.
    if (RegrasItens::de_vestir(c.def) && RegrasItens::pilha(c.id) == 1) {
        const Valor& raridade = c.ficha["raridadeFixa"];
        const bool trava = contem(dados().obter("game")["itensTravadosLoja"]["lojas"], c.loja);
        for (double i = 0; i < c.qtd(); ++i) {
            const Valor meta = RegrasItens::garantir_attrs(
                c.id, JS::v(raridade) ? dic({{"rarity", raridade}}) : Valor(), s_.acaso);
            if (trava) meta.por("travadoLoja", true);
            if (RegrasItens::por(bolsa, c.id, 1, meta) < 1) return CHEIO;
        }
    } else if (por_comprado(bolsa, c.id, c.qtd()) < c.qtd()) {
        return CHEIO;
    }
    if (c.uso() == "claimPlot") marcar(ch, "pergaminhos", JS::texto(c.def["plot"]));
    if (c.unica) marcar(ch, "comprasUnicas", c.id);
    s_.progresso->evento(ch, dic({{"t", "comprar"}, {"item", c.id}, {"qtd", c.qtd()}, {"loja", c.loja}}));
    return {};
}

Valor Comercio::vender(const Conexao::Ref& cx, const Valor& m) {
    const std::string loja = m["loja"].texto();
    const Valor ficha = dados().obter("items")["shops"][loja];
    if (!ficha.eh_dic()) return recusa("Loja desconhecida.");
    const std::string_view pedido = m["lugar"].vista();
    // Any other name of a place falls back to the bag, so a request cannot name some further list
    // of the record.
    const std::string onde(pedido == "boatFish" || pedido == "vehicleCargo" ? pedido : "inventory");
    if (onde != "inventory" && !poroes::alcanca(cx, onde, *s_.mapa)) return recusa(poroes::LONGE);

    // These are filled inside the callback and read after it, for the log and the answer.
    std::string id;
    const double qtd = m["qtd"].real();
    double total = 0;
    bool travado = false;
    const Valor r = s_.mex->mexer(
        cx->pers_id(),
        [&](const Valor& ch) -> std::string {
            const Valor lugares = ch[onde];
            // An empty list gives an upper bound of -1, so no slot passes.
            if (!inteiro_entre(m["slot"], 0, static_cast<double>(lugares.tamanho()) - 1))
                return "Esse espaço está vazio.";
            const auto i = static_cast<size_t>(m["slot"].real());
            const Valor coisa = lugares[i], &meta = coisa["meta"];
            id = coisa["id"].texto();
            if (id.empty()) return "Esse espaço está vazio.";
            const double tem = RegrasItens::quantos(coisa);
            if (!inteiro_entre(m["qtd"], 1, tem)) return "Quantidade inválida.";
            // Kept outside the callback so that the refusal can carry travado in its answer.
            travado = RegrasItens::travado(meta);
            if (travado) return RegrasItens::MSG_TRAVADO;
            const bool peixe = RegrasItens::eh_peixe(id);
            if (meta.eh_dic() && !peixe && qtd != 1) return "Item com atributos: venda um de cada vez.";
            if (!RegrasItens::loja_compra(loja, id)) return "Esse NPC não compra esse item.";
            if (onde != "inventory" && !contem(ficha["buys"], "peixe"))
                return "Esse NPC só compra o que está na sua mochila.";

            // Priced while the item still lies in its place, before the quantity changes.
            total = RegrasItens::total_venda(ch, id, meta, qtd);
            // Selling 3 of 10 leaves 7. A bag place that is sold out becomes null and the others
            // keep their positions; in the boat or vehicle the entry is taken out of the list
            // instead.
            if (qtd < tem)
                coisa.por("qty", tem - qtd);
            else if (onde == "inventory")
                lugares.por(i, Valor());
            else
                lugares.tirar_em(i);
            RegrasItens::receber(ch, total);
            s_.progresso->evento(
                ch, dic({{"t", "vender"}, {"item", id}, {"qtd", qtd}, {"bronze", total}, {"peixe", peixe}}));
            return {};
        },
        {.motivo = "loja"});
    if (r.tem("erro")) {
        if (travado) r.por("travado", true);
        return r;
    }
    registrar(cx, "loja:vender", id, qtd, total, loja);
    return feito({{"total", total}, {"item", id}});
}

void Comercio::registrar(const Conexao::Ref& cx, const char* tipo, const std::string& item, double qtd,
                         double total, const std::string& loja) {
    s_.banco.registrar(cx, tipo, frase("%s: %s ×%s por %s (%s)", cx->pers->nome, item, qtd, total, loja));
}
