// RegrasFusao is what holds where several pieces of a kind melt into one that is rarer.
#pragma once

#include <string>
#include <string_view>

#include "motor/valores/valor.h"

struct RegrasFusao {
    static bool ativa();
    static bool serve(std::string_view id);              // gear, but no tools or costumes
    static std::string raridade(const Valor& it);        // of what lies in a place
    static double precisa(std::string_view raridade);    // so many make one; 0: these melt no more
    static std::string vira(std::string_view raridade);  // the next one; "" above the rarest
};
