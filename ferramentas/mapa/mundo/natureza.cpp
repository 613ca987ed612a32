#include "ferramentas/mapa/mundo/natureza.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "ferramentas/base/paralelo.h"
#include "ferramentas/mapa/mundo/cantos.h"
#include "ferramentas/mapa/mundo/chao.h"
#include "ferramentas/mapa/mundo/formas.h"
#include "ferramentas/mapa/mundo/medidas.h"
#include "ferramentas/mapa/mundo/ruido.h"

namespace {

constexpr int W = LARGURA_MUNDO, H = ALTURA_MUNDO;

// How a biome is planted: share of its land under woods, and the chance of other things at each of their
// places.
struct Feicao {
    std::string_view bioma;
    double mata, bosquetes, pedras, ervas, arbustos;
};
constexpr std::array<Feicao, 9> FEICOES = {{{"campo", .30, .62, .30, .75, .35},
                                            {"floresta", .60, .35, .25, .75, .45},
                                            {"praia", .26, .60, .30, .65, .30},
                                            {"deserto", .05, .34, .60, .40, .35},
                                            {"neve", .36, .55, .45, .35, .25},
                                            {"pantano", .42, .60, .25, .80, .45},
                                            {"mortos", .26, .55, .45, .50, .20},
                                            {"rochoso", .20, .50, .85, .40, .35},
                                            {"amaldicoada", .38, .55, .45, .50, .30}}};

const Feicao& feicao(std::string_view bioma) {
    for (const Feicao& f : FEICOES)
        if (f.bioma == bioma) return f;
    return FEICOES.front();
}

template <class T>
const T& escolher(const std::vector<T>& lista, uint32_t sorte) {
    return lista[sorte % lista.size()];
}

// A place in each cell of a grid, moved by chance: even enough to fill the land, uneven enough to hide the
// grid.
template <class F>
void cada_lugar(int passo, uint32_t uso, F f) {
    for (int j = 0; j < H / passo; ++j)
        for (int i = 0; i < W / passo; ++i) {
            const uint32_t s = sorte_do_lugar(i, j, uso);
            f(i * passo + static_cast<int>(s % passo), j * passo + static_cast<int>(s / 128 % passo),
              s / 16384);
        }
}

class Jardineiro {
  public:
    Jardineiro(Cenario& c, const std::vector<Cena>& cenas) : c_(c), cenas_(cenas), mata_(W + 1, H + 1) {}

    void plantar() {
        abrir_clareiras();
        desenhar_matas();
        clarear_chao();
        contar_historias();
        por_recursos();
        por_pedras();
        plantar_matas();
        plantar_bosquetes();
        plantar_arbustos();
        marcar_beiradas();
        plantar_margens();
        semear_ervas();
        cobrir_de_sombra();
    }

  private:
    bool selvagem(int x, int y) const {
        return !c_.tem(x, y, CUIDADO | LIVRE | SOLIDO) && !c_.terreno.molhado(x, y) &&
               !c_.terreno.ponte.perto(x, y);
    }

    // Open ground everywhere within reach: fights, doors of dungeons and the eye need it.
    void abrir_clareiras() {
        Mascara aberto(W, H);
        const Ruido borda(611, 5);
        for (int cy = 0; cy < H / LADO_PEDACO; ++cy)
            for (int cx = 0; cx < W / LADO_PEDACO; ++cx) {
                const uint32_t s = sorte_do_lugar(cx, cy, 601);
                const int x0 = cx * LADO_PEDACO + 7 + static_cast<int>(s % 18),
                          y0 = cy * LADO_PEDACO + 7 + static_cast<int>(s / 32 % 18);
                const double rx = 6.5 + s / 1024 % 5, ry = 6 + s / 8192 % 4;
                clareiras_.push_back({static_cast<double>(x0), static_cast<double>(y0)});
                for (int y = y0 - 13; y <= y0 + 13; ++y)
                    for (int x = x0 - 15; x <= x0 + 15; ++x)
                        if (std::pow((x - x0) / rx, 2) + std::pow((y - y0) / ry, 2) <
                            1 + 0.7 * std::max(-0.25, borda.em(x, y)))
                            aberto.por(x, y, 1);
            }
        for (int y = 0; y < H; ++y)
            for (int x = 0; x < W; ++x) {
                // A crown hides what lies up to three tiles north of its trunk.
                for (int d = 0; d <= 3 && !aberto.em(x, y); ++d)
                    if (y >= d && (c_.tem_via(x, y - d) || c_.tem(x, y - d, ESCADA))) aberto.em(x, y) = 1;
                if (c_.tem(x, y, CUIDADO | LIVRE) || c_.terreno.molhado(x, y)) aberto.em(x, y) = 1;
            }
        luz_ = distancias(aberto, 16);
    }

    double luz(int x, int y) const { return luz_.perto(x, y) + 1.3 * desalinho_.em(x, y); }

    void desenhar_matas() {
        const Ruido grande(621, 46), medio(622, 15), fino(623, 7), trilha(624, 19);
        para_cada_em_paralelo(H + 1, [&](size_t linha) {
            const int y = static_cast<int>(linha);
            for (int x = 0; x <= W; ++x) {
                if (luz_.perto(x, y) < 1 || luz(x, y) < 1.6) continue;
                const Feicao& f = feicao(c_.regiao(x, y).bioma);
                const double v = 0.5 + 0.22 * grande.em(x, y) + 0.3 * medio.em(x, y) + 0.14 * fino.em(x, y);
                const bool passagem = std::abs(trilha.em(x, y)) < 0.07;  // lanes, so that no wood is a wall
                mata_.em(x, y) = v > 1 - f.mata && !passagem;
            }
        });
        mata_ = limpa(mata_);
    }

    // Light falls on grass: clearings and waysides in the deep wood; and hollows between the rocks are green.
    void clarear_chao() {
        const uint8_t campo = indice_do_chao("campo"), floresta = indice_do_chao("floresta"),
                      rocha = indice_do_chao("rochoso");
        const Ruido prado(631, 17);
        for (int y = 0; y <= H; ++y)
            for (int x = 0; x <= W; ++x) {
                if (c_.terreno.agua.em(x, y) != Agua::Seco || c_.terreno.do_mar.em(x, y) < 4) continue;
                uint8_t& g = c_.chao.em(x, y);
                if (g == floresta && !mata_.em(x, y) && luz(x, y) < 2.4)
                    g = campo;
                else if (g == rocha && prado.em(x, y) > 0.42 && c_.alto.em(x, y) == 0)
                    g = campo;
            }
    }

    void contar_historias() {
        cada_lugar(52, 635, [&](int x, int y, uint32_t s) {
            const Regiao& r = c_.regiao(x, y);
            if (r.mar()) return;
            const auto cultura = cultura_da_regiao(r);
            std::vector<const Cena*> servem;
            for (const Cena& k : cenas_)
                if (k.serve(r.bioma, cultura)) servem.push_back(&k);
            if (servem.empty()) return;
            const Cena& cena = *escolher(servem, s);
            // The nearest spot with room, not in the middle of the way.
            for (int raio = 0; raio < 12; raio += 2)
                for (int k = 0; k < std::max(1, raio * 2); ++k) {
                    const double a = k * 3.14159265 / std::max(1, raio);
                    const int tx = x + static_cast<int>(std::lround(std::cos(a) * raio)),
                              ty = y + static_cast<int>(std::lround(std::sin(a) * raio));
                    if (!ha_lugar(tx, ty, cena.meia_largura, cena.meia_altura) ||
                        !montar_cena(c_, cena, cultura, tx, ty))
                        continue;
                    c_.marcar(tx - cena.meia_largura, ty - cena.meia_altura, tx + cena.meia_largura,
                              ty + cena.meia_altura, CUIDADO);
                    return;
                }
        });
    }

    bool ha_lugar(int tx, int ty, int mx, int my) const {
        for (int y = ty - my - 1; y <= ty + my + 1; ++y)
            for (int x = tx - mx - 1; x <= tx + mx + 1; ++x)
                if (!selvagem(x, y) || mata_.perto(x, y) || c_.tem_via(x, y)) return false;
        return true;
    }

    void plantar_matas() {
        for (int y = 0; y < H; ++y)
            for (int x = y % 2; x < W; x += 2) {
                if (!mata_.em(x, y) || !selvagem(x, y)) continue;
                const uint32_t s = sorte_do_lugar(x, y, 641);
                if (s % 100 < 18) continue;
                const auto& flora = flora_da_regiao(c_.regiao(x, y));
                const double l = luz(x, y);
                const auto& lista = l <= 2.5 ? flora.claras : l <= 5 ? flora.arvores : flora.fundo;
                const auto familia =
                    s / 128 % 211 == 0 ? escolher(flora.destaque, s) : escolher(lista, s / 128);
                c_.por_se_couber(Cenario::um_de(familia, x, y), x, y, static_cast<int>(s >> 20) % 19 - 9,
                                 -static_cast<int>(s >> 25) % 20);
            }
    }

    // Where the land is open, trees stand together in small groups, more in one country than in the next.
    void plantar_bosquetes() {
        const Ruido pais(642, 50);
        cada_lugar(10, 643, [&](int x, int y, uint32_t s) {
            const Regiao& r = c_.regiao(x, y);
            if (r.mar() || !selvagem(x, y) || mata_.em(x, y) || luz_.em(x, y) < 1) return;
            if (s % 100 >= feicao(r.bioma).bosquetes * (70 + 60 * pais.em(x, y))) return;
            const bool sozinha = s / 128 % 4 == 0;
            plantar_bosquete(c_, x, y, sozinha ? 1 : 2 + static_cast<int>(s / 512 % 5),
                             flora_da_regiao(r).bioma);
        });
    }

    // One big, one half as big touching it, one small apart.
    void por_pedras() {
        cada_lugar(13, 651, [&](int x, int y, uint32_t s) {
            const Regiao& r = c_.regiao(x, y);
            if (s % 100 >= feicao(r.bioma).pedras * 100 || !selvagem(x, y)) return;
            const auto& pedras = flora_da_regiao(r).pedras;
            const int lado = s / 128 % 2 ? 1 : -1;
            c_.por_se_couber(Cenario::um_de(pedras.front(), x, y), x, y, -4 * lado);
            c_.por_se_couber(Cenario::um_de(pedras[pedras.size() / 2], x + 1, y), x + lado, y, -8 * lado, -2);
            c_.por_se_couber(Cenario::um_de(pedras.back(), x, y + 1), x - lado, y + 1, 6 * lado, -10);
        });
        // Dunes all bow the same way and come in twos and threes.
        cada_lugar(15, 652, [&](int x, int y, uint32_t s) {
            if (chao_da_regiao(c_.regiao(x, y)) != "deserto" || s % 3 == 0) return;
            for (int k = 0; k < 2 + static_cast<int>(s / 4 % 2); ++k) {
                const int a = x + k * 3, b = y + k * 2;
                const auto* o = Cenario::um_de("OBJ_DUNA", a, b);
                bool areia = o != nullptr;
                for (int i = -4; i <= 4 && areia; ++i)
                    for (int j = -2; j <= 1 && areia; ++j)
                        areia = selvagem(a + i, b + j) && !c_.tem_via(a + i, b + j) &&
                                arte::chaos()[c_.chao.perto(a + i, b + j)].nome == "deserto";
                if (areia) c_.por(*o, a, b);
            }
        });
    }

    void plantar_arbustos() {
        for (int y = 0; y < H; ++y)
            for (int x = 0; x < W; ++x) {
                const bool beira = !mata_.em(x, y) &&
                                   (mata_.perto(x + 1, y) || mata_.perto(x - 1, y) || mata_.perto(x, y - 1));
                if (!beira || !selvagem(x, y)) continue;
                const uint32_t s = sorte_do_lugar(x, y, 661);
                const auto& r = c_.regiao(x, y);
                if (s % 100 >= feicao(r.bioma).arbustos * 45) continue;
                c_.por_se_couber(Cenario::um_de(escolher(flora_da_regiao(r).arbustos, s / 128), x, y), x, y,
                                 static_cast<int>(s >> 20) % 15 - 7, -static_cast<int>(s >> 26) % 12);
            }
    }

    // Seen from the south, the far edge of a height is a mere line: bushes and stones tell that it is one.
    void marcar_beiradas() {
        for (int y = 2; y < H - 2; ++y)
            for (int x = 1; x < W - 1; ++x) {
                if (c_.alto.em(x, y) <= c_.alto.em(x, y - 1) || c_.tem(x, y, ESCADA | LIVRE)) continue;
                const uint32_t s = sorte_do_lugar(x, y, 667);
                if (s % 100 > 42) continue;
                const auto& flora = flora_da_regiao(c_.regiao(x, y));
                const auto* o = Cenario::um_de(
                    s / 128 % 3 ? escolher(flora.arbustos, s / 512) : flora.pedras.back(), x, y);
                if (o && !c_.tem(x, y, CONSTRUCAO) && !c_.terreno.molhado(x, y))
                    c_.por(*o, x, y, static_cast<int>(s >> 20) % 19 - 9, -8 - static_cast<int>(s >> 27) % 8);
            }
    }

    // Reeds and flowers at fresh water, in clumps with gaps between them.
    void plantar_margens() {
        const Ruido tufos(665, 6);
        for (int y = 1; y < H - 1; ++y)
            for (int x = 1; x < W - 1; ++x) {
                if (c_.terreno.do_mar.em(x, y) < 12 || tufos.em(x, y) < 0.1 || !selvagem(x, y) ||
                    c_.terreno.seco_em_volta(x, y, 1))
                    continue;
                const uint32_t s = sorte_do_lugar(x, y, 666);
                if (s % 5 > 2) continue;
                c_.por_se_couber(
                    Cenario::um_de(escolher(flora_da_regiao(c_.regiao(x, y)).margem, s / 8), x, y), x, y,
                    static_cast<int>(s >> 20) % 19 - 9, -static_cast<int>(s >> 26) % 14);
            }
    }

    // Herbs and tall grass stand in families of one kind.
    void semear_ervas() {
        cada_lugar(10, 671, [&](int x, int y, uint32_t s) {
            const auto& r = c_.regiao(x, y);
            if (r.mar() || s % 100 >= feicao(r.bioma).ervas * 100) return;
            const auto familia = escolher(flora_da_regiao(r).ervas, s / 128);
            const bool campina = s / 1024 % 4 == 0;  // now and then a whole meadow of it
            for (uint32_t k = 0, n = campina ? 16 : 3 + s / 4096 % 5; k < n; ++k) {
                const uint32_t q = sorte_do_lugar(x, y, 680 + k);
                const int raio = campina ? 4 : 2;
                const int a = x + static_cast<int>(q % static_cast<uint32_t>(2 * raio + 1)) - raio,
                          b = y + static_cast<int>(q / 16 % static_cast<uint32_t>(2 * raio)) - raio + 1;
                if (selvagem(a, b) && !c_.tem_via(a, b))
                    c_.por_se_couber(Cenario::um_de(familia, a, b), a, b, static_cast<int>(q >> 20) % 17 - 8,
                                     -static_cast<int>(q >> 26) % 20);
            }
        });
    }

    // What the professions live on: ore, timber and herbs of the region's bands at the rim of every clearing.
    void por_recursos() {
        for (size_t n = 0; n < clareiras_.size(); ++n) {
            const int cx = static_cast<int>(clareiras_[n].x), cy = static_cast<int>(clareiras_[n].y);
            const Regiao& r = c_.regiao(cx, cy);
            if (r.mar()) continue;
            std::vector<int> niveis = {c_.plano.faixa_do_nivel(r.nivel_min).nivel,
                                       c_.plano.faixa_do_nivel(r.nivel_max).nivel};
            if (r.nivel_min <= 9) niveis.push_back(1);
            const uint32_t s = sorte_do_lugar(cx, cy, 691);
            constexpr std::array<std::string_view, 3> tipos = {"MIN", "MAD", "ERV"};
            for (uint32_t t = 0; t < 3; ++t) {
                const int nivel = niveis[(s / 4 + t) % niveis.size()];
                const double angulo = s % 628 / 100.0 + t * 2.1;
                const int ox = cx + static_cast<int>(std::lround(std::cos(angulo) * 8)),
                          oy = cy + static_cast<int>(std::lround(std::sin(angulo) * 6.5));
                constexpr std::array<std::pair<int, int>, 4> juntos = {{{0, 0}, {2, 0}, {1, 1}, {-1, 1}}};
                for (int k = 0; k < (t == 2 ? 4 : 3); ++k) {
                    const auto [dx, dy] = juntos[static_cast<size_t>(k)];
                    const int x = ox + dx, y = oy + dy;
                    if (selvagem(x, y) && !c_.tem_via(x, y))
                        c_.por_se_couber(arte::recurso(tipos[t], nivel, k), x, y,
                                         static_cast<int>(s >> (4 + k)) % 9 - 4, -6 * k);
                }
            }
        }
    }

    // The ground under trees is dark, also under the smallest group.
    void cobrir_de_sombra() {
        Mascara copa(W + 1, H + 1);
        for (const Coisa& k : c_.coisas) {
            if (k.objeto->categoria != "arvore") continue;
            const double px = k.x / 32.0, py = k.y / 32.0 - 0.3;
            for (int y = static_cast<int>(py) - 1; y <= py + 2; ++y)
                for (int x = static_cast<int>(px) - 1; x <= px + 2; ++x)
                    if (std::pow((x - px) / 1.6, 2) + std::pow((y - py) / 1.3, 2) < 1) copa.por(x, y, 1);
        }
        copa = limpa(copa);
        const auto& chaos = arte::chaos();
        for (int y = 0; y <= H; ++y)
            for (int x = 0; x <= W; ++x) {
                uint8_t& g = c_.chao.em(x, y);
                if (copa.em(x, y) && !chaos[g].manta.empty() && c_.terreno.agua.em(x, y) == Agua::Seco &&
                    c_.via.em(x, y) == Via::Nenhuma)
                    g = indice_do_chao(chaos[g].manta);
            }
    }

    Cenario& c_;
    const std::vector<Cena>& cenas_;
    Mascara mata_;  // corners under woods
    Mascara luz_;   // tiles from the nearest open ground
    Ruido desalinho_{607, 6};
    std::vector<Ponto> clareiras_;
};

}  // namespace

void plantar_bosquete(Cenario& c, int tx, int ty, int arvores, std::string_view bioma) {
    constexpr std::array<std::pair<int, int>, 7> lugares = {
        {{0, 0}, {-1, 1}, {2, 1}, {-2, -1}, {1, 2}, {3, 0}, {-3, 1}}};
    const auto& flora = arte::flora(bioma);
    const uint32_t s = sorte_do_lugar(tx, ty, 645);
    const int lado = s % 2 ? 1 : -1;
    const auto dominante = escolher(flora.arvores, s / 2);
    int postas = 0;
    for (int k = 0; k < std::min<int>(arvores, lugares.size()); ++k) {
        const int x = tx + lugares[static_cast<size_t>(k)].first * lado,
                  y = ty + lugares[static_cast<size_t>(k)].second;
        // Nobody may vanish behind a crown where people walk.
        if (c.tem(x, y - 1, LIVRE) || c.tem(x, y - 2, LIVRE) || c.tem_via(x, y - 1)) continue;
        const uint32_t q = sorte_do_lugar(x, y, 646);
        const auto familia = k < 2        ? dominante
                             : q % 3 == 0 ? escolher(flora.claras, q / 4)
                                          : escolher(flora.arvores, q / 4);
        const auto* o = Cenario::um_de(s / 64 % 23 == 0 ? escolher(flora.destaque, s / 128) : familia, x, y);
        postas +=
            c.por_se_couber(o, x, y, static_cast<int>(q >> 20) % 17 - 8, -static_cast<int>(q >> 26) % 16);
    }
    if (postas < 2) return;
    for (int k = 0; k < 2; ++k) {
        const int x = tx + (k ? 3 : -2) * lado, y = ty + 2 + k % 2;
        if (!c.tem(x, y, LIVRE))
            c.por_se_couber(Cenario::um_de(escolher(flora.arbustos, s / 16 + static_cast<uint32_t>(k)), x, y),
                            x, y, 3 * lado, -6);
    }
}

void plantar(Cenario& c, const std::vector<Cena>& cenas) { Jardineiro(c, cenas).plantar(); }
