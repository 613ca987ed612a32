// Pictures of the finished world, read from the game package as the game reads it:
//
//   foto_mapa <package> mundo <picture.png>                   everything, two tiles a point
//   foto_mapa <package> cena <tile x> <tile y> <picture.png>  what a player sees there
//       --tamanho=<tiles wide>x<tiles high>   40x22 is one screen
//       --colisao   red: closed, blue: open water, yellow: no entrance may stand there
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <exception>
#include <map>

#include "ferramentas/mapa/leitura/mundo_pronto.h"
#include "ferramentas/mapa/mundo/grade.h"
#include "ferramentas/mapa/mundo/medidas.h"
#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/imagem.h"

namespace {

constexpr int T = PONTOS_TILE;

// Holds the opened world and draws any number of pictures from it. cena sets the window x0_, y0_,
// largura_, altura_ in tiles, and the private painters read it from there, so they work only after
// cena has set it. Ground, plazas and shadows go straight onto tela_; whatever stands upright is
// gathered in pecas_ and drawn last.
class Fotografo {
  public:
    explicit Fotografo(const std::string& pacote)
        : mundo_(pacote),
          catalogo_(mundo_.tabela("assets_catalog")),
          figuras_(mundo_.tabela("characters")["characters"]) {
        for (const auto& [nome, folha] : catalogo_["tilesets"].itens()) {
            // Layers store one number for a tile of any set: the set's offset plus the place
            // within it. With an offset of 101 the third tile, i = 2, is 103.
            const int primeiro = numero(mundo_.indice()["offsets"][nome]);
            for (int i = 0; i < numero(folha["tilecount"]); ++i)
                tiles_[primeiro + i] = {imagem(folha["image"].texto()), i, numero(folha["columns"])};
        }
    }

    Imagem cena(int cx, int cy, int largura, int altura, bool colisao) {
        // The window is given in tiles with the wanted place in its middle: 40 tiles round cx =
        // 100 are 80 to 119.
        x0_ = cx - largura / 2, y0_ = cy - altura / 2, largura_ = largura, altura_ = altura;
        tela_ = Imagem(largura * T, altura * T, {20, 20, 30, 255});
        // One cell of the mask stands for 2 by 2 points of the picture.
        sombra_ = Mascara(largura * T / 2, altura * T / 2);
        chao();
        coisas();
        // Before the pieces are drawn, so shadows darken the ground and the plazas but not the
        // things standing there.
        sombrear();
        // What stands further down is nearer and must cover what is behind it. Stable, so pieces
        // on the same line keep the order in which they were gathered.
        std::stable_sort(pecas_.begin(), pecas_.end(),
                         [](const Peca& a, const Peca& b) { return a.linha < b.linha; });
        for (const Peca& p : pecas_) tela_.colar(p.imagem, p.x, p.y);
        // The next scene uses the same object and would otherwise show these pieces again.
        pecas_.clear();
        if (colisao) marcar();
        return tela_;
    }

    // The ground alone, small: every tile gives its mean colour.
    Imagem mundo() {
        // The mean of each tile number is worked out once and used wherever that number returns.
        std::map<int, Cor8> cores;
        const int w = mundo_.largura() / 2, h = mundo_.altura() / 2;
        Imagem foto(w, h, {0, 0, 0, 255});
        for (int y = 0; y < h; ++y)
            for (int x = 0; x < w; ++x) {
                const auto* p = mundo_.pedaco(x * 2 / LADO_PEDACO, y * 2 / LADO_PEDACO);
                if (!p) continue;
                // Place of the tile in its chunk, counted row by row. Only the upper left tile of
                // each two by two is looked at.
                const size_t n = static_cast<size_t>(y * 2 - p->y0) * LADO_PEDACO + (x * 2 - p->x0);
                for (const auto& camada : p->camadas) {
                    // A layer may be shorter than the chunk, and a number of 0 or less means no
                    // tile.
                    if (n >= camada.size() || camada[n] <= 0) continue;
                    const auto [c, novo] = cores.try_emplace(camada[n]);
                    if (novo) c->second = media(tile(camada[n]));
                    // The alpha of a mean says how much of the tile is covered. A half covered one
                    // has 127 and replaces the layers below; a quarter gives 63 and leaves them.
                    if (c->second.a > 100) foto.em(x, y) = c->second, foto.em(x, y).a = 255;
                }
                for (const Valor& e : p->bruto["est"]["estrada"].elementos())
                    if (numero(e[3]) == x * 2 - p->x0 && numero(e[4]) == y * 2 - p->y0)
                        foto.em(x, y) = {217, 171, 114, 255};
            }
        return foto;
    }

  private:
    struct Tile {
        // Points into imagens_. A std::map does not move its elements when others are added, so
        // the pointer holds as long as the Fotografo that owns both.
        const Imagem* folha = nullptr;
        int numero = 0, colunas = 1;
    };
    struct Peca {
        double linha;
        Imagem imagem;
        int x, y;
    };

    static int numero(const Valor& v) { return static_cast<int>(v.real()); }

    const Imagem* imagem(const std::string& caminho) {
        // A picture that cannot be read stays in the map as an empty one: it is reported once for
        // its path, and the result is never null. Callers can ask vazia().
        auto [i, nova] = imagens_.try_emplace(caminho);
        if (nova) {
            if (auto lida = ler_imagem(mundo_.pacote() + "/" + caminho))
                i->second = std::move(*lida);
            else
                std::fprintf(stderr, "missing picture %s\n", caminho.c_str());
        }
        return &i->second;
    }

    Imagem tile(int id) const {
        const auto t = tiles_.find(id);
        // An unknown number, or one whose sheet could not be read, gives an empty picture.
        if (t == tiles_.end() || t->second.folha->vazia()) return {};
        return t->second.folha->recorte(t->second.numero % t->second.colunas * T,
                                        t->second.numero / t->second.colunas * T, T, T);
    }

    static Cor8 media(const Imagem& i) {
        int r = 0, g = 0, b = 0, n = 0;
        // Only points that are more than half opaque count, so soft edges do not tint the mean.
        // Dividing by T * T expects the picture of exactly one tile.
        for (int k = 0; k < i.largura() * i.altura(); ++k)
            if (const Cor8 c = i.dados()[k]; c.a > 128) r += c.r, g += c.g, b += c.b, ++n;
        if (!n) return {};
        return {static_cast<uint8_t>(r / n), static_cast<uint8_t>(g / n), static_cast<uint8_t>(b / n),
                static_cast<uint8_t>(n * 255 / (T * T))};
    }

    template <class F>
    void cada_pedaco(int margem, F f) {
        // Visits the chunks that touch the window, widened by margem tiles on all sides. The
        // margin is for things that are stored outside the window and reach into it.
        for (int cy = (y0_ - margem) / LADO_PEDACO; cy <= (y0_ + altura_ + margem) / LADO_PEDACO; ++cy)
            for (int cx = (x0_ - margem) / LADO_PEDACO; cx <= (x0_ + largura_ + margem) / LADO_PEDACO; ++cx)
                if (const auto* p = mundo_.pedaco(cx, cy)) f(*p);
    }

    void chao() {
        // Draws layer k of the visible chunks. There is no check that a chunk has that layer, so
        // each must have at least five.
        auto camada = [&](size_t k) {
            cada_pedaco(0, [&](const MundoPronto::Pedaco& p) {
                for (size_t n = 0; n < p.camadas[k].size(); ++n)
                    if (p.camadas[k][n] > 0)
                        tela_.colar(tile(p.camadas[k][n]),
                                    (p.x0 + static_cast<int>(n) % LADO_PEDACO - x0_) * T,
                                    (p.y0 + static_cast<int>(n) / LADO_PEDACO - y0_) * T);
            });
        };
        // The order is what covers what: three ground layers, then roads, then bridges, and the
        // last two layers over all of these.
        for (size_t k : {0, 1, 2}) camada(k);
        cada_pedaco(0, [&](const MundoPronto::Pedaco& p) {
            for (const Valor& e : p.bruto["est"]["estrada"].elementos()) {
                const Imagem* folha =
                    imagem(catalogo_["estradasPacote"]["folhas"][e[0].vista()]["image"].texto());
                // Road pieces are drawn at 16 points and doubled. Each entry holds the sheet, the
                // piece's column and row in it, and the tile within the chunk.
                tela_.colar(folha->recorte(numero(e[1]) * 16, numero(e[2]) * 16, 16, 16).ampliada(2),
                            (p.x0 + numero(e[3]) - x0_) * T, (p.y0 + numero(e[4]) - y0_) * T);
            }
        });
        cada_pedaco(4, [&](const MundoPronto::Pedaco& p) {
            for (const Valor& e : p.bruto["est"]["ponte"].elementos()) ponte(p, e);
        });
        for (size_t k : {3, 4}) camada(k);
    }

    // A bridge is laid from pieces of one picture: two ends and a middle that can be repeated.
    // e[5] tells whether it runs sideways (L, M, R) or up and down (T, M, B), and n is its breadth
    // in tiles.
    void ponte(const MundoPronto::Pedaco& p, const Valor& e) {
        const Valor& q = catalogo_["estradasPacote"]["pontes"][e[0].vista()];
        const Imagem* toda = imagem(q.eh_texto() ? q.texto() : q["image"].texto());
        const int w = toda->largura(), h = toda->altura(), n = numero(e[4]);
        const int i = p.x0 + numero(e[2]) - x0_, j = p.y0 + numero(e[3]) - y0_;
        const std::string parte = e[1].texto();
        if (e[5].logico()) {
            // The ends are 32 points of the picture and the middle 16, doubled to 64 and 32. The
            // left end is moved back by 32 so that its surplus lies before its tile; the right
            // end's surplus lies behind it.
            const int sx = parte == "M" ? w / 2 - 8 : parte == "R" ? w - 32 : 0;
            tela_.colar(toda->recorte(sx, 0, parte == "M" ? 16 : 32, h).ampliada(2),
                        32 * i - (parte == "L" ? 32 : 0),
                        2 * static_cast<int>(std::lround(16 * j + 8 * n - 0.55 * h)));
        } else {
            const int sy = parte == "M" ? h / 2 - 8 : parte == "B" ? h - 32 : 0;
            // Across its run this one is centred exactly, by half of its width.
            tela_.colar(toda->recorte(0, sy, w, parte == "M" ? 16 : 32).ampliada(2),
                        2 * static_cast<int>(std::lround(16 * i + 8 * n - w / 2.0)),
                        32 * j - (parte == "T" ? 32 : 0));
        }
    }

    void coisas() {
        cada_pedaco(8, [&](const MundoPronto::Pedaco& p) {
            for (const Valor& c : p.bruto["props"].elementos()) {
                const Valor& o = catalogo_["props"][c["id"].vista()];
                const Imagem* i = imagem(o["image"].texto());
                if (i->vazia()) continue;
                // dabs replaces the thing's own y as the line it is sorted by, and a thing that
                // has it throws no shadow.
                if (!c.tem("dabs")) por_sombra(o, c["x"].real() - x0_ * T, c["y"].real() - y0_ * T);
                const double escala = o["scale"].real(1);
                const Imagem grande = escala == 2 ? i->ampliada(2) : *i;
                const double x = c["x"].real(), y = c["y"].real();
                const double linha = c.tem("dabs") ? c["dabs"].real() : y;
                // The anchors are fractions of the picture and by default mean the middle of its
                // lower edge: 64 points wide at x = 1000 begins at 968.
                pecas_.push_back({linha, grande,
                                  static_cast<int>(x - grande.largura() * o["anchorX"].real(0.5)) - x0_ * T,
                                  static_cast<int>(y - grande.altura() * o["anchorY"].real(1)) - y0_ * T});
            }
            for (const Valor& n : p.bruto["npcs"].elementos()) figura(n);
            // Of the monsters only the places are used; one figure stands for them all.
            for (const Valor& m : p.bruto["mobs"].elementos())
                figura(dic({{"cid", "MOB_ORC_01_v01"}, {"x", m["x"]}, {"y", m["y"]}}));
        });
    }

    void por_sombra(const Valor& o, double x, double y) {
        if (const Valor& s = o["sombra"]; s.eh_lista())
            elipse(x + s[0].real(), y + s[1].real(), s[2].real(), s[3].real());
        if (const Valor& s = o["sombraParede"]; s.eh_lista()) {
            // A house throws a broad shadow to the right.
            const double a = x + s[0].real(), b = a + s[1].real();
            for (int j = -60; j <= 4; ++j) {
                // How far right the shadow reaches at each height: from the wall's end at j = 4 it
                // widens to 18 points at j = -10, keeps that up to -48 and narrows again to
                // nothing at -60.
                const double direita = j > -10    ? b + std::clamp((4 - j) * 18 / 14.0, 0.0, 18.0)
                                       : j >= -48 ? b + 18
                                                  : b + 18 - (-48 - j) * 1.5;
                for (double i = a + 4; i < direita; ++i) escuro(i, y + j);
            }
        }
    }

    void elipse(double cx, double cy, double rx, double ry) {
        for (int j = static_cast<int>(-ry); j <= ry; ++j)
            for (int i = static_cast<int>(-rx); i <= rx; ++i)
                if (i * i / (rx * rx) + j * j / (ry * ry) <= 1) escuro(cx + i, cy + j);
    }

    void escuro(double x, double y) {
        // floor and not a cast, which would pull a point just outside, such as -1, into cell 0.
        // Marking a cell twice changes nothing, so overlapping shadows do not get darker.
        const int i = static_cast<int>(std::floor(x / 2)), j = static_cast<int>(std::floor(y / 2));
        sombra_.por(i, j, 1);
    }

    // All shadows as one film over the ground, as strong as the ground needs it.
    void sombrear() {
        for (int j = 0; j < sombra_.altura(); ++j)
            for (int i = 0; i < sombra_.largura(); ++i) {
                if (!sombra_.em(i, j)) continue;
                // Asked for each cell, so a shadow that crosses into another biome changes its
                // strength there. The numbers are opacities: .37 becomes an alpha of 94.
                const std::string chao = mundo_.bioma(x0_ + i * 2 / T, y0_ + j * 2 / T);
                const double forca = chao == "floresta"      ? .37
                                     : chao == "praia"       ? .15
                                     : chao == "deserto"     ? .22
                                     : chao == "neve"        ? .14
                                     : chao == "pantano"     ? .35
                                     : chao == "mortos"      ? .41
                                     : chao == "rochoso"     ? .29
                                     : chao == "amaldicoada" ? .79
                                                             : .31;
                tela_.colar(Imagem(2, 2, {16, 24, 58, static_cast<uint8_t>(forca * 255)}), i * 2, j * 2);
            }
    }

    // The round plaza that the client draws under a totem, stone by stone.
    void praca(int cx, int cy, const std::string& estilo) {
        static const std::map<std::string, std::array<int, 3>> cores = {
            {"praia", {214, 198, 150}},     {"deserto", {212, 184, 132}}, {"neve", {214, 222, 232}},
            {"pantano", {120, 124, 108}},   {"mortos", {100, 100, 112}},  {"rochoso", {160, 156, 148}},
            {"amaldicoada", {104, 84, 118}}};
        const auto achada = cores.find(estilo);
        const std::array<int, 3> base = achada == cores.end() ? std::array{182, 176, 158} : achada->second;
        constexpr int R = 128;
        // The base colour made darker or lighter, held at 255: for snow 232 * 1.12 would be 260
        // and not fit into a byte.
        auto tom = [&](double k, int a = 255) {
            auto c = [&](int v) { return static_cast<uint8_t>(std::min(255.0, std::round(v * k))); };
            return Cor8{c(base[0]), c(base[1]), c(base[2]), static_cast<uint8_t>(a)};
        };
        Imagem pedras(2 * R + 12, 2 * R + 12, tom(0.55));
        // A fixed start gives the same stones in each picture. The product is formed in 64 bits,
        // since 32 would overflow before the remainder is taken.
        uint32_t s = 7;
        // Stones are 12 by 8 with every other row moved by half a stone. Only 10 by 6 of each is
        // painted, so the joints keep the dark filling.
        for (int y = 0, fila = 0; y < pedras.altura(); y += 8, ++fila)
            for (int x = fila % 2 ? -6 : 0; x < pedras.largura(); x += 12) {
                s = static_cast<uint32_t>(s * 16807ULL % 2147483647);
                const double k = 0.86 + 0.26 * s / 2147483647.0;
                for (int j = 1; j < 7; ++j)
                    for (int i = 1; i < 11; ++i) pedras.pintar(x + i, y + j, tom(j == 6 ? 0.78 * k : k));
            }
        for (int j = 0; j < pedras.altura(); ++j)
            for (int i = 0; i < pedras.largura(); ++i) {
                // Distance from the middle of the plaza, measured at the point's centre. Beyond R
                // + 1 the ground stays as it was, which makes the square round.
                const double d = std::hypot(i + 0.5 - R - 6, j + 0.5 - R - 6);
                if (d > R + 1) continue;
                // A broad ring between 119 and 125 and a thin one near 54; outside 125 the dark
                // rim takes precedence.
                const Cor8 c = std::abs(d - R + 6) < 3      ? tom(0.72)
                               : std::abs(d - 0.42 * R) < 1 ? tom(0.6)
                                                            : pedras.em(i, j);
                tela_.pintar(cx + i - R - 6, cy + j - R - 6, d > R - 3 ? tom(0.55) : c);
            }
    }

    void figura(const Valor& n) {
        const int x = numero(n["x"]) - x0_ * T, y = numero(n["y"]) - y0_ * T;
        if (n["teleporte"].logico()) {
            if (mundo_.tabela("cities")["teleportadores"]["praca"]["raioTiles"].real(4) >= 1)
                praca(x, y - 8, n["tp"]["pk"].texto());
            const Valor totens = mundo_.tabela("cities")["teleportadores"]["totens"];
            // A totem without a picture of its own falls back to padrao.
            const Valor t =
                totens.tem(n["tp"]["pk"].vista()) ? totens[n["tp"]["pk"].vista()] : totens["padrao"];
            const Imagem* i = imagem(t.texto());
            if (!i->vazia()) pecas_.push_back({n["y"].real(), *i, x - i->largura() / 2, y - i->altura()});
            return;
        }
        if (n["door"].logico()) {
            // A door is only a bright square. One line further down than its place, so it covers a
            // piece that stands on the same line.
            pecas_.push_back({n["y"].real() + 1, Imagem(12, 12, {255, 233, 168, 255}), x - 6, y - 12});
            return;
        }
        const Valor& f = figuras_[n["cid"].vista()];
        const Valor& parado = f["anims"]["idle"];
        const Imagem* folha = imagem(parado["image"].texto());
        const int alto = static_cast<int>(f["frame"].real(32)),
                  largo = static_cast<int>(f["frameW"].real(alto));
        // A red block marks a figure whose sheet could not be read, so that it is noticed in the
        // picture.
        if (folha->vazia()) {
            pecas_.push_back({n["y"].real(), Imagem(20, 40, {214, 60, 80, 255}), x - 10, y - 40});
            return;
        }
        const int escala = static_cast<int>(2 * f["scale"].real(1));
        const Valor& b = f["bbox"];
        // The box of the body, where there is one, puts the feet on the spot instead of the
        // frame's edge. With sides 8 and 24, bottom 30 and escala 2, a figure at (100, 200) is
        // drawn from (68, 144).
        const double meio = b.eh_lista() ? (b[0].real() + b[2].real()) / 2 : largo / 2.0,
                     pe = b.eh_lista() ? b[3].real() : alto;
        pecas_.push_back({n["y"].real(), folha->recorte(0, 0, largo, alto).ampliada(escala),
                          static_cast<int>(x - meio * escala), static_cast<int>(y - (pe - 2) * escala)});
    }

    void marcar() {
        for (int j = 0; j < altura_; ++j)
            for (int i = 0; i < largura_; ++i) {
                const int tx = x0_ + i, ty = y0_ + j;
                Cor8 c{};
                // The first that applies wins, so closed open water is blue and not red. An alpha
                // of 0 leaves the tile unmarked.
                if (mundo_.mar_aberto(tx, ty))
                    c = {40, 90, 255, 110};
                else if (mundo_.fechado(tx, ty))
                    c = {255, 30, 30, 110};
                else if (mundo_.sem_portal(tx, ty))
                    c = {255, 230, 40, 50};
                if (c.a) tela_.colar(Imagem(T - 2, T - 2, c), i * T + 1, j * T + 1);
            }
    }

    // Must stay before catalogo_ and figuras_: members are initialised in the order they are
    // declared, and both are read from it.
    MundoPronto mundo_;
    Valor catalogo_, figuras_;
    std::map<std::string, Imagem> imagens_;
    std::map<int, Tile> tiles_;
    Imagem tela_;
    Mascara sombra_;
    std::vector<Peca> pecas_;
    int x0_ = 0, y0_ = 0, largura_ = 0, altura_ = 0;
};

}  // namespace

int main(int argc, char** argv) try {
    std::vector<std::string> a;
    int largura = 40, altura = 22;
    bool colisao = false;
    for (int i = 1; i < argc; ++i) {
        const std::string s = argv[i];
        if (s == "--colisao")
            colisao = true;
        else if (s.starts_with("--tamanho="))
            std::sscanf(s.c_str(), "--tamanho=%dx%d", &largura, &altura);
        else
            a.push_back(s);
    }
    if (a.size() == 3 && a[1] == "mundo") return gravar_imagem(Fotografo(a[0]).mundo(), a[2]) ? 0 : 1;
    if (a.size() >= 5 && a[1] == "cena") {
        // One object for all places, so the tables and pictures are read only once.
        Fotografo f(a[0]);
        // Several places in one call: x y picture, x y picture …
        for (size_t i = 2; i + 2 < a.size(); i += 3)
            if (!gravar_imagem(f.cena(std::stoi(a[i]), std::stoi(a[i + 1]), largura, altura, colisao),
                               a[i + 2]))
                return 1;
        return 0;
    }
    std::fprintf(stderr,
                 "usage: foto_mapa <package> mundo <png> | foto_mapa <package> cena <x> <y> <png> … "
                 "[--tamanho=40x22] [--colisao]\n");
    // 2 means a wrong call; a picture that could not be made or written gives 1.
    return 2;
} catch (const std::exception& erro) {
    std::fprintf(stderr, "%s\n", erro.what());
    return 1;
}
