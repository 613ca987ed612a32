// Hud is what lies over the world while a hero is in it: life and mana, where one is, the chat, the menu, the
// notices, and on a phone the stick to walk with. Every module reaches it through the game, and lives without
// it, since it comes last:
//
//   if (Hud* hud = jogo.hud()) hud->abrir_janela.emitir("inventory");
//   hud->toast_mostrar("Vale das Brumas", "Zona verde");
//   hud->confirmar("Abandonar esta missão?", [=, this] { abandonar(id); });
//
// Lines for the player's log need no HUD: `jogo.dizer`, and `jogo.negar` for what cannot be.
//
// It decides nothing: it shows the client's copy of the character and calls the modules of the game. Its
// parts are classes of their own in the folder hud, and `ajustar` gives them their places.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "cliente/jogo/hud/cantos.h"

class AntiBotUi;
class Avisos;
class BarraDeAcoes;
class BarraXp;
class Chat;
class ControlePad;
class Destaque;
class DialogoNpc;
class JanelasHud;
class Jogo;
class Joystick;
class MenuHud;
class Minimapa;
class PainelMissao;
class PainelRegiao;
class PainelUnidade;
class Popups;
class Rotulo;
class SocialHud;
class TravaToque;

struct Dito;

class Hud : public Controle {
  public:
    explicit Hud(Jogo& jogo);

    Jogo& jogo;
    const bool toque;  // fingers, not keyboard and mouse: settled when the game starts

    // A window is to open, or to close when it is open.
    Sinal<const std::string&> abrir_janela;
    // The player wants to leave the world for the screens before it.
    Sinal<> sair;
    Sinal<> despedir;  // his account too, and he is a guest: there he reads what he would lose

    // --- its parts; null until the HUD has entered the game ---

    Controle* raiz = nullptr;  // holds all of them, in units of the interface
    Cantos* cantos = nullptr;  // gives them their places
    PainelUnidade* unit = nullptr;
    PainelRegiao* regiao = nullptr;
    Chat* chat = nullptr;
    MenuHud* menu = nullptr;
    BarraXp* xp = nullptr;
    Avisos* avisos = nullptr;
    Joystick* joy = nullptr;  // only under fingers, like the next
    TravaToque* trava = nullptr;
    JanelasHud* janelas = nullptr;  // all windows
    Popups* popups = nullptr;       // small panels over them: cards of things, menus
    BarraDeAcoes* acoes = nullptr;
    DialogoNpc* conversa = nullptr;
    SocialHud* social = nullptr;
    Minimapa* minimapa = nullptr;
    PainelMissao* painel_missao = nullptr;
    Destaque* destaque = nullptr;
    ControlePad* pad = nullptr;
    AntiBotUi* antibot = nullptr;
    // Where the action bar is built; under fingers its slots join the groups of `trava`.
    Controle* barra = nullptr;

    // Your own panel, in its column of the screen (cantos.h).
    template <class T, class... A>
    T& pendurar(Canto onde, int ordem, A&&... a) {
        T& painel = cantos->criar<T>(std::forward<A>(a)...);
        cantos->por(painel, onde, ordem);
        return painel;
    }

    // --- telling the player something ---

    // Somebody means him: seen also while a phone's chat is folded.
    void chamar(std::string texto);
    void toast_mostrar(std::string titulo, std::string sub = "");
    void clarao(Cor cor, double segundos = 0.16);  // lightning
    // Asks; a newer question takes the place of one that has no answer yet.
    void confirmar(std::string texto, std::function<void()> ao_sim, std::string sim = "Sim",
                   std::string nao = "Cancelar");

    // --- other modules tell it ---

    void em_predio(bool dentro);
    // What lies open over all else: a question, a panel, a conversation or a window. Null: nothing does.
    Controle* na_frente() const;
    // Takes back the nearest thing: a place or an aim that he is choosing, else what lies open in front.
    bool voltar();  // false: there was nothing

    // --- layout ---

    // Gives everything its place for this screen and these settings.
    void ajustar();
    // Points of the screen per unit of the interface, and per unit of a window: a phone shrinks both.
    double escala_hud() const;
    Vec2 tela() const;  // the screen in units of the interface
    double escala_janelas() const;

    void ao_entrar() override;
    void ao_quadro(double dt) override;
    void ao_evento(Evento& e) override;

  private:
    void montar();
    void ligar_modulos();
    void ligar_janelas();
    void mostrar_fps();
    void tique();
    bool tecla(const Evento& e);  // teclas.cpp
    void ouvir(const std::string& tipo, const Valor& d);
    void escrever(const Dito& d);

    double desde_o_tique_ = 0;
    Rotulo* fps_ = nullptr;
};
