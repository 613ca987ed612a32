// VeiculosCliente is the hero's mounts and carts: called out of a portal, ridden, parked, sent home. One thing is
// out at a time, by land or by water. While anything carries him, the skill keys are its own (barra.cpp).
//
// The player's game writes `vehicle` and `veicEstacionado`, and saves at once: the server believes only a ride
// that is stored. Friends ride along (carona.cpp); packages and fish go in the cargo (carga.cpp).
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "cliente/jogo/mapa/marcas.h"
#include "motor/palco/no.h"
#include "motor/tempo/relogio.h"
#include "motor/tempo/tarefa.h"
#include "motor/valores/valor.h"

class Ator;
class Bolinha;
class Jogo;
class Letreiro;
class Montaria;
class SetaDoHeroi;

class VeiculosCliente : public No {
  public:
    explicit VeiculosCliente(Jogo& jogo);
    ~VeiculosCliente() override;

    Valor atual() const;  // what he rides; null
    Valor fora() const;   // the one vehicle or ship that is out: {agua, id, name, dentro, desde}; null
    bool liberado(std::string_view id) const;
    bool perto() const;  // on foot beside the parked one
    void entrar();
    void sair();                   // parks it
    void invocar(std::string id);  // ships too
    void retirar();
    void ler(std::string item);
    void rastrear();
    bool rastreando() const { return rastreia_; }
    std::optional<MarcaDeMapa> marca() const;               // while it is tracked
    const Letreiro* placa() const { return placa_.get(); }  // over the rider: what he rides; or null

    Valor carona;                           // {dono, donoNome, veic, nome} while a passenger
    Valor carona_perto() const;             // {id, nome, veic}: whose cart, and what it is called
    bool leva(std::string_view jid) const;  // a friend's, with seats in it, anywhere in sight
    void carona_entrar(std::string jid);
    Tarefa<void> carona_descer();

    Valor modo() const;  // {modo, lista, barco, bordo}; null: skills
    bool acao(int i);    // true: the key was the vehicle's
    double acelerado() const;

    static int leva_inv();     // packages and fish in the bag: one at most
    Valor carga_veic() const;  // whose cargo is in reach
    void abrir_carga();
    std::string guardar(int lugar);  // "" or why not
    std::string pegar(int lugar);

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    std::optional<Vec2> parado() const;   // where the mount or cart waits
    std::optional<Vec2> a_achar() const;  // … or the ship
    void apear(double ao_lado);           // off it, and a step aside
    Tarefa<void> gravar();
    void mudou();  // what windows show
    void montar(double dt);
    void dar_lugar(double dt);
    void mostrar_parado();
    void mostrar_bolinha();
    void esquecer();

    Tarefa<void> aprender(std::string item);
    Tarefa<void> pegar_carona(std::string jid);
    void acompanhar_motorista();
    void descer_aqui(const Valor& onde);
    void passageiros(const Valor& d);
    Tarefa<void> acelerar();

    Jogo& jogo_;
    std::unique_ptr<Montaria> montaria_;
    struct {
        std::string para;  // where he faces
        double px = 0;     // so much room his animal has there until now
    } atrelado_;
    Ref<Letreiro> placa_;
    Ref<Ator> parado_;
    Ref<Bolinha> bolinha_;
    Ref<SetaDoHeroi> seta_;
    bool rastreia_ = false;
    int gravando_ = 0;    // until then the server takes him for a walker
    double embalo_ = 0;   // of full speed
    double relogio_ = 0;  // s

    std::shared_ptr<const void> sentado_;  // holds him while he is a passenger
    bool pedindo_ = false;
    Valor vao_comigo_;
    Monotonico acelera_ate_;
    double acelera_mult_ = 0;
};
