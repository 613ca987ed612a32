/*
 * Moves one picture over the ground from `de` to its target and reports how it ended. `lancar`
 * hangs a `Voando` into the scene; each frame it asks where the target is, checks for arrival and
 * time, turns, steps and draws. `acabar` is the one way out and calls `fim`.
 */
#include "cliente/jogo/habilidades/voo.h"

#include <algorithm>
#include <cmath>

#include "cliente/jogo/jogo.h"
#include "motor/palco/palco.h"
#include "motor/tempo/cronometro.h"

namespace {

constexpr int SOBRE_OS_ATORES = 95;
constexpr double RODA_POR_S = 10;

// Drawn once for each thread and again when the stage's root it was made under is gone. It is
// white, so that `cor` can tint it: full up to 5 px from the middle, faint up to 9.
const Textura& brilho() {
    static thread_local Textura t;
    static thread_local Vida::Elo janela;
    if (!janela.expired()) return t;
    Imagem i(18, 18);
    for (int y = 0; y < 18; ++y)
        for (int x = 0; x < 18; ++x) {
            const double d = std::hypot(x - 8.5, y - 8.5);
            if (d <= 9) i.em(x, y) = {255, 255, 255, static_cast<uint8_t>(d <= 5 ? 255 : 89)};
        }
    janela = palco().raiz().vida().elo();
    return t = nova_textura(i);
}

class Voando : public Sprite {
  public:
    // `v_` is declared before the places that are read from it here, and must stay so.
    explicit Voando(Voo v) : v_(std::move(v)), onde_(v_.de), para_(v_.m.existe() ? v_.m->meio() : v_.para) {
        nome = "Voo";
        for (const std::string& q : v_.quadros)
            if (Textura t = Efeitos::textura(q)) quadros_.push_back(std::move(t));
        const double tamanho = quadros_.empty() ? v_.escala : v_.escala / Fx::PIXEL;
        if (quadros_.empty()) quadros_ = {brilho()};
        escala = {tamanho, tamanho};
        cor = v_.cor;
        ordem = SOBRE_OS_ATORES;
        if (const auto la = alvo()) para_ = *la;
        rumo_ = (para_ - onde_).normal();
        mostrar(0);
    }

    void ao_quadro(double) override {
        const double dt = relogio_.passo(), passo = v_.vel * dt;
        // When the target is gone, `para_` keeps its last place and the flight goes on to there,
        // unless `some` ends it.
        if (const auto la = alvo())
            para_ = *la;
        else if (v_.some)
            return acabar(false);
        const Vec2 falta = para_ - onde_;
        // The length of this step counts too, or a fast one would jump past: at 1200 px/s and 1/60
        // s it arrives from 22 px away.
        if (falta.comprimento() <= std::max(v_.perto, passo + 2)) return acabar(true);
        // Out of time, a flight with `giro` has missed; any other counts as arrived.
        if (relogio_.ms() >= v_.limite_ms) return acabar(!v_.giro);
        virar(falta, dt);
        onde_ += rumo_ * passo, feito_ += passo;
        mostrar(dt);
        if (v_.cada) v_.cada(onde_);
    }

  private:
    std::optional<Vec2> alvo() const {
        if (v_.m) return v_.m->meio();
        return v_.segue ? v_.segue() : std::nullopt;
    }
    void virar(Vec2 falta, double dt) {
        if (!v_.giro) {
            rumo_ = falta.normal();
            return;
        }
        // `remainder` picks the shorter way round: from 3 to -3 radians is a turn of about 0.28,
        // not -6. With a `giro` of 0 nothing is allowed, and it flies straight on.
        const double quer = std::remainder(falta.angulo() - rumo_.angulo(), 2 * PI), pode = *v_.giro * dt;
        rumo_ = Vec2::do_angulo(rumo_.angulo() + std::clamp(quer, -pode, pode));
    }
    void mostrar(double dt) {
        // Height follows the share already flown, so it is greatest halfway. The whole is measured
        // anew each frame, as the target may move.
        const double toda = feito_ + onde_.distancia(para_);
        posicao = onde_ - Vec2(0, toda > 0 ? std::sin(PI * feito_ / toda) * v_.arco : 0);
        textura = quadros_[static_cast<size_t>(relogio_.ms() / std::max(1.0, v_.ms)) % quadros_.size()];
        if (v_.como == Postura::APONTA) rotacao = rumo_.angulo();
        if (v_.como == Postura::RODA) rotacao += RODA_POR_S * dt;
        if (v_.como == Postura::DE_PE) espelhada = rumo_.x < 0;
    }
    void acabar(bool chegou) {
        // What is needed afterwards is copied before the sprite is let go.
        const auto fim = v_.fim;
        const Chegada c{chegou, chegou ? para_ : onde_, rumo_.angulo()};
        liberar();
        if (fim) fim(c);
    }

    const Voo v_;
    Vec2 onde_, para_, rumo_;  // on the ground, when it flies in an arc
    double feito_ = 0;
    std::vector<Textura> quadros_;
    Cronometro relogio_;
};

}  // namespace

// Without that layer nothing flies and `fim` is not called.
Sprite* Voo::lancar(Jogo& jogo) const {
    return jogo.cena().nomes ? &jogo.cena().nomes->criar<Voando>(*this) : nullptr;
}
