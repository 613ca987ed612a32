/*
 * Reckons from the tables, with fallbacks of its own, how many animals a farm feeds and how long a
 * kind of animal takes to grow and to give. A person's limit is the sum over his farms, but not
 * less than a farm without a size would have.
 */
#include "comum/regras/fazendas/regras_cercado.h"

#include <algorithm>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/regras/missoes/regras_missoes.h"

namespace {

constexpr double QUADRA = 8, ANIMAIS = 10;  // tiles; on each square of that size

}  // namespace

double RegrasCercado::limite_fazenda(const Valor& fazenda) {
    // The side is rounded to whole squares, at least one: 24 tiles make 3, so 9 squares.
    const double n = std::max(1.0, JS::round(JS::ou(fazenda["size"], QUADRA) / QUADRA));
    return JS::ou(dados().obter("farm")["cercado"]["animaisPor8x8"], ANIMAIS) * n * n;
}

double RegrasCercado::produz_ms(const Valor& tipo) { return JS::ou(tipo["minutes"], 60) * MINUTO_MS; }
double RegrasCercado::produz_ms(const Valor& tipo, const Valor& ch) {
    const Valor feito = dic({{"t", "animal"}, {"item", tipo["product"]}});
    return produz_ms(tipo) / RegrasMissoes::acelera(ch, "animal", feito);
}
double RegrasCercado::cresce_ms(const Valor& tipo) { return JS::ou(tipo["growMinutes"], 20) * MINUTO_MS; }

double RegrasCercado::limite_pessoa(const Valor& homes) {
    double todos = 0;
    for (const Valor& fazenda : homes.elementos())
        if (fazenda.eh_dic()) todos += limite_fazenda(fazenda);
    return std::max(todos, limite_fazenda({}));
}
