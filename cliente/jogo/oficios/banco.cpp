// The bank and the chest at home: at the left what he carries, at the right what sleeps there, and a press sends
// it to the other side. In a bank money stands above things on both sides.
#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/oficios/bancada.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"

using namespace kit;

// A declaration, as AbaNpc is a function type; the definition below must keep the same parameters
// to be the one declared here.
AbaNpc aba_banco;

namespace {

// The sides of a place in the grid; the larger one is for fingers.
constexpr double LADO = 47, NO_DEDO = 54;
constexpr const char* ORGANIZAR =
    "Junta as pilhas e agrupa por tipo (equipamentos, poções, comidas, materiais…), do maior nível e raridade para "
    "o menor";

// One side of the counter.
struct Lado {
    // lista is the key in the character under which the places are found. titulo takes three
    // texts: the name in cofre, the filled places and all places. On the bag's side cofre is
    // empty, so that the first one vanishes.
    const char *lista, *titulo;  // "%s/%s": filled places and all
    // bolsa tells the player's side from the other one; banco holds for both sides at once and
    // tells the bank from the chest at home.
    bool bolsa = false, banco = false;
    std::string cofre = {};  // as the player reads it
    // Read from the state at each call, so a Lado kept by a button never holds old places.
    Valor lugares() const { return estado().character[lista]; }
};

// l is the side the thing leaves. The bag's index goes out as i, the other side's as j, and the
// server is not told a place to put it.
void passar(JanelasHud& janelas, const Lado& l, size_t i) {
    pedir_no_balcao(janelas, "npc:cofre",
                    l.bolsa ? dic({{"acao", "guardar"}, {"i", i}}) : dic({{"acao", "retirar"}, {"j", i}}),
                    [&jogo = janelas.hud.jogo, l](const Valor&) {
                        // Only putting things into the bank counts as the event, not taking them
                        // out or using the chest at home.
                        if (l.bolsa && l.banco) jogo.evento("banco");
                    });
}

void lugar(JanelasHud& janelas, No& em, const Lado& l, size_t i, double lado) {
    const Valor it = l.lugares()[i];
    auto& s = slot_item(em, it, lado);
    s.recebe(
        [de = !l.bolsa](const Valor& v) { return v["da_bolsa"].eh_logico() && v["da_bolsa"].logico() == de; },
        [&janelas, l](const Valor& v) {
            // A drop is the same as pressing the thing where it came from, so the side is turned
            // round and the index is the source's. Dropping bag place 4 on any chest place sends
            // "guardar" with i = 4.
            Lado outro = l;
            outro.bolsa = !l.bolsa;
            passar(janelas, outro, static_cast<size_t>(v["i"].inteiro()));
        });
    // An empty place still takes drops, which is why this stands after recebe; it has nothing to
    // press, show or drag.
    if (it.nulo()) return;
    s.apertou.ligar([&janelas, l, i] { passar(janelas, l, i); });
    s.detalhes.ligar([&janelas, &s, it] { cartao_item(janelas, it["id"].texto(), it["meta"], canto_de(s)); });
    if (janelas.hud.toque) return;  // a finger that moves there scrolls
    s.arrastavel(
        [l, i] {
            // These two keys are what recebe reads on the other side.
            return dic({{"da_bolsa", l.bolsa}, {"i", i}});
        },
        [icone = s.icone, lado]() -> std::unique_ptr<Controle> {
            auto f = std::make_unique<Figura>(icone, Vec2(lado, lado));
            f->opacidade = 0.85;
            return f;
        });
}

void mais_um(JanelasHud& janelas, No& em, const Lado& l, double lado) {
    // The chest at home cannot be enlarged here, but the bag beside it can.
    if (!l.bolsa && !l.banco) return;
    // The bag's price goes by its base places, not by the number shown; the bank's goes by the
    // length of its list.
    const double tem = l.bolsa ? static_cast<double>(RegrasItens::espacos_base(estado().character))
                               : static_cast<double>(l.lugares().tamanho());
    const auto mais = RegrasItens::espaco_custo(l.bolsa ? "mochila" : "cofre", tem);
    // When no further place can be bought, the plus is left out altogether.
    if (!mais.erro.empty()) return;
    const char* onde = l.bolsa ? "na mochila" : "no cofre";
    const std::string preco = Moeda::fmt(mais.custo);
    auto& s = em.criar<SlotItem>(lado);
    s.canto_meio = "+", s.rodape = Moeda::milhar(mais.custo);
    s.por_dica(frase("Comprar mais 1 espaço %s (%s)", onde, preco));
    // The sentence is made beforehand, so it names the price the player saw when he pressed.
    s.apertou.ligar([&janelas, bolsa = l.bolsa, dito = frase("+1 espaço %s (%s).", onde, preco)] {
        gastar_no_balcao(janelas, bolsa ? "mochila:espaco" : "npc:cofreEspaco", dic(),
                         [&janelas, dito](const Valor&) { janelas.hud.jogo.dizer(dito); });
    });
}

void organizar(JanelasHud& janelas, const Lado& l) {
    // The bag has a request of its own; the bank and the chest share one, and their message uses
    // the name in cofre.
    if (l.bolsa)
        return janelas.pedir("shop", "inv:organizar", dic(),
                             [&janelas](const Valor&) { janelas.hud.jogo.dizer("Mochila organizada."); },
                             {.antes = "Organizar"});
    pedir_no_balcao(janelas, "npc:cofre", dic({{"acao", "organizar"}}), [&janelas, l](const Valor&) {
        janelas.hud.jogo.dizer(frase("%s organizado.", l.cofre));
    });
}

void mostrar(JanelasHud& janelas, No& em, const Lado& l) {
    const double lado = janelas.hud.toque ? NO_DEDO : LADO;
    auto& c = em.criar<Coluna>(8);
    c.por_minimo({440, 0}), c.crescer();
    auto& topo = c.criar<Linha>(10);
    topo.criar<Figura>(tex(l.bolsa ? "assets/ui/menu/ICO_MENU_INVENTARIO_v02.png"
                                   : "assets/icones_v3/extras/ICO_GUILDA_BAU_v01.png"),
                       Vec2(40, 40));
    auto& t = topo.criar<Coluna>(0, Alinhar::Centro);
    t.crescer();
    // In a bank the heading is the money on that side: carried on the left, deposited on the
    // right. At home it is the name.
    if (l.banco) {
        rot(t, l.bolsa ? "Na carteira" : "Guardado no banco", 12, APAGADO, 700);
        dinheiro(t, l.bolsa ? RegrasItens::bronze(estado().character) : estado().character["bank"].real(), 19)
            .encaixar(Encaixe::Inicio, Encaixe::Centro);
    } else {
        rot(t, l.bolsa ? "Mochila" : l.cofre, 15, TITULO, 800);
    }
    auto& org = estilo_btn(botao(topo, "⇅ Organizar", [&janelas, l] { organizar(janelas, l); }), 12, 2, 8);
    org.encaixar(Encaixe::Preenche, Encaixe::Centro), org.por_dica(ORGANIZAR);

    const Valor lugares = l.lugares();
    // Empty places are null entries in the list, so its length is the room and the others are the
    // filled ones: 12 of 30 read as (12/30).
    const auto cheios = std::ranges::count_if(lugares.elementos(), [](const Valor& v) { return !v.nulo(); });
    rot(c,
        preencher(l.titulo,
                  {l.cofre, fmt(static_cast<double>(cheios)), fmt(static_cast<double>(lugares.tamanho()))}),
        12, TITULO, 700)
        .quebrar();
    auto& grade = c.criar<Fluxo>(5);
    // Empty places are drawn too, as they can be dropped on.
    for (size_t i = 0; i < lugares.tamanho(); ++i) lugar(janelas, grade, l, i, lado);
    mais_um(janelas, grade, l, lado);
}

void dois_lados(JanelasHud& janelas, Coluna& corpo, const char* lista, const std::string& cofre, bool banco) {
    // By touch nothing can be dragged, so the text speaks of pressing alone.
    const char* guardar = janelas.hud.toque ? "%sMochila (%s/%s) — toque pra guardar"
                                            : "%sMochila (%s/%s) — toque ou arraste para o lado pra guardar";
    auto& metades = corpo.criar<Fluxo>(28, 16);
    mostrar(janelas, metades, {.lista = "inventory", .titulo = guardar, .bolsa = true, .banco = banco});
    mostrar(janelas, metades,
            {.lista = lista, .titulo = "%s (%s/%s) — toque pra retirar", .banco = banco, .cofre = cofre});
}

// "1.000", "1000 ouro"
double numeros_em(const std::string& escrito) {
    double n = 0;
    // Whatever is no digit is skipped, so the dot only parts thousands: "1.000" runs through 1,
    // 10, 100 to 1000, and "2.5" gives 25. A text without digits gives 0.
    for (const char c : escrito)
        if (c >= '0' && c <= '9') n = n * 10 + (c - '0');
    return n;
}

void mexer_no_dinheiro(JanelasHud& janelas, Campo& campo, bool guarda) {
    const double quanto = numeros_em(campo.texto()),
                 ha = guarda ? RegrasItens::bronze(estado().character) : estado().character["bank"].real();
    // An empty field comes out as 0 and is refused here, as is more than the side it is taken from
    // holds.
    if (!(quanto > 0) || quanto > ha) return janelas.hud.jogo.negar("Quantidade inválida.");
    // The amount is already in quanto, so the field can be emptied before the request goes out.
    campo.por_texto("");
    gastar_no_balcao(
        janelas, "npc:dinheiro", dic({{"acao", guarda ? "depositar" : "sacar"}, {"valor", quanto}}),
        [&jogo = janelas.hud.jogo, guarda, quanto](const Valor&) {
            // A deposit counts as the bank event, with its amount in bronze; a withdrawal does
            // not.
            if (guarda) jogo.evento("banco", dic({{"bronze", quanto}}));
            jogo.dizer(frase("%s %s.", guarda ? "Você depositou" : "Você sacou", Moeda::fmt(quanto)));
        });
}

}  // namespace

void aba_banco(JanelasHud& janelas, Coluna& corpo, const Balcao&) {
    dois_lados(janelas, corpo, "bankItems", "Cofre de itens", true);
    auto& pe = *janelas.aberta("shop")->pe;
    auto& seguro = nota(pe, "Dinheiro guardado no banco fica seguro.");
    seguro.crescer(), seguro.por_minimo({180, 0});
    auto& c = campo_win(pe, "Quantidade");
    // Twelve signs, dots included, stay below a million million, which a double holds exactly.
    c.nome = "banco:quanto", c.por_minimo({140, 0}), c.por_maximo(12);
    c.por_signos("0123456789.");
    botao(pe, "Sacar", [&janelas, &c] { mexer_no_dinheiro(janelas, c, false); }).por_minimo({110, 0});
    auto& b = botao(
        pe, "Depositar", [&janelas, &c] { mexer_no_dinheiro(janelas, c, true); }, Tom::Principal);
    b.por_minimo({150, 0});
    if (janelas.hud.toque) b.crescer();
}

void bau_da_casa(JanelasHud& janelas, Coluna& corpo, const Balcao& b) {
    // Without the bank flag there is no money heading, no place for sale on the chest's side and
    // no bank event. The name comes from the counter's own record, or else is the plain one.
    dois_lados(janelas, corpo, "houseChest", JS::ou(b.ficha["name"], "Baú da casa"), false);
}
