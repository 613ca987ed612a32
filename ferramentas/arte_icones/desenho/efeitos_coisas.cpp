// Things that take part in a fight: thrown, planted, worn, or falling as rain.
#include <array>
#include <stdexcept>

#include "ferramentas/arte_icones/desenho/composicao.h"
#include "ferramentas/arte_icones/desenho/efeitos.h"
#include "ferramentas/arte_icones/desenho/sinais.h"
#include "ferramentas/base/paleta.h"
#include "ferramentas/base/sorteio.h"

namespace icones {
namespace {

// "sinal:lobo:snow" is a sign at the size of the effect, anything else a picture as in composicao.h.
Tela desenhar(std::string texto, int lado) {
    // A sign needs its name, and at(1) throws without it; colours left out become NENHUMA. For
    // anything else the colons turn into spaces for compor and lado has no effect. The text is
    // taken by value because it is altered here.
    const std::vector<std::string> p = palavras(texto, ':');
    if (p.empty()) throw std::runtime_error("a thing without a picture");
    if (p[0] == "sinal")
        return sinal(p.at(1), p.size() > 2 ? tinta_de_nome(p[2]) : NENHUMA,
                     p.size() > 3 ? tinta_de_nome(p[3]) : NENHUMA, lado);
    for (char& c : texto)
        if (c == ':') c = ' ';
    return compor(texto);
}

// A ghost of the thing: its lights and shades in the colours of the scale.
void em_alma(Tela& t, const Escala& e) {
    for (int y = 0; y < t.altura(); ++y)
        for (int x = 0; x < t.largura(); ++x)
            if (const Cor c = t.em(x, y); c >= 0) {
                // A colour is its ramp times 8 plus its step in the ramp. The step is stretched
                // over the scale: step 3 of a ramp of seven is 3 / 6, which lands on entry 2 of a
                // scale of five. Negative pixels are empty and stay so.
                const double n = static_cast<double>(paleta()[c / 8].cores.size()) - 1;
                t.em(x, y) = e[arredondar(c % 8 / n * (e.tamanho() - 1))];
            }
}

// Turns clockwise and swaps width and height: in a picture 3 wide and 2 high, the pixel at 0, 0
// goes to 1, 0, the new top right corner.
Tela quarto_de_volta(const Tela& t) {
    Tela o(t.altura(), t.largura());
    for (int y = 0; y < t.altura(); ++y)
        for (int x = 0; x < t.largura(); ++x) o.em(t.altura() - 1 - y, x) = t.em(x, y);
    return o;
}

// One link of a chain, seen from above or from its edge.
void elo(Quadro& p, P2 q, bool deitado, const Escala& c, double tam = 1) {
    // The same ellipse serves three times: one pixel larger as the outline, as it is for the
    // metal, and 1.1 smaller for the hole. Seen from its edge the link is too narrow for a hole.
    // tam scales the radii but not these one-pixel borders.
    const double rx = (deitado ? 2.9 : 1.4) * tam, ry = (deitado ? 1.8 : 2.2) * tam;
    const auto anel = [&](double mais) {
        return p.area([=](double x, double y) {
            return std::pow((x - q.x) / (rx + mais), 2) + std::pow((y - q.y) / (ry + mais), 2) <= 1;
        });
    };
    p.tingir(anel(1), c[0]);
    p.tingir(anel(0), c[3]);
    p.tingir(anel(0) & p.area([=](double x, double y) { return x + y * 1.2 < q.x + q.y * 1.2 - 0.4; }),
             c[-1]);
    if (deitado) p.tingir(anel(-1.1), c[0]);
}

}  // namespace

// The picture is drawn once and every frame pastes a copy of it; the mode decides how the copy is
// moved, turned, lit or wiped away. A mode not named below leaves it still.
Sequencia coisa(const Receita& r) {
    const int n = r.quadros;
    const std::string modo = r.palavra("modo", "paira");
    // Modes that stand on the ground put the origin at the foot of the picture, the others at its
    // centre. The wiping below counts on this, since it takes y = 0 as the ground.
    const bool no_chao = modo == "surge" || modo == "some" || modo == "parado" || modo == "treme";
    const Escala& c = r.cor;
    Tela base = desenhar(r.palavra("desenho", ""), static_cast<int>(r.tamanho));
    if (r.tem("alma")) em_alma(base, c);
    const int w = base.largura(), h = base.altura(), folga = 9;
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        Quadro& p = s.emplace_back(w + folga * 2, h + folga * 2, w / 2. + folga,
                                   no_chao ? h + folga - 1. : h / 2. + folga);
        const double t = i / static_cast<double>(n), u = (i + 1.) / n;
        int dx = folga, dy = folga;
        Tela q = base;
        if (modo == "gira") {
            // Whole quarter turns move pixels without blending them; four frames make one full
            // turn. q starts afresh from base in each frame, so turns do not pile up.
            for (int k = 0; k < i % 4; ++k) q = quarto_de_volta(q);
        } else if (modo == "paira") {
            dy += arredondar(std::sin(t * TAU) * 2);
        } else if (modo == "treme") {
            dx += i % 2 ? 1 : -1;
        } else if (modo == "surge") {
            // It starts sunk by nearly its own height and climbs; the argument passes 1 at two
            // thirds of the sequence, ahead of the clods, which last until u = 0.8.
            dy += arredondar((1 - lancado(u * 1.5)) * h);
        }
        if (modo == "pulsa" || modo == "paira") {  // a halo that breathes
            // A canvas of its own gives the silhouette at the final place. The two rings round it
            // are painted before the picture is pasted, so they never cover it.
            Tela halo(p.largura(), p.altura());
            halo.colar(q, dx, dy);
            const Mascara m = halo.pintada(), perto = m.crescida();
            // At t = 0 both rings show, at t = 0.25 the inner one is at its brightest, and at t =
            // 0.75 only the inner one is left, in c[3].
            if (std::sin(t * TAU) > -0.4) p.tingir(perto.crescida() - m, c[2]);
            p.tingir(perto - m, std::sin(t * TAU) > 0.3 ? c[-1] : c[3]);
        }
        p.colar(q, dx, dy);
        if (modo == "surge") {
            // The order matters: paste, empty everything below the ground line, then lay the clods
            // over the cut.
            p.tingir(p.area([](double, double y) { return y > 0.5; }), VAZIO);
            for (int k = 0; k < 9 && u < 0.8; ++k)  // uneven clods
                p.nuvem({(k - 4) * w * 0.115, -resto(k * 0.618, 1) * 1.6},
                        w * (0.05 + 0.08 * resto(k * 0.382, 1)) * (1.2 - u), c, 0.6 - u);
        } else if (modo == "some") {  // undone by rising rays
            // Pairs of columns vanish at uneven heights that change with the frame. The unevenness
            // takes off at most 0.2, so at u = 1 the limit is at least h and nothing of the
            // picture remains.
            p.tingir(p.area([&](double x, double y) {
                return -y < h * (u * 1.2 - 0.2 * resto(std::floor(x / 2) * 5 + i * 2, 7) / 6);
            }) & p.pintada(),
                     VAZIO);
            for (int k = 0; k < 8; ++k)
                p.faisca({(resto(k * 0.382, 1) - 0.5) * w, -h * resto(k * 0.618 + u * 0.7, 1)}, c[-1], c[3],
                         k % 3 == 0);
        } else if (modo == "parado" && i % 4 == 1) {
            p.faisca({-w * 0.2, -h * 0.75}, c[-1], c[-1], true);
        }
    }
    return s;
}

// Drops have no stored state: place and timing come from k alone, so a drop lands on the same spot
// in each loop.
Sequencia chuva(const Receita& r) {
    const int n = r.quadros, quantas = r.inteiro("quantas", 22);
    const double tam = r.tamanho, altura = r.num("altura", 44);
    const Escala& c = r.cor;
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        const int largura = static_cast<int>(tam * 2) + 8;
        Quadro& p =
            s.emplace_back(largura, static_cast<int>(altura + tam * 0.5) + 12, largura / 2., altura + 4);
        const double t = i / static_cast<double>(n);
        for (int k = 0; k < quantas; ++k) {
            // The square root spreads the drops evenly over the area instead of crowding them in
            // the middle. The large sine multiple scatters the phases, and t adds one whole fall
            // per loop, so the end meets the beginning.
            const double a = k * 2.4, raio = tam * std::sqrt((k + 0.5) / quantas),
                         u = resto(t + std::abs(std::sin(k * 12.9898) * 437.5), 1);
            const P2 chao{std::cos(a) * raio, std::sin(a) * raio * 0.45};
            if (u < 0.72) {  // the drop falls
                // At u = 0 the drop is the full altura above its spot, at 0.36 half of it, and it
                // lands at 0.72.
                const double y = chao.y - altura * (1 - u / 0.72);
                p.tingir(p.risco({chao.x + 1.6, y - 6}, {chao.x, y}, 0.5, 1.1), c[3]);
                p.tingir(p.risco({chao.x + 0.4, y - 1.6}, {chao.x, y}, 0.6), c[-1]);
            } else {  // and leaves a ring
                // The ring widens from 1.4 to about 5 pixels and loses its brightness halfway, at
                // u = 0.86.
                const double anel = 1.4 + (u - 0.72) * 13;
                p.tingir(p.area([&](double x, double y) {
                    return std::abs(std::hypot(x - chao.x, (y - chao.y) * 2) - anel) < 0.75;
                }),
                         c[u < 0.86 ? -1 : 2]);
            }
        }
    }
    return s;
}

// The frames alternate between a flat link and one on its edge, the flat one first, so frames laid
// end to end look like a chain.
Sequencia elos(const Receita& r) {
    Sequencia s;
    for (int i = 0; i < r.quadros; ++i) elo(s.emplace_back(9, 7), {0, 0}, i % 2 == 0, r.cor, r.tamanho / 9);
    return s;
}

Sequencia grilhoes(const Receita& r) {
    const int n = r.quadros;
    const double tam = r.tamanho;
    const std::string camada = r.palavra("camada", "tudo"), modo = r.palavra("modo", "preso");
    const Escala& c = r.cor;
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        const int lado = static_cast<int>(tam * 2.8) + 10;
        Quadro& p = s.emplace_back(lado, lado, lado / 2., lado * 0.62);
        const double t = i / static_cast<double>(n), u = (i + 1.) / n;
        // The factor on the loops' radius: closing from about 1.3 towards 1, bursting from 1
        // towards 1.5, or breathing by 2% when neither mode is named.
        const double aperto = modo == "aperta"   ? 1.3 - 0.3 * lancado(u * 1.3)
                              : modo == "quebra" ? 1 + 0.5 * lancado(u)
                                                 : 1 + 0.02 * std::sin(t * TAU);
        // P2 serves as a plain pair here: the height of the loop above the origin and its slope,
        // equal and opposite for the two.
        for (const auto [altura, torto] :
             {P2{tam * 0.1, 0.12}, P2{tam * 0.95, -0.12}}) {  // two loops, aslant
            // Doubling keeps the count even, so flat and edge-on links still alternate where the
            // loop closes: tam = 20 gives 13 * 2 = 26.
            const int elos = static_cast<int>(tam * 0.68) * 2;
            for (int k = 0; k < elos; ++k) {
                const double a = (k + t * (modo == "preso" ? 1 : 0)) / elos * TAU - M_PI / 2;
                // The halves are split as in raizes: the two layers together hold each link once.
                if ((camada == "tras" && std::sin(a) > 0) || (camada == "frente" && std::sin(a) <= 0))
                    continue;
                // A link is gone once u * 0.9 passes its own fraction of k * 0.618, so they drop
                // out in scattered order; those still there sink with u squared.
                if (modo == "quebra" && resto(k * 0.618, 1) < u * 0.9) continue;
                const double x = std::cos(a) * tam * aperto, voa = modo == "quebra" ? u * u * tam * 0.6 : 0;
                const P2 q{x, std::sin(a) * tam * 0.34 * aperto - altura + x * torto + voa};
                elo(p, q, k % 2, c);
            }
        }
    }
    return s;
}

Sequencia malha(const Receita& r) {
    const int n = r.quadros;
    const double tam = r.tamanho;
    const bool voa = r.palavra("modo", "chao") == "voa";
    const Escala& c = r.cor;
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        const int largura = static_cast<int>(tam * 2) + 10;
        Quadro& p = s.emplace_back(largura, static_cast<int>(tam * 1.5) + 10);
        const double t = i / static_cast<double>(n);
        // Thrown, the net opens from about a third of its size while it turns and flattens towards
        // 2, the ground's proportion, which it has from the start when lying.
        const double R = voa ? tam * (0.3 + 0.7 * lancado((i + 1.) / n)) : tam,
                     achata = voa ? 1.5 + 0.5 * t : 2, gira = voa ? i * 0.35 : 0.2;
        // Gives the distance from the centre as a share of R and whether the point is on a cord.
        // The cords are 1.5 wide, R / 4.5 apart, which makes about nine meshes across.
        const auto teia = [&](double px, double py) -> std::pair<double, bool> {
            const double x = px, y = py * achata, d = std::hypot(x, y) / R;
            const double a = std::cos(gira) * x + std::sin(gira) * y,
                         b = -std::sin(gira) * x + std::cos(gira) * y, passo = R / 4.5;
            return {d, resto(a, passo) < 1.5 || resto(b, passo) < 1.5};
        };
        // The same net one pixel lower goes first, as a shadow under the cords.
        p.tinge(c[0], [&](double x, double y) {
            const auto [d, fio] = teia(x, y - 1);
            return d <= 1 && fio;
        });
        p.tinge(c[3], [&](double x, double y) {
            const auto [d, fio] = teia(x, y);
            return d <= 1 && fio;
        });
        p.tinge(c[-1], [&](double x, double y) {
            const double d = teia(x, y).first;
            return d <= 1 && d > 1 - 2 / R;
        });
        for (int k = 0; k < 8; ++k) {  // weights round the rim
            // Adding gira and dividing by achata as in teia keeps the weights on the rim while the
            // net turns and flattens.
            const double a = k * TAU / 8 + gira;
            const P2 q = p.na_tela({std::cos(a) * R, std::sin(a) * R / achata});
            p.peca(p.elipse(q.x, q.y, 2.3, 2), STONE, 3.2, BOLA);
        }
    }
    return s;
}

Sequencia fio(const Receita& r) {
    const double L = r.tamanho;
    const Escala& c = r.cor;
    Sequencia s;
    for (int i = 0; i < r.quadros; ++i) {
        // The origin is at the left end, so x runs from 0 to L along the thread.
        Quadro& p = s.emplace_back(static_cast<int>(L), 11, 0, 5);
        const double t = i / static_cast<double>(r.quadros);
        // Two whole waves fit into L, so pieces laid end to end join. Over the loop the wave moves
        // on by one wavelength and meets its start.
        const auto y1 = [=](double x) { return std::sin((x / L * 2 - t) * TAU) * 2.4; };
        // The second strand mirrors the first. Both get their dark edge here; the thinner one is
        // then coloured before the main one, which lies on top at the crossings.
        p.tinge(c[0], [=](double x, double y) {
            return std::abs(y - 0.5 - y1(x)) < 1.9 || std::abs(y - 0.5 + y1(x)) < 1.5;
        });
        p.tinge(c[2], [=](double x, double y) { return std::abs(y - 0.5 + y1(x)) < 0.8; });
        p.tinge(c[3], [=](double x, double y) { return std::abs(y - 0.5 - y1(x)) < 1.1; });
        // Three lit stretches per length travel from left to right, one whole L in a loop, each
        // covering 45% of its third.
        p.tinge(c[-1], [=](double x, double y) {
            return std::abs(y - 0.5 - y1(x)) < 0.7 && resto(x / L * 3 - t * 3, 1) < 0.45;
        });
    }
    return s;
}

Sequencia petalas(const Receita& r) {
    constexpr double LUZ_MAX = 18;  // a wide ring of them has no ball of light in it
    const int n = r.quadros, quantas = r.inteiro("quantas", 14);
    const double tam = r.tamanho;
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        const int lado = static_cast<int>(tam * 2.5) + 8;
        Quadro& p = s.emplace_back(lado, lado, lado / 2., lado * 0.55);
        const double t = (i + 0.7) / n;
        // The flash is coloured before any petal is painted, so the petals lie over it.
        if (t < 0.35) {
            p.brilho({0, 0}, std::min(tam, LUZ_MAX) * (0.55 - t), 0, 1.5);
            p.queimar(escala("luz"));
        }
        for (int k = 0; k < quantas; ++k) {
            const double a = k * 2.4, v = tam * (0.55 + 0.45 * resto(k * 0.618, 1)) * lancado(t * 1.3);
            // The three parts of y are the flattened spread, a lift that vaivem gives, and a fall
            // that grows with t squared.
            const P2 q{std::cos(a) * v, std::sin(a) * v * 0.7 - vaivem(t) * tam * 0.25 + t * t * tam * 0.4};
            // Petals keep their full length until t is about 0.56 and then shrink; under 1.3
            // pixels a leaf would have no shape, so a spark takes its place.
            const double comprimento = (3.2 + tam * 0.05) * std::min(1., 2.1 * (1.04 - t));
            if (comprimento < 1.3)
                p.faisca(q, r.cor[-1], r.cor[1]);
            else
                folha(p, q, a + t * 4, r.cor, comprimento);
        }
    }
    return s;
}

Sequencia onda(const Receita& r) {
    const double tam = r.tamanho;
    const Escala& c = r.cor;
    Sequencia s;
    for (int i = 0; i < r.quadros; ++i) {
        const int altura = static_cast<int>(tam * 1.9);
        Quadro& p = s.emplace_back(static_cast<int>(tam * 1.7), altura, tam * 1.15, altura / 2.);
        const double t = i / static_cast<double>(r.quadros);
        p.aquecer([&](double x, double y) -> double {  // a bowed front with torn tails behind it
            // v runs from -1 to 1 over the height. The front is at 0.42 tam in the middle and
            // bends back to -0.08 tam at the ends.
            const double v = y / (tam * 0.9), frente = tam * (0.42 - 0.5 * v * v), atras = frente - x;
            // The floor makes the phase jump at each quarter of v, which tears the tail into
            // strips. Time enters as one whole turn, so the loop closes.
            const double rasgo = 0.55 + 0.45 * std::sin(v * 9 + std::floor(v * 4) * 2.4 - t * TAU);
            const double comprimento = tam * (0.28 + 0.75 * rasgo * (1 - std::abs(v)));
            // Heat goes from 1.1 at the front to 0.1 at the end of the tail; the test on v keeps
            // the heat inside the bow.
            return std::abs(v) < 1 && atras >= 0 && atras < comprimento ? 1.1 - atras / comprimento : 0;
        });
        p.queimar(c).arrumar();
    }
    return s;
}

Sequencia rasto(const Receita& r) {
    const double L = r.tamanho;
    const Escala& c = r.cor;
    Sequencia s;
    for (int i = 0; i < r.quadros; ++i) {
        Quadro& p = s.emplace_back(static_cast<int>(L), 13);
        // The larger divisor stops t short of 1: with 6 frames the last has 5 / 7.5 = 0.67, so the
        // trail is still burning when the sequence ends.
        const double t = i / (r.quadros + 1.5);
        p.aquecer([&](double x, double y) -> double {
            const double u = (x + L / 2) / L;  // 0 behind … 1 at the bolt
            // In the first frame the trail is whole; later the sine pinches its width and breaks
            // it into beads.
            const double rompe = i ? 0.5 + 0.5 * std::sin(u * 17 + i * 1.3) : 1;
            const double w = (0.6 + 2 * u) * (1 - t) * rompe, d = std::abs(y + std::sin(u * 9 + 1) * t * 3);
            // The test on w comes before the division and drops the thinnest parts; the one on u
            // eats the trail away from behind.
            return w > 0.35 && d < w && u > t * 0.35 ? (1.1 - d / w) * (0.35 + 0.65 * u) * (1.1 - t * 0.7)
                                                     : 0;
        });
        p.queimar(c).arrumar();
    }
    return s;
}

Sequencia esteira(const Receita& r) {
    // 96 x 96 in the game: the stern lies at the middle of the sixth row, the foam opens downwards.
    const int forca = r.inteiro("forca", 2);
    const bool fina = r.tem("fina"), anel = r.tem("anel");
    const double L = r.tamanho, abre = 0.2 + 0.05 * forca, comprimento = L * (0.42 + 0.13 * forca),
                 linha = fina ? 0.75 : 1.2;
    const Escala& c = r.cor;
    Sequencia s;
    for (int i = 0; i < r.quadros; ++i) {
        Quadro& p = s.emplace_back(static_cast<int>(L), static_cast<int>(L), L / 2, L / 16);
        const double t = i / static_cast<double>(r.quadros);
        // The ring is a picture of its own: a circle spreading round a point 0.2 L below the
        // stern, with gaps that grow as t rises. The wake below is skipped.
        if (anel) {
            const double raio = L * 0.42 * lancado((i + 1.) / r.quadros);
            p.tinge(c[i < 3 ? -1 : 3], [&](double x, double y) {
                const double th = std::atan2(y - L * 0.2, x);
                return std::abs(std::hypot(x, (y - L * 0.2) * 1.6) - raio) < linha * (1.6 - t) &&
                       std::sin(th * 7 + i) > t * 1.6 - 1;
            });
            continue;
        }
        for (int k = 0; k < 3 + forca; ++k) {  // bows of foam run down the wake and break up
            // In one loop each bow moves on by two places, so the bows end where others began.
            // meia uses the slope of the edges drawn further down; change both together.
            const double u = resto((k + t * 2) / (3. + forca), 1), y0 = u * comprimento,
                         meia = 2.5 + y0 * abre * 1.7;
            p.tinge(u < 0.45   ? c[-1]
                    : u < 0.75 ? c[4]
                               : c[3],
                    [&](double x, double y) {
                        // The curve sets the tips of a bow 0.07 L further back than its middle.
                        // Past u = 0.3 the middle 45% opens and only the wings remain.
                        const double v = std::abs(x) / meia, arco = y0 + v * v * L * 0.07;
                        return v < 1 && std::abs(y - arco) < linha * (1.1 - u * 0.6) &&
                               (v > 0.45 || u < 0.3) && std::sin(x * 1.1 + k * 2 + i) > u * 2 - 1.4;
                    });
        }
        for (const double d : {-1., 1.})  // the two edges
            p.tinge(c[4], [&](double x, double y) {
                const double borda = d * (2.5 + y * abre * 1.7);
                return y > 0 && y < comprimento && std::abs(x - borda) < linha * (1.2 - y / comprimento) &&
                       std::sin(y * 0.9 - t * TAU * 2) > y / comprimento * 1.8 - 1;
            });
        p.arrumar();
    }
    return s;
}

}  // namespace icones
