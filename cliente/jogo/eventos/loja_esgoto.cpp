// What the merchant in the sewers sells: one of each for the whole server, or nearly.
#include <algorithm>

#include "cliente/jogo/eventos/esgoto_cliente.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/regras/itens/regras_itens.h"

using namespace kit;

AbaNpc aba_esgoto;

namespace {

constexpr double APAGADA = 0.45;

// Why he cannot have it; "" when he can.
const char* impedido(const Valor& banca, const Valor& o) {
    // Sold out is asked first, so an offer that is both gone and already his reads "Esgotado".
    if (o["qtd"].real() <= 0) return "Esgotado";
    if (contem(banca["jaItens"], o["id"].vista())) return "Você já levou este";
    // Whatever has `pilha` escapes the limit of one equipment. Once `jaComprou` is set, every
    // offer without `pilha` is refused here, while one with it stays open until its own id stands
    // in `jaItens`.
    return !JS::v(o["pilha"]) && JS::v(banca["jaComprou"]) ? "Você já levou 1 equipamento" : "";
}

std::string resta(const Valor& o) {
    if (o["qtd"].real() <= 0) return "esgotado";
    // The count is written for what has `pilha`; for the rest the text is fixed and does not read
    // `qtd`, beyond the test for zero above.
    return JS::v(o["pilha"]) ? frase("%{sobra|sobram} %d no servidor (1 por jogador)", o["qtd"])
                             : "resta 1 no servidor";
}

void comprar(JanelasHud& janelas, const std::string& id) {
    // `id` is captured by value: the callback must own its text, since the string passed in
    // belongs to the button's handler.
    gastar_no_balcao(
        janelas, "loja:comprar", dic({{"itemId", id}, {"qtd", 1}}), [&janelas, id](const Valor&) {
            janelas.hud.jogo.evento("comprar", dic({{"item", id}, {"qtd", 1}, {"loja", "ilegal"}}));
            janelas.hud.jogo.dizer(frase("Comprou 1× %s.", RegrasItens::nome(id)));
        });
}

void oferta(JanelasHud& janelas, No& em, const Valor& banca, const Valor& o, bool gastando) {
    const std::string id = o["id"].texto(), raridade = o["raridade"].texto();
    const Valor def = RegrasItens::def(id);
    // An id that the item rules do not know gets no card at all, since name, level and description
    // would all be lacking.
    if (def.nulo()) return;
    const char* nao = impedido(banca, o);
    auto& f = ficha(em);
    if (*nao) f.opacidade = APAGADA;
    const Valor meta = raridade.empty() ? Valor() : dic({{"rarity", raridade}});
    slot_com_cartao(f.figura, janelas, dic({{"id", id}, {"qty", 1}, {"meta", meta}})).canto.clear();
    // The rarity of the offer itself goes before the one in the item's definition, so the name is
    // coloured as the piece on sale.
    rot(f.texto, RegrasItens::nome(id), 14, RAR_NOME(JS::ou(o["raridade"], def["rarity"]).vista()), 800)
        .quebrar();
    // Built from the left, each part bringing its own separator: with rarity "raro" and level 5 an
    // equipment reads "raro • Nv 5 • resta 1 no servidor", and without a rarity it starts at "Nv
    // 5".
    std::string linha = raridade.empty() ? "" : raridade + " • ";
    if (def["use"].vista() == "equip") linha += frase("Nv %s • ", JS::ou(def["level"], 1));
    rot(f.texto, linha + resta(o), 12, APAGADO, 600).quebrar();
    if (!def["desc"].vista().empty()) rot(f.texto, def["desc"].texto(), 12, APAGADO, 600).quebrar();
    dinheiro(f.valor, o["preco"].real(), 15).encaixar(Encaixe::Fim, Encaixe::Centro);
    auto& b = botao(
        f.valor, *nao ? nao : "Comprar 1", [&janelas, id] { comprar(janelas, id); },
        *nao ? Tom::Comum : Tom::Principal);
    // `gastando` shuts the button without changing its label, so during a purchase an offer that
    // he may have still says "Comprar 1".
    b.por_ativo(!*nao && !gastando);
}

}  // namespace

void aba_esgoto(JanelasHud& janelas, Coluna& corpo, const Balcao& b) {
    const Valor banca = janelas.hud.jogo.esgoto->banca();
    janelas.aberta("shop")->por_feitio(Janela::Feitio::Comum, 780);
    nota(
        corpo,
        "O estoque é do servidor inteiro — quem levar primeiro leva. Cada jogador leva 1 de cada item e só 1 "
        "equipamento (troncos e runas: 1 de cada).");
    // `jaComprou` greys all other equipment at once in `impedido`; this note says why before he
    // meets the cards.
    if (JS::v(banca["jaComprou"]))
        nota(corpo, "Você já levou o seu equipamento: os outros equipamentos ficaram cinza para você.");
    if (banca["itens"].vazio()) return void(vazio(corpo, "O comerciante está sem mercadoria agora."));
    auto& g = grade_auto(corpo, 340, 8);
    for (const Valor& o : banca["itens"].elementos()) oferta(janelas, g, banca, o, b.gastando);
}
