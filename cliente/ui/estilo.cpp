/*
 * Makes labels, buttons and fields as loose pieces, which the caller owns until it joins them to a
 * parent. The button makers all end in the one that takes an `EstiloDeBotao::Ref`, and there the
 * click sound is tied on, ahead of any handler the caller adds. Labels and buttons given no font
 * fall back to `pixel()`.
 */
#include "cliente/ui/estilo.h"

#include "cliente/som/som.h"
#include "cliente/ui/fontes.h"

namespace {

constexpr double ALTURA_DO_CAMPO = 44;

class FundoRadial : public Controle {
  public:
    FundoRadial() { cobrir(); }
    void desenhar(Pintor& p) override {
        const Vec2 t = tamanho();
        p.ret(area(), tema().fundo);
        // The clip is held until the function ends, since the first disc is larger than the area:
        // 1600 by 1200 gives a radius of 1440, while the farthest corner is some 1117 from `meio`.
        const auto corte = p.recortado(area());
        const Vec2 meio(t.x * 0.5, t.y * 0.35);
        p.disco(meio, t.comprimento() * 0.72, tema().painel, tema().fundo);
        p.disco(meio, t.comprimento() * 0.4, tema().elevado.com_alfa(0.6), tema().elevado.com_alfa(0));
    }
};

}  // namespace

// A lighter weight is raised: 400 gives 500, while 800 stays.
Fonte::Ref Estilo::pixel(int peso) { return Fontes::arquivo("Nunito.ttf", std::max(peso, 500)); }
Fonte::Ref Estilo::titulo_pixel() { return Fontes::arquivo("Nunito.ttf", 800); }

Fundo Estilo::caixa(Cor fundo, Cor borda, double largura, double raio) {
    return {.caixa = {.fundo = fundo, .borda = borda, .largura = largura, .raio = raio}};
}

Fundo Estilo::margem(Fundo s, double h, double v) {
    s.margem = {h, v};
    return s;
}

std::unique_ptr<Rotulo> Estilo::rotulo(std::string txt, double tam, Cor cor, Fonte::Ref fonte, bool centro,
                                       bool quebra) {
    auto l = std::make_unique<Rotulo>(
        std::move(txt), Letra{.fonte = fonte ? std::move(fonte) : pixel(), .tamanho = tam, .cor = cor});
    l->quebrar(quebra);
    if (centro) l->alinhar(Alinhar::Centro);
    return l;
}

Rotulo& Estilo::sombra(Rotulo& l, Cor cor, double d) {
    // The change is made on a copy, so it takes effect only through `por_letra`.
    Letra letra = l.letra();
    letra.sombra = cor;
    letra.sombra_desvio = {d, d};
    l.por_letra(letra);
    return l;
}

std::unique_ptr<Botao> Estilo::botao(std::string txt, EstiloDeBotao::Ref estilo) {
    auto b = std::make_unique<Botao>(std::move(txt), std::move(estilo));
    // The handler captures nothing and asks for `som()` only at the press.
    b->apertou.ligar([] { som().efeito("ui_click"); });
    return b;
}

std::unique_ptr<Botao> Estilo::botao(std::string txt, Fundo normal, Cor cor, double tam, Fonte::Ref fonte,
                                     std::optional<Fundo> em_cima) {
    EstiloDeBotao e{.letra = {.fonte = fonte ? std::move(fonte) : pixel(), .tamanho = tam, .cor = cor},
                    .normal = std::move(normal)};
    e.sobre = std::move(em_cima);
    return botao(std::move(txt), EstiloDeBotao::novo(std::move(e)));
}

std::unique_ptr<Botao> Estilo::botao_principal(std::string txt) {
    return botao(std::move(txt), tema().botao_ouro);
}
std::unique_ptr<Botao> Estilo::botao_contorno(std::string txt) { return botao(std::move(txt), tema().botao); }

std::unique_ptr<Campo> Estilo::campo(bool segredo, int maximo, std::string dica) {
    auto c = std::make_unique<Campo>(std::move(dica));
    c->por_segredo(segredo);
    c->por_maximo(maximo);
    // Only the height gets a minimum; the width is left to whoever arranges the field.
    c->por_minimo({0, ALTURA_DO_CAMPO});
    return c;
}

std::unique_ptr<Controle> Estilo::fundo_radial() { return std::make_unique<FundoRadial>(); }
