/*
 * Draws a golem of stone blocks, a skeleton and a zombie on a Solido, one function each, with
 * later shapes covering earlier ones. Size and colours come first, then the body is built
 * separately for the front, which includes the view from behind, and for the profile, which faces
 * -x. The golem and the skeleton place each part by fixed numbers; the zombie lets bipede build
 * the trunk and hangs the rest on the head centre and shoulder height it returns. Higher grades
 * add to the body: crystals, armour, a crown, bones that stick out.
 */
#include "ferramentas/arte_figuras/monstros/familias.h"

#include <cmath>
#include <numbers>

using enum Solido::Olho;

// Boundary stones that walked off.
void golem(Solido& m) {
    m.tamanho(m.grau(1, 1.2, 1.4));
    const double g = m.grau();
    const Tinta pele = m.cor("pele", "stone", "stone", "ink+1");
    const Tinta enfeite = m.cor("enfeite", "moss", "gold", "ember");
    m.marcar_cabeca(m.frente() ? 0 : -4, -23);
    m.marcar_pescoco(m.frente() ? 0 : -2.5, -16, 5);
    // From the front this is the centre of the fist drawn below with k = -1, (-10.5, -6.5); if the
    // fist moves, the mark has to move with it.
    m.marcar_mao(m.frente() ? -10.5 : -1, -6.5);
    if (m.frente()) {
        // From the front a step shows only as a lifted foot, so just its y is used; the profile
        // adds x as well.
        for (double k : {-1.0, 1.0}) m.ovo(k * 4, -3 + m.passo(k > 0).y, 3, 3.4, pele, {.n = 4});
        m.ovo(0, -12, 8, 7, pele, {.n = 3.4});
        for (double k : {-1.0, 1.0}) {
            m.ovo(k * 10, -13, 3.2, 3.6, pele, {.n = 3});
            m.ovo(k * 10.5, -6.5, 3.8, 4, pele, {.n = 3.4});
        }
        m.ovo(0, -19.5, 4.6, 4, pele, {.n = 4});
        // At grade 0 enfeite is by default the moss on the shoulders, so the eyes take teal. From
        // grade 1 on there is no moss, and enfeite lights the eyes instead.
        m.estampa(g > 0 ? "K...K\nxK.Kx\nzx.xz\n.....\n.KKK." : "xx.xx\nzx.xz\n.....\n.KKK.", 0, -19,
                  {pele, pele, pele, g > 0 ? enfeite : "teal"});
        // Grade 0 has a crack running down to the left, in a darker skin colour; later grades have
        // a core with x and z, which takes its accent from the fourth colour.
        m.estampa(g > 0 ? ".x.\nxzx\nxzx\n.x." : "..3\n.3.\n.3.\n3..", 0, -12,
                  {g < 2 ? pele.mais(-2) : "ink", pele, pele, enfeite});
        for (double k : {-1.0, 1.0}) {
            if (g == 0) m.estampa("343\n434\n.3.", k * 9.5, -16, {enfeite}, true);
        }
        // Grades add up: grade 1 has this pair on the shoulders, grade 2 keeps it and gets two
        // more pairs.
        if (g > 0) m.placas({{8, -15}, {13, -21}, {13, -14}}, pele, {.tom = 4});
        if (g > 1) {
            m.placas({{2, -23}, {5, -29}, {5, -21}}, pele, {.tom = 4});
            m.placas({{11, -14}, {17, -17}, {14, -10}}, pele, {.tom = 4});
        }
    } else {
        // From far to near: the leg and fist of the far side come first, in the darker tone 2,
        // then the near leg, the trunk and the head, and last the near shoulder and fist. Another
        // order would put the far fist in front of the trunk.
        m.ovo(3 + m.passo(1).x, -3 + m.passo(1).y, 3, 3.4, pele, {.n = 4, .tom = 2});
        m.ovo(-7, -7, 3.4, 3.8, pele, {.n = 3.4, .tom = 2});
        m.ovo(-2.5 + m.passo(0).x, -3 + m.passo(0).y, 3.2, 3.4, pele, {.n = 4});
        m.ovo(0, -12, 6.4, 7, pele, {.n = 3.4});
        m.ovo(-4, -19.5, 4.4, 4, pele, {.n = 4});
        m.estampa(g > 0 ? "K..\nxK." : "xx.", -6, -20, {pele, pele, pele, g > 0 ? enfeite : "teal"});
        m.estampa("KKK", -6.5, -17.5, {pele});
        m.ovo(1, -13.5, 3.4, 3.8, pele, {.n = 3});
        m.ovo(-0.5, -6.5, 3.9, 4.2, pele, {.n = 3.4});
        if (g == 0) m.estampa("343\n434\n.3.", 1, -16.5, {enfeite}, true);
        if (g > 0) m.placa({{0, -16}, {5, -22}, {5, -14}}, pele, {.tom = 4});
        if (g > 1) {
            m.placa({{-2, -22}, {1, -29}, {1, -21}}, pele, {.tom = 4});
            m.estampa("xzx\n.x.", 3, -9, {pele, pele, pele, enfeite});
        }
    }
}

// Witnesses who died before they were heard.
void esqueleto(Solido& m) {
    m.tamanho(m.grau(1, 1.15, 1.35));
    const double g = m.grau();
    const Tinta pele = m.cor("pele", "sand+1", "snow", "sand");
    const Tinta olhos = m.cor("olhos", "rose", "sea", "ember");
    const Tinta capa = m.cor("pano", "rose-1", "rose-1", "rose-1");
    const double lado = m.frente() ? 0 : -1;
    // The cape comes before any bone so that the ribs and legs stay visible in front of it.
    if (g > 1 && m.frente())
        m.placa({{-8, -15}, {8, -15}, {10, -1}, {5, -3}, {0, -1}, {-5, -3}, {-10, -1}}, capa);
    if (g > 1 && m.perfil()) m.placa({{0, -15}, {6, -14}, {10, -1}, {5, -2}, {2, -2}}, capa);
    for (double k : {-1.0, 1.0}) {
        // In profile the legs stand closer together, 1.8 from the middle instead of 2.4, and the
        // one with k = 1 is darker because it is the far one. The foot also moves 1 towards the
        // face: for k = -1 it rests at x -2.8.
        const double o = m.frente() ? k * 2.4 : k * 1.8;
        const Vetor passo = m.passo(k > 0);
        m.perna(k > 0, {o, -6}, {o, -1.5}, 0.9, 0.9, pele, k < 0 || m.frente() ? 3 : 2);
        m.ovo(o - (m.frente() ? 0 : 1) + passo.x, -0.9 + passo.y, 1.7, 0.9, pele);
    }
    m.ovo(lado * 0, -6.5, 3.2, 1.6, pele);
    // The spine goes in before the ribs, which are stamped across it.
    m.membro({0, -13}, {0, -7}, 0.8, 0.8, pele, {.tom = 2});
    if (m.frente()) {
        if (g < 1)
            m.estampa("3344443\n1111111\n3344443\n1111111\n.34443.", 0, -11, {pele});
        else
            m.estampa("334444333\n.1111111.\n334444333\n.1111111.\n.3344433.\n..11111..", 0, -11, {pele});
        for (double k : {-1.0, 1.0}) {
            // Upper arm and forearm share the elbow at (k * 6.2, -9.5); move it in both calls or
            // the arm breaks apart.
            m.membro({k * 4.6, -13}, {k * 6.2, -9.5}, 0.95, 0.8, pele);
            m.membro({k * 6.2, -9.5}, {k * 6.4, -6.8}, 0.8, 0.8, pele);
            m.ovo(k * 6.4, -6.2, 1.3, 1.2, pele);
        }
    } else {
        m.membro({-1, -12.5}, {-6, -9}, 0.8, 0.8, pele, {.tom = 2});
        m.estampa("34443\n11111\n34443\n11111\n.3443", 0, -11, {pele});
        m.membro({0.5, -12.5}, {-1, -9}, 0.95, 0.8, pele);
        m.membro({-1, -9}, {-5, -8}, 0.8, 0.8, pele);
        m.ovo(-5.4, -8, 1.3, 1.2, pele);
    }
    if (g > 0) {
        // Front views get two shoulder pieces at x -5.4 and 5.4; in profile k = 0 leaves a single
        // one at 0.5. The vectors are spelled out because a bare braced list cannot stand in a
        // conditional expression.
        for (double k : m.frente() ? std::vector<double>{-1, 1} : std::vector<double>{0})
            m.ovo(k * 5.4 + (m.frente() ? 0 : 0.5), -13.4, 2.6, 2, m.grau("ink", "ink", "gold"), {.n = 3});
    }
    const double cx = m.frente() ? 0 : -1.2;
    m.ovo(cx, -19.2, 5, 4.4, pele);
    // The jaw overlaps the skull, which ends at -14.8, and in profile it juts 1.6 further forward.
    // The teeth are stamped on it later.
    m.ovo(cx + (m.frente() ? 0 : -1.6), -15.6, 3.1, 1.9, pele, {.n = 3, .sombra = false});
    if (m.frente()) {
        if (g < 1)
            m.estampa("KK..KK\nKx..xK\n..KK..", 0, -18.4, {pele, pele, pele, olhos});
        else
            m.estampa("KKK..KKK\nKxK..KxK\nKKK..KKK\n...KK...", 0, -18.2, {pele, pele, pele, olhos});
        if (g < 1)
            m.estampa("K3K3K", 0.1, -15.2, {pele});
        else
            m.estampa("K4K4K4K", 0.1, -14.8, {pele});
    } else {
        if (g < 1)
            m.estampa("KK\nxK", -3.8, -18.6, {pele, pele, pele, olhos});
        else
            m.estampa("KKK\nKxK\nKKK", -3.6, -18.4, {pele, pele, pele, olhos});
        m.estampa("K3K", -3.2, -15.2, {pele});
    }
    // The helmet oval alone would reach down to -18.6, into the eye sockets; so_acima stops it at
    // -19.8.
    if (g == 1) m.ovo(cx, -21.4, 5.3, 2.8, "ink+1", {.so_acima = -19.8});
    if (g == 2) {
        // The outline runs from the lower left over three points, the middle one highest at -27.5,
        // to the lower right; the closing edge at -21 rests on the skull.
        m.placa({{cx - 5, -21},
                 {cx - 5.5, -26},
                 {cx - 2.8, -23.6},
                 {cx, -27.5},
                 {cx + 2.8, -23.6},
                 {cx + 5.5, -26},
                 {cx + 5, -21}},
                "gold", {.tom = 4});
        m.estampa("z", cx, -22.4, {"gold", "gold", "gold", "rose"});
    }
    if (m.frente()) {
        m.arma(m.grau("sword", "sword", "greatsword"), -6.4, -6.4, 7, {m.grau("wood+1", "ink+1", "ink+1")});
    } else {
        // Same place as the hand oval in profile, (-5.4, -8). The weapon comes after the body so
        // that it lies in front.
        m.arma(m.grau("sword", "sword", "greatsword"), -5.4, -8, 7, {m.grau("wood+1", "ink+1", "ink+1")});
    }
    if (g > 0 && m.frente())
        m.molde("shield", "buckler", 7.4, -8, {"ink+1", m.grau("sea", "sea", "violet"), "gold"});
}

// Fell asleep in a queue and never left it.
void zumbi(Solido& m) {
    m.tamanho(m.grau(1.06, 1.2, 1.38));
    const double g = m.grau();
    const Tinta pele = m.cor("pele", "moss+1", "teal+1", "violet+1");
    const Tinta pano = m.cor("pano", "sea", "rose", "ink+1");
    const Tinta cabelo = m.cor("cabelo", "wood-1", "ink", "ink");
    const Tinta osso = "sand+1";
    const auto [cx, cy, ombro] = m.bipede(pele, {.pano = pano,
                                                 .perna = 5,
                                                 .tronco = 7.5,
                                                 .largura = 4.6,
                                                 .braco = m.frente() ? 3.0 : 5.0,
                                                 .cabeca = 5.4,
                                                 .curva = 0.5,
                                                 .pes = pele,
                                                 .tanga = m.grau("wood", "ink", "ink-1")});
    if (m.frente()) {
        // The shirt's torn hem: the lower corners alternate between about ombro + 7 and ombro +
        // 9.5, over the trunk that bipede made.
        m.placa({{-4, ombro + 7},
                 {-2.4, ombro + 9.4},
                 {-1, ombro + 7.4},
                 {1, ombro + 9.6},
                 {2.6, ombro + 7.2},
                 {4, ombro + 9},
                 {4.4, ombro + 6},
                 {-4.4, ombro + 6}},
                pano);
        m.estampa("3333\n.1.1\n3333\n.1.1\n.333", 1.6, ombro + 4.6, {osso}, true);
        for (double k : {-1.0, 1.0}) {
            // One sleeve is left: the arm with k = -1 is cloth, the other bare skin.
            m.membro({k * 5, ombro + 2.6}, {k * 6.4, ombro + 6}, 1.7, 1.5, k < 0 ? pano : pele);
            m.ovo(k * 6.4, ombro + 7, 2.3, 2.1, pele);
            m.estampa("2.2", k * 6.4, ombro + 8.2, {pele});
        }
        // The head sits a little off the middle. Jaw, hair, face and both marks are all built on
        // this x, so changing it moves them together.
        const double x = 0.8;
        m.marcar_cabeca(x * 1.2, -23.4);
        m.marcar_pescoco(x * 0.6, -13.6, 4);
        m.ovo(x, cy, 5.4, 5.2, pele, {.n = 2.4});
        m.ovo(x + 0.6, cy + 4.4, 3.2, 1.9, pele, {.n = 2.6, .tom = 2});
        m.placa({{x - 5.6, cy},
                 {x - 5.6, cy - 3.6},
                 {x - 2.6, cy - 6},
                 {x + 3, cy - 6},
                 {x + 5.6, cy - 3},
                 {x + 4, cy - 3},
                 {x + 2.4, cy - 4},
                 {x, cy - 2.6},
                 {x - 2, cy - 3.8},
                 {x - 4, cy - 1}},
                cabelo);
        m.estampa(m.grau("WWW..KK\nWKW..xK\nWWW..KK", "WWW..KKK\nWKW..KxK\nWWW..KKK",
                         "WWWW..KKK\nWKKW..xzK\nWKKW..KKK\n.WW......"),
                  x, cy + 0.2, {pele, pele, pele, m.grau("ember", "gold", "ember")});
        m.estampa(g > 0 ? "KKKKK\nKWKWK\nKvvvK" : "KKKK\nWKvW", x + 0.6, cy + 3.9,
                  {pele, pele, pele, "rose"});
        m.estampa("44\n33\n.3", x + 3.4, cy - 3.4, {"rose"}, true);
        if (g > 1) {
            // Each pair is a sideways offset and a tip height, both from the head centre: {0,
            // -10.6} is the tall middle bone, and its base is at cy - 4.6, over the hair.
            for (const auto& [k, q] : std::vector<Vetor>{{-3, -9}, {0, -10.6}, {3, -9}})
                m.placa({{x + k - 1.3, cy - 4.6}, {x + k, cy + q}, {x + k + 1.3, cy - 4.6}}, osso,
                        {.tom = 4});
        }
    } else {
        // The far arm reaches forward before the head is drawn, the near one after it, so the head
        // lies between the two.
        m.membro({-1, ombro + 3.6}, {-7, ombro + 5}, 1.6, 1.4, pele, {.tom = 2});
        m.ovo(-8.4, ombro + 5, 1.9, 1.5, pele, {.tom = 2});
        m.estampa("3333\n.1.1\n3333", -1.4, ombro + 6, {osso}, true);
        m.ovo(cx, cy, 5.4, 5.2, pele, {.n = 2.4});
        m.ovo(cx - 1.6, cy + 4.4, 3.2, 1.8, pele, {.n = 2.6, .tom = 2});
        m.placa({{cx - 4.6, cy - 3},
                 {cx - 2.6, cy - 6},
                 {cx + 3, cy - 6},
                 {cx + 5.8, cy - 2},
                 {cx + 5.2, cy + 2.6},
                 {cx + 2.6, cy + 0.4},
                 {cx + 1, cy - 2.8}},
                cabelo);
        m.estampa(g > 0 ? "WWW\nKWW\nWWW" : "WW\nKW", cx - 3, cy + 0.2, {pele});
        m.estampa("WKKK\nKvvK", cx - 3, cy + 3.8, {pele, pele, pele, "rose"});
        m.membro({0.8, ombro + 2.6}, {-4, ombro + 3}, 1.9, 1.7, pano);
        m.membro({-4, ombro + 3}, {-8, ombro + 2.8}, 1.5, 1.4, pele);
        m.ovo(-9.6, ombro + 2.8, 2.1, 1.7, pele);
        m.estampa("2\n.\n2", -11, ombro + 3, {pele});
        if (g > 1) {
            for (const auto& [k, q] : std::vector<Vetor>{{-2.4, -9}, {0.6, -10.6}, {3, -8.6}})
                m.placa({{cx + k - 1.3, cy - 4.6}, {cx + k + 0.6, cy + q}, {cx + k + 1.3, cy - 4.6}}, osso,
                        {.tom = 4});
        }
    }
}
