// PlantasAVista draws what grows near the hero: each row of tiles by itself, so that he walks between them. A row is
// worked out again when something on it was sown, watered or harvested, and when a plant enters its next phase.
//
// Ripe crops carry their fruit over them, thirsty ones a drop. Whoever is touched tells how long it still takes.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "cliente/jogo/fazendas/lote.h"
#include "motor/palco/visual.h"

class CanteirosNoChao;
class FileiraDePlantas;
class Jogo;
class Lavoura;
class Letreiro;

class PlantasAVista : public No {
  public:
    PlantasAVista(Jogo& jogo, const Lavoura& lavoura) : jogo_(jogo), lavoura_(lavoura) {}
    ~PlantasAVista() override;

    void mudou(const std::string& lote) { lotes_[lote].velho = true, desde_ = 1; }
    void molhar(const Lote& l, Quina c) const;  // water falls on it
    void olhar(const Lote& l, Quina c);         // its timer is shown for a while
    // The plant whose ripe fruit floats there: {fazenda, key}.
    std::optional<Valor> icone_em(Vec2 ponto) const;

    void ao_quadro(double dt) override;

  private:
    struct Fileira {
        std::vector<Lote::Planta> plantas;
        Ref<FileiraDePlantas> no;
        double muda_em = 0;
    };
    struct Mostrado {
        bool velho = true;
        std::map<int, Fileira> fileiras;  // by row of the land
        Ref<CanteirosNoChao> chao;
        std::map<std::string, Ref<Visual>> troncos;  // that lightning left, by corner
        void tirar() const;
    };
    void refazer(const Lote& l, Mostrado& m) const;
    void refazer(const Lote& l, Mostrado& m, int linha) const;
    void cronometrar();

    Jogo& jogo_;
    const Lavoura& lavoura_;
    std::map<std::string, Mostrado> lotes_;
    std::vector<Ref<Letreiro>> tempos_;
    std::pair<std::string, Quina> olhada_;
    double olhada_ate_ = 0, desde_ = 0;
};
