/*
 * Makes the picture that floats over something ready to be taken, and works out its place from the
 * clock of the loop, so that no state has to be moved on between frames.
 */
#include "cliente/jogo/fazendas/icone_pronto.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "motor/tempo/laco.h"

namespace {
Valor regra() { return dados().obter("farm")["iconePronta"]; }
}  // namespace

IconePronto IconePronto::de(std::string_view item, Vec2 base, double fase) {
    return {regra()["ativo"].logico(true) ? kit::tex_item(item) : Textura(), base, fase};
}

Ret IconePronto::lugar() const {
    const Valor r = regra();
    // `sobe` swings between 0 and the amplitude. With a period of 1100 ms, going up and down once
    // takes 2200 ms, as the sine turns by half a circle per period.
    const double lado = JS::ou(r["px"], 30.0),
                 t = static_cast<double>(laco().agora().ms) / r["periodoMs"].real(1100),
                 sobe = (std::sin(std::numbers::pi * t + fase) + 1) / 2 * r["amplitude"].real(4);
    // The longer side becomes `lado`: 64×32 is drawn as 30×15. This divides by the size of the
    // figure, so an empty one has to be ruled out first.
    const Vec2 tamanho = figura.tamanho() * (lado / std::max(figura.largura(), figura.altura()));
    return {base.x - tamanho.x / 2, base.y - tamanho.y - sobe, tamanho.x, tamanho.y};
}

void IconePronto::desenhar(Pintor& p) const {
    p.elipse(base + Vec2(0, 4), {9, 2.5}, Cor(0, 0, 0, 0.22));
    p.imagem(figura, lugar());
}
