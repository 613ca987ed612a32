// Objetivos says where a quest leads: to a person, a shop, a monster in sight or the land where it lives, a
// tree, a shoal. The guide (GuiaMissao) asks it some times a second.
//
//   if (const Valor q = objetivos.missao(); !q.nulo())
//       if (const auto d = objetivos.de(q)) seta_para(d->pe);
#pragma once

#include <optional>
#include <set>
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
    bool planta = false;  // a tree, rock or plant in sight
};

class Objetivos {
  public:
    explicit Objetivos(Jogo& jogo) : jogo_(jogo) {}

    Vec2 aqui() const;  // where the hero is

    // What leads him on now: the quest that he follows. While he would only fall there, whatever makes him
    // grow: another one that he has, one that somebody near offers, or monsters of his level.
    struct Rumo {
        Valor missao = {}, oferta = {};  // his own, or one that he should take on
        std::optional<Destino> alvo = {};
        std::string chave = {};  // changes when the guide has to look anew
        double ate_nivel = 0;    // he grows until then,
        std::string como = {};   // in so many words, when it is not that quest itself
    };
    Rumo rumo();
    // The level that he should have for what that quest asks next; 0 when he is old enough.
    static double cedo(const Valor& missao);
    // Which offer comes first: the story, what is near his level, hunts, what he has outgrown, and last what
    // he is too young for.
    static int vez(const Valor& missao);

    // The one that he follows; null when he follows none.
    static Valor missao();
    std::optional<Destino> de(const Valor& missao);
    // Changes when the guide has to look anew.
    static std::string chave(const Valor& missao);

    std::optional<Destino> pacote() const;  // where the package that he carries has to go
    // The nearest quest that he could take on: its record and who gives it.
    struct Proxima {
        Valor missao;
        Destino quem;
    };
    // Within so many tiles only one that he can bear now and has not refused.
    std::optional<Proxima> proxima(std::optional<double> tiles = {});
    static std::optional<Destino> pessoa(std::string_view npc);  // who gives quests
    static std::optional<Destino> pessoa_rastreada();

    // Trees, rocks or plants in sight that he can harvest already; of one resource only, when it is named.
    std::vector<Prop*> colheitas(std::string_view tipo, std::string_view recurso = {}) const;
    static bool serve(std::string_view alvo, const Alvo& m);  // that monster counts

  private:
    using Talvez = std::optional<Destino>;
    Talvez do_tipo(const Valor& missao, const Valor& objetivo, double fez);
    Talvez de_onde(const Valor& objetivo);
    // A package is not delivered where it came from, unless the quest says so.
    Talvez loja(std::string_view qual, bool fica_na_vila = false) const;
    // `por_elite`: only where an elite may come to see who falls.
    Talvez monstro(std::string_view alvo, bool por_elite = false);
    // Whom of them to hunt, so that he does not meet the same all the way.
    std::string outro_bando(const std::string& quais);
    Talvez em_vista(std::string_view alvo, bool por_elite = false) const;
    bool deste_lado(Vec2 pe) const;
    // … than the hero by more than so many levels.
    static bool ha_mais_forte(const Valor& regiao, Vec2 tile, double niveis = TerraDeCaca::MAIS_FORTE);
    Rumo escolher();
    void ouvir();
    Rumo crescer(double ate, const Valor& missao = {});  // for that one, or for the next offer
    // Another quest than that one, his own or offered, no further away than so many tiles.
    std::optional<Rumo> outro(const Valor& missao, double tiles);
    static Rumo a_quem_oferece(const Proxima& p);
    Talvez animal(std::string_view nome);
    Talvez coleta(std::string_view tipo, std::string_view recurso = {});
    Talvez pesca(const Valor& objetivo) const;
    Talvez material(const Valor& objetivo, double feitos);
    Talvez navio() const;
    Talvez mar(std::string_view id) const;
    static Talvez regiao(std::string_view id);

    Jogo& jogo_;
    TerraDeCaca terra_{jogo_};
    std::vector<Proxima> proximas_;
    bool proximas_valem_ = false;
    std::string oferta_;  // the quest to whose giver he is being led
    std::string ouve_;    // of which he is being told now
    std::set<std::string> recusadas_;
    friend class GuiaMissao;
};
