// BarraDeAcoes is the bar under the player's fingers: attack, skills, or what the vehicle that carries him
// can do; then potions, food and what he seldom needs. With a mouse it is one row of squares, under fingers a
// cluster round the right thumb.
//
//   hud.acoes->refazer();                            // what it shows has changed
//   hud.acoes->recarga("VEIC_ACELERAR", 90000);      // counts down there
//   const auto sem_barra = hud.acoes->esconder();    // as long as it is kept
//
// Its places are made once and only filled anew, so one that is held down stays held.
#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "comum/regras/habilidades/regras_hab.h"
#include "motor/palco/controles/controle.h"
#include "motor/valores/valor.h"

class Coluna;
class Hud;
class SlotV3;

class BarraDeAcoes : public Controle {
  public:
    explicit BarraDeAcoes(Hud& hud);

    void comer(int bolinha);                         // R and G: what lies in that bubble
    void refazer() { assinatura_.clear(); }          // what it shows has changed; a held slot is kept
    void recarga(std::string id, double ms);         // skill, vehicle action, "pot:hp", "TELE_UNI"
    [[nodiscard]] std::shared_ptr<void> esconder();  // as long as it is kept

    void ao_quadro(double dt) override;

  private:
    static constexpr size_t SKILLS = RegrasHab::NA_BARRA;
    // What a place does now, and what it waits for.
    struct Lugar {
        SlotV3* slot = nullptr;
        std::string tecla;    // that presses it
        std::string recarga;  // the name of its cooldown
        std::string fixo;     // stands in it while nothing counts down: "Nv 30"
        double mana = 0;      // what it costs
        bool serve = false;   // it can be used, once it is ready
        std::function<void()> acao;
    };
    struct Espera {
        double fim = 0, total = 0;
    };

    void montar();
    void montar_teclado();
    void montar_toque();
    Lugar novo(No& em, double lado, std::string tecla = {});
    void tique();
    std::string assinar() const;

    void encher();
    void encher_skill(size_t i);
    void encher_veiculo(const Valor& modo);
    void encher_ultimate();
    void encher_pocoes();
    void encher_comidas();
    void esvaziar(Lugar& l);
    void contar(Lugar& l);
    void escrever_teclas();
    void caber();

    Hud& hud_;
    Controle* quadro_ = nullptr;
    Lugar ataque_, ultimate_, teleporte_, automaticas_, correr_;
    std::array<Lugar, SKILLS> skills_;
    std::array<Lugar, 2> pocoes_, comidas_;
    std::map<std::string, Espera, std::less<>> esperas_;
    std::string assinatura_;
    double desde_ = 1;
    std::weak_ptr<void> escondida_;
};
