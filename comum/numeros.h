// How numbers are written for players. Each figure of the game has one of these forms:
//
//   fmt(12345.5)        "12.346"        whole; halves away from zero
//   fmt1(12345.67)      "12.345,7"      always one decimal
//   fmt_curto(2.35)     "2,35"          what is behind the comma as it is, at most two figures
//   fmt_pct(0.125)      "12,5%"         a share; "12%" when there is nothing behind the comma
//   Moeda::fmt(12.9)    "12 ouro"       money is never rounded up
//   JS::texto(0.25)     "0.25"          plain, as tables write it
#pragma once

#include <string>

#include "motor/valores/valor.h"

std::string fmt(double n);
std::string fmt1(double n);
std::string fmt_curto(double n);
std::string fmt_pct(double fracao);

struct Moeda {
    static std::string fmt(const Valor& v);  // what is no number counts as nothing
    static std::string milhar(double n);     // the whole part, with dots
    static std::string nome();
};
