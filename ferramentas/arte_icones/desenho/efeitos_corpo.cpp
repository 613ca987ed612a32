// What stands upright or surrounds a body.
#include <array>
#include <numeric>

#include "ferramentas/arte_icones/desenho/efeitos.h"
#include "ferramentas/base/sorteio.h"

namespace icones {

// Draws animated effects that rise from or surround a point on the ground, turning a recipe's
// size, colours and options into a row of frames. Pixel tests mostly work in coordinates with that
// point at zero and y growing downwards, so heights are negative y. Where chance is used, it is
// drawn from a seeded Sorteio before the frame loop, so a particle keeps its traits from frame to
// frame. Heat laid by aquecer, rastro or brilho needs a later queimar with the scale, while tinge,
// tingir and faisca take finished colours, and later paint covers earlier paint.
Sequencia pilar(const Receita& r) {
    const int n = r.quadros, motas = r.inteiro("motas", 8);
    const double largura = r.tamanho, altura = r.num("altura", 52);
    const Escala& c = r.cor;
    struct Mota {
        double x, fase;
        bool grande;
    };
    std::vector<Mota> todas;
    Sorteio sorte(r.inteiro("semente", 1));
    // Braces evaluate from left to right, so a mote takes its three draws in a fixed order: side,
    // phase, size. Swapping fields or adding a draw changes the picture that a given semente
    // yields.
    for (int k = 0; k < motas; ++k) todas.push_back({sorte.entre(-1, 1), sorte.real(), sorte.real() < 0.4});
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        const int largura_px = static_cast<int>(largura * 5.2);
        Quadro& p =
            s.emplace_back(largura_px, static_cast<int>(altura + largura * 1.4), largura_px / 2., altura + 2);
        // Frame midpoints keep t off both ends: ten frames run from 0.05 to 0.95. The beam opens
        // during the first 0.3 and narrows over the long rest.
        const double t = (i + 0.5) / n,
                     w = largura * (t < 0.3 ? lancado(t * 4) : 1 - caindo((t - 0.4) / 0.64));
        const double anel = largura * 2.3 * lancado(0.3 + t);
        // A ring on the ground: weighting y by 2.1 squashes the circle. With ten frames its band
        // thins from 4.75 pixels to 0.25 while its heat fades too.
        p.aquecer([&](double x, double y) {
            const double d = std::hypot(x, y * 2.1);
            return d < anel && d > anel - 5 * (1 - t) ? 0.55 * (1.1 - t) : 0;
        });
        p.aquecer([&](double x, double y) -> double {
            const double sobe = -y / altura;
            const int feixe = static_cast<int>(
                std::floor((x + largura * 3) / 2 + 0.5));  // two-pixel rays of unequal length
            // The remainder by 7 gives rays different lengths, and i * 2 reshuffles them per
            // frame. At the axis the clamp yields 0.25, so a ray loses at most 0.085 of the
            // height; at the edge it may lose the full 0.34.
            const double topo = 0.98 - 0.34 * resto(feixe * 5 + i * 2, 7) / 6 *
                                           std::clamp(std::abs(x) / std::max(w, 1.) + 0.25, 0., 1.);
            const double borda = w * (1 + 2.6 * std::clamp(0.12 - sobe, 0., 1.));  // the foot flares out
            // The floor of 0.1 keeps the division defined once the beam has closed to nothing.
            const double u = x / std::max(borda, 0.1);
            // The last test rounds the foot: below the ground point the light ends on a half
            // ellipse, borda / 2.2 deep at the middle.
            if (std::abs(x) > borda || sobe >= topo ||
                y > std::sqrt(std::clamp(1 - u * u, 0., 1.)) * borda / 2.2)
                return 0;
            const double clarao = 0.12 * (resto(feixe * 3 + i, 3) - 1);
            return std::clamp(1.2 + clarao - std::abs(u), 0.1, 1.) * std::clamp(1.45 - sobe * 0.8, 0.3, 1.);
        });
        p.queimar(c);
        for (const Mota& m : todas) {
            // A mote climbs as its phase runs and starts again at the foot on wrapping. Large ones
            // turn small from u = 0.7, before they reach the top.
            const double u = resto(m.fase + t * 1.1, 1);
            if (t > 0.1 && t < 0.95)
                p.faisca({m.x * largura * 1.7, -u * altura * 0.85 - 2}, c[-1], c[-3], m.grande && u < 0.7);
        }
        p.arrumar();
    }
    return s;
}

// Flames are five nested silhouettes painted from the outside in. Time enters through whole turns
// of TAU, and t = i / n stops one step short of 1, so the last frame leads back into the first.
Sequencia chamas(const Receita& r) {
    const int n = r.quadros, semente = r.inteiro("semente", 0);
    const double tam = r.tamanho, altura = r.num("altura", 30), lingua = r.num("lingua", 7);
    // Behind a figure they stand tall, before it low; "tudo" is a fire of its own.
    const std::string camada = r.palavra("camada", "tudo");
    const std::array cores = {r.cor[0], r.cor[2], r.cor[3], r.cor[4], r.cor[-1]};
    // Paired with cores by the index k, so the two arrays must keep the same length and order.
    static constexpr std::array ALTURA = {1.08, 1., 0.76, 0.54, 0.33};
    // pe places the base line: with tam 10 its middle lies 4.2 pixels below the ground point, or 2
    // above it for "tras", which puts the fire on the far side of the figure.
    const double pe = camada == "tras" ? -0.2 : 0.42, alto = altura * (camada == "frente" ? 0.42 : 1.3);
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        const int largura = static_cast<int>(tam * 2.9);
        Quadro& p = s.emplace_back(largura, static_cast<int>(altura + 14), largura / 2., altura + 6);
        const double t = i / static_cast<double>(n);
        for (int k = 0; k < 5; ++k)  // nested outlines of one body
            p.tinge(cores[k], [&](double px, double py) {
                // sobe is the height above a curved base, not above y = 0, so the fire seems to
                // stand round an ellipse.
                const double q = px / tam, sobe = pe * std::sqrt(std::clamp(1 - q * q, 0., 1.)) * tam - py;
                // The sway is scaled by height: nothing at the base, up to 2.1 pixels at the tips,
                // so the foot stays in place.
                const double x =
                    px + std::sin(sobe * 0.2 - t * TAU + semente) * 2.1 * std::clamp(sobe / alto, 0., 1.);
                const double e = x / (tam * (1.06 - k * 0.07)),
                             corpo = std::sqrt(std::clamp(1 - e * e, 0., 1.));
                // g counts tongues, one for every lingua pixels; whole values of g are the tips.
                // The seed shifts them sideways.
                const double g = x / lingua + 0.27 + semente * 0.31;
                const double ponta =
                    1 - std::pow(std::abs(std::sin(M_PI * g)), 0.8);  // pointed tips, round valleys
                // floor(g + 0.5) numbers the nearest tongue, so neighbours flicker out of step
                // between 0.24 and 1. The number changes at half values of g, where ponta is 0,
                // and so the jump in strength leaves no step in the outline.
                const double forca = 0.62 + 0.38 * std::sin(t * TAU + std::floor(g + 0.5) * 2.3 + semente);
                const double topo = alto * corpo * (0.34 + 0.66 * ponta * forca) * ALTURA[k];
                // Inner layers also start higher, at 0.3, 1.1 and 1.9 pixels for k = 2, 3 and 4,
                // which leaves the darker layers visible along the foot.
                return sobe >= -0.5 + (k > 1 ? (k - 1) * 0.8 : 0) && sobe < topo && corpo > 0.25;
            });
        for (int k = 0; k < 3 && camada != "frente"; ++k) {  // licks that tear off
            // Three licks run a third of a cycle apart. They shrink as they rise and are dropped
            // at a radius of 0.8, reached at about u = 0.65, so the jump back to the start is not
            // seen.
            const double u = resto(t + k / 3. + semente * 0.2, 1), raio = 2.3 * (1 - u);
            const P2 c{(k - 1) * tam * 0.62 + std::sin(u * 5) * 1.5, -alto * (0.55 + 0.5 * u)};
            if (raio <= 0.8) continue;
            const Mascara m = p.figura({{c.x - raio * 0.7, c.y},
                                        {c.x + 0.3, c.y - raio * 2.2},
                                        {c.x + raio * 0.8, c.y},
                                        {c.x, c.y + raio}});
            p.tingir(m, cores[2]);
            p.tingir(m & p.area([=](double x, double) { return x > c.x; }), cores[1]);
        }
        p.arrumar();
    }
    return s;
}

// Draws one leaf centred on o, with comprimento as half its length. Leaves below 1.2 are skipped
// here, so callers may shrink them to nothing without a test of their own.
void folha(Quadro& q, P2 o, double angulo, const Escala& c, double comprimento) {
    if (comprimento < 1.2) return;
    const double ca = std::cos(angulo), sa = std::sin(angulo), L = comprimento;
    // Turns a point into the leaf's own axes: x runs along the stem line, y across it.
    const auto eixos = [=](double x, double y) -> P2 {
        return {(x - o.x) * ca + (y - o.y) * sa, -(x - o.x) * sa + (y - o.y) * ca};
    };
    const Mascara m = q.area([&](double x, double y) {
        const auto [u, v] = eixos(x, y);
        // Half the width: 0.52 L at the centre, a little fuller on the side of negative u, and
        // zero at both ends. The floor of 0.45 in the test below keeps the thin ends from breaking
        // up.
        const double w = L * 0.52 * std::clamp(1 - (u / L) * (u / L), 0., 1.) * (1 - 0.25 * u / L);
        return std::abs(u) < L && std::abs(v) < std::max(w, 0.45);
    });
    const Mascara clara = q.area([&](double x, double y) {
        // Near the vertical ca is close to 0 and its sign could flip between frames, making the
        // light jump sides. A fixed diagonal replaces it there; otherwise the sign of ca picks the
        // half that faces up.
        if (std::abs(sa) > 0.99) return (y - o.y) * 0.9 + (x - o.x) * 0.5 < 0;
        return eixos(x, y).y * (ca > 0 ? 1 : -1) < 0;
    });
    q.tingir(m.crescida() - m, c[0]);
    q.tingir(m, c[-3]);
    q.tingir(m & clara, c[-1]);
    // The vein needs room, so small leaves go without. It stops halfway to the end at positive u,
    // and the mask keeps it inside the leaf.
    if (L > 3.6)
        q.tingir(m & q.area([&](double x, double y) {
            const auto [u, v] = eixos(x, y);
            return std::abs(v) < 0.5 && u < L * 0.5;
        }),
                 c[1]);
}

Sequencia aura(const Receita& r) {
    const int n = r.quadros, motas = r.inteiro("motas", 10);
    const double tam = r.tamanho, altura = r.num("altura", 28);
    const std::string tipo = r.palavra("tipo", "mota");
    const Escala& c = r.cor;
    struct Mota {
        double a, fase;
        bool grande;
    };
    std::vector<Mota> todas;
    Sorteio sorte(r.inteiro("semente", 1));
    // Even spacing with a little jitter avoids clumps. Phases step by 0.382 and wrap at 1, giving
    // 0, 0.382, 0.764, 0.146, so neighbours do not rise together.
    for (int k = 0; k < motas; ++k)
        todas.push_back(
            {static_cast<double>(k) / motas * TAU + sorte.entre(-0.3, 0.3), resto(k * 0.382, 1), k % 3 == 0});
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        const int largura = static_cast<int>(tam * 2 + 8);
        Quadro& p = s.emplace_back(largura, static_cast<int>(altura + 14), largura / 2., altura + 5);
        const double t = i / static_cast<double>(n), raio = tam * (1 + 0.06 * std::sin(t * TAU));
        // Distance to a breathing ring, half as high as it is wide. The three passes below use it
        // from wide to narrow; the last keeps an arc of about 44 degrees to either side of a point
        // that circles once per loop.
        const auto anel = [&](double x, double y) { return std::abs(std::hypot(x, y * 2) - raio); };
        p.tinge(c[2], [&](double x, double y) { return anel(x, y) < 1.5; });
        p.tinge(c[3], [&](double x, double y) { return anel(x, y) < 0.8; });
        p.tinge(c[-1], [&](double x, double y) {
            return anel(x, y) < 0.9 && std::cos(std::atan2(y * 2, x) - t * TAU) > 0.72;
        });
        // The sort works on a copy, so a frame does not inherit the order left by the one before,
        // and ties fall alike.
        std::vector<Mota> ordem = todas;
        std::ranges::stable_sort(ordem, {}, [=](const Mota& m) { return std::sin(m.a + t); });
        for (const Mota& m : ordem) {
            const double u = resto(t + m.fase, 1), a = m.a + u * 1.6;
            // A mote spirals inwards by up to a quarter of the radius while it climbs. Past u =
            // 0.93 it is left out, which hides its leap from the top back to the ring.
            const P2 q{std::cos(a) * tam * (1 - u * 0.25), std::sin(a) * tam * 0.45 - u * altura};
            if (u > 0.93) continue;
            if (tipo == "mota") {
                p.rastro(q, {q.x, q.y - 6 * vaivem(u)}, 1.15, 0.4, 1.05 - u * 0.5);
            } else if (tipo == "cruz") {
                const double k = m.grande && u < 0.7 ? 2 : 1;
                // A wide cross first, then a narrow one over it: half the arm's thickness is 1.68,
                // then 0.6, so the first remains as a rim.
                for (const auto& [mais, lugar] : {std::pair{1.2, 2}, {0., -1}})
                    p.tinge(c[lugar], [=](double x, double y) {
                        const double dx = std::abs(x - q.x), dy = std::abs(y - q.y), w = 0.6 + mais * 0.9;
                        return (dx < w && dy < k + w) || (dy < w && dx < k + w);
                    });
            } else if (tipo == "folha") {
                folha(p, q, u * 9 + m.fase * 8, c);
            } else {
                p.nuvem(q, 1.2 + 1.7 * vaivem(u), c.parte({0, 2, 4, -1}));
            }
        }
        // The "mota" kind lays its trails with rastro and needs them burned into colours; the
        // other kinds have painted in colour already.
        if (tipo == "mota") p.queimar(c).arrumar();
    }
    return s;
}

Sequencia folhas(const Receita& r) {
    const int n = r.quadros, quantas = r.inteiro("quantos", 16);
    const double tam = r.tamanho, altura = r.num("altura", 26);
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        const int largura = static_cast<int>(tam * 2 + 14);
        Quadro& p = s.emplace_back(largura, static_cast<int>(altura + 22), largura / 2., altura + 9);
        // Keeps t inside 0 and 1: eight frames run from about 0.09 to 0.91.
        const double t = (i + 0.8) / (n + 0.6);
        std::vector<int> ordem(quantas);
        std::iota(ordem.begin(), ordem.end(), 0);
        // The key is the sine of the same angle a that places the leaf, so leaves at the back are
        // painted first and those in front cover them.
        std::ranges::stable_sort(ordem, {}, [=](int k) { return std::sin(k * 2.4 + t * 5); });
        for (const int k : ordem) {  // behind the point, then before it
            // Later leaves start later. Of 16, leaf 0 lives from t = 0 to 0.69 and leaf 8 from
            // about 0.16 to 0.84; outside its span a leaf is not drawn.
            const double u = std::clamp(t * 1.45 - static_cast<double>(k) / quantas * 0.45, 0., 1.);
            if (u <= 0 || u >= 1) continue;
            const double a = k * 2.4 + t * 5, raio = tam * (0.45 + 0.6 * vaivem(u));
            folha(p,
                  {std::cos(a) * raio,
                   std::sin(a) * raio * 0.45 - lancado(u) * altura * (0.35 + 0.65 * resto(k * 0.618, 1))},
                  k * 1.7 + i * 0.7, r.cor, 5.2 * vaivem(u * 0.9 + 0.05));
        }
    }
    return s;
}

// The bolt's paths are fixed before the first frame; the frames vary width, gaps and branches. All
// the draws share one sorte, so the order of the zigue calls is part of what a seed means.
Sequencia raio(const Receita& r) {
    const int n = r.quadros, ramos = r.inteiro("ramos", 3);
    const double altura = r.tamanho, largura = r.num("largura", 2.4);
    const Escala& c = r.cor;
    Sorteio sorte(r.inteiro("semente", 7));
    const auto zigue = [&](P2 de, P2 ate, int trechos, double desvio) {
        Pontos pts{de};
        const double lado = sorte.um_de(std::vector{-1., 1.});
        for (int k = 1; k < trechos; ++k) {  // a true zigzag: left, right, left
            // Joints cannot change places: with six stretches they lie 0.167 apart and the jitter
            // takes at most 0.08 from that gap.
            const double q = static_cast<double>(k) / trechos + sorte.entre(-0.04, 0.04);
            pts.push_back(
                {de.x + (ate.x - de.x) * q + lado * (k % 2 ? -1 : 1) * desvio * sorte.entre(0.6, 1.1),
                 de.y + (ate.y - de.y) * q + (k % 2 ? 2.5 : -1.5)});
        }
        pts.push_back(ate);
        return pts;
    };
    std::vector<Pontos> caminhos;
    const double topo = sorte.entre(-5, 5);
    caminhos.push_back(zigue({topo, -altura}, {0, 0}, 6, 6.5));
    for (int k = 0; k < ramos; ++k) {
        // A copy, since the push_back below may move the vector's contents. The main path has
        // seven points, so 1 + k must not exceed 6; the default three branches leave joints 1, 2
        // and 3.
        const P2 de = caminhos[0][1 + k];
        // Branches lean away from the middle and downwards, so they do not cross back over the
        // main bolt.
        const double dx = (de.x > 0 ? 1 : -1) * sorte.entre(7, 11), dy = sorte.entre(11, 17);
        caminhos.push_back(zigue(de, {de.x + dx, de.y + dy}, 3, 3));
    }
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        Quadro& p = s.emplace_back(44, static_cast<int>(altura + 12), 22, altura + 4);
        const double t = i / (n - 1.);
        // leader, strike, strike, thinner, broken rest
        const double w = std::array{
            0.8, largura, largura * 0.9, largura * 0.6, 0.9, 0., 0.}[std::min(6, arredondar(t * 6))];
        const size_t quantos = i > 0 && i < n * 0.55 ? caminhos.size() : 1;
        for (size_t q = 0; q < quantos; ++q) {
            const Pontos& pts = caminhos[q];
            const int k = static_cast<int>(pts.size()) - 1;
            // The main bolt tapers from 1.1 w to 0.7 w at the ground; a branch goes from 0.6 w
            // down to 0.3.
            const auto raio = [&](int j) {
                const double u = static_cast<double>(j) / k;
                return q == 0 ? w * (1.1 - 0.4 * u) : w * 0.6 * (1 - u) + 0.3;
            };
            for (int j = 0; j < k; ++j) {
                // The first frame stops after four of the six stretches, short of the ground. In
                // the second half every third stretch is missing, and adding i shifts the gaps
                // from frame to frame.
                if ((i == 0 && j > 3) || (t > 0.5 && (j + i) % 3 == 0) || w <= 0.3) continue;
                p.rastro(pts[j], pts[j + 1], raio(j), raio(j + 1), t < 0.5 ? 1.12 : 0.75);
            }
        }
        if (i) {
            const double anel = 14 * lancado(t * 1.2);
            p.aquecer([&](double x, double y) {
                const double d = std::hypot(x, y * 2);
                return d < anel && d > anel - 5 * (1 - t) - 0.8 ? (1.05 - t) * 0.9 + 0.1 : 0;
            });
            if (t < 0.45) p.brilho({0, 0}, 8 * (1 - t), 5 * (1 - t), 1.5);
        }
        p.queimar(c);
        // Sparks come after queimar because they carry their own colours. They spread on a
        // flattened circle and hop by vaivem.
        for (int k = 0; k < 6 && t > 0.15 && t < 0.95; ++k) {
            const double a = k / 6. * TAU + 0.4, v = 16 * lancado(t);
            p.faisca({std::cos(a) * v, std::sin(a) * v * 0.4 - vaivem(t) * 7}, c[-1], c[2]);
        }
        p.arrumar();
    }
    return s;
}

Sequencia redoma(const Receita& r) {
    const int n = r.quadros;
    const double tam = r.tamanho, cy = -tam * 0.45;
    const Escala& c = r.cor;
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        const int largura = static_cast<int>(tam * 2 + 6);
        Quadro& p = s.emplace_back(largura, static_cast<int>(tam * 2 + 8), largura / 2., tam * 1.5 + 2);
        // The shell closes over the first 0.7 of the time and opens again in the rest.
        const double t = (i + 0.5) / n, fechada = t < 0.7 ? lancado(t * 3.6) : 1 - caindo((t - 0.7) / 0.3);
        struct Lugar {
            double d, th, x, y;
        };
        const auto na_casca = [&](Cor tinta, auto f) {  // the dome closes from the foot upwards
            p.tinge(tinta, [&](double x, double y) {
                // The foot gives a remainder of 0 and so a distance of pi, the crown a distance of
                // 0. At fechada = 0.5 the limit is about half of pi and the lower half shows. The
                // 0.02 lets the crown pass when fechada is 1.
                const Lugar q{std::hypot(x, (y - cy) * (1 + 0.06 * (y > cy))) / tam, std::atan2(y - cy, x), x,
                              y};
                return q.d <= 1 &&
                       std::abs(resto(q.th + M_PI / 2 + M_PI, TAU) - M_PI) > M_PI * (1 - fechada) - 0.02 &&
                       f(q);
            });
        };
        // Zero along a slanting line that crosses from upper left to lower right as t grows. It
        // starts at -1.7 and ends at 2.1, both outside the shell, so the gleam slides in and out.
        const auto reflexo = [&](const Lugar& q) { return (q.x + (q.y - cy) * 0.8) / tam + 1.7 - t * 3.8; };
        // Three overlapping bands from wide to narrow: the later ones cover the outer part,
        // leaving strips from 0.84, 0.89 and 0.94 outwards.
        na_casca(c[1], [](const Lugar& q) { return q.d > 0.84; });
        na_casca(c[3], [](const Lugar& q) { return q.d > 0.89; });
        na_casca(c[2], [](const Lugar& q) { return q.d > 0.94; });
        na_casca(c[5], [](const Lugar& q) { return q.d > 0.86 && q.th < -1.9 && q.th > -2.9; });
        na_casca(c[4],
                 [](const Lugar& q) { return std::abs(q.d - 0.74) < 0.04 && q.th < -2.1 && q.th > -2.7; });
        na_casca(c[2],
                 [](const Lugar& q) { return std::abs(q.d - 0.76) < 0.03 && q.th > 0.3 && q.th < 1.1; });
        na_casca(c[4], [&](const Lugar& q) { return std::abs(reflexo(q)) < 0.12 && q.d < 0.84; });
        na_casca(c[3], [&](const Lugar& q) { return std::abs(reflexo(q) - 0.28) < 0.045 && q.d < 0.84; });
        // Only the near half of the ellipse on the ground, and not before the shell has begun to
        // close.
        p.tinge(c[4], [&](double x, double y) {
            const double b = std::hypot(x, (y - tam * 0.1) * 2.4) / tam;
            return std::abs(b - 0.98) < 0.06 && y > tam * 0.1 && fechada > 0.1;
        });
        p.arrumar();
    }
    return s;
}

Sequencia vortice(const Receita& r) {
    const int n = r.quadros;
    const double tam = r.tamanho, altura = r.num("altura", 34), faixas = r.num("faixas", 3.4);
    const Escala& c = r.cor;
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        const int largura = static_cast<int>(tam * 2 + 8);
        Quadro& p = s.emplace_back(largura, static_cast<int>(altura + 14), largura / 2., altura + 6);
        const double t = i / static_cast<double>(n);
        const auto funil = [&](Cor tinta, auto f) {
            p.tinge(tinta, [&](double px, double py) {
                // u must not go below 0, as pow with a fractional exponent gives no number for a
                // negative base. The radius grows from 0.16 tam at the foot to tam at u = 1.
                const double u = std::clamp((2 - py) / altura, 0., 1.2),
                             raio = tam * (0.16 + 0.84 * std::pow(u, 1.35));
                const double x = px - std::sin(u * 5 - t * TAU) * 2.2 * (1 - u * 0.4);
                const double q = x / raio, a = std::asin(std::clamp(q, -1., 1.));  // angle on the near side
                const double cai =
                    std::sqrt(std::clamp(1 - q * q, 0., 1.)) * raio * 0.3;  // stripes sag towards the viewer
                const double v = (2 - py + cai) / altura;
                // For a fixed phase v grows with t, so stripes climb by one stripe per loop: 34 /
                // 3.4 = 10 pixels by default. The term in a slants them round the funnel.
                return std::abs(x) <= raio && v > 0 && v < 1 &&
                       f(std::sin((v * faixas - t + a / TAU * 0.9) * TAU), a);
            });
        };
        // Rising thresholds on one wave, painted in turn, shade a stripe from edge to core. Below
        // -0.8 nothing is painted, so slits stay open.
        funil(c[1], [](double listra, double) { return listra > -0.8; });
        funil(c[2], [](double listra, double) { return listra > 0; });
        funil(c[3], [](double listra, double) { return listra > 0.45; });
        funil(c[-1], [](double listra, double a) { return listra > 0.8 && a < 0.5; });
        p.tinge(c[2], [&](double x, double y) {
            // The rim of the mouth. Its sway of 1.3 matches the funnel's at u = 1, where 2.2 * 0.6
            // = 1.32, so the two move together.
            const double d = std::hypot(x - std::sin(5 - t * TAU) * 1.3, (y + altura - 2) / 0.3);
            return d < tam && d > tam * 0.8 && y < -altura + 3;
        });
        // Subtracting what is painted puts this pulsing ground ring behind the funnel.
        p.tingir(p.area([&](double x, double y) {
            return std::abs(std::hypot(x, y * 2.2 - 4) - tam * 0.55 - 3 * std::sin(t * TAU)) < 1.2;
        }) - p.pintada(),
                 c[2]);
        p.arrumar();
    }
    return s;
}

// Its size is its height. Light turns round it and sinks into the dark, at whose end one sees where it leads.
Sequencia portal(const Receita& r) {
    const double rx = r.tamanho * 0.32, ry = r.tamanho * 0.46;
    const Escala& c = r.cor;
    Sequencia s;
    for (int i = 0; i < r.quadros; ++i) {
        const int largura = static_cast<int>(rx * 2) + 14, altura = static_cast<int>(ry * 2) + 12;
        Quadro& p = s.emplace_back(largura, altura, largura / 2., altura - 5.);
        const double t = i / static_cast<double>(r.quadros) * TAU;
        // risca = -9 turns the swirl test off, since its left side never falls below -1.3; such
        // calls fill a plain disc up to ate.
        const auto dentro = [&](Cor tinta, double ate, double risca) {
            p.tinge(tinta, [&](double x, double y) {
                const double px = x / rx, py = (y + ry) / ry, a = std::atan2(py, px);
                // The edge wobbles by up to 6 percent. Whole multiples of a and t leave no seam at
                // the angle's break or at the loop's end.
                const double d =
                    std::hypot(px, py) / (1 + 0.035 * std::sin(a * 3 + t) + 0.025 * std::sin(a * 5 - t));
                // Two spiral arms, with 0.06 keeping the logarithm finite at the centre. Adding d
                // brightens them outwards: 0.95 is passed only beyond d = 0.65, so the middle
                // stays dark.
                return d < ate && std::sin(a * 2 + std::log(d + 0.06) * 4.2 + t) * 0.8 + d - 0.5 > risca;
            });
        };
        // Order matters: rim discs from large to small, then the swirl from dark to light, and the
        // bright end on top.
        dentro(c[0], 1.08, -9);
        dentro(c[3], 1, -9);
        dentro(c[-1], 0.95, -9);
        dentro(c[0], 0.88, -9);
        dentro(c[1], 0.88, -0.35);
        dentro(c[2], 0.88, 0.2);
        dentro(c[3], 0.88, 0.6);
        dentro(c[-1], 0.88, 0.95);
        dentro(c[2], 0.2, -9);
        dentro(c[-1], 0.13, -9);
        for (int k = 0; k < 6; ++k) {  // sparks that it draws in
            // t is an angle here, so it is divided by TAU to get the share of the loop. Sparks
            // move in from 1.3 to 0.8 of the radius.
            const double u = resto(t / TAU + k / 6., 1), a = k * 2.4 - u * 1.6, longe = 1.3 - u * 0.5;
            p.faisca({std::cos(a) * rx * longe, std::sin(a) * ry * longe - ry}, c[-1], c[3]);
        }
    }
    return s;
}

Sequencia estrelas(const Receita& r) {
    // Digits are places in the colour scale and dots are empty.
    static constexpr std::array<std::string_view, 5> ESTRELA = {"..3..", "..3..", "33433", ".343.", ".2.2."};
    const int n = r.quadros, quantas = r.inteiro("quantos", 3);
    const double tam = r.tamanho;
    const Escala& c = r.cor;
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        Quadro& p = s.emplace_back(static_cast<int>(tam * 2 + 8), 14);
        const double t = i / static_cast<double>(n);
        p.tinge(c[1], [=](double x, double y) { return std::abs(std::hypot(x, y * 2.6) - tam) < 0.8; });
        // In one loop a star moves only as far as its neighbour's place, 120 degrees with three
        // stars. They look alike, so the loop closes without a full turn.
        const auto angulo = [&](int k) { return (t / quantas + static_cast<double>(k) / quantas) * TAU; };
        std::vector<int> ordem(quantas);
        std::iota(ordem.begin(), ordem.end(), 0);
        std::ranges::stable_sort(ordem, {}, [&](int k) { return std::sin(angulo(k)); });
        for (const int k : ordem) {
            const P2 q = p.na_tela({std::cos(angulo(k)) * tam, std::sin(angulo(k)) * tam * 0.38});
            // Stars at the back are one shade darker: atras counts as 1 in the index below. The
            // lowest digit is 2, so the index stays at 1 or above.
            const bool atras = std::sin(angulo(k)) < -0.2;
            for (int j = 0; j < 5; ++j)
                for (int m = 0; m < 5; ++m)
                    if (ESTRELA[j][m] != '.')
                        p.por(static_cast<int>(q.x) + m - 2, static_cast<int>(q.y) + j - 2,
                              c[ESTRELA[j][m] - '0' - atras]);
        }
    }
    return s;
}

}  // namespace icones
