// Clima is the sky over the world: the hour, dusk and night with their lamps, rain, snow and sandstorms.
// Every client reads the same hour from its own clock. It is dark around the hero but for his light and the
// lamps.
//
//   clima.escuro            // 0 by day, 1 by night
//   clima.atual             // "", "chuva", "neve" or "areia", where the player stands
//   clima.acendeu.ligar(vida(), [](bool acesa) { … });   // lamps at dusk, and at dawn
//   clima.abrigar([sala] { return sala->luzes; });   // under a roof: no weather, half-light, and these lamps
//   clima.ao_ar_livre();
//   clima.hora_fixa = 22;   // to look at a night
//
// The dark dungeon also sets `esc`.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "motor/palco/visual.h"
#include "motor/tempo/sinal.h"
#include "motor/valores/valor.h"

class Ceu;
class Mundo;

class Clima : public No {
  public:
    Clima(Mundo& mundo, Visual* alvo);

    static Valor cfg();  // settings, with what the table leaves out

    double hora_fixa = -1;  // from 0 on: this hour, not the clock's
    double hora() const;    // 0 to 24
    struct Luz {
        double escuro = 0, tarde = 0;  // night, and the tint of dusk and dawn
    };
    static Luz luz(double hora);
    // Whether one of the windows [from, to) holds the hour; a window may cross midnight.
    static bool na_janela(const Valor& horas, double hora);
    // The weather of a kind of land at that hour.
    static std::string tempo_em(std::string_view bioma, double hora);

    std::string atual;
    double escuro = 0;
    Sinal<std::string> mudou_clima;
    Sinal<bool> acendeu;

    using Luzes = std::vector<std::array<double, 4>>;                  // x, y, radius, strength
    void abrigar(std::function<Luzes()> luzes, bool janelas = false);  // by windows the day comes in
    void ao_ar_livre();

    std::function<Luzes()> luzes;  // of the room
    Valor esc;                     // settings of the dark dungeon while the player is in it
    std::function<double()> esc_fator;

    // A light in the night: it opens the dark within `raio`, and glows. In points of the screen.
    struct Lume {
        Vec2 onde;
        double raio = 0, forca = 0;
        double brilho_raio = 0, brilho = 0;
        Cor cor;
    };
    static constexpr size_t MAXIMO = 48;
    // The lights that count now, the player's first.
    std::vector<Lume> lumes() const;

    void ao_entrar() override;
    void ao_quadro(double dt) override;

  private:
    std::string tempo_agora() const;
    bool penumbra() const { return sob_teto_ && esc.nulo(); }
    Lume do_heroi() const;

    Mundo* mundo_;
    Ref<Visual> alvo_;
    Ceu* ceu_ = nullptr;
    bool acesa_ = false, sob_teto_ = false, janelas_ = false;
    double tempo_ = 0;
};
