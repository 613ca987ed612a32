// RegrasColeta is what both halves reckon alike about the work of hands: what can be taken from which thing
// of the world, with which tool, how long a stroke takes and what it brings, how often a node gives before it
// is empty, how professions grow. The client shows by these rules, the server decides by them. Fish are with
// RegrasPesca, crops with RegrasLavoura, hides with RegrasDoCouro.
//
// There are three kinds of work: "lumber", "mining" and "herbs". A resource (`resources.<kind>.<name>`) has
// nodes of its own; every other tree, rock or plant gives what its region lists.
//
//   const auto no = RegrasColeta::no_de(regiao, tipo, pid, nivel);
//   if (!no.erro.empty()) return recusa(no.erro);
//
// Rules that draw take the game's luck and draw in a fixed order.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "motor/valores/valor.h"

class Acaso;

class RegrasColeta {
  public:
    static bool sozinha(std::string_view tipo);  // goes on by itself after the first stroke

    // --- kinds of work ---

    struct Oficio {
        const char* tipo;        // "lumber"
        const char* prof;        // "lenhador"
        const char* nome;        // "Lenhador"
        const char* slot;        // where its tool is worn: "machado"
        const char* ferramenta;  // the tool's family: "MACHADO"
    };
    static const Oficio* oficio(std::string_view tipo);  // null for an unknown kind

    // What a thing of the world is to whoever works there, by its id in the catalogue.
    struct Materia {
        std::string tipo, nome;
    };
    static std::optional<Materia> recurso(std::string_view pid);  // nodes of a resource only
    static std::string tipo_da_peca(std::string_view pid);  // trees, rocks and plants too; "" is no node

    // --- tools (ferramentas.cpp) ---

    static double faixa_ferr(double nivel);  // the band of tools that a level needs; 0 is the first
    static std::string ferr_da_faixa(std::string_view familia, double nivel);  // the tool for that level
    // How much longer a stroke takes with a tool that lags behind the profession: 1 or more.
    static double ferr_lenta(std::string_view ferramenta, double nivel_prof);
    // Why that tool will not do for a level; "" when it will.
    static std::string ferr_falta(std::string_view ferramenta, double nivel);

    // --- a stroke (golpe.cpp) ---

    static double work_time(std::string_view tipo, double nivel_recurso, double nivel_prof);  // ms
    // 1, 2 or 3 of a harvest, by the profession's level.
    static double gather_qty(double nivel, Acaso& acaso);
    // Of more than one piece from a stroke; `comida` is what the gatherer has eaten for it.
    static double chance_dobro(double nivel_prof, std::string_view ferramenta, double nivel_recurso,
                               double comida = 0);
    static double qtd_golpe(double chance, Acaso& acaso);  // 1 to 3
    static double xp_coleta(const Valor& recurso);

    struct No {
        std::string erro = {};               // why nothing can be taken there
        std::vector<std::string> pool = {};  // names of the resources that may come
        double nivel = 1;                    // of the easiest one
        bool proprio = false;                // a node of that one resource, whatever the region has
    };
    static No no_de(const Valor& regiao, std::string_view tipo, std::string_view pid, double nivel_prof);
    static Valor sortear_recurso(std::string_view tipo, const No& no, Acaso& acaso);  // with its `name`

    // --- what a node still holds (cargas.cpp) ---

    struct Limite {
        double max = 9, min = 5, max_min = 15;  // charges; minutes until one is back
    };
    struct Carga {
        double n = 0;
        std::optional<double> prox;  // when the next one is back, in game time; nothing: it is full
    };
    static Limite cargas_de(double nivel_recurso);
    static Limite cargas_de(const Valor& niveis, double nivel);  // of another list of levels
    static double carga_ms(const Limite& limite, Acaso& acaso);
    static double rebrota_ms();  // of a tree that lightning has felled
    // Each charge counts from the return of the one before, so after a long absence several are back at once.
    static Carga cargas_agora(std::optional<Carga> carga, const Limite& limite, double agora, Acaso& acaso);
    static void gastar_carga(Carga& carga, const Limite& limite, double agora, Acaso& acaso);
    // Until the node is empty; `parte` of the present stroke is done.
    static double tempo_tudo_ms(double cargas, double golpe_ms, double parte = 0);

    // --- how professions grow ---

    // Experience needed to pass that level of a profession: what `game.xpProf` says, else the curve.
    static double xp_prof_nivel(std::string_view profissao, double nivel);
    static double xp_to_next(double nivel);  // the curve of all professions (`game.xpCurve`)

    static double teto_prof();    // the highest level of a profession
    static Valor profs_padrao();  // every profession as a new character has it: {id: {level, xp}}
    // Gives the levels gained. At the highest one the experience keeps growing.
    static int somar_xp_prof(const Valor& registro, std::string_view profissao, double xp);
};
