/*
 * Numbers the connected parts of the free ground, decides which of them have a way out, and fells
 * trees to join others to those. Path searches only note which trees must go; the scenery itself
 * changes in one step at the end, so the part numbers stay valid during all searches. Afterwards
 * the parts are numbered afresh, and whatever still has no way out is marked in `isolado`.
 */
#include "ferramentas/mapa/mundo/alcance.h"

#include <array>
#include <deque>
#include <map>
#include <set>

#include "ferramentas/mapa/mundo/medidas.h"

namespace {

using Tile = std::pair<int, int>;

constexpr int MENOR_CLAREIRA = 30;  // tiles; smaller gaps between trees are not worth a path
constexpr int MENOR_ILHOTA = 40;
constexpr int MAIS_ARVORES = 9;  // felled for one path, at most

// No diagonals: two free tiles that touch only at a corner are not joined. Numbering and path
// search share this list and so agree on what is connected.
constexpr std::array<Tile, 4> LADOS = {{{1, 0}, {-1, 0}, {0, 1}, {0, -1}}};

template <class F>
void cada_tile(const Partes& partes, F f) {
    for (int y = 0; y < ALTURA_MUNDO; ++y)
        for (int x = 0; x < LARGURA_MUNDO; ++x)
            if (const int n = partes.numero.em(x, y)) f(x, y, static_cast<size_t>(n));
}

// Which parts have a town in them, and which are islets.
std::vector<bool> com_saida(const Cenario& c, const Partes& partes) {
    // Entry 0 stands for closed ground and stays false, so callers may look up a tile's number
    // without testing it first.
    std::vector<bool> tem(partes.tamanho.size());
    std::vector<int> no_mar(tem.size());
    cada_tile(partes, [&](int x, int y, size_t n) { no_mar[n] += c.regiao(x, y).mar(); });
    // Only the tiles in a sea region count, not the size of the part: 40 of them make an islet, 39
    // do not.
    for (size_t n = 1; n < tem.size(); ++n) tem[n] = no_mar[n] >= MENOR_ILHOTA;
    for (const Vila& v : c.plano.vilas)
        if (const int n = partes.numero.em(v.x, v.y)) tem[static_cast<size_t>(n)] = true;
    return tem;
}

// Collects the trees to fell, then removes them. `derrubar` must come last and run once, because
// it shifts the places in `coisas` that `arvore_` and `caidas_` refer to.
class Lenhador {
  public:
    // `aberta_` is worked out from `partes_`, which therefore has to be declared before it.
    explicit Lenhador(Cenario& c)
        : c_(c), arvore_(LARGURA_MUNDO, ALTURA_MUNDO), partes_(c), aberta_(com_saida(c, partes_)) {
        for (size_t i = 0; i < c.coisas.size(); ++i) {
            const Coisa& k = c.coisas[i];
            if (k.objeto->categoria != "arvore" || !k.objeto->colide) continue;
            const auto p = Cenario::pegada(*k.objeto, k.x / PONTOS_TILE, k.y / PONTOS_TILE);
            // Stored as place + 1, since 0 means no tree. Where footprints overlap, the later tree
            // replaces the earlier one.
            for (int y = p.y0; y <= p.y1; ++y)
                for (int x = p.x0; x <= p.x1; ++x) arvore_.por(x, y, static_cast<int>(i) + 1);
        }
    }

    // Ore, timber and herbs of the professions are to be had.
    void abrir_recursos() {
        // Runs after the clearings, so resources beside a newly opened one already count as within
        // reach. A resource that no path can reach is left as it is.
        for (const Coisa& k : c_.coisas) {
            const std::string_view tipo = std::string_view(k.objeto->familia).substr(0, 4);
            const Tile onde{k.x / PONTOS_TILE, k.y / PONTOS_TILE};
            if ((tipo == "MIN_" || tipo == "MAD_" || tipo == "ERV_") && !ao_alcance(onde))
                abrir_caminho(onde);
        }
    }

    void abrir_clareiras() {
        std::vector<Tile> entrada(partes_.tamanho.size());
        // Each write replaces the last, leaving one arbitrary tile per part. That is enough, as
        // walking within a part costs the search nothing.
        cada_tile(partes_, [&](int x, int y, size_t n) { entrada[n] = {x, y}; });
        // Marked open at once, so a later clearing may end its path in this one.
        for (size_t n = 1; n < entrada.size(); ++n)
            if (!aberta_[n] && partes_.tamanho[n] >= MENOR_CLAREIRA) aberta_[n] = abrir_caminho(entrada[n]);
    }

    void derrubar() {
        // Footprints are cleared while the indices still fit `coisas`; the list is rebuilt only
        // after that. The whole footprint becomes free, even if the path touched a single tile of
        // it.
        for (const int i : caidas_) {
            const Coisa& k = c_.coisas[static_cast<size_t>(i)];
            const auto p = Cenario::pegada(*k.objeto, k.x / PONTOS_TILE, k.y / PONTOS_TILE);
            for (int y = p.y0; y <= p.y1; ++y)
                for (int x = p.x0; x <= p.x1; ++x) c_.uso.em(x, y) &= static_cast<uint8_t>(~SOLIDO);
        }
        std::vector<Coisa> ficam;
        ficam.reserve(c_.coisas.size() - caidas_.size());
        for (size_t i = 0; i < c_.coisas.size(); ++i)
            if (!caidas_.contains(static_cast<int>(i))) ficam.push_back(std::move(c_.coisas[i]));
        c_.coisas = std::move(ficam);
    }

  private:
    // Only what grew by itself is felled.
    bool cai(int x, int y) const { return arvore_.em(x, y) && !c_.tem(x, y, CUIDADO | LIVRE); }

    // The way out that costs the fewest trees.
    bool abrir_caminho(Tile de) {
        // Holds for each tile the lowest cost found and the tile it was reached from. Free steps
        // cost 0 and go to the front of the queue, trees cost 1 and go to the back, so the first
        // open tile taken out is the cheapest: a long detour through 2 trees beats a straight way
        // through 3.
        std::map<Tile, std::pair<int, Tile>> visto{{de, {0, de}}};
        std::deque<Tile> fila{de};
        while (!fila.empty()) {
            const Tile aqui = fila.front();
            fila.pop_front();
            const int custo = visto[aqui].first;
            if (aberta_[static_cast<size_t>(partes_.numero.em(aqui.first, aqui.second))]) {
                // Follows the stored steps back from the open ground. The start is not cleared
                // itself, and nothing falls if it was open already.
                for (Tile t = aqui; t != de; t = visto[t].second) limpar(t);
                return true;
            }
            for (const auto& [dx, dy] : LADOS) {
                const Tile la{aqui.first + dx, aqui.second + dy};
                const auto [x, y] = la;
                if (!arvore_.dentro(x, y)) continue;
                const bool livre = !c_.fechado(x, y);
                // Counts closed tiles stepped on, so a tenth is refused; the trees that `limpar`
                // adds at the sides are not counted.
                const int novo = custo + !livre;
                if ((!livre && !cai(x, y)) || novo > MAIS_ARVORES) continue;
                const auto i = visto.find(la);
                if (i != visto.end() && i->second.first <= novo) continue;
                visto[la] = {novo, aqui};
                livre ? fila.push_front(la) : fila.push_back(la);
            }
        }
        return false;
    }

    // Three tiles wide, so that it is seen under the crowns.
    void limpar(Tile t) {
        // Widens along x only. `cai` is false where there is no tree, so the -1 never yields a
        // negative place.
        for (const int dx : {-1, 0, 1})
            if (arvore_.dentro(t.first + dx, t.second) && cai(t.first + dx, t.second))
                caidas_.insert(arvore_.em(t.first + dx, t.second) - 1);
    }

    // Who works stands little more than two tiles away.
    bool ao_alcance(Tile onde) const {
        // An offset of (2, 1) gives 5 and counts; (2, 2) gives 8 and does not.
        for (int y = -2; y <= 2; ++y)
            for (int x = -2; x <= 2; ++x)
                if (x * x + y * y <= 5 &&
                    aberta_[static_cast<size_t>(partes_.numero.perto(onde.first + x, onde.second + y))])
                    return true;
        return false;
    }

    Cenario& c_;
    Grade<int> arvore_;  // place in `coisas`, from 1
    const Partes partes_;
    std::vector<bool> aberta_;  // parts that one can leave
    // Places in `coisas` counted from 0, unlike `arvore_`; a set, because several path tiles may
    // hit the same tree.
    std::set<int> caidas_;
};

}  // namespace

// Flood fill with its own stack instead of recursion. `tamanho` starts with an entry for number 0,
// so the first part gets number 1. A tile is numbered when pushed, not when popped, which keeps it
// from being pushed and counted twice.
Partes::Partes(const Cenario& c) : numero(LARGURA_MUNDO, ALTURA_MUNDO), tamanho{0} {
    std::vector<Tile> pilha;
    for (int y0 = 0; y0 < ALTURA_MUNDO; ++y0)
        for (int x0 = 0; x0 < LARGURA_MUNDO; ++x0) {
            if (numero.em(x0, y0) || c.fechado(x0, y0)) continue;
            const int n = static_cast<int>(tamanho.size());
            tamanho.push_back(0);
            numero.em(x0, y0) = n, pilha = {{x0, y0}};
            while (!pilha.empty()) {
                const auto [x, y] = pilha.back();
                pilha.pop_back();
                ++tamanho.back();
                for (const auto& [dx, dy] : LADOS)
                    if (const int a = x + dx, b = y + dy;
                        numero.dentro(a, b) && !numero.em(a, b) && !c.fechado(a, b))
                        numero.em(a, b) = n, pilha.push_back({a, b});
            }
        }
}

void ligar_clareiras(Cenario& c) {
    Lenhador lenhador(c);
    lenhador.abrir_clareiras();
    lenhador.abrir_recursos();
    lenhador.derrubar();
    // Numbered again because felling has merged parts. `isolado` is written for free tiles only.
    const Partes partes(c);
    const std::vector<bool> aberta = com_saida(c, partes);
    cada_tile(partes, [&](int x, int y, size_t n) { c.isolado.em(x, y) = !aberta[n]; });
}
