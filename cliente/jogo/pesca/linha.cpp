/*
 * Moves and draws one cast of a fishing line. ao_quadro() first carries the float through its
 * flight and only then runs its pictures, which loop until morder() turns them into a single
 * sinking. desenhar() asks for the hand anew each time, so rod and line follow whoever holds them
 * while the target stays put.
 */
#include "cliente/jogo/pesca/linha.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "cliente/base/fontes.h"
#include "cliente/jogo/barcos/navio.h"
#include "cliente/jogo/efeitos.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "motor/palco/pintor.h"

namespace {

constexpr double VOO_S = 0.55, ALTO_DO_VOO = 50, VARA_PX = 34, FROUXA = 12, QUADROS_S = 6;
constexpr int NADA = 8;  // pictures of a float that only bobs; in the others it sinks
constexpr double PONTOS = 10;
constexpr Cor FIO = Cor(0.1, 0.1, 0.14, 0.8), MADEIRA = "#7a4a24", MADEIRA_CLARA = "#b98146";

}  // namespace

LinhaDePesca::LinhaDePesca(Vec2 alvo_, const Valor& vara, std::function<Vec2()> mao)
    : alvo(alvo_), mao_(std::move(mao)) {
    ordem = -1;  // under names and numbers
    // Without a picture for the hand vara_ stays unset, and desenhar() draws two wooden strokes
    // instead.
    if (vara["naMao"].eh_texto()) vara_ = ::textura(vara["naMao"].vista());
    if (const auto f = Efeitos::folha(dados().obter("fishing")["visual"]["boia"].vista()))
        quadros_ = f->begin()->second.quadros;
}

void LinhaDePesca::morder() {
    mordeu_ = true;
    // Jumps to the first sinking picture, wherever the bobbing was.
    quadro_ = NADA;
}

void LinhaDePesca::ao_quadro(double dt) {
    if (voo_ < 1) {
        voo_ = std::min(1.0, voo_ + dt / VOO_S);
        return;
    }
    quadro_ += dt * QUADROS_S;
    // It stays under once it has sunk.
    if (mordeu_)
        quadro_ = std::min(quadro_, static_cast<double>(quadros_.size()) - 1);
    else if (quadro_ >= NADA)
        quadro_ -= NADA;
}

// On a ship the direction does not count: the seat of its "E" view, times its scale, gives the
// height. On land any direction but the three named is taken as facing down.
Vec2 LinhaDePesca::mao(Vec2 pes, std::string_view dir, std::string_view navio) {
    if (!navio.empty()) {
        const Valor barco = Navio::dados_de(navio)["E"];
        return pes + Vec2(0, JS::nz(barco["assento"], -8).real() * JS::ou(barco["escala"], 1.0));
    }
    return pes + (dir == "left"    ? Vec2(-9, -20)
                  : dir == "right" ? Vec2(9, -20)
                  : dir == "up"    ? Vec2(8, -24)
                                   : Vec2(-8, -18));
}

Vec2 LinhaDePesca::boia(Vec2 ponta) const {
    if (voo_ >= 1) return alvo;
    // A straight way plus an arch: halfway the sine is 1 and the float is 50 pixels above the
    // middle of the line from tip to target.
    return ponta + (alvo - ponta) * voo_ - Vec2(0, std::sin(voo_ * std::numbers::pi) * ALTO_DO_VOO);
}

void LinhaDePesca::desenhar(Pintor& p) {
    // y grows downwards, so min picks the higher of hand and target. The rod aims 34 pixels above
    // that, halfway across, and thus always points upwards.
    const Vec2 h = mao_(), mira((h.x + alvo.x) / 2, std::min(h.y, alvo.y) - 34), rumo = (mira - h).normal();
    const Vec2 ponta = h + rumo * VARA_PX, b = boia(ponta);
    if (vara_) {
        constexpr double GIRO = 135 * std::numbers::pi / 180;
        // The transform lasts as long as this guard, to the end of the block; line and float are
        // drawn without it.
        const auto guarda =
            p.com(Transforma::mover(h) * Transforma::girar(std::atan2(rumo.y, rumo.x) + GIRO));
        p.imagem(vara_, -vara_.tamanho() / 2);
    } else {
        p.linhas({h - rumo * 6, h + rumo * 12}, MADEIRA, 3.5, {.redonda = true});
        p.linhas({h + rumo * 8, ponta}, MADEIRA_CLARA, 2, {.redonda = true});
    }

    // The middle point of the curve pulls it down once the float has landed. With both ends level,
    // 12 pixels here make a sag of 6.
    const Vec2 fim = b - Vec2(0, 4),
               meio((ponta.x + fim.x) / 2, std::max(ponta.y, fim.y) + (voo_ < 1 ? 0 : FROUXA));
    std::vector<Vec2> fio;
    for (double i = 0; i <= PONTOS; ++i) {
        const double t = i / PONTOS, u = 1 - t;
        fio.push_back(ponta * (u * u) + meio * (2 * u * t) + fim * (t * t));
    }
    p.linhas(fio, FIO, 1);
    if (!quadros_.empty()) {
        // The limit covers sheets with fewer pictures than the sinking starts at.
        const Textura& t = quadros_[std::min(static_cast<size_t>(quadro_), quadros_.size() - 1)];
        p.imagem(t, b - t.tamanho() / 2);
    }
    if (mordeu_)
        escrever(p, "!", Ret::ao_redor(alvo - Vec2(0, 34), {20, 30}),
                 Fontes::letra_do_mundo(26, "#ffd93b", "#2a160b", 4, true));
}
