/*
 * Shows one picture at a time that follows a given point, until another part or none is asked for.
 */
#include "cliente/jogo/classes/aura.h"

#include <utility>

#include "cliente/jogo/jogo.h"

void Aura::mostrar(Jogo& jogo, std::string parte, PontoDeFx onde) {
    if (parte == parte_) return;
    parte_ = std::move(parte);
    // Dropping the old flag expires its weak_ptr, which ends the old picture.
    acesa_ = parte_.empty() ? nullptr : std::make_shared<bool>(true);
    if (!acesa_) return;
    Fx::tocar(jogo, Fx::parte("FX_CUSTOM_", parte_), onde().value_or(Vec2()),
              {.ms = 80,
               .enquanto = [w = std::weak_ptr(acesa_)] { return !w.expired(); },
               .segue = onde,
               .camada = CamadaDeFx::ATRAS,
               .cada = [onde](Visual& v, double) { v.visivel = onde().has_value(); }});
}
