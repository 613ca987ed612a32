// What Ghorn sells at his campfire, for fragments of Lycans.
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/masmorras/escuridao_cliente.h"
#include "cliente/ui/kit.h"
#include "cliente/ui/retrato.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/masmorras/regras_esc.h"

using namespace kit;

namespace {

// In seconds, between two looks at whether the hero still stands near.
constexpr double OLHAR_S = 0.25;

// Only the place in the list and the quantity are sent, not the price, so `i` must count the
// offers in the order of RegrasEsc::ofertas. An answer with a rarity reads "Comprou: Espada
// (Raro)!", one without it "Comprou: Espada!".
void comprar(JanelasHud& janelas, size_t i) {
    Jogo& jogo = janelas.hud.jogo;
    janelas.pedir("ghorn", "escuridao:comprar", dic({{"i", i}, {"qtd", 1}}), [&jogo](const Valor& r) {
        const std::string raridade = r["meta"]["rarity"].texto();
        jogo.dizer(frase("Comprou: %s%s!", JS::ou(r["nome"], "item"),
                         raridade.empty() ? "" : " (" + raridade + ")"));
    });
}

// An offer with `equip` is drawn by lot, so only level and rarity can be told, with 40 and "Raro"
// where they are missing. Any other offer shows the description of its item.
std::string descricao(const Valor& oferta) {
    const Valor& equip = oferta["equip"];
    if (!equip.eh_dic()) return RegrasItens::def(oferta["item"].vista())["desc"].texto();
    return frase("Uma arma, armadura ou acessório de nível %d, %s, sorteado na hora (o tipo não se escolhe).",
                 JS::ou(equip["nivel"], Valor(40)), JS::ou(equip["raridade"], "Raro"));
}

}  // namespace

void win_ghorn(JanelasHud& janelas, Coluna& corpo) {
    EscuridaoCliente& escuridao = *janelas.hud.jogo.escuridao;
    corpo.criar<No>().cada(OLHAR_S, [&] {  // who walks away has left his counter
        if (!escuridao.vendedor_perto()) janelas.fechar("ghorn");
    });
    const Valor ofertas = RegrasEsc::ofertas(escuridao.cfg());
    const Textura fragmento = tex_item(escuridao.cfg()["fragmento"].vista());
    // Counted once while the window is built; the buttons and the foot share this number.
    const double tem = escuridao.fragmentos();

    auto& topo = corpo.criar<Linha>(14);
    topo.criar<Retrato>("CHR_GHORN_v01", 76);
    auto& fala = texto_rico(
        topo, Rico("“Na escuridão só vale o que ilumina. Traga-me os fragmentos dos Lycans.”"), 15, TEXTO);
    fala.crescer(), fala.encaixar(Encaixe::Preenche, Encaixe::Centro);
    for (size_t i = 0; i < ofertas.tamanho(); ++i) {
        const Valor& o = ofertas[i];
        const double preco = o["preco"].real();
        auto& f = ficha(corpo);
        slot_item(f.figura, dic({{"id", JS::ou(o["icone"], o["item"])}}), 48).canto.clear();
        rot(f.texto, JS::ou(o["nome"], std::string_view(RegrasItens::nome(o["item"].vista()))), 14, TEXTO,
            800)
            .quebrar();
        rot(f.texto, descricao(o), 12, APAGADO, 600).quebrar();
        // `i` is captured by value, because the loop's variable is gone when the button is
        // pressed.
        auto& b = botao(
            f.valor, fmt(preco), [&janelas, i] { comprar(janelas, i); },
            preco <= tem ? Tom::Principal : Tom::Comum);
        b.por_icone(fragmento, {24, 24});
        b.por_minimo({96, 0});
        // The exact price is enough: 10 fragments buy what costs 10, and 9 leave the button
        // inactive.
        b.por_ativo(preco <= tem);
    }
    // The window must already be registered as open while its body is being filled, since the
    // result is used without a test.
    Janela& j = *janelas.aberta("ghorn");
    auto& seus = j.pe->criar<Linha>(8);
    seus.crescer();
    rot(seus, "Seus fragmentos:", 13, APAGADO).encaixar(Encaixe::Inicio, Encaixe::Centro);
    seus.criar<Figura>(fragmento, Vec2(28, 28));
    rot(seus, fmt(tem), 20, TEXTO, 900);
    botao(*j.pe, "Fechar", [&janelas] { janelas.fechar("ghorn"); });
}
