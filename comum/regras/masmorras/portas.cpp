// Where the doors of dungeons stand: on free ground or open water, away from towns, farm land and whatever
// stands there already.
#include <algorithm>
#include <cmath>
#include <vector>

#include "comum/dados.h"
#include "comum/lugares.h"
#include "comum/mapa.h"
#include "comum/medidas.h"
#include "comum/regras/masmorras/regras_masmorras.h"

namespace {

using Porta = RegrasMasmorras::Porta;

constexpr int T = TILE, TENTATIVAS = 60, BEIRA = 3;
constexpr int LADO_NO_MAR = 3, LADO_EM_TERRA = 1;  // tiles that must be free on each side
constexpr int BORDA = 4, BORDA_DO_MAR = 6;         // tiles from the edge of the world
constexpr int BUSCA_EM_TERRA = 30, BUSCA_NO_MAR = 40;
constexpr double LONGE_DA_VILA = 6, FORA_DA_VILA = 2, LONGE_DA_AREA = 8, LONGE_DE_COISAS = 64;
constexpr double VOLTA = 6.2832;  // a full turn, as every game counts it

Porta no_tile(Mapa& mapa, int tx, int ty, bool mar) {
    return {tx * T + T / 2.0, ty * T + T * 1.0, mar, mapa.regiao_em(tx * T + 1, ty * T + 1)};
}

bool no_mapa(const Mapa& mapa, int tx, int ty, int borda) {
    return tx >= borda && ty >= borda && tx < mapa.largura_tiles() - borda &&
           ty < mapa.altura_tiles() - borda;
}
// So that the square around it lies in one chunk.
bool no_pedaco(const Mapa& mapa, int tx, int ty, int lado) {
    const auto dentro = [&](int t) { return t % mapa.CH >= lado && t % mapa.CH <= mapa.CH - lado - 2; };
    return dentro(tx) && dentro(ty);
}

bool perto_de_area(int tx, int ty) {
    const Valor areas = Lugares::areas();
    return std::ranges::any_of(areas.elementos(), [&](const Valor& a) {
        const double x = a["x"].real() - LONGE_DA_AREA, y = a["y"].real() - LONGE_DA_AREA;
        return tx >= x && ty >= y && tx < x + a["w"].real() + 2 * LONGE_DA_AREA &&
               ty < y + a["h"].real() + 2 * LONGE_DA_AREA;
    });
}

bool ha_coisa(Mapa& mapa, int tx, int ty) {
    const Mapa::PedacoRef p = mapa.pedaco(tx / mapa.CH, ty / mapa.CH);
    if (!p) return true;
    const double x = tx * T + T / 2.0, y = ty * T + T * 1.0;
    return std::ranges::any_of(p->props.elementos(), [&](const Valor& c) {
        return std::abs(c["x"].real(1e9) - x) < LONGE_DE_COISAS &&
               std::abs(c["y"].real(1e9) - y) < LONGE_DE_COISAS;
    });
}

bool serve(Mapa& mapa, int tx, int ty, bool mar) {
    const int lado = mar ? LADO_NO_MAR : LADO_EM_TERRA;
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
    for (const Valor& r : esta["regioes"].elementos())
        if (mundo.tem(r.vista())) regioes.emplace_back(r.texto(), mundo[r.vista()]);
    if (regioes.empty()) return {};

    const bool mar = esta["entrada"]["tipo"].vista() == "redemoinho_mar";
    Sementeira sorteio(ciclo() * 31 + indice(id) * 7919 + 1);
    const auto tile = [&](const Valor& inicio, const Valor& largura) {
        return static_cast<int>(
            std::floor(inicio.real() + BEIRA + sorteio() * std::max(1.0, largura.real() - 2 * BEIRA)));
    };
    for (int i = 0; i < TENTATIVAS; ++i) {
        const auto& [qual, r] = regioes[static_cast<size_t>(sorteio() * static_cast<double>(regioes.size()))];
        const int tx = tile(r["tileX"], r["widthTiles"]);
        const int ty = tile(r["tileY"], r["heightTiles"]);
        if (lido && !lido(tx, ty)) return {};
        if (!no_mapa(mapa, tx, ty, BORDA) || mapa.regiao_em(tx * T + 1, ty * T + 1) != qual ||
            !serve(mapa, tx, ty, mar))
            continue;
        if (mar || (!Lugares::perto_de_vila(tx, ty, LONGE_DA_VILA) && !perto_de_area(tx, ty) &&
                    !ha_coisa(mapa, tx, ty)))
            return no_tile(mapa, tx, ty, mar);
    }
    return {};
}

// Ring by ring.
std::optional<Porta> RegrasMasmorras::porta_perto(Mapa& mapa, int tx0, int ty0, bool mar) {
    for (int r = 0; r <= (mar ? BUSCA_NO_MAR : BUSCA_EM_TERRA); ++r) {
        const int pontos = std::max(1, 8 * r);
        for (int k = 0; k < pontos; ++k) {
            const double angulo = static_cast<double>(k) / pontos * VOLTA;
            const int tx = static_cast<int>(std::round(tx0 + std::cos(angulo) * r)),
                      ty = static_cast<int>(std::round(ty0 + std::sin(angulo) * r));
            if (!no_mapa(mapa, tx, ty, mar ? BORDA_DO_MAR : BORDA) || !serve(mapa, tx, ty, mar)) continue;
            if (mar || (!Lugares::perto_de_vila(tx, ty, FORA_DA_VILA) && !ha_coisa(mapa, tx, ty)))
                return no_tile(mapa, tx, ty, mar);
        }
    }
    return {};
}
