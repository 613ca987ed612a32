// Manchete is what stands in large letters over the world, for the moment: where he is, what he has won. What comes
// at once is shown in turn, and what a window took from him before he had read it comes again after that.
//
//   hud.toast_mostrar("Nível 7", "Nova habilidade: Dreno");
#pragma once

#include <deque>
#include <optional>
#include <string>

#include "cliente/ui/kit.h"
#include "motor/palco/transicao.h"

class Hud;

class Manchete : public Coluna {
  public:
    explicit Manchete(Hud& hud);

    void dizer(std::string titulo, std::string sub);
    void dizer_lugar(std::string nome, std::string sub);  // where he is; who has a window open does not ask
    void esquecer(const std::string& titulo);             // it no longer holds
    void abriu_janela();
    void sumir();  // at once

    void ao_quadro(double dt) override;
    void desenhar(Pintor& p) override;

  private:
    struct Noticia {
        std::string titulo, sub;
        bool lugar = false, cedeu = false;  // `cedeu`: to a window, and waits for its end
        bool operator==(const Noticia&) const = default;
    };
    void por(Noticia nova);
    void seguinte();

    Hud& hud_;
    Rotulo &titulo_, &sub_;
    Noticia esta_;  // that is shown
    std::deque<Noticia> fila_;
    std::optional<Transicao> andando_;
    double ha_s_ = 0;  // since this one came
    bool sobre_janela_ = false;
};

// Does a window or a menu lie over that much of it? On a small screen they reach up to what is said.
bool sob_janela(const Hud& hud, const Visual& onde, double y, double altura);
