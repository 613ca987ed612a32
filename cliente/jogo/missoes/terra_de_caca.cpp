/*
 * Picks a spot of land where the wanted monsters should live and remembers it for each kind of
 * request. onde keeps giving the remembered spot until the hero arrives there or the land proves
 * empty, and then has escolher pick anew. escolher narrows down the region's places from Terras
 * with what Moradores tells about each tile, then compares real walking distances. tem_monstros
 * looks into the map itself, as far as it has been read.
 */
#include "cliente/jogo/missoes/terra_de_caca.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <limits>

#include "cliente/base/estado.h"
#include "cliente/jogador/jogador.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/missoes/terras.h"
#include "cliente/mundo/mundo.h"
#include "comum/dados.h"
#include "comum/frase.h"
#include "comum/lugares.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/monstros/moradores.h"

namespace {

constexpr double AO_REDOR = 4, CHEGOU = 3, ADIANTE = 24, LONGE_DA_BORDA = 20;  // tiles
constexpr size_t VAZIAS = 4, CAMINHOS = 6;  // places that are remembered; ways that are tried
constexpr double APARTADOS = 30;            // tiles

}  // namespace

std::optional<Vec2> TerraDeCaca::meio(std::string_view regiao) {
    const Valor mundo = dados().obter("world"), &meio = mundo["regions"][regiao]["center"];
    if (!meio.eh_lista()) return {};
    return ponto_de(meio) * Vec2(mundo["widthTiles"].real(), mundo["heightTiles"].real()) * TILE;
}

bool TerraDeCaca::vem_elite(std::string_view regiao, Vec2 tile) {
    return Moradores(Lugares::regiao(regiao)).vem_elite(tile.x, tile.y);
}

// Other regions whose weakest are too strong for him.
std::set<std::string, std::less<>> TerraDeCaca::terras_fortes(std::string_view regiao) {
    std::set<std::string, std::less<>> todas;
    const Valor regioes = dados().obter("regions")["regions"];
    for (const Valor& r : regioes.elementos())
        if (r["id"].vista() != regiao && Lugares::faixa(r).first > estado().nivel() + MAIS_FORTE)
            todas.insert(r["id"].texto());
    return todas;
}

std::optional<Vec2> TerraDeCaca::onde(const Procura& o) {
    // The land he stands on is part of the key, so a choice made on one shore is not reused after
    // he has crossed to another.
    const std::string chave = frase("%s %s %s %s %s", o.regiao, o.quem, o.longe, o.por_elite,
                                    Terras::do_mundo().em(jogo_.jogador->posicao / TILE));
    std::vector<Vec2>& vazias = vazias_[chave];
    if (const auto ja = terras_.find(chave); ja != terras_.end()) {
        // Only who comes near sees whether anything lives there; who stands there alone goes on.
        const bool chegou = ja->second && ja->second->distancia(jogo_.jogador->posicao) < CHEGOU * TILE;
        // A remembered failure is returned as it is, so the search is not run again under this
        // key.
        if (!ja->second || (!chegou && tem_monstros(*ja->second / TILE))) return ja->second;
        // His own position is noted, not the spot he was led to. Only the last four are kept, the
        // oldest goes first.
        if (chegou) vazias.push_back(jogo_.jogador->posicao / TILE);
        if (vazias.size() > VAZIAS) vazias.erase(vazias.begin());
    }
    std::optional<Vec2> r = escolher(o, vazias);
    // Every place may lie too close to one he has already tried. Then the list is forgotten and
    // the round begins again.
    if (!r && !vazias.empty()) vazias.clear(), r = escolher(o, vazias);
    return terras_[chave] = r;
}

std::optional<Vec2> TerraDeCaca::escolher(const Procura& o, const std::vector<Vec2>& vazias) const {
    const Terras& terras = Terras::do_mundo();
    std::vector<Terras::Lugar> quais = terras.da_regiao(o.regiao);
    // Each time fewer, but never none.
    const auto so = [&](auto serve) {
        std::vector<Terras::Lugar> r;
        std::ranges::copy_if(quais, std::back_inserter(r), serve);
        if (!r.empty()) quais = std::move(r);
    };
    // The order sets the priority: each filter works on what the earlier ones left, and one that
    // would leave nothing is passed over.
    so(&Terras::Lugar::firme);
    if (o.por_elite) so([&](const Terras::Lugar& l) { return vem_elite(o.regiao, l.tile); });
    const Vec2 eu = jogo_.jogador->posicao / TILE;
    const uint32_t minha = terras.em(eu);
    const auto chega_la = [&](Vec2 tile) { return o.longe || Terras::ligadas(minha, terras.em(tile)); };
    if (!o.quem.empty()) {
        const Moradores dali(Lugares::regiao(o.regiao));
        const auto dela = [&](Vec2 tile) { return dali.vive(o.quem, tile.x, tile.y); };
        so([&](const Terras::Lugar& l) { return dela(l.tile); });
        const auto fortes = terras_fortes(o.regiao);
        so([&](const Terras::Lugar& l) {
            constexpr int LADOS = 8;
            // Sixteen points are probed: i / LADOS is 0 for the first eight, which lie 20 tiles
            // out, and 1 for the rest, which lie 10 tiles out.
            for (int i = 0; i < 2 * LADOS; ++i)
                if (fortes.contains(terras.regiao(
                        l.tile + Vec2::do_angulo(i * 2 * PI / LADOS, LONGE_DA_BORDA / (1 + i / LADOS)))))
                    return false;
            return true;
        });
        // Newcomers are not sent to the border, where a stronger family waits behind the weakest.
        so([&](const Terras::Lugar& l) {
            constexpr std::array<Vec2, 4> EM_VOLTA = {{{1, 0}, {-1, 0}, {0, 1}, {0, -1}}};
            // mais_perto tests the reach again, but without the test here this filter could keep
            // nothing except places across the water.
            return chega_la(l.tile) && std::ranges::all_of(EM_VOLTA, [&](Vec2 rumo) {
                       return dela(l.tile + rumo * LONGE_DA_BORDA);
                   });
        });
    }

    // The nearest for somebody who walks round rivers: a few that lie apart are tried.
    const auto mais_perto = [&](auto serve) {
        std::ranges::sort(quais, {}, [&](const Terras::Lugar& l) { return l.tile.distancia(eu); });
        std::optional<Vec2> r;
        double melhor = std::numeric_limits<double>::infinity();
        std::vector<Vec2> tentados;
        for (const Terras::Lugar& l : quais) {
            const double d = l.tile.distancia(eu);
            // The places are sorted by straight distance and no way is shorter than that, so once
            // d reaches the best way no later place can win.
            if (d >= melhor || tentados.size() >= CAMINHOS) break;
            if (!chega_la(l.tile) || !serve(l.tile) ||
                std::ranges::any_of(tentados, [&](Vec2 t) { return t.distancia(l.tile) < APARTADOS; }))
                continue;
            tentados.push_back(l.tile);
            const auto caminho = o.longe ? std::vector<Vec2>() : terras.a_pe(eu, l.tile, melhor);
            // A single point means that a_pe gave up because the way is longer than the best so
            // far.
            if (caminho.size() == 1) continue;
            // An empty way has length 0, so the straight distance counts instead. With d 40 and a
            // way of 55 the place costs 55, and the first place 55 or more away ends the loop.
            const double anda = std::max(d, Terras::comprimento(caminho));
            if (anda < melhor) melhor = anda, r = l.tile * TILE + Vec2(TILE / 2, TILE / 2);
        }
        return r;
    };
    const auto nova = [&](Vec2 tile) {
        return std::ranges::none_of(vazias, [&](Vec2 v) { return v.distancia(tile) < ADIANTE; });
    };
    const auto vivo = mais_perto([&](Vec2 tile) { return nova(tile) && tem_monstros(tile); });
    // If no untried place seems inhabited, the nearest untried one still gives him somewhere to
    // go.
    return vivo ? vivo : mais_perto(nova);
}

// Towns, roads and farms are left in peace. Land that was not read yet may hold some.
bool TerraDeCaca::tem_monstros(Vec2 tile) const {
    Mapa& mapa = jogo_.mundo->mapa;
    const int cx = static_cast<int>(tile.x) / mapa.CH, cy = static_cast<int>(tile.y) / mapa.CH;
    // Land not yet read counts as inhabited, so a far goal stands until its piece is read; onde
    // asks again on each call.
    if (!mapa.lido(cx, cy)) return true;
    const Mapa::PedacoRef p = mapa.pedaco(cx, cy);
    if (!p || p->sp.cid != 0 || p->sp.land.size() < Moradores::TERRA_MINIMA) return false;
    // On a strip at the border hardly anybody lives but the neighbours.
    if (p->sp.rid != mapa.regiao_em(tile.x * TILE, tile.y * TILE, true)) return false;
    return std::ranges::any_of(p->sp.land, [&](uint16_t c) {
        // c counts the tiles of the piece row by row: the remainder is the column, the quotient
        // the row.
        return tile.distancia(Vec2(p->x0 + c % mapa.CH, p->y0 + c / mapa.CH)) <= AO_REDOR;
    });
}
