// Hands that come out of the ground and take hold of whoever stands there.
#include "ferramentas/arte_icones/desenho/efeitos.h"
#include "ferramentas/base/sorteio.h"

namespace icones {
namespace {

// `lado` is where its thumb points: towards the one it grasps. `fecha`: 0 spread, 1 claws.
void mao(Quadro& p, P2 chao, double alto, double lado, double fecha, const Escala& c) {
    // The wrist stands halfway up and leans 1.4 away from the one it grasps, then the palm comes
    // back by 0.6, which bends the arm. Screen y grows downwards, so heights are subtracted.
    const P2 pulso{chao.x - lado * 1.4, chao.y - alto * 0.5}, palma{pulso.x + lado * 0.6, pulso.y - 3};
    Mascara m = p.risco(chao, pulso, 2.2, 1.5) | p.risco(pulso, palma, 1.8, 2.6);
    for (int k = 0; k < 4; ++k) {
        const double fora = (k - 1.5) * 2.1;
        const P2 de{palma.x + fora, palma.y - 1.6};
        // As `fecha` goes from 0 to 1, the extra sideways spread at the knuckle drops from half of
        // `fora` to a fifth.
        const P2 dobra{de.x + fora * (0.5 - 0.3 * fecha), de.y - 3.4 + fecha};
        m |= p.risco(de, dobra, 1) |
             p.risco(dobra, {dobra.x + lado * 1.6 * fecha, dobra.y - 3 + fecha}, 0.9, 0.5);
    }
    m |= p.risco({palma.x + lado * 2, palma.y + 0.6}, {palma.x + lado * 5, palma.y - 1.6 + fecha}, 1.1, 0.6);
    p.tingir(m.crescida() - m, c[0]);
    p.tingir(m, c[2]);
    p.tingir(m - m.movida(1, 1), c[4]);
    p.tingir(m - m.movida(-1, 0), c[1]);
}

}  // namespace

Sequencia maos(const Receita& r) {
    const int n = r.quadros, quantas = r.inteiro("quantos", 3);
    const double tam = r.tamanho, altura = r.num("altura", 16);
    const Escala& c = r.cor;
    Sorteio sorte(r.inteiro("semente", 5));
    std::vector<P2> todas;  // angle and height
    for (int k = 0; k < quantas; ++k)
        todas.push_back({(k + 0.25) / quantas * TAU + sorte.entre(-0.15, 0.15), sorte.entre(0.85, 1.1)});
    // The sine is the depth on the ground: hands farther back come first, so that nearer ones are
    // painted over them.
    std::ranges::stable_sort(todas, {}, [](const P2& q) { return std::sin(q.x); });
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        const int largura = static_cast<int>(tam * 2 + 24);
        Quadro& p = s.emplace_back(largura, static_cast<int>(altura + tam + 18), largura / 2., altura + 12);
        // Up until 72% of the time, then down. With 8 frames the last has t = 0.96 and a sinking
        // argument of 0.67, so the frames end before that argument reaches 1.
        const double t = (i + 0.7) / n, g = t < 0.72 ? lancado(t * 2.2) : 1 - caindo((t - 0.72) / 0.36);
        for (const auto& [a, h] : todas) {
            const P2 chao{std::cos(a) * tam, std::sin(a) * tam * 0.45};
            const P2 buraco = p.na_tela({chao.x, chao.y + 1});
            // The hole is at full width once g is 1/3, and is painted first so that the hand
            // stands in it.
            p.tingir(p.elipse(buraco.x, buraco.y, 4.6 * std::min(1., g * 3), 2), c[0]);
            if (g > 0.15)
                mao(p, {chao.x, chao.y + (1 - g) * 3}, altura * h * g, std::cos(a) > 0 ? -1 : 1,
                    std::clamp((t - 0.3) * 4, 0., 1.), c);
        }
    }
    return s;
}

}  // namespace icones
