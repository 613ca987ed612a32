/*
 * Changes a character's bag on request, and decides whether he stands near enough to an NPC, shop
 * or bank for what he asks. Four of the bag requests go through na_mochila, which runs one rule of
 * RegrasItens inside mex->mexer and answers with the new bag; buying a place calls mexer itself,
 * since it answers with the purse too. The distance check goes from his saved place in the world
 * to the settlement around it (lugar), and then looks for the shop among the NPCs, houses and farm
 * buildings there (atende). Both steps take their rims from Lugares with the same margin.
 */
#include "servidor/jogo/itens/itens_servidor.h"

#include <algorithm>
#include <cmath>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/personagem.h"
#include "comum/regras/itens/regras_itens.h"
#include "comum/regras/oficios/regras_balcao.h"
#include "servidor/ficha/mexer.h"
#include "servidor/jogo/fazendas/fazendas_servidor.h"
#include "servidor/mundo/posicao_salva.h"
#include "servidor/mundo/presenca.h"
#include "servidor/servidor.h"

namespace {

constexpr double AREA = 20, RAIO = 7;  // of a town that does not say
constexpr double EM_VOLTA = 4;         // of villages and farm land, in tiles

// The rim of a settlement, in tiles.
struct Beira {
    // Corners, both inclusive, with the margin already in them. `fazendas` marks farm land, whose
    // buildings atende looks up apart from the NPCs of the map.
    double x0, y0, x1, y1;
    bool fazendas = false;
    bool tem(double x, double y) const { return x >= x0 && x <= x1 && y >= y0 && y <= y1; }
};

// Of those that he stands in.
std::vector<Beira> beiras(double tx, double ty, double margem) {
    std::vector<Beira> r;
    // A town gives its middle, so it comes with no width or height and its half side as m: at
    // 100,100 with area 20 and margin 2 the rim runs from 78 to 122. Villages and farm land give a
    // corner and a size, and m only widens them.
    const auto ver = [&](const Valor& x, const Valor& y, double w, double h, double m, bool fazendas) {
        const Beira b{x.real() - m, y.real() - m, x.real() + w + m, y.real() + h + m, fazendas};
        if (b.tem(tx, ty)) r.push_back(b);
    };
    const Valor cidades = Lugares::cidades(), vilas = Lugares::pesca(), areas = Lugares::areas();
    for (const Valor& c : cidades.elementos())
        ver(c["x"], c["y"], 0, 0, std::max(c["area"].real(AREA), c["r"].real(RAIO)) + margem, false);
    for (const Valor& v : vilas.elementos())
        ver(v["x"], v["y"], v["w"].real(), v["h"].real(), margem + EM_VOLTA, false);
    for (const Valor& a : areas.elementos())
        ver(a["x"], a["y"], a["w"].real(), a["h"].real(), margem + EM_VOLTA, true);
    return r;
}

// A house serves by its chest, by whoever lives there, and by what stands in its room.
bool serve_na_casa(const Valor& porta, std::string_view loja) {
    for (const Valor& quem : {porta["inner"]["shop"], porta["npc"]["shop"], porta["bau"]})
        if (quem.vista() == loja) return true;
    // `salaDe` may name another room for the one behind the door; where it has an entry, that room
    // is searched and not the door's own.
    const Valor salas = dados().obter("interiors"), trocada = salas["salaDe"][porta["room"].vista()];
    const Valor sala = salas["rooms"][(JS::v(trocada) ? trocada : porta["room"]).vista()];
    return std::ranges::any_of(sala["sprites"].elementos(),
                               [&](const Valor& s) { return s["loja"].vista() == loja; }) ||
           std::ranges::any_of(sala["uses"].elementos(), [&](const Valor& u) { return u["bau"].vista() == loja; });
}

// Does that shop serve in the settlement where he stands? Without a name, any bank or chest will do.
bool atende(Servidor& s, std::string_view loja, bool vende, Vec2 onde, double margem) {
    // Says yes before any search, wherever he is: the caller must have made sure that he stands in
    // a settlement.
    if (loja.empty() || loja == "bau_casa") return true;  // in every dwelling stands one
    // Whoever has no shop buys too.
    const bool qualquer_um =
        vende && loja == dados().obter("game")["vendaEmTodosNpcs"]["lojaSemLoja"].vista();
    // Rounds down and not towards zero, as a bare cast would: if CH were 32, tile 31 would give
    // piece 0, tile 32 piece 1, and tile -1 piece -1.
    const auto pedaco = [&](double tile) { return static_cast<int>(std::floor(tile / s.mapa->CH)); };
    // The pieces of the map reach beyond the rim, so each NPC is measured against it again. NPCs
    // are placed in pixels and rims in tiles, hence the division by TILE. One with a door answers
    // for the house behind it; `qualquer_um` helps only those without a door.
    for (const Beira& b : beiras(onde.x / TILE, onde.y / TILE, margem)) {
        for (int cy = pedaco(b.y0); cy <= pedaco(b.y1); ++cy)
            for (int cx = pedaco(b.x0); cx <= pedaco(b.x1); ++cx)
                if (const auto p = s.mapa->pedaco(cx, cy))
                    for (const Valor& n : p->npcs.elementos())
                        if (b.tem(n["x"].real() / TILE, n["y"].real() / TILE) &&
                            (JS::v(n["door"]) ? serve_na_casa(n, loja)
                                              : qualquer_um || n["shop"].vista() == loja))
                            return true;
        // Farms are placed in tiles already and are compared as they are. Their kind leads to the
        // layout, and each building's door is then asked like that of any other house.
        if (!b.fazendas) continue;
        const Valor tipos = dados().obter("farm")["plots"];
        for (const Valor& f : s.fazendas->todas())
            if (b.tem(f["x"].real(), f["y"].real()))
                for (const Valor& predio : tipos[f["kind"].vista()]["layout"]["predios"].elementos())
                    if (serve_na_casa(predio["porta"], loja)) return true;
    }
    return false;
}

}  // namespace

// --- where people are ---

std::string ItensServidor::longe_do_npc(const Conexao::Ref& cx, const Valor& m, const std::string& tipo) {
    constexpr const char* LONGE = "Chegue perto do NPC para usar.";
    const SoDePerto& regra = SoDePerto::agora();
    if (!regra.ativo || cx->admin()) return {};
    const auto& onde = cx->estado<PosicaoSalva>().mundo;  // from inside a house: before its door
    const auto& agora = cx->estado<Presenca>().pos;
    // Without a known place in the world nothing can be measured, so the answer is no.
    if (!onde || (agora && agora->mapa.starts_with("masm:"))) return LONGE;
    // Travel is settled by the totem alone: neither a settlement nor a shop is looked for.
    if (tipo == "npc:teleRegiao" || tipo == "npc:tpSalvar")
        return RegrasBalcao::totem_em(*onde).empty() ? "Chegue perto do Teleportador para viajar." : "";

    // Comes before the search for a shop, so that a prisoner reads of his sentence and not of a
    // distance.
    if (Personagem::preso(cx->ch)) return "Preso: inventário, troca e skills bloqueados até o fim da pena.";
    const Lugar aqui = lugar(onde->x, onde->y, regra.margem_tiles);
    // Any town whose rim holds him will do, not just the first: where two towns overlap, a package
    // for either passes. He must still find the shop below.
    if (tipo == "npc:pacoteEntregar" &&
        std::ranges::find(aqui.cidades, m["regiao"].texto()) == aqui.cidades.end())
        return "Leve o pacote até a Guilda de Transportes da cidade de destino para entregar.";
    // The settlement has to be asked first, because atende says yes to an empty shop name even in
    // the wild.
    const bool serve = !aqui.assentamento.empty() &&
                       atende(s_, m["loja"].vista(), tipo == "loja:vender", *onde, regra.margem_tiles);
    return serve ? "" : LONGE;
}

// `cidades` collects the towns around that point, while `assentamento` keeps one name: the first
// town, replaced by "pesca" and then by "fazendas" where those rims hold him too. On farm land
// beside a town he is thus in "fazendas", and the town still stands in the list.
ItensServidor::Lugar ItensServidor::lugar(double px, double py, double margem) {
    const double tx = px / TILE, ty = py / TILE;
    Lugar r;
    const Valor cidades = Lugares::cidades();
    for (const Valor& c : cidades.elementos()) {
        const double ate = std::max(c["area"].real(AREA), c["r"].real(RAIO)) + margem;
        if (std::abs(tx - c["x"].real()) <= ate && std::abs(ty - c["y"].real()) <= ate)
            r.cidades.push_back(c["id"].texto());
    }
    if (!r.cidades.empty()) r.assentamento = r.cidades.front();

    const double m = margem + EM_VOLTA;
    const Valor vilas = Lugares::pesca(), fazendas = Lugares::areas();
    for (const Valor& v : vilas.elementos()) {
        const double x = v["x"].real(), y = v["y"].real();
        if (tx >= x - m && tx <= x + v["w"].real() + m && ty >= y - m && ty <= y + v["h"].real() + m)
            r.assentamento = "pesca";
    }
    // Farm land is counted in whole tiles with an open far edge: x 10, width 5 and m 4 take in the
    // tiles 6 to 18.
    const double fx = std::floor(tx), fy = std::floor(ty);
    for (const Valor& a : fazendas.elementos()) {
        const double x = a["x"].real(), y = a["y"].real();
        if (fx >= x - m && fx < x + a["w"].real() + m && fy >= y - m && fy < y + a["h"].real() + m)
            r.assentamento = "fazendas";
    }
    return r;
}

// --- the bag ---

Valor ItensServidor::na_mochila(const Conexao::Ref& cx, const char* tipo,
                                const std::function<std::string(const Valor& ch)>& mudanca) {
    // `mudanca` answers with the reason for a refusal, or "" when the change is done; a refusal
    // comes back as "erro" and is handed on untouched. The bag is read from cx->ch only after
    // that, so the answer shows it as changed.
    const Valor r = s_.mex->mexer(cx->pers_id(), mudanca, {.motivo = tipo});
    if (r.tem("erro")) return r;
    const Valor& ch = cx->ch;
    return feito({{"versao", r["versao"]},
                  {"inventory", ch["inventory"]},
                  {"equipment", ch["equipment"]},
                  {"equipMeta", JS::nz(ch["equipMeta"], dic())}});
}

Valor ItensServidor::equipar(const Conexao::Ref& cx, const Valor& m) {
    const Valor& i = m["i"];
    // The place is optional. Only a whole number from 0 up is taken; -1, 2.5 or a text leave it
    // empty, and the rule gets the id alone. Without that test a negative number would turn into a
    // huge size_t.
    std::optional<size_t> lugar;
    if (i.eh_numero() && i.real() >= 0 && i.real() == std::floor(i.real()))
        lugar = static_cast<size_t>(i.inteiro());
    return na_mochila(cx, "inv:equipar",
                      [&](const Valor& ch) { return RegrasItens::equipar(ch, m["id"].vista(), lugar); });
}

Valor ItensServidor::tirar(const Conexao::Ref& cx, const Valor& m) {
    return na_mochila(cx, "inv:tirar",
                      [&](const Valor& ch) { return RegrasItens::desequipar(ch, m["slot"].vista()); });
}

Valor ItensServidor::mover(const Conexao::Ref& cx, const Valor& m) {
    return na_mochila(cx, "inv:mover", [&](const Valor& ch) {
        return RegrasItens::mover(ch.lista_em("inventory"), m["de"], m["para"]);
    });
}

Valor ItensServidor::organizar(const Conexao::Ref& cx, const Valor&) {
    return na_mochila(cx, "inv:organizar",
                      [](const Valor& ch) { return RegrasItens::organizar(ch.lista_em("inventory")); });
}

Valor ItensServidor::comprar_espaco(const Conexao::Ref& cx, const Valor&) {
    // Lives outside the change, because the answer needs the new count and the price after mexer
    // has returned.
    RegrasItens::Espaco novo;
    const Valor r = s_.mex->mexer(cx->pers_id(),
                                  [&](const Valor& ch) -> std::string {
                                      // Lent places stand behind the base ones and do not count
                                      // for the price. With 20 of his own and 4 lent, the new
                                      // empty place goes in at index 20 and the lent ones move up
                                      // to 21 to 24.
                                      const size_t base = RegrasItens::espacos_base(ch);
                                      novo = RegrasItens::espaco_custo("mochila", static_cast<double>(base));
                                      if (!novo.erro.empty()) return novo.erro;
                                      // Payment is the last thing that can fail, so the bag grows
                                      // only once the price is paid.
                                      if (!RegrasItens::pagar(ch, novo.custo))
                                          return "Dinheiro insuficiente.";
                                      // Before the places that are only lent.
                                      ch.lista_em("inventory").inserir(base, Valor());
                                      return {};
                                  },
                                  {.motivo = "mochila:espaco"});
    if (r.tem("erro")) return r;
    return feito({{"versao", r["versao"]},
                  {"espacos", novo.novo},
                  {"custo", novo.custo},
                  {"inventory", cx->ch["inventory"]},
                  {"currency", cx->ch["currency"]}});
}
