// The guide's arrows: one circles the hero and points at his goal, one hops above the goal itself.
#include <algorithm>
#include <cmath>

#include "cliente/jogador/jogador.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/guia_missao.h"
#include "cliente/jogo/missoes/seta.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "motor/palco/pintor.h"

namespace {

constexpr double A_FRENTE_TILES = 3;
constexpr double SOBRE_O_ALVO = 78, SOBRE_O_SINAL = 144, PULO = 8, PESSOA_MAIS_LONGE = 15;
constexpr double SEM_TRABALHO_S = 0.5;  // he pauses between two strokes

// How far it still is along the way, in tiles.
double falta_andar(const std::vector<Vec2>& pontos, Vec2 eu) {
    size_t proximo = 1;
    double melhor = 1e18;
    // Finds the stretch of the way that lies nearest to him by dropping his position onto each
    // one, with k held between its two ends. On a tie the earlier stretch stays.
    for (size_t i = 0; i + 1 < pontos.size(); ++i) {
        const Vec2 d = pontos[i + 1] - pontos[i];
        // Two equal points give a stretch without length, which would divide zero by zero.
        const double k = d.nulo() ? 0 : std::clamp((eu - pontos[i]).escalar(d) / d.escalar(d), 0.0, 1.0);
        const double longe = eu.distancia(pontos[i] + d * k);
        if (longe < melhor - 1 / TILE) melhor = longe, proximo = i + 1;
    }
    while (proximo < pontos.size() && eu.distancia(pontos[proximo]) <= A_FRENTE_TILES) ++proximo;
    // Nothing is left to walk round, so the straight line to the last point counts. A way of one
    // point ends here too, since proximo starts at 1.
    if (proximo >= pontos.size()) return pontos.empty() ? 0 : eu.distancia(pontos.back());
    // For the way (0,0), (10,0), (10,5) and a hero at (4,0), this gives 6 tiles to the bend and
    // the loop adds 5, so 11.
    double tiles = eu.distancia(pontos[proximo]);
    for (size_t i = proximo; i + 1 < pontos.size(); ++i) tiles += pontos[i].distancia(pontos[i + 1]);
    return tiles;
}

}  // namespace

void GuiaMissao::desenhar(Pintor& p) {
    if (!jogo_.jogador || jogo_.vida->morto || desligado()) return;
    const Valor game = dados().obter("game"), &s = game["guiaMissao"]["seta"], &n = game["rastreioNpc"];
    if (!s["ativo"].logico(true)) return;
    seta(p, missao_, Cor::de(s["cor"].vista(), "#ffd24a"), Cor::de(s["contorno"].vista(), "#2a160b"), 0);
    // Set farther out, so that the two arrows do not cover each other when both goals lie the same
    // way.
    seta(p, pessoa_, Cor::de(n["cor"].vista(), "#3da5ff"), Cor::de(n["contorno"].vista(), "#04203f"),
         PESSOA_MAIS_LONGE);
}

void GuiaMissao::seta(Pintor& p, const Caminho& c, Cor cor, Cor contorno, double mais_longe) const {
    if (!c.alvo || objetivos_.aqui().distancia(c.alvo->pe) < chegou_px()) return;
    const bool livre = maos_livres_s_ > SEM_TRABALHO_S;
    if (livre)
        SetaDoHeroi::pintar(p, jogo_, c.alvo->pe,
                            {.cor = cor,
                             .contorno = contorno,
                             .mais_longe = mais_longe,
                             .metros = falta_andar(c.a_pe, objetivos_.aqui() / TILE)});
    const Valor s = dados().obter("game")["guiaMissao"]["seta"];
    // While his hands are busy a monster loses its mark as well; other goals keep theirs.
    if ((c.alvo->mob && !livre) || !s["marcaNoAlvo"].logico(true) ||
        !p.visivel().contem(c.alvo->pe - Vec2(0, 40)))
        return;
    const double ms = static_cast<double>(laco().agora().ms);
    // The sine without its sign makes a hop of 0 to 8 px about every 0.7 s, so the arrow hangs 78
    // to 86 px above the feet, or 144 to 152 above a person. PI / 2 points down, as y grows
    // downwards.
    SetaDoHeroi::ponta(p,
                       c.alvo->pe - Vec2(0, (c.alvo->pessoa ? SOBRE_O_SINAL : SOBRE_O_ALVO) +
                                                std::abs(std::sin(ms / 220)) * PULO),
                       PI / 2, JS::ou(s["tamanho"], 1.0) * 0.9, cor, contorno);
}
