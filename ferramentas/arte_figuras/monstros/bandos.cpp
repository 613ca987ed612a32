/*
 * Draws four two-legged monsters on a Solido, one free function per kind, with no state kept
 * between them except what sits in the canvas itself. Each sets its size, reads the grade and its
 * colours, and lets bipede build legs, trunk and arms. What bipede hands back, the head centre and
 * shoulder height, anchors nearly all that follows: head, face, horns, armour and weapon. The work
 * then splits on frente, since the two views share few shapes. Order matters throughout, because
 * parts are laid from back to front and later ones hide the roots of earlier ones.
 */
#include "ferramentas/arte_figuras/monstros/familias.h"

#include <cmath>
#include <numbers>

using enum Solido::Olho;

// Lies in the sun and takes it personally.
void lagarto(Solido& m) {
    m.tamanho(m.grau(1.08, 1.22, 1.38));
    // The grade serves both as a switch (g > 0, g < 2) and as a length. Since y grows downward,
    // the crest tip at cy - 8.6 - g * 0.6 climbs from 8.6 above the head centre at grade 0 to 9.8
    // at grade 2.
    const double g = m.grau();
    const Tinta pele = m.cor("pele", "grass", "teal", "ember-1");
    const Tinta ventre = m.cor("ventre", "moss+1", "sand", "gold");
    const Tinta pano = m.cor("pano", "wood", "rose", "ink");
    const Tinta enfeite = m.cor("enfeite", "rose", "ember", "gold");
    const Tinta queixo = m.cor("queixo", "moss+1", "teal+1", "ember");
    // Handed to bipede as a callback, because these parts belong behind the body yet need a
    // shoulder height that is not known until bipede works it out. It captures by reference, so it
    // must not outlive this call. The spear is drawn here in the side view and after the head in
    // the front one, never in both.
    const auto atras = [&](double, double, double ombro) {
        if (m.frente()) {
            // The two tail pieces share the point 9, -3 and the thickness 1.4 there, so the taper
            // from 2.2 to 0.7 shows no step. Move one end and the other must follow.
            m.membro({3, -5}, {9, -3}, 2.2, 1.4, pele);
            m.membro({9, -3}, {12, -6}, 1.4, 0.7, pele);
        } else {
            m.membro({2, -5}, {8, -2.5}, 2.6, 1.7, pele);
            m.membro({8, -2.5}, {13, -4}, 1.7, 0.7, pele);
            m.arma("spear", -5, ombro + 7, 0, {"ink+1"});
        }
    };
    // Designated initialisers have to keep the order in which the struct declares its members, so
    // a new option cannot just go at the end of the list.
    const auto [cx, cy, ombro] = m.bipede(pele, {.perna = 5,
                                                 .tronco = 8,
                                                 .largura = 4.4,
                                                 .braco = 5,
                                                 .cabeca = 5.6,
                                                 .curva = 0.3,
                                                 .ventre = ventre,
                                                 .tanga = pano,
                                                 .atras = atras});
    if (m.frente()) {
        m.placas({{3, cy - 1}, {8.6 + g * 0.6, cy - 5}, {7, cy - 0.6}, {8, cy + 2}, {4, cy + 2.6}}, enfeite,
                 {.tom = 3});
        m.placa({{-1.6, cy - 3}, {0, cy - 8.6 - g * 0.6}, {1.8, cy - 3}}, enfeite, {.tom = 4});
        m.ovo(0, cy, 5, 4.4, pele);
        m.face(0, cy + 2.8, 4.2, 2.6, queixo, {.n = 2.6, .tom = 3});
        m.estampa("K..K", 0, cy + 2, {pele});
        m.estampa(g > 0 ? "KWKKWK" : "KWKKWK", 0, cy + 4.3, {pele});
        m.olhos(0, cy - 0.8, 3.4, g < 2 ? "gold" : "grass", m.grau(Obliquo, Obliquo, Feroz));
        m.arma("spear", -6.4, ombro + 7.4, 0, {"ink+1"});
        // The fist sits 0.2 below the spear's anchor and is drawn after it, so the fingers close
        // over the shaft.
        m.ovo(-6.4, ombro + 7.6, 1.6, 1.4, pele);
        if (g > 0) m.molde("shield", "buckler", 7.4, ombro + 7, {"gold", pano, "gold"});
    } else {
        // Gives 3, 4 or 5 crest plates for grades 0, 1 and 2. Each starts 1.5 further right and
        // 1.7 lower than the last, which walks them down the back of the skull. They come before
        // the head so that it covers their roots.
        for (double k = 0; k < 3 + g; ++k)
            m.placa({{cx + 1 + k * 1.5, cy - 4.4 + k * 1.7},
                     {cx + 5 + k * 1.7, cy - 6.4 + k * 2.2},
                     {cx + 3.6 + k * 1.5, cy - 1.5 + k * 2}},
                    enfeite, {.tom = 4});
        m.ovo(cx, cy, 4.9, 4.3, pele);
        m.ovo(cx - 4.8, cy + 0.9, 4.2, 2, pele, {.n = 2.6, .sombra = false});
        m.ovo(cx - 4.2, cy + 3, 3.8, 1.3, queixo, {.n = 2.6});
        m.estampa("WKWKWK", cx - 5, cy + 2.4, {pele});
        m.estampa("K", cx - 7.8, cy + 0.2, {pele});
        m.olhos(cx - 2, cy - 1.2, 0, g < 2 ? "gold" : "grass", m.grau(Obliquo, Obliquo, Feroz));
        // The near arm ends close to -5, ombro + 7, where atras already put the spear, and the
        // hand then covers the grip. These numbers are tied to that callback by hand: shift the
        // spear and both lines must shift too.
        m.membro({0.8, ombro + 2.4}, {-4.4, ombro + 6.6}, 1.8, 1.4, pele);
        m.ovo(-4.8, ombro + 7, 1.7, 1.5, pele);
    }
}

// A spark of lamp oil with opinions.
void diabrete(Solido& m) {
    m.tamanho(m.grau(0.8, 1, 1.2));
    const double g = m.grau();
    const Tinta pele = m.cor("pele", "rose", "ember", "violet");
    const Tinta asa = m.cor("asa", "rose-1", "ember-2", "violet-1");
    const auto atras = [&](double, double, double ombro) {
        // Stretches the wings by 15% per grade: the outer tip at 14 * k lies at 14, 16.1 or 18.2.
        // Points next to the body, such as 2 and 7, are left unscaled so that bigger wings stay
        // rooted at the same place on the back.
        const double k = 1 + g * 0.15;
        if (m.frente()) {
            m.placas({{2, ombro + 3},
                      {8 * k, ombro - 5 * k},
                      {14 * k, ombro - 4 * k},
                      {12 * k, ombro},
                      {13 * k, ombro + 4},
                      {9, ombro + 3},
                      {7, ombro + 7}},
                     asa);
            m.membro({2, -4}, {8, -2}, 0.8, 0.7, pele);
            m.placa({{7, -3.5}, {11, -3.5}, {8.4, 0}}, pele);
        } else {
            m.placa({{1, ombro + 3},
                     {5 * k, ombro - 6 * k},
                     {12 * k, ombro - 6 * k},
                     {10 * k, ombro - 1},
                     {12 * k, ombro + 3},
                     {7, ombro + 3},
                     {4, ombro + 7}},
                    asa);
            m.membro({2, -4}, {8, -3}, 0.8, 0.7, pele);
            m.placa({{7, -5}, {11, -4.5}, {8.4, -1}}, pele);
        }
        // Drawn from the callback so that the near hand, added last in the side view, can cover
        // the handle. The front view draws its own fork after the face; grade 0 goes unarmed in
        // both.
        if (m.perfil() && g > 0) m.arma("fork", -5, ombro + 6.6, 0, {"ink+1"});
    };
    const auto [cx, cy, ombro] = m.bipede(pele, {.perna = 4,
                                                 .tronco = 6,
                                                 .largura = 4,
                                                 .braco = 4,
                                                 .cabeca = 6,
                                                 .ventre = m.grau("rose+1", "gold", "rose"),
                                                 .grossura_braco = 1.3,
                                                 .grossura_perna = 1.5,
                                                 .atras = atras});
    // Split from the larger front branch below because the ears must come before the head: their
    // roots at x 4.5 to 5 fall inside its half-width of 5.8 and vanish under it.
    if (m.frente()) m.placas({{4.5, cy + 1}, {10, cy - 3}, {5, cy + 3.4}}, pele);
    m.ovo(cx, cy, 5.8, 5, pele);
    if (m.frente()) {
        m.placas({{1.8, cy - 4}, {4.6, cy - 6.4}, {6, cy - 10 - g}, {8, cy - 6.4}, {5.4, cy - 2.4}}, "sand",
                 {.tom = 4});
        m.olhos(0, cy + 0.2, 3, "gold", m.grau(Redondo, Obliquo, Feroz));
        m.estampa("KWKKWK", 0, cy + 3.4, {pele});
        if (g > 0) m.arma("fork", -5.6, ombro + 6.6, 0, {"ink+1"});
    } else {
        // The horn tip uses the same cy - 10 - g as in the front view, so a horn keeps its height
        // of 10, 11 or 12 when the monster turns.
        m.placa({{cx - 1, cy - 4}, {cx - 2, cy - 10 - g}, {cx + 2, cy - 4}}, "sand", {.tom = 4});
        // Here the ear comes after the head, unlike in the front view, because this is the near
        // one and lies on top of the skull.
        m.placa({{cx + 1, cy}, {cx + 7, cy - 3.4}, {cx + 2.4, cy + 2.4}}, pele);
        m.olhos(cx - 3.2, cy + 0.2, 0, "gold", m.grau(Redondo, Obliquo, Feroz));
        m.estampa("KWKK", cx - 3.4, cy + 3.4, {pele});
        m.membro({0.6, ombro + 2.4}, {-4.4, ombro + 6}, 1.4, 1.1, pele);
        m.ovo(-4.8, ombro + 6.6, 1.5, 1.3, pele);
    }
}

// Ears wider than the body.
void goblin(Solido& m) {
    m.tamanho(m.grau(0.85, 1.02, 1.22));
    const double g = m.grau();
    const Tinta pele = m.cor("pele", "grass+1", "moss", "teal");
    const Tinta pano = m.cor("pano", "wood", "rose", "ink+1");
    const auto [cx, cy, ombro] = m.bipede(pele, {.pano = pano,
                                                 .perna = 4,
                                                 .tronco = 6.5,
                                                 .largura = 4.4,
                                                 .braco = 4.5,
                                                 .cabeca = 6,
                                                 .pes = "wood",
                                                 .tanga = m.grau("wood-1", "wood", "ink")});
    if (m.frente()) {
        // The ear tips reach 12.5, twice the head's half-width of 6.2. The rose lining has to
        // follow the ear and precede the head, or it would be hidden or stick out over the cheek.
        m.placas({{4, cy + 1}, {12.5, cy - 4}, {11, cy}, {5, cy + 3.6}}, pele);
        m.placas({{6, cy + 1}, {10.6, cy - 2.2}, {6, cy + 2}}, "rose", {.tom = 3, .sombra = false});
        m.ovo(0, cy, 6.2, 5.2, pele, {.n = 2.3});
        m.olhos(0, cy, 3, g < 2 ? "gold" : "rose", m.grau(Redondo, Obliquo, Feroz));
        m.estampa("34\n33", 0.3, cy + 1.6, {pele}, true);
        m.estampa(g > 0 ? "KWKKKWK" : "KKKKW", 0, cy + 3.8, {pele});
        m.arma(m.grau("dagger", "axe", "axe"), -5.8, ombro + 7.2, m.grau(7, 0, 0));
        // The full helmet oval would run from cy - 6.2 to cy + 0.6 and cover the eyes at cy;
        // so_acima cuts it at cy - 1.8 and leaves them free. Its half-width of 6.3 just clears the
        // head's 6.2, so no skin shows at the sides.
        if (g > 0) m.ovo(0, cy - 2.8, 6.3, 3.4, m.grau("ember-1", "ember-1", "gold"), {.so_acima = cy - 1.8});
        if (g > 0) m.placas({{4, cy - 4}, {7.4, cy - 9}, {6.6, cy - 2.4}}, "sand", {.tom = 4});
        if (g > 1) m.placas({{4, ombro + 3.5}, {6, ombro - 1.5}, {9, ombro + 3}}, "ink+1", {.tom = 4});
    } else {
        m.ovo(cx, cy, 6, 5.2, pele, {.n = 2.3});
        m.placa({{cx - 5, cy}, {cx - 9.6, cy + 2}, {cx - 5, cy + 2.8}}, pele, {.tom = 3, .sombra = false});
        m.olhos(cx - 3, cy - 0.2, 0, g < 2 ? "gold" : "rose", m.grau(Redondo, Obliquo, Feroz));
        m.estampa("KWKK", cx - 3.4, cy + 3.8, {pele});
        if (g > 0) {
            m.ovo(cx, cy - 2.8, 6.3, 3.4, m.grau("ember-1", "ember-1", "gold"), {.so_acima = cy - 1.8});
            m.placa({{cx - 1, cy - 5}, {cx - 1, cy - 10}, {cx + 2, cy - 4.6}}, "sand", {.tom = 4});
        }
        // The near ear waits until the helmet is on, so it hangs over the metal instead of being
        // swallowed by it.
        m.placa({{cx + 0.4, cy + 1.6}, {cx + 9.4, cy - 4}, {cx + 8, cy}, {cx + 2.6, cy + 3.6}}, pele);
        // The 4.5 repeats the braco given to bipede, so both arms are equally long; change them
        // together. The hand position that comes back places the weapon, then the fist on top of
        // it.
        const auto [x, y] = m.braco_proximo(ombro, 4.5, 0.4, pele, 1.5);
        m.arma(m.grau("dagger", "axe", "axe"), x - 0.6, y - 0.4, 6);
        m.ovo(x, y, 1.6, 1.4, pele);
    }
}

// Pirates and debt collectors, fully unionised.
void orc(Solido& m) {
    m.tamanho(m.grau(1, 1.16, 1.34));
    const double g = m.grau();
    const Tinta pele = m.cor("pele", "moss", "grass", "ink+1");
    const Tinta pano = m.cor("pano", "wood", "ink+1", "rose");
    // Grade 0 passes its skin colour as the cloth and so goes bare-chested. The real pano is still
    // needed, since the shoulder pad uses it at all grades.
    const auto [cx, cy, ombro] = m.bipede(pele, {.pano = !g ? pele : pano,
                                                 .perna = 5,
                                                 .tronco = 9,
                                                 .largura = 6.4,
                                                 .braco = 6,
                                                 .cabeca = 4.8,
                                                 .curva = 1.2,
                                                 .pes = "wood-1",
                                                 .grossura_braco = 2.3,
                                                 .grossura_perna = 2.4,
                                                 .tanga = m.grau("wood", "wood-1", "ink")});
    if (m.frente()) {
        if (g == 0) m.membro({-5, ombro + 3}, {4, -6}, 0.8, 0.8, "wood");
        // The sign k mirrors the pads by hand because the lowest grade wears just one: at grade 0
        // only k = -1 passes the test, giving a pad at x = -7 with its spike tip at -9.4. Higher
        // grades get both sides.
        for (double k : {-1.0, 1.0}) {
            if (g > 0 || k < 0) {
                m.ovo(k * 7, ombro + 2.6, 3.3, 2.6, pano, {.n = 2.6});
                m.placa({{k * 7, ombro + 1}, {k * 9.4, ombro - 3.4}, {k * 9.6, ombro + 2}}, "sand",
                        {.tom = 4});
            }
        }
        m.ovo(0, cy, 5, 4.6, pele, {.n = 2.3});
        m.face(0, cy + 3, 4.4, 2.5, pele, {.n = 2.6, .sombra = false});
        m.placas({{4.4, cy}, {8, cy - 2.4}, {4.8, cy + 2}}, pele);
        m.olhos(0, cy - 0.4, 2.6, g < 2 ? "rose" : "gold", m.grau(Obliquo, Obliquo, Feroz));
        m.estampa("W....W\nWKKKKW", 0, cy + 3.2, {pele});
        if (g < 2)
            m.placa({{-1.4, cy - 4}, {0, cy - 9}, {1.8, cy - 4}}, "ink", {.tom = 2});
        else
            m.placas({{3, cy - 3}, {7, cy - 9}, {5.4, cy - 2}}, "sand", {.tom = 4});
        m.arma(m.grau("axe", "axe", "hammer"), -8.6, ombro + 9, 0);
    } else {
        m.ovo(cx, cy, 5, 4.6, pele, {.n = 2.3});
        m.ovo(cx - 1.6, cy + 3, 4, 2.4, pele, {.n = 2.6, .sombra = false});
        m.olhos(cx - 2.8, cy - 0.4, 0, g < 2 ? "rose" : "gold", m.grau(Obliquo, Obliquo, Feroz));
        m.estampa("W...\nWKKK", cx - 3.4, cy + 3.2, {pele});
        m.placa({{cx + 1, cy + 0.6}, {cx + 5, cy - 2.4}, {cx + 2.4, cy + 2.6}}, pele);
        if (g < 2)
            m.placa({{cx - 1, cy - 4}, {cx + 1.4, cy - 9}, {cx + 3, cy - 3.6}}, "ink", {.tom = 2});
        else
            m.placa({{cx - 1.6, cy - 3.4}, {cx - 2.4, cy - 10}, {cx + 1.6, cy - 4}}, "sand", {.tom = 4});
        // Length 6, bend 1.2 and thickness 2.3 repeat braco, curva and grossura_braco from the
        // bipede call. Change one without the other and the near arm no longer matches the far
        // one.
        const auto [x, y] = m.braco_proximo(ombro, 6, 1.2, pele, 2.3);
        // The pad goes over the finished arm to hide where it meets the shoulder; then come spike,
        // weapon and, last, the fist around the handle.
        m.ovo(-0.4, ombro + 2.8, 3.4, 2.7, pano, {.n = 2.6});
        m.placa({{-1, ombro + 1}, {1.4, ombro - 3.8}, {2, ombro + 2}}, "sand", {.tom = 4});
        m.arma(m.grau("axe", "axe", "hammer"), x - 0.6, y - 1, 6);
        m.ovo(x, y, 2, 1.8, pele);
    }
}
