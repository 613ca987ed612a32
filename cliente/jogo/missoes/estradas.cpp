/*
 * Turns the drawn roads into a graph of points and finds the way between two places along it. The
 * constructor builds the whole graph: points that coincide become one, ends in the same town are
 * linked, and loose ends are joined to a road close by. After that rota only reads it: it takes
 * the points nearest to both places, has caminhar search the shortest way between them and cuts
 * off what would lead backwards. Wherever roads are no help it answers with the straight line.
 */
#include "cliente/jogo/missoes/estradas.h"

#include <algorithm>
#include <limits>
#include <map>
#include <queue>
#include <string>

#include "comum/dados.h"
#include "comum/derivado.h"
#include "comum/js.h"
#include "comum/ponto.h"

namespace {

constexpr double VOLTA = 3;  // so many times as long as straight on may the way along roads be
constexpr double EMENDA = 4, INFINITO = std::numeric_limits<double>::infinity();
constexpr std::string_view DA_REDE = "rede";  // that end joins another road, no town

// How far along that stretch a point lies: 0 at its beginning, 1 at its end.
double ao_longo(Vec2 x, Vec2 de, Vec2 ate) {
    // Projects the point onto the stretch without clamping: below 0 it lies before the beginning,
    // above 1 past the end. From (0,0) to (10,0) the point (5,3) gives 50 / 100 = 0.5. A stretch
    // without length gives 1, which avoids a division by zero.
    const Vec2 d = ate - de;
    return d.nulo() ? 1 : (x - de).escalar(d) / d.escalar(d);
}

Estradas ler_mundo() {
    return {dados().obter("world")["net"]["roads"],
            JS::ou(dados().obter("game")["guiaMissao"]["emendaTiles"], EMENDA)};
}

}  // namespace

const Estradas& Estradas::do_mundo() {
    static Derivado<Estradas> todas(ler_mundo);
    return todas();
}

Estradas::Estradas(const Valor& estradas, double emenda) {
    struct Ponta {
        int ponto, estrada;
    };
    std::vector<Ponta> pontas;
    std::map<std::string, std::vector<int>> cidades;
    // Index of each place by its exact coordinates: roads that share a point meet there. Points
    // that differ ever so little stay two.
    std::map<std::pair<double, double>, int> em;
    int estrada = 0;
    for (const Valor& e : estradas.elementos()) {
        const Valor& pts = e["pts"];
        if (pts.vazio()) continue;
        int antes = -1, primeiro = -1;
        for (const Valor& p : pts.elementos()) {
            const Vec2 onde = ponto_de(p);
            // The index is the one that push_back gives the point next, so both have to happen
            // together and in this order.
            const auto [achado, novo] = em.try_emplace({onde.x, onde.y}, static_cast<int>(pontos_.size()));
            if (novo) pontos_.push_back({onde, estrada});
            if (antes >= 0) ligar(antes, achado->second);
            antes = achado->second;
            if (primeiro < 0) primeiro = antes;
        }
        // After the loop `antes` is the last point, hence the end at `b`. An end without a town,
        // or marked as part of the net, still goes into `pontas` to be joined.
        for (const auto& [ponto, cidade] : {std::pair(primeiro, e["a"].texto()), {antes, e["b"].texto()}}) {
            pontas.push_back({ponto, estrada});
            if (!cidade.empty() && cidade != DA_REDE) cidades[cidade].push_back(ponto);
        }
        ++estrada;
    }
    // Links every pair of ends in a town, so one can cross it from any road to any other: three
    // ends make three links.
    for (const auto& [id, la] : cidades)
        for (size_t i = 0; i < la.size(); ++i)
            for (size_t j = i + 1; j < la.size(); ++j) ligar(la[i], la[j]);
    // Only now, when all roads are in, since an end may belong to one that was read later.
    for (const Ponta& p : pontas) emendar(p.ponto, p.estrada, emenda);
}

// Links both ways, at the straight distance. A point is not linked to itself, which emendar may
// ask for when an end already lies on an earlier road.
void Estradas::ligar(int a, int b) {
    if (a == b) return;
    Ponto &pa = pontos_[static_cast<size_t>(a)], &pb = pontos_[static_cast<size_t>(b)];
    const double tiles = pa.onde.distancia(pb.onde);
    pa.vizinhos.push_back({b, tiles}), pb.vizinhos.push_back({a, tiles});
}

// Roads are drawn by hand: an end often stops just short of the road that it meets.
void Estradas::emendar(int ponta, int estrada, double emenda) {
    const Vec2 onde = pontos_[static_cast<size_t>(ponta)].onde;
    int melhor = -1;
    for (int i = 0; i < static_cast<int>(pontos_.size()); ++i) {
        const Ponto& p = pontos_[static_cast<size_t>(i)];
        if (p.estrada == estrada) continue;
        // `emenda` shrinks to the best distance so far: with 4 allowed, a point at 3.5 gives way
        // to one at 2, and one at exactly 4 is not joined.
        if (const double d = p.onde.distancia(onde); d < emenda) emenda = d, melhor = i;
    }
    if (melhor >= 0) ligar(ponta, melhor);
}

int Estradas::mais_perto(Vec2 tile) const {
    const auto p =
        std::ranges::min_element(pontos_, {}, [&](const Ponto& x) { return x.onde.distancia(tile); });
    return p == pontos_.end() ? -1 : static_cast<int>(p - pontos_.begin());
}

// Dijkstra's search. `antes` leads from each point reached back to `de`, where it is -1.
Estradas::Caminhos Estradas::caminhar(int de, int ate) const {
    Caminhos c{std::vector(pontos_.size(), INFINITO), std::vector(pontos_.size(), -1)};
    std::priority_queue<std::pair<double, int>, std::vector<std::pair<double, int>>, std::greater<>> fila;
    c.tiles[static_cast<size_t>(de)] = 0;
    fila.emplace(0, de);
    while (!fila.empty()) {
        const auto [tiles, i] = fila.top();
        fila.pop();
        // The queue cannot change an entry, so a shorter way is added as a second one and the
        // outdated one is dropped here.
        if (tiles > c.tiles[static_cast<size_t>(i)]) continue;
        // A point's distance is final only when it leaves the queue. If `ate` cannot be reached
        // the search runs out, and all that can be reached is final; rota relies on that.
        if (i == ate) break;
        for (const Ponto::Vizinho& v : pontos_[static_cast<size_t>(i)].vizinhos) {
            double& dele = c.tiles[static_cast<size_t>(v.ponto)];
            if (tiles + v.tiles >= dele) continue;
            dele = tiles + v.tiles;
            c.antes[static_cast<size_t>(v.ponto)] = i;
            fila.emplace(dele, v.ponto);
        }
    }
    return c;
}

std::vector<Vec2> Estradas::rota(Vec2 de, Vec2 ate, double direto) const {
    const std::vector<Vec2> reta = {de, ate};
    const double tiles = de.distancia(ate);
    // Without points mais_perto would give -1, which must not be used as an index.
    if (tiles < direto || pontos_.empty()) return reta;
    const int a = mais_perto(de);
    int b = mais_perto(ate);
    const auto ponto = [this](int i) { return pontos_[static_cast<size_t>(i)].onde; };
    // Reaching the road and leaving it must together be shorter than going straight: 30 + 40 helps
    // for 100 tiles. It reads `b` by reference, so the second call below judges the new exit.
    const auto ajuda = [&] { return ponto(a).distancia(de) + ponto(b).distancia(ate) < tiles; };
    if (!ajuda()) return reta;

    const Caminhos c = caminhar(a, b);
    if (c.tiles[static_cast<size_t>(b)] == INFINITO) {
        // No road leads there: as near as they go.
        b = a;
        for (int i = 0; i < static_cast<int>(pontos_.size()); ++i)
            if (c.tiles[static_cast<size_t>(i)] < INFINITO &&
                ponto(i).distancia(ate) < ponto(b).distancia(ate))
                b = i;
        if (!ajuda()) return reta;
    }
    // Counts only the stretch on the roads: for places 100 tiles apart it may be up to 300.
    if (c.tiles[static_cast<size_t>(b)] > VOLTA * tiles) return reta;
    std::vector<Vec2> r;
    for (int i = b; i >= 0; i = c.antes[static_cast<size_t>(i)]) r.push_back(ponto(i));
    std::ranges::reverse(r);
    // Nobody walks back to where a road begins, nor past his goal.
    while (r.size() > 1 && ao_longo(de, r[0], r[1]) > 0) r.erase(r.begin());
    while (r.size() > 1 && ao_longo(ate, r[r.size() - 2], r.back()) < 1) r.pop_back();
    // At least one road point remains, so such a way has three points or more; GuiaMissao takes a
    // way of two as the straight line.
    r.insert(r.begin(), de), r.push_back(ate);
    return r;
}
