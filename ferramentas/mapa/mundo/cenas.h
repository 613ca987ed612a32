// Small scenes of a few things, written by hand in plano/*.txt: a broken cart, a queue for nothing, a yard,
// what stands round a landmark, what each town has and no other.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "ferramentas/mapa/mundo/cenario.h"

struct Cena {
    static constexpr uint8_t SEM_PISO = 255,
                             DA_TERRA = 254;  // takes paving away; trodden like the roads there
    std::string nome;
    std::vector<std::string> onde;
    int meia_largura = 0, meia_altura = 0;
    bool uma = false;  // once in the whole world
    struct Peca {
        std::string familia;
        int dx, dy;
        bool boia = false;  // on the water
    };
    std::vector<Peca> pecas;
    struct Mancha {  // paved, grown over or under water
        enum class De { Via, Chao, Agua, Alto } de;
        uint8_t qual;  // 0 for the paving of the people who live there
        double dx, dy, rx, ry;
        bool reta;  // a rectangle with cut corners
    };
    std::vector<Mancha> manchas;
    struct Pessoa {
        std::string oficio;  // "morador" for anybody
        int dx, dy;
    };
    std::vector<Pessoa> gente;
    struct Posto {  // where somebody of the town has his place, by what he sells or does
        std::string quem;
        int dx, dy;
    };
    std::vector<Posto> postos;

    bool serve(std::string_view lugar, std::string_view cultura) const;
    int beira() const;  // the first row below all that stands or lies there: where a path may end
};

std::vector<Cena> ler_cenas(const std::string& arquivo);  // throws std::runtime_error that names the line

// Sets it up round a tile. `inteira`: nothing at all when any part would not fit, else only what does.
bool montar_cena(Cenario& cenario, const Cena& cena, std::string_view cultura, int tx, int ty,
                 bool inteira = true);
// Only its grounds and waters, before streets and houses come.
void assentar_manchas(Cenario& cenario, const Cena& cena, std::string_view cultura, int tx, int ty);
// The same seen in a mirror: left is right.
Cena espelhada(const Cena& cena);
