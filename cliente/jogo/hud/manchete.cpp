/*
 * Shows one piece of news at a time in two centred labels and keeps the rest in a queue. `por`
 * files the news, `seguinte` takes the next one and starts its fade in, wait and fade out, and
 * `ao_quadro` asks for another once the shown one is gone or has stood long enough. News that gave
 * way to a window waits until none is open; a place that is interrupted is dropped.
 */
#include "cliente/jogo/hud/manchete.h"

#include <algorithm>
#include <utility>

#include "cliente/base/fontes.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/janelas/popups.h"

using namespace kit;

namespace {

constexpr double LIDO_S = 1.5, FICA_S = 2.2, FICA_MAIS_S = 4, POR_LETRA_S = 0.045, SEGUIDO_S = 2.4;

Letra letra(double tamanho, Cor cor, int peso, double contorno) {
    return {.fonte = Fontes::texto(peso),
            .tamanho = tamanho,
            .cor = cor,
            .contorno = BORDA.com_alfa(0.85),
            .contorno_largura = contorno};
}

}  // namespace

Manchete::Manchete(Hud& hud)
    : Coluna(1),
      hud_(hud),
      titulo_(criar<Rotulo>("", letra(hud.toque ? 30 : 28, TITULO, 900, 2.5))),
      sub_(criar<Rotulo>("", letra(hud.toque ? 17 : 14, TEXTO, 800, 2))) {
    for (Rotulo* r : {&titulo_, &sub_}) r->alinhar(Alinhar::Centro), r->quebrar();
    sumir();
}

void Manchete::ao_quadro(double dt) {
    ha_s_ += dt;
    if (mostrado()) {
        const bool ha_janela = sob_janela(hud_, *this, 0, tamanho().y);
        sobre_janela_ = ha_janela && !esta_.lugar;
        // Below a phone's window nobody reads where he is, and what is said over it needs the room.
        if (hud_.toque && ha_janela && esta_.lugar) sumir();
    }
    if (!fila_.empty() && (!mostrado() || ha_s_ > SEGUIDO_S)) seguinte();
}

// A soft dark band keeps the letters apart from names that stand there, a darker one from the words of a window.
void Manchete::desenhar(Pintor& p) {
    const Ret r = area().crescido(3);
    const Cor meio = BORDA.com_alfa(sobre_janela_ ? 0.92 : 0.62), nada = BORDA.com_alfa(0);
    const double lado = sobre_janela_ ? 16 : std::min(90.0, r.w / 4);
    p.degrade_lado({r.x, r.y, lado, r.h}, nada, meio);
    p.ret({r.x + lado, r.y, r.w - 2 * lado, r.h}, meio);
    p.degrade_lado({r.x + r.w - lado, r.y, lado, r.h}, meio, nada);
}

void Manchete::dizer(std::string titulo, std::string sub) {
    por({.titulo = std::move(titulo), .sub = std::move(sub)});
}

void Manchete::dizer_lugar(std::string nome, std::string sub) {
    por({.titulo = std::move(nome), .sub = std::move(sub), .lugar = true});
}

void Manchete::por(Noticia nova) {
    // Equality covers all four fields, so news that gave way and the same news told afresh stand
    // as two entries.
    if (std::ranges::count(fila_, nova)) return;
    fila_.push_back(std::move(nova));
    if (!mostrado()) seguinte();
}

void Manchete::esquecer(const std::string& titulo) {
    std::erase_if(fila_, [&](const Noticia& n) { return n.titulo == titulo; });
    if (mostrado() && esta_.titulo == titulo) sumir();
}

void Manchete::sumir() {
    if (andando_) andando_->parar();
    opacidade = 0;
    mostrar(false);
}

void Manchete::seguinte() {
    const bool aberta = hud_.janelas->da_frente() || !hud_.popups->filhos().empty();
    // While a window is open, entries marked `cedeu` are passed over and later ones overtake them;
    // if no other is left, nothing changes.
    const auto nova = std::ranges::find_if(fila_, [&](const Noticia& n) { return !n.cedeu || !aberta; });
    if (nova == fila_.end()) return;
    esta_ = std::move(*nova);
    fila_.erase(nova);
    ordem = esta_.lugar ? 0 : 1;  // a reward is told also to who has opened a window
    // A subtitle of 60 bytes stays 2.7 s; a short or empty one gets 2.2 s, and a long one stops at
    // 4 s.
    const double le_s = std::clamp(static_cast<double>(esta_.sub.size()) * POR_LETRA_S, FICA_S, FICA_MAIS_S);
    ha_s_ = 0;
    titulo_.por_texto(esta_.titulo);
    sub_.mostrar(!esta_.sub.empty());
    sub_.por_texto(esta_.sub);
    // The old transition must stop first, or its closing call would hide the new line.
    if (andando_) andando_->parar();
    mostrar(true);
    andando_ = transicao(*this).ate(opacidade, 1, 0.4).espera(le_s).ate(opacidade, 0, 0.4).chamar([this] {
        mostrar(false);
    });
}

// But for what is said because it opens.
void Manchete::abriu_janela() {
    // `ha_s_` is 0 until the next frame, which spares news told in the same frame in which the
    // window opens.
    if (!mostrado() || ha_s_ == 0) return;
    if (ha_s_ < LIDO_S && !esta_.lugar) {
        esta_.cedeu = true;
        fila_.push_front(esta_);
    }
    sumir();
}

// Both rectangles are compared in global coordinates; those that merely touch at an edge do not
// count.
bool sob_janela(const Hud& hud, const Visual& onde, double y, double altura) {
    const Vec2 de = onde.para_global({0, y}), ate = onde.para_global({onde.area().w, y + altura});
    const auto la = [&](const auto& f) {
        const Visual* j = f->visual();
        if (!j || !j->visivel_na_cena()) return false;
        const Vec2 canto = j->para_global({}), fim = j->para_global({j->area().w, j->area().h});
        return canto.x < ate.x && fim.x > de.x && canto.y < ate.y && fim.y > de.y;
    };
    return std::ranges::any_of(hud.janelas->filhos(), la) || std::ranges::any_of(hud.popups->filhos(), la);
}
