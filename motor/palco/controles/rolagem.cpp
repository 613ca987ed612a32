/*
 * Shows a part of content that may be larger than its place, and scrolls by moving the children.
 * `arrumar_filhos` settles `vista_` and `conteudo_`, and `maximo` derives from them how far one
 * can go. `destino_` is where the list is heading and `lugar_` where it is: the wheel changes only
 * the first and `ao_quadro` closes the gap, while `rolar_para` sets both at once, for dragging the
 * bar and after a layout.
 */
#include "motor/palco/controles/rolagem.h"

#include <algorithm>
#include <cmath>

#include "motor/palco/controles/tema.h"

namespace {

constexpr double BARRA = 6, VAO_DA_BARRA = 4;  // its width, and the gap to the content
constexpr double MENOR_PUXADOR = 24;
constexpr double PASSO_DA_RODA = 56;
constexpr double PRESSA = 22;  // how quickly the list follows the wheel

// The part of the bar that one takes hold of, along a track.
struct Puxador {
    double inicio, tamanho;
};
Puxador puxador(double trilho, double vista, double conteudo, double lugar) {
    // The lower bound is itself capped by the track, since `clamp` needs its bounds in order. A
    // track and view of 200 with content of 800 give a handle of 50; at place 300 of 600 it starts
    // at 75.
    const double tamanho =
        std::clamp(trilho * vista / std::max(conteudo, 1.0), std::min(MENOR_PUXADOR, trilho), trilho);
    const double maximo = std::max(conteudo - vista, 1.0);
    return {(trilho - tamanho) * std::clamp(lugar / maximo, 0.0, 1.0), tamanho};
}

bool com_barras = true;

}  // namespace

void Rolagem::barras_em_toda_parte(bool sim) { com_barras = sim; }
bool Rolagem::barras_visiveis() { return com_barras; }

Rolagem::Rolagem(Sentido sentido) : sentido_(sentido) { ponteiro = Ponteiro::Passa; }

void Rolagem::ate(double altura) {
    ate_ = altura;
    mudou_de_medida();
}

void Rolagem::barras_por_cima(bool sim) {
    por_cima_ = sim;
    mudou_de_medida();
}

double Rolagem::largura_da_barra() const {
    return barras_ && barras_visiveis() && !por_cima_ ? BARRA + VAO_DA_BARRA : 0;
}

void Rolagem::seguir_fim(bool sim) {
    seguir_ = sim;
    if (sim) rolar_para(maximo());
}

double Rolagem::medir_largura() const {
    // A list that scrolls sideways asks for no width, so it can be made narrower than its content.
    if (sentido_ != Sentido::Vertical) return 0;
    return maior_largura() + largura_da_barra();
}

double Rolagem::medir_altura(double largura) const {
    if (sentido_ == Sentido::Horizontal) {
        const double quer = maior_largura();
        return maior_altura(std::max(largura, quer)) + (quer > largura + 0.5 ? largura_da_barra() : 0);
    }
    // Without a limit from `ate` it asks for no height of its own: that has to come from a minimum
    // or from its parent.
    return ate_ > 0 ? std::min(ate_, maior_altura(largura)) : 0;
}

Vec2 Rolagem::maximo() const {
    const Vec2 sobra = conteudo_ - vista_;
    return {rola_x() ? std::max(0.0, sobra.x) : 0, rola_y() ? std::max(0.0, sobra.y) : 0};
}

void Rolagem::arrumar_filhos() {
    // Asked before the sizes change. A list at 300 of 300 that grows to 340 would otherwise no
    // longer count as being at its end.
    const bool no_fim = seguir_ && destino_.y >= maximo().y - 1;
    const double barra = largura_da_barra();
    vista_ = tamanho();
    // A bar takes room from the content, which may then need more in the other direction.
    for (int volta = 0; volta < 2; ++volta) {
        // The first pass may find that a bar is needed, the second measures again with what the
        // bar leaves: a list 200 wide is measured at 190 once it is too tall.
        conteudo_.x = rola_x() ? std::max(vista_.x, maior_largura()) : vista_.x;
        conteudo_.y = rola_y() ? std::max(vista_.y, maior_altura(conteudo_.x)) : vista_.y;
        if (conteudo_.y > vista_.y + 0.5) vista_.x = tamanho().x - barra;
        // `rola_x` is needed: `conteudo_.x` was taken before the upright bar narrowed the view, so
        // it may look too wide when nothing scrolls sideways.
        if (conteudo_.x > vista_.x + 0.5 && rola_x()) vista_.y = tamanho().y - barra;
    }
    cada_filho([this](Controle& c) { colocar(c, {{}, conteudo_}); });
    // Has to follow `colocar`, which puts the children back at the unscrolled place. A start from
    // `comecar_em` is used up here, so later layouts keep the current place.
    rolar_para(no_fim ? maximo() : std::exchange(comeco_, {}).value_or(lugar_));
}

// The place is not limited yet, as the new content has no measures; the next layout does that.
void Rolagem::comecar_em(Vec2 lugar) {
    // Who builds the list anew before it was laid out asks where it was.
    comeco_ = destino_ = lugar_ = lugar;
    mudou_de_medida();
}

void Rolagem::rolar_para(Vec2 lugar) {
    const Vec2 m = maximo();
    destino_ = lugar_ = {std::clamp(lugar.x, 0.0, m.x), std::clamp(lugar.y, 0.0, m.y)};
    mover_conteudo();
}

// Scrolling moves the content and lays nothing out.
void Rolagem::mover_conteudo() {
    // Rounded only here, so that `lugar_` keeps its fractions and slow movement is not lost.
    cada_filho([this](Controle& c) { c.posicao = -lugar_.arredondado(); });
}

void Rolagem::ao_quadro(double dt) {
    if (destino_ == lugar_) return;
    const Vec2 falta = destino_ - lugar_;
    // Covers a share of the gap that depends on the time passed, so the speed is the same at any
    // frame rate: about 31% in 1/60 s. Below 0.6 it jumps to the end, or it would approach
    // forever.
    lugar_ = falta.comprimento() < 0.6 ? destino_ : lugar_ + falta * (1 - std::exp(-PRESSA * dt));
    mover_conteudo();
}

void Rolagem::desenhar(Pintor& p) {
    if (!barras_ || !barras_visiveis()) return;
    const Tema& t = tema();
    const auto barra = [&](const Ret& trilho, bool em_pe, double lugar) {
        p.caixa(trilho, {.fundo = t.trilho, .raio = BARRA / 2});
        const auto [inicio, tamanho] = em_pe ? puxador(trilho.h, vista_.y, conteudo_.y, lugar)
                                             : puxador(trilho.w, vista_.x, conteudo_.x, lugar);
        const Ret r = em_pe ? Ret(trilho.x, trilho.y + inicio, trilho.w, tamanho)
                            : Ret(trilho.x + inicio, trilho.y, tamanho, trilho.h);
        p.caixa(r, {.fundo = puxando_ ? t.realce : t.puxador, .raio = BARRA / 2});
    };
    const Vec2 m = maximo();
    // The track is as long as the view, which leaves the corner free when both bars show; `levar`
    // counts on the same length.
    if (m.y > 0) barra({tamanho().x - BARRA, 0, BARRA, vista_.y}, true, lugar_.y);
    if (m.x > 0) barra({0, tamanho().y - BARRA, vista_.x, BARRA}, false, lugar_.x);
}

void Rolagem::ao_ponteiro(Evento& e) {
    const Vec2 m = maximo();
    if (e.tipo == Evento::Tipo::Roda) {
        // Turned sideways, or held with Shift, the wheel moves sideways.
        const bool de_lado = (e.shift || m.y <= 0) && m.x > 0;
        const Vec2 passo = de_lado ? Vec2(-e.roda.y - e.roda.x, 0) : Vec2(-e.roda.x, -e.roda.y);
        const Vec2 antes = destino_;
        destino_ += passo * PASSO_DA_RODA;
        destino_ = {std::clamp(destino_.x, 0.0, m.x), std::clamp(destino_.y, 0.0, m.y)};
        // At its end the list leaves the wheel unconsumed, so that another around it can still
        // take it.
        if (destino_ != antes) e.consumir();
        return;
    }
    if (!barras_ || !barras_visiveis()) return;
    // The gap beside the bar counts as bar, which makes 10 points to take hold of instead of 6.
    const Vec2 dentro = tamanho() - Vec2(BARRA + VAO_DA_BARRA, BARRA + VAO_DA_BARRA);
    const bool em_pe = m.y > 0 && e.local.x > dentro.x;
    const bool agora = e.clicou() && (em_pe || (m.x > 0 && e.local.y > dentro.y));
    // 1 is the upright bar, 2 the level one, 0 none. Once taken, it follows the pointer even away
    // from the bar, until the release.
    if (agora) puxando_ = em_pe ? 1 : 2;
    if (e.soltou() && puxando_) puxando_ = 0, e.consumir();
    if (!puxando_ || (e.tipo != Evento::Tipo::Movimento && !agora)) return;
    // The handle stays under the pointer where it was taken; beside it, its middle comes there first.
    const auto levar = [&](double onde, double vista, double conteudo, double lugar) {
        // Turns `puxador` around, with the view as track. Content 800 in a view of 200 has a
        // handle of 50; held at 25 with the pointer at 100, it gives 75 / 150 * 600 = 300.
        // `rolar_para` limits what goes past the ends.
        const Puxador p = puxador(vista, vista, conteudo, lugar);
        const double dentro_dele = onde - p.inicio;
        if (agora) pegou_ = dentro_dele >= 0 && dentro_dele <= p.tamanho ? dentro_dele : p.tamanho / 2;
        return (onde - pegou_) / std::max(vista - p.tamanho, 1.0) * (conteudo - vista);
    };
    if (puxando_ == 1)
        rolar_para({lugar_.x, levar(e.local.y, vista_.y, conteudo_.y, lugar_.y)});
    else
        rolar_para({levar(e.local.x, vista_.x, conteudo_.x, lugar_.x), lugar_.y});
    e.consumir();
}
