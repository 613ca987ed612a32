// The colours of the palette by name, dark to light: grass4 is the fifth green. A picture holds these
// numbers, so that a recipe can ask for "one step darker" and nothing is ever drawn in another colour.
#pragma once

#include <algorithm>
#include <array>
#include <cstdint>

#include "motor/arquivos/imagem.h"

namespace arte {

using Cor = int16_t;

inline constexpr Cor nada = -1;
inline constexpr Cor ink0 = 0, ink1 = 1, ink2 = 2, ink3 = 3, ink4 = 4, ink5 = 5, ink6 = 6, ink7 = 7;
inline constexpr Cor skinA0 = 8, skinA1 = 9, skinA2 = 10, skinA3 = 11, skinA4 = 12, skinA5 = 13;
inline constexpr Cor skinB0 = 14, skinB1 = 15, skinB2 = 16, skinB3 = 17, skinB4 = 18, skinB5 = 19;
inline constexpr Cor grass0 = 20, grass1 = 21, grass2 = 22, grass3 = 23, grass4 = 24, grass5 = 25,
                     grass6 = 26;
inline constexpr Cor moss0 = 27, moss1 = 28, moss2 = 29, moss3 = 30, moss4 = 31, moss5 = 32;
inline constexpr Cor teal0 = 33, teal1 = 34, teal2 = 35, teal3 = 36, teal4 = 37, teal5 = 38;
inline constexpr Cor sea0 = 39, sea1 = 40, sea2 = 41, sea3 = 42, sea4 = 43, sea5 = 44, sea6 = 45;
inline constexpr Cor violet0 = 46, violet1 = 47, violet2 = 48, violet3 = 49, violet4 = 50, violet5 = 51;
inline constexpr Cor rose0 = 52, rose1 = 53, rose2 = 54, rose3 = 55, rose4 = 56, rose5 = 57;
inline constexpr Cor ember0 = 58, ember1 = 59, ember2 = 60, ember3 = 61, ember4 = 62, ember5 = 63,
                     ember6 = 64;
inline constexpr Cor gold0 = 65, gold1 = 66, gold2 = 67, gold3 = 68, gold4 = 69, gold5 = 70;
inline constexpr Cor wood0 = 71, wood1 = 72, wood2 = 73, wood3 = 74, wood4 = 75, wood5 = 76, wood6 = 77;
inline constexpr Cor sand0 = 78, sand1 = 79, sand2 = 80, sand3 = 81, sand4 = 82, sand5 = 83;
inline constexpr Cor stone0 = 84, stone1 = 85, stone2 = 86, stone3 = 87, stone4 = 88, stone5 = 89,
                     stone6 = 90;
inline constexpr Cor snow0 = 91, snow1 = 92, snow2 = 93, snow3 = 94, snow4 = 95, snow5 = 96;
inline constexpr int TINTAS = 97;

// One ramp; steps beyond its ends give the end.
struct Escala {
    Cor primeira;
    int passos;
    constexpr Cor operator[](int i) const {
        return static_cast<Cor>(primeira + std::clamp(i, 0, passos - 1));
    }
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

// What burns at night is painted in twins of the fire colours, one unit off. Nobody sees the difference, but
// the film of night (motor/palco/materiais.cpp) knows them and leaves them bright.
inline constexpr std::array<Cor, 5> FOGO{gold4, gold5, ember4, ember5, ember6};
Cor acesa(Cor c);  // other colours stay as they are

// The next darker step of the colour's own ramp: what a shadow makes of it.
Cor mais_escura(Cor c);
Cor mais_clara(Cor c);
Cor do_contorno(Cor c, bool na_luz);  // the dark end of its ramp; on the lit side one step less dark
Cor8 cor8(Cor c);

}  // namespace arte
