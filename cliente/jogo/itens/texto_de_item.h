// Still to be built. What players read about things.
#pragma once

#include <string>
#include <string_view>

#include "motor/valores/valor.h"

// "Espada Longa +3"; the id when unknown
inline std::string nome_do_item(std::string_view id, const Valor& /*meta*/ = {}) { return std::string(id); }
// base values, attributes, class attributes
inline std::string nome_do_atributo(std::string_view chave) { return std::string(chave); }
inline std::string valores_do_item(std::string_view /*id*/) { return {}; }
inline std::string linha_de_atributo(const Valor& /*linha*/, std::string_view /*id*/ = {},
                                     const Valor& /*meta*/ = {}) {
    return {};
}
inline bool eh_peixe(std::string_view /*id*/) { return false; }  // by flag or id: tables use either
inline bool eh_pacote(std::string_view /*id*/) { return false; }
inline double leva_inv() { return 0; }  // packages and fish in the bag; one may be carried
