/*
 * Draws three beasts out of ovals, limbs, plates and small stamps, in sizes and colours that
 * follow the grade. Each function sets its size and colours, then takes either the front branch or
 * the profile branch, where the beast looks towards smaller x. Shapes are laid from back to front,
 * so the order of the calls decides what hides what. The feet read their offsets from passo, and
 * so the same code serves a standing beast and a walking one.
 */
#include "ferramentas/arte_figuras/monstros/familias.h"

#include <cmath>
#include <numbers>

using enum Solido::Olho;

void rato(Solido& m) {
    m.tamanho(m.grau(0.85, 1.1, 1.35));
    const double g = m.grau();
    const Tinta pele = m.cor("pele", "wood", "stone-1", "ink");
    const Tinta rosado = "rose+1";
    // The marks for head, neck and hand are typed apart from the shapes, and each view has its
    // own. Whoever moves the head oval of one view has to move the mark of that view as well.
    m.marcar_cabeca(m.frente() ? 0 : -5.4, m.frente() ? -13 : -11.4);
    m.marcar_pescoco(m.frente() ? 0 : -2.6, -4.4, m.frente() ? 5 : 2.6);
    m.marcar_mao(m.frente() ? -6 : -7, -4);
    if (m.frente()) {
        m.membro({4, -3}, {10, -2}, 1, 0.8, rosado);
        m.membro({10, -2}, {12, -7}, 0.8, 0.6, rosado);
        m.ovo(0, -7, 6.4, 6.4, pele);
        // Seen from the front, a step only lifts the foot, so the sideways part of passo is left
        // out. The comparison gives 0 for the left foot and 1 for the right.
        for (double k : {-1.0, 1.0}) m.ovo(k * 3.6, -1.1 + m.passo(k > 0).y, 2, 1.2, rosado);
        for (double k : {-1.0, 1.0}) {
            m.ovo(k * 5, -13, 2.9, 2.9, pele);
            m.ovo(k * 5, -12.8, 1.7, 1.7, rosado, {.tom = 2, .sombra = false});
        }
        m.ovo(0, -8.6, 5.2, 4.4, pele);
        m.face(0, -5.6, 2.8, 2.6, pele, {.sombra = false});
        m.olhos(0, -9, 4, m.grau("ink", "rose", "ember"), m.grau(Redondo, Obliquo, Feroz));
        m.estampa("33", 0, -6.2, {rosado});
        // The back view comes through this branch too, which is why the teeth ask for it before
        // they are stamped.
        if (!m.costas()) m.estampa(g > 0 ? "WW\nWW" : "WW", 0, -3.6, {"snow"}, true);
        if (g > 0) m.estampa("3.3.3\n34343", 0, -14.6, {m.grau("moss", "moss", "violet")}, true);
    } else {
        m.membro({7, -3}, {13, -2}, 1.1, 0.8, rosado);
        m.membro({13, -2}, {16, -6}, 0.8, 0.6, rosado);
        // In profile the legs have fixed step numbers: 0 is the near foreleg, 2 the near hind leg
        // and 3 the far hind leg. The far foot goes down before the body, so the body overlaps it.
        m.ovo(4 + m.passo(3).x, -1.2 + m.passo(3).y, 2.4, 1.2, rosado, {.tom = 2});
        m.ovo(2.4, -5.6, 7, 5.4, pele);
        m.ovo(-4 + m.passo(0).x, -1.2 + m.passo(0).y, 1.8, 1, rosado);
        m.ovo(5.5 + m.passo(2).x, -1.2 + m.passo(2).y, 2.6, 1.2, rosado);
        // This is the far ear. It comes before the head and the near ear after it, so the head
        // lies between the two.
        m.ovo(-3, -12, 2.6, 2.9, pele, {.tom = 2});
        m.ovo(-5.4, -7.6, 4.6, 3.8, pele);
        m.membro({-7, -6.8}, {-11, -5.6}, 2.4, 1.2, pele, {.sombra = false});
        m.ovo(-12, -6.2, 1, 1, rosado, {.sombra = false});
        m.ovo(-2, -12, 2.9, 3, pele);
        m.ovo(-2.2, -11.8, 1.7, 1.8, rosado, {.tom = 2, .sombra = false});
        m.olhos(-7, -8.4, 0, m.grau("ink", "rose", "ember"), m.grau(Redondo, Obliquo, Feroz));
        m.estampa("W\nW", -10, -3.4, {"snow"});
        if (g > 0) {
            // Four spines stand 2.6 apart along the back: the first starts at x = -1, the last at
            // 6.8. They come after the body so that their feet rest on it.
            for (double k = 0; k < 4; ++k)
                m.placa({{k * 2.6 - 1, -10.4}, {k * 2.6 + 1.4, -14}, {k * 2.6 + 1.6, -10}},
                        m.grau("moss", "moss", "violet"), {.tom = 3});
        }
    }
    if (g > 1) {
        // The crown is shared by both views, so its centre follows the head: 0 from the front, -5
        // in profile, close to the head oval at -5.4.
        const double x = m.frente() ? 0 : -5;
        m.placa({{x - 4, -12.5},
                 {x - 4.5, -17},
                 {x - 2, -15},
                 {x, -18},
                 {x + 2, -15},
                 {x + 4.5, -17},
                 {x + 4, -12.5}},
                "gold", {.tom = 4});
    }
}

// Ears, muzzle and claws on two legs.
void lobisomem(Solido& m) {
    m.tamanho(m.grau(1, 1.16, 1.34));
    const double g = m.grau();
    const Tinta pele = m.cor("pele", "stone", "wood", "ink");
    const Tinta ventre = m.cor("ventre", "stone+1", "sand", "ink+2");
    // The tail is handed to bipede instead of being drawn here, because bipede paints the body
    // itself and a tail added after it would lie on top. The three values that the callback
    // receives are not needed.
    const auto atras = [&](double, double, double) {
        m.membro({3, -6}, {9, -7}, 1.8, 2.4, pele);
        m.membro({9, -7}, {12, -10}, 2.2, 0.8, pele);
    };
    // bipede gives back the centre of the head and the height of the shoulder. Ears, muzzle, eyes
    // and claws below are placed from these, so their heights follow when the legs or the trunk
    // change length.
    const auto [cx, cy, ombro] = m.bipede(pele, {.perna = 5.4,
                                                 .tronco = 8.6,
                                                 .largura = 5.4,
                                                 .braco = 6.4,
                                                 .cabeca = 5,
                                                 .curva = 1,
                                                 .ventre = ventre,
                                                 .grossura_braco = 2,
                                                 .grossura_perna = 2,
                                                 .tanga = m.cor("tanga", "sea-1", "rose-1", "violet-1"),
                                                 .atras = atras});
    if (m.frente()) {
        for (double k : {-1.0, 1.0}) {
            // The 10.6 is a fixed distance below the shoulder. It does not follow .braco, so a
            // longer arm needs a new number here.
            m.estampa("W.W.W", k * 7, ombro + 10.6, {"snow"});
            m.placa({{k * 4, ombro + 1}, {k * 8.4, ombro - 0.6}, {k * 7.6, ombro + 4}}, pele, {.tom = 3});
        }
        m.placas({{2, cy - 3}, {4.6, cy - 9.4}, {6.4, cy - 1}}, pele);
        m.placas({{3.4, cy - 4}, {4.6, cy - 7}, {5.2, cy - 3}}, "rose", {.tom = 3, .sombra = false});
        m.ovo(0, cy, 5.4, 4.6, pele);
        m.placas({{4, cy - 1}, {8, cy + 2.6}, {3, cy + 4}}, pele, {.tom = 3, .sombra = false});
        m.face(0, cy + 2.6, 2.9, 2.7, ventre, {.tom = 3});
        m.estampa(g > 0 ? "KKK\n.K." : "KK", 0, cy + 1.2, {pele});
        m.estampa(g > 0 ? "KWKKWK" : "WKKW", 0, cy + 4.2, {pele});
        m.olhos(0, cy - 1, 3.4, g < 2 ? "gold" : "rose", m.grau(Obliquo, Obliquo, Feroz));
        if (g > 1) m.estampa("3333333\n..4.4..", 0, ombro + 2.6, {"gold"}, true);
    } else {
        m.placa({{cx + 1, cy - 3}, {cx + 2.6, cy - 9.6}, {cx + 5, cy - 1}}, pele);
        m.placa({{cx + 2, cy}, {cx + 7, cy + 2}, {cx + 6, cy + 5}, {cx + 1, cy + 4}}, pele);
        m.ovo(cx, cy, 5, 4.6, pele);
        m.membro({cx - 3, cy + 1.6}, {cx - 7.6, cy + 2}, 2.3, 1.5, ventre, {.sombra = false});
        m.estampa("KK\nKK", cx - 8.6, cy + 1, {pele});
        m.estampa("KWKWK", cx - 6, cy + 3.6, {pele});
        m.placa({{cx - 2, cy - 3}, {cx - 1, cy - 9.4}, {cx + 2, cy - 3}}, pele);
        m.olhos(cx - 3, cy - 1, 0, g < 2 ? "gold" : "rose", m.grau(Obliquo, Obliquo, Feroz));
        // The near arm waits until the head is finished, since it passes in front of it. The 6.4
        // and the 2 repeat .braco and .grossura_braco from the call to bipede and must change
        // together with them; the returned point then places the claws.
        const auto [x, y] = m.braco_proximo(ombro, 6.4, 1, pele, 2);
        m.estampa("W.W.W", x - 1, y + 2, {"snow"});
    }
}

// Bristles and tusks.
void javali(Solido& m) {
    m.tamanho(m.grau(0.95, 1.18, 1.4));
    const double g = m.grau();
    const Tinta pele = m.cor("pele", "wood", "wood-1", "ink");
    const Tinta enfeite = m.cor("enfeite", "wood-1", "ember", "rose");
    m.marcar_cabeca(m.frente() ? 0 : -6, -13);
    m.marcar_pescoco(m.frente() ? 0 : -3, -5, m.frente() ? 5 : 3);
    if (m.frente()) {
        m.ovo(0, -9, 7.4, 7, pele);
        for (double k : {-1.0, 1.0}) {
            m.perna(k > 0, {k * 4, -4}, {k * 4.2, -1}, 1.7, 1.3, pele);
            // The hoof adds the same step that perna gets by number, so that it stays at the end
            // of its leg.
            m.ovo(k * 4.2, -0.7 + m.passo(k > 0).y, 1.7, 0.9, "ink");
        }
        m.placa({{-4, -13}, {-3, -17.6}, {-1.4, -15}, {0, -19.4}, {1.4, -15}, {3, -17.6}, {4, -13}}, enfeite);
        m.placas({{3, -12}, {8.4, -15.4}, {7, -9}}, pele);
        m.placas({{4.4, -12}, {7.2, -13.8}, {6.4, -11}}, "rose", {.tom = 3, .sombra = false});
        m.ovo(0, -8.8, 5.4, 4.8, pele);
        m.face(0, -5.6, 3.5, 2.5, "skinA-1", {.n = 2.6});
        m.estampa("K..K", 0, -5.8, {"ink"});
        m.olhos(0, -10, 3.6, g > 0 ? "rose" : "gold", m.grau(Ponto, Obliquo, Feroz));
        // Tusks grow with the grade: the tip is at (6, -9) in grade 0 and at (7.2, -11) in grade
        // 2, while the root stays where it is.
        m.placas({{3, -4}, {5.6 + g * 0.6, -5}, {6 + g * 0.6, -9 - g}, {4.2, -7}}, "sand", {.tom = 5});
        if (g > 1) m.placa({{-4, -12}, {4, -12}, {0, -8.4}}, "ink+1", {.tom = 4});
    } else {
        m.membro({8, -9}, {12, -11}, 0.6, 0.5, pele);
        // Far legs, with step numbers 3 behind and 1 in front, go down before the body. The near
        // pair, 2 and 0, follows after it, so the trunk lies between the pairs.
        for (double x : {6.0, -2.6}) {
            const int qual = x > 0 ? 3 : 1;
            m.perna(qual, {x, -5}, {x, -1}, 1.8, 1.2, pele, 2);
            m.ovo(x - 0.4 + m.passo(qual).x, -0.8 + m.passo(qual).y, 1.6, 0.9, "ink");
        }
        m.ovo(2, -8.6, 8.2, 6, pele);
        // The comparisons count as 0 or 1 and lift the middle bristles by 1.2 to follow the hump
        // of the back. The tip is at -17.4 for k = 0 and at -18.6 for k = 1; for k = 3 only the
        // foot is lifted.
        for (double k = 0; k < 5; ++k)
            m.placa({{-5 + k * 2.7, -12.6 - (k == 1 || k == 2 || k == 3) * 1.2},
                     {-2.4 + k * 2.8, -17.4 - (k == 1 || k == 2) * 1.2},
                     {-2 + k * 2.7, -12.4}},
                    enfeite);
        for (double x : {4.6, -4.0}) {
            const int qual = x > 0 ? 2 : 0;
            m.perna(qual, {x, -5}, {x, -1}, 1.9, 1.3, pele);
            m.ovo(x - 0.4 + m.passo(qual).x, -0.8 + m.passo(qual).y, 1.7, 0.9, "ink");
        }
        m.ovo(-6.4, -8.6, 4.8, 4.6, pele);
        m.membro({-9, -7.4}, {-11.4, -6.6}, 2.7, 2.3, "skinA-1", {.sombra = false});
        m.estampa("K", -12, -7.2, {"ink"});
        m.placa({{-5, -11.4}, {-3, -16}, {-1.4, -10.4}}, pele);
        m.olhos(-7.6, -10, 0, g > 0 ? "rose" : "gold", m.grau(Ponto, Obliquo, Feroz));
        m.placa({{-8, -4.4}, {-11, -5}, {-11.8 - g * 0.6, -9.6 - g}, {-9.4, -6.6}}, "sand", {.tom = 5});
        // Only grade 2 wears these plates. They come last so that they cover the hide and the
        // bristles.
        if (g > 1) {
            m.ovo(-0.4, -10, 3.6, 3.2, "ink+1", {.n = 2.8});
            m.placa({{-2, -12}, {0, -17}, {2, -12}}, "ink+1", {.tom = 4});
        }
    }
}
