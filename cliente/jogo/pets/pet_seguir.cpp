/*
 * Works out where a companion should go and how fast, from where the hero is and how he has moved.
 * seguir lets olhar bring his heading and standing time up to date, then takes a place in
 * formation behind him or, once he has stood long enough, a random spot from passear. contornar
 * bends the way round him, and two different distances decide when to set off and when to stop.
 * The heading is shared by all companions; what belongs to one is in its Seguidor, which must be
 * the same at each call.
 */
#include "cliente/jogo/pets/pet_seguir.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "cliente/base/sorte.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/jogo.h"
#include "comum/ajustes.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "motor/palco/corpo.h"

namespace {

constexpr double ANDA_PX_S = 5, DE_REPENTE_MS = 300, SALTO_MS = 100, ACHATADO = 0.7, DESVIO = 1.4;
constexpr int TENTATIVAS = 8;

struct Regras {
    double rumo_suave_ms = 700, parado_ms = 700, virar_folga = 1.4;
    double dist = 2.2, lateral = 0.9, min = 1, folga_ini = 1.6, folga_fim = 0.5, longe = 4;  // tiles
    double livre_vel = 0.5, alcancar = 2, seguir_vel = 1.05;
    double anim_vel = 80;               // px/s at which its steps are as its figure has them
    Valor livre_raio, livre_espera_ms;  // from, to

    void campos(auto&& f) {
        f.ou("rumoSuaveMs", rumo_suave_ms), f("paradoMs", parado_ms), f("virarFolga", virar_folga);
        f("distM", dist), f("lateralM", lateral), f("minM", min), f("longeM", longe);
        f("folgaIniM", folga_ini), f("folgaFimM", folga_fim);
        f("livreVelMult", livre_vel), f("alcancarMult", alcancar), f("seguirVelMult", seguir_vel);
        f.ou("animVelPx", anim_vel), f("livreRaioM", livre_raio), f("livreEsperaMs", livre_espera_ms);
    }
};
const Regras& regras() { return ajustes<Regras>("game", "pets", "seguir"); }

// Round the hero instead of through him.
Vec2 contornar(Vec2 de, Vec2 para, Vec2 heroi) {
    const double raio = regras().min * TILE * DESVIO;
    const Vec2 caminho = para - de;
    const double l2 = caminho.x * caminho.x + caminho.y * caminho.y;
    // t is where along the way the hero is nearest: 0 at its start, 1 at its end, and outside of
    // that he is not in between. From (0,0) to (100,0) with him at (50,10), t is 0.5 and fora is
    // (0,-10), so the detour passes on the side away from him.
    const double t = l2 > 0 ? ((heroi.x - de.x) * caminho.x + (heroi.y - de.y) * caminho.y) / l2 : 0;
    if (t <= 0 || t >= 1) return para;
    Vec2 fora = de + caminho * t - heroi;
    if (fora.comprimento() >= raio) return para;
    // The way leads straight through him, so fora is too short to give a side; a perpendicular to
    // the way does.
    if (fora.comprimento() < 1) fora = {-caminho.y, caminho.x};
    return heroi + fora.normal() * (raio * 1.2);
}

bool muro_entre(Vec2 a, Vec2 b) {
    constexpr double PASSO = 8;
    // 20 px make 3 steps of under 7 px, so no gap between probes is wider than PASSO. Two equal
    // points make 0 steps and no wall.
    const double passos = std::ceil(a.distancia(b) / PASSO);
    for (double i = 1; i <= passos; ++i)
        if (Muro::bloqueia(Ret::ao_redor(misturar(a, b, i / passos), {PASSO, PASSO}), 1)) return true;
    return false;
}

}  // namespace

double PetSeguir::passo(double px_por_s) {
    // At anim_vel 80, 120 px/s gives 1.5, and 200 px/s would give 2.5 but is held at 2.4.
    return px_por_s > 1 ? std::clamp(px_por_s / regras().anim_vel, 0.7, 2.4) : 1;
}

double PetSeguir::entre(const Valor& faixa, double de, double ate) {
    return std::lerp(faixa[0].real(de), faixa[1].real(ate), sorte()());
}

void PetSeguir::olhar() {
    const double agora = JS::agora();
    // A second companion asking at the same instant would measure no movement and take the hero
    // for standing.
    if (agora == olhou_em_) return;
    // 0 on the first call, when onde_ is not yet a place he has been. A long gap counts as 100 ms,
    // so with 700 ms of smoothing one call turns the heading by a seventh at most.
    const double ms = olhou_em_ > 0 ? std::min(SALTO_MS, agora - olhou_em_) : 0;
    const Vec2 onde = jogo_.jogador->centro(), passo = onde - onde_;
    olhou_em_ = agora, onde_ = onde;
    if (!(ms > 0) || passo.comprimento() / ms * 1000 <= ANDA_PX_S) {
        if (parado_desde_ <= 0) parado_desde_ = agora;
        return;
    }
    const Vec2 para = passo.normal();
    // After a real stop he sets off in a new direction at once; after a shorter one the heading
    // swings round gradually.
    if (parado_desde_ > 0 && agora - parado_desde_ > DE_REPENTE_MS) rumo_ = para;
    parado_desde_ = 0;
    const Vec2 novo = rumo_ + (para - rumo_) * std::min(1.0, ms / regras().rumo_suave_ms);
    rumo_ = novo.comprimento() > 0 ? novo.normal() : Vec2(0, 1);
}

void PetSeguir::passear(Seguidor& s, Vec2 heroi, double agora) {
    const double longe = regras().livre_raio[1].real(2.8) * TILE * 1.3;
    const bool ficou = s.livre && s.livre->distancia(heroi) <= longe;
    // The spot is kept until its time is up and the companion has arrived, unless the hero has
    // left it too far behind.
    if (ficou && (agora < s.proximo || s.andando)) return;
    // Never behind a wall: in a room it would stand outside.
    for (int n = 0; n == 0 || (n < TENTATIVAS && muro_entre(heroi, *s.livre)); ++n) {
        const double angulo = sorte()() * 2 * std::numbers::pi,
                     d = entre(regras().livre_raio, 1.2, 2.8) * TILE;
        s.livre = heroi + Vec2(std::cos(angulo) * d, std::sin(angulo) * d * ACHATADO);
    }
    s.proximo = agora + entre(regras().livre_espera_ms, 1500, 3500);
}

PetSeguir::Rumo PetSeguir::seguir(Seguidor& s, Vec2 onde, int vaga) {
    olhar();
    const double agora = JS::agora();
    const Vec2 heroi = jogo_.jogador->centro();
    Rumo r;
    r.parado = parado_desde_ > 0 && agora - parado_desde_ >= regras().parado_ms;
    if (r.parado) {
        passear(s, heroi, agora);
        r.para = *s.livre;
    } else {
        // Forgotten while he walks, so that the next stop draws a fresh spot near him.
        s.livre.reset();
        // Even places go to one side, odd ones to the other, each pair further out: 0 and 1 stand
        // 0.9 tiles aside, 2 and 3 stand 1.44, as vaga / 2 is a whole number.
        const double lado = regras().lateral * TILE * (vaga % 2 ? -1 : 1) * (1 + vaga / 2 * 0.6),
                     atras = regras().dist * TILE;
        r.para = heroi - rumo_ * atras + Vec2(-rumo_.y, rumo_.x) * lado;
    }
    r.para = contornar(onde, r.para, heroi);

    const double falta = onde.distancia(r.para), do_heroi = onde.distancia(heroi);
    // It sets off beyond 1.6 tiles but stops only within 0.5, else it would stutter at a single
    // limit. Standing too close to the hero also sets it moving.
    if (s.andando)
        s.andando = falta >= regras().folga_fim * TILE;
    else
        s.andando = falta > (r.parado ? 0.3 : regras().folga_ini) * TILE || do_heroi < regras().min * TILE;
    r.anda = s.andando;
    r.vel = r.parado ? regras().livre_vel : do_heroi > regras().longe * TILE ? regras().alcancar : 1;
    s.vel_min = JS::ou(dados().obter("game")["player"]["speedPx"], 140.0) * regras().seguir_vel;
    r.vel_min = r.parado ? 0 : s.vel_min;
    return r;
}

std::string PetSeguir::virar(std::string_view dir, Vec2 passo) {
    const double ax = std::abs(passo.x), ay = std::abs(passo.y), folga = regras().virar_folga;
    if (ax == 0 && ay == 0) return std::string(dir);
    bool deitado = dir == "left" || dir == "right";
    // The axis changes only when the other one clearly wins: looking right, a step of (10,12)
    // keeps it sideways, since 12 is not over 14, while (10,15) turns it down.
    if (deitado ? ay > ax * folga : ax > ay * folga) deitado = ax >= ay;
    const double para = deitado ? passo.x : passo.y;
    if (para == 0) return std::string(dir);
    return deitado ? (para < 0 ? "left" : "right") : (para < 0 ? "up" : "down");
}
