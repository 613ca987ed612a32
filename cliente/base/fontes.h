// Fontes hands out the type that the game's texts are written in.
//
//   const Letra letra{.fonte = Fontes::texto(700), .tamanho = 13};
//   auto& nome = nomes.juntar(Fontes::rotulo("Mago Lírio"));         // a name over a head, in the world
//   Fontes::ancorar_baixo(nome, pes.x, pes.y - 48);
//
// Players choose between a readable type and a pixel type. `texto` and `titulo` give one shared Fonte for
// each weight, and `recarregar` turns these very objects into the other type: no screen has to be built
// again. What keeps its face in both, like the game's title, takes it from `arquivo`.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "motor/palco/texto/letra.h"

class Rotulo;

class Fontes {
  public:
    static constexpr Cor COR_DO_ROTULO = "#fff4c9", CONTORNO_DO_ROTULO = "#2a160b";

    // "legivel" or "pixel"; "" follows the table `game`. Call `recarregar` after changing it.
    static std::string modo;
    static bool legivel();
    static void recarregar();

    static Fonte::Ref texto(int peso = 600);
    static Fonte::Ref titulo(int peso = 800);
    static Fonte::Ref titulo_espacado(int peso = 800, int espaco = 1);
    // A file of the package's font folder in one weight, whatever the mode.
    static Fonte::Ref arquivo(std::string_view nome, int peso = 0, int espaco = 0, double inclinacao = 0);

    // Single letters on keys are readable in both modes.
    static Fonte::Ref de_tecla();

    // How names and numbers in the world are written: a light text in a thin dark outline, drawn with a pen
    // `grossura` wide.
    static Letra letra_do_mundo(double tam = 11, Cor cor = COR_DO_ROTULO, Cor contorno = CONTORNO_DO_ROTULO,
                                double grossura = 3, bool negrito = false);
    static std::unique_ptr<Rotulo> rotulo(std::string txt, double tam = 11, Cor cor = COR_DO_ROTULO,
                                          Cor contorno = CONTORNO_DO_ROTULO, double grossura = 3,
                                          bool negrito = false);
    // As small as its text, with the middle of its lower edge at this point.
    static void ancorar_baixo(Rotulo& l, double x, double y);
};
