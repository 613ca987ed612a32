// From the system's events to the game's.
#include <algorithm>
#include <cmath>

#include "motor/palco/palco_interno.h"

namespace {

Mouse botao_de(uint8_t n) {
    return n == SDL_BUTTON_LEFT     ? Mouse::Esquerdo
           : n == SDL_BUTTON_MIDDLE ? Mouse::Meio
           : n == SDL_BUTTON_RIGHT  ? Mouse::Direito
                                    : Mouse::Nenhum;
}

// A touchpad reports fingers too, but they only make its gestures.
bool na_tela(SDL_TouchID aparelho) { return SDL_GetTouchDeviceType(aparelho) == SDL_TOUCH_DEVICE_DIRECT; }

}  // namespace

// Mouse positions come in window units and are multiplied by `k`; those of fingers and pinches run
// from 0 to 1 and are multiplied by `tela`. Nothing is returned for events the game does not use.
std::optional<Evento> Palco::Janela::traduzir(const SDL_Event& s, double k, Vec2 tela) {
    // As they were when it happened: a quick hand has let go by now.
    const auto modificado = [this](Evento e) {
        // `modificadores` is what the last key event said. The Command or Windows key counts as
        // Ctrl.
        e.shift = modificadores & KMOD_SHIFT, e.ctrl = modificadores & (KMOD_CTRL | KMOD_GUI),
        e.alt = modificadores & KMOD_ALT;
        return e;
    };
    Evento e{};
    switch (s.type) {
        case SDL_QUIT:
            // Closing the window arrives as the same event as the back key of a phone.
            e.tipo = Evento::Tipo::Voltar;
            return e;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            e = Evento::da_tecla(static_cast<Tecla>(s.key.keysym.scancode), s.type == SDL_KEYDOWN);
            if (s.key.keysym.scancode == SDL_SCANCODE_AC_BACK) e.tipo = Evento::Tipo::Voltar;
            e.repetida = s.key.repeat != 0;
            // Keys that write no character, such as F1, have SDL codes far above the Unicode range
            // and get 0.
            e.simbolo = s.key.keysym.sym < 0x110000 ? static_cast<char32_t>(s.key.keysym.sym) : 0;
            // Stored before `modificado` reads it, so a key event carries its own state; later
            // clicks and wheel turns use it too.
            modificadores = s.key.keysym.mod;
            return modificado(e);
        case SDL_TEXTINPUT:
            // Text comes apart from the keys, since the keyboard layout and input methods decide
            // what is written.
            return Evento::do_texto(s.text.text);
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            e = Evento::do_botao(Vec2(s.button.x, s.button.y) * k, s.type == SDL_MOUSEBUTTONDOWN,
                                 botao_de(s.button.button));
            e.cliques = s.button.clicks;
            return modificado(e);
        case SDL_MOUSEMOTION:
            return Evento::do_movimento(Vec2(s.motion.x, s.motion.y) * k,
                                        Vec2(s.motion.xrel, s.motion.yrel) * k);
        case SDL_MOUSEWHEEL: {
            // With reversed scrolling SDL hands over turned signs, and this turns them back. The
            // precise values keep the fractions that touchpads send.
            const double sinal = s.wheel.direction == SDL_MOUSEWHEEL_FLIPPED ? -1 : 1;
            e = Evento::da_roda({}, s.wheel.preciseY * sinal);
            e.roda.x = s.wheel.preciseX * sinal;
            return modificado(e);
        }
        case SDL_FINGERDOWN:
        case SDL_FINGERUP:
        case SDL_FINGERMOTION:
            return do_dedo(s.tfinger, tela);
        case SDL_MULTIGESTURE:
            // Fingers on a screen already come as touches of their own, so only touchpads pinch
            // here. Tiny changes of distance are dropped.
            if (na_tela(s.mgesture.touchId) || std::abs(s.mgesture.dDist) < 1e-4) return {};
            e.tipo = Evento::Tipo::Pinca;
            e.pos = Vec2(s.mgesture.x, s.mgesture.y) * tela;
            // A `dDist` of 0.05 enlarges by 1.1, and -0.05 shrinks to 0.9.
            e.fator = 1 + s.mgesture.dDist * 2;
            return e;
        case SDL_CONTROLLERDEVICEADDED:
        case SDL_CONTROLLERDEVICEREMOVED:
            return do_pad_ligado(s.cdevice);
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP: {
            const auto b =
                std::ranges::find(BOTOES_DO_PAD, static_cast<SDL_GameControllerButton>(s.cbutton.button));
            if (b == BOTOES_DO_PAD.end()) return {};
            e.tipo = Evento::Tipo::PadBotao, e.pad = s.cbutton.which;
            // The place in `BOTOES_DO_PAD`, not SDL's number: changing the order of that list
            // changes what the game receives.
            e.indice = static_cast<int>(b - BOTOES_DO_PAD.begin());
            e.baixo = s.type == SDL_CONTROLLERBUTTONDOWN;
            return e;
        }
        case SDL_WINDOWEVENT:
            e.tipo = Evento::Tipo::Foco;
            e.baixo = s.window.event == SDL_WINDOWEVENT_FOCUS_GAINED;
            // Of the window's events only gaining and losing the focus go on.
            if (!e.baixo && s.window.event != SDL_WINDOWEVENT_FOCUS_LOST) return {};
            return e;
        default:
            return {};
    }
}

// Gives each finger the smallest free number for as long as it touches. When 0 and 1 are down and
// 0 lifts, the next finger becomes 0 while the other stays 1.
std::optional<Evento> Palco::Janela::do_dedo(const SDL_TouchFingerEvent& s, Vec2 tela) {
    if (!na_tela(s.touchId)) return {};
    if (!dedos.contains(s.fingerId)) {
        int livre = 0;
        while (std::ranges::any_of(dedos, [&](const auto& d) { return d.second == livre; })) ++livre;
        dedos[s.fingerId] = livre;
    }
    const int dedo = dedos[s.fingerId];
    // The number was read above, so the release still carries it while it is already free for the
    // next finger.
    if (s.type == SDL_FINGERUP) dedos.erase(s.fingerId);
    const Vec2 pos = Vec2(s.x, s.y) * tela;
    return s.type == SDL_FINGERMOTION ? Evento::do_arrasto(dedo, pos, Vec2(s.dx, s.dy) * tela)
                                      : Evento::do_toque(dedo, pos, s.type == SDL_FINGERDOWN);
}

// SDL's `which` is a device index when a pad is added but an instance id when it is removed.
// `controles` is therefore keyed by the instance id, which button events carry too.
std::optional<Evento> Palco::Janela::do_pad_ligado(const SDL_ControllerDeviceEvent& s) {
    Evento e{};
    e.tipo = Evento::Tipo::PadLigado;
    if (s.type == SDL_CONTROLLERDEVICEREMOVED) {
        const auto achado = controles.find(s.which);
        // A pad that was never opened here leaves without an event.
        if (achado == controles.end()) return {};
        SDL_GameControllerClose(achado->second);
        controles.erase(achado);
        e.pad = s.which;
        return e;
    }
    SDL_GameController* c = SDL_GameControllerOpen(s.which);
    if (!c) return {};
    e.baixo = true, e.pad = SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(c));
    controles[e.pad] = c;
    if (const char* nome = SDL_GameControllerName(c)) e.texto = nome;
    return e;
}
