#include "cliente/base/tela.h"

#include <algorithm>
#include <cstdlib>

#include "comum/argumentos.h"
#include "motor/palco/palco.h"

namespace {

constexpr bool TELEFONE =
#ifdef __ANDROID__
    true;
#else
    false;
#endif

}  // namespace

bool em_telefone() { return TELEFONE; }
bool em_toque() { return TELEFONE || ambiente("ORV_TOQUE") == "1"; }

double dpr() {
    if (const std::string v = ambiente("ORV_DPR"); !v.empty()) return std::max(0.5, std::atof(v.c_str()));
    return !TELEFONE && em_toque() ? 3 : 1;
}

Vec2 tela_css() { return palco().pixels() / dpr(); }
