/*
 * Builds the towns of the map one after another into the shared Cenario, from ground and streets
 * through walls, people and houses to trees and passers-by. The control flow is a fixed run of
 * steps in construir, and they talk to one another mainly through the marks in the scenery's use
 * grid: an earlier step reserves, covers or blocks tiles, and a later one looks there for what is
 * left. Buildings and scenes find their place by trying the tiles of a window and taking the
 * cheapest one that is allowed. People gather in gente_ until the end, since many steps must avoid
 * them, while doors go straight to the scenery. Variation comes from numbers tied to places and
 * from the town's position in the plan.
 */
#include "ferramentas/mapa/mundo/vila.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <queue>

#include "ferramentas/arte_figuras/elenco/elenco.h"
#include "ferramentas/mapa/mundo/cantos.h"
#include "ferramentas/mapa/mundo/chao.h"
#include "ferramentas/mapa/mundo/medidas.h"
#include "ferramentas/mapa/mundo/natureza.h"
#include "ferramentas/mapa/mundo/ruido.h"

namespace {

// Half the side of the square kept open round the totem: 4 to each side gives 9 by 9 tiles.
constexpr int RAIO_TOTEM = 4;
constexpr int FILEIRA = 7;  // tiles from one row of houses to the next

// A building that stands already. Paths, gardens, doors and passers-by are worked out from this
// list afterwards. The object is not owned, and tipo merely views text, so it must come from a
// literal or from the static list of services.
struct Casa {
    const arte::Objeto* objeto;
    int tx, ty;  // tile of its foot point
    // Where this is false, por_porta makes no door to go through, even if the drawing has one.
    bool entra = false;
    std::string_view tipo;

    // The corner of the tiles that lies before the door.
    int soleira() const {
        // The door's offset is in pixels and is rounded to the nearest corner: a foot at 10 with a
        // door three quarters of a tile to the right gives 11. Without a door the foot point
        // itself serves.
        const int dx = objeto->portas.empty() ? 0 : objeto->portas[0].dx;
        return static_cast<int>(std::lround(tx + dx / static_cast<double>(PONTOS_TILE)));
    }
};

// One town while it is being planned.
class Prefeitura {
  public:
    // v must be the very element inside c.plano.vilas, not a copy, because its number is taken
    // from its address in that vector. The scenery and the lists cenas and bairros are held by
    // reference and must outlive the town; the square is copied.
    Prefeitura(Cenario& c, const std::vector<Cena>& cenas, const std::vector<Cena>& bairros,
               const std::vector<Cena>& pracas, const Vila& v)
        : c_(c),
          cenas_(cenas),
          bairros_(bairros),
          v_(v),
          cultura_(cultura_da_regiao(*c.plano.regiao(v.id))),
          numero_(static_cast<int>(&v - c.plano.vilas.data())) {
        // There is no break, so a later square that fits replaces an earlier one. A square listed
        // under the town's code with a minus before it is used mirrored. The code is the town's id
        // from the fifth character on, and an id of fewer than four characters would make substr
        // throw. If nothing fits, praca_ stays empty and the fallback places count.
        for (const Cena& p : pracas) {
            if (p.serve(codigo(), cultura_)) praca_ = p;
            if (p.serve("-" + std::string(codigo()), cultura_)) praca_ = espelhada(p), espelho_ = true;
        }
    }

    void construir() {
        preparar_chao();
        abrir_ruas();
        // The streets must lie already, because the wall leaves its gaps and sets its gate where
        // it finds them.
        if (v_.tem_muralha()) erguer_muralha();
        por_totem();
        // People come before houses: incomodo rejects a site that would hide one of them, and the
        // trades build around their keepers.
        por_pessoas();
        por_apetrechos();
        enfeitar_praca();
        // Within the walls of a city the trades would leave no room for it.
        if (v_.porte == Porte::Cidade) abrir_bairros();
        // Trades choose before the common houses, which take up what remains along the streets.
        erguer_predios();
        if (v_.porte != Porte::Cidade) abrir_bairros();
        erguer_casas();
        abrir_largos();
        // Paths wait until the houses and small squares stand, so that they can go round them.
        // Each starts at the corner just below the foot of its house.
        for (const Casa& k : casas_) abrir_vereda(k.soleira(), k.ty + 1);
        iluminar_ruas();
        enfeitar_casas();
        // Doors come before the passers-by, so a door gives way to somebody with a fixed place but
        // never to a passer-by; those keep away from doors themselves.
        for (const Casa& k : casas_) por_porta(k);
        arborizar();
        por_moradores();
        for (const Figura& f : gente_) c_.figuras.push_back(f);
    }

  private:
    int x(int dx) const { return v_.x + dx; }
    int y(int dy) const { return v_.y + dy; }
    // How far from the town point a building may reach: one tile short of the wall, or the half
    // size of a town without one.
    int limite() const { return v_.tem_muralha() ? v_.muralha - 1 : v_.metade; }
    // Where somebody has his place in this square, from the town point.
    std::pair<int, int> onde(std::string_view quem, int dx, int dy) const {
        // A post in the square wins over the caller's offset and is taken as it stands. Only the
        // fallback is turned here: in a mirrored square without a post for the market, its 9, 2
        // becomes -9, 2.
        for (const Cena::Posto& p : praca_.postos)
            if (p.quem == quem) return {p.dx, p.dy};
        return {espelho_ ? -dx : dx, dy};
    }
    // The arguments are just keys for the draw: some callers give offsets from the town, others
    // map tiles or a counter.
    uint32_t sorte(int a, int b) const { return sorte_do_lugar(v_.x + a, v_.y + b, 501); }

    void preparar_chao() {
        const int m = v_.metade;
        c_.marcar(x(-m), y(-m), x(m), y(m), CUIDADO | SEM_PORTAL);
        // A town has one ground, with a soft edge; woods and swamps make room for it.
        const std::string_view fora = chao_da_regiao(*c_.plano.regiao(v_.id));
        // Wood and swamp become open field inside the town; other grounds carry on unchanged.
        const uint8_t campo = indice_do_chao(fora == "mata" || fora == "pantano" ? "campo" : fora);
        const Ruido borda(300 + static_cast<uint32_t>(numero_), 9);
        for (int j = -m - 14; j <= m + 14; ++j)
            for (int i = -m - 14; i <= m + 14; ++i) {
                // The third power gives a square with rounded corners. With m = 25 the divisor is
                // 30: the point 30, 0 has d = 1 and lies on the edge, while 30, 30 has d = 1.26.
                // The noise then moves that edge in and out, and water and beach keep their own
                // ground.
                const double d = std::pow(
                    std::pow(std::abs(i) / (m + 5.0), 3) + std::pow(std::abs(j) / (m + 5.0), 3), 1 / 3.0);
                const bool praia = c_.chao.perto(x(i), y(j)) == indice_do_chao("praia");
                if (d < 1 + 0.2 * borda.solto(x(i), y(j)) &&
                    c_.terreno.agua.perto(x(i), y(j)) == Agua::Seco && !praia)
                    c_.chao.por(x(i), y(j), campo);
            }
    }

    Via calcada() const { return calcada_do_povo(cultura_); }

    // Streets, lanes and paths may cross in whatever order they are laid, because paving only
    // replaces a lower value of Via. This depends on the order of that enum. Wet corners are left
    // alone.
    void pavimentar(int cx, int cy, Via via) {
        if (c_.terreno.agua.perto(cx, cy) != Agua::Seco) return;
        if (c_.via.perto(cx, cy) < via) c_.via.por(cx, cy, via);
    }

    void abrir_ruas() {
        // The street takes its material from the ground under it, so preparar_chao must have run
        // before.
        const Via rua = via_do_chao(arte::chaos()[c_.chao.perto(v_.x, v_.y + RUA_DA_VILA)].nome);
        // A mask of its own with 6 tiles of margin. For a half size of 20 it is 52 wide and begins
        // 26 before the town point, so that point falls on cell 26; road points are shifted by the
        // same origin.
        Mascara ruas(2 * v_.metade + 12, 2 * v_.metade + 12);
        const int ox = v_.x - v_.metade - 6, oy = v_.y - v_.metade - 6;
        for (const Estrada& e : c_.estradas.todas) {
            // Roads are drawn here by the town at which they start.
            if (e.a != v_.id) continue;
            std::vector<Ponto> p = e.pontos;
            for (Ponto& q : p) q = {q.x - ox, q.y - oy};
            abrir_trilha(ruas, curva(p), v_.tem_muralha() ? 3 : 2);
        }
        for (int j = 0; j < ruas.altura(); ++j)
            for (int i = 0; i < ruas.largura(); ++i)
                if (ruas.em(i, j)) pavimentar(ox + i, oy + j, v_.porte == Porte::Capital ? calcada() : rua);
        abrir_becos(rua);
        // This must follow the streets and lanes, since it compares the paving of the square with
        // what they laid.
        calcar_praca();
        // What players must always find open: the square, the place where they are released and the streets.
        c_.marcar(x(-3), y(-3), x(3), y(8), LIVRE);
        // Runs last, over the finished paving, so that lanes and square are reserved too. Building
        // on reserved tiles is refused, and hiding them behind a roof costs extra.
        for (int j = -v_.metade - 2; j <= v_.metade + 2; ++j)
            for (int i = -v_.metade - 2; i <= v_.metade + 2; ++i)
                if (c_.tem_via(x(i), y(j))) c_.marcar(x(i), y(j), LIVRE);
    }

    // Gardens in the paving leave the streets as they were.
    void calcar_praca() {
        constexpr int R = 32;
        // A copy of the paving before the square is laid, row by row. The loop that restores it
        // counts n through the same rows and columns, so both loops must keep the same order and
        // the same R.
        std::vector<Via> ruas;
        for (int j = -R; j <= R; ++j)
            for (int i = -R; i <= R; ++i) ruas.push_back(c_.via.perto(x(i), y(j)));
        assentar_manchas(c_, praca_, cultura_, v_.x, v_.y);
        for (int j = -R, n = 0; j <= R; ++j)
            for (int i = -R; i <= R; ++i, ++n)
                if (c_.via.perto(x(i), y(j)) == Via::Nenhuma && ruas[static_cast<size_t>(n)] != Via::Nenhuma)
                    c_.via.em(x(i), y(j)) = ruas[static_cast<size_t>(n)];
        // The wall of a terrace stands before anybody builds; stairs lead over it.
        for (int j = -R; j <= R; ++j)
            for (int i = -R; i <= R; ++i) {
                // The lower edge of a terrace: this corner and its right neighbour are high and
                // the one below is not. The tile there and the one under it become wall.
                const bool borda = c_.alto.perto(x(i), y(j)) && c_.alto.perto(x(i + 1), y(j)) &&
                                   !c_.alto.perto(x(i), y(j + 1));
                if (borda) c_.marcar(x(i), y(j), x(i), y(j + 1), SOLIDO | CONSTRUCAO);
            }
        for (const Cena::Posto& p : praca_.postos) {
            if (p.quem != "escada") continue;
            c_.escadas.push_back({x(p.dx), y(p.dy)});
            // Opens a gap of two by two tiles in the wall marked just above, which is why stairs
            // come after it. The ground kept free afterwards reaches one row further at both ends,
            // so nothing gets built against the steps.
            for (int j = 0; j <= 1; ++j)
                for (int i = -1; i <= 0; ++i)
                    c_.uso.em(x(p.dx + i), y(p.dy + j)) &= static_cast<uint8_t>(~(SOLIDO | CONSTRUCAO));
            c_.marcar(x(p.dx - 1), y(p.dy - 1), x(p.dx), y(p.dy + 2), LIVRE);
        }
    }

    // Great towns have a second street round the first, so that houses stand in rows on both sides.
    void abrir_becos(Via rua) {
        std::vector<Ponto> volta;
        const double r = RUA_DA_VILA;
        if (v_.porte == Porte::Cidade) {
            // Round the square, a bow over its north, or one street up on each side.
            const std::vector<Ponto> voltas[] = {
                {{-18, r}, {-18, -12}, {-15, -16}, {18, -16}, {21, -12}, {21, r}},
                {{-21, r}, {-21, -4}, {-12, -15}, {0, -18}, {13, -15}, {21, -5}, {21, r}},
                {{-19, r}, {-19, -15}, {2, -15}, {2, -19}, {21, -19}, {21, r}}};
            // Neighbours in the plan get different shapes: town 7 takes 7 % 3 = 1, the bow. All
            // three begin and end on the row of the main street, so they join it at both ends.
            volta = voltas[numero_ % 3];
        }
        // A closed ring: the first and the last point are the same.
        if (v_.porte == Porte::Capital)
            volta = {{0, 29},   {-20, 29}, {-24, 25}, {-24, -18}, {-20, -22},
                     {20, -22}, {24, -18}, {24, 25},  {20, 29},   {0, 29}};
        if (volta.empty()) return;
        const int m = v_.metade;
        // Here the town point lies on cell m, at the middle of the mask.
        Mascara cantos(2 * m + 1, 2 * m + 1);
        for (size_t i = 0; i + 1 < volta.size(); ++i) {
            const Ponto a = volta[i], b = volta[i + 1];
            std::vector<Ponto> trecho;
            // Two samples to a tile, so that the trail has no holes. From 2, -15 to 2, -19 the
            // distance is 4, n is 8 and nine points are laid. Two equal points in a row would make
            // n zero and divide by it, so the tables must not repeat a point. The added half moves
            // the point to the middle of its cell.
            for (double t = 0, n = std::ceil(distancia(a, b) * 2); t <= n; ++t)
                trecho.push_back({a.x + (b.x - a.x) * t / n + m + 0.5, a.y + (b.y - a.y) * t / n + m + 0.5});
            abrir_trilha(cantos, trecho, 2);
        }
        for (int j = 0; j < cantos.altura(); ++j)
            for (int i = 0; i < cantos.largura(); ++i)
                if (cantos.em(i, j)) pavimentar(x(i - m), y(j - m), rua);
    }

    void erguer_muralha() {
        const int m = v_.muralha;
        auto peca = [&](std::string_view nome) {
            return Cenario::um_de("MUR_" + std::string(nome) + "_" + maiusculas(cultura_), v_.x, v_.y);
        };
        const auto *reto = peca("RETO"), *lado = peca("LADO"), *torre = peca("TORRE"),
                   *portao = peca("PORTAO");
        // A culture that lacks one of the four pieces gets no wall at all, rather than one with
        // holes.
        if (!reto || !lado || !torre || !portao) return;
        auto aberto = [&](int tx, int ty) { return c_.tem_via(tx, ty); };
        for (int lado_norte : {1, 0}) {
            const int ty = lado_norte ? y(-m) : y(m);
            // Pieces follow each other in steps of two, and one is left out when a street touches
            // either of its two columns. With m = 20 they stand at -19, -17 and so on up to 19.
            for (int i = -m + 1; i <= m; i += 2) {
                if (aberto(x(i - 1), ty) || aberto(x(i), ty)) continue;
                c_.por(*reto, x(i), ty);
            }
        }
        for (int lado_oeste : {1, 0}) {
            const int tx = lado_oeste ? x(-m) : x(m);
            // The same along the sides, one step shorter at the ends because the corner towers
            // stand there.
            for (int j = -m + 2; j <= m - 1; j += 2) {
                if (aberto(tx, y(j)) || aberto(tx, y(j - 1))) continue;
                c_.por(*lado, tx, y(j));
            }
        }
        for (int j : {-m, m})
            for (int i : {-m, m}) c_.por(*torre, x(i), y(j));
        // One stands guard on each side of a street that leaves; others break the long sides, where there is room.
        const int altura = torre->pe_y / PONTOS_TILE;
        for (int i : {-m, m}) {
            // Feet of the towers on this side, beginning with the corners. guardar adds to it, so
            // the later pass keeps its distance from the towers beside streets as well.
            std::vector<int> pes = {-m, m};
            auto guardar = [&](int pe) {
                // No tower where one of the four tiles round its foot carries a street.
                for (int a = -1; a <= 0; ++a)
                    for (int b = -1; b <= 0; ++b)
                        if (aberto(x(i + a), y(pe + b))) return;
                c_.por(*torre, x(i), y(pe));
                pes.push_back(pe);
            };
            for (int j = -m + 8; j < m - 4; ++j) {
                const bool antes = aberto(x(i), y(j)), depois = aberto(x(i), y(j + 1));
                // The street begins at j + 1, so a tower with its foot at j stands just above it.
                if (!antes && depois) guardar(j);
                // The street ends at j. The foot goes down by the tower's height, so that its top
                // does not cover the street: for a height of 4 and a street ending at 5, the foot
                // stands at 9.
                if (antes && !depois) guardar(j + altura);  // its top hides where the wall begins
            }
            // With m = 30 the tries are at -16, -2 and 12. One is dropped when a tower stands less
            // than 7 tiles away.
            for (int j = -m + 14; j < m - 4; j += 14)
                if (std::ranges::none_of(pes, [j](int pe) { return std::abs(pe - j) < 7; })) guardar(j);
        }
        // The gate needs a street through the middle of the south side. Its blocking marks are
        // lifted after it is placed, or the arch would close the street. A span of 5 opens the
        // columns -2 to 2, a span of 4 those from -2 to 1.
        if (aberto(x(0), y(m))) {
            c_.por(*portao, x(0), y(m));
            c_.deixar_a_vista(x(0), y(m), portao->vao / 2);
            // The arch stands over the street.
            for (int i = -portao->vao / 2; i < portao->vao - portao->vao / 2; ++i)
                for (int j = 0; j < portao->pegada_a; ++j)
                    c_.uso.em(x(i), y(m - j)) &= static_cast<uint8_t>(~(SOLIDO | CONSTRUCAO));
        }
    }

    static std::string maiusculas(std::string_view s) {
        std::string r(s);
        // toupper is undefined for negative values, which a plain char can hold for bytes beyond
        // ASCII; hence the cast.
        for (char& k : r) k = static_cast<char>(std::toupper(static_cast<unsigned char>(k)));
        return r;
    }

    void por_totem() {
        const auto [dx, dy] = onde("totem", -12, 0);
        const int tx = x(dx), ty = y(dy);
        totem_ = {tx, ty};
        if (const auto* anel = Cenario::um_de("VIL_CIRCULO_" + maiusculas(cultura_), tx, ty))
            c_.por(*anel, tx, ty, 0, -18);
        // Reserved whether or not the culture has a circle of stones to draw.
        c_.marcar(tx - RAIO_TOTEM, ty - RAIO_TOTEM, tx + RAIO_TOTEM, ty + RAIO_TOTEM, LIVRE);
        Figura f;
        f.id = "npc_" + v_.id + "_totem", f.cid = figura_de_oficio("guarda"), f.nome = "Totem de Viagem",
        f.loja = "teleporte", f.regiao = v_.id;
        f.x = pe_x(tx), f.y = ty * PONTOS_TILE + 16;
        f.rotulo = f.nome, f.so_rotulo = true;
        f.totem = c_.regiao(v_.x, v_.y).bioma;
        gente_.push_back(f);
    }

    // Somebody stands here: his tile, the one before him and both sides stay open.
    void reservar(int tx, int ty) { c_.marcar(tx - 1, ty, tx + 1, ty + 1, LIVRE); }

    void por_pessoas() {
        int missoes = 0;
        for (const Pessoa& p : c_.plano.pessoas) {
            if (p.vila != v_.id || p.no_porto) continue;
            // Quest givers take the posts missao1, missao2 and so on in the order of the plan's
            // list, so reordering that list moves them about. The others are looked up by their
            // shop.
            const auto [dx, dy] = onde(p.missoes ? "missao" + std::to_string(++missoes) : p.loja, p.dx, p.dy);
            Figura f;
            f.id = p.missoes ? "npc_" + v_.id + "_q_" + p.id
                             : "npc_" + v_.id + "_" + (p.loja.empty() ? p.id : p.loja);
            // This replaces whichever id was chosen above.
            if (p.loja == "juri") f.id = "npc_" + v_.id + "_prisao";
            f.cid = figura_de_pessoa(p.id), f.nome = p.nome, f.rotulo = oficio_com_maiuscula(p.oficio),
            f.loja = p.loja;
            f.missao = p.missoes ? p.id : "", f.regiao = v_.id;
            f.x = pe_x(x(dx)), f.y = pe_y(y(dy));
            reservar(x(dx), y(dy));
            gente_.push_back(f);
        }
        // Services that no named person of the plan holds get a nameless keeper. The search covers
        // gente_ as it grows, so a shop is not filled twice here.
        for (const Servico& s : servicos_da_vila()) {
            if (!vila_tem(v_, s)) continue;
            const bool ha =
                std::any_of(gente_.begin(), gente_.end(), [&](const Figura& f) { return f.loja == s.loja; });
            if (ha) continue;
            Figura f;
            f.id = "npc_" + v_.id + "_" + std::string(s.loja);
            f.cid = figura_de_oficio(s.loja == "pacotes" ? "maquina" : s.loja, numero_), f.loja = s.loja,
            f.regiao = v_.id;
            const auto [dx, dy] = onde(s.loja, s.dx, s.dy);
            f.x = pe_x(x(dx)), f.y = pe_y(y(dy));
            reservar(x(dx), y(dy));
            gente_.push_back(f);
        }
    }

    // What somebody works with stands beside him, where there is room.
    void por_apetrechos() {
        for (const Servico& s : servicos_da_vila()) {
            const auto quem = std::ranges::find(gente_, s.loja, &Figura::loja);
            if (s.apetrecho.empty() || quem == gente_.end()) continue;
            const int dx = quem->x / PONTOS_TILE - v_.x, dy = quem->y / PONTOS_TILE - v_.y;
            // The or works as control: the left side is tried only when the right has no room. If
            // both fail, the tool is left out.
            por_na_rua(std::string(s.apetrecho), dx + 2, dy) ||
                por_na_rua(std::string(s.apetrecho), dx - 2, dy);
        }
    }

    static std::string oficio_com_maiuscula(const std::string& o) {
        std::string r = o;
        if (!r.empty()) r[0] = static_cast<char>(std::toupper(static_cast<unsigned char>(r[0])));
        return r;
    }

    // ---------------------------------------------------------------- houses

    struct Tela {  // tiles that a building hides behind its front
        int x0, y0, x1, y1;
    };
    static Tela tela(const arte::Objeto& o, int tx, int ty) {
        const auto p = Cenario::pegada(o, tx, ty);
        // From the top of the drawing down to the row above the footprint. A foot at row 20, a
        // height of 6 tiles and a footprint that begins at 18 hide the rows 14 to 17. A building
        // no taller than its footprint yields an empty range, and loops over it do nothing.
        return {p.x0, ty - o.pe_y / PONTOS_TILE, p.x1, p.y0 - 1};
    }

    // How badly a house would stand here; nothing when it cannot.
    std::optional<double> incomodo(const arte::Objeto& o, int tx, int ty) const {
        const auto p = Cenario::pegada(o, tx, ty);
        const int m = limite();
        // The limits are uneven on purpose of space: two rows stay free in the north and the foot
        // keeps off the south edge. With the town at row 100 and m = 20, the footprint may begin
        // at 82 and the foot may reach 97.
        if (p.x0 <= x(-m) || p.x1 >= x(m) || p.y0 < y(-m) + 2 || ty >= y(m) - 2) return std::nullopt;
        if (!c_.cabe(o, tx, ty)) return std::nullopt;
        for (int j = 1; j <= 2; ++j)  // the doorstep
            for (int i = -1; i <= 0; ++i)
                if (c_.tem(tx + i, ty + j, SOLIDO | COBERTO) || c_.terreno.molhado(tx + i, ty + j))
                    return std::nullopt;
        double mal = 0;
        for (int j = p.y0; j <= p.y1 + 1; ++j) {
            // One open tile on each side, down to the row below the house, keeps neighbours from
            // closing the gap between them.
            if (c_.tem(p.x0 - 1, j, SOLIDO) || c_.tem(p.x1 + 1, j, SOLIDO)) return std::nullopt;
        }
        const Tela t = tela(o, tx, ty);
        for (const Figura& f : gente_) {
            // Nobody may stand behind the roof, in the house or right beside it.
            const int fx = f.x / PONTOS_TILE, fy = f.y / PONTOS_TILE;
            if (fx >= t.x0 - 1 && fx <= t.x1 + 1 && fy >= t.y0 && fy <= p.y1) return std::nullopt;
        }
        // The same care for earlier houses: the tile before one of them must not vanish behind the
        // new roof.
        for (const Casa& k : casas_)
            if (k.tx >= t.x0 - 1 && k.tx <= t.x1 + 1 && k.ty + 1 >= t.y0 && k.ty + 1 <= p.y1)
                return std::nullopt;
        for (int j = t.y0; j <= t.y1; ++j)
            for (int i = t.x0; i <= t.x1; ++i) {
                // From here on it costs instead of forbidding. A roof over four reserved street
                // tiles and three tiles of another building makes 4 * 2.5 + 3 * 0.6 = 11.8.
                if (c_.tem(i, j, LIVRE)) mal += c_.tem_via(i, j) ? 2.5 : 1.2;
                if (c_.tem(i, j, CONSTRUCAO)) mal += 0.6;
            }
        return mal;
    }

    bool erguer(std::string_view tipo, int variante, int x0, int y0, int x1, int y1, auto preco, bool entra,
                double teto = 1e9) {
        const arte::Objeto* o = arte::construcao(tipo, cultura_, variante, v_.estilo);
        if (!o) return false;
        double menor = teto;
        Casa melhor{o, 0, 0, entra, tipo};
        for (int ty = y0; ty <= y1; ++ty)
            for (int tx = x0; tx <= x1; ++tx) {
                const double p = preco(tx, ty);
                // incomodo never returns less than zero, so a place whose own price is already too
                // high can be dropped before the costly check. Equal prices keep the place found
                // first.
                if (p >= menor) continue;
                const auto mal = incomodo(*o, tx, ty);
                if (!mal || p + *mal >= menor) continue;
                menor = p + *mal, melhor.tx = tx, melhor.ty = ty;
            }
        // Column 0 stands for no place found, either because nothing was allowed or because all
        // prices reached the ceiling.
        if (!melhor.tx) return false;
        // Shifts the drawing by 0, 4, 8, 12 or 16 pixels according to the place; a draw of 13
        // gives 13 % 5 = 3 and thus -12.
        c_.por(*o, melhor.tx, melhor.ty, 0, -static_cast<int>(sorte(melhor.tx, melhor.ty) % 5) * 4);
        const Tela t = tela(*o, melhor.tx, melhor.ty);
        c_.marcar(t.x0, t.y0, t.x1, t.y1, COBERTO);
        const int porta = melhor.soleira();
        // The doorstep is reserved at once, so that the next building or ornament cannot block it.
        c_.marcar(porta - 1, melhor.ty + 1, porta, melhor.ty + 2, LIVRE);
        c_.deixar_a_vista(porta, melhor.ty, 1);
        casas_.push_back(melhor);
        return true;
    }

    // Each trade works before its own house.
    void erguer_predios() {
        // The order of the list is the order of choice: an earlier trade takes its site before a
        // later one looks.
        for (const Servico& s : servicos_da_vila()) {
            if (!vila_tem(v_, s) || s.predio.empty()) continue;
            const auto [dx, dy] = onde(s.loja, s.dx, s.dy);
            const int nx = x(dx), ny = y(dy);
            const bool entra = s.predio == "guilda" || s.predio == "forum" || s.predio == "taverna";
            erguer(
                s.predio, numero_, nx - 8, ny - (entra ? 6 : 3), nx + 8, ny + 9,
                [&](int tx, int ty) {
                    const double lado = std::abs(tx - nx);
                    // No two towns have the same house on the same side of its keeper.
                    const bool outro_lado = (tx > nx) == (sorte(s.dx, s.dy) % 2 == 0);
                    // Who stands right before a door would hide it.
                    const bool na_porta = entra && std::hypot(lado, ty + 1 - ny) < 4;
                    // Best is a foot two or three columns beside the keeper and one row above him:
                    // at nx + 3, ny - 1 the price is 0.75, or 5.75 on the less favoured side. The
                    // 30 for standing before a door outweighs the rest nearby but stays under the
                    // ceiling of 60, so such a site remains a last resort.
                    return std::abs(lado - 2.5) * 1.5 + std::abs(ty - (ny - 1)) * 2 + (ty > ny ? 4 : 0) +
                           (outro_lado ? 5 : 0) + (na_porta ? 30 : 0);
                },
                entra, 60);
        }
        // The greatest house looks down on the square.
        const std::string_view salao = v_.porte == Porte::Posto ? "taverna" : "guilda";
        const auto [sx, sy] = onde("salao", 1, -9);
        // It must stand near its place: from 60 on it is not built. Only the tavern of a small
        // post can be entered here.
        erguer(
            salao, numero_ + 1, x(sx - 9), y(sy - 7), x(sx + 7), y(sy + 3),
            [&, sx = sx, sy = sy](int tx, int ty) {
                return std::abs(tx - x(sx)) * 1.5 + std::abs(ty - y(sy)) * 2.0;
            },
            salao == "taverna", 60);
    }

    void erguer_casas() {
        // Indexed by the value of Porte, like the tables in abrir_largos and por_moradores; a new
        // size needs an entry in each.
        constexpr std::array<int, 5> quantas = {4, 9, 10, 20, 60};
        const int m = limite();
        const bool roca = v_.porte == Porte::Vila || v_.porte == Porte::Inicial || v_.porte == Porte::Posto;
        // A post has its tavern already as its greatest house. Here no ceiling is given, so the
        // tavern stands wherever a site is allowed at all.
        if (v_.porte != Porte::Posto)
            erguer(
                "taverna", numero_, x(-m), y(-m), x(m), y(m),
                [&](int tx, int ty) { return preco_de_casa(tx, ty, 3) - 3; }, true);
        if (v_.porte == Porte::Capital || v_.porte == Porte::Cidade)
            erguer(
                "templo", numero_, x(-m), y(-m), x(m), y(m),
                [&](int tx, int ty) { return preco_de_casa(tx, ty, 4) - 3; }, false);
        for (int n = 0; n < quantas[static_cast<size_t>(v_.porte)]; ++n) {
            // The first rule that fits wins: in the country n = 0 is a house, 1 a farm, 4 a store
            // and 12 a tower. A house that finds no site is skipped and the count goes on, so a
            // crowded town ends up with fewer.
            const std::string_view tipo = n % 13 == 12           ? "torre"
                                          : n % 5 == 4           ? "armazem"
                                          : (roca && n % 3 == 1) ? "fazenda"
                                                                 : "casa";
            erguer(
                tipo, n, x(-m), y(-m), x(m), y(m),
                [&](int tx, int ty) { return preco_de_casa(tx, ty, 10 + n); },
                tipo == "casa" || tipo == "fazenda", 60);
        }
    }

    // Houses gather along the streets with their doors to them, never quite in line.
    double preco_de_casa(int tx, int ty, int uso) const {
        // Rows down to the first street below the foot; 12 also stands for none.
        int perto = 12;
        for (int d = 1; d <= 12 && perto == 12; ++d)
            if (c_.tem_via(tx, ty + d)) perto = d;
        const double centro = std::hypot(tx - v_.x, ty - v_.y - 2) / 6.0;
        // Rows with room for a roof between them: anything else leaves gaps that fit nothing.
        const int dy = ty - v_.y;
        // Rows lie at 4, -3, -10 going north and at 13, 20, 27 going south. The double remainder
        // keeps negative values in 0 to 6. For dy = -5 it gives 2, and the nearer row counts:
        // min(2, 5) * 1.5 = 3.
        const int fora_da_linha = dy <= RUA_DA_VILA ? ((4 - dy) % FILEIRA + FILEIRA) % FILEIRA
                                                    : ((dy - 13) % FILEIRA + FILEIRA) % FILEIRA;
        // A street two or three rows below costs 0.4, none at all 7.6. The chance adds up to 3.96
        // and is shared by pairs of columns, which makes the rows uneven without tearing them
        // apart.
        return std::abs(perto - 2.5) * 0.8 + centro + std::min(fora_da_linha, FILEIRA - fora_da_linha) * 1.5 +
               sorte_do_lugar(tx / 2, ty, static_cast<uint32_t>(uso)) % 100 / 25.0;
    }

    // A worn path from a door to the nearest street.
    void abrir_vereda(int de_x, int de_y) {
        struct Passo {
            int preco, x, y, de;
        };
        const int m = v_.metade + 20, lado = 2 * m + 1;
        std::vector<bool> visto(static_cast<size_t>(lado) * lado);
        std::vector<Passo> passos = {{0, de_x, de_y, -1}};
        using Vez = std::pair<int, int>;  // price, step
        // A search by rising price: the cheapest open step comes out first, and among equals the
        // one found earlier.
        std::priority_queue<Vez, std::vector<Vez>, std::greater<>> fila;
        fila.push({0, 0});
        int fim = -1;
        while (!fila.empty() && fim < 0) {
            const int n = fila.top().second;
            // This has to be a copy. The push_back below may move the vector, and a reference
            // would then point nowhere.
            const Passo p = passos[static_cast<size_t>(n)];
            fila.pop();
            const int i = p.x - x(-m), j = p.y - y(-m);
            // A corner can wait in the queue several times; the first one out settles it, and the
            // rest are dropped here together with steps outside the grid.
            if (i < 0 || j < 0 || i >= lado || j >= lado || visto[static_cast<size_t>(j) * lado + i])
                continue;
            visto[static_cast<size_t>(j) * lado + i] = true;
            // The start does not count as arrival, even when it is paved.
            if (p.de >= 0 && c_.via.perto(p.x, p.y) != Via::Nenhuma) {
                fim = n;
                break;
            }
            for (auto [dx, dy] : {std::pair{0, 1}, {1, 0}, {-1, 0}, {0, -1}}) {
                const int a = p.x + dx, b = p.y + dy;
                // A corner belongs to four tiles; the path needs all of them open.
                auto em_volta = [&](uint8_t marca) {
                    return c_.tem(a, b, marca) || c_.tem(a - 1, b, marca) || c_.tem(a, b - 1, marca) ||
                           c_.tem(a - 1, b - 1, marca);
                };
                // Buildings are closed to the path, except for the first step straight down: a
                // door may touch its own house and must still get out.
                if (em_volta(CONSTRUCAO) && (p.de >= 0 || dy <= 0)) continue;
                if (c_.terreno.agua.perto(a, b) != Agua::Seco) continue;
                const bool volta = p.de >= 0 && (p.x - passos[static_cast<size_t>(p.de)].x != dx ||
                                                 p.y - passos[static_cast<size_t>(p.de)].y != dy);
                // A step costs 10, a turn 6 more, a tile behind a roof 25 and contact with
                // something solid 60. Four steps with one turn cost 46, so paths run straight and
                // make detours rather than squeeze past things.
                passos.push_back({p.preco + 10 + (volta ? 6 : 0) + (c_.tem(a, b, COBERTO) ? 25 : 0) +
                                      (em_volta(SOLIDO) ? 60 : 0),
                                  a, b, n});
                fila.push({passos.back().preco, static_cast<int>(passos.size()) - 1});
            }
        }
        // Follows the links back to the start, whose link is -1. If no street was reached, fim is
        // -1 and nothing is laid.
        for (int n = fim; n >= 0; n = passos[static_cast<size_t>(n)].de) {
            const Passo& p = passos[static_cast<size_t>(n)];
            pavimentar(p.x, p.y, vereda());
            c_.marcar(p.x - 1, p.y - 1, p.x, p.y, LIVRE);
        }
    }
    // Paths match the ground near the south edge of the town, not that of the main street.
    Via vereda() const { return via_do_chao(arte::chaos()[c_.chao.perto(v_.x, v_.y + v_.metade - 2)].nome); }

    // ---------------------------------------------------------------- places of its own

    std::string_view codigo() const { return std::string_view(v_.id).substr(4); }

    // What makes this town itself gets the best ground that the trades have left.
    void abrir_bairros() {
        for (const Cena& k : bairros_)
            if (k.serve("bairro", cultura_) && k.serve(codigo(), cultura_)) abrir(k, 0.35);
    }

    void abrir_largos() {
        constexpr std::array<size_t, 5> quantos = {1, 3, 4, 7, 16};
        std::vector<const Cena*> servem;
        for (const Cena& k : bairros_)
            if (k.serve("largo", cultura_)) servem.push_back(&k);
        const size_t antes = c_.coisas.size();
        // Steps of three through the list: with five scenes and town 2 the order is 2, 0, 3, 1, 4.
        // When the number of scenes is a multiple of three, the same third keeps returning. A
        // scene without room is passed over.
        for (size_t n = 0; n < quantos[static_cast<size_t>(v_.porte)] && !servem.empty(); ++n)
            abrir_ate(*servem[(n * 3 + static_cast<size_t>(numero_)) % servem.size()], 0.12,
                      v_.tem_muralha() ? limite() - 1 : v_.metade + 3);
        // No path runs behind an oven, and nobody stands there and closes the gap beside it.
        for (size_t n = antes; n < c_.coisas.size(); ++n) {
            const Coisa& k = c_.coisas[n];
            const Tela t = tela(*k.objeto, k.x / PONTOS_TILE, k.y / PONTOS_TILE);
            // Covered tiles are avoided by passers-by and made dearer for paths, which is why this
            // comes before the paths of the houses.
            if (k.objeto->colide) c_.marcar(t.x0, t.y0, t.x1, t.y1, COBERTO);
        }
    }

    // Lays a scene where it is free, close to a street that passes below it: inside the wall, else before a
    // gate.
    void abrir(const Cena& k, double peso_do_centro) {
        // In a walled town the search stays inside at first and goes out to 14 tiles beyond the
        // wall only if that fails.
        const int perto = v_.tem_muralha() ? limite() - 1 : v_.metade + 9;
        if (!abrir_ate(k, peso_do_centro, perto) && v_.tem_muralha())
            abrir_ate(k, peso_do_centro, v_.muralha + 14);
    }

    bool abrir_ate(const Cena& k, double peso_do_centro, int m) {
        const int mx = k.meia_largura, my = k.meia_altura;
        double menor = 1e9;
        int fx = 0, fy = 0;
        for (int j = -m + my + 1; j <= m - my - 2; ++j)
            for (int i = -m + mx; i <= m - mx; ++i) {
                int rua = 9;
                for (int d = 1; d < 9 && rua == 9; ++d)
                    if (c_.tem_via(x(i), y(j + my + d))) rua = d;
                // A street two rows below the scene is best. With weight 0.35 a scene at 3, 8 pays
                // hypot(3, 4) * 0.35 = 1.75 for its distance, and chance adds less than 2.5.
                const double preco = std::abs(rua - 2) * 1.1 + std::hypot(i, j - 4) * peso_do_centro +
                                     sorte_do_lugar(x(i) / 3, y(j) / 3, 503) % 100 / 40.0;
                // The price is compared first because desocupado walks over the whole area.
                if (preco < menor && desocupado(x(i - mx), y(j - my), x(i + mx), y(j + my)))
                    menor = preco, fx = x(i), fy = y(j);
            }
        if (!fx) return false;
        // The way in goes round it, not through.
        c_.marcar(fx - mx, fy - my, fx + mx, fy + my, CONSTRUCAO);
        // The area is marked as building at this point, and the path starts one row below it, so
        // it cannot cut through.
        abrir_vereda(fx, fy + my + 1);
        // Lifts that mark before the scene is set up. desocupado has made sure that no other
        // building mark lay here, so none is lost.
        for (int j = fy - my; j <= fy + my; ++j)
            for (int i = fx - mx; i <= fx + mx; ++i) c_.uso.em(i, j) &= static_cast<uint8_t>(~CONSTRUCAO);
        montar_cena(c_, k, cultura_, fx, fy, false);
        // The path ends at the paving or at what stands there, not before it.
        for (int j = fy + my; j > fy && c_.via.perto(fx, j) == Via::Nenhuma; --j) {
            // Looking two rows up stops the path short of water inside the scene.
            if (c_.tem(fx - 1, j, SOLIDO) || c_.tem(fx, j, SOLIDO) || c_.terreno.molhado(fx, j - 2)) break;
            pavimentar(fx, j, vereda());
        }
        // Reserved last, or the scene would find its own ground taken. From now on desocupado
        // refuses this area, so scenes laid this way do not overlap.
        c_.marcar(fx - mx, fy - my, fx + mx, fy + my, LIVRE | CUIDADO | SEM_PORTAL);
        return true;
    }

    bool desocupado(int x0, int y0, int x1, int y1) const {
        for (int j = y0; j <= y1; ++j)
            for (int i = x0; i <= x1; ++i)
                if (c_.tem(i, j, LIVRE | SOLIDO | CONSTRUCAO | COBERTO) || c_.tem_via(i, j) ||
                    c_.terreno.molhado(i, j))
                    return false;
        return true;
    }

    // Sets up a thing where it disturbs nobody; false when it finds no room.
    bool por_na_rua(std::string familia, int dx, int dy, bool boia = false) {
        // A star at the end stands for the culture: VIL_LAMPIAO_* becomes VIL_LAMPIAO_ZAVIVU for
        // zavivu.
        if (familia.ends_with("*")) familia = familia.substr(0, familia.size() - 1) + maiusculas(cultura_);
        const int tx = x(dx), ty = y(dy);
        const arte::Objeto* o = Cenario::um_de(familia, tx, ty);
        // Handled before the test for o, since it picks by the size of the town: third of its
        // family for a capital, second for a city, first otherwise. It reports success even when
        // the family has no such size.
        if (familia.starts_with("VIL_MOSAICO")) {  // a rose of stones, where people arrange to meet
            const auto rosas = arte::familia(familia);
            const size_t tamanho = v_.porte == Porte::Capital ? 2 : v_.porte == Porte::Cidade ? 1 : 0;
            if (tamanho < rosas.size()) c_.por(*rosas[tamanho], tx, ty);
            return true;
        }
        if (!o || c_.tapa(*o, tx, ty)) return false;
        const auto p = Cenario::pegada(*o, tx, ty);
        // Floating things need water under their whole footprint, the others need dry ground under
        // all of it.
        for (int j = p.y0; j <= p.y1; ++j)
            for (int i = p.x0; i <= p.x1; ++i)
                if (c_.tem(i, j, SOLIDO | CONSTRUCAO) || c_.terreno.molhado(i, j) != boia) return false;
        // A pier opens a walkway four rows long and skips the checks for the totem and for people.
        if (familia.starts_with("VIL_PIER")) {
            c_.marcar(tx - 1, ty - 3, tx, ty, LIVRE | PASSARELA);
        } else {
            // Things one cannot walk through stay out of the totem's square; flat ones may lie in
            // it.
            if (o->colide && std::abs(totem_.first - tx) <= RAIO_TOTEM &&
                std::abs(totem_.second - ty) <= RAIO_TOTEM)
                return false;
            for (const Figura& f : gente_) {
                const int fx = f.x / PONTOS_TILE, fy = f.y / PONTOS_TILE;
                if (fx >= p.x0 - 1 && fx <= p.x1 + 1 && fy >= p.y0 - 1 && fy <= p.y1 + 1) return false;
            }
        }
        c_.por(*o, tx, ty);
        // No house may hide it.
        c_.marcar(p.x0, p.y0 - 1, p.x1, p.y1 + 1, LIVRE);
        return true;
    }

    void enfeitar_praca() {
        // What only this town has takes the middle; what usually stands there makes room.
        const auto [cx, cy] = onde("centro", 1, -4);
        // The offsets -1 and +4 cancel the default middle of 1, -4, so a piece given at 2, -5
        // lands there. A post for the middle shifts the whole scene. It goes first, and the usual
        // pieces then fail where it stands.
        for (const Cena& k : bairros_)
            if (k.serve("centro", cultura_) && k.serve(codigo(), cultura_))
                for (const Cena::Peca& q : k.pecas) por_na_rua(q.familia, cx + q.dx - 1, cy + q.dy + 4);
        for (const Cena::Peca& q : praca_.pecas) por_na_rua(q.familia, q.dx, q.dy, q.boia);
    }

    void iluminar_ruas() {
        // Walled towns have broader roads, so the lamps stand one row further up.
        const int beira = v_.tem_muralha() ? 4 : 5;
        for (int d = 16; d < v_.metade; d += 8) {
            if (c_.tem_via(x(d), y(RUA_DA_VILA))) por_na_rua("VIL_LAMPIAO_*", d, beira - 1);
            if (c_.tem_via(x(-d - 3), y(RUA_DA_VILA))) por_na_rua("VIL_LAMPIAO_*", -d - 3, beira - 1);
            // Along the south street the lamps alternate: for d = 16 the left one stands on row
            // 16, the right one on row 20.
            if (c_.tem_via(x(0), y(d)))
                por_na_rua("VIL_LAMPIAO_*", -3, d), por_na_rua("VIL_LAMPIAO_*", 2, d + 4);
        }
    }

    void enfeitar_casas() {
        std::vector<const Cena*> quintais;
        for (const Cena& k : cenas_)
            if (k.serve("quintal", cultura_)) quintais.push_back(&k);
        for (const Casa& k : casas_) {
            const auto p = Cenario::pegada(*k.objeto, k.tx, k.ty);
            // One draw serves several choices by different divisors: flowers, whether there is a
            // yard, its side and its scene.
            const uint32_t s = sorte(k.tx, k.ty);
            // A bed of flowers under the windows that have no door beside them.
            const bool porta_a_direita = k.soleira() >= k.tx;
            if (cultura_ == "zavivu" || s % 3 == 0)
                c_.por_se_couber(Cenario::um_de("VIL_CANTEIRO_2", k.tx, k.ty),
                                 porta_a_direita ? p.x0 + 2 : p.x1, k.ty + 1, 0, -26);
            const int lado = s / 4 % 2 ? p.x1 + 3 : p.x0 - 3;
            if (!quintais.empty() && s % 4 != 3) {
                const Cena& q = *quintais[s / 8 % quintais.size()];
                // If the chosen side has no room, the other is tried. With a footprint from 10 to
                // 14, side 17 mirrors to 10 + 14 - 17 = 7.
                if (!montar_cena(c_, q, cultura_, lado, k.ty - 1))
                    montar_cena(c_, q, cultura_, p.x0 + p.x1 - lado, k.ty - 1);
            }
        }
    }

    // Trees fill what streets and houses leave, thicker towards the edge of the town.
    void arborizar() {
        constexpr int PASSO = 6;
        const int m = v_.metade - 1;
        const Regiao& r = c_.regiao(v_.x, v_.y);
        const bool seca = terra_da_regiao(r) == "deserto" || (r.continente == "Rerez" && r.bioma == "praia");
        for (int j = -m; j <= m; j += PASSO)
            for (int i = -m; i <= m; i += PASSO) {
                const uint32_t s = sorte(i, j);
                // Each cell of six tiles gets one try, moved by 0 to 5 tiles both ways so that no
                // grid shows.
                const int tx = x(i + static_cast<int>(s % PASSO)),
                          ty = y(j + static_cast<int>(s / 8 % PASSO));
                const double fora = std::max(std::abs(i), std::abs(j)) / static_cast<double>(m);
                // In an open town the limit rises from 45 in the middle to 95 at the edge, so
                // roughly half the tries pass at first and nearly all at last. In a walled one it
                // starts at 65 and exceeds 99 well before the edge.
                if (s / 64 % 100 > (v_.tem_muralha() ? 65 : 45) + 50 * fora || !ha_verde(tx, ty)) continue;
                // Whoever lives in dry land plants palms.
                const bool palmas = arte::chaos()[c_.chao.perto(tx, ty)].nome == "praia" || seca;
                plantar_bosquete(c_, tx, ty, 1 + static_cast<int>(s / 65536 % 4),
                                 palmas ? "praia" : flora_da_regiao(r).bioma);
            }
    }

    bool ha_verde(int tx, int ty) const {
        // COBERTO is not asked for, so trees may stand behind houses.
        for (int j = -1; j <= 2; ++j)
            for (int i = -1; i <= 1; ++i)
                if (c_.tem(tx + i, ty + j, LIVRE | SOLIDO | CONSTRUCAO) || c_.tem_via(tx + i, ty + j))
                    return false;
        return true;
    }

    // People on their way through the streets.
    void por_moradores() {
        constexpr std::array<int, 5> quantos = {3, 6, 7, 12, 26};
        const int m = limite() - 1;
        int postos = 0;
        // The tries are capped, so a town with few free streets ends with fewer people instead of
        // looping forever.
        for (uint32_t tentativa = 0; tentativa < 400 && postos < quantos[static_cast<size_t>(v_.porte)];
             ++tentativa) {
            const uint32_t s = sorte(static_cast<int>(tentativa), 7);
            // Both offsets come from one draw, divided by 1024 for the second. With m = 20 each
            // lies between -20 and 20.
            const int dx = static_cast<int>(s % static_cast<uint32_t>(2 * m + 1)) - m,
                      dy = static_cast<int>(s / 1024 % static_cast<uint32_t>(2 * m + 1)) - m;
            const int tx = x(dx), ty = y(dy);
            // The same area that abrir_ruas keeps open for the players.
            const bool no_centro = std::abs(dx) <= 3 && dy >= -3 && dy <= 8;
            if (no_centro || !c_.tem_via(tx, ty) || c_.terreno.molhado(tx, ty) ||
                c_.terreno.molhado(tx, ty + 1) || c_.tem(tx, ty, SOLIDO | COBERTO) ||
                std::hypot(tx - totem_.first, ty - totem_.second) < 5)
                continue;
            // Includes the passers-by placed a moment ago, so they spread out too.
            const bool apertado = std::any_of(gente_.begin(), gente_.end(), [&](const Figura& f) {
                return std::hypot(f.x - pe_x(tx), f.y - pe_y(ty)) < 2.5 * PONTOS_TILE;
            });
            const bool na_porta = std::any_of(casas_.begin(), casas_.end(), [&](const Casa& k) {
                return std::abs(k.soleira() - tx) <= 1 && std::abs(k.ty + 1 - ty) <= 1;
            });
            if (apertado || na_porta) continue;
            Figura f;
            // The id comes from the tile; since no two stand within 2.5 tiles of each other, it is
            // not repeated within a town.
            f.id = "morador_" + std::to_string(tx) + "_" + std::to_string(ty),
            f.cid = figura_de_morador(static_cast<int>(s / 7 % 1000));
            f.regiao = v_.id, f.x = pe_x(tx), f.y = pe_y(ty), f.decor = true;
            gente_.push_back(f);
            ++postos;
        }
    }

    // Neighbours live differently.
    std::string casa_de_quem(const Casa& k) const {
        constexpr std::array<const char*, 4> salas = {"casa_", "casa_tear_", "casa_fogao_", "casa_livros_"};
        return salas[sorte(k.tx, k.ty) / 8 % salas.size()];
    }

    void por_porta(const Casa& k) {
        if (!k.entra || k.objeto->portas.empty()) return;
        Figura f;
        f.x = k.tx * PONTOS_TILE + k.objeto->portas[0].dx, f.y = pe_y(k.ty) + k.objeto->portas[0].dy;
        for (const Figura& g : gente_)
            if (std::hypot(g.x - f.x, g.y - f.y) < 3 * PONTOS_TILE)
                return;  // the nearer of two hides the other
        const std::string povo(cultura_);
        // The id comes from the position, so moving a house gives its door a new one.
        f.id = "porta_" + std::to_string(f.x / 32) + "_" + std::to_string(f.y / 32), f.regiao = v_.id;
        if (k.tipo == "taverna")
            f.sala = "estalagem_" + povo, f.rotulo = "Estalagem";
        else if (k.tipo == "guilda")
            f.sala = "guilda_" + povo, f.rotulo = "Prédio da Guilda", f.bau = "bau_guilda";
        else if (k.tipo == "forum")
            f.sala = "forum_" + povo, f.rotulo = "Fórum";
        else
            f.sala = casa_de_quem(k) + povo, f.rotulo = "Casa", f.bau = "bau_casa";
        // Not through gente_: doors must not count as people when passers-by look for room.
        c_.figuras.push_back(f);
    }

    Cenario& c_;
    const std::vector<Cena>& cenas_;
    const std::vector<Cena>& bairros_;
    const Vila& v_;
    std::string_view cultura_;
    // Place in the plan's list; it varies street plans, building variants and keepers, so
    // reordering the towns changes how they look.
    int numero_;
    std::vector<Figura> gente_;
    std::vector<Casa> casas_;
    Cena praca_;
    bool espelho_ = false;
    std::pair<int, int> totem_;
};

}  // namespace

const std::vector<Servico>& servicos_da_vila() {
    // Offsets are from the town point in an unmirrored square, followed by the smallest size that
    // has the service, its building and its tool. The order sets who builds first. The list is
    // built once and lives on, so views into it stay valid.
    static const std::vector<Servico> todos = {
        {"correio", 0, -7, Porte::Posto, ""},
        {"mercado", 9, 2, Porte::Posto, ""},
        {"ferreiro", 14, 4, Porte::Posto, "ferraria"},
        {"cura", -4, -10, Porte::Posto, "cura"},
        {"banco", -9, -9, Porte::Posto, "banco"},
        {"cozinha", 9, 9, Porte::Vila, "", "MOV_CALDEIRAO"},
        {"obras", -9, 8, Porte::Vila, "oficina"},
        {"pacotes", 8, -9, Porte::Inicial, ""},
        {"entrega", 13, -6, Porte::Inicial, "correio"},
        {"leiloeiro", 16, 10, Porte::Cidade, "leilao"},
        {"joalheiro", 18, -1, Porte::Cidade, "joalheria"},
        {"carpintaria", -14, 12, Porte::Cidade, "carpintaria"},
        {"tecelagem", -19, 7, Porte::Cidade, "tecelagem"},
        {"alquimia", 4, -14, Porte::Cidade, "alquimia"},
        {"montaria", 4, 14, Porte::Cidade, "estabulo"},
        {"encantadora", 18, -10, Porte::Capital, "torre"},
        {"pergaminhos", -19, -8, Porte::Capital, "loja"},
        {"troca", -14, -13, Porte::Capital, "loja"},
        {"bencao", -9, -15, Porte::Capital, "templo"},
        {"guildaMestre", -30, -10, Porte::Capital, "guilda"},
        {"juri", 28, -18, Porte::Capital, "forum"},
        {"arena", 28, 12, Porte::Capital, "loja"},
        {"teleporte_capitais", -28, 12, Porte::Capital, "torre"},
    };
    return todos;
}

// Relies on the values of Porte rising from the smallest place to the greatest.
bool vila_tem(const Vila& v, const Servico& s) { return v.porte >= s.desde; }

void construir_vilas(Cenario& c, const std::vector<Cena>& cenas, const std::vector<Cena>& bairros,
                     const std::vector<Cena>& pracas) {
    // Things that stood before the towns keep their oid; the loop below clears it only from here
    // on.
    const size_t antes = c.coisas.size();
    for (const Vila& v : c.plano.vilas) Prefeitura(c, cenas, bairros, pracas, v).construir();
    // Nobody fells the trees that a town has planted.
    for (size_t i = antes; i < c.coisas.size(); ++i) c.coisas[i].oid.clear();
}
