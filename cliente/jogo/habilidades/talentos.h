// Talentos is what the player makes of his skills. Each offers crystals of three colours, of which one each
// may be lit; they are paid with "Fragmentos do Caos", earned by growing.
//
//   if (const std::string nao = Talentos::escolher(sk, "roxo", chave); !nao.empty()) jogo.negar(nao);
//
// All of it works on the hero's record; what a lit crystal does, `RegrasHab` says.
#pragma once

#include <string>
#include <string_view>

#include "comum/regras/habilidades/fragmentos.h"
#include "comum/regras/habilidades/regras_hab.h"

class Talentos {
  public:
    static constexpr auto CORES = fragmentos::CORES;
    static double custo(std::string_view cor);  // of one crystal: 1, 2 or 3 fragments

    static double ganhos();              // with what quests have added
    static double ganhos(double nivel);  // by that level alone
    static double gastos(std::string_view sem_skill = {}, std::string_view sem_cor = {});

    // Which one of that colour is lit; "" for none.
    static std::string aceso(std::string_view skill, std::string_view cor);
    // Lights it, or gives its fragments back when it is lit. "" when it is done, else why not.
    static std::string escolher(const Valor& sk, std::string_view cor, std::string_view chave);
    static double custo_devolver(const Valor& sk, std::string_view cor);  // in gold

    static void resetar() { resetar({}); }
    static void resetar(std::string_view skill);  // "": all of them
};
