/*
 * Builds the ground of the world from the outlines in the plan: water, ridges and bridges by
 * corner, regions by tile. The constructor does it in a fixed order: shapes are drawn, bent by
 * noise, freed of specks and laid over one another, and only then is each tile given to a region.
 * The noise has fixed seeds, so the same plan gives the same world. Later questions about wet and
 * dry read the finished `agua` alone.
 */
#include "ferramentas/mapa/mundo/terreno.h"

#include <array>
#include <cmath>
#include <limits>

#include "ferramentas/base/paralelo.h"
#include "ferramentas/mapa/mundo/cantos.h"
#include "ferramentas/mapa/mundo/medidas.h"
#include "ferramentas/mapa/mundo/ruido.h"

namespace {

constexpr int W = LARGURA_MUNDO + 1, H = ALTURA_MUNDO + 1;  // corners
constexpr int MENOR_TERRA = 3600, MENOR_POCA = 3600;        // tiles: smaller specks of land or sea vanish

// Moves a point by noise of several sizes: straight outlines become bays and capes.
class Torcao {
  public:
    // Four layers with knots 96, 40, 16 and 8 tiles apart. Strengths 10 and 5 become 20, 10, 10
    // and 6, so a point moves by 46 at most. Each Torcao uses `semente` to `semente` + 3; two of
    // them need seeds at least four apart to share no layer.
    Torcao(uint32_t semente, double grande, double pequena)
        : partes_{{{Ruido(semente, 96), grande * 2},
                   {Ruido(semente + 1, 40), grande},
                   {Ruido(semente + 2, 16), pequena * 2},
                   {Ruido(semente + 3, 8), pequena * 1.2}}} {}

    double em(double x, double y) const {
        double soma = 0;
        for (const auto& [ruido, forca] : partes_) soma += ruido.em(x, y) * forca;
        return soma;
    }

  private:
    std::array<std::pair<Ruido, double>, 4> partes_;
};

void encher(Mascara& m, const std::vector<Ponto>& p) {
    // Row by row: finds where the outline crosses the row, sorts the crossings and fills from
    // first to second, third to fourth. The edge from 0, 0 to 10, 10 crosses row 4 at x = 4.
    for (int y = 0; y < H; ++y) {
        std::vector<double> cortes;
        // An edge counts when exactly one end lies below the row. So level edges, which would
        // divide by zero, are left out, and the crossings of a closed outline come in pairs.
        for (size_t i = 0, j = p.size() - 1; i < p.size(); j = i++)
            if ((p[i].y > y) != (p[j].y > y))
                cortes.push_back(p[i].x + (y - p[i].y) * (p[j].x - p[i].x) / (p[j].y - p[i].y));
        std::sort(cortes.begin(), cortes.end());
        for (size_t k = 0; k + 1 < cortes.size(); k += 2)
            for (int x = std::max(0, static_cast<int>(std::ceil(cortes[k]))); x <= cortes[k + 1] && x < W;
                 ++x)
                m.em(x, y) = 1;
    }
}

void elipse(Mascara& m, Ponto c, double rx, double ry) {
    for (int y = static_cast<int>(c.y - ry); y <= c.y + ry; ++y)
        for (int x = static_cast<int>(c.x - rx); x <= c.x + rx; ++x)
            if (std::pow((x - c.x) / rx, 2) + std::pow((y - c.y) / ry, 2) <= 1) m.por(x, y, 1);
}

Mascara desenhar(const Plano& plano, std::string_view tipo) {
    Mascara m(W, H);
    for (const Contorno& c : plano.contornos) {
        if (c.tipo != tipo) continue;
        if (tipo == "terra" || tipo == "lago") {
            encher(m, c.pontos);
        } else if (tipo == "ilhota") {
            // The first point is the middle; a width of 20 gives 10 to each side and 8 up and
            // down.
            elipse(m, c.pontos[0], c.largura / 2, c.largura / 2.5);
        } else {
            for (const Ponto& p : curva(c.pontos)) elipse(m, p, c.largura / 2, c.largura / 2);
        }
    }
    return m;
}

Mascara torcida(const Mascara& m, const Grade<Ponto>& desvio, double forca) {
    Mascara t(W, H);
    // Each target corner asks the old mask where it came from, so the bending leaves no holes. A
    // row writes only to itself, which lets rows run side by side.
    para_cada_em_paralelo(H, [&](size_t y) {
        for (int x = 0; x < W; ++x) {
            const Ponto d = desvio.em(x, static_cast<int>(y));
            t.em(x, static_cast<int>(y)) = m.perto(static_cast<int>(std::lround(x + d.x * forca)),
                                                   static_cast<int>(std::lround(y + d.y * forca)));
        }
    });
    return t;
}

// Numbers the connected parts of a mask from 1 and drops those smaller than `menor` corners.
Grade<uint16_t> partes(Mascara& m, int menor) {
    Grade<uint16_t> numero(W, H);
    std::vector<std::pair<int, int>> pilha, casas;
    uint16_t vistas = 0;
    for (int y0 = 0; y0 < H; ++y0)
        for (int x0 = 0; x0 < W; ++x0) {
            if (!m.em(x0, y0) || numero.em(x0, y0)) continue;
            // Numbered when put on the pile, not when taken off, so no corner is piled twice.
            numero.em(x0, y0) = ++vistas;
            pilha = {{x0, y0}}, casas.clear();
            while (!pilha.empty()) {
                const auto [x, y] = pilha.back();
                pilha.pop_back();
                casas.push_back({x, y});
                for (auto [a, b] : {std::pair{x + 1, y}, {x - 1, y}, {x, y + 1}, {x, y - 1}})
                    if (m.dentro(a, b) && m.em(a, b) && !numero.em(a, b))
                        numero.em(a, b) = vistas, pilha.push_back({a, b});
            }
            if (static_cast<int>(casas.size()) >= menor) continue;
            for (auto [x, y] : casas) m.em(x, y) = 0, numero.em(x, y) = 0;
            // The number goes to the next part, so the numbers have no gaps.
            --vistas;
        }
    return numero;
}

// Firm ground behind every pier and deep water before it, wide enough for the greatest ship.
void dragar_portos(const Plano& plano, Mascara& terra) {
    for (const Lugar& l : plano.lugares) {
        if (l.tipo != "porto") continue;
        const double cx = l.x + l.w / 2.0;
        for (int y = l.y - 14; y <= l.y + 38; ++y)
            for (int x = l.x - 14; x <= l.x + 30; ++x) {
                auto dentro = [&](double my, double rx, double ry) {
                    return std::pow((x - cx) / rx, 4) + std::pow((y - my) / ry, 4) < 1;
                };
                // Water is asked first and wins where both would fit. With l.y = 100 the middle
                // column gets water in rows 103 to 135 and land in rows 91 to 101.
                if (dentro(l.y + 19.0, 17, 17))
                    terra.por(x, y, 0);
                else if (dentro(l.y - 4.0, 14, 6))
                    terra.por(x, y, 1);
            }
    }
}

Grade<uint16_t> distancia_do_mar(const Grade<Agua>& agua, const Mascara& ponte) {
    // Serves as the cap and as the mark of a corner not yet reached. The wave starts from open
    // sea, not from bridge corners, and gives 1 to 59, one straight step at a time.
    constexpr uint16_t LONGE = 60;
    Grade<uint16_t> d(W, H, LONGE);
    std::vector<std::pair<int, int>> frente;
    for (int y = 0; y < H; ++y)
        for (int x = 0; x < W; ++x)
            if (agua.em(x, y) == Agua::Mar && !ponte.em(x, y)) d.em(x, y) = 0, frente.push_back({x, y});
    for (uint16_t passo = 1; passo < LONGE && !frente.empty(); ++passo) {
        std::vector<std::pair<int, int>> nova;
        for (auto [x, y] : frente)
            for (auto [a, b] : {std::pair{x + 1, y}, {x - 1, y}, {x, y + 1}, {x, y - 1}})
                if (d.dentro(a, b) && d.em(a, b) == LONGE) d.em(a, b) = passo, nova.push_back({a, b});
        frente = std::move(nova);
    }
    return d;
}

}  // namespace

Terreno::Terreno(const Plano& plano) : agua(W, H, Agua::Seco), regiao(LARGURA_MUNDO, ALTURA_MUNDO) {
    // One shift for each corner, shared by the shapes below: full for the land, 0.4 of it for the
    // others, none for bridges.
    Grade<Ponto> costa(W, H);
    {
        const Torcao vertical(11, 10, 5), horizontal(31, 10, 5);
        para_cada_em_paralelo(H, [&](size_t y) {
            for (int x = 0; x < W; ++x)
                costa.em(x, static_cast<int>(y)) = {horizontal.em(x, y), vertical.em(x, y)};
        });
    }
    Mascara terra = torcida(desenhar(plano, "terra"), costa, 1);
    // Only the clearing is wanted here, not the numbers. Small lands go first, then small seas
    // turn to land.
    partes(terra, MENOR_TERRA);
    Mascara mar = oposta(terra);
    partes(mar, MENOR_POCA);
    terra = limpa(oposta(mar));
    // Comes after the clearing, which could otherwise undo the harbour basins.
    dragar_portos(plano, terra);
    // Counted anew, as the dredging can cut land apart. Islets aren't drawn into `terra`, so out
    // at sea they keep number 0.
    const Grade<uint16_t> massa = partes(terra, 1);
    const Mascara ilhota = limpa(torcida(desenhar(plano, "ilhota"), costa, 0.4));
    const Mascara lago = limpa(torcida(desenhar(plano, "lago"), costa, 0.4));
    const Mascara rio = limpa(torcida(desenhar(plano, "rio"), costa, 0.4));
    serra = torcida(desenhar(plano, "serra"), costa, 0.4);
    ponte = desenhar(plano, "ponte");

    for (int y = 0; y < H; ++y)
        for (int x = 0; x < W; ++x) {
            const bool chao = terra.em(x, y) || ilhota.em(x, y);
            Agua& a = agua.em(x, y);
            if (!chao)
                a = Agua::Mar;
            else if (lago.em(x, y))
                a = Agua::Lago;
            else if (rio.em(x, y))
                a = Agua::Rio;
            // Bridges remain only over the sea, ridges only on dry ground.
            if (chao) ponte.em(x, y) = 0;
            if (!chao || a != Agua::Seco) serra.em(x, y) = 0;
        }
    do_mar = distancia_do_mar(agua, ponte);
    for (size_t i = 0; i < ponte.dados().size(); ++i)
        if (ponte.dados()[i]) agua.dados()[i] = Agua::Seco;

    // A tile belongs to the nearest seed on its own land mass; islets belong to the sea round them.
    const Torcao vertical(51, 19, 6), horizontal(71, 19, 6);
    std::vector<uint16_t> casa;
    for (const Regiao& r : plano.regioes)
        casa.push_back(r.mar() ? 0
                               : massa.perto(static_cast<int>(r.semente.x), static_cast<int>(r.semente.y)));
    para_cada_em_paralelo(ALTURA_MUNDO, [&](size_t linha) {
        const int y = static_cast<int>(linha);
        for (int x = 0; x < LARGURA_MUNDO; ++x) {
            uint16_t onde = 0;
            bool passagem = false;
            for (auto [a, b] : {std::pair{x, y}, {x + 1, y}, {x, y + 1}, {x + 1, y + 1}}) {
                onde = std::max(onde, massa.em(a, b));
                passagem = passagem || ponte.em(a, b);
            }
            const double px = x + horizontal.em(x, y), py = y + vertical.em(x, y);
            // A speck of land where no town stands counts to the sea as well.
            const bool ermo = !passagem && std::find(casa.begin(), casa.end(), onde) == casa.end();
            double melhor = std::numeric_limits<double>::max();
            for (size_t i = 0; i < plano.regioes.size(); ++i) {
                const Regiao& r = plano.regioes[i];
                // A bridge tile may go to any land region, whatever its mass; other land only to
                // regions whose seed stands on the same mass.
                const bool serve =
                    r.mar() ? !passagem && (!onde || ermo) : passagem || (onde && onde == casa[i]);
                if (!serve) continue;
                // `peso` lets a region reach further: at 100 tiles with 20 it counts 80 and wins
                // over one at 85 with 0.
                const double d = std::hypot(px - r.semente.x, py - r.semente.y) - r.peso;
                if (d < melhor) melhor = d, regiao.em(x, y) = static_cast<uint8_t>(i);
            }
        }
    });
    // A town lies whole in its own region.
    for (const Vila& v : plano.vilas)
        for (int y = v.y - v.metade - 3; y <= v.y + v.metade + 3; ++y)
            for (int x = v.x - v.metade - 3; x <= v.x + v.metade + 3; ++x)
                if (!plano.regioes[regiao.perto(x, y)].mar())
                    regiao.por(x, y, static_cast<uint8_t>(plano.regiao(v.id) - plano.regioes.data()));
}

bool Terreno::molhado(int tx, int ty) const {
    // One wet corner is still shore; two make the tile wet.
    int n = 0;
    for (auto [a, b] : {std::pair{tx, ty}, {tx + 1, ty}, {tx, ty + 1}, {tx + 1, ty + 1}})
        n += agua.perto(a, b) != Agua::Seco;
    return n >= 2;
}

bool Terreno::seco_em_volta(int tx, int ty, int raio) const {
    // These are corners, hence the + 1: around tile 10 with `raio` 2 they go from 8 to 13.
    for (int y = ty - raio; y <= ty + raio + 1; ++y)
        for (int x = tx - raio; x <= tx + raio + 1; ++x)
            if (agua.perto(x, y) != Agua::Seco) return false;
    return true;
}
