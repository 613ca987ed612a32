/*
 * Paints a framed patch of sea whose waves sway with idade_, and centres on it the ship's picture,
 * over a fainter second one if given, both enlarged by k_.
 */
#include "cliente/jogo/barcos/na_agua.h"

#include <cmath>

#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"

using namespace kit;

NaAgua::NaAgua(Vec2 tamanho, Textura navio, double k, Textura depois)
    : navio_(std::move(navio)), depois_(std::move(depois)), k_(k) {
    por_minimo(tamanho);
}

void NaAgua::desenhar(Pintor& p) {
    const Ret r = p.em_pixels(area());
    caixa_em_degraus(p, r, 2, BORDA);
    const Ret mar = r.crescido(-2);
    const auto g = p.recortado(mar);
    p.degrade(mar, "#2f7bb0", "#23588c");
    // Multiples wrapped by fmod scatter the 42 waves without chance, so they keep their places
    // from frame to frame. The sine moves them 3 px either way and fades them between 0.05 and
    // 0.45.
    for (int i = 0; i < 42; ++i) {
        const double x = mar.x + std::fmod(i * 97.0 + 13, mar.w), y = mar.y + std::fmod(i * 61.0 + 7, mar.h),
                     vai = std::sin(idade_ * 1.2 + i * 1.7);
        p.ret({std::round(x + vai * 3), std::round(y), i % 3 ? 10.0 : 16.0, 2},
              Cor("#7cc4ea").com_alfa(0.25 + 0.2 * vai));
    }
    const auto um = [&](const Textura& t, double alfa) {
        if (t)
            p.imagem(t, Ret::ao_redor(mar.meio(), t.tamanho() * k_).arredondado(),
                     {.cor = BRANCO.com_alfa(alfa)});
    };
    um(depois_, 0.4);
    um(navio_, 1);
    borda_em_degraus(p, r, 2, METAL_ESCURO);
}
