// "Loja": what somebody sells and buys. One thing is chosen, and only that one has buttons: in the foot,
// where the hand finds them again and again.
#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/ui/retrato.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/classes/regras_classes.h"
#include "comum/regras/itens/regras_itens.h"
#include "ferramentas/galeria/esbocos/esbocos.h"

using namespace kit;

namespace {

// Fetched through janelas.estado in esboco_loja. The handlers write into it and then call
// render("shop"), so what was chosen has to outlast the widgets, which are built anew. escolhido
// is an item id for the buying side, while lugar is an index into the inventory for the selling
// side.
struct Balcao {
    std::string loja = "mercado", aba = "comprar", escolhido = "ITM_POCAO_VIDA_M_v01";
    double quantos = 10;
    size_t lugar = 5;
};

double na_bolsa() { return estado().character["currency"]["bronze"].real(); }

// Equipment shows its level and the class name, falling back to the set's name where the class
// gives none. What isn't equipment shows its own description.
std::string linha_sob_o_nome(const Valor& def) {
    if (def["use"].vista() != "equip") return def["desc"].texto();
    const Valor cls = RegrasClasses::cls(def["class"].texto())["name"];
    return frase("Nv %s • %s", def["level"], JS::ou(cls, def["conjuntoNome"]));
}

void comprar(JanelasHud& janelas, Coluna& corpo, Balcao& b, const Valor& loja) {
    // The card handlers take a copy of this lambda, because the local one is gone by the time
    // somebody clicks.
    const auto refazer = [&janelas] { janelas.render("shop"); };
    auto& grade = grade_auto(corpo);
    for (const Valor& id : loja["items"].elementos()) {
        const Valor def = RegrasItens::def(id.texto());
        auto& f = ficha(grade, id.vista() == b.escolhido, [&b, id, refazer] {
            // The amount goes back to 1 with a new choice, since the old one was picked against
            // another price and another maximum.
            b.escolhido = id.texto(), b.quantos = 1;
            refazer();
        });
        slot_item(f.figura, dic({{"id", id}, {"qty", 1}}), 48).canto.clear();
        rot(f.texto, def["name"].texto(), 14, TEXTO, 800).quebrar();
        nota(f.texto, linha_sob_o_nome(def));
        dinheiro(f.valor, def["price"].real(), 14);
    }

    auto& pe = *janelas.aberta("shop")->pe;
    carteira(pe).crescer();
    const Valor def = RegrasItens::def(b.escolhido);
    // A price under 1 counts as 1, which keeps the division away from zero. The maximum is lifted
    // to 1 as well, so the range of the amount is never empty: 95 bronze at a price of 10 gives 9,
    // and 3 bronze gives 0, raised to 1.
    const double preco = std::max(1.0, def["price"].real()),
                 maximo = std::max(1.0, std::floor(na_bolsa() / preco));
    // Reads b by reference, so a later call tells the amount of that moment: at a price of 12 and
    // an amount of 10 the total is 120.
    const auto dizer = [&b, preco] {
        return frase("Comprar %s× · %s", b.quantos, Moeda::fmt(preco * b.quantos));
    };
    // What doesn't stack is bought singly, so the foot ends here with a plain button and no amount
    // to pick.
    if (RegrasItens::pilha(b.escolhido) <= 1) {
        botao(pe, "Comprar", {}, Tom::Principal);
        return;
    }
    rot(pe, def["name"].texto(), 14, TEXTO, 800);
    // Created empty before the button to stand ahead of it, and filled after it, because the
    // handler of the amount needs the button to exist.
    auto& lugar = pe.criar<Coluna>();
    auto& compra = botao(pe, dizer(), {}, Tom::Principal);
    compra.por_minimo({190, 0});
    if (janelas.hud.toque) compra.crescer();
    // Changing the amount rewrites the button's label and doesn't render the window, so the field
    // in use isn't rebuilt under the hand.
    quantidade(lugar, "quantos", b.quantos, maximo, [&b, &compra, dizer](double n) {
        b.quantos = n;
        compra.por_texto(dizer());
    });
}

// Cards carry their index in the inventory, not an item id, so two stacks of the same thing remain
// two choices. Entries skipped for having no sale value still count in i.
void vender(JanelasHud& janelas, Coluna& corpo, Balcao& b) {
    const Valor lugares = estado().character["inventory"];
    auto& grade = grade_auto(corpo);
    for (size_t i = 0; i < lugares.tamanho(); ++i) {
        const Valor &it = lugares[i], def = RegrasItens::def(it["id"].texto());
        if (def["sell"].real() <= 0) continue;
        auto& f = ficha(grade, i == b.lugar, [&janelas, &b, i] {
            b.lugar = i;
            janelas.render("shop");
        });
        slot_item(f.figura, it, 48);
        const std::string raridade = it["meta"]["rarity"].texto();
        rot(f.texto, def["name"].texto(), 14, raridade.empty() ? TEXTO : RAR_NOME(raridade), 800).quebrar();
        const double quantos = JS::ou(it["qty"], 1);
        // A stack tells here what the whole of it brings, 60 for 12 pieces at 5, and a single
        // piece tells its rarity. The price beside it is for one.
        rot(f.texto, quantos > 1 ? frase("%s por todos", Moeda::fmt(def["sell"].real() * quantos)) : raridade,
            12, APAGADO);
        dinheiro(f.valor, def["sell"].real(), 14);
    }
    // With no card made, a message takes their place and the function leaves before the foot is
    // built.
    if (grade.filhos().empty()) {
        vazio(corpo, textura("assets/ui/menu/ICO_MENU_INVENTARIO_v02.png"),
              "Você não tem nada para vender aqui (itens sem valor de venda e os equipados não entram).");
        return;
    }

    auto& pe = *janelas.aberta("shop")->pe;
    carteira(pe).crescer();
    const Valor it = lugares[b.lugar], def = RegrasItens::def(it["id"].texto());
    const double quantos = JS::ou(it["qty"], 1);
    rot(pe, def["name"].texto(), 14, TEXTO, 800);
    botao(pe, "Vender 1", {});
    if (quantos > 2) {
        campo_num(pe, "quantos", std::min(quantos, 10.0), 1, quantos).por_minimo({52, 0});
        botao(pe, "Vender", {});
    }
    if (quantos > 1)
        botao(pe, frase("Vender todos · %s", Moeda::fmt(def["sell"].real() * quantos)), {}, Tom::Principal);
}

}  // namespace

// Draws what both sides share, the title, the tabs and the shopkeeper, then hands the body to one
// of them. A tab id other than "comprar" leads to selling.
void esboco_loja(JanelasHud& janelas, Coluna& corpo) {
    auto& b = janelas.estado<Balcao>();
    const Valor loja = dados().obter("items")["shops"][b.loja];
    janelas.aberta("shop")->titulo_trocar(loja["name"].texto());

    auto& topo = corpo.criar<Linha>(12);
    abas(topo, {{"comprar", "Comprar"}, {"vender", "Vender"}}, b.aba, [&janelas, &b](const std::string& id) {
        b.aba = id;
        janelas.render("shop");
    }).crescer();
    topo.criar<Retrato>("CHR_TIA_LOLA_v01", 44);
    botao(topo, "Conversar", {});
    b.aba == "comprar" ? comprar(janelas, corpo, b, loja) : vender(janelas, corpo, b);
}
