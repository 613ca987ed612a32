// RegrasTerceira is what holds for the third class. From some level on a subclass may take it for good: a
// golden title, an aura that others see, and ultimates, of which one lies ready in a slot of its own. All
// ultimates share one cooldown.
//
// The character's part is `terceira`: {on, aura, ult, cdAte, desde}.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "motor/valores/valor.h"

class RegrasTerceira {
  public:
    static Valor cfg();                         // the table's section `terceira`
    static Valor def(std::string_view classe);  // what that class may become; null for a starting class
    static bool tem(const Valor& ch);
    static double nivel();  // from which on it may be taken
    // Why the character may not take it now, as players read it; nothing when it may.
    static std::optional<std::string> pode(const Valor& ch);

    static Valor ultimates(const Valor& ch);  // his; an empty list before he has taken it
    static Valor ult(const Valor& ch, std::string_view id);
    static Valor no_espaco(const Valor& ch);  // the one in the slot
    static bool aura_ligada(const Valor& ch);
    static double recarga_restante(const Valor& ch);  // ms until the next ultimate
};
