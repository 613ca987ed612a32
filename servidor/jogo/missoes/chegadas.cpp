/*
 * Compares each reported position with the places that "chegar" objectives name, and passes a hit
 * on to `contar`. The places come from the quest table, sorted by x, so that a report far from all
 * of them costs little more than a binary search. Limits per connection, kept in Estado, apply
 * only after a hit.
 */
#include "servidor/jogo/missoes/chegadas.h"

#include <algorithm>

#include "comum/dados.h"
#include "comum/derivado.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/missoes/regras_missoes.h"
#include "motor/tempo/laco.h"
#include "servidor/mundo/presenca.h"

namespace {

constexpr int64_t ENTRE_OLHADAS_MS = 1000;

// A place that a quest sends people to.
struct Destino {
    double x = 0, y = 0, raio = 0;  // tiles
    std::string missao, alvo;

    bool tem(const Posicao& pos) const {
        const double dx = pos.x / TILE - x, dy = pos.y / TILE - y;
        return dx * dx + dy * dy <= raio * raio;
    }
};

struct Destinos {
    std::vector<Destino> todos;  // from west to east
    double raio = 0;             // the greatest
};

Destinos ler_destinos() {
    Destinos r;
    for (const Valor& missao : dados().obter("quests")["quests"].elementos())
        for (const Valor& etapa : missao["etapas"].elementos())
            for (const Valor& o : etapa["objetivos"].elementos())
                if (o["t"].vista() == "chegar" && o["ponto"].eh_lista())
                    r.todos.push_back({o["ponto"][0].real(), o["ponto"][1].real(), RegrasMissoes::raio(o),
                                       JS::texto(missao["id"]), JS::texto(o["alvo"])});
    // chegou_ponto's binary search depends on this order, and on the greatest radius to know how
    // far to look on either side.
    std::ranges::stable_sort(r.todos, {}, &Destino::x);
    for (const Destino& d : r.todos) r.raio = std::max(r.raio, d.raio);
    return r;
}

}  // namespace

// Thousands report ten times a second, and hardly anybody stands at such a place: that is asked first.
void Chegadas::chegou_ponto(const Conexao::Ref& cx) {
    static thread_local Derivado<Destinos> destinos(ler_destinos);
    const auto* presenca = cx->estado_ou_nada<Presenca>();
    if (!contar || !presenca || !presenca->pos || !presenca->pos->no_mundo()) return;
    const auto& [todos, raio] = destinos();
    const double x = presenca->pos->x / TILE;
    std::vector<Destino> aqui;
    // With a greatest radius of 5 and the hero at x = 100, this visits places from 95 to 105;
    // `tem` then applies each one's own radius in both directions.
    for (auto d = std::ranges::lower_bound(todos, x - raio, {}, &Destino::x);
         d != todos.end() && d->x <= x + raio; ++d)
        if (d->tem(*presenca->pos)) aqui.push_back(*d);
    if (aqui.empty()) return;

    auto& estado = cx->estado<Estado>();
    const Monotonico agora = laco().agora();
    // Asked only after a hit, so reports from elsewhere do not use up the turn.
    if (agora - estado.vez < ENTRE_OLHADAS_MS) return;
    estado.vez = agora;
    const Valor aceitas = cx->ch["missoesSrv"]["aceitas"];
    for (const Destino& d : aqui) {
        const Valor& aceita = aceitas[d.missao];
        // The value in `aceitas` is part of the key. Missoes::aceitar writes the time there, so a
        // quest taken again is reported again, while standing still at the place is not.
        if (JS::v(aceita) && estado.feitas.insert(d.missao + ":" + JS::texto(aceita) + ":" + d.alvo).second)
            contar(cx, dic({{"t", "chegar"}, {"alvo", d.alvo}}), "chegar");
    }
}
