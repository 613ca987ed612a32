// Receita is a person in one line of words: "skinA long:ember bold:teal robe:violet:gold wizard:violet
// staff:teal". A word is a part of the wardrobe, colons give its colours. See dados/LEIAME.md for all words.
#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "ferramentas/arte_figuras/desenho/camada.h"
#include "ferramentas/arte_figuras/desenho/guarda_roupa.h"

// A part with the colours named for it; an empty name asks for the usual colour.
struct Peca {
    std::string nome;
    std::vector<std::string> cores;

    // The named colours, filled up with the usual ones.
    std::vector<Tinta> cores_ou(std::initializer_list<std::string_view> usuais) const;
};

// "wizard:violet:gold" is a wizard's hat in two colours.
Peca separar_peca(const std::string& palavra);

struct Receita {
    std::string pele = "skinA";
    std::optional<Peca> cabelo, barba;
    std::string olhos = "calm", iris = "sea";
    std::vector<Peca> chapeus;
    Peca roupa{"tunic", {"sea"}};
    std::string calca = "wood", bota = "wood-1";
    std::optional<std::string> manga, luva;
    std::vector<Peca> maos;  // main hand, other hand
    std::optional<Peca> escudo;
    std::map<std::string, Peca> vestes;  // worn on top
    std::set<std::string> marcas;        // stout child old tall wide shadow blush smile patch glasses

    // Throws std::invalid_argument for a word that means nothing.
    Receita(std::string_view texto, const GuardaRoupa& roupas);

    bool tem(std::string_view marca) const { return marcas.contains(std::string(marca)); }
    bool usa_chapeu(std::initializer_list<std::string_view> nomes) const;
};
