// Slowing and stunning monsters: whoever is controlled again and again gets used to it.
#include <algorithm>
#include <cmath>

#include "cliente/atores/texto_flutuante.h"
#include "cliente/jogo/habilidades/fx.h"
#include "cliente/jogo/habilidades/habilidades_cliente.h"
#include "cliente/jogo/jogo.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"

namespace {

constexpr double ESTRELAS_MS = 70, ESTRELAS_ESCALA = 2;
constexpr Vec2 TESTA(0, 6);  // below the bar of its life

// What this monster has been through.
struct Costume {
    // Controls counted in the current window, the one that brought immunity included.
    size_t vezes = 0;
    double janela_ate = 0, imune_ate = 0;
};

// Used when the game's data has no such table: full time, then half, then a quarter.
struct Regra {
    double janela_ms = 15000, imune_ms = 15000;
    std::vector<double> partes{1, 0.5, 0.25};
};
// A table that is there replaces all three values, not just those it names. With no steps in it,
// the very first control already meets immunity.
Regra regra() {
    const Valor c = dados().obter("game")["combat"]["ccDiminishing"];
    if (!c.eh_dic()) return {};
    Regra r{c["windowMs"].real(), c["immuneMs"].real(), {}};
    for (const Valor& parte : c["steps"].elementos()) r.partes.push_back(parte.real());
    return r;
}

}  // namespace

void HabilidadesCliente::controle(const Alvo& m, double lento_ms, double para_ms) {
    controlar(m, lento_ms, para_ms);
}

// False when it is immune by now.
bool HabilidadesCliente::controlar(const Alvo& m, double lento_ms, double para_ms) {
    if (!m) return false;
    auto& c = m->lembrar<Costume>();
    const double agora = JS::agora();
    const auto dizer = [&](const std::string& texto) {
        TextoFlutuante::mostrar(*jogo_.cena().nomes, m->cabeca() - Vec2(0, 12), texto, "#cfd6e6");
    };
    // Before anything is counted, so attempts during immunity do not lengthen it.
    if (c.imune_ate > agora) return dizer("imune"), false;
    const Regra r = regra();
    // The window runs from its first control and later ones do not extend it. With the default
    // rule, four within 15 seconds get 1, 0.5, 0.25 and then immunity.
    if (c.janela_ate <= agora) c.vezes = 0, c.janela_ate = agora + r.janela_ms;
    const double parte = c.vezes < r.partes.size() ? r.partes[c.vezes] : 0;
    ++c.vezes;
    if (parte <= 0) {
        c.imune_ate = agora + r.imune_ms;
        return dizer("imune"), false;
    }
    if (lento_ms > 0) m->estados.estender(Estado::Desaceleracao, lento_ms * parte);
    // Only a boss's own blows stun it, and then it takes twice the damage.
    if (para_ms > 0 && !m->boss) m->estados.por(Estado::Atordoamento, para_ms * parte);
    // A second stun of 2000 ms lasts 1000 and says 50%.
    if (parte < 1) dizer(frase("%d%%", JS::round(parte * 100)));
    return true;
}

// The time is read back from the monster after controlar has shortened it, so ice, slowing and
// stars match the real stun and not the `ms` asked for.
bool HabilidadesCliente::atordoar(const Alvo& m, double ms, const ComoAtordoa& como) {
    if (!controlar(m, 0, ms)) return false;
    const double resta = m->estados.resta(Estado::Atordoamento);
    if (como.gelo) m->estados.por(Estado::Congelar, resta);
    // The slowing runs beneath the stun and outlasts it: 1000 ms left and 500 after make 1500.
    if (como.lento_depois_ms > 0) m->estados.por(Estado::Desaceleracao, resta + como.lento_depois_ms);
    if (m->boss) return true;
    const auto estrelas = como.estrelas.vazio() ? Fx::parte("FX_TONTO", "") : Fx::nomes(como.estrelas);
    // The stars last as long as the stun had left, and go earlier if it is taken away.
    Fx::tocar(jogo_, estrelas, m->cabeca() + TESTA,
              {.ms = ESTRELAS_MS,
               .dur = resta,
               .volta_em = 0,
               .enquanto = [m] { return m && m->estados[Estado::Atordoamento] > 0; },
               .segue = [m] { return std::optional(m->cabeca() + TESTA); },
               .camada = CamadaDeFx::FRENTE,
               .escala = ESTRELAS_ESCALA * Fx::PIXEL});
    return true;
}
