// RegrasLavoura is what both halves reckon alike about crops: they grow in phases, may be watered once in every
// phase but the last, and most stand in squares of several tiles that are sown and harvested as one.
#pragma once

#include <string>
#include <string_view>

#include "motor/valores/valor.h"

class Acaso;

class RegrasLavoura {
  public:
    // A plant is a record {crop, t0, regadas, readyAt, colhida, vel …}, known by the tile of its corner.
    struct Crescimento {
        int fases = 3, fase = 0, sprite = 0;
        bool pronta = false, regavel = false, regada = false;
        double falta_ms = 0;   // until it is ready
        double pronta_em = 0;  // 0 while it grows
    };
    static Valor cultura(std::string_view id);  // of `farm.crops`; null
    static bool alimenta(std::string_view item);  // animals eat it: feed, and what fields give, but no wood
    static double cresce_ms(const Valor& cultura, bool rebrota);
    static Crescimento crescimento(const Valor& planta, double agora, double folga_ms = 0);
    static std::string regar(const Valor& planta, double agora, double folga_ms = 0);  // "": it is watered
    static bool regada_toda(const Valor& planta);
    // A record that counted waterings otherwise goes on at that share of its growth, all phases until then
    // watered.
    static void fixar_progresso(const Valor& planta, double parte, double agora);
    static int lado(const Valor& cultura);  // of its square, in tiles
    static double sementes(const Valor& cultura);
    static double colheita_mult(const Valor& cultura);
    static bool alinhado(int i, int j);
    static double qtd_colheita(const Valor& cultura, double nivel, Acaso& acaso);  // for each tile
    static bool semente_volta(const Valor& planta, Acaso& acaso);
    static double xp_colheita(const Valor& cultura, double qtd);
};
