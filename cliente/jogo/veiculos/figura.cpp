/*
 * The id settles everything once, in the constructor: if it is found among the ship items, the
 * picture is a ship's portrait on sea, otherwise a land vehicle cut from its sheet on grass.
 * Drawing then only scales that picture and lays it over the ground. A missing picture leaves the
 * framed ground empty.
 */
#include "cliente/jogo/veiculos/figura.h"

#include <cmath>

#include "cliente/atores/ator.h"
#include "cliente/jogo/barcos/navio.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/tabelas.h"

namespace {

constexpr double LARGA = 50;  // wider sheets are carts, with whoever pulls them

// From the side, which is the third row of its sheet; whoever pulls a cart stands at the right of it.
Textura na_terra(const Valor& veic) {
    const Valor c = Ator::dados_de(veic["sprite"].vista());
    // A frame 100 px wide loses 23 at the left and shows the 77 that remain; one of 50 or less
    // stays whole.
    const double w = c["frameW"].real(), h = c["frame"].real(), sobra = w > LARGA ? std::round(w * 0.23) : 0;
    return textura(c["anims"]["idle"]["image"].vista()).regiao({sobra, 2 * h, w - sobra, h});
}

}  // namespace

FiguraDeVeiculo::FiguraDeVeiculo(std::string_view id, Jeito jeito) : sombra_(jeito == Jeito::Sombra) {
    const Valor navio = dados().obter("items")["ships"][id];
    agua_ = !navio.nulo();
    t_ = agua_ ? Navio::retrato(navio["tipo3"].vista(), "L") : na_terra(tabelas::veiculo(id));
    por_minimo({122, 68});
}

void FiguraDeVeiculo::desenhar(Pintor& p) {
    const Ret r = p.em_pixels(area()), d = r.crescido(-2);
    caixa_em_degraus(p, r, 2, kit::BORDA);
    agua_ ? p.degrade(d, "#2f7bb0", "#23588c") : p.degrade(d, "#6fae4a", "#4c8a38");
    if (!t_) return;
    const auto g = p.recortado(d);
    // The width is that after the cut, so a 64 px frame, of which 49 remain, is still doubled.
    const double k = agua_ || t_.largura() > LARGA ? 1.5 : 2;
    const Ret onde = Ret::ao_redor(d.meio() - Vec2(0, agua_ ? 10 : 4), t_.tamanho() * k).arredondado();
    if (!agua_) p.elipse({d.meio().x, d.baixo() - 8}, {onde.w * 0.4, 4}, Cor(0, 0, 0, 0.25));
    // The tint darkens the picture to almost black and leaves its outline, which makes the shadow.
    p.imagem(t_, onde, {.cor = sombra_ ? Cor(0.08, 0.08, 0.12, 0.75) : BRANCO});
}
