/*
 * Draws a round button whose picture comes from one of three sources: an item's texture or a table
 * of pictures, a small drawing made of shapes, or the icon's own text. The texture is looked up
 * once in por_icone, when the name changes; desenhar then tries the sources in that order each
 * time. All sizes follow from the radius, so one set of drawings serves buttons of any size.
 */
#include "cliente/jogo/interacao/bolinha.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "cliente/base/fontes.h"
#include "cliente/jogo/interacao/regras_da_dica.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "comum/regras/itens/regras_itens.h"

using namespace kit;

namespace {

constexpr double BEIRA = 4;     // around the disc, for its shadow
// The shapes are laid out around (0, 0) for this radius; desenhar scales them to that of the
// button.
constexpr double DESENHO = 19;  // the radius for which the icons below are drawn

// --- what is told by a thing that everybody knows ---

struct Figura {
    std::string_view icone, coisa;  // an item, or a picture
};
constexpr Figura FIGURAS[] = {
    {"esfolar", "ITM_FERR_FACA_N01"},
    {"pesca", "ITM_FERR_VARA_N01"},
    {"obra", "ITM_FERR_MARTELO_N01"},
    {"obras", "ITM_FERR_MARTELO_N01"},
    {"colher", "ITM_FERR_FOICE_N01"},
    {"regar", "ITM_BALDE_AGUA_v01"},
    {"alimentar", "ITM_RACAO_v01"},
    {"peixe", "ITM_PEIXE_F01_v01"},
    {"pacote", "ITM_PACOTE_v01"},
    {"pacotes", "ITM_PACOTE_v01"},
    {"caldeirao", "ITM_POCAO_VIDA_M_v01"},
    {"cozinha", "ITM_COMIDA_SOPA_DE_VIZINHO_v01"},
    {"fazenda", "ITM_SEMENTE_CENOURA_v01"},
    {"vendedor", "ITM_BOLSA_N01_v01"},
    {"arena", "assets/ui/UI_ICONE_ESPADA_v01.png"},
    {"banco", "assets/ui/UI_ICONE_OURO_v01.png"},
    {"correio", "assets/ui/UI_ICONE_PERGAMINHO_v01.png"},
};

// An item's own id goes before the table. An empty texture is a normal answer: it tells desenhar
// to go on to the shapes or the text.
Textura figura_de(std::string_view icone) {
    if (!RegrasItens::def(icone).nulo()) return tex_item(icone);
    const auto f = std::ranges::find(FIGURAS, icone, &Figura::icone);
    if (f == std::end(FIGURAS)) return {};
    // The prefix tells an item from the path of a picture, so new rows must keep to one of the two
    // forms.
    const Textura t = f->coisa.starts_with("ITM_") ? tex_item(f->coisa) : tex(Valor(std::string(f->coisa)));
    return t;
}

// --- what is drawn, around the middle of the disc ---

void balao(Pintor& p) {
    p.poligono({{-6, 3}, {1, 3}, {-7, 11}}, TEXTO);
    p.caixa({-11, -9, 22, 14}, {.fundo = TEXTO, .raio = 4});
    for (const double x : {-5.0, 0.0, 5.0}) p.ret({x - 1.5, -3.5, 3, 3}, BORDA);
}

void exclamacao(Pintor& p) {
    p.poligono({{-4, -11}, {4, -11}, {2.5, 3}, {-2.5, 3}}, TITULO);
    p.ret({-3, 6, 6, 5}, TITULO);
}

// As over the head of who waits for what he has asked.
void interrogacao(Pintor& p) {
    p.arco({0, -5}, 5, -PI, PI / 2, BOM, 4);
    p.ret({-2, -1, 4, 5}, BOM);
    p.ret({-2.5, 7, 5, 5}, BOM);
}

void porta(Pintor& p) {
    p.caixa({-8, -11, 16, 22}, {.fundo = METAL_ESCURO, .raio = Quatro(8, 8, 0, 0)});
    p.caixa({-5.5, -8, 11, 19}, {.fundo = METAL, .raio = Quatro(5, 5, 0, 0)});
    p.disco({2.5, 2}, 1.6, TITULO);
}

void redemoinho(Pintor& p) {
    // Three arcs with radii 5, 7.6 and 10.2, each begun 2.1 radians after the one inside it and
    // 3.6 long, so that they overlap like a spiral.
    for (int i = 0; i < 3; ++i) {
        const double de = i * 2.1;
        p.arco({}, 5.0 + 2.6 * i, de, de + 3.6, CIANO, 2);
    }
    p.disco({}, 2.4, TEXTO);
}

void troca(Pintor& p) {
    p.ret({-5, -6.5, 15, 4}, RUIM), p.poligono({{-11, -4.5}, {-4, -10}, {-4, 1}}, RUIM);
    p.ret({-10, 3.5, 15, 4}, CIANO), p.poligono({{11, 5.5}, {4, 0}, {4, 11}}, CIANO);
}

void mao(Pintor& p) {
    const Cor pele = "#f0c9a0";
    constexpr std::array DEDOS{Vec2(-6.5, -7), Vec2(-2.5, -10), Vec2(1.5, -9), Vec2(5.5, -6)};
    for (const Vec2 d : DEDOS) p.caixa({d.x - 1.6, d.y, 3.2, 12}, {.fundo = pele, .raio = 1.6});
    p.caixa({-8, -1, 15.2, 11}, {.fundo = pele, .raio = 4});
    p.poligono({{-7, 4}, {-12, -1}, {-10, -3}, {-5, 0}}, pele);
}

struct Desenho {
    std::string_view icone;
    void (*faz)(Pintor&);
};
// Names must match those that por_icone ends up with. One that stands neither here nor among the
// textures is written out as text.
constexpr Desenho DESENHOS[] = {{"npc", balao},        {"missao", exclamacao},   {"entrega", interrogacao},
                                {"porta", porta},      {"teleporte", redemoinho}, {"troca", troca},
                                {"padrao", mao}};

}  // namespace

Bolinha::Bolinha(std::string icone, std::function<void()> ao_tocar, double raio)
    : Botao("", std::move(ao_tocar)), raio_(raio) {
    // The control is larger than its disc: with a radius of 19 the side is 2 * (19 + 4) = 46.
    const double lado = 2 * (raio + BEIRA);
    por_minimo({lado, lado});
    seta = Palco::Seta::Mao;
    por_icone(std::move(icone));
}

void Bolinha::por_icone(std::string icone) {
    // The rules may put another icon in place of the one asked for; without an entry the name
    // stays. The comparison comes after this exchange because icone_ holds the exchanged name, and
    // it spares the texture lookup when nothing changes.
    icone = RegrasDaDica::agora().icones[icone].texto(icone);
    if (icone == icone_) return;
    icone_ = std::move(icone);
    figura_ = figura_de(icone_);
}

void Bolinha::pendurar(Vec2 ponto) {
    const double lado = 2 * (raio_ + BEIRA);
    const double acima = RegrasDaDica::agora().acima;
    // Puts the lower edge of the disc, not of the control, at the wanted height over the point.
    // With radius 19, a point at y = 200 and a distance of 10, the control reaches from 148 to 194
    // and the disc ends at 190. Rounding keeps it on whole units.
    por_lugar({std::round(ponto.x - lado / 2), std::round(ponto.y - acima - lado + BEIRA), lado, lado});
}

// Round like the disc, its margin of 4 included, so the corners of the square do not answer.
bool Bolinha::contem(Vec2 local) const { return local.distancia(tamanho() / 2) <= raio_ + BEIRA; }

void Bolinha::desenhar(Pintor& p) {
    const Vec2 meio = tamanho() / 2;
    desenhar_redonda(p, meio, raio_, OURO, seguro());
    if (figura_) {
        // The longer side becomes 1.35 times the radius and the proportions stay: at radius 19 a
        // picture of 128 by 64 is shown at about 25.7 by 12.8.
        const double cabe = raio_ * 1.35, maior = std::max(figura_.largura(), figura_.altura());
        p.imagem(figura_, Ret::ao_redor(meio, figura_.tamanho() * (cabe / maior)));
        return;
    }
    // Moves the origin to the middle and scales for all that follows, which is why the shapes and
    // the text below use coordinates around zero. A radius of 38 gives a factor of 1.8. The change
    // lasts as long as guarda lives.
    const auto guarda = p.com(Transforma::mover(meio) * Transforma::escalar(raio_ / DESENHO * 0.9));
    if (const auto d = std::ranges::find(DESENHOS, icone_, &Desenho::icone); d != std::end(DESENHOS))
        return d->faz(p);
    escrever(p, icone_, Ret::ao_redor({}, {2 * DESENHO, 2 * DESENHO}),
             {.fonte = Fontes::texto(800), .tamanho = 20, .cor = TEXTO}, Alinhar::Centro, Alinhar::Centro);
}
