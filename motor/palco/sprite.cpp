/*
 * Draws a single picture, cuts a sheet into frames, and animates by swapping which frame `textura`
 * holds, so both kinds of sprite are drawn by the same code. tocar picks a sequence and ao_quadro
 * moves it on with the elapsed time, until parar or the end of one that does not repeat.
 */
#include "motor/palco/sprite.h"

#include <cmath>

void Sprite::desenhar(Pintor& p) {
    if (textura) p.imagem(textura, caixa(), {.cor = cor, .espelhar_x = espelhada});
}

std::vector<Textura> cortar_folha(const Textura& folha, int largura, int altura, int quantos, int primeiro) {
    std::vector<Textura> quadros;
    if (!folha || largura <= 0 || altura <= 0) return quadros;
    // At least one column, or a sheet narrower than a frame would lead to a division by zero
    // below. With 8 columns of 32 by 48, frame 10 lies at (64, 48).
    const int colunas = std::max(1, static_cast<int>(folha.largura()) / largura);
    for (int i = primeiro; i < primeiro + quantos; ++i) {
        const Textura t = folha.regiao(Ret(i % colunas * largura, i / colunas * altura, largura, altura));
        if (t.largura() > 0 && t.altura() > 0) quadros.push_back(t);
    }
    return quadros;
}

void SpriteAnimado::por_quadros(std::shared_ptr<const Quadros> quadros) {
    quadros_ = std::move(quadros);
    // It points into the old map, which may be gone by now.
    sequencia_ = nullptr;
    tocando_ = false;
    animacao_.clear();
}

bool SpriteAnimado::tocar(std::string_view animacao, int quadro) {
    if (!quadros_) return false;
    const auto achada = quadros_->find(animacao);
    if (achada == quadros_->end() || achada->second.quadros.empty()) return false;
    sequencia_ = &achada->second;
    animacao_ = animacao;
    tocando_ = true;
    por_quadro(quadro);
    return true;
}

void SpriteAnimado::por_quadro(int quadro) {
    if (!sequencia_) return;
    const int n = static_cast<int>(sequencia_->quadros.size());
    // Wraps at both ends: of 8 frames, -1 gives 7.
    quadro_ = ((quadro % n) + n) % n;
    resto_ = 0;
    textura = sequencia_->quadros[static_cast<size_t>(quadro_)];
}

void SpriteAnimado::ao_quadro(double dt) {
    if (!tocando_ || !sequencia_) return;
    // Counted in frames: 0.25 s at 10 a second gives 2.5, so two steps now and half a frame kept.
    resto_ += dt * velocidade * sequencia_->por_segundo;
    if (resto_ < 1) return;
    const int passos = static_cast<int>(resto_), n = static_cast<int>(sequencia_->quadros.size());
    resto_ -= passos;
    if (!sequencia_->repete && quadro_ + passos >= n) {
        tocando_ = false;
        quadro_ = n - 1;
        textura = sequencia_->quadros.back();
        // Comes last, with the state settled, so that a listener can start another animation.
        terminou.emitir();
        return;
    }
    quadro_ = (quadro_ + passos) % n;
    textura = sequencia_->quadros[static_cast<size_t>(quadro_)];
}
