// RegrasClasses is what holds for classes. Everyone begins in a starting class (`inicial`) and may later
// choose one of its subclasses; each class has specializations, one of which is the live one. Until the
// choice, a starting class counts as all of its subclasses together, and borrows weapons, sounds and texts
// from the first of them (`base`).
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "motor/valores/valor.h"

class RegrasClasses {
  public:
    static Valor cfg();                     // the table's section `iniciante`
    static Valor cls(std::string_view id);  // the class's record, or null
    static bool inicial(std::string_view id);
    static std::vector<std::string> de(std::string_view id);  // the class and what it may still become
    static std::string base(std::string_view id);
    static Valor spec_viva(const Valor& cls);  // null without a specialization
    // May this class use a thing made for that one? Anybody may use what is made for nobody special.
    static bool pode_usar(std::string_view id, std::string_view classe_do_item);

    static bool missao_feita(const Valor& ch);
    // Why the character may not choose that subclass now, as players read it after "Não dá: "; nothing when
    // it may.
    static std::optional<std::string> pode_escolher(const Valor& ch, std::string_view alvo);
    // Makes it a character of that class. Gives {removidas, novas}: the skills it lost, and those put on its
    // bar.
    static Valor aplicar_escolha(const Valor& ch, std::string_view alvo);
};
