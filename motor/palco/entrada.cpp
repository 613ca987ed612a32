// From SDL's events to the four stages through which an Evento passes.
#include <algorithm>
#include <cstdio>

#include "motor/palco/palco_interno.h"

namespace {

constexpr int MAIS_PADS = 8;

Mouse botao_de(uint8_t n) {
    return n == SDL_BUTTON_LEFT     ? Mouse::Esquerdo
           : n == SDL_BUTTON_MIDDLE ? Mouse::Meio
           : n == SDL_BUTTON_RIGHT  ? Mouse::Direito
                                    : Mouse::Nenhum;
}

// The standard layout's buttons; the two triggers are axes.
constexpr std::array BOTOES_DO_PAD{SDL_CONTROLLER_BUTTON_A,
                                   SDL_CONTROLLER_BUTTON_B,
                                   SDL_CONTROLLER_BUTTON_X,
                                   SDL_CONTROLLER_BUTTON_Y,
                                   SDL_CONTROLLER_BUTTON_LEFTSHOULDER,
                                   SDL_CONTROLLER_BUTTON_RIGHTSHOULDER,
                                   SDL_CONTROLLER_BUTTON_INVALID,
                                   SDL_CONTROLLER_BUTTON_INVALID,
                                   SDL_CONTROLLER_BUTTON_BACK,
                                   SDL_CONTROLLER_BUTTON_START,
                                   SDL_CONTROLLER_BUTTON_LEFTSTICK,
                                   SDL_CONTROLLER_BUTTON_RIGHTSTICK,
                                   SDL_CONTROLLER_BUTTON_DPAD_UP,
                                   SDL_CONTROLLER_BUTTON_DPAD_DOWN,
                                   SDL_CONTROLLER_BUTTON_DPAD_LEFT,
                                   SDL_CONTROLLER_BUTTON_DPAD_RIGHT,
                                   SDL_CONTROLLER_BUTTON_GUIDE};

// A touchpad reports fingers too, but they only make its gestures.
bool na_tela(SDL_TouchID aparelho) { return SDL_GetTouchDeviceType(aparelho) == SDL_TOUCH_DEVICE_DIRECT; }

bool eh_do_ponteiro(const Evento& e) {
    using T = Evento::Tipo;
    return e.tipo == T::Botao || e.tipo == T::Movimento || e.tipo == T::Roda || e.tipo == T::Toque ||
           e.tipo == T::Arrasto || e.tipo == T::Pinca;
}

}  // namespace

void Palco::ler_entrada() {
    std::vector<Evento> eventos = std::exchange(listas_->enviados, {});
    if (janela_->janela) {
        const double k = janela_->pixels_por_ponto_da_janela() / escala_;
        // As they were when it happened: a quick hand has let go by now.
        const auto modificar = [&teclas = janela_->modificadores](Evento& e) {
            e.shift = teclas & KMOD_SHIFT, e.ctrl = teclas & (KMOD_CTRL | KMOD_GUI),
            e.alt = teclas & KMOD_ALT;
        };
        Vec2 mouse = ponteiro_;
        SDL_Event s;
        while (SDL_PollEvent(&s)) {
            Evento e{};
            switch (s.type) {
                case SDL_QUIT:
                    e.tipo = Evento::Tipo::Voltar;
                    fechando_ = true;
                    break;
                case SDL_KEYDOWN:
                case SDL_KEYUP:
                    e = Evento::da_tecla(static_cast<Tecla>(s.key.keysym.scancode), s.type == SDL_KEYDOWN);
                    if (s.key.keysym.scancode == SDL_SCANCODE_AC_BACK) e.tipo = Evento::Tipo::Voltar;
                    e.repetida = s.key.repeat != 0;
                    e.simbolo = s.key.keysym.sym < 0x110000 ? static_cast<char32_t>(s.key.keysym.sym) : 0;
                    janela_->modificadores = s.key.keysym.mod;
                    modificar(e);
                    break;
                case SDL_TEXTINPUT:
                    e = Evento::do_texto(s.text.text);
                    break;
                case SDL_MOUSEBUTTONDOWN:
                case SDL_MOUSEBUTTONUP:
                    e = Evento::do_botao(Vec2(s.button.x, s.button.y) * k, s.type == SDL_MOUSEBUTTONDOWN,
                                         botao_de(s.button.button));
                    e.cliques = s.button.clicks;
                    mouse = e.pos;
                    modificar(e);
                    break;
                case SDL_MOUSEMOTION: {
                    e = Evento::do_movimento(Vec2(s.motion.x, s.motion.y) * k,
                                             Vec2(s.motion.xrel, s.motion.yrel) * k);
                    mouse = e.pos;
                    // A quick mouse reports many times a frame; only the way altogether matters.
                    if (!eventos.empty() && eventos.back().tipo == Evento::Tipo::Movimento) {
                        e.movimento += eventos.back().movimento;
                        eventos.pop_back();
                    }
                    break;
                }
                case SDL_MOUSEWHEEL: {
                    const double sinal = s.wheel.direction == SDL_MOUSEWHEEL_FLIPPED ? -1 : 1;
                    e = Evento::da_roda(mouse, s.wheel.preciseY * sinal);
                    e.roda.x = s.wheel.preciseX * sinal;
                    modificar(e);
                    break;
                }
                case SDL_FINGERDOWN:
                case SDL_FINGERUP:
                case SDL_FINGERMOTION: {
                    if (!na_tela(s.tfinger.touchId)) continue;
                    auto& dedos = janela_->dedos;
                    if (!dedos.contains(s.tfinger.fingerId)) {
                        int livre = 0;
                        while (std::ranges::any_of(dedos, [&](const auto& d) { return d.second == livre; }))
                            ++livre;
                        dedos[s.tfinger.fingerId] = livre;
                    }
                    const int dedo = dedos[s.tfinger.fingerId];
                    const Vec2 pos = Vec2(s.tfinger.x, s.tfinger.y) * tamanho();
                    e = s.type == SDL_FINGERMOTION
                            ? Evento::do_arrasto(dedo, pos, Vec2(s.tfinger.dx, s.tfinger.dy) * tamanho())
                            : Evento::do_toque(dedo, pos, s.type == SDL_FINGERDOWN);
                    if (s.type == SDL_FINGERUP) dedos.erase(s.tfinger.fingerId);
                    break;
                }
                case SDL_MULTIGESTURE:
                    if (na_tela(s.mgesture.touchId) || std::abs(s.mgesture.dDist) < 1e-4) continue;
                    e.tipo = Evento::Tipo::Pinca;
                    e.pos = Vec2(s.mgesture.x, s.mgesture.y) * tamanho();
                    e.fator = 1 + s.mgesture.dDist * 2;
                    break;
                case SDL_CONTROLLERDEVICEADDED: {
                    SDL_GameController* c = SDL_GameControllerOpen(s.cdevice.which);
                    if (!c) continue;
                    const int numero = SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(c));
                    janela_->controles[numero] = c;
                    e.tipo = Evento::Tipo::PadLigado, e.baixo = true, e.pad = numero;
                    if (const char* nome = SDL_GameControllerName(c)) e.texto = nome;
                    break;
                }
                case SDL_CONTROLLERDEVICEREMOVED: {
                    const auto achado = janela_->controles.find(s.cdevice.which);
                    if (achado == janela_->controles.end()) continue;
                    SDL_GameControllerClose(achado->second);
                    janela_->controles.erase(achado);
                    e.tipo = Evento::Tipo::PadLigado, e.pad = s.cdevice.which;
                    break;
                }
                case SDL_CONTROLLERBUTTONDOWN:
                case SDL_CONTROLLERBUTTONUP: {
                    const auto b = std::ranges::find(BOTOES_DO_PAD,
                                                     static_cast<SDL_GameControllerButton>(s.cbutton.button));
                    if (b == BOTOES_DO_PAD.end()) continue;
                    e.tipo = Evento::Tipo::PadBotao, e.pad = s.cbutton.which;
                    e.indice = static_cast<int>(b - BOTOES_DO_PAD.begin());
                    e.baixo = s.type == SDL_CONTROLLERBUTTONDOWN;
                    break;
                }
                case SDL_WINDOWEVENT:
                    if (s.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
                        medir_janela();
                        continue;
                    }
                    if (s.window.event != SDL_WINDOWEVENT_FOCUS_GAINED &&
                        s.window.event != SDL_WINDOWEVENT_FOCUS_LOST)
                        continue;
                    e.tipo = Evento::Tipo::Foco;
                    e.baixo = s.window.event == SDL_WINDOWEVENT_FOCUS_GAINED;
                    // Keys that lift elsewhere are never reported.
                    if (!e.baixo) listas_->teclas = {}, listas_->botoes = {};
                    break;
                default:
                    continue;
            }
            eventos.push_back(std::move(e));
        }
    }
    ler_pads();
    for (Evento& e : eventos) {
        auto pinca = pinca_de(e);
        despachar(e);
        if (pinca && !e.consumido()) despachar(*pinca);
        // The first finger once more as mouse, whatever became of the touch itself.
        if (!toque_vira_mouse || e.dedo != 0) continue;
        Evento m = e.tipo == Evento::Tipo::Toque ? Evento::do_botao(e.pos, e.baixo)
                                                 : Evento::do_movimento(e.pos, e.movimento);
        m.vem_do_dedo = true;
        if (e.tipo == Evento::Tipo::Toque && e.baixo) {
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
    const Vec2 antes = std::exchange(este->second, e.pos);
    if (toques.size() != 2) return {};
    const Vec2 outro = (este == toques.begin() ? std::next(este) : toques.begin())->second;
    const double de = antes.distancia(outro), ate = e.pos.distancia(outro);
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
        for (size_t i = 0; i < BOTOES_DO_PAD.size(); ++i)
            p.botoes[i] = BOTOES_DO_PAD[i] != SDL_CONTROLLER_BUTTON_INVALID &&
                          SDL_GameControllerGetButton(c, BOTOES_DO_PAD[i]);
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
        if (fim) seguro_ = nullptr;
        if (e.tipo == Evento::Tipo::Toque && !e.baixo) listas_->dedos.erase(e.dedo);
    } else if (Visual* f = foco_.get();
               f && !e.consumido() && (e.tipo == Evento::Tipo::Tecla || e.tipo == Evento::Tipo::Texto)) {
        f->ao_tecla(e);
    }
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
            sob_ = alvo;
            if (antes) antes->ao_sair_ponteiro();
            if (sob_) sob_->ao_entrar_ponteiro();
            alvo = sob_.get();
        }
    }
    Ref<Visual>& seguro = do_dedo ? listas_->dedos[e.dedo] : seguro_;
    if (e.tipo == T::Roda || e.tipo == T::Pinca) {
    } else if (seguro) {
        alvo = seguro.get();
    } else if (e.baixo && (e.tipo == T::Botao || e.tipo == T::Toque)) {
        seguro = alvo;
    }
    // Upwards from what was touched. Any of them may free itself, its window or its parent.
    std::vector<Ref<Visual>> caminho;
    for (Visual* v = alvo; v; v = v->pai_visual())
        if (v->ponteiro != Visual::Ponteiro::Ignora) caminho.emplace_back(v);
    for (const auto& ref : caminho) {
        Visual* v = ref.get();
        if (!v) continue;
        const bool para = v->ponteiro == Visual::Ponteiro::Para;
        e.local = v->para_local(v->camada_atual() == 0 ? para_mundo(e.pos) : e.pos);
        v->ao_ponteiro(e);
        if (para) e.consumir();
        if (e.consumido()) return;
    }
}

Visual* Palco::sob(Vec2 ponto) const {
    if (listas_->itens_velhos) listas_->montar(*raiz_);
    const Vec2 no_mundo = para_mundo(ponto);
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
        const Ret onde = t.caixa(caixa.intersecao(i.recorte)).intersecao(tela);
        if (!onde.vazio()) todos.push_back({i.visual, onde});
    }
    return todos;
}

void Palco::soltar_ponteiro() {
    const Ref<Visual> antes = std::exchange(seguro_, nullptr);
    if (antes) antes->ao_sair_ponteiro();
    if (antes == sob_) sob_ = nullptr;
}

void Palco::focar(Visual* quem) {
    if (foco_ == quem) return;
    const Ref<Visual> antes = std::exchange(foco_, quem);
    if (antes) antes->ao_focar(false);
    if (foco_ && foco_ == quem) foco_->ao_focar(true);
}

void Palco::enviar(Evento e) { listas_->enviados.push_back(std::move(e)); }

bool Palco::tecla(Tecla t) const {
    return static_cast<size_t>(t) < listas_->teclas.size() && listas_->teclas[static_cast<size_t>(t)];
}
bool Palco::botao(Mouse b) const { return listas_->botoes[static_cast<size_t>(b)]; }
