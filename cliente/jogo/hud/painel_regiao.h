// PainelRegiao tells where the hero is: region and danger, whether others may attack here, the minimap, and
// the switch by which the player itself may attack others. A new place is announced in large letters.
//
// A dungeon writes its own name here with `nomear`, and `esquecer` makes the next moment announce the region
// again.
#pragma once

#include <string>
#include <string_view>

#include "motor/palco/controles/controle.h"
#include "motor/tempo/tarefa.h"

class Botao;
class Coluna;
class Hud;
class Linha;
class Rolagem;
class Rotulo;

class PainelRegiao : public Controle {
  public:
    static constexpr double LARGURA = 200;

    explicit PainelRegiao(Hud& hud);

    Coluna* mapa = nullptr;     // where the minimap lies
    Coluna* missoes = nullptr;  // and the quests that the player follows

    // Never higher than this: the list of quests scrolls then.
    void por_teto(double altura) { teto_ = altura; }

    // Takes over the place where the hero stands now.
    void regiao();
    void nomear(std::string nome, std::string niveis, const Valor& zona);
    void esquecer() { regiao_id_ = "-"; }

    // The server's word about attacking here: {verde, zona, entrou}.
    void por_area_pvp(const Valor& area);
    void por_pk(bool ligado);
    bool pk() const { return pk_; }

    // The ring around a region's town in which a tile lies; null without one.
    static Valor subzona(double tx, double ty, std::string_view regiao);

  protected:
    // Others hang below it: it is as high as what it shows.
    double medir_altura(double largura) const override { return maior_altura(largura); }

  private:
    void botao_de_janela(Controle& em, const char* icone, const char* dica, const char* janela);
    void montar_pk(Controle& em);
    void caber();
    void mostrar_regiao(const Valor& r);
    void pvp_rotulo(const Valor& regiao);
    void por_guerra(bool ha);
    Tarefa<void> trocar_pk();

    Hud& hud_;
    Rotulo *nome_, *sub_, *niveis_, *coords_, *pvp_;
    Rolagem* lista_;
    double teto_ = 0, cabem_ = 0;
    Botao* pk_bola_ = nullptr;
    bool pk_ = false;
    std::string regiao_id_, sub_id_;
    Valor area_;
    bool guerra_ = false;  // between the sides
};
