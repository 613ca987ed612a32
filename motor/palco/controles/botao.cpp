/*
 * Turns presses into signals and draws a button by the state it is in. Pointer events reach
 * ao_ponteiro, which starts a press with pegar and ends it with largar; either of these may call
 * apertar, where a lit state is flipped and apertou goes out. The same flags (ativo_, seguro_,
 * dentro_, aceso_, sobre_) feed estado(), which picks background and letter colour. Measuring and
 * drawing both ask limite_do_texto where the text wraps, so the height that was measured fits what
 * is drawn. Marca reuses all of this and puts a box in front of the text.
 */
#include "motor/palco/controles/botao.h"

#include <algorithm>
#include <cmath>

#include "motor/palco/controles/assistente.h"
#include "motor/palco/controles/tema.h"

namespace {

constexpr double APAGADO = 0.55;  // strength of what is switched off
constexpr double LADO_DA_MARCA = 18, VAO_DA_MARCA = 8;

}  // namespace

Botao::Botao(std::string texto, std::function<void()> ao_apertar)
    : Botao(std::move(texto), tema().botao, std::move(ao_apertar)) {}

// A null style falls back to the theme's and por_estilo refuses null, so estilo_ can be
// dereferenced everywhere without a check.
Botao::Botao(std::string texto, EstiloDeBotao::Ref estilo, std::function<void()> ao_apertar)
    : estilo_(estilo ? std::move(estilo) : tema().botao), texto_(std::move(texto)) {
    ponteiro = Ponteiro::Passa;
    seta = Palco::Seta::Mao;
    if (ao_apertar) apertou.ligar(std::move(ao_apertar));
}

void Botao::por_texto(std::string texto) {
    if (texto == texto_) return;
    texto_ = std::move(texto);
    mudou_de_medida();
}

void Botao::por_icone(Textura icone, Vec2 tamanho, Cor cor) {
    icone_ = std::move(icone);
    icone_tamanho_ = tamanho;
    icone_cor_ = cor;
    mudou_de_medida();
}

void Botao::por_estilo(EstiloDeBotao::Ref estilo) {
    if (!estilo || estilo == estilo_) return;
    estilo_ = std::move(estilo);
    mudou_de_medida();
}

void Botao::mudar_estilo(const std::function<void(EstiloDeBotao&)>& mudar) {
    // Styles are shared and const, so the change is made to a copy and other buttons with the same
    // style keep theirs.
    EstiloDeBotao novo = *estilo_;
    mudar(novo);
    por_estilo(EstiloDeBotao::novo(std::move(novo)));
}

void Botao::por_ativo(bool sim) {
    ativo_ = sim;
    // Switching off in mid-press drops the press: even if the button is switched on again before
    // the finger lifts, that lift triggers nothing.
    if (!sim) seguro_ = false;
    seta = sim ? Palco::Seta::Mao : Palco::Seta::Comum;
}

void Botao::acender(bool sim) { aceso_ = sim; }

bool Botao::sobre() const { return sobre_ && !Assistente::por_dedo(); }

// --- pressing ---

void Botao::apertar() {
    if (!ativo_) return;
    if (alternavel_) {
        // The state flips before either signal, so listeners of alternou and apertou already see
        // the new aceso(). alternou comes first.
        aceso_ = !aceso_;
        alternou.emitir(aceso_);
    }
    apertou.emitir();
}

void Botao::pegar() {
    seguro_ = dentro_ = true;
    desceu.emitir();
    if (ao_descer_) apertar();
}

void Botao::largar(bool dentro) {
    // seguro_ is cleared before anybody is told. subiu comes wherever the finger lifts, but
    // apertar only when it lifts inside and the press has not already acted on its way down.
    seguro_ = false;
    subiu.emitir();
    if (!ao_descer_ && dentro) apertar();
}

void Botao::ao_ponteiro(Evento& e) {
    Controle::ao_ponteiro(e);
    if (e.consumido()) return;
    // While toque_vira_mouse is set, the touch of finger 0 is ignored here because it also comes
    // as a mouse button; taking both would press twice. Other fingers have only their touch
    // events.
    const bool outro_dedo = e.tipo == Evento::Tipo::Toque && (e.dedo != 0 || !palco().toque_vira_mouse);
    const bool mouse = e.tipo == Evento::Tipo::Botao && e.botao == Mouse::Esquerdo;
    if (e.tipo == Evento::Tipo::Movimento && seguro_) dentro_ = contem(e.local);
    if (!mouse && !outro_dedo) return;
    // Consumed before ativo_ is checked, so a button that is switched off still swallows presses.
    e.consumir();
    if (!ativo_) return;
    // Only the finger that went down on it lets it go.
    const int dedo = outro_dedo ? e.dedo : -1;
    // A second finger cannot start another press while one is held. If finger 2 went down and
    // finger 3 lifts, 3 differs from dedo_ and nothing happens. The mouse counts as -1.
    if (e.baixo && !seguro_) {
        dedo_ = dedo;
        pegar();
    } else if (!e.baixo && seguro_ && dedo == dedo_) {
        largar(contem(e.local));
    }
}

void Botao::ao_sair_ponteiro() {
    // Leaving alone does not end a mouse press: as long as the stage still holds this button,
    // seguro_ stays and coming back shows it pressed again. When the hold is gone, subiu is sent
    // without apertar. Presses by other fingers are left as they are.
    sobre_ = dentro_ = false;
    // The press was taken away: a list began to scroll, something is being dragged.
    if (seguro_ && dedo_ < 0 && palco().segurando() != this) {
        seguro_ = false;
        subiu.emitir();
    }
}

// --- measures ---

// How wide the text may be; 0 leaves it in one line.
double Botao::limite_do_texto(double largura) const {
    const double icone = medida_do_icone().x, cabe = largura - icone - (icone > 0 ? estilo_->vao : 0);
    // Wraps only at spaces, and only when the single line is more than half a pixel too wide, so
    // rounding cannot break a text that just fits. With width 100, icon 16 and gap 6, 78 remain: a
    // text of 78.4 stays whole, one of 90 wraps at 78.
    const bool quebra = texto_.find(' ') != texto_.npos && medir(texto_, estilo_->letra).x > cabe + 0.5;
    // At least 1, because 0 would mean no wrapping.
    return quebra ? std::max(cabe, 1.0) : 0;
}

Vec2 Botao::medida_do_texto(double limite) const {
    return texto_.empty() ? Vec2() : medir(texto_, estilo_->letra, limite);
}

Vec2 Botao::medida_do_icone() const {
    if (!icone_) return {};
    return icone_tamanho_.nulo() ? icone_.tamanho() : icone_tamanho_;
}

double Botao::medir_largura() const {
    const double icone = medida_do_icone().x, texto = medida_do_texto().x;
    // The gap counts only between an icon and a text: 16 + 40 + 6 makes 62. Controls inside lie
    // over this content, so the wider of the two decides.
    const double conteudo = icone + texto + (icone > 0 && texto > 0 ? estilo_->vao : 0);
    return std::max(conteudo, maior_largura()) + estilo_->normal.margem.largura();
}

double Botao::medir_altura(double largura) const {
    // The margin of the normal look is used in every state, so hovering or pressing never changes
    // the size.
    const Quatro& margem = estilo_->normal.margem;
    const double dentro = largura - margem.largura();
    return std::max({medida_do_icone().y, medida_do_texto(limite_do_texto(dentro)).y, maior_altura(dentro)}) +
           margem.altura();
}

void Botao::arrumar_filhos() {
    const Ret dentro = estilo_->normal.margem.dentro(area());
    // Each control inside gets the same rectangle; they are not placed side by side.
    cada_filho([&](Controle& c) { colocar(c, dentro); });
}

// --- drawing ---

Botao::Estado Botao::estado() const {
    // The order decides which state wins: off, pressed, lit, hovered. dentro_ is followed only by
    // mouse movement, so a press by another finger looks pressed until it ends.
    if (!ativo_) return Estado::Desligado;
    if (seguro_ && (dentro_ || dedo_ >= 0)) return Estado::Apertado;
    if (aceso_) return Estado::Aceso;
    return sobre() ? Estado::Sobre : Estado::Normal;
}

Cor Botao::cor_atual() const {
    const EstiloDeBotao& e = *estilo_;
    const Cor sobre = e.cor_sobre.value_or(e.letra.cor);
    switch (estado()) {
        case Estado::Desligado:
            return e.cor_desligado.value_or(e.letra.cor.apagada(APAGADO));
        case Estado::Apertado:
            return e.cor_apertado.value_or(sobre);
        case Estado::Aceso:
            return e.cor_aceso.value_or(e.cor_apertado.value_or(e.letra.cor));
        case Estado::Sobre:
            return sobre;
        default:
            return e.letra.cor;
    }
}

void Botao::desenhar_fundo(Pintor& p) const {
    const EstiloDeBotao& e = *estilo_;
    // Missing backgrounds chain backwards: lit takes pressed, pressed takes hovered, hovered takes
    // normal. Off stands apart and fades the normal one.
    const Fundo& sobre = e.sobre ? *e.sobre : e.normal;
    const Fundo& apertado = e.apertado ? *e.apertado : sobre;
    switch (estado()) {
        case Estado::Desligado:
            return e.desligado ? e.desligado->desenhar(p, area())
                               : e.normal.apagado(APAGADO).desenhar(p, area());
        case Estado::Apertado:
            return apertado.desenhar(p, area());
        case Estado::Aceso:
            return (e.aceso ? *e.aceso : apertado).desenhar(p, area());
        case Estado::Sobre:
            return sobre.desenhar(p, area());
        default:
            return e.normal.desenhar(p, area());
    }
}

void Botao::desenhar_conteudo(Pintor& p, const Ret& onde) const {
    const EstiloDeBotao& e = *estilo_;
    const double limite = limite_do_texto(onde.w);
    const Vec2 icone = medida_do_icone(), texto = medida_do_texto(limite);
    // sobra is the space left over, and the alignment puts none, half or all of it in front. In a
    // width of 100 with icon 16, gap 6 and text 40 it is 38, so centred content starts at 19 and
    // its text at 41.
    const double vao = icone.x > 0 && texto.x > 0 ? e.vao : 0, sobra = onde.w - icone.x - vao - texto.x;
    double x = onde.x + (e.alinhar == Alinhar::Inicio ? 0 : e.alinhar == Alinhar::Centro ? sobra / 2 : sobra);
    if (icone_) {
        Cor cor = icone_cor_;
        if (!ativo_) cor = cor.apagada(APAGADO);
        p.imagem(icone_, Ret(std::round(x), std::round(onde.y + (onde.h - icone.y) / 2), icone.x, icone.y),
                 {.cor = cor});
        x += icone.x + vao;
    }
    if (texto_.empty()) return;
    Trecho t = e.letra.trecho(texto_);
    t.cor = cor_atual();
    // One block serves all buttons and is laid out anew at each draw, so its contents hold only
    // until the next button draws.
    static BlocoDeTexto bloco;
    bloco.dispor({&t, 1}, {.largura = static_cast<float>(limite)});
    escrever(p, bloco, {&t, 1}, {x, onde.y + (onde.h - texto.y) / 2}, texto.x, e.letra, e.alinhar);
}

void Botao::desenhar(Pintor& p) {
    desenhar_fundo(p);
    Ret dentro = estilo_->normal.margem.dentro(area());
    // Only the content sinks; the background has been drawn in its place.
    if (estado() == Estado::Apertado) dentro = dentro.movido(estilo_->afunda);
    desenhar_conteudo(p, dentro);
}

// --- Marca ---

Marca::Marca(std::string texto, bool marcada, std::function<void(bool)> ao_mudar)
    : Botao(std::move(texto), tema().marca) {
    por_alternavel(true);
    // acender sends no signal, so ao_mudar hears of later changes but not of the starting value.
    acender(marcada);
    if (ao_mudar) alternou.ligar(std::move(ao_mudar));
}

double Marca::medir_largura() const {
    return Botao::medir_largura() + LADO_DA_MARCA + (texto().empty() ? 0 : VAO_DA_MARCA);
}
double Marca::medir_altura(double largura) const {
    // The box and its gap are taken off the width first, so the text wraps in the room that
    // desenhar gives it.
    return std::max(LADO_DA_MARCA, Botao::medir_altura(largura - LADO_DA_MARCA - VAO_DA_MARCA));
}

void Marca::desenhar(Pintor& p) {
    const Tema& t = tema();
    const Ret caixa(0, std::floor((tamanho().y - LADO_DA_MARCA) / 2), LADO_DA_MARCA, LADO_DA_MARCA);
    const double forca = ativo() ? 1 : APAGADO;
    caixa_em_degraus(p, caixa, 1, (aceso() ? t.realce : t.poco).apagada(forca));
    borda_em_degraus(p, caixa, 1, (sobre() || aceso() ? t.realce : t.linha).apagada(forca));
    if (aceso()) {
        const Vec2 c = caixa.canto();
        // These points are measured for a box with a side of 18 and do not follow LADO_DA_MARCA.
        p.linhas({c + Vec2(4.5, 9), c + Vec2(8, 12.5), c + Vec2(13.5, 5.5)}, t.fundo, 2.5);
    }
    const double x = LADO_DA_MARCA + VAO_DA_MARCA;
    // The rectangle is no wider than the text in one line, so alignment has nothing to share out
    // and the text starts next to the box. In a width of 100, 74 remain: a text of 50 gets 50, one
    // of 90 gets 74 and wraps if it has spaces.
    desenhar_conteudo(p, {x, 0, std::min(medir(texto(), estilo().letra).x, tamanho().x - x), tamanho().y});
}
