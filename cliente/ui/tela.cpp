/*
 * Settles by build target and environment whether play is by touch or keyboard, and which density
 * turns the stage's pixels into layout units.
 */
#include "cliente/ui/tela.h"

#include <algorithm>
#include <cstdlib>

#include "motor/palco/palco.h"

namespace {

std::string_view ambiente(const char* nome) {
    const char* v = std::getenv(nome);
    return v ? v : "";
}

constexpr bool TELEFONE =
#ifdef __ANDROID__
    true;
#else
    false;
#endif

}  // namespace

bool em_telefone() { return TELEFONE; }
bool em_toque() { return TELEFONE || ambiente("ORV_TOQUE") == "1"; }

std::string_view modo_controle() { return em_toque() ? "toque" : "teclado"; }

double dpr() {
    // Text that is no number reads as 0, so becomes 0.5.
    if (const auto v = ambiente("ORV_DPR"); !v.empty()) return std::max(0.5, std::atof(v.data()));
    return !TELEFONE && em_toque() ? 3 : 1;
}

Vec2 tela_css() { return palco().pixels() / dpr(); }
