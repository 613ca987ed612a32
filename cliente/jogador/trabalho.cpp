#include "cliente/jogador/trabalho.h"

#include "cliente/jogador/jogador.h"
#include "motor/palco/pintor.h"
#include "motor/tempo/laco.h"

namespace {

constexpr Vec2 TAMANHO{40, 5};
constexpr double ACIMA_PX = 4;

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
        parte_ = f.ms > 0 ? std::min(1.0, (laco().agora() - inicio) / f.ms) : 1;
        if (parte_ >= 1) fim_ = Fim::Feito;
        if (!f.pode_andar && jogador_.posicao.distancia(de) > f.folga_px) fim_ = Fim::Mexeu;
        if (!fim_) co_await proximo_quadro();
    }
    atual_.reset();
    visivel = false;
    co_return *fim_;
}

bool Trabalho::fazendo(std::string_view por) const { return atual_ && (por.empty() || por == atual_->por); }

void Trabalho::parar(Fim como) {
    if (atual_ && !fim_) fim_ = como;
}

void Trabalho::desenhar(Pintor& p) {
    if (!atual_) return;
    const double alto = jogador_.posicao.y - jogador_.acima_dos_nomes().y;
    const Ret barra({-TAMANHO.x / 2, -alto - ACIMA_PX - TAMANHO.y}, TAMANHO);
    p.ret(barra.crescido(1), Cor(0, 0, 0, 0.7));
    p.ret({barra.canto(), {std::round(TAMANHO.x * parte_), TAMANHO.y}}, atual_->cor);
}
