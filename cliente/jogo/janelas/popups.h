// Popups are small panels at a point of the screen, above all windows: the card of a thing, what can be done
// with a player, a choice.
//
//   auto& cartao = hud.popups->abrir({.especie = "cartao", .ponto = canto, .janela = "inventory", .largura = 236});
//   rot(cartao, nome, 14, TEXTO, 800);                             // empty: fill it
//   hud.popups->menu(ponto, "Brás", "Nível 24 · Cruzado", {{"Trocar itens", [=] { … }}, {"Já é seu amigo"}});
//
// They stay on the screen and scroll when they are taller than it. A press outside closes them, so do Esc,
// the next one of their kind, and the window that opened them when it goes.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "motor/palco/controles/arranjos.h"

class Hud;

class Popups : public Controle {
  public:
    explicit Popups(Hud& hud);

    struct Feitio {
        std::string especie;
        Vec2 ponto;                // on the screen, as `para_global` gives it
        std::string janela = {};   // closes with it
        double largura = 0;        // 0: as wide as its content
        bool no_meio = false;      // its middle lies there, not its corner
        bool veu = false;          // all behind it is dimmed: for a moment that is worth seeing
        Cor risco = TRANSPARENTE;  // a line along its upper edge
    };
    Coluna& abrir(Feitio f);
    // Below what scrolls, always in view: prices and buttons of the panel that was opened last.
    Coluna& pe() const;
    struct Item {
        std::string texto;
        std::function<void()> acao = {};  // without one it is only read
    };
    void menu(Vec2 ponto, std::string titulo, std::string sub, std::vector<Item> itens, double largura = 0);

    bool aberto(std::string_view especie) const;
    Controle* da_frente() const;                 // null: none is open
    bool fechar(std::string_view especie = {});  // false: there was none
    // The press that is being answered has closed one: a button that opens it should leave it so.
    bool fechou_agora(std::string_view especie) const { return especie == fechado_; }

    void ao_evento_cru(Evento& e) override;

  private:
    class Cartao;
    std::vector<Ref<Cartao>> abertos_;
    std::string fechado_;  // by the last press
    Hud& hud_;
};
