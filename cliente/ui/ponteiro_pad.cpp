#include "cliente/ui/ponteiro_pad.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/config_jogo.h"
#include "comum/dados.h"
#include "comum/js.h"

namespace {

constexpr double PASSO_DO_CURSOR = 1.6 * 60;  // points a second, for each point of speed
constexpr double ENTRE_PASSOS_S = 0.08;       // while a list is scrolled

}  // namespace

PonteiroPad::PonteiroPad() {
    ordem = 30;  // it lies over everything
    cobrir();
}

// --- the gamepad ---

Valor PonteiroPad::do_jogador() { return config().s["gamepad"]; }

Valor PonteiroPad::opcao(std::string_view chave, const Valor& padrao) {
    return JS::nz(do_jogador()[chave], JS::nz(dados().obter("game")["controleGamepad"][chave], padrao));
}

const Palco::Pad* PonteiroPad::pad() const {
    if (JS::v(do_jogador()["desligado"])) return nullptr;
    if (emprestado) return &*emprestado;
    const auto& pads = palco().pads();
    return pads.empty() ? nullptr : &pads.front();
}

PonteiroPad::Estados PonteiroPad::botoes_de(const Palco::Pad& pad) {
    Estados r;
    std::ranges::copy(pad.botoes, r.begin());
    return r;
}

Vec2 PonteiroPad::alavanca(const Palco::Pad& pad, bool direita) {
    const double morta = opcao("zonaMorta", 0.25).real();
    const auto vivo = [&](double v) { return std::abs(v) > morta ? v : 0.0; };
    const double* eixo = pad.eixos + (direita ? 2 : 0);
    return {vivo(eixo[0]), vivo(eixo[1])};
}

// --- the pointer ---

std::optional<Vec2> PonteiroPad::cursor() const { return mostrando_ ? std::optional(cursor_) : std::nullopt; }

void PonteiroPad::usar() { ate_ = palco().tempo() + opcao("cursorSegundos", 5).real(); }

// The further the stick is bent, the faster it goes: half way, a quarter as fast.
void PonteiroPad::mover(Vec2 alavanca, double dt) {
    if (alavanca.nulo()) {
        if (segurando_) usar();
        mostrando_ = mostrando_ && palco().tempo() < ate_;
        return;
    }
    const Vec2 tela = palco().tamanho();
    if (!std::exchange(posto_, true)) cursor_ = tela / 2;
    const double rapidez = opcao("cursorVel", 9).real() * PASSO_DO_CURSOR * dt;
    const Vec2 antes = cursor_;
    cursor_ += Vec2(alavanca.x * std::abs(alavanca.x), alavanca.y * std::abs(alavanca.y)) * rapidez;
    cursor_ = {std::clamp(cursor_.x, 0.0, tela.x - 2), std::clamp(cursor_.y, 0.0, tela.y - 2)};
    mostrando_ = true;
    usar();
    palco().enviar(Evento::do_movimento(cursor_, cursor_ - antes));  // what lies under it lights up
}

void PonteiroPad::apertar(bool baixo) {
    if (baixo == segurando_ || (baixo && !mostrando_)) return;
    segurando_ = baixo;
    usar();
    palco().enviar(Evento::do_botao(cursor_, baixo));
}

void PonteiroPad::rolar(int para_cima, double dt) {
    if (para_cima == 0) return void(rolou_ = 0);
    usar();
    rolou_ -= dt;
    if (rolou_ > 0) return;
    rolou_ = ENTRE_PASSOS_S;
    palco().enviar(Evento::da_roda(cursor_, para_cima));
}

void PonteiroPad::recolher() {
    apertar(false);
    mostrando_ = false;
}

void PonteiroPad::desenhar(Pintor& p) {
    if (!mostrando_) return;
    const auto guarda = p.com(Transforma::mover(cursor_));
    const std::array<Vec2, 7> seta{Vec2(0, 0),     Vec2(0, 16), Vec2(4.5, 12), Vec2(8, 18),
                                   Vec2(10.5, 17), Vec2(7, 11), Vec2(12, 11)};
    p.poligono(seta, BRANCO);
    p.linhas(seta, PRETO, 1.5, {.fechada = true});
}
