// The colours of the palette by name, dark to light: grass4 is the fifth green. A picture holds these
// numbers, so that a recipe can ask for "one step darker" and nothing is ever drawn in another colour.
#pragma once

#include <algorithm>
#include <cstdint>

#include "motor/arquivos/imagem.h"

namespace arte {

using Cor = int16_t;

enum Tinta : Cor {
    nada = -1,
    ink0,
    ink1,
    ink2,
    ink3,
    ink4,
    ink5,
    ink6,
    ink7,
    skinA0,
    skinA1,
    skinA2,
    skinA3,
    skinA4,
    skinA5,
    skinB0,
    skinB1,
    skinB2,
    skinB3,
    skinB4,
    skinB5,
    grass0,
    grass1,
    grass2,
    grass3,
    grass4,
    grass5,
    grass6,
    moss0,
    moss1,
    moss2,
    moss3,
    moss4,
    moss5,
    teal0,
    teal1,
    teal2,
    teal3,
    teal4,
    teal5,
    sea0,
    sea1,
    sea2,
    sea3,
    sea4,
    sea5,
    sea6,
    violet0,
    violet1,
    violet2,
    violet3,
    violet4,
    violet5,
    rose0,
    rose1,
    rose2,
    rose3,
    rose4,
    rose5,
    ember0,
    ember1,
    ember2,
    ember3,
    ember4,
    ember5,
    ember6,
    gold0,
    gold1,
    gold2,
    gold3,
    gold4,
    gold5,
    wood0,
    wood1,
    wood2,
    wood3,
    wood4,
    wood5,
    wood6,
    sand0,
    sand1,
    sand2,
    sand3,
    sand4,
    sand5,
    stone0,
    stone1,
    stone2,
    stone3,
    stone4,
    stone5,
    stone6,
    snow0,
    snow1,
    snow2,
    snow3,
    snow4,
    snow5,
    TINTAS
};

// One ramp; steps beyond its ends give the end.
struct Escala {
    Cor primeira;
    int passos;
    constexpr Cor operator[](int i) const { return primeira + std::clamp(i, 0, passos - 1); }
};

inline constexpr Escala INK{ink0, 8};
inline constexpr Escala SKIN_A{skinA0, 6};
inline constexpr Escala SKIN_B{skinB0, 6};
inline constexpr Escala GRASS{grass0, 7};
inline constexpr Escala MOSS{moss0, 6};
inline constexpr Escala TEAL{teal0, 6};
inline constexpr Escala SEA{sea0, 7};
inline constexpr Escala VIOLET{violet0, 6};
inline constexpr Escala ROSE{rose0, 6};
inline constexpr Escala EMBER{ember0, 7};
inline constexpr Escala GOLD{gold0, 6};
inline constexpr Escala WOOD{wood0, 7};
inline constexpr Escala SAND{sand0, 6};
inline constexpr Escala STONE{stone0, 7};
inline constexpr Escala SNOW{snow0, 6};

// The next darker step of the colour's own ramp: what a shadow makes of it.
Cor mais_escura(Cor c);
Cor8 cor8(Cor c);

}  // namespace arte
