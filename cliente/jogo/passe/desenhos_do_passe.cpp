/*
 * Paints the pieces of the battle pass as separate controls. Constructors fix the smallest size
 * and take copies of what is to be shown; the `desenhar` methods only read those fields and, where
 * something moves, the seconds that `ao_quadro` has added up in `t_`. Painting runs from back to
 * front, so a later call covers an earlier one and the order of the lines is part of the picture.
 * A change of level or prize state needs a new control, as nothing here updates one.
 */
#include "cliente/jogo/passe/desenhos_do_passe.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/fontes.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "cliente/ui/oficina.h"
#include "comum/js.h"

using namespace kit;

namespace passe {

namespace {

// The box lies around `onde`, so callers give the middle of the text and not a corner.
void no_selo(Pintor& p, const std::string& t, Vec2 onde, double tam, Cor cor) {
    escrever(p, t, Ret::ao_redor(onde, {80, 34}), {.fonte = Fontes::texto(900), .tamanho = tam, .cor = cor});
}

struct Especie {
    std::string_view tipo;
    const char* nome;
};
// `tipo` is matched against the prize's data; a kind missing here simply gets no word on its cell.
constexpr Especie ESPECIES[] = {
    {"bencao", "Bênção"}, {"skin", "Skin"}, {"pet", "Pet"}, {"titulo", "Título"}, {"pacote", "Final"}};

}  // namespace

Bandeira::Bandeira(Textura emblema) : emblema_(std::move(emblema)) { por_minimo({300, 100}); }

void Bandeira::desenhar(Pintor& p) {
    const Ret r = area();
    p.degrade(r, "#240b1c", "#8a2d2a");
    p.disco({r.w * 0.72, r.h + 30}, 260, Cor("#f79b3f").com_alfa(0.55), Cor("#f79b3f").com_alfa(0));
    for (int i = 0; i < 34; ++i) {
        // Places are reckoned on a field 320 wide and 64 high, then scaled to the banner. `sobe`
        // shrinks with time, so embers climb; ember 7 has v = 0.31 and climbs 9.3 units a second.
        const double v = 0.15 + 0.08 * (i % 5), sobe = std::fmod(29.0 * i + 64 * 8 - t_ * 30 * v, 66.0);
        const double x = std::fmod(53.0 * i + 6 * std::sin(0.2 * sobe), 320.0);
        // Those with `i % 5` of 2 or more are the quick ones, and also larger and brighter.
        const double lado = v > 0.3 ? 4 : 3;
        p.ret(Ret(std::floor(x / 320 * r.w), std::floor(sobe / 64 * r.h), lado, lado),
              (v > 0.3 ? Cor("#ffcf6b") : Cor("#f79b3f")).com_alfa(0.85));
    }
    const double w = 4 * r.w / 320;
    for (int i = 0; i < 80; ++i) {
        // The two waves add up to between -3 and 23 units, hence the floor of 4 pixels.
        const double h = (10 + 8 * std::sin(0.09 * i * 4) + 5 * std::sin(0.31 * i * 4)) * r.h / 64;
        // Rounding down the place and up the width leaves no gaps: at 300 wide a column is 3.75,
        // drawn 4 wide from 0, 3, 7 and so on.
        p.ret({std::floor(i * w), r.h - std::max(4.0, h), std::ceil(w), std::max(4.0, h)}, "#160a16");
    }
    if (emblema_) {
        // The longer side becomes `EMBLEMA`: 200 by 100 is drawn 92 by 46.
        const Vec2 t = emblema_.tamanho() * (EMBLEMA / std::max(emblema_.largura(), emblema_.altura()));
        p.imagem(emblema_, Ret(r.w - t.x - 8, (r.h - t.y) / 2, t.x, t.y));
    }
    p.degrade_lado({0, 0, r.w * 0.8, r.h}, Cor("#160a16").com_alfa(0.75), Cor("#160a16").com_alfa(0));
    borda_em_degraus(p, r, 1, METAL, 2);
}

Selo::Selo(double nivel, bool completo, double caminho)
    : nivel_(nivel), caminho_(caminho), completo_(completo) {
    por_minimo({88, 88});
}

void Selo::desenhar(Pintor& p) {
    const Vec2 m = area().meio();
    p.disco(m, 52, OURO.com_alfa(0.4), OURO.com_alfa(0));
    p.disco(m, 42, BORDA);
    p.disco(m, 40, METAL);
    p.disco(m, 36, BORDA);
    // Starts at twelve o'clock: a `caminho_` of 0.25 ends at three. Above 1 it stays one full
    // turn, at 0 there is no arc.
    if (caminho_ > 0)
        p.fatia(m, 39, -PI / 2, -PI / 2 + 2 * PI * std::min(1.0, caminho_), completo_ ? BOM : OURO, 35);
    // Painted after the arc, so it covers all inside radius 33.
    p.disco(m, 33, ELEVADO, SLOT);
    no_selo(p, completo_ ? "Completo" : "Nível", m - Vec2(0, 16), completo_ ? 11 : 12, APAGADO);
    no_selo(p, fmt(nivel_), m + Vec2(0, 6), 30, TITULO);
}

// The name lies below the picture.
Cela::Cela(const Valor& premio, Cor trilha, Premio estado, bool escolhida)
    : Botao("", EstiloDeBotao::novo({.normal = {.margem = {3, 50, 3, 8}}})),
      premio_(premio),
      figura_(textura(premio["icone"].vista())),
      trilha_(trilha),
      estado_(estado),
      escolhida_(escolhida) {
    por_minimo({largura_da_cela(), altura_da_cela()});
    por_dica(premio["nome"].texto());
    constexpr std::string_view TITULO_DE = "Título: ";
    std::string_view nome = premio["nome"].vista();
    // "Título: X" is shortened to "X", since the corner word already tells the kind; the tip keeps
    // the full name.
    if (nome.starts_with(TITULO_DE)) nome.remove_prefix(TITULO_DE.size());
    // On a phone too as small as that: larger ones would be cut in the middle of a word.
    const Letra letra{
        .fonte = Fontes::texto(700), .tamanho = 10, .cor = RAR_NOME(JS::ou(premio["rar"], "Comum"))};
    auto& n = criar<Rotulo>(std::string(nome), letra);
    n.quebrar(), n.por_linhas(2), n.alinhar(Alinhar::Centro);
    n.por_minimo({1, 0});  // long names make no cell wider
    // The label is a control of its own, so it is dimmed here and not by the tint in `desenhar`.
    n.opacidade = estado == Premio::Resgatada ? 0.5 : 1;
}

void Cela::desenhar(Pintor& p) {
    const Ret r = area();
    const bool pronta = estado_ == Premio::Pronta, longe = estado_ == Premio::Longe;
    // Swings between 0.5 and 1 every 1.3 seconds; only the glow uses it.
    const double pulso = pronta ? 0.75 + 0.25 * std::sin(2 * PI * t_ / 1.3) : 1;
    if (pronta) p.disco(r.meio(), largura_da_cela() * 0.78, BOM.com_alfa(0.75 * pulso), BOM.com_alfa(0));
    // Must keep its name: the tint lasts as long as this variable. The glow above is painted
    // before it and stays untinted.
    const auto guarda = p.tingido(BRANCO.com_alfa(estado_ == Premio::Resgatada ? 0.5 : longe ? 0.75 : 1));
    caixa_em_degraus(p, r, 1, BORDA);
    caixa_em_degraus(p, r.crescido(-1), 1, misturar(FILL, trilha_, pronta ? 0.55 : 0.34).com_alfa(1),
                     misturar(FILL, trilha_, 0.12).com_alfa(1));
    // Gold for the chosen one wins over green for a ready one; the thicker rim still tells that it
    // is ready.
    borda_em_degraus(p, r.crescido(-1), 1,
                     escolhida_ ? OURO
                     : pronta   ? BOM
                                : misturar(FILL, trilha_, 0.6).com_alfa(1),
                     pronta ? 3 : 2);
    // The picture spans 13 to 49 from the top, just above the label's margin of 50.
    const Vec2 arte(36, 36), meio(r.w / 2, 31);
    p.imagem(figura_, Ret::ao_redor(meio + Vec2(0, 2), arte), {.cor = Cor(0, 0, 0, 0.4)});
    p.imagem(figura_, Ret::ao_redor(meio, arte));
    if (!pronta) p.ret({4, r.h - 6, r.w - 8, 3}, RAR(JS::ou(premio_["rar"], "Comum")));
    const Letra l{
        .fonte = Fontes::texto(900), .tamanho = 13, .cor = TEXTO, .contorno = BORDA, .contorno_largura = 1.5};
    if (const double n = premio_["qtd"].real(); n > 1)
        escrever(p, "×" + fmt(n), Ret(0, 0, r.w - 5, 51), l, Alinhar::Fim, Alinhar::Fim);
    // The box ends at `r.w - 22`, where the tick begins.
    if (const auto e = std::ranges::find(ESPECIES, premio_["tipo"].vista(), &Especie::tipo);
        e != std::end(ESPECIES)) {
        Letra pequena = l;
        pequena.tamanho = 10, pequena.cor = TITULO;
        escrever(p, e->nome, Ret(6, 4, r.w - 28, 14), pequena, Alinhar::Inicio);
    }
    if (estado_ == Premio::Resgatada) escrever(p, "✔", Ret(r.w - 22, 2, 20, 20), {.tamanho = 16, .cor = BOM});
    if (estado_ == Premio::SemPremium) escrever(p, "👑", Ret(r.w - 24, 2, 22, 20), {.tamanho = 13});
    if (longe) desenhar_cadeado(p, {r.w - 13, 14}, 0.7, true, APAGADO);
}

void Marco::desenhar(Pintor& p) {
    const Vec2 m = area().meio();
    const bool aqui = n_ == nivel_, passou = n_ <= nivel_;
    // Reaches half a gap past each side, so that neighbours `VAO` apart join into one line. A clip
    // to its own area would break it.
    const double de = -VAO / 2, ate = tamanho().x + VAO / 2;
    p.ret({de, m.y - 3, ate - de, 6}, BORDA);
    p.ret({de, m.y - 1.5, ate - de, 3}, passou && !aqui ? OURO : LINHA);
    // At level 5, marker 4 is gold throughout, 5 up to its middle, and 6 not at all.
    if (aqui) p.ret({de, m.y - 1.5, m.x - de, 3}, OURO);
    p.disco(m, aqui ? 13 : 11, BORDA);
    p.disco(m, aqui ? 12 : 9.5, aqui ? OURO : passou ? METAL : ELEVADO);
    escrever(p, fmt(n_), area(),
             {.fonte = Fontes::texto(900),
              .tamanho = aqui ? 14.0 : 12.0,
              .cor = aqui     ? BORDA
                     : passou ? TEXTO
                              : APAGADO});
}

}  // namespace passe
