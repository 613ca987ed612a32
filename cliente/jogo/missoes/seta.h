// SetaDoHeroi circles the hero and points at something that is far away.
//
//   seta_ = jogo.criar<SetaDoHeroi>(jogo, "#5fd3ff", [this] { return onde_esta(); });      // a Ref: free it
#pragma once

#include <functional>
#include <optional>

#include "motor/palco/visual.h"

class Jogo;

class SetaDoHeroi : public Visual {
  public:
    static constexpr int SOBRE_O_MUNDO = 4000;

    using Alvo = std::function<std::optional<Vec2>()>;  // a point of the world; nothing: not to be seen
    // `mais_longe`: so many px farther out than others that may point elsewhere.
    SetaDoHeroi(Jogo& jogo, Cor cor, Alvo para, double mais_longe = 0);
    void desenhar(Pintor& p) override;

    // For whoever draws such arrows himself.
    struct Jeito {
        Cor cor, contorno;
        double mais_longe = 0;
        double metros = 0;  // still to go, written beside it
    };
    static void pintar(Pintor& p, const Jogo& jogo, Vec2 para, const Jeito& j);
    static void ponta(Pintor& p, Vec2 meio, double angulo, double tamanho, Cor cor, Cor contorno);

  private:
    Jogo& jogo_;
    Cor cor_;
    Alvo para_;
    double mais_longe_;
};
