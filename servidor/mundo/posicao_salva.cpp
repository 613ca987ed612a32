/*
 * Picks the place to store: an event's return point, else the last open-world place, else the
 * stored value.
 */
#include "servidor/mundo/posicao_salva.h"

#include "comum/js.h"

Valor PosicaoSalva::para_gravar() const {
    const std::optional<Vec2>& onde = volta ? volta : mundo;
    if (!onde) return guardada;
    return dic({{"world", true}, {"x", JS::round(onde->x)}, {"y", JS::round(onde->y)}, {"facing", olha}});
}
