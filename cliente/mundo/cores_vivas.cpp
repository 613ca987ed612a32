/*
 * Recolours whatever lies behind one full-screen layer by looking each colour up in a table. The
 * rule for a single colour works in hue, saturation and lightness; it is sampled on a 32-step grid
 * into an image, which the layer's material receives as a texture together with a strength. Tastes
 * start from built-in values, and the table `game` can replace them or add others. Since the table
 * is computed when the layer is made, a changed taste shows after applying it anew.
 */
#include "cliente/mundo/cores_vivas.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "cliente/base/config_jogo.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "motor/palco/palco.h"
#include "motor/palco/pintor.h"

namespace {

constexpr int CAMADA = 50;  // over the night, under the HUD
constexpr int N = 32;       // levels of each colour in the table

struct Hsl {
    double h = 0, s = 0, l = 0;  // hue in degrees
};

Hsl para_hsl(double r, double g, double b) {
    const double maior = std::max({r, g, b}), menor = std::min({r, g, b}), d = maior - menor;
    Hsl c{0, 0, (maior + menor) / 2};
    // Greys stop here with hue and saturation zero: both divisions below would be by zero for
    // black and white.
    if (d <= 0) return c;
    c.s = d / (1 - std::abs(2 * c.l - 1));
    // For (0.2, 0.6, 0.2) d is 0.4 and l 0.4, which gives s 0.5 and h 120. The + 6 keeps reds that
    // lean to blue positive: -0.5 becomes 5.5, so 330.
    if (maior == r)
        c.h = 60 * std::fmod((g - b) / d + 6, 6.0);
    else if (maior == g)
        c.h = 60 * ((b - r) / d + 2);
    else
        c.h = 60 * ((r - g) / d + 4);
    return c;
}

Cor para_rgb(Hsl c) {
    // Blended hues can leave the circle, and fmod keeps the sign: -30 needs the added 360 to
    // become 330.
    const double h = std::fmod(std::fmod(c.h, 360.0) + 360, 360.0);
    const double a = c.s * std::min(c.l, 1 - c.l);
    const auto canal = [&](double n) {
        const double k = std::fmod(n + h / 30, 12.0);
        return c.l - a * std::max(-1.0, std::min({k - 3, 9 - k, 1.0}));
    };
    return {canal(0), canal(8), canal(4)};
}

double suave(double a, double b, double x) {
    const double t = std::clamp((x - a) / (b - a), 0.0, 1.0);
    return t * t * (3 - 2 * t);
}
// Weight of a hue in a band: 1 inside, a half at a and b, fading over 24 degrees around each.
// Bands that share an edge add up to 1 there.
double faixa(double h, double a, double b) {
    constexpr double BORDA = 12;
    return suave(a - BORDA, a + BORDA, h) * (1 - suave(b - BORDA, b + BORDA, h));
}

// One rectangle over the whole screen that gives every colour behind it its new one.
class Filtro : public Visual {
  public:
    Filtro(const Imagem& tabela, double forca) {
        nome = "CoresVivas";
        camada = CAMADA;
        material = Material("tabela_de_cores");
        material.por("lut", nova_textura(tabela, Feitio::Dados)).por("amt", forca);
    }
    void desenhar(Pintor& p) override { p.ret(Ret({}, palco().tamanho()), BRANCO); }
};

}  // namespace

CoresVivas::Preset CoresVivas::Preset::de(const Valor& v) {
    const Preset viva;
    return {v["verde"].real(viva.verde), v["fundo"].real(viva.fundo), v["contraste"].real(viva.contraste),
            v["luz"].real(viva.luz),     v["terra"].real(viva.terra), v["agua"].real(viva.agua),
            v["tom"].real(viva.tom)};
}

Valor CoresVivas::presets() {
    const auto um = [](double verde, double fundo, double contraste, double luz, double terra, double agua,
                       double tom) {
        return dic({{"verde", verde},
                    {"fundo", fundo},
                    {"contraste", contraste},
                    {"luz", luz},
                    {"terra", terra},
                    {"agua", agua},
                    {"tom", tom}});
    };
    const Valor todos = dic({{"suave", um(1.5, 0.4, 1.1, 1.1, 1.2, 1.25, 6)},
                             {"viva", um(2.0, 0.31, 1.2, 1.35, 1.4, 1.45, 10)},
                             {"forte", um(2.5, 0.26, 1.35, 1.5, 1.7, 1.75, 14)}});
    // Put in after the built-in ones, so a taste of the same name takes their place.
    for (const auto& [nome, preset] : dados().obter("game")["colorFilter"]["presets"].itens())
        todos.por(nome, preset);
    return todos;
}

Cor CoresVivas::regra(const Preset& p, Cor cor) {
    const Hsl c = para_hsl(cor.r, cor.g, cor.b);
    const double verde = faixa(c.h, 58, 175), terra = faixa(c.h, 12, 58), agua = faixa(c.h, 178, 262);
    // Reds, violets and greys (hue 0) land here; the floor catches rounding below zero.
    const double resto = std::max(0.0, 1 - verde - terra - agua);
    const double areia = suave(0.5, 0.62, c.l);  // light earth is sand

    // Two slopes meet at lightness 0.51, which becomes `fundo`. With the default values 0.31 turns
    // into 0.31 - 0.2 * 0.66 = 0.178, and 0.71 into 0.31 + 0.2 * 1.35 = 0.58.
    const double passo = c.l >= 0.51 ? p.luz : p.contraste * 0.55;
    const Hsl de_verde{c.h + (108 - c.h) * 0.3 + (0.45 - c.l) * 2 * p.tom, c.s * p.verde,
                       std::max(0.04, p.fundo + (c.l - 0.51) * passo)};
    const Hsl de_terra{c.h + (1 - areia) * (26 - c.h) * 0.4 + areia * (44 - c.h) * 0.4,
                       c.s * (1.15 * areia + (1 - areia) * p.terra),
                       0.5 + (c.l - 0.5) * 1.12 - (1 - areia) * 0.06};
    const Hsl de_agua{c.h + (206 - c.h) * 0.7, c.s * p.agua, 0.44 + (c.l - 0.5) * 1.1};
    const Hsl de_resto{c.h, c.s * 1.1, 0.5 + (c.l - 0.5) * 1.1};
    // The weights add up to 1, so a hue between two bands gets a mixture and no visible seam.
    const auto juntar = [&](double Hsl::*q) {
        return verde * de_verde.*q + terra * de_terra.*q + agua * de_agua.*q + resto * de_resto.*q;
    };
    return para_rgb({juntar(&Hsl::h), std::min(0.9, juntar(&Hsl::s)), std::clamp(juntar(&Hsl::l), 0.0, 1.0)});
}

Imagem CoresVivas::tabela(const Preset& p) {
    Imagem t(N * N, N);
    const auto nivel = [](int n) { return n / (N - 1.0); };
    const auto oito = [](float v) {
        return static_cast<uint8_t>(std::lround(std::clamp(v, 0.0F, 1.0F) * 255));
    };
    for (int b = 0; b < N; ++b)
        for (int g = 0; g < N; ++g)
            for (int r = 0; r < N; ++r) {
                const Cor c = regra(p, {nivel(r), nivel(g), nivel(b)});
                // Level r 31, g 0, b 1 lands at column 63, row 0.
                t.em(b * N + r, g) = {oito(c.r), oito(c.g), oito(c.b), 255};
            }
    return t;
}

Visual* CoresVivas::aplicar(No& no, std::string_view tom, double intensidade) {
    // Goes first, so that each early return below leaves the layer off.
    if (auto* antes = no.achar("CoresVivas")) antes->liberar();
    const Valor game = dados().obter("game"), cfg = game["colorFilter"];
    const double forca = intensidade < 0 ? cfg["intensity"].real(1) : intensidade;
    // Written this way round, it turns NaN away too.
    if (!(forca > 0)) return nullptr;
    const Valor& na_leve = game["render"]["modoLeve"]["semCoresVivas"];
    if (na_leve.tipo() == Valor::Tipo::Logico && na_leve.logico() && config().get_("modoLeve").logico())
        return nullptr;

    const Valor todos = presets();
    std::string qual(tom);
    // An unknown or empty name falls back to the table's default, then to "viva", which presets()
    // always holds.
    if (!todos.tem(qual)) qual = JS::texto(cfg["default"]);
    if (!todos.tem(qual)) qual = "viva";
    return &no.criar<Filtro>(tabela(Preset::de(todos[qual])), std::min(1.0, forca));
}
