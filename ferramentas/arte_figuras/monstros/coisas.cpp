// Things that serve people: they stand where a person would, and only their fire and lamps move.
#include "ferramentas/arte_figuras/monstros/familias.h"

namespace {

// The fire stands on y and its tips rise towards smaller y. The frame number chooses the one
// tongue that gains 1.6: the left in frame 0, the right in frame 1, the middle in frame 2, then
// round again. With altura 8 the middle tongue is 10 or 11.6 high, and a side tongue 6.4 or 8.
void chamas(Solido& m, double x, double y, double altura) {
    // Three tongues that take turns in being the longest.
    for (double k : {-1.0, 0.0, 1.0}) {
        const bool alta = (m.quadro() + static_cast<int>(k) + 1) % 3 == 0;
        const double ponta = altura * (k == 0 ? 1.25 : 0.8) + (alta ? 1.6 : 0);
        // Only the tips sway, all three together: 0.7 to the right in odd frames, 0.5 to the left
        // in even ones. The feet stay put.
        const double vento = m.quadro() % 2 ? 0.7 : -0.5;
        m.placa({{x + k * 2.4 - 1.9, y}, {x + k * 2.6 + vento, y - ponta}, {x + k * 2.4 + 1.9, y}}, "ember",
                {.tom = k == 0 ? 4 : 3});
    }
    m.placa({{x - 1.6, y}, {x, y - altura * 0.7}, {x + 1.6, y}}, "ember", {.tom = 5, .sombra = false});
}

}  // namespace

void caixa_de_correio(Solido& m) {
    m.membro({0, -8}, {0, -0.8}, 1.1, 1.2, "wood");
    m.ovo(0, -0.6, 2.4, 0.9, "wood");
    m.ovo(0, -12.6, 6, 5.2, "rose", {.n = 3.6});
    m.placa({{-6, -12}, {6, -12}, {6, -8}, {-6, -8}}, "rose", {.tom = 2, .sombra = false});
    m.estampa("KKKKKKK\n.WWWWW.", 0, -12, {"ink"});
    m.estampa("4444\n4334\n4444", 0, -9, {"gold"});
    m.membro({6.4, -13}, {6.4, -18}, 0.6, 0.6, "gold");
    m.placa({{6.6, -18.6}, {10.4, -17}, {6.6, -15.4}}, "gold", {.tom = 4});
}

// Takes a parcel at the bottom, and nobody knows what it does with it.
void maquina_de_pacotes(Solido& m) {
    const bool acesa = m.quadro() % 2 == 0;
    m.placa({{-10, -1}, {10, -1}, {10, -16}, {-10, -16}}, "wood", {.tom = 3});
    m.placa({{-11, -16}, {11, -16}, {9, -20}, {-9, -20}}, "sea", {.tom = 3});
    m.placa({{-11, -2.6}, {11, -2.6}, {11, 0}, {-11, 0}}, "ink+1", {.tom = 3});
    m.estampa("2222222222\n2KKKKKKKK2\n2KeeeedKK2\n2KedddcKK2\n2KedddcKK2\n2KKKKKKKK2\n2222222222", -2.6,
              -6.6, {"ink+1", "wood+1"}, true);
    m.estampa(acesa ? ".55.\n5445\n5445\n.55." : ".44.\n4334\n4334\n.44.", 6.4, -11.4, {"gold"}, true);
    m.estampa("3.3\n.3.\n3.3", 6.4, -5.6, {"gold"});
    m.membro({-6, -20}, {-6, -25}, 1.6, 1.6, "ink+2");
    m.ovo(-6, -25.4, 2.4, 1, "ink+2");
    // Frame 0 has no smoke. Afterwards the puff climbs, drifts right and swells with the frame: in
    // frame 2 it sits at (-4, -30.2) with radii 2 and 1.8.
    if (m.quadro() > 0)
        m.ovo(-6 + m.quadro(), -27 - m.quadro() * 1.6, 1 + m.quadro() * 0.5, 1 + m.quadro() * 0.4, "snow",
              {.tom = 4});
    m.estampa("W.W.W.W.W.W\nW.W.W.W.W.W", 1.6, -18, {"snow"});
}

void caldeirao(Solido& m) {
    // The flames come first so that the pot, drawn later, covers their tips.
    chamas(m, 0, -0.4, 3.4);
    for (double k : {-1.0, 1.0}) m.membro({k * 5.4, -5}, {k * 7, -0.8}, 1, 0.9, "ink+1");
    m.ovo(0, -8, 9, 6.6, "ink+1", {.n = 2.4});
    m.ovo(0, -13.4, 8.6, 2.4, "ink+2", {.n = 2.4});
    m.ovo(0, -13.6, 7, 1.6, "grass", {.tom = 4, .sombra = false});
    const double q = m.quadro();
    // The two bubbles drift in opposite directions and bob in turn: odd frames lift this one by 1,
    // even frames the other.
    m.ovo(-3 + q * 1.4, -14.4 - (m.quadro() % 2), 1.3, 1.2, "grass", {.tom = 5});
    m.ovo(3.4 - q, -14 - (m.quadro() + 1) % 2, 1, 1, "grass", {.tom = 5});
    for (double k : {-1.0, 1.0}) m.ovo(k * 9, -11, 1.3, 1.6, "ink+2");
}

void fogueira(Solido& m) {
    // Squaring k raises the outer stones: the middle one lies at -1, the last ones at -1.8, which
    // bends the row into an arc.
    for (double k : {-2.0, -1.0, 0.0, 1.0, 2.0})
        m.ovo(k * 3.6, -1 + (k * k) * -0.2, 2, 1.5, "stone", {.n = 2.8});
    m.membro({-5.4, -1.8}, {4, -4}, 1.2, 1.1, "wood");
    m.membro({5.4, -1.8}, {-4, -4}, 1.2, 1.1, "wood", {.tom = 4});
    chamas(m, 0, -3, 8);
}
