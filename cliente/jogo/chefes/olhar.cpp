#include "cliente/jogo/chefes/olhar.h"

#include <algorithm>
#include <cmath>

#include "cliente/jogador/jogador.h"
#include "cliente/jogo/chefes/chefe.h"
#include "cliente/jogo/hud/chat.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/camera_jogo.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "motor/palco/palco.h"

namespace {

constexpr double METADE = 0.5, DA_TELA = 0.28, DEVAGAR_S = 0.7;
constexpr double SOB_OS_QUADROS = 0.05;  // of a phone that stands: its frames are above, and the boss's too
constexpr double SOB_OS_PES = 6;
constexpr double TESTA = 10;             // between its head and its bar
constexpr double SINAL = 48;             // so high over its head stands what lucid eyes see
constexpr double OS_DOIS = 12 * TILE;    // so much is to be seen below its bar

}  // namespace

Olhar::Olhar(const Chefe& c) : c_(c) {
    por_prioridade(1);  // after the hero's step
    posicao = c.jogo.jogador->posicao;
    c.jogo.camera->alvo = this;
}

// Who is freed is known to nobody any more: the camera follows nothing by now.
void Olhar::ao_sair() {
    if (c_.jogo.camera->alvo) return;
    c_.jogo.camera->alvo = c_.jogo.jogador;
    c_.jogo.camera->aplicar();
}

// A phone that lies has no room for both of them: it sees the fight from farther off.
void Olhar::afastar() const {
    const Vec2 janela = palco().pixels();
    if (!c_.jogo.hud() || !c_.jogo.hud()->toque || janela.y > janela.x) return;
    double& zoom = c_.jogo.camera->zoom;
    while (zoom > 1 && (janela.y - c_.barra) / zoom < OS_DOIS) zoom -= 0.5;
}

// So far below the middle he may stand before words cover him, with the view moved to that side.
double Olhar::ate_as_palavras(double lado) const {
    const Hud* hud = c_.jogo.hud();
    const Vec2 janela = palco().pixels();
    const double zoom = c_.jogo.camera->zoom, ponto = palco().escala();
    if (!hud || !hud->chat) return janela.y / zoom;
    const double y = hud->chat->palavras_sob((janela.x / 2 - lado * zoom) / ponto) * ponto;
    return std::max(0.0, (y - janela.y / 2) / zoom - SOB_OS_PES);
}

void Olhar::ao_quadro(double dt) {
    afastar();
    const CameraJogo& camera = *c_.jogo.camera;
    const Vec2 eu = c_.jogo.jogador->posicao, tela = camera.visivel().tamanho(), cabeca = c_.m->cabeca() - eu;
    Vec2 quer = cabeca * METADE, visto = tela * DA_TELA;
    if (tela.y > tela.x) quer.y -= tela.y * SOB_OS_QUADROS;
    const double acima = TESTA + (JS::v(c_.def["visaoLucida"]) ? SINAL : 0);
    quer.y = std::min(quer.y, cabeca.y + tela.y / 2 - c_.barra / camera.zoom - acima);
    quer = {std::clamp(quer.x, -visto.x, visto.x), std::clamp(quer.y, -visto.y, visto.y)};
    quer.y = std::max(quer.y, -ate_as_palavras(quer.x));
    const Ret a_vista(quer - tela / 2, tela);
    if (!a_vista.contem(cabeca) && !a_vista.contem(c_.m->pos - eu))
        quer = {};  // it would show neither of them well
    passo_ += (quer - passo_) * (1 - std::exp(-dt / DEVAGAR_S));
    posicao = eu + passo_;
}
