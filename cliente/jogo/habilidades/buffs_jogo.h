// Still to be built; until then it changes nothing and forbids nothing.
//
// BuffsJogo keeps what works for a while: on the hero as buffs of his record, on monsters as their `estados`.
//
//   jogo.buffs->talent_buff("pressa", 5000);
//   jogo.buffs->aplicar(m, Estado::Fraqueza, 5000, 2);
//   if (const auto p = jogo.buffs->passiva_ativa("bkPele")) …
#pragma once

#include "cliente/jogo/classes/uso.h"
#include "cliente/jogo/combate/golpe.h"

class Jogo;

class BuffsJogo : public No {
  public:
    explicit BuffsJogo(Jogo& jogo) : jogo_(jogo) {}

    // --- on the hero ---
    // A buff of `game.buffsTalento`; an id that is not there does nothing. Gives the entry, or null.
    Valor talent_buff(std::string_view /*id*/, double /*ms*/ = 6000, double /*mult*/ = 1) { return {}; }
    // A kit's own entry: one per id, it replaces the old one. 0 stacks remove it.
    Valor marcar(std::string_view /*id*/, double /*ms*/, double /*n*/, std::string_view /*nome*/ = {}) {
        return {};
    }
    Valor tem_buff(std::string_view /*id*/) const { return {}; }  // the running entry, or null
    double n(std::string_view /*id*/) const { return {}; }        // its stacks, 0 without one
    void tirar_buff(std::string_view /*id*/) {}
    // A control or something that lasts, from a monster or a player. `do_servidor`: its time is final.
    bool aplicar_no_heroi(std::string_view /*tipo*/, double /*ms*/, double /*n*/ = 1, double /*dano*/ = 10,
                          bool /*do_servidor*/ = false) {
        return {};
    }
    bool sofre(std::string_view /*tipo*/) const { return {}; }  // it works on him now
    void tirar(std::string_view /*tipo*/) {}                    // ends it
    double forca_mult() const { return 1; }                     // what his buffs make of his damage
    double fraq_heroi_mult() const { return 1; }
    bool cego_erra(Vec2 /*onde*/) { return {}; }  // a blinded hero misses; it says so there

    // On the passive bar and unlocked.
    Efeito passiva_ativa(std::string_view /*tipo*/) const { return {}; }
    bool na_barra(std::string_view /*id_da_habilidade*/) const { return {}; }  // on any of the bars

    // --- on monsters: with the icon; false for a dead one ---
    bool aplicar(const Alvo& /*m*/, Estado /*e*/, double /*ms*/ = 4000, double /*n*/ = 1) { return {}; }
    void sangrar(const Alvo& /*m*/, double /*n*/, double /*ms*/) {}
    // burning, poison, agony …
    void dot_mob(const Alvo& /*m*/, Estado /*e*/, double /*n*/, double /*ms*/) {}
    // Of what lasts: one hit, without critical chance or spread.
    void dano_continuo(const Alvo& /*m*/, double /*raw*/, bool /*magico*/, Cor /*cor*/,
                       std::string_view /*efeito*/ = {}) {}

    // A picture that rises and fades; the text when there is none.
    void icone(Vec2 /*onde*/, std::string_view /*tipo*/, std::string_view /*rotulo*/ = {},
               std::string_view /*texto*/ = {}) {}

  private:
    Jogo& jogo_;
};
