/*
 * Once per frame this turns the gamepad into pointer, press and back; the previous button states
 * are kept so that B acts only on the frame it goes down.
 */
#include "cliente/entrada/pad_da_entrada.h"

namespace {

enum { A = 0, B = 1, CIMA = 12, BAIXO };

}  // namespace

PadDaEntrada::PadDaEntrada() { nome = "PadDaEntrada"; }

void PadDaEntrada::ao_quadro(double dt) {
    const Palco::Pad* p = pad();
    pegar(p);
    if (!p) {
        antes_ = {};
        return recolher();
    }
    const Estados agora = botoes_de(*p);
    mover((alavanca(*p, false) + alavanca(*p, true)).limitado(1), dt);
    apertar(agora[A]);
    if (agora[B] && !antes_[B]) tecla(Tecla::Esc);
    if (campo())
        escrever_com(agora, antes_, dt);
    else
        rolar(cursor() ? agora[CIMA] - agora[BAIXO] : 0, dt);
    antes_ = agora;
}
