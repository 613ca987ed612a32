/*
 * Puts a quest into words and widgets from its data and the hero's state. The card draws a top row
 * of name, level and prizes, then the stage's title if it has one, then the steps as one flowing
 * text. The prize row can also be used alone, and the line about where a person lives is plain
 * text that needs no widget.
 */
#include "cliente/jogo/missoes/cartao_missao.h"

#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogo/itens/cartao_item.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "cliente/jogo/missoes/objetivos.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/medidas.h"
#include "comum/ponto.h"

using namespace kit;

namespace {

constexpr double CEDO = 1;  // so many levels below the quest's nobody needs a warning
constexpr double DO_PORTO = 10;  // tiles around it; the town may lie far away

}  // namespace

void premios_da_missao(No& em, JanelasHud& janelas, const Valor& r, double lado) {
    if (r["xp"].real() > 0) rot(em, frase("%s XP", fmt(r["xp"].real())), 13, CIANO, 800);
    if (r["bronze"].real() > 0) dinheiro(em, r["bronze"].real());
    for (const auto& [id, n] : r["itens"].itens())
        slot_com_cartao(em, janelas, dic({{"id", id}, {"qty", n}}), lado)
            .encaixar(Encaixe::Inicio, Encaixe::Centro);
}

std::string onde_mora(std::string_view npc) {
    // The person's city serves twice: as the key of the region whose name is shown, and for the
    // comparison with the capital of that region's continent.
    const Valor cidade = MissoesCliente::pessoa(npc)["cidade"], regiao = Lugares::regiao(cidade.vista());
    const Valor portos = Lugares::pesca();
    const auto onde = Objetivos::pessoa(npc);
    // Whoever has no known place counts as not at a harbour. The harbour goes before the capital,
    // so somebody on the quay of a capital's land is still "porto de".
    const bool no_porto = onde && std::ranges::any_of(portos.elementos(), [&](const Valor& p) {
                              return ret_de(p).crescido(DO_PORTO).contem(onde->pe / TILE);
                          });
    const bool capital = dados().obter("cities")["capitals"][regiao["continent"].vista()] == cidade;
    return (no_porto ? "porto de " : capital ? "capital " : "vila de ") + regiao["name"].texto();
}

void cartao_da_missao(Coluna& em, JanelasHud& janelas, const Valor& q) {
    em.por_vao(4);
    auto& topo = em.criar<Fluxo>(10, 4);
    rot(topo, q["nome"].texto(), 15, TITULO, 800);
    const size_t etapas = q["etapas"].tamanho();
    const double nivel = JS::ou(q["nivel"], 1.0);
    // At level 4 a quest of level 5 gives no warning; one of level 6 turns red and shows his own
    // level beside it.
    const bool cedo = nivel > estado().nivel() + CEDO;
    rot(topo,
        frase("Nv %s%s%s", nivel, cedo ? frase(" (você: %s)", estado().nivel()) : "",
              etapas > 1 ? frase(" · %s etapas", etapas) : ""),
        12, cedo ? RUIM : APAGADO)
        .crescer();
    premios_da_missao(topo.criar<Linha>(10), janelas, MissoesCliente::recompensa(q), 28);
    if (const Valor titulo = MissoesCliente::etapa(q)["titulo"]; JS::v(titulo))
        rot(em, titulo.texto(), 12, CIANO).quebrar();
    const bool dele = MissoesCliente::ativa(q["id"].vista());
    Rico fazer;
    for (const MissoesCliente::Passo& p : MissoesCliente::progresso(q)) {
        if (!fazer.vazio()) fazer += Rico("    ");
        // Progress counts only for a quest that he has. Without this check, one merely offered
        // could show ticks for what he happens to fulfil already.
        const bool ok = dele && p.ok();
        fazer += colorido(ok ? BOM : TEXTO, esc((ok ? "✔\u00a0" : "•\u00a0") + p.texto));
        if (dele && p.quer > 1) fazer += colorido(CIANO, marcado("  %s/%s", p.fez, p.quer));
    }
    texto_rico(em, fazer, 13);
}
