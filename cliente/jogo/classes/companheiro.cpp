/*
 * Moves whoever fights beside the hero, frame by frame. It picks a target, walks up to it and
 * calls golpear, which the derived class fills in; without a target it follows the hero in its
 * place. On entering the scene it joins the game's list of companions and puts on its figure, and
 * on leaving it undoes both. When its time is over sumir marks it with indo, fades it out and
 * frees it.
 */
#include "cliente/jogo/classes/companheiro.h"

#include <algorithm>

#include "cliente/atores/ator.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/jogo.h"
#include "comum/js.h"
#include "motor/palco/transicao.h"

namespace {

constexpr double PERDIDO_PX = 700, OLHAR_MS = 250, PARA_PX = 4;
constexpr double CHEGA_MS = 500;  // before its first blow

}  // namespace

Companheiro::Companheiro(Jogo& jogo_, Como como_) : pos(como_.onde), jogo(jogo_), como(std::move(como_)) {
    nasceu_ = JS::agora();
    bate_em_ = nasceu_ + CHEGA_MS;
}

void Companheiro::ao_entrar() {
    jogo.companheiros.push_back(this);
    vestir();
    // Doors lead him along.
    jogo.cena_mudou.ligar(vida(), [this] {
        pos = jogo.jogador->centro();
        vestir();
    });
}

void Companheiro::vestir() {
    // The figure belongs to the scene it was made in, so the old one is freed and a new one made
    // after each change.
    if (ator_) ator_->liberar();
    if (como.figura.empty()) return;
    ator_ = jogo.cena().objetos->criar<Ator>(como.figura);
    ator_->dir = "down";
    ator_->posicao = pos;
    ator_->tocar("idle");
}

void Companheiro::ao_sair() {
    std::erase(jogo.companheiros, this);
    if (ator_) ator_->liberar();
}

double Companheiro::resta() const {
    // Without a set time the answer is SEM_FIM, so that the test in ao_quadro does not send it
    // away.
    return como.dura_ms > 0 ? std::max(0.0, nasceu_ + como.dura_ms - JS::agora()) : Estados::SEM_FIM;
}

void Companheiro::sumir(double ms) {
    // The first call marks it and starts the fade; later ones do nothing, so it is freed once.
    if (std::exchange(indo, true)) return;
    if (ator_) transicao(*ator_).ate(ator_->opacidade, 0, ms / 1000);
    depois(ms / 1000, [this] { liberar(); });
}

Alvo Companheiro::escolher() {
    const Vec2 heroi = jogo.jogador->centro();
    const auto serve = [&](const Alvo& m) {
        // Reach is measured from the hero, so it does not stray after a far fight; nearness below
        // is measured from itself.
        return m && !m->caido() && m->pos.distancia(heroi) <= como.busca;
    };
    // Peaceful animals only once he hunts them.
    if (const Alvo& dele = jogo.monstros->selecionado;
        serve(dele) && (!dele->passivo() || dele == jogo.combate->auto_alvo || dele->hp < dele->max_hp))
        return dele;
    Alvo melhor;
    for (const Alvo& m : jogo.monstros->mobs)
        if (serve(m) && !m->passivo() && (!melhor || m->pos.distancia(pos) < melhor->pos.distancia(pos)))
            melhor = m;
    return melhor;
}

void Companheiro::mover(Vec2 para, double px) {
    const Vec2 falta = para - pos;
    // Stops 4 px short, so it does not tremble around the spot: 10 px away with a step of 8, it
    // goes 6.
    const double anda = std::min(px, std::max(0.0, falta.comprimento() - PARA_PX));
    if (anda > 0) pos += falta.normal() * anda;
    animar(anda > 0 ? "walk" : "idle", falta);
}

void Companheiro::animar(std::string_view qual, Vec2 rumo) {
    if (!ator_) return;
    if (!rumo.nulo()) ator_->dir = PetSeguir::virar(ator_->dir, rumo);
    // Walking or standing does not cut a running blow short, while a new blow starts over.
    const bool golpe = ator_->tocando("attack") && qual != "attack";
    if (!golpe) ator_->tocar(qual, qual == "attack");
}

void Companheiro::ao_quadro(double dt) {
    if (indo) return;
    if (resta() <= 0) return sumir();
    const double agora = JS::agora();
    // Left too far behind, it is set down beside the hero instead of walking.
    if (pos.distancia(jogo.jogador->centro()) > PERDIDO_PX) pos = jogo.jogador->centro();
    // Looks around four times a second, and at once when its target is gone.
    if (agora >= olhou_em_ + OLHAR_MS || !alvo || alvo->caido()) olhou_em_ = agora, alvo = escolher();
    if (alvo) {
        const double lado = alvo->pos.x < jogo.jogador->centro().x ? -como.ao_lado : como.ao_lado;
        const Vec2 la = alvo->pos + Vec2(lado, 0);
        const double longe = la.distancia(pos);
        if (longe > como.alcance) {
            // Aims a little inside its reach, so that it does not stop right at the edge: with 38
            // px and 50 to go, it may walk 15.8.
            mover(la, std::min(como.vel * dt, longe - como.alcance * 0.9));
        } else if (agora >= bate_em_) {
            bate_em_ = agora + como.cada_ms;
            animar("attack", alvo->pos - pos);
            golpear(alvo);
        } else {
            animar("idle", alvo->pos - pos);
        }
    } else {
        const auto r = jogo.pet_seguir->seguir(seguidor_, pos, como.lugar);
        if (r.anda)
            mover(r.para, std::max(como.vel, r.vel_min) * r.vel * dt);
        else
            animar("idle", {});
    }
    if (!ator_) return;
    // The pace of the steps comes from the way really covered, so it is worked out before the
    // figure is moved to pos.
    if (ator_->tocando("walk") && dt > 0)
        ator_->sprite()->velocidade = PetSeguir::passo(pos.distancia(ator_->posicao) / dt);
    ator_->posicao = pos;
}
