/*
 * Paints sample sheets of the art: tiles in rows by case and variant, things on strips of ground,
 * houses of each people, and one small island where nine grounds meet. mostra() only lists names
 * with their painters, so a picture costs nothing until its pintar is called. The sheets of things
 * and houses gather pictures into Faixa rows and leave the placing to faixas. The tile sheet and
 * the island paste straight onto a grid of TILE steps.
 */
#include "ferramentas/arte_mundo/arte/mostra/mostra.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "ferramentas/arte_mundo/arte/casas.h"
#include "ferramentas/arte_mundo/arte/catalogo.h"
#include "ferramentas/arte_mundo/arte/coisas.h"
#include "ferramentas/arte_mundo/arte/folhas.h"
#include "ferramentas/arte_mundo/arte/lugar.h"
#include "ferramentas/arte_mundo/arte/pedras.h"
#include "ferramentas/arte_mundo/arte/plantas.h"

namespace arte {

namespace {

constexpr std::array<std::string_view, 9> BIOMAS = {"campo",   "floresta", "praia",   "deserto",    "neve",
                                                    "pantano", "mortos",   "rochoso", "amaldicoada"};
// The other grounds meet land only, or water as those of the biomes do.
std::vector<std::string_view> outros_chaos() {
    std::vector<std::string_view> r;
    for (const Chao& c : chaos())
        if (std::find(BIOMAS.begin(), BIOMAS.end(), c.nome) == BIOMAS.end()) r.push_back(c.nome);
    return r;
}

}  // namespace

Quadro mostra_de_tiles() {
    const auto& estradas = tipos_de_estrada();
    const auto outros = outros_chaos();
    // Must match how often linha moves on below: three rows for a biome, two for another ground,
    // one for a road, one shared by the waters, two for a cliff.
    const size_t linhas = BIOMAS.size() * 3 + outros.size() * 2 + estradas.size() + 1 + FALESIAS.size() * 2;
    Quadro s(50 * TILE, static_cast<int>(linhas) * TILE);
    int linha = 0;
    auto por = [&](const Quadro& q, int coluna, int abaixo = 0) {
        s.colar(q, coluna * TILE, (linha + abaixo) * TILE);
    };
    // Lays the variants side by side in blocks of COLUNAS cases and hands the callback case,
    // variant and column: the third case of variant 1 lands in column COLUNAS + 2.
    auto bordas = [&](int variantes, auto tile) {
        for (int v = 0; v < variantes; ++v)
            for (int i = 0; i < COLUNAS; ++i) tile(CASOS[i], v, v * COLUNAS + i);
    };
    auto chao = [&](std::string_view b) {
        for (int n = 0; n < 25; ++n) por(tile_chao(b, n), n);
        ++linha;
        bordas(3, [&](int caso, int v, int coluna) { por(tile_borda(b, caso, v), coluna); });
        ++linha;
    };
    for (auto b : BIOMAS) {
        chao(b);
        bordas(3, [&](int caso, int v, int coluna) { por(tile_margem(b, caso, v, b), coluna); });
        ++linha;
    }
    for (auto b : outros) chao(b);
    for (auto e : estradas) {
        // Roads add the full case 15 after the COLUNAS others, so the step of 15 holds as long as
        // COLUNAS is at most 14. Three variants fill columns 0 to 44, and five more full tiles go
        // to 42 + v, columns 45 to 49.
        for (int v = 0; v < 3; ++v)
            for (int i = 0; i <= COLUNAS; ++i)
                por(tile_estrada(e, i < COLUNAS ? CASOS[i] : 15, v), v * 15 + i);
        for (int v = 3; v < 8; ++v) por(tile_estrada(e, 15, v), 42 + v);
        ++linha;
    }
    // Eight pictures to a water: n = 3 of the second one sits in column 11.
    for (size_t i = 0; i < AGUAS.size(); ++i)
        for (int n = 0; n < 8; ++n) por(tile_agua(AGUAS[i], n), static_cast<int>(i) * 8 + n);
    ++linha;
    for (auto f : FALESIAS) {
        bordas(2, [&](int caso, int v, int coluna) {
            const Falesia q = tile_falesia(f, caso, v);
            por(q.alto, coluna), por(q.pe, coluna, 1);
        });
        linha += 2;
    }
    return s;
}

// Stacks the strips downwards and sets the things of each from left to right on one foot line.
// Nothing wraps, so largura has to be wide enough for the longest row.
Quadro faixas(const std::vector<Faixa>& todas, int largura) {
    int altura = 0;
    for (const Faixa& f : todas) altura += f.altura;
    Quadro s(largura, altura);
    int y = 0;
    for (const Faixa& f : todas) {
        s.caixa(0, y, largura, f.altura, cor_do_chao(f.chao));
        int x = 6;
        for (const Quadro& p : f.coisas) {
            // A picture without width stands for a gap of 14 pixels.
            if (p.largura() == 0) {
                x += 14;
                continue;
            }
            // Feet rest 9 pixels above the strip's lower rim. In a strip 66 high at y = 0 that is
            // row 57, so a boneco with pe.y 21 is pasted at row 36, and its width of 14 puts the
            // next thing at 6 + 14 + 6 = 26.
            const int pe = y + f.altura - 9;
            // Both masks are as large as the whole sheet. The second marks this strip alone, so
            // that a long shadow is cut at its rim and does not darken the neighbour.
            Mascara m = s.mascara_vazia(), faixa = m;
            p.somar_sombra(m, x + p.pe.x, pe);
            for (int j = y; j < y + f.altura; ++j)
                for (int i = 0; i < largura; ++i) faixa.por(i, j);
            s.escurecer(m & faixa);
            s.colar(p, x, pe - p.pe.y);
            x += p.largura() + 6;
        }
        y += f.altura;
    }
    return s;
}

Quadro mostra_de_coisas() {
    const Quadro vao(0, 0);
    const ModoPedra com_neve{.musgo = {}, .neve = Capa{snow3, snow5}},
        com_musgo{.musgo = Capa{grass3, grass5}, .neve = {}};
    auto minerio_n = [](std::string_view nome, int semente) {
        return minerio(minerio_por_nome(nome), semente);
    };
    // Each entry is ground, height, things. The things, unlike their shadows, are not cut at the
    // strip, so the height must leave room for the tallest above the foot line.
    return faixas(
        {{"campo",
          66,
          {carvalho(1), carvalho(2, FRESCO), carvalho(6, CAMPO, 1, rose3), carvalho(4, CAMPO, .75),
           arvore_alta(1), arvore_alta(2, FRESCO), betula(1), betula(3, OURO), carvalho(3, OUTONO),
           carvalho(5, ROSA), toco(1), tronco_caido(), arbusto(1), arbusto(2, FRESCO, 20, rose3)}},
         {"floresta",
          66,
          {carvalho(7, FUNDO), carvalho(8), arvore_alta(3, FUNDO), pinheiro(2, CAMPO), pinheiro(3), betula(5),
           toco(2), arbusto(3, FUNDO), pedra(9, 22, 16, STONE, 3, com_musgo), pedra(2, 14, 10), capim(1),
           capim(2), capim(4), erva("erva"), erva("flor"), erva("cogumelo"), erva("lotus"), erva("gelo"),
           erva("raiz")}},
         {"pantano",
          62,
          {salgueiro(1), salgueiro(2, MAR), salgueiro(5, FUNDO), arvore_seca(2, MOSS),
           arvore_seca(4, WOOD, {moss3, moss4}), junco(1), junco(2), junco(5), tronco_caido(),
           arbusto(4, MUSGO), pedra(6, 20, 14, MOSS, 2), vao, vao, capim(3, MOSS, 5)}},
         {"praia",
          66,
          {palmeira(1), palmeira(2), palmeira(4), palmeira(5, FRESCO), arbusto(6, FRESCO),
           pedra(3, 22, 16, SAND, 2), pedra(8, 14, 10, SAND, 2), barco(), barco(rose3), pier(3), barril(),
           caixote(ember3)}},
         {"deserto",
          72,
          {cacto(1), cacto(2), cacto(5), arvore_seca(8), mesa(3, 74, 60), mesa(2, 40, 34),
           pedra(7, 30, 22, SKIN_A, 2), pedra(12, 16, 11, SKIN_A, 2), coluna_quebrada(SKIN_A, 2),
           capim(5, MOSS, 5), arco_quebrado(SKIN_A, 2)}},
         {"neve",
          62,
          {pinheiro(4, FUNDO, 1), pinheiro(5, MAR, 2), pinheiro(6, FUNDO, 3), pinheiro(7, MAR, 2, 32, 20, 3),
           arvore_seca(3, STONE), pedra(5, 26, 19, STONE, 3, com_neve), pedra(11, 16, 12, STONE, 3, com_neve),
           toco(2, true), erva("gelo"), lampiao(Povo::vyrthen), lampiao(Povo::vyrthen, false),
           poco(Povo::vyrthen)}},
         {"mortos",
          62,
          {arvore_seca(5, INK), arvore_seca(6, STONE), arvore_seca(11, INK, {}, teal5),
           carvalho(9, CINZA, .9), tumulo(0), tumulo(1), tumulo(2), coluna_quebrada(), arco_quebrado(),
           cerca(3, Cerca::osso), totem(), totem(false)}},
         {"rochoso",
          46,
          {minerio_n("cobre", 3), minerio_n("ferro", 4), minerio_n("ouro", 5), minerio_n("prata", 6),
           minerio_n("mitril", 7), minerio_n("rubi", 8), minerio_n("safira", 9), pedra(21, 36, 28, STONE, 2),
           pedra(22, 28, 20, STONE, 2), pinheiro(9, CAMPO, 0, 34, 22, 3), arbusto(7, MUSGO)}},
         {"amaldicoada",
          62,
          {carvalho(9, SANGUE), carvalho(3, SANGUE, .9), carvalho(5, VIOLETA, .9),
           arvore_seca(6, INK, {rose2, rose3}), arvore_seca(7, INK, {}, ember4), arbusto(3, SANGUE),
           erva("raiz"), pedra(14, 22, 16, INK, 3), totem(true, ROSE), totem(true, VIOLET)}},
         {"campo",
          66,
          {lampiao(Povo::zavivu), lampiao(Povo::zavivu, false), lampiao(Povo::rerez),
           lampiao(Povo::rerez, false), poco(Povo::zavivu), poco(Povo::rerez), placa_de_caminho(),
           placa_de_caminho(1), barril(), barril(sea3), caixote(), caixote(ember3), barraca(),
           barraca(SEA, {gold4, rose3, grass4}), fonte(), boneco(), boneco(GOLD, ROSE)}},
         {"campo",
          50,
          {cerca(4), cerca(3, Cerca::branca), cerca(3, Cerca::pedra), cerca_em_pe(2),
           cerca_em_pe(2, Cerca::branca), banco(), feno(), carroca()}}},
        556);
}

namespace {

// The second and fourth windows are lit, and with zavivu the last two carry flowers, so that
// people shows each mix of light and flowers once.
Quadro parede_de_janelas(Povo povo) {
    Quadro p(90, 40);
    muro(p, 0, 0, 90, 40, muro_do_povo(povo), 3);
    for (int i = 0; i < 4; ++i)
        janela(p, 8 + i * 20, 12, povo, i % 2 == 1, {.flores = i > 1 && povo == Povo::zavivu});
    p.pe = {45, 39};
    return p;
}

// The picture is 4 rows taller than the wall, while pe stays on the wall's last row, 39, so that
// both sample walls line up in faixas.
Quadro parede_de_placas(Povo povo) {
    Quadro p(90, 44);
    muro(p, 0, 0, 90, 40, muro_do_povo(povo), 4);
    porta(p, 8, 40, povo);
    lanterna(p, 26, 16, true), lanterna(p, 36, 16, false);
    placa(p, 48, 10, "pocao", povo), placa(p, 68, 10, "peixe", povo), placa(p, 48, 25, "livro", povo),
        placa(p, 68, 25, "pao", povo);
    p.pe = {45, 39};
    return p;
}

}  // namespace

Quadro mostra_de_casas() {
    constexpr std::array<std::string_view, 7> TIPOS = {"casa",   "fazenda", "ferraria", "taverna",
                                                       "guilda", "templo",  "torre"};
    const Quadro vao(0, 0);
    std::vector<Faixa> todas;
    for (const Povo povo : POVOS) {
        const std::string_view chao = de<std::string_view>(povo, "campo", "deserto", "neve");
        Faixa casas{chao, 158, {}};
        for (size_t i = 0; i < TIPOS.size(); ++i)
            casas.coisas.push_back(construir(TIPOS[i], povo, i == 0 || i == 3, static_cast<int>(i) + 1));
        todas.push_back(std::move(casas));
        todas.push_back({chao,
                         98,
                         {muralha(povo, 4, 1), portao(povo), muralha(povo, 4, 2), vao, ponte_deitada(6, povo),
                          ponte_em_pe(4, povo), vao, parede_de_janelas(povo), parede_de_placas(povo)}});
    }
    return faixas(todas, 860);
}

// All grounds in one picture: how biomes meet each other and the sea.
Quadro encontro_dos_biomas() {
    // Sizes in tiles, but ground and water live on the corners between them, one more each way: 41
    // by 23 values for 40 by 22 tiles. Neighbours share corners, so their edges fit.
    constexpr int W = 40, H = 22;
    // x and y count corners. A higher ordem is painted later and overlaps the lower ones.
    struct Semente {
        int x, y;
        std::string_view chao;
        int ordem;
    };
    constexpr std::array<Semente, 9> SEMENTES = {{{6, 4, "neve", 80},
                                                  {18, 3, "rochoso", 40},
                                                  {31, 4, "mortos", 52},
                                                  {5, 12, "floresta", 70},
                                                  {17, 11, "campo", 60},
                                                  {30, 12, "amaldicoada", 54},
                                                  {6, 19, "pantano", 50},
                                                  {18, 19, "praia", 20},
                                                  {31, 19, "deserto", 30}}};
    // The place of praia in SEMENTES; it has to follow when that table is reordered.
    constexpr int PRAIA = 7;
    const Ruido n1(W + 1, H + 1, 6, 21), n2(W + 1, H + 1, 6, 22);
    Mascara agua(W + 1, H + 1);
    std::vector<int> dono((W + 1) * (H + 1));
    auto chao_em = [&](int i, int j) -> int& { return dono[j * (W + 1) + i]; };
    for (int j = 0; j <= H; ++j)
        for (int i = 0; i <= W; ++i) {
            double menor = 1e9;
            for (int k = 0; k < 9; ++k) {
                // Each corner goes to the nearest seed after two noise fields have shifted it,
                // which bends the borders. Height counts one and a half times, so regions spread
                // wider than tall. Without noise, corner (12, 4) has the squared distance 36 to
                // neve and 38.25 to rochoso, and becomes neve; a tie keeps the earlier seed.
                const double dx = i + n1(i, j) * 6 - SEMENTES[k].x,
                             dy = (j + n2(i, j) * 6 - SEMENTES[k].y) * 1.5;
                if (dx * dx + dy * dy < menor) menor = dx * dx + dy * dy, chao_em(i, j) = k;
            }
            // The fourth powers make a rounded rectangle about corner (20, 11), and the noise
            // roughens its coast. Where the noise is zero the limit is .7: on row 11, column 36
            // gives .56 and is land, column 37 gives .71 and is water.
            agua.por(i, j,
                     std::pow((i - 20) / 18.5, 4) + std::pow((j - 11) / 9.6, 4) > 1 + n1(i, j) * .5 - .3);
        }
    // aberta is meant for the land here, so the mask is turned over before and after.
    agua = ~aberta(~agua);
    // All coasts are beach, so that one ground alone meets the sea.
    (agua.crescida() | agua.movida(1, 0).crescida() | agua.movida(-1, 0).crescida()).cada([&](int i, int j) {
        // Overwrites the ground found by distance, so the water has to be final by now. Moving it
        // one corner to each side before it grows makes the beach wider at the sides than above
        // and below.
        chao_em(i, j) = PRAIA;
    });

    std::array<int, 9> ordem = {0, 1, 2, 3, 4, 5, 6, 7, 8};
    // Gives indices into SEMENTES from the lowest layer to the highest: 7, 8, 1, 6, 2, 5, 4, 3, 0,
    // from praia up to neve.
    std::sort(ordem.begin(), ordem.end(),
              [&](int a, int b) { return SEMENTES[a].ordem < SEMENTES[b].ordem; });
    Quadro s(W * TILE, H * TILE);
    for (int j = 0; j < H; ++j)
        for (int i = 0; i < W; ++i) {
            const uint32_t q = lugar(i, j, 3);
            // The order of the corners is that of the bits in a case: upper left 1, upper right 2,
            // lower left 4, lower right 8.
            const std::array cantos = {chao_em(i, j), chao_em(i + 1, j), chao_em(i, j + 1),
                                       chao_em(i + 1, j + 1)};
            const std::array molhados = {agua(i, j), agua(i + 1, j), agua(i, j + 1), agua(i + 1, j + 1)};
            const int x = i * TILE, y = j * TILE;
            s.colar(tile_agua("campo", q % 8), x, y);
            int seco = 0;
            for (int n = 0; n < 4; ++n) seco |= !molhados[n] << n;
            if (seco == 0) continue;
            if (seco != 15) {  // every shore tile is beach
                s.colar(tile_margem("praia", seco, q % 3, "campo"), x, y);
                continue;
            }
            bool primeiro = true;
            // The lowest ground present fills the whole tile, and higher ones are laid over it
            // with the corners they own. With praia at the upper left and campo at the other
            // three, praia fills it and campo follows with case 14.
            for (const int k : ordem) {
                int c = 0;
                for (int n = 0; n < 4; ++n) c |= (cantos[n] == k) << n;
                if (!c) continue;
                // Three values of q / 3 % 4 give variant 0, the fourth one from 1 to 11. For q =
                // 23 the index is 3, so the variant is 1 + 23 % 11 = 2. The zeros are unsigned
                // because std::array deduces its type from elements of one type.
                if (primeiro)
                    s.colar(tile_chao(SEMENTES[k].chao, std::array{0u, 0u, 0u, 1 + q % 11}[q / 3 % 4]), x, y);
                else
                    s.colar(tile_borda(SEMENTES[k].chao, c, q % 3), x, y);
                primeiro = false;
            }
        }
    return s;
}

// The letters are keys into the colour list of estampar: capitals are the light side, d and t the
// shaded one, so one mould serves any hair, dress and skin. Its last row, counted from 0, is 21,
// where pe stands.
Quadro boneco(Escala cabelo, Escala roupa, Escala pele) {
    static const Molde MOLDE = R"(
....hhhhhh....
...hhHHhhhh...
..hhHhhhhhhh..
..hhhhhhhhhh..
..hhssssssth..
..hsesssseth..
..hsesssseth..
...sssssst....
....tsstt.....
...ccCccccd...
..cCCccccccd..
.scCccccccddt.
.scCccccccddt.
.tccccccccddt.
..bbbbgbbbbb..
..cCccccccdd..
..ccccccccdd..
...llll.lll...
...llll.lll...
...lll..lll...
...fff..fff...
..ffff..ffff..
)";
    Quadro p(14, 23);
    p.estampar(MOLDE,
               {{'h', cabelo[2]},
                {'H', cabelo[4]},
                {'s', pele[4]},
                {'t', pele[3]},
                {'e', ink1},
                {'c', roupa[3]},
                {'C', roupa[4]},
                {'d', roupa[2]},
                {'b', wood2},
                {'g', gold4},
                {'l', ink3},
                {'f', wood1}},
               0, 0);
    p.pe = {7, 21};
    p.sombra = {1, 0, 7, 2.4};
    return p;
}

const std::vector<Pintura>& mostra() {
    // Built on the first call and kept, so the reference stays good. The lambdas capture nothing,
    // which lets them turn into the plain function pointer of Pintura.
    static const std::vector<Pintura> todas = {
        {"tiles", mostra_de_tiles},
        {"props", mostra_de_coisas},
        {"buildings", mostra_de_casas},
        {"biomes", encontro_dos_biomas},
        {"town", [] { return vila(Povo::zavivu).desenhar(); }},
        {"town-east", [] { return vila(Povo::rerez).desenhar(); }},
        {"town-north", [] { return vila(Povo::vyrthen, true).desenhar(); }},
        {"town-night",
         [] {
             // The scene needs a name because it is used twice: it is drawn, then it darkens that
             // drawing.
             const Cena s = vila(Povo::zavivu, true);
             return s.anoitecer(s.desenhar());
         }},
        {"wild-forest", [] { return mato("floresta").desenhar(); }},
        {"wild-desert", [] { return mato("deserto").desenhar(); }},
        {"wild-snow", [] { return mato("neve").desenhar(); }},
        {"wild-rocky", [] { return mato("rochoso").desenhar(); }},
        {"wild-cursed", [] { return mato("amaldicoada").desenhar(); }},
    };
    return todas;
}

}  // namespace arte
