// GolpesDeMonstros lets monsters strike: a blow that lands a moment after it was begun, an arrow that flies
// where its target stood, a circle that one can still leave. What a hit takes is worked out here; the
// player's game settles it.
#pragma once

#include <functional>
#include <vector>

#include "servidor/jogo/monstros/mob.h"

class MonstrosServidor;
class Servidor;

class GolpesDeMonstros {
  public:
    enum class Tipo { Corpo, Projetil, Skill };

    GolpesDeMonstros(Servidor& s, MonstrosServidor& m) : s_(s), m_(m) {}

    void atacar(const MobRef& m, const AlvoDeMob& alvo, Tipo tipo, double agora);
    void tick(double agora, double dt);  // what is due lands, what flies flies on
    void depois(double quando, std::function<void()> f) { esperando_.push_back({quando, std::move(f)}); }

  private:
    struct Rolagem {
        Valor dano;  // as the rules of combat give it
        bool magico = false;
    };
    // Whom a blow on its way is meant for: a character, on whatever line he is by then. Else he would get away from it by
    // coming in anew.
    struct Voando {
        MobRef m;
        int64_t quem = 0;
        Vec2 pos, vel;  // px a second
        double resta = 0;
        Rolagem rolagem;
    };
    struct Esperando {
        double quando = 0;
        std::function<void()> f;
    };

    std::vector<Rolagem> rolar(const MobDoServidor& m, const Conexao::Ref& cx, Tipo tipo);
    void na_isca(const MobRef& m, const std::shared_ptr<IscaViva>& isca, Tipo tipo, double agora);
    void acertar(const MobDoServidor& m, const Conexao::Ref& cx, const Rolagem& r, const char* k, bool area);
    void voar(const MobRef& m, int64_t quem, Vec2 para, const Rolagem& r);

    Servidor& s_;
    MonstrosServidor& m_;
    std::vector<Esperando> esperando_;
    std::vector<Voando> voando_;
};
