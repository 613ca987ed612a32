/*
 * Attaches a virtual joystick to SDL and writes button and axis states into it, so that input
 * arrives by the same road as from a real gamepad. The constructor must succeed before anything
 * can be sent, and the destructor closes the handle before detaching the device.
 */
#include "motor/palco/pad_virtual.h"

#include <cmath>
#include <stdexcept>
#include <string>

#include "motor/palco/palco_interno.h"

struct PadVirtual::Aparelho {
    int lugar;
    SDL_Joystick* alavanca;
};

PadVirtual::PadVirtual() {
    SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");  // a window that nobody sees has no focus
    const int lugar = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                                SDL_CONTROLLER_BUTTON_MAX, 0);
    // A negative index means that attaching failed; both failures end in the exception below, with
    // SDL's own message.
    SDL_Joystick* alavanca = lugar < 0 ? nullptr : SDL_JoystickOpen(lugar);
    if (!alavanca) throw std::runtime_error(std::string("no virtual gamepad: ") + SDL_GetError());
    aparelho_ = std::make_unique<Aparelho>(Aparelho{lugar, alavanca});
    // A trigger at rest lies at the end of its way.
    for (const int gatilho : {SDL_CONTROLLER_AXIS_TRIGGERLEFT, SDL_CONTROLLER_AXIS_TRIGGERRIGHT})
        SDL_JoystickSetVirtualAxis(alavanca, gatilho, SDL_JOYSTICK_AXIS_MIN);
}

PadVirtual::~PadVirtual() {
    if (!SDL_WasInit(SDL_INIT_JOYSTICK)) return;  // it went with the window
    SDL_JoystickClose(aparelho_->alavanca);
    SDL_JoystickDetachVirtual(aparelho_->lugar);
}

void PadVirtual::botao(int qual, bool baixo) {
    if (qual < 0 || qual >= static_cast<int>(BOTOES_DO_PAD.size())) return;
    // Entries without an SDL button are the triggers, which SDL treats as axes: pressed is one
    // end, released the other. Number 6 is the left one.
    if (const auto b = BOTOES_DO_PAD[static_cast<size_t>(qual)]; b != SDL_CONTROLLER_BUTTON_INVALID)
        SDL_JoystickSetVirtualButton(aparelho_->alavanca, b, baixo);
    else
        SDL_JoystickSetVirtualAxis(
            aparelho_->alavanca,
            qual == 6 ? SDL_CONTROLLER_AXIS_TRIGGERLEFT : SDL_CONTROLLER_AXIS_TRIGGERRIGHT,
            baixo ? SDL_JOYSTICK_AXIS_MAX : SDL_JOYSTICK_AXIS_MIN);
}

void PadVirtual::eixo(int qual, double valor) {
    // 0.5 becomes 16384 and -1 becomes -32767. Callers must stay within -1 to 1, since larger
    // results do not fit in 16 bits.
    SDL_JoystickSetVirtualAxis(aparelho_->alavanca, qual, static_cast<Sint16>(std::lround(valor * 32767)));
}
