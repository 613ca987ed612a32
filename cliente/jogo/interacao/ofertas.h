// Oferta is one thing that can be done where the hero stands: a button above the action bar, or a Bolinha
// over its target under fingers. `ofertas` asks all modules in their order; what F does is another order
// (tecla_f.cpp).
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "motor/palco/geometria.h"

class Jogo;

struct Oferta {
    // Who gets a bubble under fingers. Pessoa: the nearest few. Obra: beside people, else like Comum. Corpo:
    // when nobody is near. Comum: the first, when there is nobody and nothing else.
    enum class Bolha : uint8_t { Comum, Sempre, Nunca, Pessoa, Obra, Corpo };

    std::string texto;  // empty: a bubble alone
    // It asks its module again: what was offered may have gone since.
    std::function<void()> acao;
    std::string icone = "padrao";
    std::optional<Vec2> onde = {};  // its bubble hangs above this point; else above the hero
    Bolha bolha = Bolha::Comum;
    // When F comes to it (tecla_f.cpp). Of several, only what the key does now says so.
    static constexpr int POR_ULTIMO = 9;
    int vez = POR_ULTIMO;
};

std::vector<Oferta> ofertas(Jogo& jogo);
// There is firm ground to which the hero's ship can bring him.
bool terra_do_barco(Jogo& jogo);
