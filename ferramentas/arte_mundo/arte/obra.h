// How a house is put up; shared by the houses of the town and those of its crafts.
#pragma once

#include "ferramentas/arte_mundo/arte/partes.h"

namespace arte {

// A house while it is being built: `x` the left edge of its wall, `chao` the foot line, `w` the wall's
// breadth.
struct Obra {
    Quadro& p;
    Povo povo;
    bool acesa;
    int semente, x, chao, w;
    bool zavivu = povo == Povo::zavivu, rerez = povo == Povo::rerez, vyrthen = povo == Povo::vyrthen;

    void abrir_janela(int jx, int jy, const Janela& j = {}) const { janela(p, jx, jy, povo, acesa, j); }
    void lampiao(int lx, int ly) const { lanterna(p, lx, ly, acesa); }
};

struct TipoDeCasa {
    std::string_view nome;
    int w, altura;  // breadth of the wall, height of the picture
    void (*erguer)(const Obra&);
};

// Shops, workshops and public houses; nullptr for a name it does not know.
const TipoDeCasa* casa_de_oficio(std::string_view nome);

void templo(const Obra& o);

}  // namespace arte
