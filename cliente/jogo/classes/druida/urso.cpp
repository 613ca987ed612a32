/*
 * Plays a companion as a row of picture sets: faz_ names the set, desde_ says when it began, and
 * each frame desenhar turns the two into one picture. While it rises it is only drawn; afterwards
 * each frame renews a lure on the monsters at its own place before Companheiro moves on. Poses
 * come in through animar, and golpear lands the golpe given to the constructor a moment after the
 * swing begins.
 */
#include "cliente/jogo/classes/druida/urso.h"

#include <algorithm>

#include "cliente/jogador/jogador.h"
#include "cliente/jogo/habilidades/fx.h"
#include "cliente/jogo/jogo.h"
#include "comum/medidas.h"
#include "motor/palco/sprite.h"

namespace {

constexpr Vec2 PES{0.469, 0.917};  // on its tall pictures
constexpr double ESCALA = 2, AO_LADO = 34;
constexpr double SURGE_MS = 700, PATADA_MS = 420, ATE_BATER_S = 0.2;

}  // namespace

// The rise is added to the duration, so it does not eat into the time in which the bear can act.
// The base reads u before u_ takes it over by move; bases are built first, so this order holds.
Urso::Urso(Jogo& jogo_, Uso u, Vec2 onde, double dura_ms, Golpe golpe)
    : Companheiro(jogo_, {.figura = {},
                          .onde = onde,
                          .dura_ms = dura_ms + SURGE_MS,
                          .vel = u["velM"] * METRO,
                          .alcance = 14,
                          .busca = u["buscaM"] * METRO,
                          .cada_ms = u["golpeMs"],
                          .ao_lado = AO_LADO,
                          .lugar = 3,
                          .grupo_ve = true}),
      u_(std::move(u)),
      golpe_(std::move(golpe)),
      surgiu_em_(JS::agora()),
      desde_(surgiu_em_),
      esquerda_(jogo_.jogador->facing == "left") {}

void Urso::ao_entrar() {
    Companheiro::ao_entrar();
    corpo_ = jogo.cena().objetos->criar<Sprite>();
    corpo_->escala = {ESCALA, ESCALA};
    corpo_->ancora = PES;
    desenhar(JS::agora());
}
void Urso::ao_sair() {
    if (corpo_) corpo_->liberar();
    // A lure may have up to 1500 ms left when the bear goes, so it is ended by hand.
    jogo.monstros->isca_fim(Isca::URSO);
    Companheiro::ao_sair();
}

Urso::Quadro Urso::quadro() const { return {quadro_, PES, ESCALA, esquerda_}; }

void Urso::animar(std::string_view qual, Vec2 rumo) {
    const double agora = JS::agora();
    // Steps of 2 or less to the side keep the old side, so it does not flicker when walking nearly
    // straight up or down.
    if (std::abs(rumo.x) > 2) esquerda_ = rumo.x < 0;
    // A swing plays out its 420 ms against walking and standing; only another attack may start it
    // afresh.
    if (faz_ == "PATADA" && agora - desde_ < PATADA_MS && qual != "attack") return;
    const std::string nova = qual == "attack" ? "PATADA" : qual == "walk" ? "ANDA" : "PARADO";
    // Going on with the same pose must not reset desde_, or the loop would stick at its first
    // picture.
    if (nova == faz_ && qual != "attack") return;
    faz_ = nova, desde_ = agora;
}

void Urso::golpear(const Alvo& m) {
    // Target and bear are looked at again after the 0.2 s, since either may be gone by then.
    depois(ATE_BATER_S, [this, m] {
        if (!indo && m && !m->caido()) golpe_(m);
    });
}

void Urso::sumir(double ms) {
    if (!indo) faz_ = "SOME", desde_ = foi_em_ = JS::agora();
    Companheiro::sumir(ms);
}

void Urso::ao_quadro(double dt) {
    const double agora = JS::agora();
    desenhar(agora);
    if (indo || agora - surgiu_em_ < SURGE_MS) return;
    if (faz_ == "SURGE") faz_ = "PARADO", desde_ = agora;
    const double provoca = u_["provocaMs"];
    // Renewed each frame and cut to the time that is left: with 400 ms to go the lure gets 400,
    // not 1500.
    jogo.monstros->isca(
        Isca::URSO, pos,
        {.ms = std::min(1500.0, resta()), .raio = u_["provocaRaioM"] * METRO, .provoca_ms = provoca + 200});
    Companheiro::ao_quadro(dt);
}

void Urso::desenhar(double agora) {
    const auto& quadros = Fx::parte("FX_CUSTOM_DRUIDA_", "URSO_" + faz_);
    if (!corpo_ || quadros.empty()) return;
    const double dura = faz_ == "SURGE" ? SURGE_MS : faz_ == "SOME" ? 800 : faz_ == "PATADA" ? PATADA_MS : 0;
    const auto n = quadros.size();
    const double t = agora - desde_;
    // Sets with a duration run once and hold the last picture: six pictures of a swing at 210 of
    // 420 ms give index 3. The others loop: four walking pictures at 400 ms give 400 / 95 = 4, and
    // 4 % 4 = 0.
    const size_t i = dura > 0 ? std::min(n - 1, static_cast<size_t>(t / dura * static_cast<double>(n)))
                              : static_cast<size_t>(t / (faz_ == "ANDA" ? 95 : 140)) % n;
    quadro_ = quadros[i];
    corpo_->textura = Efeitos::textura(quadro_);
    corpo_->espelhada = esquerda_;
    corpo_->posicao = pos;
}
