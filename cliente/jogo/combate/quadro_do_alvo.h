// QuadroDoAlvo tells whom the player faces: the monster that he has chosen, else the player; how strong it is
// for him, and what life it has left. Bosses have a bar of their own.
#pragma once

#include <optional>
#include <string>

#include "motor/palco/controles/arranjos.h"

class BarraV3;
class Botao;
class Hud;
class Rotulo;
class TextoRico;

class QuadroDoAlvo : public Painel {
  public:
    explicit QuadroDoAlvo(Hud& hud);
    void ao_quadro(double dt) override;

  private:
    struct Dados {
        std::string nome, jid, rotulo;  // `jid`: a player's
        std::string rosto;              // a monster's figure, a player's class
        double nivel = 1, hp = 0, max = 1;
        Cor cor = "#ffe3a3";
        bool elite = false, fauna = false;
        bool operator==(const Dados&) const = default;
    };
    std::optional<Dados> dados_do_alvo() const;
    void escrever(const Dados& d);
    void mostrar_rosto(const Dados& d);

    Hud& hud_;
    Dados escrito_;
    Controle* rosto_ = nullptr;
    TextoRico* nome_ = nullptr;
    BarraV3 *barra_ = nullptr, *caca_ = nullptr;  // of who fights, of who flees
    Botao* menu_ = nullptr;
};
