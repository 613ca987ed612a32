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
    // A boss is fought on a phone that stands: it shows nothing that can wait.
    bool so_a_luta() const;

    // Places what stands still, for this screen and these settings.
    void posicionar();
    // What hangs in the columns comes and goes.
    void ao_quadro(double dt) override;

  private:
    Controle& coluna(Canto onde) const { return *colunas_[static_cast<size_t>(onde)]; }
    void paineis();
    double regiao_alta() const;
    double escala_do_dedo() const;
    void menu_e_barra();
    void barra(double esquerda, double direita);
    void no_toque();
    double sob_os_buffs(double folga = 6) const;

    // The columns, each in what those before it have left.
    void colunas();
    struct Lados {
        Ret lado, grupo;  // no wider than 0: nothing hangs there
    };
    Lados por_lados();
    double por_a_luta();
    double por_topo(const Lados& l);
    void por_meio(const Lados& l, double sob_o_topo);
    void junto_da_janela(const Controle& janela, double metade, double y, double sob_o_topo);
    double por_dicas();
    // A column's place, and what it takes of the screen, the gap below it included.
    Ret estender(Canto onde, double x, double y, double largura);
    double largura(Canto onde) const;  // that its panels ask for
    double altura(Canto onde, double largura) const;
    Ret regiao() const;
    Ret menu() const;
    bool menu_aberto() const;
    bool em_pe() const { return tela_.y > tela_.x; }  // a phone that stands

    Hud& hud_;
    std::array<Controle*, 6> colunas_;
    Vec2 tela_;
    double k_ = 1, regiao_alta_ = 0;
};
