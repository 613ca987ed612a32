// What a skill does to one monster besides a single blow of its own number. Whoever changes how a kit strikes
// changes its row in jeitos.cpp, so that the classes stay comparable; its numbers are those of the skill's
// record.
#pragma once

#include <string_view>

#include "motor/valores/valor.h"

// A number of a row, or the name under which the record has it. Two names: so often fits the second into the
// first.
struct Numero {
    Numero(double n) : fixo(n) {}
    Numero(int n) : fixo(n) {}
    Numero(const char* de, const char* por = "") : nome(de), parte(por) {}
    operator double() const { return fixo; }
    double em(const Valor& registro) const;  // of a skill, a talent or a passive

    double fixo = 0;
    std::string_view nome = {}, parte = {};
};

struct Jeito {
    std::string_view perfil;
    Numero golpes = 1;          // blows of the skill's number
    Numero cada_ms = 0;         // between them; 0: all at once
    Numero fator = 1;           // what the kit makes of each, on the whole
    std::string_view dot = {};  // a damage that goes on, by its name in `game.efeitos` …
    Numero acumulos = 0, dot_ms = 0;
    Numero dano = 0, velocidade = 0, dura_ms = 0;  // … and what it adds to all blows and to the basic attack
    bool companheiro = false;                      // strikes on, whoever falls
    bool do_basico = false;                        // its blows are shares of the basic attack
    double devolve = 0;                            // blows of the monster thrown back at it
    // The share of it that every further monster gets which stands near. Below 0: all of what an area does, hardly
    // anything of others.
    double outros = -1;
};

Jeito jeito(const Valor& skill);

// What heroes of a class make of their skills over a whole fight, luck, marks, statuses and talents included: so many
// times what their numbers say. Whoever makes a kit stronger looks whether Luta.ACheatDealsLittleMoreThanWhoPlaysWell
// still lets honest players keep all they deal.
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
