// Still to be built; until then it changes nothing and forbids nothing.
//
// SocialHud is friends, party and guild as the server tells them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/mapa/marcas.h"
#include "motor/palco/controles/controle.h"
#include "motor/valores/valor.h"

class Hud;

class SocialHud : public Controle {
  public:
    explicit SocialHud(Hud& hud) : hud_(hud) {}

    Valor amigos() const { return {}; }
    Valor grupo() const { return {}; }
    Valor guilda() const { return {}; }
    Valor regras() const { return {}; }     // the server's: guildaCusto, grupoMax, trocaItensMax, …
    void por_guilda(const Valor& /*g*/) {}  // after founding, leaving, a new level
    void jogador_menu(std::string /*jid*/, Vec2 /*ponto*/) {}
    void so_juri() {}  // its window shows the jury alone until it closes
    std::vector<MarcaDeMapa> marcas() const { return {}; }

  private:
    Hud& hud_;
};
