// What happens on the ground: twice as wide as high.
#include <array>
#include <numeric>

#include "ferramentas/arte_icones/desenho/efeitos.h"
#include "ferramentas/base/sorteio.h"

namespace icones {
namespace {

// 0 … n-1 from the far side to the near side, so that nearer things cover farther ones.
template <class F>
std::vector<int> de_tras_para_frente(int n, F profundidade) {
    // The sort is stable, so equal depths keep their index order. With n = 0 the order is empty
    // and the caller's loop never runs.
    std::vector<int> ordem(n);
    std::iota(ordem.begin(), ordem.end(), 0);
    std::ranges::stable_sort(ordem, {}, profundidade);
    return ordem;
}

double alterna(int s) { return s % 2 ? -1 : 1; }

}  // namespace

// A ring of heat spreads over the ground and is turned into colours; then shards are set near its
// front as flat polygons. With "lascas" at 0 that second half does nothing.
Sequencia anel_chao(const Receita& r) {
    const int n = r.quadros, ondas = r.inteiro("ondas", 0), lascas = r.inteiro("lascas", 0);
    const double tam = r.tamanho, largura = r.num("largura", 0.36);
    // Shards rise above the ring, so 12 rows are added at the top; the origin moves down by the
    // same 12 and the ring keeps its margin of 3.
    const int folga = lascas ? 12 : 0, largura_px = static_cast<int>(tam * 2 + 6);
    const Escala& c = r.cor;
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        Quadro& p = s.emplace_back(largura_px, static_cast<int>(tam + 6 + folga), largura_px / 2.,
                                   tam / 2 + 3 + folga);
        // The 0.7 keeps t strictly between 0 and 1: 8 frames run from 0.0875 to 0.9625. The added
        // 1.4 keeps the band's width, a divisor below, away from zero.
        const double t = (i + 0.7) / n, w = tam * largura * std::pow(1 - t, 0.8) + 1.4;
        p.aquecer([&](double x, double y) -> double {
            const double th = std::atan2(y * 2, x);
            // "ondas" is a whole number, so the ripple closes without a seam where atan2 jumps
            // from pi to -pi. Doubling y above undoes the flattening, so this is the radius of a
            // true circle.
            const double raio = tam * lancado(t) * (1 + (ondas ? 0.05 * std::sin(th * ondas + i * 0.7) : 0));
            const double e = (raio - std::hypot(x, y * 2)) / w;  // 0 at the front, 1 at the tail
            const double frente = 1 + 0.25 * std::sin(th);       // the nearer half a little stronger
            // Heat falls from the front to the tail and sinks with time: at the front 1.05 * 1.05
            // for t = 0, but about 1.05 * 0.52 for t = 0.9625.
            return e >= 0 && e < frente ? (1.05 - e / frente) * (1.05 - t * 0.55) : 0;
        });
        p.queimar(c);
        // Odd shards are pushed on by 0.3 of a step, so the gaps go 1.3, 0.7, 1.3 steps. The
        // division by lascas is reached only when there is a shard to place.
        const auto angulo = [&](int k) { return (k + 0.3 * (k % 2)) / lascas * TAU; };
        for (const int k : de_tras_para_frente(lascas, [&](int k) { return std::sin(angulo(k)); })) {
            const double a = angulo(k), raio = tam * lancado(t) * 0.92;
            // (k * 7) % 3 runs 0, 1, 2 and gives height factors of 0.55, 0.775 and 1, so
            // neighbours differ without a random draw.
            const double h = 12 * vaivem(t * 1.1) * (0.55 + 0.45 * ((k * 7) % 3) / 2), base = h * 0.22 + 0.8;
            if (h <= 2.5) continue;
            // poligono works in pixels of the frame, so the foot is converted first.
            const P2 pe = p.na_tela({std::cos(a) * raio, std::sin(a) * raio / 2});
            const double ponta = pe.x + std::cos(a) * h * 0.4;
            const Mascara m = p.poligono({{pe.x - base, pe.y}, {pe.x + base, pe.y}, {ponta, pe.y - h}});
            // The outline is the grown mask less the shard, cut off just below the foot so that no
            // dark line parts it from the ground.
            p.tingir((m.crescida() - m) & p.acima(pe.y + 0.6), c[0]);
            p.tingir(m, c[3]);
            p.tingir(m & p.a_esquerda((pe.x + ponta) / 2), c[-1]);
        }
        p.arrumar();
    }
    return s;
}

Sequencia circulo_magico(const Receita& r) {
    static constexpr std::array<std::array<std::string_view, 3>, 5> RUNAS = {{
        {"#.#", "##.", "#.#"},
        {"###", ".#.", "#.#"},
        {".#.", "###", ".#."},
        {"##.", "#.#", "##."},
        {"#..", "###", "..#"},
    }};
    const int n = r.quadros, pontos = r.inteiro("pontos", 8), abre = r.inteiro("abre", 3),
              fecha = r.inteiro("fecha", 2);
    const double tam = r.tamanho, gira = r.num("gira", 0.12);
    const Escala& c = r.cor;
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        Quadro& p = s.emplace_back(static_cast<int>(tam * 2 + 4), static_cast<int>(tam + 4));
        // Opening hands lancado a full 1 on frame abre - 1. Closing stops short: with fecha = 2
        // caindo gets 0.7 / 2.3 = 0.30, then 1.7 / 2.3 = 0.74. Where the two ranges overlap,
        // opening wins; an abre of 0 never reaches the division.
        const double g = i < abre         ? lancado((i + 1.) / abre)
                         : i >= n - fecha ? 1 - caindo((i - n + fecha + 0.7) / (fecha + 0.3))
                                          : 1;
        const double R = tam * g, giro = i * gira;
        const auto anel = [&](double raio, double grossura, int k) {
            p.tinge(c[k],
                    [=](double x, double y) { return std::abs(std::hypot(x, y * 2) - raio) < grossura; });
        };
        // Three strokes on one radius, the widest first and the narrowest last, leave a bright
        // core with darker edges. The core flickers: it takes the higher colour one frame in four.
        anel(R - 0.9, 1.6, 1);
        anel(R - 0.9, 1.0, 3);
        anel(R - 0.9, 0.5, i % 4 ? 4 : 5);
        anel(R * 0.72, 0.8, 2);
        // The corners lie on the inner ring, 0.36 being half of 0.72. They stay relative to the
        // origin, as risco and tinge take them.
        Pontos estrela;
        for (int k = 0; k < pontos; ++k) {
            const double a = giro + static_cast<double>(k) / pontos * TAU;
            estrela.push_back({std::cos(a) * R * 0.72, std::sin(a) * R * 0.36});
        }
        // Above four points the step is 2. With 5 that still joins them in a single stroke: 0, 2,
        // 4, 1, 3.
        for (int k = 0; k < pontos; ++k)  // 8 points make two squares, 3 a triangle
            p.tingir(p.risco(estrela[k], estrela[(k + (pontos > 4 ? 2 : 1)) % pontos], 0.62), c[3]);
        // Integer halving and doubling makes the count even, and it is at least 6: tam = 30 gives
        // 7, then 6; tam = 40 gives 10.
        const int runas = std::max(6, static_cast<int>(tam / 4)) / 2 * 2;
        for (int k = 0; k < runas && g > 0.75; ++k) {  // they turn the other way, between the rings
            const double a = -giro + (k + 0.5) / runas * TAU;
            // Taking off 1.5 centres the 3 x 3 bitmap. The corner is rounded and whole pixels are
            // added to it, which keeps the rune's shape while it turns.
            const P2 lugar = p.na_tela({std::cos(a) * R * 0.865 - 1.5, std::sin(a) * R * 0.43 - 1.5});
            for (int j = 0; j < 3; ++j)
                for (int q = 0; q < 3; ++q)
                    if (RUNAS[k % 5][j][q] == '#')
                        p.por(arredondar(lugar.x) + q, arredondar(lugar.y) + j, c[5]);
        }
        for (const P2 e : estrela) {
            p.tinge(c[3], [=](double x, double y) { return std::hypot(x - e.x, (y - e.y) * 1.6) < 2.1; });
            p.tinge(c[5], [=](double x, double y) { return std::hypot(x - e.x, (y - e.y) * 1.6) < 1.2; });
        }
    }
    return s;
}

Sequencia poca(const Receita& r) {
    const double tam = r.tamanho;
    const Escala& c = r.cor;
    // a is the angle, q the distance as a share of tam, fase the offset in the loop and r the full
    // radius in pixels.
    struct Bolha {
        double a, q, fase, r;
    };
    std::vector<Bolha> bolhas;
    // Drawn once before the frames, so the bubbles keep their places. The braces below fix the
    // draws from left to right; reordering them changes the picture for a given seed.
    Sorteio sorte(r.inteiro("semente", 2));
    for (int k = 0; k < 7; ++k)
        bolhas.push_back(
            {k / 7. * TAU + sorte.entre(-0.3, 0.3), sorte.entre(0.15, 0.68), k / 7., sorte.entre(1.8, 3.2)});
    const double lado = r.inteiro("semente", 2) * 1.7;
    Sequencia s;
    for (int i = 0; i < r.quadros; ++i) {
        const int largura = static_cast<int>(tam * 2 + 4);
        Quadro& p = s.emplace_back(largura, static_cast<int>(tam + 14), largura / 2., tam / 2 + 12);
        // t never reaches 1, so the last frame does not repeat the first and the loop closes.
        const double t = i / static_cast<double>(r.quadros);
        // It runs out into tongues, and rings widen where bubbles burst.
        const auto longe = [=](double x, double y) {
            // The result is the distance as a share of the edge in that direction, 1 being the
            // edge. The divisor stays between 0.75 and 0.99, so the tongues never pass tam; only
            // the fivefold term moves with time.
            const double th = std::atan2(y * 2, x);
            return std::hypot(x, y * 2) / tam /
                   (0.87 + 0.07 * std::sin(th * 3 + lado) +
                    0.05 * std::sin(th * 5 + lado * 2 + std::sin(t * TAU)));
        };
        p.tinge(c[1], [&](double x, double y) { return longe(x, y) <= 1; });
        p.tinge(c[3], [&](double x, double y) { return longe(x, y) <= 1 - 2.4 / tam; });
        // A point inside whose neighbour 1.5 pixels higher is outside belongs to the far rim and
        // gets light. The next call looks 2 pixels lower and shades the near rim.
        p.tinge(c[4], [&](double x, double y) {
            return longe(x, y) <= 1 - 2.4 / tam && longe(x, y - 1.5) > 1 - 2.4 / tam;
        });
        p.tinge(c[2], [&](double x, double y) {
            return longe(x, y) <= 1 - 2.4 / tam && longe(x, y + 2) > 1 - 2.4 / tam;
        });
        // Rings sit where d * 3 - t is a whole number and a half: at t = 0, d = 1/6 and 1/2. In
        // one loop they move out by a third, onto the next ring's place, so nothing jumps. The
        // sine cuts them into arcs.
        p.tinge(c[4], [&](double x, double y) {
            const double d = longe(x, y);
            return d < 0.8 && std::abs(resto(d * 3 - t, 1) - 0.5) < 0.07 &&
                   std::sin(std::atan2(y, x) * 4 + d * 9) > -0.2;
        });
        for (const Bolha& b : bolhas) {  // they swell and burst
            // u is the bubble's own age: it swells up to 0.6, where its radius is exactly r,
            // throws sparks up to 0.8, then rests until the loop comes round.
            const double u = resto(t + b.fase, 1);
            const P2 q{std::cos(b.a) * b.q * tam, std::sin(b.a) * b.q * tam * 0.5};
            if (u < 0.6) {
                const double raio = b.r * (0.55 + 0.75 * u);
                p.tinge(c[1],
                        [=](double x, double y) { return std::hypot(x - q.x, y - q.y + u * 3) < raio + 1; });
                p.nuvem({q.x, q.y - u * 3}, raio, c.parte({2, 3, 4, -1}));
            } else if (u < 0.8) {
                // This lado is the side of the bubble; it hides the outline's phase of the same
                // name.
                for (const double lado : {-1., 1.})
                    p.faisca({q.x + lado * (1 + u * 3), q.y - 3 - u * 4}, c[-1], c[3]);
            }
        }
        p.arrumar();
    }
    return s;
}

Sequencia rachadura(const Receita& r) {
    const int n = r.quadros, bracos = r.inteiro("bracos", 7);
    const double tam = r.tamanho;
    std::vector<Pontos> fendas;
    Sorteio sorte(r.inteiro("semente", 4));
    for (int k = 0; k < bracos; ++k) {
        double a = (k + sorte.entre(-0.2, 0.2)) / bracos * TAU, raio = 0;
        const double lado = sorte.um_de(std::vector{-1., 1.});
        // p points into fendas, so it holds only until the next emplace_back; it must not be kept
        // beyond this turn of the loop.
        Pontos& p = fendas.emplace_back(Pontos{{0, 0}});
        for (int j = 0; j < 4; ++j) {
            raio += tam / 4 * sorte.entre(0.85, 1.1);
            // alterna flips the bend at each joint, which makes a zigzag; lado decides to which
            // side it starts.
            a += lado * alterna(j) * sorte.entre(0.15, 0.42);
            p.push_back({std::cos(a) * raio, std::sin(a) * raio / 2});
        }
    }
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        Quadro& p = s.emplace_back(static_cast<int>(tam * 2 + 8), static_cast<int>(tam + 10));
        // Opening is timed for the first 40% of the frames. frio stays 0 until t = 0.4 and reaches
        // 1 on the last frame.
        const double g = lancado((i + 1) / (n * 0.4)), t = i / (n - 1.), frio = std::max(0., t - 0.4) / 0.6;
        struct Trecho {
            P2 de, ate;
            double r0, r1;
        };
        std::vector<Trecho> trechos;
        for (const Pontos& f : fendas)
            for (int j = 0; j < 4 && j / 4. < g; ++j) {
                // q is the opened share of this piece. With g = 0.6 the first two are whole, the
                // third has (0.6 - 0.5) * 4 = 0.4 of its length and the fourth is not there yet.
                const double q = std::min(1., (g - j / 4.) * 4);
                trechos.push_back({f[j],
                                   {f[j].x + (f[j + 1].x - f[j].x) * q, f[j].y + (f[j + 1].y - f[j].y) * q},
                                   (3.4 - j * 0.75) * (1 - 0.3 * frio),
                                   (2.7 - j * 0.75) * (1 - 0.3 * frio)});
            }
        for (const Trecho& q : trechos)  // the dark groove above the glow
            p.tingir(p.risco({q.de.x, q.de.y - 0.5}, {q.ate.x, q.ate.y - 0.5}, q.r0, std::max(0.6, q.r1)),
                     cor(WOOD, 0));
        // Only heat is laid here; it is coloured in one go after the loop and so lies over the
        // grooves. It drops from 1.15 to 0.30, while the floors of 0.5 and 0.4 keep a thread of
        // width.
        for (const Trecho& q : trechos)
            p.rastro({q.de.x, q.de.y + 0.4}, {q.ate.x, q.ate.y + 0.4},
                     std::max(0.5, q.r0 * 0.62 - frio * 0.8), std::max(0.4, q.r1 * 0.62 - frio * 0.8),
                     1.15 - frio * 0.85);
        p.queimar(r.cor);
    }
    return s;
}

Sequencia cristais(const Receita& r) {
    const int n = r.quadros, quantos = r.inteiro("quantos", 7);
    const bool anel = r.tem("anel");  // they stand in a circle: a cage
    const double tam = r.tamanho;
    const Escala& c = r.cor;
    struct Cristal {
        double x, y, h;
    };
    std::vector<Cristal> todos;
    Sorteio sorte(r.inteiro("semente", 3));
    for (int k = 0; k < quantos; ++k) {
        const double a = static_cast<double>(k) / quantos * TAU + 0.2;
        const double x = anel ? std::cos(a) : (k - (quantos - 1) / 2.) / (quantos / 2.);
        // In a ring no number is drawn for y, so the same seed gives other heights than in a row.
        const double y = anel ? std::sin(a) : sorte.entre(-0.2, 0.2);
        todos.push_back({x, y, sorte.entre(0.65, 1)});
    }
    // Far ones first; from here on k is the order of painting, not of creation.
    std::ranges::stable_sort(todos, {}, &Cristal::y);
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        const int largura = static_cast<int>(tam * 2.8);
        Quadro& p = s.emplace_back(largura, static_cast<int>(tam * 1.9) + 8, largura / 2., tam * 1.5);
        const double t = (i + 0.6) / n, chao = tam * 0.95 * lancado(t * 3) * (1 - caindo((t - 0.72) / 0.3));
        if (anel) {
            p.tinge(c[1], [=](double x, double y) { return std::abs(std::hypot(x, y * 2) - chao) < 3; });
        } else {
            p.tinge(c[1], [=](double x, double y) { return std::hypot(x, y * 2) < chao; });
            p.tinge(c[2], [=](double x, double y) { return std::hypot(x, y * 2) < chao * 0.8; });
        }
        // A frame shows either standing crystals or, past t = 0.7, their splinters, never both.
        for (int k = 0; k < quantos && t <= 0.7; ++k) {
            const auto [x, y, h] = todos[k];
            // Distance from the middle delays the start, by a tenth of the sequence at |x| = 1, so
            // growth spreads to the sides.
            const double g = lancado((t - std::abs(x) * 0.1) * 4);
            if (g < 0.1) continue;
            const double X = x * tam * 0.82, Y = y * tam * 0.38 + 1;
            const double alto = tam * h * g * (anel ? 0.72 : 1.15 * (1 - std::abs(x) * 0.35));
            const double w = tam * (anel ? 0.13 : 0.17) * (0.5 + 0.5 * g) + 0.6, pende = x * alto * 0.45;
            const P2 ponta{X + pende, Y - alto}, esq{X - w, Y - alto * 0.05}, dir{X + w, Y - alto * 0.05};
            const P2 pe{X + pende * 0.1, Y + 1.2};
            const P2 ombro_e{X + pende * 0.78 - w * 0.9, Y - alto * 0.72},
                ombro_d{X + pende * 0.78 + w * 0.9, Y - alto * 0.72};
            // figura takes points relative to the origin, unlike poligono. The corners must run
            // round the outline in order.
            const Mascara m = p.figura({ponta, ombro_d, dir, pe, esq, ombro_e});
            p.tingir(m.crescida() - m, c[0]);
            p.tingir(m, c[2]);
            p.tingir(p.figura({ponta, pe, esq, ombro_e}), c[4]);
            // The glint wanders: k = 0 and 5 in frame 0, k = 2 in frame 1. In frame 2 it is on
            // every crystal drawn.
            p.tingir(p.figura({ponta, {ponta.x - 0.2, ponta.y + alto * 0.5}, ombro_e}),
                     (i * 3 + k) % 5 == 0 || i == 2 ? c[5] : c[4]);
        }
        for (int k = 0; k < quantos * 2 && t > 0.7; ++k) {  // splinters fly apart and fall
            const double u = (t - 0.7) / 0.3, a = k * 2.4, comprimento = 3.6 * (1.15 - u * 0.7);
            const double v = tam * (0.45 + 0.75 * lancado(u)) * (0.55 + 0.45 * (k % 3) / 2),
                         lado = k % 2 ? 1 : -1;
            const double x = std::cos(a) * v;
            // A flattened circle gives the direction, the middle term a starting height that
            // differs from splinter to splinter, and u * u * 12 the fall.
            const double y = std::sin(a) * v * 0.4 -
                             tam * 0.75 * (resto(k * 0.618, 1) + 0.15) * (1 + u * 0.3) + u * u * 12;
            const Mascara m = p.figura({{x - lado * comprimento * 0.4, y - comprimento * 1.3},
                                        {x + comprimento * 0.75, y - comprimento * 0.1},
                                        {x + lado * comprimento * 0.4, y + comprimento},
                                        {x - comprimento * 0.7, y + 0.2}});
            // Leaving out what is already painted keeps this outline from cutting into splinters
            // drawn before.
            p.tingir(m.crescida() - m - p.pintada(), c[1]);
            p.tingir(m, c[3]);
            p.tingir(m & p.area([=](double px, double) { return px < x; }), c[5]);
        }
        p.arrumar();
    }
    return s;
}

Sequencia raizes(const Receita& r) {
    const int n = r.quadros, quantas = r.inteiro("quantos", 6);
    const double tam = r.tamanho, altura = r.num("altura", 22);
    // "tras" and "frente" split the roots by the sign of the sine, so two calls with the same seed
    // draw each root once and something can stand between them.
    const std::string camada = r.palavra("camada", "tudo");
    const Escala& c = r.cor;
    struct Raiz {
        double a, h;
    };
    std::vector<Raiz> todas;
    Sorteio sorte(r.inteiro("semente", 2));
    for (int k = 0; k < quantas; ++k)
        todas.push_back({static_cast<double>(k) / quantas * TAU + 0.3 + sorte.entre(-0.15, 0.15),
                         sorte.entre(0.75, 1.1)});
    std::ranges::stable_sort(todas, {}, [](const Raiz& q) { return std::sin(q.a); });
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        const int largura = static_cast<int>(tam * 2 + 14);
        Quadro& p = s.emplace_back(largura, static_cast<int>(altura + std::floor(tam / 2) + 20), largura / 2.,
                                   altura + 13);
        const double t = (i + 0.7) / n, g = t < 0.72 ? lancado(t * 2.2) : 1 - caindo((t - 0.72) / 0.36);
        for (const auto [a, h] : todas) {
            if ((camada == "tras" && std::sin(a) > 0) || (camada == "frente" && std::sin(a) <= 0)) continue;
            const double lado = std::cos(a) > 0 ? 1 : -1, x0 = std::cos(a) * tam,
                         y0 = std::sin(a) * tam * 0.45;
            const double alto = altura * h * (std::sin(a) > 0.2 ? 0.72 : 1.1);
            Pontos pts;
            for (int j = 0; j < 15; ++j) {  // up in an S, then a hook inwards
                // The 15 points are spread over the grown length, 0 to g, so pts has every index
                // used below however short the root is.
                const double q = j * (g / 14);
                if (q < 0.62) {
                    // The sideways sine is back at 0 for u = 1, so the stem ends at x0, y0 - alto,
                    // just where the hook begins with its own u = 0.
                    const double u = q / 0.62;
                    pts.push_back({x0 + lado * std::sin(u * M_PI) * 3.4, y0 - alto * u});
                } else {
                    const double u = (q - 0.62) / 0.38 * 3.6, raio = 4.6 - u * 0.6;
                    pts.push_back({x0 - lado * (raio - raio * std::cos(u)), y0 - alto - raio * std::sin(u)});
                }
            }
            Mascara m(p.largura(), p.altura()), espinhos = m;
            // From 2.65 at the foot to about 0.5 at j = 14, and thinner throughout until g reaches
            // 0.5.
            const auto grossura = [&](int j) { return (2.3 * (1 - j / 15.) + 0.35) * std::min(1., g * 2); };
            for (int j = 0; j < 14; ++j) {
                m |= p.risco(pts[j], pts[j + 1], grossura(j), grossura(j + 1));
                if ((j == 3 || j == 6 || j == 9) && g > 0.5)
                    espinhos |=
                        p.risco(pts[j], {pts[j].x + (j % 2 ? lado : -lado) * 4.2, pts[j].y - 2.6}, 1.2, 0.35);
            }
            // One outline round both masks leaves no dark line between thorn and root. The root is
            // painted after the thorns and covers their bases.
            p.tingir((m | espinhos).crescida() - m - espinhos, cor(WOOD, 0));
            p.tingir(espinhos, c[4]);
            p.tingir(m, c[2]);
            // The mask less itself moved one pixel to the right is its left edge, which gets
            // light; the next line shades the right edge and wins where the root is one pixel
            // wide.
            p.tingir(m - m.movida(1, 0), c[4]);
            p.tingir(m - m.movida(-1, 0), c[1]);
            const P2 pe = p.na_tela({x0, y0 + 1});
            if (g > 0) p.tingir(p.elipse(pe.x, pe.y, 4.4 * std::min(1., g * 3), 2) - m, cor(WOOD, 1));
            if (g > 0.9) folha(p, {pts[5].x - lado * 3, pts[5].y}, a * 3, escala("natureza"), 3.4);
        }
    }
    return s;
}

Sequencia armadilha(const Receita& r) {
    // 0 is open and 1 shut: the jaws shut at frame 4, spring back to 0.92 and shut again.
    // Sequences longer than eight frames hold the last value.
    static constexpr std::array FECHA = {0., 0., 0.12, 0.6, 1., 0.92, 1., 1.};
    const double tam = r.tamanho;
    Sequencia s;
    for (int i = 0; i < r.quadros; ++i) {
        const int largura = static_cast<int>(tam * 2 + 8);
        Quadro& p = s.emplace_back(largura, static_cast<int>(tam * 2 + 2), largura / 2., tam * 1.4);
        const double g = FECHA[std::min(i, 7)], aberta = tam * (1 - 0.18 * g);
        const P2 o = p.ponto();
        p.peca(p.elipse(o.x, o.y, 5, 2.6), STONE, 2);
        for (const double lado : {-1., 1.}) {  // back jaw, front jaw
            Pontos arco;
            for (int k = 0; k < 13; ++k) {
                const double a = k * (M_PI / 12);
                // At the middle of the arc the open jaws lie at -0.5 and +0.5 tam; shut, they
                // stand at -0.66 and -0.58, almost touching.
                arco.push_back(
                    {o.x + std::cos(a) * aberta,
                     o.y + lado * std::sin(a) * tam * 0.5 * (1 - g * 0.92) - g * tam * 0.62 * std::sin(a)});
            }
            Mascara ferro(p.largura(), p.altura()), dentes = ferro;
            for (int k = 0; k < 12; ++k) ferro |= p.traco(arco[k], arco[k + 1], 1.35);
            // Open, the teeth of both jaws point up. From g = 0.5 those of the back jaw point
            // down, so that the two rows interlock.
            for (int k = 2; k < 11; k += 2)
                dentes |= p.poligono({{arco[k].x - 1.9, arco[k].y},
                                      {arco[k].x + 1.9, arco[k].y},
                                      {arco[k].x, arco[k].y + (g < 0.5 ? -5 : -5 * lado)}});
            p.peca(dentes, SNOW);
            p.peca(ferro, STONE, lado > 0 ? 3 : 2);
        }
        for (const double x : {-1., 1.}) p.peca(p.elipse(o.x + x * aberta, o.y, 2.4), SKIN_B);
        // The outline comes before the sparks, which therefore have none. They fly out with the
        // snap: v is 8 in frame 4 and 14 in frame 5.
        p.contornar();
        if (i == 4 || i == 5) {
            for (int k = 0; k < 6; ++k) {
                const double a = k / 6. * TAU + 0.3, v = 8 + (i - 4) * 6;
                p.rastro({std::cos(a) * v * 0.6, -tam * 0.5 + std::sin(a) * v * 0.4},
                         {std::cos(a) * v * 1.2, -tam * 0.5 + std::sin(a) * v * 0.8}, 1, 0.4);
            }
            p.queimar(escala("luz"));
        }
    }
    return s;
}

}  // namespace icones
