/*
 * Fills a finished land with scenes, trails, trees, rocks, herbs, ore and flowers. One gardener
 * object works through a fixed row of steps over the same Cenario, and what an early step marks,
 * opens or places decides what later ones find free. Scenes and the trails to them come first and
 * cut room into the woods; then ground, resources and rocks, then trees and undergrowth, then
 * shade worked out from the trees that really stand, and flowers last. Choices draw on
 * sorte_do_lugar and on Ruido fields, with a number of its own for nearly every use, so that one
 * step's pattern does not show through in another's.
 */
#include "ferramentas/mapa/mundo/natureza.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <optional>

#include "ferramentas/mapa/mundo/cantos.h"
#include "ferramentas/mapa/mundo/chao.h"
#include "ferramentas/mapa/mundo/matas.h"
#include "ferramentas/mapa/mundo/medidas.h"
#include "ferramentas/mapa/mundo/ruido.h"

namespace {

// Tiles run from 0 to W - 1, but ground, ways and masks lie on corners, from 0 to W. That is why
// the masks here are W + 1 by H + 1 and some loops end with <=.
constexpr int W = LARGURA_MUNDO, H = ALTURA_MUNDO;

// The chance of things at each of their places.
struct Feicao {
    // Matched against terra_da_regiao, not against the region's own bioma field.
    std::string_view bioma;
    // Shares of one. ervas is used as it stands, bosquetes and pedras are first multiplied by a
    // noise that makes rich and poor country, and arbustos counts for 45 in 100 at most.
    double bosquetes, pedras, ervas, arbustos;
};
// The first row doubles as the answer for a land that is not listed, so campo has to stay in
// front.
constexpr std::array<Feicao, 9> FEICOES = {{{"campo", .70, .28, .60, .35},
                                            {"floresta", .35, .25, .65, .45},
                                            {"praia", .55, .30, .55, .30},
                                            {"deserto", .55, .85, .55, .35},
                                            {"neve", .50, .45, .35, .25},
                                            {"pantano", .55, .25, .70, .45},
                                            {"mortos", .50, .45, .45, .20},
                                            {"rochoso", .50, .85, .40, .35},
                                            {"amaldicoada", .50, .45, .50, .30}}};
constexpr int ENTRE_PARADAS = 19;  // tiles of road from one thing worth a look to the next

// Goes by the ground of the region and not by its land, so canyons and dry beds get table rocks as
// well.
bool tem_mesas(const Regiao& r) {
    return r.chao == "deserto" || r.chao == "canion" || r.chao == "garganta" || r.chao == "leito";
}

// A plain search is enough for nine rows. An unknown name gets the values of campo instead of an
// error.
const Feicao& feicao(std::string_view bioma) {
    for (const Feicao& f : FEICOES)
        if (f.bioma == bioma) return f;
    return FEICOES.front();
}

// The list must hold at least one entry, for a remainder by zero is undefined. The result refers
// into the list. Callers divide their draw before they pass it, so that the kind chosen does not
// hang on the digits that already decided something else.
template <class T>
const T& escolher(const std::vector<T>& lista, uint32_t sorte) {
    return lista[sorte % lista.size()];
}

// A place in each cell of a grid, moved by chance: even enough to fill the land, uneven enough to hide the
// grid.
template <class F>
void cada_lugar(int passo, uint32_t uso, F f) {
    // The division drops the remainder: with passo 58 there are 39 cells across, 2262 tiles, and
    // the last 42 columns get no place. In return no place ever falls outside the map.
    for (int j = 0; j < H / passo; ++j)
        for (int i = 0; i < W / passo; ++i) {
            const uint32_t s = sorte_do_lugar(i, j, uso);
            // The two shifts and the draw handed on come from different parts of s. After the
            // division by 16384 only 18 bits are left, so f sees values below 262144; whoever
            // needs higher bits must draw anew, as semear_ervas does.
            f(i * passo + static_cast<int>(s % passo), j * passo + static_cast<int>(s / 128 % passo),
              s / 16384);
        }
}

// Chooses scenes so that a region does not tell the same story twice before it has told all others, and tells
// its own first.
class Contador {
  public:
    // Keeps a reference, so the list must outlive the Contador and must not grow or move. vezes_
    // holds one map a scene, from region id to how often it was told there.
    explicit Contador(const std::vector<Cena>& cenas) : cenas_(cenas), vezes_(cenas.size()) {}

    // The cheapest scene wins, and on equal price the earlier one. A scene of the region itself
    // costs 0 when untold and 10 after one telling; one that only fits its land costs 9, then 25.
    // Chance adds 0 to 12.375, enough to mix neighbours in price but not to bring back a scene of
    // its own told twice (20) before an untold one. Gives nullptr when nothing fits. Choosing does
    // not count as telling: that is done by contada.
    const Cena* escolher(const Regiao& r, std::string_view cultura, uint32_t sorte) {
        // Drops the first four characters of the id. A shorter id would make substr throw.
        const std::string_view codigo = std::string_view(r.id).substr(4);
        int melhor = -1;
        double menor = 1e9;
        for (size_t i = 0; i < cenas_.size(); ++i) {
            const bool daqui = cenas_[i].serve(codigo, cultura);
            if (!daqui && !cenas_[i].serve(terra_da_regiao(r), cultura)) continue;
            // Scenes that exist once in the world are placed by contar_unicas alone.
            if (cenas_[i].uma) continue;
            const double preco =
                vezes_[i][r.id] * (daqui ? 10 : 16) + (daqui ? 0 : 9) +
                sorte_do_lugar(static_cast<int>(i), static_cast<int>(sorte), 637) % 100 / 8.0;
            if (preco < menor) menor = preco, melhor = static_cast<int>(i);
        }
        return melhor < 0 ? nullptr : &cenas_[static_cast<size_t>(melhor)];
    }
    const std::vector<Cena>& cenas() const { return cenas_; }
    // The index comes from the address, so c must be the element of cenas_ itself. A copy would
    // give a meaningless index.
    void contada(const Cena& c, const Regiao& r) { ++vezes_[static_cast<size_t>(&c - cenas_.data())][r.id]; }

  private:
    const std::vector<Cena>& cenas_;
    std::vector<std::map<std::string, int>> vezes_;
};

// Holds what the steps share: the Cenario they all change, two separate tallies for stories and
// for landscapes, the woods, and the meadows that clarear_chao finds for semear_ervas.
class Jardineiro {
  public:
    Jardineiro(Cenario& c, const std::vector<Cena>& cenas, const std::vector<Cena>& paisagens)
        : c_(c), contador_(cenas), paisagens_(paisagens), matas_(c) {}

    // The order matters. Scenes and trails open the woods before clarear_chao asks where trees
    // will stand and before plantar_matas fills them. Resources and rocks go before the trees, so
    // they have the first choice of room. cobrir_de_sombra looks at trees already placed, so a
    // tree planted after it would get no shade, and espalhar_flores needs the final ground.
    void plantar() {
        compor_paisagens();
        beirar_estradas();
        contar_historias();
        clarear_chao();
        por_recursos();
        por_pedras();
        matas_.abrir_passagens(c_);
        plantar_matas();
        vestir_encostas();
        orlar_estradas();
        plantar_bosquetes();
        plantar_arbustos();
        plantar_margens();
        semear_ervas();
        cobrir_de_sombra();
        espalhar_flores();
    }

  private:
    // Ground that nobody has claimed: not kept, not blocked, dry and no bridge. Roads are not
    // asked about here, so steps that must keep off them add tem_via.
    bool selvagem(int x, int y) const {
        return !c_.tem(x, y, CUIDADO | LIVRE | SOLIDO) && !c_.terreno.molhado(x, y) &&
               !c_.terreno.ponte.perto(x, y);
    }

    // Wants one free tile around the scene as well. Half sizes of 3 and 2 ask for 9 by 7 tiles,
    // and one road tile or one claimed tile among them refuses the place.
    bool ha_lugar(int tx, int ty, int mx, int my) const {
        for (int y = ty - my - 1; y <= ty + my + 1; ++y)
            for (int x = tx - mx - 1; x <= tx + mx + 1; ++x)
                if (!selvagem(x, y) || c_.tem_via(x, y)) return false;
        return true;
    }

    // The one way by which stories and landscapes get into the world. The room is tested before
    // anything is built, and the telling is counted only after it worked. cena must belong to de,
    // because contada finds it by its address.
    bool contar(Contador& de, const Cena& cena, int tx, int ty) {
        const Regiao& r = c_.regiao(tx, ty);
        const int mx = cena.meia_largura, my = cena.meia_altura;
        if (!ha_lugar(tx, ty, mx, my) || !montar_cena(c_, cena, cultura_da_regiao(r), tx, ty)) return false;
        // From here on selvagem is false on these tiles, which keeps later scenes and plants from
        // being set on them.
        c_.marcar(tx - mx, ty - my, tx + mx, ty + my, CUIDADO);
        // Nobody finds a story that stands behind a wood.
        matas_.abrir(tx - mx - 1, ty - my - 1, tx + mx + 1, ty + my + 4);
        de.contada(cena, r);
        return true;
    }

    // Whoever follows a road finds something to look at before he is tired of it, now left, now right.
    void beirar_estradas() {
        for (const Estrada& e : c_.estradas.todas) {
            // Starts part of the way in, so the first stop comes early: a road begins at 11.4 of
            // the 19 tiles it needs, a trail at 7.6 of 34.2.
            double andado = e.trilha ? ENTRE_PARADAS * 0.4 : ENTRE_PARADAS * 0.6;
            for (size_t i = 0; i + 1 < e.pontos.size(); ++i) {
                const Ponto a = e.pontos[i], b = e.pontos[i + 1];
                const double d = distancia(a, b);
                andado += d;
                // Points closer than 0.1 are passed over because d divides below. Their length has
                // been added already, so nothing is lost from the count.
                if (andado < (e.trilha ? ENTRE_PARADAS * 1.8 : ENTRE_PARADAS) || d < 0.1) continue;
                const uint32_t s = sorte_do_lugar(static_cast<int>(a.x), static_cast<int>(a.y), 631);
                const Regiao& r = c_.regiao(static_cast<int>(a.x), static_cast<int>(a.y));
                if (r.mar()) continue;
                const Cena* cena = contador_.escolher(r, cultura_da_regiao(r), s);
                if (!cena) continue;
                const int lado = s / 64 % 2 ? 1 : -1;
                // The pair is the direction of the road turned by a right angle, with length one.
                // Only a scene that really found room sets the count back; otherwise the next
                // point of the road tries again at once.
                if (parar(*cena, a, {-(b.y - a.y) / d, (b.x - a.x) / d}, lado)) andado = 0;
            }
        }
    }

    // Tries the wanted side and then the other at one distance before it moves a tile further out,
    // so a near place on the wrong side beats a far one on the right side.
    bool parar(const Cena& cena, Ponto a, Ponto normal, int lado) {
        for (int longe = 3; longe <= 9; ++longe)
            for (int s : {lado, -lado}) {
                // Half the scene is added to the distance, so longe measures from the road to its
                // near edge. Beside a road running east the normal is (0, 1): with longe 3 and
                // meia_altura 2 the middle lies 5 rows from the road.
                const double dx = normal.x * s * (longe + cena.meia_largura * std::abs(normal.x)),
                             dy = normal.y * s * (longe + cena.meia_altura * std::abs(normal.y));
                if (contar(contador_, cena, static_cast<int>(std::lround(a.x + dx)),
                           static_cast<int>(std::lround(a.y + dy))))
                    return true;
            }
        return false;
    }

    // And off the roads there is something for those who look behind the trees.
    void contar_historias() {
        // A grid of 39 by 35 cells, so at most 1365 stories; cells at sea or without room stay
        // empty.
        cada_lugar(58, 635, [&](int x, int y, uint32_t s) { contar_perto(contador_, x, y, s); });
    }

    // Where it found room, or nothing.
    std::optional<std::pair<int, int>> contar_perto(Contador& de, int x, int y, uint32_t s) {
        // The scene is chosen once, for the region at the starting place. If it finds no room, no
        // other scene is tried.
        const Regiao& r = c_.regiao(x, y);
        const Cena* cena = r.mar() ? nullptr : de.escolher(r, cultura_da_regiao(r), s);
        if (!cena) return std::nullopt;
        // Rings of 0, 2 and so on up to 12 tiles, nearest first. A ring has twice its radius in
        // tries, which leaves about three tiles between them: 4 on the ring of 2, 24 on the ring
        // of 12. max gives the middle its single try and keeps the angle from dividing by zero.
        for (int raio = 0; raio < 14; raio += 2)
            for (int k = 0; k < std::max(1, raio * 2); ++k) {
                const double a = k * 3.14159265 / std::max(1, raio);
                const int tx = x + static_cast<int>(std::lround(std::cos(a) * raio)),
                          ty = y + static_cast<int>(std::lround(std::sin(a) * raio));
                // What goes back is the foot of the scene and not its middle, for that is where a
                // trail has to arrive.
                if (contar(de, *cena, tx, ty)) return std::pair{tx, ty + cena->beira()};
            }
        return std::nullopt;
    }

    // What is found only once in the world has the first choice. Where each stands.
    std::vector<Ponto> contar_unicas() {
        std::vector<Ponto> onde;
        for (const Cena& cena : paisagens_.cenas()) {
            // cada_lugar cannot be stopped, so falta lets the remaining places pass once the scene
            // stands. The rows are walked from y = 0 on, so the first one with room wins. A scene
            // that fits nowhere is left out without a word.
            bool falta = cena.uma;
            cada_lugar(5, 638, [&](int x, int y, uint32_t) {
                const Regiao& r = c_.regiao(x, y);
                // Only the region's own code counts here; fitting its land is not enough, as it is
                // in Contador::escolher.
                if (!falta || !cena.serve(std::string_view(r.id).substr(4), cultura_da_regiao(r))) return;
                if (!contar(paisagens_, cena, x, y)) return;
                onde.push_back({x + 0.0, y + cena.beira() + 0.0}), falta = false;
            });
        }
        return onde;
    }

    // The open wild has its goals too: an old tree, a pond, a ruin, and a path that leads there.
    void compor_paisagens() {
        // Trails are gathered apart and written into the map after the last one is found. So each
        // looks for ways that were there before, and does not end at another new trail. All
        // landscapes stand by then too, so no trail is drawn through one that comes later.
        Mascara trilhas(W + 1, H + 1);
        std::vector<Ponto> metas = contar_unicas();
        cada_lugar(31, 636, [&](int x, int y, uint32_t s) {
            // Where little grows there must be more to walk to.
            if (terra_da_regiao(c_.regiao(x, y)) != "deserto" && s % 2) return;
            if (const auto pe = contar_perto(paisagens_, x, y, s))
                metas.push_back({pe->first + 0.0, pe->second + 0.0});
        });
        for (const Ponto& p : metas) trilhar(trilhas, p);
        for (int y = 1; y < H; ++y)
            for (int x = 1; x < W; ++x) {
                // A way that exists already keeps its kind where a trail runs into it.
                if (!trilhas.em(x, y) || c_.via.em(x, y) != Via::Nenhuma) continue;
                c_.via.em(x, y) = via_do_chao(arte::chaos()[c_.chao.em(x, y)].nome);
                matas_.abrir(x - 1, y - 1, x + 1, y + 3);
            }
    }

    // What runs there every day wears the grass down, from the nearest road on, never quite straight.
    void trilhar(Mascara& trilhas, Ponto de) {
        // Looks for a way on rings of 9, 11 and so on up to 37 tiles around the goal, and takes
        // the first curve that can be walked. If none can, the goal stays without a path.
        constexpr int LONGE = 38;
        for (int raio = 9; raio <= LONGE; raio += 2)
            for (int k = 0; k < 24; ++k) {
                // 24 directions, 15 degrees apart. The share of raio turns every ring a little, so
                // that rings do not look along the same rays: on the ring of 9 the first direction
                // is 3.33 steps, about 50 degrees.
                const double a = (k + raio * 0.37) * 3.14159265 / 12;
                const Ponto ate{std::round(de.x + std::cos(a) * raio), std::round(de.y + std::sin(a) * raio)};
                if (c_.via.perto(static_cast<int>(ate.x), static_cast<int>(ate.y)) == Via::Nenhuma) continue;
                const uint32_t s = sorte_do_lugar(static_cast<int>(de.x), static_cast<int>(de.y), 639);
                // Bends the path like an S. On the ring of 21 the first inner point moves 2.52
                // tiles to one side and the second 1.51 to the other; the draw for the goal says
                // which side comes first.
                const double folga = (s % 2 ? 0.12 : -0.12) * raio;
                const Ponto a1{de.x + (ate.x - de.x) * 0.35 - std::sin(a) * folga,
                               de.y + (ate.y - de.y) * 0.35 + std::cos(a) * folga},
                    a2{de.x + (ate.x - de.x) * 0.7 + std::sin(a) * folga * 0.6,
                       de.y + (ate.y - de.y) * 0.7 - std::cos(a) * folga * 0.6};
                const std::vector<Ponto> linha = curva({de, a1, a2, ate});
                const bool passa = std::all_of(linha.begin(), linha.end(), [&](const Ponto& p) {
                    const int x = static_cast<int>(std::lround(p.x)), y = static_cast<int>(std::lround(p.y));
                    // Close to both ends only solid things stop the path. The scene's own tiles
                    // are marked CUIDADO, so with the strict test no path could reach its foot.
                    const bool fim = distancia(p, ate) < 2.5 || distancia(p, de) < 6.5;
                    // The point is a corner, and d runs through the four tiles that meet there:
                    // (0, 0), (1, 0), (0, 1) and (1, 1) to the left and up.
                    for (int d = 0; d < 4; ++d)
                        if (c_.tem(x - d % 2, y - d / 2, fim ? SOLIDO : SOLIDO | CUIDADO) ||
                            c_.terreno.molhado(x - d % 2, y - d / 2))
                            return false;
                    return true;
                });
                if (passa) return abrir_trilha(trilhas, linha, 1);
            }
    }

    // Light falls on grass: clearings and waysides in the deep wood. Hollows between the rocks are green, and
    // in the meadows there are places where things grow thick.
    void clarear_chao() {
        // Must run after the scenes and trails have opened the woods, since it asks matas_ what is
        // still wood, and before semear_ervas, which reads prado_.
        const uint8_t campo = indice_do_chao("campo"), floresta = indice_do_chao("floresta");
        const Ruido prado(631, 17), claro(632, 7), borda(633, 4);
        prado_ = Mascara(W + 1, H + 1);
        for (int y = 0; y <= H; ++y)
            for (int x = 0; x <= W; ++x) {
                uint8_t& g = c_.chao.em(x, y);
                // Water and the strip next to the sea keep the ground they have.
                if (c_.terreno.agua.em(x, y) != Agua::Seco || c_.terreno.do_mar.em(x, y) < 4) continue;
                // The broad noise decides where a meadow lies, the two finer ones at 0.3 fray its
                // edge.
                const double vico = prado.solto(x, y) + 0.3 * claro.solto(x, y) + 0.3 * borda.solto(x, y);
                const bool mata = matas_.em(x, y);
                // A corner that has just turned from forest floor into grass is not made a meadow
                // in the same pass.
                if (g == floresta && !mata)
                    g = campo;
                else
                    prado_.em(x, y) = vico > 0.74 && !mata && c_.terreno.do_mar.em(x, y) > 9;
            }
        // Nothing grows thick in a town or within six corners of it: with metade 20 the meadow
        // ends 26 from the middle.
        for (const Vila& v : c_.plano.vilas)
            for (int y = v.y - v.metade - 6; y <= v.y + v.metade + 6; ++y)
                for (int x = v.x - v.metade - 6; x <= v.x + v.metade + 6; ++x) prado_.por(x, y, 0);
        prado_ = limpa(prado_);
    }

    void plantar_matas() {
        const uint8_t praia = indice_do_chao("praia");
        const Ruido vizinhos(640, 6);
        // Every second tile, shifted by one in odd rows, like the dark squares of a chessboard.
        // Seven in a hundred of them are left out so that the pattern does not show.
        for (int y = 0; y < H; ++y)
            for (int x = y % 2; x < W; x += 2) {
                if (!matas_.em(x, y) || !selvagem(x, y)) continue;
                const uint32_t s = sorte_do_lugar(x, y, 641);
                if (s % 100 < 7) continue;
                const Regiao& r = c_.regiao(x, y);
                // In cold or dead lands the beach keeps the trees of its region instead of those
                // of warm shores.
                const bool fria = r.bioma == "neve" || r.bioma == "mortos" || r.bioma == "amaldicoada";
                const auto& flora =
                    c_.chao.em(x, y) == praia && !fria ? arte::flora("praia") : flora_da_regiao(r);
                const double l = matas_.luz(x, y);
                // The deeper in the wood, the darker the list: up to 2.2 the light trees of the
                // rim, up to 4.4 the common ones, beyond that fundo. Because luz is uneven, the
                // borders between them are ragged.
                const auto& lista = l <= 2.2 ? flora.claras : l <= 4.4 ? flora.arvores : flora.fundo;
                // Trees of one kind stand together, with a stranger here and there.
                const int vx = x + static_cast<int>(5 * vizinhos.solto(x, y)),
                          vy = y + static_cast<int>(5 * vizinhos.solto(y, x));
                // Five trees in six take the draw of their patch of 10 by 8 tiles, so neighbours
                // get the same number; the sixth draws for itself. vx and vy are bent by noise, or
                // the patches would show as rectangles.
                const uint32_t qual = s / 128 % 6 ? sorte_do_lugar(vx / 10, vy / 8, 640) : s / 1024;
                const auto familia = s / 128 % 211 == 0 ? escolher(flora.destaque, s) : escolher(lista, qual);
                // Moves the tree by -13 to 13 sideways and 0 to 23 up, which hides the rows.
                c_.por_se_couber(Cenario::um_de(familia, x, y), x, y, static_cast<int>(s >> 20) % 27 - 13,
                                 -static_cast<int>(s >> 25) % 24);
            }
    }

    // A cliff in the open would be a mere wall: trees look over its edge, and what has fallen lies at its
    // foot.
    void vestir_encostas() {
        const Ruido tufo(656, 6);
        // The margins leave room for what is set apart from the cliff: plants above reach up to y
        // - 4, things below down to y + 4.
        for (int y = 4; y < H - 6; ++y)
            for (int x = 2; x < W - 2; ++x) {
                if (!c_.encosta.em(x, y) || c_.tem(x, y, ESCADA) || tufo.solto(x, y) < -0.05) continue;
                const uint32_t s = sorte_do_lugar(x, y, 657);
                const auto& flora = flora_da_regiao(c_.regiao(x, y));
                const int acima = y - 1 - static_cast<int>(s / 64 % 4),
                          abaixo = y + 3 + static_cast<int>(s / 64 % 2);
                // Anything meant for a tile that is claimed or has a road is simply dropped.
                auto por = [&](std::string_view familia, int b) {
                    if (selvagem(x, b) && !c_.tem_via(x, b))
                        c_.por_se_couber(Cenario::um_de(familia, x, b), x, b,
                                         static_cast<int>(s >> 20) % 17 - 8, -static_cast<int>(s >> 26) % 14);
                };
                // One draw shares out the cliff tile: 0 to 2 a tree above, 3 a shrub above, 4 a
                // stone below, 5 a shrub below, 6 and 7 nothing. Two trees in three come from the
                // common list.
                if (s % 8 < 3) por(escolher(s / 8 % 3 ? flora.arvores : flora.claras, s / 1024), acima);
                if (s % 8 == 3) por(escolher(flora.arbustos, s / 1024), acima);
                if (s % 8 == 4) por(flora.pedras[s / 1024 % flora.pedras.size()], abaixo);
                if (s % 8 == 5) por(escolher(flora.arbustos, s / 1024), abaixo);
            }
    }

    // What grows beside a road where nobody mows: never two steps the same, and a tree now and then that
    // gives shade.
    void orlar_estradas() {
        for (const Estrada& e : c_.estradas.todas)
            for (size_t i = 0; i + 1 < e.pontos.size(); ++i) {
                const Ponto a = e.pontos[i], b = e.pontos[i + 1];
                const double d = distancia(a, b);
                // Also keeps d from being zero in the division below.
                if (d < 1) continue;
                for (int lado : {-1, 1}) {
                    // The side goes into the draw (638 or 640), so the two edges of a road do not
                    // mirror each other.
                    const uint32_t s = sorte_do_lugar(static_cast<int>(a.x), static_cast<int>(a.y),
                                                      638 + static_cast<uint32_t>(lado + 1));
                    const double nx = -(b.y - a.y) / d * lado, ny = (b.x - a.x) / d * lado,
                                 t = s % 100 / 100.0;
                    // A point at share t of the stretch, longe tiles out on this side. From (10,
                    // 10) to (20, 10) with t 0.5, lado 1 and longe 2.4 it is (15, 12).
                    const auto em = [&](double longe) {
                        return std::pair{static_cast<int>(std::lround(a.x + (b.x - a.x) * t + nx * longe)),
                                         static_cast<int>(std::lround(a.y + (b.y - a.y) * t + ny * longe))};
                    };
                    const auto [x, y] = em(2.4 + s / 128 % 2);
                    const Regiao& r = c_.regiao(x, y);
                    if (r.mar() || !selvagem(x, y) || matas_.em(x, y)) continue;
                    const auto& flora = flora_da_regiao(r);
                    const auto familia = s / 1024 % 3 == 0   ? flora.pedras.back()
                                         : s / 1024 % 3 == 1 ? escolher(flora.arbustos, s / 4096)
                                                             : escolher(flora.ervas, s / 4096);
                    // None to three pieces of one family in a short row to the right, going up and
                    // down by a tile. Each place is asked about anew, since the row can run into
                    // the road.
                    for (int k = 0; k < static_cast<int>(s / 65536 % 4); ++k)
                        if (selvagem(x + k, y + k % 2) && !c_.tem_via(x + k, y + k % 2))
                            c_.por_se_couber(Cenario::um_de(familia, x + k, y + k % 2), x + k, y + k % 2,
                                             static_cast<int>(s >> 22) % 15 - 7, -6 * k);
                    // A crown south of the road would hide it.
                    const auto [ax, ay] = em(ny > 0.3 ? 6.5 : 3.6);
                    // Two stretches in five get a group of one to three trees, if the place is
                    // free and outside the woods.
                    if (s / 262144 % 5 < 2 && selvagem(ax, ay) && !matas_.em(ax, ay))
                        plantar_bosquete(c_, ax, ay, 1 + static_cast<int>(s / 2097152 % 3), flora.bioma);
                }
            }
    }

    // Where the land is open, trees stand together in small groups, more in one country than in the next.
    void plantar_bosquetes() {
        // pais makes whole countries rich or poor in trees, arvoredo the groves within them.
        const Ruido pais(642, 50), arvoredo(644, 19);
        cada_lugar(8, 643, [&](int x, int y, uint32_t s) {
            const Regiao& r = c_.regiao(x, y);
            if (r.mar() || !selvagem(x, y) || matas_.em(x, y) || matas_.aberto(x, y)) return;
            const double querem =
                std::clamp(0.3 + 1.1 * pais.solto(x, y) + 1.3 * arvoredo.solto(x, y), 0.12, 1.3);
            if (s % 100 >= feicao(terra_da_regiao(r)).bosquetes * 100 * querem) return;
            // A quarter of the places get a single tree, the others two to six.
            const bool sozinha = s / 128 % 4 == 0;
            plantar_bosquete(c_, x, y, sozinha ? 1 : 2 + static_cast<int>(s / 512 % 5),
                             flora_da_regiao(r).bioma);
        });
    }

    // One big, one half as big touching it, one small apart.
    void por_pedras() {
        const Ruido pedreira(654, 21);
        cada_lugar(9, 651, [&](int x, int y, uint32_t s) {
            const Regiao& r = c_.regiao(x, y);
            // Never quite nothing and never everywhere: in the desert the chance runs from about 3
            // to 77 in 100.
            const double querem = std::clamp(0.1 + 1.6 * pedreira.solto(x, y), 0.03, 0.9);
            if (s % 100 >= feicao(terra_da_regiao(r)).pedras * 100 * querem || !selvagem(x, y)) return;
            // The list is taken to run from big to small: first, middle and last entry are used.
            // It must not be empty; with one entry all three stones are of that family.
            const auto& pedras = flora_da_regiao(r).pedras;
            const int lado = s / 128 % 2 ? 1 : -1;
            c_.por_se_couber(Cenario::um_de(pedras.front(), x, y), x, y, -4 * lado);
            c_.por_se_couber(Cenario::um_de(pedras[pedras.size() / 2], x + 1, y), x + lado, y, -8 * lado, -2);
            c_.por_se_couber(Cenario::um_de(pedras.back(), x, y + 1), x - lado, y + 1, 6 * lado, -10);
        });
        // Table rocks give the desert its outline: a great one, a small one leaning on it.
        cada_lugar(18, 653, [&](int x, int y, uint32_t s) {
            if (!tem_mesas(c_.regiao(x, y)) || s % 10 < 3 || matas_.aberto(x, y) || c_.terreno.ponte.em(x, y))
                return;
            const int lado = s / 16 % 2 ? 1 : -1;
            // The small rocks are tried only beside a great one that found room. The comma ties
            // both of them to this one condition.
            if (c_.por_se_couber(Cenario::um_de("MESA_VERMELHA_G", x, y), x, y))
                c_.por_se_couber(Cenario::um_de("MESA_VERMELHA_P", x + 3, y), x + 3 * lado, y + 1, -6 * lado,
                                 -4),
                    c_.por_se_couber(Cenario::um_de("PED_VERMELHA_P", x, y + 2), x - 2 * lado, y + 2, 4, -9);
        });
        // Dunes all bow the same way and come in twos and threes.
        cada_lugar(15, 652, [&](int x, int y, uint32_t s) {
            if (chao_da_regiao(c_.regiao(x, y)) != "deserto" || s % 3 == 0) return;
            // Two or three dunes, each 3 tiles right and 2 down from the last. Each is tested
            // alone, so a group can have a gap.
            for (int k = 0; k < 2 + static_cast<int>(s / 4 % 2); ++k) {
                const int a = x + k * 3, b = y + k * 2;
                const auto* o = Cenario::um_de("OBJ_DUNA", a, b);
                // Starts false when there is no picture, so the loops do not run and o is not
                // dereferenced. Otherwise all 9 by 4 tiles under the dune must be free desert
                // without a road, because one is then placed by por and not by por_se_couber.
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
                // Open corners with wood to the right, to the left or above. Wood that lies only
                // below does not count.
                const bool beira =
                    !matas_.em(x, y) && (matas_.em(x + 1, y) || matas_.em(x - 1, y) || matas_.em(x, y - 1));
                if (!beira || !selvagem(x, y)) continue;
                const uint32_t s = sorte_do_lugar(x, y, 661);
                const auto& r = c_.regiao(x, y);
                // In the forest 0.45 times 45 is 20.25, so 21 edge places in 100 get a shrub.
                if (s % 100 >= feicao(terra_da_regiao(r)).arbustos * 45) continue;
                c_.por_se_couber(Cenario::um_de(escolher(flora_da_regiao(r).arbustos, s / 128), x, y), x, y,
                                 static_cast<int>(s >> 20) % 15 - 7, -static_cast<int>(s >> 26) % 12);
            }
    }

    // Reeds and flowers at fresh water, in clumps with gaps between them.
    void plantar_margens() {
        const Ruido tufos(665, 6);
        for (int y = 1; y < H - 1; ++y)
            for (int x = 1; x < W - 1; ++x) {
                // What remains is a dry, free tile with water right beside it, well away from the
                // sea. The noise cuts the shore into clumps.
                if (c_.terreno.do_mar.em(x, y) < 12 || tufos.solto(x, y) < 0.1 || !selvagem(x, y) ||
                    c_.terreno.seco_em_volta(x, y, 1))
                    continue;
                const uint32_t s = sorte_do_lugar(x, y, 666);
                if (s % 5 > 2) continue;
                c_.por_se_couber(
                    Cenario::um_de(escolher(flora_da_regiao(c_.regiao(x, y)).margem, s / 8), x, y), x, y,
                    static_cast<int>(s >> 20) % 19 - 9, -static_cast<int>(s >> 26) % 14);
            }
    }

    // Herbs and tall grass stand in families of one kind: here and there in the open, thick in the dark
    // meadows.
    void semear_ervas() {
        const Ruido viveiro(672, 22);
        // Both parts below sow through this, so free ground and roads are tested in one place and
        // a plant that may not stand there is just left out.
        auto semear = [&](std::string_view familia, int x, int y, uint32_t s) {
            if (selvagem(x, y) && !c_.tem_via(x, y))
                c_.por_se_couber(Cenario::um_de(familia, x, y), x, y, static_cast<int>(s >> 20) % 17 - 8,
                                 -static_cast<int>(s >> 26) % 20);
        };
        cada_lugar(9, 671, [&](int x, int y, uint32_t s) {
            const auto& r = c_.regiao(x, y);
            if (r.mar() || viveiro.solto(x, y) < 0.05 || s % 100 >= feicao(terra_da_regiao(r)).ervas * 100)
                return;
            const auto familia = escolher(flora_da_regiao(r).ervas, s / 128);
            // Three to seven plants, up to 2 tiles to either side and from 1 above to 2 below.
            // Each draws anew, because the draw from cada_lugar has too few bits for the shifts in
            // semear.
            for (uint32_t k = 0; k < 3 + s / 4096 % 5; ++k) {
                const uint32_t q = sorte_do_lugar(x, y, 680 + k);
                semear(familia, x + static_cast<int>(q % 5) - 2, y + static_cast<int>(q / 16 % 4) - 1, q);
            }
        });
        for (int y = 0; y < H; ++y)
            for (int x = 0; x < W; ++x) {
                // Asks two opposite corners of the tile, which keeps the plants from spilling over
                // the edge of the meadow.
                if (!prado_.em(x, y) || !prado_.em(x + 1, y + 1)) continue;
                const uint32_t s = sorte_do_lugar(x, y, 673);
                // Meadows on grass are sown thickly, 72 tiles in 100; on other ground it is 34.
                if (s % 100 >= (arte::chaos()[c_.chao.em(x, y)].nome == "campo" ? 72U : 34U)) continue;
                const auto& ervas = flora_da_regiao(c_.regiao(x, y)).ervas;
                // One kind a meadow, and a few of another.
                const uint32_t qual = sorte_do_lugar(x / 24, y / 24, 674) + (s / 128 % 7 == 0);
                // Tiles in one square of 24 share the draw, so they get the same herb. One in
                // seven adds one to it, which the remainder in escolher turns into the next kind
                // of the list.
                semear(escolher(ervas, qual), x, y, s);
            }
    }

    // What the professions live on: ore, timber and herbs of the region's bands at the rim of every clearing.
    void por_recursos() {
        for (const Ponto& clareira : matas_.clareiras()) {
            const int cx = static_cast<int>(clareira.x), cy = static_cast<int>(clareira.y);
            const Regiao& r = c_.regiao(cx, cy);
            if (r.mar()) continue;
            // Bands for the lowest and the highest level of the region; low regions offer level 1
            // as well. Both ends may fall into the same band, which then just counts twice.
            std::vector<int> niveis = {c_.plano.faixa_do_nivel(r.nivel_min).nivel,
                                       c_.plano.faixa_do_nivel(r.nivel_max).nivel};
            if (r.nivel_min <= 9) niveis.push_back(1);
            const uint32_t s = sorte_do_lugar(cx, cy, 691);
            constexpr std::array<std::string_view, 3> tipos = {"MIN", "MAD", "ERV"};
            for (uint32_t t = 0; t < 3; ++t) {
                // Up to level 5 a clearing has all three kinds. Above that the draw names one to
                // leave out.
                if (r.nivel_min > 5 && t == s / 2048 % 3) continue;  // two of the three
                // t moves on through the levels, so neighbouring kinds differ: with two levels and
                // an even start they get the first, the second and the first again.
                const int nivel = niveis[(s / 4 + t) % niveis.size()];
                // 2.1 is about a third of a circle, so the kinds stand well apart around the
                // clearing, on an oval 8 tiles wide and 6.5 high from its middle.
                const double angulo = s % 628 / 100.0 + t * 2.1;
                const int ox = cx + static_cast<int>(std::lround(std::cos(angulo) * 8)),
                          oy = cy + static_cast<int>(std::lround(std::sin(angulo) * 6.5));
                constexpr std::array<std::pair<int, int>, 4> juntos = {{{0, 0}, {2, 0}, {1, 1}, {-1, 1}}};
                // Herbs come in fours, ore and timber in threes.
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

    // The ground under trees is dark, and nowhere else: a floor of leaves without a tree looks
    // like a mistake.
    void cobrir_de_sombra() {
        // Two masks from the same trees: copa is the narrow ground right under a crown,
        // chao_de_mata the wider ground on which a forest floor may stay.
        Mascara copa(W + 1, H + 1), chao_de_mata(W + 1, H + 1);
        auto disco = [](Mascara& m, double px, double py, double rx, double ry) {
            // The box is only a rough frame and the ellipse decides. A tree at px 100 with rx 1.6
            // covers the corners 99 to 101 in its middle row, with 3.1 those from 97 to 103.
            for (int y = static_cast<int>(py - ry); y <= py + ry + 1; ++y)
                for (int x = static_cast<int>(px - rx); x <= px + rx + 1; ++x)
                    if (std::pow((x - px) / rx, 2) + std::pow((y - py) / ry, 2) < 1) m.por(x, y, 1);
        };
        // Goes through everything placed so far, so trees that came with a scene cast shade like
        // planted ones.
        for (const Coisa& k : c_.coisas) {
            const double px = k.x / 32.0, py = k.y / 32.0 - 0.3;
            if (k.objeto->categoria == "arvore")
                disco(copa, px, py, 1.6, 1.3), disco(chao_de_mata, px, py, 3.1, 2.4);
            else if (k.objeto->familia.starts_with("OBJ_ARVORE_VELHA"))
                disco(copa, px, py, 3.4, 2.1), disco(chao_de_mata, px, py, 4.5, 3.2);
        }
        copa = limpa(copa), chao_de_mata = limpa(chao_de_mata);
        const auto& chaos = arte::chaos();
        const uint8_t campo = indice_do_chao("campo"), floresta = indice_do_chao("floresta");
        for (int y = 0; y <= H; ++y)
            for (int x = 0; x <= W; ++x) {
                uint8_t& g = c_.chao.em(x, y);
                // Forest floor too far from any tree goes back to grass. This comes before the
                // shade, which looks up the manta of the ground as it now is.
                if (g == floresta && !chao_de_mata.em(x, y)) g = campo;
                // An empty manta means that this ground has no dark form. Water and roads stay as
                // they are under a crown.
                if (copa.em(x, y) && !chaos[g].manta.empty() && c_.terreno.agua.em(x, y) == Agua::Seco &&
                    c_.via.em(x, y) == Via::Nenhuma)
                    g = indice_do_chao(chaos[g].manta);
            }
    }

    // Flowers, tufts or shells spread over calm ground in drifts of one kind, thick in the middle.
    void espalhar_flores() {
        const Ruido onde(814, 15), trama(815, 5), cor(818, 30);
        cada_lugar(5, 816, [&](int x, int y, uint32_t s) {
            const uint8_t g = c_.chao.em(x, y);
            const std::string_view chao = arte::chaos()[g].nome;
            const int tipos = arte::tipos_de_deriva(chao);
            // Squeezing y by 1.3 makes the drifts wider than they are high. Below zero nothing
            // lies, and the higher d, the bigger the picture.
            const double d = onde.solto(x, y * 1.3) + 0.35 * trama.solto(x, y) -
                             (chao == "campo" || chao == "colmeal" ? 0 : 0.25) +  // dry land has less to show
                             (c_.tem(x, y, LIVRE) ? 0.3 : 0);  // and open fields nothing else
            if (d < 0 || !tipos) return;
            // Noise from -1 to 1 becomes 0 to 11 and then a kind: 0 gives 5, and with four kinds
            // that is kind 1. The noise is broad, so whole drifts share one kind.
            const int tipo = static_cast<int>((cor.solto(x, y) + 1) * 5.99) % tipos;
            // d 0.1 starts at size 0, 0.15 at 1 and 0.3 at 2. If the big picture does not lie on
            // calm ground, the next smaller one is tried.
            for (int tamanho = std::min(2, static_cast<int>(d * 7)); tamanho >= 0; --tamanho) {
                const auto* o = Cenario::um_de(arte::familia_da_deriva(chao, tipo, tamanho), x, y);
                if (!o || !calmo(g, x, y, *o)) continue;
                // Goes straight into the list and not through por_se_couber: calmo has done the
                // testing, and it asks about ground and marks, not about other things nearby.
                c_.coisas.push_back({o, x * PONTOS_TILE + static_cast<int>(s % 32),
                                     y * PONTOS_TILE + static_cast<int>(s / 32 % 32), ""});
                return;
            }
        });
    }

    // The same ground all over a flat picture, and nobody's way or floor under it. Fields that are kept for farms
    // and games have flowers until somebody builds over them.
    bool calmo(uint8_t chao, int x, int y, const arte::Objeto& o) const {
        // Half the picture in whole tiles and one more. The loops go one further to the right and
        // down, since the flower is shifted up to 31 pixels that way: 64 pixels of width are
        // tested from x - 2 to x + 3.
        const int mx = o.largura / 2 / PONTOS_TILE + 1, my = o.altura / 2 / PONTOS_TILE + 1;
        for (int j = y - my; j <= y + my + 1; ++j)
            for (int i = x - mx; i <= x + mx + 1; ++i)
                if (c_.chao.perto(i, j) != chao || c_.via.perto(i, j) != Via::Nenhuma ||
                    c_.terreno.agua.perto(i, j) != Agua::Seco || c_.encosta.perto(i, j) ||
                    c_.tem(i, j, CONSTRUCAO | PASSARELA) ||
                    (c_.tem(i, j, LIVRE) && !c_.tem(i, j, SEM_PORTAL)))
                    return false;
        return true;
    }

    Cenario& c_;
    Contador contador_, paisagens_;
    Matas matas_;
    Mascara prado_;  // corners where things grow thick
};

}  // namespace

// Sets a group of up to seven trees around a tile, with shrubs at its foot. It tests only what
// would hide people and leaves the rest to por_se_couber, so callers look at the place first.
void plantar_bosquete(Cenario& c, int tx, int ty, int arvores, std::string_view bioma) {
    constexpr std::array<std::pair<int, int>, 7> lugares = {
        {{0, 0}, {-1, 1}, {2, 1}, {-2, -1}, {1, 2}, {3, 0}, {-3, 1}}};
    const auto& flora = arte::flora(bioma);
    const uint32_t s = sorte_do_lugar(tx, ty, 645);
    // Mirrors the fixed places, so that groups do not all have the same shape.
    const int lado = s % 2 ? 1 : -1;
    const auto dominante = escolher(flora.arvores, s / 2);
    int postas = 0;
    for (int k = 0; k < std::min<int>(arvores, lugares.size()); ++k) {
        const int x = tx + lugares[static_cast<size_t>(k)].first * lado,
                  y = ty + lugares[static_cast<size_t>(k)].second;
        // Nobody may vanish behind a crown where people walk.
        if (c.tem(x, y - 1, LIVRE) || c.tem(x, y - 2, LIVRE) || c.tem_via(x, y - 1)) continue;
        const uint32_t q = sorte_do_lugar(x, y, 646);
        // The first two places hold the leading kind, which gives the group its character. Of the
        // others about a third are light trees.
        const auto familia = k < 2        ? dominante
                             : q % 3 == 0 ? escolher(flora.claras, q / 4)
                                          : escolher(flora.arvores, q / 4);
        // The draw belongs to the whole group: in one of 23 all its trees are of the same special
        // family.
        const auto* o = Cenario::um_de(s / 64 % 23 == 0 ? escolher(flora.destaque, s / 128) : familia, x, y);
        postas +=
            c.por_se_couber(o, x, y, static_cast<int>(q >> 20) % 17 - 8, -static_cast<int>(q >> 26) % 16);
    }
    // A tree that stands alone gets no shrubs, whether it was wanted so or the others found no
    // room.
    if (postas < 2) return;
    for (int k = 0; k < 2; ++k) {
        const int x = tx + (k ? 3 : -2) * lado, y = ty + 2 + k % 2;
        if (!c.tem(x, y, LIVRE))
            c.por_se_couber(Cenario::um_de(escolher(flora.arbustos, s / 16 + static_cast<uint32_t>(k)), x, y),
                            x, y, 3 * lado, -6);
    }
}

// The Cenario must already have its regions, ground, water, cliffs, roads and towns, since the
// steps read them. The gardener lives for this call only, so both lists need to last no longer
// than that.
void plantar(Cenario& c, const std::vector<Cena>& cenas, const std::vector<Cena>& paisagens) {
    Jardineiro(c, cenas, paisagens).plantar();
}
