// Families of the dry lands and the far north, and the slimes that follow guilds.
#include "ferramentas/arte_figuras/monstros/familias.h"

using enum Solido::Olho;

// Robs caravans and laughs before the joke is over.
void gnoll(Solido& m) {
    m.tamanho(m.grau(1, 1.14, 1.32));
    const double g = m.grau();
    const Tinta pele = m.cor("pele", "gold-1", "wood+1", "ember-1");
    const Tinta juba = m.cor("enfeite", "wood-1", "ink", "ink");
    const Tinta focinho = m.cor("ventre", "wood", "wood-1", "ink+1");
    const Tinta pano = m.cor("pano", "moss", "rose", "violet");
    // Handed to bipede as .atras and called with the same three values that bipede returns, so the
    // mane follows the head. The front view needs only cy, because its mane is symmetric about x =
    // 0.
    const auto atras = [&](double cx, double cy, double ombro) {
        if (m.frente()) {
            // The mane frames the head.
            m.placa({{-6.4, cy + 3},
                     {-7.4, cy - 3},
                     {-4, cy - 7},
                     {0, cy - 8.4},
                     {4, cy - 7},
                     {7.4, cy - 3},
                     {6.4, cy + 3}},
                    juba);
            m.membro({3, -6}, {8, -4.4}, 1.1, 1.4, juba);
            return;
        }
        m.membro({3, -6}, {8, -4.4}, 1.1, 1.4, juba);
        // Four tufts run down the back of the neck, each rooted 1.3 further back and 2.2 lower
        // than the one before: the first at (cx + 1, cy - 4), the last at (cx + 4.9, cy + 2.6).
        for (double k = 0; k < 4; ++k)
            m.placa({{cx + 1 + k * 1.3, cy - 4 + k * 2.2},
                     {cx + 6 + k * 1.2, cy - 6 + k * 2.6},
                     {cx + 4.4 + k * 1.3, ombro + 1 + k}},
                    juba);
    };
    // The body has to come first, since head, snout, arm and weapon below are all placed from the
    // cx, cy and ombro it returns.
    const auto [cx, cy, ombro] = m.bipede(pele, {.perna = 5,
                                                 .tronco = 8.2,
                                                 .largura = 5,
                                                 .braco = 6,
                                                 .cabeca = 5,
                                                 .curva = 1.5,
                                                 .pes = juba,
                                                 .ventre = "sand",
                                                 .grossura_braco = 1.7,
                                                 .grossura_perna = 1.8,
                                                 .tanga = pano,
                                                 .atras = atras});
    if (m.frente()) {
        // Ears go before the head, whose oval then covers their inner edges.
        for (double k : {-1.0, 1.0}) {
            m.ovo(k * 4.8, cy - 4.2, 2.3, 2.5, pele);
            m.ovo(k * 4.8, cy - 4, 1.2, 1.4, "rose", {.tom = 2, .sombra = false});
            m.ovo(k * 5.6, ombro + 4, 0.9, 0.8, juba, {.sombra = false, .brilho = false});
        }
        m.ovo(0, cy, 5.2, 4.6, pele);
        m.placa({{-1.6, cy - 2}, {0, cy - 7.6}, {1.6, cy - 2}}, juba);
        m.face(0, cy + 2.8, 3.2, 2.8, focinho);
        m.estampa("KKK", 0, cy + 1.2, {pele});
        // They are always laughing.
        m.estampa(g > 0 ? "W.....W\nKWKWKWK\n.KvvvK." : "W...W\nKWKWK\n.KvK.", 0, cy + 4.2,
                  {pele, pele, pele, "rose"});
        m.olhos(0, cy - 1, 3.2, g < 2 ? "grass" : "gold", m.grau(Redondo, Obliquo, Feroz));
        if (g > 1) m.estampa("4.4.4.4\n3333333", 0, ombro + 2.4, {"sand"}, true);
        // The weapon comes before the fist, so that the hand closes over the grip. Swapped, the
        // shaft would lie across the fingers.
        m.arma(m.grau("dagger", "spear", "axe"), -6.6, ombro + 8.4, m.grau(7, 0, 0));
        m.ovo(-6.6, ombro + 8.6, 1.8, 1.6, pele);
        return;
    }
    // From the side the figure looks left: snout, nose and teeth lie below cx, while the one
    // visible ear sits behind at cx + 2.4.
    m.ovo(cx + 2.4, cy - 4.4, 2, 2.5, pele);
    m.ovo(cx, cy, 4.9, 4.4, pele);
    // The snout ends at cx - 7.4 and the nose is stamped just beyond, at cx - 8.6, so the two have
    // to be moved together.
    m.membro({cx - 3, cy + 1.6}, {cx - 7.4, cy + 2.4}, 2.4, 1.7, focinho, {.sombra = false});
    m.estampa("KK", cx - 8.6, cy + 1.2, {pele});
    m.estampa("KWKWKW\n.KKKK.", cx - 5.6, cy + 4.2, {pele});
    m.olhos(cx - 2.8, cy - 1, 0, g < 2 ? "grass" : "gold", m.grau(Redondo, Obliquo, Feroz));
    // Drawn after body and head so that the arm passes in front of them. The point it returns is
    // the hand, from which both weapon and fist are placed.
    const auto [x, y] = m.braco_proximo(ombro, 6, 1.5, pele, 1.7);
    m.arma(m.grau("dagger", "spear", "axe"), x - 0.6, y - 0.4, m.grau(6, 0, 6));
    m.ovo(x, y, 1.8, 1.6, pele);
}

// Judges who refuse to retire: a skull under a wig, and no feet under the gown.
void lich(Solido& m) {
    m.tamanho(m.grau(1, 1.14, 1.3));
    const double g = m.grau();
    const Tinta osso = m.cor("pele", "sand+1", "snow", "sand+1");
    const Tinta toga = m.cor("pano", "violet", "ink+1", "rose-1");
    const Tinta faixa = m.cor("enfeite", "gold", "sea", "gold");
    const Tinta peruca = m.cor("cabelo", "snow+1", "snow+1", "snow+1");
    const Tinta brilho = m.cor("olhos", "teal", "sea", "ember");
    // There is no bipede here, so everything hangs from fixed heights: y = 0 is the ground and
    // negative values go up. Changing ombro moves collar and sleeves, but not the skull or the
    // wig.
    const double ombro = -13.4, x = m.frente() ? 0 : -1;
    m.marcar_cabeca(x, -23);
    m.marcar_pescoco(x, ombro + 1, 4.4);
    if (m.frente()) {
        // For the highest grade only, and before the gown, which hides the lower inner part. What
        // stays visible rises to ombro - 8 = -21.4 beside the head.
        if (g > 1) m.placas({{2, ombro + 4}, {10, ombro - 8}, {12, ombro}, {9, -3}}, "ink", {.tom = 2});
        m.placa({{-4.4, ombro},
                 {4.4, ombro},
                 {8, -2},
                 {5.4, -1},
                 {3, -2.4},
                 {0, 0},
                 {-3, -2.4},
                 {-5.4, -1},
                 {-8, -2}},
                toga);
        m.placa({{-1.4, ombro}, {1.4, ombro}, {1.8, -2.4}, {-1.8, -2.4}}, faixa, {.tom = 3, .sombra = false});
        for (double k : {-1.0, 1.0}) {
            m.membro({k * 4.4, ombro + 1.6}, {k * 7, -6.8}, 1.8, 2.6, toga);
            m.ovo(k * 7.2, -5.4, 1.5, 1.3, osso);
        }
        if (g > 0) m.placas({{0.6, ombro + 2}, {7.4, ombro - 4}, {6.4, ombro + 3}}, faixa);
        // The back view passes through this branch too. There the skull takes the colour of the
        // wig, so that the back of the head reads as hair.
        m.ovo(0, -17.8, 4.6, 4.2, m.costas() ? peruca : osso);
        m.face(0, -14.4, 2.9, 1.8, osso, {.n = 3, .sombra = false});
        m.estampa(g < 1 ? "KK..KK\nKx..xK\n..KK.." : "KKK..KKK\nKxz..zxK\n.KK..KK.\n...KK...", 0, -17,
                  {osso, osso, osso, brilho});
        m.estampa(g < 1 ? "K3K3K" : "K4K4K4K", 0, -13.8, {osso});
        // The whole oval would reach down to -16.6, over the eye sockets stamped around -17. The
        // limit of -18.9 keeps it on the brow.
        m.ovo(0, -20.4, 5.8, 3.8, peruca, {.so_acima = -18.9});
        // Three curls hang on each side, 2.5 apart and drifting outwards: x = 5.3, 5.5, 5.7 at y =
        // -18, -15.5, -13.
        for (double k : {-1.0, 1.0})
            for (double c : {0.0, 1.0, 2.0}) m.ovo(k * (5.3 + c * 0.2), -18 + c * 2.5, 1.8, 1.5, peruca);
        m.arma(m.grau("hammers", "skullstaff", "skullstaff"), -7.2, -5.6, m.grau(7, 0, 0),
               {m.grau("wood+1", "sea", "ember")});
        // The same hand that the loop above drew, painted again because the weapon has just
        // covered it.
        m.ovo(-7.2, -5.4, 1.5, 1.3, osso);
        return;
    }
    if (g > 1) m.placa({{2, ombro + 4}, {9, ombro - 8}, {12, ombro}, {8, -3}}, "ink", {.tom = 2});
    m.placa(
        {{-3.4, ombro}, {3.4, ombro}, {6, -8}, {9.4, -2}, {6, -1}, {3, -2.4}, {0, 0}, {-4, -1}, {-4.6, -7}},
        toga);
    m.ovo(-1, -17.8, 4.6, 4.2, osso);
    m.ovo(-2.6, -14.4, 2.6, 1.8, osso, {.n = 3, .sombra = false});
    m.estampa(g < 1 ? "KK\nxK" : "KKK\nxzK\nKK.", -3.8, -17.2, {osso, osso, osso, brilho});
    m.estampa("K3K", -3.4, -13.8, {osso});
    m.ovo(-0.4, -20.2, 5.4, 3.8, peruca, {.so_acima = -18.8});
    // Only one row of curls, at x = 2 and beyond, because the face looks left and the hair hangs
    // behind it.
    for (double c : {0.0, 1.0, 2.0}) m.ovo(2 + c * 0.3, -18 + c * 2.5, 2.6, 1.5, peruca);
    // The sleeve follows gown and wig so as to lie over both, and stops just short of the hand at
    // (-6, -7.8).
    m.membro({0.6, ombro + 2}, {-4.6, -8.4}, 1.9, 2.4, toga);
    m.arma(m.grau("hammers", "skullstaff", "skullstaff"), -6, -7.8, m.grau(7, 0, 0),
           {m.grau("wood+1", "sea", "ember")});
    m.ovo(-6, -7.8, 1.5, 1.3, osso);
}

// A drop that thinks. Guilds keep them.
void gosma(Solido& m) {
    m.tamanho(m.grau(0.85, 1, 1.2));
    const Tinta pele = m.cor("pele", "grass+1", "sea+1", "violet+1");
    // The turn to the side is made by shifting parts unequally: eyes and mouth by the full -1.6,
    // the marks by 0.4 of it, the dome by 0.3.
    const double x = m.frente() ? 0 : -1.6;
    m.marcar_cabeca(x * 0.4, -11.6);
    m.marcar_pescoco(x * 0.4, -3, 6);
    // It has no arm to take a hand from, so the point is set outright near the edge of the body.
    m.marcar_mao(m.frente() ? -6.4 : -5, -4.4);
    // The foot of the drop is centred at -3.6 and 3.6 high to each side, so it rests exactly on
    // the ground at 0.
    m.ovo(0, -3.6, 7.2, 3.6, pele, {.n = 2.6});
    m.ovo(x * 0.3, -6.6, 5.6, 5.4, pele, {.sombra = false});
    if (!m.costas()) m.estampa(".55\n55.\n5..", x * 0.4 - 3, -9, {pele.mais(1)});
    m.olhos(x, -5.8, 2.6, "ink", Redondo);
    if (!m.costas()) m.estampa("K..K\n.KK.", x, -2.9, {pele});
}
