// TeleServidor is the scroll that every character has: after some seconds of charging it carries the hero to
// the totem that it saved, else to the nearest one. Then it recharges.
#pragma once

#include <string_view>

#include "servidor/rede/conexao.h"

class Mexer;

class TeleServidor {
  public:
    static constexpr std::string_view TIPOS[] = {"tele:iniciar", "tele:ir"};

    explicit TeleServidor(Mexer& mex) : mex_(mex) {}

    Valor tratar(const Conexao::Ref& cx, const Valor& m);

    struct Carga {
        double inicio = 0;  // game time when it began; 0 when nothing is charging
        void campos(auto&& f) { f("teleIni", inicio); }
    };

  private:
    Valor ir(const Conexao::Ref& cx, double agora);

    Mexer& mex_;
};
