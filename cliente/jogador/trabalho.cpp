/*
 * Runs one timed action of the hero as a coroutine and draws its progress. fazer keeps the action
 * in atual_ and its outcome in fim_; parar writes the outcome from outside, and the loop sees it
 * on the next frame. Drawing only reads the progress that the loop leaves behind.
 */
#include "cliente/jogador/trabalho.h"

#include <cmath>

#include "cliente/jogador/jogador.h"
#include "motor/palco/pintor.h"
#include "motor/tempo/laco.h"

namespace {

constexpr Vec2 TAMANHO{40, 5};
constexpr double ACIMA_PX = 4;
// A tool is drawn from its handle, below on the left, to its head. It is raised slowly and comes down fast.
constexpr Vec2 CABO{8, 40}, MAO{10, -16};
constexpr double TAMANHO_DA_FERRAMENTA = 0.55, BALANCO_S = 0.7, DESCE = 0.3, ERGUIDA = -0.9, EMBAIXO = 0.7;

}  // namespace

Trabalho::Trabalho(Jogador& jogador) : jogador_(jogador) {
    ordem = 60;
    visivel = false;
}

Tarefa<Trabalho::Fim> Trabalho::fazer(Feitio f) {
    if (atual_) co_return Fim::Parado;
    atual_ = f;
    fim_.reset();
    visivel = true;
    const Vec2 de = jogador_.posicao;
    const Monotonico inicio = laco().agora();
    while (!fim_) {
        segundos_ = (laco().agora() - inicio) / 1000.0;
        // A duration of zero or less is complete at once, without waiting a frame.
        parte_ = f.ms > 0 ? std::min(1.0, (laco().agora() - inicio) / f.ms) : 1;
        if (parte_ >= 1) fim_ = Fim::Feito;
        // Tested after completion, so a hero who strays too far in the very last frame gets Mexeu
        // and not Feito.
        if (!f.pode_andar && jogador_.posicao.distancia(de) > f.folga_px) fim_ = Fim::Mexeu;
        if (!fim_) co_await proximo_quadro();
    }
    atual_.reset();
    visivel = false;
    co_return *fim_;
}

bool Trabalho::fazendo(std::string_view por) const { return atual_ && (por.empty() || por == atual_->por); }

void Trabalho::parar(Fim como) {
    // The first outcome stands; a later call cannot replace it.
    if (atual_ && !fim_) fim_ = como;
}

void Trabalho::balancar(Pintor& p) const {
    // One swing takes 0.7 s: in the first 0.21 s `alto` falls from 1 to 0, and in the other 0.49 s
    // it climbs back.
    const double vez = std::fmod(segundos_ / BALANCO_S, 1.0),
                 alto = vez < DESCE ? 1 - vez / DESCE : (vez - DESCE) / (1 - DESCE);
    const bool esquerda = jogador_.facing == "left" || jogador_.facing == "up";
    const auto guarda = p.com(Transforma::escalar(Vec2(esquerda ? -1 : 1, 1)) * Transforma::mover(MAO) *
                              Transforma::girar(EMBAIXO + (ERGUIDA - EMBAIXO) * alto) *
                              Transforma::escalar(TAMANHO_DA_FERRAMENTA));
    p.imagem(atual_->na_mao, -CABO);
}

void Trabalho::desenhar(Pintor& p) {
    if (!atual_) return;
    if (atual_->na_mao) balancar(p);
    const double alto = jogador_.posicao.y - jogador_.acima_dos_nomes().y;
    const Ret barra({-TAMANHO.x / 2, -alto - ACIMA_PX - TAMANHO.y}, TAMANHO);
    p.ret(barra.crescido(1), Cor(0, 0, 0, 0.7));
    p.ret({barra.canto(), {std::round(TAMANHO.x * parte_), TAMANHO.y}}, atual_->cor);
}
