// Jogo is the game once a hero stands in the world: it makes every module of play and owns them all. They
// reach each other through its members.
//
//   auto& jogo = palco().raiz().criar<Jogo>();
//   jogo.jid = "p17", jogo.nivel = 4;
//   jogo.iniciar(Ator::heroi_de(ficha), {320, 645}, "down");
//   jogo.jogador->nome = "Lia";
//   jogo.criar<Hud>(jogo);                  // the last child; it calls por_hud
//
// The order in which `iniciar` makes the modules is a rule of the game: in that order they get their frames
// and stand in every list of hooks, so that, for one, the party's protection is the last to reduce a blow.
// A new module is one member here and one line there. A member is null until its turn has come.
#pragma once

#include <optional>
#include <string>
#include <tuple>

#include "motor/palco/visual.h"

class CameraJogo;
class Clima;
class EfeitosOutros;
class Hud;
class Jogador;
class Mundo;
class NetJogo;
class Outros;

class Jogo : public Visual {
  public:
    NetJogo* net = nullptr;
    Mundo* mundo = nullptr;
    Jogador* jogador = nullptr;
    CameraJogo* camera = nullptr;
    Clima* clima = nullptr;
    Outros* outros = nullptr;
    EfeitosOutros* fx_outros = nullptr;

    std::string jid;  // this character among the players in the world: "p" and its number
    int nivel = 1;    // the level at which it came in

    // Builds everything and mounts the world around `pos`, the hero's feet. Jogo has its place in the tree.
    void iniciar(const std::string& cid, Vec2 pos, const std::string& dir = "down");

    // Null before there is one.
    Hud* hud() const { return hud_.get(); }
    void por_hud(Ref<Hud> hud) { hud_ = std::move(hud); }

    // The hero's looks follow its class, level and skin.
    void trocar_skin();

    // The setting for weak phones.
    static bool modo_leve();
    // Sets how many frames a second are drawn at most; again whenever light mode is switched.
    static void aplicar_fps();

    void ao_quadro(double dt) override;

  private:
    // How near the world is seen and how strong its colours are, as the player has set it.
    void mostrar_como_escolhido();

    Ref<Hud> hud_;
    std::string zoom_;
    std::optional<std::tuple<std::string, double, bool>> cores_;
};
