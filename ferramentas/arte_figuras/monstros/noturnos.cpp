/*
 * Draws three monsters, each with one function that lays shapes on a Solido from back to front, so
 * that what comes later covers what came before. Each sets its size by grade, picks its colours
 * and then splits by view. frente() also holds for the view from behind, so the other branch is
 * the profile, where the body faces -x. Heights are negative numbers that rise from the ground
 * near 0. The grade is compared as 0, 1 and 2 and adds wings, spikes or things to hold to the same
 * body.
 */
#include "ferramentas/arte_figuras/monstros/familias.h"

#include <cmath>
#include <numbers>

using enum Solido::Olho;

// Heirs who live on interest.
void vampiro(Solido& m) {
    m.tamanho(m.grau(1, 1.15, 1.3));
    const double g = m.grau();
    const Tinta pele = m.cor("pele", "snow", "snow", "violet+1");
    const Tinta pano = m.cor("pano", "rose", "violet", "ember");
    // Collar, shirt, wings and cape edges hang on this height, while the head, the legs and the
    // trunk oval have fixed numbers. Changing it alone would pull the collar away from the head.
    const double ombro = -14;
    // The marks have to follow the drawing by hand. In profile the head oval sits at (-1.4, -18.6)
    // with radius 5, so its top is this -23.6, and the hand mark is the centre of the hand oval:
    // ombro + 4.6 = -9.4.
    m.marcar_cabeca(m.frente() ? 0 : -1.4, -23.6);
    m.marcar_mao(m.frente() ? -9 : -6.4, m.frente() ? -6 : -9.4);
    const Tinta cabelo = m.cor("cabelo", "ink", "ink", "snow");
    const Tinta capa = m.cor("capa", "ink");
    const std::vector<Vetor> asa = {{2, ombro + 5},    {7, ombro - 5},    {12, ombro - 9},
                                    {19, ombro - 6},   {16, ombro - 3},   {17.4, ombro + 2},
                                    {13.6, ombro + 1}, {12.6, ombro + 6}, {9, ombro + 4}};
    // Only grade 2 has wings, and they come before the body so that it covers their roots. All
    // points lie on one side: placas puts them on both, placa gives the single wing of the
    // profile.
    if (g > 1) m.frente() ? m.placas(asa, "violet-1") : m.placa(asa, "violet-1");
    if (m.frente()) {
        m.placa({{-5, ombro},
                 {5, ombro},
                 {9, -8},
                 {11, -1},
                 {7, -2.4},
                 {4, 0},
                 {0, -1.5},
                 {-4, 0},
                 {-7, -2.4},
                 {-11, -1},
                 {-9, -8}},
                pano, {.tom = 2});
        for (double k : {-1.0, 1.0}) {
            m.perna(k > 0, {k * 2, -6}, {k * 2.2, -1}, 1.5, 1.2, capa);
            // The shoe takes the step of the same leg index as perna, or it would part from its
            // leg.
            m.ovo(k * 2.4, -0.9 + m.passo(k > 0).y, 1.9, 1, "ink-1");
        }
        m.ovo(0, -9.6, 4.4, 5.2, capa, {.n = 2.6});
        m.placa({{-1.6, ombro}, {1.6, ombro}, {1, -8}, {-1, -8}}, "snow", {.tom = 4, .sombra = false});
        m.placa({{-1.5, ombro + 1.4}, {1.5, ombro + 1.4}, {0, ombro + 4}}, "rose",
                {.tom = 3, .sombra = false});
        m.placas({{4, ombro + 1}, {9, -6}, {11, -1.4}, {7.4, -3}, {5, -7}}, capa, {.tom = 2});
        m.placas({{1, ombro + 2}, {8, ombro - 6}, {7, ombro + 2.5}}, pano, {.tom = 3});
        m.ovo(0, -18.6, 5, 5, pele, {.n = 2.3, .tom = 3});
        m.placas({{4.4, -18}, {8, -21}, {5, -16}}, pele);
        m.placa({{-5.3, -17},
                 {-5.4, -21},
                 {-3, -24.4},
                 {3, -24.4},
                 {5.4, -21},
                 {5.3, -17},
                 {4.2, -20},
                 {1.6, -21.2},
                 {0, -18.8},
                 {-1.6, -21.2},
                 {-4.2, -20}},
                cabelo, {.tom = 2});
        // The view from behind runs through this branch too, so the back of the head is an extra
        // oval of hair over the skin.
        if (m.costas()) m.ovo(0, -19, 5.2, 4.6, cabelo, {.tom = 2, .sombra = false});
        m.olhos(0, -18, 3, g < 2 ? "rose" : "gold", m.grau(Obliquo, Obliquo, Feroz));
        m.estampa("KKKK\nW..W", 0, -14.9, {capa});
        if (g > 0) m.estampa("z", 0, ombro + 2, {"gold", "gold", "gold", pano});
    } else {
        m.placa({{-1, ombro}, {5, ombro}, {8, -8}, {12, -1}, {8, -2.4}, {5, 0}, {1, -1.5}, {-3, -1}}, pano,
                {.tom = 2});
        m.perna(1, {1.5, -6}, {2, -1}, 1.5, 1.2, capa, 2);
        m.perna(0, {-1, -6}, {-1.2, -1}, 1.5, 1.2, capa);
        m.ovo(-1.8 + m.passo(0).x, -0.9 + m.passo(0).y, 2.2, 1, "ink-1");
        m.ovo(0, -9.6, 3.6, 5.2, capa, {.n = 2.6});
        m.placa({{0, ombro + 1}, {6, ombro + 1}, {9, -7}, {11, -1.4}, {6, -2.6}, {2, -6}}, capa, {.tom = 2});
        m.membro({0, ombro + 3}, {-5, ombro + 5}, 1.5, 1.2, capa);
        m.ovo(-6.4, ombro + 4.6, 1.5, 1.2, pele);
        m.ovo(-1.4, -18.6, 5, 5, pele, {.n = 2.3});
        m.placa({{-6, -20.6},
                 {-4, -24.4},
                 {2, -24.4},
                 {4.6, -20},
                 {4.4, -15},
                 {1.6, -15.6},
                 {1.4, -19},
                 {-1.6, -21}},
                cabelo, {.tom = 2});
        m.placa({{1, -18}, {5, -21}, {2.6, -16}}, pele);
        m.placa({{1, ombro + 2}, {7, ombro - 6}, {6, ombro + 2.5}}, pano, {.tom = 3});
        m.olhos(-4.4, -18, 0, g < 2 ? "rose" : "gold", m.grau(Obliquo, Obliquo, Feroz));
        m.estampa("KKK\n.W.", -4.4, -14.9, {capa});
    }
}

// Guests and clerks that were never finished.
void fantasma(Solido& m) {
    m.tamanho(m.grau(1, 1.2, 1.42));
    const double g = m.grau();
    const Tinta pele = m.cor("pele", "snow", "teal", "violet");
    // The lean in profile: the head mark moves by half of it (-0.75), the face by 2.6 times as
    // much (-3.9). From the front it is 0, so the same expressions serve both views.
    const double x = m.frente() ? 0 : -1.5;
    m.marcar_cabeca(x * 0.5, -21);
    m.marcar_pescoco(x * 0.5, -9, 6.4);
    m.marcar_mao(m.frente() ? -8 : -5, -11);
    const std::vector<Vetor> de_frente = {{-6.4, -12}, {6.4, -12}, {6.6, -6}, {8.6, -3},
                                          {5, -4},     {4, -1.6},  {1.4, -4}, {-1, -1},
                                          {-3, -4.4},  {-6, -2.4}, {-6.6, -6}};
    const std::vector<Vetor> de_lado = {{-6, -12}, {6, -12},  {7, -7},    {12, -3}, {7, -4}, {6, -1.4},
                                        {3, -4},   {1, -1.4}, {-2, -4.6}, {-5, -3}, {-6, -7}};
    m.placa(m.frente() ? de_frente : de_lado, pele);
    // Spans y -21 to -7 and so hides the straight upper edge of the sheet at -12; its top is the
    // height given to marcar_cabeca.
    m.ovo(0, -14, 6.8, 7, pele, {.sombra = false});
    if (g > 1) {
        // Here k is the x of a spike and h the height of its tip: {0, -27} stands on y -18 from x
        // -2.4 to 2.4 and ends at (1.4, -27), bent to the right.
        for (const auto& [k, h] : std::vector<Vetor>{{-4.4, -24}, {0, -27}, {4.4, -24.6}})
            m.placa({{k - 2.4, -18}, {k - 1.4, h + 3}, {k + 1.4, h}, {k + 0.8, h + 3.4}, {k + 2.4, -18}},
                    pele, {.tom = 4});
        m.ovo(0, -14.4, 6.4, 6, pele, {.sombra = false});
    }
    if (m.frente()) {
        for (double k : {-1.0, 1.0}) m.ovo(k * 8, -11, 2.4, 1.7, pele);
    }
    m.estampa(m.frente()
                  ? m.grau("KK..KK\nKK..KK\n......\n..KK..\n..KK..",
                           "KKK..KKK\nKxK..KxK\n.KK..KK.\n........\n..KKKK..\n..KKKK..",
                           "K......K\nKKK..KKK\nKxzKKzxK\n.KK..KK.\n........\n.KWKKWK.\n.KKKKKK.\n..WKKW..")
                  : m.grau("KK\nKK\n..\nK.\nK.", "KKK\nxKK\nKK.\n...\nKK.\nKK.",
                           "..K\nKKK\nzxK\nKK.\n...\nWKK\nKKK\nWK."),
              x * 2.6, -13, {pele, pele, pele, m.grau("sea", "gold", "ember")});
    if (m.perfil()) m.ovo(-4, -8.6, 2.6, 1.6, pele);
    if (g > 0) {
        // Five beads at x -5.2, -2.6, 0, 2.6 and 5.2. The outer ones sit at y -7.6, the next at
        // -6.8 and the middle one at -6, so the chain sags.
        for (double k = -2; k < 3; ++k) m.ovo(k * 2.6, -6 + std::abs(k) * -0.8, 1.1, 0.9, "ink+1");
    }
    if (g > 1) m.molde("held", "lantern", m.frente() ? -8 : -5, -7, {"ink+1", "wood", "gold", "ember"});
}

// Left-over pieces of the shadow.
void demonio(Solido& m) {
    m.tamanho(m.grau(1.05, 1.2, 1.36));
    const double g = m.grau();
    const Tinta pele = m.cor("pele", "ember-1", "rose-1", "ink");
    const Tinta asa = m.cor("asa", "ember-2", "violet-1", "ember-1");
    const Tinta enfeite = m.cor("enfeite", "gold", "ember", "ember");
    // Goes to bipede as .atras because the wings hang from the shoulder height, which this
    // function only learns when bipede returns; drawn then, wings and tail would lie over the
    // body.
    const auto atras = [&](double, double, double ombro) {
        const std::vector<Vetor> P = {{2, ombro + 4},  {7, ombro - 6},    {12, ombro - 9},
                                      {18, ombro - 5}, {15.5, ombro - 2}, {17, ombro + 3},
                                      {13, ombro + 2}, {12, ombro + 7},   {8, ombro + 5}};
        if (m.frente())
            m.placas(P, asa);
        else
            m.placa(P, asa);
        m.membro({3, -5}, {10, -2}, 1.2, 0.9, pele);
    };
    const auto [cx, cy, ombro] = m.bipede(pele, {.perna = 5.4,
                                                 .tronco = 9,
                                                 .largura = 6,
                                                 .braco = 6,
                                                 .cabeca = 4.8,
                                                 .curva = 0.6,
                                                 .pes = "ink-1",
                                                 .grossura_braco = 2,
                                                 .grossura_perna = 2.2,
                                                 .tanga = g < 2 ? "ink-1" : "ember-2",
                                                 .atras = atras});
    if (m.frente()) {
        m.estampa(g > 0 ? ".x..x.\nx.xx.x\n..xx..\n.x..x." : "2..2\n.22.\n2..2", 0, ombro + 5,
                  {pele, pele, pele, enfeite});
        // The radius repeats the .cabeca = 4.8 given to bipede; change both together, here and in
        // profile.
        m.ovo(0, cy, 4.8, 4.8, pele, {.n = 2.3});
        m.placas({{2.6, cy - 3}, {7, cy - 5}, {8.4, cy - 11}, {10, cy - 5}, {7, cy - 1}, {4.4, cy - 0.6}},
                 g < 2 ? "sand" : "ink+1", {.tom = 4});
        m.olhos(0, cy, 2.6, enfeite, m.grau(Obliquo, Feroz, Feroz));
        m.estampa("KWKKWK\n.KKKK.", 0, cy + 3.2, {pele});
        if (g > 0) m.arma("greatsword", -7.8, ombro + 8.4, 7, {"ember+1"});
    } else {
        m.ovo(cx, cy, 4.8, 4.8, pele, {.n = 2.3});
        m.olhos(cx - 2.8, cy, 0, enfeite, m.grau(Obliquo, Feroz, Feroz));
        m.estampa("WKKK\nKKK.", cx - 3.2, cy + 3.2, {pele});
        m.placa({{cx - 1, cy - 3}, {cx + 3, cy - 6}, {cx + 2, cy - 12}, {cx + 6, cy - 6}, {cx + 4, cy - 1}},
                g < 2 ? "sand" : "ink+1", {.tom = 4});
        // Needed at grade 0 too, although only the sword uses the result: this call puts in the
        // near arm and returns where its hand is.
        const auto [x, y] = m.braco_proximo(ombro, 6, 0.6, pele, 2);
        if (g > 0) {
            m.arma("greatsword", x - 1, y, 7, {"ember+1"});
            // The fist is painted once more over the grip, so that the hand closes around the
            // sword.
            m.ovo(x, y, 2, 1.8, pele);
        }
    }
}
