/*
 * Answers where farms and boats can be built and what the current phase of a work takes. Farms are
 * reckoned in tiles and boats in pixels, so `barco` decides how a work's place is read and in
 * which table its phases lie. The tests of farm land share `cerca`, so a plot is counted and
 * judged with its fence around it. For training grounds, `aberta` looks at how far the player is
 * in their quest chains, `recebe` only at what those quests ask for.
 */
#include "comum/regras/obras/regras_obras.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/derivado.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/barcos/regras_barcos.h"
#include "comum/regras/missoes/regras_missoes.h"

Vec2 RegrasObras::centro(const Valor& obra) {
    return barco(obra) ? ponto_de(obra) : ret_de(obra).meio() * TILE;
}

Valor RegrasObras::material(const Valor& obra) {
    const Valor todas = dados().obter("game")["construcao"],
                fases = barco(obra) ? todas["barcos"][obra["tipo"].vista()]["fases"]
                                    : todas["fazendas"][obra["plot"].vista()]["fases"];
    // Phases count from 1 and the list from 0. A work without a phase is taken to be in the first;
    // one outside 1 to FASES gets null.
    const auto fase = static_cast<int>(JS::ou(obra["fase"], 1));
    const Valor m = fase >= 1 && fase <= FASES ? Valor(fases[fase - 1]) : Valor();
    return m.eh_dic() ? m : Valor();
}

// A 0 in the table counts as not set and gives 30; a negative number passes through, as it has a
// meaning of its own.
double RegrasObras::minutos_do_barco() {
    return JS::ou(dados().obter("game")["construcao"]["barcoExpiraMin"], 30.0);
}

double RegrasObras::dias_da_fazenda() { return JS::ou(dados().obter("game")["construcao"]["paradaDias"], 14.0); }

// The width of the fence's ring in tiles, added on each side of a plot. It is 1 unless the table
// switches it off.
int RegrasObras::cerca() { return dados().obter("farm")["cercaAuto"]["ligado"].logico(true) ? 1 : 0; }

// Where areas overlap, the first in the list is the answer.
Valor RegrasObras::area_em(int i, int j) {
    const Valor todas = Lugares::areas();
    for (const Valor& a : todas.elementos())
        if (ret_de(a).contem(Vec2(i, j))) return a;
    return {};
}

const std::vector<Ret>& RegrasObras::clareiras() {
    // Each thread has its own list, and the reference handed out points into the list of the
    // calling thread.
    static thread_local Derivado<std::vector<Ret>> todas([] {
        std::vector<Ret> r;
        const Valor areas = Lugares::areas();
        for (const Valor& a : areas.elementos())
            if (a["desenhada"].logico()) r.push_back(ret_de(a));
        return r;
    });
    return todas();
}

// Without chains the ground is open to all. Otherwise one chain must be under way: its last quest
// not done, and its first done or any of its quests accepted. In a chain A, B, C, having done A
// keeps the ground open even before B is accepted, and doing C ends it.
bool RegrasObras::aberta(const Valor& area, const Missao& aceita, const Missao& feita) {
    const Valor cadeias = area["treino"]["cadeias"];
    return cadeias.vazio() || std::ranges::any_of(cadeias.elementos(), [&](const Valor& cadeia) {
               const auto missoes = cadeia.elementos();
               // The test for an empty chain must come first, since `back` and `front` need an
               // element.
               if (missoes.empty() || feita(missoes.back().texto())) return false;
               return feita(missoes.front().texto()) ||
                      std::ranges::any_of(missoes, [&](const Valor& q) { return aceita(q.texto()); });
           });
}

// It is enough that one stage of one quest has an objective "terreno" aimed at this plot; how far
// the player has come plays no part here.
bool RegrasObras::recebe(const Valor& area, std::string_view lote) {
    const Valor cadeias = area["treino"]["cadeias"];
    const auto pede = [&](const Valor& id) {
        const Valor etapas = RegrasMissoes::missao(id.vista())["etapas"];
        return std::ranges::any_of(etapas.elementos(), [&](const Valor& etapa) {
            return std::ranges::any_of(etapa["objetivos"].elementos(), [&](const Valor& o) {
                return o["t"].vista() == "terreno" && o["alvo"].vista() == lote;
            });
        });
    };
    return cadeias.vazio() || std::ranges::any_of(cadeias.elementos(), [&](const Valor& cadeia) {
               return std::ranges::any_of(cadeia.elementos(), pede);
           });
}

// Fills the area greedily from its top left corner, row by row. A side of 8 with a fence needs 10
// tiles, so an empty area of 25 by 20 holds 4. Because the order is fixed, the count is what this
// filling fits, not a proven maximum.
int RegrasObras::vagas(const Valor& area, int lado, std::vector<Ret> ocupados) {
    const Ret todo = ret_de(area);
    const int n = lado + 2 * cerca();
    int cabem = 0;
    // What lies wholly outside the area can block nothing, and dropping it shortens the test made
    // at each tile below.
    std::erase_if(ocupados, [&](const Ret& o) { return !o.cruza(todo); });
    for (double y = todo.y; y + n <= todo.baixo(); ++y)
        for (double x = todo.x; x + n <= todo.direita(); ++x) {
            const Ret aqui(x, y, n, n);
            if (std::ranges::any_of(ocupados, [&](const Ret& o) { return o.cruza(aqui); })) continue;
            // A plot just counted becomes an obstacle for the next ones; that is why `ocupados` is
            // taken by value.
            ocupados.push_back(aqui), ++cabem;
        }
    return cabem;
}

std::string RegrasObras::nao_serve(Mapa& mapa, const Valor& area, int i, int j) {
    if (!ret_de(area).contem(Vec2(i, j))) return "Sai da área de fazendas";
    // The point asked for lies one pixel inside the tile's corner, not on the border it shares
    // with its neighbours.
    if (mapa.agua(i * TILE + 1, j * TILE + 1)) return "Em cima da água: só em terra";
    return {};
}

std::string RegrasObras::nao_serve(Mapa& mapa, const Valor& area, int x, int y, int lado) {
    const int volta = cerca();
    // The ring of the fence is walked too: a side of 8 with a fence runs from x - 1 to x + 8. The
    // first tile that fails gives the reason for the whole plot.
    for (int j = y - volta; j < y + lado + volta; ++j)
        for (int i = x - volta; i < x + lado + volta; ++i)
            if (std::string nao = nao_serve(mapa, area, i, j); !nao.empty()) return nao;
    return {};
}

std::vector<RegrasObras::Tile> RegrasObras::casco(Mapa& mapa, std::string_view tipo, double x, double y) {
    const auto [w, h] = RegrasBarcos::casco(tipo);
    // A bare cast would round towards zero and put a pixel of -5 into tile 0 instead of -1.
    const auto tile = [](double px) { return static_cast<int>(std::floor(px / TILE)); };
    std::vector<Tile> r;
    // The hull's measures are reaches to each side of the point. Tiles that it only touches are
    // listed as well, and blocked ones stay in the list with `livre` false.
    for (int j = tile(y - h); j <= tile(y + h); ++j)
        for (int i = tile(x - w); i <= tile(x + w); ++i)
            r.push_back({i, j, mapa.agua_vazia((i + 0.5) * TILE, (j + 0.5) * TILE)});
    return r;
}
