// oficina_salas --saida=PACKAGE --dados=TABLES: paints the floor pictures of the rooms behind the doors, and
// lays the dungeons by their plans (masmorras.h). A room of the table `interiors` says what it is laid with
// (`piso`, `parede`: things of assets_catalog that join on all sides) and where its walls stand (`solid`).
//
// With --mostra=FOLDER, for people: the rooms as they are furnished, the dungeons as they are seen.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <exception>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "ferramentas/base/paleta.h"
#include "ferramentas/salas/masmorras.h"
#include "motor/arquivos/arquivos.h"
#include "motor/arquivos/imagem.h"
#include "motor/valores/json.h"

namespace {

constexpr int TILE = 32, PONTO = 2;  // an art pixel is 2 x 2 pixels of the room
// Counted in art pixels: six rows of PONTO, so the shade reaches 12 pixels into the floor tile.
constexpr int SOMBRA = 6;            // how far a wall darkens the floor before it
constexpr int ANDARES = 3;           // tiles of a wall's face

// Both tables are read once by the constructor and only read afterwards; pictures are fetched from
// the package by coisa at the moment they are needed. A missing table or picture ends in an
// exception, so no room is painted with holes.
class Salas {
  public:
    explicit Salas(std::string pacote) : pacote_(std::move(pacote)) {
        props_ = tabela("assets_catalog")["props"];
        salas_ = tabela("interiors")["rooms"];
    }

    const Valor& todas() const { return salas_; }
    const Valor& coisas() const { return props_; }

    // Works in layers, each over the last: floor and wall tops tile by tile, then faces, windows
    // and firelight. A face covers its own tile and the two above it, so a wall thinner than three
    // tiles loses the floor behind it to the face.
    Imagem chao(const Valor& sala) const {
        Imagem p(largura(sala) * TILE, altura(sala) * TILE);
        const Imagem piso = coisa(sala["piso"].vista());
        // The floor picture repeats by the tile's place in the room: with one 64 pixels wide,
        // columns 0, 1, 2 take the cuts at 0, 32, 0. Its sides must be multiples of TILE, or the
        // last cut would run over the edge.
        for (int j = 0; j < altura(sala); ++j)
            for (int i = 0; i < largura(sala); ++i) {
                if (parede(sala, i, j))
                    topo(p, sala, i, j);
                else
                    p.colar(piso.recorte(i * TILE % piso.largura(), j * TILE % piso.altura(), TILE, TILE),
                            i * TILE, j * TILE),
                        sombras(p, sala, i, j);
            }
        // Only the lowest tile of a wall, the one with floor under it, starts a face.
        for (int j = 0; j < altura(sala); ++j)
            for (int i = 0; i < largura(sala); ++i)
                if (parede(sala, i, j) && !parede(sala, i, j + 1) && j + 1 < altura(sala))
                    face(p, sala, i, j);
        // Each entry is the middle of a window in pixels. Windows come after the faces, which
        // would otherwise paint over them.
        for (const Valor& x : sala["janelas"].elementos())
            janela(p, static_cast<int>(x.inteiro()), cortina(sala["parede"].vista()));
        // The glow is kept between the outer columns of the room: one 10 tiles wide passes 288 as
        // its right limit.
        for (const Valor& m : sala["sprites"].elementos())
            if (m["prop"].vista().starts_with("MOV_LAREIRA"))
                brilho(p, static_cast<int>(m["x"].inteiro()), static_cast<int>(m["y"].inteiro()),
                       (largura(sala) - 1) * TILE);
        return p;
    }

    // The room as it looks with its things in it. What stands further down is drawn later and so
    // covers what stands behind it.
    Imagem mobiliada(const Valor& sala) const {
        Imagem p = chao(sala);
        std::vector<Valor> moveis(sala["sprites"].elementos().begin(), sala["sprites"].elementos().end());
        // Flat things count as -1 and so go under whatever stands at 0 or below it on the screen.
        // The sort is stable: things with the same value keep their order in the table.
        const auto ordem = [](const Valor& m) { return m["flat"].logico() ? -1 : m["y"].real(); };
        std::ranges::stable_sort(moveis, {}, ordem);
        for (const Valor& m : moveis) {
            if (!m.tem("prop")) continue;
            const Imagem i = coisa(m["prop"].vista());
            // A thing's x and y mark the middle of its foot: a picture of 40 x 60 at (100, 200)
            // has its upper left corner at (80, 140).
            p.colar(i, static_cast<int>(m["x"].inteiro()) - i.largura() / 2,
                    static_cast<int>(m["y"].inteiro()) - i.altura());
        }
        return p;
    }

  private:
    static int largura(const Valor& sala) { return static_cast<int>(sala["w"].real()); }
    static int altura(const Valor& sala) { return static_cast<int>(sala["h"].real()); }
    static const std::vector<Cor8>& rampa(std::string_view nome) {
        return paleta()[static_cast<size_t>(indice_rampa(nome))].cores;
    }

    // Places outside the room repeat the nearest tile of its border, so a wall on the border gets
    // no edge of light outwards and floor there no shadow from beyond. `solid` needs h rows of at
    // least w signs, since the row is indexed unchecked.
    static bool parede(const Valor& sala, int i, int j) {
        const std::string_view linha = sala["solid"][std::clamp(j, 0, altura(sala) - 1)].vista();
        return linha[static_cast<size_t>(std::clamp(i, 0, largura(sala) - 1))] == '#';
    }

    // Seen from above, a wall over floor shows its face, as high as the people before it; of all others one
    // sees the top, with an edge of light towards the room.
    void topo(Imagem& p, const Valor& sala, int i, int j) const {
        const int x = i * TILE, y = j * TILE;
        ret(p, x, y, TILE, TILE, rampa("wood")[0]);
        const Cor8 luz = rampa("wood")[2];
        // Light goes on the upper, left and right edges only. Where floor lies below, face paints
        // over this tile anyway.
        if (!parede(sala, i, j - 1)) ret(p, x, y, TILE, PONTO, luz);
        if (!parede(sala, i - 1, j)) ret(p, x, y, PONTO, TILE, luz);
        if (!parede(sala, i + 1, j)) ret(p, x + TILE - PONTO, y, PONTO, TILE, luz);
    }

    // (i, j) is the lowest tile of the wall. With j = 2 the face runs from pixel 0 to 96: beam 0
    // to 8, its shadow 8 to 12, plaster, skirting 88 to 96.
    void face(Imagem& p, const Valor& sala, int i, int j) const {
        const Imagem reboco = coisa(sala["parede"].vista());
        const auto& madeira = rampa("wood");
        const int x = i * TILE, baixo = (j + 1) * TILE;
        const int cima = baixo - ANDARES * TILE;
        // The plaster repeats sideways but is cut from its top row downwards, so its picture must
        // be at least ANDARES tiles high.
        p.colar(reboco.recorte(x % reboco.largura(), 0, TILE, ANDARES * TILE), x, cima);
        ret(p, x, cima, TILE, 8, madeira[1]), ret(p, x, cima, TILE, PONTO, madeira[3]);
        ret(p, x, cima + 8, TILE, 4, rampa("ink")[0], 60);
        ret(p, x, baixo - 8, TILE, 8, madeira[2]), ret(p, x, baixo - 8, TILE, PONTO, madeira[3]);
        ret(p, x, baixo - PONTO, TILE, PONTO, madeira[0]);
    }

    // Must run after the floor tile is laid, as it only darkens what is there. A wall above fades
    // in strengths 90, 75, 60, 45, 30, 15; a wall on the left gives two strips of 70 and 40; one
    // on the right gives nothing.
    void sombras(Imagem& p, const Valor& sala, int i, int j) const {
        const int x = i * TILE, y = j * TILE;
        const Cor8 escuro = rampa("ink")[0];
        if (parede(sala, i, j - 1))
            for (int k = 0; k < SOMBRA; ++k) ret(p, x, y + k * PONTO, TILE, PONTO, escuro, 90 - k * 15);
        if (parede(sala, i - 1, j))
            ret(p, x, y, PONTO, TILE, escuro, 70), ret(p, x + PONTO, y, PONTO, TILE, escuro, 40);
    }

    // Each people has curtains of its colour.
    static std::string_view cortina(std::string_view parede) {
        // Whatever is neither of the two named walls gets violet.
        return parede == "PAREDE_01_v01" ? "sea" : parede == "PAREDE_02_v01" ? "rose" : "violet";
    }

    // Four panes under the beam of the back wall, between curtains, and a pot of flowers on the sill.
    static void janela(Imagem& p, int meio, std::string_view pano) {
        const auto &madeira = rampa("wood"), &vidro = rampa("sea"), &cor = rampa(pano);
        // The height is fixed: from 24 down to the end of the sill at 64, which lies on the face
        // of a back wall three tiles thick. The order below is from back to front.
        const int x = meio - 20, y = 24;
        ret(p, x + 4, y + 4, 40, 38, rampa("ink")[0], 60);
        ret(p, x, y, 40, 36, madeira[4]), ret(p, x, y, 40, PONTO, madeira[5]);
        ret(p, x + 4, y + 4, 32, 28, vidro[3]), ret(p, x + 4, y + 4, 32, 10, vidro[4]);
        // Two slanting gleams climb to the right, one art pixel a step. The bars are drawn after
        // them and cut them into panes.
        for (int k = 0; k < 6; ++k)
            ret(p, x + 10 + 2 * k, y + 22 - 2 * k, 4, PONTO, vidro[5]),
                ret(p, x + 20 + 2 * k, y + 26 - 2 * k, PONTO, PONTO, vidro[5]);
        ret(p, x + 18, y + 4, 4, 28, madeira[3]), ret(p, x + 4, y + 16, 32, PONTO, madeira[3]);
        for (const int lado : {0, 1})
            for (int k = 0; k < 28; k += PONTO) {
                // The curtain narrows from 12 to 4 pixels at k = 14, where it is tied, and widens
                // again to 8 at k = 26. Dividing before doubling keeps each width even, on the
                // grid of art pixels. The right curtain is measured back from x + 38, so that its
                // outer edge stays straight.
                const int largo = k < 14 ? 12 - k / 4 * 2 : 4 + (k - 14) / 6 * 2,
                          cx = lado ? x + 38 - largo : x + 2;
                ret(p, cx, y + 2 + k, largo, PONTO, cor[3]), ret(p, cx, y + 2 + k, PONTO, PONTO, cor[4]);
                ret(p, cx + largo - PONTO, y + 2 + k, PONTO, PONTO, cor[2]);
            }
        ret(p, x - 4, y, 48, 4, madeira[3]), ret(p, x - 4, y, 48, PONTO, madeira[5]);
        ret(p, x - 4, y + 34, 48, 6, madeira[4]), ret(p, x - 4, y + 34, 48, PONTO, madeira[6]),
            ret(p, x - 4, y + 38, 48, PONTO, madeira[1]);
        ret(p, x + 14, y + 28, 12, 6, rampa("skinA")[2]),
            ret(p, x + 14, y + 28, 12, PONTO, rampa("skinA")[3]);
        // The middle flower has its red dot one art pixel lower than the other two.
        for (const int k : {0, 1, 2})
            ret(p, x + 14 + 4 * k, y + 24, 4, 4, rampa("grass")[3]),
                ret(p, x + 14 + 4 * k, y + 22 + k % 2 * 2, PONTO, PONTO, rampa("rose")[4]);
    }

    // What a fire throws on the floor before it.
    static void brilho(Imagem& p, int x, int y, int parede) {
        // Five half ellipses lie over one another, the largest 80 pixels to each side and 60 deep,
        // the smallest 16 and 12. Each adds a faint layer, so the floor nearest the fire gets all
        // five and the rim one.
        const Cor8 quente = rampa("gold")[4];
        for (int anel = 5; anel > 0; --anel)
            for (int k = 0; k < anel * 12; k += PONTO) {
                // Half the width of the ellipse at depth k; k stays below anel * 12, so the root
                // never meets a negative number. Below, meia / 2 * 2 rounds down to whole art
                // pixels.
                const int meia = static_cast<int>(anel * 16 * std::sqrt(1 - std::pow(k / (anel * 12.0), 2)));
                const int de = std::max(TILE, x - meia / 2 * 2), ate = std::min(parede, x + meia / 2 * 2);
                ret(p, de, y + k, ate - de, PONTO, quente, 13);
            }
    }

    // `forca` becomes the alpha of the colour and must lie within 0 to 255: 256 would wrap round
    // to 0.
    static void ret(Imagem& p, int x, int y, int w, int h, Cor8 cor, int forca = 255) {
        cor.a = static_cast<uint8_t>(forca);
        p.colar(Imagem(w, h, cor), x, y);
    }

    // Throws unless the file holds a dictionary, so the constructor does not go on with half its
    // data.
    Valor tabela(const std::string& nome) const {
        const Valor v = json_ou_nulo(ler_arquivo(pacote_ + "/dados/" + nome + ".json").value_or(""));
        if (!v.eh_dic()) throw std::runtime_error("no table " + nome);
        return v;
    }

    // Reads the file anew at each call; keep the result when many tiles need it, as chao does with
    // the floor.
    Imagem coisa(std::string_view id) const {
        const auto i = ler_imagem(pacote_ + "/" + props_[id]["image"].texto());
        if (!i) throw std::runtime_error("no picture of " + std::string(id));
        return *i;
    }

    std::string pacote_;
    Valor props_, salas_;
};

// Paints a laid dungeon from its own data, to be looked at. Only the first tileset is used, later
// layers cover earlier ones, and sprites follow in the order of their list, standing on their foot
// as in mobiliada.
Imagem retrato(const Valor& m, const std::string& pacote) {
    const int w = static_cast<int>(m["w"].inteiro());
    Imagem p(w * TILE, static_cast<int>(m["h"].inteiro()) * TILE);
    const Valor& folha = m["tiles"]["tilesets"][0];
    const Imagem celulas = ler_imagem(pacote + "/" + folha["image"].texto()).value_or(Imagem());
    const int colunas = static_cast<int>(folha["cols"].inteiro());
    for (const Valor& camada : m["tiles"]["camadas"].elementos())
        for (size_t i = 0; i + 1 < camada["cells"].tamanho(); i += 2) {
            // `cells` is a flat list of pairs: the place in the map, then the tile counted from 1.
            // In a map 40 wide, place 85 is column 5 of row 2; tile 10 of a sheet with 8 columns
            // becomes n = 9, column 1 of row 1.
            const int onde = static_cast<int>(camada["cells"][i].inteiro());
            const int n = static_cast<int>(camada["cells"][i + 1].inteiro()) - 1;
            p.colar(celulas.recorte(n % colunas * TILE, n / colunas * TILE, TILE, TILE), onde % w * TILE,
                    onde / w * TILE);
        }
    for (const Valor& s : m["sprites"].elementos())
        if (const auto i = ler_imagem(pacote + "/" + s["image"].texto()))
            p.colar(*i, static_cast<int>(s["x"].inteiro()) - i->largura() / 2,
                    static_cast<int>(s["y"].inteiro()) - i->altura());
    return p;
}

// Reads the plans from `dados` and writes the finished table into the package, so the written
// plans stay untouched.
void assentar_masmorras(const Valor& coisas, const std::string& dados, const std::string& saida,
                        const std::string& mostra) {
    const Valor tabela = json_ou_nulo(ler_arquivo(dados + "/masmorras.json").value_or(""));
    const Valor prontas = dic();
    for (const auto& [id, m] : tabela["masmorras"].itens()) {
        // The error of one plan is passed on with the dungeon's id in front, and nothing is
        // written to the table.
        try {
            prontas.por(id, assentar_masmorra(m, coisas));
        } catch (const std::exception& erro) {
            throw std::runtime_error("dungeon " + std::string(id) + ": " + erro.what());
        }
        if (!mostra.empty())
            gravar_imagem(retrato(prontas[id], saida), mostra + "/masm_" + std::string(id) + ".png");
    }
    // The laid dungeons replace the plans under the same key; the table's other keys go out with
    // it as they are.
    if (!tabela.eh_dic() || !tabela.por("masmorras", prontas) ||
        !gravar_arquivo(saida + "/dados/masmorras.json", escrever_json(tabela)))
        throw std::runtime_error("cannot complete the table masmorras");
}

}  // namespace

// Ends with 2 when no package is named and with 1 on an exception, also one from the constructor
// of Salas. Words it does not know are passed over, and a repeated option counts by its last
// value.
int main(int argc, char** argv) try {
    std::string saida, mostra, dados = "dados";
    for (int i = 1; i < argc; ++i) {
        const std::string_view a = argv[i];
        if (a.starts_with("--saida=")) saida = a.substr(8);
        if (a.starts_with("--mostra=")) mostra = a.substr(9);
        if (a.starts_with("--dados=")) dados = a.substr(8);
    }
    if (saida.empty()) {
        std::fprintf(stderr, "usage: oficina_salas --saida=PACKAGE --dados=TABLES [--mostra=FOLDER]\n");
        return 2;
    }
    // The package must already hold its tables assets_catalog and interiors, and the pictures they
    // name.
    const Salas salas(saida);
    for (const auto& [chave, sala] : salas.todas().itens()) {
        // Without `piso` there is nothing to lay, and the room's picture is left as it is.
        if (!sala.tem("piso")) continue;
        if (!gravar_imagem(salas.chao(sala), saida + "/" + sala["base"].texto()))
            throw std::runtime_error("cannot write " + sala["base"].texto());
        if (!mostra.empty()) gravar_imagem(salas.mobiliada(sala), mostra + "/" + std::string(chave) + ".png");
    }
    assentar_masmorras(salas.coisas(), dados, saida, mostra);
    return 0;
} catch (const std::exception& erro) {
    std::fprintf(stderr, "[salas] %s\n", erro.what());
    return 1;
}
