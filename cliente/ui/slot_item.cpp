/*
 * Paints an item slot and adds a second action to the button it derives from: asking for details.
 * A right click asks at once, a long touch after a short wait counted in ao_quadro, and both end
 * in the signal detalhes; other input goes on to Botao. desenhar layers ground, frame, icon and
 * texts from the public fields, so a change there shows at the next drawing.
 */
#include "cliente/ui/slot_item.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/ui/kit.h"

using namespace kit;

namespace {

constexpr double SEGURAR_S = 0.45;
constexpr double ARTE = 24;  // item pictures are drawn on so many art pixels

// The largest whole multiple of the art that fits, so that all its pixels are equal; else what there is room
// for.
double lado_do_icone(double espaco) {
    // A room of 50 gives 48. A room of 46 would give 24, less than 70% of it, so the icon fills 46
    // with unequal pixels instead.
    const double vezes = std::floor(espaco / ARTE);
    return vezes >= 1 && vezes * ARTE >= espaco * 0.7 ? vezes * ARTE : std::floor(espaco);
}

void desenhar_pessoa(Pintor& p, double lado) {
    const double k = lado / 48;
    const auto guarda = p.com(Transforma::escalar(k));
    p.caixa({16, 11, 16, 13}, {.fundo = CIANO.com_alfa(0.55), .raio = 6});
    p.caixa({12, 26, 24, 12}, {.fundo = CIANO.com_alfa(0.55), .raio = Quatro(8, 8, 0, 0)});
}

}  // namespace

SlotItem::SlotItem(double lado) : Botao("", EstiloDeBotao::novo({})) { por_minimo({lado, lado}); }

void SlotItem::ao_ponteiro(Evento& e) {
    if (e.tipo == Evento::Tipo::Botao && e.botao == Mouse::Direito) {
        // Press and release are both consumed, so Botao sees neither; details open on the press.
        e.consumir();
        if (e.baixo) detalhes.emitir();
        return;
    }
    Botao::ao_ponteiro(e);
}

void SlotItem::ao_quadro(double dt) {
    segurado_ = seguro() && em_toque() ? segurado_ + dt : 0;
    // With nobody listening the touch is left alone and still works as a normal press, however
    // long it lasts.
    if (segurado_ < SEGURAR_S || !detalhes.ligado()) return;
    segurado_ = 0;
    por_ativo(false), por_ativo(true);  // lifting the finger presses nothing now
    detalhes.emitir();
}

void SlotItem::desenhar(Pintor& p) {
    const Ret tudo = p.em_pixels(area());
    const bool cheio = item || icone;
    // Being chosen outranks rarity, and a slot without rarity gets a plain line.
    const Cor moldura = escolhido ? OURO : raridade.empty() ? LINHA : RAR(raridade);
    const double traco = tudo.w < 36 ? 1 : 2;

    caixa_em_degraus(p, tudo, 1, BORDA);
    const Ret dentro = tudo.crescido(-p.em_pixels(1));
    const Cor campo = item && !apagado ? ELEVADO : FILL.com_alfa(1);
    caixa_em_degraus(p, dentro, 1, misturar(campo, moldura, raridade.empty() ? 0 : 0.22), campo);
    if (sobre() || seguro()) caixa_em_degraus(p, dentro, 1, BRANCO.com_alfa(seguro() ? 0.14 : 0.08));
    borda_em_degraus(p, dentro, 1, sobre() && !escolhido ? misturar(moldura, BRANCO, 0.3) : moldura, traco);

    if (pessoa && !cheio) desenhar_pessoa(p, tudo.w);
    if (icone) {
        const double lado = lado_do_icone(std::min(tudo.w, tudo.h) - 2 * traco - 2);
        // Rounded down to whole pixels, so that the art does not blur between two.
        const Vec2 canto = ((tudo.tamanho() - Vec2(lado, lado)) / 2).piso();
        if (!apagado) p.imagem(icone, Ret(canto + Vec2(0, 2), {lado, lado}), {.cor = Cor(0, 0, 0, 0.35)});
        p.imagem(icone, Ret(canto, {lado, lado}), {.cor = Cor(1, 1, 1, apagado ? 0.35 : 1)});
    }

    const Letra numero{
        .fonte = Fontes::texto(900), .tamanho = 12, .cor = TEXTO, .contorno = BORDA, .contorno_largura = 1.5};
    // This canto is the member text; the corner point of the same name ended with the icon's
    // block.
    if (!canto.empty())
        escrever(p, canto, Ret(0, 0, tudo.w - 4, tudo.h - 1), numero, Alinhar::Fim, Alinhar::Fim);
    if (!canto_meio.empty()) {
        Letra grande = numero;
        grande.tamanho = 22, grande.cor = OURO;
        // Moves up 5 points when there is a footer, to leave it room.
        escrever(p, canto_meio, tudo.movido({0, rodape.empty() ? 0.0 : -5.0}), grande);
    }
    if (!rodape.empty()) {
        Letra pequena = numero;
        pequena.tamanho = 11, pequena.cor = APAGADO;
        escrever(p, rodape, Ret(0, 0, tudo.w, tudo.h - 3), pequena, Alinhar::Centro, Alinhar::Fim);
    }
}
