/*
 * Turns a camera's position, shift and zoom into the piece of world that fits the window. The
 * palco keeps one pointer to the current camera, so the latest `tornar_atual` wins. Limits are
 * applied in `centro`, and `visivel` and `para_pixels` both build on its result.
 */
#include "motor/palco/vista.h"

#include "motor/palco/palco_interno.h"

void Camera::tornar_atual() { palco().camera_ = this; }
bool Camera::atual() const { return palco().camera_ == this; }

Vec2 Camera::centro() const {
    Vec2 c = posicao_global() + desvio;
    if (!limites || zoom <= 0) return c;
    const Vec2 meia = palco().pixels() / zoom / 2;
    // Limits 0 to 1000, window 800: zoom 2 sees 400, so the middle stays within 200 and 800. Zoom
    // 0.5 sees 1600, the ends cross (800 > 200) and it rests at 500; `std::clamp` must not get
    // crossed ends.
    const auto prender = [](double v, double de, double ate) {
        return de > ate ? (de + ate) / 2 : std::clamp(v, de, ate);
    };
    return {prender(c.x, limites->x + meia.x, limites->direita() - meia.x),
            prender(c.y, limites->y + meia.y, limites->baixo() - meia.y)};
}

Ret Camera::visivel() const { return Ret::ao_redor(centro(), palco().pixels() / std::max(zoom, 1e-9)); }

// The world lies on whole screen pixels: art with sharp pixels would shimmer otherwise.
Transforma Camera::para_pixels(Vec2 pixels) const {
    return {{zoom, 0}, {0, zoom}, (pixels / 2 - centro() * zoom).arredondado()};
}

Vista::Vista(Vec2 tamanho) : tamanho_(tamanho), papel_(std::make_unique<Papel>()) {}
Vista::~Vista() = default;

void Vista::ao_entrar() { palco().listas_->vistas.emplace_back(this); }

void Vista::por_tamanho(Vec2 tamanho) {
    if (tamanho == tamanho_) return;
    tamanho_ = tamanho;
    papel_->alvo = nullptr;
    textura_ = {};
    pedida_ = true;
}
