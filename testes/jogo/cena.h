// A stage without a window, with a clock that the test moves, tables of its own and one hero on open ground.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/jogo.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "motor/palco/palco.h"

struct CenaDeTeste : testing::Test {
    static constexpr double QUADRO = 1.0 / 60;

    // One for all tests: the line to the server stays with the loop on which it was made.
    static inline int64_t us = 1'000'000;
    static Laco& o_laco() {
        static thread_local Laco unico{[] { return Monotonico{us / 1000}; }};
        return unico;
    }
    Laco& laco = o_laco();
    Palco palco{{.largura = 800, .altura = 600, .janela = false}};

    CenaDeTeste() {
        estado().character = dic();
        for (const char* t : {"game", "servidor", "classes", "characters", "items", "masmorras"}) dados().trocar(t, dic());
    }
    void quadros(int n, double dt = QUADRO) {
        for (int i = 0; i < n; ++i) {
            us += static_cast<int64_t>(dt * 1e6);
            palco.quadro(dt);
        }
    }
    void segundos(double s) { quadros(static_cast<int>(std::lround(s / QUADRO))); }
    void tecla(Tecla t, bool baixo) { palco.enviar(Evento::da_tecla(t, baixo)); }
};
