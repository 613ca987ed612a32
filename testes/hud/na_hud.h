// The HUD over an empty world, for tests: no server, no map, a stage without a window.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>

#include "cliente/base/config_jogo.h"
#include "cliente/base/estado.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/jogo.h"
#include "comum/dados.h"
#include "motor/palco/robo.h"

struct NaHud : testing::Test {
    explicit NaHud(bool toque = false, int largura = 1280, int altura = 720)
        : palco(abrir(toque, largura, altura)), jogo(palco.raiz().criar<Jogo>()), hud(jogo.criar<Hud>(jogo)) {
        robo.passo = 0.02;
        quadro(2);
    }
    // The environment belongs to the whole process, so a touch test would otherwise leave its
    // settings to the next one.
    ~NaHud() override { unsetenv("ORV_TOQUE"), unsetenv("ORV_DPR"); }

    void quadro(int n = 1) {
        for (int i = 0; i < n; ++i) palco.quadro(0.02);
    }
    void teclar(Tecla t) {
        palco.enviar(Evento::da_tecla(t, true));
        palco.enviar(Evento::da_tecla(t, false));
        quadro();
    }
    Ret na_tela(const Controle& c) { return c.transforma_global().caixa(c.area()); }

    Palco palco;
    Jogo& jogo;
    Hud& hud;
    Robo robo{palco};

  private:
    static Palco::Opcoes abrir(bool toque, int largura, int altura) {
        if (toque) setenv("ORV_TOQUE", "1", 1), setenv("ORV_DPR", "1", 1);
        config().s = dic();
        estado().character = dic();
        for (const char* t : {"game", "world", "regions", "classes", "items", "notas", "audio"})
            dados().trocar(t, dic());
        return {.largura = largura, .altura = altura, .janela = false};
    }
};

struct NoToque : NaHud {
    NoToque() : NaHud(true, 1280, 720) {}
};
