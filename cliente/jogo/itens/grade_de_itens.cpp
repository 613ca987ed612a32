/*
 * Lays out one slot for each place of the chosen list and ties the slots to the callbacks of
 * EscolhaDeItens. Empty places keep their slot without reacting, and callbacks get the index in
 * the list.
 */
#include "cliente/jogo/itens/grade_de_itens.h"

#include "cliente/base/estado.h"
#include "cliente/base/tela.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/ui/kit.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"

void grade_de_itens(No& em, JanelasHud& janelas, EscolhaDeItens e) {
    auto& grade = em.criar<Fluxo>(4);
    const Valor lugares = estado().character[e.lista];
    for (size_t i = 0; i < lugares.tamanho(); ++i) {
        const Valor it = lugares[i];
        auto& s = kit::slot_item(grade, it, em_toque() ? SLOT_NO_DEDO : e.tam);
        if (!s.item) continue;
        // Tied before the test of `serve`, so a faint thing still shows its card.
        s.detalhes.ligar(
            [&janelas, &s, it] { cartao_item(janelas, it["id"].texto(), it["meta"], canto_de(s)); });
        if (e.serve && !e.serve(it)) {
            s.apagado = true;
            continue;
        }
        // With 3 chosen from a pile of 10 the corner reads "3/10"; a single thing gets only the
        // frame.
        if (const double n = e.quantos ? e.quantos(static_cast<int>(i)) : 0; n > 0) {
            s.escolhido = true;
            if (const double tem = RegrasItens::quantos(it); tem > 1)
                s.canto = frase("%s/%s", fmt(n), fmt(tem));
        }
        if (e.apertou) s.apertou.ligar([apertou = e.apertou, i] { apertou(static_cast<int>(i)); });
    }
}
