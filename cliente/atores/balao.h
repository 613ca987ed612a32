// Balao is the speech bubble over somebody who talks. Its point is the tip of its tail: put it above the
// head. It goes by itself after a few seconds.
//
//   auto& b = mundo.nomes->criar<Balao>("Alguém viu o ferreiro?");
//   b.posicao = cabeca;
#pragma once

#include <string>
#include <string_view>

#include "motor/palco/texto/letra.h"
#include "motor/palco/visual.h"

class Balao : public Visual {
  public:
    explicit Balao(std::string_view texto);

    void ao_entrar() override;
    void desenhar(Pintor& p) override;
    std::optional<Ret> moldura() const override;
    std::string leitura() const override { return texto_; }

  private:
    std::string texto_;
    Letra letra_;
    BlocoDeTexto bloco_;
    Vec2 tamanho_;  // of the box
};
