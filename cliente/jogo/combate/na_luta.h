// NaLuta is whoever has a say in the hero's fights: the kits, his ultimate, his passives, his party. The
// fight asks all of them in the order of `Jogo::na_luta`; who has nothing to say leaves a function out. Where
// one gives a value back, the next is given that.
//
// Every kit is there for every hero: a function does nothing unless its own skill, passive or state is. It
// never waits (it may start a task), and whoever strikes from inside has spent his charge or set his cooldown
// before: that strike asks everybody again.
#pragma once

#include <string_view>

#include "cliente/jogo/combate/golpe.h"

class NaLuta {
  public:
    virtual ~NaLuta() = default;

    // --- a skill on the bar is pressed ---
    // Before any check. True: it did something else instead, and nothing is spent.
    virtual bool antes_de_usar(const Valor& /*sk*/) { return false; }
    virtual double mult_raw(const Valor& /*sk*/) { return 1; }  // a factor of every skill's raw damage

    // --- the basic attack ---
    virtual double mult_vel() { return 0; }  // added to its speed: 0.2 is a fifth faster
    virtual double alcance_longe(double metros) { return metros; }
    // True: it shoots itself. No sound, no relay, no ao_acertar_auto then.
    virtual bool ataque_longe(const Valor& /*ataque*/, const Alvo&, double /*dano*/) { return false; }
    virtual void ao_acertar_auto(const Alvo&, double /*dano*/) {}  // it dealt damage

    // --- a hit on a monster: raw damage, before defence, critical hit and spread ---
    virtual double mult_dano(const Alvo&, double raw, const Golpe&) { return raw; }   // every hit
    virtual double mult_golpe(const Alvo&, double raw, const Golpe&) { return raw; }  // but those of clones
    virtual double mult_final(const Alvo&, double raw, const Golpe&) { return raw; }  // every hit, last
    virtual double mult_sem_desvio(const Alvo&, double raw) { return raw; }           // of dano_sem_desvio
    // … and after the monster has lost its life. It may lie at 0 by now; it dies when all were asked.
    virtual void apos_dano(const Alvo&, double /*dano*/) {}  // not of clones; also of dano_sem_desvio
    virtual void ao_critico() {}
    virtual void apos_pet(double /*dano*/) {}
    virtual void apos_golpe(const Alvo&) {}  // not of clones, not of falcons

    // --- what lasts on a monster ---
    virtual double mult_dot(const Alvo&, std::string_view /*efeito*/, bool /*magico*/) {
        return 1;
    }  // each tick
    virtual double mult_continuo(const Alvo&, double raw, bool /*magico*/) {
        return raw;
    }                                                                     // … after mult_dot
    virtual void ao_dot_mob(const Alvo&, std::string_view /*efeito*/) {}  // stacks were put on

    // --- a hit on the hero ---
    virtual void ao_esquivar(const Ferida&) {}  // it ends there
    virtual void antes_do_golpe(const Ferida&) {}
    virtual void ao_bloquear() {}
    virtual void ao_apanhar() {}                                         // blocked or not; not of what lasts
    virtual double reduzir(double dano, const Ferida&) { return dano; }  // 0 or less ends the hit
    virtual void ao_absorver(double /*quanto*/) {}                       // his shield took that
    // His life is at 0. Who saves him calls VidaCliente::salvar. All are asked: look whether he lies still.
    virtual void antes_de_morrer() {}
    virtual void depois_do_golpe() {}  // he lost life and lives

    // --- the server's word ---
    virtual void morreu_monstro(const Alvo&, const Valor& /*saque*/) {
    }                                               // `existe()` is false for one not seen
    virtual void golpe_isca(const Valor& /*m*/) {}  // {id, d, k}: his decoy was struck
};
