/*
 * Turns the clock into a cycle number, and that number into the dungeon whose turn it is. ciclo
 * divides the time by ciclo_ms, vez_de sets the result against the rotation or the table's order,
 * and aberta also asks how much of the cycle has passed. proximo runs the same turn test forward.
 * No state is kept, so equal clocks and data give equal answers.
 */
#include "comum/regras/masmorras/regras_masmorras.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/duracao.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

constexpr double ALEM_DO_MAPA_TILES = 64, ENTRE_SALAS = 8000;

Valor tabela() { return dados().obter("masmorras"); }

bool vez_de(const Valor& t, std::string_view id, int64_t ciclo) {
    const Valor &geral = t["geral"], &rotacao = geral["rotacao"], &masmorras = t["masmorras"];
    if (!rotacao.vazio()) return rotacao[ciclo % static_cast<int64_t>(rotacao.tamanho())].vista() == id;
    // With five dungeons, cycle 12 belongs to the one at place 2.
    return !geral["umaPorVez"].logico(true) ||
           ciclo % static_cast<int64_t>(masmorras.tamanho()) == RegrasMasmorras::indice(id);
}

}  // namespace

int64_t RegrasMasmorras::indice(std::string_view id) {
    int64_t i = 0;
    const Valor masmorras = tabela()["masmorras"];
    for (const auto& [k, v] : masmorras.itens()) {
        if (k == id) break;
        ++i;
    }
    return i;
}

double RegrasMasmorras::ciclo_ms() {
    const Valor g = tabela()["geral"];
    // Open 20 and closed 40 minutes make a cycle of 60.
    const double minutos = g["abertaMin"].eh_numero() ? g["abertaMin"].real() + g["fechadaMin"].real(60)
                                                      : g["trocaMin"].real(60);
    return std::max(1.0, minutos) * MINUTO_MS;
}

int64_t RegrasMasmorras::ciclo() { return static_cast<int64_t>(JS::agora() / ciclo_ms()); }

bool RegrasMasmorras::aberta(std::string_view id, double folga_ms) {
    const Valor t = tabela(), &aberta_min = t["geral"]["abertaMin"];
    if (!t["masmorras"].tem(id)) return false;
    if (aberta_min.nulo()) return true;
    // In such a cycle it is open for the first 20 minutes of its turn, or 25 with a `folga_ms` of
    // five minutes.
    return std::fmod(JS::agora(), ciclo_ms()) < aberta_min.real() * MINUTO_MS + folga_ms &&
           vez_de(t, id, ciclo());
}

int64_t RegrasMasmorras::proximo(std::string_view id) {
    const Valor t = tabela();
    const int64_t agora = ciclo(), volta = static_cast<int64_t>(
                                       std::max(t["geral"]["rotacao"].tamanho(), t["masmorras"].tamanho()));
    // One full turn is searched at most; if nothing fits, its last cycle is given.
    int64_t n = agora + 1;
    while (n < agora + volta && !vez_de(t, id, n)) ++n;
    return n;
}

std::pair<double, double> RegrasMasmorras::origem(std::string_view id) {
    // Rooms lie in a row to the right of the world, so changing the table's order moves them.
    const double depois = static_cast<double>(indice(id)) * ENTRE_SALAS;
    return {(dados().obter("world")["widthTiles"].real() + ALEM_DO_MAPA_TILES) * TILE + depois,
            ALEM_DO_MAPA_TILES * TILE};
}
