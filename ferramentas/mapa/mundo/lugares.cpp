/*
 * Sets what people made outside the towns into the scene, following the places and outlines of the
 * plan. The sea comes first, with paving and edges for the bridges and a scene for each islet;
 * then each place of the plan goes to the builder for its type. The builders share one Cenario:
 * they put objects, people and monsters into it and mark tiles, and some of them test those marks
 * before they add more. Matas reads LIVRE and CUIDADO as open ground, so these marks also keep the
 * woods away. Variety comes from sorte_do_lugar, which is given the position and a fixed number.
 */
#include "ferramentas/mapa/mundo/lugares.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "ferramentas/arte_figuras/elenco/elenco.h"
#include "ferramentas/mapa/mundo/cantos.h"
#include "ferramentas/mapa/mundo/chao.h"
#include "ferramentas/mapa/mundo/medidas.h"
#include "ferramentas/mapa/mundo/ruido.h"

namespace {

// Goes byte by byte; the cast to unsigned char is needed because toupper is undefined for negative
// values.
std::string maiusculas(std::string_view s) {
    std::string r(s);
    for (char& k : r) k = static_cast<char>(std::toupper(static_cast<unsigned char>(k)));
    return r;
}

// Marks the tiles whose distance from the centre is at most raio. The square is rounded up so that
// a fractional radius loses nothing; a radius of 2 marks 13 tiles, with (2, 0) in and (2, 1) out.
void disco(Cenario& c, int cx, int cy, double raio, uint8_t marcas) {
    const int r = static_cast<int>(std::ceil(raio));
    for (int j = -r; j <= r; ++j)
        for (int i = -r; i <= r; ++i)
            if (std::hypot(i, j) <= raio) c.marcar(cx + i, cy + j, marcas);
}

// The party raft.
bool flutua(const Lugar& l) { return l.id == "MARCO_AER_18"; }

// Where a landmark finds room near its point: behind it if possible, so that whoever is sent there stands
// before it.
std::pair<int, int> pe_do_marco(const Cenario& c, const Lugar& l, const arte::Objeto& o) {
    // The footprint for the first spot to be tried. Only its reach to the left and right of l.x is
    // used, shifted along with tx in the test for water.
    const auto p = Cenario::pegada(o, l.x, l.y - 2);
    const bool na_agua = flutua(l);
    // On land cabe decides. The raft instead needs water in the four rows from ty - 2 to ty + 1,
    // and one tile beyond its footprint on both sides.
    auto serve = [&](int tx, int ty) {
        if (!na_agua) return c.cabe(o, tx, ty);
        for (int y = ty - 2; y <= ty + 1; ++y)
            for (int x = tx + p.x0 - l.x - 1; x <= tx + p.x1 - l.x + 1; ++x)
                if (!c.terreno.molhado(x, y)) return false;
        return true;
    };
    // Square rings of growing radius round the spot two tiles above the point. The first fit is
    // therefore in the nearest ring, and within a ring the upper rows are tried before the lower
    // ones.
    for (int raio = 0; raio < 30; ++raio)
        for (int dy = -raio; dy <= raio; ++dy)
            for (int dx = -raio; dx <= raio; ++dx) {
                const int tx = l.x + dx, ty = l.y - 2 + dy;
                // Not on the point itself.
                const bool em_cima =
                    ty >= l.y && ty - o.pegada_a <= l.y + 1 && std::abs(dx) <= o.pegada_l / 2 + 1;
                // Only the rim of the square is new in each round; serve, the costliest test,
                // comes last.
                if (std::max(std::abs(dx), std::abs(dy)) == raio && !em_cima && serve(tx, ty))
                    return {tx, ty};
            }
    // No room within 29 tiles: the landmark goes to the first spot all the same.
    return {l.x, l.y - 2};
}

// The point of the plan stays open: a quest sends people right there.
void erguer_marco(Cenario& c, const Lugar& l, const std::vector<Cena>& marcos) {
    const arte::Objeto* o = arte::marco(l.id);
    if (!o) return;
    // Only this copy is moved. The marks round the point and the choice of culture go on using l,
    // where the quest leads.
    Lugar onde = l;
    for (const Lugar& a : c.plano.lugares)  // the stands look on the field, they do not stand on it
        if (a.tipo == "arena" && std::hypot(l.x - a.x - a.w / 2, l.y - a.y - a.h / 2) < RAIO_ARENA)
            onde.y = a.y + a.h / 2 - RAIO_ARENA - 2;
    disco(c, l.x, l.y, 2, LIVRE);
    if (flutua(l))
        for (const Cena& cena : marcos)
            if (cena.nome == l.id) assentar_manchas(c, cena, "", l.x, l.y);
    const auto [tx, ty] = pe_do_marco(c, onde, *o);
    c.por(*o, tx, ty);
    c.marcar(tx - 1, ty + 1, tx + 1, ty + 3, LIVRE);
    for (const Cena& cena : marcos)
        if (cena.nome == l.id) montar_cena(c, cena, cultura_da_regiao(c.regiao(l.x, l.y)), tx, ty, false);
    // Both places get their own disc, since the foot may have ended up far from the point.
    disco(c, l.x, l.y, 8, CUIDADO);
    disco(c, tx, ty, 10, CUIDADO);
}

// Planks over the water that one walks on.
void por_pier(Cenario& c, int tx, int ty, int tiles) {
    // The length is part of the object's name, so a length without an object gives no pier and no
    // marks either.
    const auto* o = Cenario::um_de("VIL_PIER_" + std::to_string(tiles), tx, ty);
    if (!o) return;
    c.por(*o, tx, ty + tiles);
    // The planks are two tiles wide, tx - 1 and tx, and both ends count: a pier of 5 marks 6 rows.
    for (int j = 0; j <= tiles; ++j)
        for (int i = -1; i <= 0; ++i) c.marcar(tx + i, ty + j, LIVRE | PASSARELA);
}

void construir_porto(Cenario& c, const Lugar& l, const std::vector<Cena>& marcos) {
    const std::string regiao = "REG_" + l.id.substr(6);
    // The id of the place without its first six characters, behind REG_, must name a region of the
    // plan and also a town, as both results are followed without a test.
    const Regiao& r = *c.plano.regiao(regiao);
    const std::string povo = maiusculas(cultura_da_regiao(r));
    const int cais = l.x + 8;
    c.marcar(l.x - 6, l.y - 10, l.x + 22, l.y + 6, CUIDADO | SEM_PORTAL);
    por_pier(c, cais, l.y, 5);
    for (int dx : {-9, 9}) por_pier(c, cais + dx, l.y, 3);
    c.marcar(cais - 2, l.y - 6, cais + 1, l.y, LIVRE);
    // The position in the plan's list, got by subtracting addresses. It holds only while l refers
    // to the element in that list and not to a copy.
    const int numero = static_cast<int>(&l - c.plano.lugares.data());
    constexpr std::array<std::pair<std::string_view, int>, 3> oficios = {
        {{"porto", -4}, {"peixeiro", 0}, {"estaleiro", 4}}};
    for (auto [loja, dx] : oficios) {
        Figura f;
        f.id = "npc_" + l.id + "_" + std::string(loja), f.cid = figura_de_oficio(loja, numero), f.loja = loja,
        f.regiao = regiao;
        // Each trade starts with a stock figure. A person of the plan who works in this port at
        // the same trade takes it over with face and name, and one with quests also changes the
        // figure's id.
        for (const Pessoa& p : c.plano.pessoas)
            if (p.no_porto && p.vila == regiao && p.loja == loja) {
                f.cid = figura_de_pessoa(p.id), f.nome = p.nome, f.missao = p.missoes ? p.id : "";
                if (p.missoes) f.id = "npc_" + regiao + "_q_" + p.id;
            }
        const int tx = cais + dx, ty = l.y - 4;
        f.x = pe_x(tx), f.y = pe_y(ty);
        c.marcar(tx - 1, ty, tx + 1, ty + 1, LIVRE);
        c.figuras.push_back(f);
    }
    const auto cultura = cultura_da_regiao(r);
    const int estilo = c.plano.vila(regiao)->estilo;
    c.por_se_couber(arte::construcao("armazem", cultura, numero, estilo), cais - 6, l.y - 6);
    c.por_se_couber(arte::construcao("casa", cultura, numero, estilo), cais + 6, l.y - 6);
    c.por_se_couber(Cenario::um_de("VIL_LAMPIAO_" + povo, cais, l.y), cais - 3, l.y - 1);
    c.por_se_couber(Cenario::um_de("VIL_LAMPIAO_" + povo, cais, l.y), cais + 3, l.y - 1);
    for (const Cena& cena : marcos)
        if (cena.serve("porto", cultura)) montar_cena(c, cena, cultura, cais, l.y, false);
}

// What stands round the land where players build their farms, with a way in from every side.
void cercar_roca(Cenario& c, const Lugar& l) {
    const auto cultura = cultura_da_regiao(c.regiao(l.x + l.w / 2, l.y + l.h / 2));
    // In zavivu country the width decides: a field 42 wide gets MADEIRA, one 40 wide BRANCA.
    const std::string tipo = cultura == "zavivu" ? (l.w % 3 ? "BRANCA" : "MADEIRA") : "PEDRA";
    const auto *deitada = Cenario::um_de("VIL_CERCA_" + tipo + "_4", 0, 0),
               *em_pe = Cenario::um_de("VIL_CERCA_" + tipo + "_V2", 0, 0);
    // Fence at the corners and beside the gates; between them a hedge that nobody has cut for years.
    auto cercado = [](int k, int n) {
        // k counts along a side of n tiles. With n = 60 the fence covers 0 to 7, 18 to 25, 35 to
        // 42 and 52 to 59; the gate is 26 to 34, and 8 to 17 and 43 to 51 are left to the hedge.
        return k < 8 || k > n - 9 || (std::abs(k - n / 2) >= 5 && std::abs(k - n / 2) < 13);
    };
    const auto& flora = flora_da_regiao(c.regiao(l.x + l.w / 2, l.y + l.h / 2));
    auto sebe = [&](int x, int y, int k, int n) {
        const uint32_t s = sorte_do_lugar(x, y, 531);
        // The gaps are drawn for blocks of 9 by 9 tiles, not tile by tile, so that whole stretches
        // of hedge are missing.
        if (cercado(k, n) || std::abs(k - n / 2) < 13 || sorte_do_lugar(x / 9, y / 9, 532) % 5 < 2) return;
        const auto& lista = s % 5 ? flora.arbustos : flora.ervas;
        // Different bits of s choose the plant and shift it by -6 to 6 sideways and 0 to 13
        // upwards. The list must not be empty, as its size is a divisor.
        c.por_se_couber(Cenario::um_de(lista[s / 8 % lista.size()], x, y), x, y,
                        static_cast<int>(s >> 20) % 13 - 6, -static_cast<int>(s >> 26) % 14);
    };
    // Both rows leave one tile between the fence and the land itself.
    for (int k = 0; k < l.w; ++k)
        for (int y : {l.y - 2, l.y + l.h + 1}) {
            if (k % 4 == 2 && cercado(k, l.w)) c.por_se_couber(deitada, l.x + k, y);
            sebe(l.x + k, y, k, l.w);
        }
    for (int k = 0; k < l.h; ++k)
        for (int x : {l.x - 2, l.x + l.w + 1}) {
            if (k % 2 && cercado(k, l.h)) c.por_se_couber(em_pe, x, l.y + k);
            sebe(x, l.y + k, k, l.h);
        }
}

void reservar_roca(Cenario& c, const Lugar& l) {
    cercar_roca(c, l);
    c.marcar(l.x - 1, l.y - 1, l.x + l.w, l.y + l.h, LIVRE | CUIDADO | SEM_PORTAL);
    // The elite of a quest appears above the top edge: open ground there too.
    c.marcar(l.x + l.w / 2 - 4, l.y - 5, l.x + l.w / 2 + 4, l.y - 1, LIVRE | CUIDADO | SEM_PORTAL);
    c.marcar(l.x - 3, l.y - 3, l.x + l.w + 2, l.y + l.h + 2, CUIDADO);
    for (int x : {l.x + l.w / 2 - 6, l.x + l.w / 2 + 6})
        c.por_se_couber(Cenario::um_de("VIL_PLACA", x, l.y), x, l.y + l.h + 2);
}

void marcar_arena(Cenario& c, const Lugar& l, const std::vector<Cena>& marcos) {
    const int cx = l.x + l.w / 2, cy = l.y + l.h / 2;
    for (const Cena& cena : marcos)
        if (cena.nome == l.id) montar_cena(c, cena, "", cx, cy, false);
    disco(c, cx, cy, RAIO_ARENA + 1, LIVRE | CUIDADO | SEM_PORTAL);
    // A ring of trodden earth shows where the field ends.
    for (int j = -RAIO_ARENA - 2; j <= RAIO_ARENA + 2; ++j)
        for (int i = -RAIO_ARENA - 2; i <= RAIO_ARENA + 2; ++i) {
            // With a radius of 22 the ring takes distances between 20.6 and 22.4, so straight to
            // the side these are tiles 21 and 22.
            const double d = std::hypot(i, j);
            if (d > RAIO_ARENA - 1.4 && d < RAIO_ARENA + 0.4) c.via.por(cx + i, cy + j, Via::Terra);
        }
    // Sixteen banners at distance 25, outside the disc of 23 marked above. The turn of 0.2 keeps
    // them off the axes: the first stands at (+25, +5), which leaves the way straight in open.
    for (int k = 0; k < 16; ++k) {
        const double a = k * 3.14159265 / 8 + 0.2;
        const int tx = cx + static_cast<int>(std::lround(std::cos(a) * (RAIO_ARENA + 3))),
                  ty = cy + static_cast<int>(std::lround(std::sin(a) * (RAIO_ARENA + 3)));
        c.por_se_couber(Cenario::um_de(k % 2 ? "VIL_ESTANDARTE_ZAVIVU" : "VIL_ESTANDARTE_REREZ", tx, ty), tx,
                        ty);
    }
}

// Where a great bridge ends and the sea begins.
void cercar_pontes(Cenario& c) {
    for (int y = 0; y < ALTURA_MUNDO; ++y)
        for (int x = 0; x < LARGURA_MUNDO; ++x) {
            // Bit k stands for a corner of the tile: 1 upper left, 2 upper right, 4 lower left, 8
            // lower right. The loop reads one column and one row past the last tile, so both grids
            // need a value for each corner.
            int ponte = 0, mar = 0;
            for (int k = 0; k < 4; ++k) {
                const int a = x + k % 2, b = y + k / 2;
                if (c.terreno.ponte.em(a, b)) ponte |= 1 << k;
                if (c.terreno.agua.em(a, b) != Agua::Seco) mar |= 1 << k;
            }
            // Each corner must be bridge or water, and both must occur; a dry corner means no
            // edge. Bridge above and sea below give 3 and 12, together 15, and the object ending
            // in 3.
            if (!ponte || !mar || (ponte | mar) != 15) continue;
            if (const auto* o = Cenario::um_de("VIL_BEIRA_DE_PONTE_" + std::to_string(ponte), x, y))
                c.por(*o, x, y, 0, -PONTOS_TILE / 2);
        }
}

// The great bridges over the sea are paved from rail to rail, with lamps on both; people live on them.
void calcar_pontes(Cenario& c, const std::vector<Cena>& marcos) {
    // Growing the outside by one shrinks the bridge by one. dentro is the bridge without its rim,
    // beira the same less one more tile, so the lamps below stand in the ring between the two.
    const Mascara dentro = oposta(crescida(oposta(c.terreno.ponte), 1)),
                  beira = oposta(crescida(oposta(dentro), 1));
    for (int y = 1; y < ALTURA_MUNDO; ++y)
        for (int x = 1; x < LARGURA_MUNDO; ++x) {
            if (dentro.em(x, y)) c.via.em(x, y) = Via::Laje;
            if (dentro.em(x, y) && !beira.em(x, y) && y % 7 == 0 && x % 2)
                c.por(*Cenario::um_de("VIL_LAMPIAO_VYRTHEN", x, y), x, y);
        }
    for (const Contorno& k : c.plano.contornos) {
        if (k.tipo != "ponte" || k.largura < 30) continue;
        const int cx = static_cast<int>((k.pontos.front().x + k.pontos.back().x) / 2),
                  cy = static_cast<int>((k.pontos.front().y + k.pontos.back().y) / 2);
        for (const Cena& cena : marcos) {
            if (cena.nome != "PEDAGIO") continue;
            for (const Cena::Peca& p : cena.pecas)
                if (const auto* o = Cenario::um_de(p.familia, cx + p.dx, cy + p.dy);
                    o && !c.tem(cx + p.dx, cy + p.dy, SOLIDO))
                    c.por(*o, cx + p.dx, cy + p.dy);
            // The pieces were placed above, each where nothing solid stood. This scene carries
            // only the people, so that montar_cena does not put the pieces down twice.
            Cena gente;
            gente.gente = cena.gente;
            montar_cena(c, gente, "vyrthen", cx, cy, false);
        }
    }
}

// Nobody lives on the islets, and somebody left something on each.
void mobiliar_ilhotas(Cenario& c, const std::vector<Cena>& marcos) {
    std::vector<const Cena*> cenas;
    for (const Cena& k : marcos)
        if (k.serve("ilhota", "")) cenas.push_back(&k);
    size_t n = 0;
    for (const Contorno& k : c.plano.contornos) {
        if (k.tipo != "ilhota" || cenas.empty()) continue;
        int x = static_cast<int>(k.pontos[0].x), y = static_cast<int>(k.pontos[0].y);
        // The sea has moved its outline: the first spot with room, counted from where it was planned.
        for (int passo = 0; passo < 900 && !c.terreno.seco_em_volta(x, y, 4); ++passo) {
            // A spiral with about 16 steps to a turn, which widens by half a tile each time round
            // and ends some 27 tiles out. If nothing fits by then, the last spot tried is used.
            const double volta = passo * 0.4, longe = passo * 0.03;
            x = static_cast<int>(k.pontos[0].x + std::cos(volta) * longe),
            y = static_cast<int>(k.pontos[0].y + std::sin(volta) * longe);
        }
        const auto seco = [&](int a, int b) {
            return !c.terreno.molhado(a, b) && c.terreno.seco_em_volta(a, b, 1);
        };
        // The scenes are dealt in turn, so none comes back before all have been used.
        montar_cena(c, *cenas[n++ % cenas.size()], "zavivu", x, y, false);
        disco(c, x, y, 5, CUIDADO);
        const bool norte = c.regiao(x, y).id == "REG_MAR_86";
        for (uint32_t q = 0; q < 14; ++q) {
            const uint32_t s = sorte_do_lugar(x, y, 520 + q);
            const int a = x + static_cast<int>(s % 23) - 11, b = y + static_cast<int>(s / 32 % 17) - 8;
            const char* familia =
                norte ? (q % 3 ? "ARV_PINHEIRO_NEVE" : "PED_NEVE_G")
                      : std::array{"ARV_PALMEIRA", "ARV_PALMEIRA", "PED_AREIA_M", "ARB_FRESCO"}[q % 4];
            // Plants and rocks keep more than 5 steps from the middle, which leaves the scene its
            // room, and need dry ground on all sides.
            if (std::abs(a - x) + std::abs(b - y) > 5 && seco(a, b))
                c.por_se_couber(Cenario::um_de(familia, a, b), a, b, static_cast<int>(s >> 20) % 13 - 6, -4);
        }
    }
}

void acampar(Cenario& c, const Lugar& l) {
    disco(c, l.x, l.y, 8, CUIDADO | SEM_PORTAL);
    c.por_se_couber(Cenario::um_de("OBJ_FOGUEIRA", l.x, l.y), l.x, l.y);
    for (auto [dx, dy] : {std::pair{-4, -2}, {0, -4}, {4, -2}})
        c.por_se_couber(Cenario::um_de("OBJ_TENDA", l.x + dx, l.y + dy), l.x + dx, l.y + dy);
    c.por_se_couber(Cenario::um_de("VIL_CAIXOTE", l.x, l.y), l.x + 2, l.y - 2);
    c.por_se_couber(Cenario::um_de("VIL_BARRIL", l.x, l.y), l.x - 2, l.y - 2);
    const Regiao& r = c.regiao(l.x, l.y);
    std::vector<const Monstro*> bando;
    for (const Monstro& m : r.monstros)
        if (m.familia == "ORC" && m.categoria != "elite") bando.push_back(&m);
    // Without such monsters in the region the camp still stands, but empty.
    if (bando.empty()) return;
    int n = 0;
    for (auto [dx, dy] : {std::pair{-3, 1}, {3, 1}, {0, 3}, {-5, 3}, {5, 3}}) {
        const int tx = l.x + dx, ty = l.y + dy;
        // Tents and crates are already in place, so a post they cover is skipped. n moves on only
        // for posts that are used: with two kinds and five free posts the order is 0, 1, 0, 1, 0.
        if (c.tem(tx, ty, SOLIDO) || c.terreno.molhado(tx, ty)) continue;
        c.marcar(tx, ty, LIVRE);
        c.monstros.push_back(
            {r.id, bando[static_cast<size_t>(n++) % bando.size()]->nome, pe_x(tx), pe_y(ty)});
    }
}

}  // namespace

void construir_lugares(Cenario& c, const std::vector<Cena>& marcos) {
    calcar_pontes(c, marcos);
    cercar_pontes(c);
    mobiliar_ilhotas(c, marcos);
    for (const Lugar& l : c.plano.lugares) {
        // Farm land is asked for first, whatever its tipo says. A type not named here gets
        // nothing.
        if (l.fazenda())
            reservar_roca(c, l);
        else if (l.tipo == "arena")
            marcar_arena(c, l, marcos);
        else if (l.tipo == "porto")
            construir_porto(c, l, marcos);
        else if (l.tipo == "marco")
            erguer_marco(c, l, marcos);
        else if (l.tipo == "acampamento")
            acampar(c, l);
    }
}
