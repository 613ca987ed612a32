/*
 * Paints three small interface pieces, two round and one a diamond, each centred in its control
 * and sized by half its shorter side. Shapes go down from largest to smallest, so each leaves a
 * rim of the one beneath, and changing the order would cover the inner ones.
 */
#include "cliente/jogo/habilidades/pecas_de_skills.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "cliente/base/fontes.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"

using namespace kit;

namespace {

constexpr int RAIOS = 26;

void losango(Pintor& p, Vec2 meio, double s, Cor cor) {
    p.poligono({meio - Vec2(0, s), meio + Vec2(s, 0), meio + Vec2(0, s), meio - Vec2(s, 0)}, cor);
}

double raio(const Controle& c) { return std::min(c.tamanho().x, c.tamanho().y) / 2; }

}  // namespace

void Emblema::desenhar(Pintor& p) {
    const double r = raio(*this);
    const Vec2 c = area().meio();
    p.disco(c, r, BORDA);
    p.disco(c, r - 2, METAL);
    p.disco(c, r - 4, BORDA);
    p.disco(c, r - 6, ELEVADO);
    for (int i = 0; i < RAIOS; ++i) {
        // The rays stand 360 / 26, about 13.8 degrees, apart, and leave the middle free for the
        // star.
        const Vec2 d = Vec2::do_angulo(2 * std::numbers::pi * i / RAIOS, 1);
        p.linha(c + d * 14, c + d * (r - 12), CLARO.com_alfa(0.35), 2);
    }
    p.anel(c, r - 9, LINHA, 3);
    escrever(p, "✦", area(), {.fonte = Fontes::texto(800), .tamanho = 30, .cor = OURO, .sombra = BORDA});
}

void Bolota::desenhar(Pintor& p) {
    const double r = raio(*this);
    const Vec2 c = area().meio();
    p.disco(c, r, BORDA);
    p.disco(c, r - 2, ligada ? OURO : LINHA);
    p.disco(c, r - 4, ligada ? ELEVADO : SLOT);
    if (icone) imagem_redonda(p, icone, c, r - 4, BRANCO.com_alfa(apagada ? 0.5 : 1));
    if (!texto.empty())
        escrever(p, texto, area(),
                 {.fonte = Fontes::texto(800), .tamanho = 18, .cor = TEXTO, .sombra = BORDA});
}

void Cristal::desenhar(Pintor& p) {
    // The 4 held back make room for the halo: with a side of 40, s is 16 and the halo of a chosen
    // one reaches 20, just the edge.
    const double s = raio(*this) - 4;
    const Vec2 c = area().meio();
    if (escolhido) losango(p, c, s + 4, "#ffd97a");
    losango(p, c, s + 2, BORDA);
    losango(p, c, s, escuro);
    losango(p, c, 0.6 * s, claro);
}
