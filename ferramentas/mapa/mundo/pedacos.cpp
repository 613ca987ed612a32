/*
 * Cuts the world into square chunks and turns each into a JSON dictionary of tile layers,
 * collision grids, objects, people and monsters. gravar_pedacos first sorts the placed things by
 * chunk and computes what one chunk cannot tell from its own tiles: distance from land, ground
 * kept free of monsters and the rows each region spans. Parallel tasks then build one Pedaco per
 * chunk and write them in gzipped blocks; an index with the sheet offsets follows. A Pedaco fills
 * its layers before it writes them, and looks at the world in world coordinates, so tiles on both
 * sides of a chunk border agree. Things travel as pointers into the Cenario, which must stay
 * unchanged meanwhile.
 */
#include "ferramentas/mapa/mundo/pedacos.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <optional>

#include "ferramentas/arte_figuras/elenco/elenco.h"
#include "ferramentas/arte_mundo/arte/catalogo.h"
#include "ferramentas/base/paralelo.h"
#include "ferramentas/mapa/mundo/chao.h"
#include "ferramentas/mapa/mundo/formas.h"
#include "ferramentas/mapa/mundo/medidas.h"
#include "ferramentas/mapa/mundo/ruido.h"
#include "motor/arquivos/arquivos.h"
#include "motor/valores/json.h"

namespace {

constexpr int CH = LADO_PEDACO, CELULAS = CH * CH;
constexpr int COLUNAS = LARGURA_MUNDO / CH, LINHAS = ALTURA_MUNDO / CH;
constexpr int PERTO_DA_ROCA = 6;     // tiles round farm land that monsters avoid
constexpr uint8_t ATRACADO = 2;      // open sea, but a boat of somebody's lies there
constexpr uint8_t ISOLADO = 2;       // closed, but no wall: opens with the tree that stands in the way
constexpr int SOSSEGO_INICIAL = 40;  // no wild monsters this near to a start town
constexpr int EM_PARES = 29;         // from lands of that level on, some stand two by two …
constexpr int DA_ESTRADA = 7;        // … that far from roads and towns, in tiles
// Offset of each corner of a tile and its bit in a case mask: top left 1, top right 2, bottom left
// 4, bottom right 8. A mask of 15 means all four corners, 3 the upper edge alone.
constexpr std::array<std::tuple<int, int, int>, 4> CANTOS = {{{0, 0, 1}, {1, 0, 2}, {0, 1, 4}, {1, 1, 8}}};

using Camada = std::array<int32_t, CELULAS>;
using Bytes = std::array<uint8_t, CELULAS>;

// An unknown sheet gives 0, the same value an untouched layer cell holds, so it shows as no tile
// rather than stopping the run. Real ids start at 1.
int id_do_tile(std::string_view folha, int celula) {
    const auto i = primeiros_ids().find(std::string(folha));
    return i == primeiros_ids().end() ? 0 : i->second + celula;
}

// The layer goes out as its raw memory, row by row, four bytes a tile in the byte order of the
// machine that runs this. Changing the element type changes the format the reader sees.
std::string texto_de(const Camada& c) { return base64({reinterpret_cast<const char*>(c.data()), sizeof c}); }
std::string texto_de(const Bytes& b) { return base64({reinterpret_cast<const char*>(b.data()), sizeof b}); }

// One chunk in the making. It keeps references to the world, the masks and the region rows, so
// those must outlive it, and its layers and road list only ever gather, so an object serves for a
// single call of escrever.
class Pedaco {
  public:
    // `ao_largo`: how far each corner of the sea lies from land. `sossego`: tiles that monsters leave to people.
    // `linhas`: the first row of each region, and the one after its last.
    Pedaco(const Cenario& c, const Mascara& ao_largo, const Mascara& sossego,
           const std::vector<std::pair<int, int>>& linhas, int cx, int cy)
        : c_(c), ao_largo_(ao_largo), sossego_(sossego), linhas_(linhas), x0_(cx * CH), y0_(cy * CH) {}

    // The three painters must run over the whole chunk before the layers are looked at below,
    // since a layer still all zero is left out of the result.
    Valor escrever(const std::vector<const Coisa*>& coisas, const std::vector<const Figura*>& figuras,
                   const std::vector<const MonstroFixo*>& monstros) {
        for (int j = 0; j < CH; ++j)
            for (int i = 0; i < CH; ++i) {
                por_chao(i, j);
                por_falesia(i, j);
                por_estrada(i, j);
            }
        Valor p = dic();
        for (auto [nome, camada] :
             {std::pair{"G", &g_}, {"G2", &g2_}, {"D", &d_}, {"R1", &r1_}, {"R2", &r2_}})
            if (std::any_of(camada->begin(), camada->end(), [](int32_t v) { return v != 0; }))
                p.por(nome, texto_de(*camada));
        por_grades(p);
        Valor est = dic();
        if (!estrada_.vazio()) est.por("estrada", estrada_);
        Valor pontes = escrever_pontes();
        if (!pontes.vazio()) est.por("ponte", pontes);
        p.por("est", est);
        Valor props = lista();
        for (const Coisa* k : coisas) {
            Valor v = dic({{"id", k->objeto->id}, {"x", k->x}, {"y", k->y}});
            // What lies flat comes first; flowers even under the soil of farms.
            if (k->objeto->deitado) v.por("dabs", k->objeto->familia.starts_with("OBJ_DERIVA") ? -1 : 0);
            if (!k->oid.empty()) v.por("oid", k->oid);
            props.juntar(v);
        }
        p.por("props", props);
        Valor npcs = lista();
        for (const Figura* f : figuras) npcs.juntar(escrever_figura(*f));
        p.por("npcs", npcs);
        Valor mobs = lista();
        const auto por_monstro = [&](const MonstroFixo& m) {
            mobs.juntar(dic({{"region", m.regiao}, {"name", m.nome}, {"x", m.x}, {"y", m.y}}));
        };
        for (const MonstroFixo* m : monstros) por_monstro(*m);
        for (const MonstroFixo& m : pares()) por_monstro(m);
        if (!mobs.vazio()) p.por("mobs", mobs);
        por_regioes(p);
        return p;
    }

  private:
    // Empty texts are not written, so a missing key means an empty field. A door returns early: it
    // carries room and chest, but no shop, quest, decor or teleport keys even if those fields are
    // filled.
    static Valor escrever_figura(const Figura& f) {
        Valor v = dic({{"id", f.id}, {"x", f.x}, {"y", f.y}});
        auto por = [&](const char* chave, const std::string& texto) {
            if (!texto.empty()) v.por(chave, texto);
        };
        por("region", f.regiao), por("label", f.rotulo);
        if (f.porta()) {
            v.por("door", true), por("room", f.sala), por("bau", f.bau);
            return v;
        }
        por("cid", f.cid), por("shop", f.loja), por("quest", f.missao);
        if (f.decor) v.por("decor", true);
        if (f.so_rotulo) v.por("soLabel", true);
        if (!f.totem.empty()) v.por("teleporte", true), v.por("tp", dic({{"pk", f.totem}}));
        return v;
    }

    // Which water a wet corner shows: the sea's own, or that of the land round a lake or river.
    std::string_view agua(int x, int y) const {
        if (c_.terreno.agua.em(x, y) == Agua::Mar) {
            static const Ruido baixio(821, 7), corrente(822, 40);
            // Below 3 tiles from land the sea is always shallow; past that the noise shifts the
            // limit. With a noise of 0, distances 3 and 4 are still shallow and 5 is not.
            const int d = ao_largo_.em(x, y);
            const double torto = baixio.solto(x, y);
            if (d < 3 || d < 4.5 + 2.5 * torto) return "agua_raso";
            // The smaller of the two terms decides, so deep water needs both a favourable current
            // and distance. With no twist, d = 23 gives 1 and a current of .25 gives .5; the
            // minimum .5 is above 0, hence deep. At d = 18 the second term is 0 and the water
            // stays plain.
            return std::min(corrente.solto(x, y) * 2, (d - 18) / 5.) + torto * .4 > 0 ? "agua_fundo"
                                                                                      : "agua_campo";
        }
        return arte::chao(chao_da_regiao(c_.regiao(x, y)))->agua;
    }

    // Paints one tile from its four corners. It sorts them into wet and dry, then stacks up to
    // three pictures: water or the lowest ground as the base, and above it the edges of whatever
    // else meets here.
    void por_chao(int i, int j) {
        const int tx = x0_ + i, ty = y0_ + j, n = j * CH + i;
        const auto& chaos = arte::chaos();
        const int v = static_cast<int>(sorte_do_lugar(tx, ty, 811) % 3);
        // Bits of the dry corners. A wet corner leaves its entry in chao at 0, which is also a
        // valid ground, so this mask must be asked before chao is read.
        int seco = 0;
        std::array<uint8_t, 4> chao{};
        std::vector<uint8_t> presentes;
        std::string_view onda, outra;
        for (size_t k = 0; k < 4; ++k) {
            const auto [a, b, bit] = CANTOS[k];
            if (c_.terreno.agua.em(tx + a, ty + b) != Agua::Seco) {
                const auto w = agua(tx + a, ty + b);
                // Plain sea is always the base when it is present, and the other water is drawn
                // over it with an edge. Corners shallow then plain end with onda plain and outra
                // shallow.
                if (onda.empty() || onda == w)
                    onda = w;
                else if (w == "agua_campo")
                    outra = onda, onda = w;
                else
                    outra = w;
                continue;
            }
            seco |= bit;
            chao[k] = c_.chao.em(tx + a, ty + b);
            if (std::find(presentes.begin(), presentes.end(), chao[k]) == presentes.end())
                presentes.push_back(chao[k]);
        }
        // Lowest order first, because the layers are filled from the bottom up and later grounds
        // overlap earlier ones.
        std::sort(presentes.begin(), presentes.end(),
                  [&](uint8_t a, uint8_t b) { return chaos[a].ordem < chaos[b].ordem; });
        // Takes in corners of higher grounds too, so a ground runs on beneath those that cover it
        // and leaves no gap at their edge. With orders 1, 2, 3, 3 at the corners, the ground of
        // order 2 gets 2 + 4 + 8 = 14 and that of order 3 gets 12.
        auto caso_desde = [&](uint8_t g) {
            int caso = 0;
            for (size_t k = 0; k < 4; ++k) {
                const int bit = std::get<2>(CANTOS[k]);
                if ((seco & bit) && chaos[chao[k]].ordem >= chaos[g].ordem) caso |= bit;
            }
            return caso;
        };
        std::array<Camada*, 3> camadas = {&g_, &g2_, &d_};
        size_t livre = 0;
        // Hands out G, G2 and D in that order and silently drops what comes after the third. As
        // grounds arrive by rising order, the highest are the ones lost where too many meet.
        auto juntar = [&](int id) {
            if (livre < camadas.size()) (*camadas[livre++])[n] = id;
        };
        size_t proximo = 0;
        if (seco != 15) {
            juntar(id_do_tile(onda, arte::celula_agua(static_cast<int>(sorte_do_lugar(tx, ty, 812) %
                                                                       arte::VARIANTES_AGUA))));
            if (!outra.empty()) {
                // Dry corners count as this water too, so that it reaches under the bank drawn on
                // top. With the top left dry, the top right of the second water and the rest of
                // the first, the case is 1 + 2 = 3.
                int caso = seco;
                for (auto [a, b, bit] : CANTOS)
                    if (!(seco & bit) && agua(tx + a, ty + b) == outra) caso |= bit;
                if (caso < 15)
                    juntar(id_do_tile(outra, arte::celula_agua_borda(caso, v)));
                else
                    (*camadas[0])[n] = id_do_tile(outra, arte::celula_agua(v));
            }
            // The bank of the lowest ground covers all dry corners, whatever their own ground, so
            // higher grounds have something to lie on. That uses up presentes[0], and the loop
            // below starts at 1.
            if (seco) juntar(id_do_tile(chaos[presentes[0]].nome, arte::celula_margem(seco, v)));
            proximo = 1;
        } else {
            juntar(id_do_tile(chaos[presentes[0]].nome, arte::celula_chao(arte::variante_chao(tx, ty))));
            proximo = 1;
        }
        for (; proximo < presentes.size(); ++proximo)
            juntar(id_do_tile(chaos[presentes[proximo]].nome,
                              arte::celula_borda(caso_desde(presentes[proximo]), v)));
    }

    // A cliff takes two tiles in height: its face goes into R1 here, and the foot of the cliff one
    // tile further north goes into R2 here. Hence a tile can carry both.
    void por_falesia(int i, int j) {
        const int tx = x0_ + i, ty = y0_ + j, n = j * CH + i;
        auto caso = [&](int x, int y) {
            int k = 0;
            // The row above the world is asked for when ty is 0; it counts as no cliff.
            if (y < 0 || !c_.encosta.em(x, y)) return 0;
            for (auto [a, b, bit] : CANTOS)
                if (c_.alto.em(x + a, y + b)) k |= bit;
            return k;
        };
        const int aqui = caso(tx, ty), acima = caso(tx, ty - 1);
        // Drawn from the column alone, with 0 in place of the row, so that a face and the foot
        // below it get the same variant and fit together.
        const int v = static_cast<int>(sorte_do_lugar(tx, 0, 813) % arte::VARIANTES_FALESIA);
        if (aqui) r1_[n] = id_do_tile(falesia(tx, ty), arte::celula_falesia(aqui, v));
        if (acima && arte::caso_com_pe(acima))
            r2_[n] = id_do_tile(falesia(tx, ty - 1), arte::celula_falesia_pe(acima, v));
    }

    std::string falesia(int tx, int ty) const {
        return "falesia_" + std::string(chao_da_falesia(c_.regiao(tx, ty)));
    }

    // Adds one entry per kind of road that touches the tile, lowest kind first. Unlike the ground
    // these go into a list and not a layer, so no kind is dropped.
    void por_estrada(int i, int j) {
        const int tx = x0_ + i, ty = y0_ + j;
        std::vector<Via> tipos;
        for (const auto& [a, b, bit] : CANTOS) {
            const Via v = c_.via.em(tx + a, ty + b);
            if (v != Via::Nenhuma && std::find(tipos.begin(), tipos.end(), v) == tipos.end())
                tipos.push_back(v);
        }
        std::sort(tipos.begin(), tipos.end());
        for (const Via t : tipos) {
            // Corners of a higher kind count for the lower one as well, so the lower road
            // continues under the higher. It takes the column as a parameter because the variant
            // also depends on whether the left and right neighbours are fully road.
            const auto caso_em = [&](int x) {
                int caso = 0;
                for (const auto& [a, b, bit] : CANTOS)
                    if (c_.via.perto(x + a, ty + b) >= t) caso |= bit;
                return caso;
            };
            const int caso = caso_em(tx), variante = arte::variante_estrada(
                                              caso, tx, ty, caso_em(tx - 1) == 15, caso_em(tx + 1) == 15);
            const auto celula = arte::estrada(caso, variante);
            estrada_.juntar(lista({std::string(folha_da_via(t)), celula.coluna, celula.linha, i, j, ""}));
        }
    }

    // Walks each bridge along its length and writes the steps that begin in this chunk, so a
    // bridge over a chunk border is shared out without a step twice. A lying bridge with w = 4 and
    // h = 2 becomes L, M, M, R, each of width 2; a standing one uses T and B for its ends.
    Valor escrever_pontes() const {
        Valor todas = lista();
        for (const PonteDeRio& p : c_.estradas.pontes) {
            const int comprimento = p.deitada ? p.w : p.h, largura = p.deitada ? p.h : p.w;
            const auto nome = arte::ponte(cultura_da_regiao(c_.regiao(p.x, p.y)), p.deitada, largura);
            for (int k = 0; k < comprimento; ++k) {
                const int i = (p.deitada ? p.x + k : p.x) - x0_, j = (p.deitada ? p.y : p.y + k) - y0_;
                if (i < 0 || j < 0 || i >= CH || j >= CH) continue;
                const char* parte = k == 0                 ? (p.deitada ? "L" : "T")
                                    : k == comprimento - 1 ? (p.deitada ? "R" : "B")
                                                           : "M";
                todas.juntar(lista({nome, parte, i, j, largura, p.deitada}));
            }
        }
        return todas;
    }

    // Builds the grids for walking, for boats and for water. In the first, 0 is open; in the
    // second, 0 is free sea, 1 is no sea for boats and ATRACADO is occupied. The isolated mark is
    // tested first, or such tiles would pass for ordinary walls.
    void por_grades(Valor& p) {
        Bytes fechado{}, mar{}, sem_portal{};
        std::string agua;
        for (int j = 0; j < CH; ++j) {
            for (int i = 0; i < CH; ++i) {
                const int tx = x0_ + i, ty = y0_ + j, n = j * CH + i;
                fechado[n] = c_.isolado.em(tx, ty) ? ISOLADO : c_.fechado(tx, ty);
                mar[n] = !mar_aberto(tx, ty) ? 1 : c_.tem(tx, ty, SOLIDO) ? ATRACADO : 0;
                sem_portal[n] = c_.tem(tx, ty, SEM_PORTAL) || c_.tem_via(tx, ty);
            }
            // One sample more than there are tiles, since these are corners: the last column is
            // the first of the next chunk. At the world's edge it is clamped to the last column
            // there is.
            for (int i = 0; i <= CH; ++i) {
                const int tx = std::min(x0_ + i, LARGURA_MUNDO - 1), ty = y0_ + j;
                agua += static_cast<char>(!(c_.terreno.molhado(tx, ty) && !c_.tem(tx, ty, PASSARELA)));
            }
        }
        // The loop above made CH rows; this lengthens the text by the closing row, so that the
        // assignments by index below stay within it.
        agua.append(CH + 1, 1);
        for (int i = 0; i <= CH; ++i)
            agua[static_cast<size_t>(CH) * (CH + 1) + i] = static_cast<char>(!c_.terreno.molhado(
                std::min(x0_ + i, LARGURA_MUNDO - 1), std::min(y0_ + CH, ALTURA_MUNDO - 1)));
        p.por("COL", texto_de(fechado)), p.por("BCOL", texto_de(mar)), p.por("V", base64(agua));
        if (std::any_of(sem_portal.begin(), sem_portal.end(), [](uint8_t v) { return v; }))
            p.por("nomob", texto_de(sem_portal));
    }

    // Whether a boat can float here: inside the world's border, under no walkway, and with all
    // four corners in the sea. A lake or river corner is enough to refuse.
    bool mar_aberto(int tx, int ty) const {
        if (tx < BORDA_MUNDO || ty < BORDA_MUNDO || tx >= LARGURA_MUNDO - BORDA_MUNDO ||
            ty >= ALTURA_MUNDO - BORDA_MUNDO)
            return false;
        if (c_.tem(tx, ty, PASSARELA)) return false;
        return std::all_of(CANTOS.begin(), CANTOS.end(), [&](const auto& k) {
            return c_.terreno.agua.em(tx + std::get<0>(k), ty + std::get<1>(k)) == Agua::Mar;
        });
    }

    // A sea region keeps its biome whatever the ground; elsewhere beach ground wins over the
    // region.
    std::string bioma(int tx, int ty) const {
        const Regiao& r = c_.regiao(tx, ty);
        const std::string_view chao = arte::chaos()[c_.chao.em(tx, ty)].nome;
        if (r.mar()) return r.bioma;
        if (chao == "praia") return "praia";
        // Behind the beaches such a land is green, or all sand.
        return r.bioma == "praia" && chao != "deserto" && chao != "vaza" ? "campo" : r.bioma;
    }

    // Whether a rectangle of tiles comes near this chunk.
    bool toca(int x0, int y0, int x1, int y1) const {
        // Widened by the farm margin, because a farm outside the chunk can still mark tiles within
        // it. This is a rough sieve that may let a rectangle too many through; the loops over
        // tiles test exactly.
        constexpr int F = PERTO_DA_ROCA;
        return x1 >= x0_ - F && y1 >= y0_ - F && x0 <= x0_ + CH + F && y0 <= y0_ + CH + F;
    }

    // Gathers in one pass what monsters and labels need to know of each tile: biome, region,
    // ground fit for monsters, nearness to farms and towns. Grids whose tiles would all be the
    // same are left out.
    void por_regioes(Valor& p) {
        Bytes biomas{}, regioes{}, perto_da_roca{};
        std::vector<std::string> nomes_biomas, nomes_regioes;
        // Numbers names by first appearance and adds new ones. The number is a single byte, so a
        // chunk may hold at most 256 different names.
        auto indice = [](std::vector<std::string>& nomes, const std::string& nome) {
            const auto i = std::find(nomes.begin(), nomes.end(), nome);
            if (i != nomes.end()) return static_cast<uint8_t>(i - nomes.begin());
            nomes.push_back(nome);
            return static_cast<uint8_t>(nomes.size() - 1);
        };
        std::string terra;
        std::array<int, 256> votos{};
        int na_vila = 0, vila = 0;
        bool roca = false;
        std::vector<const Lugar*> rocas;
        for (const Lugar& l : c_.plano.lugares)
            if (l.fazenda() && toca(l.x, l.y, l.x + l.w, l.y + l.h)) rocas.push_back(&l);
        std::vector<const Vila*> vilas;
        for (const Vila& v : c_.plano.vilas)
            if (toca(v.x - v.metade, v.y - v.metade, v.x + v.metade, v.y + v.metade)) vilas.push_back(&v);
        for (int j = 0; j < CH; ++j)
            for (int i = 0; i < CH; ++i) {
                const int tx = x0_ + i, ty = y0_ + j, n = j * CH + i;
                biomas[n] = indice(nomes_biomas, bioma(tx, ty));
                regioes[n] = indice(nomes_regioes, c_.regiao(tx, ty).id);
                if (serve_a_monstro(tx, ty)) {
                    // Ground for monsters is a list of cell numbers, two bytes each in the
                    // machine's own order, not a grid; a chunk must therefore not exceed 65536
                    // tiles.
                    const auto k = static_cast<uint16_t>(n);
                    terra.append(reinterpret_cast<const char*>(&k), 2);
                    ++votos[c_.terreno.regiao.em(tx, ty)];
                }
                for (const Lugar* l : rocas)
                    if (tx >= l->x - PERTO_DA_ROCA && ty >= l->y - PERTO_DA_ROCA &&
                        tx < l->x + l->w + PERTO_DA_ROCA && ty < l->y + l->h + PERTO_DA_ROCA)
                        perto_da_roca[n] = 1, roca = true;
                // Towns count from 1 here, as 0 stands for none.
                for (const Vila* v : vilas)
                    if (v->contem(tx, ty)) ++na_vila, vila = static_cast<int>(v - c_.plano.vilas.data()) + 1;
            }
        auto textos = [](const std::vector<std::string>& nomes) {
            Valor l = lista();
            for (const auto& n : nomes) l.juntar(n);
            return l;
        };
        p.por("packs", textos(nomes_biomas));
        // With a single biome the list of names says it all, and the reader needs no grid.
        if (nomes_biomas.size() > 1) p.por("pk", texto_de(biomas));
        // The chunk belongs to a town when more than half its tiles lie in one; exactly half is
        // not enough.
        Valor sp = dic({{"cid", na_vila > CELULAS / 2 ? vila : 0}});
        // The region with the most monster tiles speaks for the chunk, and on a tie the lower
        // index wins. Without such tiles this is simply 0 and means nothing, which is why it is
        // used behind the test of terra.
        const auto mais = static_cast<size_t>(std::max_element(votos.begin(), votos.end()) - votos.begin());
        if (!terra.empty()) {
            sp.por("land", base64(terra));
            sp.por("rid", c_.plano.regioes[mais].id);
            sp.por("pack", c_.plano.regioes[mais].bioma);
        }
        sp.por("gl", textos(nomes_regioes)), sp.por("rl", textos(nomes_regioes));
        if (nomes_regioes.size() > 1) sp.por("rg", texto_de(regioes)), sp.por("rr", texto_de(regioes));
        if (roca) sp.por("f4", texto_de(perto_da_roca));
        p.por("sp", sp);
    }

    // Whoever strikes areas has more of a fight where two of a family stand side by side.
    std::vector<MonstroFixo> pares() const {
        // Tries up to 40 places and stops at two pairs, that is four monsters. A chunk with little
        // fitting ground may end with one pair or none.
        constexpr uint32_t TENTATIVAS = 40, NO_PEDACO = 2;
        std::vector<MonstroFixo> r;
        for (uint32_t n = 0; n < TENTATIVAS && r.size() < 2 * NO_PEDACO; ++n) {
            const uint32_t s = sorte_do_lugar(x0_, y0_, 700 + n);
            // Keeps three tiles from the chunk's sides: x runs from 3 to CH - 4 within it, so both
            // partners at x - 1 and x + 1 stay inside. The division by 64 takes other bits of the
            // same draw for y.
            const int x = x0_ + 3 + static_cast<int>(s % (CH - 6)),
                      y = y0_ + 3 + static_cast<int>(s / 64 % (CH - 6));
            // Both partners need fitting ground, and the middle must lie at least 320 points from
            // monsters already placed by this method; fixed monsters are not considered.
            if (c_.regiao(x, y).nivel_min < EM_PARES || !serve_a_monstro(x - 1, y) ||
                !serve_a_monstro(x + 1, y) || perto_de_gente(x, y) ||
                std::ranges::any_of(
                    r, [&](const MonstroFixo& m) { return std::hypot(m.x - pe_x(x), m.y - pe_y(y)) < 320; }))
                continue;
            const std::vector<const Monstro*> dali = familia_em(x, y);
            if (dali.empty()) continue;
            // First and last of the family stand together; a family of one gives the same monster
            // twice.
            for (const auto& [m, tx] : {std::pair{dali.front(), x - 1}, {dali.back(), x + 1}})
                r.push_back({c_.regiao(x, y).id, m->nome, pe_x(tx), pe_y(y)});
        }
        return r;
    }

    // The first family of a region lives in its south, the last in its north, as the server has it.
    std::vector<const Monstro*> familia_em(int x, int y) const {
        const size_t qual = c_.terreno.regiao.perto(x, y);
        std::vector<std::vector<const Monstro*>> familias;
        // Groups the region's monsters by family in the order they are listed, which decides who
        // lives where. Elites are skipped, and a region with nobody else gives an empty list.
        for (const Monstro& m : c_.plano.regioes[qual].monstros) {
            if (m.categoria == "elite") continue;
            const auto f =
                std::ranges::find_if(familias, [&](const auto& f) { return f[0]->familia == m.familia; });
            if (f == familias.end())
                familias.push_back({&m});
            else
                f->push_back(&m);
        }
        if (familias.empty()) return {};
        // Splits the region's height into equal bands counted from the south. With rows 100 to 199
        // and three families, y = 199 gives 3 / 100 = 0, y = 150 gives 150 / 100 = 1, and y = 100
        // gives 3, which the clamp brings back to 2.
        const auto [norte, sul] = linhas_[qual];
        const auto n = static_cast<int>(familias.size());
        return familias[static_cast<size_t>(std::clamp((sul - y) * n / std::max(1, sul - norte), 0, n - 1))];
    }

    // Stricter than serve_a_monstro, and used for pairs alone: roads and towns keep 7 tiles of
    // distance, farms twice that. Distances are squares, not circles.
    bool perto_de_gente(int x, int y) const {
        for (int j = -DA_ESTRADA; j <= DA_ESTRADA; ++j)
            for (int i = -DA_ESTRADA; i <= DA_ESTRADA; ++i)
                if (c_.tem_via(x + i, y + j)) return true;
        return std::ranges::any_of(c_.plano.vilas,
                                   [&](const Vila& v) {
                                       return std::abs(x - v.x) <= v.metade + DA_ESTRADA &&
                                              std::abs(y - v.y) <= v.metade + DA_ESTRADA;
                                   }) ||
               std::ranges::any_of(c_.plano.lugares, [&](const Lugar& l) {
                   constexpr int F = 2 * DA_ESTRADA;
                   return l.fazenda() && x >= l.x - F && y >= l.y - F && x < l.x + l.w + F &&
                          y < l.y + l.h + F;
               });
    }

    // Monsters need room to move, and leave roads and towns alone.
    bool serve_a_monstro(int tx, int ty) const {
        if (c_.fechado(tx, ty) || sossego_.em(tx, ty) || c_.tem(tx, ty, CUIDADO | LIVRE | PASSARELA) ||
            c_.tem_via(tx, ty) || c_.regiao(tx, ty).familias.empty())
            return false;
        // Counts open tiles in the two rings around this one, 8 near and 16 further out. A
        // straight passage three tiles wide has all 8 near but only 6 in the outer ring, so it is
        // refused; the tile itself counts in neither.
        int perto = 0, volta = 0;
        for (int j = -2; j <= 2; ++j)
            for (int i = -2; i <= 2; ++i) {
                if (c_.fechado(tx + i, ty + j)) continue;
                const int d = std::max(std::abs(i), std::abs(j));
                perto += d == 1, volta += d == 2;
            }
        return perto >= 6 && volta >= 8;
    }

    const Cenario& c_;
    const Mascara &ao_largo_, &sossego_;
    const std::vector<std::pair<int, int>>& linhas_;
    int x0_, y0_;
    // The zeros matter: painters write just the cells they need, and 0 means no tile.
    Camada g_{}, g2_{}, d_{}, r1_{}, r2_{};
    Valor estrada_ = lista();
};

// Marks what serve_a_monstro must leave alone: a square round each town, a wider disc round start
// towns, and a square round whoever has a shop or a quest.
Mascara terra_de_gente(const Cenario& c) {
    Mascara m(LARGURA_MUNDO, ALTURA_MUNDO);
    const auto em_volta = [&m](int x, int y, int raio, auto serve) {
        for (int j = -raio; j <= raio; ++j)
            for (int i = -raio; i <= raio; ++i)
                if (serve(i, j)) m.por(x + i, y + j, 1);
    };
    const auto todos = [](int, int) { return true; };
    for (const Vila& v : c.plano.vilas) {
        em_volta(v.x, v.y, v.metade + SOSSEGO_DA_VILA, todos);
        if (v.porte == Porte::Inicial)
            em_volta(v.x, v.y, SOSSEGO_INICIAL,
                     [](int i, int j) { return std::hypot(i, j) < SOSSEGO_INICIAL; });
    }
    for (const Figura& f : c.figuras)
        if (!f.loja.empty() || !f.missao.empty())
            em_volta(f.x / PONTOS_TILE, f.y / PONTOS_TILE, SOSSEGO_DO_BALCAO, todos);
    return m;
}

// Sorts things by the chunk they stand in, keeping their order. The result points into the given
// vector, which must neither go away nor grow while it is used. What lies outside the chunk grid
// is left out.
template <class T>
std::vector<std::vector<const T*>> por_pedaco(const std::vector<T>& todas) {
    std::vector<std::vector<const T*>> r(static_cast<size_t>(COLUNAS) * LINHAS);
    for (const T& t : todas) {
        const int cx = t.x / PONTOS_TILE / CH, cy = t.y / PONTOS_TILE / CH;
        if (cx >= 0 && cy >= 0 && cx < COLUNAS && cy < LINHAS)
            r[static_cast<size_t>(cy) * COLUNAS + cx].push_back(&t);
    }
    return r;
}

}  // namespace

// Lays the cells of all sheets end to end from 1: sheets of 10 and 20 cells start at 1 and 11, and
// the next at 31. Layers and index both use this map, so a change in the order or size of the
// sheets calls for writing both anew.
const std::map<std::string, int>& primeiros_ids() {
    static const std::map<std::string, int> ids = [] {
        std::map<std::string, int> m;
        int proximo = 1;
        for (const arte::Folha& f : arte::folhas()) {
            m[f.nome] = proximo;
            proximo += f.celulas;
        }
        return m;
    }();
    return ids;
}

std::string base64(std::string_view b) {
    static constexpr char LETRAS[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string t;
    t.reserve((b.size() + 2) / 3 * 4);
    for (size_t i = 0; i < b.size(); i += 3) {
        uint32_t v = 0;
        // Missing bytes at the end count as zero. The cast to an unsigned byte is needed, or a
        // byte above 127 could turn negative and flood the bits before it.
        for (size_t k = 0; k < 3; ++k) v = v << 8 | (i + k < b.size() ? static_cast<uint8_t>(b[i + k]) : 0);
        // A group of n bytes yields n + 1 letters and the rest is padding. The single byte 77
        // becomes the six-bit values 19 and 16, so TQ==.
        for (size_t k = 0; k < 4; ++k) t += i + k <= b.size() ? LETRAS[v >> (18 - 6 * k) & 63] : '=';
    }
    return t;
}

void gravar_pedacos(const Cenario& c, const std::string& pasta) {
    const auto coisas = por_pedaco(c.coisas);
    const auto figuras = por_pedaco(c.figuras);
    const auto monstros = por_pedaco(c.monstros);
    Mascara terra(c.terreno.agua.largura(), c.terreno.agua.altura());
    // Bridges do not count as land here, otherwise the sea would turn shallow beneath them.
    for (size_t k = 0; k < terra.dados().size(); ++k)
        terra.dados()[k] = c.terreno.agua.dados()[k] == Agua::Seco && !c.terreno.ponte.dados()[k];
    const Mascara ao_largo = distancias(terra, 30), sossego = terra_de_gente(c);
    // Starts with the rows reversed, so the first tile found sets the northern one. A region
    // without tiles keeps this pair, and familia_em guards its division against the negative
    // height.
    std::vector<std::pair<int, int>> linhas(c.plano.regioes.size(), {ALTURA_MUNDO, 0});
    for (int y = 0; y < ALTURA_MUNDO; ++y)
        for (int x = 0; x < LARGURA_MUNDO; ++x) {
            auto& [norte, sul] = linhas[c.terreno.regiao.em(x, y)];
            // Rows are visited from north to south, so the last write leaves the row after the
            // region's last.
            norte = std::min(norte, y), sul = y + 1;
        }
    // Rounds up, so that a rest of chunks gets a block of its own: 10 columns in blocks of 4 make
    // 3 blocks.
    constexpr int BX = (COLUNAS + LADO_BLOCO - 1) / LADO_BLOCO, BY = (LINHAS + LADO_BLOCO - 1) / LADO_BLOCO;
    // Each task reads the shared masks and lists, but builds its own dictionary and writes its own
    // file, so no lock is needed here. Keep it so when adding to the loop.
    para_cada_em_paralelo(static_cast<size_t>(BX) * BY, [&](size_t n) {
        const int bx = static_cast<int>(n) % BX, by = static_cast<int>(n) / BX;
        Valor pedacos = dic();
        // The minimum cuts the last blocks short at the world's edge, where fewer chunks remain
        // than a block holds.
        for (int cy = by * LADO_BLOCO; cy < std::min(LINHAS, (by + 1) * LADO_BLOCO); ++cy)
            for (int cx = bx * LADO_BLOCO; cx < std::min(COLUNAS, (bx + 1) * LADO_BLOCO); ++cx) {
                const size_t k = static_cast<size_t>(cy) * COLUNAS + cx;
                pedacos.por(std::to_string(cx) + "," + std::to_string(cy),
                            Pedaco(c, ao_largo, sossego, linhas, cx, cy)
                                .escrever(coisas[k], figuras[k], monstros[k]));
            }
        gravar_arquivo(pasta + "/pedacos/b_" + std::to_string(bx) + "_" + std::to_string(by) + ".json.gz",
                       comprimir_gzip(escrever_json(dic({{"pedacos", pedacos}}))));
    });
    // The reader needs these offsets to turn a global tile id back into a sheet and a cell.
    Valor offsets = dic();
    for (const auto& [nome, id] : primeiros_ids()) offsets.por(nome, id);
    gravar_arquivo(pasta + "/indice.json", escrever_json(dic({{"CH", CH},
                                                              {"larguraTiles", LARGURA_MUNDO},
                                                              {"alturaTiles", ALTURA_MUNDO},
                                                              {"pedacosX", COLUNAS},
                                                              {"pedacosY", LINHAS},
                                                              {"bloco", LADO_BLOCO},
                                                              {"offsets", offsets}})));
}
