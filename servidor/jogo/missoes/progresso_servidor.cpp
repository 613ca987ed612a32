#include "servidor/jogo/missoes/progresso_servidor.h"

#include "comum/js.h"
#include "comum/regras/combate/regras_combate.h"

int ProgressoServidor::dar_xp(const Valor& ch, double n, bool com_bonus) {
    const double bonus = com_bonus ? RegrasCombate::bonus_perg(ch, "xp") : 0;
    return RegrasCombate::somar_xp(ch, JS::round(n * (1 + bonus)));
}
