// The lords that one meets first, and what they call.
#include <cmath>

#include "ferramentas/arte_figuras/monstros/familias.h"
#include "ferramentas/arte_figuras/monstros/tracos_de_chefe.h"

namespace {

// Its river runs out, and the wheel stands empty, breaks, and ends as spokes on a puddle.
void roda_vazia(Solido& m, double morte) {
    // The caller comes here once morte passes 0.3, which makes three stages: standing up to 0.5,
    // sunken up to 0.7, then loose spokes. cai is a switch and not a slide: the hub drops from -29
    // to -19 while the wheel's half-height shrinks from 25 to 18, so its foot stays near the
    // ground, at -4 and then -1.
    const double cai = morte > 0.5 ? 1 : 0, meio = -29 + cai * 10, rx = m.frente() ? 26 : 11;
    poca(m, 32 + cai * 4);
    if (morte > 0.7) {
        // Seven steps of 52 degrees make 364, so the spokes fan around the whole circle with a
        // slight unevenness. Spreading x by 25 but y by only 6 lays them flat on the ground.
        for (int i = 0; i < 7; ++i) {
            const Vetor p = adiante({}, 17 + i * 52, 1);
            m.membro({p.x * 5, -4 + p.y * 2}, {p.x * 25, -4 + p.y * 6}, 1.7, 2.2, "wood");
        }
        m.ovo(0, -5, 6, 4.4, "wood", {.tom = 2});
        m.ovo(0, -6, 2.6, 2, "ink+2");
        // One board still leans upright until morte reaches 1, so the last pose is lower than the
        // one before it.
        if (morte < 1) m.placa({{14, -3}, {22, -24}, {28, -22}, {22, -2}}, "wood");
        return;
    }
    // Gives a point on the rim for spoke i, 30 degrees apart. longe counts in wheel radii: 1 is
    // the rim itself and 1.18 the outer end of a paddle. Once the wheel has dropped, everything is
    // also turned by 17 degrees.
    const auto aro = [&](int i, double longe) {
        const Vetor p = adiante({}, i * 30 + 11 + cai * 17, longe);
        return Vetor{p.x * rx, meio + p.y * (25 - cai * 7)};
    };
    for (int i = 0; i < 12; ++i) {
        // Drops i = 2, 6 and 10 once the wheel has sunk. All three are even, so each gap loses its
        // spoke along with its paddle and rim piece, and three of the six spokes remain.
        if (cai > 0 && i % 4 == 2) continue;
        if (i % 2 == 0) m.membro({0, meio}, aro(i, 1), 1.7, 1.7, "wood", {.tom = 2});
        m.membro(aro(i, 1), aro(i, 1.18), 2, 2.8, "wood", {.tom = 2});
        // At i = 11 this asks for point 12, a full turn past point 0, so the ring closes without
        // any wrapping of the index.
        m.membro(aro(i, 1), aro(i + 1, 1), 3.2, 3.2, "wood");
    }
    m.ovo(0, meio, 5, 5, "wood", {.tom = 2});
    m.ovo(0, meio, 2.4, 2.4, "ink+2");
    // The water comes after the wheel so that it covers the foot of the rim.
    m.ovo(0, 0, 30 + cai * 4, 3.4, "sea", {.tom = 5});
    for (double k : {-1.0, 1.0}) m.membro({k * 18, -1}, {k * 29, -5 - cai * 3}, 2, 2.4, "wood");
}

// All that was in its cheeks.
void jorro(Solido& m, double meio, double forca) {
    // Only the far end of the jet grows with forca; the end at the mouth stays fixed. From the
    // front it spreads toward the viewer, up to 17 to each side; from the side it shoots left, as
    // far as -54 at full force.
    if (m.frente())
        m.placa({{-7, meio + 8},
                 {7, meio + 8},
                 {17 * forca, 6},
                 {12 * forca, 13},
                 {0, 10},
                 {-11 * forca, 14},
                 {-17 * forca, 6}},
                "sea", {.tom = 5, .sombra = false});
    else
        m.placa({{-4, meio + 2},
                 {-4, meio + 13},
                 {-48 * forca, meio + 26},
                 {-42 * forca, meio + 15},
                 {-54 * forca, meio + 9},
                 {-44 * forca, meio + 3}},
                "sea", {.tom = 5, .sombra = false});
    for (double k : {-0.5, 0.0, 0.5}) {
        const Vetor de = m.frente() ? Vetor{k * 8, meio + 12} : Vetor{-8, meio + 7 + k * 6};
        const Vetor ate = m.frente() ? Vetor{k * 20 * forca, 8} : Vetor{-46 * forca, meio + 11 + k * 20};
        m.membro(de, ate, 0.8, 1.3, "snow", {.tom = 5, .sombra = false});
    }
    // d runs from -20 to 20 in steps of 8. In the side view it sets the height: with the hub at
    // -31 and i = 5, the drop falls at -31 + 13 + 18 = 0, right on the ground. The remainders of i
    // stagger the drops so they don't form a line.
    for (int i = 0; i < 6; ++i) {
        const double d = i * 8 - 20;
        const Vetor gota = m.frente() ? Vetor{d * 1.1 * forca, 6 - std::abs(d) * 0.5 + i % 2 * 5}
                                      : Vetor{-50 * forca + i % 3 * 5, meio + 13 + d * 0.9};
        m.ovo(gota.x, gota.y, 2.3, 2.3, "sea", {.tom = 5});
    }
}

}  // namespace

// A mill wheel that swallowed its river.
void engasgo(Solido& m) {
    m.tamanho(MAIOR);
    const Ato a = m.ato();
    // The dying wheel is a separate drawing, so this must leave before anything of the living one
    // is laid down.
    if (a.morte > 0.3) return roda_vazia(m, a.morte);
    const bool frente = m.frente();
    const double meio = -31, raio = frente ? 27 : 11, x = frente ? 0 : -1;
    m.ovo(0, -2, 27, 3.6, "sea", {.tom = 4});
    for (double k : {-1.0, 1.0}) m.membro({k * 17, -20}, {k * 23, -2}, 2.6, 3, "wood");
    // It turns back before it spits.
    const double giro = 30 * (a.recuo + a.golpe > 0 ? a.entre(0, -0.9, 0.6) : a.fase);
    // Twelve paddles stand 30 degrees apart, so a phase going from 0 to 1 moves each to where the
    // next one stood and the walk loops without a jump. In an attack the same 30 is scaled to -27
    // and then 18. The index is a double so that halves can fall between paddles.
    const auto na_roda = [&](double i, double rx, double ry) {
        const Vetor p = adiante({}, i * 30 + giro, 1);
        return Vetor{p.x * rx, meio + p.y * ry};
    };
    for (int i = 0; i < 12; ++i) {
        const Vetor pa = na_roda(i, raio + 4, 30);
        m.membro(na_roda(i, raio * 0.7, 18), pa, 2, 2.8, "wood", {.tom = 2});
        if (pa.x > 2) m.ovo(pa.x, pa.y + 2, 2.2, 2.8, "sea", {.tom = 4});
    }
    // The disc hides the inner ends of the paddles, which start at 0.7 of its radius. The nails at
    // 0.92 then stay visible because the darker ring laid over them stops at 0.84.
    m.ovo(x, meio, raio, 26, "wood");
    for (int i = 0; i < 12; ++i) {
        const Vetor prego = na_roda(i + 0.5, raio * 0.92, 23.8);
        m.ovo(x + prego.x, prego.y, 1, 1, "gold");
    }
    m.ovo(x, meio, raio * 0.84, 21.6, "wood", {.tom = 1, .brilho = false});
    m.ovo(x, meio, raio * 0.76, 19.4, "sea");
    if (m.costas()) {
        // Six index steps are 180 degrees, so each bar is a full diameter; starts 1.5 apart turn
        // them by 45 degrees. Four bars therefore make eight spokes, which still turn with giro.
        for (int i = 0; i < 4; ++i)
            m.membro(na_roda(i * 1.5, 21, 20), na_roda(i * 1.5 + 6, 21, 20), 1.6, 1.6, "wood");
        m.ovo(x, meio, 6, 6, "wood");
        return;
    }
    const double fx = frente ? 0 : -4;
    olhos(m, 8, -6, meio - 7, 4.6, "snow", "gold");
    // The cheeks swell only while it draws back, from 6 up to 9 wide at full recuo, and the mouth
    // below narrows and loses its teeth at the same time.
    if (a.recuo > 0)
        for (double k : lados(m, 0))
            m.ovo(fx + k * 10, meio + 7, 6 + 3 * a.recuo, 6 + 2 * a.recuo, "sea", {.tom = 4});
    const int dentes = frente ? 4 : 2;
    boca(m, fx, meio + 7.4, frente ? a.entre(12, 4.6, 14) : a.entre(5.4, 3, 6), a.entre(7, 4, 10),
         a.recuo > 0 ? 0 : dentes);
    // The order of these exits picks what leaves the mouth: the full jet above 0.3, nothing while
    // the cheeks are filling, and otherwise the idle dribble with the bridge. A strike that has
    // barely begun still dribbles.
    if (a.golpe > 0.3) return jorro(m, meio, a.golpe);
    if (a.recuo > 0) return;
    tira(m, fx, {5, meio + 10}, {7, -2}, "sea", {.tom = 5, .sombra = false});
    tira(m, fx - 1, {1, meio + 11}, {1.5, -3}, "snow", {.tom = 5, .sombra = false});
    // One of seven bridges sticks in its throat.
    const double ponte = frente ? 10 : 4;
    m.membro({fx - ponte, meio + 12}, {fx + ponte, meio + 8}, 1.8, 1.8, "wood", {.tom = 4});
    // The beam climbs 4 units from left to right, that is 2 for each unit of k, and k * 2 lifts
    // the posts by the same slope so that they stay square to it.
    for (double k : {-0.6, 0.0, 0.6})
        m.membro({fx + k * ponte, meio + 12 - k * 2}, {fx + k * ponte, meio + 6 - k * 2}, 0.8, 0.8, "wood");
}

// Salt all through, and everything white is his.
void salgrosso(Solido& m) {
    m.tamanho(MAIOR);
    const Ato a = m.ato();
    const bool frente = m.frente();
    // Half a turn of the sine swells from 0 to 1 and back within one cycle without going negative,
    // so the belly grows from 17.4 to 18.4 and never shrinks below its resting width.
    const double x = frente ? 0 : -2, folego = std::sin(a.fase * VOLTA / 2);
    // Kept as a lambda because the cane has two possible places in the drawing order: before the
    // body when atras_da_cabeca says so, otherwise near the end. Sleeve, shaft, knob and hand must
    // keep this order for the fist to close around the wood.
    const auto bengala = [&] {
        const Punho p = brandir(m, {{frente ? -22.0 : -15.0, -17}, -90});
        const Vetor castao = p.ponta(a.entre(16, 30, 32));
        m.membro({frente ? -14.0 : 0.0, -32}, p.mao, 4.6, 3.8, "snow");
        // At rest the hand holds the middle of the cane: from y = -17 the shaft runs down 15.6 to
        // -1.4, almost to the floor, and up 16 to the knob. In a swing the lower end slides up to
        // 3 behind the hand, so nearly the whole length reaches out.
        m.membro(p.ponta(a.entre(-15.6, -3, -3)), castao, 1.2, 1.2, "wood");
        m.ovo(castao.x, castao.y, 3.4, 3.4, "gold", {.n = 3});
        m.ovo(p.mao.x, p.mao.y, 4.2, 3.8, "snow", {.n = 2.8, .tom = 4});
    };
    for (double k : {-1.0, 1.0}) {
        m.perna(k > 0, {k * 6, -10}, {k * 7, -2}, 4.4, 4, "snow");
        // The shoe adds passo itself, with the same k > 0 as its leg, or it would stay behind when
        // the leg steps.
        m.ovo(k * 7.4 + m.passo(k > 0).x - (m.perfil() ? 1 : 0), -1.6 + m.passo(k > 0).y, 5, 2.2, "ink+1");
    }
    if (atras_da_cabeca(m)) bengala();
    // The middle crystal is the tallest, 20 against 14, and is drawn last of the three so that it
    // overlaps both neighbours. They lean 6, 28 and 50 degrees from upright.
    for (double k : lados(m, 1))
        for (int i : {2, 0, 1})
            cristal(m, {k * (10 + i * 4), -32.0 + i * 3}, -90 + k * (6 + i * 22), i == 1 ? 20 : 14, 5,
                    "snow-1");
    m.ovo(0, -23, (frente ? 17.4 : 14) + folego, 16, "snow", {.n = 3.2});
    m.placas({{7, -12}, {18, -21}, {17, -8}}, "snow", {.tom = 2});
    m.placas({{1.6, -37}, {11, -37}, {4, -24}}, "snow", {.tom = 5});
    tira(m, x, {3, -36}, {2, -10}, "rose", {.tom = 3, .sombra = false});
    for (double y : {-30.0, -23.0, -16.0}) m.face(x, y, 1.5, 1.5, "gold", {.tom = 4});
    if (frente)
        for (int i = 0; i < 5; ++i) m.face(3 + i * 2.6, -18.6 + std::sin(i * 0.8) * 2.6, 0.8, 0.8, "gold");
    m.ovo(x, -43, 10.4, 9, "snow", {.n = 3, .tom = 4});
    if (a.recuo + a.golpe + a.dor > 0.4) boca(m, frente ? 0 : -7, -36.4, frente ? 4.4 : 2.6, 2.8);
    // The gold disc must come before the eyes: the eye of radius 2.9 on the same centre then
    // leaves a gold ring about 2 wide.
    if (frente) m.face(4.4, -44.4, 5, 5, "gold", {.tom = 4});  // a monocle
    olhos(m, 4.4, -7, -44.4, 2.9, "ink", "ember");
    if (!m.costas())
        for (double k : lados(m, -1))
            m.placa({{k * 0.6, -39.4}, {k * 5, -41.4}, {k * 14, -42}, {k * 11, -38}, {k * 5, -36.4}},
                    "stone");
    if (frente) {
        m.membro({15, -31}, {21, -18}, 4.6, 3.8, "snow");
        m.ovo(21.4, -16, 4.2, 3.8, "snow", {.n = 2.8, .tom = 4});
    }
    golpe_de_cima(m);
    if (!atras_da_cabeca(m) && a.morte == 0) bengala();
    // He crumbles, and the hat stays.
    const double cai = std::max(0.0, a.morte - 0.2) / 0.8, monte = 20 + cai * 18;
    // Nothing crumbles until morte passes 0.2; from there cai rises evenly to 1. At morte 0.6, cai
    // is 0.5 and the heap is 29 wide to each side.
    if (cai > 0) {
        // Has to come after the body and before the heap, cane and hat: it is the figure drawn so
        // far that falls apart, while what follows stays whole.
        m.ruir(a.morte, 20, 1.15);
        m.ovo(0, 0, monte, 4.4, "snow", {.tom = 4, .sombra = false});
        m.ovo(0, 0, monte - 1, 14 + cai * 12, "snow", {.n = 1.3, .tom = 4, .sombra = false, .so_acima = 1});
        // Nine lumps sit at heights 1.6, -2.4 or -6.4 by the remainder of their distance from the
        // middle. The outermost lie at 0.88 of the heap's half-width, so they stay on it as it
        // spreads.
        for (int i = -4; i <= 4; ++i)
            m.ovo(i * monte * 0.22, 1.6 - std::abs(i) % 3 * 4, 2, 1.8, "snow", {.n = 4, .tom = 4});
    }
    // Takes over from bengala, which stops once he starts to die. The cane tips from a slope at
    // -16 and -20 to nearly flat at -2 and -1.
    if (a.morte > 0) m.membro({-30, -16 + cai * 14}, {-2 - cai * 2, -20 + cai * 19}, 1.2, 1.2, "wood");
    // The living wear the hat through this same line, as cai is 0 then. Squaring cai makes it
    // start slowly and speed up like a falling thing: -50, then -42.5 halfway, and -20 at the end.
    cartola(m, x + cai * 3, -50 + cai * cai * 30, 17, "rose");
}

// Forty thousand daughters.
void melada(Solido& m) {
    m.tamanho(MAIOR);
    const Ato a = m.ato();
    const bool frente = m.frente();
    const double x = frente ? 0 : -3;
    // Two beats to a cycle, each moving the wing tips from 0 down to 7 and back. An attack
    // replaces the beat with one pose up at -8 and one down at 9, and a dead queen's wings are
    // still.
    const double bate = a.morte > 0 ? 0 : a.entre(3.5 - 3.5 * std::cos(a.fase * 2 * VOLTA), -8, 9);
    // The wings fall first: 1 lies on the ground.
    const auto asa = [&](double k, double caida) {
        // Folds a wing to the ground by pushing it outward and flattening its height to a quarter.
        // With caida 1 and no beat, the corner at 22, -56 ends up at 33, -14. Veins go through the
        // same function, so they stay on the wing.
        const auto em = [&](double px, double py) {
            return Vetor{k * (px + caida * 11), py * (1 - caida * 0.75)};
        };
        m.placa({em(4, -35), em(22, -56 + bate), em(33, -52 + bate), em(31, -40 + bate * 0.3), em(9, -30)},
                "snow", {.tom = 4});
        m.membro(em(9, -34), em(26, -52 + bate), 0.5, 0.5, "sea", {.tom = 5, .sombra = false});
        m.membro(em(9, -34), em(29, -45 + bate * 0.7), 0.5, 0.5, "sea", {.tom = 5, .sombra = false});
    };
    // From here she lies on her back and shares nothing with the upright drawing but asa. The legs
    // start at -13 and point up to between -20 and -23, and the crown rests on the ground beside
    // the head.
    if (a.morte > 0.5) {
        for (double k : {-1.0, 1.0}) asa(k, a.morte > 0.7 ? 1 : 0.75);
        for (int i = 0; i < 4; ++i)
            m.membro({-8.0 + i * 5, -13}, {-10.0 + i * 6, -23.0 + i % 2 * 3}, 1.1, 0.8, "ink+1");
        m.ovo(9, -8.4, 14, 9, "gold");
        for (double l : {-7.0, 0.0, 7.0})
            m.membro({9 + l, -15}, {9 + l, -2}, 1.7, 1.7, "ink", {.tom = 2, .sombra = false});
        m.ovo(-8, -8, 7, 6.4, "sand");
        m.ovo(-18, -8, 8, 7.4, "ink+1");
        m.estampa("3...3\n.3.3.\n..3..\n.3.3.\n3...3", -20, -8, {"rose"});
        coroa(m, -33, -1, 5.4, "gold", "rose");
        return;
    }
    for (double k : lados(m, 0.9)) {
        m.placa({{k * 4, -31}, {k * 22, -30 - bate * 0.4}, {k * 27, -22 - bate * 0.4}, {k * 14, -20}},
                "snow");
        asa(k, a.morte > 0.3 ? 0.45 : 0);
    }
    // The abdomen curls forward, and the sting with it.
    const bool enrola = a.recuo + a.golpe > 0.4, de_ponta = enrola && frente && !m.costas();
    // b is the centre of the abdomen. From the side it swings from behind her, at x = 8, to in
    // front, at -8; in the frontal views it only moves up and down.
    const Vetor b =
        frente ? a.entre(Vetor{0, -18}, {0, -21}, {0, -12}) : a.entre(Vetor{8, -18}, {13, -25}, {-8, -14});
    // Degrees, with 90 straight down and 180 to the left. From the side a strike brings b to -8,
    // -14 and the sting, 12 + 26 beyond it at 176 degrees, ends near -46, -11.
    const double rumo = frente ? 90 : a.entre(90, 120, 176);
    // Exactly one of the two calls below runs, since their conditions are opposites. The abdomen
    // goes behind the legs at rest or from the back, and in front of them when it curls toward her
    // target.
    const auto ventre = [&] {
        const Punho ferrao = {adiante(b, rumo, de_ponta ? 4 : 12), rumo};
        const auto espinho = [&](double longo) {
            m.placa({ferrao.ao_lado(0, -2.7), ferrao.ao_lado(0, 2.7), ferrao.ponta(longo)}, "ink",
                    {.tom = a.golpe > 0.4 ? 6 : 3});
        };
        // Seen from the side the sting comes first, so the abdomen hides its root. Seen end-on it
        // has to come last, on top of the rings, because it then points at the viewer.
        if (!de_ponta) espinho(a.entre(6, 8, 26));
        m.ovo(b.x, b.y, 14.4, 14, "gold");
        if (de_ponta) {
            // Rings shrink from 11.4 by 2.8 each time and slip down by 1, alternating ink and
            // gold. Each leaves a rim of the one before, which stands in for the stripes seen
            // end-on.
            for (int i = 0; i < 4; ++i)
                m.ovo(b.x, b.y + 1 + i, 11.4 - i * 2.8, 11 - i * 2.8, i % 2 ? "gold" : "ink",
                      {.tom = i % 2 ? 3 : 2, .sombra = false, .brilho = false});
            return espinho(a.entre(9, 11, 30));
        }
        for (double d : {-7.0, 0.0, 7.0}) {
            const Punho lista = {adiante(b, rumo, d), rumo};
            // Outer stripes are shorter to follow the round body: 12 at the centre but 8.85 at a
            // distance of 7, where the oval is still about 12 wide to each side, so the ends stay
            // inside.
            const double meia = 12 - std::abs(d) * 0.45;
            m.membro(lista.ao_lado(0, meia), lista.ao_lado(0, -meia), 1.7, 1.7, "ink",
                     {.tom = 2, .sombra = m.costas()});
        }
    };
    if (a.golpe > 0.8 && !frente) m.rastro(-14, -32, 36, 50, 160, a.golpe < 1 ? 4 : 8);
    if (!enrola || m.costas()) ventre();
    const double abre = a.entre(0, 5, 3);
    for (double k : {-1.0, 1.0})
        for (double i : {0.0, 1.0}) {
            // Both leg pieces meet at this knee. abre moves it outward and up together, so the
            // legs spread as she strikes without coming apart.
            const Vetor joelho = {k * (15 + i * 3 + abre), -25 + i * 7 - abre};
            m.membro({k * 6, -30 + i * 3}, joelho, 1.4, 1.1, "ink+1");
            m.membro(joelho, {joelho.x - k * 3, joelho.y + 10 + i}, 1.1, 0.8, "ink+1");
        }
    if (enrola && !m.costas()) ventre();
    m.ovo(x * 0.5, -34, 10, 6.6, "sand");
    for (int i = -3; i <= 3; ++i)
        m.ovo(x * 0.5 + i * 3, -31 - std::abs(i) * 0.9, 2.2, 2.8, "sand", {.tom = 4});
    m.ovo(x, -46, 10.6, 9.2, "ink+1");
    olhos(m, 5.4, -6.4, -47, 4.2, "rose", "ember", "rose");
    if (enrola) boca(m, frente ? 0 : -6, -39.4, 3, 2.6);
    m.estampa("WW......WW\n.WW....WW.\n.WW....WW.\n..W....W..", frente ? 0 : -7, -38, {"snow"});
    for (double k : lados(m, -0.4)) {
        m.membro({x + k * 5, -53}, {x + k * 12, -62}, 0.9, 0.8, "ink+1");
        m.ovo(x + k * 12.4, -63, 2.2, 2.2, "gold");
    }
    coroa(m, x, -53, 6.8, "gold", "rose");
    if (frente) estocada(m, 0);
}

// He has been blowing for a hundred years.
void semfolego(Solido& m) {
    m.tamanho(MAIOR);
    const Ato a = m.ato();
    const bool frente = m.frente();
    const double x = frente ? 0 : -3, onda = 0.5 - 0.5 * std::cos(a.fase * VOLTA);
    // His chest is a pair of bellows: open before a blow, empty in the end.
    const double folego = a.morte > 0 ? -3.4 * a.morte : a.entre(onda * 0.5, 1.5, -1.1) - a.dor;
    // Six folds hang between hip and shoulder, so the fold height decides how tall he stands.
    // Drawing breath gives 5.7 a fold and a shoulder at -40.5; the blow squeezes it to 3.1 and
    // -27.5; fully dead, 0.8 a fold on a lower hip leaves it at -10.
    const double quadril = a.morte > 0.5 ? -6 : -12, dobra = 4.2 + folego, ombro = quadril - 5 * dobra;
    const auto martelo = [&] {
        // -270 degrees points the same way as 90, straight down. With the resting hand at y = -30
        // and the hammer's head ending 30 along the handle, it stands on the ground.
        const Punho p = brandir(m, {{frente ? -25.0 : -20.0, -30}, -270});
        m.membro({frente ? -16.0 : -1.0, ombro - 1}, p.mao, 4.8, 4, "ember-1");
        m.membro(p.ponta(-4), p.ponta(22), 1.6, 1.6, "wood");
        p.bloco(m, 18, 30, 9.6, "ink+2", 4);
        p.bloco(m, 20, 22, 9.6, "gold", 3);
        p.bloco(m, 26, 28, 9.6, "gold", 3);
        m.ovo(p.mao.x, p.mao.y, 4.6, 4.2, "wood-1");
    };
    for (double k : {-1.0, 1.0}) {
        m.perna(k > 0, {k * 6, quadril}, {k * 7.4, -2}, 4.6, 4, "ink+1");
        m.ovo(k * 8 + m.passo(k > 0).x - (m.perfil() ? 1.4 : 0), -1.6 + m.passo(k > 0).y, 5.6, 2.6, "wood-1");
    }
    if (atras_da_cabeca(m)) martelo();
    for (int i = 0; i < 6; ++i) {
        // The bellows get narrower as they stretch and wider as they collapse, by 0.8 for each
        // unit of folego. Fold 5 lies exactly at ombro, so the chest always meets the shoulders.
        const double cheio = (frente ? 15 : 11) + (i % 2 ? 2.8 : 0) - folego * 0.8, y = quadril - i * dobra;
        m.ovo(0, y, cheio, 3.6, i % 2 ? "ember-1" : "wood", {.n = 3});
        if (i % 2 && frente)
            for (double k : {-1.0, 1.0}) m.ovo(k * (cheio - 3), y, 1, 1, "gold", {.tom = 4});
    }
    // The furnace door.
    const double porta = (quadril + ombro) / 2 + 1, quente = a.entre(4.6, 7, 5.4) + onda * 0.4;
    // The frame is sized from the fire, so the rim stays 2.4 and 1.6 wide while the glow swells
    // from 4.6 to 7. The bars come after the glow to stand dark against it.
    m.face(x * 1.6, porta, quente + 2.4, quente + 1.6, "ink", {.n = 3, .tom = 1});
    if (a.morte < 0.3) m.brilho(x * 1.6, porta, quente, "ember");
    if (frente)
        for (double g : {-2.4, 0.0, 2.4})
            tira(m, g, {0.6, porta - quente}, {0.6, porta + quente}, "ink", {.tom = 1, .sombra = false});
    m.ovo(0, ombro - 3, frente ? 17.6 : 12, 5.4, "ink+2", {.n = 3});
    // Smoke from the chimney, or fire.
    const double cabeca = ombro - 12 + a.morte * 3, fx = x + 8.4, fy = cabeca - 19, l = 14 + a.recuo * 8;
    m.membro({x + 4, cabeca - 8}, {x + 8, cabeca - 17}, 2.6, 3.2, "ink+1");
    // The flame takes the place of the smoke while he draws breath and grows from 14 to 22 tall
    // with recuo. Otherwise two puffs drift up with onda until he is fully dead.
    if (a.recuo > 0) {
        m.placa({{fx - 5, fy},
                 {fx - 7, fy - l * 0.5},
                 {fx - 2, fy - l * 0.4},
                 {fx + 1, fy - l},
                 {fx + 4, fy - l * 0.45},
                 {fx + 8, fy - l * 0.6},
                 {fx + 5, fy}},
                "ember");
        m.ovo(fx + 0.4, fy - 3, 2.8, 4, "gold", {.tom = 5, .sombra = false});
    } else if (a.morte < 1) {
        for (int i = 0; i < 2; ++i)
            m.ovo(fx + i * 4, fy - 2 - i * 5 - onda * 2, 3 + i + onda, 2.6 + i * 0.6, "stone", {.tom = 4});
    }
    m.ovo(x, cabeca, 9.4, 9.2, "ink+2", {.n = 2.6});
    tira(m, x, {8.6, cabeca - 6}, {9, cabeca - 4}, "gold", {.tom = 3, .sombra = false});
    olhos(m, 4.2, -6, cabeca - 1, 2.6, "ink", "ember");
    // His mouth is a nozzle.
    if (frente) {
        m.face(0, cabeca + 5.6, 4, 3.8, "gold", {.n = 3});
        m.face(0, cabeca + 5.6, 2.1, 2.1, "ink", {.tom = 0});
        // The hand hangs 18 below the shoulder, but once the chest collapses that would be
        // underground: a shoulder at -10 gives 8. The limit of -4 keeps it resting on the floor.
        const double mao = std::min(ombro + 18, -4.0);
        m.membro({16.4, ombro - 1}, {22, mao - 3}, 4.8, 4, "ember-1");
        m.ovo(22.4, mao, 4.8, 4.4, "wood-1");
    } else {
        m.membro({x - 6, cabeca + 4}, {x - 13, cabeca + 5}, 3, 3, "ink+1");
        m.ovo(x - 14, cabeca + 5, 1.8, 4.4, "gold", {.n = 3});
    }
    golpe_de_cima(m, "ember");
    if (!atras_da_cabeca(m) && a.morte < 0.5) martelo();
    if (a.morte > 0.5) {
        m.membro({-22, -3}, {-4, -2}, 1.6, 1.6, "wood");
        tira(m, -30, {8, -9}, {8, 0}, "ink+2", {.tom = 3});
    }
    // Comes last so that everything already drawn turns to stone colour, the fallen hammer
    // included.
    if (a.morte > 0.3) m.tingir("stone");  // he goes out
}

// Captain of no ship.
void vazante(Solido& m) {
    m.tamanho(MAIOR);
    const Ato a = m.ato();
    const bool frente = m.frente(), vazio = a.morte > 0.3;  // nobody under the hat
    const double x = frente ? 0 : -2, onda = std::sin(a.fase * VOLTA);
    // Takes its position as arguments because the hat outlives its wearer: the same shape sits on
    // the head and later on the heap of cloth.
    const auto chapeu = [&](double px, double y) {
        m.placa({{px - 18, y},
                 {px - 13, y - 7},
                 {px - 4, y - 14},
                 {px + 4, y - 14},
                 {px + 13, y - 7},
                 {px + 18, y},
                 {px, y - 3}},
                "sea", {.tom = 2});
        for (double k : {-1.0, 1.0})
            m.placa({{px + k * 18, y}, {px + k * 9, y - 2}, {px, y - 3}, {px, y - 5.4}, {px + k * 9, y - 4}},
                    "gold", {.tom = 4, .sombra = false});
        m.estampa("..WWWW..\n.WWWWWW.\n.WKWWKW.\n.WWWWWW.\n..WKKW..\nW.WWWW.W\n.WW..WW.", px, y - 8.6,
                  {"snow"});
    };
    const auto dragona = [&](double px, double y) {
        m.ovo(px, y, 5.2, 3, "gold", {.n = 3});
        for (double i : {-3.2, 0.0, 3.2})
            m.membro({px + i, y + 2}, {px + i * 1.1, y + 5.4}, 0.8, 0.6, "gold", {.tom = 4});
    };
    // Works from any Punho, so one blade serves both the swinging arm and the sabre left behind.
    // There, from 34, -20 at 118 degrees, the tip ends near 18.5, 9.1, below the ground line.
    const auto lamina = [&](const Punho& p) {
        m.placa({p.ao_lado(0, 1.6), p.ao_lado(18, 2.6), p.ponta(33), p.ao_lado(16, -0.6), p.ao_lado(0, -1.4)},
                "snow", {.tom = 4});
        m.membro(p.ao_lado(2, 4), p.ao_lado(2, -4), 1.2, 1.2, "gold");
    };
    const auto sabre = [&] {
        const Punho p = brandir(m, {{frente ? -20.0 : -17.0, -21}, -112});
        m.membro({frente ? -13.0 : 0.0, -36}, p.mao, 3.8, 3.2, "sea");
        lamina(p);
        m.ovo(p.mao.x, p.mao.y, 3.4, 3.2, "teal", {.tom = 4});
    };
    if (a.morte > 0.5) {  // an empty coat in water
        // The coat sinks in two steps, 22 high and then 10, and its seam, epaulettes and hat are
        // all measured from alto so they go down with it. The hat settles 3 lower at the very end.
        const double alto = a.morte > 0.7 ? 10 : 22;
        poca(m, 30 + a.morte * 8);
        m.placa({{-24, -1},
                 {-17, -alto * 0.75},
                 {-5, -alto},
                 {7, -alto},
                 {18, -alto * 0.7},
                 {26, -1},
                 {12, 2},
                 {2, 0},
                 {-10, 2}},
                "sea", {.tom = 2});
        tira(m, 0, {3.4, -alto + 1}, {2.4, 0}, "teal", {.tom = 1, .sombra = false});
        for (double k : {-1.0, 1.0}) dragona(k * 13, -alto * 0.8);
        lamina({{34, -20}, 118});
        chapeu(-4, -alto + (a.morte < 1 ? -2 : 1));
        return;
    }
    if (atras_da_cabeca(m)) sabre();
    manto(m, -36, 16, 18 + onda, "teal");
    m.ovo(0, -28, frente ? 13 : 10, 12.4, "sea", {.n = 2.6});
    m.placas({{2, -39}, {12, -31}, {9, -12}, {3, -15}}, "sea", {.tom = 2, .sombra = false});
    tira(m, x, {3, -38}, {2, -18}, "snow");
    if (frente)
        for (double y : {-33.0, -27.0, -21.0})
            for (double k : {-5.6, 5.6}) m.face(k, y, 1.2, 1.2, "gold", {.tom = 4});
    tira(m, 0, {12, -19}, {12, -16}, "wood", {.tom = 2});
    m.face(x, -17.4, 2, 2, "gold", {.n = 4, .tom = 4});
    if (frente && a.morte == 0) {  // the anchor that nobody weighed
        m.membro({20, -19}, {22, -3}, 1.3, 1.3, "ink+2");
        m.placa({{13, -8}, {16, -3}, {22, -1}, {28, -3}, {31, -8}, {30, 0}, {22, 3}, {14, 0}}, "ink+2");
        m.membro({17, -14}, {26, -14}, 1, 1, "ink+2");
    }
    // Past 0.3 the head and eyes are left out while the clothes stay, and the hat drops from -53
    // to -41 into the empty space.
    if (!vazio) m.ovo(x, -47, 9.8, 9.2, "teal", {.tom = 4});
    if (a.recuo + a.golpe > 0.4) boca(m, frente ? 0 : -7, -41, 4, 3.4);
    // A beard of sea-weed, or of arms; water in the end.
    if (!m.costas())
        for (int k = -3; k <= 3; ++k) {
            // Neighbouring strands sway in opposite directions. For negative k the remainder is
            // -1, which still counts as true, so the alternation holds on both sides of the
            // middle. In the wind-up they fan out by k * 1.6, up to 4.8 at the edges.
            const double mexe = onda * (k % 2 ? 1.4 : -1.4) + a.entre(0, k * 1.6, k * 0.8);
            // The joint takes half of the sway and the tip all of it, so a strand bends instead of
            // swinging like a stick.
            const Vetor meio = {x + k * 2.8 + mexe * 0.5, -35.5 + std::abs(k) * 1.2};
            m.membro({x + k * 2.4, -41}, meio, 2.2, 1.7, vazio ? "sea+2" : "grass");
            m.membro(meio, {x + k * 3 + mexe, -30 + std::abs(k) * 2.4}, 1.6, 0.9, vazio ? "sea+2" : "grass");
        }
    if (!vazio) olhos(m, 4.2, -6, -48, 3, "ink", "sea");
    chapeu(x, vazio ? -41 : -53 - a.dor * 3);
    golpe_de_cima(m);
    if (!atras_da_cabeca(m)) sabre();
    // The epaulettes follow the sleeves because they have to cover the tops of the arms.
    dragona(frente ? -13.4 : -1, -37.4);
    if (frente) {
        m.membro({13, -35}, {19, -23}, 3.8, 3.2, "sea");
        m.ovo(19.4, -20, 3.6, 3.4, "teal", {.tom = 4});
        dragona(13.4, -37.4);
    }
    if (vazio) poca(m, 24);
}

// Scatters eleven bees over a flattened disc and turns the whole swarm by half a radian a frame.
// Nothing is random, so a given frame comes out the same every time.
void enxame(Solido& m) {
    constexpr int QUANTAS = 11;
    for (int i = 0; i < QUANTAS; ++i) {  // each as far from its neighbours as seeds in a sunflower
        // Steps of 2.4 radians, about 137.5 degrees, keep bees from lining up in rows. The square
        // root spreads them evenly by area: without it they would crowd the middle. The radius
        // goes from 2.8 for the first to 12.7 for the last, and the 0.5 keeps the first off the
        // exact centre.
        const double a = i * 2.4 + m.quadro() * 0.5, raio = 13 * std::sqrt((i + 0.5) / QUANTAS);
        const double x = std::cos(a) * raio, y = -13 + std::sin(a) * raio * 0.85;
        // The wings go first, slightly above and to the right, so that the striped body covers
        // where they join.
        m.ovo(x + 0.6, y - 1.8, 1.5, 1.1, "snow", {.tom = 4});
        m.estampa("K343K\n.4K4.", x, y, {"gold", "gold", "gold", "gold"}, true);
    }
}

// Three discs shrink from 9 to 6.6 while their centres slide right and down, which leaves a rim
// 3.6 thick at the top and 1.2 at the bottom. The lowest edge is at -3, so the bubble floats clear
// of the ground.
void bolha(Solido& m) {
    m.ovo(0, -12, 9, 9, "sea", {.tom = 5, .sombra = false, .brilho = false});
    m.ovo(0.4, -11.6, 8, 8, "sea", {.tom = 4, .sombra = false, .brilho = false});
    m.ovo(0.8, -10.8, 6.6, 6.6, "sea", {.tom = 3, .sombra = false, .brilho = false});
    // This gleam and the one below lie at opposite edges, upper left and lower right. This one is
    // dropped from behind, while the small one stays in all views.
    if (!m.costas()) m.estampa(".WWW.\nWW...\nW....\nW....", -4.4, -15, {"snow"});
    m.estampa("..W\n.WW\nWW.", 5, -6.4, {"snow"});
    m.olhos(m.frente() ? 0 : -2, -11, 3, "ink", Solido::Olho::Redondo);
}
