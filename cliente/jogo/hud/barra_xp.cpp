#include "cliente/jogo/hud/barra_xp.h"

#include "cliente/base/tela.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/numeros.h"
#include "comum/personagem.h"
#include "comum/regras/combate/regras_combate.h"

double BarraXp::altura() { return em_toque() ? 22 : 14; }

BarraXp::BarraXp() : BarraV3(TonsDeBarra::XP) { maior_letra = altura(); }

void BarraXp::mostrar_de(const Valor& ch) {
    const double nivel = Personagem::nivel(ch), xp = JS::ou(ch["xp"], 0);
    const double falta = nivel >= RegrasCombate::nivel_max() ? 0 : RegrasCombate::xp_nivel(nivel);
    if (falta <= 0) return definir(1, 1, "Nível máximo");
    definir(xp / falta, 1, frase("XP %s / %s  (%s%%)", fmt(xp), fmt(falta), fmt1(xp / falta * 100)));
}
