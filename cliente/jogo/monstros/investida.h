// How a monster's blow looks: it draws back for as long as one may still get away, then throws itself at its
// victim. The figure's pictures of an attack keep time with the server's blow.
//
//   investir(m, jogo.jogador->centro() - m->pos);
//   m->a->posicao = m->pos + m->lembrar<Investida>().passo;
#pragma once

#include "cliente/jogo/monstros/mob.h"

constexpr double ATE_BATER_MS = 390;  // the server's 350, and its step

struct Investida {
    Vec2 passo;          // so far from its place, by that movement
    double bate_em = 0;  // a great blow, once begun, is not broken off for a small one
};

void investir(const Alvo& m, Vec2 rumo, double ate_bater_ms = ATE_BATER_MS);
