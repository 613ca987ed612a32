// PainelDaLuta shows the fight with a fish (LutaComPeixe): its life, the track with the green, the time that
// is left. With keys F or a click is a try; under fingers two round buttons stand where the action bar is.
//
//   auto& luta = PainelDaLuta::abrir(hud, peixe, "Vara de Cobre", 10);
//   luta.venceu.ligar(vida(), [this] { … });         // it waits then, until it is freed
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "cliente/jogo/pesca/luta_com_peixe.h"
#include "motor/palco/controles/arranjos.h"

class Botao;
class Hud;

class PainelDaLuta : public Controle {
  public:
    static PainelDaLuta& abrir(Hud& hud, const RegrasPesca::Peixe& peixe, const std::string& vara,
                               double dano);
    PainelDaLuta(Hud& hud, const RegrasPesca::Peixe& peixe, const std::string& vara, double dano);
    ~PainelDaLuta() override;

    Sinal<> venceu, soltou;
    Sinal<double> escapou;  // the time is over: the life that it had left

    void tentar();
    std::string convite() const;  // what is to be done
    const LutaComPeixe& luta() const { return luta_; }

    void ao_quadro(double dt) override;
    void ao_ponteiro(Evento& e) override;
    void desenhar(Pintor& p) override;
    std::string leitura() const override;

  private:
    struct Fala {  // rises where the try was made
        std::string texto;
        double x = 0, resta = 0;
        Cor cor;
    };
    void por_botoes();
    double nitidez() const;
    void desenhar_pista(Pintor& p, const Ret& onde) const;
    void desenhar_falas(Pintor& p, const Ret& pista) const;

    Hud& hud_;
    RegrasPesca::Peixe peixe_;
    std::string vara_;
    LutaComPeixe luta_;
    double brilho_ = 0;  // seconds left of the flash after a hit
    std::vector<Fala> falas_;
    bool esperando_ = false;  // the server is asked for the fish
    Ref<Botao> puxar_, soltar_;
    std::shared_ptr<void> sem_barra_;
};
