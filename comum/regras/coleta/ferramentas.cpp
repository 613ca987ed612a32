// Kinds of work, what belongs to which, and the tools for it.
#include <algorithm>
#include <array>
#include <cstdio>
#include <unordered_map>

#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/js.h"
#include "comum/regras/coleta/regras_coleta.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

// Tells what kind of work a catalogue piece offers and how well a tool suits a level. A piece is
// looked up first among the nodes that resources list, and if it is not there its category and id
// decide. Tools are compared by band: a level becomes the index of the last starting level it has
// reached, and that index is set against the tool's tier. ferr_lenta turns the gap into longer
// strokes, ferr_falta into a refusal that names the tool of the needed band.
constexpr RegrasColeta::Oficio OFICIOS[] = {{"mining", "mineracao", "Mineração", "picareta", "PICARETA"},
                                            {"lumber", "lenhador", "Lenhador", "machado", "MACHADO"},
                                            {"herbs", "herbalismo", "Herbalismo", "foice", "FOICE"}};
constexpr std::array FAIXAS{1.0, 7.0, 13.0, 20.0, 26.0, 33.0, 40.0, 46.0, 53.0, 60.0};
constexpr double ATRASO = 0.1;  // longer for each band that a tool lags behind

// The list must ascend, because faixa_ferr counts the entries reached and ferr_falta uses that
// count as an index into it.
std::vector<double> faixas() {
    const Valor ditas = dados().obter("resources")["faixasFerramenta"];
    if (!ditas.eh_lista()) return {FAIXAS.begin(), FAIXAS.end()};
    std::vector<double> r;
    for (const Valor& f : ditas.elementos()) r.push_back(f.real());
    return r;
}

// The node of which resource a thing is. Worked out again when a table was replaced.
const std::unordered_map<std::string, RegrasColeta::Materia>& nos_proprios() {
    static std::unordered_map<std::string, RegrasColeta::Materia> nos;
    static uint64_t versao = 0;
    // An empty index is built again at each call, even when the version has not moved.
    if (versao == dados().versao() && !nos.empty()) return nos;
    nos.clear(), versao = dados().versao();
    const Valor todos = dados().obter("resources");
    // try_emplace keeps the first entry, so a piece listed under two kinds stays with the one that
    // comes first in OFICIOS.
    for (const auto& o : OFICIOS)
        for (const auto& [nome, r] : todos[o.tipo].itens())
            for (const Valor& pid : r["nodes"].elementos())
                nos.try_emplace(pid.texto(), RegrasColeta::Materia{o.tipo, std::string(nome)});
    return nos;
}

bool parece_pedra(std::string_view pid) {
    return std::ranges::any_of(std::array{"CRISTAL", "CRYSTAL", "ROCHA", "STONE", "ROCK"},
                               [&](std::string_view s) { return pid.find(s) != std::string_view::npos; });
}

}  // namespace

const RegrasColeta::Oficio* RegrasColeta::oficio(std::string_view tipo) {
    const auto o = std::ranges::find(OFICIOS, tipo, &Oficio::tipo);
    return o == std::end(OFICIOS) ? nullptr : o;
}

std::optional<RegrasColeta::Materia> RegrasColeta::recurso(std::string_view pid) {
    // The result is a copy, so it outlives a later rebuild of the index.
    const auto& nos = nos_proprios();
    const auto r = nos.find(std::string(pid));
    return r == nos.end() ? std::nullopt : std::optional(r->second);
}

std::string RegrasColeta::tipo_da_peca(std::string_view pid) {
    if (const auto r = recurso(pid)) return r->tipo;
    const Valor peca = dados().obter("assets_catalog")["props"][pid], regras = dados().obter("resources");
    const std::string_view categoria = peca["category"].vista();
    // This comes before the look at the id, so a piece without a category is no node even if its
    // id contains ROCHA.
    if (categoria.empty() || categoria == "vila" || categoria == "construcao") return "";
    if (categoria == "arvore") return "lumber";
    // With minerarEnfeites off the answer is "" at once; a plant whose id sounds like stone does
    // not go on to the herbs.
    if (categoria == "pedra" || parece_pedra(pid))
        return regras["minerarEnfeites"].logico(true) ? "mining" : "";
    const bool planta = std::ranges::any_of(std::array{"flor", "grama", "cogumelo", "junco", "arbusto"},
                                            [&](std::string_view c) { return c == categoria; });
    return planta && regras["colherEnfeites"].logico(true) ? "herbs" : "";
}

double RegrasColeta::faixa_ferr(double nivel) {
    // Level 15 has reached 1, 7 and 13 of the built-in bands, so it gives 3 - 1 = 2. A level below
    // the first band gives -1.
    return static_cast<double>(std::ranges::count_if(faixas(), [&](double f) { return f <= nivel; })) - 1;
}

std::string RegrasColeta::ferr_da_faixa(std::string_view familia, double nivel) {
    char fim[8];
    // Two digits at least, so level 7 ends in "_N07". The remainder by 1000 keeps the text within
    // the eight bytes.
    std::snprintf(fim, sizeof fim, "_N%02d", static_cast<int>(nivel) % 1000);
    return "ITM_FERR_" + std::string(familia) + fim;
}

double RegrasColeta::ferr_lenta(std::string_view ferramenta, double nivel_prof) {
    const Valor def = RegrasItens::def(ferramenta);
    if (!JS::v(def["ferramenta"])) return 1;
    // A level 27 profession is in band 4; with a tool of tier 2 the stroke takes 1 + 0.1 * 2 = 1.2
    // times as long. A tool ahead of the level brings no gain here.
    return 1 + ATRASO * std::max(0.0, faixa_ferr(nivel_prof) - def["tier"].real());
}

std::string RegrasColeta::ferr_falta(std::string_view ferramenta, double nivel) {
    const Valor def = RegrasItens::def(ferramenta);
    const double faixa = faixa_ferr(nivel);
    if (!JS::v(def["ferramenta"]) || faixa <= def["tier"].real()) return "";
    // Turns the band back into its first level, since tools are named by that: level 15 asks for
    // the tool of level 13.
    const double pede = faixas()[static_cast<size_t>(faixa)];
    const Valor melhor = RegrasItens::def(ferr_da_faixa(def["ferramenta"].vista(), pede));
    return frase("Precisa de %s (Nv %s) ou melhor — você está com %s (Nv %s).",
                 JS::ou(melhor["name"], "ferramenta melhor"), pede, def["name"], def["level"]);
}
