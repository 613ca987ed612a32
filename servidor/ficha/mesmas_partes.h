// Rooms keep what they work out of a character's record, such as his strength, for as long as the lists and
// dictionaries that they read are the very same ones. A record that was copied or came anew holds others,
// though hardly anything changed: this gives it back those of the record before, wherever they are equal.
#pragma once

#include "motor/valores/valor.h"

void manter_mesmas_partes(const Valor& antes, const Valor& nova);
