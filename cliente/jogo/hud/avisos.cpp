/*
 * Tells the player things over the game: cards in a column, short sayings, a big shout, a flash
 * and a question to confirm. Cards go up at once through `cartao`, or one after another through
 * `em_fila` and `proximo`, which wait while a window or a boss is in the way. `ao_quadro` keeps
 * `fim_`, the height where the next card would stand, and both it and the queue test windows
 * against that. Cards are found and replaced by their key, which is also the name of their panel.
 */
#include "cliente/jogo/hud/avisos.h"

#include <algorithm>
#include <cmath>

#include "cliente/jogo/chefes/chefe_cliente.h"
#include "cliente/jogo/hud/chat.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/recados.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/som/som.h"
#include "cliente/ui/desenhos.h"
#include "cliente/ui/kit.h"
#include "cliente/ui/retrato.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/numeros.h"
#include "comum/regras/missoes/regras_missoes.h"
#include "motor/palco/transicao.h"

using namespace kit;

namespace {

constexpr const char* SO_CONTA = "so_conta";  // a card that leaves the player nothing to decide
constexpr double CONQUISTA_S = 3.9, CENTRO_S = 6.25, ESPERA_S = 0.5, VENDIDO_S = 1.2;
constexpr double POR_LETRA_S = 0.045;
constexpr double VAO = 8, MEDALHA = 44, ALTURA_DO_CARTAO = 64;
constexpr size_t LONGO = 160;  // letters
constexpr double BEIRAS = 30;

// They wrap where the middle is narrower than their words.
class Ditos : public Recados {
    double medir_largura() const override { return 0; }
};

// In seconds. A stage not named here gets 15.
double segundos_do_anuncio(const std::string& quando) {
    return quando == "abriu"       ? 30
           : quando == "lembrete"  ? 18
           : quando == "contagem"  ? 12
           : quando == "andamento" ? 14
                                   : 15;
}

}  // namespace

Avisos::Avisos(Hud& hud) : Coluna(VAO), manchete(hud.pendurar<Manchete>(Canto::Meio, 1, hud)), hud_(hud) {
    ordem = 1;  // who has a window open is asked and told all the same
    ditos_ = &hud.pendurar<Ditos>(Canto::Meio, 4);
    ditos_->ordem = 1;  // over windows: most of it comes from there
}

// An empty column takes no room, and what only tells something gives way to a window that comes.
void Avisos::ao_quadro(double) {
    mostrar(!filhos().empty());
    const Visual* coluna = pai()->visual();
    // Starts at the top of the column, which ends at the bottom of its area, and moves down past
    // each card shown. In an area of 600 with a column of 200 the first card is tested at 400; if
    // it is 64 high, the next is at 472. A hidden card takes no room and does not move it.
    fim_ = coluna->area().h - (mostrado() ? tamanho().y : 0);
    for (const auto& f : filhos()) {
        auto* cartao = dynamic_cast<Controle*>(f.get());
        if (!cartao) continue;
        const double altura = cartao->altura_minima(coluna->area().w);
        // Only cards without a choice give way; one with two answers stays in sight until it is
        // dealt with.
        if (JS::v(cartao->marca(SO_CONTA))) cartao->mostrar(!sob_janela(hud_, *coluna, fim_, altura));
        if (cartao->mostrado()) fim_ += altura + VAO;
    }
}

// --- cards ---

void Avisos::cartao(CartaoDeAviso c) {
    // One card for each key: a new one takes the place of the old.
    tirar_cartao(c.chave);
    auto& painel = criar<Painel>(moldura_hud({14, 10, 14, 12}));
    painel.nome = c.chave;
    // A single answer is no choice, it only closes the card.
    painel.marcar(SO_CONTA, c.respostas.size() < 2);
    // On a phone that stands a long text takes the width: its many lines would hide the hero.
    if (const Vec2 tela = hud_.tela(); tela.y > tela.x && c.texto.texto().size() > LONGO)
        painel.por_minimo({tela.x / pai()->visual()->escala.x - BEIRAS, 0});
    auto& partes = painel.criar<Fluxo>(12, 8);
    if (c.medalha) partes.criar<Retrato>(c.medalha, MEDALHA);
    auto& texto = partes.criar<Coluna>(2, Alinhar::Centro);
    texto.por_minimo({c.medalha ? 140.0 : 170.0, 0}), texto.crescer();
    if (!c.titulo.empty()) rot(texto, std::move(c.titulo), 15, TITULO, 800).quebrar();
    if (!c.texto.vazio()) texto_rico(texto, c.texto, 13);
    if (!c.respostas.empty()) {
        auto& botoes = partes.criar<Linha>(8);
        botoes.encaixar(Encaixe::Fim, Encaixe::Centro);
        for (auto& r : c.respostas)
            botao(
                botoes, std::move(r.texto),
                [&painel, acao = std::move(r.acao)] {
                    // The card is let go before the action runs, so it closes whatever the action
                    // does.
                    painel.liberar();
                    if (acao) acao();
                },
                r.tom);
    } else {
        // With nothing to press, it lets clicks through to the game.
        painel.ponteiro = Ponteiro::Ignora;
    }
    painel.opacidade = 0;
    transicao(painel).ate(painel.opacidade, 1, 0.25);
    // With 0 seconds no timer is set, and the card stays until it is answered or taken away.
    if (c.segundos > 0) painel.depois(c.segundos, [&painel] { painel.liberar(); });
    // `ao_quadro` hides the column while it is empty, so the first card has to bring it back.
    mostrar(true);
}

// True when there was such a card. The pointer is only compared after the release, not read.
bool Avisos::tirar_cartao(std::string_view chave) {
    auto* velho = achar<Painel>(chave);
    if (velho) velho->liberar();
    return velho;
}

// `mostrando_` stays set from the first card until the queue is found empty, also while one waits.
// So only one chain of timers runs, and later cards just line up.
void Avisos::em_fila(CartaoDeAviso c) {
    fila_.push_back(std::move(c));
    if (!mostrando_) proximo();
}

// A card would hide what it does, and what it leaves.
bool Avisos::diante_do_chefe() const {
    const ChefeCliente* chefe = hud_.jogo.chefe;
    return chefe && (chefe->lutando() || chefe->saque_a_vista());
}

void Avisos::proximo() {
    mostrando_ = !fila_.empty();
    if (fila_.empty()) return;
    // The card stays in the queue and is tried again every half second.
    if (sob_janela(hud_, *pai()->visual(), fim_, ALTURA_DO_CARTAO) || diante_do_chefe()) {
        depois(ESPERA_S, [this] { proximo(); });
        return;
    }
    // Read before the card is moved out, since the timer below needs it.
    const double segundos = fila_.front().segundos;
    // Sounds belong to the moment when the card is seen, not when it was queued.
    if (fila_.front().chave == "centro") som().efeito("level_up");
    if (fila_.front().chave == "conquista") som().evento("conquista");
    cartao(std::move(fila_.front()));
    fila_.pop_front();
    depois(segundos, [this] { proximo(); });
}

// The key is also what `proximo` chooses the sound by.
void Avisos::centro(std::string titulo, std::string sub) {
    em_fila({.chave = "centro", .titulo = "⚔ " + std::move(titulo), .texto = esc(sub), .segundos = CENTRO_S});
}

void Avisos::conquista(const Valor& c) {
    // Collects the rewards that there are, with a dot between them: 120 XP and a title X read
    // "+120 XP · Título: X". Without any, the card has no second line.
    std::string veio;
    const Valor& paga = c["recompensa"];
    if (const double bronze = paga["bronze"].real(); bronze > 0) veio = "+" + Moeda::fmt(bronze);
    if (const double xp = RegrasMissoes::xp(paga["xp"]); xp > 0)
        veio += (veio.empty() ? "" : " · ") + frase("+%s XP", fmt(xp));
    if (JS::v(c["titulo"])) veio += (veio.empty() ? "" : " · ") + frase("Título: %s", c["titulo"]);
    em_fila({.chave = "conquista",
             .titulo = "★ " + c["nome"].texto(),
             .texto = marcado("Conquista. %s", c["desc"]) +
                      (veio.empty() ? Rico() : Rico("\n") + colorido(OURO, marcado("[b]%s[/b]", veio))),
             .segundos = CONQUISTA_S});
}

void Avisos::anuncio_evento(const Valor& m) {
    const std::string titulo = "📣 " + m["titulo"].texto();
    // Gathers all lines for the record of the chat, even those that a touch screen's card leaves
    // out after the first.
    std::string tudo = titulo;
    Rico linhas;
    for (const Valor& l : m["linhas"].elementos()) {
        tudo += " " + JS::texto(l);
        if (hud_.toque && !linhas.vazio()) continue;  // when and where; all of it would hide a phone's hero
        if (!linhas.vazio()) linhas += Rico("\n");
        linhas += esc(l);
    }
    // Before a boss only the title is said: no card, no sound and no note of the whole text.
    if (diante_do_chefe()) return hud_.jogo.dizer(titulo);
    cartao({.chave = "evento",
            .titulo = titulo,
            .texto = linhas,
            .respostas = {{"Entendi"}},
            .segundos = segundos_do_anuncio(m["quando"].texto())});
    som().efeito("level_up");
    hud_.jogo.anotar(tudo);
}

// --- for the moment ---

void Avisos::brado(const std::string& texto, Cor cor) {
    constexpr double TAMANHO = 34, ALTURA = 0.28, CRESCIDO = 1.4;
    // One shout at a time; a new one cuts the old short.
    if (brado_) brado_->liberar();
    manchete.sumir();  // the place can wait
    const Vec2 tela = hud_.tela();
    auto& meio = hud_.criar<Controle>();
    meio.ponteiro = Ponteiro::Ignora;
    // A point without size, with the text laid evenly around it, so that the shrinking from 1.4 to
    // 1 keeps the words centred on that spot.
    meio.por_lugar({tela.x / 2, tela.y * ALTURA, 0, 0});
    auto& r = rot(meio, texto, TAMANHO, cor, 900);
    Letra l = r.letra();
    l.contorno = BORDA, l.contorno_largura = 3;
    r.por_letra(l);
    r.alinhar(Alinhar::Centro);
    r.por_lugar({-tela.x / 2, -TAMANHO, tela.x, 2 * TAMANHO});
    brado_ = meio;
    meio.opacidade = 0, meio.escala = Vec2(1, 1) * CRESCIDO;
    transicao(meio)
        .ate(meio.opacidade, 1, 0.15)
        .junto()
        .ate(meio.escala, Vec2(1, 1), 0.2)
        .espera(1.2)
        .ate(meio.opacidade, 0, 0.5)
        .chamar([&meio] { meio.liberar(); });
}

void Avisos::dito_tela(const Dito& d) {
    const Valor cfg = dados().obter("game")["avisoNegado"];
    // Refusals can be switched off in the game's data; without the entry they are on. Other
    // sayings do not ask it.
    if (d.texto.empty() || (d.nega && !cfg["ligado"].logico(true))) return;
    if (hud_.jogo.em_batalha()) return;
    const Cor fundo = d.nega ? Cor("#3a0f2a") : SLOT, borda = d.nega ? Cor("#a32a4b") : METAL_ESCURO;
    // Long texts stay longer: 100 bytes get 4.5 s, while 40 would get 1.8 and are raised to the
    // least time, 2.8 s unless the data says otherwise.
    const double le_s =
        std::max(JS::ou(cfg["ms"], 2800) / 1000, static_cast<double>(d.texto.size()) * POR_LETRA_S);
    // Who sells one thing after another sees his list.
    if (hud_.janelas->da_frente()) ditos_->tirar(VENDIDO_S);
    auto& painel = ditos_->novo({.caixa = {.fundo = fundo.com_alfa(0.9), .borda = borda, .largura = 2},
                                 .degrau = 2,
                                 .aro = BORDA,
                                 .margem = {16, 8}},
                                d.texto, d.nega, le_s);
    auto& r = rot(painel, d.texto, hud_.toque ? 17 : 14, d.nega ? Cor("#ffc9b5") : Cor(TEXTO), 800);
    r.quebrar(), r.alinhar(Alinhar::Centro);
    // In as few lines as a phone has room for, but never over a window's cross.
    const bool larga = hud_.toque && !hud_.janelas->da_frente();
    const double inteira = medir(d.texto, r.letra()).x + 2;
    // Elsewhere the text wraps at 520 px or 80 less than the screen: one of 600 px gets 520 on a
    // wide screen and 320 on one of 400.
    r.por_minimo({larga ? inteira : std::min({inteira, 520.0, hud_.tela().x - 80}), 0});
}

// The same words may stand in both places, so they are taken back from both.
void Avisos::desdizer(const std::string& texto) {
    ditos_->desdizer(texto);
    hud_.chat->desdizer(texto);
}

void Avisos::abriu_janela() {
    ditos_->tirar(ESPERA_S);
    manchete.abriu_janela();
}

// Covers the screen and fades from full to nothing; it ignores the pointer, so play goes on
// beneath it.
void Avisos::clarao(Cor cor, double segundos) {
    auto& luz = hud_.criar<Painel>(Fundo{.caixa = {.fundo = cor}});
    luz.ponteiro = Ponteiro::Ignora;
    luz.cobrir();
    transicao(luz).ate(luz.opacidade, 0, segundos).chamar([&luz] { luz.liberar(); });
}

// Only one question stands at a time: a new one removes the old without running its action. "No"
// merely closes it, and `ao_sim` runs after the panel is let go.
Ref<Controle> Avisos::confirmar(std::string texto, std::function<void()> ao_sim, std::string sim,
                                std::string nao) {
    if (pergunta_) pergunta_->liberar();
    // It stands over all windows, as large as they are.
    Fundo fundo = moldura_hud({18, 16});
    // Opaque, so that the windows beneath do not show through the words.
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
    // Only now, as the height is measured from the text and buttons inside.
    centrar_pergunta();
    return pergunta_;
}

// Measures in the units of the windows and turns only the place back into those of the stage,
// since the panel's own scale enlarges its width. On a stage 800 wide at scale 2 that is 400
// units: a panel of 340 starts at 30, so at 60 on the stage, and covers 680. It has to be called
// again when the stage or the scale changes.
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
