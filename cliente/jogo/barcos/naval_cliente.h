// NavalCliente is the crew of somebody else's ship: the hero boards it, takes a station there, steers when its owner
// lets him, and is carried along. The radar, his own ship's too, is here as well.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "cliente/jogador/jogador.h"
#include "motor/palco/geometria.h"
#include "motor/palco/no.h"
#include "motor/tempo/tarefa.h"
#include "motor/valores/valor.h"

class Jogo;
class Radar;

class NavalCliente : public No {
  public:
    explicit NavalCliente(Jogo& jogo);

    Valor a_bordo;                     // {dono, donoNome, tipo, canhoes, posto}; null
    Valor perto() const;               // a ship that takes a crew: {id, nome, item}; null
    void lugares(std::string dono = "");  // its places
    std::string lugares_dono;          // whose ship that window shows
    void embarcar(std::string dono, std::string posto = {}, int canhao = -1);
    void posto(std::string qual, int canhao = -1);
    std::optional<Vec2> terra() const;  // where he would land; nothing far from the shore
    Tarefa<void> desembarcar();
    Tarefa<void> largar();  // wherever the ship is
    Valor modo() const;     // what the bar shows; null
    std::optional<Vec2> leme_remoto() const;  // a helmsman's steering, 700 ms old at most
    struct Centro {
        Vec2 onde;
        double frente = 0;
    };
    std::optional<Centro> centro() const;  // of the ship that carries him

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    void tripulacao(const Valor& d);
    void sair(std::optional<Vec2> terra = {});
    void remar(double dt);
    void olhar_no_radar();
    void fechar_lugares();
    Tarefa<void> fazer_embarcar(std::string dono, std::string posto, int canhao);
    Tarefa<void> ir_ao_posto(std::string qual, int canhao);

    Jogo& jogo_;
    Jogador::Amarra amarra_;
    Valor trip_;  // who was where, as the server told it last
    Vec2 remo_, remado_;
    double remar_em_ = 0, radar_em_ = 0;
    Monotonico remo_em_;
    Ref<Radar> radar_;
};
