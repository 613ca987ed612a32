// Where the doors of dungeons stand: on free ground or open water, away from towns, farm land and whatever
// stands there already.
#include <algorithm>
#include <cmath>
#include <vector>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/lugares.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/masmorras/regras_masmorras.h"

namespace {

using Porta = RegrasMasmorras::Porta;

// BEIRA keeps the drawn tiles of porta that far inside the region's rectangle.
constexpr int TENTATIVAS = 60, BEIRA = 3;
constexpr int LADO_NO_MAR = 3, LADO_EM_TERRA = 1;  // tiles that must be free on each side
constexpr int BORDA = 4, BORDA_DO_MAR = 6;         // tiles from the edge of the world
constexpr int BUSCA_EM_TERRA = 30, BUSCA_NO_MAR = 40;
constexpr double LONGE_DA_VILA = 6, FORA_DA_VILA = 2, LONGE_DA_AREA = 8, LONGE_DE_COISAS = 64;

// The sewer's way down lies hidden, but in the open.
constexpr int LADO_DO_ESGOTO = 3, BORDA_DO_ESGOTO = 8, BUSCA_DO_ESGOTO = 70;
constexpr double ESGOTO_DA_VILA = 8, ESGOTO_DA_AREA = 6;
// Measures of encoberto, in pixels: how tall a prop must be to matter, how near counts as beside,
// how far in front it is looked for, and how much is added to half its width.
constexpr double ALTO = 40, AO_PE = 2.5 * TILE, NA_FRENTE = 6 * TILE, DE_LADO = 50, MAIS_LARGO = 12 * TILE;

constexpr double VOLTA = 6.2832;  // a full turn, as every game counts it

// The foot is the middle of the tile's lower edge. The region is read one pixel inside the tile
// instead, because that edge already belongs to the row below.
Porta no_tile(Mapa& mapa, int tx, int ty, bool mar) {
    return {tx * TILE + TILE / 2, (ty + 1) * TILE, mar, mapa.regiao_em(tx * TILE + 1, ty * TILE + 1)};
}

// The border is left out on both sides: in a world 100 tiles wide with `borda` 4, `tx` may run
// from 4 to 95.
bool no_mapa(const Mapa& mapa, int tx, int ty, int borda) {
    return tx >= borda && ty >= borda && tx < mapa.largura_tiles() - borda &&
           ty < mapa.altura_tiles() - borda;
}
// So that the square around it lies in one chunk.
bool no_pedaco(const Mapa& mapa, int tx, int ty, int lado) {
    // Were CH 32, a `lado` of 1 would allow remainders 1 to 29. Negative tiles leave a remainder
    // of 0 or less and are refused.
    const auto dentro = [&](int t) { return t % mapa.CH >= lado && t % mapa.CH <= mapa.CH - lado - 2; };
    return dentro(tx) && dentro(ty);
}

// Both the areas and `folga` are measured in tiles here, unlike the pixel distances of ha_coisa.
bool perto_de_area(int tx, int ty, double folga = LONGE_DA_AREA) {
    const Valor areas = Lugares::areas();
    return std::ranges::any_of(
        areas.elementos(), [&](const Valor& a) { return ret_de(a).crescido(folga).contem(Vec2(tx, ty)); });
}

bool ha_coisa(Mapa& mapa, int tx, int ty) {
    const Mapa::PedacoRef p = mapa.pedaco(tx / mapa.CH, ty / mapa.CH);
    // A chunk that cannot be had counts as occupied, so no door is put where the props are
    // unknown.
    if (!p) return true;
    const double x = tx * TILE + TILE / 2, y = (ty + 1) * TILE;
    return std::ranges::any_of(p->props.elementos(), [&](const Valor& c) {
        // A prop without a coordinate is read as standing at 1e9, too far off to block anything.
        return std::abs(c["x"].real(1e9) - x) < LONGE_DE_COISAS &&
               std::abs(c["y"].real(1e9) - y) < LONGE_DE_COISAS;
    });
}

// Does something tall stand beside that tile, or before it and hides it?
bool encoberto(Mapa& mapa, int tx, int ty) {
    const Valor catalogo = dados().obter("assets_catalog")["props"];
    const double x = tx * TILE + TILE / 2, y = (ty + 1) * TILE;
    const auto tapa = [&](const Valor& c) {
        // A positive `dy` puts the prop's foot lower on the screen than the door's, and so in
        // front of it.
        const double dx = std::abs(c["x"].real(1e9) - x), dy = c["y"].real(1e9) - y;
        if (dx > MAIS_LARGO || dy < -AO_PE || dy >= NA_FRENTE) return false;
        const Valor& def = catalogo[c["id"].vista()];
        // Effects and flat props hide nothing, however large they are.
        if (!def.eh_dic() || JS::v(c["fx"]) || JS::v(def["flat"])) return false;
        const double escala = def["scale"].real(1) * c["s"].real(1), alto = def["height"].real() * escala;
        if (alto < ALTO) return false;
        // `dy - alto` is where the prop's top ends. One 100 tall with its foot 60 below reaches 40
        // above the door's foot and hides it; with its foot 120 below, its top stays 20 under and
        // it does not.
        const bool na_frente = dy > -10 && dy - alto < -4 && dx < def["width"].real() * escala / 2 + DE_LADO;
        return na_frente || std::hypot(dx, dy) < AO_PE;
    };
    // The neighbouring chunks are searched too, since a tall prop there can reach over this tile.
    // A chunk that cannot be had is passed over.
    for (int j = -1; j <= 1; ++j)
        for (int i = -1; i <= 1; ++i)
            if (const auto p = mapa.pedaco(tx / mapa.CH + i, ty / mapa.CH + j);
                p && std::ranges::any_of(p->props.elementos(), tapa))
                return true;
    return false;
}

// Ring by ring, the first tile that will do.
template <class F>
std::optional<Porta> em_aneis(Mapa& mapa, int tx0, int ty0, int aneis, bool mar, F quer) {
    for (int r = 0; r <= aneis; ++r) {
        // Ring 0 is the starting tile alone; ring 2 has 16 points.
        const int pontos = std::max(1, 8 * r);
        for (int k = 0; k < pontos; ++k) {
            const double angulo = static_cast<double>(k) / pontos * VOLTA;
            // Points start to the right and turn towards larger `ty`: on ring 1, point 1 rounds to
            // one tile right and one down. The first fit wins, so another order or rounding would
            // move the door.
            const int tx = static_cast<int>(std::round(tx0 + std::cos(angulo) * r)),
                      ty = static_cast<int>(std::round(ty0 + std::sin(angulo) * r));
            if (quer(tx, ty)) return no_tile(mapa, tx, ty, mar);
        }
    }
    return {};
}

bool serve(Mapa& mapa, int tx, int ty, bool mar) {
    const int lado = mar ? LADO_NO_MAR : LADO_EM_TERRA;
    // The chunk test goes first, so `livre` is asked only about squares that lie in one chunk.
    return no_pedaco(mapa, tx, ty, lado) && mapa.livre(tx, ty, lado, mar);
}

}  // namespace

// Each try takes three draws, whatever becomes of it: so all games stay in step.
std::optional<Porta> RegrasMasmorras::porta(Mapa& mapa, std::string_view id, double folga_ms,
                                            const std::function<bool(int tx, int ty)>& lido) {
    if (!aberta(id, folga_ms)) return {};
    const Valor masmorras = dados().obter("masmorras")["masmorras"],
                mundo = dados().obter("world")["regions"], &esta = masmorras[id];
    std::vector<std::pair<std::string, Valor>> regioes;
    // Regions that the world does not know are dropped before drawing, because the first draw is
    // scaled by how many remain.
    for (const Valor& r : esta["regioes"].elementos())
        if (mundo.tem(r.vista())) regioes.emplace_back(r.texto(), mundo[r.vista()]);
    if (regioes.empty()) return {};

    const bool mar = esta["entrada"]["tipo"].vista() == "redemoinho_mar";
    // Cycle and place in the table both enter, so dungeons open together draw different rows:
    // cycle 100 and place 2 give 3100 + 15838 + 1 = 18939.
    Sementeira sorteio(ciclo() * 31 + indice(id) * 7919 + 1);
    const auto tile = [&](const Valor& inicio, const Valor& largura) {
        // A region from tile 100, 50 wide, gives 103 to 146, three tiles clear of either side. The
        // floor of 1 keeps the span positive in a narrow region.
        return static_cast<int>(
            std::floor(inicio.real() + BEIRA + sorteio() * std::max(1.0, largura.real() - 2 * BEIRA)));
    };
    for (int i = 0; i < TENTATIVAS; ++i) {
        const auto& [qual, r] = regioes[static_cast<size_t>(sorteio() * static_cast<double>(regioes.size()))];
        // Separate statements keep the draws in order, `tx` before `ty`.
        const int tx = tile(r["tileX"], r["widthTiles"]);
        const int ty = tile(r["tileY"], r["heightTiles"]);
        // Stops instead of trying on: skipping an unread tile could settle on a later one than
        // games that have read it.
        if (lido && !lido(tx, ty)) return {};
        // The rectangle of a region can hold tiles that belong to another, so the drawn tile's own
        // region is compared.
        if (!no_mapa(mapa, tx, ty, BORDA) || mapa.regiao_em(tx * TILE + 1, ty * TILE + 1) != qual ||
            !serve(mapa, tx, ty, mar))
            continue;
        if (mar || (!Lugares::perto_de_vila(tx, ty, LONGE_DA_VILA) && !perto_de_area(tx, ty) &&
                    !ha_coisa(mapa, tx, ty)))
            return no_tile(mapa, tx, ty, mar);
    }
    return {};
}

std::optional<Porta> RegrasMasmorras::porta_perto(Mapa& mapa, int tx0, int ty0, bool mar) {
    // Nothing is drawn here, so the result rests on the starting tile and the map. It may stand
    // nearer to a town than porta allows, and farm areas are not asked about.
    return em_aneis(mapa, tx0, ty0, mar ? BUSCA_NO_MAR : BUSCA_EM_TERRA, mar, [&](int tx, int ty) {
        return no_mapa(mapa, tx, ty, mar ? BORDA_DO_MAR : BORDA) && serve(mapa, tx, ty, mar) &&
               (mar || (!Lugares::perto_de_vila(tx, ty, FORA_DA_VILA) && !ha_coisa(mapa, tx, ty)));
    });
}

// The look at tall props comes last because it goes through the props of up to nine chunks.
bool RegrasMasmorras::serve_ao_esgoto(Mapa& mapa, int tx, int ty) {
    return no_mapa(mapa, tx, ty, BORDA_DO_ESGOTO) && mapa.livre(tx, ty, LADO_DO_ESGOTO) &&
           !Lugares::perto_de_vila(tx, ty, ESGOTO_DA_VILA) && !perto_de_area(tx, ty, ESGOTO_DA_AREA) &&
           !encoberto(mapa, tx, ty);
}

std::optional<Porta> RegrasMasmorras::esgoto_perto(Mapa& mapa, int tx0, int ty0) {
    return em_aneis(mapa, tx0, ty0, BUSCA_DO_ESGOTO, false,
                    [&](int tx, int ty) { return serve_ao_esgoto(mapa, tx, ty); });
}
