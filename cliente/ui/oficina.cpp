/*
 * Paints the piece on show at a workshop counter and builds the rows, level buttons and outcome
 * panels around it. What the piece shows follows from its public fields, its moment and the
 * seconds t_ since that moment began: tocar sets both, ao_quadro moves the time on, and desenhar
 * paints from back to front without changing any of it. The free functions add ready-made controls
 * to a parent node and return a reference to a part that the caller may still change.
 */
#include "cliente/ui/oficina.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/ui/desenhos.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"

namespace kit {

namespace {

constexpr double ARTE = 24;  // item pictures are drawn on so many art pixels

// The item's own rarity goes before that of its definition; with neither it counts as Comum, which
// gets plain METAL instead of a rarity colour.
Cor luz_de(const Valor& it) {
    const Valor def = RegrasItens::def(it["id"].vista());
    const std::string r = JS::ou(JS::ou(it["meta"]["rarity"], def["rarity"]), "Comum");
    return r == "Comum" ? METAL : RAR(r);
}

}  // namespace

Vitrine::Vitrine(const Valor& it, double lado) : Vitrine(tex_item(it["id"].vista()), luz_de(it), lado) {
    if (const double mel = JS::ou(it["meta"]["mel"], 0.0); mel > 0) placa = "+" + fmt(mel);
}

Vitrine::Vitrine(Textura figura, Cor luz, double lado) : luz(luz), figura_(std::move(figura)) {
    por_minimo({lado, lado});
    encaixar(Encaixe::Centro, Encaixe::Centro);
}

// Light that turns slowly behind the piece.
void Vitrine::raios(Pintor& p, Vec2 meio, double raio) const {
    constexpr int QUANTOS = 12;
    // Fades in over 0.25 s, holds full strength until 0.8 s, then sinks towards 0.7: at 1.3 s it
    // is about 0.81.
    const double forca = std::min(1.0, t_ / 0.25) * (0.7 + 0.3 * std::exp(-2 * std::max(0.0, t_ - 0.8)));
    for (int i = 0; i < QUANTOS; ++i) {
        const double a = 2 * PI * i / QUANTOS + t_ * 0.12, largo = i % 2 ? 0.13 : 0.2;
        const double longe = raio * (i % 2 ? 1.7 : 2.1);
        const Cor dentro = misturar(luz, BRANCO, 0.4).com_alfa(0.95 * forca), fora = luz.com_alfa(0);
        p.triangulos(
            {meio, meio + Vec2::do_angulo(a - largo, longe), meio + Vec2::do_angulo(a + largo, longe)},
            {dentro, fora, fora});
    }
}

// Each spark's place comes from its index and t_ alone, so nothing is kept between frames and a
// window built anew can go on midway.
void Vitrine::faiscas(Pintor& p, Vec2 meio, double raio) const {
    constexpr int QUANTAS = 34;
    constexpr double VIDA_S = 1.5;
    if (t_ > VIDA_S) return;
    for (int i = 0; i < QUANTAS; ++i) {
        // Steps of about 137.5 degrees keep successive sparks well apart; i * 7 % 13 runs through
        // 0 to 12, so flights are 0.75 to 1.83 radii long.
        const double a = i * 2.39996, voo = (0.75 + 0.09 * (i * 7 % 13)) * raio;
        const double k = 1 - std::exp(-3.2 * t_), some = std::clamp(1 - t_ / VIDA_S, 0.0, 1.0);
        const Vec2 onde = meio + Vec2::do_angulo(a, raio * 0.5 + voo * k) + Vec2(0, 34 * t_ * t_);
        const double lado = i % 3 ? 3 : 5;
        p.ret(Ret::ao_redor(onde.piso(), {lado, lado}),
              misturar(luz, BRANCO, i % 2 ? 0.7 : 0.25).com_alfa(std::min(1.0, 2 * some)));
    }
}

// The well behind the piece is cracked.
void Vitrine::rachas(Pintor& p, Vec2 meio, double raio) const {
    constexpr int QUANTAS = 7;
    for (int i = 0; i < QUANTAS; ++i) {
        const double a = 2 * PI * i / QUANTAS + 0.35 * (i % 3);
        std::array<Vec2, 4> pontos;
        for (size_t k = 0; k < pontos.size(); ++k) {
            // The first point is not bent, later ones swing to alternate sides, and odd cracks
            // mirror even ones. The points run from 0.3 to 0.975 of the radius, so a crack ends
            // just inside the well.
            const double torto = (k % 2 ? 0.16 : -0.12) * (i % 2 ? 1 : -1) * (k ? 1 : 0);
            pontos[k] = meio + Vec2::do_angulo(a + torto, raio * (0.3 + 0.225 * static_cast<double>(k)));
        }
        p.linhas(pontos, BORDA, 3);
        for (Vec2& q : pontos) q += Vec2(1, 1);
        p.linhas(pontos, RUIM.com_alfa(0.55), 1);
    }
}

void Vitrine::desenhar(Pintor& p) {
    // A chance takes 9 points of radius for its ring, even when it is 0: at a side of 144 the
    // radius is 61 with it and 70 without.
    const double lado = std::min(tamanho().x, tamanho().y), anel = chance ? 9 : 0;
    const Vec2 meio = area().meio();
    const double raio = lado / 2 - anel - 2, traco = 2;
    const bool feito = momento_ == Momento::Feito, falhou = momento_ == Momento::Falhou;
    const Cor brilho = falhou ? RUIM : luz;
    p.disco(meio, lado * 0.78, brilho.com_alfa(0.5), brilho.com_alfa(0));
    if (feito) raios(p, meio, lado / 2);

    if (chance) {
        const double fora = lado / 2, furo = fora - anel + 2;
        p.disco(meio, fora, BORDA);
        p.fatia(meio, fora - 1, 0, 2 * PI, ELEVADO, furo);
        // Angles count from the top, hence -PI / 2: a chance of 0.25 ends at angle 0.
        const double ate = -PI / 2 + 2 * PI * std::clamp(*chance, 0.0, 1.0);
        p.fatia(meio, fora - 1, -PI / 2, ate, OURO, furo);
        p.fatia(meio, fora - 1, -PI / 2, ate, misturar(OURO, BRANCO, 0.45), fora - 3);
    }
    p.disco(meio, raio + traco, BORDA);
    p.disco(meio, raio, METAL_ESCURO);
    p.disco(meio - Vec2(0.5, 0.5), raio - 0.5, falhou ? RUIM : METAL);
    p.disco(meio, raio - traco, BORDA);
    p.disco(meio, raio - 2 * traco, misturar(ELEVADO, brilho, 0.62), misturar(SLOT, brilho, 0.14));
    if (falhou) rachas(p, meio, raio - 2 * traco);

    if (momento_ == Momento::Fazendo) {
        // Half full at 0.35 s; once full it stays so until tocar sets another moment, for nothing
        // here ends the work.
        const double ate = -PI / 2 + 2 * PI * std::min(1.0, t_ / FOLEGO_S);
        p.fatia(meio, raio + traco, -PI / 2, ate, OURO, raio - 2 * traco);
    }

    // Whole multiples keep the art pixels equal: at a side of 144 without a chance, 66 * 1.72 is
    // 113.5, which holds 24 four times, so 96. A smaller well still gets 24.
    const double cabe = (raio - 2 * traco) * 1.72, vezes = std::max(1.0, std::floor(cabe / ARTE));
    double arte = vezes * ARTE, dx = 0;
    if (feito && t_ < 0.3) arte *= 1 + 0.35 * std::sin(PI * t_ / 0.3);
    // The limit of 0.36 s also guards the index: four jumps of 0.09 s each keep t_ / 0.09 below 4.
    if (constexpr std::array PULOS{-4.0, 4.0, -3.0, 3.0}; falhou && t_ < 0.36)
        dx = PULOS[static_cast<size_t>(t_ / 0.09)];
    const Ret onde = Ret::ao_redor(meio + Vec2(dx, 0), {arte, arte});
    p.elipse(meio + Vec2(0, arte * 0.47), {arte * 0.36, arte * 0.08}, BORDA.com_alfa(0.5));
    if (figura_) {
        p.imagem(figura_, onde.movido({0, 3}), {.cor = Cor(0, 0, 0, 0.4)});
        p.imagem(figura_, onde);
        if (feito && t_ < 0.45) {
            const auto claro = p.aditivo();
            p.imagem(figura_, onde, {.cor = BRANCO.com_alfa(1 - t_ / 0.45)});
        }
    }
    // After the picture, so that sparks fly in front of it, while the rays were drawn behind.
    if (feito) faiscas(p, meio, lado / 2);

    if (placa.empty()) return;
    const Letra letra{.fonte = Fontes::texto(900), .tamanho = 17, .cor = falhou ? RUIM : OURO};
    const Vec2 t(std::ceil(letra.largura(placa)) + 20, 26);
    const Ret chapa(std::round(meio.x - t.x / 2), std::round(meio.y + lado / 2 - t.y * 0.85), t.x, t.y);
    plaqueta().desenhar(p, chapa);
    escrever(p, placa, chapa, letra);
}

SlotItem& ingrediente(No& em, std::string_view id, double tem, double quer, std::string nome) {
    const bool chega = tem >= quer;
    auto& linha = em.criar<Linha>(8);
    auto& lugar = slot_item(linha, dic({{"id", id}, {"qty", 1}}), 36);
    lugar.canto.clear();
    auto& c = linha.criar<Coluna>(4, Alinhar::Centro);
    c.crescer();
    auto& topo = c.criar<Linha>(6);
    auto& n = rot(topo, nome.empty() ? RegrasItens::nome(id) : std::move(nome), 12, TEXTO, 700);
    n.quebrar(), n.crescer();
    rot(topo, frase("%s/%s", fmt(tem), fmt(quer)), 13, chega ? BOM : RUIM, 800)
        .encaixar(Encaixe::Preenche, Encaixe::Inicio);
    // max keeps a need of 0 from dividing by zero. The ratio is passed on unclamped: 24 of 12
    // gives 2.
    barra_fina(c, tem / std::max(1.0, quer), chega ? BOM : RUIM).por_minimo({40, 5});
    return lugar;
}

// pode is asked while the row is built and not again, so a change in what is allowed needs a new
// row. An empty list still makes a grid of one column.
Grade& regua(No& em, const std::vector<double>& niveis, double atual, std::function<void(double)> ao_escolher,
             const std::function<bool(double)>& pode) {
    auto& g = em.criar<Grade>(static_cast<int>(std::max<size_t>(1, niveis.size())), 3);
    for (const double n : niveis) {
        auto& b = botao(g, fmt(n), [ao_escolher, n] { ao_escolher(n); });
        estilo_btn(b, 13, 2, 0).crescer();
        // Compared exactly, so atual must be one of niveis to be marked. The current level is not
        // switched off even where pode would refuse it.
        if (n == atual)
            b.mudar_estilo([](EstiloDeBotao& e) {
                // The hover look is optional and gets the mark too, or the gold would vanish under
                // the pointer.
                for (Fundo* f : {&e.normal, e.sobre ? &*e.sobre : nullptr}) {
                    if (!f) continue;
                    f->caixa.fundo = misturar(FILL, OURO, 0.2).com_alfa(1), f->caixa.borda = OURO;
                    f->borda_luz = OURO;
                }
                e.letra.cor = OURO;
                e.cor_sobre = OURO;
            });
        else if (pode && !pode(n))
            b.por_ativo(false);
    }
    return g;
}

Controle& desfecho(No& em, const Rico& texto, Desfecho como) {
    const Cor cor = como == Desfecho::Bom ? BOM : como == Desfecho::Mau ? RUIM : CLARO;
    auto& p = em.criar<Painel>(
        Fundo{.caixa = {.fundo = misturar(FILL, cor, como == Desfecho::Neutro ? 0.04 : 0.16).com_alfa(1),
                        .borda = como == Desfecho::Neutro ? ELEVADO : cor,
                        .largura = 2},
              .degrau = 1,
              .margem = {12, 8}});
    p.toques_passam = true;
    texto_rico(p, texto, 14, como == Desfecho::Neutro ? APAGADO : TEXTO, true);
    return p;
}

}  // namespace kit
