// TeleServidor is the scroll that every character has: after some seconds of charging it carries the hero to
// the totem that it saved, else to the nearest one. Then it recharges.
//
// Who carries a hero off in another way says so first: `levar`.
#pragma once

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

    // He is about to stand there in the open world: off whatever carries him, and the jump is no offence.
    void levar(const Conexao::Ref& cx, double x, double y);

    struct Carga {
        double inicio = 0;  // game time when it began; 0 when nothing is charging
        Posicao onde;       // he stands there until it is full
        void campos(auto&& f) { f("teleIni", inicio); }
    };

  private:
    Servidor& s_;
};
