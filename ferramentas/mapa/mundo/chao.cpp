/*
 * Gives each corner of the world its ground and each road its colour. assentar_chao comes first,
 * as abrir_estradas chooses the colour of a road by the ground under it; arrematar_chao comes
 * last, once towns, scenes and paths have changed both. The helpers either smooth the ground, so
 * that corners and small patches do not stand alone, or make roads agree with it and with each
 * other. Much of it fades out near towns by the factor of longe_das_vilas.
 */
#include "ferramentas/mapa/mundo/chao.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <string_view>
#include <tuple>
#include <utility>
#include <vector>

#include "ferramentas/base/paralelo.h"
#include "ferramentas/mapa/mundo/cantos.h"
#include "ferramentas/mapa/mundo/formas.h"
#include "ferramentas/mapa/mundo/medidas.h"
#include "ferramentas/mapa/mundo/ruido.h"

namespace {

constexpr int W = LARGURA_MUNDO + 1, H = ALTURA_MUNDO + 1;

constexpr std::array<std::pair<int, int>, 8> VIZINHOS = {
    {{-1, -1}, {0, -1}, {1, -1}, {-1, 0}, {1, 0}, {-1, 1}, {0, 1}, {1, 1}}};

// A corner stays when one of the four squares round it shows its own ground alone; wet corners take any side.
bool tem_apoio(const Cenario& c, int x, int y) {
    // The four squares are those that have this corner in common. One whole square is enough,
    // because only there can the ground be drawn without a border.
    const uint8_t g = c.chao.em(x, y);
    for (auto [dx, dy] : {std::pair{0, 0}, {-1, 0}, {0, -1}, {-1, -1}}) {
        bool cheio = true;
        for (auto [i, j] : {std::pair{0, 0}, {1, 0}, {0, 1}, {1, 1}}) {
            const int a = x + dx + i, b = y + dy + j;
            cheio = cheio && (c.chao.perto(a, b) == g || c.terreno.agua.perto(a, b) != Agua::Seco);
        }
        if (cheio) return true;
    }
    return false;
}

uint8_t mais_comum_em_volta(const Cenario& c, int x, int y) {
    std::array<int, 256> votos{};  // one for each ground that a byte can name
    // The corner's own ground gets no votes, so any other dry neighbour beats it. If there is
    // none, the corner keeps what it has.
    uint8_t melhor = c.chao.em(x, y);
    for (auto [dx, dy] : VIZINHOS) {
        if (c.terreno.agua.perto(x + dx, y + dy) != Agua::Seco) continue;
        const uint8_t g = c.chao.perto(x + dx, y + dy);
        if (g != c.chao.em(x, y) && ++votos[g] > votos[melhor]) melhor = g;
    }
    return melhor;
}

void tirar_espinhos(Cenario& c) {
    // Changes are made in place, and one may take the support from a corner already passed, so it
    // goes round again until nothing changes. The limit ends cases that would never settle.
    for (int vez = 0; vez < 6; ++vez) {
        bool mudou = false;
        for (int y = 0; y < H; ++y)
            for (int x = 0; x < W; ++x) {
                if (c.terreno.agua.em(x, y) != Agua::Seco || tem_apoio(c, x, y)) continue;
                const uint8_t g = mais_comum_em_volta(c, x, y);
                mudou = mudou || g != c.chao.em(x, y);
                c.chao.em(x, y) = g;
            }
        if (!mudou) return;
    }
}

// A scrap of another ground would look like a mat that somebody has lost.
void tirar_retalhos(Cenario& c) {
    constexpr size_t MENOR_RETALHO = 30;  // corners
    Mascara visto(W, H);
    std::vector<std::pair<int, int>> retalho;
    for (int y0 = 0; y0 < H; ++y0)
        for (int x0 = 0; x0 < W; ++x0) {
            if (visto.em(x0, y0) || c.terreno.agua.em(x0, y0) != Agua::Seco) continue;
            std::array<int, 256> em_volta{};
            bool na_agua = false;
            // Corners are marked when they join the patch, not when they are walked, so none joins
            // twice.
            retalho = {{x0, y0}}, visto.em(x0, y0) = 1;
            // The list grows while it is walked, so this must go by index; an iterator would not
            // survive push_back.
            for (size_t i = 0; i < retalho.size(); ++i)
                for (auto [dx, dy] : VIZINHOS) {
                    const int x = retalho[i].first + dx, y = retalho[i].second + dy;
                    if (!visto.dentro(x, y)) continue;
                    const uint8_t g = c.chao.em(x, y);
                    if (c.terreno.agua.em(x, y) != Agua::Seco)
                        na_agua = true;
                    else if (g != c.chao.em(x0, y0))
                        ++em_volta[g];
                    else if (!visto.em(x, y))
                        visto.em(x, y) = 1, retalho.push_back({x, y});
                }
            // The patch has been walked to its end by now, so its size is the true one: 29 corners
            // are painted over, 30 stay. What touches water stays at any size, as a strip of beach
            // may be narrow.
            if (na_agua || retalho.size() >= MENOR_RETALHO) continue;
            // Counts are touches, not corners: a neighbour that borders on three corners of the
            // patch counts three times.
            const auto outro = static_cast<uint8_t>(std::ranges::max_element(em_volta) - em_volta.begin());
            for (const auto& [x, y] : retalho) c.chao.em(x, y) = outro;
        }
}

// Fresh water has one ground all round it: woods and meadows stay two steps off, or the bank would break.
void limpar_margens(Cenario& c) {
    const auto& chaos = arte::chaos();
    std::vector<uint8_t> aberto(chaos.size());  // the ground that a second one lies in
    for (size_t i = 0; i < chaos.size(); ++i) aberto[i] = static_cast<uint8_t>(i);
    // Turns the table round: if ground i names another as its manta, that other one is replaced by
    // i. Grounds that nobody names stay themselves.
    for (size_t i = 0; i < chaos.size(); ++i)
        if (!chaos[i].manta.empty()) aberto[indice_do_chao(chaos[i].manta)] = static_cast<uint8_t>(i);
    aberto[indice_do_chao("floresta")] = indice_do_chao("campo");
    Mascara doce(W, H);
    // The flat index is the same corner in all three grids only because they have the same width
    // and height.
    for (size_t i = 0; i < doce.dados().size(); ++i)
        doce.dados()[i] = c.terreno.agua.dados()[i] == Agua::Lago || c.terreno.agua.dados()[i] == Agua::Rio;
    doce = crescida(doce, 2);
    for (size_t i = 0; i < doce.dados().size(); ++i)
        if (doce.dados()[i]) c.chao.dados()[i] = aberto[c.chao.dados()[i]];
}

// 0 in a town, 1 from some tiles off it on.
double longe_das_vilas(const Cenario& c, int x, int y) {
    double menor = 1;
    for (const Vila& v : c.plano.vilas) {
        if (std::max(std::abs(x - v.x), std::abs(y - v.y)) > v.metade + 18) continue;
        const double redondo = std::cbrt(std::pow(std::abs(x - v.x), 3) + std::pow(std::abs(y - v.y), 3));
        menor = std::min(menor, (redondo - v.metade - 4) / 14.0);
    }
    return std::max(0.0, menor);
}

// A road that would change its colour for the last steps before a town's paving is paved there, too.
void calcar_ate_a_estrada(Cenario& c, std::vector<std::pair<int, int>> trocadas) {
    constexpr int PASSOS = 6;
    const auto calcada = [&](int x, int y) { return c.via.perto(x, y) >= Via::Pedra; };
    std::vector<std::pair<int, int>> calcadas;
    // Corners in open country are dropped first, so paving grows only in the belt round a town.
    std::erase_if(trocadas,
                  [&](const auto& canto) { return longe_das_vilas(c, canto.first, canto.second) >= 1; });
    for (int passo = 0; passo < PASSOS; ++passo) {
        // New paving is written after the whole pass. Written at once, it would count as a
        // neighbour in the same pass and run along the road without a limit of steps.
        std::vector<std::tuple<int, int, Via>> novas;
        std::erase_if(trocadas, [&](const auto& canto) {
            const auto [x, y] = canto;
            for (auto [dx, dy] : VIZINHOS)
                if (calcada(x + dx, y + dy)) {
                    novas.emplace_back(x, y, c.via.perto(x + dx, y + dy));
                    return true;
                }
            return false;
        });
        for (const auto& [x, y, v] : novas) c.via.em(x, y) = v, calcadas.emplace_back(x, y);
    }
    // Nobody lays a single stone that sticks out.
    std::erase_if(calcadas, [&](const auto& canto) {
        const auto [x, y] = canto;
        return calcada(x - 1, y) + calcada(x + 1, y) + calcada(x, y - 1) + calcada(x, y + 1) > 1;
    });
    for (const auto& [x, y] : calcadas) c.via.em(x, y) = Via::Nenhuma;
}

// A road along the border of two grounds would have one colour on its left and another on its right. It takes the one
// that is seen best on all the ground round it, `perto` corners to each side.
void pintar_por_inteiro(Cenario& c, int perto) {
    // Reads from a copy, or the colours would depend on the order in which the corners are walked.
    const Grade<Via> antes = c.via;
    const auto de_terra = [&](int x, int y) {
        return antes.em(x, y) != Via::Nenhuma && antes.em(x, y) < Via::Pedra;
    };
    // Leaves out the rim so that the window never reaches outside the grid, which em does not
    // allow for here.
    for (int y = perto; y < H - perto; ++y)
        for (int x = perto; x < W - perto; ++x) {
            if (!de_terra(x, y)) continue;
            std::map<Via, int> quantos;
            std::vector<std::string_view> chaos;
            for (int j = y - perto; j <= y + perto; ++j)
                for (int i = x - perto; i <= x + perto; ++i)
                    if (de_terra(i, j))
                        ++quantos[antes.em(i, j)], chaos.push_back(arte::chaos()[c.chao.em(i, j)].nome);
            if (quantos.size() < 2) continue;
            // First counts on how many of the road corners around the colour can be seen, then how
            // often it occurs. A colour seen on 28 of them beats one seen on 20, even if it is
            // rarer. Paved corners take no part.
            const auto vista = [&](const auto& q) {
                return std::pair(
                    std::ranges::count_if(
                        chaos, [&](auto chao) { return arte::se_ve(folha_da_via(q.first), chao); }),
                    q.second);
            };
            c.via.em(x, y) = std::ranges::max_element(quantos, {}, vista)->first;
        }
}

// Landmarks that lie flat, such as writing in the sand, have the ground of their region under them.
struct Deitado {
    int x, y;
    size_t regiao;
};
std::vector<Deitado> marcos_deitados(const Plano& plano) {
    std::vector<Deitado> r;
    for (const Lugar& l : plano.lugares) {
        const arte::Objeto* o = l.tipo == "marco" ? arte::marco(l.id) : nullptr;
        if (!o || !o->deitado) continue;
        // Both ids end in the same code after their prefixes, as TRU_60 in REG_TRU_60. Ids shorter
        // than the prefix would throw.
        for (size_t i = 0; i < plano.regioes.size(); ++i)
            if (plano.regioes[i].id.substr(4) == l.id.substr(6)) r.push_back({l.x, l.y, i});
    }
    return r;
}

}  // namespace

// The name must exist, for the place is found by subtracting pointers into the list. ler_cenas
// therefore looks it up first.
uint8_t indice_do_chao(std::string_view nome) {
    return static_cast<uint8_t>(arte::chao(nome) - arte::chaos().data());
}

std::string_view chao_da_regiao(const Regiao& r) { return r.chao; }

// Where there is no sheet of cliffs for the region's ground, the cliffs of the meadow serve.
std::string_view chao_da_falesia(const Regiao& r) {
    const std::string_view chao = chao_da_regiao(r);
    return arte::indice_folha("falesia_" + std::string(chao)) >= 0 ? chao : "campo";
}

std::string_view terra_da_regiao(const Regiao& r) {
    return r.continente == "Rerez" && r.bioma == "rochoso" ? std::string_view("deserto") : r.bioma;
}

// A region with a flora under its own code uses that one; the others share the flora of their kind
// of land.
const arte::Flora& flora_da_regiao(const Regiao& r) {
    if (const auto codigo = std::string_view(r.id).substr(4); arte::tem_flora(codigo))
        return arte::flora(codigo);
    return arte::flora(terra_da_regiao(r));
}

std::string_view cultura_da_regiao(const Regiao& r) {
    if (r.continente == "Rerez" || r.id == "REG_TRU_60") return "rerez";
    if (r.continente == "Vyrthen" || r.id.starts_with("REG_SOM")) return "vyrthen";
    return "zavivu";
}

// All three are at or above Via::Pedra, the line from which the code here counts a road as paved.
Via calcada_do_povo(std::string_view cultura) {
    return cultura == "rerez" ? Via::Barro : cultura == "vyrthen" ? Via::Laje : Via::Pedra;
}

// The ground must be a known one, since the result of the lookup is used directly.
Via via_do_chao(std::string_view chao) { return via_por_nome(arte::chao(chao)->trilha); }

// Each corner passes a chain in which the later rule wins: region, patch, flat landmark, sea,
// green bank, sand. Bridges leave it at once with rock. The smoothing needs the neighbours
// finished and so waits for all rows.
void assentar_chao(Cenario& c) {
    const Ruido largo(201, 40), fino(202, 13), borda(203, 5);
    const uint8_t praia = indice_do_chao("praia"), campo = indice_do_chao("campo"),
                  pedra = indice_do_chao("rochoso");
    std::vector<uint8_t> da_regiao, mancha;
    for (const Regiao& r : c.plano.regioes) {
        da_regiao.push_back(indice_do_chao(r.chao));
        // A region without patches gets its own ground here, so the choice below needs no special
        // case.
        mancha.push_back(r.mancha.empty() ? da_regiao.back() : indice_do_chao(r.mancha));
    }
    const Ruido retalho(204, 23), recorte(205, 8);
    Mascara doce(W, H);
    for (int y = 0; y < H; ++y)
        for (int x = 0; x < W; ++x)
            doce.em(x, y) = c.terreno.agua.em(x, y) == Agua::Lago || c.terreno.agua.em(x, y) == Agua::Rio;
    const Mascara ate_a_agua = distancias(doce, 12);
    const std::vector<Deitado> deitados = marcos_deitados(c.plano);
    // Rows may run side by side because each writes only its own corners and reads nothing that
    // another row writes.
    para_cada_em_paralelo(H, [&](size_t linha) {
        const int y = static_cast<int>(linha);
        for (int x = 0; x < W; ++x) {
            // One ground reaches into the next; only towns keep their own.
            const double falta = longe_das_vilas(c, x, y);
            // Asks for the region at a shifted place, which frays the borders. With falta 1 and
            // all three noises at 0.5 the shift is 8; in a town falta is 0 and nothing moves.
            const int dx = static_cast<int>(falta * (9 * largo.solto(x + 700, y) +
                                                     5 * fino.solto(x, y + 700) + 3 * borda.solto(x, y))),
                      dy = static_cast<int>(falta * (9 * largo.solto(x, y + 500) +
                                                     5 * fino.solto(x + 500, y) + 3 * borda.solto(y, x)));
            const Regiao *aqui = &c.regiao(x, y), *la = &c.regiao(x + dx, y + dy);
            // The shift does not carry land into the sea, sea onto land, or one continent into
            // another.
            const Regiao& r = la->mar() || aqui->mar() || la->continente != aqui->continente ? *aqui : *la;
            uint8_t& g = c.chao.em(x, y);
            if (c.terreno.ponte.em(x, y)) {
                g = pedra;
                continue;
            }
            const auto qual = static_cast<size_t>(&r - c.plano.regioes.data());
            g = da_regiao[qual];
            // The threshold is 0.3 in open country and 1.3 in a town, so patches grow rarer
            // towards the houses.
            if (retalho.solto(x + dx, y + dy) + 0.5 * recorte.solto(x, y) > 1.3 - falta) g = mancha[qual];
            for (const Deitado& m : deitados)
                if (std::hypot(x - m.x, (y - m.y) * 1.5) < 12 + 2.5 * borda.solto(x, y))
                    g = da_regiao[m.regiao];
            if (r.mar()) g = praia;
            // Dry lands are green at their rivers and lakes.
            if (ate_a_agua.em(x, y) <=
                    std::max(2.6, 3.6 + 2.8 * fino.solto(x, y) + 1.5 * largo.solto(x, y)) &&
                (r.bioma == "deserto" || r.bioma == "rochoso"))
                g = campo;
            double areia = 4 + 1.6 * largo.solto(x, y) + 1.2 * fino.solto(x, y);
            if (r.bioma == "praia") areia += 4 + 4 * largo.solto(y, x);
            if (r.mar()) areia = 6;
            // Comes last so that sand also covers green banks where a river meets the sea. The
            // floor of 3 keeps a beach however the noise falls.
            if (c.terreno.do_mar.em(x, y) <= std::max(3.0, areia)) g = praia;
        }
    });
    tirar_espinhos(c);
    tirar_retalhos(c);
}

void abrir_estradas(Cenario& c) {
    Mascara estrada(W, H), trilha(W, H);
    // Trails and roads have masks of their own only for their width; further down both are treated
    // alike.
    for (const Estrada& e : c.estradas.todas)
        abrir_trilha(e.trilha ? trilha : estrada, curva(e.pontos), e.trilha ? 1 : 2);
    for (int y = 0; y < H; ++y)
        for (int x = 0; x < W; ++x) {
            if (!estrada.em(x, y) && !trilha.em(x, y)) continue;
            const Agua a = c.terreno.agua.em(x, y);
            // Roads end at the water unless there is a bridge over the corner.
            if (a != Agua::Seco && !c.terreno.ponte.em(x, y)) continue;
            // A road stays the same over the patches of a region.
            const Regiao& r = c.regiao(x, y);
            const std::string_view chao = arte::chaos()[c.chao.em(x, y)].nome;
            // Patches take the colour of the region's main ground, and so does ground whose own
            // way would be paved.
            const Via daqui = via_do_chao(chao), da_terra = via_do_chao(r.chao);
            // … and where the ground of a paved land reaches into it.
            c.via.em(x, y) = chao == r.mancha || daqui >= Via::Pedra ? da_terra : daqui;
        }
    // Each round starts from the result of the last, so a colour can spread further than one
    // window of three corners.
    for (int vez = 0; vez < 3; ++vez) pintar_por_inteiro(c, 3);
    for (const PonteDeRio& p : c.estradas.pontes)
        c.marcar(p.x, p.y, p.x + p.w - 1, p.y + p.h - 1, PASSARELA | LIVRE | SEM_PORTAL);
}

void arrematar_chao(Cenario& c) {
    // Must come before the roads are looked at, because it changes the ground they are compared
    // with.
    limpar_margens(c);
    tirar_espinhos(c);
    pintar_por_inteiro(c, 1);  // where paths have joined a road
    // Towns and woods have laid their own ground under some roads.
    std::vector<std::pair<int, int>> trocadas, na_mata;
    for (int y = 0; y < H; ++y)
        for (int x = 0; x < W; ++x) {
            const std::string_view chao = arte::chaos()[c.chao.em(x, y)].nome;
            Via& via = c.via.em(x, y);
            // Only roads that cannot be seen on their ground are touched.
            if (via == Via::Nenhuma || arte::se_ve(folha_da_via(via), chao)) continue;
            const Via outra = via_do_chao(chao);
            // Away from towns, a trodden road on ground whose way is paved keeps its colour, and
            // the ground gives way instead. That waits until the loop is over, so that the corners
            // still to come see the ground unchanged.
            if (outra >= Via::Pedra && via < Via::Pedra && longe_das_vilas(c, x, y) > 0) {
                na_mata.emplace_back(x, y);
                continue;
            }
            via = outra;
            // Only roads that are still trodden after the change go on to be paved near a town.
            if (via < Via::Pedra) trocadas.emplace_back(x, y);
        }
    // Nobody has paved the middle of a wood: the road keeps a verge there of its land's own ground.
    for (const auto& [x, y] : na_mata)
        for (int j = y - 1; j <= y + 1; ++j)
            for (int i = x - 1; i <= x + 1; ++i)
                c.chao.por(i, j, indice_do_chao(chao_da_regiao(c.regiao(x, y))));
    // Works on the final colours, as it looks for paving next to the changed corners.
    calcar_ate_a_estrada(c, std::move(trocadas));
}
