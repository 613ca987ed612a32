/*
 * Draws the icons of six pieces of armour, one function per piece, each on a fresh canvas. A Traje
 * supplies the make, which picks the shapes, and three tints for the main material, the second one
 * and the trim. Every piece is built up from a silhouette, shading clipped to it, then trim and
 * gem over the joints, and the outline comes last because it has to follow the finished shape.
 */
#include "ferramentas/arte_icones/desenho/itens.h"

namespace icones {
namespace {

// COURO and CACA belong to neither group, so code that asks about cloth and then metal treats
// these two as the remaining case.
bool de_pano(const Traje& t) { return t.feitio == PANO || t.feitio == SEDA; }
bool de_metal(const Traje& t) { return t.feitio == MALHA || t.feitio == PLACA; }

Tela tunica(const Traje& r) {  // a robe with wide sleeves
    Tela t;
    const Mascara corpo = t.simetrico({{9, 3}, {7, 5}, {7, 13}, {4, 22}, {12, 22.5}, {12, 3}});
    t.peca(corpo, r.principal);
    t.pintar(corpo & t.a_direita(14.5) & t.abaixo(13), r.principal, 2);
    // `direita` also counts as 0 or 1 in the levels, which makes the right sleeve and its cuff
    // darker than the left.
    for (const bool direita : {false, true}) {
        const Mascara manga = t.poligono(espelhados({{8.5, 3}, {5, 4}, {1, 14}, {5.5, 16}, {8, 9}}, direita));
        t.peca(manga, r.principal, 3 - direita * 0.6, BISEL, SEM);
        t.pintar(manga & t.abaixo(13), r.segunda, 4 - direita);
    }
    t.peca(t.simetrico({{12, 9}, {9, 3}, {11, 3}, {12, 5}}), r.segunda, 4, CHAPADO, 1);
    t.peca(t.caixa(11, 8, 13, 22), r.segunda, 4, CHAPADO, 1);
    // The belt comes after the front panel in order to cross it, and the gem sits where the two
    // meet.
    t.peca(t.caixa(7, 12, 17, 14), r.enfeite);
    pedrinha(t, {12, 13}, r.enfeite, 1.6);
    return t.contornar();
}

}  // namespace

// Built once, on the first call, so references to its entries stay good until the program ends.
// The first entry is also the fallback of traje().
const std::vector<Traje>& trajes() {
    static const std::vector<Traje> todos = {
        {"pano", PANO, SEA, SAND, GOLD},       {"seda", SEDA, VIOLET, SNOW, GOLD},
        {"couro", COURO, WOOD, SKIN_B, SAND},  {"caca", CACA, MOSS, WOOD, GOLD},
        {"malha", MALHA, STONE, ROSE, SKIN_B}, {"placa", PLACA, SNOW, SEA, GOLD},
    };
    return todos;
}

// An unknown name gives the first outfit, `pano`, instead of an error, so a misspelt one shows up
// as cloth armour.
const Traje& traje(std::string_view nome) {
    for (const Traje& t : trajes())
        if (t.nome == nome) return t;
    return trajes()[0];
}

Tela elmo(const Traje& r) {
    const Tinta a = r.principal, b = r.segunda, c = r.enfeite;
    Tela t;
    if (de_pano(r)) {  // a pointed hat with brim
        t.peca(t.elipse(12, 17.5, 10.5, 3.6), a, 2);
        t.peca(t.poligono({{6, 17}, {8, 9}, {13, 3}, {20, 2}, {16.5, 7}, {18, 17}}), a);
        // The band hides the seam between the cone and the brim.
        t.peca(t.poligono({{6, 17.5}, {6.6, 14}, {17.4, 14}, {18, 17.5}}), c);
        pedrinha(t, {12, 15.8}, b, 1.5);
    } else if (!de_metal(r)) {  // a hood over a dark face
        t.peca(t.simetrico({{12, 15}, {5, 15}, {2, 20}, {3, 22.5}, {12, 23}}), a, 2);
        const Mascara capuz =
            t.poligono({{13, 1}, {8, 4}, {4, 9}, {4, 16}, {8, 20}, {16, 20}, {20, 16}, {20, 9}, {17, 4}});
        t.peca(capuz, a);
        t.pintar(capuz & t.a_direita(16.5), a, 2);
        t.peca(t.simetrico({{12, 7}, {9, 8}, {7, 12}, {8, 16}, {12, 18.5}}), INK, 0, CHAPADO, 1);
        // The eyes are painted after the dark face, which would otherwise cover them.
        t.pintar(t.caixa(9, 12, 11, 13) | t.caixa(13, 12, 15, 13), c, 5);
        pedrinha(t, {12, 20.5}, c, 1.6);
    } else {  // a helmet with plume
        // The plume goes before the helmet, whose edge then hides its root.
        t.peca(t.poligono({{12, 2}, {17, 1}, {22, 4}, {22, 11}, {20, 15}, {18, 8}, {12, 5}}), b);
        const Mascara casco = t.simetrico({{12, 4}, {7, 5}, {4, 10}, {4, 17}, {7, 21}, {12, 22}});
        t.peca(casco, a);
        t.pintar(casco & t.a_direita(14), a, 2);
        t.pintar(casco & t.caixa(6, 6, 9, 11), a, 5);
        // Half of the visor is given and mirrored about x 12: a wide slit with a narrow one going
        // down, which together form a T.
        t.peca(t.simetrico({{12, 11}, {6, 11}, {6, 13}, {11, 14}, {11, 20}, {12, 20}}), INK, 0, CHAPADO, 1);
        t.peca(t.simetrico({{12, 8.5}, {4, 8.5}, {4, 10.5}, {12, 10.5}}), c, 3, BISEL, 1);
    }
    return t.contornar();
}

Tela peito(const Traje& r) {
    // Cloth leaves here, so the rest handles only leather, hunting gear, mail and plate.
    if (de_pano(r)) return tunica(r);
    const Tinta a = r.principal, b = r.segunda, c = r.enfeite;
    Tela t;
    const Mascara corpo = t.simetrico({{9, 4}, {5, 5}, {5, 12}, {6.5, 15}, {6, 20}, {12, 22}, {12, 6}});
    t.peca(corpo, a);
    t.pintar(corpo & t.a_direita(13.5) & t.acima(14), a, 2);
    if (r.feitio == PLACA) {
        t.pintar(t.poligono({{7, 7}, {11, 7}, {10, 11}, {7, 10}}), a, 5);
        // Two thin dark lines, at 14.5 and 17.5, divide the belly into plates.
        t.pintar(corpo & t.onde([](double, double y) {
            return std::abs(y - 14.5) < 0.6 || std::abs(y - 17.5) < 0.6;
        }),
                 a, 1);
    } else if (r.feitio == MALHA) {  // rings in rows
        // Marks every third pixel on even rows and moves one column per marked row: row 4 has
        // columns 1, 4, 7 and row 6 has 0, 3, 6. The rings therefore run in slanted lines.
        t.pintar(corpo & t.onde([](double x, double y) {
            const int i = static_cast<int>(x), j = static_cast<int>(y);
            return (i + j / 2) % 3 == 0 && j % 2 == 0;
        }),
                 a, 4);
    } else {
        // A strap across the chest with a stud in the middle, for COURO and CACA.
        t.peca(t.poligono({{7, 6}, {9, 5}, {17, 18}, {15, 20}}), b, 3, BISEL, 1);
        pedrinha(t, {12, 12.5}, c, 1.5);
    }
    // The shoulders cover the top corners of the body. Mail gives them the second tint to set them
    // off from the rings, and the right one is a level darker.
    for (const bool direita : {false, true})
        t.peca(t.poligono(espelhados({{8.5, 3}, {3, 4}, {1, 9}, {5, 11}, {8, 8}}, direita)),
               r.feitio == MALHA ? b : a, direita ? 3 : 4);
    // Plate ends in a piece that follows the hem; the others wear a straight belt.
    t.peca(r.feitio == PLACA ? t.simetrico({{12, 18}, {6.5, 18}, {6, 20}, {12, 22}})
                             : t.caixa(6, 15.8, 18, 17.8),
           c);
    return t.contornar();
}

Tela luvas(const Traje& r) {
    const Tinta a = r.principal, punho = de_pano(r) ? r.segunda : a;
    Tela t;
    t.peca(t.poligono({{7, 11}, {6, 6}, {8, 3}, {16, 2.5}, {18, 5}, {18, 12}, {15, 14}, {8, 14}}), a);
    // Three dark lines split one block into four fingers.
    for (const double x : {9.5, 12.5, 15.5}) t.pintar(t.caixa(x - 0.5, 3.5, x + 0.5, 8), a, 1);
    t.peca(t.poligono({{17, 8}, {21, 6}, {22, 9}, {18, 14}, {15, 13}}), a);
    const Mascara cano = t.poligono({{7, 13}, {17, 13}, {20, 21}, {12, 23}, {4, 21}});
    t.peca(cano, punho);
    t.pintar(cano & t.a_direita(13), punho, 2);
    t.peca(t.poligono({{7, 12.5}, {17, 12.5}, {17.8, 15}, {6.2, 15}}), r.enfeite);
    // Silk already uses its second tint for the cuff, so its gem takes the main one in order to
    // stand out.
    if (de_metal(r) || r.feitio == SEDA) pedrinha(t, {12, 18.5}, r.feitio == SEDA ? a : r.segunda, 1.8);
    return t.contornar();
}

Tela botas(const Traje& r) {
    const Tinta a = r.principal, b = r.segunda;
    const bool cano_enfeitado = r.feitio == COURO || r.feitio == PLACA || r.feitio == SEDA;
    Tela t;
    struct Pe {
        double dx, dy, nivel;
    };
    // The offsets move the far boot 6 right and 1 up. Every part of a boot is drawn within one
    // turn, so the near boot fully covers the far one where they overlap.
    for (const auto [dx, dy, nivel] : {Pe{6, -1, 1.8}, Pe{0, 1, 3}}) {  // the far boot first, one step darker
        t.peca(t.poligono({{3 + dx, 4 + dy},
                           {10 + dx, 4 + dy},
                           {10.4 + dx, 13 + dy},
                           {15 + dx, 16 + dy},
                           {16 + dx, 20 + dy},
                           {2.6 + dx, 20 + dy},
                           {3.6 + dx, 13 + dy}}),
               a, nivel);
        t.peca(t.poligono(
                   {{2 + dx, 19 + dy}, {16.6 + dx, 19 + dy}, {16.6 + dx, 21.4 + dy}, {2 + dx, 21.4 + dy}}),
               r.feitio == PANO ? WOOD : b, nivel - 1, CHAPADO, SEM);
        t.peca(t.caixa(2 + dx, 2 + dy, 11 + dx, 6 + dy), cano_enfeitado ? r.enfeite : b, nivel);
    }
    // Only the near boot gets this guard or strap: the coordinates carry no offset and fit dx 0.
    if (de_metal(r))
        t.peca(t.poligono({{3.6, 9}, {10, 9}, {8.6, 14}, {5, 14}}), a, 4, BISEL, 1);
    else
        t.peca(t.caixa(3.4, 13, 10.6, 15), b, 3, CHAPADO, 1);
    return t.contornar();
}

Tela capa(const Traje& r) {
    const Tinta a = r.principal;
    Tela t;
    t.peca(
        t.poligono({{8, 3}, {16, 3}, {20, 10}, {22, 20}, {17, 22}, {13, 20.5}, {8, 22.5}, {2, 20}, {4, 10}}),
        a, 2);
    // Three folds one level lighter than the cloth. They start at y 6, under the collar, which is
    // drawn afterwards and hides their upper ends.
    t.pintar(t.poligono({{9, 6}, {5.5, 12}, {4, 19}, {7, 20.5}, {8, 12}}), a, 3);
    t.pintar(t.poligono({{13, 6}, {12, 13}, {11, 20}, {14, 19.5}, {15.5, 13}}), a, 3);
    t.pintar(t.poligono({{16, 6}, {18, 12}, {19, 20}, {20.5, 19}, {19, 11}}), a, 3);
    t.peca(t.simetrico({{12, 2}, {8, 2}, {5, 5}, {8, 8}, {12, 9}}), r.segunda);
    pedrinha(t, {12, 6.5}, r.enfeite, 2);
    return t.contornar();
}

Tela pernas(const Traje& r) {
    const Tinta a = r.principal;
    Tela t;
    // Both legs are one shape; the notch that rises to (12, 10) separates them.
    t.peca(t.poligono({{5, 3}, {19, 3}, {20.5, 22}, {14, 22.5}, {12, 10}, {10, 22.5}, {3.5, 22}}), a);
    t.pintar(t.poligono({{16, 8}, {18.5, 8}, {19.4, 21}, {16.4, 21.5}}), a, 2);
    if (de_metal(r)) {
        for (const double x : {7., 17.}) t.peca(t.elipse(x, 14, 2.6, 2.4), a, x < 12 ? 4 : 3, BISEL, 1);
    } else {
        t.pintar(t.traco({6.6, 10}, {6, 18}, 0.5), a, 2);
        // The two hems are mirrored by hand about x 12, as 3.7 and 20.3 show, so a change to one
        // must be copied to the other. The right one is darker.
        t.peca(t.poligono({{3.7, 20}, {10.4, 20.5}, {10, 23}, {3.4, 22.4}}), r.segunda, 4, CHAPADO, 1);
        t.peca(t.poligono({{20.3, 20}, {13.6, 20.5}, {14, 23}, {20.6, 22.4}}), r.segunda, 3, CHAPADO, 1);
    }
    // Mail takes its second tint for the belt, which keeps it apart from the buckle in the trim
    // colour.
    t.peca(t.caixa(5, 2, 19, 5.2), r.feitio == MALHA ? r.segunda : r.enfeite, 2);
    t.peca(t.caixa(10, 1.6, 14, 6), r.enfeite, 4);
    return t.contornar();
}

}  // namespace icones
