// All that things may add to a hero, by the names that tables use. Nobody asks for what is missing here, and
// conferir_pacote refuses it in them.
#pragma once

#include <algorithm>
#include <string_view>

// What every hero has, and how his class's record writes it for the first and for the last level.
struct Basico {
    std::string_view numero, no_1, no_60;
};
inline constexpr Basico BASICOS[] = {{"maxHp", "hp1", "hp60"}, {"maxMana", "mana1", "mana60"},
                                     {"atq", "atq1", "atq60"}, {"mag", "mag1", "mag60"},
                                     {"def", "def1", "def60"}, {"mdef", "mdef1", "mdef60"}};

// What food, scrolls, pets, guilds and the season add beside strength. Whoever asks for another does not compile.
struct Extra {
    static constexpr std::string_view TODOS[] = {"coleta",     "drop",  "taxa", "teleLivre",
                                                 "velocidade", "venda", "xp",   "xpProf"};
    std::string_view nome;
    consteval Extra(const char* qual) : nome(qual) {
        if (std::ranges::find(TODOS, nome) == std::end(TODOS)) throw "nothing adds that";
    }
};

// The attributes of gear, runes, words, titles and pets: `game.atributos` tells players about them.
struct Atributo {
    std::string_view nome;
    double teto = 0;           // of all that comes together; 0: the number has a rule of its own
    std::string_view de = {};  // the number that it raises, where that has another name
    bool parte = false;        // by a share of what it is

    constexpr std::string_view numero() const { return de.empty() ? nome : de; }
};

inline constexpr double TETO_VELOZ = 0.5, TETO_TRACO = 0.6, TETO_ELEMENTO = 0.75;

inline constexpr Atributo ATRIBUTOS[] = {
    {"poderAtqPct", 0, "atq", true},
    {"poderHabPct", 0, "mag", true},
    {"armaduraPct", 0, "def", true},
    {"resistenciaPct", 0, "mdef", true},
    {"vidaMaxPct", 0, "maxHp", true},
    {"crit"},
    {"critDmg"},
    {"precisao"},
    {"evasao"},
    {"bloqueio"},
    {"recargaHab"},
    {"resistControle"},
    {"regenVida"},
    {"manaPorDano"},
    {"curaRecebida"},
    {"surtoCura", 0, "curaRecebida"},
    {"velAtaque", TETO_VELOZ},
    {"velocidade", TETO_VELOZ},
    {"penetracao", TETO_VELOZ},
    {"reducaoResist", TETO_TRACO},
    {"corpoACorpo", TETO_TRACO},
    {"distancia", TETO_TRACO},
    {"compostura", TETO_TRACO},
    {"tenacidade", TETO_TRACO},
    {"bravura", TETO_TRACO},
    {"resiliencia", TETO_TRACO},
    {"aparar", TETO_TRACO},
    {"serenidade", TETO_TRACO},
    {"equilibrio", TETO_TRACO},
    {"resFogo", TETO_ELEMENTO},
    {"resGelo", TETO_ELEMENTO},
    {"resSangue", TETO_ELEMENTO},
    {"resVeneno", TETO_ELEMENTO},
    // of some classes only
    {"frenesi"},
    {"concentracao"},
    {"energiaCaos"},
    {"balanco"},
    {"ressonancia"},
    {"instinto"},
    {"cilada"},
    {"magiaSangue"},
    {"corrupcao"},
    {"magiaFogo"},
    {"magiaGelo"},
    {"artesVenenosas"},
};
