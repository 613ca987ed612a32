// Pose is how a person stands in one frame of an animation. The poses are a text file that a person edits.
#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "ferramentas/arte_figuras/desenho/objetos.h"
#include "ferramentas/arte_figuras/desenho/receita.h"

struct Pose {
    struct Perna {
        int adiante = 0, erguida = 0;
    };
    struct Mao {
        std::optional<Lugar> punho;  // upper left point of the fist; at rest when missing
        Lugar desvio;                // of a fist at rest
        std::optional<int> direcao;  // of what it holds
    };

    Lugar tronco;  // arms and head follow
    Lugar cabeca;  // on top of that
    std::array<Perna, 2> pernas;
    std::array<Mao, 2> maos;  // main hand, other hand
    int balanco = 0;          // hem and cape
    std::string olhos;        // another look; empty = the person's own
    bool deitado = false;
    bool maos_vazias = false;
    std::vector<Centelha> centelhas;
};

struct Animacao {
    std::string_view nome;
    int quadros;
    double fps;
    bool repete;
};
// All animations of heroes and monsters, and what each needs.
const std::array<Animacao, 6>& animacoes();

class Poses {
  public:
    // Throws std::runtime_error when the file cannot be read.
    explicit Poses(const std::string& arquivo);

    // The pose of one frame for this person: attacks go by what is in the main hand.
    Pose de(std::string_view animacao, Lado lado, int quadro, const Receita& quem) const;

  private:
    std::map<std::string, std::vector<std::string>, std::less<>> mudancas_;  // "walk left 0" -> its words
};
