// Still to be built; until then it changes nothing and forbids nothing.
//
// HabilidadesCliente turns a press on the bar into a cast. Here is what the fight calls of it.
#pragma once

#include "cliente/jogo/classes/uso.h"
#include "cliente/jogo/combate/golpe.h"

class Jogo;

class HabilidadesCliente : public No {
  public:
    explicit HabilidadesCliente(Jogo& jogo) : jogo_(jogo) {}

    // The hero's skill of that profile, with his talents; false when he lacks it.
    Uso de(std::string_view /*perfil*/, std::string_view /*bloco*/ = {}) const { return {}; }
    double alcance(const Valor& /*sk*/) const { return {}; }  // px

    void usar(int /*i*/) {}            // the skill of that place
    bool largar_mira() { return {}; }  // false: he was not aiming

    // --- cooldowns ---
    double falta(const Valor& /*sk*/) const { return {}; }   // ms
    void por_recarga(const Valor& /*sk*/, double /*ms*/) {}  // the bar shows it; 0: ready
    // Sooner by that much, when it is cooling down. The server must allow it: licencas.h.
    void adiantar(const Valor& sk, double ms) {
        if (const double f = falta(sk); f > 0) por_recarga(sk, std::max(0.0, f - ms));
    }

    // --- controls on monsters: each within 15 s works half as long as the one before, then none for 15 s ---
    void controle(const Alvo& /*m*/, double /*lento_ms*/, double /*para_ms*/) {}
    // Did it take hold? The stars above it are the same for all.
    bool atordoar(const Alvo& /*m*/, double /*ms*/, double /*lento_depois_ms*/ = 0, bool /*gelo*/ = false) {
        return {};
    }

    // 1 to 1.58: what the level makes of skill damage
    static double stage_mult(double /*nivel*/) { return 1; }
    void mensagem(std::string_view /*texto*/, bool /*negada*/ = false) {}

  private:
    Jogo& jogo_;
};
