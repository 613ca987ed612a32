/*
 * Paints what lies behind a control: a stretched texture, a plain box, or a box with stepped
 * corners. Stepped shapes are cut into horizontal strips, and `recuo` tells how far each strip is
 * drawn in. `Fundo::desenhar` works from the outside to the inside, shrinking one rectangle past
 * each ring until the face is left, then lays the light and foot strips over it.
 */
#include "motor/palco/controles/fundo.h"

#include <algorithm>
#include <array>

namespace {

constexpr double ARO = 2;

// How far the side of a stepped box lies inwards at a height, from the upper edge.
double recuo(double y, double altura, double degrau) {
    // With a step of 2, the first 2 points from either edge lie 4 inwards, the next 2 lie 2
    // inwards, the rest 0.
    const double da_borda = std::min(y, altura - y);
    return da_borda < degrau ? 2 * degrau : da_borda < 2 * degrau ? degrau : 0;
}

}  // namespace

void caixa_em_degraus(Pintor& p, const Ret& onde, double degrau, Cor cima, Cor baixo) {
    const Ret r = p.em_pixels(onde);
    const double d = p.em_pixels(degrau);
    // At this size the steps of opposite corners would meet with no straight side between them.
    if (r.w <= 4 * d || r.h <= 4 * d) return p.degrade(r, cima, baixo);
    const std::array<double, 6> cortes{0, d, 2 * d, r.h - 2 * d, r.h - d, r.h};
    for (size_t i = 0; i + 1 < cortes.size(); ++i) {
        // The inset is read at mid-strip, away from the cuts where it jumps. Height 20 and step 2
        // give insets 4, 2, 0, 2, 4; colours follow the full height, so the strips join into one
        // fade.
        const double y0 = cortes[i], y1 = cortes[i + 1], lado = recuo((y0 + y1) / 2, r.h, d);
        p.degrade({r.x + lado, r.y + y0, r.w - 2 * lado, y1 - y0}, misturar(cima, baixo, y0 / r.h),
                  misturar(cima, baixo, y1 / r.h));
    }
}

void borda_em_degraus(Pintor& p, const Ret& onde, double degrau, Cor cor, double largura) {
    const Ret r = p.em_pixels(onde);
    const double d = p.em_pixels(degrau), b = p.em_pixels(largura);
    if (r.w <= 4 * d + 2 * b || r.h <= 4 * d + 2 * b) return p.contorno(r, cor, b);
    // Heights at which the outer or the inner edge takes a step.
    std::array<double, 12> cortes{0, d, 2 * d, b, b + d, b + 2 * d};
    for (size_t i = 0; i < 6; ++i) cortes[6 + i] = r.h - cortes[i];
    // Sorted because the border may be thinner or thicker than a step; cuts that coincide leave
    // empty strips, skipped below.
    std::sort(cortes.begin(), cortes.end());
    for (size_t i = 0; i + 1 < cortes.size(); ++i) {
        const double y0 = cortes[i], y1 = cortes[i + 1], meio = (y0 + y1) / 2;
        if (y1 <= y0) continue;
        const double fora = recuo(meio, r.h, d);
        if (meio < b || meio > r.h - b) {
            p.ret({r.x + fora, r.y + y0, r.w - 2 * fora, y1 - y0}, cor);
            continue;
        }
        // The inner edge is the same shape, smaller by the border. With step and border 2 and
        // height 40, the strip from 2 to 4 has `fora` 2 and `dentro` 6, so each side piece is 4
        // wide.
        const double dentro = b + recuo(meio - b, r.h - 2 * b, d);
        p.ret({r.x + fora, r.y + y0, dentro - fora, y1 - y0}, cor);
        p.ret({r.x + r.w - dentro, r.y + y0, dentro - fora, y1 - y0}, cor);
    }
}

void Fundo::desenhar(Pintor& p, const Ret& onde) const {
    if (textura) return p.remendo(textura, onde, remendo, tinta, textura_escala);
    // The upper width serves for all sides here; an invisible border takes no room.
    const double largura = caixa.borda.a > 0 ? p.em_pixels(caixa.largura.cima) : 0;
    Ret dentro = p.em_pixels(onde);
    if (degrau <= 0) {
        p.caixa(onde, caixa);
        dentro = dentro.crescido(-largura);
    } else {
        if (caixa.sombra.a > 0) caixa_em_degraus(p, onde.movido(caixa.sombra_desvio), degrau, caixa.sombra);
        const auto anel = [&](Cor cor, double grossura) {
            if (cor.a > 0 && grossura > 0) borda_em_degraus(p, dentro, degrau, cor, grossura);
        };
        const double aros = aro.a > 0 ? p.em_pixels(ARO) : 0, canto = 2 * p.em_pixels(degrau);
        // Order matters, as each ring starts where the last one ended: rings of 2 around a border
        // of 2 leave the face 6 further in.
        anel(aro, aros);
        dentro = dentro.crescido(-aros);
        anel(caixa.borda, largura);
        if (borda_luz.a > 0 && largura > 0) {
            p.ret({dentro.x + canto, dentro.y, dentro.w - 2 * canto, largura}, borda_luz);
            p.ret({dentro.x, dentro.y + canto, largura, dentro.h - 2 * canto}, borda_luz);
        }
        dentro = dentro.crescido(-largura);
        anel(aro, aros);
        dentro = dentro.crescido(-aros);
        caixa_em_degraus(p, dentro, degrau, caixa.fundo, caixa.fundo_baixo.value_or(caixa.fundo));
    }
    // Strips of the same shape as the face.
    const auto tira = [&](double y, double altura, Cor cor) {
        if (cor.a <= 0) return;
        // The whole face is drawn again but cut to the strip, so the strip follows its corners.
        const auto guarda = p.recortado({dentro.x, y, dentro.w, altura});
        if (degrau > 0)
            caixa_em_degraus(p, dentro, degrau, cor);
        else
            p.caixa(dentro, {.fundo = cor, .raio = caixa.raio});
    };
    tira(dentro.y, p.em_pixels(2.0), luz);
    const double grossura = p.em_pixels(pe_altura);
    tira(dentro.baixo() - grossura, grossura, pe);
}

Fundo Fundo::apagado(double k) const {
    // Border, rings and shadow keep their strength.
    Fundo f = *this;
    f.caixa.fundo = caixa.fundo.apagada(k);
    if (f.caixa.fundo_baixo) f.caixa.fundo_baixo = f.caixa.fundo_baixo->apagada(k);
    f.luz = luz.apagada(k);
    f.pe = pe.apagada(k);
    f.tinta = tinta.apagada(k);
    return f;
}
