// Cantos gives everything on the screen its place. Each edge has its matter: at the left us, at the right
// where we are and what for, above whom we face and who asks something, below what can be done; the middle is
// the world's. Nobody else reckons a place.
//
//   quadro = &hud.pendurar<QuadroDoAlvo>(Canto::Topo, 1, hud);
//
// A column shows its panels in that order, `Dicas` from below; hidden ones take no room. On phones columns
// are drawn larger, like the panels.
#pragma once

#include <array>
#include <cstdint>

#include "motor/palco/controles/controle.h"

class Hud;

enum class Canto : uint8_t {
    Topo,  // 1 boss bar, else target frame · 2 arena, or the sewer's clock · 3 cards · 4 fishing game for
           // fingers
    Meio,  // 1 name of a place · 2 name of an ultimate · 3 a boss's warning · 4 refusals
    Esquerda,  // 1 party: a Fluxo, since a phone that stands lays it across the screen
    Direita,   // 1 dungeon clock
    Lado,      // 1 radar · 2 the tracker of quests, where the region panel has no room for it
    Dicas  // 1 hints, or the dialogue · 2 fragments, way out · 3 fishing game with keys · 4 end of planting
};

class Cantos : public Controle {
  public:
    explicit Cantos(Hud& hud);

    // Hangs a panel there, also one that hangs elsewhere now.
    void por(Controle& painel, Canto onde, int ordem);

    // How high the party may become before the chat has to give way: then its cards become bars.
    double altura_do_grupo() const;

    // Places what stands still, for this screen and these settings.
    void posicionar();
    // What hangs in the columns comes and goes.
    void ao_quadro(double dt) override;

  private:
    Controle& coluna(Canto onde) const { return *colunas_[static_cast<size_t>(onde)]; }
    void paineis();
    void menu_e_barra();
    void barra(double esquerda, double direita);
    void no_toque();
    void colunas();
    double sob_os_buffs() const;

    Hud& hud_;
    std::array<Controle*, 6> colunas_;
    Vec2 tela_;
    double k_ = 1;
};
