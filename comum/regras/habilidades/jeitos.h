// Jeito is what one use of a skill does to one monster besides a single blow of its own number. Its record tells it
// under `vale` (vale.h), so that the classes stay comparable:
//
//   "vale": {"golpes": ["durMs", "golpeMs"], "cadaMs": "golpeMs", "companheiro": true, "outros": 0.5}
#pragma once

#include <string>
#include <string_view>

#include "motor/valores/valor.h"

struct Jeito {
    double golpes = 1;   // blows of the skill's number; 0: it strikes players alone, monsters suffer what it leaves
    double cada_ms = 0;  // between them; 0: all at once
    double fator = 1;    // what the kit makes of each, on the whole
    std::string dot;     // a damage that goes on, by its name in `game.efeitos` …
    double acumulos = 0, dot_ms = 0;
    double dano = 0, velocidade = 0, dura_ms = 0;  // … and what it adds to all blows and to the basic attack
    bool companheiro = false;                      // strikes on, whoever falls
    bool do_basico = false;                        // its blows are shares of the basic attack
    double devolve = 0;                            // blows of the monster thrown back at it
    // The share of it that every further monster gets which stands near. Below 0: all of what an area does, hardly
    // anything of others.
    double outros = -1;
};

Jeito jeito(const Valor& skill);

// What heroes of a class make of their skills over a whole fight, luck, marks, statuses and talents included: so many
// times what their numbers say. It stands in the table `rendimentos`. Whoever makes a kit stronger looks whether
// Luta.ACheatDealsLittleMoreThanWhoPlaysWell still lets honest players keep all they deal.
double ao_longo(std::string_view classe, double nivel);
// … and what they waste on each monster that they fell, as a share of what it took.
double desperdicio(std::string_view classe);

// What a class gets out of its own resource, once it is fighting.
struct ForcaDoRecurso {
    std::string_view bloco;  // of the specialization
    double velocidade = 0;   // of the basic attack
    std::string_view dot = {};
    double acumulos = 0;  // on whoever it fights
};
inline constexpr ForcaDoRecurso RECURSOS[] = {{"berserker", 0.15}, {"vibora", 0, "toxina", 2.5}};
