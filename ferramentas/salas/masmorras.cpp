/*
 * Turns the written plan of a dungeon, rows of signs, into its finished map: tile layers, solid
 * rows, the lord's arena, things along the walls, and monsters. Planta reads the rows and lays
 * lakes into the rock while it is built, so all later questions about rock, water and floor see
 * the same ground. The hall is measured before the tiles, because the better floor is laid out
 * inside it. Tiles are chosen by their four corners, which neighbours share, so edges meet. Chance
 * comes from the coordinates alone, and the same plan gives the same map each time.
 */
#include "ferramentas/salas/masmorras.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <vector>

#include "ferramentas/arte_mundo/arte/folhas.h"

namespace {

constexpr int TILE = 32;
// Cells of the sheet count from 0, row times COLUNAS plus column.
constexpr int TOPO = 5 * arte::COLUNAS;  // first of three cells of the rock's top
// TUDO is a tile with all four corners set: 1 + 2 + 4 + 8.
constexpr int TOPOS = 3, TUDO = 15;
constexpr int LISOS = 4, LISO = 7;  // cells of bare floor, and how many tiles of ten are surely bare
constexpr int CORRENTE = 5 * arte::COLUNAS + 3, QUADROS_DA_CORRENTE = 4;  // what flows, and how it moves
constexpr int BORDA_NOBRE = 6 * arte::COLUNAS, NOBRE = 7 * arte::COLUNAS, MARGEM = 8 * arte::COLUNAS;
constexpr int LAJEADO = 9 * arte::COLUNAS,
              LAJES = 4;  // old flagstones join over so many tiles; then the same worn
constexpr int BORDA_DO_PLANO = 3, LARGURA_DO_LAGO = 7;
constexpr uint32_t ENTRE_ENFEITES = 5;  // of so many places at a wall, one holds something
constexpr int ENTRE_LUZES = 8;          // tiles of wall
constexpr std::string_view LUZ = "VIL_BRASEIRO_01_v01";

struct Lugar {
    int x = -1, y = -1;
};

// A hash of the place, in unsigned numbers because their overflow is well defined. Callers shift
// the coordinates (+500, +70, +40) to draw numbers unrelated to each other for the same place.
// Another constant here would move the lakes and things of every dungeon.
uint32_t sorte(int x, int y) {
    uint32_t s = static_cast<uint32_t>(x) * 374761393U + static_cast<uint32_t>(y) * 668265263U;
    s = (s ^ (s >> 13)) * 1274126177U;
    return s ^ (s >> 16);
}

// Smooth chance from 0 to 1 with one knot every six tiles: where the floor still shows its stones.
double lajeado(int x, int y) {
    constexpr int NO = 6;
    // At x = 9 this is halfway between knots 1 and 2, so u = 0.5. Coordinates must not be
    // negative, or the remainder would be too.
    const double u = x % NO / static_cast<double>(NO), v = y % NO / static_cast<double>(NO);
    const auto no = [&](int i, int j) { return sorte(x / NO + i + 70, y / NO + j + 30) % 1000 / 1000.; };
    return std::lerp(std::lerp(no(0, 0), no(1, 0), u), std::lerp(no(0, 1), no(1, 1), u), v);
}

class Planta {
  public:
    // With no rows the length check never runs, so front() is not asked of an empty list before
    // the second throw. `alagar` comes last, as it needs the size of a checked plan.
    explicit Planta(const Valor& linhas) {
        for (const Valor& l : linhas.elementos()) linhas_.push_back(l.texto());
        for (const std::string& l : linhas_)
            if (l.size() != linhas_.front().size()) throw std::runtime_error("rows of different length");
        if (linhas_.empty()) throw std::runtime_error("no plan");
        alagar();
    }

    int w() const { return static_cast<int>(linhas_.front().size()); }
    int h() const { return static_cast<int>(linhas_.size()); }
    // Outside the plan all is '#', so callers may ask about neighbours of an edge tile without
    // checking bounds.
    char em(int x, int y) const {
        return x < 0 || y < 0 || x >= w() || y >= h()
                   ? '#'
                   : linhas_[static_cast<size_t>(y)][static_cast<size_t>(x)];
    }
    // '#' is either rock or lake. `fechado` is true for both and decides where one can walk;
    // `rocha` is the dry part only and decides what is drawn as rock.
    bool rocha(int x, int y) const { return em(x, y) == '#' && !alagado(x, y); }
    bool fechado(int x, int y) const { return em(x, y) == '#'; }
    bool alagado(int x, int y) const {
        return x >= 0 && y >= 0 && x < w() && y < h() && agua_[static_cast<size_t>(y) * w() + x];
    }

    // Rock rises at a corner with rock all round; its face takes the lowest row.
    bool alto(int x, int y) const {
        // The corner is the upper left one of tile x, y. Two columns of three tiles must be rock:
        // the row above the corner and two rows below it, the second of which leaves room for the
        // face.
        for (int j = -1; j <= 1; ++j)
            if (!rocha(x - 1, y + j) || !rocha(x, y + j)) return false;
        return true;
    }

    std::vector<Lugar> achar(char sinal) const {
        std::vector<Lugar> todos;
        for (int y = 0; y < h(); ++y)
            for (int x = 0; x < w(); ++x)
                if (em(x, y) == sinal) todos.push_back({x, y});
        return todos;
    }
    Lugar unico(char sinal) const {
        const auto todos = achar(sinal);
        if (todos.size() != 1) throw std::runtime_error(std::string("the plan needs one ") + sinal);
        return todos.front();
    }

    // The widest free rectangle round a place: the hall in which its lord fights.
    Valor salao(Lugar c) const {
        // Begins with the one tile and pushes each side out by a whole strip, as long as that
        // strip holds neither '#' nor a gate. A side once stopped stays stopped, since its strip
        // only gets longer. The border of '#' round the plan ends the growth.
        int x0 = c.x, x1 = c.x, y0 = c.y, y1 = c.y;
        const auto livre = [&](int ax, int ay, int bx, int by) {
            for (int y = ay; y <= by; ++y)
                for (int x = ax; x <= bx; ++x)
                    if (fechado(x, y) || em(x, y) == 'G') return false;
            return true;
        };
        for (bool cresceu = true; cresceu;) {
            cresceu = false;
            if (livre(x0 - 1, y0, x0 - 1, y1)) --x0, cresceu = true;
            if (livre(x1 + 1, y0, x1 + 1, y1)) ++x1, cresceu = true;
            if (livre(x0, y0 - 1, x1, y0 - 1)) --y0, cresceu = true;
            if (livre(x0, y1 + 1, x1, y1 + 1)) ++y1, cresceu = true;
        }
        // In pixels, with the far edges just past the last tile: x1 = 9 gives 320.
        return dic({{"x0", x0 * TILE}, {"y0", y0 * TILE}, {"x1", (x1 + 1) * TILE}, {"y1", (y1 + 1) * TILE}});
    }

  private:
    // Some of the rock beside the halls is a lake instead: nobody walks there either, but one sees across.
    void alagar() {
        // Must come before the first question to `alagado` or `rocha`, which index this grid.
        // Flooding never opens or closes a way, because `fechado` looks only at the signs.
        agua_.assign(static_cast<size_t>(w()) * h(), false);
        // Is there open floor within d tiles, counted as a square? This keeps lakes near the
        // halls, where they can be seen.
        const auto perto = [&](int x, int y, int d) {
            for (int j = -d; j <= d; ++j)
                for (int i = -d; i <= d; ++i)
                    if (!fechado(x + i, y + j)) return true;
            return false;
        };
        const auto dentro = [&](int x, int y) {
            // Lakes keep three tiles away from the plan's edges and four from the upper one.
            return x >= BORDA_DO_PLANO && y >= BORDA_DO_PLANO + 1 && x < w() - BORDA_DO_PLANO &&
                   y < h() - BORDA_DO_PLANO && fechado(x, y);
        };
        // Each lake is an oval that the shores of the floor cut.
        for (int j = 0; j * 12 < h(); ++j)
            for (int i = 0; i * 14 < w(); ++i) {
                // One draw for each field of 14 x 12 tiles, about a third of which get no lake.
                // The divisions take different parts of the same number, for a centre anywhere in
                // the field and radii of 4.5 to 7.5 across and 3.4 to 5.4 down.
                const uint32_t s = sorte(i + 40, j + 90);
                if (s % 3 == 0) continue;
                const double cx = i * 14 + s / 4 % 14, cy = j * 12 + s / 64 % 12, rx = 4.5 + s / 1024 % 4,
                             ry = 3.4 + s / 8192 % 3;
                for (int y = 0; y < h(); ++y)
                    for (int x = 0; x < w(); ++x)
                        if (std::pow((x - cx) / rx, 2) + std::pow((y - cy) / ry, 2) < 1 && dentro(x, y) &&
                            perto(x, y, LARGURA_DO_LAGO))
                            agua_[static_cast<size_t>(y) * w() + x] = true;
            }
        // Rock keeps the breadth that its top and face need, water never is a mere ditch.
        for (int vez = 0; vez < 4; ++vez)
            for (int y = 0; y < h(); ++y)
                for (int x = 0; x < w(); ++x) {
                    if (!alagado(x, y)) continue;
                    // Water needs a wet neighbour both across and down, else it turns back to
                    // rock. That can leave the next tile narrow in its turn, hence several rounds.
                    const bool estreito = (!alagado(x - 1, y) && !alagado(x + 1, y)) ||
                                          (!alagado(x, y - 1) && !alagado(x, y + 1));
                    if (estreito) agua_[static_cast<size_t>(y) * w() + x] = false;
                }
        // Rock too thin to show would be a wall that nobody sees.
        for (bool mudou = true; mudou;) {
            // Flooding one tile can lower the corners of the rock beside it, so this repeats until
            // a round changes nothing. It must end, as tiles only go from rock to water here.
            mudou = false;
            for (int y = 0; y < h(); ++y)
                for (int x = 0; x < w(); ++x) {
                    if (!rocha(x, y)) continue;
                    // A tile shows as rock if one of its own corners is high, or if the face of
                    // the tile above hangs into it.
                    const bool topo = alto(x, y) || alto(x + 1, y) || alto(x, y + 1) || alto(x + 1, y + 1),
                               face =
                                   (alto(x, y - 1) && !alto(x, y)) || (alto(x + 1, y - 1) && !alto(x + 1, y));
                    if (!topo && !face) agua_[static_cast<size_t>(y) * w() + x] = mudou = true;
                }
        }
    }

    std::vector<std::string> linhas_;
    std::vector<bool> agua_;
};

// Things that somebody left along the walls, out of everybody's way.
void enfeitar(const Planta& p, const Valor& escritos, const Valor& coisas, const Valor& m) {
    // An entry is one name or a list of names. A name that comes twice is drawn twice as often.
    std::vector<Valor> quais;
    for (const Valor& e : escritos.elementos()) {
        if (e.eh_texto()) quais.push_back(coisas[e.vista()]);
        for (const Valor& um : e.elementos()) quais.push_back(coisas[um.vista()]);
    }
    std::erase_if(quais, [](const Valor& c) { return !c.tem("image"); });
    const Valor sprites = lista(), paredes = lista();
    // With nothing to choose from, no lights are set either, but both lists are still stored,
    // empty.
    for (int y = 0; y < p.h() && !quais.empty(); ++y)
        for (int x = 0; x < p.w(); ++x) {
            const uint32_t s = sorte(x + 500, y);
            // Columns 4, 12, 20 and so on hold a light wherever the wall allows one. `m` must
            // already hold the dungeon's own entries, or a dark one would be lit.
            const bool acesa = x % ENTRE_LUZES == ENTRE_LUZES / 2 && !m.tem("escuridao");
            if ((s % ENTRE_ENFEITES && !acesa) || p.em(x, y) != '.' || !p.rocha(x, y - 1) ||
                p.fechado(x - 1, y) || p.fechado(x + 1, y))
                continue;
            // Two more free tiles below, so that the thing does not narrow a passage.
            if (p.em(x, y + 1) != '.' || p.em(x, y + 2) != '.') continue;
            // Places without a light come here only when s divides by ENTRE_ENFEITES. Without
            // dividing first, a list of five would give its first thing each time.
            const Valor& c = acesa ? coisas[LUZ] : quais[s / ENTRE_ENFEITES % quais.size()];
            // The foot stands 6 pixels above the tile's lower edge. The blocking part is 4 pixels
            // narrower on each side than the picture: a width of 48 gives 20 either way.
            const int px = x * TILE + TILE / 2, py = (y + 1) * TILE - 6,
                      meia = static_cast<int>(c["width"].real(TILE)) / 2 - 4;
            const Valor coisa = dic({{"image", c["image"]}, {"x", px}, {"y", py}});
            if (c.tem("luz")) coisa.por("brilho", c["luz"]);
            if (const Valor& anim = c["anim"]; anim.eh_dic()) {
                const Valor quadros = lista();
                for (const Valor& q : anim["frames"].elementos()) quadros.juntar(coisas[q.vista()]["image"]);
                coisa.por("quadros", quadros), coisa.por("fps", anim["fps"]);
            }
            sprites.juntar(coisa);
            paredes.juntar(lista({px - meia, y * TILE, px + meia, py}));
        }
    m.por("sprites", sprites), m.por("blocks", paredes);
}

// The middle of a tile in pixels: tile 3 gives 112.
Valor ponto(Lugar l) { return dic({{"x", l.x * TILE + TILE / 2}, {"y", l.y * TILE + TILE / 2}}); }

// The better floor: the way that leads to the lord, and the middle of his hall. On corners.
std::vector<bool> piso_nobre(const Planta& p, const Valor& salao) {
    // A plan of w x h tiles has one more corner each way.
    const int w = p.w() + 1;
    std::vector<bool> nobre(static_cast<size_t>(w) * (p.h() + 1));
    const auto por = [&](int x, int y) {
        if (x >= 0 && y >= 0 && x < w && y <= p.h()) nobre[static_cast<size_t>(y) * w + x] = true;
    };
    const auto em = [&](const char* chave) { return static_cast<int>(salao[chave].inteiro()) / TILE; };
    const int x0 = em("x0"), x1 = em("x1"), y0 = em("y0"), y1 = em("y1");
    const double cx = (x0 + x1) / 2.0, cy = (y0 + y1) / 2.0, rx = (x1 - x0) / 2.0, ry = (y1 - y0) / 2.0;
    for (int y = y0; y <= y1; ++y)
        for (int x = x0; x <= x1; ++x) {
            // A distance with fourth powers, 0 in the middle and 1 where an axis meets the hall's
            // edge; its curves are rectangles with round corners. It fills a middle field and a
            // ring round it, with plain floor between.
            const double d =
                std::pow(std::pow(std::abs(x - cx) / rx, 4) + std::pow(std::abs(y - cy) / ry, 4), 0.25);
            if (d < 0.36 || (d > 0.56 && d < 0.78)) por(x, y);
        }
    // The shortest way from the door to the lord.
    const Lugar de = p.unico('E'), para = p.unico('C');
    // The search starts at the lord, so each tile remembers the next step towards him and the way
    // can be read off from the door. His own tile points to itself, which ends the walk below; -1
    // is a tile not reached.
    std::vector<int> veio(static_cast<size_t>(p.w()) * p.h(), -1);
    std::vector<Lugar> fila = {para};
    veio[static_cast<size_t>(para.y) * p.w() + para.x] = para.y * p.w() + para.x;
    for (size_t i = 0; i < fila.size(); ++i)
        for (auto [dx, dy] : {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
            const int x = fila[i].x + dx, y = fila[i].y + dy;
            // The way keeps to tiles with open ones left and right, so that the better floor has
            // room. Tiles outside the plan count as closed, which also keeps the index below in
            // range.
            if (p.fechado(x, y) || p.fechado(x - 1, y) || p.fechado(x + 1, y)) continue;
            int& v = veio[static_cast<size_t>(y) * p.w() + x];
            if (v < 0) v = fila[i].y * p.w() + fila[i].x, fila.push_back({x, y});
        }
    for (int n = de.y * p.w() + de.x, antes = -1; n >= 0 && n != antes;
         antes = n, n = veio[static_cast<size_t>(n)]) {
        const int x = n % p.w(), y = n / p.w();
        // Ends at the hall, whose floor has its own pattern.
        if (y < y1 && y >= y0 && x >= x0 && x < x1) break;
        for (int j = 0; j <= 1; ++j)
            for (int i = 0; i <= 1; ++i) por(x + i, y + j);
    }
    return nobre;
}

// The column in the sheet for a tile that is only partly covered. Callers sort out 0 and TUDO
// before; a case missing from arte::CASOS would give a column past the last one.
int coluna_do_caso(int caso) {
    return static_cast<int>(std::ranges::find(arte::CASOS, caso) - arte::CASOS.begin());
}

// Floor or what flows, the better floor, rock, and the faces that hang from rock into the tile below.
Valor tiles(const Planta& p, const std::string& folha, const Valor& salao) {
    const Valor chao = lista(), nobre = lista(), rocha = lista(), face = lista();
    // A layer is a flat list of pairs: tile index, then cell + 1, to match `first` below. In a
    // plan 40 wide, tile 3, 2 is 83. Faces go one row down, so what falls below the plan is
    // dropped.
    const auto por = [&](const Valor& camada, int x, int y, int celula) {
        if (y < p.h()) camada.juntar(y * p.w() + x), camada.juntar(celula + 1);
    };
    const std::vector<bool> melhor = piso_nobre(p, salao);
    // A corner is dry when floor or rock touches it.
    const auto seco = [&](int x, int y) {
        return !(p.alagado(x - 1, y - 1) && p.alagado(x, y - 1) && p.alagado(x - 1, y) && p.alagado(x, y));
    };
    for (int y = 0; y < p.h(); ++y)
        for (int x = 0; x < p.w(); ++x) {
            const int s = static_cast<int>(sorte(x, y) % 1000);
            // The corners count 1 upper left, 2 upper right, 4 lower left, 8 lower right. High
            // corners only on the left give 1 + 4 = 5.
            const auto caso_de = [&](auto&& tem) {
                return tem(x, y) + 2 * tem(x + 1, y) + 4 * tem(x, y + 1) + 8 * tem(x + 1, y + 1);
            };
            const int caso = caso_de([&](int a, int b) { return p.alto(a, b); });
            // Solid rock hides whatever is under it, so such a tile gets no floor.
            if (caso == TUDO) {
                por(rocha, x, y, TOPO + s % TOPOS);
                continue;
            }
            // 0 is open water, TUDO dry ground, all between a shore. On dry ground flagstones lie
            // where `lajeado` is over 0.5, the worn ones up to 0.62. Their cell follows the place
            // so that the pattern joins: tile 6, 5 takes cell 1 * 4 + 2 = 6.
            const int margem = caso_de(seco);
            if (margem == 0)
                por(chao, x, y, CORRENTE + s % QUADROS_DA_CORRENTE);
            else if (margem < TUDO)
                por(chao, x, y, MARGEM + coluna_do_caso(margem));
            else if (const double d = lajeado(x, y); d > 0.5)
                por(chao, x, y, LAJEADO + (d < 0.62 ? LAJES * LAJES : 0) + y % LAJES * LAJES + x % LAJES);
            else
                por(chao, x, y, s % 10 < LISO ? s % LISOS : s % arte::COLUNAS);
            // It ends a step before the water: two edges do not go into one tile.
            const int bom = caso_de([&](int a, int b) {
                // Stricter than `seco`: one wet tile at the corner is enough to end the better
                // floor.
                bool seca = melhor[static_cast<size_t>(b) * (p.w() + 1) + a];
                for (int j = -1; j <= 0; ++j)
                    for (int i = -1; i <= 0; ++i) seca = seca && !p.alagado(a + i, b + j);
                return static_cast<int>(seca);
            });
            if (bom)
                por(nobre, x, y,
                    bom == TUDO ? NOBRE + y % 3 * LAJES + x % LAJES : BORDA_NOBRE + coluna_do_caso(bom));
            if (!caso) continue;
            // Rock comes in two looks, in rows 1 and 3, each with its face in the row after it.
            // Rock and face share `linha` so that they match.
            const int linha = 1 + s / arte::COLUNAS % 2 * 2;
            por(rocha, x, y, linha * arte::COLUNAS + coluna_do_caso(caso));
            por(face, x, y + 1, (linha + 1) * arte::COLUNAS + coluna_do_caso(caso));
        }
    const Valor anims = dic();
    for (int k = 0; k < QUADROS_DA_CORRENTE; ++k) {
        const Valor passos = lista();
        // Each water cell runs through the same frames from its own start: k = 2 goes 2, 3, 0, 1.
        // Since tiles draw their cell by chance, the water does not move all in step.
        for (int q = 0; q < QUADROS_DA_CORRENTE; ++q)
            passos.juntar(lista({CORRENTE + (k + q) % QUADROS_DA_CORRENTE, 260}));
        anims.por(std::to_string(CORRENTE + k), passos);
    }
    const Valor camadas = lista();
    for (const Valor& c : {chao, nobre, face, rocha}) camadas.juntar(dic({{"cells", c}}));
    return dic({{"tam", TILE},
                {"tilesets",
                 lista({dic({{"image", folha}, {"first", 1}, {"cols", arte::COLUNAS}, {"anims", anims}})})},
                {"camadas", camadas}});
}

}  // namespace

Valor assentar_masmorra(const Valor& escrita, const Valor& coisas) {
    const Planta p(escrita["planta"]);
    const Valor m = dic();
    // These three are used up here; everything else passes on to the map as written. It has to
    // happen before `enfeitar`, which looks for `escuridao` in `m`.
    for (const auto& [chave, valor] : escrita.itens())
        if (chave != "planta" && chave != "bando" && chave != "enfeites") m.por(chave, valor);
    m.por("casa", TILE), m.por("w", p.w()), m.por("h", p.h());
    const Lugar chefe = p.unico('C');
    const Valor salao = p.salao(chefe);
    m.por("tiles", tiles(p, "assets/masmorras/" + escrita["id"].texto() + ".png", salao));

    // Lakes block like rock, and every other sign becomes free floor, even the gate, whose tiles
    // are listed apart in `portao`.
    const Valor solido = lista();
    for (int y = 0; y < p.h(); ++y) {
        std::string linha;
        for (int x = 0; x < p.w(); ++x) linha += p.fechado(x, y) ? '#' : '.';
        solido.juntar(linha);
    }
    m.por("solid", solido);

    const Valor portao = lista();
    for (const Lugar l : p.achar('G')) portao.juntar(lista({l.x, l.y}));
    m.por("portao", dic({{"casas", portao}}));
    m.por("spawn", ponto(p.unico('E'))), m.por("chefePos", ponto(chefe)), m.por("arena", salao);

    enfeitar(p, escrita["enfeites"], coisas, m);

    const Valor monstros = lista();
    // The letter is the place in `bando`: entry 0 stands at each 'a', entry 1 at each 'b'. A
    // letter that the plan lacks adds no monster.
    for (size_t i = 0; i < escrita["bando"].tamanho(); ++i)
        for (const Lugar l : p.achar(static_cast<char>('a' + i))) {
            const Valor um = ponto(l);
            um.fundir(escrita["bando"][i]);
            monstros.juntar(um);
        }
    m.por("monstros", monstros);

    // Only a dark dungeon must have its F and V; there `unico` throws unless the plan holds
    // exactly one of each.
    if (const Valor& escuro = escrita["escuridao"]; escuro.eh_dic()) {
        const Valor fogueira = ponto(p.unico('F')), vendedor = ponto(p.unico('V'));
        fogueira.por("raio", 5 * TILE), vendedor.por("nome", "Ghorn");
        escuro.por("fogueira", fogueira), escuro.por("vendedor", vendedor);
    }
    return m;
}
