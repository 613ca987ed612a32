// Mestre is the robot on a test server: what a story would need hours or days for is there at once.
//
//   dias 3                        # three days go by, with all that happens meanwhile
//   horas 0.5                     # `horas 0` in the script of another player: his game follows the clock
//   ganhar ITM_FERR_MACHADO_N01   # lies in his bag
//   ganhar ITM_MAD_N01_v01 20     # so many; the third word is a rarity: `ganhar ITM_… 1 Épico`, or `… 1 Raro+3`
//   dinheiro 5000                 # so much bronze is his, no more and no less
//   ser 10                        # he has that level
//   contada 7                     # all quests below that level lie behind him
//   saber ferreiro 30             # that profession
//   reu                           # he falls, marked by those who reported him: a trial begins
//   mandar admin:diamantes diamantes 300    # whatever administrators may ask about him
//   temporada Sol 14              # a season of that name begins today and has so many days
//   verificar                     # he is asked whether he is a person, and answers as somebody who can read
//   estar 430 1540                # he stands on that tile, or on firm ground beside it
//   barco CHR_NAVIO_GALEAO_v01    # it is built, and comes to the shore at which he stands
//   casco 300                     # so much is left of its hull
//   porta colmeia                # … before the door of that dungeon, once it is open; on a ship if it lies in the sea
//   porta naufragio CHR_NAVIO_PESCA_v01    # … on that ship
//   bueiro                       # … before the way down to the merchant, once somebody has found it
//   fazenda M 470 1530            # land of that kind is his, its corner on that tile
//   portal moinho 40             # … before a further door that an operator opens, so many seconds before a new cycle
//   covil colmeia 9               # … before the boss of that dungeon, so many tiles away; its gate is open
//
// It needs --teste-config={}; `estar`, `porta`, `portal` and `covil` need "testeTodosAdmin" in it.
#pragma once

#include <functional>
#include <string>

#include "motor/palco/robo.h"
#include "motor/valores/valor.h"

class Jogo;

class Mestre {
  public:
    Mestre(Robo& robo, std::string servidor);

    static Roteiro::Verbos verbos(const std::string& servidor);  // where the game is played

    void horas(double n);
    void ganhar(const std::string& item, double quantos, const std::string& raridade);
    void dinheiro(double bronze);
    void ser(int nivel);
    void contada(int nivel);
    void virar(const std::string& classe);
    void saber(const std::string& profissao, int nivel);
    void reu();
    Valor mandar(const std::string& tipo, const Valor& dados);
    void temporada(const std::string& nome, int dias);
    void verificar();
    void estar(Vec2 tile);
    void fazenda(const std::string& tipo, Vec2 canto);
    void vestir(const Valor& pecas);  // {slot: id}
    void barco(const std::string& item);
    void casco(double resta);
    void porta(const std::string& masmorra, const std::string& navio);
    void velejar(Vec2 tile, const std::string& navio);
    void bueiro();
    void portal(const std::string& masmorra, double segundos);
    void covil(const std::string& masmorra, double tiles);

  private:
    using Mudanca = std::function<void(const Valor& ch)>;
    // Until the player's game has heard of it.
    void mudar(const Mudanca& f, const std::function<bool()>& pronto);
    void esperar(const std::function<bool()>& pronto);

    Robo& robo_;
    Jogo& jogo_;
    const std::string servidor_;
};
