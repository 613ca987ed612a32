// Things of kitchens, forges and offices that got up one day and left.
#include "ferramentas/arte_figuras/monstros/familias.h"

using enum Solido::Olho;

namespace {

// Short legs that take steps.
void pernas(Solido& m, double largura, Tinta cor) {
    // The hip stays at y = -5 while passo moves only ankle and foot. Callers draw the legs before
    // the body, which then hides the hips, so a body has to reach down to about that height.
    for (double k : {-1.0, 1.0}) {
        const Vetor passo = m.passo(k > 0);
        m.membro({k * largura, -5}, {k * largura + passo.x, -1.4 + passo.y}, 1.7, 1.6, cor);
        // From the side the foot is pushed 0.8 to the left, the way the figure looks, so that toes
        // show in front of the ankle.
        m.ovo(k * largura - (m.frente() ? 0 : 0.8) + passo.x, -1 + passo.y, 2.5, 1.5, cor, {.n = 2.6});
    }
}

// An arm from the shoulder to a fist, on both sides.
void bracos(Solido& m, Vetor ombro, Vetor punho, Tinta cor) {
    // The marked hand is the left one in the picture, hence the minus. Callers of this helper need
    // no marcar_mao of their own; a figure without these arms has to call it itself.
    m.marcar_mao(-punho.x, punho.y);
    // Both arms come from one pair of points given for the right side. With ombro {12, -12} and
    // punho {16.4, -7} the left arm runs from (-12, -12) to (-16.4, -7).
    for (double k : {-1.0, 1.0}) {
        m.membro({k * ombro.x, ombro.y}, {k * punho.x, punho.y}, 1.6, 1.3, cor);
        m.ovo(k * punho.x, punho.y + 0.6, 2.3, 2.1, cor);
    }
}

}  // namespace

// Everybody slept on it, nobody ever asked.
void travesseiro(Solido& m) {
    // The only place where this function asks for the grade: every coordinate below is the same
    // for all sizes.
    m.tamanho(m.grau(0.85, 1, 1.2));
    const Tinta pele = m.cor("pele", "snow"), enfeite = m.cor("enfeite", "sea");
    // Half the width of the pillow. Corners, arms and stripes are all measured from it, so one
    // number narrows the figure for the side view.
    const double l = m.frente() ? 13 : 8, x = m.frente() ? 0 : -2.6;
    m.marcar_cabeca(x, -24);
    m.marcar_pescoco(x, -6, 8);
    pernas(m, m.frente() ? 5 : 2.4, pele);
    // The shoulders lie at l - 1, inside the outline, and the pillow painted later covers them.
    // The arms seem to come from behind it.
    bracos(m, {l - 1, -12}, {l + 3.4, -7}, pele);
    for (double k : {-1.0, 1.0}) {  // the corners, with tassels
        m.placa({{k * (l - 5), -22}, {k * (l + 2.4), -27}, {k * (l - 0.4), -18}}, pele, {.tom = 4});
        m.placa({{k * (l - 5), -8}, {k * (l + 2), -3.4}, {k * (l - 0.4), -11}}, pele);
        m.ovo(k * (l + 2.6), -27, 1.5, 1.5, enfeite);
        m.ovo(k * (l + 2.2), -3.4, 1.5, 1.5, enfeite);
    }
    m.ovo(0, -15, l, 9.4, pele, {.n = 3});
    // Stripes stand at 0.62 of the half width, 8.06 from the middle in front. From the side only
    // the rear one is drawn, because the face takes the other half.
    for (double k : {-0.62, 0.62})
        if (m.frente() || k > 0)
            m.membro({k * l, -22.6}, {k * l, -7.4}, 0.7, 0.7, enfeite, {.sombra = false});
    m.olhos(x, -17, 3.4, enfeite, Obliquo);
    // The side view has a shorter mouth, set 1.4 further left than the eyes, at x = -4, so that it
    // sits at the front edge.
    m.estampa(m.frente() ? ".KKKKK.\nKvvvvvK\n.WKWKW." : ".KKK\nKvvv\n.WKW", x - (m.frente() ? 0 : 1.4), -12,
              {"ink", "ink", "ink", "rose"});
}

// It has taken blows for eighty years.
void bigorna(Solido& m) {
    m.tamanho(m.grau(0.9, 1.1, 1.3));
    const Tinta pele = m.cor("pele", "ink+2"), brasa = m.cor("enfeite", "ember");
    m.marcar_cabeca(0, -22);
    m.marcar_pescoco(0, -12, 5);
    pernas(m, m.frente() ? 5 : 2.6, pele);
    // The horn reaches to x = -18 and shows only in this view. From the side the anvil is seen end
    // on, as a plain block 14 wide.
    if (m.frente()) {
        m.placa({{-11, -4}, {-9, -8}, {-5, -10}, {5, -10}, {9, -8}, {11, -4}}, pele);
        m.placa({{-5, -9}, {-5.6, -14}, {5.6, -14}, {5, -9}}, pele, {.tom = 2});
        m.placa({{-9, -13}, {-18, -21}, {-10, -22}, {11, -22}, {13, -20}, {13, -15}, {9, -13}}, pele);
        // The strip along the top overlaps the block by one unit, from -22 to -21, so that no gap
        // opens between them.
        m.placa({{-18, -21}, {-10, -23.4}, {13, -23.4}, {13, -21}}, pele, {.tom = 5});
    } else {
        m.placa({{-6, -4}, {-5, -9}, {5, -9}, {6, -4}}, pele);
        m.placa({{-4, -8}, {-4, -14}, {4, -14}, {4, -8}}, pele, {.tom = 2});
        m.placa({{-6.4, -13}, {-7, -22}, {7, -22}, {6.4, -13}}, pele);
        m.placa({{-7, -21}, {-7, -23.4}, {7, -23.4}, {7, -21}}, pele, {.tom = 5});
    }
    const double x = m.frente() ? 0 : -3;
    // Unlike the pillow's, these arms come after the body and lie in front of it.
    bracos(m, {m.frente() ? 8.4 : 4, -13}, {m.frente() ? 13. : 7., -7.4}, pele);
    m.olhos(x, -18.4, 3, brasa, Obliquo);
    m.estampa(m.frente() ? "KWKWKWK\nKKKKKKK" : "KWKWK\nKKKKK", x, -14.6, {"ink"});
}

// Soup has been on since the founding of the town.
void panela(Solido& m) {
    m.tamanho(m.grau(0.9, 1.1, 1.34));
    const Tinta pele = m.cor("pele", "wood-1"), brasa = m.cor("enfeite", "ember");
    const double x = m.frente() ? 0 : -4;
    m.marcar_cabeca(0, -25);
    m.marcar_pescoco(0, -5, 6);
    pernas(m, m.frente() ? 5.4 : 3.4, pele);
    bracos(m, {m.frente() ? 10. : 6., -13}, {m.frente() ? 15. : 10., -9}, pele);
    m.ovo(0, -11.4, 11, 8.6, pele, {.n = 2.6});
    // The rim painted later reaches down to -18.6 and hides the upper half of this oval. Only the
    // part from there to -16.2 is seen running over.
    m.ovo(0, -18.6, 11, 2.4, brasa, {.tom = 4, .sombra = false});  // it boils over
    // Uneven places keep the drips from looking like a pattern. The height follows from k as well:
    // -17.1, -16.3 and -15.8.
    for (double k : {-7.0, 1.0, 6.0}) m.ovo(k, -16.4 + k * 0.1, 1.6, 2.6, brasa, {.tom = 4, .sombra = false});
    m.ovo(0, -20.6, 11.6, 2, pele, {.tom = 4});
    // Cut off at -20.8, the oval becomes a dome that sits on the rim. Moving the rim means moving
    // this limit too.
    m.ovo(0, -22, 8.6, 3.4, pele, {.so_acima = -20.8});
    m.ovo(0, -26, 1.8, 1.5, brasa);
    m.olhos(x, -12.4, 3.4, brasa, Feroz);
    m.estampa(m.frente() ? "KKKKKKKKK\nKzvzvzvzK\n.KKKKKKK." : "KKKKKK\nvzvzvK\nKKKKK.", x, -7.6,
              {"ink", "ink", brasa, brasa});
}

// Trodden on by everybody who ever went to court.
void degrau(Solido& m) {
    m.tamanho(m.grau(1, 1.2, 1.4));
    const Tinta pele = m.cor("pele", "stone+1"), tapete = m.cor("enfeite", "rose");
    m.marcar_cabeca(m.frente() ? 0 : 2, -23);
    m.marcar_pescoco(0, -5, 6);
    pernas(m, m.frente() ? 6 : 4, pele);
    const double l = m.frente() ? 12 : 8;
    // Each step is a front face with a tread laid over its upper edge. The tread rises 2 above
    // topo, so a call with -21 gives a step whose top is at -23, where the head is marked.
    const auto pedra = [&](double x, double largura, double topo, double base) {
        m.placa({{x - largura, base}, {x - largura, topo}, {x + largura, topo}, {x + largura, base}}, pele);
        m.placa({{x - largura, topo + 0.4},
                 {x - largura, topo - 2},
                 {x + largura, topo - 2},
                 {x + largura, topo + 0.4}},
                pele, {.tom = 5});
    };
    // From the side each higher step moves back by 2.6, so the front edges lie at 1.2, -3.48 and
    // -8 from top to bottom. Seen from the front they are centred.
    const double recuo = m.frente() ? 0 : 2.6;
    // The steps have to be drawn from the top down. Each face reaches 3 below the top of the next
    // step, which then covers the surplus.
    pedra(recuo * 2, m.frente() ? l * 0.66 : l * 0.5, -21, -14);
    pedra(recuo, m.frente() ? l * 0.84 : l * 0.76, -15, -8);
    pedra(0, l, -9, -3);
    // One piece of carpet for each step, 6.2 long at a spacing of 6, so that neighbours overlap by
    // 0.2 and the band has no breaks.
    if (m.frente())
        for (double y : {-22.0, -16.0, -10.0})
            m.placa({{-3.4, y + 5.6}, {-3.4, y - 0.6}, {3.4, y - 0.6}, {3.4, y + 5.6}}, tapete, {.tom = 3});
    bracos(m, {l - 1, -8}, {l + 3, -4.4}, pele);
    const double x = m.frente() ? 0 : -3;
    // The eyes are set 8 apart, where the other figures here take about 3, to leave the carpet
    // free between them.
    m.olhos(x, -12, 8, "gold", Obliquo);
    m.estampa(m.frente() ? "KWKWKWKWK\nKKKKKKKKK" : "KWKWK\nKKKKK", x - (m.frente() ? 0 : 1.6), -6, {"ink"});
}

// Written, crossed out, torn from its file, and still of the same opinion.
void pagina(Solido& m) {
    m.tamanho(m.grau(1, 1.16, 1.34));
    const Tinta pele = m.cor("pele", "snow+1"), letra = m.cor("enfeite", "sea");
    // The outline is given in fractions of this half width, so the same tears serve both the front
    // and the narrower side view.
    const double l = m.frente() ? 7.4 : 4.6, x = m.frente() ? 0 : -1.4;
    m.marcar_cabeca(0, -22);
    m.marcar_pescoco(0, -8, 5);
    // Without bracos nobody else marks the hand. The point lies near the tip of the left corner,
    // which ends at l + 4.4.
    m.marcar_mao(-l - 3.4, -9);
    for (double k : {-1.0, 1.0})  // folded corners serve it as hands
        m.placa({{k * (l - 1), -13}, {k * (l + 4.4), -11.4}, {k * (l + 2), -7.4}, {k * (l - 1), -9}}, pele,
                {.tom = 4});
    // Torn above, fluttering below.
    m.placa({{-l, -21},
             {-l * 0.6, -23.4},
             {-l * 0.3, -21.4},
             {l * 0.1, -23.8},
             {l * 0.44, -22},
             {l * 0.5, -24},
             {l, -20},
             {l * 0.94, -11},
             {l * 1.1, -4},
             {l * 0.6, -5.4},
             {l * 0.2, -2.4},
             {-l * 0.3, -5},
             {-l * 0.8, -2},
             {-l * 1.04, -6},
             {-l * 0.92, -12}},
            pele);
    // The fold reuses two points of the outline, (l * 0.5, -24) and (l, -20). If these change
    // there, they have to change here.
    m.placa({{l * 0.5, -24}, {l, -20}, {l * 0.46, -19.6}}, pele, {.tom = 1});
    // The top line stops at 0.2 of the half width to stay clear of the fold; the lower two run to
    // 0.6. The gap between -19.4 and -7 is left for the face.
    for (double y : {-19.4, -7.0, -5.0})
        m.membro({-l * 0.66, y}, {l * (y < -10 ? 0.2 : 0.6), y}, 0.4, 0.4, letra, {.sombra = false});
    m.olhos(x, -15.4, 2.6, letra, m.grau(Redondo, Obliquo, Feroz));
    m.estampa(m.frente() ? ".KKK.\nKKKKK" : "KKK\nKKK", x, -10.6, {"ink"});
}

// The one that was missing to make the pot run over.
void gota(Solido& m) {
    m.tamanho(m.grau(0.8, 1, 1.2));
    const Tinta pele = m.cor("pele", "sea+1");
    // A drop is equally wide from every side, so nothing but the face depends on the view.
    const double x = m.frente() ? 0 : -3;
    m.marcar_cabeca(0, -23);
    m.marcar_pescoco(0, -4, 6);
    m.ovo(0, -0.6, 11, 2.2, pele, {.tom = 2});  // it stands in its own puddle
    bracos(m, {7.4, -9}, {12, -6}, pele);
    m.placa({{-6.6, -13}, {-4, -18.6}, {0.6, -27}, {4, -18.6}, {6.8, -13}}, pele);
    // Painted over the point of the drop, this oval hides its straight lower edge at -13 and makes
    // the two one shape.
    m.ovo(0, -9.4, 9.2, 8.6, pele, {.sombra = false});
    if (!m.costas()) m.estampa("..W\n.WW\nWW.\nW..", -4.6, -14.6, {"snow"});
    m.olhos(x, -10.6, 3.4, "gold", Obliquo);
    m.estampa(m.frente() ? "KWKWKWK\nKKKKKKK\n.KKKKK." : "KWKWK\nKKKKK\nKKKK.", x, -5.4, {"ink"});
}

// A milestone that got tired of telling others where to go.
void marco(Solido& m) {
    m.tamanho(m.grau(0.95, 1.1, 1.3));
    const Tinta pele = m.cor("pele", "stone"), letra = m.cor("enfeite", "moss", "rose", "gold");
    const double l = m.frente() ? 7.6 : 5, x = m.frente() ? 0 : -2.4;
    m.marcar_cabeca(0, -27);
    m.marcar_pescoco(0, -6, 5);
    pernas(m, m.frente() ? 4 : 2, pele);
    // The foot of the stone is 2 wider on each side. It ends at -6 and the stone starts at -5, so
    // they overlap by one.
    m.placa({{-l - 2, -3}, {-l, -6}, {l, -6}, {l + 2, -3}}, pele);
    m.placa({{-l, -5}, {-l, -21}, {-l * 0.7, -25}, {0, -26.6}, {l * 0.7, -25}, {l, -21}, {l, -5}}, pele);
    bracos(m, {l, -14}, {l + 4, -8}, pele);
    m.estampa("2222222", x, -22, {letra}, true);
    m.olhos(x, -17.6, 3, letra, Obliquo);
    m.estampa(m.frente() ? "KKKKK" : "KKK", x, -13.6, {"ink"});
    // The lettering belongs to the broad face alone, 15.2 wide against 10 from the side.
    if (m.frente()) m.estampa("2.222.222\n2.2.2.2.2\n2.222.222", 0, -9, {letra});
}

// Nobody ever lifted it; it lifts itself.
void peso(Solido& m) {
    m.tamanho(m.grau(0.95, 1.1, 1.34));
    const Tinta pele = m.cor("pele", "ink+2"), enfeite = m.cor("enfeite", "gold");
    const double l = m.frente() ? 11 : 7.4, x = m.frente() ? 0 : -3;
    m.marcar_cabeca(0, -26);
    m.marcar_pescoco(0, -6, 7);
    pernas(m, m.frente() ? 5.4 : 3, pele);
    for (double k : {-1.0, 1.0}) {  // the ring by which others would carry it
        // Two strokes on each side meet at (0, -25.4). Their lower ends at -19 disappear behind
        // the top of the weight, which is drawn afterwards and reaches -20.2.
        m.membro({k * 2, -19}, {k * 4, -22.6}, 1.3, 1.3, enfeite);
        m.membro({k * 4, -22.6}, {0, -25.4}, 1.3, 1.3, enfeite);
    }
    m.placa({{-l, -3.4}, {-l * 0.9, -8}, {-l * 0.62, -18}, {l * 0.62, -18}, {l * 0.9, -8}, {l, -3.4}}, pele);
    // The half width of 0.62 is that of the outline's upper edge. Both have to change together, or
    // the top no longer fits the sides.
    m.ovo(0, -18.4, l * 0.62, 1.8, pele, {.tom = 5, .sombra = false});
    // At y = -11 the sloping side is about 0.82 of l from the middle, so a shoulder at 0.8 lies
    // just inside the edge.
    bracos(m, {l * 0.8, -11}, {l + 3.4, -6.4}, pele);
    m.olhos(x, -13.4, 3, enfeite, Feroz);
    m.estampa(m.frente() ? "KWKWKWKWK\nKKKKKKKKK" : "KWKWK\nKKKKK", x, -8, {"ink"});
}
