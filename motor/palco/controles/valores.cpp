/*
 * Draws and handles a slider, a drop-down choice and a progress bar. The slider turns a pointer
 * position into a stepped value and reports changes made by hand, while setters called from code
 * stay silent. The choice builds its list anew each time it opens, on a sheet over everything, and
 * its buttons lead back into the Escolha. So the list must close before the options change or the
 * control leaves.
 */
#include "motor/palco/controles/valores.h"

#include <algorithm>
#include <cmath>

#include "motor/palco/controles/arranjos.h"
#include "motor/palco/controles/assistente.h"
#include "motor/palco/controles/rolagem.h"
#include "motor/palco/controles/tema.h"

namespace {

constexpr double PUXADOR = 16, TRILHO = 6, DE_LADO = 6;
constexpr double MAIOR_LISTA = 320;

}  // namespace

// --- Deslizador ---

Deslizador::Deslizador(double de, double ate, double passo, double valor,
                       std::function<void(double)> ao_mudar)
    : de_(de), ate_(ate), passo_(passo) {
    por_minimo({180, 20});
    por_valor(valor);
    ponteiro = Ponteiro::Passa;
    seta = Palco::Seta::Mao;
    if (ao_mudar) mudou.ligar(std::move(ao_mudar));
}

// Steps count from `de_`: with 0, 1 and 0.05, a value of 0.52 becomes 0.5. Rounding may overshoot,
// so the clamp comes after it: with steps of 0.6, 1 rounds to 1.2 and ends at 1. `de_` may be the
// greater end.
void Deslizador::por_valor(double valor) {
    if (passo_ > 0) valor = de_ + std::round((valor - de_) / passo_) * passo_;
    valor_ = std::clamp(valor, std::min(de_, ate_), std::max(de_, ate_));
}

void Deslizador::puxar(double x) {
    // The handle's centre runs from 8 to the width less 8. At a width of 180 that is 164, and x =
    // 90 gives (90 - 8) / 164 = 0.5. The lower bound of 1 prevents a division by zero.
    const double antes = valor_, trilho = std::max(1.0, tamanho().x - PUXADOR);
    por_valor(de_ + std::clamp((x - PUXADOR / 2) / trilho, 0.0, 1.0) * (ate_ - de_));
    // Compared after the rounding, so moving within one step tells nobody.
    if (valor_ != antes) mudou.emitir(valor_);
}

void Deslizador::ao_ponteiro(Evento& e) {
    Controle::ao_ponteiro(e);
    if (e.consumido()) return;
    if (e.clicou()) {
        puxando_ = true;
        // A mouse moves the handle at once, a finger only after 6 sideways or on lifting: pressed
        // at 50, it does nothing at 54 and pulls at 57.
        em_duvida_ = e.vem_do_dedo;
        pegou_ = e.local.x;
    }
    if (!puxando_ || (e.tipo != Evento::Tipo::Botao && e.tipo != Evento::Tipo::Movimento)) return;
    // Lifting ends the doubt as well, so a mere tap still sets the value below.
    if (e.soltou() || std::abs(e.local.x - pegou_) >= DE_LADO) em_duvida_ = false;
    dedo_livre = !em_duvida_;
    if (!em_duvida_) puxar(e.local.x);
    e.consumir();
    if (!e.soltou()) return;
    // Cleared before the signal, so listeners find the drag finished.
    puxando_ = dedo_livre = false;
    soltou.emitir(valor_);
}

void Deslizador::ao_sair_ponteiro() {
    // While this control holds the pointer, the drag goes on outside its area. Otherwise it ends
    // here, without `soltou`.
    if (palco().segurando() != this) puxando_ = dedo_livre = false;
}

void Deslizador::desenhar(Pintor& p) {
    const Tema& t = tema();
    // Equal ends would divide by zero; the handle then stands at the start.
    const double meio = std::round(tamanho().y / 2), fracao = ate_ != de_ ? (valor_ - de_) / (ate_ - de_) : 0;
    const double x = PUXADOR / 2 + fracao * (tamanho().x - PUXADOR);
    const Ret trilho = p.em_pixels(Ret(0, meio - TRILHO / 2, tamanho().x, TRILHO));
    caixa_em_degraus(p, trilho, 1, t.poco);
    Ret cheio = trilho.crescido(-p.em_pixels(1));
    // The filling starts about 1 inside the groove, so x - 1 ends it under the handle's centre.
    cheio.w = std::max(4.0, x - 1);
    caixa_em_degraus(p, cheio, 1, t.realce, t.metal);
    const Ret botao = p.em_pixels(Ret(x - PUXADOR / 2, meio - PUXADOR / 2, PUXADOR, PUXADOR));
    caixa_em_degraus(p, botao, 2, t.fundo);
    caixa_em_degraus(p, botao.crescido(-p.em_pixels(2)), 2, puxando_ ? t.realce : t.texto,
                     puxando_ ? t.metal : t.apagado);
}

// --- Escolha ---

Escolha::Escolha(std::vector<std::string> opcoes, int escolhida, std::function<void(int)> ao_escolher)
    : Botao("", tema().escolha) {
    por_opcoes(std::move(opcoes), escolhida);
    if (ao_escolher) escolheu.ligar(std::move(ao_escolher));
    apertou.ligar([this] { lista_ ? fechar() : abrir(); });
}

void Escolha::por_opcoes(std::vector<std::string> opcoes, int escolhida) {
    // The buttons of an open list hold indices into the old options, so it closes before they are
    // replaced.
    fechar();
    opcoes_ = std::move(opcoes);
    escolher(escolhida);
    mudou_de_medida();
}

void Escolha::escolher(int qual) {
    // Whatever is out of range means nothing chosen: with three options, 3 gives -1 and an empty
    // label.
    escolhida_ = qual >= 0 && qual < static_cast<int>(opcoes_.size()) ? qual : -1;
    por_texto(escolhida_ < 0 ? "" : opcoes_[static_cast<size_t>(escolhida_)]);
}

double Escolha::medir_largura() const {
    // As wide as its longest option: choosing moves nothing.
    double maior = 0;
    for (const auto& o : opcoes_) maior = std::max(maior, estilo().letra.largura(o));
    return maior + estilo().normal.margem.largura();
}

namespace {

// A sheet over everything takes the next press, wherever it goes; Esc closes only the list.
class Folha : public Controle {
  public:
    void ao_evento_cru(Evento& e) override {
        if (e.tipo != Evento::Tipo::Tecla || !e.baixo || e.tecla != Tecla::Esc) return;
        // Consumed, so that the same Esc does not close what lies beneath too.
        e.consumir();
        liberar();
    }
};

}  // namespace

// Builds sheet, frame, scroller and buttons, then measures and places the frame, and hands the
// sheet over last. The references into it stay good, as moving the unique_ptr does not move the
// sheet.
void Escolha::abrir() {
    auto folha = std::make_unique<Folha>();
    folha->ponteiro = Ponteiro::Para;
    folha->cobrir();
    folha->ao_tocar([this] { fechar(); });
    auto& quadro = folha->criar<Painel>(tema().lista);
    auto& rolagem = quadro.criar<Rolagem>();
    auto& coluna = rolagem.criar<Coluna>();
    for (size_t i = 0; i < opcoes_.size(); ++i) {
        auto& b = coluna.criar<Botao>(opcoes_[i], tema().opcao, [this, i] {
            // Closed first, so whoever hears `escolheu` finds no open list. The signal also comes
            // when the same option is picked again.
            fechar();
            escolher(static_cast<int>(i));
            escolheu.emitir(escolhida_);
        });
        b.acender(static_cast<int>(i) == escolhida_);
        b.por_minimo({0, tamanho().y});  // whoever hit the button hits them, too
    }

    // Below the button, or above it when there is more room. It has the size that the button has on the
    // screen.
    const Transforma t = transforma_global();
    const double escala = t.escala();
    const Ret aqui = t.caixa(area());
    const double abaixo = palco().tamanho().y - aqui.baixo(), acima = aqui.y;
    // Room is in stage units, the list's height in its own, hence the division. With 220 below,
    // 460 above and a scale of 2 it may be 460 / 2 - 24 = 206 high. This must precede the
    // measuring below.
    rolagem.ate(std::min(MAIOR_LISTA, std::max(abaixo, acima) / escala - 24));
    quadro.escala = {escala, escala};
    const double largura = std::max(tamanho().x, quadro.largura_minima());
    const double altura = quadro.altura_minima(largura);
    // Below if it fits with 4 to spare, or if there is no more room above.
    const bool para_baixo = altura * escala <= abaixo - 4 || abaixo >= acima;
    // The inner max keeps the clamp's bounds in order when the list is wider than the stage; it
    // then starts at 0.
    const double x = std::clamp(aqui.x, 0.0, std::max(0.0, palco().tamanho().x - largura * escala));
    quadro.por_lugar({x, para_baixo ? aqui.baixo() + 2 : aqui.y - 2 - altura * escala, largura, altura});
    lista_ = &Assistente::aqui().por_cima(std::move(folha));
}

void Escolha::fechar() {
    // `lista_` also tells whether the list is open, so closing twice is harmless.
    if (lista_) lista_->liberar();
}

void Escolha::desenhar(Pintor& p) {
    Botao::desenhar(p);
    const Vec2 c(tamanho().x - 15, std::round(tamanho().y / 2) + (seguro() ? 1 : 0));
    p.poligono({c + Vec2(-5, -2), c + Vec2(5, -2), c + Vec2(0, 4)},
               sobre() || lista_ ? tema().realce : tema().apagado);
}

// --- Progresso ---

Progresso::Progresso(double fracao, Cor cor) : fracao_(fracao), cor_(cor) { por_minimo({60, 12}); }

void Progresso::desenhar(Pintor& p) {
    const Tema& t = tema();
    const double traco = p.em_pixels(2);
    const Ret poco = p.em_pixels(area()).crescido(-traco);
    caixa_em_degraus(p, area(), 1, t.fundo);
    caixa_em_degraus(p, poco, 1, misturar(t.poco, cor_, 0.16));
    // The fraction is stored as given and limited here: 0.4 of 200 fills 80, and 1.5 fills all.
    // Less than one unit draws nothing.
    const double cheio = std::round(poco.w * std::clamp(fracao_, 0.0, 1.0));
    if (cheio >= 1) {
        const Ret r(poco.x, poco.y, cheio, poco.h);
        p.ret(r, cor_);
        p.ret({r.x, r.y, r.w, traco}, misturar(cor_, BRANCO, 0.35));
        p.ret({r.x, r.baixo() - traco, r.w, traco}, misturar(cor_, t.fundo, 0.35));
    }
    if (texto_.empty()) return;
    const Letra letra{.fonte = fonte_negrita_padrao(),
                      .tamanho = std::clamp(tamanho().y - 6, 9.0, 13.0),
                      .cor = BRANCO,
                      .sombra = t.fundo};
    escrever(p, texto_, area(), letra);
}
