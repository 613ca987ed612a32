// "Inventário": the hero's bag. A press shows what a thing is and what can be done with it; dragged, it finds
// another place.
#include "cliente/base/estado.h"
#include "cliente/base/tela.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/itens/grade_de_itens.h"
#include "cliente/jogo/itens/usar.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/ui/kit.h"
#include "comum/regras/itens/regras_itens.h"

using namespace kit;

namespace {

constexpr int COLUNAS = 5;
constexpr double LADO = 48;

double lado() { return em_toque() ? SLOT_NO_DEDO : LADO; }

// The thing is read from the character at the moment of the press, by its place, so the card and
// its actions speak of what lies there then and not of what was there when the grid was drawn.
void abrir_cartao(JanelasHud& janelas, const SlotItem& s, int lugar) {
    const Valor it = estado().character["inventory"][lugar];
    cartao_item(janelas, it["id"].texto(), it["meta"], canto_de(s), acoes_do_lugar(janelas, lugar));
}

void lugar(JanelasHud& janelas, Grade& grade, const Valor& it, int i) {
    Jogo& jogo = janelas.hud.jogo;
    auto& s = slot_item(grade, it, lado());
    s.marcar("dq", "inv");
    s.marcar("dq_item", it["id"].texto());
    // A drop counts only if it carries a number under `da_mochila` and comes from another place: 7
    // dropped on 7 is refused. This is set before the return for empty places, so that a thing can
    // be moved into one of them.
    s.recebe([i](const Valor& v) { return v["da_mochila"].eh_numero() && v["da_mochila"].inteiro() != i; },
             [&jogo, i](const Valor& v) {
                 jogo.net->iniciar(jogo.net->mover(static_cast<int>(v["da_mochila"].inteiro()), i));
             });
    if (!s.item) return;
    const auto abrir = [&janelas, &s, i] { abrir_cartao(janelas, s, i); };
    s.apertou.ligar(abrir);
    if (!janelas.hud.toque) s.detalhes.ligar(abrir);  // a finger that rests on it wants to carry it
    s.arrastavel(
        [i, it] {
            return dic({{"da_mochila", i}, {"item", it["id"]}});
        },
        [icone = s.icone]() -> std::unique_ptr<Controle> {
            auto f = std::make_unique<Figura>(icone, Vec2(1, 1) * lado());
            f->opacidade = 0.85;
            return f;
        });
}

}  // namespace

void win_inventario(JanelasHud& janelas, Coluna& corpo) {
    const Valor& ch = estado().character;
    const Valor lugares = ch["inventory"];
    // The window's own width fits slots of 48. Under a finger they are 52, so five columns need 5
    // * (52 - 48) = 20 more; with the mouse nothing is added.
    janelas.aberta("inventory")
        ->por_largura(JanelasHud::tipo("inventory")->largura + COLUNAS * (lado() - LADO));
    auto& grade = corpo.criar<Grade>(COLUNAS, 6);
    for (size_t i = 0; i < lugares.tamanho(); ++i) lugar(janelas, grade, lugares[i], static_cast<int>(i));

    // The price of the next place follows from how many he has now. If the rule answers with an
    // error, the grid ends without the "+" slot. That slot is no place of the bag: it is made here
    // and not through `lugar`, so it neither receives nor starts a drag.
    const auto mais =
        RegrasItens::espaco_custo("mochila", static_cast<double>(RegrasItens::espacos_base(ch)));
    if (mais.erro.empty()) {
        auto& s = grade.criar<SlotItem>(lado());
        s.canto_meio = "+", s.rodape = Moeda::milhar(mais.custo);
        s.por_dica(frase("Comprar 1 espaço na mochila por %s", Moeda::fmt(mais.custo)));
        s.apertou.ligar([&janelas] {
            janelas.pedir("inventory", "mochila:espaco", dic({{"onde", "mochila"}}));
        });
    }

    auto& pe = *janelas.aberta("inventory")->pe;
    carteira(pe).crescer();
    NetJogo* net = janelas.hud.jogo.net;
    estilo_btn(botao(pe, "⇅ Organizar", [net] { net->iniciar(net->organizar()); }), 12, 2, 6)
        .por_dica(
            "Junta as pilhas e agrupa por tipo (equipamentos, poções, comidas, materiais…), do maior nível e "
            "raridade para o menor");
}
