#include "ferramentas/mapa/mundo/natureza.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "ferramentas/base/paralelo.h"
#include "ferramentas/mapa/mundo/cantos.h"
#include "ferramentas/mapa/mundo/chao.h"
#include "ferramentas/mapa/mundo/medidas.h"
#include "ferramentas/mapa/mundo/ruido.h"

namespace {

constexpr int W = LARGURA_MUNDO, H = ALTURA_MUNDO;
constexpr uint8_t LONGE = 16;

// How a biome is planted: share of its land under trees, and how often other things come (chance a place).
struct Feicao {
    std::string_view bioma;
    double mata, pedras, ervas, arbustos;
};
constexpr std::array<Feicao, 9> FEICOES = {{{"campo", .30, .30, .55, .30},
                                            {"floresta", .66, .25, .60, .45},
                                            {"praia", .24, .25, .40, .25},
                                            {"deserto", .05, .55, .25, .35},
                                            {"neve", .36, .40, .25, .20},
                                            {"pantano", .42, .20, .60, .40},
                                            {"mortos", .26, .40, .35, .15},
                                            {"rochoso", .24, .65, .30, .30},
                                            {"amaldicoada", .38, .40, .40, .25}}};

const Feicao& feicao(std::string_view bioma) {
    for (const Feicao& f : FEICOES)
        if (f.bioma == bioma) return f;
    return FEICOES.front();
}

// Distance in tiles from what is set, up to LONGE.
Mascara distancias(const Mascara& fonte) {
    Mascara d(fonte.largura(), fonte.altura(), LONGE);
    std::vector<std::pair<int, int>> frente, nova;
    for (int y = 0; y < d.altura(); ++y)
        for (int x = 0; x < d.largura(); ++x)
            if (fonte.em(x, y)) d.em(x, y) = 0, frente.push_back({x, y});
    for (uint8_t passo = 1; passo < LONGE && !frente.empty(); ++passo) {
        nova.clear();
        for (auto [x, y] : frente)
            for (auto [a, b] : {std::pair{x + 1, y}, {x - 1, y}, {x, y + 1}, {x, y - 1}})
                if (d.dentro(a, b) && d.em(a, b) == LONGE) d.em(a, b) = passo, nova.push_back({a, b});
        frente.swap(nova);
    }
    return d;
}

class Jardineiro {
  public:
    explicit Jardineiro(Cenario& c) : c_(c), mata_(W + 1, H + 1) {}

    void plantar() {
        abrir_clareiras();
        desenhar_matas();
        estender_mantas();
        por_recursos();
        por_pedras();
        plantar_matas();
        plantar_arbustos();
        semear_ervas();
    }

  private:
    bool selvagem(int x, int y) const {
        return !c_.tem(x, y, CUIDADO | LIVRE | SOLIDO) && !c_.terreno.molhado(x, y) &&
               !c_.terreno.ponte.perto(x, y);
    }

    // Open ground everywhere within reach: fights, doors of dungeons and the eye need it.
    void abrir_clareiras() {
        Mascara aberto(W, H);
        const Ruido borda(611, 6);
        for (int cy = 0; cy < H / LADO_PEDACO; ++cy)
            for (int cx = 0; cx < W / LADO_PEDACO; ++cx) {
                const uint32_t s = sorte_do_lugar(cx, cy, 601);
                const int x0 = cx * LADO_PEDACO + 9 + static_cast<int>(s % 14),
                          y0 = cy * LADO_PEDACO + 9 + static_cast<int>(s / 16 % 14);
                const double rx = 6.5 + s / 256 % 3, ry = 6 + s / 1024 % 2;
                clareiras_.push_back({static_cast<double>(x0), static_cast<double>(y0)});
                for (int y = y0 - 11; y <= y0 + 11; ++y)
                    for (int x = x0 - 11; x <= x0 + 11; ++x)
                        if (std::pow((x - x0) / rx, 2) + std::pow((y - y0) / ry, 2) <
                            1 + 0.35 * borda.em(x, y))
                            aberto.por(x, y, 1);
            }
        for (int y = 0; y < H; ++y)
            for (int x = 0; x < W; ++x) {
                // A crown hides what lies up to three tiles north of its trunk.
                for (int d = 0; d <= 3 && !aberto.em(x, y); ++d)
                    if (y >= d && c_.tem_via(x, y - d)) aberto.em(x, y) = 1;
                if (c_.tem(x, y, CUIDADO | LIVRE) || c_.terreno.molhado(x, y)) aberto.em(x, y) = 1;
            }
        luz_ = distancias(aberto);
    }

    void desenhar_matas() {
        const Ruido grande(621, 46), medio(622, 15), fino(623, 7), trilha(624, 19);
        para_cada_em_paralelo(H + 1, [&](size_t linha) {
            const int y = static_cast<int>(linha);
            for (int x = 0; x <= W; ++x) {
                if (luz_.perto(x, y) < 2) continue;
                const Feicao& f = feicao(c_.regiao(x, y).bioma);
                const double v = 0.5 + 0.22 * grande.em(x, y) + 0.3 * medio.em(x, y) + 0.14 * fino.em(x, y);
                const bool passagem = std::abs(trilha.em(x, y)) < 0.07;  // lanes, so that no wood is a wall
                mata_.em(x, y) = v > 1 - f.mata && !passagem;
            }
        });
        mata_ = limpa(mata_);
    }

    // The ground answers what stands on it.
    void estender_mantas() {
        const auto& chaos = arte::chaos();
        const uint8_t campo = indice_do_chao("campo"), floresta = indice_do_chao("floresta"),
                      rocha = indice_do_chao("rochoso");
        const Ruido prado(631, 17);
        for (int y = 0; y <= H; ++y)
            for (int x = 0; x <= W; ++x) {
                if (c_.terreno.agua.em(x, y) != Agua::Seco || c_.terreno.do_mar.em(x, y) < 4) continue;
                uint8_t& g = c_.chao.em(x, y);
                if (g == floresta && luz_.perto(x, y) < 2)
                    g = campo;
                else if (mata_.em(x, y) && !chaos[g].manta.empty())
                    g = indice_do_chao(chaos[g].manta);
                else if (g == rocha && prado.em(x, y) > 0.42 && c_.alto.em(x, y) == 0)
                    g = campo;
            }
    }

    void plantar_matas() {
        for (int y = 0; y < H; ++y)
            for (int x = y % 2; x < W; x += 2) {
                if (!mata_.em(x, y) || !selvagem(x, y)) continue;
                const uint32_t s = sorte_do_lugar(x, y, 641);
                if (s % 100 < 18) continue;
                const auto& flora = arte::flora(c_.regiao(x, y).bioma);
                const int l = luz_.em(x, y);
                const auto& lista = l <= 2 ? flora.claras : l <= 5 ? flora.arvores : flora.fundo;
                const auto familia = s / 128 % 97 == 0 ? flora.destaque[s % flora.destaque.size()]
                                                       : lista[s / 128 % lista.size()];
                c_.por_se_couber(Cenario::um_de(familia, x, y), x, y, static_cast<int>(s >> 20) % 19 - 9,
                                 -static_cast<int>(s >> 25) % 20);
            }
    }

    void por_pedras() {
        constexpr int PASSO = 13;
        for (int j = 0; j < H / PASSO; ++j)
            for (int i = 0; i < W / PASSO; ++i) {
                const uint32_t s = sorte_do_lugar(i, j, 651);
                const int x = i * PASSO + 2 + static_cast<int>(s % 9),
                          y = j * PASSO + 2 + static_cast<int>(s / 16 % 9);
                const Regiao& r = c_.regiao(x, y);
                if (s / 256 % 100 >= feicao(r.bioma).pedras * 100 || !selvagem(x, y) || luz_.em(x, y) == 0)
                    continue;
                const auto& pedras = arte::flora(r.bioma).pedras;
                // One big, one half as big touching it, one small apart.
                const int lado = s % 2 ? 1 : -1;
                c_.por_se_couber(Cenario::um_de(pedras.front(), x, y), x, y, -4 * lado);
                c_.por_se_couber(Cenario::um_de(pedras[pedras.size() / 2], x + 1, y), x + lado, y, -8 * lado,
                                 -2);
                c_.por_se_couber(Cenario::um_de(pedras.back(), x, y + 1), x - lado, y + 1, 6 * lado, -10);
            }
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
                const auto& lista = arte::flora(r.bioma).arbustos;
                c_.por_se_couber(Cenario::um_de(lista[s / 128 % lista.size()], x, y), x, y,
                                 static_cast<int>(s >> 20) % 15 - 7, -static_cast<int>(s >> 26) % 12);
            }
    }

    // Herbs and tall grass stand in families of one kind.
    void semear_ervas() {
        constexpr int PASSO = 11;
        for (int j = 0; j < H / PASSO; ++j)
            for (int i = 0; i < W / PASSO; ++i) {
                const uint32_t s = sorte_do_lugar(i, j, 671);
                const int x = i * PASSO + 2 + static_cast<int>(s % 7),
                          y = j * PASSO + 2 + static_cast<int>(s / 8 % 7);
                const auto& r = c_.regiao(x, y);
                if (r.mar() || s / 64 % 100 >= feicao(r.bioma).ervas * 100) continue;
                const bool molhado = !c_.terreno.seco_em_volta(x, y, 3);
                const auto& flora = arte::flora(r.bioma);
                const auto& lista = molhado ? flora.margem : flora.ervas;
                const auto familia = lista[s / 8192 % lista.size()];
                for (uint32_t k = 0, n = 3 + s / 512 % 5; k < n; ++k) {
                    const uint32_t q = sorte_do_lugar(x, y, 680 + k);
                    const int a = x + static_cast<int>(q % 5) - 2, b = y + static_cast<int>(q / 8 % 4) - 1;
                    if (selvagem(a, b) && !c_.tem_via(a, b))
                        c_.por_se_couber(Cenario::um_de(familia, a, b), a, b,
                                         static_cast<int>(q >> 20) % 17 - 8, -static_cast<int>(q >> 26) % 20);
                }
            }
    }

    // What the professions live on: ore, timber and herbs of the region's bands round every clearing.
    void por_recursos() {
        const int colunas = W / LADO_PEDACO;
        for (size_t n = 0; n < clareiras_.size(); ++n) {
            const int cx = static_cast<int>(clareiras_[n].x), cy = static_cast<int>(clareiras_[n].y);
            const Regiao& r = c_.regiao(cx, cy);
            if (r.mar()) continue;
            const bool comeco = r.nivel_min <= 9;
            std::vector<int> niveis = {c_.plano.faixa_do_nivel(r.nivel_min).nivel,
                                       c_.plano.faixa_do_nivel(r.nivel_max).nivel};
            if (comeco) niveis.push_back(1);
            const uint32_t s =
                sorte_do_lugar(static_cast<int>(n) % colunas, static_cast<int>(n) / colunas, 691);
            constexpr std::array<std::string_view, 3> tipos = {"MIN", "MAD", "ERV"};
            for (uint32_t t = 0; t < 3; ++t) {
                const int nivel = niveis[(s / 4 + t) % niveis.size()];
                const double angulo = s % 628 / 100.0 + t * 2.1;
                for (int k = 0; k < (t == 2 ? 4 : 3); ++k) {
                    const double d = 7.5 + k % 2, a = angulo + k * 0.28;
                    const int x = cx + static_cast<int>(std::lround(std::cos(a) * d)),
                              y = cy + static_cast<int>(std::lround(std::sin(a) * d * 0.85));
                    if (selvagem(x, y) && !c_.tem_via(x, y))
                        c_.por_se_couber(arte::recurso(tipos[t], nivel, k), x, y, 0, -6 * (k % 3));
                }
            }
        }
    }

    Cenario& c_;
    Mascara mata_;  // corners under trees
    Mascara luz_;   // tiles from the nearest open ground
    std::vector<Ponto> clareiras_;
};

std::string_view chao_da_falesia(std::string_view chao) {
    constexpr std::array<std::string_view, 5> proprias = {"rochoso", "deserto", "neve", "amaldicoada",
                                                          "mortos"};
    return std::find(proprias.begin(), proprias.end(), chao) != proprias.end() ? chao : "campo";
}

}  // namespace

void erguer_serras(Cenario& c) {
    Mascara perto(W + 1, H + 1);  // where no cliff may stand
    for (int y = 0; y <= H; ++y)
        for (int x = 0; x <= W; ++x)
            perto.em(x, y) = c.via.em(x, y) != Via::Nenhuma || c.terreno.agua.em(x, y) != Agua::Seco ||
                             c.tem(x, y, CUIDADO | LIVRE);
    perto = crescida(perto, 4);
    const Ruido recorte(701, 11);
    Mascara um(W + 1, H + 1);
    for (int y = 0; y <= H; ++y)
        for (int x = 0; x <= W; ++x) um.em(x, y) = c.terreno.serra.em(x, y) && !perto.em(x, y);
    // Broad steps read as rock; anything thinner than five corners is taken away again.
    um = crescida(oposta(crescida(oposta(um), 3)), 3);
    Mascara dois = oposta(crescida(oposta(um), 5));
    for (int y = 0; y <= H; ++y)
        for (int x = 0; x <= W; ++x) dois.em(x, y) = dois.em(x, y) && recorte.em(x, y) > -0.25;
    dois = crescida(oposta(crescida(oposta(dois), 2)), 2);
    um = limpa(um), dois = limpa(dois);
    const Mascara rocha = crescida(um, 2);
    for (int y = 0; y <= H; ++y)
        for (int x = 0; x <= W; ++x) {
            c.alto.em(x, y) = static_cast<uint8_t>(um.em(x, y) + (um.em(x, y) && dois.em(x, y)));
            if (rocha.em(x, y) && c.terreno.agua.em(x, y) == Agua::Seco)
                c.chao.em(x, y) = indice_do_chao(chao_da_falesia(chao_da_regiao(c.regiao(x, y))));
        }
    for (int y = 0; y < H; ++y)
        for (int x = 0; x < W; ++x)
            for (uint8_t nivel : {1, 2}) {
                int caso = 0;
                for (auto [i, j, bit] : {std::tuple{0, 0, 1}, {1, 0, 2}, {0, 1, 4}, {1, 1, 8}})
                    caso |= c.alto.em(x + i, y + j) >= nivel ? bit : 0;
                if (caso == 0 || caso == 15) continue;
                c.marcar(x, y, SOLIDO | CUIDADO);
                if (arte::caso_com_pe(caso)) c.marcar(x, y + 1, SOLIDO | CUIDADO);
            }
}

void plantar(Cenario& c) { Jardineiro(c).plantar(); }
