// Chefe is the boss that is here now, as all that it does needs it: where it stands, whom it is after, and how
// it hurts the hero. Every client judges its own hero alone; the server says how hard a blow was.
//
//   if (area.contem(c.heroi())) c.ferir({.mult = h["dano"].real(), .habilidade = h["id"].vista()});
#pragma once

#include <string>
#include <string_view>

#include "cliente/jogo/habilidades/fx.h"
#include "cliente/jogo/monstros/mob.h"
#include "comum/medidas.h"

class Jogo;
class Rotulo;

// What a blow reports. The number is always one of the table's own: the server looks for it there.
struct GolpeSofrido {
    double mult = 0;
    bool magico = false;
    std::string_view habilidade = {};  // "" for shots, helpers and puddles
};

struct Chefe {
    Jogo& jogo;
    std::string id;
    Valor def, geral;  // its own record, and what holds for all of them
    Ret arena;
    Alvo m = {};
    Vec2 onde = {};    // as the server says; its figure glides after it
    double barra = 0;  // so many pixels of the screen lie above its bar's lower edge
    int fase = 1;
    bool lutando = false, tonto = false;
    std::string alvo = {};  // by the name that players' games know
    Vec2 alvo_onde = {};    // where he stood at its last deed
    std::string prepara = {};
    double prepara_ate = 0;
    Ref<Rotulo> aviso = {};

    Vec2 meio() const { return onde - Vec2(0, m->altura() / 2); }
    Vec2 cabeca() const { return onde - Vec2(0, m->altura()); }
    double alcance() const;

    Vec2 heroi() const;  // his feet: the point that dangers ask for
    bool sou_alvo() const;
    Vec2 mira() const;          // the feet of whom it is after
    Vec2 dentro(Vec2 p) const;  // no nearer to the walls than a tile

    void ferir(const GolpeSofrido& g) const;
    Visual* fx(std::string_view efeito, Vec2 onde, OpcoesDeFx o = {}) const;  // with its sound
    void escrever(Vec2 onde, std::string_view texto, Cor cor) const;          // rises and fades
    void avisar(std::string texto, double ms);  // across the middle of the screen
    void tremer(double segundos, double px) const;
};
