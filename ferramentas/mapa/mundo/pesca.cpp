// Where fish gather and where ore, timber and herbs are found. The rest of both tables (species, prices, the
// game with the rod) is written by hand in dados/; what this adds is only the places.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>

#include "ferramentas/arte_mundo/arte/catalogo.h"
#include "ferramentas/mapa/mundo/medidas.h"
#include "ferramentas/mapa/mundo/tabelas.h"
#include "motor/arquivos/arquivos.h"
#include "motor/valores/json.h"

namespace {

constexpr int ENTRE_CARDUMES = 8;  // tiles, or two schools lie side by side
constexpr int PROCURA = 40;        // how far a place may move to find its water

struct Cardume {
    std::string id, agua;  // "Mar", "Rio" or "Lago"
    int nivel = 1, x = 0, y = 0;
    std::string regiao;
};

// Players read "Linha lançada em …", "O cardume de … subiu" and, at sea, "… está FECHADO".
const char* nome_da_agua(const std::string& agua) {
    return agua == "Mar" ? "Alto-mar" : agua == "Rio" ? "Água corrente" : "Água mansa";
}
int raio(const std::string& agua) { return agua == "Mar" ? 4 : agua == "Rio" ? 2 : 3; }

// Whether fishermen can reach it: from a boat at sea, else from the bank.
bool serve(const Cenario& c, const std::string& agua, int x, int y) {
    const int r = raio(agua);
    for (int j = 0; j <= 1; ++j)
        for (int i = 0; i <= 1; ++i) {
            const Agua a = c.terreno.agua.perto(x + i, y + j);
            if (a == Agua::Seco || (a == Agua::Mar) != (agua == "Mar")) return false;
        }
    if (c.tem(x, y, PASSARELA)) return false;
    if (agua == "Mar")
        return c.terreno.molhado(x - 6, y) && c.terreno.molhado(x + 6, y) && c.terreno.molhado(x, y - 6) &&
               c.terreno.molhado(x, y + 6);
    int margem = 0;
    for (int j = -r - 1; j <= r + 1; ++j)
        for (int i = -r - 1; i <= r + 1; ++i)
            margem += std::hypot(i, j) <= r + 1.5 && !c.fechado(x + i, y + j);
    return margem >= 3;
}

// The nearest place that serves and keeps its distance from others.
bool assentar(const Cenario& c, const std::string& agua, const std::vector<std::pair<int, int>>& outros,
              int desde, int& x, int& y) {
    for (int r = desde; r <= PROCURA; ++r)
        for (int j = -r; j <= r; ++j)
            for (int i = -r; i <= r; ++i) {
                if (std::max(std::abs(i), std::abs(j)) != r || !serve(c, agua, x + i, y + j)) continue;
                const bool junto = std::any_of(outros.begin(), outros.end(), [&](const auto& o) {
                    return std::hypot(o.first - x - i, o.second - y - j) < ENTRE_CARDUMES;
                });
                if (junto) continue;
                x += i, y += j;
                return true;
            }
    return false;
}

Valor especies_para(const Valor& peixes, const std::string& agua, int nivel) {
    Valor quais = lista();
    for (const Valor& p : peixes.elementos()) {
        const int de = static_cast<int>(p["fishLevel"][0].real(1)),
                  ate = static_cast<int>(p["fishLevel"][1].real(60));
        if (p["material"].logico() == (agua != "Mar") && de <= nivel && ate >= nivel) quais.juntar(p["id"]);
    }
    return quais;
}

Valor escrita_a_mao(const std::string& arquivo) {
    const auto texto = ler_arquivo(arquivo);
    Valor v = texto ? json_ou_nulo(*texto) : Valor();
    return v.eh_dic() ? v : dic();
}

}  // namespace

void gravar_pesca(const Cenario& c, const std::string& saida, const std::string& dados) {
    std::map<std::string, std::vector<Cardume>> grupos;  // schools of one region and water share their places
    for (const Lugar& l : c.plano.lugares) {
        if (l.tipo != "pesca") continue;
        const size_t corte = l.nota.find(';'), numero = l.nota.find_last_of(' ');
        Cardume k{l.id,
                  l.nota.substr(0, corte),
                  std::atoi(l.nota.c_str() + numero),
                  l.x,
                  l.y,
                  "REG_" + l.id.substr(6, l.id.rfind('_') - 6)};
        grupos[k.regiao + k.agua].push_back(k);
    }
    const Valor tabela = escrita_a_mao(dados + "/fishing.json");
    Valor pontos = lista();
    for (auto& [nome, grupo] : grupos) {
        std::vector<std::pair<int, int>> lugares;
        for (Cardume& k : grupo) {
            if (assentar(c, k.agua, lugares, 0, k.x, k.y))
                lugares.push_back({k.x, k.y});
            else
                std::fprintf(stderr, "[mapa] no water for %s\n", k.id.c_str());
        }
        // There are more places than schools, so that one can move when its water is fished out.
        size_t cardumes = lugares.size() <= 2 ? lugares.size() : (lugares.size() * 2 + 2) / 3;
        for (size_t n = lugares.size(); n <= cardumes && n < 12; ++n) {
            auto [x, y] = lugares.front();
            if (!assentar(c, grupo.front().agua, lugares, ENTRE_CARDUMES, x, y)) break;
            lugares.push_back({x, y});
        }
        for (size_t i = 0; i < std::min(cardumes, grupo.size()); ++i) {
            const Cardume& k = grupo[i];
            Valor pool = lista();
            for (size_t n = i; n < lugares.size(); n += cardumes)
                pool.juntar(lista({lugares[n].first, lugares[n].second}));
            pontos.juntar(dic({{"id", k.id},
                               {"name", nome_da_agua(k.agua)},
                               {"region", k.regiao},
                               {"env", k.agua},
                               {"x", lugares[i].first},
                               {"y", lugares[i].second},
                               {"pool", pool},
                               {"radius", raio(k.agua)},
                               {"level", k.nivel},
                               {"minFishing", k.nivel},
                               {"species", especies_para(tabela["fish"], k.agua, k.nivel)}}));
        }
    }
    tabela.por("spots", pontos);
    gravar_arquivo(saida + "/dados/fishing.json", escrever_json(tabela));
}

void gravar_recursos(const Cenario& c, const std::string& saida, const std::string& dados) {
    const Valor tabela = escrita_a_mao(dados + "/resources.json");
    auto por = [&](const char* oficio, const char* tipo, const std::string& nome, int nivel) {
        const Valor grupo = tabela.dic_em(oficio), r = grupo.dic_em(nome);
        char id[32];
        std::snprintf(id, sizeof id, "ITM_%s_N%02d_v01", tipo, nivel);
        if (!r.tem("id")) r.por("id", id);
        if (!r.tem("level")) r.por("level", nivel);
        Valor nos = lista();
        for (int k = 0; k < 3; ++k)
            if (const auto* o = arte::recurso(tipo, nivel, k)) nos.juntar(o->id);
        r.por("nodes", nos);
    };
    for (const Faixa& f : c.plano.faixas)
        por("mining", "MIN", f.minerio, f.nivel), por("lumber", "MAD", f.madeira, f.nivel),
            por("herbs", "ERV", f.erva, f.nivel);
    gravar_arquivo(saida + "/dados/resources.json", escrever_json(tabela));
}
