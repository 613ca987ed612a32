// Pocoes drinks what lies in the bubbles of the bar, or by itself when the hero has lost so much.
//
//   if (const std::string nao = Pocoes::usar(jogo, "hp"); !nao.empty()) jogo.negar("Poção: " + nao + ".");
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "motor/valores/valor.h"

class Hud;
class Jogo;

class Pocoes {
  public:
    // `tipo` "hp" or "mana"; gives "" when it is on its way, else why not.
    static std::string usar(Jogo& jogo, std::string_view tipo, std::string item = {});
    static std::vector<std::string> para(std::string_view tipo, std::string_view item = {});  // best first
    static double recarga_de(const std::string& item);  // ms that are left

    // --- by itself ---

    struct Regra {
        std::string_view chave, palavra, nome;  // "hp", "VIDA", "Vida"
        bool ligada = false;
        std::array<double, 3> perdido{35, 55, 80};  // percent at which the small, middle, large one is drunk
    };
    static std::array<Regra, 3> regras();
    static void salvar(const std::array<Regra, 3>& regras);
    static bool ligada();  // any of them
    static void tick(Jogo& jogo);
    static void janela(Hud& hud);  // opens "Poções automáticas", or closes it
};
