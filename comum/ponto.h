// Where tables and messages say that something is: in tiles or in pixels, as they count.
//
//   const Vec2 aqui = ponto_de(npc);                  // {x, y …}, or a pair [x, y]
//   if (ret_de(fazenda).contem(aqui / TILE)) …        // {x, y, w, h …}; of what is square {x, y, size …}
#pragma once

#include "motor/valores/valor.h"
#include "motor/valores/vec2.h"

inline Vec2 ponto_de(const Valor& v) {
    return v.eh_lista() ? Vec2(v[0].real(), v[1].real()) : Vec2(v["x"].real(), v["y"].real());
}

inline Ret ret_de(const Valor& v) {
    const double lado = v["size"].real();
    return {ponto_de(v), {v["w"].real(lado), v["h"].real(lado)}};
}
