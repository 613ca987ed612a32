// Ceu is what Clima lays over the screen: the warm tint of dusk, the film of night with its holes of light,
// rain, snow and flying sand. It knows no hour and no place; Clima tells it what to show.
#pragma once

#include <span>
#include <string_view>

#include "cliente/mundo/clima.h"

class Particulas;

class Ceu : public Visual {
  public:
    Ceu();

    void tarde(Cor cor);
    void noite(Cor cor, std::span<const Clima::Lume> lumes);
    void tempo(std::string_view qual);  // "chuva", "neve", "areia" or ""
    void limpar();                      // at once, without the last drops

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    class Tinta;
    class Noite;
    class Veu;

    void emitir();
    void caber();

    std::string_view qual_;
    Tinta *tarde_ = nullptr, *nevoa_ = nullptr;
    Noite* noite_ = nullptr;
    Veu* veus_[2] = {};
    Particulas *chuva_ = nullptr, *neve_ = nullptr, *riscos_ = nullptr, *graos_ = nullptr;
    double t_ = 0;
};
