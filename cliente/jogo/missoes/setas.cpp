// The guide's arrows: one circles the hero and points at his goal, one hops above the goal itself.
#include <algorithm>
#include <cmath>

#include "cliente/atores/letreiro.h"
#include "cliente/base/fontes.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/guia_missao.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "motor/palco/pintor.h"

namespace {

constexpr double T = Mapa::T, RAIO = 46, PULSAR = 0.12, A_FRENTE_TILES = 3;
constexpr double ACIMA_DO_HEROI = 20, SOBRE_O_ALVO = 78, SOBRE_O_SINAL = 144, PULO = 8,
                 PESSOA_MAIS_LONGE = 15;
constexpr double PONTA = 10;            // from the arrow's middle to its back
constexpr double SEM_TRABALHO_S = 0.5;  // he pauses between two strokes

// A notched head that points along the angle.
void ponta(Pintor& p, Vec2 meio, double angulo, double tamanho, Cor cor, Cor contorno) {
    constexpr Vec2 BICO(14, 0), CIMA(-6, -11), MEIO(-1, 0), BAIXO(-6, 11);
    const auto g = p.com(Transforma::mover(meio) * Transforma::girar(angulo) * Transforma::escalar(tamanho));
    const auto cabeca = [&](double k, Cor c) {
        p.poligono({BICO * k, CIMA * k, MEIO * k}, c);
        p.poligono({BICO * k, MEIO * k, BAIXO * k}, c);
    };
    cabeca(1.25, contorno.com_alfa(0.95));
    cabeca(1, cor);
    p.poligono({Vec2(12, -1), Vec2(-4, -9), Vec2(-1, -1)}, BRANCO.com_alfa(0.55));
}

// How far it still is along the way, in tiles.
double falta_andar(const std::vector<Vec2>& pontos, Vec2 eu) {
    size_t proximo = 1;
    double melhor = 1e18;
    for (size_t i = 0; i + 1 < pontos.size(); ++i) {
        const Vec2 d = pontos[i + 1] - pontos[i];
        const double k = d.nulo() ? 0 : std::clamp((eu - pontos[i]).escalar(d) / d.escalar(d), 0.0, 1.0);
        const double longe = eu.distancia(pontos[i] + d * k);
        if (longe < melhor - 1 / T) melhor = longe, proximo = i + 1;
    }
    while (proximo < pontos.size() && eu.distancia(pontos[proximo]) <= A_FRENTE_TILES) ++proximo;
    if (proximo >= pontos.size()) return pontos.empty() ? 0 : eu.distancia(pontos.back());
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
    seta(p, pessoa_, Cor::de(n["cor"].vista(), "#3da5ff"), Cor::de(n["contorno"].vista(), "#04203f"),
         PESSOA_MAIS_LONGE);
}

void GuiaMissao::seta(Pintor& p, const Caminho& c, Cor cor, Cor contorno, double mais_longe) const {
    if (!c.alvo || objetivos_.aqui().distancia(c.alvo->pe) < chegou_px()) return;
    if (maos_livres_s_ > SEM_TRABALHO_S) no_heroi(p, c, cor, contorno, mais_longe);
    const Valor s = dados().obter("game")["guiaMissao"]["seta"];
    if (!s["marcaNoAlvo"].logico(true) || !p.visivel().contem(c.alvo->pe - Vec2(0, 40))) return;
    const double ms = static_cast<double>(laco().agora().ms);
    ponta(p,
          c.alvo->pe -
              Vec2(0, (c.alvo->pessoa ? SOBRE_O_SINAL : SOBRE_O_ALVO) + std::abs(std::sin(ms / 220)) * PULO),
          PI / 2, JS::ou(s["tamanho"], 1.0) * 0.9, cor, contorno);
}

void GuiaMissao::no_heroi(Pintor& p, const Caminho& c, Cor cor, Cor contorno, double mais_longe) const {
    const Valor s = dados().obter("game")["guiaMissao"]["seta"];
    const double ms = static_cast<double>(laco().agora().ms);
    const Vec2 eu = objetivos_.aqui(), meio = eu - Vec2(0, ACIMA_DO_HEROI);
    const double angulo = (c.alvo->pe - meio).angulo();
    const double pulso = 1 + std::sin(ms / 160) * JS::ou(s["pulsar"], PULSAR);
    double raio = JS::ou(s["raioPx"], RAIO) * pulso + mais_longe;
    // Above him it keeps clear of his own name and title.
    const Letreiro& nomes = jogo_.jogador->letreiro();
    const Ret escrito =
        nomes.moldura().value_or(Ret()).movido(nomes.posicao_global()).crescido(PONTA * pulso);
    while (escrito.contem(meio + Vec2::do_angulo(angulo, raio))) ++raio;
    ponta(p, meio + Vec2::do_angulo(angulo, raio), angulo, JS::ou(s["tamanho"], 1.0), cor, contorno);

    if (s["distancia"].logico(true))
        escrever(p, frase("%s m", std::round(falta_andar(c.a_pe, eu / T))),
                 Ret::ao_redor(meio + Vec2::do_angulo(angulo, raio + 20), {80, 14}),
                 {.fonte = Fontes::texto(800),
                  .tamanho = 10,
                  .cor = cor,
                  .contorno = contorno,
                  .contorno_largura = 3});
}
