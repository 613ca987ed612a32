// The two pictures of the map window: the regions in plain numbers, and the world as a painter would see it
// from above.
#include <algorithm>
#include <array>
#include <cmath>

#include "ferramentas/arte_mundo/arte/chao.h"
#include "ferramentas/base/paleta.h"
#include "ferramentas/base/paralelo.h"
#include "ferramentas/mapa/mundo/chao.h"
#include "ferramentas/mapa/mundo/medidas.h"
#include "ferramentas/mapa/mundo/ruido.h"
#include "ferramentas/mapa/mundo/tabelas.h"

namespace {

constexpr int TILES_POR_PONTO = 2;  // of the region picture

// `n` is not checked, so callers must keep it within the colours of the ramp.
Cor8 cor(std::string_view rampa, int n) {
    return paleta()[static_cast<size_t>(indice_rampa(rampa))].cores[static_cast<size_t>(n)];
}

// `t` runs from 0, all `a`, to 1, all `b`: 100 and 200 at 0.25 give 125. The result is opaque
// whatever the alpha of the two.
Cor8 misturar(Cor8 a, Cor8 b, double t) {
    auto m = [t](uint8_t x, uint8_t y) { return static_cast<uint8_t>(std::lround(x + (y - x) * t)); };
    return {m(a.r, b.r), m(a.g, b.g), m(a.b, b.b), 255};
}

// Three tones of a ground, dark to light.
std::array<Cor8, 3> tons(std::string_view chao) {
    const arte::Cor c = arte::cor_do_chao(chao);
    return {arte::cor8(arte::mais_escura(c)), arte::cor8(c), arte::cor8(arte::mais_clara(c))};
}

// Paints the world with one pixel for a tile, in layers that cover each other. It holds a
// reference to the Cenario, which must outlive it.
class Pintor {
  public:
    explicit Pintor(const Cenario& c) : c_(c), tela_(LARGURA_MUNDO, ALTURA_MUNDO) {
        for (const arte::Chao& g : arte::chaos()) tons_.push_back(tons(g.nome));
    }

    // The order is the stacking: ways cover ground, trees and houses cover ways. The picture is
    // moved out at the end, so a Pintor can paint only once.
    Imagem pintar() {
        agua_e_chao();
        estradas();
        coisas();
        return std::move(tela_);
    }

  private:
    void agua_e_chao() {
        const Ruido largo(901, 30), fino(902, 7);
        // Shallow water follows the coast in bands.
        Mascara terra(LARGURA_MUNDO / 2, ALTURA_MUNDO / 2);
        // Works at half size, one cell for 2 by 2 tiles. Lakes and rivers count as land here, so
        // the bands start only where the sea ends.
        for (int y = 0; y < terra.altura(); ++y)
            for (int x = 0; x < terra.largura(); ++x)
                terra.em(x, y) = c_.terreno.agua.em(x * 2, y * 2) != Agua::Mar;
        // 40 means not reached; the spreading below writes 1 to 39, and land gets 0.
        Grade<uint8_t> fundo(terra.largura(), terra.altura(), 40);
        std::vector<std::pair<int, int>> frente, nova;
        for (int y = 0; y < terra.altura(); ++y)
            for (int x = 0; x < terra.largura(); ++x)
                if (terra.em(x, y)) fundo.em(x, y) = 0, frente.push_back({x, y});
        for (uint8_t d = 1; d < 40; ++d, frente.swap(nova)) {
            nova.clear();
            for (auto [x, y] : frente)
                for (int k = 0; k < 9; ++k) {
                    // Odd `k` are the four sides, even ones the corners and, at 4, the cell
                    // itself. Corners count only when `d` is odd, so the cell two across and two
                    // down is reached at 3, close to its true distance of 2.8.
                    if (k % 2 == 0 && (k == 4 || d % 2 == 0))
                        continue;  // diagonals every other step: nearly round
                    const int a = x + k % 3 - 1, b = y + k / 3 - 1;
                    // Only untouched cells are taken, so each keeps its smallest distance and
                    // enters the front once.
                    if (fundo.dentro(a, b) && fundo.em(a, b) == 40)
                        fundo.em(a, b) = d, nova.push_back({a, b});
                }
        }
        // The place of the region in `regioes` is the number that the terrain stores for its
        // tiles, so the two compare directly. The plan must hold this region.
        const auto sem_farol = static_cast<uint8_t>(c_.plano.regiao("REG_MAR_87") - c_.plano.regioes.data());
        // Each row writes only its own pixels and reads maps that are already finished, so rows
        // need no lock.
        para_cada_em_paralelo(ALTURA_MUNDO, [&](size_t linha) {
            const int y = static_cast<int>(linha);
            for (int x = 0; x < LARGURA_MUNDO; ++x) {
                Cor8& p = tela_.em(x, y);
                const double grao = 0.6 * fino.em(x, y) + 0.7 * largo.em(x, y);
                const Agua a = c_.terreno.agua.em(x, y);
                if (a == Agua::Mar) {
                    // The noise, at most about 1.3 either way, frays the edges of the bands: a
                    // cell at distance 4 gets tone 3 with `grao` at 1 and tone 5 with it at -1.
                    const double d = fundo.perto(x / 2, y / 2) + 3 * grao;
                    double breu = 0;  // the light fades out of the water, not at a line
                    // Looks at 5 by 5 places, 34 tiles apart, up to 68 tiles away each way. With
                    // 10 of the 25 in the region, 0.152 of violet is mixed in; with all, 0.38.
                    for (int k = 0; k < 25; ++k)
                        breu +=
                            c_.terreno.regiao.perto(x + (k % 5 - 2) * 34, y + (k / 5 - 2) * 34) == sem_farol;
                    const int tom = d < 2 ? 5 : d < 5 ? 4 : d < 11 ? 3 : d < 22 ? 2 : 1;
                    p = misturar(cor("sea", tom), cor("violet", 1), breu / 25 * 0.38);
                    continue;
                }
                // Water other than sea gets one flat tone, with no depth.
                if (a != Agua::Seco) {
                    p = cor("sea", 3);
                    continue;
                }
                const auto& t = tons_[c_.chao.em(x, y)];
                // Cuts the noise into three tones, the middle one from -1/3 to 1/3. The clamp
                // catches values beyond 1, where 1.3 would give 3. Mixing half of the middle tone
                // back in then softens the grain.
                p = t[static_cast<size_t>(std::clamp(static_cast<int>((grao + 1) * 1.5), 0, 2))];
                p = misturar(t[1], p, 0.5);
                if (x < LARGURA_MUNDO && c_.encosta.em(x, y))
                    p = cor("stone", 3);
                else if (y && c_.encosta.em(x, y - 1))
                    p = cor("stone", 2);
            }
        });
    }

    // As it looks in the world.
    static Cor8 da_via(Via v) {
        // Kinds without a case share the last sand tone. Tiles with no way do not come here, as
        // estradas sorts them out first.
        switch (v) {
            case Via::Terra: return cor("sand", 2);
            case Via::Pedra: return cor("sand", 3);
            case Via::Gelo: return cor("snow", 3);
            case Via::Nevada: return cor("snow", 4);
            case Via::Cinza: return cor("ink", 3);
            case Via::Barro: return cor("skinA", 3);
            case Via::Laje: return cor("stone", 3);
            default: return cor("sand", 4);
        }
    }

    void estradas() {
        for (int y = 0; y < ALTURA_MUNDO; ++y)
            for (int x = 0; x < LARGURA_MUNDO; ++x) {
                const Via v = c_.via.em(x, y);
                auto larga = [&](int i, int j) { return c_.via.perto(x + i, y + j) == v; };
                // Earth counts as a field where it also lies two tiles to both sides and one above
                // and below. A patch of 5 by 3 gets one such tile in its centre, while a path two
                // tiles wide gets none. Odd and even rows differ, which draws furrows.
                if (v == Via::Terra && larga(-2, 0) && larga(2, 0) && larga(0, -1) && larga(0, 1))
                    tela_.em(x, y) =
                        misturar(cor("wood", 5), cor("grass", 4), y % 2 ? 0.6 : 0.25);  // a field
                else if (v != Via::Nenhuma)
                    tela_.em(x, y) = da_via(v);
                else if (c_.tem(x, y, PASSARELA))
                    tela_.em(x, y) = cor("wood", 4);
            }
    }

    void coisas() {
        std::vector<const Coisa*> ordem;
        for (const Coisa& k : c_.coisas) ordem.push_back(&k);
        // Things farther south are painted later and cover those behind them. The stable sort
        // keeps the list's order for equal `y`, so the picture does not vary between runs.
        std::stable_sort(ordem.begin(), ordem.end(),
                         [](const Coisa* a, const Coisa* b) { return a->y < b->y; });
        for (const Coisa* k : ordem) {
            const int x = k->x / PONTOS_TILE, y = k->y / PONTOS_TILE;
            if (k->objeto->categoria == "arvore")
                arvore(x, y, k->objeto->familia);
            else if (k->objeto->categoria == "construcao")
                casa(x, y, *k->objeto);
        }
    }

    // The first match decides, so the order of the tests matters: a family with both SECA and ROSA
    // in its name turns out ink. `n` is the middle tone of a 2 by 2 blot, with n + 1 at the upper
    // left and n - 1 at the lower right.
    void arvore(int x, int y, std::string_view familia) {
        std::string_view r = "grass";
        int n = 2;
        if (familia.find("PINHEIRO_NEVE") != familia.npos || familia.find("MAR") != familia.npos)
            r = "teal", n = 1;
        else if (familia.find("SANGUE") != familia.npos)
            r = "rose", n = 1;
        else if (familia.find("VIOLETA") != familia.npos)
            r = "violet", n = 3;
        else if (familia.find("SECA") != familia.npos || familia.find("CINZA") != familia.npos)
            r = "ink", n = 2;
        else if (familia.find("SALGUEIRO") != familia.npos)
            r = "moss", n = 1;
        else if (familia.find("ROSA") != familia.npos)
            r = "rose", n = 3;
        else if (familia.find("OUTONO") != familia.npos)
            r = "ember", n = 3;
        tela_.pintar(x, y - 1, cor(r, n + 1)), tela_.pintar(x + 1, y - 1, cor(r, n));
        tela_.pintar(x, y, cor(r, n)), tela_.pintar(x + 1, y, cor(r, std::max(0, n - 1)));
    }

    void casa(int x, int y, const arte::Objeto& o) {
        const auto p = Cenario::pegada(o, x, y);
        const std::string_view r = o.cultura == "rerez"     ? "ember"
                                   : o.cultura == "vyrthen" ? "ink"
                                   : o.cultura == "zavivu"  ? "sea"
                                                            : "gold";
        const bool muro = o.familia.starts_with("MUR_");
        // Both ends of the footprint belong to it. A house three rows deep gets tone 4, tone 3 and
        // a sand front; one row deep, it shows only the front, since that is tested before the
        // roof.
        for (int j = p.y0; j <= p.y1; ++j)
            for (int i = p.x0; i <= p.x1; ++i)
                tela_.pintar(i, j,
                             muro        ? cor("stone", 3)
                             : j == p.y1 ? cor("sand", 5)
                                         : cor(r, j == p.y0 ? 4 : 3));
    }

    const Cenario& c_;
    Imagem tela_;
    // Indexed by the ground number in `c_.chao`, so it must keep the order of arte::chaos().
    std::vector<std::array<Cor8, 3>> tons_;
};

}  // namespace

// In the region picture red is the region's index plus one, and blue tells sea (255), other water
// (128) and dry land (0). The index must stay below 255, or red wraps round to 0.
void gravar_retratos(const Cenario& c, const std::string& saida) {
    Imagem regioes(LARGURA_MUNDO / TILES_POR_PONTO, ALTURA_MUNDO / TILES_POR_PONTO);
    for (int y = 0; y < regioes.altura(); ++y)
        for (int x = 0; x < regioes.largura(); ++x) {
            // Only the upper left tile of each 2 by 2 block is read: point (10, 7) shows tile (20,
            // 14).
            const int tx = x * TILES_POR_PONTO, ty = y * TILES_POR_PONTO;
            const Agua a = c.terreno.agua.em(tx, ty);
            regioes.em(x, y) = {static_cast<uint8_t>(c.terreno.regiao.em(tx, ty) + 1), 0,
                                static_cast<uint8_t>(a == Agua::Mar    ? 255
                                                     : a == Agua::Seco ? 0
                                                                       : 128),
                                255};
        }
    gravar_imagem(regioes, saida + "/assets/mapa/regioes.png");
    gravar_imagem(Pintor(c).pintar(), saida + "/assets/mapa/mundo.png");
}
