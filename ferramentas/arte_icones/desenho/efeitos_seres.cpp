// Spirits of beasts. They are drawn as one body in the colours of their scale: dark rim, lit back, bright
// eyes.
#include <array>

#include "ferramentas/arte_icones/desenho/efeitos.h"

namespace icones {
namespace {

// Fills a body that is lit from above and the left.
void encarnar(Quadro& p, const Mascara& m, const Escala& c) {
    // The order matters, since later strips overwrite earlier ones. The rim lies outside the mask,
    // so the body looks one step fatter than `m`. Subtracting a shifted copy leaves the edge it
    // moved away from: three pixels along the top, then one at the upper left, then one at the
    // lower right in shadow.
    p.tingir(m.crescida() - m, c[0]);
    p.tingir(m, c[2]);
    p.tingir(m - m.movida(0, 3), c[3]);
    p.tingir(m - m.movida(1, 1), c[4]);
    p.tingir(m - m.movida(-1, -1), c[1]);
}

// Proportions as fractions of the size `s`; `corpo` is the distance from hip to chest. The rows in
// `bicho` fill the fields by position, so a field added or moved here must be moved there too.
struct Bicho {
    double corpo, peito, cintura, anca, pescoco, cabeca, focinho, perna, grossura, cauda;
    bool orelhas, galhada, presas, juba;
};
// A name it doesn't know gets the last row, which is also what the default "lobo" gets. Some
// numbers act as switches in `fera`: a tail of 0.04 or less isn't drawn, and legs thicker than
// 0.09 bring round ears and a hump.
Bicho bicho(std::string_view tipo) {
    //                     body  chest waist hip  neck head snout leg thick tail  ears   antler tusks  mane
    if (tipo == "javali")
        return {0.5, 0.25, 0.21, 0.17, 0.12, 0.16, 0.2, 0.36, 0.055, 0.12, true, false, true, true};
    if (tipo == "urso")
        return {0.72, 0.29, 0.27, 0.27, 0.2, 0.19, 0.15, 0.42, 0.105, 0.03, true, false, false, false};
    if (tipo == "cervo")
        return {0.58, 0.17, 0.13, 0.15, 0.42, 0.1, 0.13, 0.56, 0.034, 0.1, true, true, false, false};
    return {0.6, 0.19, 0.12, 0.15, 0.24, 0.14, 0.19, 0.42, 0.045, 0.46, true, false, false, false};
}

}  // namespace

Sequencia fera(const Receita& r) {
    const std::string tipo = r.palavra("tipo", "lobo");
    const Bicho b = bicho(tipo);
    const std::string modo = r.palavra("modo", "corre");
    const double s = r.tamanho;
    const int n = r.quadros, largura = static_cast<int>(s * 2.3), altura = static_cast<int>(s * 1.7);
    const Escala& c = r.cor;
    Sequencia quadros;
    for (int i = 0; i < n; ++i) {
        // The origin is at the middle, three pixels above the bottom edge, so y = 0 is the ground
        // and heights are negative.
        Quadro& p = quadros.emplace_back(largura, altura, largura / 2., altura - 3.);
        // t stops short of 1, so the last frame doesn't repeat the first when the sequence loops.
        const double t = i / static_cast<double>(n), fase = t * TAU;
        const bool corre = modo == "corre";
        const double passo = corre ? 0.95 : modo == "anda" ? 0.42 : 0;
        // The blow: rears up, then a paw comes down.
        const double ergue = modo == "patada" ? vaivem((i + 0.5) / n * 1.1) : 0;
        // Running swings the body up and down once a loop; walking takes the absolute value and so
        // rises twice, once for each pair of legs. Otherwise it's a faint breath: at s = 40, about
        // half a pixel, against 2.8 for the run.
        const double pula = corre            ? std::sin(fase) * s * 0.07
                            : modo == "anda" ? std::abs(std::sin(fase)) * s * 0.03
                                             : std::sin(fase) * s * 0.012;
        // A negative angle lifts the chest, because y grows downwards. At full height the blow
        // gives -0.55 radians, about 31 degrees.
        const double inclina = corre ? std::sin(fase + 0.9) * 0.14 : -ergue * 0.55;
        // In spite of its name this is where the legs begin, one leg length above the ground; the
        // feet themselves land near y = 0.
        const double chao = -s * b.perna;
        const P2 anca{-s * b.corpo / 2, chao - s * b.anca * 0.55 - pula};
        // The chest swings round the hip at a fixed body length, so leaning never stretches the
        // beast. The last term raises the centre of a chest that is thicker than the hip.
        const P2 peito{anca.x + std::cos(inclina) * s * b.corpo,
                       anca.y + std::sin(inclina) * s * b.corpo - s * (b.peito - b.anca) * 0.4};
        // The neck's angle, where more negative is steeper. A run flattens it to -0.5 so the head
        // reaches forward; antlers steepen it, so a standing deer holds -1.1.
        const double ao_alto = -0.85 - (corre ? -0.35 : 0) - ergue * 0.2 - (b.galhada ? 0.25 : 0);
        const P2 cabeca{peito.x + std::cos(ao_alto) * s * (b.pescoco + b.peito * 0.5),
                        peito.y + std::sin(ao_alto) * s * (b.pescoco + b.peito * 0.4)};
        const P2 focinho{cabeca.x + s * (b.cabeca * 0.7 + b.focinho), cabeca.y + s * 0.07};

        // The far legs get a mask of their own, to be painted first and darker, behind the body.
        Mascara longe(largura, altura), m(largura, altura);
        // The foot swings with the sine and is lifted only while the cosine is positive, which is
        // when it moves forward; on the way back it stays on the ground and seems to push. With a
        // `passo` of 0 both vanish and the leg stands straight.
        const auto perna = [&](Mascara& em, P2 de, double fase_da_perna, double mais) {
            const double a = std::sin(fase + fase_da_perna) * passo + mais,
                         alto = std::max(0., std::cos(fase + fase_da_perna)) * passo * s * 0.14;
            const P2 joelho{de.x + std::sin(a * 0.6) * s * b.perna * 0.7, (de.y + 0) * 0.45 - alto * 0.4};
            const P2 pe{de.x + std::sin(a) * s * b.perna * 1.25, -alto - 1};
            em |= p.risco(de, joelho, s * b.grossura * 2.2, s * b.grossura) |
                  p.risco(joelho, pe, s * b.grossura, s * b.grossura * 0.7) |
                  p.risco(pe, {pe.x + s * b.grossura * 1.4, pe.y}, s * b.grossura * 0.8);
        };
        // How far the far legs are out of step with the near ones. Half a radian makes the two
        // hind legs, and the two front ones, land almost together, as in a gallop. Half a turn
        // puts diagonal legs in step: near hind with far front, near front with far hind.
        const double par = corre ? 0.5 : M_PI;
        perna(longe, {anca.x + s * 0.05, anca.y + s * b.anca * 0.4}, par, 0);
        perna(longe, {peito.x - s * 0.02, peito.y + s * b.peito * 0.4}, M_PI + par, 0);
        perna(m, {anca.x, anca.y + s * b.anca * 0.4}, 0, 0);
        // Once it has reared up enough, the near front leg is replaced by the striking paw. The
        // first half of the frames holds it above the chest, the second below: at s = 40, 6.4
        // pixels up and then 11.5 down.
        if (ergue > 0.25) {
            const double golpe = i >= n / 2 ? 0.9 : -0.5;
            const P2 pata{peito.x + s * 0.5, peito.y + golpe * s * 0.32};
            m |= p.risco(peito, pata, s * b.grossura * 1.8, s * b.grossura * 1.3);
            if (i >= n / 2) {  // claws leave their light
                for (int k = -1; k <= 1; ++k)
                    p.rastro({pata.x + k * 3., pata.y - s * 0.5}, {pata.x + 4 + k * 3., pata.y + 2}, 0.6,
                             1.3);
                p.queimar(c);
            }
        } else {
            perna(m, {peito.x - s * 0.06, peito.y + s * b.peito * 0.4}, M_PI, 0);
        }
        // A waist thinner than the chest is lifted by half the difference, so the back stays
        // nearly level and the belly tucks in. For a wolf at s = 40 that is 1.4 pixels.
        const P2 meio{(anca.x + peito.x) / 2, (anca.y + peito.y) / 2 - s * (b.peito - b.cintura) * 0.5};
        m |= p.risco(anca, meio, s * b.anca, s * b.cintura) |
             p.risco(meio, peito, s * b.cintura, s * b.peito) |
             p.risco(peito, cabeca, s * b.peito * 0.72, s * b.cabeca * 0.9);
        m |= p.risco(cabeca, focinho, s * b.cabeca, s * b.cabeca * 0.48);
        if (b.cauda > 0.04) {
            // The tail's tip lags the legs' cycle by a fixed phase and sways once a loop, so it
            // too closes on itself.
            const double balanca = std::sin(fase + 1) * 0.3;
            const P2 meio{anca.x - s * b.cauda * 0.7, anca.y - s * b.cauda * 0.1},
                fim{meio.x - s * b.cauda * 0.5, meio.y + s * b.cauda * (0.3 + balanca)};
            m |= p.risco({anca.x - s * b.anca * 0.6, anca.y - s * 0.05}, meio, s * 0.05, s * 0.075) |
                 p.risco(meio, fim, s * 0.075, s * 0.02);
        }
        if (b.orelhas && b.grossura > 0.09)  // bears have round ears and a hump
            m |= p.risco({cabeca.x - s * 0.12, cabeca.y - s * 0.17},
                         {cabeca.x - s * 0.12, cabeca.y - s * 0.18}, s * 0.07) |
                 p.risco({cabeca.x + s * 0.04, cabeca.y - s * 0.19},
                         {cabeca.x + s * 0.04, cabeca.y - s * 0.2}, s * 0.06) |
                 p.risco({peito.x - s * 0.1, peito.y - s * 0.14}, {peito.x - s * 0.02, peito.y - s * 0.12},
                         s * 0.22);
        else if (b.orelhas)
            for (const double x : {-0.12, 0.02})
                m |= p.figura({{cabeca.x + s * x - s * 0.05, cabeca.y - s * b.cabeca * 0.5},
                               {cabeca.x + s * x - s * 0.02, cabeca.y - s * (b.cabeca + 0.13)},
                               {cabeca.x + s * x + s * 0.08, cabeca.y - s * b.cabeca * 0.6}});
        if (b.juba)
            for (int k = 0; k < 5; ++k) {
                // Five tufts from 30% to 92% of the way between hip and head. Their triangles are
                // in whole pixels, not in fractions of `s`, so they keep their size on beasts of
                // other sizes.
                const double u = k / 4., x = anca.x + (cabeca.x - anca.x) * (0.3 + 0.62 * u),
                             y = peito.y - s * (b.peito * 0.9);
                m |= p.figura({{x - 3, y + 4}, {x - 3, y - 3}, {x + 4, y + 4}});
            }
        if (corre)  // a spirit leaves some of itself behind
            for (int k = 0; k < 5; ++k) {
                // The streaks run through two whole cycles per loop, so they join at the seam. As
                // u grows, a streak starts farther behind the hip and shortens towards nothing.
                // They go down before the body, which covers what overlaps.
                const double u = resto(t * 2 + k * 0.382, 1), y = anca.y + (k - 1.6) * s * 0.11;
                const P2 de{anca.x - s * (b.anca + 0.05 + u * 0.3), y};
                p.tingir(p.risco(de, {de.x - s * 0.22 * (1 - u), y}, 0.5), c[k % 2 ? 3 : 4]);
            }
        // `encarnar` picks colours by position, so a shifted scale darkens the far legs without
        // other code: the fill takes c[1] instead of c[2], the lit edge c[1] instead of c[4], and
        // the shadow c[0] instead of c[1].
        encarnar(p, longe, {{c[0], c[0], c[1], c[1], c[1], c[2]}});
        encarnar(p, m, c);
        if (tipo == "urso") {
            // A pelt of leaves, a light snout and a dark nose.
            for (int k = 0; k < 34; ++k) {
                // The fractional parts of multiples of 0.618 and 0.271 scatter the leaves without
                // chance. They come out the same in each frame and are placed along the line from
                // hip to chest, so the pelt moves with the body instead of flickering. Those that
                // fall outside are clipped by `m`.
                const double u = resto(k * 0.618, 1) * 1.5 - 0.3, v = resto(k * 0.271, 1) * 0.6 - 0.36;
                const P2 folha{anca.x + (peito.x - anca.x) * u, anca.y + (peito.y - anca.y) * u + v * s};
                p.tingir(p.risco(folha, {folha.x - 2.5, folha.y + 1.5}, 0.9, 0.4) & m,
                         k % 3 == 0 ? escala("natureza")[3] : c[k % 3 == 1 ? 4 : 1]);
            }
            p.tingir(p.risco({focinho.x - s * 0.1, focinho.y + s * 0.02}, focinho, s * 0.07) & m, c[4]);
            const P2 nariz{focinho.x + s * 0.03, focinho.y - s * 0.03};
            p.tingir(p.risco(nariz, {nariz.x + 1, nariz.y}, s * 0.035), c[0]);
        }
        if (b.galhada)
            for (const double lado : {0.1, -0.02}) {  // a beam that leans back, with three tines on its front
                // The antler at 0.1 is painted first and in c[3]; the one at -0.02 comes second,
                // over it, and reads as the nearer.
                const P2 pe{cabeca.x + s * lado, cabeca.y - s * b.cabeca * 0.7},
                    topo{pe.x - s * 0.22, pe.y - s * 0.3};
                Mascara g = p.risco(pe, topo, 0.7);
                for (const double u : {0.3, 0.65, 1.}) {
                    const P2 q{pe.x + (topo.x - pe.x) * u, pe.y + (topo.y - pe.y) * u};
                    g |= p.risco(q, {q.x + s * 0.07, q.y - s * 0.15}, 0.6);
                }
                p.tingir(g, lado > 0 ? c[3] : c[-1]);
            }
        if (b.presas)
            p.tingir(p.figura({{focinho.x - 3, focinho.y + 1},
                               {focinho.x, focinho.y - 4},
                               {focinho.x + 1, focinho.y + 1}}),
                     c[-1]);
        // The eye comes after the body, pelt and antlers, so none of them can cover it.
        p.faisca({cabeca.x + s * b.cabeca * 0.35, cabeca.y - s * 0.01}, c[-1], c[-1]);

        // With 8 frames "surge" goes from 0.125 to 1 and "some" from 0.925 down to 0.05. Other
        // modes keep 1 and skip the rays.
        const double visivel = modo == "surge" ? (i + 1.) / n : modo == "some" ? 1 - (i + 0.6) / n : 1;
        if (visivel < 1) {  // made of rising rays, or undone by them
            // Erases what is painted above a ragged line. Columns two pixels wide get their own
            // cut, lower by up to 0.22 of the frame's height, and `i` changes it from frame to
            // frame. Half visible, the cuts lie roughly between 0.4 and 0.6 of the height.
            const Mascara some = p.area([&](double x, double y) {
                const int feixe = static_cast<int>(std::floor(x / 2));
                return -y > altura * (visivel * 1.25 - 0.22 * resto(feixe * 5 + i * 2, 7) / 6);
            }) & p.pintada();
            p.tingir(some, VAZIO);
            // The sparks are added after the erasing, or they would be wiped out with the body.
            // They climb one whole lap per loop, within the part that is still visible.
            for (int k = 0; k < 9; ++k) {
                const double u = resto(k * 0.618 + t, 1);
                p.faisca({(resto(k * 0.382, 1) - 0.5) * s * 1.5, -altura * (visivel * 0.9 + 0.1) * u - 3},
                         c[-1], c[3], k % 3 == 0);
            }
        }
    }
    return quadros;
}

// The falcon has its own drawing and leaves the pass early. Dragon and bat share the wings, then
// differ in body, with the head towards the top of the frame. Any name other than "falcao" and
// "dragao" gives the bat.
Sequencia ave(const Receita& r) {
    const std::string tipo = r.palavra("tipo", "morcego");
    const double s = r.tamanho;
    const Escala& c = r.cor;
    Sequencia quadros;
    // Room for the widest reach, a wing tip at 1.08 s on either side, and a small margin for the
    // rim.
    const int lado = static_cast<int>(s * 2.4) + 4;
    for (int i = 0; i < r.quadros; ++i) {
        Quadro& p = quadros.emplace_back(lado, lado);
        const double t = i / static_cast<double>(r.quadros), bate = std::cos(t * TAU);  // 1: wings up
        if (tipo == "falcao") {  // seen from above, flying right
            Mascara m = p.risco({-s * 0.55, 0}, {s * 0.35, 0}, s * 0.08, s * 0.17) |
                        p.risco({s * 0.35, 0}, {s * 0.62, 0}, s * 0.15, s * 0.05);
            m |= p.figura({{-s * 0.5, 0}, {-s * 0.95, -s * 0.2}, {-s * 0.85, 0}, {-s * 0.95, s * 0.2}});
            // The absolute value makes the span narrow twice a loop: 1 at the start, 0.55 a
            // quarter of the way, 1 again at half. The feathers below use the same factor, so they
            // stay on the wing.
            const double abre = 0.55 + 0.45 * std::abs(bate);
            for (const double d : {-1., 1.})
                m |= p.figura({{s * 0.3, d * s * 0.08},
                               {s * 0.25, d * s * 0.5 * abre},
                               {-s * 0.1, d * s * 1.05 * abre},
                               {-s * 0.5, d * s * 0.95 * abre},
                               {-s * 0.25, d * s * 0.5 * abre},
                               {-s * 0.35, d * s * 0.08}});
            encarnar(p, m, c);
            for (const double d : {-1., 1.})  // flight feathers, dark at their ends
                for (int k = 0; k < 4; ++k) {
                    // The strokes run past the hind edge on purpose and are clipped by `m`, so
                    // they end exactly where the wing does.
                    const double y = d * s * (0.32 + k * 0.2) * abre, x = -s * (0.2 + k * 0.08);
                    p.tingir(p.risco({x + s * 0.3, y * 0.94}, {x - s * 0.1, y}, 0.6) & m, c[1]);
                    p.tingir(p.risco({x - s * 0.02, y + d}, {x - s * 0.14, y + d}, 0.8) & m, c[0]);
                }
            for (const double x : {-0.86, -0.72})
                p.tingir(p.risco({s * x, -s * 0.16}, {s * x, s * 0.16}, 0.5) & m, c[1]);
            p.tingir(p.risco({s * 0.36, 0}, {s * 0.48, 0}, s * 0.11), cor(SAND, 4));
            p.tingir(p.figura({{s * 0.56, -s * 0.07}, {s * 0.74, 0}, {s * 0.56, s * 0.07}}), cor(GOLD, 4));
            continue;
        }
        const bool dragao = tipo == "dragao";
        // Subtracted from the heights below, wings and body alike, so the parts stay joined. At s
        // = 40 and wings fully up it is -3.2, which puts the body 3.2 pixels lower.
        const double sobe = -bate * s * 0.08;  // the body sinks while the wings rise
        for (const double d : {-1., 1.}) {
            // The swing grows from shoulder to tip, so the wing bends as it beats. At s = 40 the
            // tip travels from y = -27.6 with wings up to 26 with wings down.
            const P2 ombro{d * s * 0.12, -s * 0.12 - sobe},
                cotovelo{d * s * 0.5, -s * (0.2 + 0.42 * bate) - sobe},
                ponta{d * s * 1.08, -s * (0.02 + 0.75 * bate) - sobe};
            Pontos asa{ombro, cotovelo, ponta};
            const int dedos = dragao ? 4 : 3;
            for (int k = 0; k < dedos; ++k) {  // the scalloped hind edge
                // The hind edge runs from the tip to a point beside the body. A raised point
                // midway between fingers and a lowered one at the finger's end make the scallops;
                // the last isn't lowered, so that the membrane meets the body. The points must be
                // added in this order to keep the outline whole.
                const double u = (k + 1.) / dedos, x = ponta.x + (d * s * 0.1 - ponta.x) * u,
                             y = ponta.y + (s * 0.28 - sobe - ponta.y) * u;
                const double um = (k + 0.5) / dedos;
                asa.push_back({ponta.x + (d * s * 0.1 - ponta.x) * um,
                               ponta.y + (s * 0.28 - sobe - ponta.y) * um - s * 0.1});
                asa.push_back({x, y + (k + 1 < dedos ? s * 0.1 : 0)});
            }
            const Mascara m = p.figura(asa);
            p.tingir(m.crescida() - m, c[0]);
            // Raised wings take the fill colour and lowered ones a darker step, which helps tell
            // the two halves of the beat apart.
            p.tingir(m, c[bate > 0 ? 2 : 1]);
            for (int k = 0; k < dedos; ++k) {
                // The extra 0.4 keeps the last finger off the body: for the bat u is 0.29, 0.59
                // and 0.88. They aim a little below the hind edge and the mask trims them.
                const double u = (k + 1.) / (dedos + 0.4);
                p.tingir(p.risco(cotovelo,
                                 {ponta.x + (d * s * 0.1 - ponta.x) * u,
                                  ponta.y + (s * 0.36 - sobe - ponta.y) * u},
                                 0.6) &
                             m,
                         c[3]);
            }
            p.tingir(p.risco(ombro, cotovelo, s * 0.045) | p.risco(cotovelo, ponta, s * 0.04, 0.5), c[4]);
        }
        // Painted after both wings, so the trunk hides where they join.
        Mascara corpo = p.risco({0, -s * 0.16 - sobe}, {0, s * 0.2 - sobe}, s * 0.17, s * 0.11);
        if (dragao) {
            // The tail bends one way at its middle and the other at its end, so it makes an S that
            // turns over with each beat.
            const double cauda = s * 0.14 * bate;
            corpo |= p.risco({0, s * 0.2 - sobe}, {cauda, s * 0.55 - sobe}, s * 0.11, s * 0.06) |
                     p.risco({cauda, s * 0.55 - sobe}, {-cauda, s * 0.9 - sobe}, s * 0.06, s * 0.025) |
                     p.figura({{-cauda - s * 0.09, s * 0.88 - sobe},
                               {-cauda, s * 1.05 - sobe},
                               {-cauda + s * 0.09, s * 0.88 - sobe}});
            // A neck, a long skull seen from above, horns that lean back.
            corpo |= p.risco({0, -s * 0.2 - sobe}, {0, -s * 0.5 - sobe}, s * 0.1, s * 0.075) |
                     p.risco({0, -s * 0.56 - sobe}, {0, -s * 0.6 - sobe}, s * 0.13) |
                     p.risco({0, -s * 0.6 - sobe}, {0, -s * 0.8 - sobe}, s * 0.1, s * 0.06);
            for (const double d : {-1., 1.})
                corpo |= p.risco({d * s * 0.08, -s * 0.56 - sobe}, {d * s * 0.22, -s * 0.38 - sobe}, s * 0.05,
                                 s * 0.02) |
                         p.risco({d * s * 0.1, s * 0.12 - sobe}, {d * s * 0.24, s * 0.36 - sobe}, s * 0.07,
                                 s * 0.03);
        } else {
            for (const double d : {-1., 1.})
                corpo |= p.figura({{d * s * 0.02, -s * 0.24 - sobe},
                                   {d * s * 0.16, -s * 0.5 - sobe},
                                   {d * s * 0.18, -s * 0.16 - sobe}});
        }
        encarnar(p, corpo, c);
        if (dragao)  // plates along the spine
            for (int k = 0; k < 6; ++k) {
                // The plates step from 0.42 s above the centre to 0.28 s below it, carried by the
                // same sinking as the body.
                const double y = s * (-0.42 + k * 0.14) - sobe;
                p.tingir(p.figura({{-s * 0.035, y + s * 0.06}, {0, y - s * 0.03}, {s * 0.035, y + s * 0.06}}),
                         c[-1]);
            }
        // `por` is given positions in the frame, so the origin is added by hand here, while the
        // strokes above are given points relative to it.
        const double olhos = dragao ? -s * 0.62 : -s * 0.16;
        for (const double d : {-1., 1.})
            p.por(static_cast<int>(std::floor(p.ponto().x + d * s * 0.07)),
                  static_cast<int>(p.ponto().y + olhos - sobe), c[-1]);
    }
    return quadros;
}

Sequencia serpente(const Receita& r) {
    // `bote` is the frame in which head 0 strikes, halfway through unless the recipe says
    // otherwise.
    const int n = r.quadros, cabecas = r.inteiro("cabecas", 1), bote = r.inteiro("bote", n / 2);
    const double s = r.tamanho;
    const Escala& c = r.cor;
    Sequencia quadros;
    const int largura = static_cast<int>(s * 3), altura = static_cast<int>(s * 1.75) + 8;
    for (int i = 0; i < n; ++i) {
        // The origin sits left of the middle, because a strike throws the head to the right by
        // 0.75 s and the jaws reach farther still.
        Quadro& p = quadros.emplace_back(largura, altura, s * 0.8, altura - 7.);
        // Rises over the first 28% of the frames and sinks from 84% on. The product lets both
        // share one measure: 0 is under the ground, 1 fully up.
        const double nasce = lancado((i + 1) / (n * 0.28)), cai = caindo((i - n * 0.84) / (n * 0.18)),
                     ergue = nasce * (1 - cai);
        // Counted downwards so that head 0 is painted last and lies over the others.
        for (int k = cabecas - 1; k >= 0; --k) {
            // Centres the heads round the origin: three of them at s = 40 stand at -13.6, 0 and
            // 13.6.
            const double lugar = (k - (cabecas - 1) / 2.) * s * 0.34;
            const int hora = bote + k * 2;  // one after the other
            // One frame of drawing back, the full strike, then two frames of return. With `bote`
            // at 10, head 1 draws back in frame 11, strikes in 12 and is at rest again in 15.
            const double ataque = i == hora       ? 1
                                  : i == hora + 1 ? 0.75
                                  : i == hora + 2 ? 0.3
                                  : i == hora - 1 ? -0.35
                                                  : 0;
            // The height is greatest for head 1 and falls off on both sides, so a lone head, being
            // number 0, rises to 1.06 s and not 1.2.
            const double balanco = std::sin(i * 0.7 + k * 2.1) * s * 0.06,
                         alto = s * (1.2 - 0.14 * std::abs(k - 1)) * ergue;
            const P2 pe{lugar, 0}, meio{lugar - s * 0.32 - balanco - ataque * s * 0.05, -alto * 0.5};
            // A strike carries the nape forward and down together. For a lone head at s = 40 fully
            // risen, it drops from 41.6 above the ground to 22.5. Drawing back moves it left
            // without lowering it.
            const P2 nuca{lugar - s * 0.05 + balanco + ataque * s * 0.75,
                          -alto * (0.98 - 0.45 * std::max(0., ataque))};
            const P2 boca{nuca.x + s * 0.34, nuca.y + s * (0.06 + 0.16 * std::max(0., ataque))};
            if (ergue < 0.06) continue;
            // The neck is one smooth curve through foot, bend and nape, with a crest on its back.
            Mascara pescoco(largura, altura), ventre = pescoco, crista = pescoco;
            // Twelve short strokes follow a quadratic curve. Its control point is pushed beyond
            // the bend in x, since the curve would otherwise cut well inside it: halfway along, x
            // is 80% `meio` and 20% the average of foot and nape.
            P2 antes = pe;
            for (int j = 1; j <= 12; ++j) {
                const double u = j / 12., v = 1 - u, grosso = s * (0.125 - 0.065 * u);
                const P2 q{v * v * pe.x + 2 * v * u * (meio.x * 1.6 - (pe.x + nuca.x) * 0.3) + u * u * nuca.x,
                           v * v * pe.y + 2 * v * u * meio.y + u * u * nuca.y};
                // The neck thins by about 0.0054 s a step; the small addition starts a stroke as
                // wide as the last one ended, so the outline shows no notches.
                pescoco |= p.risco(antes, q, grosso + s * 0.0055, grosso);
                if (j % 2) ventre |= p.risco({q.x + grosso * 0.35, q.y}, {q.x + grosso, q.y}, 0.6);
                if (j % 2 && j > 2)
                    crista |= p.figura({{antes.x - grosso * 0.6, antes.y},
                                        {q.x - grosso * 2.1, q.y - grosso * 0.5},
                                        {q.x - grosso * 0.6, q.y}});
                antes = q;
            }
            // The arm keeps the neck's curve but ends in a curled tip, and skips jaws, eyes and
            // crest.
            if (r.inteiro("ventosas", 0)) {  // the arm of something that stays below
                const P2 volta{nuca.x + s * 0.2, nuca.y - s * 0.02},
                    fim{volta.x + s * 0.1, volta.y + s * 0.17};
                encarnar(p,
                         pescoco | p.risco(nuca, volta, s * 0.065, s * 0.045) |
                             p.risco(volta, fim, s * 0.045, 0.8),
                         c);
                for (int j = 1; j <= 7; ++j) {
                    // The suckers repeat the curve's formula, shifted to one side. A change to the
                    // neck's curve has to be made here as well, or they come off the arm.
                    const double u = j / 8., v = 1 - u;
                    p.faisca({v * v * pe.x + 2 * v * u * (meio.x * 1.6 - (pe.x + nuca.x) * 0.3) +
                                  u * u * nuca.x + s * (0.08 - 0.05 * u),
                              v * v * pe.y + 2 * v * u * meio.y + u * u * nuca.y},
                             c[-1], c[-2]);
                }
                continue;
            }
            // Open while drawing back and for the first two frames of the strike; at 0.3 the mouth
            // is already almost shut. The tests on 0.2 below split these two cases.
            const double abre = ataque > 0.5 ? 0.3 : ataque < 0 ? 0.36 : 0.05;
            const P2 cima{boca.x, boca.y - abre * s * 0.5},
                baixo{boca.x - s * 0.06, boca.y + abre * s * 0.45};
            const Mascara queixo = p.risco(nuca, baixo, s * 0.075, s * 0.035);
            const Mascara cranio = p.risco(nuca, {nuca.x + s * 0.1, nuca.y - s * 0.02}, s * 0.12, s * 0.115) |
                                   p.risco(nuca, cima, s * 0.11, s * 0.06);
            const Mascara chifres = p.figura({{nuca.x + s * 0.02, nuca.y - s * 0.08},
                                              {nuca.x - s * 0.22, nuca.y - s * 0.2},
                                              {nuca.x - s * 0.06, nuca.y - s * 0.02}});
            // From here the order is depth: crest and horns behind the neck, then jaw, inside of
            // the mouth, skull, and last the fangs or tongue. The altered scales keep crest and
            // jaw darker than the skull.
            encarnar(p, crista | chifres, {{c[0], c[1], c[1], c[3], c[4], c[4]}});
            encarnar(p, pescoco, c);
            p.tingir(ventre & pescoco, c[-1]);
            encarnar(p, queixo, {{c[0], c[1], c[1], c[2], c[3], c[3]}});
            if (abre > 0.2)
                p.tingir(
                    p.risco({nuca.x + s * 0.12, nuca.y + s * 0.03}, {boca.x - s * 0.04, boca.y}, s * 0.045),
                    cor(ROSE, 2));
            encarnar(p, cranio, c);
            if (abre > 0.2) {  // fangs
                for (const double x : {0.01, -0.12})
                    p.tingir(p.figura({{boca.x + s * x - 1.6, cima.y + s * 0.03},
                                       {boca.x + s * x + 1.4, cima.y + s * 0.03},
                                       {boca.x + s * x, cima.y + s * 0.15}}),
                             cor(SNOW, 5));
            } else {  // a tongue that tastes the air
                const P2 lingua{boca.x + s * 0.14, boca.y + s * 0.02};
                // The tongue is out for two frames in four, and the head's number shifts the count
                // so that heads don't flick together.
                if ((i + k) % 4 < 2)
                    p.tingir(p.risco({boca.x + s * 0.05, boca.y}, lingua, 0.6), cor(ROSE, 3));
            }
            const P2 olho{nuca.x + s * 0.12, nuca.y - s * 0.05};
            // A dark socket goes under the spark, or the eye would be lost on the lit skull.
            p.tingir(p.risco({olho.x - 1, olho.y}, {olho.x + 1, olho.y + 0.5}, 1.1), c[0]);
            p.faisca(olho, cor(EMBER, 5), cor(EMBER, 5));
        }
        if (ergue > 0.05) {
            // Dust laid over the feet hides where the necks leave the ground. It's thickest while
            // the serpent is half risen, at 1.3 times, and falls to 0.8 when fully up.
            for (int k = 0; k < 7; ++k)
                p.nuvem({(k - 3) * s * 0.17, resto(k * 0.382, 1) * 3 - 1},
                        s * (0.07 + 0.09 * resto(k * 0.618, 1)) * (1.3 - std::abs(ergue - 0.5)),
                        r.inteiro("ventosas", 0) ? c : escala("po"), 0);
        }
    }
    return quadros;
}

// A body coiled round something. "tras" and "frente" give its far and near halves as separate
// sequences of the same size, so that what it holds can be put between them.
Sequencia espiras(const Receita& r) {
    const int n = r.quadros;
    const double s = r.tamanho;
    const std::string camada = r.palavra("camada", "tudo"), modo = r.palavra("modo", "preso");
    const Escala& c = r.cor;
    Sequencia quadros;
    const int lado = static_cast<int>(s * 3) + 12;
    for (int i = 0; i < n; ++i) {
        Quadro& p = quadros.emplace_back(lado, lado, lado / 2., lado * 0.72);
        const double t = i / static_cast<double>(n), u = (i + 1.) / n;
        // "aperta" starts 35% too wide and closes in, "quebra" widens by up to 35%, and the rest
        // breathe by 3.5% once a loop.
        const double aperto = modo == "aperta"   ? 1.35 - 0.35 * lancado(u * 1.3)
                              : modo == "quebra" ? 1 + 0.35 * u
                                                 : 1 + 0.035 * std::sin(t * TAU);
        const double ate =
            modo == "quebra" ? std::max(0.28, 1 - caindo(u)) : 1;  // it slides off from the top
        // q runs from the tail at 0 to the head at 1. The sine is flattened to 0.36 so the circle
        // is seen at a slant, and the radius shrinks by 12% on the way up.
        const auto lugar = [&](double q) -> P2 {                   // two and a half turns upwards
            const double a = q * 2.5 * TAU + 0.6;
            return {std::cos(a) * s * aperto * (1 - 0.12 * q), std::sin(a) * s * 0.36 * aperto - q * s * 1.5};
        };
        // The far half is painted first so that the near coils cross over it.
        for (const bool frente : {false, true}) {
            if ((camada == "tras" && frente) || (camada == "frente" && !frente)) continue;
            Mascara m(lado, lado), manchas = m;
            for (int k = 0; k < 70; ++k) {
                const double q = k / 70., q1 = (k + 1) / 70.;
                // The angle must match the one in `lugar`: a positive sine is the near side, lower
                // on the screen. Beyond `ate` the body has already slid away.
                if (q > ate || (std::sin(q * 2.5 * TAU + 0.6) > 0) != frente) continue;
                // The tail tapers at the bottom: at s = 40 it grows from 1.6 to 6.4, reached at q
                // = 0.19.
                const double grossura = s * 0.16 * std::min(1., 0.25 + q * 4);
                m |= p.risco(lugar(q), lugar(q1), grossura);
                if (k % 4 == 0)
                    manchas |= p.risco({lugar(q).x, lugar(q).y - grossura * 0.2},
                                       {lugar(q).x, lugar(q).y - grossura * 0.2}, 1.1);
            }
            encarnar(p, m, c);
            p.tingir(manchas & m, c[1]);
        }
        // The top coil ends on the far side, where the sine is negative, yet the head goes with
        // the near half so that it's never hidden. When the coils break, it's the first part to
        // go.
        if (camada != "tras" && ate > 0.95) {  // the head rests on the topmost coil
            const P2 q = lugar(1), boca{q.x + s * 0.42, q.y + s * 0.04};
            encarnar(p, p.risco(q, boca, s * 0.2, s * 0.12), c);
            p.faisca({q.x + s * 0.16, q.y - s * 0.04}, cor(EMBER, 5), cor(EMBER, 5));
            if (i % 3 == 1)
                p.tingir(p.risco({boca.x + s * 0.1, boca.y}, {boca.x + s * 0.3, boca.y + 1}, 0.6),
                         cor(ROSE, 3));
        }
    }
    return quadros;
}

Sequencia enxame(const Receita& r) {
    const int quantos = r.inteiro("quantos", 14);
    const double s = r.tamanho, altura = r.num("altura", s * 0.8);
    const Escala& c = r.cor;
    Sequencia quadros;
    for (int i = 0; i < r.quadros; ++i) {
        const int largura = static_cast<int>(s * 2) + 10;
        Quadro& p = quadros.emplace_back(largura, static_cast<int>(altura + s) + 10, largura / 2.,
                                         altura + s * 0.5 + 5);
        const double t = i / static_cast<double>(r.quadros);
        for (int k = 0; k < quantos; ++k) {  // whole turns, so that the frames loop
            // Every third insect flies the other way. Multiples of 0.382, 0.618 and 0.271 spread
            // angle, radius and height without chance, so an insect keeps its own path from frame
            // to frame.
            const double a = (t * (k % 3 == 0 ? -1 : 1) + k * 0.382) * TAU,
                         raio = s * (0.35 + 0.65 * resto(k * 0.618, 1));
            const double x = std::cos(a) * raio, y = std::sin(a) * raio * 0.42 -
                                                     altura * resto(k * 0.271, 1) +
                                                     std::sin(t * TAU * 2 + k) * 2;
            // Wings sit one or two pixels above the body, swapping each frame, and neighbours beat
            // in opposition.
            const bool asa = (i + k) % 2;
            // Three strokes on one spot, widest first: a dark surround, the bright body inside it,
            // then the stripe across.
            p.tingir(p.risco({x - 1, y}, {x + 1, y}, 1.1), c[1]);
            p.tingir(p.risco({x - 1, y}, {x + 1, y}, 0.6), c[-2]);
            p.tingir(p.risco({x, y - 0.5}, {x, y + 0.5}, 0.5), c[0]);  // a stripe
            const Cor brilho = c[-1];
            p.por(static_cast<int>(std::floor(p.ponto().x + x - 1)),
                  static_cast<int>(std::floor(p.ponto().y + y - (asa ? 2 : 1))), brilho);
            p.por(static_cast<int>(std::floor(p.ponto().x + x + 1)),
                  static_cast<int>(std::floor(p.ponto().y + y - (asa ? 2 : 1))), brilho);
        }
    }
    return quadros;
}

}  // namespace icones
