/*
 * Lists the tile sheets and picks cells in them. A sheet's number is its position in the list that
 * fazer_folhas() builds from grounds, waters and cliffs. The variante functions choose a variant
 * from the tile's coordinates; the celula functions and estrada() then turn case and variant into
 * a cell. Except in estrada(), cells count row by row, COLUNAS to a row.
 */
#include "ferramentas/arte_mundo/arte/folhas.h"

#include <algorithm>

#include "ferramentas/arte_mundo/arte/catalogo.h"
#include "ferramentas/arte_mundo/arte/chao.h"
#include "ferramentas/arte_mundo/arte/lugar.h"

namespace arte {

namespace {

// Column of a border cell, from its case.
constexpr std::array<int, 16> COLUNA_DO_CASO = [] {
    // Cases that CASOS leaves out keep column 0; the full case, 15, is put in column 14 by hand.
    std::array<int, 16> r{};
    for (size_t i = 0; i < CASOS.size(); ++i) r[CASOS[i]] = static_cast<int>(i);
    r[15] = 14;
    return r;
}();

std::vector<Folha> fazer_folhas() {
    std::vector<Folha> r;
    auto nova = [&](std::string nome, int linhas) {
        r.push_back({nome, "assets/mundo/folhas/" + nome + ".png", COLUNAS, COLUNAS * linhas});
    };
    // This order sets the numbers that indice_folha() gives, so a ground added in the middle of
    // chaos() moves every later sheet.
    for (const Chao& c : chaos()) nova(std::string(c.nome), 9);
    for (auto a : AGUAS) nova("agua_" + std::string(a), 4);
    for (auto f : FALESIAS) nova("falesia_" + std::string(f), 4);
    for (auto a : AGUAS_DO_MAR) nova("agua_" + std::string(a), 4);
    return r;
}

// Smooth noise with one knot every five tiles: where the ground has detail at all.
double detalhe(int tx, int ty) {
    constexpr int NO = 5;
    const int i = divisao_baixa(tx, NO), j = divisao_baixa(ty, NO);
    double u = static_cast<double>(tx - i * NO) / NO, v = static_cast<double>(ty - j * NO) / NO;
    // Flattens the slope at the knots so that no crease shows there: for tx = 7, u is 0.4 and
    // becomes 0.352.
    u = u * u * (3 - 2 * u), v = v * v * (3 - 2 * v);
    auto no = [](int a, int b) { return lugar(a, b, 40) / 4294967296.0; };
    return (no(i, j) * (1 - u) + no(i + 1, j) * u) * (1 - v) +
           (no(i, j + 1) * (1 - u) + no(i + 1, j + 1) * u) * v;
}

}  // namespace

const std::vector<Folha>& folhas() {
    static const std::vector<Folha> todas = fazer_folhas();
    return todas;
}

int indice_folha(std::string_view nome) {
    const auto& f = folhas();
    const auto i = std::find_if(f.begin(), f.end(), [&](const Folha& a) { return a.nome == nome; });
    return i == f.end() ? -1 : static_cast<int>(i - f.begin());
}

const std::vector<Chao>& chaos() {
    // Where the fourth field is filled, it names another row of this table whose own fourth field
    // is empty, so the link is one step deep. The numbers are all different.
    static const std::vector<Chao> todos = {
        {"campo", 60, "agua_campo", "relva", "terra"},
        {"floresta", 70, "agua_campo", "", "terra"},
        {"praia", 20, "agua_campo", "", "terra"},
        {"deserto", 30, "agua_campo", "", "areia"},
        {"neve", 80, "agua_neve", "neveazul", "gelo"},
        {"pantano", 50, "agua_pantano", "", "terra"},
        {"mortos", 52, "agua_mortos", "ossario", "cinza"},
        {"rochoso", 40, "agua_campo", "", "terra"},
        {"amaldicoada", 54, "agua_amaldicoada", "treva", "cinza"},
        {"relva", 61, "agua_campo", "", "terra"},
        {"neveazul", 81, "agua_neve", "", "nevada"},
        {"ossario", 53, "agua_mortos", "", "laje"},
        {"treva", 55, "agua_amaldicoada", "", "cinza"},
        // What one region has and its neighbours have not.
        {"canion", 31, "agua_campo", "", "areia"},
        {"sal", 32, "agua_campo", "", "terra"},
        {"vaza", 21, "agua_campo", "", "areia"},
        {"espelho", 38, "agua_campo", "", "terra"},
        {"salmoura", 37, "agua_campo", "", "terra"},
        {"leito", 33, "agua_campo", "", "terra"},
        {"garganta", 34, "agua_campo", "", "areia"},
        {"basalto", 35, "agua_mortos", "", "terra"},
        {"ocre", 36, "agua_campo", "", "areia"},
        {"restinga", 42, "agua_campo", "restinga_sombra", "terra"},
        {"restinga_sombra", 43, "agua_campo", "", "terra"},
        {"capim", 44, "agua_campo", "capim_sombra", "areia"},
        {"capim_sombra", 45, "agua_campo", "", "areia"},
        {"borralho", 46, "agua_mortos", "borralho_sombra", "cinza"},
        {"borralho_sombra", 47, "agua_mortos", "", "cinza"},
        {"breu", 56, "agua_amaldicoada", "breu_sombra", "laje"},
        {"breu_sombra", 57, "agua_amaldicoada", "", "laje"},
        {"colmeal", 62, "agua_campo", "colmeal_sombra", "terra"},
        {"colmeal_sombra", 63, "agua_campo", "", "terra"},
        {"mata", 71, "agua_campo", "mata_sombra", "terra"},
        {"mata_sombra", 72, "agua_campo", "", "terra"},
        {"cume", 73, "agua_neve", "", "gelo"},
        {"tinteiro", 74, "agua_mortos", "tinteiro_sombra", "nevada"},
        {"tinteiro_sombra", 75, "agua_mortos", "", "nevada"},
        {"geada", 76, "agua_neve", "geada_sombra", "nevada"},
        {"geada_sombra", 77, "agua_neve", "", "nevada"},
        {"geleira", 82, "agua_neve", "geleira_sombra", "nevada"},
        {"geleira_sombra", 83, "agua_neve", "", "nevada"},
    };
    return todos;
}

const Chao* chao(std::string_view nome) {
    for (const Chao& c : chaos())
        if (c.nome == nome) return &c;
    return nullptr;
}

int celula_chao(int variante) { return variante; }
// Borders start at row 2 and margins at row 5, so a border variant must stay below 3.
int celula_borda(int caso, int variante) { return (2 + variante) * COLUNAS + COLUNA_DO_CASO[caso]; }
int celula_margem(int caso, int variante) { return (5 + variante) * COLUNAS + COLUNA_DO_CASO[caso]; }

int variante_chao(int tx, int ty) {
    const double d = detalhe(tx, ty);
    // The shift keeps a 32-bit number positive as an int; a negative q would give negative
    // remainders and variants.
    const int q = static_cast<int>(lugar(tx, ty, 1) >> 1);
    // Quiet ground, about thirteen tiles in fourteen plain. q = 28 is one of the others and gives
    // 1 + 2 % 11 = 3.
    if (d < .50) return q % 14 ? 0 : 1 + q / 14 % 11;
    if (d < .68) return q % 3 == 0 ? 1 + q / 3 % 11 : 0;
    if (q % 7 == 0) {
        // Blocks of six by six tiles share one of four groups of three variants, 16 to 27: group 2
        // with q = 14 gives 16 + 6 + 2 = 24.
        const int regiao = static_cast<int>(lugar(divisao_baixa(tx, 6), divisao_baixa(ty, 6), 2) % 4);
        return 16 + regiao * 3 + q / 7 % 3;
    }
    return q % 7 < 4 ? 1 + q / 7 % 15 : 0;
}

int celula_agua(int variante) { return variante; }
int celula_agua_borda(int caso, int variante) { return (1 + variante) * COLUNAS + COLUNA_DO_CASO[caso]; }

// Each variant takes two rows, the foot right below, so the four rows of a cliff sheet hold
// variants 0 and 1.
int celula_falesia(int caso, int variante) { return variante * 2 * COLUNAS + COLUNA_DO_CASO[caso]; }
int celula_falesia_pe(int caso, int variante) { return celula_falesia(caso, variante) + COLUNAS; }

// The face hangs from every corner pair that is high above and low below.
bool caso_com_pe(int caso) { return (caso & 3 & ~(caso >> 2)) != 0; }

CelulaEstrada estrada(int caso, int variante) {
    // Only the full case sends variants from 3 up to cells of their own, from row 3 on, COLUNAS +
    // 1 to a row.
    if (caso == 15 && variante >= 3)
        return {(variante - 3) % (COLUNAS + 1), 3 + (variante - 3) / (COLUNAS + 1)};
    return {COLUNA_DO_CASO[caso], variante};
}

int variante_estrada(int caso, int tx, int ty, bool esquerda, bool direita) {
    if (caso < 15) return static_cast<int>(lugar(tx, ty, 9) % 3);
    // How much of the stones is to be seen there: 0 nothing, 1 few joints, 2 most.
    const auto pedras = [ty](int x) {
        const double d = detalhe(x, ty);
        // In the bare places one tile in nine fails the first test and still shows a few joints.
        return d < .44 && lugar(x, ty, 9) % 9 ? 0 : d < .58 ? 1 : 2;
    };
    const int aqui = pedras(tx);
    if (aqui == 0) return 0;
    // A shared edge gets the smaller value of its two tiles, so both work out the same number for
    // it; a side without road gets 0.
    const Emenda e{aqui, esquerda ? std::min(aqui, pedras(tx - 1)) : 0,
                   direita ? std::min(aqui, pedras(tx + 1)) : 0};
    // The masks repeat the pattern every four tiles, also below zero, since -1 & 3 is 3.
    return 3 + (e.numero() * CALCADA_TILES + (ty & 3)) * CALCADA_TILES + (tx & 3);
}

std::string ponte(std::string_view cultura, bool deitada, int largura) {
    // A lying bridge of culture "x" and width 2 is "x_h2".
    return std::string(cultura) + (deitada ? "_h" : "_v") + std::to_string(largura);
}

}  // namespace arte
