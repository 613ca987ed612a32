// How a plot is divided: into squares that are field or pen, and into tiles that are soil, path or wall.
#include <algorithm>
#include <cmath>
#include <functional>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/fazendas/quina.h"
#include "comum/regras/fazendas/regras_cercado.h"

namespace {

constexpr const char* CERCADO = "cercado";
constexpr double POR_LADO = 8;

Valor planta_de(std::string_view tipo) { return dados().obter("farm")["plots"][tipo]["layout"]; }

// Every tile of [x, y, w, h].
void por_tile(const Valor& retangulo, const std::function<void(int, int)>& f) {
    // A missing or short list marks nothing, so callers pass optional rectangles without asking
    // first.
    if (!retangulo.eh_lista() || retangulo.tamanho() < 4) return;
    const auto n = [&](int i) { return static_cast<int>(retangulo[i].real()); };
    // The far edges are left out: [2, 3, 4, 1] calls f for tiles 2 to 5 of row 3.
    for (int j = n(1); j < n(1) + n(3); ++j)
        for (int i = n(0); i < n(0) + n(2); ++i) f(i, j);
}

// Used when the table has no dictionary of options. The shares rise, which parte_atual relies on
// when two of them give the same squares; a kind not named here gets no options.
const std::vector<double>& opcoes_de_sempre(std::string_view tipo) {
    static const std::vector<double> nenhuma, pequena{0, 1}, media{0, 0.5, 1}, grande{0, 0.25, 0.5, 0.75, 1};
    return tipo == "P" ? pequena : tipo == "M" ? media : tipo == "G" || tipo == "GUILDA" ? grande : nenhuma;
}

}  // namespace

std::optional<RegrasCercado::Grade> RegrasCercado::grade(std::string_view tipo, double tamanho) {
    const Valor planta = planta_de(tipo), &quadras = planta["quadras"];
    if (quadras.nulo()) return {};
    Grade r;
    // A square measures `tam` tiles or, without it, the plot's side divided by `grade`. A plot of
    // 32 tiles with neither has squares of 4 tiles, 8 along each side.
    r.lado = std::max(1.0, JS::ou(quadras["tam"], tamanho / JS::ou(quadras["grade"], POR_LADO)));
    r.n = std::max(1, static_cast<int>(JS::round(tamanho / r.lado)));
    r.predio = planta["predios"][0]["nome"].texto();
    // One tile of the rectangle is enough to take the whole square: with squares of 8 tiles, tile
    // (9, 7) takes "1,0".
    const auto prender = [&](const Valor& retangulo) {
        por_tile(retangulo, [&](int i, int j) {
            r.presas.insert(
                Quina{static_cast<int>(std::floor(i / r.lado)), static_cast<int>(std::floor(j / r.lado))}
                    .chave());
        });
    };
    for (const Valor& predio : planta["predios"].elementos())
        prender(predio["terra"]), prender(predio["colisao"]);
    for (const Valor& agua : planta["agua"].elementos()) prender(agua["colisao"]);
    prender(planta["placa"]["colisao"]);
    return r;
}

std::vector<double> RegrasCercado::opcoes(std::string_view tipo) {
    const Valor todas = dados().obter("farm")["cercado"]["opcoes"];
    if (!todas.eh_dic()) return opcoes_de_sempre(tipo);
    std::vector<double> r;
    for (const Valor& parte : todas[tipo].elementos()) r.push_back(parte.real());
    return r;
}

// Quarter by quarter where there are enough squares, else one after the other.
std::vector<std::string> RegrasCercado::quadras(std::string_view tipo, double tamanho, double parte) {
    const auto g = grade(tipo, tamanho);
    if (!g) return {};
    std::vector<std::string> r;
    const auto por = [&](int coluna, int linha) {
        // A square that is taken is left out and no other stands in for it, so the result may be
        // smaller than the share asked for.
        if (std::string k = Quina{coluna, linha}.chave(); !g->presas.contains(k)) r.push_back(std::move(k));
    };
    if (g->n < 4) {
        // Row by row from the top: of 3 by 3 squares, a share of 0.5 is 4.5, rounded to the first
        // 5.
        const int quantas = std::min(g->n * g->n, static_cast<int>(JS::round(parte * g->n * g->n)));
        for (int q = 0; q < quantas; ++q) por(q % g->n, q / g->n);
        return r;
    }
    // Here the share is rounded to whole quarters, each a block of meio by meio squares. With 4
    // squares a side, 0.5 gives two quarters: columns 0 to 3 of rows 0 and 1.
    const int meio = g->n / 2, quartos = std::min(4, static_cast<int>(JS::round(parte * 4)));
    for (int q = 0; q < quartos; ++q)
        for (int y = 0; y < meio; ++y)
            for (int x = 0; x < meio; ++x) por(q % 2 * meio + x, q / 2 * meio + y);
    return r;
}

// The share is not read from the farm but found by trial: quadras is asked for each option, and
// the first whose squares are exactly the farm's pens wins. Pens that fit no option give nothing.
// Whoever changes the order or choice in quadras also changes which stored farms are still
// recognised.
std::optional<double> RegrasCercado::parte_atual(const Valor& fazenda) {
    std::set<std::string> tem;
    for (const auto& [k, uso] : fazenda["quadras"].itens())
        if (uso.vista() == CERCADO) tem.emplace(k);
    const std::string_view tipo = fazenda["kind"].vista();
    for (const double parte : opcoes(tipo)) {
        const auto seriam = quadras(tipo, fazenda["size"].real(), parte);
        if (std::set(seriam.begin(), seriam.end()) == tem) return parte;
    }
    return {};
}

std::string RegrasCercado::nome_da_parte(double parte) {
    if (parte == 0) return "Nenhum";
    if (parte == 1) return "Tudo";
    if (parte == 0.5) return "Metade";
    if (parte == 0.25) return "1/4";
    if (parte == 0.75) return "3/4";
    return JS::texto(JS::round(parte * 100)) + "%";
}

// Paints in layers, each over the one before: the farm's own squares, then reserved and beaten
// ground, then paths, and walls last. The order decides what a tile ends up as where rectangles
// overlap, so that a wall is not lost under a path.
std::vector<uint8_t> RegrasCercado::mascara(const Valor& fazenda) {
    const auto lado = static_cast<int>(fazenda["size"].real());
    std::vector<uint8_t> r(static_cast<size_t>(std::max(0, lado)) * std::max(0, lado), TERRA_ARADA);
    const auto por = [&](const Valor& retangulo, uint8_t uso) {
        por_tile(retangulo, [&](int i, int j) {
            // Rectangles may reach past the farm. Without the check on i, a tile beyond the right
            // edge would land in the next row.
            if (i >= 0 && j >= 0 && i < lado && j < lado) r[static_cast<size_t>(j * lado + i)] = uso;
        });
    };
    const std::string_view tipo = fazenda["kind"].vista();
    if (const auto g = grade(tipo, lado))
        for (const auto& [k, uso] : fazenda["quadras"].itens()) {
            const auto c = Quina::ler(k);
            const bool pasto = uso.vista() == CERCADO;
            // Keys that cannot be read, squares that are taken and uses other than the two known
            // ones leave the soil as it is. The key is built anew from its numbers, so it is
            // compared in the same form in which presas holds it.
            if (!c || g->presas.contains(c->chave()) || (!pasto && uso.vista() != "centro")) continue;
            por(lista({c->i * g->lado, c->j * g->lado, g->lado, g->lado}), pasto ? PASTO : TERRA_BATIDA);
        }

    // A kind without a layout is painted with that of "P"; its squares were already passed over,
    // since grade looked only at the kind itself.
    const Valor propria = planta_de(tipo), planta = propria.eh_dic() ? propria : planta_de("P");
    const Valor &predios = planta["predios"], &agua = planta["agua"];
    for (const Valor& p : predios.elementos()) por(p["reserva"], RESERVADA), por(p["terra"], TERRA_BATIDA);
    for (const Valor& t : planta["terra"].elementos()) por(t, TERRA_BATIDA);
    for (const Valor& a : agua.elementos()) por(a["reserva"], RESERVADA), por(a["terra"], TERRA_BATIDA);
    for (const Valor& c : planta["caminho"].elementos()) por(c, CAMINHO);
    por(planta["espantalho"]["terra"], TERRA_BATIDA);
    for (const Valor& p : predios.elementos()) por(p["colisao"], PAREDE);
    // Water that has ground of its own stays beaten ground; without it, its collision becomes
    // wall.
    for (const Valor& a : agua.elementos())
        if (a["terra"].nulo()) por(a["colisao"], PAREDE);
    por(planta["placa"]["colisao"], PAREDE);
    return r;
}
