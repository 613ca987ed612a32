// ControlePad plays the game with a gamepad. Its buttons press the same keys as a keyboard, its left stick
// walks, its right one moves a pointer that clicks and scrolls in every window. What opens has the pointer at once
// and keeps it; no skill is cast while it lies there. B takes back the nearest thing.
//
// Which button does what stands in the table `game` (`controleGamepad`); the player's own choice, made in the
// window "controlePad", goes before it.
#pragma once

#include <functional>
#include <span>
#include <string>

#include "cliente/ui/ponteiro_pad.h"

class Hud;

class ControlePad : public PonteiroPad {
  public:
    // What a button can do. Without a key it clicks where the pointer stands.
    struct Acao {
        std::string_view id, nome;
        Tecla tecla = Tecla::Nenhuma;
        bool na_luta = false;  // not while the pointer lies on a window
    };
    static std::span<const Acao> acoes();

    explicit ControlePad(Hud& hud);

    // --- what the player has set ---

    static Valor botoes();  // action → number of its button; -1: none
    static void mudar(std::string_view chave, const Valor& valor);  // null: as the table says
    // That button does this and nothing else; -1 takes the action's button away.
    static void trocar(std::string_view acao, int botao);
    static std::string nome_do_botao(int botao);
    // What a screen writes where that key does something: the gamepad's button, while he plays with it; nothing
    // if it has none.
    std::string escrita(const std::string& tecla) const;

    static std::string aparelho();  // the name of the one that is plugged in, or ""
    // The next button that goes down is told to this and does nothing else.
    void esperar_botao(std::function<void(int botao)> f) { esperando_ = std::move(f); }

    void ao_quadro(double dt) override;
    void ao_evento(Evento& e) override;

  private:
    void nomear_teclas() const;
    void entregar(const Estados& agora);
    int rolando(const Estados& agora, const Valor& mapa) const;
    void andar(Vec2 v);
    void agir(const Estados& agora, const Valor& mapa);
    bool voltar(const Estados& agora, const Valor& mapa);
    void acompanhar();
    bool em_janela() const;  // the pointer lies on something that is open
    void largar();

    Hud& hud_;
    std::function<void(int)> esperando_;
    Estados antes_{};
    bool andando_ = false;
    int clicando_ = -1;  // the button that holds the pointer down
    const void* na_frente_ = nullptr;  // in the last frame; by now it may be gone
    bool abriu_ = false;               // in that frame
};
