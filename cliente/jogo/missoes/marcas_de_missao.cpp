/*
 * Keeps the signs above the heads of the NPCs up to date and in motion. A slow look, twice a
 * second, asks MissoesCliente for each sign and sets its text and colour; each frame then only
 * moves the signs that have text. Both work from `marca_lugar`, the fixed foot of the sign. The
 * look also hands the hero's title to his figure.
 */
#include "cliente/jogo/missoes/marcas_de_missao.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/missoes_cliente.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "motor/palco/controles/rotulo.h"

namespace {

constexpr double OLHAR_S = 0.5, BALANCO_S = 1.4, BALANCO_PX = 3;

}  // namespace

void MarcasDeMissao::ao_entrar() {
    cada(OLHAR_S, [this] { olhar(); });
}

void MarcasDeMissao::olhar() {
    if (jogo_.jogador) jogo_.jogador->titulo = ficha()["titulo"].texto();
    if (!jogo_.mundo) return;
    const MissoesCliente& missoes = *jogo_.missoes;
    const Valor caca = dados().obter("game")["missoesCaca"]["corMarca"];
    for (const NpcRef& n : jogo_.mundo->npcs) {
        if (!n->marca) continue;
        const std::string_view npc = n->dados["quest"].vista();
        const std::string sinal = missoes.marca(npc);
        // Text and anchor are touched only on a change; another text has another size, so it must
        // be anchored again.
        if (sinal != n->marca->texto()) {
            n->marca->por_texto(sinal);
            Fontes::ancorar_baixo(*n->marca, n->marca_lugar.x, n->marca_lugar.y);
        }
        if (sinal.empty()) continue;
        // A single available quest of another kind is enough for the usual yellow. The result
        // counts only for "!", so an empty list, for which all_of is true, does no harm.
        const bool so_caca = std::ranges::all_of(missoes.do_npc(npc).disponiveis, MissoesCliente::eh_caca);
        n->marca->por_cor(sinal == "?"   ? Cor("#7dff9a")
                          : sinal != "!" ? Cor("#b9c4d8")
                          : so_caca      ? Cor::de(caca.vista(), "#c27dff")
                                         : Cor("#ffd24a"));
    }
}

void MarcasDeMissao::ao_quadro(double) {
    if (!jogo_.mundo) return;
    const double s = static_cast<double>(laco().agora().ms) / 1000;
    // Swings between -6 and 0 pixels: at the start of a turn the cosine is 1 and gives -6, after
    // 0.7 s it is -1 and gives 0. The sign thus rises from its place and never sinks below it, and
    // all share one clock.
    const double dy = -BALANCO_PX * (1 + std::cos(s / BALANCO_S * 2 * PI));
    for (const NpcRef& n : jogo_.mundo->npcs)
        if (n->marca && !n->marca->texto().empty())
            n->marca->posicao.y = n->marca_lugar.y - n->marca->tamanho().y + dy;
}
