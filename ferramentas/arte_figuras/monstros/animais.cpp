/*
 * Draws four-legged animals, carts with their teams, and poultry as recipes for Solido. Most
 * animals only fill in a Fera with measures and a Pelo with colours and hand both to fera, which
 * places trunk and head and calls the part painters in order from far to near. Whatever is drawn
 * later covers what came before, so the order of calls is what makes depth. In profile the animal
 * looks to the left: smaller x is towards the nose, larger x towards the tail. The carts set such
 * an animal and a box on shifted ground points, and galinha draws its two-legged body by itself.
 */
#include "ferramentas/arte_figuras/monstros/familias.h"

#include <cmath>

using enum Solido::Olho;

namespace {

enum class Orelha { Pontuda, Caida, Redonda, Longa };
// Crina is only the tail of long hair; the mane along the neck is the separate flag in Fera, so
// the donkey can have a mane and still a thin tail.
enum class Cauda { Curta, Fina, Felpuda, Longa, Crina };
enum class Chifre { Nenhum, Boi, Cabra, Galhada };

// A beast on four legs. Measures are art pixels at size 1.
struct Fera {
    // The recipes name these fields in designated initializers, which must follow the order of
    // declaration, so a new field has to be placed with them in mind. What a recipe leaves out
    // keeps the value given here: the fox, for instance, gets its pointed ears that way.
    double perna = 4, grossura_perna = 1.3;
    double comprido = 7, largo = 4.6;  // half of the trunk, from the side and from the front
    double cabeca = 3.6, erguida = 2;  // how high the head is carried above the back
    // In profile this is how far the muzzle reaches out from the head; from the front it only
    // widens it.
    double focinho = 3;
    Orelha orelha = Orelha::Pontuda;
    Cauda cauda = Cauda::Fina;
    Chifre chifre = Chifre::Nenhum;
    bool crina = false;     // along the neck
    bool manchada = false;  // big patches
    bool la = false;        // a woolly coat
};

// The recipes fill this by position, so the order matters. Apart from the belly, ventre colours
// the muzzle, the tip of a bushy tail and the face of a woolly beast; enfeite colours horns, mane,
// patches and the tuft of the tail.
struct Pelo {
    Tinta pele, ventre, enfeite, casco, olhos = "ink";
};

// The offsets are shares of the head's radius, so ears grow with the head. Seen from the front or
// from behind, placas adds the mirrored ear and only the round ears need a loop for the two sides;
// in profile a single ear stands a little behind the middle of the head.
void orelhas(Solido& m, const Fera& f, const Pelo& p, double x, double y) {
    const double c = f.cabeca;
    if (m.frente()) {
        if (f.orelha == Orelha::Pontuda)
            m.placas({{x + c * 0.3, y - c * 0.6}, {x + c * 0.8, y - c * 1.6}, {x + c, y - c * 0.2}}, p.pele);
        if (f.orelha == Orelha::Longa)
            m.placas({{x + c * 0.1, y - c * 0.6},
                      {x + c * 0.3, y - c * 2.3},
                      {x + c * 0.9, y - c * 2.1},
                      {x + c * 0.8, y - c * 0.5}},
                     p.pele);
        if (f.orelha == Orelha::Caida)
            m.placas({{x + c * 0.6, y - c * 0.5}, {x + c * 1.8, y - c * 0.4}, {x + c * 1.4, y + c * 0.3}},
                     p.pele);
        if (f.orelha == Orelha::Redonda)
            for (double k : {-1.0, 1.0}) m.ovo(x + k * c * 0.8, y - c * 0.75, c * 0.42, c * 0.42, p.pele);
        return;
    }
    if (f.orelha == Orelha::Pontuda)
        m.placa({{x - c * 0.2, y - c * 0.6}, {x + c * 0.2, y - c * 1.7}, {x + c * 0.8, y - c * 0.4}}, p.pele);
    if (f.orelha == Orelha::Longa)
        m.placa({{x, y - c * 0.6},
                 {x + c * 0.6, y - c * 2.3},
                 {x + c * 1.2, y - c * 1.9},
                 {x + c * 0.7, y - c * 0.4}},
                p.pele);
    if (f.orelha == Orelha::Caida)
        m.placa({{x + c * 0.2, y - c * 0.6}, {x + c * 1.4, y - c * 0.5}, {x + c * 1.1, y + c * 0.4}}, p.pele);
    if (f.orelha == Orelha::Redonda) m.ovo(x + c * 0.4, y - c * 0.8, c * 0.42, c * 0.42, p.pele);
}

void chifres(Solido& m, const Fera& f, const Pelo& p, double x, double y) {
    const double c = f.cabeca;
    // Front and back need both horns and take the mirrored plates; the profile shows one.
    const auto par = [&](const std::vector<Vetor>& pontos, int tom = 4) {
        m.frente() ? m.placas(pontos, p.enfeite, {.tom = tom}) : m.placa(pontos, p.enfeite, {.tom = tom});
    };
    if (f.chifre == Chifre::Boi)
        par({{x + c * 0.4, y - c * 0.7},
             {x + c * 1.3, y - c * 0.9},
             {x + c * 1.4, y - c * 1.7},
             {x + c * 0.7, y - c * 1.2}});
    if (f.chifre == Chifre::Cabra)  // they bow outwards, or one takes them for a hare's ears
        for (double k : m.frente() ? std::vector<double>{-1, 1} : std::vector<double>{1}) {
            // The bend of the horn: the first piece rises outwards to this point and the second
            // falls from it by half a head radius. In profile only k = 1 is drawn, which makes the
            // horn sweep back towards the tail.
            const Vetor alto{x + k * c * 1.1, y - c * 1.7};
            m.membro({x + k * c * 0.35, y - c * 0.8}, alto, 0.8, 0.7, p.enfeite, {.tom = 4});
            m.membro(alto, {alto.x + k * c * 0.7, alto.y + c * 0.5}, 0.7, 0.5, p.enfeite, {.tom = 4});
        }
    if (f.chifre == Chifre::Galhada)
        for (double k : m.frente() ? std::vector<double>{-1, 1} : std::vector<double>{1}) {
            // The beam runs from bx on the skull out to px, and two tines branch off near its
            // upper end, one turning inwards and the other outwards. Multiplying by k mirrors all
            // of it for the other side.
            const double bx = x + k * c * 0.3, px = x + k * c * 1.2;
            m.membro({bx, y - c * 0.7}, {px, y - c * 2.2}, 0.6, 0.6, p.enfeite);
            m.membro({px, y - c * 2.2}, {px - k * c * 0.2, y - c * 3}, 0.6, 0.5, p.enfeite);
            m.membro({px, y - c * 2}, {px + k * c * 0.9, y - c * 2.6}, 0.6, 0.5, p.enfeite);
        }
}

void cauda(Solido& m, const Fera& f, const Pelo& p, double tronco) {
    // From the front only what stands out behind the trunk shows; from behind it lies on top.
    const double x = m.frente() ? (m.costas() ? 0 : f.largo * 0.7) : f.comprido * 0.95;
    // From behind the tail points at the viewer, so its sideways reach shrinks to 0.4 while its
    // heights stay as they are.
    const double fora = m.costas() ? 0.4 : 1;
    switch (f.cauda) {
        case Cauda::Curta:
            // On a woolly beast ventre is the colour of the bare face, so the stub of a tail takes
            // the wool instead.
            m.ovo(x + fora, tronco - 1, 1.4, 1.4, f.la ? p.pele : p.ventre, {.tom = 4});
            break;
        case Cauda::Fina:
            m.membro({x, tronco - 1}, {x + 2.4 * fora, tronco + 3}, 0.7, 0.6, p.pele);
            m.ovo(x + 2.4 * fora, tronco + 3.6, 1, 1.2, p.enfeite);
            break;
        case Cauda::Felpuda:
            m.membro({x, tronco}, {x + 4 * fora, tronco - 1}, 1.2, 2.2, p.pele);
            m.membro({x + 4 * fora, tronco - 1}, {x + 6.6 * fora, tronco - 3.4}, 2, 0.8, p.ventre);
            break;
        case Cauda::Longa:
            m.membro({x, tronco - 1}, {x + 4 * fora, tronco + 1}, 0.9, 0.8, p.pele);
            m.membro({x + 4 * fora, tronco + 1}, {x + 6 * fora, tronco - 3}, 0.8, 0.7, p.pele);
            break;
        case Cauda::Crina:
            m.membro({x, tronco - 1.6}, {x + 2.6 * fora, tronco + 4}, 1.2, 1.6, p.enfeite);
            break;
    }
}

void pernas(Solido& m, const Fera& f, const Pelo& p, double x, int qual, int tom) {
    const Vetor passo = m.passo(qual);
    // The hip lies 0.6 above the length of the leg. The plain trunk reaches down to a tenth of its
    // width below that length, so it hides the upper end of the legs drawn before it.
    m.perna(qual, {x, -f.perna - 0.6}, {x, -1.2}, f.grossura_perna * 1.25, f.grossura_perna, p.pele, tom);
    // The hoof is a separate egg and has to be moved by the step of the same foot, or it would
    // stay on the ground while the leg swings. In profile it sits 0.3 further forward.
    m.ovo(x - (m.perfil() ? 0.3 : 0) + passo.x, -0.8 + passo.y, f.grossura_perna * 1.1, 0.9, p.casco,
          {.tom = tom});
}

void tronco(Solido& m, const Fera& f, const Pelo& p, double y) {
    // From the front the trunk is as wide as largo, from the side as long as comprido; the height
    // comes from largo in both views, so the animal keeps its height when it turns.
    const double rx = m.frente() ? f.largo : f.comprido, ry = f.largo * (f.la ? 1.05 : 0.95);
    const double x = m.frente() ? 0 : 1;
    if (f.la) {
        // Five tufts above and five below, with k at -1, -0.5, 0, 0.5 and 1; halves are exact in a
        // double, so the last one is not lost. The large egg afterwards covers their inner parts
        // and leaves a bumpy outline.
        for (double k = -1; k <= 1; k += 0.5) {
            m.ovo(x + k * rx * 0.8, y - ry * 0.55, rx * 0.36, ry * 0.6, p.pele);
            m.ovo(x + k * rx * 0.8, y + ry * 0.45, rx * 0.36, ry * 0.6, p.pele);
        }
        m.ovo(x, y, rx * 0.92, ry * 0.9, p.pele, {.sombra = false});
        return;
    }
    m.ovo(x, y, rx, ry, p.pele, {.n = 2.3});
    if (m.perfil())
        m.ovo(x - 0.6, y + ry * 0.6, rx * 0.6, ry * 0.34, p.ventre, {.sombra = false, .brilho = false});
    if (f.manchada) {
        // The two patches differ in size and height and lie on either side of the middle, so that
        // the coat doesn't look symmetrical. Without shade and shine they read as colour on the
        // hide and not as lumps.
        m.ovo(x + rx * 0.3, y - ry * 0.35, rx * 0.34, ry * 0.42, p.enfeite,
              {.n = 2.6, .sombra = false, .brilho = false});
        m.ovo(x - rx * 0.45, y + ry * 0.1, rx * 0.2, ry * 0.34, p.enfeite,
              {.n = 2.6, .sombra = false, .brilho = false});
    }
}

void cabeca(Solido& m, const Fera& f, const Pelo& p, double x, double y) {
    const double c = f.cabeca;
    // A woolly beast has a bare face in the colour of ventre. The ears get a copy of the colours
    // with this one as skin, while the cap of wool on the skull keeps pele.
    const Tinta cara = f.la ? p.ventre : p.pele;
    orelhas(m, f, {cara, p.ventre, p.enfeite, p.casco, p.olhos}, x, y);
    m.ovo(x, y, c, c * 0.95, cara);
    if (f.la) m.ovo(x + (m.perfil() ? 1 : 0), y - c * 0.7, c * 0.8, c * 0.55, p.pele);
    // The horns come after the skull and the cap of wool, so their roots lie on top of both.
    chifres(m, f, p, x, y);
    if (m.frente()) {
        // The muzzle widens with its length but stays within 0.7 of the head: a rabbit with
        // focinho 0.6 gets 1.36, while a horse with 3.4 would get 3.04 and is held at 2.17.
        m.face(0, y + c * 0.62, std::min(c * 0.7, 1 + f.focinho * 0.6), c * 0.5, p.ventre, {.n = 2.4});
        m.estampa("KK", 0, y + c * 0.5, {p.pele});
        m.olhos(0, y - c * 0.2, c * 0.62, p.olhos, c > 2.6 ? Redondo : Ponto);
        return;
    }
    m.membro({x - c * 0.5, y + c * 0.25}, {x - c * 0.5 - f.focinho, y + c * 0.45}, c * 0.6, c * 0.42,
             p.ventre, {.sombra = false});
    m.estampa("K", x - c * 0.7 - f.focinho - 0.2, y + c * 0.2, {p.pele});
    // The distance is 0 because only one eye shows from the side. The limit of 2.6 is compared
    // with the measure before scaling, so a small size doesn't change the kind of eye.
    m.olhos(x - c * 0.35, y - c * 0.15, 0, p.olhos, c > 2.6 ? Redondo : Ponto);
}

void fera(Solido& m, double tamanho, const Fera& f, const Pelo& p) {
    // The size has to be set before anything is drawn. It replaces the earlier one and does not
    // multiply it, so a recipe can call fera after other drawing.
    m.tamanho(tamanho);
    // Heights are negative above the ground. For the wolf, with legs of 4.2 and largo 4, the
    // middle of the trunk lies at -7.6; erguida 2.4 lifts the head to -10, and in profile the head
    // stands at x -7.59, just beyond the chest.
    const double y = -f.perna - f.largo * 0.85;
    const double cy = y - f.erguida, cx = m.frente() ? 0 : -f.comprido - f.cabeca * 0.35;
    m.marcar_cabeca(cx, cy - f.cabeca * 0.9);
    m.marcar_pescoco(m.frente() ? 0 : cx * 0.72, m.frente() ? cy + f.cabeca * 1.05 : (y + cy) / 2 + 1,
                     m.frente() ? f.cabeca * 0.85 : 2);
    if (m.frente()) {
        // frente() is also true from behind, so costas() has to be asked separately. The tail goes
        // under the trunk here and on top of it in the back view.
        if (!m.costas()) cauda(m, f, p, y);
        // Only two legs are drawn in this view; k > 0 becomes foot 1 on the right and foot 0 on
        // the left.
        for (double k : {-1.0, 1.0}) pernas(m, f, p, k * f.largo * 0.58, k > 0, 3);
        // Seen from behind, the head is farther away than the trunk.
        if (m.costas()) cabeca(m, f, p, 0, cy);
        tronco(m, f, p, y);
        if (m.costas())
            cauda(m, f, p, y);
        else
            cabeca(m, f, p, 0, cy + f.largo * 0.25);
        return;
    }
    cauda(m, f, p, y);
    // The far legs come before the trunk with a lower tom and stand 0.22 of comprido further back
    // than the near ones, so that all four can be seen at rest. The numbers 3 and 1 are the far
    // hind and fore foot, 2 and 0 the near ones; each leg needs its own or the gait falls out of
    // step.
    pernas(m, f, p, f.comprido * 0.78, 3, 2);
    pernas(m, f, p, -f.comprido * 0.42, 1, 2);
    tronco(m, f, p, y);
    pernas(m, f, p, f.comprido * 0.56, 2, 3);
    pernas(m, f, p, -f.comprido * 0.64, 0, 3);
    // The neck runs from inside the chest to inside the head and casts no shade, so that no seam
    // shows. It follows the near legs and precedes the head, which covers its upper end.
    m.membro({-f.comprido * 0.6, y}, {cx + f.cabeca * 0.3, cy + f.cabeca * 0.3}, f.largo * 0.62,
             f.cabeca * 0.7, f.la ? p.pele : p.pele, {.sombra = false});
    if (f.crina)
        m.membro({-f.comprido * 0.45, y - f.largo * 0.7}, {cx + f.cabeca * 0.7, cy - f.cabeca * 0.5}, 1.1,
                 1.3, p.enfeite);
    cabeca(m, f, p, cx, cy);
}

}  // namespace

void coelho(Solido& m) {
    fera(m, 0.9,
         {.perna = 1.6,
          .comprido = 4.2,
          .largo = 3.2,
          .cabeca = 2.7,
          .erguida = 2,
          .focinho = 0.6,
          .orelha = Orelha::Longa,
          .cauda = Cauda::Curta},
         {m.cor("pele", "sand", "sand", "sand"), m.cor("ventre", "snow", "snow", "snow"), "snow", "wood"});
}

void raposa(Solido& m) {
    fera(
        m, 1,
        {.perna = 3.4,
         .grossura_perna = 1,
         .comprido = 5.4,
         .largo = 3.4,
         .cabeca = 3,
         .erguida = 2.4,
         .focinho = 2.6,
         .cauda = Cauda::Felpuda},
        {m.cor("pele", "ember", "ember", "ember"), m.cor("ventre", "snow", "snow", "snow"), "snow", "ink+1"});
}

void lobo(Solido& m) {
    fera(m, 1.15,
         {.perna = 4.2,
          .grossura_perna = 1.2,
          .comprido = 6.4,
          .largo = 4,
          .cabeca = 3.4,
          .erguida = 2.4,
          .focinho = 3,
          .cauda = Cauda::Felpuda},
         {m.cor("pele", "stone", "stone", "stone"), m.cor("ventre", "stone+2", "stone+2", "stone+2"), "snow",
          "ink+1", m.cor("olhos", "gold", "gold", "gold")});
}

void cervo(Solido& m) {
    fera(m, 1.1,
         {.perna = 5.6,
          .grossura_perna = 0.9,
          .comprido = 6,
          .largo = 3.6,
          .cabeca = 2.9,
          .erguida = 5,
          .focinho = 2.2,
          .orelha = Orelha::Caida,
          .cauda = Cauda::Curta,
          .chifre = Chifre::Galhada},
         {m.cor("pele", "wood+1", "wood+1", "wood+1"), m.cor("ventre", "sand+1", "sand+1", "sand+1"),
          m.cor("enfeite", "wood", "wood", "wood"), "wood-1"});
}

void cabra(Solido& m) {
    // The youngest grade is smaller and has no horns yet; the test below is for grade 0, since
    // grades count from 0 in the code.
    fera(m, m.grau(0.72, 0.98, 1.0),
         {.perna = 4,
          .grossura_perna = 1,
          .comprido = 5.4,
          .largo = 3.6,
          .cabeca = 2.9,
          .erguida = 3.4,
          .focinho = 2,
          .orelha = Orelha::Caida,
          .cauda = Cauda::Curta,
          .chifre = m.grau() ? Chifre::Cabra : Chifre::Nenhum},
         {m.cor("pele", "snow", "snow", "snow"), m.cor("ventre", "sand+1", "sand+1", "sand+1"),
          m.cor("enfeite", "sand", "sand", "sand"), "wood-1"});
}

void onca(Solido& m) {
    fera(m, 1.2,
         {.perna = 3.8,
          .grossura_perna = 1.4,
          .comprido = 7,
          .largo = 4,
          .cabeca = 3.6,
          .erguida = 1.6,
          .focinho = 1.6,
          .orelha = Orelha::Redonda,
          .cauda = Cauda::Longa},
         {m.cor("pele", "gold", "gold", "gold"), m.cor("ventre", "sand+1", "sand+1", "sand+1"), "ink", "wood",
          m.cor("olhos", "grass", "grass", "grass")});
}

void urso(Solido& m) {
    fera(m, 1.35,
         {.perna = 3.6,
          .grossura_perna = 2,
          .comprido = 7.4,
          .largo = 5.6,
          .cabeca = 4.2,
          .erguida = 1.6,
          .focinho = 2,
          .orelha = Orelha::Redonda,
          .cauda = Cauda::Curta},
         {m.cor("pele", "wood", "wood", "wood"), m.cor("ventre", "wood+2", "wood+2", "wood+2"), "wood",
          "ink"});
}

void vaca(Solido& m) {
    // The calf is not just a scaled cow: it keeps the head of 3.6 on a trunk of 5.6 instead of 7.4
    // and has longer legs for its size, which makes it look young.
    const bool bezerro = m.grau() == 0;
    fera(m, bezerro ? 0.8 : 1.25,
         {.perna = bezerro ? 4.2 : 3.6,
          .grossura_perna = 1.4,
          .comprido = bezerro ? 5.6 : 7.4,
          .largo = bezerro ? 4 : 5.2,
          .cabeca = 3.6,
          .erguida = 1.4,
          .focinho = 2,
          .orelha = Orelha::Caida,
          .cauda = Cauda::Fina,
          .chifre = bezerro ? Chifre::Nenhum : Chifre::Boi,
          .manchada = true},
         {m.cor("pele", "snow+1", "snow+1", "snow+1"), m.cor("ventre", "rose+1", "rose+1", "rose+1"),
          m.cor("enfeite", "wood", "wood", "wood"), "ink+1"});
}

void ovelha(Solido& m) {
    fera(m, m.grau(0.75, 1.05, 1.05),
         {.perna = 3,
          .grossura_perna = 1,
          .comprido = 6,
          .largo = 4.8,
          .cabeca = 2.9,
          .erguida = 1.6,
          .focinho = 1.4,
          .orelha = Orelha::Caida,
          .cauda = Cauda::Curta,
          .la = true},
         {m.cor("pele", "snow+1", "snow+1", "snow+1"), m.cor("ventre", "wood+1", "wood+1", "wood+1"), "snow",
          "wood-1"});
}

void porco(Solido& m) {
    fera(m, m.grau(0.72, 1.08, 1.08),
         {.perna = 2.6,
          .grossura_perna = 1.3,
          .comprido = 6.4,
          .largo = 4.8,
          .cabeca = 3.5,
          .erguida = 0.6,
          .focinho = 1.8,
          .orelha = Orelha::Pontuda,
          .cauda = Cauda::Curta},
         {m.cor("pele", "rose+1", "rose+1", "rose+1"), m.cor("ventre", "rose", "rose", "rose"), "rose",
          "wood"});
}

namespace {

// Horse without saddle or seat, shared by the mount and the carts. It takes its coat from the
// caller, because under a cart the colours that can be chosen belong to the cart.
void cavalo_de(Solido& m, double tamanho, Tinta pelo) {
    fera(m, tamanho,
         {.perna = 5.8,
          .grossura_perna = 1.2,
          .comprido = 7.2,
          .largo = 4.4,
          .cabeca = 3.1,
          .erguida = 5,
          .focinho = 3.4,
          .cauda = Cauda::Crina,
          .crina = true},
         {pelo, pelo.mais(1), "ink+1", "ink"});
}

void burro_de_carga(Solido& m) {
    fera(m, 1.15,
         {.perna = 5.4,
          .grossura_perna = 1.2,
          .comprido = 6.8,
          .largo = 4.4,
          .cabeca = 3.1,
          .erguida = 4.4,
          .focinho = 3.2,
          .orelha = Orelha::Longa,
          .crina = true},
         {"stone", "stone+2", "ink+1", "ink"});
}

// What a rider sits on.
void sela(Solido& m, Tinta pano) {
    // One height serves both mounts: the back of the horse lies at -13.72 and that of the donkey
    // at -13.32, and the cloth spans from -14 to -9.2 across either. A change to the legs or trunk
    // of one of them must be checked against this number.
    const double y = -12.6;
    if (m.perfil()) m.placa({{-2.4, y - 1.4}, {4, y - 1.4}, {3.4, y + 3.4}, {-1.8, y + 3.4}}, pano);
    m.marcar_assento(m.perfil() ? 0.8 : 0, y);
}

}  // namespace

void cavalo(Solido& m) {
    // The animal comes first: it sets the size that the saddle is measured in, and the cloth has
    // to lie on top of the trunk.
    cavalo_de(m, 1.4, m.cor("pele", "wood", "wood", "wood"));
    sela(m, m.cor("pano", "rose", "rose", "rose"));
}

void burro(Solido& m) {
    burro_de_carga(m);
    sela(m, m.cor("pano", "sea", "sea", "sea"));
}

namespace {

// A wheel turns with the steps of whoever pulls.
void roda(Solido& m, double x, double y, double raio, int tom = 3) {
    if (m.frente()) {  // its rim, the hub on the outer side
        // Seen end on, the wheel is a narrow egg. The sign of x tells which side of the cart it is
        // on, so the hub moves outwards on both.
        m.ovo(x, y, 2.5, raio, "wood", {.tom = tom - 1});
        m.ovo(x + (x < 0 ? -0.6 : 0.6), y, 1.5, raio * 0.7, "wood", {.tom = tom + 1, .sombra = false});
        return m.ovo(x + (x < 0 ? -1.4 : 1.4), y, 1.2, 1.4, "gold");
    }
    m.ovo(x, y, raio, raio, "wood", {.tom = tom});
    // The inner disc leaves a rim of 0.28 of the radius, and the spokes are drawn over it.
    m.ovo(x, y, raio * 0.72, raio * 0.72, "wood", {.tom = tom - 2, .sombra = false, .brilho = false});
    for (int i = 0; i < 3; ++i) {
        // Three bars through the hub make six spokes, 1.047 radians or 60 degrees apart. Each
        // frame turns them by about 10 degrees, so after six frames the wheel looks as it did at
        // the start and the cycle closes. A body that takes no step counts as frame 0.
        const double a = i * 1.047 + m.quadro() * 0.175;
        m.membro({x - std::cos(a) * raio * 0.8, y - std::sin(a) * raio * 0.8},
                 {x + std::cos(a) * raio * 0.8, y + std::sin(a) * raio * 0.8}, 0.7, 0.7, "wood",
                 {.tom = tom + 1, .sombra = false});
    }
    m.ovo(x, y, 1.6, 1.6, "gold");
}

struct Carro {
    double meio, altura;  // half length, height of the boards
    Tinta tabua, friso;
    bool toldo;
};

void caixa(Solido& m, const Carro& c) {
    // From the front every cart is 10 to either side, whatever its length. The wheels have their
    // middle one radius above the ground, so they touch it at 0.
    const double l = m.frente() ? 10 : c.meio, chao = -7.6, topo = chao - c.altura;
    const double r = 6.2;
    if (m.frente()) {
        m.membro({-l - 2, -r}, {l + 2, -r}, 0.9, 0.9, "wood", {.tom = 2});
    } else {
        // Only carts longer than 13 to each side get a second axle: the ox cart with 16 and the
        // big wagon with 19, but not the carroca with exactly 13.
        if (c.meio > 13) roda(m, -c.meio * 0.6, -r, r, 2);
        roda(m, c.meio * 0.5, -r, r, 2);
    }
    m.placa({{-l, chao}, {l, chao}, {l + 1.4, topo}, {-l - 1.4, topo}}, c.tabua);
    // The grooves between the boards start 2.6 above the floor and stop short of the upper edge: a
    // height of 6 gives one, at -10.2, and a height of 9 gives two, at -10.2 and -13.
    for (double y = chao - 2.6; y > topo + 1; y -= 2.8)
        m.placa({{-l - 0.4, y}, {l + 0.4, y}, {l + 0.4, y - 0.9}, {-l - 0.4, y - 0.9}}, c.tabua,
                {.tom = 2, .sombra = false});
    m.placa({{-l - 2, topo + 0.4}, {l + 2, topo + 0.4}, {l + 2, topo - 1.4}, {-l - 2, topo - 1.4}}, c.friso,
            {.tom = 3});
    if (m.perfil()) {
        // The near wheels come after the boards because they reach up to -12.4, well above the
        // floor at -7.6, and must cover them.
        if (c.meio > 13) roda(m, -c.meio * 0.6, -r, r);
        roda(m, c.meio * 0.5, -r, r);
    } else {
        for (double k : {-1.0, 1.0}) roda(m, k * (l + 3), -r, r);
    }
    if (c.toldo) {
        // In profile the canvas begins at a quarter of the half length before the middle. The seat
        // lies further forward, at 0.45, and so stays in the open.
        const double de = m.frente() ? -l : -c.meio * 0.25;
        m.placa({{de, topo - 1},
                 {de - 0.6, topo - 11},
                 {de + 3, topo - 14},
                 {l - 2, topo - 14},
                 {l + 1, topo - 10},
                 {l, topo - 1}},
                "snow", {.tom = 3});
        if (m.costas()) m.ovo(0, topo - 6, l * 0.5, 4.6, "ink", {.tom = 1});
    }
    m.marcar_assento(m.frente() ? 0 : -c.meio * 0.45, topo - 0.6);
}

// A cart and whoever pulls it, from the far one to the near one.
template <class Animal>
void atrelar(Solido& m, const Carro& carro, Animal animal) {
    // The animal sets a size of its own, which is put back to 1 here so that the cart drawn
    // afterwards keeps its measures.
    const auto puxar = [&](double x, double y) {
        m.plantar(x, y);
        animal();
        m.tamanho(1);
    };
    const auto carregar = [&](double x, double y) {
        m.plantar(x, y);
        caixa(m, carro);
    };
    if (m.perfil()) {
        m.plantar(0, 0);
        m.tamanho(1);
        // The shaft is drawn before animal and cart, so both of them hide its ends.
        m.membro({-carro.meio - 9, -9}, {-4, -8.4}, 0.9, 0.9, "wood", {.tom = 4});
        puxar(-carro.meio - 9, 0);
        carregar(4, 0);
    } else if (m.costas()) {
        // Higher up in the picture is farther away: from behind, the animal goes 17 up and is
        // drawn before the cart. From the front the cart goes 9 up and comes first, and the animal
        // stands 4 lower, in front of it.
        puxar(0, -17);
        carregar(0, 0);
    } else {
        m.tamanho(1);
        carregar(0, -9);
        puxar(0, 4);
    }
    // The shifted ground point would otherwise hold for whatever is drawn after the cart.
    m.plantar(0, 0);
}

}  // namespace

void carroca_leve(Solido& m) {
    // The bare animal is used and not the saddled one. The saddled one marks a seat of its own,
    // and from the front, where the animal comes last, that would replace the driver's seat on the
    // cart.
    atrelar(m, {10, 6, m.cor("pano", "wood", "wood", "wood"), "sea", false}, [&] { burro_de_carga(m); });
}

void carroca(Solido& m) {
    atrelar(m, {13, 7.6, m.cor("pano", "wood", "wood", "wood"), "rose", false},
            [&] { cavalo_de(m, 1.3, "wood"); });
}

void carro_de_boi(Solido& m) {
    atrelar(m, {16, 8.4, m.cor("pano", "wood+1", "wood+1", "wood+1"), "grass", false}, [&] {
        fera(m, 1.35,
             {.perna = 3.6,
              .grossura_perna = 1.5,
              .comprido = 7.8,
              .largo = 5.4,
              .cabeca = 3.7,
              .erguida = 1.4,
              .focinho = 2,
              .orelha = Orelha::Caida,
              .cauda = Cauda::Fina,
              .chifre = Chifre::Boi},
             {"sand-1", "sand+1", "sand+1", "ink+1"});
    });
}

void carrocao(Solido& m) {
    atrelar(m, {19, 9, m.cor("pano", "wood", "wood", "wood"), "gold", true},
            [&] { cavalo_de(m, 1.4, "stone+1"); });
}

void gato(Solido& m) {
    fera(m, 0.72,
         {.perna = 2.8,
          .grossura_perna = 1,
          .comprido = 4.6,
          .largo = 3.2,
          .cabeca = 3.2,
          .erguida = 2.4,
          .focinho = 0.8,
          .cauda = Cauda::Longa},
         {m.cor("pele", "ember", "ember", "ember"), m.cor("ventre", "snow", "snow", "snow"), "snow", "snow",
          "grass"});
}

// Hens, ducks and their young: grade 1 is a chick.
void galinha(Solido& m) {
    m.tamanho(m.grau(0.72, 0.95, 1));
    const Tinta pele = m.cor("pele", "gold+1", "snow+1", "snow+1");
    const Tinta bico = m.cor("ventre", "ember+1", "ember+1", "ember+1");
    const Tinta crista = m.cor("enfeite", "gold+1", "rose", "rose");
    // Grade 0 in the code is the chick. It has no comb, tail or wattles, and its head sits at -6.6
    // instead of -10.4, close to the body.
    const bool pinto = m.grau() == 0;
    const double cy = pinto ? -6.6 : -10.4, cx = m.frente() ? 0 : -3.4;
    m.marcar_cabeca(cx, cy - 2.4);
    for (double k : {-1.0, 1.0}) {
        const Vetor passo = m.passo(k > 0);
        const double x = k * (m.frente() ? 1.6 : 1);
        m.perna(k > 0, {x, -3}, {x, -0.6}, 0.5, 0.5, bico);
        m.ovo(x - (m.perfil() ? 0.6 : 0) + passo.x, -0.4 + passo.y, 1.1, 0.5, bico);
    }
    if (m.perfil() && !pinto) m.placa({{2, -6}, {6.6, -11}, {7.4, -7}, {5, -3.4}}, pele, {.tom = 2});
    // From behind the head comes before the body, which then covers its lower part; the tail
    // follows on top of the body.
    if (m.costas()) m.ovo(0, cy, 2.4, 2.3, pele);
    m.ovo(m.frente() ? 0 : 0.8, pinto ? -3.6 : -5.2, m.frente() ? 4 : 5, pinto ? 2.8 : 3.6, pele);
    if (m.costas()) m.placa({{-2.4, -4}, {-1.6, -10}, {1.6, -10}, {2.4, -4}}, pele, {.tom = 2});
    if (m.frente())
        for (double k : {-1.0, 1.0}) m.ovo(k * 3.4, -5, 1.2, 2.4, pele, {.tom = 2});
    else
        m.ovo(1.4, -5, 2.8, 1.9, pele, {.tom = 2});
    // What follows is neck, comb and face, none of which shows from behind. The head for that view
    // is already drawn.
    if (m.costas()) return;
    m.membro({cx * 0.7, -6}, {cx, cy}, 2.2, 2, pele, {.sombra = false});
    // The comb is drawn before the head, so the skull hides its lower edge and only the points
    // stand out.
    if (!pinto)
        m.placa({{cx - 1.2, cy - 1.6},
                 {cx - 1.2, cy - 3.6},
                 {cx, cy - 2.8},
                 {cx + 1.2, cy - 3.8},
                 {cx + 1.4, cy - 1.6}},
                crista);
    m.ovo(cx, cy, 2.4, 2.3, pele);
    if (m.frente()) {
        m.estampa("K..K", 0, cy - 0.4, {pele});
        m.estampa(pinto ? "33" : "44\n33", 0, cy + 1.2, {bico}, true);
        if (!pinto) m.estampa("33", 0, cy + 2.8, {crista});
    } else {
        m.estampa("K", cx - 0.8, cy - 0.4, {pele});
        m.placa({{cx - 1.8, cy - 0.4}, {cx - 4.2, cy + 0.6}, {cx - 1.8, cy + 1.4}}, bico, {.tom = 4});
        if (!pinto) m.ovo(cx - 1.6, cy + 2.4, 0.9, 1.1, crista);
    }
}
