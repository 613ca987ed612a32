/*
 * Answers where towns, people, farm land and regions lie, from JSON files of the package and from
 * the tables of dados(). Both kinds are held per thread, since a value belongs to one. The two
 * searches for a nearest town share a_mais_perto, which turns pixels into tiles and adds a
 * handicap for each town. What is not found comes back as null or empty, or as a fallback name.
 */
#include "comum/lugares.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "comum/dados.h"
#include "comum/derivado.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "motor/arquivos/arquivos.h"
#include "motor/valores/json.h"

namespace {

constexpr double AREA = 20;
constexpr double FORTES = 2, TILES_POR_NIVEL = 100;  // levels that he can bear; what each above them counts

// A missing or unreadable file gives an empty dictionary, so lookups in it find nothing.
Valor arquivo(const char* caminho) {
    const auto texto = pacote().ler(caminho);
    const auto lido = texto ? ler_json(*texto) : std::nullopt;
    return lido ? *lido : dic();
}
// One for each thread: a value belongs to one.
const Valor& lugares() {
    static thread_local const Valor v = arquivo("mapa/lugares.json");
    return v;
}

// The town nearest to a point in pixels, each so many tiles farther away than it is; "" without any.
template <class F>
std::string a_mais_perto(double x, double y, F mais_longe) {
    double menor = std::numeric_limits<double>::infinity();
    std::string qual;
    const Valor mundo = dados().obter("world");
    for (const auto& [id, vila] : mundo["net"]["towns"].itens()) {
        const double longe =
            std::hypot(vila[0].real() - x / TILE, vila[1].real() - y / TILE) + mais_longe(id);
        // Strictly less: of two towns equally far the first one stays.
        if (longe < menor) menor = longe, qual = id;
    }
    return qual;
}

Valor regioes_por_id() {
    const Valor r = dic();
    for (const Valor& regiao : dados().obter("regions")["regions"].elementos())
        r.por(regiao["id"].texto(), regiao);
    return r;
}

// The game's own, changed by what administrators have drawn and wiped out since.
Valor areas_de_fazenda() {
    const Valor r = lista();
    const auto tirar = [&](const Valor& id) {
        // Backwards, because taking one out moves only entries that were already checked.
        for (size_t i = r.tamanho(); i-- > 0;)
            if (r[i]["id"] == id) r.tirar_em(i);
    };
    for (const Valor& a : dados().obter("farm_areas")["areas"].elementos()) r.juntar(a);
    for (const Valor& e : dados().obter("map_edits")["geral"].elementos()) {
        const bool nova = e["t"].vista() == "fazenda+";
        if (!nova && e["t"].vista() != "fazenda-") continue;
        // Edits are replayed in order, so the last one about an id decides. Taking the old entry
        // out first lets a redrawn area replace the game's own instead of standing beside it.
        tirar(e["id"]);
        if (!nova) continue;
        const Valor a = dic({{"desenhada", true}});
        for (const char* k : {"id", "name", "x", "y", "w", "h", "guilda"}) a.por(k, e[k]);
        r.juntar(a);
    }
    return r;
}

}  // namespace

Valor Lugares::npcs() { return lugares()["npcs"]; }
Valor Lugares::cidades() { return lugares()["towns"]; }
Valor Lugares::areas() {
    static thread_local Derivado<Valor> todas(areas_de_fazenda);
    return lugares()["areasLivres"].logico(true) ? todas() : Valor();
}
Valor Lugares::pesca() { return lugares()["fishing"]; }

Valor Lugares::vilas() {
    static thread_local const Valor v = arquivo("mapa/vilas.json")["vilas"];
    return v;
}

Valor Lugares::regiao(std::string_view id) {
    static thread_local Derivado<Valor> por_id(regioes_por_id);
    return por_id()[id];
}

std::string Lugares::nome_da_regiao(std::string_view id) { return JS::ou(regiao(id)["name"], id); }

std::pair<double, double> Lugares::faixa(const Valor& regiao) {
    // Without levelMin the range begins at 1, without levelMax it ends where it begins: null gives
    // {1, 1}.
    const double de = regiao["levelMin"].real(1);
    return {de, regiao["levelMax"].real(de)};
}

std::string Lugares::nome_do_npc(const Valor& npc) {
    for (const char* k : {"nome", "label"})
        if (JS::v(npc[k])) return JS::texto(npc[k]);
    const Valor loja = dados().obter("items")["shops"][npc["shop"].vista()]["name"];
    return JS::ou(loja, std::string_view(JS::v(npc["quest"]) ? "Missões" : "Morador"));
}

std::string Lugares::cidade_perto(double x, double y) {
    return a_mais_perto(x, y, [](std::string_view) { return 0; });
}

bool Lugares::perto_de_vila(double tx, double ty, double folga) {
    const Valor todas = vilas();
    // An area of 20 and a folga of 5 reach 25 tiles: 24.9 is near, 25 is not.
    for (const auto& [id, v] : todas.itens())
        if (std::hypot(v["x"].real() - tx, v["y"].real() - ty) < JS::ou(v["area"], AREA) + folga) return true;
    return false;
}

Valor Lugares::vila_para_acordar(double x, double y, double nivel) {
    const std::string id = a_mais_perto(x, y, [&](std::string_view qual) {
        // The town's id serves as a region's id too. At level 5, a region that begins at 10 is 10
        // - 5 - 2 = 3 levels too strong, so its town counts as 300 tiles farther away. One that
        // begins at 7 or below adds nothing.
        return std::max(0.0, faixa(regiao(qual)).first - nivel - FORTES) * TILES_POR_NIVEL;
    });
    return dados().obter("world")["net"]["towns"][id];
}
