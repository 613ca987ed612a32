#include "servidor/mundo/posicao_salva.h"

#include "comum/js.h"

Valor PosicaoSalva::para_gravar() const {
    const std::optional<Vec2>& onde = volta ? volta : mundo;
    if (!onde) return dita;
    if (!em_evento && dita.eh_dic() && dita_em >= mundo_em) return dita;
    if (dita.tem("world") && !JS::v(dita["world"])) return dita;
    const Valor r = dita.eh_dic() ? dita.clonar() : dic({{"facing", "down"}});
    r.fundir(dic({{"world", true}, {"x", JS::round(onde->x)}, {"y", JS::round(onde->y)}}));
    return r;
}
