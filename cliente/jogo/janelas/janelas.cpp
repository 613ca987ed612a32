/*
 * Opens, closes and rebuilds windows and puts their questions to the server. Every rebuild runs
 * through `render`, which saves what the player has under way in `em_curso_`, empties the window,
 * calls its builder and gives it back. Changes from elsewhere only mark an id in `velhas_`;
 * `ao_quadro` renders it once the player's hand is out. `abertas_` holds bare pointers to children
 * whose `nome` is the id.
 */
#include "cliente/jogo/janelas/janelas.h"

#include <algorithm>
#include <ranges>

#include "cliente/jogo/hud/avisos.h"
#include "cliente/jogo/hud/hud.h"
#include "cliente/jogo/hud/menu_hud.h"
#include "cliente/jogo/janelas/popups.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/justica/crime_cliente.h"
#include "cliente/som/som.h"
#include "cliente/ui/kit.h"
#include "cliente/ui/marcados.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/listas.h"

using namespace kit;

namespace {

// So long after the last key the server's changes wait: nothing moves under somebody who writes.
constexpr double ESCREVENDO_S = 1;

bool fechada(std::string_view id) {
    return id == "shopping" && !dados().obter("game")["shopping"]["ativo"].logico(true);
}

}  // namespace

JanelasHud::JanelasHud(Hud& h) : hud(h) { nome = "JanelasHud"; }

const JanelasHud::Tipo* JanelasHud::tipo(std::string_view id) {
    const auto achado = std::ranges::find(tipos(), id, &Tipo::id);
    return achado == tipos().end() ? nullptr : &*achado;
}

JanelasHud::Construtor* JanelasHud::construtor(const Tipo& t) const {
    const auto prova = provas_.find(t.id);
    return prova == provas_.end() ? t.win : prova->second;
}

Janela* JanelasHud::aberta(std::string_view id) const {
    const auto achada = abertas_.find(id);
    return achada == abertas_.end() ? nullptr : achada->second;
}

void JanelasHud::abrir(const std::string& id) {
    if (fechada(id)) return hud.jogo.dizer("Indisponível no momento.");
    Jogo& jogo = hud.jogo;
    // Only the opening is blocked; a window that already stands is still rebuilt.
    if (!aberta(id) && jogo.crime && jogo.crime->bloqueia_janela(id)) return;
    const Tipo* t = tipo(id);
    if (!t) return hud.jogo.negar(frase("%s: esta janela não existe.", id));
    // Quests count it also when it was open already.
    const Valor qual = dic({{"alvo", id}});
    if (jogo.missoes) jogo.evento("janela", qual);
    if (!aberta(id)) {
        som().efeito("ui_open");
        if (hud.popups) hud.popups->fechar();
        if (hud.avisos) hud.avisos->abriu_janela();
        auto& j = criar<Janela>(std::string(t->titulo), std::string(t->tecla), t->feitio, t->largura);
        j.nome = id;
        // Counted before it is entered itself, so the first window gets 0 and stands in the
        // middle.
        j.em_cascata = static_cast<int>(abertas_.size());
        j.fechar.ligar([this, id] { fechar(id); });
        abertas_.emplace(id, &j);
    }
    aberta(id)->para_frente();
    render(id);
}

void JanelasHud::fechar(const std::string& id) {
    if (Janela* j = aberta(id)) {
        som().efeito("ui_close");
        // Out of the map before it is freed, or `aberta` would hand out a dead window. With
        // `em_curso_` gone too, its fields and lists start anew at the next opening.
        abertas_.erase(id);
        em_curso_.erase(id);
        j->liberar();
    }
    // Goes out even when no such window was open.
    fechou.emitir(id);
}

void JanelasHud::alternar(const std::string& id) {
    // Has to come before `dar_lugar`, which on a phone would close this very window and let
    // `abrir` bring it back.
    if (aberta(id)) return fechar(id);
    dar_lugar();
    abrir(id);
}

void JanelasHud::dar_lugar() {
    if (!hud.toque) return;
    for (const MenuHud::Entrada& e : MenuHud::entradas())
        if (aberta(e.janela)) fechar(e.janela);
}

Janela* JanelasHud::da_frente() const {
    // The last child lies in front. Comparing the pointers passes over children that are not, or
    // no longer, the open window of that name.
    for (const auto& n : std::views::reverse(filhos()))
        if (Janela* j = aberta(n->nome); j == n.get()) return j;
    return nullptr;
}

void JanelasHud::render(const std::string& id) {
    // Cleared first, so that a `mudou` from within the builder marks the window again instead of
    // being lost. For a closed window this is all that happens.
    velhas_.erase(id);
    Janela* j = aberta(id);
    if (!j) return;
    em_curso_[id].guardar(*j);
    j->limpar();
    // `tipo` finds its entry here, since `abrir` lets only known ids into `abertas_`.
    construtor (*tipo(id))(*this, *j->corpo);
    // A builder may have closed it.
    if (aberta(id) == j) em_curso_[id].devolver(*j);
}

void JanelasHud::atualizar() {
    for (const Tipo& t : tipos())
        if (t.da_ficha && aberta(t.id)) mudou(t.id);
}

void JanelasHud::atualizar_todas() {
    for (const auto& [id, j] : abertas_) mudou(id);
}

// What is pressed must still be there when the button lifts, and what asks when he answers.
bool JanelasHud::apertada(const Janela& j) {
    const Visual* seguro = palco().segurando();
    return (seguro && seguro->esta_em(j)) || marcados::ha(j, marcados::PERGUNTANDO);
}
bool JanelasHud::ocupada(const Janela& j) const {
    const Visual* foco = palco().foco();
    // A field that merely has the keyboard holds nothing back: with the last key at 10.0 the
    // rebuild may come from 11.0 on. A press or an open question holds it for as long as it lasts.
    return apertada(j) || (foco && foco->esta_em(j) && palco().tempo() - escreveu_ < ESCREVENDO_S);
}

// Once a frame, however often the record changed in it, and never under the player's hand.
void JanelasHud::ao_quadro(double) {
    if (velhas_.empty()) return;
    // Goes through a copy, because `render` erases from `velhas_` and builders may add to it.
    for (const std::string& id : std::set(velhas_))
        if (const Janela* j = aberta(id); !j || !ocupada(*j)) render(id);
}

// --- asking the server ---

void JanelasHud::pedir(std::string janela, std::string tipo, Valor dados,
                       std::function<void(const Valor&)> certo, ComoPedir como) {
    iniciar(perguntar(std::move(janela), std::move(tipo), std::move(dados), std::move(certo), como));
}

// Parameters are taken by value, since they must outlive the wait for the reply. `certo` runs even
// if the window was closed or rebuilt meanwhile, so it must not hold on to controls in it. Writing
// does not delay the rebuild here: `guardar` keeps the text.
Tarefa<void> JanelasHud::perguntar(std::string janela, std::string tipo, Valor dados,
                                   std::function<void(const Valor&)> certo, ComoPedir como) {
    const Valor r = co_await hud.jogo.net->pedir(tipo, dados, como);
    if (certo && (como.calado || !r["erro"].eh_texto())) certo(r);
    // A quick hand presses again before the answer is there.
    if (const Janela* j = aberta(janela); j && apertada(*j))
        mudou(janela);
    else
        render(janela);
}

void JanelasHud::carregar(Coluna& em, std::string tipo, Valor dados,
                          std::function<void(Coluna&, const Valor&)> mostrar) {
    // A column of its own: it goes when the window is built anew, and the question with it.
    auto& lugar = em.criar<Coluna>(8);
    lugar.crescer();
    // By this name `guardar` knows that content is still to come, and keeps the old entries.
    vazio(lugar, "Carregando…").nome = EmCurso::CARREGANDO;
    // Started on `lugar`, not on the hud: the task ends with the column, so `buscar` can keep a
    // bare pointer to it.
    lugar.iniciar(buscar(&lugar, std::move(tipo), std::move(dados), std::move(mostrar)));
}

Tarefa<void> JanelasHud::buscar(Coluna* em, std::string tipo, Valor dados,
                                std::function<void(Coluna&, const Valor&)> mostrar) {
    constexpr ComoPedir CALADO{.calado = true};
    const Valor r = co_await hud.jogo.net->pedir(tipo, dados, CALADO);
    em->liberar_filhos();
    if (r["erro"].eh_texto()) {
        vazio(*em, esc(r["erro"]));
        co_return;
    }
    mostrar(*em, r);
    // `render` gave everything back before these controls existed, so late fields and lists get
    // theirs now.
    if (const Janela* j = em->acima<Janela>())
        if (const auto i = em_curso_.find(j->nome); i != em_curso_.end()) i->second.devolver(*em);
}

// Whatever is pressed in a window, the window comes to the front.
void JanelasHud::ao_evento_cru(Evento& e) {
    if (e.tipo == Evento::Tipo::Texto || (e.tipo == Evento::Tipo::Tecla && e.baixo))
        escreveu_ = palco().tempo();
    if (!e.clicou() && !(e.tipo == Evento::Tipo::Toque && e.baixo)) return;
    // Climbs to the direct child of the hud, whichever control in it was hit.
    for (No* n = palco().sob(e.pos); n && n != this; n = n->pai())
        if (n->pai() == this) return n->para_frente();
}

void JanelasHud::ao_mudar_tamanho() {
    for (const auto& [id, j] : abertas_) j->ajustar();
}
