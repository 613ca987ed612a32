// Objetivos says where a quest leads: to a person, a shop, a monster in sight or the land where it lives, a
// tree, a shoal. The guide (GuiaMissao) asks it some times a second.
//
//   if (const auto d = objetivos.de(missao)) seta_para(d->pe);
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/missoes/terra_de_caca.h"
#include "cliente/jogo/monstros/mob.h"
#include "cliente/mundo/prop.h"
#include "motor/palco/geometria.h"

class Jogo;

struct Destino {
    Vec2 pe;  // in pixels of the world
    std::string nome;
    Alvo mob = {};        // when it is a monster in sight
    bool pessoa = false;  // somebody stands there
    bool lugar = false;   // a place that the quest names
    bool planta = false;  // a tree, rock or plant in sight
    bool antes = false;   // to be gathered for what the quest asks for
};

class Objetivos {
  public:
    explicit Objetivos(Jogo& jogo) : jogo_(jogo) {}

    Vec2 aqui() const;  // where the hero is
    std::optional<Destino> de(const Valor& missao);
    // Changes when the guide has to look anew.
    static std::string chave(const Valor& missao);

    std::optional<Destino> pacote() const;  // where the package that he carries has to go
    static std::optional<Destino> pessoa(std::string_view npc);  // who gives quests
    static std::optional<Destino> pessoa_rastreada();

    std::string bando_do_nivel();  // which monsters of his level he should hunt next
    // One of them in sight, or where they live. `por_elite`: only where an elite may come to see who falls.
    std::optional<Destino> monstro(std::string_view alvo, bool por_elite = false);

    // Trees, rocks or plants in sight that he can harvest already; of one resource only, when it is named.
    std::vector<Prop*> colheitas(std::string_view tipo, std::string_view recurso = {}) const;
    static bool serve(std::string_view alvo, const Alvo& m);  // that monster counts

  private:
    using Talvez = std::optional<Destino>;
    Talvez do_tipo(const Valor& missao, const Valor& objetivo, double fez);
    Talvez de_onde(const Valor& objetivo);
    // A package is not delivered where it came from, unless the quest says so.
    Talvez loja(std::string_view qual, bool fica_na_vila = false) const;
    // Whom of them to hunt, so that he does not meet the same all the way.
    std::string outro_bando(const std::string& quais, bool por_elite = false);
    Talvez em_vista(std::string_view alvo, bool por_elite = false) const;
    bool deste_lado(Vec2 pe) const;
    // … than the hero by more than so many levels.
    static bool ha_mais_forte(const Valor& regiao, Vec2 tile, double niveis = TerraDeCaca::MAIS_FORTE);
    Talvez animal(std::string_view nome);
    Talvez coleta(std::string_view tipo, std::string_view recurso = {});
    Talvez pesca(const Valor& objetivo) const;
    Talvez material(const Valor& objetivo, double feitos);
    Talvez navio() const;
    Talvez masmorra_de(std::string_view chefe) const;
    Talvez mar(std::string_view id) const;
    static Talvez regiao(std::string_view id);

    struct Bando {
        std::string nome;  // of the kind that he hunts,
        double ate = 0;    // until he has defeated so many monsters in his life
    };

    Jogo& jogo_;
    TerraDeCaca terra_{jogo_};
    std::map<std::string, Bando> bandos_;  // for each kind of search
};
