// Cuts, hits, things that fly and burst.
#include <array>

#include "ferramentas/arte_icones/desenho/efeitos.h"
#include "ferramentas/base/sorteio.h"

namespace icones {

// Draws short animated blows and bursts: sweeps, scratches, flashes, fire, smoke, shots, drops and
// jaws. Frames are built one by one from a time t taken from the index, with separate curves for
// the leading and trailing end of a stroke, so it shoots out and is then eaten up from behind.
// Fiery shapes gather heat first and are turned into colours by queimar; solid ones are painted
// from masks, whose shifted copies supply the light and shaded edges. One effect reuses another's
// frames: the falling body ends in the explosion, pasted onto its own larger canvas.
Sequencia corte(const Receita& r) {
    const double giro = r.num("giro", 0), arco = r.num("arco", 3.6), largura = r.num("largura", 0.5);
    const double achata = r.num("achata", 0.72), lado = r.num("lado", 1);
    const int n = r.quadros, lado_px = static_cast<int>(r.tamanho * 2.3);
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        Quadro& p = s.emplace_back(lado_px, lado_px);
        // Where head and tail stand on the arc, as shares of it. The first frame pins the tail at
        // 0, since its formula would start from a negative value.
        const double cabeca = lancado((i + 1) / (n * 0.5)), cauda = i ? caindo((i - 0.5) / (n - 0.6)) : 0;
        // Thickness holds until 0.45 of the time, then falls to about 0.26 in the last frame.
        const double vida = 1 - std::max(0., i / (n - 1.) - 0.45) * 1.35;
        p.aquecer([&](double x, double y) -> double {
            // The angle measured from giro, where the stroke begins; a lado of -1 reverses the
            // sweep. Dividing y by achata makes the circle an ellipse.
            const double a = resto(std::atan2(y / achata, x) * lado - giro, TAU);
            // The floor of 0.05 keeps the division sound when the tail catches up with the head.
            const double q = (a / arco - cauda) / std::max(0.05, cabeca - cauda);  // 0 tail … 1 head
            if (q <= 0 || q >= 1) return 0;
            const double d = std::hypot(x, y / achata) / r.tamanho;
            // Thin at the tail, growing towards the head, and rounded off over the last seventh.
            // With largura 0.5 and q = 0.5 it is about 0.3 of the radius before vida.
            const double w = largura * std::pow(q, 0.75) * std::sqrt(std::clamp((1 - q) * 7, 0., 1.)) * vida;
            // The outer edge stays at d = 1 and thickness is taken from inside, so the blade thins
            // towards its rim. A w of 0 leaves nothing.
            if (d > 1 || d <= 1 - w) return 0;
            // Heat climbs from the inner edge to the outer one, and from tail to head.
            const double calor = (d - 1 + w) / std::max(w, 0.02) * (0.5 + 0.6 * q) * (1.1 - 0.35 * i / n);
            return std::clamp(0.08 + calor, 0.05, 1.);
        });
        p.queimar(r.cor).arrumar();
    }
    return s;
}

Sequencia garras(const Receita& r) {
    const int n = r.quadros, marcas = r.inteiro("marcas", 3), lado = static_cast<int>(r.tamanho * 2 + 4);
    const double giro = r.num("giro", -0.8), tam = r.tamanho;
    // Unit vector along the scratches; (-u.y, u.x) is its normal, used to set them side by side
    // and to bend them.
    const P2 u{std::cos(giro + 1.6), std::sin(giro + 1.6)};
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        Quadro& p = s.emplace_back(lado, lado);
        for (int k = 0; k < marcas; ++k) {  // one after the other
            // Marks lie evenly about the centre: with three and tam 20 at -8.4, 0 and 8.4. Each
            // later one runs 0.45 of a frame behind.
            const double o = (k - (marcas - 1) / 2.) * tam * 0.42, t = (i + 1 - k * 0.45) / (n * 0.55);
            const double a = lancado(t) * 2 - 1, b = caindo((i - 1.4 - k * 0.3) / (n - 2.2)) * 2 - 1;
            // Leaves out marks not yet begun or already eaten up. Past this line a > b holds,
            // which the division in raio relies on.
            if (t <= 0 || a <= b) continue;
            const double comprimento = tam * (0.95 - std::abs(o) / tam * 0.3);
            const double w = 2.6 * (1 - std::max(0., i / static_cast<double>(n) - 0.5));
            const P2 meio{-u.y * o, u.x * o};
            // Maps q from -1 to 1 onto the scratch; 1 - q * q bends it by 3 pixels at the middle
            // and by nothing at the ends.
            const auto lugar = [&](double q) -> P2 {
                return {meio.x + u.x * q * comprimento - u.y * (1 - q * q) * 3,
                        meio.y + u.y * q * comprimento + u.x * (1 - q * q) * 3};
            };
            // A spindle: thickest halfway between tail and head, with a floor of 0.5 so that the
            // points do not vanish.
            const auto raio = [&](double q) {
                return std::max(0.5, w * std::sin(M_PI * std::clamp((q - b) / (a - b), 0.04, 0.96)));
            };
            const double passo = (a - b) / 8;
            // Eight straight pieces follow the curve. Neighbours share the end point and its
            // radius, so no joint shows.
            for (int j = 0; j < 8; ++j) {
                const double q0 = j * passo + b, q1 = q0 + passo;
                p.rastro(lugar(q0), lugar(q1), raio(q0), raio(q1));
            }
        }
        p.queimar(r.cor).arrumar();
    }
    return s;
}

Sequencia impacto(const Receita& r) {
    const int n = r.quadros, raios = r.inteiro("raios", 8), lado = static_cast<int>(r.tamanho * 2 + 6);
    Sorteio sorte(r.inteiro("semente", 1));
    // Turns the whole star by a share of one gap between rays. It is drawn before the lengths, so
    // moving it would alter them as well.
    const double desvio = sorte.real();
    std::vector<double> comprimento;
    // Long and short rays alternate, with a little chance in each.
    for (int k = 0; k < raios; ++k)
        comprimento.push_back(r.tamanho * (k % 2 ? 1 : 0.68) * sorte.entre(0.88, 1.1));
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        Quadro& p = s.emplace_back(lado, lado);
        const double t = i / (n - 0.4);
        for (int k = 0; k < raios; ++k) {
            const double a = (k + desvio) / raios * TAU;
            // Outer and inner end of a ray: the first runs ahead, the second follows until a pixel
            // or less is left and the ray is dropped.
            const double r1 = comprimento[k] * lancado(0.35 + t * 1.1),
                         r0 = comprimento[k] * caindo(t * 1.02) * 0.98;
            if (r1 - r0 <= 1) continue;
            p.rastro({std::cos(a) * r0, std::sin(a) * r0 * 0.9}, {std::cos(a) * r1, std::sin(a) * r1 * 0.9},
                     2.9 * (1 - t) + 0.5, 0.45, 1.05 - t * 0.4);
        }
        // A shrinking glow in the first half gives way to a widening ring, which begins at 0.4 of
        // the size.
        if (t < 0.5) {
            p.brilho({0, 0}, r.tamanho * (0.5 - t * 0.5), 0, 1.5);
        } else {
            p.aquecer([&](double x, double y) {
                const double d = std::hypot(x, y) / (r.tamanho * (0.15 + t * 0.5));
                return std::abs(d - 1) < 0.22 * (1.05 - t) ? 0.35 : 0;
            });
        }
        p.queimar(r.cor).arrumar();
    }
    return s;
}

Sequencia explosao(const Receita& r) {
    const int n = r.quadros, energia = r.inteiro("energia", 9), semente = r.inteiro("semente", 3);
    const double tam = r.tamanho, esfria = r.num("esfria", 6);
    const Escala& fumo = escala(r.palavra("fumo", "fumaca"));
    struct Bola {
        double a, d, r, atraso;
    };
    std::vector<Bola> bolas;
    Sorteio sorte(semente);
    for (int k = 0; k < energia; ++k)
        bolas.push_back(
            {sorte.entre(0, TAU), sorte.entre(0.35, 1), sorte.entre(0.38, 0.58), sorte.entre(-0.05, 0.06)});
    // The key is the height a ball flies to, so the ones farther back are painted first and the
    // nearer ones cover them.
    std::ranges::stable_sort(bolas, {}, [](const Bola& b) { return std::sin(b.a) * b.d; });
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        const int lado = static_cast<int>(tam * 2.9);
        Quadro& p = s.emplace_back(lado, lado, lado / 2., tam * 1.75);
        const double t = i / static_cast<double>(n);
        // The first frame is a bare flash; continue skips the balls, the embers and arrumar.
        if (i == 0) {
            p.brilho({0, 0}, tam * 0.55, 0, 1.6);
            p.queimar(r.cor);
            continue;
        }
        for (const Bola& b : bolas) {
            // atraso moves a ball a little ahead or behind, so they do not swell in step. They fly
            // out and drift up by half the size over the whole time.
            const double u = t + b.atraso, voo = lancado(u * 1.7);
            const P2 c{std::cos(b.a) * b.d * tam * 0.66 * voo,
                       std::sin(b.a) * b.d * tam * 0.5 * voo - u * tam * 0.5};
            const double raio = tam * b.r * (lancado(u * 3.2) - caindo((u - 0.36) / 0.68) * 0.95);
            // Cooling decides the scale. With esfria 6, quente falls to -0.9 at about u = 0.72;
            // from there the ball is painted from the smoke scale instead of the fire's.
            const double quente = 3.4 - u * esfria;
            if (quente > -0.9)
                p.nuvem(c, raio, r.cor, quente);
            else
                p.nuvem(c, raio, fumo, 0.2 + (u - 0.7) * 2);
        }
        if (t < 0.32) p.nuvem({0, -t * tam * 0.3}, tam * (0.5 - t * 0.9), r.cor, 4);  // still white within
        for (int k = 0; k < energia && t > 0.12 && t < 0.75; ++k) {                   // embers thrown out
            // Three reaches, 1.05, 1.35 and 1.65, by k % 3. The term in t * t pulls the embers
            // down again.
            const double a = k * 2.4 + semente, v = tam * (1.05 + 0.3 * (k % 3)) * lancado(t * 1.5);
            p.faisca({std::cos(a) * v, std::sin(a) * v * 0.75 - tam * 0.25 + t * t * tam * 0.7},
                     r.cor[t < 0.45 ? -1 : -2], r.cor[-3]);
        }
        p.arrumar();
    }
    return s;
}

Sequencia fumaca(const Receita& r) {
    const int n = r.quadros, energia = r.inteiro("energia", 7);
    const double tam = r.tamanho, sobe = r.num("sobe", 1);
    struct Bola {
        double x, y, r, atraso;
    };
    std::vector<Bola> bolas;
    Sorteio sorte(r.inteiro("semente", 5));
    for (int k = 0; k < energia; ++k) {  // the biggest in the middle
        // Spreads the puffs from -1 to 1: with seven the middle one sits at 0 with a radius of
        // 0.78 before chance, the outer ones at 0.44.
        const double x = k / (energia - 1.) * 2 - 1;
        bolas.push_back({x * 0.95, sorte.entre(-0.3, 0.3),
                         0.78 - 0.34 * std::abs(x) + sorte.entre(-0.08, 0.08), sorte.entre(0, 0.2)});
    }
    // Lower puffs come later and so overlap the ones above them.
    std::ranges::stable_sort(bolas, {}, &Bola::y);
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        const int largura = static_cast<int>(tam * 3.2);
        Quadro& p = s.emplace_back(largura, static_cast<int>(tam * 2.9), largura / 2., tam * 2.1);
        const double t = (i + 0.8) / (n + 0.4);
        for (const Bola& b : bolas) {
            const double u = t - b.atraso * 0.5;
            // Swells fast and is taken back by the second curve from u = 0.25 on.
            const double raio = tam * b.r * (lancado(u * 3) - caindo((u - 0.25) / 0.78));
            p.nuvem({b.x * tam * (0.45 + 0.55 * lancado(u * 1.6)),
                     b.y * tam * 0.6 - caindo(u * 0.9 + 0.1) * tam * 1.1 * sobe},
                    raio, r.cor, 0.9 - u * 0.8, 0.92);
        }
        p.arrumar();
        // Clears every other pixel, shifted by one in odd rows, as on a chessboard. Pixels in the
        // colour r.cor[-1] stay. It works on the frame after arrumar, so no later pass here sees
        // the holes.
        if (r.inteiro("rala", 0))  // a mist: one sees who stands in it
            for (int y = 0; y < p.altura(); ++y)
                for (int x = y % 2; x < p.largura(); x += 2)
                    if (p.em(x, y) != r.cor[-1]) p.em(x, y) = VAZIO;
    }
    return s;
}

Sequencia projetil(const Receita& r) {
    const double tam = r.tamanho, cauda = r.num("cauda", 20);
    Sequencia s;
    for (int i = 0; i < r.quadros; ++i) {
        const int altura = static_cast<int>(tam * 4) + 2;
        // The anchor is the head, near the right end: the tail has its full length to the left,
        // the glow two sizes to the right.
        Quadro& p = s.emplace_back(static_cast<int>(cauda + tam * 3), altura, cauda + tam, altura / 2.);
        const double t = i / static_cast<double>(r.quadros);
        for (int k = 0; k < 5; ++k) {  // five licking tails
            // The tails sway by a whole turn per loop, 2.1 radians apart, and the middle one is
            // the thickest.
            const double o = std::sin(t * TAU + k * 2.1) * tam * 0.5;
            const double comprimento = cauda * (0.45 + 0.55 * resto(k * 0.618 + t, 1));
            p.rastro({-tam * 0.2, (k - 2) * tam * 0.28}, {-comprimento, (k - 2) * tam * 0.45 + o},
                     tam * (0.85 - std::abs(k - 2) * 0.16), 0.5, 0.78 - std::abs(k - 2) * 0.08);
        }
        p.brilho({0, 0}, tam, 0, 1.6);
        p.brilho({0, 0}, tam * 1.25, 0, 0.6);
        p.queimar(r.cor).arrumar();
    }
    return s;
}

Sequencia dardo(const Receita& r) {
    // A single frame, whatever r.quadros says. Shapes in this function are given in canvas pixels;
    // the shaft ends by the anchor at (12, 16), where it enters the ground.
    if (r.palavra("tipo", "flecha") == "cravado") {  // what sticks out of the ground
        Sequencia s;
        Quadro& p = s.emplace_back(18, 19, 12, 16);
        p.peca(p.poligono({{4.5, 4}, {6, 3}, {13, 15}, {11.5, 16}}), WOOD, 4, CHAPADO);
        p.peca(p.poligono({{1, 2}, {5.5, 1}, {8.5, 6}, {5, 8}}), ROSE, 3, BISEL, SEM);
        p.peca(p.poligono({{8, 17}, {10, 15}, {15, 15}, {17, 17}}), SAND, 2, CHAPADO);
        p.contornar();
        return s;
    }
    const bool flecha = r.palavra("tipo", "flecha") == "flecha";
    const Escala& c = r.cor;
    Sequencia s;
    for (int i = 0; i < r.quadros; ++i) {
        Quadro& p = s.emplace_back(40, 15, 30, 7.5);
        if (flecha) {
            // Moves the shaft's rear end and the feathers forward together while the head stays:
            // the shaft shrinks from 20 pixels to 11.
            const double cauda = r.tem("curto") ? 9 : 0;  // a bolt of a crossbow
            p.peca(p.caixa(10 + cauda, 7, 30, 8), WOOD, 4, CHAPADO);
            p.peca(p.poligono({{29, 3.6}, {37, 7.5}, {29, 11.4}, {31, 7.5}}), SNOW);
            p.peca(p.poligono({{6 + cauda, 3.6},
                               {12 + cauda, 3.6},
                               {15 + cauda, 7.5},
                               {12 + cauda, 11.4},
                               {6 + cauda, 11.4},
                               {9 + cauda, 7.5}}),
                   tinta_de_nome(r.palavra("pena", "rose")), 3, BISEL, SEM);
        } else {
            const Mascara m = p.poligono({{14, 7.5}, {24, 3}, {37, 7.5}, {24, 12}});
            // Painted from large to small: the body, its lighter upper half, then a glint.
            p.tingir(m, c[2]);
            p.tingir(m & p.acima(7.5), c[4]);
            p.tingir(p.poligono({{20, 6.8}, {25, 4.4}, {34, 7}}), c[5]);
        }
        p.contornar();
        for (int k = 0; k < 3; ++k) {  // speed lines
            // Remainders vary length and place per frame without chance. For i = 1, k = 2 the line
            // is 5 + 11 % 8 = 8 long and ends at 12 - 14 % 9 = 7.
            const double y = 2.5 + 5 * k, comprimento = 5 + (i * 3 + k * 4) % 8, x = 12 - (i * 4 + k * 5) % 9;
            // Taken after contornar and without the painted pixels, so the lines get no outline
            // and pass behind the dart.
            p.tingir(p.caixa(x - comprimento, y - 0.5, x, y + 0.5) - p.pintada(), c[k == 1 ? 3 : 2]);
        }
    }
    return s;
}

Sequencia queda(const Receita& r) {
    // A third of the frames fall and the others burst: 12 become 4 and 8. Below three frames
    // nothing falls, and the loop that divides by caem does not run.
    const int n = r.quadros, caem = n / 3;
    const double altura = r.num("altura", 50);
    const int largura_px = static_cast<int>(r.tamanho * 2.7),
              altura_px = static_cast<int>(altura) + static_cast<int>(r.tamanho * 1.2);
    // A copy, so the caller's recipe keeps its own frame count, seed and energy.
    Receita estouro = r;
    estouro.quadros = n - caem;
    estouro.com("semente", "8").com("energia", "10");
    Sequencia s;
    for (int i = 0; i < caem; ++i) {
        Quadro& p = s.emplace_back(largura_px, altura_px, largura_px / 2., altura);
        const double u = (i + 0.6) / caem;
        // Comes down from the upper left. With four frames u ends at 0.9, just above the ground,
        // and the burst takes over.
        const P2 c{-(1 - u) * altura * 0.3, -(1 - u) * altura * 0.85};
        p.rastro(c, {c.x - 10, c.y - 22}, 5, 0.6, 0.8);
        p.rastro(c, {c.x - 5, c.y - 25}, 3, 0.5, 0.9);
        p.brilho(c, 6.5, 0, 1.5);
        p.queimar(r.cor);
        const double sombra = r.tamanho * 0.5 * u;  // grows on the ground
        // After queimar, so that the burning body counts as painted and the shadow stays beneath
        // it.
        p.tingir(p.area([=](double x, double y) { return std::hypot(x, y * 2) < sombra; }) - p.pintada(),
                 cor(INK, 1));
        p.arrumar();
    }
    // The burst has its anchor at another height, so it is shifted to put both on one line: with
    // altura 50 and size 20 by 50 - 35 = 15 rows.
    for (const Quadro& e : explosao(estouro))
        s.emplace_back(largura_px, altura_px, largura_px / 2., altura)
            .colar(e, 0, static_cast<int>(altura - e.ponto().y));
    return s;
}

Sequencia respingo(const Receita& r) {
    const int n = r.quadros, gotas = r.inteiro("gotas", 9);
    const double tam = r.tamanho;
    const Escala& c = r.cor;
    struct Gota {
        double a, v, r;
    };
    std::vector<Gota> todas;
    Sorteio sorte(r.inteiro("semente", 2));
    // A fan from 1.12 to 1.88 pi, which is the upper half as y grows downwards; the middle drop
    // goes straight up.
    for (int k = 0; k < gotas; ++k)
        todas.push_back({M_PI * (1.12 + 0.76 * k / (gotas - 1)) + sorte.entre(-0.08, 0.08),
                         sorte.entre(0.7, 1.2), sorte.entre(1.5, 2.5)});
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        const int largura = static_cast<int>(tam * 3 + 8);
        Quadro& p = s.emplace_back(largura, static_cast<int>(tam * 2.2) + 8, largura / 2., tam * 1.6);
        const double t = (i + 0.8) / (n + 0.2);
        // Outward flight along the drop's angle, plus a fall in the cube of u that hardly shows at
        // first and wins later.
        const auto lugar = [&](const Gota& g, double u) -> P2 {
            return {std::cos(g.a) * g.v * tam * 1.25 * lancado(u * 1.1),
                    std::sin(g.a) * g.v * tam * 1.35 * lancado(u * 1.3) + u * u * u * tam * 1.25 * g.v};
        };
        if (t < 0.5) {  // the puddle it leaps from
            const double raio = tam * 0.55 * (1 - t);
            p.tinge(c[0], [=](double x, double y) { return std::hypot(x, y * 2.2) < raio; });
            p.tinge(c[2], [=](double x, double y) { return std::hypot(x, y * 2.2) < raio - 1.4; });
        }
        Mascara m(p.largura(), p.altura());
        for (const Gota& g : todas) {
            const double raio = g.r * (1.05 - t * 0.45);
            // A drop is a streak from where it is to where it was shortly before, long early on
            // and short later. max keeps the earlier time from going below the start.
            m |= p.risco(lugar(g, t), lugar(g, std::max(0., t - (t < 0.4 ? 0.3 : 0.13))), raio, raio * 0.25);
        }
        // The drops are joined in one mask first, so where they overlap the outline runs round the
        // group and not between them.
        p.tingir(m.crescida() - m, c[0]);
        p.tingir(m, c[2]);
        p.tingir(m - m.movida(1, 1), c[-1]);
        // The opposite edge is shaded, but pixels that were just lit are left out; a drop one
        // pixel thin thus keeps its light.
        p.tingir((m - m.movida(-1, -1)) & m.movida(1, 1), c[1]);
        p.arrumar();
    }
    return s;
}

Sequencia mordida(const Receita& r) {
    static constexpr std::array VAO = {1., 0.7, 0.15, -0.05, 0.02, 0.2};
    const int n = r.quadros, lado = static_cast<int>(r.tamanho * 2 + 8);
    const double tam = r.tamanho;
    const Escala& c = r.cor;
    Sequencia s;
    for (int i = 0; i < n; ++i) {
        Quadro& p = s.emplace_back(lado, lado);
        // Six frames use the table as it stands; other counts are stretched over it, so with 11
        // frames the last still lands on entry 5. max guards the single frame.
        const double vao = VAO[n == 6 ? i : arredondar(i * 5. / std::max(1, n - 1))] * tam * 0.7;
        for (const double q : {-1., 1.}) {
            Mascara dentes(p.largura(), p.altura());
            // Five teeth per jaw on a curve, the second and fourth the longest at 0.648 tam. In
            // the closed frame, with tam 20, their tips pass the middle line by about 5 pixels.
            for (int k = -2; k <= 2; ++k) {
                const double comprimento = tam * (std::abs(k) == 1 ? 0.72 : 0.45) * (1 - 0.1 * std::abs(k));
                const double x = k * tam * 0.34, y = q * (vao + tam * (0.5 - 0.07 * k * k));
                dentes |= p.figura(
                    {{x - tam * 0.17, y}, {x + tam * 0.17, y}, {x + tam * 0.03, y - q * comprimento}});
            }
            p.pintar(dentes, SAND, 4);
            p.pintar(dentes - dentes.movida(1, 0), SNOW, 5);
            p.pintar(dentes - dentes.movida(-1, 0), SAND, 2);
            // Painted after the teeth, so the gum covers their roots and follows the same curve.
            const Mascara gengiva = p.area([&](double x, double y) {
                const double u = x / tam;
                return std::abs(u) < 0.92 && std::abs(y - q * (vao + tam * (0.62 - 0.28 * u * u))) < 2.2;
            });
            p.tingir(gengiva, c[2]);
            p.tingir(gengiva - gengiva.movida(0, 1), c[4]);
        }
        if (i == n - 1) {  // the last frame is only a pale after-image
            // The mask is kept before the canvas is cleared. Removing pixels whose four neighbours
            // are also set leaves a line one pixel wide.
            const Mascara f = p.pintada();
            p.limpar();
            p.tingir(f - (f.movida(1, 0) & f.movida(-1, 0) & f.movida(0, 1) & f.movida(0, -1)), c[3]);
        } else {
            p.contornar();
        }
        // With six frames this is where the table is lowest and the jaws overlap. The rays come
        // after the outline, so they get none.
        if (i == 3) {
            for (int k = 0; k < 6; ++k) {
                const double a = k / 6. * TAU;
                p.rastro({std::cos(a) * 9, std::sin(a) * 6},
                         {std::cos(a) * tam * 1.1, std::sin(a) * tam * 0.9}, 1.2, 0.4);
            }
            p.queimar(c);
        }
    }
    return s;
}

}  // namespace icones
