/*
 * Draws an arrowhead on a circle round the hero, turned towards a point of the world, with the
 * distance written just beyond it. On each draw, desenhar asks its callback for the point and
 * hands it to pintar, which finds the angle and radius and calls ponta for the shape. pintar and
 * ponta are static and keep nothing between calls, so the guide's arrows use them without a
 * SetaDoHeroi.
 */
#include "cliente/jogo/missoes/seta.h"

#include <cmath>
#include <utility>

#include "cliente/atores/letreiro.h"
#include "cliente/base/fontes.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "cliente/jogo/vida/vida_cliente.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "motor/palco/pintor.h"

namespace {

constexpr double RAIO = 46, PULSAR = 0.12, ACIMA_DO_HEROI = 20;
constexpr double PONTA = 10;  // from the arrow's middle to its back

}  // namespace

SetaDoHeroi::SetaDoHeroi(Jogo& jogo, Cor cor, Alvo para, double mais_longe)
    : jogo_(jogo), cor_(cor), para_(std::move(para)), mais_longe_(mais_longe) {
    ordem = SOBRE_O_MUNDO;
}

void SetaDoHeroi::desenhar(Pintor& p) {
    if (!jogo_.jogador || jogo_.vida->morto || jogo_.cena().tipo == Cena::Tipo::Predio) return;
    if (const auto la = para_())
        pintar(p, jogo_, *la,
               {.cor = cor_,
                .contorno = misturar(cor_, PRETO, 0.8),
                .mais_longe = mais_longe_,
                .metros = jogo_.jogador->posicao.distancia(*la) / TILE});
}

// Reads jogo.jogador without a check, so the caller must first make sure that there is a hero.
void SetaDoHeroi::pintar(Pintor& p, const Jogo& jogo, Vec2 para, const Jeito& j) {
    const Valor s = dados().obter("game")["guiaMissao"]["seta"];
    const double ms = static_cast<double>(laco().agora().ms);
    const Vec2 meio = jogo.jogador->posicao - Vec2(0, ACIMA_DO_HEROI);
    const double angulo = (para - meio).angulo();
    // With the default 0.12 the factor swings between 0.88 and 1.12, about once a second. A radius
    // of 46 px then runs from roughly 40 to 52.
    const double pulso = 1 + std::sin(ms / 160) * JS::ou(s["pulsar"], PULSAR);
    // What carries him needs room too.
    double raio = JS::ou(s["raioPx"], RAIO) * pulso + j.mais_longe + std::max(0.0, jogo.jogador->rotulo_sobe);
    // Above him it keeps clear of his own name and title, and of what he rides.
    for (const Letreiro* nomes : {jogo.veiculos->placa(), &std::as_const(jogo.jogador->letreiro())}) {
        if (!nomes) continue;
        // Growing the frame by the arrow's own half length lets the loop below test only the
        // arrow's middle.
        const Ret escrito =
            nomes->moldura().value_or(Ret()).movido(nomes->posicao_global()).crescido(PONTA * pulso);
        while (escrito.contem(meio + Vec2::do_angulo(angulo, raio))) ++raio;
    }
    ponta(p, meio + Vec2::do_angulo(angulo, raio), angulo, JS::ou(s["tamanho"], 1.0), j.cor, j.contorno);

    if (s["distancia"].logico(true))
        escrever(p, frase("%s m", std::round(j.metros)),
                 Ret::ao_redor(meio + Vec2::do_angulo(angulo, raio + 20), {80, 14}),
                 {.fonte = Fontes::texto(800),
                  .tamanho = 10,
                  .cor = j.cor,
                  .contorno = j.contorno,
                  .contorno_largura = 3});
}

// A notched head that points along the angle.
void SetaDoHeroi::ponta(Pintor& p, Vec2 meio, double angulo, double tamanho, Cor cor, Cor contorno) {
    constexpr Vec2 BICO(14, 0), CIMA(-6, -11), MEIO(-1, 0), BAIXO(-6, 11);
    const auto g = p.com(Transforma::mover(meio) * Transforma::girar(angulo) * Transforma::escalar(tamanho));
    const auto cabeca = [&](double k, Cor c) {
        p.poligono({BICO * k, CIMA * k, MEIO * k}, c);
        p.poligono({BICO * k, MEIO * k, BAIXO * k}, c);
    };
    // The larger dark head must come first: the coloured one covers its inside and leaves just a
    // rim.
    cabeca(1.25, contorno.com_alfa(0.95));
    cabeca(1, cor);
    p.poligono({Vec2(12, -1), Vec2(-4, -9), Vec2(-1, -1)}, BRANCO.com_alfa(0.55));
}
