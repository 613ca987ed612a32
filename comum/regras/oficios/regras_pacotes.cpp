/*
 * Finds the packages of a town, prices the road between two towns and takes a recipe's materials
 * out of a bag. `valor` multiplies a package's base price by the factor that `viagem` makes of
 * distance and zone. `confere` and `consome` both read the recipe through `receita_de` and count
 * places through `serve`, so that what is shown as enough is reckoned as it is taken. Distances
 * between towns are in tiles.
 */
#include "comum/regras/oficios/regras_pacotes.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/listas.h"
#include "comum/lugares.h"
#include "comum/medidas.h"
#include "comum/personagem.h"
#include "comum/ponto.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

constexpr double TILES_POR_MULT = 400, MULT_MIN = 1, MULT_MAX = 5, PASSO = 20;  // steps of 1/20
// Serves as the end of a band that names none, and as the weight that pushes a town behind the
// others in `vila_para_acordar`.
constexpr double MUITO_LONGE = 1e9;

Valor tabela() { return dados().obter("packages"); }

// Takes the first band that ends beyond the distance, so bands must ascend and an end belongs to
// the next one: without a table, 300 tiles are already "Média". Past the last end the last band
// holds.
std::string rota_de(const Valor& faixas, double tiles) {
    if (faixas.vazio())
        return tiles < 300 ? "Curta" : tiles < 600 ? "Média" : tiles < 900 ? "Longa" : "Muito longa";
    for (const Valor& f : faixas.elementos())
        if (f["ate"].real(MUITO_LONGE) > tiles) return f["rota"].texto();
    return faixas[static_cast<int64_t>(faixas.tamanho()) - 1]["rota"].texto();
}

// An item counts by a `kind` in its definition, by being in the list of animal produce, or by
// being the harvest of a crop. The crops come last because they must be searched one by one.
bool insumo(std::string_view id) {
    constexpr std::array CRIACAO{"ITM_OVO_v01",   "ITM_LA_v01",    "ITM_LEITE_v01",
                                 "ITM_CARNE_v01", "ITM_COURO_v01", "ITM_PENA_v01"};
    const Valor def = RegrasItens::def(id);
    if (def.nulo()) return false;
    if (JS::v(def["kind"]) || std::ranges::find(CRIACAO, id) != CRIACAO.end()) return true;
    const Valor culturas = dados().obter("farm")["crops"];
    for (const auto& [qual, cultura] : culturas.itens())
        if (cultura["harvest"].vista() == id) return true;
    return false;
}

// A package that names no recipe gets a recipe of one line, `inputs` units of any produce, so that
// its callers need no second path.
Valor receita_de(const Valor& pacote) {
    if (!pacote["receita"].vazio()) return pacote["receita"];
    return lista({dic({{"grupo", "insumo"}, {"qtd", pacote["inputs"]}})});
}

// How many that place gives for a line of a recipe. A fish fills its place, whatever it weighs; pieces with
// marks of their own are spared.
double serve(const Valor& linha, const Valor& lugar) {
    const std::string_view id = lugar["id"].vista(), grupo = linha["grupo"].vista();
    if (id.empty()) return 0;
    // This comes before the look at `meta`, so a fish with marks of its own still counts as one.
    if (grupo == "peixe") return id.starts_with("ITM_PEIXE_");
    const bool vale = lugar["meta"].vazio() && (grupo == "insumo" ? insumo(id) : linha["item"].vista() == id);
    return vale ? RegrasItens::quantos(lugar) : 0;
}

}  // namespace

Valor RegrasPacotes::pacote(std::string_view id) { return com_id(tabela()["packages"], id); }

// Of several packages with the same name in a town, the first in the table stands for them all.
std::vector<Valor> RegrasPacotes::da_maquina(std::string_view cidade) {
    std::vector<Valor> r;
    const Valor todos = tabela()["packages"];
    for (const Valor& p : todos.elementos())
        if (p["origin"].vista() == cidade &&
            std::ranges::none_of(r, [&](const Valor& q) { return q["name"] == p["name"]; }))
            r.push_back(p);
    return r;
}

// The towns of delivery are those that pack something, each once, in the order of the table.
std::vector<std::string> RegrasPacotes::cidades_entrega() {
    std::vector<std::string> r;
    const Valor todos = tabela()["packages"];
    for (const Valor& p : todos.elementos())
        if (std::string de = p["origin"].texto(); std::ranges::find(r, de) == r.end())
            r.push_back(std::move(de));
    return r;
}

std::optional<RegrasPacotes::Viagem> RegrasPacotes::viagem(std::string_view de, std::string_view para) {
    const Valor cidades = dados().obter("world")["net"]["towns"], &a = cidades[de], &b = cidades[para];
    // A town that the table lacks is no list, so unknown names end here, as does a road from a
    // town to itself.
    if (de == para || !a.eh_lista() || !b.eh_lista()) return {};
    const Valor regras = tabela()["regras"];
    const double min = JS::ou(regras["multMin"], MULT_MIN), max = JS::ou(regras["multMax"], MULT_MAX);

    Viagem r;
    r.tiles = JS::round(std::hypot(a[0].real() - b[0].real(), a[1].real() - b[1].real()));
    r.zona = Lugares::regiao(para)["zone"].texto();
    r.rota = rota_de(regras["faixas"], r.tiles);
    // The share of distance has its own cap, put on before the zone's factor, so that a dangerous
    // zone can still raise a long road. With the default numbers 600 tiles give 1 + 600 / 400 =
    // 2.5; a zone of 1.25 makes 3.125, which rounds to 3.15.
    const double longe =
        std::min(JS::ou(regras["multMaxDist"], max),
                 std::max(min, 1 + r.tiles / JS::ou(regras["tilesPorMult"], TILES_POR_MULT)));
    const double mult = JS::round(longe * JS::ou(regras["zonaMult"][r.zona], 1) * PASSO) / PASSO;
    // The zone's factor can lead out of the bounds again, hence this second clamp.
    r.mult = std::min(max, std::max(min, mult));
    return r;
}

std::optional<double> RegrasPacotes::valor(const Valor& pacote, std::string_view de, std::string_view para) {
    const auto caminho = viagem(de, para);
    if (!caminho || !pacote.eh_dic()) return {};
    const Valor t = tabela();
    // A base set for the difficulty goes before the package's own `rewardGold`.
    const double base =
        JS::ou(t["difficulty"][JS::texto(pacote["difficulty"])]["base"], pacote["rewardGold"].real());
    // The town of departure can raise or lower the price, but a package brings at least 1: a base
    // of 100 at 2.5 pays 250 where the town has no factor.
    return std::max(1.0, JS::round(base * caminho->mult * JS::ou(t["regras"]["nivelMult"][de], 1)));
}

Valor RegrasPacotes::confere(const Valor& pacote, const Valor& bolsa) {
    const Valor linhas = lista(), receita = receita_de(pacote);
    // Something that is no package fails even if its lines come out satisfied.
    bool ok = pacote.eh_dic();
    for (const Valor& l : receita.elementos()) {
        double tem = 0;
        for (const Valor& lugar : bolsa.elementos()) tem += serve(l, lugar);
        ok = ok && tem >= l["qtd"].real();
        // The count is written on a copy, so that `tem` does not end up in the recipe of the
        // shared table.
        const Valor linha = l.clonar();
        linha.por("tem", tem);
        linhas.juntar(linha);
    }
    return dic({{"linhas", linhas}, {"ok", ok}});
}

bool RegrasPacotes::consome(const Valor& pacote, const Valor& bolsa) {
    // The check comes before the first change, so a bag that falls short stays as it was.
    if (!confere(pacote, bolsa)["ok"].logico()) return false;
    const Valor receita = receita_de(pacote);
    for (const Valor& l : receita.elementos()) {
        double falta = l["qtd"].real();
        for (size_t i = 0; i < bolsa.tamanho() && falta > 0; ++i) {
            const Valor lugar = bolsa[i];
            // For 5 units from places with 3 and 4, the first is emptied and the second keeps 2.
            const double ha = serve(l, lugar), leva = std::min(ha, falta);
            if (!(leva > 0)) continue;
            falta -= leva;
            if (leva < ha)
                lugar.por("qty", ha - leva);
            else
                bolsa.por(i, Valor());
        }
    }
    return true;
}

Valor RegrasPacotes::vila_para_acordar(const Valor& ch, Vec2 onde) {
    const Valor vilas = dados().obter("world")["net"]["towns"];
    std::vector<Vec2> feitos;
    for (const Valor& l : ch["vehicleCargo"].elementos())
        if (const Valor& vila = vilas[l["meta"]["origin"].vista()];
            RegrasItens::eh_pacote(l["id"].vista()) && vila.eh_lista())
            feitos.push_back(ponto_de(vila));
    // Without packages on the cart the usual rule for waking applies.
    if (feitos.empty()) return Lugares::vila_para_acordar(onde.x, onde.y, Personagem::nivel(ch));

    const Vec2 aqui = onde / TILE;
    Valor melhor;
    double menor = std::numeric_limits<double>::infinity();
    for (const auto& [id, vila] : vilas.itens()) {
        const Vec2 la = ponto_de(vila);
        double adiante = 0;  // tiles that this would carry them, all together
        // Positive when the town lies farther from the packages' origins than the place of the
        // fall. With one load, its own origin is never above 0.
        for (const Vec2& feito : feitos) adiante += la.distancia(feito) - aqui.distancia(feito);
        // A single tile gained weighs 1e9, more than any real distance, so such a town wins only
        // when each one would carry the load onward, and then the least gain is chosen.
        const double longe = la.distancia(aqui) + MUITO_LONGE * std::max(0.0, adiante);
        if (longe < menor) menor = longe, melhor = vila;
    }
    return melhor;
}
