/*
 * Sizes, lays out, draws and drags the frame of a window. `medida` hands the height of the content
 * to `medir`, which picks size and head for each `Feitio`. `arrumar_filhos` keeps that head in
 * `cabeca_`, places the parts by it and ends in `colocar_na_tela`; `desenhar` paints from the same
 * `cabeca_`, so the layout has to come first. Placing and dragging share `posicao`: while
 * `aperto_` is set, `colocar_na_tela` leaves it to `arrastar`.
 */
#include "cliente/jogo/janelas/janela.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/jogo/hud/controle_pad.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "motor/palco/controles/rolagem.h"

using namespace kit;

namespace {

constexpr double CABECA = 42, MENOR_CABECA = 0.65 * CABECA;
constexpr double MOLDURA = 6, BEIRA = 2;         // the frame; how far its parts begin inside the edge
constexpr double LADO = 14, CIMA = 12, PE = 14;  // around the body, from `BEIRA` on
constexpr double DA_BARRA = 2;                   // between the bar of the list and the frame
constexpr double NO_PE = 8;                      // above and below what stands in the foot
constexpr double LETRA_DO_TITULO = 19, MENOR_TITULO = 12;
constexpr Vec2 CASCATA{26, 22};
constexpr double DA_TELA = 4;  // between a window and the edge of the screen
constexpr double DA_BARRA_DE_ACOES = 100;

// How much of the screen a window may take that does not follow its content.
struct FatiaDaTela {
    double largura, altura, maior_altura;
};
// `Loja` lands in the default. `Comum`, `Mapa` and `Livro` do not come here, since `medir` has
// returned before.
FatiaDaTela parte_de(Janela::Feitio f) {
    switch (f) {
        case Janela::Feitio::Melhoria:
            return {0.96, 0.82, 10000};
        case Janela::Feitio::Leilao:
            return {0.97, 0.86, 620};
        default:
            return {0.97, 0.86, 640};
    }
}

// The head shrinks by the share that is lacking, but not below 28. Content of 500 in a height of
// 500 lacks 46 with head and edges: 42 - 46 * 42 / 542 is 38.4, rounded up to 39.
double cabeca_para(double conteudo, double altura) {
    const double falta = CABECA + conteudo + 2 * BEIRA - altura;
    if (falta <= 0 || em_toque()) return CABECA;  // a finger finds the way out
    return std::ceil(std::max(MENOR_CABECA, CABECA - falta * CABECA / (CABECA + conteudo)));
}

void losango(Pintor& p, Vec2 meio, double raio, Cor cor) {
    p.poligono({meio - Vec2(0, raio), meio + Vec2(raio, 0), meio + Vec2(0, raio), meio - Vec2(raio, 0)}, cor);
}

}  // namespace

Janela::Janela(std::string titulo, std::string tecla, Feitio feitio, double largura)
    : tecla_(std::move(tecla)), feitio_(feitio), largura_(largura) {
    ponteiro = Ponteiro::Para;
    rola_ = &criar<Rolagem>();
    rola_->nome = "corpo";  // keeps its place when the window is built anew
    rola_->barras_por_cima(true);
    margem_ = &rola_->criar<Margem>(Quatro());
    corpo = &margem_->criar<Coluna>(8);
    topo = &criar<Coluna>(8);
    pe = &criar<Fluxo>(12, 8);
    titulo_ = &criar<Rotulo>(std::move(titulo),
                             Letra{.fonte = Fontes::titulo(800), .cor = TITULO, .sombra = BORDA});
    titulo_->alinhar(Alinhar::Centro);
    titulo_->cortar();
    x_ = &cruz(*this, [this] { fechar.emitir(); });
    // Has to come last: it reaches for the margin, the title, the cross, `topo` and `pe`, which
    // must exist by then.
    por_feitio(feitio, largura);
}

// Only the contents go. Frame, scrolling list and an ongoing drag outlive a rebuild, so the window
// stays where it is.
void Janela::limpar() {
    corpo->liberar_filhos();
    topo->liberar_filhos();
    pe->liberar_filhos();
}

void Janela::titulo_trocar(std::string titulo) { titulo_->por_texto(std::move(titulo)); }

void Janela::por_feitio(Feitio feitio, double largura) {
    feitio_ = feitio;
    largura_ = largura;
    const bool livro = feitio == Feitio::Livro;
    // The list begins at `MOLDURA`, not at the edge, so 10 of margin plus 6 of frame give the 16
    // at which `topo` and `pe` begin. On the right the list is 2 narrower, hence 8 there. This
    // must agree with the width `medir` gives to `corpo`, or the measured height is wrong.
    constexpr double lado = LADO + BEIRA - MOLDURA;
    margem_->por_margem(livro ? Quatro() : Quatro(lado, CIMA, lado - DA_BARRA, PE + BEIRA - MOLDURA));
    for (Controle* c : std::initializer_list<Controle*>{titulo_, x_, topo, pe}) c->mostrar(!livro);
    mudou_de_medida();
}

// --- size ---

Janela::Medida Janela::medir(Feitio feitio, double largura, Vec2 tela, bool toque,
                             const std::function<double(double largura)>& corpo) {
    if (feitio == Feitio::Mapa) {
        if (toque) return {tela - Vec2(12, 12), CABECA};
        return {{std::min(largura, tela.x - 16), tela.y - 60}, CABECA};
    }
    if (feitio == Feitio::Livro) {
        const double w = std::min(largura, tela.x);
        return {{w, std::min(corpo(w), tela.y)}, 0};
    }
    // `corpo` is asked with the width between the sides, 32 less than the window: 528 for one of
    // 560.
    const auto conteudo = [&](double w) { return corpo(w - 2 * (LADO + BEIRA)) + CIMA + PE; };
    // Under a window of the mouse the action bar stays free.
    const double livre = toque ? tela.y : tela.y - 2 * DA_BARRA_DE_ACOES;
    if (feitio == Feitio::Comum) {
        const double w = std::floor(std::min(largura, 0.94 * tela.x)), c = conteudo(w);
        // With the mouse on a screen 720 high, 520 are left. Content of 600 would need 646, so the
        // window stops at 520, the head gives way to 34 and the body scrolls.
        const double maior = std::floor(toque ? 0.82 * tela.y : livre);
        return {{w, std::min(CABECA + c + 2 * BEIRA, maior)}, cabeca_para(c, maior)};
    }
    const FatiaDaTela parte = parte_de(feitio);
    // Touch drops `maior_altura`, but the share of the screen still holds. On a screen 1080 high
    // an auction gets 620 with the mouse and 928 under a finger.
    const Vec2 t = Vec2(std::min(largura, parte.largura * tela.x),
                        std::min({toque ? tela.y : parte.maior_altura, parte.altura * tela.y, livre}))
                       .piso();
    return {t, feitio == Feitio::Loja ? cabeca_para(conteudo(t.x), t.y) : CABECA};
}

Vec2 Janela::tela() const {
    const Controle* p = pai_controle();
    return p ? p->tamanho() : Vec2();
}

// Brings its own gap above, so that an empty `topo` takes no room at all; `arrumar_filhos` takes
// the gap off again when it places the column.
double Janela::altura_do_topo(double largura) const {
    return topo->filhos().empty() ? 0 : CIMA + topo->altura_minima(largura);
}

double Janela::altura_do_pe(double largura) const {
    return pe->filhos().empty() ? 0 : 2 * NO_PE + pe->altura_minima(largura);
}

// Topo and foot count as content here, so a window grows with them just as with its body.
Janela::Medida Janela::medida() const {
    return medir(feitio_, largura_, tela(), em_toque(), [this](double largura) {
        return altura_do_topo(largura) + corpo->altura_minima(largura) + altura_do_pe(largura);
    });
}

void Janela::arrumar_filhos() {
    if (feitio_ == Feitio::Livro) {
        colocar(*rola_, area());
        return colocar_na_tela();
    }
    cabeca_ = medida().cabeca;
    const Vec2 t = tamanho();
    // `fundo` is the lower edge of the head, `dentro` what the frame leaves visible of it: 44 and
    // 38 for a full head of 42.
    const double fundo = BEIRA + cabeca_, dentro = fundo - MOLDURA;
    const double no_pe = t.x - 2 * (LADO + BEIRA), alto = altura_do_pe(no_pe), cima = altura_do_topo(no_pe);
    colocar(*topo, {LADO + BEIRA, fundo + CIMA, no_pe, std::max(0.0, cima - CIMA)});
    // The list gets what head, `topo` and foot leave over, so it alone scrolls when the window is
    // too low.
    colocar(*rola_,
            {MOLDURA, fundo + cima, t.x - 2 * MOLDURA - DA_BARRA, t.y - fundo - cima - MOLDURA - alto});
    colocar(*pe, {LADO + BEIRA, t.y - MOLDURA - alto + NO_PE, no_pe, std::max(0.0, alto - 2 * NO_PE)});
    // The cross follows the head: 26 with the mouse in a full one, but 22 when the head has shrunk
    // to 28.
    const double lado = std::min(dentro - 2, em_toque() ? 36.0 : 26.0);
    colocar(*x_, {t.x - MOLDURA - 6 - lado, MOLDURA + std::floor((dentro - lado) / 2), lado, lado});
    Letra letra = titulo_->letra();
    letra.fonte = Fontes::legivel() ? Fontes::arquivo("Cinzel.ttf", 800) : Fontes::titulo(800);
    letra.tamanho = std::min(LETRA_DO_TITULO, std::floor(dentro * 0.64));
    // The room of the cross is kept free on both sides, which holds the title in the middle of the
    // frame: 44 each at a full head with the mouse, leaving 472 of 560.
    const double ao_lado = MOLDURA + 12 + lado, cabe = t.x - 2 * ao_lado;
    if (const double quer = letra.largura(titulo_->texto()); quer > cabe)
        letra.tamanho = std::max(MENOR_TITULO, std::floor(letra.tamanho * cabe / quer));
    if (letra != titulo_->letra()) titulo_->por_letra(letra);
    colocar(*titulo_, {ao_lado, MOLDURA, cabe, dentro});
    colocar_na_tela();
}

void Janela::colocar_na_tela() {
    // Nobody pulls a window out of the player's hand.
    if (aperto_) return;
    const Vec2 tela = this->tela(), t = tamanho();
    // A new width places the window afresh, even a dragged one; more height does so only until the
    // player has dragged it. One that shrinks keeps its corner, so it does not jump when content
    // goes.
    if (posta_com_.x != t.x || (t.y > posta_com_.y && !arrastada_)) {
        posta_com_ = t;
        posicao = ((tela - t) / 2).piso() + CASCATA * em_cascata;
        if (!em_toque()) posicao.y = std::min(posicao.y, tela.y - DA_BARRA_DE_ACOES - t.y);
        // The map sets its own height on the screen, without cascade or action bar; sideways the
        // cascade still counts.
        if (feitio_ == Feitio::Mapa) posicao.y = std::floor((tela.y - t.y) / 2) + (em_toque() ? 0 : 20);
    }
    // `std::clamp` needs an upper bound that is not below the lower one. A window larger than the
    // screen therefore sticks at 4 and shows its upper left corner.
    const auto segurar = [](double v, double maior) {
        return std::clamp(v, DA_TELA, std::max(DA_TELA, maior));
    };
    posicao = {segurar(posicao.x, tela.x - t.x - DA_TELA), segurar(posicao.y, tela.y - t.y - DA_TELA)};
}

// --- look ---

void Janela::desenhar(Pintor& p) {
    if (feitio_ == Feitio::Livro) return;
    tema().moldura.desenhar(p, area());
    const Vec2 t = tamanho();
    const Ret cabeca(MOLDURA, MOLDURA, t.x - 2 * MOLDURA, BEIRA + cabeca_ - MOLDURA);
    {
        // The corners of the frame go down in steps, and so does what lies in it.
        const auto guarda = p.recortado({cabeca.x, cabeca.y, cabeca.w, cabeca.h - 4});
        // Reaches 12 below the clipped area, so that the steps at its lower corners are cut off
        // and the head ends in a straight line.
        caixa_em_degraus(p, {cabeca.x, cabeca.y, cabeca.w, cabeca.h + 8}, 2, ELEVADO);
    }
    p.ret({cabeca.x, cabeca.baixo() - 4, cabeca.w, 2}, BORDA);
    p.ret({cabeca.x, cabeca.baixo() - 2, cabeca.w, 2}, METAL_ESCURO);
    if (feitio_ == Feitio::Mapa)
        p.ret({cabeca.x, cabeca.baixo(), cabeca.w, t.y - cabeca.baixo() - MOLDURA}, SLOT);

    if (const double alto = altura_do_pe(t.x - 2 * (LADO + BEIRA)); alto > 0) {
        const Ret faixa(MOLDURA, t.y - MOLDURA - alto, t.x - 2 * MOLDURA, alto);
        const auto guarda = p.recortado(faixa);
        // Begins 8 above the strip for the same reason: only the lower steps are to be seen.
        caixa_em_degraus(p, {faixa.x, faixa.y - 8, faixa.w, faixa.h + 8}, 2,
                         misturar(FILL, ELEVADO, 0.5).com_alfa(1));
        p.ret({faixa.x, faixa.y, faixa.w, 2}, BORDA);
    }

    const double y = std::floor(cabeca.meio().y) - 2, meio = t.x / 2;
    // From the middle to each ornament: half the title and a gap of 14. A title 200 wide in a
    // label of 472 puts them at 114 and leaves 122, enough for the full line of 44; under 24 there
    // are none.
    const double ate = std::ceil(titulo_->letra().largura(titulo_->texto()) / 2) + 14;
    const double sobra = titulo_->tamanho().x / 2 - ate;
    for (const double lado : {-1.0, 1.0}) {
        if (sobra < 24) break;
        losango(p, {meio + lado * ate, y}, 4, METAL);
        const double x = meio + lado * (ate + 8), comprido = std::min(44.0, sobra - 8);
        p.ret({lado < 0 ? x - comprido : x, y - 1, comprido, 2}, METAL_ESCURO);
    }
    const auto* janelas = dynamic_cast<const JanelasHud*>(pai());
    const std::string tecla = janelas && janelas->hud.pad ? janelas->hud.pad->escrita(tecla_) : tecla_;
    if (!tecla.empty() && !em_toque()) {
        const Letra letra{.fonte = Fontes::de_tecla(), .tamanho = 11, .cor = APAGADO};
        // At least as wide as high, so a single letter sits in a square.
        const Ret onde(cabeca.x + 8, y - 9, std::max(20.0, std::ceil(letra.largura(tecla)) + 10), 20);
        caixa_em_degraus(p, onde, 1, SLOT);
        escrever(p, tecla, onde, letra);
    }
    for (const Vec2 canto : {Vec2(4, 4), Vec2(t.x - 4, 4), Vec2(4, t.y - 4), t - Vec2(4, 4)}) {
        losango(p, canto, 8, BORDA);
        losango(p, canto, 5, METAL);
        losango(p, canto - Vec2(0, 1), 2, OURO);
    }
}

// --- dragging ---

Vec2 Janela::no_pai(Vec2 ponto) const { return pai_visual()->para_local(ponto); }

// A finger on a list scrolls it, and does not move the window.
bool Janela::em_lista() const {
    if (!em_toque()) return false;
    // Climbs from what is held up to the window. A list too short to scroll does not count, so the
    // window can be dragged by it.
    for (const No* n = palco().segurando(); n && n != this; n = n->pai())
        if (const auto* r = dynamic_cast<const Rolagem*>(n); r && r->pode_rolar()) return true;
    return false;
}

void Janela::ao_ponteiro(Evento& e) {
    Controle::ao_ponteiro(e);
    if (e.consumido()) return;
    if (e.clicou()) {
        aperto_.reset();
        // The point is kept in the host's units, because local ones would move along with the
        // window being dragged. `pega` stays empty: until the threshold is passed this is a mere
        // press.
        if (!em_lista()) aperto_ = {no_pai(e.pos), {}};
    } else if (e.soltou()) {
        aperto_.reset();
    } else if (e.tipo == Evento::Tipo::Movimento && aperto_) {
        arrastar(no_pai(e.pos));
    }
}

void Janela::arrastar(Vec2 ponto) {
    const double limiar = JS::ou(dados().obter("game")["ui"]["arrastoLimiarPx"], 8);
    // The grip is taken where the threshold is passed, not where the press began, so the window
    // does not leap. Pressed at 150 with the frame at 100, it is gripped at 158 with -58 and still
    // stands at 100.
    if (!aperto_->pega && (ponto - aperto_->ponto).comprimento() >= limiar) aperto_->pega = posicao - ponto;
    if (!aperto_->pega) return;
    arrastada_ = true;
    const Vec2 tela = this->tela(), para = ponto + *aperto_->pega;
    // At least 60 stay visible at the sides and 40 at the bottom, and the head cannot slip out
    // above, so there is always something left to grab. A window 560 wide on a screen of 1280 goes
    // from -500 to 1220.
    posicao = Vec2(std::clamp(para.x, 60 - tamanho().x, std::max(60 - tamanho().x, tela.x - 60)),
                   std::clamp(para.y, 0.0, std::max(0.0, tela.y - 40)))
                  .arredondado();
}
