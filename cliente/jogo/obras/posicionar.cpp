/*
 * Runs the mode in which the player picks a tile. `ObrasCliente::posicionar` puts an
 * `EscolhaDeLugar` into the world and waits frame by frame until it has an end, then reads the
 * tile and frees the node. Meanwhile pointer events move the choice, and the caller's `olhar`
 * examines each new tile; `desenhar` paints that result. Choosing and giving up merely set `fim_`,
 * so the waiting coroutine does the cleaning up.
 */
#include "cliente/jogo/obras/posicionar.h"

#include <algorithm>
#include <cmath>

#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/jogo/jogo.h"
#include "cliente/mundo/mundo.h"
#include "cliente/ui/kit.h"
#include "comum/frase.h"
#include "comum/medidas.h"
#include "motor/palco/palco.h"
#include "motor/palco/pintor.h"

namespace {

constexpr double CLIQUE_QUE_ABRIU_MS = 150, NO_ALTO = 0.24;
constexpr Cor PODE = "#3ddc6a", NAO = "#ff4040", BEIRA_PODE = "#a6ffbd", BEIRA_NAO = "#ffa0a0",
              AGUA = "#6fd0ff";
constexpr const char *PARAR = "✕ Parar de plantar", *CANCELAR = "✕ Cancelar";

Ret tile(const ObrasCliente::Casa& c) { return {c.i * TILE, c.j * TILE, TILE, TILE}; }
// Rounds down before the cast, which alone would cut towards zero: -0.5 tiles must give -1, not 0.
ObrasCliente::Casa casa_em(Vec2 p) {
    return {static_cast<int>(std::floor(p.x / TILE)), static_cast<int>(std::floor(p.y / TILE))};
}

}  // namespace

EscolhaDeLugar::EscolhaDeLugar(Jogo& jogo, ObrasCliente::Posicionar p)
    : jogo_(jogo), p_(std::move(p)), desde_(laco().agora()) {
    ordem = -1;  // names and numbers stay readable
    Hud* hud = jogo_.hud();
    if (hud) hud->janelas->fechar("inventory");
    // A finger has neither a right button nor Esc.
    const char* sair = p_.repete ? PARAR : CANCELAR;
    // `parar_` exists only on touch screens, and the texts further down use it to tell a finger
    // from a mouse.
    if (hud && hud->toque) {
        parar_ = hud->pendurar<Botao>(Canto::Dicas, 4, sair, [this] {
            fim_ = Fim::Desistiu;
            jogo_.dizer(p_.repete ? "Parou de plantar." : "Cancelado.");
        });
        parar_->encaixar(Encaixe::Centro, Encaixe::Preenche);
    }
    // The first examination has to happen here, since drawing and confirming rely on `exame_` and
    // `dica_`.
    ir(p_.inicio.value_or(casa_em(jogo_.jogador->posicao)));
    if (p_.repete && p_.inicio) return;  // one of a row: he has been told
    jogo_.dizer(frase("Escolha o lugar de %s: verde pode, vermelho não. %s", p_.nome,
                      parar_ ? frase("Toque para colocar; para sair, toque em \"%s\".", sair)
                             : "Clique para colocar; {botão direito ou |}{Esc|um botão} sai."));
}

EscolhaDeLugar::~EscolhaDeLugar() {
    // The button hangs on the HUD and not under this node, so it would outlive the choice.
    if (parar_) parar_->liberar();
}

// Tile, examination and hint change together here, so `confirmar` judges the same tile that is
// shown.
void EscolhaDeLugar::ir(Casa onde) {
    casa_ = onde;
    exame_ = p_.olhar(onde.i, onde.j);
    if (exame_.ok)
        dica_ = p_.nome + sem_teclas(!parar_     ? " — clique para colocar ({botão direito ou |}{Esc|um botão} sai)"
                                     : p_.repete ? " — toque para plantar"
                                                 : " — toque para colocar");
    else
        dica_ = exame_.motivo.empty() ? "Vermelho: não dá para colocar aqui" : sem_teclas(exame_.motivo);
}

void EscolhaDeLugar::ir_ao_ponteiro(Vec2 pos) {
    const Casa nova = casa_em(palco().para_mundo(pos));
    // Movement within a tile does not repeat the examination.
    if (nova.i != casa_.i || nova.j != casa_.j) ir(nova);
}

void EscolhaDeLugar::confirmar() {
    // A place that does not fit leaves the mode running; the player hears why and can try another.
    if (exame_.ok)
        fim_ = Fim::Escolheu;
    else
        jogo_.dizer(exame_.motivo.empty() ? "Aqui não dá: as partes vermelhas batem em algo."
                                          : exame_.motivo);
}

void EscolhaDeLugar::desistir() {
    fim_ = Fim::Desistiu;
    jogo_.dizer("Cancelado.");
}

// The click that began it must not end it.
bool EscolhaDeLugar::cedo() const { return laco().agora() - desde_ <= CLIQUE_QUE_ABRIU_MS; }

// The right button belongs to it over windows too.
void EscolhaDeLugar::ao_evento_cru(Evento& e) {
    if (fim_ != Fim::Ainda) return;
    if (e.tipo == Evento::Tipo::Movimento) ir_ao_ponteiro(e.pos);
    if (!e.clicou(Mouse::Direito) || cedo()) return;
    e.consumir();
    desistir();
}

void EscolhaDeLugar::ao_evento(Evento& e) {
    const bool mouse = e.tipo == Evento::Tipo::Botao || e.tipo == Evento::Tipo::Roda;
    // In the first moment events pass on unconsumed. After that buttons and wheel are swallowed,
    // so the game beneath does not react to them.
    if (!mouse || fim_ != Fim::Ainda || cedo()) return;
    e.consumir();
    if (!e.clicou()) return;
    // A finger sends no movement before it touches, so the choice goes to the point first and is
    // confirmed there.
    ir_ao_ponteiro(e.pos);
    confirmar();
}

void EscolhaDeLugar::desenhar(Pintor& p) {
    const auto cor = [](bool livre) { return livre ? PODE : NAO; };
    for (const Casa& c : exame_.fundo) p.ret(tile(c), cor(c.livre).com_alfa(0.2));
    for (const Casa& c : exame_.casas) {
        p.ret(tile(c), cor(c.livre).com_alfa(0.4));
        p.contorno(tile(c).crescido(-1), (c.livre ? BEIRA_PODE : BEIRA_NAO).com_alfa(0.9), 1);
    }
    for (const auto& r : exame_.circulos) {
        if (r.cheia) p.disco(r.centro, r.raio, cor(r.livre).com_alfa(0.35));
        p.anel(r.centro, r.raio, r.cheia ? cor(r.livre) : AGUA, r.cheia ? 3 : 2);
    }
    if (!exame_.casas.empty()) p.contorno(exame_.contorno, cor(exame_.ok), 3);
    // A large farm begins beyond the screen: the words stay on it, below what hangs at its top.
    const Ret v = p.visivel(), a_vista = exame_.contorno.intersecao(v);
    const Letra letra = Fontes::letra_do_mundo(12, exame_.ok ? BEIRA_PODE : BEIRA_NAO);
    // Half the text's width, at most half the view, so the lower bound of the clamp never passes
    // the upper. In a view 800 wide, a text of 200 keeps its middle between 100 and 700 from the
    // left edge.
    const double meia = std::min(letra.largura(dica_), v.w) / 2,
                 x = std::clamp(a_vista.x + a_vista.w / 2, v.x + meia, v.x + v.w - meia);
    // The words sit 24 pixels above the outline, but not higher than 24% down the view: 144 pixels
    // in one 600 high.
    const Ret acima(x - meia, std::max(exame_.contorno.y - 24, v.y + v.h * NO_ALTO), 2 * meia, 20);
    escrever(p, dica_, acima, letra);
}

// --- as others call it ---

Tarefa<std::optional<ObrasCliente::Casa>> ObrasCliente::posicionar(Posicionar p) {
    // Freeing the earlier choice empties the reference its coroutine holds, so that caller gets
    // nothing back.
    fim_posicionar();
    const Ref<EscolhaDeLugar> esta = jogo_.mundo->nomes.criar<EscolhaDeLugar>(jogo_, std::move(p));
    escolha_ = esta;
    while (esta && esta->fim() == EscolhaDeLugar::Fim::Ainda) co_await proximo_quadro();
    if (!esta) co_return std::nullopt;
    const bool escolheu = esta->fim() == EscolhaDeLugar::Fim::Escolheu;
    // The tile is read before the node is freed.
    const Casa onde = esta->casa();
    esta->liberar();
    if (!escolheu) co_return std::nullopt;
    co_return onde;
}

void ObrasCliente::fim_posicionar() {
    if (escolha_) escolha_->liberar();
}
void ObrasCliente::desistir() {
    if (escolha_) escolha_->desistir();
}
void ObrasCliente::confirmar() {
    if (escolha_) escolha_->confirmar();
}
// Nothing resets `escolha_` when a choice ends; this relies on the reference turning empty once
// its node is freed.
bool ObrasCliente::posicionando() const { return static_cast<bool>(escolha_); }
