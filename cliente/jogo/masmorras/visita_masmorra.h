// VisitaMasmorra is the time that the hero spends in a dungeon: it builds the room, puts him into it, calls
// the boss, counts the minutes, and takes him back to the door.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "cliente/jogo/masmorras/entradas.h"
#include "motor/palco/no.h"

class Jogo;
class MasmorraSala;
class Relogio;

class VisitaMasmorra : public No {
  public:
    VisitaMasmorra(Jogo& jogo, Entradas::Qual por);

    const Entradas::Qual por;
    std::string mapa() const;  // as the server hears of it
    const MasmorraSala& sala() const { return *sala_; }

    void comecar();
    void terminar(bool calada);  // `calada`: without words and without the ship

    void portao(const Valor& d);
    void chefe_fim(bool venceu);
    bool na_saida() const;
    std::vector<Vec2> faltam() const;  // tiles of those who keep the gate shut

    void ao_quadro(double dt) override;

  private:
    struct Saida {
        Vec2 onde;
        Ref<Visual> portal, escrito;
    };
    void por_saida(Vec2 onde);
    void mostrar_nome() const;
    void por_relogio();
    void chamar_chefe();
    std::string marca() const;  // in `masmChefes`, whose boss he has beaten
    Valor desta_vez() const;    // … and what it says then
    std::string chefe() const;
    std::string do_chefe() const;

    Jogo& jogo_;
    Ref<MasmorraSala> sala_;
    Vec2 volta_;
    bool de_barco_ = false;
    std::optional<Ret> limites_;  // of the camera, before
    std::vector<Saida> saidas_;
    Ref<Relogio> relogio_;
    double fim_em_ = 0;  // 0: nobody counts
    std::vector<double> avisos_;
};
