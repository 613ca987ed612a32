// CameraJogo is the eye that follows the hero. It stands at one of a few distances, each of which shows a
// world pixel as a whole number of screen pixels where it can; the mouse wheel goes from one to the next.
//
//   jogo.camera->tremer(140, 0.004);        // a blow
//   jogo.camera->trocar("longe");
//   jogo.camera->alvo = nullptr;            // a room of its own frames itself
#pragma once

#include <string>
#include <string_view>

#include "motor/palco/vista.h"

class CameraJogo : public Camera {
  public:
    explicit CameraJogo(Visual* alvo_ = nullptr) : alvo(alvo_) {}

    Ref<Visual> alvo;
    Sinal<const std::string&> nivel_mudou;

    const std::string& nivel() const { return nivel_; }  // "longe", "medio" or "perto"
    void trocar(std::string_view nivel);
    void aplicar();  // takes up its distance again, after somebody else moved it
    // Shakes the view; `intensidade` is a share of what is seen. A weaker shake does not replace a stronger
    // one.
    void tremer(double ms, double intensidade = 0.05);

    static Valor cfg();
    // Screen pixels per world pixel in a window whose shorter side has that length; its own when below 0.
    double pontos_por_pixel(double altura = -1) const;

    void ao_entrar() override;
    void ao_quadro(double dt) override;
    void ao_evento(Evento& e) override;

  private:
    std::string nivel_;
    double treme_ate_ = 0, treme_ = 0;
};
