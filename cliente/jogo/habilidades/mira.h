// MiraNoChao is the aim that lies on the ground while the player picks a place or a direction for a skill. It
// follows the mouse, and a click or Space casts. With a gamepad it lies before the hero until its pointer is moved.
// Under fingers it waits there until one touches the world, goes along with it, and casts where it lifts.
//
//   mira = jogo.cena().objetos->criar<MiraNoChao>(jogo, Mira{.raio = 87}, alcance, [=](const Mira& m) { … });
//   mira->liberar();                              // given up
#pragma once

#include <functional>
#include <optional>

#include "cliente/jogo/classes/uso.h"
#include "motor/palco/visual.h"

class Jogo;

// Such an area on the ground. One that will hurt fills from where the blow comes from: when `cheia` reaches
// 1, it strikes; nearer than its `livre` one is safe, which is green. Without `cheia` it is an aim, and quiet.
void pintar_area(Pintor& p, const Mira& m, Cor cor, std::optional<double> cheia = {});
// The two parts of one that will hurt, for whoever has many: all grounds first, then no edge is covered.
void pintar_chao(Pintor& p, const Mira& m, Cor cor, double cheia);
void pintar_beira(Pintor& p, const Mira& m, Cor cor, double cheia, double forca = 1);

// Red is the same for every danger, whatever colour the ground has.
inline constexpr Cor VAI_DOER = "#ff4636", SALVA = "#5fe08a";

class MiraNoChao : public Visual {
  public:
    // With a radius it picks a place within `alcance`, beyond which it turns red; without one a direction.
    // With `setor`, which is drawn instead, a place outside it is not taken.
    MiraNoChao(Jogo& jogo, Mira m, double alcance, std::function<void(const Mira&)> soltar,
               std::function<Mira()> setor = {});

    const Mira& mira() const { return m_; }

    void ao_quadro(double dt) override;
    void ao_evento(Evento& e) override;
    void desenhar(Pintor& p) override;
    void lancar();  // where he aims now

  private:
    bool redonda() const { return m_.raio > 0; }
    bool alcanca() const;
    void apontar(Vec2 onde);
    void apontar_em_frente();
    void desenhar_area(Pintor& p) const;
    void desenhar_direcao(Pintor& p) const;

    Jogo& jogo_;
    Mira m_;
    double alcance_;
    std::function<void(const Mira&)> soltar_;
    std::function<Mira()> setor_;
    const bool toque_;
    int dedo_ = -1;
    double idade_ = 0;
};
