// What a node, or a carcass, still holds, and when it grows back.
#include <algorithm>

#include "comum/acaso.h"
#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/regras/coleta/regras_coleta.h"

RegrasColeta::Limite RegrasColeta::cargas_de(double nivel_recurso) {
    return cargas_de(dados().obter("resources")["cargas"]["niveis"], nivel_recurso);
}

RegrasColeta::Limite RegrasColeta::cargas_de(const Valor& niveis, double nivel) {
    if (niveis.vazio()) return {};
    // The last row not above the level wins, so rows must rise: with 1, 10 and 20, level 15 gets
    // row 10. A level below them all gets the first row.
    Valor vale = niveis[0];
    for (const Valor& n : niveis.elementos())
        if (n["nivel"].real() <= nivel) vale = n;
    return {vale["max"].real(), vale["min"].real(), vale["maxMin"].real()};
}

double RegrasColeta::carga_ms(const Limite& l, Acaso& acaso) {
    return JS::round((l.min + (l.max_min - l.min) * acaso()) * MINUTO_MS);
}

RegrasColeta::Carga RegrasColeta::cargas_agora(std::optional<Carga> carga, const Limite& l, double agora,
                                               Acaso& acaso) {
    if (!carga) return {l.max, {}};
    Carga c = *carga;
    // Catches up on several charges, counting from each due time rather than from now. With 1 of
    // 3, due at 1000 and a next wait of 500, time 1600 finds it full.
    while (c.n < l.max && c.prox && *c.prox <= agora) {
        ++c.n;
        if (c.n < l.max) *c.prox += carga_ms(l, acaso);
    }
    if (c.n >= l.max) return {l.max, {}};
    return c;
}

void RegrasColeta::gastar_carga(Carga& c, const Limite& l, double agora, Acaso& acaso) {
    // The clock starts when a full node loses its first charge; later blows leave it running.
    // Hence the test before the count drops.
    if (c.n >= l.max) c.prox = agora + carga_ms(l, acaso);
    --c.n;
}

double RegrasColeta::tempo_tudo_ms(double cargas, double golpe_ms, double parte) {
    // Three charges at 1000 ms with a quarter of the current blow done take 2000 + 750 = 2750 ms.
    return std::max(0.0,
                    (std::max(1.0, cargas) - 1) * golpe_ms + (1 - std::clamp(parte, 0.0, 1.0)) * golpe_ms);
}
