// What the battle pass is drawn with: the burning town of its banner, the seal with the level, and the track with its
// prizes. None of them asks or changes anything: `passe_hud.cpp` puts them up and listens.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "cliente/base/tela.h"
#include "motor/palco/controles/botao.h"
#include "motor/valores/valor.h"

namespace passe {

constexpr double VAO = 6;  // between two prizes on the track
// One of them. Its name has larger letters on a phone.
inline double largura_da_cela() { return em_toque() ? 112 : 78; }
inline double altura_da_cela() { return em_toque() ? 102 : 90; }

// Embers over a burning town; the season's own picture stands at the right.
class Bandeira : public Controle {
  public:
    static constexpr double EMBLEMA = 92;
    explicit Bandeira(Textura emblema);
    void ao_quadro(double dt) override { t_ += dt; }
    std::optional<Ret> recorte() const override { return area(); }
    void desenhar(Pintor& p) override;

  private:
    Textura emblema_;
    double t_ = 0;
};

// The level, as a seal: its ring fills on the way to the next one.
class Selo : public Controle {
  public:
    Selo(double nivel, bool completo, double caminho);
    void desenhar(Pintor& p) override;

  private:
    double nivel_, caminho_;
    bool completo_;
};

enum class Premio : uint8_t { Resgatada, Pronta, SemPremium, Longe };

// A prize on the track: what it is, of what kind, and whether he has it. Ready ones blink.
class Cela : public Botao {
  public:
    Cela(const Valor& premio, Cor trilha, Premio estado, bool escolhida);
    void ao_quadro(double dt) override { t_ += dt; }
    void desenhar(Pintor& p) override;

  private:
    Valor premio_;
    Textura figura_;
    Cor trilha_;
    Premio estado_;
    bool escolhida_;
    double t_ = 0;
};

// The way from level to level, gold as far as he has come.
class Marco : public Controle {
  public:
    Marco(int n, int nivel) : n_(n), nivel_(nivel) { por_minimo({largura_da_cela(), 26}); }
    void desenhar(Pintor& p) override;

  private:
    int n_, nivel_;
};

}  // namespace passe
