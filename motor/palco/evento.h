// Evento is one thing that the player did: a key, a touch, a turn of the wheel.
//
// It passes four stages; whoever uses it consumes it, and nobody after that sees it:
//   1. `ao_evento_cru` of every node: layers over all input, such as dragging lists by finger
//   2. `ao_ponteiro` of the thing under the pointer, then of its parents; a press holds the pointer until the
//      button or finger lifts
//   3. `ao_tecla` of the thing that has the focus: keys and typed text
//   4. `ao_evento` of every node: shortcuts and clicks into the world
//
//   void ao_evento(Evento& e) override {
//       if (e.apertou(Tecla::F)) abrir(), e.consumir();
//   }
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "motor/palco/geometria.h"

// A physical key, by its place on the keyboard: W, A, S and D lie together whatever the layout. The numbers
// are those of the USB keyboard page.
// clang-format off
enum class Tecla : uint16_t {
    Nenhuma = 0,
    A = 4, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    N1 = 30, N2, N3, N4, N5, N6, N7, N8, N9, N0,
    Enter = 40, Esc, Apagar, Tab, Espaco, Menos, Igual,
    CapsLock = 57, F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    PrintScreen = 70, ScrollLock, Pausa, Inserir, Inicio, PaginaAcima, Delete, Fim, PaginaAbaixo,
    Direita = 79, Esquerda, Baixo, Cima,
    PadEnter = 88,
    CtrlEsq = 224, ShiftEsq, AltEsq, MetaEsq, CtrlDir, ShiftDir, AltDir, MetaDir,
};
// clang-format on
// "A", "1", "F5", "ESC", "SPACE", "ENTER", "SHIFT" …: the names that tables use. Any case; unknown gives
// Nenhuma.
std::string nome_da_tecla(Tecla t);
Tecla tecla_de_nome(std::string_view nome);

enum class Mouse : uint8_t { Nenhum, Esquerdo, Meio, Direito };  // its buttons; Botao is a control

struct Evento {
    enum class Tipo : uint8_t {
        Tecla,      // `tecla`, `baixo`, `repetida`, modifiers
        Texto,      // `texto`: what was typed, accents composed
        Botao,      // `botao`, `baixo`, `pos`, `cliques`
        Movimento,  // `pos`, `movimento`
        Roda,       // `roda`: steps, x to the right, y up; `pos`
        Toque,      // `dedo`, `baixo`, `pos`
        Arrasto,    // `dedo`, `pos`, `movimento`
        Pinca,      // `fator` by which two fingers grew apart; `pos` between them
        PadBotao,   // `pad`, `indice`, `baixo`
        PadLigado,  // `pad`, `baixo`: plugged in or out; `texto` its name
        Foco,       // `baixo`: the window got the keyboard or lost it
        Voltar,     // the phone's back gesture, or somebody closes the window
    };

    Tipo tipo;
    bool baixo = false;        // pressed, not released
    bool repetida = false;     // the keyboard's own repetition of a held key
    bool vem_do_dedo = false;  // the first finger, arriving once more as mouse
    bool shift = false, ctrl = false, alt = false;
    Tecla tecla = Tecla::Nenhuma;
    char32_t simbolo = 0;  // the letter that the layout gives the key: for Ctrl+C and the like
    Mouse botao = Mouse::Nenhum;
    int dedo = -1, cliques = 1, pad = -1, indice = -1;
    Vec2 pos;        // where in the window, in interface points
    Vec2 local;      // the same in the space of the Visual that is being asked
    Vec2 movimento;  // since the last event of this pointer
    Vec2 roda;
    double fator = 1;
    std::string texto;

    bool apertou(Tecla t) const { return tipo == Tipo::Tecla && baixo && !repetida && tecla == t; }
    bool clicou(Mouse b = Mouse::Esquerdo) const { return tipo == Tipo::Botao && baixo && botao == b; }
    bool soltou(Mouse b = Mouse::Esquerdo) const { return tipo == Tipo::Botao && !baixo && botao == b; }

    void consumir() { consumido_ = true; }
    bool consumido() const { return consumido_; }

    static Evento da_tecla(Tecla t, bool baixo, bool shift = false);
    static Evento do_botao(Vec2 pos, bool baixo, Mouse b = Mouse::Esquerdo);
    static Evento do_movimento(Vec2 pos, Vec2 movimento = {});
    static Evento da_roda(Vec2 pos, double passos);
    static Evento do_toque(int dedo, Vec2 pos, bool baixo);
    static Evento do_arrasto(int dedo, Vec2 pos, Vec2 movimento);
    static Evento do_texto(std::string texto);

  private:
    bool consumido_ = false;
};
