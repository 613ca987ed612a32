// ComportamentoDeMonstros is what a monster does from one moment to the next: stand, stroll, go after
// somebody, strike, run away, go home; around walls and people, and never two on one spot.
#pragma once

#include "servidor/jogo/monstros/alvos.h"
#include "servidor/jogo/monstros/golpes.h"

class ComportamentoDeMonstros {
  public:
    ComportamentoDeMonstros(Servidor& s, MonstrosServidor& m) : s_(s), m_(m) {}

    // `dt` in milliseconds; `perto` whom it could go for.
    void pensar(const MobRef& m, double agora, double dt,
                const std::vector<AlvosDeMonstros::Candidato>& perto);
    // Once a step, after all have thought: those with somebody near stand apart from each other.
    void separar(const std::vector<MobDoServidor*>& acordados, double dt);

  private:
    struct Rumo {
        Vec2 dir;
        double vel = 0;
    };
    bool empurrado(MobDoServidor& m, double agora);
    bool fugir(MobDoServidor& m, double agora, double dt,
               const std::vector<AlvosDeMonstros::Candidato>& perto);
    void decidir(MobDoServidor& m, const AlvoDeMob& alvo, double agora);
    Rumo perseguir(MobDoServidor& m, double agora);
    std::optional<Vec2> por_onde(MobDoServidor& m, Vec2 la, double agora);
    static bool bate_de_volta(const MobDoServidor& m);
    void atacar(const MobRef& m, double agora);
    Rumo voltar(MobDoServidor& m, double dt);
    Rumo passear(MobDoServidor& m, double agora);

    void mover(MobDoServidor& m, const Rumo& r, double agora, double dt);
    void andou(MobDoServidor& m, double vel, double agora);
    void desencalhar(MobDoServidor& m);
    bool barra_jogador(const MobDoServidor& m, Vec2 para) const;

    Servidor& s_;
    MonstrosServidor& m_;
};
