// Runes: a grey stone with a sign cut into it, which glows.
#include <algorithm>
#include <array>
#include <stdexcept>
#include <string>

#include "ferramentas/arte_icones/desenho/itens.h"

namespace icones {
namespace {

constexpr int LADO = 11;

struct Entalhe {
    std::string_view nome, linhas;
    bool em(int x, int y) const { return linhas[static_cast<size_t>(1 + y * (LADO + 1) + x)] == '#'; }
};
constexpr std::array ENTALHES = {
    Entalhe{"espada", R"(
.........##
........###
.......###.
......###..
.....###...
##..###....
.#####.....
..###......
.##.##.....
##...#.....
#..........
)"},
    Entalhe{"faisca", R"(
.....#.....
.....#.....
....###....
....###....
.#########.
###########
.#########.
....###....
....###....
.....#.....
.....#.....
)"},
    Entalhe{"coracao", R"(
...........
.###...###.
#####.#####
###########
###########
.#########.
..#######..
...#####...
....###....
.....#.....
...........
)"},
    Entalhe{"escudo", R"(
####...####
###########
###########
####...####
####...####
###########
.#########.
.#########.
..#######..
...#####...
.....#.....
)"},
    Entalhe{"espelho", R"(
...#####...
..##...##..
.##..#..##.
.#..#....#.
.#.#...#.#.
.##...#.##.
..##...##..
...#####...
.....#.....
....###....
....###....
)"},
    Entalhe{"olho", R"(
...........
...#####...
..#######..
.##.....##.
##..###..##
#...###...#
##..###..##
.##.....##.
..#######..
...#####...
...........
)"},
    Entalhe{"estouro", R"(
#....#....#
.#...#...#.
..#.....#..
....###....
...#####...
##.#####.##
...#####...
....###....
..#.....#..
.#...#...#.
#....#....#
)"},
    Entalhe{"vento", R"(
.....###...
........#..
........##.
#########..
...........
##########.
...........
########...
.......##..
.......##..
.....##....
)"},
    Entalhe{"fenda", R"(
.......##..
......##...
#....##....
.##.##.....
..######...
....#####..
......####.
.....##..##
....##.....
...##......
..##.......
)"},
    Entalhe{"salto", R"(
...####....
..######...
.##....##..
##......#..
#.......#..
#......####
......#####
.......###.
........#..
...........
##.........
)"},
    Entalhe{"ampulheta", R"(
###########
.#.......#.
.##.....##.
..##.#.##..
...#####...
....###....
...#.#.#...
..#..#..#..
.#..###..#.
.#.#####.#.
###########
)"},
    Entalhe{"pata", R"(
...##.##...
...##.##...
##.##.##.##
##.......##
##..###..##
...#####...
..#######..
.#########.
.#########.
..###.###..
...........
)"},
    Entalhe{"cruz", R"(
#.........#
.##.....##.
..##...##..
....#.#....
.....#.....
.....#.....
.....#.....
....#.#....
..##...##..
.##.....##.
#.........#
)"},
};

}  // namespace

Tela runa(Tinta r, std::string_view entalhe, int grau) {
    const auto e = std::ranges::find(ENTALHES, entalhe, &Entalhe::nome);
    if (e == ENTALHES.end()) throw std::runtime_error("nobody carves " + std::string(entalhe));
    Tela t;
    const Mascara m =
        t.poligono({{7, 1}, {17, 1}, {22, 7}, {22, 17}, {16, 23}, {6, 22.5}, {1.5, 16}, {2, 6}});
    t.peca(m, STONE, 2, BISEL, 0, 1.5);
    t.pintar(t.poligono({{7, 2}, {16, 2}, {18, 5}, {8, 5}, {5, 8}, {3, 7}}), STONE, 4);
    Mascara g(24, 24);
    for (int y = 0; y < LADO; ++y)
        for (int x = 0; x < LADO; ++x) g[static_cast<size_t>((6 + y) * 24 + 6 + x)] = e->em(x, y);
    t.pintar((g.crescida() - g) & m, r, 0);
    t.pintar(g, r, 4);
    t.pintar(g & t.acima(11), r, 5);
    // A better one has bright nicks in its lower edge.
    for (int i = 0; i < grau; ++i) {
        const double x = 12 + (i - (grau - 1) / 2.) * 3;
        t.pintar(t.caixa(x - 1, 19, x + 1, 21), GOLD, 5);
    }
    return t.contornar();
}

}  // namespace icones
