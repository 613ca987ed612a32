// A stage without a window, with one screen on it and a hand to press things.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "motor/palco/controles/controles.h"

// The events sent through mandar are followed by a frame, so a check right after a helper sees
// what the event did. palco is declared before tela, which is created from its root.
struct Mesa : testing::Test {
    Palco palco{{.largura = 800, .altura = 600, .janela = false}};
    Controle& tela = palco.raiz().criar<Controle>();

    Mesa() {
        tela.camada = 1;
        tela.cobrir();
    }

    void quadro(int quantos = 1) {
        for (int i = 0; i < quantos; ++i) palco.quadro(0.02);
    }
    static Ret na_tela(const Controle& c) { return {c.posicao_global(), c.tamanho()}; }

    void mandar(const Evento& e) {
        palco.enviar(e);
        quadro();
    }
    void mover(Vec2 para) { mandar(Evento::do_movimento(para, para - palco.ponteiro())); }
    // The frame comes first because a control just created may not have its place yet, and the
    // centre is read from that place.
    void clicar(const Controle& c) {
        quadro();
        const Vec2 onde = na_tela(c).meio();
        mover(onde);
        mandar(Evento::do_botao(onde, true));
        mandar(Evento::do_botao(onde, false));
    }
    void teclar(Tecla t, bool shift = false, bool ctrl = false, char32_t simbolo = 0) {
        Evento e = Evento::da_tecla(t, true, shift);
        e.ctrl = ctrl, e.simbolo = simbolo;
        mandar(e);
        e.baixo = false;
        mandar(e);
    }
    void digitar(const std::string& texto) { mandar(Evento::do_texto(texto)); }
    void dedo(int qual, Vec2 onde, bool baixo) { mandar(Evento::do_toque(qual, onde, baixo)); }
    // From 0 to 100 in 4 steps the finger is sent to 25, 50, 75 and 100, moving 25 each time. The
    // start itself is not sent, and 0 steps send nothing.
    void arrastar_dedo(Vec2 de, Vec2 ate, int passos) {
        for (int i = 1; i <= passos; ++i)
            mandar(Evento::do_arrasto(0, misturar(de, ate, double(i) / passos), (ate - de) / passos));
    }
};
