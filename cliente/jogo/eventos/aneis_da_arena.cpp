/*
 * Draws a flattened ring at the feet of each player of the event. mostrar turns the event's record
 * into colours by player id, and desenhar looks up the current positions each time, so the rings
 * follow without a new record.
 */
#include "cliente/jogo/eventos/aneis_da_arena.h"

#include "cliente/jogador/jogador.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/outros/outros.h"
#include "cliente/ui/kit.h"
#include "motor/palco/pintor.h"

namespace {

constexpr int SOB_AS_FIGURAS = -38;

void anel(Pintor& p, Vec2 pe, Cor cor, bool eu) {
    // Squeezes the circle to 0.55 of its height: radius 17 becomes 9.35 upwards. The result is
    // held in g for the rest of the function.
    const auto g = p.com(Transforma::mover(pe) * Transforma{{1, 0}, {0, 0.55}, {}});
    p.disco({}, 17, cor.com_alfa(0.3));
    // The wider dark ring goes first and leaves an edge of 1.25 on each side of the colour.
    p.anel({}, 17, kit::BORDA.com_alfa(0.6), 6);
    p.anel({}, 17, cor, 3.5);
    if (eu) p.anel({}, 21.5, kit::BORDA.com_alfa(0.6), 5), p.anel({}, 21.5, BRANCO, 2.5);
}

}  // namespace

AneisDaArena::AneisDaArena(Jogo& jogo) : jogo_(jogo) { ordem = SOB_AS_FIGURAS; }

// The hunter is red, as the red team is.
void AneisDaArena::mostrar(const Valor& eu) {
    const bool vermelho = eu["time"].vista() == "vermelho" || eu["papel"].vista() == "cacador";
    minha_ = vermelho ? VERMELHO : AZUL;
    deles_.clear();
    for (const Valor& jid : eu["aliados"].elementos()) deles_[jid.texto()] = minha_;
    // Written after the allies, so an id in both lists gets the enemy colour.
    for (const Valor& jid : eu["inimigos"].elementos()) deles_[jid.texto()] = vermelho ? AZUL : VERMELHO;
}

void AneisDaArena::desenhar(Pintor& p) {
    if (jogo_.cena().tipo != Cena::Tipo::Mundo) return;
    for (const auto& [jid, cor] : deles_)
        if (const auto pe = jogo_.outros->onde(jid)) anel(p, *pe, cor, false);
    anel(p, jogo_.jogador->posicao, minha_, true);
}
