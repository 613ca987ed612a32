// Time as the game reckons it, in milliseconds, and as players read it: how long something still takes, when
// it was.
#pragma once

#include <string>

inline constexpr double SEGUNDO_MS = 1000, MINUTO_MS = 60 * SEGUNDO_MS, HORA_MS = 60 * MINUTO_MS,
                        DIA_MS = 24 * HORA_MS, SEMANA_MS = 7 * DIA_MS;

namespace duracao {

std::string relogio(double ms);      // "4:05"                  clocks on the screen
std::string cronometro(double ms);   // "1h02", "0:59"          over plants and animals
std::string por_extenso(double ms);  // "1 h 05 min", "12 s"    jail, trial, taxes
std::string curta(double ms);        // "2d 3h", "1h 05min"     farm window
std::string de_anuncio(double ms);   // "1h 5min", "vencido"    auctions
std::string em_dias(double ms);      // "2 dias e 5 h"          season
std::string de_regra(double ms);     // "30 minutos", "1 hora"  what a table says: food, blessings, sentences
std::string data(double epoca_ms);   // "31/12 13:05", always UTC−3

}  // namespace duracao
