// TeleServidor is the scroll that every character has: after some seconds of charging it carries the hero to
// the totem that it saved, else to the nearest one. Then it recharges.
//
// Whatever else carries a hero off does so by `levar`.
#pragma once

#include <string>

#include "servidor/mundo/posicao.h"
#include "servidor/rede/rotas.h"

class Servidor;

class TeleServidor {
  public:
    explicit TeleServidor(Servidor& s) : s_(s) {}

    Valor iniciar(const Conexao::Ref& cx, const Valor& m);
    Valor ir(const Conexao::Ref& cx, const Valor& m);
    static constexpr Pedido<TeleServidor> TIPOS[] = {{"tele:iniciar", &TeleServidor::iniciar},
                                                     {"tele:ir", &TeleServidor::ir}};

    // What keeps him from a journey, by scroll, totem or to a capital; "" when nothing does.
    static std::string impedido(const Conexao& cx);
    // Off whatever carries him, he stands there in the open world: in this moment, or he could take along what he
    // would not have been allowed to.
    void levar(const Conexao::Ref& cx, double x, double y);

    struct Carga {
        double inicio = 0;  // game time when it began; 0 when nothing is charging
        Posicao onde;       // he stands there until it is full
        void campos(auto&& f) { f("teleIni", inicio); }
    };

  private:
    Servidor& s_;
};
