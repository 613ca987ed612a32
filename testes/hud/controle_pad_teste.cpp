// A gamepad: its buttons are keys, its sticks walk and move a pointer, and the player says which button does
// what.
#include "cliente/jogo/hud/controle_pad.h"

#include "cliente/base/tela.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/janelas/janelas.h"
#include "testes/hud/na_hud.h"

namespace {

// These are indexes into `pad.botoes`.
enum { A, B, X, Y, SELECT = 8, START = 9, CIMA = 12, BAIXO = 13 };

struct ComPad : NaHud {
    ControlePad& controle = *hud.pad;
    Palco::Pad pad{0, "Virtual", {}, {}};

    ComPad() {
        const Valor botoes = dic({{"atacar", A}, {"inventario", X}, {"mapa", SELECT}, {"menu", START}});
        dados().trocar("game", dic({{"controleGamepad", dic({{"botoes", botoes}})}}));
        por();
    }
    // Lends the gamepad as it is now. A change to `pad` must be followed by this call, or the game
    // does not see it.
    void por(int quadros = 2) {
        controle.emprestado = pad;
        quadro(quadros);
    }
    // Press and release each get frames of their own; within a single frame the button would never
    // be seen down.
    void apertar(int botao) {
        pad.botoes[botao] = true, por();
        pad.botoes[botao] = false, por();
    }
    bool aberta(const char* janela) const { return hud.janelas->aberta(janela) != nullptr; }
    // Bends the right stick until the pointer stands there.
    void apontar(Vec2 onde) {
        // Steers by what is still missing. From 60 away on the stick is bent fully, at 30 by half,
        // so the pointer slows down instead of running past. Until there is a pointer, the middle
        // of the screen is taken as its place. It gives up after 300 frames.
        for (int i = 0; i < 300; ++i) {
            const Vec2 falta = onde - controle.cursor().value_or(palco.tamanho() / 2);
            if (controle.cursor() && falta.comprimento() < 4) break;
            const Vec2 v = (falta / 60).limitado(1);
            pad.eixos[2] = v.x, pad.eixos[3] = v.y;
            por(1);
        }
        pad.eixos[2] = pad.eixos[3] = 0, por();
    }
};

TEST_F(ComPad, BotoesSaoTeclasEOCursorApertaOQueSeVe) {
    // `apontar` bends the stick less and less as it gets near, and a dead zone would swallow those
    // last small movements.
    config().s = dic({{"gamepad", dic({{"zonaMorta", 0.0}})}});
    apertar(SELECT);
    EXPECT_TRUE(aberta("map"));
    apertar(START);
    EXPECT_FALSE(aberta("map"));

    hud.janelas->abrir("settings");
    quadro(2);
    const Visual* x = robo.achar("✕");
    ASSERT_TRUE(x);
    apontar(robo.lugar(*x).meio());
    apertar(A);
    EXPECT_FALSE(aberta("settings")) << "with the pointer on the screen, the attack button clicks";

    quadro(300);
    EXPECT_FALSE(controle.cursor()) << "at rest it goes away";
}

// The button stays down in `pad` while `apontar` lends it again and again, which makes this a
// drag. The pointer may stop up to 4 short of its target, so the test asks for only 40 of the 80.
TEST_F(ComPad, OQueOCursorSeguraVaiComEle) {
    config().s = dic({{"gamepad", dic({{"zonaMorta", 0.0}})}});
    hud.janelas->abrir("settings");
    quadro(2);
    const auto titulo = [this] { return robo.lugar(*robo.achar("Configurações")).meio(); };
    const Vec2 de = titulo(), para = de + Vec2(-80, 0);
    apontar(de);
    pad.botoes[A] = true, por();
    apontar(para);
    pad.botoes[A] = false, por();
    EXPECT_LT(titulo().x, de.x - 40);
}

// Waiting takes one press and keeps it from the game. A button belongs to one action: giving
// SELECT to `personagem` leaves `mapa` with -1. Emptying the player's own choices brings the
// table's back.
TEST_F(ComPad, UmBotaoFazUmaCoisaSo) {
    int ouviu = -1;
    controle.esperar_botao([&](int b) { ouviu = b; });
    apertar(SELECT);
    EXPECT_EQ(ouviu, SELECT);
    EXPECT_FALSE(aberta("map")) << "the button that was waited for does nothing else";

    ControlePad::trocar("personagem", SELECT);
    EXPECT_EQ(ControlePad::botoes()["mapa"].real(), -1);
    apertar(SELECT);
    EXPECT_TRUE(aberta("character"));
    ControlePad::mudar("botoes", {});
    EXPECT_EQ(ControlePad::botoes()["mapa"].real(), SELECT) << "back to the table's own";
}

TEST_F(ComPad, QuemJogaComEleLeOsSeusBotoesEVoltaComB) {
    hud.janelas->abrir("settings");
    apertar(B);
    EXPECT_FALSE(aberta("settings"));
    // `escrita` goes from the key to the action and on to its button: space attacks, and attacking
    // is on A.
    EXPECT_EQ(controle.escrita("Esp"), "A");
    EXPECT_EQ(controle.escrita("T"), "") << "no button does this";
    ControlePad::trocar("interagir", Y), por();
    // A key in brackets becomes its button, here the Y just given to `interagir`. Where no button
    // does it, as with T below, the brackets vanish too.
    EXPECT_EQ(sem_teclas("Pescar (F)"), "Pescar (Y)");
    EXPECT_EQ(sem_teclas("{botão direito ou |}{Esc|nada} sai."), "B sai.");
    EXPECT_EQ(sem_teclas("{Enter|Toque} para conversar (T)"), "Clique para conversar");
    apertar(B);
    EXPECT_FALSE(aberta("settings")) << "what is closed stays closed";

    robo.tecla("M");
    EXPECT_EQ(controle.escrita("Esp"), "Esp") << "back at the keyboard";
    EXPECT_EQ(sem_teclas("Pescar (F)"), "Pescar (F)");
    // Braces hold the wording for keys, then the one for touch, and either may be empty. The
    // second pair therefore gives ", ou Esc," at the keyboard and nothing on touch.
    const std::string diz = "Cais (F): {aperte F|toque no botão}{, ou Esc,|} e desça.";
    EXPECT_EQ(sem_teclas(diz), "Cais (F): aperte F, ou Esc, e desça.");
    setenv("ORV_TOQUE", "1", 1);
    EXPECT_EQ(sem_teclas(diz), "Cais: toque no botão e desça.");
}

// The node `Ouve` notes each key press that reaches the game. With the map open, neither the
// potion's button nor A may get through; once B has closed it, the same two arrive as space and Q.
TEST_F(ComPad, OQueAbreTemOCursorEEnquantoIssoNadaLuta) {
    ControlePad::trocar("pocaoVida", 14);
    std::vector<Tecla> ouvidas;
    struct Ouve : No {
        std::vector<Tecla>& o;
        explicit Ouve(std::vector<Tecla>& ouvidas) : o(ouvidas) {}
        void ao_evento_cru(Evento& e) override {
            if (e.tipo == Evento::Tipo::Tecla && e.baixo) o.push_back(e.tecla);
        }
    };
    jogo.criar<Ouve>(ouvidas);
    apertar(SELECT);
    ouvidas.clear();
    // Longer than the 300 frames after which a resting pointer is gone when no window is open.
    quadro(400);
    ASSERT_TRUE(controle.cursor()) << "A must not strike while he reads";
    const Ret janela = robo.lugar(*hud.janelas->aberta("map"));
    EXPECT_TRUE(janela.contem(*controle.cursor()));
    apertar(14), apertar(A);
    EXPECT_TRUE(ouvidas.empty());

    apertar(B);
    EXPECT_FALSE(aberta("map") || controle.cursor());
    apertar(A), apertar(14);
    EXPECT_EQ(ouvidas, (std::vector{Tecla::Espaco, Tecla::Q}));
}

TEST_F(ComPad, PertoDeUmBotaoOCursorPousaNele) {
    config().s = dic({{"gamepad", dic({{"zonaMorta", 0.0}})}});
    hud.janelas->abrir("settings");
    quadro(2);
    const Ret x = robo.lugar(*robo.achar("✕"));
    // The target lies 10 outside the button and `apontar` stops within 4 of it, so aim alone would
    // leave the pointer outside.
    apontar({x.x - 10, x.meio().y});
    EXPECT_TRUE(x.contem(*controle.cursor()));
}

TEST_F(ComPad, QuemOTiraDaTomadaParaDeAndar) {
    auto& eu = jogo.criar<Jogador>();
    jogo.jogador = &eu;
    // The small part is dropped and the large one kept as it is: (0.2, 0.9) walks as (0, 0.9).
    pad.eixos[0] = 0.2F, pad.eixos[1] = 0.9F, por();
    EXPECT_EQ(eu.joystick, Vec2(0, pad.eixos[1])) << "a little aside is no direction";
    pad.eixos[0] = pad.eixos[1] = 0, pad.botoes[CIMA] = true, por();
    EXPECT_EQ(eu.joystick, Vec2(0, -1));
    // Without a gamepad the last direction must be cleared, or he would walk on by himself.
    controle.emprestado.reset(), quadro(2);
    EXPECT_TRUE(eu.joystick.nulo());

    // A stick under the finger is not disturbed by a gamepad that lies there.
    pad.botoes[CIMA] = false, por();
    eu.joystick = {1, 0}, por();
    EXPECT_EQ(eu.joystick, Vec2(1, 0));
    jogo.jogador = nullptr;
}

}  // namespace
