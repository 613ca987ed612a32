// The bank: at the left what she carries, at the right what sleeps there, money above things on both sides.
#include "cliente/base/estado.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/ui/oficina.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "ferramentas/galeria/esbocos/esbocos.h"

using namespace kit;

namespace {

// Draws one side for both purse and bank. lista is the key of the places in the character, titulo
// takes the filled and the total places in that order, and onde chooses the picture, the price
// rule and the words of the hint.
void metade(JanelasHud& janelas, Fluxo& em, const char* nome, double quanto, const char* lista,
            const std::string& titulo, const char* onde) {
    auto& c = em.criar<Coluna>(8);
    c.por_minimo({440, 0}), c.crescer();
    auto& dinheiros = c.criar<Linha>(10);
    dinheiros.criar<Figura>(
        textura(onde == std::string("cofre") ? "assets/icones_v3/extras/ICO_GUILDA_BAU_v01.png"
                                             : "assets/ui/menu/ICO_MENU_INVENTARIO_v02.png"),
        Vec2(40, 40));
    auto& t = dinheiros.criar<Coluna>(0, Alinhar::Centro);
    t.crescer();
    rot(t, nome, 12, APAGADO, 700);
    dinheiro(t, quanto, 19).encaixar(Encaixe::Inicio, Encaixe::Centro);
    auto& org = estilo_btn(botao(dinheiros, "⇅ Organizar", {}), 12, 2, 8);
    org.encaixar(Encaixe::Preenche, Encaixe::Centro);

    const Valor lugares = estado().character[lista];
    // Empty places are nulls in the list, so the filled ones are counted one by one while the size
    // gives the total: the bank set up below reads 11/30.
    size_t cheios = 0;
    for (const Valor& v : lugares.elementos()) cheios += !v.nulo();
    rot(c, preencher(titulo, {fmt(static_cast<double>(cheios)), fmt(static_cast<double>(lugares.tamanho()))}),
        12, TITULO, 700)
        .quebrar();
    auto& grade = c.criar<Fluxo>(5);
    // Nulls are drawn too, as empty slots.
    for (const Valor& it : lugares.elementos()) slot_item(grade, it, 47);
    // The price is asked for the present number of places. An error means that no more can be had,
    // and then the grid ends without the "+" slot.
    const auto mais = RegrasItens::espaco_custo(onde, static_cast<double>(lugares.tamanho()));
    if (!mais.erro.empty()) return;
    auto& s = slot_item(grade, {}, 47, [&janelas] { janelas.render("shop"); });
    s.canto_meio = "+", s.rodape = fmt(mais.custo);
    s.por_dica(frase("Comprar mais 1 espaço %s (%s)",
                     onde == std::string("cofre") ? "no cofre" : "na mochila", Moeda::fmt(mais.custo)));
}

// The purse goes through RegrasItens::bronze, while the bank's money is a plain number under
// "bank".
void aba_banco(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    auto& metades = corpo.criar<Fluxo>(28, 16);
    metade(janelas, metades, "Na carteira", RegrasItens::bronze(estado().character), "inventory",
           "Mochila (%s/%s) — toque, botão direito ou arraste para o lado pra guardar", "mochila");
    metade(janelas, metades, "Guardado no banco", estado().character["bank"].real(), "bankItems",
           "Cofre de itens (%s/%s) — toque pra retirar", "cofre");

    // Needs the "shop" window open and with a foot, as both pointers are used at once.
    auto& pe = *janelas.aberta("shop")->pe;
    auto& seguro = nota(pe, "Dinheiro guardado no banco fica seguro.");
    seguro.crescer(), seguro.por_minimo({180, 0});
    auto& c = campo_win(pe, "Quantidade");
    c.nome = "banco:quanto", c.por_minimo({140, 0});
    botao(pe, "Sacar", {}).por_minimo({110, 0});
    auto& b = botao(pe, "Depositar", {}, Tom::Principal);
    b.por_minimo({150, 0});
    if (janelas.hud.toque) b.crescer();
}

}  // namespace

void esboco_banco(Hud& hud) {
    // The & belongs to ch alone: ch is the shared character, cofre a new list of its own.
    const Valor &ch = estado().character, cofre = lista();
    const auto guardar = [&](const char* id, int n, const Valor& meta = {}) {
        cofre.juntar(dic({{"id", id}, {"qty", n}, {"meta", meta}}));
    };
    guardar("ITM_ARMAD_TECIDO_PEITO_N26", 1, dic({{"rarity", "Heroico"}}));
    guardar("ITM_ARMA_CAJADO_N13", 1, dic({{"rarity", "Raro"}, {"mel", 5}}));
    guardar("ITM_BARRA_N26_v01", 240), guardar("ITM_TABUA_N26_v01", 86), guardar("ITM_DROP_Z26_v01", 51);
    guardar("ITM_GEMA_VIDA_RAR", 3), guardar("ITM_PEDRA_PROTETORA_v01", 6),
        guardar("ITM_TRONCO_ENERGIZADO_v01", 2);
    guardar("ITM_PERGAMINHO_XP_v01", 9), guardar("ITM_POCAO_VIDA_G_v01", 44), guardar("ITM_MAT_H04_v01", 27);
    // Only after the last guardar, which adds at the end: done earlier, the things would come
    // behind the empty places.
    cofre.redimensionar(30);
    // Stored before the shop opens, because metade reads both from the character when it draws.
    ch.por("bankItems", cofre), ch.por("bank", 48200);
    provar_aba({"banco", aba_banco, true});
    abrir_loja(*hud.janelas, "banco", "REG_AER_11", "banco");
}
