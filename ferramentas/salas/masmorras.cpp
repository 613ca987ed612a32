#include "ferramentas/salas/masmorras.h"

#include <algorithm>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <vector>

#include "ferramentas/arte_mundo/arte/folhas.h"

namespace {

constexpr int TILE = 32;
constexpr int TOPO = 5 * arte::COLUNAS;  // first of three cells of the rock's top
constexpr int TOPOS = 3, TUDO = 15;
constexpr int LISOS = 4, LISO = 7;      // cells of bare floor, and how many tiles of ten are surely bare
constexpr uint32_t ENTRE_ENFEITES = 5;  // of so many places at a wall, one holds something

struct Lugar {
    int x = -1, y = -1;
};

class Planta {
  public:
    explicit Planta(const Valor& linhas) {
        for (const Valor& l : linhas.elementos()) linhas_.push_back(l.texto());
        for (const std::string& l : linhas_)
            if (l.size() != linhas_.front().size()) throw std::runtime_error("rows of different length");
        if (linhas_.empty()) throw std::runtime_error("no plan");
    }

    int w() const { return static_cast<int>(linhas_.front().size()); }
    int h() const { return static_cast<int>(linhas_.size()); }
    char em(int x, int y) const {
        return x < 0 || y < 0 || x >= w() || y >= h()
                   ? '#'
                   : linhas_[static_cast<size_t>(y)][static_cast<size_t>(x)];
    }
    bool rocha(int x, int y) const { return em(x, y) == '#'; }

    // Rock rises at a corner with rock all round; its face takes the lowest row.
    bool alto(int x, int y) const {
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
        int x0 = c.x, x1 = c.x, y0 = c.y, y1 = c.y;
        const auto livre = [&](int ax, int ay, int bx, int by) {
            for (int y = ay; y <= by; ++y)
                for (int x = ax; x <= bx; ++x)
                    if (rocha(x, y) || em(x, y) == 'G') return false;
            return true;
        };
        for (bool cresceu = true; cresceu;) {
            cresceu = false;
            if (livre(x0 - 1, y0, x0 - 1, y1)) --x0, cresceu = true;
            if (livre(x1 + 1, y0, x1 + 1, y1)) ++x1, cresceu = true;
            if (livre(x0, y0 - 1, x1, y0 - 1)) --y0, cresceu = true;
            if (livre(x0, y1 + 1, x1, y1 + 1)) ++y1, cresceu = true;
        }
        return dic({{"x0", x0 * TILE}, {"y0", y0 * TILE}, {"x1", (x1 + 1) * TILE}, {"y1", (y1 + 1) * TILE}});
    }

  private:
    std::vector<std::string> linhas_;
};

uint32_t sorte(int x, int y) {
    uint32_t s = static_cast<uint32_t>(x) * 374761393U + static_cast<uint32_t>(y) * 668265263U;
    s = (s ^ (s >> 13)) * 1274126177U;
    return s ^ (s >> 16);
}

// Things that somebody left along the walls, out of everybody's way.
void enfeitar(const Planta& p, const Valor& escritos, const Valor& coisas, const Valor& m) {
    std::vector<Valor> quais;
    for (const Valor& e : escritos.elementos()) {
        if (e.eh_texto()) quais.push_back(coisas[e.vista()]);
        for (const Valor& um : e.elementos()) quais.push_back(coisas[um.vista()]);
    }
    std::erase_if(quais, [](const Valor& c) { return !c.tem("image"); });
    const Valor sprites = lista(), paredes = lista();
    for (int y = 0; y < p.h() && !quais.empty(); ++y)
        for (int x = 0; x < p.w(); ++x) {
            const uint32_t s = sorte(x + 500, y);
            if (s % ENTRE_ENFEITES || p.em(x, y) != '.' || !p.rocha(x, y - 1) || p.rocha(x - 1, y) ||
                p.rocha(x + 1, y))
                continue;
            if (p.em(x, y + 1) != '.' || p.em(x, y + 2) != '.') continue;
            const Valor& c = quais[s / ENTRE_ENFEITES % quais.size()];
            const int px = x * TILE + TILE / 2, py = (y + 1) * TILE - 6,
                      meia = static_cast<int>(c["width"].real(TILE)) / 2 - 4;
            sprites.juntar(dic({{"image", c["image"]}, {"x", px}, {"y", py}}));
            paredes.juntar(lista({px - meia, y * TILE, px + meia, py}));
        }
    m.por("sprites", sprites), m.por("blocks", paredes);
}

Valor ponto(Lugar l) { return dic({{"x", l.x * TILE + TILE / 2}, {"y", l.y * TILE + TILE / 2}}); }

// Three layers: floor everywhere, rock, and the faces that hang from rock into the tile below.
Valor tiles(const Planta& p, const std::string& folha) {
    const Valor chao = lista(), rocha = lista(), face = lista();
    const auto por = [&](const Valor& camada, int x, int y, int celula) {
        if (y < p.h()) camada.juntar(y * p.w() + x), camada.juntar(celula + 1);
    };
    for (int y = 0; y < p.h(); ++y)
        for (int x = 0; x < p.w(); ++x) {
            const int s = static_cast<int>(sorte(x, y) % 1000);
            const int caso =
                p.alto(x, y) + 2 * p.alto(x + 1, y) + 4 * p.alto(x, y + 1) + 8 * p.alto(x + 1, y + 1);
            if (caso == TUDO) {
                por(rocha, x, y, TOPO + s % TOPOS);
                continue;
            }
            por(chao, x, y, s % 10 < LISO ? s % LISOS : s % arte::COLUNAS);
            if (!caso) continue;
            const auto coluna = static_cast<int>(std::ranges::find(arte::CASOS, caso) - arte::CASOS.begin());
            const int linha = 1 + s / arte::COLUNAS % 2 * 2;
            por(rocha, x, y, linha * arte::COLUNAS + coluna);
            por(face, x, y + 1, (linha + 1) * arte::COLUNAS + coluna);
        }
    return dic(
        {{"tam", TILE},
         {"tilesets", lista({dic({{"image", folha}, {"first", 1}, {"cols", arte::COLUNAS}})})},
         {"camadas", lista({dic({{"cells", chao}}), dic({{"cells", face}}), dic({{"cells", rocha}})})}});
}

}  // namespace

Valor assentar_masmorra(const Valor& escrita, const Valor& coisas) {
    const Planta p(escrita["planta"]);
    const Valor m = dic();
    for (const auto& [chave, valor] : escrita.itens())
        if (chave != "planta" && chave != "bando" && chave != "enfeites") m.por(chave, valor);
    m.por("casa", TILE), m.por("w", p.w()), m.por("h", p.h());
    m.por("tiles", tiles(p, "assets/masmorras/" + escrita["id"].texto() + ".png"));

    const Valor solido = lista();
    for (int y = 0; y < p.h(); ++y) {
        std::string linha;
        for (int x = 0; x < p.w(); ++x) linha += p.rocha(x, y) ? '#' : '.';
        solido.juntar(linha);
    }
    m.por("solid", solido);

    const Valor portao = lista();
    for (const Lugar l : p.achar('G')) portao.juntar(lista({l.x, l.y}));
    m.por("portao", dic({{"casas", portao}}));
    const Lugar chefe = p.unico('C');
    m.por("spawn", ponto(p.unico('E'))), m.por("chefePos", ponto(chefe)), m.por("arena", p.salao(chefe));

    enfeitar(p, escrita["enfeites"], coisas, m);

    const Valor monstros = lista();
    for (size_t i = 0; i < escrita["bando"].tamanho(); ++i)
        for (const Lugar l : p.achar(static_cast<char>('a' + i))) {
            const Valor um = ponto(l);
            um.fundir(escrita["bando"][i]);
            monstros.juntar(um);
        }
    m.por("monstros", monstros);

    if (const Valor& escuro = escrita["escuridao"]; escuro.eh_dic()) {
        const Valor fogueira = ponto(p.unico('F')), vendedor = ponto(p.unico('V'));
        fogueira.por("raio", 5 * TILE), vendedor.por("nome", "Ghorn");
        escuro.por("fogueira", fogueira), escuro.por("vendedor", vendedor);
    }
    return m;
}
