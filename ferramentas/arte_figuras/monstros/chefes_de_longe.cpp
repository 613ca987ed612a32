// The lords that one meets last.
#include <cmath>

#include "ferramentas/arte_figuras/monstros/familias.h"
#include "ferramentas/arte_figuras/monstros/tracos_de_chefe.h"

namespace {

// y is the brim and heights grow downward, so y - 12 is the tip. The pairs given to tira read as
// half-width and height: a first pair with 0 makes a point, and the second call lays a wider band
// across the foot of that triangle.
void chapeu_de_papel(Solido& m, double x, double y) {
    tira(m, x, {0, y - 12}, {8, y}, "snow", {.tom = 5});
    tira(m, x, {8, y - 3}, {10, y + 1}, "snow", {.tom = 4});
}

// What held her together was the wind.
void folhas_soltas(Solido& m, double t) {
    // Pages drop out as t grows: nine at t = 0, five at t = 1. ventania also passes t slightly
    // below 0, and then the loop runs ten times.
    for (int i = 0; i < 9 - t * 4; ++i) {
        // Odd pages go right, even ones left, and the spread grows from 0.7 to 1.3 of the base
        // distance. Page 4 goes from about 12 to about 23 away from the middle, before the sine
        // adds its sway of up to 5.
        const double x = (i % 2 ? 1 : -1) * (4 + i * 3.4) * (0.7 + t * 0.6) + std::sin(i + t * 4) * 5;
        // min is the floor. At t = 1 the fall alone would put page 4 at 8, below ground, so it
        // stops at -2. The i % 3 gives three resting heights, or the landed pages would form one
        // flat line.
        const double y = std::min(-1.0 - i % 3, -58 + i * 5 + t * (54 - i * 2));
        // The flutter dies down from 4.8 to 0.8 as t goes from 0 to 1, so pages land almost flat.
        const double vira = std::sin(i * 2 + t * 5) * 4 * (1.2 - t);
        m.placa({{x - 8, y + vira * 0.5},
                 {x + 6.4, y + vira},
                 {x + 8, y - 7 + vira * 0.4},
                 {x - 6.4, y - 7 - vira}},
                "snow", {.tom = 3 + i % 2});
        m.estampa("1111.111\n........\n111.11..\n........\n11111.1.", x, y - 3, {"snow"});
    }
    // Squaring t makes the hat start slowly and then drop: -58 at first, -45 halfway, -6 at the
    // end.
    chapeu_de_papel(m, 0, -58 + t * t * 52);
}

void morcego(Solido& m, double x, double y, bool asas_acima) {
    // Both poses are 17 columns by 7 rows. Keep them the same size, or the bat will jump when its
    // wings change.
    m.estampa(asas_acima ? "3...............3\n"
                           "33....2...2....33\n"
                           ".433..22222..334.\n"
                           "..43332e2e23334..\n"
                           "...443322233344..\n"
                           "......22222......\n"
                           ".......2.2......."
                         : "......2...2......\n"
                           "......22222......\n"
                           "..44332e2e23344..\n"
                           ".433333222333334.\n"
                           "433...22222...334\n"
                           "43.....222.....34\n"
                           "4.......2.......4",
              x, y, {"violet-1", "gold"}, true);
}

constexpr const char* LOSANGO =
    "....44....\n"
    "...4444...\n"
    "..444444..\n"
    ".44433444.\n"
    "4443333444\n"
    ".44433444.\n"
    "..444444..\n"
    "...4444...\n"
    "....44....";

// acima and abaixo are distances from the grip, toward the blade and toward the butt. larga is
// half the blade's width and sets its length as well: with acima 43 and larga 4.6 the point lies
// 43 + 16.1 = 59.1 from the hand.
void lanca(Solido& m, const Punho& p, double acima, double abaixo, double larga = 4.6) {
    m.membro(p.ponta(-abaixo), p.ponta(acima), 1.6, 1.6, "wood");
    m.placa(
        {p.ao_lado(acima, larga), p.ponta(acima + larga * 3.5), p.ao_lado(acima, -larga), p.ponta(acima - 3)},
        "ink+2", {.tom = 5});
    m.membro(p.ao_lado(acima - 3, 3), p.ao_lado(acima - 3, -3), 1.2, 1.2, "gold");
}

void elmo(Solido& m, double x, double y) {
    m.placa({{x - 11.4, y}, {x - 10.4, y - 9}, {x, y - 13}, {x + 10.4, y - 9}, {x + 11.4, y}}, "ink+2");
    tira(m, x, {12, y - 2.4}, {12, y}, "gold", {.tom = 3});
    // Other figures here test costas() inside a frente() branch, so read frente() as the upright,
    // face-on layout, which the back view shares. In profile the figures look toward -x, hence a
    // crest that trails to +x.
    if (m.frente())
        m.placa({{x - 2.6, y - 3}, {x - 3.4, y - 20}, {x, y - 24}, {x + 3.4, y - 20}, {x + 2.6, y - 3}},
                "rose");
    else
        m.placa({{x - 8, y - 11}, {x - 6, y - 20}, {x + 8, y - 20}, {x + 15, y - 8}, {x + 6, y - 12}},
                "rose");
}

// What he is made of falls into a heap: 1 is the end.
void monte_de_pedras(Solido& m, double t) {
    // de is the stone's place in the standing body, ate its place in the heap. Array order is also
    // drawing order.
    struct Pedra {
        Vetor de, ate;
        double raio;
    };
    static constexpr Pedra pedras[] = {
        {{-8, -6}, {-10, -6}, 8},   {{8, -6}, {9, -6}, 8},      {{-20, -34}, {-25, -5}, 7},
        {{20, -34}, {24, -5}, 7.6}, {{22, -19}, {37, -4}, 5.6}, {{0, -18}, {-1, -14}, 10},
        {{-9, -32}, {-16, -15}, 8}, {{9, -31}, {14, -15}, 8.4}, {{0, -47}, {1, -25}, 9}};
    // x moves evenly but y goes with t squared, so stones slide out first and then fall. The third
    // one, halfway, is at x -22.5 but has only come down from -34 to -26.75.
    for (const auto& [de, ate, raio] : pedras)
        m.ovo(de.x + (ate.x - de.x) * t, de.y + (ate.y - de.y) * t * t, raio, raio * 0.9, "stone",
              {.n = 3.2});
    // The tabard sinks from -32 to -14, and its lozenge hangs 7 below that same value so the two
    // fall as one.
    const double pano = -32 + t * t * 18;
    m.placa({{-8, pano}, {6, pano - 1}, {8, pano + 13}, {1, pano + 17}, {-7, pano + 12}}, "sea");
    m.estampa(LOSANGO, 0, pano + 7, {"gold"});
    // The three seals start 5 apart and end 14 apart, at -20, -6 and 8, while dropping from -42 to
    // -2.
    for (int i = -1; i <= 1; ++i) m.ovo(-6 + i * (5 + t * 9), -42 + t * t * 40, 2.2, 2.2, "rose", {.n = 3});
    // Same grip and lengths as the spear sentinela draws while he begins to die, so it does not
    // jump when the heap takes over. It then leans by up to 8 degrees.
    lanca(m, {{-31, -18}, -90 - t * 8}, 38, 18);
    // The helmet comes down to -30, where it sits on the last stone: that one ends centred at -25
    // with its top near -33.
    elmo(m, t * 2, -50 + t * t * 20);
}

}  // namespace

// A loose page of the Case, and all that it tore along.
void ventania(Solido& m) {
    m.tamanho(MAIOR);
    const Ato a = m.ato();
    // Past 0.3 the body is gone and the pages replace it. t is 0 at morte 0.4 and 1 at morte 1;
    // between 0.3 and 0.4 it is a little negative.
    if (a.morte > 0.3) return folhas_soltas(m, (a.morte - 0.4) / 0.6);
    const bool frente = m.frente();
    const double x = frente ? 0 : -3, gira = a.fase * VOLTA, v = std::sin(gira) * 2;
    // A fan of folded paper: shut before the blow, then as wide as it goes.
    const double abre = a.entre(62 + v * 2, 9, 118), raio = a.entre(38, 50, 50);
    // Face-on the fan stays centred straight up; in profile the blow swings it over to -140, the
    // side she looks toward.
    const double centro = frente ? -90 : a.entre(-70, -62, -140);
    // Twelve panels of abre / 6 run from centro - abre to centro + abre. Changing the count means
    // changing both sixes.
    for (int i = 0; i < 12; ++i) {
        const double de = centro + abre * (i / 6.0 - 1), ate = de + abre / 6;
        // Radii swap between r and s from panel to panel, so neighbours meet at the same point. At
        // rest the rim zigzags 38, 34, 38 without a gap.
        const double r = raio - (i % 2 ? 4 : 0), s = raio - (i % 2 ? 0 : 4);
        const auto em = [](double rumo, double longe) { return adiante({0, -32}, rumo, longe); };
        m.placa({{0, -32}, em(de, r), em(ate, s)}, "snow", {.tom = 2 + i % 2});
        m.placa({em(de, r * 0.82), em(de, r * 0.92), em(ate, s * 0.92), em(ate, s * 0.82)}, "violet",
                {.tom = 3 + i % 2});
    }
    // The whirl that she stands on.
    for (int i = 0; i < 10; ++i) {
        // Drawn from the floor up: the base width goes from 4 to 16.6 while py climbs from -2 to
        // -29, which makes a funnel. The cosine carries the strips round with a.fase.
        const double largo = (4 + i * 1.4) * a.entre(1, 0.6, 1.1),
                     px = std::cos(i * 1.9 + gira) * largo * 0.5, py = -2 - i * 3;
        m.placa({{px - largo * 0.8, py + 2},
                 {px + largo * 0.7, py + 3.4},
                 {px + largo * 0.9, py - 3},
                 {px - largo * 0.6, py - 4.4}},
                "snow", {.tom = 3 + i % 2});
        m.estampa("1111.11111\n..........\n111.1111.1", px, py - 0.6, {"snow"});
    }
    if (a.recuo > 0.5) {  // her sleeves are folded up too
        m.placas({{4, -32}, {14, -42}, {4, -70}, {1, -66}, {8, -46}}, "snow", {.tom = 4});
    } else {
        // A blow or a hurt pushes the outer sleeve points down; the points near the body take no
        // manga, so the sleeve stays attached.
        const double manga = a.golpe * 6 + a.dor * 5;
        m.placas({{4, -35}, {24, -40 + manga}, {29, -30 + manga}, {22, -23}, {9, -27}}, "snow", {.tom = 4});
        m.placas({{5, -34}, {22, -37 + manga}, {14, -32}}, "sea", {.tom = 4, .sombra = false});
    }
    m.ovo(x, -45, 9.6, 9.8, "snow", {.tom = 4});
    m.placa({{x - 11, -40},
             {x - 12, -51},
             {x - 4, -58},
             {x + 8, -57},
             {x + 22, -62 - v},
             {x + 16, -54},
             {x + 26, -51 + v},
             {x + 12, -48},
             {x + 11, -40},
             {x + 6, -50},
             {x - 4, -51}},
            "ink");
    if (m.costas()) m.ovo(0, -46, 10.4, 9.4, "ink");
    olhos(m, 4.4, -6, -44, 3.4, "snow", "violet-1");
    boca(m, frente ? 0 : -6, -38, a.entre(2.6, 3.4, 4), a.entre(1.4, 3, 3.6));
    chapeu_de_papel(m, x, -56);
    // The arc shares the fan's pivot at (0, -32) and runs at 57, just outside the open fan's 50.
    if (a.golpe > 0.8)
        m.rastro(0, -32, 57, frente ? -215 : -20, frente ? 35 : -240, a.golpe < 1 ? 3 : 6, "sea");
}

// Two hundred years with the file under his arm.
void nevasca(Solido& m) {
    m.tamanho(MAIOR);
    const Ato a = m.ato();
    const bool frente = m.frente();
    const double x = frente ? 0 : -2, queixo = a.entre(0, 3, 2);
    // One lambda, two possible moments: before the body when the hammer passes behind the head,
    // otherwise near the end. The two calls test opposite conditions, so he does not get two
    // hammers.
    const auto martelo = [&] {
        const Punho p = brandir(m, {{frente ? -27.0 : -26.0, -19}, -90});
        m.membro({frente ? -12.0 : 0.0, -34}, p.mao, 4.2, 5.6, "sea-1");
        // The shaft ends at 24, inside the head that spans 20 to 32, so no gap shows between them.
        m.membro(p.ponta(a.entre(-15, -5, -5)), p.ponta(24), 1.5, 1.5, "wood");
        p.bloco(m, 20, 32, 11, "sea", 5);
        p.bloco(m, 22, 24, 11, "snow", 5);
        p.bloco(m, 28, 30, 11, "snow", 5);
        m.ovo(p.mao.x, p.mao.y, 3.4, 3.2, "snow", {.tom = 4});
    };
    const auto processo = [&](double px, double y) {
        tira(m, px, {8, y - 10}, {8, y}, "sand", {.tom = 4});
        tira(m, px, {8, y - 6}, {8, y - 4}, "rose", {.tom = 3});
    };
    if (atras_da_cabeca(m)) martelo();
    for (double k : lados(m, 1))
        for (int i : {3, 0, 2, 1})
            cristal(m, {k * (5 + i * 2), -34.0 + i * 2}, -90 + k * (16 + i * 17), 30 - i % 2 * 6, 4.4, "sea");
    manto(m, -38, 17, 20, "sea-1");
    tira(m, x, {3, -38}, {4, -3}, "snow");
    for (int i = -4; i <= 4; ++i) tira(m, i * 4, {2, -4}, {0, 0.6}, "snow", {.tom = 4});
    m.placas({{1, -36}, {16, -43}, {14, -30}}, "snow", {.tom = 4});
    // queixo lowers beard and icicles together when the jaw opens, by 3 in the wind-up and 2 in
    // the blow.
    if (!m.costas()) {  // icicles for a beard
        m.ovo(x * 2, -40.4 + queixo, 5.6, 3.6, "snow", {.n = 3, .tom = 4, .sombra = false});
        for (double k : {-3.0, 3.0}) tira(m, x + k, {2, -38 + queixo}, {0, -29 + queixo}, "sea", {.tom = 5});
    }
    m.ovo(x, -47, 9, 8.8, "snow", {.tom = 4});
    m.estampa("K33K33K33K\nK33K33K33K\nK33K33K33K", x * 2.2, -40, {"snow"});
    // A judge's wig.
    m.ovo(x, -52, 11.6, 7.4, "snow", {.tom = 4, .so_acima = -50});
    olhos(m, 4, -6, -46.6, 3.2, "ink", "sea");
    if (m.costas()) m.ovo(0, -48, 10.4, 9.4, "snow", {.tom = 4});
    // Five curls a side, 4.4 apart, from -49 down to -31.4, drifting outward by 0.5 each.
    for (double k : lados(m, 0.8))
        for (int c = 0; c < 5; ++c)
            m.ovo(x + k * (10.6 + c * 0.5), -49 + c * 4.4, 3.4, 2.7, "snow", {.tom = 4});
    if (frente) {
        m.membro({12, -34}, {19, -24}, 4.2, 5.6, "sea-1");
        // The file leaves his arm as soon as he starts to die; it returns on the floor near the
        // end of this function.
        if (a.morte == 0) processo(20, -14);
        m.ovo(19, -17, 3.4, 3.2, "snow", {.tom = 4});
    }
    golpe_de_cima(m);
    if (!atras_da_cabeca(m) && a.morte == 0) martelo();
    if (a.golpe > 0.3 && !m.costas())  // ice breaks out of the floor
        for (int i : {-3, 3, -1, 1, -2, 2, 0})
            cristal(m, {(frente ? -17 : -34) + i * 4.0, (frente ? 17.0 : 4.0) - std::abs(i)}, -90 + i * 12,
                    (i % 2 ? 15 : 27 - std::abs(i) * 2) * a.golpe, 3.4, "sea");
    // He cracks, then he bursts.
    for (int i = 0; i < 5 && a.morte > 0; ++i) {
        Vetor p = adiante({0, -30}, i * 72, 3);
        // Five cracks, 72 degrees apart, each bending -25, +35, -25 from its own heading. p = q
        // starts a segment where the last one ended.
        for (double desvio : {-25.0, 35.0, -25.0}) {
            const Vetor q = adiante(p, i * 72 + desvio, frente ? 9 : 6);
            m.membro(p, q, 0.5, 0.5, "snow", {.tom = 5, .sombra = false});
            p = q;
        }
    }
    // Up to morte 0.2 he only cracks; cai then runs from 0 to 1. At morte 0.6 it is 0.5.
    const double cai = std::max(0.0, a.morte - 0.2) / 0.8;
    if (cai > 0) m.ruir(a.morte, 27, 1.6);
    // File and crown are drawn after ruir, so they are not part of the body it is applied to. The
    // file appears past morte 0.52, and the crown falls from -58 to -8.
    if (cai > 0.4) processo(19, 0);
    coroa(m, x - cai * 4, -58 + cai * cai * 50, 7.4, "sea", "snow");
}

// Interest upon interest.
void usura(Solido& m) {
    m.tamanho(MAIOR);
    const Ato a = m.ato();
    const bool frente = m.frente();
    const double x = frente ? 0 : -2;
    const auto morcegos = [&](int quantos, double longe, double y) {
        for (int i = 0; i < quantos; ++i) {
            // Steps of 137.5 degrees keep bats from lining up in spokes, and each is a quarter of
            // longe farther out than the one before. The last of nine is at three times longe.
            const Vetor p = adiante({}, i * 137.5 + a.morte * 57, longe + i * longe * 0.25);
            // Neighbours hold opposite wing poses, and passing morte 0.7 flips them all.
            morcego(m, p.x, y + p.y * 0.7, (i + (a.morte > 0.7)) % 2);
        }
    };
    // Nine bats until 0.7, then six, and two at the very end, while the swarm widens and rises.
    // The hat drops from -14 to -3 at that same 0.7.
    if (a.morte > 0.5) {  // a hat, and what he never spent
        morcegos(a.morte < 0.7 ? 9 : a.morte < 1 ? 6 : 2, 18 * a.morte, -36 - a.morte * 24);
        m.ovo(12, -4, 8, 4.6, "wood");
        for (int i = 0; i < 8; ++i) m.ovo(-18 + i * 4.4, -1 - i % 3 * 1.4, 2, 1.6, "gold", {.tom = 4});
        cartola(m, -4, a.morte < 0.7 ? -14 : -3, 17, "gold");
        return;
    }
    // The cape opens like wings.
    const double abre = a.entre(1 + std::sin(a.fase * VOLTA) * 0.03, 1.55, 0.75) - a.dor * 0.2,
                 sobe = a.entre(0, 9, -12);
    // Upper points take the whole of sobe, the one at -41 half, the lower ones none, so the hem
    // stays put while the top moves.
    std::vector<Vetor> capa = {{3, -38},
                               {17 * abre, -58 - sobe},
                               {24 * abre, -55 - sobe},
                               {32 * abre, -50 - sobe},
                               {27 * abre, -41 - sobe * 0.5},
                               {32 * abre, -31},
                               {24 * abre, -30},
                               {25 * abre, -17},
                               {16 * abre, -20},
                               {10, -12}};
    if (frente) {
        // These are zero-based indices into capa, so adding or reordering points there means
        // choosing them again.
        asas(m, capa, {1, 3, 5, 7}, "violet-1");
    } else {
        for (Vetor& p : capa) p.x = p.x * 0.85 + 2;
        m.placa(capa, "violet-1");
    }
    manto(m, -38, 15, 17, "gold-1");
    for (double k : {-1.0, 1.0}) {
        m.perna(k > 0, {k * 4, -14}, {k * 4.4, -2}, 3.2, 2.8, "ink");
        // The shoe adds the same passo as its leg's side, so it moves with the step; in profile it
        // also sits 1 forward.
        m.ovo(k * 4.8 + m.passo(k > 0).x - (m.perfil() ? 1 : 0), -1.4 + m.passo(k > 0).y, 4.2, 2, "ink-1");
    }
    m.ovo(0, -26, frente ? 10.6 : 8, 13, "ink", {.n = 2.6});
    tira(m, x, {3, -38}, {2, -18}, "snow");
    if (frente) {
        m.placas({{0, -36}, {5, -38.4}, {5, -33.6}}, "rose", {.tom = 3, .sombra = false});
        // The sine makes the chain sag: its links go from -22 to about -19.6 in the middle and
        // back.
        for (int i = 0; i < 5; ++i)
            m.face(3 + i * 1.8, -22 + std::sin(i * 0.8) * 2.4, 0.8, 0.8, "gold", {.tom = 4});
    }
    m.placas({{2, -36}, {16, -52}, {14, -32}}, "gold");
    m.ovo(x, -47, 9.4, 9.8, "violet+1", {.tom = 4});
    if (m.costas()) m.ovo(0, -48, 10, 9.4, "ink");
    m.placas({{9, -50}, {15, -55}, {10, -44}}, "violet+1", {.tom = 4});
    olhos(m, 4.2, -6, -48, 2.9, "snow", "gold");
    const double queixo = a.entre(1.4, 4, 3.2), fx = frente ? 0 : -6;
    boca(m, fx, -41.6 + queixo * 0.5, frente ? 5.6 : 4, queixo);
    // At rest queixo is 1.4, so the tongue shows only once the mouth is well open.
    if (queixo > 2) m.face(fx, -39.6 + queixo * 0.6, 2.6, 1.2, "rose", {.sombra = false});
    for (double k : {-2.6, 2.6})
        tira(m, fx + k, {1.2, -42.4}, {0, -37.4}, "snow", {.tom = 5, .sombra = false});
    cartola(m, x, -54 - a.dor * 3, 19, "gold");
    for (double k : lados(m, -0.6)) {
        const Vetor mao =
            a.entre(Vetor{k * 18, -22}, {frente ? k * 24 : -25, -54}, {frente ? k * 9 : -21, -16});
        m.membro({k * 11, -35}, mao, 3.2, 2.8, "ink");
        m.ovo(mao.x, mao.y, 3, 2.8, "violet+1", {.tom = 4});
        // Claws need a wind-up or a blow: they point up in the first, down in the second. The
        // money bag below uses the opposite test, so the two are not drawn together.
        for (double garra : {-3.4, 0.0, 3.4})
            if (a.recuo + a.golpe > 0)
                m.membro(mao, {mao.x + garra, mao.y + a.entre(0, -6, 6)}, 0.8, 0.5, "snow", {.tom = 5});
    }
    if (a.recuo + a.golpe == 0) {  // a bag that is never full
        const double saco = frente ? 19 : -12;
        m.ovo(saco, -14, 6.6, 7, "wood");
        m.ovo(saco, -20.6, 3, 1.6, "gold");
        m.estampa("..33..\n.3443.\n344443\n344443\n.3443.\n..33..", saco, -13.4, {"gold"});
    }
    for (int i = 0; i < 3 && a.golpe > 0.8; ++i)
        m.rastro((frente ? 14 : 3) - i * 9, -34 + i * 3, 40, 235, frente ? 110 : 140, a.golpe < 1 ? 2.4 : 5,
                 "rose-1");
    // From 0.3 to 0.5 he darkens while nine bats gather. They are drawn after the tint, and the
    // first branch of this function goes on with nine.
    if (a.morte > 0.3) {
        m.tingir("violet-2");
        morcegos(9, 15, -34);
    }
}

// What was left when the light went out.
void morvath(Solido& m) {
    m.tamanho(MAIOR);
    const Ato a = m.ato();
    const bool frente = m.frente();
    const double x = frente ? 0 : -4, onda = std::sin(a.fase * VOLTA) * 1.4;
    // Three lights for each side. In profile the large one stays at -10 whichever side is drawn,
    // because there he looks toward -x.
    const auto seis_olhos = [&](double raio) {
        for (double k : lados(m, -1)) {
            m.brilho(frente ? k * 6 : -10, -49, raio, "gold");
            m.brilho(k * 11, -44, raio * 0.5, "ember");
            m.brilho(k * 9.4, -55, raio * 0.45, "ember");
        }
    };
    if (a.morte > 0.5) {  // only the eyes stay; then the light that he swallowed is free
        // A dark pool with the eyes until 0.7, smaller eyes alone until 1, then a single gold
        // spark at the floor.
        if (a.morte < 0.7) {
            m.ovo(0, -6, 30, 12, "ink", {.tom = 1});
            poca(m, 40, "ink-3");
        }
        if (a.morte < 1) return seis_olhos(a.morte < 0.7 ? 3 : 2.4);
        return m.brilho(0, -3, 1.6, "gold");
    }
    for (int i = -4; i <= 4; ++i) {
        // Neighbouring tendrils sway in opposite directions. Both segments share the joint at i *
        // 7 + dx, and the tip moves twice as far as the joint.
        const double dx = i % 2 ? onda : -onda;
        m.membro({i * 3.6, -16}, {i * 7 + dx, -5}, 5, 3.4, "ink", {.tom = 2});
        m.membro({i * 7 + dx, -5}, {i * 8.6 + dx * 2, -0.6}, 3.2, 1.2, "ink", {.tom = 2});
    }
    // asa raises the wings and fades down the edge, by 1, 0.7, 0.5, 0.3 and then nothing, so they
    // bend from a steady lower edge.
    const double asa = a.entre(onda, 9, -9);
    if (frente)
        asas(m,
             {{6, -36},
              {21, -58 - asa},
              {36, -66 - asa},
              {35, -54 - asa * 0.7},
              {43, -50 - asa * 0.5},
              {37, -41 - asa * 0.3},
              {42, -32},
              {32, -31},
              {32, -20},
              {20, -24},
              {10, -22}},
             {2, 4, 6, 8}, "violet-2");
    else
        m.placa({{4, -36}, {16, -62 - asa}, {34, -58 - asa}, {26, -46}, {34, -36}, {20, -28}}, "violet-2");
    m.ovo(0, -27, frente ? 19.6 : 16, 20.6, "ink", {.n = 2.4});
    m.ovo(x, -47, 13, 12, "ink", {.sombra = false});
    m.placas({{6, -55}, {15, -60}, {17, -74}, {23, -60}, {13, -49}}, "violet", {.tom = 2});
    if (a.dor > 0)
        olhos(m, 6, -10, -49, 3, "ink", "gold", "gold");
    else
        seis_olhos(a.entre(2.8, 3.8, 3.4));
    // What he swallowed shows when he opens his mouth.
    const double fx = frente ? 0 : -8, largura = (frente ? 14 : 8) + a.entre(0, 2, 1),
                 altura = a.entre(9 + onda * 0.4, 16, 13) - a.dor * 5;
    boca(m, fx, -27, largura, altura);
    if (a.recuo > 0)
        m.face(fx, -25, largura * 0.74, altura * 0.72, "ember", {.tom = 2, .sombra = false, .brilho = false});
    m.brilho(fx, -24, a.entre(4, 9, 6) - a.dor * 2, a.recuo > 0 ? "gold" : "ember");
    const int dentes = frente ? 8 : 5;
    for (int i = 0; i < dentes; ++i) {
        // The 0.5 centres each tooth in its slot and makes the division a real one. With eight
        // teeth and largura 14 a slot is 2.8 wide and the first tooth stands at -9.8. Lengths
        // alternate 5 and 7.
        const double dx = largura * 1.6 * ((i + 0.5) / dentes - 0.5), longo = 5 + i % 2 * 2;
        for (double k : {-1.0, 1.0}) {
            // beira follows the curve of the lips, so outer teeth start closer to the middle. For
            // that first tooth, with altura 9, it is about 6.8 instead of 9; k chooses the upper
            // or lower row.
            const double beira = altura - altura * std::abs(dx) / largura * 0.35;
            tira(m, fx + dx, {largura * 0.7 / dentes, -27 + k * beira}, {0, -27 + k * (beira - longo)},
                 "snow", {.tom = 5, .sombra = false});
        }
    }
    for (double k : lados(m, -1)) {
        const Vetor mao = frente ? a.entre(Vetor{k * 26, -16}, {k * 33, -50}, {k * 12, -5})
                                 : a.entre(Vetor{4, -13}, {17, -52}, {-25, -10});
        m.membro({frente ? k * 17 : 6, -33}, mao, 4.8, 3.4, "ink");
        for (double garra : {-3.6, 0.0, 3.6})
            tira(m, mao.x + garra, {1.2, mao.y}, {0, mao.y + a.entre(6, -6, 7)}, "snow", {.tom = 5});
        m.ovo(mao.x, mao.y, 4.4, 3.8, "ink");
        if (a.golpe > 0.8)
            m.rastro(k * 8, -34, 46, 90 - k * 150, 90 - k * (frente ? 2 : 50), a.golpe < 1 ? 5 : 10,
                     "violet");
    }
    // The eyes are drawn again after the tint so that they stay bright, at the size 3 they keep
    // when the body is gone.
    if (a.morte > 0.3) {
        m.tingir("ink-2");
        seis_olhos(3);
    }
}

// Swore not to tell.
void sentinela(Solido& m) {
    m.tamanho(MAIOR);
    const Ato a = m.ato();
    const bool frente = m.frente();
    const double x = frente ? 0 : -3;
    // t is already 0.125 when the heap takes over, so the stones have begun to move in its first
    // drawing.
    if (a.morte > 0.3) return monte_de_pedras(m, (a.morte - 0.2) / 0.8);
    for (double k : {-1.0, 1.0}) {
        const Vetor p = m.passo(k > 0);
        m.ovo(k * 8 + p.x, -6 + p.y, 6.4, 7, "stone", {.n = 4});
        m.ovo(k * 8.4 + p.x - (m.perfil() ? 1 : 0), -2 + p.y, 7.2, 2.8, "stone", {.n = 4});
    }
    m.ovo(0, -26, frente ? 18.6 : 14, 16, "stone", {.n = 3.4});
    m.placa({{x - 9, -37}, {x + 9, -37}, {x + 7, -12}, {x, -6}, {x - 7, -12}}, "sea",
            {.tom = 3, .sombra = false});
    tira(m, x, {7, -15}, {7, -13}, "gold");
    m.estampa(LOSANGO, x, -26, {"gold"});
    m.ovo(x, -47, 10.4, 9.4, "stone", {.n = 3.6, .tom = 4});
    olhos(m, 4.8, -7, -47, 2.8, "ink-3", "teal+1");
    // Three seals on the mouth; they hold.
    tira(m, frente ? 0 : -6, {frente ? 10.0 : 7.0, -43}, {frente ? 10.0 : 7.0, -38.6}, "sand");
    for (double k : {-5.8, 0.0, 5.8}) {
        m.face(frente ? k : k - 7, -40.8, 2.6, 2.6, "rose");
        m.face(frente ? k : k - 7, -40.8, 1, 1, "rose", {.tom = 1, .sombra = false});
    }
    elmo(m, x, -50);
    for (double k : lados(m, 0)) {
        m.ovo(k * 20.4, -34, 7.6, 7.8, "stone", {.n = 3});
        m.ovo(k * 20.4, -40, 5.4, 2.2, "moss", {.sombra = false});
        // Just the arm at +x is drawn here. The other depends on the spear's grip and comes at the
        // end.
        if (k > 0) m.ovo(22.4, -19, 6.6, 7.4, "stone", {.n = 3.2});
    }
    // Until the heap takes over he stands with the spear upright and his spear arm is not drawn;
    // the grip matches monte_de_pedras.
    if (a.morte > 0) return lanca(m, {{-31, -18}, -90}, 38, 18);
    // Drawn back, then thrust: to the side, away from us, or at us. There the spear turns at once.
    Punho p = {a.entre(Vetor{-21, -20}, {12, -33}, {-17, -29}), a.entre(-90, -186, -186)};
    double acima = a.entre(43, 22, 20), abaixo = a.entre(18, 26, 26), larga = 4.6;
    // The back view must be tested first, since it can also satisfy frente and would take a pose
    // meant for the front.
    if (m.costas()) {
        p = {a.entre(Vetor{-24, -19}, {-24, -13}, {-20, -38}), -90};
        acima = 36, abaixo = 22;
    } else if (frente && a.recuo > 0.8) {
        // Seen from the front the spear comes at the viewer: a short shaft and a wide blade, 5.6
        // and then 7 instead of 4.6, stand in for depth.
        p = {{-23, -46}, -250}, acima = 15, abaixo = 34, larga = 5.6;
    } else if (frente && a.golpe > 0.3) {
        p = {{-15, -25}, -266}, acima = 16, abaixo = 26, larga = 7;
    } else if (frente) {
        p = {{-24, -19 - a.recuo * 12}, -90};
        acima = 43, abaixo = 18;
    }
    // -20 and -15 are the x of the grip in the back and front blows; change them together.
    if (frente)
        estocada(m, m.costas() ? -20 : -15);
    else if (a.golpe > 0.8)
        for (double k : {-1.0, 1.0})
            m.rastro(-30, -28 + k * 70, 62, k * -50, k * -112, a.golpe < 1 ? 2.4 : 5);
    lanca(m, p, acima, abaixo, larga);
    // The elbow is the midpoint between hand and shoulder, the shoulder being (-20, -33) face-on
    // and (0, -33) in profile. For a grip at (-24, -19) it falls at (-22, -26). The hand comes
    // last, to close over the shaft.
    m.ovo((p.mao.x + (frente ? -20 : 0)) / 2, (p.mao.y - 33) / 2, 6, 6.4, "stone", {.n = 3});
    m.ovo(p.mao.x, p.mao.y, 6, 5.6, "stone", {.n = 3});
}
