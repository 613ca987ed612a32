// Water and heights that no plan names: ponds, and the cliffs of the ridges with stairs up to them.
#include <array>
#include <cmath>

#include "ferramentas/mapa/mundo/cantos.h"
#include "ferramentas/mapa/mundo/chao.h"
#include "ferramentas/mapa/mundo/formas.h"
#include "ferramentas/mapa/mundo/medidas.h"
#include "ferramentas/mapa/mundo/natureza.h"
#include "ferramentas/mapa/mundo/ruido.h"

namespace {

constexpr int W = LARGURA_MUNDO, H = ALTURA_MUNDO;
constexpr int ENTRE_POCAS = 58;  // tiles from one to the next, where there are any
constexpr int DEGRAU = 15;       // from one face of a ridge to the next

// Chance of a pond at each place that has room for one.
double gosto_de_poca(std::string_view bioma) {
    constexpr std::array<std::pair<std::string_view, double>, 9> GOSTOS = {{{"campo", .55},
                                                                            {"floresta", .6},
                                                                            {"praia", .35},
                                                                            {"deserto", .3},
                                                                            {"neve", .45},
                                                                            {"pantano", 1},
                                                                            {"mortos", .35},
                                                                            {"rochoso", .4},
                                                                            {"amaldicoada", .7}}};
    for (const auto& [nome, chance] : GOSTOS)
        if (nome == bioma) return chance;
    // A biome that isn't in the table gets the chance of the first entry, so `campo` has to stay
    // in front.
    return GOSTOS.front().second;
}

// Corners that must keep their height and stay dry.
Mascara ocupado(const Cenario& c, int folga) {
    // Marks ways, water, bridges, flagged ground and corners fewer than nine steps from the sea,
    // then widens the marks by `folga`. Both callers take this picture first, and it isn't renewed
    // while they work.
    Mascara m(W + 1, H + 1);
    for (int y = 0; y <= H; ++y)
        for (int x = 0; x <= W; ++x)
            m.em(x, y) = c.via.em(x, y) != Via::Nenhuma || c.terreno.agua.em(x, y) != Agua::Seco ||
                         c.terreno.ponte.em(x, y) || c.tem(x, y, CUIDADO | LIVRE | SOLIDO | PASSARELA) ||
                         c.terreno.do_mar.em(x, y) < 9;
    return crescida(m, folga);
}

// Adds up which corners of the tile stand high: 1 north-west, 2 north-east, 4 south-west, 8
// south-east. With only the two northern ones high the sum is 3, a face that looks straight south;
// por_escadas relies on that number.
int caso_do_alto(const Cenario& c, int x, int y) {
    int caso = 0;
    for (auto [i, j, bit] : {std::tuple{0, 0, 1}, {1, 0, 2}, {0, 1, 4}, {1, 1, 8}})
        caso |= c.alto.perto(x + i, y + j) ? bit : 0;
    return caso;
}

// Only the face to the south is rock: seen from above, the far rim of a height is a mere line. Behind it the
// land comes up gently, so everybody gets there.
void firmar_encostas(Cenario& c) {
    constexpr size_t MENOR_FACE = 16;
    Mascara face(W, H), rocha(W + 1, H + 1);
    for (int y = 1; y < H - 1; ++y)
        for (int x = 1; x < W - 1; ++x) face.em(x, y) = arte::caso_com_pe(caso_do_alto(c, x, y));
    std::vector<std::pair<int, int>> trecho;
    for (int y0 = 1; y0 < H - 1; ++y0)
        for (int x0 = 1; x0 < W - 1; ++x0) {
            if (!face.em(x0, y0)) continue;
            // A tile loses its mark as it joins `trecho`, so it can't be taken twice. The list
            // grows while it is walked, which is why the loop goes by index.
            trecho = {{x0, y0}}, face.em(x0, y0) = 0;
            for (size_t i = 0; i < trecho.size(); ++i)
                for (int d = 0; d < 9; ++d) {
                    // d runs through the three by three square: 5 gives +1, 0. Diagonal neighbours
                    // join, so a stepped face stays in one piece.
                    const int x = trecho[i].first + d % 3 - 1, y = trecho[i].second + d / 3 - 1;
                    if (face.perto(x, y)) face.em(x, y) = 0, trecho.push_back({x, y});
                }
            if (trecho.size() < MENOR_FACE) continue;  // a heap of stones, no cliff
            for (auto [x, y] : trecho) {
                c.encosta.em(x, y) = 1;
                c.marcar(x, y, x, y + 1, SOLIDO | CUIDADO);
                for (auto [i, j] : {std::pair{0, 0}, {1, 0}, {0, 1}, {1, 1}}) rocha.em(x + i, y + j) = 1;
            }
        }
    rocha = crescida(rocha, 2);
    for (int y = 0; y <= H; ++y)
        for (int x = 0; x <= W; ++x)
            if (rocha.em(x, y) && c.terreno.agua.em(x, y) == Agua::Seco)
                c.chao.em(x, y) = indice_do_chao(chao_da_falesia(c.regiao(x, y)));
}

// Where the rock ends, stones and a bush lead it over into the ground.
void rematar_encostas(Cenario& c) {
    for (int y = 2; y < H - 2; ++y)
        for (int x = 3; x < W - 3; ++x) {
            if (!c.encosta.em(x, y)) continue;
            for (int lado : {-1, 1}) {
                // The face goes on if one of three tiles in the next column belongs to it, a row
                // up or down included. Only where all three are free is this an end.
                bool segue = false;
                for (int d = -1; d <= 1; ++d) segue = segue || c.encosta.em(x + lado, y + d);
                if (segue) continue;
                // The region must know at least one stone and one bush: `front`, `back` and the
                // remainder by the size need a filled list.
                const auto& flora = flora_da_regiao(c.regiao(x, y));
                const uint32_t s = sorte_do_lugar(x, y, 667);
                for (auto [o, dx, dy, py] :
                     {std::tuple{Cenario::um_de(flora.pedras.front(), x, y), lado, 0, -6},
                      {Cenario::um_de(flora.arbustos[s % flora.arbustos.size()], x, y), 2 * lado, 0, -16},
                      {Cenario::um_de(flora.pedras.back(), x, y), lado, 1, -12}})
                    if (o && !c.tem(x + dx, y + dy, LIVRE | CONSTRUCAO | SOLIDO) &&
                        !c.terreno.molhado(x + dx, y + dy) && !c.tem_via(x + dx, y + dy))
                        c.por(*o, x + dx, y + dy, -8 * lado, py);
            }
        }
}

void por_escada(Cenario& c, int tx, int y) {
    // The ground under the stairs chooses their look, so firmar_encostas must have laid the rock
    // ground first. Names other than the three tested get the last family.
    const std::string_view chao = arte::chaos()[c.chao.em(tx, y)].nome;
    const char* familia = chao == "deserto"                           ? "OBJ_ESCADA_AREIA"
                          : chao == "amaldicoada" || chao == "mortos" ? "OBJ_ESCADA_BREU"
                                                                      : "OBJ_ESCADA_CINZA";
    const arte::Objeto* o = Cenario::um_de(familia, tx, y);
    if (!o) return;
    c.coisas.push_back({o, tx * PONTOS_TILE, y * PONTOS_TILE + 70, ""});
    // LIVRE is what keeps rematar_encostas from putting stones and bushes here.
    c.marcar(tx - 1, y - 1, tx, y + 3, ESCADA | LIVRE);
}

// Every face gets stairs where it runs straight: nobody likes to walk round.
void por_escadas(Cenario& c) {
    constexpr int RETO = 5, LONGE = 26;  // tiles of straight face, and between two stairs
    // Stairs already listed in c.escadas count for the spacing too. They are set without the test
    // for a straight face.
    std::vector<std::pair<int, int>> postas = c.escadas;
    for (auto [x, y] : c.escadas) por_escada(c, x, y);
    for (int y = BORDA_MUNDO; y < H - 4; ++y)
        for (int x = BORDA_MUNDO; x + RETO < W; ++x) {
            bool reto = true;
            for (int k = 0; k < RETO && reto; ++k)
                reto = c.encosta.em(x + k, y) && caso_do_alto(c, x + k, y) == 3;
            if (!reto) continue;
            const int tx = x + RETO / 2;
            // Near means under 26 tiles both ways. With stairs at 100, 200 a face at 120, 215 gets
            // none, while one at 126, 200 does. Looking from the newest back only finds a
            // neighbour sooner, as the scan goes row by row.
            const bool perto = std::any_of(postas.rbegin(), postas.rend(), [&](const auto& p) {
                return std::abs(p.first - tx) < LONGE && std::abs(p.second - y) < LONGE;
            });
            if (perto) continue;
            postas.push_back({tx, y});
            por_escada(c, tx, y);
        }
}

struct Poca {
    Ponto meio;
    double rx, ry;
    uint32_t sorte;
};

// A brook comes out of the rocks and winds down to its pond. Half way one crosses it on stones.
void correr_riacho(Cenario& c, Mascara& agua, const Mascara& cheio, const Poca& p) {
    const std::string_view terra =
        terra_da_regiao(c.regiao(static_cast<int>(p.meio.x), static_cast<int>(p.meio.y)));
    if (terra == "deserto" || terra == "mortos" || terra == "amaldicoada") return;
    // Up to twelve tries, each with its own number. The first line that passes is dug; if none
    // does, the pond stays without a brook.
    for (uint32_t vez = 0; vez < 12; ++vez) {
        const uint32_t s = sorte_do_lugar(static_cast<int>(p.meio.x), static_cast<int>(p.meio.y), 720 + vez);
        // One number gives all three: direction 0 to 6.27 radians, length 20 to 39 tiles, and the
        // side of the first bend. For s = 314 that is 3.14, due west, 20 tiles and -4.5.
        const double rumo = s % 628 / 100.0, longe = 20 + s / 1024 % 20, volta = s / 65536 % 2 ? 4.5 : -4.5;
        std::vector<Ponto> marcos;
        for (int k = 0; k <= 5; ++k) {
            // At k = 0 the line starts inside the pond, at 0.6 of its smaller half width, and at k
            // = 5 it ends `longe` tiles out. The sine runs a little over one full turn, so the
            // brook swings to each side.
            const double t = k / 5.0, d = t * longe + (1 - t) * std::min(p.rx, p.ry) * 0.6,
                         lado = std::sin(t * 6.6) * volta;
            marcos.push_back({std::round(p.meio.x + std::cos(rumo) * d - std::sin(rumo) * lado),
                              std::round(p.meio.y + std::sin(rumo) * d + std::cos(rumo) * lado)});
        }
        const std::vector<Ponto> linha = curva(marcos);
        const bool passa = std::all_of(linha.begin(), linha.end(), [&](const Ponto& q) {
            const int x = static_cast<int>(q.x), y = static_cast<int>(q.y);
            // `cheio` was made before there were ponds, so other ponds and earlier brooks show
            // only in `agua`. Near its own pond the line may touch water.
            const bool na_poca = distancia(q, p.meio) < std::max(p.rx, p.ry) + 3;
            return !cheio.perto(x, y) && !c.terreno.serra.perto(x, y) && (na_poca || !agua.perto(x, y));
        });
        if (!passa) continue;
        abrir_trilha(agua, linha, 2);
        // Where it rises is a little round pool.
        for (int dy = -2; dy <= 2; ++dy)
            for (int dx = -2; dx <= 2; ++dx)
                if (std::abs(dx) + std::abs(dy) < 4)
                    agua.por(static_cast<int>(linha.back().x) + dx, static_cast<int>(linha.back().y) + dy, 1);
        // The line runs from pond to source, so 3/5 lies somewhat nearer the source: of 40 points,
        // index 24.
        const Ponto vau = linha[linha.size() * 3 / 5], nascente = linha.back();
        const int vx = static_cast<int>(vau.x), vy = static_cast<int>(vau.y);
        if (const auto* passos = Cenario::um_de("OBJ_PASSADEIRA", vx, vy)) c.por(*passos, vx, vy, 0, 2);
        c.marcar(vx - 2, vy - 2, vx + 1, vy + 1, PASSARELA | LIVRE | SEM_PORTAL);
        const auto& pedras = flora_da_regiao(c.regiao(vx, vy)).pedras;
        const int nx = static_cast<int>(nascente.x), ny = static_cast<int>(nascente.y);
        for (auto [dx, dy, qual] :
             {std::tuple{-4, 0, size_t{0}}, {-1, -4, size_t{0}}, {3, -3, pedras.size() - 1}})
            c.por_se_couber(Cenario::um_de(pedras[qual], nx + dx, ny + dy), nx + dx, ny + dy);
        return;
    }
}

}  // namespace

void abrir_pocas(Cenario& c) {
    // The world is cut into squares of 58 tiles with at most one pond each. Ponds, then brooks,
    // are drawn in `agua`; c.terreno.agua receives them only in the last loop.
    const Mascara cheio = ocupado(c, 5);
    const Ruido borda(711, 7);
    Mascara agua(W + 1, H + 1);
    std::vector<Poca> pocas;
    for (int j = 0; j < H / ENTRE_POCAS; ++j)
        for (int i = 0; i < W / ENTRE_POCAS; ++i) {
            const uint32_t s = sorte_do_lugar(i, j, 712);
            // The middle falls 8 to 49 tiles into its square, so ponds of neighbouring squares
            // have their middles at least 17 tiles apart.
            const int cx = i * ENTRE_POCAS + 8 + static_cast<int>(s % (ENTRE_POCAS - 16)),
                      cy = j * ENTRE_POCAS + 8 + static_cast<int>(s / 64 % (ENTRE_POCAS - 16));
            const Regiao& r = c.regiao(cx, cy);
            if (r.mar() || s / 4096 % 100 >= gosto_de_poca(r.bioma) * 100 || c.terreno.serra.perto(cx, cy))
                continue;
            // Half widths are 4.5 to 8.5 and 3 to 5. The noise moves the limit between 0.6 and
            // 1.4, so the widest reaches 8.5 times 1.18, about 10.1, and the margin of 2 round the
            // box is enough.
            const double rx = 4.5 + s / 65536 % 5, ry = 3 + s / 1048576 % 3;
            bool cabe = true;
            for (int y = static_cast<int>(cy - ry - 2); y <= cy + ry + 2 && cabe; ++y)
                for (int x = static_cast<int>(cx - rx - 2); x <= cx + rx + 2 && cabe; ++x)
                    cabe = !cheio.perto(x, y);
            if (!cabe) continue;
            for (int y = static_cast<int>(cy - ry - 2); y <= cy + ry + 2; ++y)
                for (int x = static_cast<int>(cx - rx - 2); x <= cx + rx + 2; ++x)
                    if (std::pow((x - cx) / rx, 2) + std::pow((y - cy) / ry, 2) < 1 + 0.4 * borda.em(x, y))
                        agua.por(x, y, 1);
            pocas.push_back({{cx + 0.0, cy + 0.0}, rx, ry, s});
        }
    agua = limpa(agua);
    for (const Poca& p : pocas) correr_riacho(c, agua, cheio, p);
    const Mascara perto = distancias(agua, 8);
    const Ruido capim(713, 5);
    const uint8_t campo = indice_do_chao("campo");
    for (int y = 0; y <= H; ++y)
        for (int x = 0; x <= W; ++x) {
            if (agua.em(x, y)) c.terreno.agua.em(x, y) = Agua::Lago;
            const std::string_view bioma = c.regiao(x, y).bioma;
            // In dry country green ground reaches 2.4 to 6.2 tiles from the water, less than the 8
            // given to distancias.
            if (perto.em(x, y) < std::max(2.4, 3.4 + 2.8 * capim.solto(x, y)) &&
                (bioma == "deserto" || bioma == "rochoso"))
                c.chao.em(x, y) = campo;
        }
}

void erguer_serras(Cenario& c) {
    const Mascara cheio = ocupado(c, 3);
    const Ruido recorte(701, 10), onda(702, 24), falha(704, 15);
    Mascara base(W + 1, H + 1);
    // A ridge is a stair of such heights, one behind the other.
    for (int y = 0; y <= H; ++y)
        for (int x = 0; x <= W; ++x) {
            // Each 15 rows hold 8.7 high ones and then low ones; the waves shift this by up to 6
            // rows. Without waves y = 5 gives `fundo` 0 and y = 13 gives 8, both high, while y =
            // 14 gives 9, low: there the southern face lies.
            const double s = y + 6 * onda.em(x, y) + 4000, fundo = s - std::floor(s / DEGRAU) * DEGRAU;
            base.em(x, y) = c.terreno.serra.em(x, y) && fundo < DEGRAU * 0.58 && falha.em(x, y) > -0.55;
        }
    auto tirar_ocupado = [&](Mascara& m) {
        for (size_t i = 0; i < m.dados().size(); ++i) m.dados()[i] = m.dados()[i] && !cheio.dados()[i];
    };
    tirar_ocupado(base);
    Mascara alto = organica(base, 1, recorte, 0.35);
    // Reshaping the outline may push it over occupied corners again, hence the second time.
    tirar_ocupado(alto);
    // Anything thinner than five corners is taken away again.
    alto = limpa(crescida(oposta(crescida(oposta(alto), 2)), 2));
    for (size_t i = 0; i < alto.dados().size(); ++i) c.alto.dados()[i] |= alto.dados()[i];
    // The order counts: faces and rock ground first, then stairs that look for straight faces,
    // then stones that keep off the stairs.
    firmar_encostas(c);
    por_escadas(c);
    rematar_encostas(c);
}
