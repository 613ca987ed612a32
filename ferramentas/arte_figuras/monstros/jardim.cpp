// What grew by itself in gardens that nobody tended for three hundred years.
#include <cmath>
#include <numbers>

#include "ferramentas/arte_figuras/monstros/familias.h"

using enum Solido::Olho;

namespace {

// Teeth, a tongue and eyes above them, as large as the plant's grade.
void bocarra(Solido& m, double x, double y) {
    // The point (x, y) places the mouth, and the eyes sit 4 above it. From the front the mouth is
    // 7, 9 or 11 cells wide by grade. In profile it is narrower and moves 2.6 further towards the
    // side the plant faces, on top of the shift already in the caller's x: planta passes -3, so
    // its mouth lands at -5.6. Callers draw it last, or their own shapes would cover it.
    const Tinta iris = m.grau("rose", "rose", "gold");
    if (m.frente()) {
        m.estampa(m.grau("KWKWKWK\nKKKKKKK\nKvvvvvK\n.WKWKW.", "KWKWKWKWK\nKKKKKKKKK\nKKvvvvvKK\n.KWKWKWK.",
                         "KWKWKWKWKWK\nKKKKKKKKKKK\nKKvvvvvvvKK\n.KvvvvvvvK.\n..WKWKWKW.."),
                  x, y, {"ink", "ink", "ink", "rose"});
        m.olhos(x, y - 4, 2.2, iris, m.grau(Redondo, Obliquo, Obliquo));
    } else {
        m.estampa(m.grau("KWKWK\nKKKKK\nvvvvK\nWKWK.", "KWKWKWK\nKKKKKKK\nvvvvvKK\nWKWKWK.",
                         "WKWKWKWK\nKKKKKKKK\nvvvvvvKK\nvvvvvvK.\nWKWKW.."),
                  x - 2.6, y, {"ink", "ink", "ink", "rose"});
        m.olhos(x - 2.6, y - 4, 0, iris, m.grau(Redondo, Obliquo, Obliquo));
    }
}

}  // namespace

// A flower with teeth.
void planta(Solido& m) {
    m.tamanho(m.grau(1, 1.2, 1.42));
    const double g = m.grau();
    const Tinta pele = m.cor("pele", "rose", "violet", "ember");
    const double x = m.frente() ? 0 : -3;
    m.marcar_cabeca(x, -23.6);
    // The neck mark takes 0.4 of the head's shift, the same share as the upper end of the stem, so
    // the two stay in line in both views.
    m.marcar_pescoco(x * 0.4, -10, 2.4);
    m.marcar_mao(-8, -5);
    for (double k : {-1.0, 1.0}) {
        m.placa({{0, -2}, {k * 6, -6}, {k * 12, -4}, {k * 10, -1}, {k * 4, 0}}, "grass", {.tom = 3});
        m.placa({{0, -1}, {k * 4, -3}, {k * 8, 1}, {k * 3, 1.6}}, "grass", {.tom = 4});
    }
    m.membro({0, -1}, {2, -7}, 1.5, 1.4, "grass");
    m.membro({2, -7}, {x * 0.4, -12}, 1.4, 1.4, "grass");
    // From grade 1 on, two side shoots carry buds in the colour of the petals.
    if (g > 0) {
        for (double k : {-1.0, 1.0}) {
            m.membro({k * 2, -3}, {k * 9, -10}, 1, 0.8, "grass");
            m.ovo(k * 9.6, -11.4, 2.2, 2.4, pele);
        }
    }
    // The flower has 7, 8 or 9 petals, one more for each grade.
    const double n = 7 + g;
    for (double i = 0; i < n; ++i) {
        // Subtracting a quarter turn puts the first petal at the top, at (x, -21.8), because y
        // grows downwards. Dividing by n spaces the others evenly, whatever their number.
        const double a = std::numbers::pi * 2 * i / n - std::numbers::pi / 2;
        m.ovo(x + std::cos(a) * 6.6, -16 + std::sin(a) * 5.8, 3.2, 2.9, pele);
    }
    // The heart comes after the petals and hides their inner ends. They start 3.4 from the centre
    // at the sides, and the heart reaches 5.8.
    m.ovo(x, -16, 5.8, 5.2, m.grau("gold", "moss", "ink"));
    bocarra(m, x, -14.4);
}

// Coils on the ground, and a bud that snaps.
void trepadeira(Solido& m) {
    m.tamanho(m.grau(1, 1.2, 1.42));
    const Tinta pele = m.cor("pele", "rose", "violet", "ember"), rama = m.cor("pano", "grass");
    const double x = m.frente() ? 0 : -3;
    m.marcar_cabeca(x, -23.4);
    m.marcar_pescoco(x * 0.4, -10.6, 2.6);
    m.marcar_mao(-10.6, -12);
    // The coils are laid from the ground up, each narrower than the one before (10.4, 8, 5.6), so
    // that every upper coil rests on the lower one.
    m.ovo(1, -2, 10.4, 2.8, rama);
    m.placas({{6, -3}, {13, -6}, {14, -2}, {9, -0.4}}, rama, {.tom = 4});
    m.ovo(-1, -5, 8, 2.6, rama);
    m.ovo(0.8, -7.8, 5.6, 2.4, rama);
    for (double k : {-1.0, 1.0}) {  // tendrils that pinch
        m.membro({k * 4, -8}, {k * 10, -10}, 1.1, 0.9, rama);
        m.membro({k * 10, -10}, {k * 11, -15}, 0.9, 0.8, rama);
        // Both halves of the pincer start at the same point, the side of the tendril's end, and
        // lean apart: one tip goes to 7.6, the other to 14.4.
        m.placa({{k * 11, -14}, {k * 7.6, -19}, {k * 10.6, -18}}, rama, {.tom = 4});
        m.placa({{k * 11, -14}, {k * 14.4, -18}, {k * 11.6, -18}}, rama, {.tom = 4});
    }
    // The stem leaves the top coil at a fixed place but ends nearer to the bud, at x = 1.6 from
    // the front and 0.1 in profile. The bud is drawn later and covers the joint.
    m.membro({0.8, -8}, {x * 0.5 + 1.6, -13}, 2, 1.8, rama);
    for (double k : {-1.0, 1.0}) m.placa({{x, -19}, {x + k * 5, -24}, {x + k * 7, -18}}, rama, {.tom = 4});
    m.ovo(x, -16.6, 6.6, 5.6, pele, {.n = 2.3});
    m.ovo(x, -21.2, 2.6, 1.8, pele, {.tom = 4});
    bocarra(m, x, -14.4);
}

// Leaves, thorns and berries, and somebody in the middle who does not like visitors.
void arbusto(Solido& m) {
    m.tamanho(m.grau(1, 1.2, 1.42));
    const Tinta pele = m.cor("pele", "grass", "moss", "ink+1"),
                baga = m.cor("enfeite", "rose", "violet", "gold");
    // In profile only the face moves by the whole of x. The marks move by half of it, and the
    // leaves around stay where they are.
    const double x = m.frente() ? 0 : -3;
    m.marcar_cabeca(x * 0.5, -20.6);
    m.marcar_pescoco(x * 0.5, -3.6, 6);
    m.marcar_mao(-10.4, -6);
    for (double k : {-1.0, 1.0}) {
        // Only the lower end of each leg takes the step. The upper end stays hidden under the
        // leaves drawn later.
        const Vetor passo = m.passo(k > 0);
        m.membro({k * 3, -4}, {k * 4 + passo.x, -1 + passo.y}, 1.6, 1.5, "wood");
    }
    // Vetor serves here as a pair of angle and length, not as a point. The angles run from left
    // over the top to right, and -1.57 is straight up.
    for (const auto& [a, r] :
         std::vector<Vetor>{{-2.9, 12}, {-2.35, 13}, {-1.57, 13.4}, {-0.8, 13}, {-0.25, 12}}) {
        // The thorn's foot is 3.2 wide and lies across its direction. For the angle -1.57 the foot
        // runs from about (1.6, -14) to (-1.6, -14) and the tip is near (0, -23.4). The leaves
        // then cover the foot and leave the tip outside.
        const double c = std::cos(a), s = std::sin(a);
        m.placa({{c * 6 - s * 1.6, -9 + s * 5 + c * 1.6},
                 {c * r, -10 + s * r},
                 {c * 6 + s * 1.6, -9 + s * 5 - c * 1.6}},
                "sand", {.tom = 4});
    }
    m.ovo(-6.4, -7, 5.2, 4.8, pele);
    m.ovo(6.4, -7, 5.2, 4.8, pele);
    m.ovo(-4.6, -13.4, 5, 4.6, pele);
    m.ovo(4.6, -13.4, 5, 4.6, pele);
    m.ovo(0, -16, 5.4, 4.4, pele);
    // The oval behind the face goes over the other leaves, so that mouth and eyes have an even
    // ground.
    m.ovo(x, -8.6, 7, 6.2, pele);
    for (const auto& [bx, by] : std::vector<Vetor>{{-8.4, -9}, {8, -5.6}, {-5, -16}, {6, -15}, {8.8, -10}})
        m.ovo(bx, by, 1.2, 1.2, baga, {.tom = 4});
    bocarra(m, x, -7);
}

// Fronds round a heart that bites.
void samambaia(Solido& m) {
    m.tamanho(m.grau(1, 1.2, 1.42));
    const Tinta pele = m.cor("pele", "rose", "ember", "grass+1"), folha = m.cor("pano", "grass");
    const double x = m.frente() ? 0 : -2.4;
    m.marcar_cabeca(x, -18.4);
    m.marcar_pescoco(x * 0.5, -4.4, 4.4);
    m.marcar_mao(-9, -5);
    // A frond rises, bends and hangs; its leaflets are its notches.
    const auto fronde = [&](double k, double alto, double longe, int tom) {
        // k mirrors the frond, alto scales its heights and longe its reach. With alto 16 and longe
        // 13 the top is at (9.1, -17.6) and the outermost leaflet hangs at (14.3, -9.6). The first
        // and last points are not scaled, so fronds of any size spring from the same spot.
        m.placa({{k * 1, -5},
                 {k * longe * 0.35, -alto * 0.9},
                 {k * longe * 0.62, -alto},
                 {k * longe * 0.7, -alto - 1.6},
                 {k * longe * 0.82, -alto * 0.92},
                 {k * longe * 0.98, -alto * 0.92},
                 {k * longe * 0.96, -alto * 0.72},
                 {k * longe * 1.1, -alto * 0.6},
                 {k * longe, -alto * 0.46},
                 {k * longe * 1.06, -alto * 0.24},
                 {k * longe * 0.86, -alto * 0.5},
                 {k * longe * 0.74, -alto * 0.52},
                 {k * longe * 0.66, -alto * 0.7},
                 {k * longe * 0.5, -alto * 0.62},
                 {k * longe * 0.36, -alto * 0.5},
                 {k * 3, -2}},
                folha, {.tom = tom});
    };
    // The tall narrow pair goes first, then the upright frond, then the two wider and lower pairs.
    // The tone climbs from 2 to 4 in the same order and keeps the layers apart.
    for (double k : {-1.0, 1.0}) fronde(k, 21, 8, 2);
    m.placa({{-3, -10}, {-3.6, -19}, {-1.6, -21}, {0, -25}, {1.6, -21}, {3.6, -19}, {3, -10}}, folha);
    for (double k : {-1.0, 1.0}) fronde(k, 16, 13, 3);
    for (double k : {-1.0, 1.0}) fronde(k, 9.4, 13, 4);
    for (double k : {-1.0, -0.4, 0.4, 1.0})
        m.placa({{x + k * 5 - 2, -11}, {x + k * 7.4, -18.6}, {x + k * 5 + 2, -11}}, pele, {.tom = 4});
    m.ovo(x, -9.6, 6.6, 6, pele);
    bocarra(m, x, -7.8);
}

// A stump that had enough of one place.
void raiz(Solido& m) {
    m.tamanho(m.grau(1, 1.2, 1.42));
    const Tinta pele = m.cor("pele", "wood", "wood", "wood-1"),
                folha = m.cor("enfeite", "grass", "grass", "rose");
    const double x = m.frente() ? 0 : -1.6;
    m.marcar_cabeca(0, -20);
    m.marcar_pescoco(0, -6, 5);
    m.marcar_mao(-10.6, -14);
    for (double k : {-1.0, 1.0}) {
        // The outer root on one side steps with the inner root on the other. So each side has one
        // root moving by passo(0) and one by passo(1), and the stump does not slide as a whole.
        const Vetor passo = m.passo(k > 0), outro = m.passo(k < 0);
        m.membro({k * 3, -5}, {k * 7, -3.4}, 2, 1.5, pele);
        m.membro({k * 7, -3.4}, {k * 10.4 + outro.x, -0.4 + outro.y}, 1.5, 0.8, pele);
        m.membro({k * 2, -4}, {k * 4.4 + passo.x, 0.2 + passo.y}, 1.9, 0.9, pele);
    }
    for (double k : {-1.0, 1.0}) {
        // The branches begin inside the width of the trunk, which is painted after them and hides
        // the joint.
        m.membro({k * 4, -11}, {k * 9, -12.4}, 1.5, 1.1, pele);
        m.membro({k * 9, -12.4}, {k * 10.6, -17.4}, 1.1, 0.8, pele);
        m.membro({k * 9.4, -13.4}, {k * 13, -15.4}, 0.9, 0.7, pele);
        m.ovo(k * 11, -18.4, 2, 1.6, folha, {.tom = 4});
    }
    m.membro({0, -5}, {0, -15}, 5.8, 5, pele);
    m.ovo(0, -18, 5.2, 2, "sand", {.sombra = false});
    m.estampa(".222.\n2...2\n.222.", 0, -18, {"sand"}, true);
    // The else belongs to the if, not to the loop. Grades 1 and 2 get three tufts, the middle one
    // 1.6 higher, and grade 0 gets a sprout.
    if (m.grau() > 0)
        for (double k : {-1.0, 0.0, 1.0}) m.ovo(k * 3.4, -20.4 - (k == 0) * 1.6, 2.8, 2.4, folha, {.tom = 4});
    else
        m.placas({{0, -18}, {1, -23}, {4.4, -23.4}, {3, -20}}, folha, {.tom = 4});
    bocarra(m, x, -7.8);
}

// Ripe since yesterday, and in a bad mood about it.
void figo(Solido& m) {
    m.tamanho(m.grau(1, 1.2, 1.42));
    const Tinta pele = m.cor("pele", "violet", "violet", "rose");
    // Only the face uses x. The fruit is round enough to keep its shape and its marks in both
    // views.
    const double x = m.frente() ? 0 : -2;
    m.marcar_cabeca(0, -18);
    m.marcar_pescoco(0, -12.4, 4);
    m.marcar_mao(-8.6, -5);
    for (double k : {-1.0, 1.0}) {
        const Vetor passo = m.passo(k > 0);
        m.ovo(k * 3.2 + passo.x, -1 + passo.y, 2.3, 1.5, "wood");
    }
    // The narrow oval ends at -9.6 and the wide one begins at -15. This overlap joins them into
    // one fruit with a neck, and the feet drawn earlier disappear under its lower edge.
    m.ovo(0, -14, 3.4, 4.4, pele);
    m.ovo(0, -8, 8.4, 7, pele);
    for (double k : {-1.0, 1.0})
        m.membro({k * 3, -14}, {k * 6.4, -7}, 0.5, 0.5, pele, {.tom = 4, .sombra = false});
    // The stalk starts below the top of the neck, at -17 against -18.4, so that no gap opens
    // between them.
    m.membro({0, -17}, {1.6, -20.4}, 1.1, 0.9, "wood");
    m.placa({{1, -18.4}, {5, -22}, {10, -20.4}, {6, -17.4}}, "grass", {.tom = 4});
    m.placa({{0, -18}, {-4, -20.6}, {-7, -18}, {-3, -16.4}}, "grass");
    bocarra(m, x, -6.4);
}
