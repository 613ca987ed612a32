// Pocas is what a murder leaves where it happened: blood on the ground, or the wreck of a ship. It dries after a
// while, and a restart washes it away. Until then whoever stands near may report the killer, each player once for
// each murder. Who has been reported often enough is marked: the next time that he falls he stands trial.
#pragma once

#include <map>
#include <set>
#include <string>

#include "servidor/rede/rotas.h"

class Servidor;

class Pocas {
  public:
    explicit Pocas(Servidor& s) : s_(s) {}

    void marcar(const Conexao::Ref& vitima, const Conexao::Ref& por, bool navio);
    void mostrar_a(const Conexao::Ref& cx);  // those of his map
    void secar();                            // each second
    void esquecer() { pocas_.clear(); }

    Valor ver(const Conexao::Ref& cx, const Valor& m);
    Valor denunciar(const Conexao::Ref& cx, const Valor& m);
    Valor redencao(const Conexao::Ref& cx, const Valor& m);  // a scroll that makes his murders fewer
    static constexpr Pedido<Pocas> TIPOS[] = {
        {"pvp:pocas", &Pocas::ver}, {"pvp:denunciar", &Pocas::denunciar}, {"pvp:redencao", &Pocas::redencao}};

  private:
    struct Poca {
        std::string mapa, tipo;
        double x = 0, y = 0;
        int64_t assassino = 0;
        std::string nome;               // his
        double ate = 0;                 // wet until then, in game time
        std::set<int64_t> denunciaram;  // accounts
    };
    Valor as_de(const std::string& mapa, int64_t para) const;
    void avisar(const std::string& mapa);

    Servidor& s_;
    std::map<int64_t, Poca> pocas_;
    int64_t ultima_ = 0;
};
