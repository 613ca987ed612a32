/*
 * Draws a picture in the place its control was given, fitted in one of four ways, and asks for the
 * picture's own size only if none was set.
 */
#include "motor/palco/controles/figura.h"

#include <algorithm>

Figura::Figura(Textura imagem, Vec2 tamanho, Ajuste ajuste)
    : imagem_(std::move(imagem)), ajuste_(ajuste), propria_(tamanho.nulo()) {
    por_minimo(tamanho);
}

void Figura::por_imagem(Textura imagem) {
    const bool outra = imagem.tamanho() != imagem_.tamanho();
    imagem_ = std::move(imagem);
    if (outra && propria_) mudou_de_medida();
}

void Figura::desenhar(Pintor& p) {
    if (!imagem_ || area().vazio()) return;
    if (ajuste_ == Ajuste::Esticar) return p.imagem(imagem_, area(), como);
    // A 100x50 picture in 200x200 has ratios 2 and 4: Cobrir takes its middle 50x50, Inteira draws
    // it 200x100 at y = 50.
    const Vec2 razao = tamanho() / imagem_.tamanho();
    if (ajuste_ == Ajuste::Cobrir) {
        // The part of the picture that has the shape of the place.
        const Vec2 parte = tamanho() / std::max(razao.x, razao.y);
        return p.imagem(imagem_.regiao(Ret::ao_redor(imagem_.tamanho() / 2, parte)), area(), como);
    }
    const Vec2 medida = imagem_.tamanho() * (ajuste_ == Ajuste::Propria ? 1 : std::min(razao.x, razao.y));
    p.imagem(imagem_, Ret(((tamanho() - medida) / 2).arredondado(), medida), como);
}
