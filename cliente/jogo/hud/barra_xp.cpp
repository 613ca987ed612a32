/*
 * Turns a character's level and xp into the bar's fill and label: full at the highest level, full
 * with a quest's name while that quest holds him, else the share gained.
 */
#include "cliente/jogo/hud/barra_xp.h"

#include "cliente/base/tela.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/numeros.h"
#include "comum/personagem.h"
#include "comum/regras/combate/regras_combate.h"

namespace {

// The quest by which he learns on; null when nothing holds him.
Valor que_destrava(const Valor& ch) {
    const Valor quests = dados().obter("quests")["quests"];
    Valor nome;
    for (const Valor& q : quests.elementos()) {
        if (!JS::v(q["destrava"])) continue;
        // One paid quest of this kind ends the hold, even if others are unpaid.
        if (JS::v(ch["missoesSrv"]["pagas"][q["id"].vista()])) return {};
        nome = q["nome"];
    }
    return nome;
}

}  // namespace

double BarraXp::altura() { return em_toque() ? 22 : 14; }

BarraXp::BarraXp() : BarraV3(TonsDeBarra::XP) { maior_letra = altura(); }

void BarraXp::mostrar_de(const Valor& ch) {
    const double nivel = Personagem::nivel(ch), xp = JS::ou(ch["xp"], 0);
    const double falta = nivel >= RegrasCombate::nivel_max() ? 0 : RegrasCombate::xp_nivel(nivel);
    // Leaving here also keeps the division below from a zero.
    if (falta <= 0) return definir(1, 1, "Nível máximo");
    // If 500 are needed, 499 already fills the bar; with no quest to name, it shows 499/500.
    if (nivel == ch["nivelTrava"].real() && xp >= falta - 1)
        if (const Valor missao = que_destrava(ch); !missao.nulo())
            return definir(1, 1, frase("Nível %s: falta a missão “%s”", nivel, missao));
    definir(xp / falta, 1, frase("XP %s / %s  (%s%%)", fmt(xp), fmt(falta), fmt1(xp / falta * 100)));
}
