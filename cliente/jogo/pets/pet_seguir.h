// PetSeguir is how every companion keeps up with the hero: in formation behind him while he walks, strolling
// round him while he stands. It only tells where to; who walks is the companion.
//
//   const auto r = jogo.pet_seguir->seguir(seguidor_, pos, lugar);
//   if (r.anda) mover(r.para, std::max(vel, r.vel_min) * r.vel * dt);
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "motor/palco/geometria.h"
#include "motor/palco/no.h"

class Jogo;

class PetSeguir : public No {
  public:
    explicit PetSeguir(Jogo& jogo) : jogo_(jogo) { nome = "PetSeguir"; }

    struct Seguidor {  // keep one for each companion
        bool andando = false;
        std::optional<Vec2> livre;
        double proximo = 0, vel_min = 0;
    };
    struct Rumo {
        Vec2 para;
        bool anda = false, parado = false;
        double vel = 1, vel_min = 0;
    };
    Rumo seguir(Seguidor& s, Vec2 onde, int vaga = 0);
    // Where it looks when it steps that way: it does not turn for every little thing.
    static std::string virar(std::string_view dir, Vec2 passo);

    // How fast its feet go at that speed.
    static double passo(double px_por_s);

  private:
    void olhar();
    void passear(Seguidor& s, Vec2 heroi, double agora);
    double entre(const Valor& faixa, double de, double ate);

    Jogo& jogo_;
    Vec2 rumo_{0, 1}, onde_;                  // where the hero is heading; where he was
    double olhou_em_ = 0, parado_desde_ = 0;  // 0: he walks
};
