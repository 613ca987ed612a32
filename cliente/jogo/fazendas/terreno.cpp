/*
 * Divides a farm into squares, counts what lives in each, and shows them as a grid of buttons
 * inside a border with a gate. quadras reads the farm's cells and the hero's animals into a list
 * ordered row by row, and the constructor relies on that order to find the neighbours of a square
 * and decide where fences stand. Each button keeps its own copy of its square, so the picture
 * shows the farm as it was when the control was built. A press changes nothing here: it hands the
 * square to the callback, and acting on it is up to the caller.
 */
#include "cliente/jogo/fazendas/terreno.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "cliente/base/estado.h"
#include "cliente/base/fontes.h"
#include "cliente/base/tela.h"
#include "cliente/ui/kit.h"
#include "comum/dados.h"
#include "comum/medidas.h"
#include "comum/ponto.h"
#include "comum/regras/fazendas/regras_cercado.h"

using namespace kit;

namespace {

// Pixels left free round the squares on each side, where the border and the gate are drawn.
constexpr double BEIRA = 10;

// A pen shows the icon of its most frequent animal, a field the last growth stage of its most
// frequent crop. Without stages the texture stays empty, which also keeps tamanho() - 1 from
// running below zero.
Textura figura_de(const Terreno::Quadra& q) {
    if (q.uso == Terreno::Uso::Cercado) return textura(frase("assets/figuras/%s/icone.png", q.quem));
    const Valor fases = dados().obter("farm")["crops"][q.quem]["stages"];
    return fases.vazio() ? Textura() : textura(fases[fases.tamanho() - 1].vista());
}

// One square: furrows, a pen with its fence, or what is built there.
class BotaoDeQuadra : public Botao {
  public:
    // The number shown follows the use: animals for a pen, plants for anything else. With none
    // there is no picture to look up.
    BotaoDeQuadra(const Terreno::Quadra& q, double lado, int cercas)
        : q_(q), quantos_(q.uso == Terreno::Uso::Cercado ? q.animais : q.plantas), cercas_(cercas) {
        por_minimo({lado, lado});
        if (quantos_ > 0) figura_ = figura_de(q);
    }

    void desenhar(Pintor& p) override {
        const Ret r = p.em_pixels(area());
        // Indexed by the value of Uso, so the colours in COR have to stay in the order of that
        // enum.
        const Cor cor = Terreno::COR[static_cast<int>(q_.uso)];
        p.ret(r, misturar(cor, BORDA, sobre() ? 0.05 : 0.22));
        // Held in a variable so that the clip lasts while the square is drawn: the last furrow and
        // the widened fence rails could otherwise spill over its edge.
        const auto g = p.recortado(r);
        if (q_.uso == Terreno::Uso::Plantacao)
            for (double y = r.y + 4; y < r.baixo(); y += 8)
                p.ret({r.x, y, r.w, 3}, Cor("#7a4a26").com_alfa(0.75));
        if (q_.uso == Terreno::Uso::Cercado) {
            const Ret lados[] = {{r.x, r.y, r.w, 3},
                                 {r.direita() - 3, r.y, 3, r.h},
                                 {r.x, r.baixo() - 3, r.w, 3},
                                 {r.x, r.y, 3, r.h}};
            // The order of lados must match the bits: 0 above, 1 right, 2 below, 3 left. A value
            // of 9 draws the rails above and to the left.
            for (int i = 0; i < 4; ++i)
                if (cercas_ >> i & 1) p.ret(lados[i].crescido(1), "#6b3d1c"), p.ret(lados[i], "#e0b070");
        }
        if (q_.uso == Terreno::Uso::Travada)
            escrever(p, "⌂", r, {.fonte = Fontes::texto(800), .tamanho = 20, .cor = "#c3cbe0"});
        if (figura_) {
            // Shrinks a picture to fit four fifths of the square but does not enlarge it. In a
            // square of 40 px one of 64 px is scaled by 0.5, and one of 16 px keeps its size.
            const double k = std::min({r.w * 0.8 / figura_.largura(), r.h * 0.8 / figura_.altura(), 1.0});
            p.imagem(figura_, Ret::ao_redor(r.meio() - Vec2(3, 2), figura_.tamanho() * k).arredondado());
        }
        if (quantos_ > 0)
            escrever(p, std::to_string(quantos_), Ret(r.x, r.baixo() - 14, r.w - 3, 14),
                     {.fonte = Fontes::texto(900),
                      .tamanho = 11,
                      .cor = BRANCO,
                      .contorno = BORDA,
                      .contorno_largura = 2.5},
                     Alinhar::Fim);
        p.contorno(r, sobre() ? Cor(OURO) : BORDA.com_alfa(0.35), sobre() ? 2 : 1);  // what a press changes
    }

  private:
    Terreno::Quadra q_;
    int quantos_, cercas_;  // bits: above, right, below, left
    Textura figura_;
};

std::string dizer_dela(const Terreno::Quadra& q, const std::string& predio) {
    if (q.uso == Terreno::Uso::Travada)
        return frase("Tem %s/poço: só plantação", predio.empty() ? "o prédio" : predio);
    if (q.uso == Terreno::Uso::Cercado)
        return frase("Cercado%s — tocar: virar plantação",
                     q.animais ? frase(" (%d %{animal|animais})", q.animais) : "");
    return frase("Plantação%s — tocar: virar cercado",
                 q.plantas ? frase(" (%d %{planta|plantas})", q.plantas) : "");
}

}  // namespace

// Settles the use of every square first, as the later passes over plants and animals depend on it
// when they choose what to show.
std::vector<Terreno::Quadra> Terreno::quadras(const Valor& f) {
    const auto g = RegrasCercado::grade(f["kind"].vista(), f["size"].real());
    if (!g) return {};
    std::vector<Quadra> r(static_cast<size_t>(g->n) * g->n);
    std::vector<std::map<std::string, int>> quem(r.size());
    // Turns a tile of the land into an index in the list. With squares of 8 tiles, 3 to a side,
    // tile 17 falls in column 2; tile 30 would give 3 and is held at 2, so nothing lands outside
    // the list.
    const auto em = [&](double i, double j) -> size_t {
        const int x = std::clamp(static_cast<int>(i / g->lado), 0, g->n - 1),
                  y = std::clamp(static_cast<int>(j / g->lado), 0, g->n - 1);
        return static_cast<size_t>(y * g->n + x);
    };
    for (int y = 0; y < g->n; ++y)
        for (int x = 0; x < g->n; ++x) {
            Quadra& q = r[static_cast<size_t>(y * g->n + x)];
            q.canto = {x, y};
            const std::string k = q.canto.chave();
            // A locked square stays locked whatever the farm has stored for it, and one without an
            // entry counts as a field.
            q.uso = g->presas.contains(k)                  ? Uso::Travada
                    : f["quadras"][k].vista() == "cercado" ? Uso::Cercado
                                                           : Uso::Plantacao;
        }
    std::set<std::pair<size_t, std::string>> contadas;  // most plants lie on several tiles
    for (const auto& [onde, c] : f["cells"].itens()) {
        const auto canto = Quina::ler(onde);
        if (!canto || !(c["crop"].eh_texto() || c.tem("parte"))) continue;
        const size_t i = em(canto->i, canto->j);
        // A cell that is part of a larger plant is counted under that plant's key, any other under
        // its own. A 2×2 plant inside one square thus adds 1, while one that lies across two
        // squares adds 1 to each.
        if (contadas.emplace(i, c["parte"].texto(onde)).second) ++r[i].plantas;
        if (r[i].uso == Uso::Plantacao && c["crop"].eh_texto()) ++quem[i][c["crop"].texto()];
    }
    for (const Valor& a : estado().character["animals"].elementos()) {
        if (a["home"] != f["id"] || !a["x"].eh_numero()) continue;
        // Animals are placed in pixels of the world and the farm in tiles: one standing at tile 12
        // on a farm that begins at 10 is on tile 2 of the land.
        const Vec2 tile = ponto_de(a) / TILE - ponto_de(f);
        const size_t i = em(tile.x, tile.y);
        ++r[i].animais;
        // Animals that stand in a field are counted but do not influence which picture it gets.
        if (r[i].uso == Uso::Cercado) ++quem[i][a["cid"].texto()];
    }
    // On a tie the name that sorts first wins, because the map is ordered and max_element keeps
    // the first of equals.
    for (size_t i = 0; i < r.size(); ++i)
        if (!quem[i].empty())
            r[i].quem = std::ranges::max_element(quem[i], {}, [](const auto& q) { return q.second; })->first;
    return r;
}

Terreno::Terreno(const Valor& f, double lado, bool pode, std::function<void(const Quadra&)> ao_tocar)
    : porteira_(f["porteira"].texto("baixo")) {
    const std::vector<Quadra> todas = quadras(f);
    const auto grade = RegrasCercado::grade(f["kind"].vista(), f["size"].real());
    const std::string predio = grade ? grade->predio : "";
    // The side of the grid is the root of the number of squares: 9 give 3. A plot without squares
    // gives 1, so the control keeps a sensible size while no button is made.
    g_ = std::max(1, static_cast<int>(std::lround(std::sqrt(static_cast<double>(todas.size())))));
    por_minimo(Vec2(1, 1) * (g_ * lado + 2 * BEIRA));
    // Beyond the edge of the farm there is no pen, so a pen at the border gets its fence there
    // too.
    const auto cercado = [&](int x, int y) {
        return x >= 0 && y >= 0 && x < g_ && y < g_ &&
               todas[static_cast<size_t>(y * g_ + x)].uso == Uso::Cercado;
    };
    for (const Quadra& q : todas) {
        const auto [x, y] = q.canto;
        // A bit is set where the neighbour is not a pen, so adjoining pens merge into one
        // enclosure. A pen whose sole pen neighbour is on the right gets 1 + 4 + 8 = 13.
        const int cercas = (!cercado(x, y - 1)) | (!cercado(x + 1, y)) << 1 | (!cercado(x, y + 1)) << 2 |
                           (!cercado(x - 1, y)) << 3;
        auto& b = criar<BotaoDeQuadra>(q, lado, cercas);
        b.por_lugar({BEIRA + x * lado, BEIRA + y * lado, lado, lado});
        b.por_ativo(pode && q.uso != Uso::Travada);
        b.por_dica(dizer_dela(q, predio));
        // Both are captured by value, since the list of squares ends with this constructor and the
        // button lives on.
        b.apertou.ligar([ao_tocar, q] { ao_tocar(q); });
    }
}

void Terreno::desenhar(Pintor& p) {
    const Ret r = area();
    caixa_em_degraus(p, r, 2, BORDA);
    borda_em_degraus(p, r.crescido(-2), 1, "#8a5a30", BEIRA - 4);
    // Open where one comes in, between two posts.
    const bool em_pe = porteira_ == "esq" || porteira_ == "dir";
    // The gate is 40 px long, in the middle of its side and as thick as the margin. Any word other
    // than esq, dir or cima puts it at the bottom.
    const double a = em_pe ? (porteira_ == "dir" ? r.w - BEIRA : 0) : r.w / 2 - 20,
                 b = em_pe ? r.h / 2 - 20 : (porteira_ == "cima" ? 0 : r.h - BEIRA);
    p.ret(em_pe ? Ret(a, b, BEIRA, 40) : Ret(a, b, 40, BEIRA), "#7fbf5a");
    for (const double d : {-2.0, 38.0})
        p.ret(em_pe ? Ret(a - 2, b + d, BEIRA + 4, 5) : Ret(a + d, b - 2, 5, BEIRA + 4), "#e0b070");
}
