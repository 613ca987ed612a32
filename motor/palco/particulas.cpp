/*
 * Moves, ages and draws a swarm of small pictures held by value in vivas_. Each ao_quadro moves
 * the living, removes the old and then fills up with new ones, and desenhar derives size and
 * colour from age alone.
 */
#include "motor/palco/particulas.h"

#include <algorithm>

#include "motor/palco/pintor.h"

// A xorshift generator. Its state must not be zero, or it would stay zero, hence the `| 1`. The
// top 53 bits give a number from 0 to below 1.
double Particulas::sortear() {
    // Each system scatters its own way.
    if (!sorte_) sorte_ = reinterpret_cast<uintptr_t>(this) | 1;
    sorte_ ^= sorte_ << 13, sorte_ ^= sorte_ >> 7, sorte_ ^= sorte_ << 17;
    return static_cast<double>(sorte_ >> 11) * 0x1p-53;
}

void Particulas::nascer(double idade) {
    const double desvio = (sortear() * 2 - 1) * abertura * PI / 180;
    Viva v{area * Vec2(sortear() * 2 - 1, sortear() * 2 - 1),
           direcao.normal().girado(desvio) * sortear(velocidade),
           idade,
           sortear(tamanho),
           0,
           sortear(giro)};
    // Catches up on the time since birth: at 100 pixels a second and an age of 0.01 it starts one
    // pixel on.
    v.pos += v.vel * idade + gravidade * (idade * idade / 2);
    v.vel += gravidade * idade;
    vivas_.push_back(v);
}

void Particulas::adiantar(double segundos) {
    const double total = segundos < 0 ? vida_s : segundos;
    // Small steps keep births spread out; 0.05 seconds run as 1/30 and then 1/60.
    for (double t = 0; t < total; t += 1.0 / 30) ao_quadro(std::min(1.0 / 30, total - t));
}

void Particulas::ao_quadro(double dt) {
    for (Viva& v : vivas_) {
        v.idade += dt;
        v.vel += gravidade * dt;
        v.pos += v.vel * dt;
        v.angulo += v.giro * dt;
    }
    std::erase_if(vivas_, [this](const Viva& v) { return v.idade >= vida_s; });
    if (!emitindo || vida_s <= 0) return;
    if (de_uma_vez) {
        if (!std::exchange(estourou_, true))
            for (int i = 0; i < quantas; ++i) nascer(0);
        return;
    }
    const double por_segundo = quantas / vida_s;
    a_nascer_ += dt * por_segundo;
    while (a_nascer_ >= 1) {
        a_nascer_ -= 1;
        // The fraction left over tells how long ago this one was due. When the swarm is full the
        // birth is dropped, not saved up.
        if (static_cast<int>(vivas_.size()) < quantas) nascer(std::min(a_nascer_ / por_segundo, dt));
    }
}

void Particulas::desenhar(Pintor& p) {
    const Vec2 lados = textura ? textura.tamanho() : Vec2(1, 1);
    for (const Viva& v : vivas_) {
        const double t = v.idade / vida_s;
        const Ret onde = Ret::ao_redor(v.pos, lados * (v.tamanho * misturar(1, tamanho_final, t)));
        const Cor c = cor_final ? misturar(cor, *cor_final, t) : cor;
        if (textura)
            p.imagem(textura, onde, {.cor = c, .girar = v.angulo});
        else
            p.ret(onde, c);
    }
}
