/*
 * Builds the ground of the map, piece by piece. The constructor cuts the tile sheets once into
 * `telhas_`, under the numbers the map uses, and gives water and shore their moving materials.
 * `montar` then lays one piece of the map out as mosaics, from the ground up to the relief, with
 * roads and bridges between, which are cut straight from their own sheets. `sombrear` works apart
 * from that: it gathers the shadows of many things into rows of points and fills a single film
 * with them.
 */
#include "cliente/mundo/solo.h"

#include <algorithm>
#include <cstdio>
#include <string_view>

#include "comum/dados.h"
#include "comum/js.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "motor/arquivos/imagem.h"

namespace {

// Water of one kind of land moves: a dark layer and a shine drift over it.
Material material_da_agua(std::string_view bioma) {
    const Valor cfg = dados().obter("game")["waterAnim"];
    const Valor& b = cfg["biomas"][bioma];
    // When the movement is off or this land has no entry, the empty material leaves the tiles as
    // plain pictures.
    if (!cfg["ligado"].logico() || !b.eh_dic()) return {};
    // The drift is taken whole from one table or the other; the two are not mixed.
    const Valor& deriva = b["deriva"].eh_dic() ? b["deriva"] : cfg["deriva"];
    Material agua("agua");
    for (const char* camada : {"fundo", "brilho"}) {
        const Textura& t = textura(JS::texto(b[camada]));
        // Set even when the picture is missing, so the material knows that it has to do without.
        agua.por(std::string("tem_") + camada, t ? 1 : 0);
        agua.por(std::string("deriva_") + camada, ponto_de(deriva[camada]));
        if (t) agua.por(camada, t);
    }
    agua.por("base", Cor::de(JS::texto(b["base"]), "#4d64aa"));
    agua.por("quadros", b["quadros"].real(3));
    // The land's own pace goes first, then the common one, then 150.
    agua.por("ms", b["ms"].real(cfg["ms"].real(150)));
    agua.por("tam", cfg["tam"].real(256));
    return agua;
}

// The shore cells of a ground: foam laps at them.
Material material_da_margem(const Valor& margem) {
    const Valor cfg = dados().obter("game")["waterAnim"];
    const Valor& b = cfg["biomas"][margem["agua"].vista()];
    // Sheets without a `margem` table also end here, with an empty material.
    if (!cfg["ligado"].logico() || !b.eh_dic() || !margem.eh_dic()) return {};
    Material m("margem");
    m.por("espuma", Cor::de(JS::texto(margem["espuma"]), "#93d5e6"));
    m.por("base", Cor::de(JS::texto(b["base"]), "#4d64aa"));
    m.por("ms", b["ms"].real(cfg["ms"].real(150)));
    return m;
}

// How strongly a shadow darkens the ground: each kind of land by about one step of its own colours.
double forca_da_sombra(std::string_view pack) {
    static const std::map<std::string_view, double> FORCAS{
        {"campo", .31},   {"floresta", .37}, {"praia", .15},   {"deserto", .22},    {"neve", .14},
        {"pantano", .35}, {"mortos", .41},   {"rochoso", .29}, {"amaldicoada", .79}};
    const auto f = FORCAS.find(pack);
    // Lands that are not in the table are treated like `campo`.
    return f == FORCAS.end() ? .31 : f->second;
}
constexpr Cor COR_DA_SOMBRA = "#10183a";
constexpr int PONTO = 2;  // shadows have the pixels of the drawn world

// The stretches of one row of points that lie in shadow.
using Linha = std::vector<std::pair<int, int>>;

// Sorts the stretches and joins those that overlap or touch, in place: (2,5), (4,9), (9,12),
// (20,22) become (2,12), (20,22). The first `n` are finished, and `n` never passes the one being
// read, so nothing unread is overwritten. Without this, two shadows on one spot would darken it
// twice.
void unir(Linha& l) {
    std::ranges::sort(l);
    size_t n = 0;
    for (const auto& [de, ate] : l) {
        if (n && de <= l[n - 1].second)
            l[n - 1].second = std::max(l[n - 1].second, ate);
        else
            l[n++] = {de, ate};
    }
    l.resize(n);
}

// What is in shadow in the row at height y, seen from the foot point. Empty when `de` >= `ate`.
std::pair<double, double> trecho_da_parede(const Aparencia& a, double y) {
    // `x` is the left end of the wall and `y` its breadth, not a height.
    const double esquerda = a.sombra_parede.x, direita = esquerda + a.sombra_parede.y;
    if (!(a.sombra_parede.y > 0) || y < -60 || y > 4) return {0, 0};
    // The right edge slants out from the wall at y 4 to 18 pixels at y -10, stays there up to -48,
    // and comes back to the wall at -60. At y -3 it is 7 * 18 / 14 = 9 pixels out. The parts meet
    // without a step, so changing one number means changing its neighbour too.
    const double fim = y > -10    ? direita + std::clamp((4 - y) * 18 / 14, 0.0, 18.0)
                       : y >= -48 ? direita + 18
                                  : direita + 18 - (-48 - y) * 1.5;
    return {esquerda + 4, fim};
}
std::pair<double, double> trecho_da_elipse(const Ret& s, double y) {
    // A flat ellipse gets 2, which the next line takes as outside. Otherwise `d` is the height as
    // a share of the half height: with half width 20 and half height 10, 6 pixels off the middle
    // gives 0.6 and 16 pixels to each side.
    const double d = s.h > 0 ? (y - s.y) / s.h : 2;
    if (d * d >= 1) return {0, 0};
    const double meio = s.w * std::sqrt(1 - d * d);
    return {s.x - meio, s.x + meio};
}

}  // namespace

Solo::Solo(const Mapa& mapa) : telhas_(TILE), lado_(mapa.CH) {
    const Valor folhas = dados().obter("assets_catalog")["tilesets"];
    for (const auto& [nome, folha] : folhas.itens()) {
        const std::string caminho = JS::texto(folha["image"]);
        const Textura& t = textura(caminho);
        // A missing sheet costs only its own tiles: the others keep their numbers, since each
        // first number comes from the map's index and is not counted up here.
        if (!t) {
            std::fprintf(stderr, "[mundo] sem a imagem do conjunto %s (%s)\n", std::string(nome).c_str(),
                         caminho.c_str());
            continue;
        }
        // The rest of the name after the five letters of the prefix is the land to look up:
        // `agua_campo` asks for `campo`.
        const bool agua = nome.starts_with("agua_");
        const Material material = agua ? material_da_agua(nome.substr(5)) : Material();
        const Valor& margem = folha["margem"];
        const Material da_margem = material_da_margem(margem);
        const auto primeira = static_cast<int>(mapa.indice["offsets"][nome].inteiro());
        // At least one, because the cell's place is found by dividing by it.
        const int colunas = std::max(1, static_cast<int>(folha["columns"].inteiro()));
        for (int i = 0; i < folha["tilecount"].inteiro(); ++i) {
            // With 8 columns, tile 10 is in column 2 of row 1.
            const Ret r(i % colunas * TILE, i / colunas * TILE, TILE, TILE);
            // Cells that would stick out of the picture get no tile. Those from `de` up to, but
            // not including, `ate` are the shore and get the foam.
            if (r.direita() <= t.largura() && r.baixo() <= t.altura())
                telhas_.por(
                    primeira + i, t.regiao(r),
                    i >= margem["de"].inteiro() && i < margem["ate"].inteiro() ? da_margem : material);
        }
    }
}

void Solo::montar(const Mapa::Pedaco& p, Visual& no) {
    const auto camada = [&](const Mapa::Pedaco::Camada& numeros, int ordem) {
        // A layer without a single known tile gets no mosaic, which spares an empty node for each
        // such layer of each piece.
        if (std::ranges::none_of(numeros, [&](int32_t n) { return telhas_.tem(n); })) return;
        auto& m = no.criar<Mosaico>();
        m.ordem = ordem;
        m.por_telhas(telhas_, numeros, lado_);
        m.preparar();
    };
    camada(p.G, CHAO);
    camada(p.G2, SEGUNDO);
    camada(p.D, DETALHE);
    estradas(p, no);
    // `BRV` wins over `BR`, and `BR` is laid only where no drawn bridges are listed, since
    // `pontes` would put its own over the same place.
    if (!p.BRV.empty())
        camada(p.BRV, PONTE_DE_TILES);
    else if (p.est["ponte"].vazio())
        camada(p.BR, PONTE_DE_TILES);
    pontes(p, no);
    camada(p.R1, RELEVO);
    camada(p.R2, RELEVO_CIMA);
}

// Each piece is a cell of 16 pixels, drawn twice as large, or one half of it.
void Solo::estradas(const Mapa::Pedaco& p, Visual& no) const {
    if (p.est["estrada"].vazio()) return;
    constexpr int C = 16;
    const Valor folhas = dados().obter("assets_catalog")["estradasPacote"]["folhas"];
    std::map<std::string_view, const Textura*> abertas;
    auto& m = no.criar<Mosaico>();
    m.ordem = ESTRADA;
    for (const Valor& e : p.est["estrada"].elementos()) {
        // A reference into the map, so that storing the sheet below is remembered and each one is
        // looked up once per call.
        const Textura*& folha = abertas[e[0].vista()];
        if (!folha) folha = &textura(JS::texto(folhas[e[0].vista()]["image"]));
        const double x = e[1].real() * C, y = e[2].real() * C;
        // A missing sheet, or a cell that is not wholly inside it, drops this piece only.
        if (!*folha || x < 0 || y < 0 || x + C > folha->largura() || y + C > folha->altura()) continue;
        const std::string_view metade = e[5].vista();
        // `r` is the part of the cell to draw, and it cuts both the source and the target. For `N`
        // it is the lower half: cell (3, 2) on tile (5, 7) takes 16 by 8 points from (48, 40) and
        // lays them 32 by 16 at (160, 240). Any other letter than these four leaves the cell
        // whole.
        Ret r(0, 0, C, C);
        if (metade == "N") r = {0, C / 2, C, C / 2};
        if (metade == "S") r = {0, 0, C, C / 2};
        if (metade == "O") r = {C / 2, 0, C / 2, C};
        if (metade == "L") r = {0, 0, C / 2, C};
        const Vec2 onde = Vec2(e[3].real(), e[4].real()) * TILE + r.canto() * 2;
        m.por(folha->regiao(r.movido({x, y})), Ret(onde, r.tamanho() * 2));
    }
    m.preparar();
}

// A bridge that runs north to south is drawn with air between its planks' rows; without it the pieces join.
const Textura& Solo::compacta(const std::string& caminho, const Valor& faixas) {
    // The empty entry goes in before the picture is read, so a picture that cannot be read is not
    // tried again. The path alone is the key: `faixas` counts only the first time.
    const auto [achada, nova] = compactas_.try_emplace(caminho);
    if (!nova) return achada->second;
    const auto imagem = imagem_do_pacote(caminho);
    if (!imagem) return achada->second;
    std::vector<int> linhas;
    if (faixas.eh_lista()) {
        // Each band runs from its first row up to, but not including, its second, cut to the
        // picture: (0,4) and (8,12) keep rows 0 to 3 and 8 to 11, eight in all.
        for (const Valor& f : faixas.elementos())
            for (auto y = std::max<int64_t>(0, f[0].inteiro());
                 y < std::min<int64_t>(f[1].inteiro(), imagem->altura()); ++y)
                linhas.push_back(static_cast<int>(y));
    } else {
        // Without bands, a row stays if at least one of its points is not fully clear; the `break`
        // keeps it from being listed twice.
        for (int y = 0; y < imagem->altura(); ++y)
            for (int x = 0; x < imagem->largura(); ++x)
                if (imagem->em(x, y).a > 0) {
                    linhas.push_back(y);
                    break;
                }
    }
    // At least one row, so that a picture with nothing to keep does not end up with no height.
    Imagem junta(imagem->largura(), std::max(1, static_cast<int>(linhas.size())));
    for (size_t y = 0; y < linhas.size(); ++y)
        for (int x = 0; x < junta.largura(); ++x) junta.em(x, static_cast<int>(y)) = imagem->em(x, linhas[y]);
    return achada->second = nova_textura(junta);
}

void Solo::pontes(const Mapa::Pedaco& p, Visual& no) {
    if (p.est["ponte"].vazio()) return;
    const Valor pacote = dados().obter("assets_catalog")["estradasPacote"];
    auto& m = no.criar<Mosaico>();
    m.ordem = PONTE;
    for (const Valor& e : p.est["ponte"].elementos()) {
        const std::string nome = JS::texto(e[0]);
        const std::string_view parte = e[1].vista();
        const double i = e[2].real(), j = e[3].real(), n = e[4].real();
        // `i` and `j` are the tile where the piece begins and `n` the breadth of the bridge in
        // tiles. `deitada` tells a bridge that runs along x from one that runs along y, which
        // swaps the two axes in all that follows.
        const bool deitada = e[5].logico(), esticada = e[6].logico();
        const Valor& entrada = pacote["pontes"][nome];
        const bool vertical = entrada.nulo() && nome == "VERTICAL";
        const Valor& imagem = vertical ? pacote["ponteV"] : entrada;
        // An entry is either the path itself or a table that holds it under `image`.
        const std::string caminho = imagem.eh_texto() ? imagem.texto() : JS::texto(imagem["image"]);
        // Only upright bridges have their empty rows taken out.
        const Textura& t = deitada
                               ? textura(caminho)
                               : compacta(caminho, nome == "VERTICAL" ? pacote["ponteV"]["juntar"] : Valor());
        if (!t) continue;

        const double w = t.largura(), h = t.altura();
        // The start of a strip of 16 points in the middle: for a length of 80 it is 40 - 8 = 32,
        // so the strip is 32 to 48.
        const double meio = std::floor((deitada ? w : h) / 2) - 8;  // of the middle piece, which repeats
        if (esticada) {
            // A little more than the 16 points of a tile, so the bridge overhangs. Upright with
            // `n` 2 it is 40 points, or 80 pixels over 64 of tiles, 8 too many on each side. A
            // lying one uses 0.56 and not a half, which moves it slightly up.
            const double largura = 20 * n;  // of the picture's points, over the whole breadth
            if (deitada)
                m.por(t.regiao({meio, 0, 16, h}),
                      {TILE * i, 2 * (16 * j + 8 * n - 0.56 * largura), 32, 2 * largura});
            else
                m.por(t.regiao({0, meio, w, 16}),
                      {2 * (16 * i + 8 * n - largura / 2), TILE * j, 2 * largura, 32});
            continue;
        }
        const bool no_meio = parte == "M", no_fim = parte == (deitada ? "R" : "B");
        // A middle piece covers one tile and an end covers two. The first begins one tile early
        // and the last runs one tile on, so both ends lie on the banks while the entry names the
        // tile over the gap.
        const double comprido = no_meio ? 16 : 32;
        const double de = no_meio ? meio : no_fim ? (deitada ? w : h) - 32 : 0;
        const double antes = no_meio || no_fim ? 0 : TILE;  // the first piece reaches onto the bank
        // Rounding comes before doubling, so across its breadth the piece lands on even pixels, in
        // line with the points of the drawn world.
        if (deitada)
            m.por(t.regiao({de, 0, comprido, h}),
                  {TILE * i - antes, 2 * std::round(16 * j + 8 * n - 0.55 * h), comprido * 2, h * 2});
        else
            m.por(t.regiao({0, de, w, comprido}),
                  {2 * std::round(16 * i + 8 * n - w / 2), TILE * j - antes, w * 2, comprido * 2});
    }
    m.preparar();
}

// Fills `film` with the shadows that fall on a piece of `lado` by `lado` tiles. Each shadow is cut
// into rows of points, the rows are joined, and each stretch left becomes one rectangle, so the
// film never darkens a spot twice. What `film` held before is thrown away.
void Solo::sombrear(const Mapa::Pedaco& p, int lado, const std::vector<Sombra>& coisas, Mosaico& film) {
    constexpr int POR_TILE = static_cast<int>(TILE) / PONTO;
    const int pontos = lado * POR_TILE;
    const Vec2 canto = Vec2(p.x0, p.y0) * TILE;
    thread_local std::vector<Linha> linhas;  // keeps its memory
    linhas.resize(static_cast<size_t>(pontos));
    // The rows still hold the stretches of the call before; `resize` does not empty them.
    for (Linha& l : linhas) l.clear();
    // `de` and `ate` are heights from the foot point before scaling, and `trecho` is asked in the
    // same measure, hence the division by the scale. With a foot at 100 and a scale of 1, a wall
    // from -60 to 4 visits rows 20 to 52; the middle of row 20 is 41, which asks for -59. The row
    // too many at the end comes back empty.
    const auto juntar = [&](const Sombra& s, double de, double ate, auto trecho) {
        // The foot may lie outside this piece: the limits below keep just the part that reaches
        // in, and the neighbour draws the rest when it is given the same thing.
        const Vec2 pe = s.pe - canto;
        const int y0 = std::max(0, static_cast<int>(std::floor((pe.y + de * s.escala) / PONTO)));
        const int y1 = std::min(pontos, static_cast<int>(std::ceil((pe.y + ate * s.escala) / PONTO)) + 1);
        for (int y = y0; y < y1; ++y) {
            const auto [a, b] = trecho(((y + 0.5) * PONTO - pe.y) / s.escala);
            const int x0 = std::max(0, static_cast<int>(std::round((pe.x + a * s.escala) / PONTO)));
            const int x1 = std::min(pontos, static_cast<int>(std::round((pe.x + b * s.escala) / PONTO)));
            // Stretches that round to no points at all are left out, so `unir` gets only real
            // ones.
            if (a < b && x0 < x1) linhas[static_cast<size_t>(y)].push_back({x0, x1});
        }
    };
    for (const Sombra& s : coisas) {
        const Aparencia& a = *s.de;
        if (a.sombra.w > 0)
            juntar(s, a.sombra.y - a.sombra.h, a.sombra.y + a.sombra.h,
                   [&](double y) { return trecho_da_elipse(a.sombra, y); });
        if (a.sombra_parede.y > 0) juntar(s, -60, 4, [&](double y) { return trecho_da_parede(a, y); });
    }
    size_t quantos = 0;
    for (Linha& l : linhas) {
        // Joining comes before counting, so that the film reserves exactly as many as it will get.
        unir(l);
        quantos += l.size();
    }
    film.esvaziar();
    film.reservar(quantos);
    for (int y = 0; y < pontos; ++y) {
        const Linha& l = linhas[static_cast<size_t>(y)];
        for (const auto& [de, ate] : l) {
            // The strength comes from the tile under the middle of the stretch, even if it crosses
            // into another land. With 16 points to a tile and `lado` 16, row 20 and points 30 to
            // 40 give 1 * 16 + 35 / 16 = 18.
            const int tile = y / POR_TILE * lado + (de + ate) / 2 / POR_TILE;
            film.por(Ret(de * PONTO, y * PONTO, (ate - de) * PONTO, PONTO),
                     COR_DA_SOMBRA.com_alfa(forca_da_sombra(p.pack(static_cast<size_t>(tile)))));
        }
    }
}
