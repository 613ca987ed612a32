#include "ferramentas/mapa/mundo/pessoas.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "ferramentas/arte_mundo/arte/receitas.h"
#include "ferramentas/mapa/mundo/medidas.h"
#include "motor/arquivos/arquivos.h"
#include "motor/valores/json.h"

namespace {

// Who stands where, and what stands before him.
class Vista {
  public:
    explicit Vista(Cenario& c) : c_(c), por_tile_(LARGURA_MUNDO / LADO, ALTURA_MUNDO / LADO) {
        for (const Coisa& k : c.coisas)
            if (!k.objeto->deitado) celula(k.x, k.y).push_back(&k);
    }

    bool serve(const Figura& f, int x, int y) const { return !apertado(f, x, y) && !escondido(x, y); }

    // The nearest free tile from which one still sees the old place.
    void achar_lugar(Figura& f) const {
        constexpr int LONGE = 7;
        const int tx = f.x / PONTOS_TILE, ty = f.y / PONTOS_TILE;
        double menor = LONGE;
        std::pair<int, int> onde{f.x, f.y};
        for (int j = -LONGE; j <= LONGE; ++j)
            for (int i = -LONGE; i <= LONGE; ++i) {
                const double longe = std::hypot(i, j * 1.2);
                if (longe >= menor || !aberto(tx + i, ty + j) || !serve(f, pe_x(tx + i), pe_y(ty + j)))
                    continue;
                menor = longe, onde = {pe_x(tx + i), pe_y(ty + j)};
            }
        f.x = onde.first, f.y = onde.second;
    }

  private:
    static constexpr int LADO = 8;                   // tiles of a cell
    static constexpr int LARGURA = 11, ALTURA = 20;  // of a body, in art pixels

    std::vector<const Coisa*>& celula(int x, int y) {
        const int i = std::clamp(x / PONTOS_TILE / LADO, 0, por_tile_.largura() - 1),
                  j = std::clamp(y / PONTOS_TILE / LADO, 0, por_tile_.altura() - 1);
        return por_tile_.em(i, j);
    }

    // Room to stand and to be spoken to from one side at least.
    bool aberto(int tx, int ty) const {
        return !c_.fechado(tx, ty) && !c_.fechado(tx, ty + 1) && !c_.tem(tx, ty, PASSARELA | ESCADA) &&
               (!c_.fechado(tx - 1, ty) || !c_.fechado(tx + 1, ty));
    }

    bool apertado(const Figura& eu, int x, int y) const {
        return std::any_of(c_.figuras.begin(), c_.figuras.end(), [&](const Figura& f) {
            if (&f == &eu) return false;
            const int dx = std::abs(f.x - x), dy = std::abs(f.y - y);
            if (f.decor && eu.decor) return dx < 24 && dy < 36;  // a crowd may be a crowd
            return f.porta() ? dx < 48 && dy < 40 : dx < 40 && dy < 52;
        });
    }

    // A quarter of him lies behind something, or he seems to stand on a lamp.
    bool escondido(int x, int y) const {
        int coberto = 0;
        const int i0 = x / PONTOS_TILE / LADO, j0 = y / PONTOS_TILE / LADO;
        for (int j = j0 - 1; j <= j0 + 1; ++j)
            for (int i = i0 - 1; i <= i0 + 1; ++i) {
                if (!por_tile_.dentro(i, j)) continue;
                for (const Coisa* k : por_tile_.em(i, j)) {
                    if (k->y <= y) continue;
                    coberto += pontos_cobertos(*k, x, y);
                    if (em_cima(*k, x, y)) return true;
                }
            }
        return coberto * 4 > LARGURA * ALTURA;
    }

    static const arte::Quadro& figura(const Coisa& k) {
        return arte::pecas()[static_cast<size_t>(k.objeto - arte::objetos().data())].dia;
    }

    // His feet meet the top of something narrow.
    static bool em_cima(const Coisa& k, int x, int y) {
        const int topo = k.y - 2 * figura(k).pe.y;
        return k.objeto->pegada_l == 1 && std::abs(k.x - x) < PONTOS_TILE / 2 && std::abs(topo - y) <= 12;
    }

    static int pontos_cobertos(const Coisa& k, int x, int y) {
        const arte::Quadro& q = figura(k);
        const int px = (x - k.x) / 2 + q.pe.x,
                  py = (y - k.y) / 2 + q.pe.y;  // his feet in the thing's picture
        if (px + LARGURA < 0 || px - LARGURA > q.largura() || py < 0) return 0;
        int n = 0;
        for (int j = py - ALTURA + 1; j <= py; ++j)
            for (int i = px - LARGURA / 2; i <= px + LARGURA / 2; ++i) n += q.em(i, j) != arte::nada;
        return n;
    }

    Cenario& c_;
    Grade<std::vector<const Coisa*>> por_tile_;
};

// In how many of the places round a tile even the weakest monsters are too strong for a hero of that level.
int vizinhos_fortes(const Cenario& c, int x, int y, int nivel) {
    int n = 0;
    for (const int raio : {0, 10, 20})
        for (int k = 0; k < 8; ++k) {
            const double angulo = k * 3.14159265 / 4;
            const int i = x + static_cast<int>(std::lround(std::cos(angulo) * raio)),
                      j = y + static_cast<int>(std::lround(std::sin(angulo) * raio));
            n += !c.fechado(i, j) && c.regiao(i, j).nivel_min > nivel + MAIS_FORTE_NA_MISSAO;
        }
    return n;
}

// The scene of that name to which a quest sends heroes of a level: near to a town, in one region or in any, and rather
// farther than among monsters who are too strong.
const CenaMontada* cena_para(const Cenario& c, std::string_view nome, std::string_view regiao,
                             const Vila& vila, int nivel) {
    constexpr double POR_VIZINHO = 12;  // tiles
    const CenaMontada* melhor = nullptr;
    double menor = 0;
    for (const CenaMontada& k : c.cenas) {
        if (k.nome != nome || (!regiao.empty() && c.regiao(k.x, k.y).id != regiao)) continue;
        const double preco =
            std::hypot(k.x - vila.x, k.y - vila.y) + POR_VIZINHO * vizinhos_fortes(c, k.x, k.y, nivel);
        if (!melhor || preco < menor) melhor = &k, menor = preco;
    }
    return melhor;
}

// A goal that names a scene leads to it, wherever the plan has put it.
void achar_cenas(const Cenario& c, const Valor& missao, const Valor& quem_da) {
    for (const Valor& e : missao["etapas"].elementos())
        for (const Valor& o : e["objetivos"].elementos()) {
            const Vila* vila = c.plano.vila((o.tem("perto") ? o["perto"] : quem_da["cidade"]).vista());
            if (!o.tem("cena") || !vila) continue;
            const CenaMontada* la = cena_para(c, o["cena"].vista(), o["regiao"].vista(), *vila,
                                              static_cast<int>(missao["nivel"].real(1)));
            if (!la)
                throw std::runtime_error("quest " + missao["id"].texto() +
                                         " leads to a scene that is nowhere: " + o["cena"].texto());
            o.por("ponto", lista({la->x, la->y}));
        }
}

}  // namespace

void dar_lugar_a_todos(Cenario& c) {
    const Vista vista(c);
    // Passers-by make room first, those whom quests send people to last.
    const auto peso = [](const Figura& f) { return f.decor ? 0 : f.missao.empty() ? 1 : 2; };
    for (int vez = 0; vez <= 2; ++vez)
        for (Figura& f : c.figuras)
            if (peso(f) == vez && !f.porta() && !f.so_rotulo && !vista.serve(f, f.x, f.y))
                vista.achar_lugar(f);
}

void completar_missoes(const Cenario& c, const std::string& saida, const std::string& dados) {
    const Valor tabela = json_ou_nulo(ler_arquivo(dados + "/quests.json").value_or(""));
    if (!tabela.eh_dic()) throw std::runtime_error("cannot read the table quests in " + dados);
    for (const Figura& f : c.figuras) {
        if (f.missao.empty()) continue;
        const auto vila = std::ranges::find(c.plano.vilas, f.regiao, &Vila::id);
        if (vila == c.plano.vilas.end()) continue;
        const Valor pessoa = tabela.dic_em("npcs").dic_em(f.missao);
        pessoa.por("nome", f.nome), pessoa.por("cid", f.cid), pessoa.por("cidade", f.regiao);
        // Tiles from the town's point, as the game finds the person again.
        pessoa.por("dx", f.x / PONTOS_TILE - vila->x), pessoa.por("dy", f.y / PONTOS_TILE - vila->y);
    }
    for (const Valor& m : tabela["quests"].elementos()) achar_cenas(c, m, tabela["npcs"][m["npc"].vista()]);
    gravar_arquivo(saida + "/dados/quests.json", escrever_json(tabela));
}
