// Aparencia is what makes one monster of a family another one: colours, size and what it put on, in one line
// of words like those of people: "2 pele:stone pintas:ink tophat:ink:rose fork scarf:rose". See
// dados/LEIAME.md.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "ferramentas/arte_figuras/desenho/receita.h"

struct Aparencia {
    int grau = 0;  // 0, 1, 2: young, seasoned, leader
    double tamanho = 1;
    std::map<std::string, Tinta, std::less<>> cores;    // by part: "pele", "pano", "enfeite", …
    std::map<std::string, Tinta, std::less<>> pelagem;  // marks on the skin: "pintas", "listras", "coberto"
    std::vector<Peca> chapeus;
    std::optional<Peca> objeto;  // in the main hand, in place of the family's weapon
    std::optional<Tinta> cachecol;
    bool oculos = false;

    Aparencia() = default;
    // Throws std::invalid_argument for a word that means nothing.
    Aparencia(std::string_view texto, const GuardaRoupa& roupas);
};
