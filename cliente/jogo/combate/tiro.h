// Tiro is the shot of a basic attack on its way: a bolt, an arrow, a seed. It takes shape in the hand that
// throws it, flies after its target, bursts there and is gone. What it does to the target is up to whoever
// shot it.
//
//   Tiro::atirar(*jogo.mundo, ataque, [=] { return mao; }, [=] { return alvo; }, [=] { ferir(); });
//
// `ataque` is the record `ataquePadrao` of a specialization.
#pragma once

#include <functional>
#include <optional>

#include "cliente/jogo/efeitos.h"
#include "motor/palco/sprite.h"
#include "motor/tempo/cronometro.h"

class Tiro : public Sprite {
  public:
    using Mao = std::function<Vec2()>;
    using Alvo = std::function<std::optional<Efeitos::Alvo>()>;  // nothing once it is dead: the shot vanishes

    static void atirar(Mundo& mundo, const Valor& ataque, Mao mao, Alvo alvo,
                       std::function<void()> acertou = {});
    Tiro(Mundo& mundo, Valor ataque, Mao mao, Alvo alvo, std::function<void()> acertou);

    void ao_quadro(double dt) override;

  private:
    void formar(double ms);
    void voar(double dt);
    void estourar(Vec2 onde);

    Mundo& mundo_;
    Valor ataque_;
    Mao mao_;
    Alvo alvo_;
    std::function<void()> acertou_;
    std::vector<Textura> forma_, voo_;
    Cronometro relogio_;
    double rastro_ms_ = 0;
};
