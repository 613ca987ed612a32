// What the party's frame is made of: how loot is shared, and a card for each of the others.
#pragma once

#include <string>

#include "motor/palco/controles/arranjos.h"
#include "motor/palco/controles/botao.h"
#include "motor/valores/valor.h"

class BarraV3;
class Hud;
struct Outro;
class Retrato;
class Rotulo;

// Left: the hero's heals and blessings go to him. Right: what can be done about the party.
class CartaoDoGrupo : public Botao {
  public:
    CartaoDoGrupo(Hud& hud, const Valor& membro);

    void mostrar(const Valor& membro, bool lider);
    void ao_lado(const Outro& ele);  // whose life is seen as it goes: the party tells of it once a second
    void escolher(bool sim);
    void encolher(bool sim);  // a long party is name and life alone

    void ao_ponteiro(Evento& e) override;

  private:
    Hud& hud_;
    int64_t id_;
    Retrato* rosto_;
    Rotulo* nome_;
    BarraV3 *vida_, *mana_;
    Valor vida_cheia_;
    bool escolhido_ = false;
};

class LinhaDoSaque : public Painel {
  public:
    explicit LinhaDoSaque(Hud& hud);
    void mostrar(const Valor& grupo, bool lidera);

  private:
    Hud& hud_;
    Rotulo* modo_;
    Botao* mudar_;
};
