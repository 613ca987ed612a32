/*
 * Flies the shot of a basic attack in stages that hand on to each other: atirar plays the forming
 * effect in the hand and sets a timer, soltar then launches a Voo after the target, and the end of
 * that flight plays the burst and calls acertou. Looks and timings come from the attack record,
 * with defaults for missing timings and speed. vestir and estourar can also be used by code that
 * launches a Voo of its own.
 */
#include "cliente/jogo/combate/tiro.h"

#include <algorithm>

#include "cliente/jogo/jogo.h"
#include "comum/js.h"
#include "comum/medidas.h"

namespace {

// What it leaves behind in the air.
std::function<void(Vec2)> rastro(Jogo& jogo, const Valor& ataque, Vec2 de) {
    if (ataque["fxRastro"].vazio()) return {};
    return [&jogo, ataque, antes = de, em = 0.0](Vec2 onde) mutable {
        // The last position is swapped before the time check, so the direction stays right when
        // steps in between leave no trail.
        const Vec2 rumo = (onde - std::exchange(antes, onde)).normal();
        if (JS::agora() < em) return;
        em = JS::agora() + JS::ou(ataque["rastroMs"], 40);
        const double atras = JS::v(ataque["gira"]) ? JS::ou(ataque["rastroTrasPx"], 10) : 0;
        Fx::tocar(
            jogo, ataque["fxRastro"], onde - rumo * atras,
            {.ms = JS::ou(ataque["rastroFrameMs"], 70), .camada = CamadaDeFx::FRENTE, .escala = Fx::PIXEL});
    };
}

void soltar(Jogo& jogo, const Valor& ataque, Vec2 mao, const PontoDeFx& alvo, std::function<void()> acertou) {
    Voo v{.de = mao, .segue = alvo};
    v.vel = JS::ou(ataque["velM"], 9) * JS::ou(ataque["metroPx"], METRO);
    v.some = true;
    if (!Tiro::vestir(v, ataque))
        v.cor = ataque["tint"].eh_numero() ? Cor::rgb(ataque["tint"].inteiro()) : Cor("#ffb060");
    v.cada = rastro(jogo, ataque, mao);
    v.fim = [&jogo, ataque, alvo, acertou = std::move(acertou)](const Chegada& c) {
        // A shot that ends without arriving neither bursts nor calls acertou.
        if (!c) return;
        Tiro::estourar(jogo, ataque, c.onde, alvo);
        if (acertou) acertou();
    };
    Sprite* s = v.lancar(jogo);
    if (s && ataque["voOrigemX"].eh_numero()) s->ancora.x = ataque["voOrigemX"].real();
}

}  // namespace

bool Tiro::vestir(Voo& v, const Valor& ataque) {
    if (ataque["fxVoo"].vazio()) return false;
    v.parte = {}, v.quadros = Fx::nomes(ataque["fxVoo"]);
    v.ms = JS::ou(ataque["frameMs"], 70), v.escala = Fx::PIXEL;
    v.como = JS::v(ataque["gira"]) ? Postura::APONTA : Postura::DE_PE;
    return true;
}

bool Tiro::estourar(Jogo& jogo, const Valor& ataque, Vec2 onde, PontoDeFx segue) {
    return Fx::tocar(jogo, ataque["fxEstouro"], onde,
                     {.ms = JS::ou(ataque["estouroMs"], 40),
                      .segue = std::move(segue),
                      .camada = CamadaDeFx::FRENTE,
                      .escala = Fx::PIXEL});
}

void Tiro::atirar(Jogo& jogo, const Valor& ataque, std::function<Vec2()> mao, PontoDeFx alvo,
                  std::function<void()> acertou) {
    const double ms = JS::ou(ataque["formaMs"], 170);
    // formaMs covers the whole forming: 170 ms over 5 frames gives 34 ms each. The minimum of 1
    // avoids a division by zero when there are no frames.
    const double n = std::max(1.0, static_cast<double>(ataque["fxForma"].tamanho()));
    Fx::tocar(jogo, ataque["fxForma"], mao(),
              {.ms = ms / n,
               .segue = [mao] { return std::optional(mao()); },
               .camada = CamadaDeFx::FRENTE,
               .escala = Fx::PIXEL});
    // mao is asked again after the wait, because the hand may have moved while the shot formed.
    jogo.depois(ms / 1000, [&jogo, ataque, mao, alvo = std::move(alvo), acertou = std::move(acertou)] {
        soltar(jogo, ataque, mao(), alvo, acertou);
    });
}
