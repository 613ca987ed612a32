// For how long one use of a skill keeps monsters from fighting: what holds them, and their way back from where it
// pushed them. `segura` of `vale` tells it (vale.h):
//
//   "segura": [{"ms": "atordoaMs", "quantos": 0.7}, {"metros": "empurraM", "quantos": 0.5}]
//
// Held for so long, or pushed so far; `quantos` that is, in a hunt: some fall sooner, are held already or stand apart.
// With `estica` all that the skill holds stays so by that share longer.
#pragma once

#include "motor/valores/valor.h"

double amarra_um_uso(const Valor& ch, const Valor& sk);  // ms, of all that it holds together
