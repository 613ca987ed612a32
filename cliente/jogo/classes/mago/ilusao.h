// Ilusao is a copy of the mage that believes itself to be the true one. It walks and shoots as he does, for a
// share of his force; what life it has, some of his skills turn into his own.
#pragma once

#include <string>

#include "cliente/jogo/classes/companheiro.h"
#include "cliente/jogo/classes/uso.h"

class Ilusao : public Companheiro {
  public:
    struct Feitio {
        std::string tipo = "basica";   // "flamejante", "gelida"
        std::optional<Vec2> origem{};  // else beside him
        bool sosia = false;            // of the skill of that name: may draw monsters
        double engana_ms = 0;          // so long monsters take it for him
        int lugar = 0;
    };
    Ilusao(Jogo& jogo, Uso sosia, Feitio f);

    const std::string tipo;
    double hp = 0, max = 0;  // a store: nothing strikes it
    bool viva() const { return !indo; }

    void fortalecer(double ms, double n) { forca_ = {JS::agora() + ms, n}; }
    void aquecer(double ms) { mais_ate_ = JS::agora() + ms; }  // hits a fifth harder
    void apressar(double ms) { impulso_ate_ = JS::agora() + ms; }
    void crescer(double parte);                           // more life, once; full again
    void chamar_atencao() { provoca_em_ = JS::agora(); }  // at once, not after a while

    void golpear(const Alvo& m) override;
    void sumir(double ms = 300) override;
    Alvo escolher() override;
    void ao_quadro(double dt) override;

  private:
    void queimar_em_volta(double agora);
    void provocar(double agora);

    const Uso u_;  // Sósia, whose numbers hold for all illusions
    const double cada_ms_;
    const bool sosia_;
    const double engana_ate_;
    const double sai_ate_;  // until then it steps out of him
    const Vec2 para_;       // … to there, beside him
    struct {
        double ate = 0, n = 0;
    } forca_;
    double mais_ate_ = 0, impulso_ate_ = 0, queima_em_ = 0, provoca_em_ = 0, provoca_ate_ = 0;
    bool cresceu_ = false;
};
