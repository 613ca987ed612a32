// ControlePad plays the game with a gamepad. Its buttons press the same keys as a keyboard, its left stick
// walks, its right one moves a pointer that clicks and scrolls in every window.
//
// Which button does what stands in the table `game` (`controleGamepad`); the player's own choice, made in the
// window "controlePad", goes before it.
#pragma once

#include <array>
#include <functional>
#include <optional>
#include <span>
#include <string>

#include "motor/palco/controles/controle.h"

class Hud;

class ControlePad : public Controle {
  public:
    static constexpr int BOTOES = 17;

    // What a button can do. Without a key it clicks where the pointer stands.
    struct Acao {
        std::string_view id, nome;
        Tecla tecla = Tecla::Nenhuma;
    };
    static std::span<const Acao> acoes();

    explicit ControlePad(Hud& hud);

    // --- what the player has set ---

    static Valor botoes();  // action → number of its button; -1: none
    static Valor opcao(std::string_view chave, const Valor& padrao);
    static void mudar(std::string_view chave, const Valor& valor);  // null: as the table says
    // That button does this and nothing else; -1 takes the action's button away.
    static void trocar(std::string_view acao, int botao);
    static std::string nome_do_botao(int botao);

    static std::string aparelho();  // the name of the one that is plugged in, or ""
    // The next button that goes down is told to this and does nothing else.
    void esperar_botao(std::function<void(int botao)> f) { esperando_ = std::move(f); }

    // Played instead of what is plugged in: for tests.
    std::optional<Palco::Pad> emprestado;

    std::optional<Vec2> cursor() const;  // the pointer, while it is shown

    void ao_quadro(double dt) override;
    void ao_evento(Evento& e) override;
    void desenhar(Pintor& p) override;

  private:
    using Estados = std::array<bool, BOTOES>;

    void entregar(const Estados& agora);
    bool rolar(const Estados& agora, const Valor& mapa, double dt);
    void andar(Vec2 v);
    void mover_cursor(Vec2 v, double dt);
    void agir(const Estados& agora, const Valor& mapa);
    void clicar();
    void usar_cursor();
    void largar();

    Hud& hud_;
    std::function<void(int)> esperando_;
    Estados antes_{};
    Vec2 cursor_;
    bool posto_ = false, mostrando_ = false, andando_ = false;
    double ate_ = 0, rolou_ = 0;  // seconds of the stage's clock
};
