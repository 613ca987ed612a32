/*
 * Draws what a hand holds as a layer of its own, and knows how each thing rests in the hand and
 * attacks. `desenhar_objeto` sorts the recipe's colours into the four colour slots of the grid,
 * has `virar` turn the grid to one of the directions, and stamps it so that its fist corner falls
 * on the fist of the figure. The tables for grip and light are keyed by the same names as the
 * grids.
 */
#include "ferramentas/arte_figuras/desenho/objetos.h"

#include <algorithm>
#include <array>
#include <map>

#include "ferramentas/base/paleta.h"

namespace {

struct Virado {
    std::vector<std::string> linhas;
    Lugar punho;
};

// A quarter turn clockwise. It needs at least one row, and rows of equal width.
void girar(Virado& v) {
    const int altura = static_cast<int>(v.linhas.size()), largura = static_cast<int>(v.linhas[0].size());
    std::vector<std::string> novas(largura, std::string(altura, '.'));
    for (int y = 0; y < altura; ++y)
        for (int x = 0; x < largura; ++x) novas[x][altura - 1 - y] = v.linhas[y][x];
    v.linhas = std::move(novas);
    // The fist is a corner between points, not a point, so there is no -1 here: in a grid 10 rows
    // high, corner (1, 8) goes to (2, 1), while point (1, 8) goes to (1, 1).
    v.punho = {altura - v.punho.y, v.punho.x};
}

// Two grids, straight up and diagonal, give all eight directions by quarter turns: every point stays clean.
Virado virar(const GuardaRoupa& roupas, std::string_view nome, int direcao) {
    // Odd directions are the diagonals; 8 is straight up, mirrored.
    const bool torta = direcao % 2 != 0 && direcao < 8;
    const Molde* diagonal = torta ? roupas.procurar("held", nome, "d") : nullptr;
    const Molde& molde = diagonal ? *diagonal : roupas.achar("held", nome, "u");
    // Without a diagonal grid the thing is held straight up rather than turned to a neighbouring
    // direction.
    if (torta && !diagonal) direcao = 0;

    Virado v{molde.linhas, {molde.numeros[0], molde.numeros[1]}};
    size_t largura = 0;
    for (const auto& l : v.linhas) largura = std::max(largura, l.size());
    // Rows in the text may differ in length; turning and mirroring need them equal.
    for (auto& l : v.linhas) l.resize(largura, '.');
    if (direcao >= 8) {
        for (auto& l : v.linhas) std::ranges::reverse(l);
        v.punho.x = static_cast<int>(largura) - v.punho.x;
    }
    // Direction 5 takes the diagonal grid and two quarter turns, 6 the upright one and three; 8
    // takes none, as it is already mirrored.
    for (int quarto = 0; quarto < direcao % 8 / 2; ++quarto) girar(v);
    return v;
}

// A light reaches its brightest shade whatever the length of its ramp.
Tinta tinta_de_luz(const std::string& nome) {
    Tinta t = tinta(nome);
    // Steps written in the name win. Otherwise the length of the ramp less the eight light letters
    // s-z gives them: six colours make -2, ten make +2.
    if (nome.find_first_of("+-") == nome.npos)
        t.passos = static_cast<int8_t>(static_cast<int>(paleta()[t.rampa].cores.size()) - 8);
    return t;
}

}  // namespace

std::string_view nome_do_lado(Lado lado) {
    // Must keep the order of the values in Lado, which index it.
    static constexpr std::array<std::string_view, 4> nomes = {"down", "left", "right", "up"};
    return nomes[static_cast<size_t>(lado)];
}

int Empunhadura::em_repouso(Lado lado) const {
    // Right shares the value of left, because a figure that looks right is drawn looking left and
    // then mirrored.
    return lado == Lado::Baixo ? baixo : lado == Lado::Cima ? cima : esquerda;
}

const Empunhadura& empunhadura(std::string_view objeto) {
    static const std::map<std::string_view, Empunhadura> conhecidas = {
        {"sword", {"swing", 7, 7, 1, 0, 0}},       {"greatsword", {"swing", 7, 7, 1, 0, 0}},
        {"dagger", {"stab", 5, 6, 1, 0, 0}},       {"axe", {"swing", 0, 0, 8, -1, -5}},
        {"hammer", {"swing", 0, 0, 8, -2, -6}},    {"hammers", {"swing", 7, 7, 1, 0, 0}},
        {"staff", {"cast", 0, 0, 0, -2, -4}},      {"orbstaff", {"cast", 0, 0, 0, -2, -4}},
        {"skullstaff", {"cast", 0, 0, 0, -2, -4}}, {"gnarl", {"cast", 0, 0, 0, -2, -4}},
        {"bow", {"shoot", 0, 0, 8, -1, -2}},       {"crossbow", {"aim", 6, 6, 2, 0, 0}},
        {"spear", {"stab", 0, 0, 0, -2, -4}},      {"claws", {"stab", 4, 6, 4, 0, 0}},
        {"flask", {"throw", 0, 0, 0, -2, -3}},     {"ladle", {"swing", 0, 0, 0, -1, -2}},
        {"fork", {"swing", 0, 0, 0, -1, -2}},      {"rod", {"cast", 8, 0, 0, -1, -2}},
        {"oar", {"swing", 0, 0, 0, -2, -4}},       {"flag", {"swing", 0, 0, 8, -2, -4}},
        {"net", {"swing", 0, 0, 0, -2, -4}},       {"pick", {"swing", 0, 0, 0, -1, -2}},
        {"saw", {"swing", 0, 0, 0, -1, -2}},       {"pan", {"swing", 0, 0, 0, -1, -2}},
        {"skewer", {"stab", 0, 0, 0, -1, -2}},     {"shears", {"stab", 0, 0, 0, -1, -2}},
    };
    static constexpr Empunhadura qualquer = {"cast", 0, 0, 0, -1, -2};
    const auto achada = conhecidas.find(objeto);
    // A thing without an entry is held upright and attacks with "cast".
    return achada == conhecidas.end() ? qualquer : achada->second;
}

bool tem_brilho(std::string_view objeto) {
    static constexpr std::array<std::string_view, 12> luzes = {"staff",  "orbstaff", "skullstaff", "gnarl",
                                                               "flask",  "lantern",  "fish",       "flower",
                                                               "basket", "mug",      "jar",        "gem"};
    return std::ranges::find(luzes, objeto) != luzes.end();
}

Camada desenhar_objeto(const GuardaRoupa& roupas, const Peca& objeto, Lugar punho, int direcao,
                       Moldura moldura) {
    const bool corda_clara = objeto.nome == "bow" || objeto.nome == "crossbow" || objeto.nome == "rod";
    // The slots follow the letters of `carimbar`: 0-7, a-h, A-H, s-z.
    std::array<Tinta, 4> cores = {tinta("ink+1"), tinta("wood+1"), tinta("gold"),
                                  tinta(corda_clara ? "sand-3" : "sea-1")};
    // The order in which a recipe names the colours: metal, gold, wood, light; or light first.
    static constexpr std::array<int, 4> de_metal = {0, 2, 1, 3}, de_luz = {3, 2, 1, 0};
    const auto& ordem = tem_brilho(objeto.nome) ? de_luz : de_metal;
    for (size_t i = 0; i < std::min<size_t>(4, objeto.cores.size()); ++i) {
        const std::string& cor = objeto.cores[i];
        // An empty name keeps the usual colour of its slot. A staff with "sea" and "gold" puts sea
        // in slot 3, as light, and gold in slot 2; a sword puts them in slots 0 and 2.
        if (!cor.empty()) cores[ordem[i]] = ordem[i] == 3 ? tinta_de_luz(cor) : tinta(cor);
    }
    const Virado v = virar(roupas, objeto.nome, direcao);
    Camada camada(moldura);
    camada.carimbar(v.linhas, punho.x - v.punho.x, punho.y - v.punho.y, cores);
    return camada;
}
