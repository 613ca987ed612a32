/*
 * Draws two small creatures of the woods, a mushroom and a spider, from the grade, the view and
 * the step of the current frame. Both set their size, colours and marks first and then build the
 * body from back to front, so moving a call changes what stays visible. Grade 1 adds to the
 * mushroom and alters the spider's stamps and colours, and grade 2 puts a row of points on top of
 * either.
 */
#include "ferramentas/arte_figuras/monstros/familias.h"

using enum Solido::Olho;

// A cap over everything; the leader brings company.
void cogumelo(Solido& m) {
    m.tamanho(m.grau(0.95, 1.2, 1.45));
    const double g = m.grau();
    const Tinta pele = m.cor("pele", "rose", "violet", "teal");
    const double x = m.frente() ? 0 : -1;
    m.marcar_cabeca(x * 0.5, -19.4);
    m.marcar_pescoco(0, -2.4, 4.6);
    m.marcar_mao(m.frente() ? -5.8 : -4, -5.4);
    for (double k : {-1.0, 1.0}) {
        const Vetor passo = m.passo(k > 0);
        m.ovo(k * 2.6 + x * 0.8 + passo.x, -1.3 + passo.y, 2.4, 1.5, "sand");
    }
    m.ovo(0, -6.4, 4.8, 5.6, "sand+1", {.n = 2.6});
    // In profile the list is empty and no arm is drawn here. The single near arm comes after the
    // cap instead.
    for (double k : m.frente() ? std::vector<double>{-1, 1} : std::vector<double>{})
        m.ovo(k * 5.6, -5.4, 1.5, 2, "sand+1");
    const double fx = m.frente() ? 0 : -2.4;
    m.olhos(fx, -6.4, 2.6, m.grau("wood", "ember", "gold"), m.grau(Redondo, Obliquo, Feroz));
    m.estampa(g < 1 ? "KK" : "KWKWK", fx, -3.6, {"ink"});
    if (g > 0) {
        // Each pair holds a side and a height. The left companion, with 0.7, has its cap at (-7,
        // -5.08); the right one, with 0.55, is lower, at (9, -4.42).
        for (const auto& [k, h] : std::vector<Vetor>{{-1, 0.7}, {1, 0.55}}) {
            m.ovo(k * 8 + 1, -2 - 2 * h, 0.9, 2.4 * h, "sand+1");
            m.ovo(k * 8 + 1, -4.4 * h - 2, 2.6, 1.8, pele);
        }
    }
    m.ovo(0, -9.6, 9.8, 2.4, "sand", {.tom = 2});
    // The whole oval would reach down to -2.4 and bury the eyes at -6.4. The limit at -9.4 keeps
    // the upper part only, and the flat oval drawn before it shows as the underside.
    m.ovo(x * 0.5, -11, 10.4, 8.6, pele, {.so_acima = -9.4});
    struct Pinta {
        double x, y, raio;
    };
    // The first spot names its type because the loop deduces the element type from it; the bare
    // braces after it could not supply one.
    for (const Pinta& p : {Pinta{-5, -13.6, 1.7}, {0, -16.6, 2}, {5.2, -13, 1.5}, {0.6, -11.6, 1.3}})
        m.ovo(p.x + x, p.y, p.raio, p.raio * 0.8, m.grau("snow", "gold", "sand"),
              {.tom = 4, .brilho = false});
    if (m.perfil()) m.ovo(0, -5.2, 1.4, 2, "sand+1");
    if (g > 1)
        m.placa({{-3, -18.6}, {-3.6, -23}, {-1.6, -21}, {0, -24}, {1.6, -21}, {3.6, -23}, {3, -18.6}}, "gold",
                {.tom = 4});
}

// Eight legs and a mark on the back.
void aranha(Solido& m) {
    m.tamanho(m.grau(0.9, 1.15, 1.4));
    const double g = m.grau();
    const Tinta pele = m.cor("pele", "ink", "wood", "violet-1");
    const Tinta enfeite = m.cor("enfeite", "rose", "gold", "grass");
    m.marcar_cabeca(m.frente() ? 0 : 6, m.frente() ? -18 : -16);
    // Every second leg moves at a time.
    const auto perna = [&](int qual, double k, Vetor joelho, Vetor pe) {
        // Adding the side to the leg number makes neighbours on one side differ, and also the two
        // legs of a pair: leg 0 uses step 0 on the left and step 1 on the right. Only the foot
        // rises, while hip and knee stay.
        const Vetor passo = m.passo((qual + (k > 0)) % 2);
        pe = {pe.x, pe.y + passo.y};
        m.membro({k * 3, -6}, {k * joelho.x, joelho.y}, 0.95, 0.85, pele);
        m.membro({k * joelho.x, joelho.y}, {k * pe.x, pe.y}, 0.85, 0.6, pele);
    };
    if (m.frente()) {
        m.ovo(0, -12, 7, 6.2, pele);
        m.estampa(g < 2 ? ".33.\n3443\n.33.\n.33.\n3333" : ".3333.\n34KK43\n3K33K3\n.3333.\n..33..", 0, -13.4,
                  {enfeite});
        for (double k : {-1.0, 1.0}) {
            perna(0, k, {9, -15}, {13, -7});
            perna(1, k, {11, -11}, {15, -2});
            perna(2, k, {9, -8}, {11, 0});
            perna(3, k, {5.6, -6}, {6.4, 1});
        }
        // This oval covers the roots of all the legs, which start at 3 from the middle, so it has
        // to follow them.
        m.ovo(0, -5.4, 4.4, 3.9, pele);
        m.estampa(m.grau("vv..vv\nxv..vx\n.vxxv.", "v.v..v.v\nvxv..vxv\n.xv..vx.\n..vxxv..",
                         "v..v..v..v\nxvxv..vxvx\n.xxv..vxx.\n..v.xx.v.."),
                  0, -6, {pele, pele, pele, m.grau("rose", "ember", "gold")});
        m.estampa("W..W\nW..W", 0, -1.8, {"snow"});
    } else {
        // The far legs take no step and go behind both ovals of the body.
        m.membro({-2, -6}, {-7, -14}, 0.9, 0.8, pele, {.tom = 2});
        m.membro({-7, -14}, {-12, -4}, 0.8, 0.6, pele, {.tom = 2});
        m.membro({2, -6}, {8, -15}, 0.9, 0.8, pele, {.tom = 2});
        m.membro({8, -15}, {14, -4}, 0.8, 0.6, pele, {.tom = 2});
        m.ovo(6, -10.4, 7.4, 6, pele);
        m.estampa(g < 2 ? "..33.\n.3443\n3443.\n.33.." : "..333.\n.3KK43\n34433.\n.333..", 6, -12.4,
                  {enfeite});
        m.ovo(-4, -6.4, 4.4, 3.8, pele);
        m.estampa(m.grau("xv\nvv", "xv.v\nvvx.", "xvxv\nvxx.\n..v."), -6, -7,
                  {pele, pele, pele, m.grau("rose", "ember", "gold")});
        m.estampa("W\nW", -7.4, -2.6, {"snow"});
        struct Perna {
            Vetor quadril, joelho, pe;
        };
        const Perna pernas[] = {{{-3, -5}, {-6, -11}, {-10, 0}},
                                {{-1, -5}, {-1.6, -10.4}, {-3.4, 0.4}},
                                {{1, -5}, {5, -9}, {6, 0.4}},
                                {{2, -5}, {10, -10}, {14, 0}}};
        int qual = 0;
        for (const Perna& p : pernas) {
            // The counter gives the near legs the steps 0, 1, 0, 1 from head to back, so
            // neighbours never move together.
            const Vetor passo = m.passo(qual++ % 2);
            m.membro(p.quadril, p.joelho, 0.95, 0.85, pele);
            m.membro(p.joelho, {p.pe.x + passo.x, p.pe.y + passo.y}, 0.85, 0.6, pele);
        }
    }
    if (g > 1) {
        // In profile the spikes rise from the large rear oval at x = 6, where the head mark is
        // too, and not from the oval with the eyes.
        const double x = m.frente() ? 0 : 6;
        for (double k : {-1.0, 0.0, 1.0})
            m.placa({{x + k * 3.6 - 1.2, -16}, {x + k * 4.6, -22}, {x + k * 3.6 + 1.4, -16}}, "sand",
                    {.tom = 4});
    }
}
