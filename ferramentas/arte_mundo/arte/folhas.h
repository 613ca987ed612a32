// How the cells of the tile sheets are laid out; shared by the names of the cells and by what is drawn into
// them.
#pragma once

#include <array>
#include <string_view>

namespace arte {

inline constexpr int COLUNAS = 14;
// The border cells in the order of a sheet's columns.
inline constexpr std::array<int, COLUNAS> CASOS = {1, 2, 4, 8, 3, 12, 5, 10, 9, 6, 14, 13, 11, 7};
inline constexpr std::array<std::string_view, 5> AGUAS = {"campo", "pantano", "mortos", "amaldicoada",
                                                          "neve"};
inline constexpr std::array<std::string_view, 2> AGUAS_DO_MAR = {"raso", "fundo"};
inline constexpr std::array<std::string_view, 21> FALESIAS = {
    "rochoso", "deserto",  "canion", "neve",     "campo",   "amaldicoada", "mortos",
    "sal",     "vaza",     "leito",  "garganta", "basalto", "ocre",        "restinga",
    "capim",   "borralho", "breu",   "colmeal",  "mata",    "tinteiro",    "geleira"};

}  // namespace arte
