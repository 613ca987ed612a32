// Objetivos says where a quest leads: to a person, a shop, a monster in sight or the land where it lives, a
// tree, a shoal. The guide (GuiaMissao) asks it some times a second.
//
//   if (const auto d = objetivos.de(missao)) seta_para(d->pe);
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/missoes/cacada.h"
#include "cliente/jogo/missoes/destino.h"
#include "cliente/jogo/missoes/terra_de_caca.h"
#include "cliente/mundo/prop.h"
#include "motor/palco/geometria.h"

class Jogo;

class Objetivos {
  public:
    explicit Objetivos(Jogo& jogo) : cacada(jogo), jogo_(jogo) {}

    Cacada cacada;  // where monsters are to be defeated

    Vec2 aqui() const;  // where the hero is
    std::optional<Destino> de(const Valor& missao);
    // Changes when the guide has to look anew.
    static std::string chave(const Valor& missao);

    std::optional<Destino> pacote() const;  // where the package that he carries has to go
    std::optional<Destino> navio() const;   // his ship, else the nearest harbour
    static std::optional<Destino> pessoa(std::string_view npc);  // who gives quests
    static std::optional<Destino> pessoa_rastreada();
    static bool no_mar(const Valor& objetivo);  // it asks him to arrive where only ships come

    // Trees, rocks or plants in sight that he can harvest already; of one resource only, when it is named.
    std::vector<Prop*> colheitas(std::string_view tipo, std::string_view recurso = {}) const;

  private:
    using Talvez = std::optional<Destino>;
    Talvez terreno(std::string_view missao, std::string_view lote) const;
    Talvez do_tipo(const Valor& missao, const Valor& objetivo, double fez);
    Talvez de_onde(const Valor& objetivo);
    // A package is not delivered where it came from, unless the quest says so.
    Talvez loja(std::string_view qual, bool fica_na_vila = false) const;
    Talvez quem_vende(const Valor& objetivo) const;  // what he is to wear
    Talvez coleta(std::string_view tipo, std::string_view recurso = {});
    Talvez pesca(const Valor& objetivo) const;
    Talvez material(const Valor& objetivo, double feitos);
    Talvez masmorra_de(std::string_view chefe) const;
    Talvez mar(std::string_view id) const;
    static Talvez regiao(std::string_view id);

    Jogo& jogo_;
    TerraDeCaca terra_{jogo_};
};
