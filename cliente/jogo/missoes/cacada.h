// Cacada says whom a hero hunts, and where: a monster in sight, or the land where it lives. Whom, that is a name or
// "elite", "familia:RATO", "nivel:5" (of that level or above), "entre:5:7" (common ones of these levels).
//
//   if (const auto d = cacada.monstro("familia:RATO")) seta_para(d->pe);
//   const std::string quais = cacada.bando_do_nivel();   // while he has nothing better to do
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "cliente/jogo/missoes/destino.h"
#include "cliente/jogo/missoes/terra_de_caca.h"

class Cacada {
  public:
    explicit Cacada(Jogo& jogo) : jogo_(jogo) {}

    std::optional<Destino> de(const Valor& objetivo);  // of a quest that wants monsters defeated
    std::string bando_do_nivel();                      // which monsters of his level he should hunt next
    // One of them in sight, or where they live. `por_elite`: only where an elite may come to see who falls.
    std::optional<Destino> monstro(std::string_view alvo, bool por_elite = false);

    static bool serve(std::string_view alvo, const Alvo& m);  // that monster counts
    static bool em_paz(std::string_view regiao, Vec2 tile);   // nobody there or near it is too strong for him

  private:
    using Talvez = std::optional<Destino>;
    // Whom of them to hunt, so that he does not meet the same all the way.
    std::string outro_bando(const std::string& quais, bool por_elite = false);
    Talvez ate_vir_elite();
    Talvez em_vista(std::string_view alvo, bool por_elite = false) const;
    bool deste_lado(Vec2 pe) const;
    Talvez animal(std::string_view nome);
    Vec2 aqui() const;

    struct Bando {
        std::string nome;  // of the kind that he hunts,
        double ate = 0;    // until he has defeated so many monsters in his life
    };

    Jogo& jogo_;
    TerraDeCaca terra_{jogo_};
    std::map<std::string, Bando> bandos_;  // for each kind of search
};
