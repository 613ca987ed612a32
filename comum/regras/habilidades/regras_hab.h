// RegrasHab is what holds for skills and their talents, alike on both halves: the client casts what the
// server then accepts. `ch` is a character's record, `sk` a skill's or an ultimate's, `st` what
// `RegrasCombate::status` made of `ch`; whoever has none leaves it out.
//
// A skill offers its talents in three groups, named by the colour of their crystals. Of each group one may be
// chosen: talents.<skill>.<colour> = its key.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "motor/valores/valor.h"

class RegrasHab {
  public:
    static constexpr double RECARGA_MENOR_MS = 500;                  // nothing makes a skill ready sooner
    static constexpr size_t BARRAS = 3, NA_BARRA = 5, PASSIVAS = 3;  // his bars, and the places of each

    // The specialization that decides about the character's skills, or null for a class that nobody knows.
    static Valor spec(const Valor& ch);
    // A skill or ultimate that he has; null for any other.
    static Valor skill(const Valor& ch, std::string_view id);
    // Is he high enough for this skill or passive?
    static bool aberta(const Valor& ch, const Valor& dela);
    // The unlocked passives on his bar, each once; `todas`: the others too.
    static std::vector<Valor> passivas(const Valor& ch, const Valor& spec, bool todas = false);

    struct Opcao {
        std::string chave;
        Valor talento;  // {name, text, mod, efeito}
    };
    struct Grupo {
        std::string_view cor;
        std::vector<Opcao> opcoes;  // two at most
    };
    static std::array<Grupo, 3> grupos(const Valor& sk);
    static std::vector<Valor> escolhidos(const Valor& ch, const Valor& sk);
    static std::vector<Valor> efeitos(const Valor& ch,
                                      const Valor& sk);  // what the chosen ones do beyond numbers

    struct Mods {
        double power = 0, cooldown = 0, range = 0, cost = 0, duration = 0;  // shares that are added
    };
    static Mods mods(const Valor& ch, const Valor& sk);
    static double talento_soma(const Valor& ch, const Valor& sk, std::string_view tipo,
                               std::string_view campo);

    static double custo(const Valor& ch, const Valor& sk, const Valor& st = {});  // mana of one use
    // From one cast to the next, in ms …
    static double recarga(const Valor& ch, const Valor& sk, const Valor& st = {});
    // … unless something makes it ready again sooner, or lets it be used twice in a row.
    static bool dinamica(const Valor& ch, const Valor& sk);
    static bool dois_usos(const Valor& ch, const Valor& sk);
    static double alcance(const Valor& ch, const Valor& sk);  // how far from him he may use it, in pixels
    static double raio(const Valor& ch, const Valor& sk);     // … and how far around that place it reaches

    static double estagio(double nivel);  // by so much all skills grow at some levels

    // The most that one hit of the skill, or of the basic attack, may deal.
    static double max_golpe(const Valor& ch, const Valor& sk, double folga = 6, const Valor& st = {});
    static double max_basico(const Valor& ch, double folga = 6, const Valor& st = {});

    // What the skill does to a player besides damage: {tipo, ms}, or null. `duracoes` replaces usual lengths.
    static Valor efeito_pvp(const Valor& sk, const Valor& duracoes = {});
};
