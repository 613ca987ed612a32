#include "cliente/jogo/hud/avisos.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/fontes.h"
#include "cliente/jogo/hud/desenhos.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/som/som.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/js.h"

using namespace kit;

namespace {

Letra com_contorno(double tamanho, Cor cor, int peso, double contorno) {
    return {.fonte = Fontes::texto(peso),
            .tamanho = tamanho,
            .cor = cor,
            .contorno = BORDA.com_alfa(0.85),
            .contorno_largura = contorno};
}

constexpr double NO_TELEFONE = 1.25;  // cards are larger there, like the panels

double segundos_do_anuncio(const std::string& quando) {
    return quando == "abriu"       ? 30
           : quando == "lembrete"  ? 18
           : quando == "contagem"  ? 12
           : quando == "andamento" ? 14
                                   : 15;
}

}  // namespace

// Over all windows.
void Avisos::pendurar(const Cartao& c) const {
    if (!c.painel) return;
    const double k = hud_.toque ? NO_TELEFONE : 1;
    const Vec2 tela = hud_.tela();
    const double cabe = std::min(c.largura, (tela.x - 24) / k);
    c.painel->escala = {k, k};
    c.painel->por_lugar({std::round((tela.x - cabe * k) / 2), std::round(c.fracao * tela.y + c.y), cabe, 0});
    c.painel->ordem = 1;
}

Avisos::Avisos(Hud& hud) : hud_(hud) {
    cobrir();
    auto& t = criar<Coluna>(2);
    toast_ = &t;
    toast_->opacidade = 0;
    titulo_ = &t.criar<Rotulo>("", com_contorno(hud.toque ? 30 : 28, TITULO, 900, 2.5));
    sub_ = &t.criar<Rotulo>("", com_contorno(hud.toque ? 17 : 14, TEXTO, 800, 2));
    for (Rotulo* r : {titulo_, sub_}) r->alinhar(Alinhar::Centro), r->quebrar();
}

void Avisos::posicionar(Vec2 tela) {
    toast_->por_lugar({12, std::round(tela.y * (hud_.toque ? 0.24 : 0.18)), tela.x - 24, 0});
    // The phone may have been turned while something hangs there.
    for (const Cartao& c : {negado_, anuncio_}) pendurar(c);
    centrar_pergunta();
}

void Avisos::toast_mostrar(std::string titulo, std::string sub) {
    titulo_->por_texto(std::move(titulo));
    sub_->mostrar(!sub.empty());
    sub_->por_texto(std::move(sub));
    if (andando_) andando_->parar();
    andando_ = transicao(*toast_).ate(toast_->opacidade, 1, 0.4).espera(2.2).ate(toast_->opacidade, 0, 0.4);
}

void Avisos::negado_tela(const std::string& texto) {
    const Valor cfg = dados().obter("game")["avisoNegado"];
    if (texto.empty() || !JS::nz(cfg["ligado"], true).logico(true)) return;
    if (hud_.em_batalha && hud_.em_batalha()) return;
    if (negado_.painel) negado_.painel->liberar();
    auto& painel = criar<Painel>(
        Fundo{.caixa = {.fundo = Cor("#3a0f2a").com_alfa(0.9), .borda = "#a32a4b", .largura = 2},
              .degrau = 2,
              .aro = BORDA,
              .margem = {16, 8}});
    painel.nome = "AcaoNegada";
    painel.toques_passam = true;
    painel.ponteiro = Ponteiro::Ignora;
    auto& r = rot(painel, texto, 14, "#ffc9b5", 800);
    r.quebrar(), r.alinhar(Alinhar::Centro);
    negado_ = {painel, std::min(520.0, medir(texto, r.letra()).x + 48), hud_.toque ? 0.3 : 0.31};
    pendurar(negado_);
    transicao(painel).espera(JS::ou(cfg["ms"], 2800) / 1000).ate(painel.opacidade, 0, 0.25).chamar([&painel] {
        painel.liberar();
    });
}

void Avisos::conquista(const Valor& c) {
    conquistas_.push_back(c);
    if (!mostrando_conquista_) proxima_conquista();
}

void Avisos::proxima_conquista() {
    mostrando_conquista_ = !conquistas_.empty();
    if (conquistas_.empty()) return;
    const Valor c = conquistas_.front();
    conquistas_.pop_front();

    auto& painel = criar<Painel>(moldura_hud({20, 12}));
    painel.ponteiro = Ponteiro::Ignora;
    auto& coluna = painel.criar<Coluna>(3);
    const auto linha = [&](Rotulo& r) { r.alinhar(Alinhar::Centro), r.quebrar(); };
    linha(h4(coluna, "CONQUISTA"));
    linha(rot(coluna, "★ " + c["nome"].texto(), 16, OURO, 800));
    if (JS::v(c["desc"])) linha(rot(coluna, c["desc"].texto(), 13, TEXTO, 600));

    pendurar({.painel = painel, .largura = 340, .y = 68});
    painel.opacidade = 0;
    const Vec2 fora = painel.posicao, dentro = fora + Vec2(0, 16);
    transicao(painel)
        .ate(painel.opacidade, 1, 0.3)
        .junto()
        .ate(painel.posicao, dentro, 0.3, curva::quadrado_sai)
        .espera(3.3)
        .ate(painel.opacidade, 0, 0.3)
        .junto()
        .ate(painel.posicao, fora, 0.3, curva::quadrado_entra)
        .chamar([this, &painel] {
            painel.liberar();
            proxima_conquista();
        });
}

void Avisos::anuncio_evento(const Valor& m) {
    if (anuncio_.painel) anuncio_.painel->liberar();
    const std::string titulo = m["titulo"].texto();
    auto& painel = criar<Painel>(moldura_hud({16, 12}));
    auto& coluna = painel.criar<Coluna>(4);
    auto& topo = coluna.criar<Linha>(8);
    auto& t = rot(topo, "📣 " + titulo, 17, TITULO, 800);
    t.quebrar(), t.crescer();
    estilo_btn(botao(topo, "✕", [&painel] { painel.liberar(); }), 12, 0, 4)
        .encaixar(Encaixe::Preenche, Encaixe::Inicio);
    std::string tudo = "📣 " + titulo;
    for (const Valor& l : m["linhas"].elementos()) {
        texto_rico(coluna, esc(l));
        tudo += " " + JS::texto(l);
    }
    anuncio_ = {.painel = painel, .largura = 560, .y = 64};
    pendurar(anuncio_);
    painel.depois(segundos_do_anuncio(m["quando"].texto()), [&painel] { painel.liberar(); });
    som().efeito("level_up");
    hud_.sys(tudo);
}

void Avisos::clarao(Cor cor, double segundos) {
    auto& luz = hud_.criar<Painel>(Fundo{.caixa = {.fundo = cor}});
    luz.ponteiro = Ponteiro::Ignora;
    luz.cobrir();
    transicao(luz).ate(luz.opacidade, 0, segundos).chamar([&luz] { luz.liberar(); });
}

void Avisos::confirmar(std::string texto, std::function<void()> ao_sim, std::string sim, std::string nao) {
    if (pergunta_) pergunta_->liberar();
    // It stands over all windows, as large as they are.
    Fundo fundo = moldura_hud({18, 16});
    fundo.caixa.fundo = fundo.caixa.fundo.com_alfa(1);
    auto& painel = hud_.criar<Painel>(fundo);
    pergunta_ = painel;
    painel.nome = "Confirma";
    painel.ordem = 10;
    auto& coluna = painel.criar<Coluna>(14);
    auto& r = rot(coluna, std::move(texto), 15, TEXTO, 700);
    r.quebrar(), r.alinhar(Alinhar::Centro);
    auto& linha = coluna.criar<Linha>(10);
    botao(
        linha, std::move(sim),
        [&painel, ao_sim = std::move(ao_sim)] {
            painel.liberar();
            if (ao_sim) ao_sim();
        },
        Tom::Principal)
        .crescer();
    botao(linha, std::move(nao), [&painel] { painel.liberar(); }).crescer();
    centrar_pergunta();
}

void Avisos::centrar_pergunta() {
    if (!pergunta_) return;
    const double k = hud_.escala_janelas();
    pergunta_->escala = {k, k};
    const Vec2 tela = palco().tamanho() / k;
    const double largura = std::min(340.0, tela.x - 16), altura = pergunta_->altura_minima(largura);
    pergunta_->por_lugar({std::round((tela.x - largura) / 2) * k,
                          std::max(8.0, std::round(tela.y * (hud_.toque ? 0.54 : 0.48) - altura / 2)) * k,
                          largura, 0});
}
