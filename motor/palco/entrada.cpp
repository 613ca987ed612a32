// The four stages through which an Evento passes, wherever it came from.
#include <algorithm>
#include <cstdio>

#include "motor/palco/controles/botao.h"
#include "motor/palco/palco_interno.h"

namespace {

// ler_pads stops after this many, so further controllers that are plugged in are not read.
constexpr int MAIS_PADS = 8;
// The comparison is strict: a finger exactly this far from the button, measured after the button
// has shrunk by a point, is left where it is.
constexpr double AO_LADO = 8;  // interface points

bool eh_do_ponteiro(const Evento& e) {
    using T = Evento::Tipo;
    return e.tipo == T::Botao || e.tipo == T::Movimento || e.tipo == T::Roda || e.tipo == T::Toque ||
           e.tipo == T::Arrasto || e.tipo == T::Pinca;
}

// A finger is broader than small buttons: what it touches beside one, on the panel or the world behind it, is meant
// for the button.
Vec2 para_o_botao(const Palco& palco, Vec2 ponto) {
    const Visual* aqui = palco.sob(ponto);
    if (dynamic_cast<const Botao*>(aqui)) return ponto;
    Vec2 melhor = ponto;
    double menor = AO_LADO;
    for (const Palco::Visto& v : palco.vistos()) {
        const auto* b = dynamic_cast<const Botao*>(v.visual);
        // With something under the finger, only buttons for which esta_em(*aqui) holds may attract
        // it; over nothing, any active button in reach may.
        if (!b || !b->ativo() || (aqui && !b->esta_em(*aqui))) continue;
        // One point inwards, so that the nearest place lies inside the button and not on its rim,
        // where sob might miss it. A button starting at x = 100 pulls a finger from x = 95 to 101,
        // a way of 6. The std::max below keeps the bounds of the clamp in order when a tiny button
        // shrinks to less than nothing.
        const Ret r = v.onde.crescido(-1);
        const Vec2 nele(std::clamp(ponto.x, r.x, std::max(r.x, r.direita())),
                        std::clamp(ponto.y, r.y, std::max(r.y, r.baixo())));
        const double longe = nele.distancia(ponto);
        // vistos does not tell what covers what, so sob has to confirm that the button is really
        // on top at that place.
        if (longe < menor && palco.sob(nele) == b) menor = longe, melhor = nele;
    }
    return melhor;
}

}  // namespace

void Palco::ler_entrada() {
    // Takes the whole queue at once: what a handler sends during the dispatch below waits for the
    // next call.
    std::vector<Evento> eventos = std::exchange(listas_->enviados, {});
    if (janela_->janela) {
        const double k = janela_->pixels_por_ponto_da_janela() / escala_;
        // ponteiro_ moves on only in despachar, after the polling. This copy follows the mouse
        // through the batch, so that a wheel turn gets the place where the mouse was at that
        // moment.
        Vec2 mouse = ponteiro_;
        SDL_Event s;
        while (SDL_PollEvent(&s)) {
            if (s.type == SDL_QUIT) fechando_ = true;
            if (s.type == SDL_WINDOWEVENT && s.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) medir_janela();
            std::optional<Evento> e = janela_->traduzir(s, k, tamanho());
            if (!e) continue;
            if (e->tipo == Evento::Tipo::Roda) e->pos = mouse;
            if (e->tipo == Evento::Tipo::Botao || e->tipo == Evento::Tipo::Movimento) mouse = e->pos;
            // A quick mouse reports many times a frame; only the way altogether matters.
            if (e->tipo == Evento::Tipo::Movimento && !eventos.empty() &&
                eventos.back().tipo == Evento::Tipo::Movimento) {
                // The later event keeps its own place and takes over the way: 3 and then 5 to the
                // right become one movement of 8. Only neighbours merge, so a click between two
                // movements keeps its place in the order.
                e->movimento += eventos.back().movimento;
                eventos.pop_back();
            }
            // Keys that lift elsewhere are never reported.
            if (e->tipo == Evento::Tipo::Foco && !e->baixo) listas_->teclas = {}, listas_->botoes = {};
            eventos.push_back(std::move(*e));
        }
    }
    // After the polling, which brings SDL's controller state up to date, and before the dispatch,
    // so that handlers see the pads of this frame.
    ler_pads();
    for (Evento& e : eventos) {
        if (e.tipo == Evento::Tipo::Toque || e.tipo == Evento::Tipo::Arrasto) {
            // The shift is found once, when the finger comes down, and then added to its drags and
            // its lift. A finger moved by 6 onto a button and then dragged to 97 arrives as 103;
            // without this it would jump on its first drag.
            Vec2& ao_lado = listas_->ao_lado[e.dedo];
            if (e.tipo == Evento::Tipo::Toque && e.baixo) ao_lado = para_o_botao(*this, e.pos) - e.pos;
            e.pos += ao_lado;
        }
        // Asked before the dispatch and for each event, because pinca_de also keeps the table of
        // fingers. The pinch itself goes out only when nobody used the drag.
        auto pinca = pinca_de(e);
        despachar(e);
        if (pinca && !e.consumido()) despachar(*pinca);
        // The first finger once more as mouse, whatever became of the touch itself.
        if (!toque_vira_mouse || e.dedo != 0) continue;
        Evento m = e.tipo == Evento::Tipo::Toque ? Evento::do_botao(e.pos, e.baixo)
                                                 : Evento::do_movimento(e.pos, e.movimento);
        m.vem_do_dedo = true;
        if (e.tipo == Evento::Tipo::Toque && e.baixo) {
            // A mouse arrives before it presses, a finger does not. This movement lets the thing
            // beneath hear ao_entrar_ponteiro before the press comes.
            Evento chegada = Evento::do_movimento(e.pos);
            chegada.vem_do_dedo = true;
            despachar(chegada);
        }
        despachar(m);
    }
}

// What two fingers on the screen do together when one of them moves.
std::optional<Evento> Palco::pinca_de(const Evento& e) {
    auto& toques = listas_->toques;
    if (e.tipo == Evento::Tipo::Toque) {
        e.baixo ? void(toques[e.dedo] = e.pos) : void(toques.erase(e.dedo));
        return {};
    }
    const auto este = toques.find(e.dedo);
    if (e.tipo != Evento::Tipo::Arrasto || este == toques.end()) return {};
    // Stored before the fingers are counted, so that with three on the screen the places stay
    // current and the next pinch starts without a leap.
    const Vec2 antes = std::exchange(este->second, e.pos);
    if (toques.size() != 2) return {};
    const Vec2 outro = (este == toques.begin() ? std::next(este) : toques.begin())->second;
    const double de = antes.distancia(outro), ate = e.pos.distancia(outro);
    // Fingers less than a point apart would give absurd factors or a division by zero; an
    // unchanged distance would be a pinch by 1. From 100 to 125 points apart gives 1.25.
    if (de < 1 || ate < 1 || de == ate) return {};
    Evento p{};
    p.tipo = Evento::Tipo::Pinca;
    p.pos = (e.pos + outro) / 2;
    p.fator = ate / de;
    return p;
}

void Palco::ler_pads() {
    pads_.clear();
    for (const auto& [numero, c] : janela_->controles) {
        if (pads_.size() == MAIS_PADS) break;
        Pad p{numero, SDL_GameControllerName(c) ? SDL_GameControllerName(c) : "", {}, {}};
        // Buttons that SDL has no counterpart for stay up here; 6 and 7 are set from the triggers
        // below.
        for (size_t i = 0; i < BOTOES_DO_PAD.size(); ++i)
            p.botoes[i] = BOTOES_DO_PAD[i] != SDL_CONTROLLER_BUTTON_INVALID &&
                          SDL_GameControllerGetButton(c, BOTOES_DO_PAD[i]);
        // SDL's axes run from -32768 to 32767, so the lowest value would come out slightly below
        // -1.
        const auto eixo = [&](SDL_GameControllerAxis a) {
            return std::max(-1.0, SDL_GameControllerGetAxis(c, a) / 32767.0);
        };
        p.botoes[6] = eixo(SDL_CONTROLLER_AXIS_TRIGGERLEFT) > 0.5;
        p.botoes[7] = eixo(SDL_CONTROLLER_AXIS_TRIGGERRIGHT) > 0.5;
        p.eixos[0] = eixo(SDL_CONTROLLER_AXIS_LEFTX), p.eixos[1] = eixo(SDL_CONTROLLER_AXIS_LEFTY);
        p.eixos[2] = eixo(SDL_CONTROLLER_AXIS_RIGHTX), p.eixos[3] = eixo(SDL_CONTROLLER_AXIS_RIGHTY);
        pads_.push_back(std::move(p));
    }
}

void Palco::despachar(Evento& e) {
    // Keys, buttons and pointer are noted before anybody is asked, so that tecla() and botao()
    // answer correctly inside the handlers, and also when the event is consumed.
    if (e.tipo == Evento::Tipo::Tecla && static_cast<size_t>(e.tecla) < listas_->teclas.size())
        listas_->teclas[static_cast<size_t>(e.tecla)] = e.baixo;
    if (e.tipo == Evento::Tipo::Botao) listas_->botoes[static_cast<size_t>(e.botao)] = e.baixo;
    if (e.tipo == Evento::Tipo::Botao || e.tipo == Evento::Tipo::Movimento) ponteiro_ = e.pos;

    percorrer(&Listas::cru, true, [&](No& n) {
        n.ao_evento_cru(e);
        return !e.consumido();
    });
    if (eh_do_ponteiro(e)) {
        if (!e.consumido()) ao_ponteiro(e);
        // A press that a layer over all input took still ends.
        const bool fim = e.tipo == Evento::Tipo::Botao && !e.baixo && !botao() && !botao(Mouse::Direito) &&
                         !botao(Mouse::Meio);
        // Cleared after ao_ponteiro, so that the release still reaches whoever held the press, and
        // not before the last of the three buttons is up.
        if (fim) seguro_ = nullptr;
        if (e.tipo == Evento::Tipo::Toque && !e.baixo) listas_->dedos.erase(e.dedo);
    } else if (Visual* f = foco_.get();
               f && !e.consumido() && (e.tipo == Evento::Tipo::Tecla || e.tipo == Evento::Tipo::Texto)) {
        f->ao_tecla(e);
    }
    // What is left over goes to the nodes that listen to ao_evento; the first that consumes it
    // ends the round.
    if (e.consumido()) return;
    percorrer(&Listas::evento, true, [&](No& n) {
        n.ao_evento(e);
        return !e.consumido();
    });
}

void Palco::ao_ponteiro(Evento& e) {
    using T = Evento::Tipo;
    const bool do_dedo = e.tipo == T::Toque || e.tipo == T::Arrasto;
    Visual* alvo = sob(e.pos);
    if (e.tipo == T::Movimento || e.tipo == T::Botao) {
        Visual* antes = sob_.get();
        if (antes != alvo) {
            // Changed before the two calls, so that a handler which asks or moves the pointer
            // finds the new state.
            sob_ = alvo;
            if (antes) antes->ao_sair_ponteiro();
            if (sob_) sob_->ao_entrar_ponteiro();
            // Either call may have freed the target. The Ref knows it, the plain pointer would
            // not.
            alvo = sob_.get();
        }
    }
    // Each finger holds its own target; the mouse buttons share one.
    Ref<Visual>& seguro = do_dedo ? listas_->dedos[e.dedo] : seguro_;
    // Wheel and pinch go to what lies beneath, even while a press is held elsewhere.
    if (e.tipo == T::Roda || e.tipo == T::Pinca) {
    } else if (seguro) {
        alvo = seguro.get();
    } else if (e.baixo && (e.tipo == T::Botao || e.tipo == T::Toque)) {
        // With nothing beneath, this stays empty and the press holds nobody.
        seguro = alvo;
    }
    // Upwards from what was touched. Any of them may free itself, its window or its parent.
    std::vector<Ref<Visual>> caminho;
    // One that ignores the pointer is left out, but its parents are still asked.
    for (Visual* v = alvo; v; v = v->pai_visual())
        if (v->ponteiro != Visual::Ponteiro::Ignora) caminho.emplace_back(v);
    for (const auto& ref : caminho) {
        Visual* v = ref.get();
        if (!v) continue;
        // Read before the call, after which v may be gone.
        const bool para = v->ponteiro == Visual::Ponteiro::Para;
        // Layer 0 lives in the world and moves with the camera; the others are laid out in
        // interface points.
        e.local = v->para_local(v->camada_atual() == 0 ? para_mundo(e.pos) : e.pos);
        v->ao_ponteiro(e);
        if (para) e.consumir();
        if (e.consumido()) return;
    }
}

Visual* Palco::sob(Vec2 ponto) const {
    // The list of drawn things is rebuilt first when it is out of date; otherwise the search could
    // meet things that have moved or gone.
    if (listas_->itens_velhos) listas_->montar(*raiz_);
    const Vec2 no_mundo = para_mundo(ponto);
    // Backwards through the drawing order: what was drawn last lies on top and is found first.
    for (auto o = listas_->ordem.rbegin(); o != listas_->ordem.rend(); ++o) {
        const auto& i = listas_->itens[o->second];
        if (i.visual->ponteiro == Visual::Ponteiro::Ignora) continue;
        const Vec2 p = i.camada == 0 ? no_mundo : ponto;
        if (i.recorte.contem(p) && i.visual->contem(i.t.inversa() * p)) return i.visual;
    }
    return nullptr;
}

std::vector<Palco::Visto> Palco::vistos() const {
    if (listas_->itens_velhos) listas_->montar(*raiz_);
    const Transforma mundo = mundo_na_tela();
    const Ret tela({}, tamanho());
    std::vector<Visto> todos;
    for (auto o = listas_->ordem.rbegin(); o != listas_->ordem.rend(); ++o) {
        const auto& i = listas_->itens[o->second];
        const Transforma t = i.camada == 0 ? mundo : Transforma();
        const Ret caixa = i.t.caixa(i.visual->area());
        // The clip belongs to the item's own layer, so it cuts before the way to the screen; the
        // screen's edge cuts after it.
        const Ret onde = t.caixa(caixa.intersecao(i.recorte)).intersecao(tela);
        if (!onde.vazio()) todos.push_back({i.visual, onde});
    }
    return todos;
}

void Palco::soltar_ponteiro() {
    // Emptied before the call, so that a handler finds the pointer already free.
    const Ref<Visual> antes = std::exchange(seguro_, nullptr);
    if (antes) antes->ao_sair_ponteiro();
    // Forgotten as well, so that the next movement over it calls ao_entrar_ponteiro again.
    if (antes == sob_) sob_ = nullptr;
}

void Palco::focar(Visual* quem) {
    if (foco_ == quem) return;
    const Ref<Visual> antes = std::exchange(foco_, quem);
    if (antes) antes->ao_focar(false);
    // ao_focar(false) may have moved the focus elsewhere or freed the new holder; then the new one
    // is not told. Null just takes the focus away.
    if (foco_ && foco_ == quem) foco_->ao_focar(true);
}

void Palco::enviar(Evento e) { listas_->enviados.push_back(std::move(e)); }

bool Palco::tecla(Tecla t) const {
    return static_cast<size_t>(t) < listas_->teclas.size() && listas_->teclas[static_cast<size_t>(t)];
}
bool Palco::botao(Mouse b) const { return listas_->botoes[static_cast<size_t>(b)]; }
