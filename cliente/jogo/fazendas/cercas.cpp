/*
 * Works out from a farm's record where its fences, gates, pens and walls stand; it draws nothing
 * and changes nothing. The outer fence comes from `de_fora`, while each pen found by `cercados`
 * goes through `em_volta` to get a fence on its own edge tiles. Pens are counted in tiles from the
 * farm's corner, whereas fences, gates and walls come out in tiles of the world. Walls and the
 * scarecrow's place rest on the layout that `planta` picks by the farm's kind.
 */
#include "cliente/jogo/fazendas/cercas.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <string>

#include "comum/dados.h"
#include "comum/ponto.h"
#include "comum/regras/fazendas/regras_cercado.h"

namespace {

using namespace cercas;

int inteiro(const Valor& v) { return static_cast<int>(v.real()); }

struct Lote {
    int x, y, n;
    explicit Lote(const Valor& f) : x(inteiro(f["x"])), y(inteiro(f["y"])), n(inteiro(f["size"])) {}
};

// On which side one comes in.
std::string lado_da_porteira(const Valor& f) {
    // Whatever is not one of the three other sides puts the gate at the bottom.
    const std::string lado = f["porteira"].texto();
    return lado == "cima" || lado == "esq" || lado == "dir" ? lado : "baixo";
}

}  // namespace

Valor cercas::planta(const Valor& fazenda) {
    const Valor tipos = dados().obter("farm")["plots"], tipo = tipos[fazenda["kind"].vista()];
    // A kind that the table does not know is laid out like `P`.
    return (tipo.eh_dic() ? tipo : tipos["P"])["layout"];
}

Cerca cercas::de_fora(const Valor& fazenda) {
    Cerca r;
    if (!dados().obter("farm")["cercaAuto"]["ligado"].logico(true)) return r;
    const Lote f(fazenda);
    // The ring runs one tile outside the farm: with x = 10 and n = 8 it goes from 9 to 18.
    const int x0 = f.x - 1, y0 = f.y - 1, x1 = f.x + f.n, y1 = f.y + f.n;
    // First of the two middle tiles: 10 + 4 - 1 = 13, so 13 and 14 stay open.
    const int gx = f.x + f.n / 2 - 1, gy = f.y + f.n / 2 - 1;
    const std::string lado = lado_da_porteira(fazenda);
    const auto por = [&](int x, int y, int qual, const char* aberta, int abre, int aqui) {
        if (lado != aberta || (aqui != abre && aqui != abre + 1)) r.pecas.push_back({x, y, qual});
    };
    for (int x = x0; x <= x1; ++x) {
        // Pieces are named by the side of their tile that carries the fence, so the row above the
        // farm takes BAIXO, and its left corner a post at the lower right.
        por(x, y0, x == x0 ? POSTE_BAIXO_DIR : x == x1 ? POSTE_BAIXO_ESQ : BAIXO, "cima", gx, x);
        por(x, y1, x == x0 ? POSTE_CIMA_DIR : x == x1 ? POSTE_CIMA_ESQ : CIMA, "baixo", gx, x);
    }
    // The corners went with the two rows; the columns cover just the farm's own rows.
    for (int y = f.y; y < y1; ++y) por(x0, y, DIREITA, "esq", gy, y), por(x1, y, ESQUERDA, "dir", gy, y);
    r.porteiras.push_back(lado == "cima"  ? Porteira{gx, y0, "Baixo"}
                          : lado == "esq" ? Porteira{x0, gy, "Esq"}
                          : lado == "dir" ? Porteira{x1, gy, "Dir"}
                                          : Porteira{gx, y1, "Cima"});
    return r;
}

std::vector<Cercado> cercas::cercados(const Valor& fazenda) {
    const auto g = RegrasCercado::grade(fazenda["kind"].vista(), fazenda["size"].real());
    std::vector<Cercado> r;
    if (!g) return r;
    const int lado = static_cast<int>(g->lado);
    const Valor quadras = fazenda["quadras"];
    std::set<std::string> vistas;
    // Besides testing a plot it marks it as seen, in the last condition, so a plot is accepted
    // once and the fill below ends.
    const auto novo = [&](int x, int y) {
        const std::string k = Quina{x, y}.chave();
        return x >= 0 && y >= 0 && x < g->n && y < g->n && quadras[k].vista() == "cercado" &&
               !g->presas.contains(k) && vistas.insert(k).second;
    };
    for (int y = 0; y < g->n; ++y)
        for (int x = 0; x < g->n; ++x) {
            if (!novo(x, y)) continue;
            Cercado c;
            std::vector<Quina> pilha{{x, y}};
            while (!pilha.empty()) {
                const Quina q = pilha.back();
                pilha.pop_back();
                for (int j = 0; j < lado; ++j)
                    for (int i = 0; i < lado; ++i) c.push_back({q.i * lado + i, q.j * lado + j});
                // Plots join by their sides; two that touch at a corner stay separate pens.
                for (const Quina v : {Quina{q.i + 1, q.j}, {q.i - 1, q.j}, {q.i, q.j + 1}, {q.i, q.j - 1}})
                    if (novo(v.i, v.j)) pilha.push_back(v);
            }
            r.push_back(std::move(c));
        }
    return r;
}

Cerca cercas::em_volta(const Valor& fazenda, const Cercado& cercado) {
    const Lote f(fazenda);
    // The farm's own border has its fence already.
    std::vector<char> dele(static_cast<size_t>(f.n) * f.n);
    // The bounds are tested first, since `dele` has room for the farm's tiles alone.
    const auto dentro = [&](int i, int j) {
        return i < 0 || j < 0 || i >= f.n || j >= f.n || dele[static_cast<size_t>(j * f.n + i)];
    };
    double meio = 0;
    for (const Quina& t : cercado) {
        if (t.i < f.n && t.j < f.n) dele[static_cast<size_t>(t.j * f.n + t.i)] = 1;
        meio += t.i;
    }
    meio /= static_cast<double>(std::max<size_t>(1, cercado.size()));

    // Corners are tried before single sides, and -1 means that the tile has the pen on all four
    // sides.
    const auto qual = [&](int i, int j) {
        const bool c = !dentro(i, j - 1), b = !dentro(i, j + 1), e = !dentro(i - 1, j), d = !dentro(i + 1, j);
        if (c && e) return int{CIMA_ESQ};
        if (c && d) return int{CIMA_DIR};
        if (b && e) return int{BAIXO_ESQ};
        if (b && d) return int{BAIXO_DIR};
        return c ? CIMA : b ? BAIXO : e ? ESQUERDA : d ? DIREITA : -1;
    };
    // Two plain tiles of its lower edge open, else of its upper one: those nearest to its middle.
    std::optional<Quina> abre;
    for (const int borda : {int{BAIXO}, int{CIMA}}) {
        for (const Quina& t : cercado) {
            if (t.j == (borda == BAIXO ? f.n - 1 : 0) || qual(t.i, t.j) != borda) continue;
            if (t.i + 1 >= f.n || !dele[static_cast<size_t>(t.j * f.n + t.i + 1)] ||
                qual(t.i + 1, t.j) != borda)
                continue;
            // For a pen over columns 3 to 8 `meio` is 5.5; the corners 3 and 8 are out, and i = 5
            // wins, which opens 5 and 6.
            if (!abre || std::abs(t.i + 0.5 - meio) < std::abs(abre->i + 0.5 - meio)) abre = t;
        }
        if (abre) break;
    }
    Cerca r;
    if (abre)
        r.porteiras.push_back(
            {f.x + abre->i, f.y + abre->j, qual(abre->i, abre->j) == BAIXO ? "Baixo" : "Cima"});
    for (const Quina& t : cercado) {
        // The gate takes the place of the fence on both its tiles.
        if (abre && t.j == abre->j && (t.i == abre->i || t.i == abre->i + 1)) continue;
        if (const int q = qual(t.i, t.j); q >= 0) r.pecas.push_back({f.x + t.i, f.y + t.j, q});
    }
    return r;
}

std::vector<Ret> cercas::paredes(const Valor& fazenda) {
    const Lote f(fazenda);
    const Valor p = planta(fazenda);
    std::vector<Ret> r;
    const auto por = [&](const Valor& c) {
        if (c.tamanho() >= 4) r.push_back({f.x + c[0].real(), f.y + c[1].real(), c[2].real(), c[3].real()});
    };
    for (const Valor& predio : p["predios"].elementos()) por(predio["colisao"]);
    for (const Valor& agua : p["agua"].elementos()) por(agua["colisao"]);
    por(p["espantalho"]["colisao"]);
    por(p["placa"]["colisao"]);
    for (const Valor& e : p["enfeites"].elementos())
        if (e["col"].logico())
            r.push_back({f.x + std::floor(e["x"].real()), f.y + std::ceil(e["y"].real()) - 1, 1, 1});
    return r;
}

std::optional<Vec2> cercas::espantalho(const Valor& fazenda) {
    const Valor p = planta(fazenda), e = p["espantalho"], placa = p["placa"];
    if (e.eh_dic()) {
        // The scarecrow may have a place of its own for each side of the gate; a farm that records
        // no gate keeps the common one.
        const Valor lado = fazenda["porteira"].nulo() ? Valor() : e["lados"][fazenda["porteira"].vista()];
        return ponto_de(fazenda) + ponto_de(lado.eh_lista() ? lado : e);
    }
    if (!placa.eh_dic()) return {};
    return ponto_de(fazenda) + ponto_de(placa);
}
