/*
 * Roads are found by a cheapest-way search over cells of two tiles and then turned into soft lines
 * of points. The constructor weighs the ground and opens the streets that leave each town; after
 * that, ways between towns are laid first, then those to ports, then footpaths. Each new way is
 * marked on a mask that makes it cheaper for later searches, so ways run together and just the
 * stretches that are not yet road are added. Bridges are noted while a line is rounded. A way that
 * cannot be found is named in the list of failures and the work goes on.
 */
#include "ferramentas/mapa/mundo/estradas.h"

#include <array>
#include <cmath>
#include <limits>
#include <optional>
#include <queue>

#include "ferramentas/mapa/mundo/cantos.h"
#include "ferramentas/mapa/mundo/medidas.h"
#include "ferramentas/mapa/mundo/ruido.h"

namespace {

constexpr int CASA = 2;  // tiles a cell of the search
constexpr int CW = LARGURA_MUNDO / CASA, CH = ALTURA_MUNDO / CASA;
constexpr float FECHADO = std::numeric_limits<float>::infinity();
// A river step of n cells costs CUSTO_PONTE + 3n, so 3 cells cost 18, or 5.4 where a road already
// crosses. GANHO_ESTRADA also scales the search's guess of the way still to go, so changing it
// alters both.
constexpr float CUSTO_SERRA = 7, CUSTO_PONTE = 9, GANHO_ESTRADA = 0.3F;
// Counted from bank to bank: at 8, up to 7 closed cells may lie between the two.
constexpr int MAIOR_PONTE = 8;        // cells
constexpr double ENTRE_PONTOS = 6.0;  // tiles from one vertex to the next
constexpr double BALANCO = 7;         // tiles that a road swings to either side
constexpr size_t MAIS_PERTO = 40;     // road points that a footpath may aim at
constexpr int DESVIO_VILA = 22;       // tiles round a town that other towns' roads would rather not cross
constexpr int FOLGA_VILA = 3;         // tiles between a town's edge and where its road begins

struct Casa {
    int x = 0, y = 0;
    bool operator==(const Casa&) const = default;
};

// Points outside the world fall into the nearest border cell, so the result can index the grids
// without a further check.
Casa casa_de(Ponto p) {
    return {std::clamp(static_cast<int>(p.x) / CASA, 0, CW - 1),
            std::clamp(static_cast<int>(p.y) / CASA, 0, CH - 1)};
}
// Cell 3 covers x from 6 to 8, so its middle is 7.
Ponto meio(Casa c) { return {c.x * CASA + 1.0, c.y * CASA + 1.0}; }

// A way out of a town: the street from its square to the edge.
struct Saida {
    // The points run from the square outwards, and the rest of the code relies on that: rua.back()
    // is where a road takes over. Streets that no way has used are left out of the result.
    std::string vila;
    std::vector<Ponto> rua;
    bool usada = false;
};

// Good for one run: tracar() moves the result out. It keeps references to the plan and the
// terrain, so both must outlive it.
class Tracador {
  public:
    Tracador(const Plano& plano, const Terreno& terreno)
        : plano_(plano), terreno_(terreno), custo_(CW, CH), via_(CW, CH) {
        // The ground must be weighed first, since abrir_saidas drops a street that ends in a
        // closed cell.
        pesar_chao();
        for (const Vila& v : plano.vilas) abrir_saidas(v);
    }

    Estradas tracar() {
        // Towns come before footpaths because a footpath aims at points of roads already laid;
        // with none there it would count as a failure.
        for (const Vila& v : plano_.vilas)
            for (const std::string& outra : v.estradas) ligar_vilas(v.id, outra);
        for (const Vila& v : plano_.vilas)
            if (const Lugar* porto = plano_.porto_de(v.id))
                ligar(v.id, {porto->x + 8.0, porto->y - 3.0}, porto->nome, false);
        for (const Lugar& l : plano_.lugares) {
            if (l.fazenda()) ligar("", {l.x + l.w / 2.0, l.y + l.h + 3.0}, l.id, true);
            if (l.tipo == "arena") ligar("", {l.x + l.w + 3.0, l.y + l.h / 2.0}, l.id, true);
            const bool na_vila = std::any_of(plano_.vilas.begin(), plano_.vilas.end(),
                                             [&](const Vila& v) { return v.contem(l.x, l.y); });
            if (l.tipo == "marco" && !na_vila && l.nome != "O Campo da Arena")
                ligar("", {l.x + 0.0, l.y + 1.0}, l.nome, true);
            if (l.tipo == "acampamento") ligar("", {l.x + 0.0, l.y + 5.0}, l.nome, true);
        }
        // Gates wait until all the ways are laid, since each one joins the nearest vertex found at
        // that time.
        for (const Lugar& l : plano_.lugares)
            if (l.fazenda()) abrir_porteira({l.x + l.w / 2.0, l.y + l.h + 1.0});
        // Added last, so that while footpaths look for a road to join they do not see the streets
        // inside towns.
        for (const Saida& s : saidas_)
            if (s.usada) feito_.todas.push_back({s.vila, "rede", s.rua, false});
        return std::move(feito_);
    }

  private:
    void pesar_chao() {
        const Ruido capricho(91, 46), detalhe(92, 14);
        for (int y = 0; y < CH; ++y)
            for (int x = 0; x < CW; ++x) {
                float c = 1;
                // Three by three corners: the cell's two tiles and the edge it shares with the
                // next cell. Water on a shared edge thus closes the cells on both sides.
                for (auto [a, b] :
                     {std::pair{0, 0}, {1, 0}, {2, 0}, {0, 1}, {1, 1}, {2, 1}, {0, 2}, {1, 2}, {2, 2}}) {
                    const int px = x * CASA + a, py = y * CASA + b;
                    // Once a cell is closed it stays so: the std::max of a later mountain corner
                    // cannot bring infinity down again.
                    if (terreno_.agua.perto(px, py) != Agua::Seco)
                        c = FECHADO;
                    else if (terreno_.serra.perto(px, py))
                        c = std::max(c, CUSTO_SERRA);
                }
                // A road keeps away from the water's edge.
                if (c < FECHADO && !terreno_.seco_em_volta(x * CASA, y * CASA, 4)) c += 1.5F;
                // Two noises, a broad and a fine one, make even ground uneven in price so that
                // roads bend. Where both are 0 the factor is 2.7: open ground costs 2.7 and a
                // mountain cell away from water 18.9.
                custo_.em(x, y) = c * static_cast<float>(1 + 0.8 * (capricho.em(x * CASA, y * CASA) + 1) +
                                                         0.9 * (detalhe.em(x * CASA, y * CASA) + 1));
            }
        for (const Lugar& l : plano_.lugares)
            if (l.fazenda() || l.tipo == "arena")
                fechar(l.x - 2, l.y - 2, l.x + l.w + 2, l.y + l.h + 2);
            else if (l.tipo == "acampamento")  // the way in goes round tents and fire
                fechar(l.x - 5, l.y - 5, l.x + 5, l.y + 2);
        for (const Vila& v : plano_.vilas) {
            for (int y = -v.metade - DESVIO_VILA; y <= v.metade + DESVIO_VILA; y += CASA)
                for (int x = -v.metade - DESVIO_VILA; x <= v.metade + DESVIO_VILA; x += CASA) {
                    // Distance outside the square edge of the town, 0 or less within it.
                    const double fora = std::max(std::abs(x), std::abs(y)) - v.metade;
                    const Casa c = casa_de({v.x + x + 0.0, v.y + y + 0.0});
                    // The surcharge fades outwards: 11 tiles from the edge the factor is 2.1, at
                    // 22 tiles it is 1. Where the surroundings of two towns overlap, both factors
                    // apply.
                    if (fora > 0)
                        custo_.em(c.x, c.y) *= static_cast<float>(1 + 2.2 * (1 - fora / DESVIO_VILA));
                }
            // The closed square ends short of the streets' ends. With the town at x 100 and metade
            // 20, cells 39 to 61 are closed, while the streets end at about 76 and 124, in cells
            // 38 and 62.
            const int m = v.metade + FOLGA_VILA - 1;
            fechar(v.x - m, v.y - m, v.x + m, v.y + m);
        }
    }

    // Bounds are tiles, both ends included, and a cell touched at all is closed whole: tiles 5 to
    // 9 close cells 2 to 4, which is tiles 4 to 9.
    void fechar(int x0, int y0, int x1, int y1) {
        for (int y = y0 / CASA; y <= y1 / CASA; ++y)
            for (int x = x0 / CASA; x <= x1 / CASA; ++x) custo_.por(x, y, FECHADO);
    }

    // Up to three streets, to the west, east and south, which share the stretch from the square
    // down to the main street. None leaves to the north.
    void abrir_saidas(const Vila& v) {
        // Streets of walled towns are three corners broad, others two: the middle of the one lies on a line
        // between tiles, where gates stand, that of the other in a tile.
        const double meio_rua = v.tem_muralha() ? 0 : 0.5;
        const double cx = v.x + meio_rua, cy = v.y + 0.5, rua = v.y + RUA_DA_VILA + meio_rua;
        const int longe = v.metade + FOLGA_VILA + 1;
        auto saida = [&](std::vector<Ponto> curvas) {
            std::vector<Ponto> linha = {{cx, cy}};
            for (const Ponto& p : curvas) {
                const Ponto de = linha.back();
                // Each leg is cut into equal parts of at least ENTRE_PONTOS where it is long
                // enough: 20 tiles give 3 parts of 6.67.
                const int partes = std::max(1, static_cast<int>(distancia(de, p) / ENTRE_PONTOS));
                for (int k = 1; k <= partes; ++k)
                    linha.push_back({de.x + (p.x - de.x) * k / partes, de.y + (p.y - de.y) * k / partes});
            }
            for (Ponto& p : linha) p = {std::round(p.x * 2) / 2, std::round(p.y * 2) / 2};
            const Casa fim = casa_de(linha.back());
            // A street that ends in water or in another closed place is no way out. A town left
            // with none makes its searches fail, which is then reported.
            if (custo_.em(fim.x, fim.y) < FECHADO) saidas_.push_back({v.id, linha, false});
        };
        saida({{cx, rua}, {cx - longe, rua}});
        saida({{cx, rua}, {cx + longe, rua}});
        saida({{cx, rua}, {cx, cy + longe}});
    }

    // The path holds both its first and its last cell. The two indices refer to the vectors given
    // to procurar, which lets the caller find the street that was chosen.
    struct Chegada {
        std::vector<Casa> caminho;
        int de = -1, para = -1;  // which of the starts and ends
    };

    // Cheapest way from any start to any end. A river is crossed in one straight step, since bridges only run
    // along the rows or columns of tiles.
    std::optional<Chegada> procurar(const std::vector<Casa>& inicios, const std::vector<Casa>& fins) const {
        struct Passo {
            float total;
            int onde;
            // Turned round because std::priority_queue hands out the greatest element first. Equal
            // totals go by cell index, which keeps the order of the search fixed.
            bool operator<(const Passo& o) const {
                return total > o.total || (total == o.total && onde > o.onde);
            }
        };
        std::vector<float> gasto(static_cast<size_t>(CW) * CH, FECHADO);
        std::vector<int> veio(gasto.size(), -1);
        std::priority_queue<Passo> fila;
        // Straight distance to the nearest end, priced as if a road already led there, so that the
        // guess leaves room for a detour along existing roads.
        auto resto = [&](int x, int y) {
            double menor = 1e9;
            for (const Casa& f : fins) menor = std::min(menor, std::hypot(x - f.x, y - f.y));
            return static_cast<float>(menor) * GANHO_ESTRADA;
        };
        // All starts enter at cost 0, so one search settles which pair of start and end is
        // cheapest.
        for (const Casa& c : inicios) gasto[c.y * CW + c.x] = 0, fila.push({resto(c.x, c.y), c.y * CW + c.x});
        int fim = -1;
        while (!fila.empty() && fim < 0) {
            const int u = fila.top().onde;
            const float total = fila.top().total;
            fila.pop();
            const int x = u % CW, y = u / CW;
            // A cell is queued again whenever a cheaper way to it turns up; the older entry is
            // passed over here. The small margin absorbs float rounding.
            if (total > gasto[u] + resto(x, y) + 1e-3F) continue;
            // Tested when a cell is taken out, not when it is queued, because a queued cell may
            // still be reached more cheaply.
            if (std::find(fins.begin(), fins.end(), Casa{x, y}) != fins.end()) fim = u;
            auto tentar = [&](int a, int b, float preco) {
                const int v = b * CW + a;
                if (gasto[u] + preco >= gasto[v]) return;
                gasto[v] = gasto[u] + preco, veio[v] = u;
                fila.push({gasto[v] + resto(a, b), v});
            };
            for (int dy = -1; dy <= 1; ++dy)
                for (int dx = -1; dx <= 1; ++dx) {
                    const int a = x + dx, b = y + dy;
                    if ((!dx && !dy) || !custo_.dentro(a, b)) continue;
                    if (custo_.em(a, b) < FECHADO) {
                        // The price is that of the cell entered, times 1.41 on a diagonal.
                        tentar(a, b,
                               static_cast<float>(std::hypot(dx, dy)) * custo_.em(a, b) *
                                   (via_.em(a, b) ? GANHO_ESTRADA : 1));
                    } else if (!dx || !dy) {
                        // A closed neighbour straight ahead may be a river: the step then lands on
                        // the far bank, and the path holds no cell in between. arredondar later
                        // knows bridges by that gap.
                        const int n = vao_de_rio(x, y, dx, dy);
                        if (n)
                            tentar(x + dx * n, y + dy * n,
                                   (CUSTO_PONTE + static_cast<float>(n) * 3) *
                                       (via_.em(a, b) ? GANHO_ESTRADA : 1));
                    }
                }
        }
        if (fim < 0) return std::nullopt;
        Chegada c;
        // Starts have no predecessor (-1), which ends the walk back.
        for (int u = fim; u >= 0; u = veio[u]) c.caminho.insert(c.caminho.begin(), Casa{u % CW, u / CW});
        c.de =
            static_cast<int>(std::find(inicios.begin(), inicios.end(), c.caminho.front()) - inicios.begin());
        c.para = static_cast<int>(std::find(fins.begin(), fins.end(), c.caminho.back()) - fins.begin());
        return c;
    }

    // Cells from a bank to the other in one direction, 0 where no bridge can stand.
    int vao_de_rio(int x, int y, int dx, int dy) const {
        if (!custo_.dentro(x - dx, y - dy) || custo_.em(x - dx, y - dy) == FECHADO) return 0;
        for (int n = 1; n <= MAIOR_PONTE; ++n) {
            const int a = x + dx * n, b = y + dy * n;
            if (!custo_.dentro(a + dx, b + dy)) return 0;
            if (custo_.em(a, b) < FECHADO) return custo_.em(a + dx, b + dy) < FECHADO ? n : 0;
            bool rio = false;
            // The same corners that pesar_chao looks at, so the water that closed the cell is
            // found here too.
            for (int j = 0; j <= CASA; ++j)
                for (int i = 0; i <= CASA; ++i) {
                    const Agua g = terreno_.agua.perto(a * CASA + i, b * CASA + j);
                    if (g == Agua::Mar || g == Agua::Lago) return 0;
                    rio = rio || g == Agua::Rio;
                }
            if (!rio) return 0;  // a farm or a town, not a river
        }
        return 0;
    }

    // The pointers stay valid because saidas_ does not grow after the constructor.
    std::vector<Saida*> saidas_de(const std::string& vila) {
        std::vector<Saida*> s;
        for (Saida& x : saidas_)
            if (x.vila == vila) s.push_back(&x);
        return s;
    }

    // One cell for each street in the same order, so that an index from procurar also fits the
    // vector of streets.
    static std::vector<Casa> casas(const std::vector<Saida*>& saidas) {
        std::vector<Casa> c;
        for (const Saida* s : saidas) c.push_back(casa_de(s->rua.back()));
        return c;
    }

    // Tries every street of one town against every street of the other, and marks the two chosen
    // as used.
    void ligar_vilas(const std::string& a, const std::string& b) {
        const auto de = saidas_de(a), para = saidas_de(b);
        const auto c = procurar(casas(de), casas(para));
        if (!c) {
            feito_.faltas.push_back("no road from " + a + " to " + b);
            return;
        }
        de[c->de]->usada = para[c->para]->usada = true;
        deitar(c->caminho, de[c->de]->rua.back(), para[c->para]->rua.back(), false);
    }

    // From a place to its town, or to the nearest road when no town is named.
    void ligar(const std::string& vila, Ponto lugar, const std::string& nome, bool trilha) {
        std::vector<Casa> fins;
        const auto saidas = saidas_de(vila);
        if (!vila.empty()) {
            fins = casas(saidas);
        } else {
            std::vector<std::pair<double, Casa>> perto;
            for (const Estrada& e : feito_.todas)
                for (const Ponto& p : e.pontos) perto.push_back({distancia(p, lugar), casa_de(p)});
            std::sort(perto.begin(), perto.end(),
                      [](const auto& a, const auto& b) { return a.first < b.first; });
            // A cap on the ends, since the search goes through all of them for each cell it takes
            // out or queues.
            for (size_t i = 0; i < std::min(perto.size(), MAIS_PERTO); ++i) fins.push_back(perto[i].second);
        }
        Casa inicio = casa_de(lugar);
        // The place itself may lie in a closed cell: a farm whose south edge is at y 20 closes
        // cells down to 11, and its place at y 23 is in cell 11. Rings of 8, 16, 24 points and so
        // on, each one cell wider, look for the first open cell.
        for (int raio = 0; raio < 8 && custo_.em(inicio.x, inicio.y) == FECHADO; ++raio)
            for (int k = 0; k < 8 * raio && custo_.em(inicio.x, inicio.y) == FECHADO; ++k) {
                const Casa c = casa_de({lugar.x + std::cos(k * 0.785 / raio) * raio * CASA,
                                        lugar.y + std::sin(k * 0.785 / raio) * raio * CASA});
                if (custo_.em(c.x, c.y) < FECHADO) inicio = c;
            }
        const auto c = fins.empty() ? std::nullopt : procurar({inicio}, fins);
        if (!c) {
            feito_.faltas.push_back("no way to " + nome);
            return;
        }
        Ponto fim = meio(c->caminho.back());
        if (!vila.empty()) saidas[c->para]->usada = true, fim = saidas[c->para]->rua.back();
        // With two cells or fewer the place already lies at its goal, so there is nothing to lay
        // and nothing to report.
        if (c->caminho.size() > 2) deitar(c->caminho, meio(inicio), fim, trilha);
    }

    // The last steps, from the road before a farm's gate through it.
    void abrir_porteira(Ponto porteira) {
        const Ponto fora = {porteira.x, porteira.y + 3}, estrada = vertice_mais_perto(fora);
        std::vector<Ponto> passos = {porteira, fora};
        if (!(estrada == fora)) passos.push_back(estrada);
        feito_.todas.push_back({"", "rede", passos, true});
    }

    // Looks at laid ways and at the outer ends of used streets. Returns p itself when there are
    // none.
    Ponto vertice_mais_perto(Ponto p) const {
        Ponto melhor = p;
        double menor = 1e9;
        auto ver = [&](const std::vector<Ponto>& linha) {
            for (const Ponto& v : linha)
                if (distancia(v, p) < menor) menor = distancia(v, p), melhor = v;
        };
        for (const Estrada& e : feito_.todas) ver(e.pontos);
        for (const Saida& s : saidas_)
            if (s.usada) ver({s.rua.back()});
        return melhor;
    }

    // Keeps what is not yet a road and joins it to what is.
    void deitar(const std::vector<Casa>& caminho, Ponto a, Ponto b, bool trilha) {
        std::vector<std::vector<Ponto>> trechos;
        std::vector<Ponto> atual;
        auto fechar_trecho = [&](Casa onde) {
            // The first point is the joint, so this asks for at least two new cells; a single one
            // between two roads is dropped.
            if (atual.size() > 2) {
                atual.push_back(vertice_mais_perto(meio(onde)));
                trechos.push_back(atual);
            }
            atual.clear();
        };
        for (size_t i = 0; i < caminho.size(); ++i) {
            const Casa c = caminho[i];
            if (via_.em(c.x, c.y)) {
                fechar_trecho(c);
                continue;
            }
            if (atual.empty()) atual.push_back(i ? vertice_mais_perto(meio(caminho[i - 1])) : a);
            atual.push_back(meio(c));
        }
        // The exact end point takes the place of the last cell's middle.
        if (atual.size() > 2) atual.back() = b, trechos.push_back(atual);
        for (const auto& t : trechos) {
            feito_.todas.push_back({"rede", "rede", arredondar(t), trilha});
            // Marks the rounded line, not the cells searched, since the line may have swung away
            // from them.
            lembrar(feito_.todas.back().pontos);
        }
    }

    // Later ways find this one and go along with it.
    void lembrar(const std::vector<Ponto>& linha) {
        for (size_t i = 0; i + 1 < linha.size(); ++i)
            for (int k = 0; k <= 6; ++k) {
                const Casa c = casa_de({linha[i].x + (linha[i + 1].x - linha[i].x) * k / 6,
                                        linha[i].y + (linha[i + 1].y - linha[i].y) * k / 6});
                for (int j = -1; j <= 1; ++j)
                    for (int a = -1; a <= 1; ++a) via_.por(c.x + a, c.y + j, 1);
            }
    }

    // A jump of more than one cell is a bridge and stays straight; the way between bridges becomes a soft
    // line.
    std::vector<Ponto> arredondar(const std::vector<Ponto>& t) {
        std::vector<Ponto> linha, parte = {t.front()};
        for (size_t i = 1; i < t.size(); ++i) {
            // A diagonal step measures 2.83 tiles and the shortest bridge 4, so 3.2 tells them
            // apart. The first and last segments are left out because their outer points need not
            // be the middle of a cell.
            const bool ponte = i > 1 && i + 1 < t.size() && distancia(t[i - 1], t[i]) > CASA * 1.6;
            if (ponte) {
                // Both heads of a bridge lie in its own line, or the road would miss it.
                const double d = distancia(t[i - 1], t[i]) / CASA;
                // One cell's length towards the far bank. For heads at x 11 and 17 it is 2: the
                // road before ends its curve at 9, the road after begins at 19, and both meet the
                // bridge straight.
                const Ponto passo = {(t[i].x - t[i - 1].x) / d, (t[i].y - t[i - 1].y) / d};
                if (parte.size() > 1) parte.back() = {t[i - 1].x - passo.x, t[i - 1].y - passo.y};
                juntar_macio(linha, parte);
                linha.push_back(t[i - 1]);
                erguer_ponte(t[i - 1], t[i]);
                linha.push_back(t[i]);
                parte = {{t[i].x + passo.x, t[i].y + passo.y}};
                continue;
            }
            parte.push_back(t[i]);
        }
        juntar_macio(linha, parte);
        return linha;
    }

    // The neighbouring cells must be open as well, which keeps a moved point at least a cell away
    // from water and buildings. The world's border counts as closed.
    bool transitavel(Ponto p) const {
        const Casa c = casa_de(p);
        for (int j = -1; j <= 1; ++j)
            for (int i = -1; i <= 1; ++i)
                if (!custo_.dentro(c.x + i, c.y + j) || custo_.em(c.x + i, c.y + j) == FECHADO) return false;
        return true;
    }

    // People walk in long bends, not along the squares of a search: the line is drawn tight, then wanders a
    // little to either side wherever the ground allows it.
    void serpentear(std::vector<Ponto>& p) const {
        if (p.size() < 6) return;
        const size_t n = p.size();
        auto mover = [&](size_t i, Ponto para) {
            if (transitavel(para)) p[i] = para;
        };
        for (int vez = 0; vez < 40; ++vez)
            for (size_t i = 1; i + 1 < n; ++i)
                mover(i, {(p[i - 1].x + p[i + 1].x) / 2, (p[i - 1].y + p[i + 1].y) / 2});
        for (size_t i = 1; i + 1 < n; ++i) {
            // The swing grows from the ends inwards: 3/7 of it at the third point from an end, all
            // of it from the seventh.
            const double borda = std::min(1.0, static_cast<double>(std::min(i, n - 1 - i)) / 7);
            // (-dy, dx) / d is the direction across the road. The lower bound on d avoids a
            // division by zero when both neighbours coincide.
            const double dx = p[i + 1].x - p[i - 1].x, dy = p[i + 1].y - p[i - 1].y,
                         d = std::max(0.1, std::hypot(dx, dy)),
                         desvio = BALANCO * borda * balanco_.em(p[i].x, p[i].y);
            mover(i, {p[i].x - dy / d * desvio, p[i].y + dx / d * desvio});
        }
        for (int vez = 0; vez < 3; ++vez)
            for (size_t i = 1; i + 1 < n; ++i)
                mover(i, {(p[i - 1].x + p[i].x * 2 + p[i + 1].x) / 4,
                          (p[i - 1].y + p[i].y * 2 + p[i + 1].y) / 4});
    }

    void juntar_macio(std::vector<Ponto>& linha, std::vector<Ponto> p) const {
        if (p.empty()) return;
        serpentear(p);
        // Each pass cuts every corner at a quarter and three quarters of its segments and doubles
        // the points, from 3 to 6, 12 and 24, with both ends kept.
        for (int vez = 0; vez < 3 && p.size() > 2; ++vez) {
            std::vector<Ponto> q = {p.front()};
            for (size_t i = 0; i + 1 < p.size(); ++i) {
                const Ponto a = p[i], b = p[i + 1];
                q.push_back({a.x * .75 + b.x * .25, a.y * .75 + b.y * .25});
                q.push_back({a.x * .25 + b.x * .75, a.y * .25 + b.y * .75});
            }
            q.push_back(p.back());
            p = std::move(q);
        }
        linha.push_back(p.front());
        // What is left until the next vertex carries over from one segment to the next: after a
        // segment of 4 tiles, the vertex lies 2 tiles into the following one.
        double falta = ENTRE_PONTOS;
        for (size_t i = 0; i + 1 < p.size(); ++i) {
            Ponto a = p[i];
            const Ponto b = p[i + 1];
            double d = distancia(a, b);
            while (d >= falta) {
                const double f = falta / d;
                a = {a.x + (b.x - a.x) * f, a.y + (b.y - a.y) * f};
                linha.push_back({std::round(a.x * 2) / 2, std::round(a.y * 2) / 2});
                d = distancia(a, b), falta = ENTRE_PONTOS;
            }
            falta -= d;
        }
        if (p.size() > 1) {
            // A vertex less than 3 tiles from the end gives way to the end point, which must be
            // kept exactly.
            if (linha.size() > 1 && distancia(linha.back(), p.back()) < ENTRE_PONTOS / 2) linha.pop_back();
            linha.push_back(p.back());
        }
    }

    // The heads share a row or a column, as rivers are crossed straight.
    void erguer_ponte(Ponto a, Ponto b) {
        const bool deitada = a.y == b.y;
        const int linha =
            static_cast<int>(std::lround((deitada ? a.y : a.x) - 0.5));  // first corner of the road
        // Starts a cell beyond each head and shrinks inwards to the first wet tile on either side,
        // checking all three rows of the bridge. Wet tiles from 13 to 16 give a length of 4.
        int de = static_cast<int>(deitada ? std::min(a.x, b.x) : std::min(a.y, b.y)) - CASA;
        int ate = static_cast<int>(deitada ? std::max(a.x, b.x) : std::max(a.y, b.y)) + CASA;
        auto molhado = [&](int k) {
            for (int q = -1; q <= 1; ++q)
                if (deitada ? terreno_.molhado(k, linha + q) : terreno_.molhado(linha + q, k)) return true;
            return false;
        };
        while (de < ate && !molhado(de)) ++de;
        while (ate > de && !molhado(ate)) --ate;
        const int comprimento = ate - de + 1;
        if (deitada)
            feito_.pontes.push_back({de, linha - 1, comprimento, 3, true});
        else
            feito_.pontes.push_back({linha - 1, de, 3, comprimento, false});
    }

    const Plano& plano_;
    const Terreno& terreno_;
    // Price of entering each cell, FECHADO where no road may go. Fixed once the constructor is
    // done.
    Grade<float> custo_;
    // Set where a road lies: cheaper to search along, and not laid again.
    Mascara via_;
    Ruido balanco_{93, 17};
    std::vector<Saida> saidas_;
    Estradas feito_;
};

}  // namespace

Estradas tracar_estradas(const Plano& plano, const Terreno& terreno) {
    return Tracador(plano, terreno).tracar();
}
