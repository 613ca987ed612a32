// Objetivos says where a quest leads: to a person, a shop, a monster in sight or the land where it lives, a
// tree, a shoal. The guide (GuiaMissao) asks it some times a second.
//
//   if (const Valor q = objetivos.missao(); !q.nulo())
//       if (const auto d = objetivos.de(q)) seta_para(d->pe);
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/monstros/mob.h"
#include "cliente/mundo/prop.h"
#include "motor/palco/geometria.h"

class Jogo;

struct Destino {
    Vec2 pe;  // in pixels of the world
    std::string nome;
    Alvo mob = {};        // when it is a monster in sight
    bool pessoa = false;  // somebody stands there
};

class Objetivos {
  public:
    explicit Objetivos(Jogo& jogo) : jogo_(jogo) {}

    Vec2 aqui() const;  // where the hero is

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
    std::optional<Proxima> proxima();
    static std::optional<Destino> pessoa(std::string_view npc);  // who gives quests
    static std::optional<Destino> pessoa_rastreada();

    // Trees, rocks or plants in sight that can be harvested; of one resource only, when it is named.
    std::vector<Prop*> colheitas(std::string_view tipo, std::string_view recurso = {}) const;
    static bool serve(std::string_view alvo, const Alvo& m);  // that monster counts

  private:
    using Talvez = std::optional<Destino>;
    Talvez do_tipo(const Valor& missao, const Valor& objetivo, double fez);
    Talvez de_onde(const Valor& objetivo);
    Talvez loja(std::string_view qual) const;
    Talvez monstro(std::string_view alvo);
    Talvez em_vista(std::string_view alvo) const;
    Talvez animal(std::string_view nome);
    Talvez coleta(std::string_view tipo, std::string_view recurso = {}) const;
    Talvez pesca(const Valor& objetivo) const;
    Talvez material(const Valor& objetivo, double feitos) const;
    static Talvez regiao(std::string_view id);
    // Somewhere in that region where monsters live: the nearest at the first question.
    struct Onde {
        std::string regiao, quem = {};  // where that family or monster lives
        bool borda = false;             // where elites are met
        bool longe = false;             // also beyond the sea
    };
    std::optional<Vec2> terra(const Onde& onde);
    std::optional<Vec2> escolher_terra(const Onde& onde, double desde) const;
    bool tem_monstros(Vec2 tile) const;

    Jogo& jogo_;
    std::map<std::string, std::optional<Vec2>> terras_;
    std::vector<Proxima> proximas_;
    bool proximas_valem_ = false;
    friend class GuiaMissao;
};
