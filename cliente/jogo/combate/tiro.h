// Tiro is the shot of a basic attack: a bolt, an arrow, a seed. It takes shape in the hand that throws it,
// flies after its target, bursts there and is gone. What it does to the target is up to whoever shot it.
//
//   Tiro::atirar(jogo, ataque, [=] { return mao; }, Kit::segue(m), [=] { ferir(); });
//
// `ataque` is the record `ataquePadrao` of a specialization.
#pragma once

#include <functional>

#include "cliente/jogo/habilidades/voo.h"

struct Tiro {
    // Once `alvo` gives nothing the shot vanishes.
    static void atirar(Jogo& jogo, const Valor& ataque, std::function<Vec2()> mao, PontoDeFx alvo,
                       std::function<void()> acertou = {});

    // A kit that lets its own shots fly asks for these: what a costume makes of them. False: nothing.
    static bool vestir(Voo& v, const Valor& ataque);
    static bool estourar(Jogo& jogo, const Valor& ataque, Vec2 onde, PontoDeFx segue = {});
};
