// VisaoDeMonstros tells each player which monsters he sees: those that are new to him, those that moved, were
// hurt or struck, and those that went. Everybody is told differences only, and all of them side by side.
#pragma once

#include <string>
#include <vector>

#include "servidor/jogo/monstros/mob.h"
#include "servidor/mundo/vizinhanca.h"

class MonstrosServidor;
class Servidor;

class VisaoDeMonstros {
  public:
    VisaoDeMonstros(Servidor& s, MonstrosServidor& m) : s_(s), m_(m) {}

    void enviar();
    // He knows nothing: the next message tells all.
    static void esquecer(const Conexao::Ref& cx);

  private:
    // A monster in the photograph of this step.
    struct Vulto {
        MobDoServidor* m = nullptr;
        Vizinhanca::Quadra quadra;
        int x = 0, y = 0;
        double hp = 0;
        char st = 'i';
        double atacou = 0;
    };
    // What a player was told of it last.
    struct Visto {
        uint64_t numero = 0;
        std::string id;
        int x = 0, y = 0;
        double hp = 0;
        char st = 'i';
        double atacou = 0;
    };
    struct Olhar {
        std::string mapa;                // where he saw them: elsewhere he knows nothing
        std::vector<Visto> vendo, vejo;  // ascending by number
        std::string escrito;             // what he is told now; empty: nothing new
    };
    struct Olho {
        const Conexao::Ref* cx = nullptr;
        Olhar* olhar = nullptr;
        const std::string* mapa = nullptr;
        std::vector<std::string>* achado_por = nullptr;
        Vizinhanca::Quadra quadra;
        double x = 0, y = 0;
        int64_t id = 0;
    };
    void fotografar();
    void ver(const Olho& eu, double raio) const;

    Servidor& s_;
    MonstrosServidor& m_;
    Vizinhanca grade_;
    std::vector<Vulto> foto_;  // in the order of squares
    std::vector<Olho> olhos_;
};
