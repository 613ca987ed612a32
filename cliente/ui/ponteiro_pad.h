// PonteiroPad is the pointer that a gamepad moves over the screen. It presses, drags and scrolls what lies
// under it, like a mouse, and goes away a while after its last use. Where it comes to rest close to a button, it
// jumps onto it. Where something is to be written, the cross writes it, letter by letter. Who reads the gamepad
// derives from it: ControlePad in the world, PadDaEntrada on the way there.
#pragma once

#include <array>
#include <optional>
#include <string>

#include "motor/palco/controles/controle.h"

class Campo;

class PonteiroPad : public Controle {
  public:
    static constexpr int BOTOES = 17;

    // What the player has set for his gamepad, else what the table `game` says (`controleGamepad`).
    static Valor opcao(std::string_view chave, const Valor& padrao);

    // Played instead of what is plugged in: for tests.
    std::optional<Palco::Pad> emprestado;

    std::optional<Vec2> cursor() const;      // while it is shown
    // He has touched neither key nor mouse since he last used it. True for all screens that he comes to.
    bool na_mao() const { return na_mao_; }

    void desenhar(Pintor& p) override;
    void ao_evento_cru(Evento& e) override;

  protected:
    using Estados = std::array<bool, BOTOES>;

    PonteiroPad();

    static Valor do_jogador();
    const Palco::Pad* pad() const;  // null: none is plugged in, or the player wants none
    static Estados botoes_de(const Palco::Pad& pad);
    static Vec2 alavanca(const Palco::Pad& pad, bool direita);  // without its trembling at rest

    void mover(Vec2 alavanca, double dt);
    void apertar(bool baixo);              // what is held down follows the pointer
    void rolar(int para_cima, double dt);  // 1 or -1, in every frame while it scrolls; 0 when it rests
    void recolher();
    void ficar();  // it stays on the screen for now
    void ir(Vec2 onde);

    void tecla(Tecla t, bool baixo);
    void tecla(Tecla t) { tecla(t, true), tecla(t, false); }
    void pegar(const Palco::Pad* p);  // in every frame: is it in his hands?

    Campo* campo() const;  // where the cross writes now
    void escrever_com(const Estados& agora, const Estados& antes, double dt);

  private:
    void usar();
    void pousar();
    void outra_letra(const std::string& texto, int passo);

    Vec2 cursor_;
    bool posto_ = false, mostrando_ = false, segurando_ = false, andando_ = false;
    double ate_ = 0, rolou_ = 0;  // seconds of the stage's clock; until the next step of the wheel
    double segurada_ = 0;         // until a held direction writes again, in seconds
    static inline bool na_mao_ = false;
    int enviadas_ = 0;  // keys that are its own, and still to come by
};
