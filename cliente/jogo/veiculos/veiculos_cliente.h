// VeiculosCliente is mounts and carts (still to be built), and the bar of whatever carries the hero (barra.cpp).
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "cliente/jogo/mapa/marcas.h"
#include "motor/palco/no.h"
#include "motor/tempo/tarefa.h"
#include "motor/valores/valor.h"

class Jogo;

class VeiculosCliente : public No {
  public:
    explicit VeiculosCliente(Jogo& jogo) : jogo_(jogo) {}

    static Valor veic(std::string_view /*id*/) { return {}; }
    Valor atual() const { return {}; }  // what he rides; null
    Valor fora() const { return {}; }   // the one vehicle or ship that is out
    bool perto() const { return {}; }
    void entrar() {}
    void sair() {}                       // parks it
    void invocar(std::string /*id*/) {}  // ships too
    void retirar();
    void ler(std::string /*item*/) {}
    Valor carona;  // {dono, donoNome, veic, nome} while a passenger
    Valor carona_perto() const { return {}; }
    void carona_entrar(std::string /*jid*/) {}
    Tarefa<void> carona_descer() { co_return; }
    Valor modo() const;  // {modo, lista, barco, bordo}; null: skills
    bool acao(int i);    // true: the key was the vehicle's
    double acelerado() const { return 1; }
    Valor carga_veic() const { return {}; }  // whose cargo is in reach
    void abrir_carga() {}
    std::string guardar(int /*lugar*/) { return {}; }
    std::string pegar(int /*lugar*/) { return {}; }
    std::optional<MarcaDeMapa> marca() const { return {}; }  // while it is tracked

  private:
    Jogo& jogo_;
};
