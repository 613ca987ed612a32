// The quest guide's picture of the land: what hangs together on foot, and where in a region one can stand.
#include <algorithm>
#include <functional>

#include "ferramentas/mapa/mundo/alcance.h"
#include "ferramentas/mapa/mundo/medidas.h"
#include "ferramentas/mapa/mundo/pedacos.h"
#include "ferramentas/mapa/mundo/tabelas.h"
#include "motor/arquivos/arquivos.h"
#include "motor/valores/json.h"

namespace {

constexpr int CASA = 4;  // tiles a cell; even, so that a cell has a tile at its centre
constexpr int MENOR_PARTE = 60;

// Walkable parts, numbered from 1 by size; specks are 0.
Grade<uint16_t> partes_por_tamanho(const Cenario& c) {
    const Partes todas(c);
    std::vector<int> ordem;
    for (size_t i = 1; i < todas.tamanho.size(); ++i)
        if (todas.tamanho[i] >= MENOR_PARTE) ordem.push_back(static_cast<int>(i));
    std::ranges::stable_sort(ordem, std::greater(), [&](int i) { return todas.tamanho[i]; });
    std::vector<uint16_t> novo(todas.tamanho.size());
    for (size_t i = 0; i < ordem.size(); ++i) novo[ordem[i]] = static_cast<uint16_t>(i + 1);
    Grade<uint16_t> r(LARGURA_MUNDO, ALTURA_MUNDO);
    for (size_t i = 0; i < r.dados().size(); ++i) r.dados()[i] = novo[todas.numero.dados()[i]];
    return r;
}

}  // namespace

void gravar_guia(const Cenario& c, const std::string& pasta) {
    const auto parte = partes_por_tamanho(c);
    const int tw = (LARGURA_MUNDO + CASA - 1) / CASA, th = (ALTURA_MUNDO + CASA - 1) / CASA;
    std::string comp;
    std::vector<std::string> terra(c.plano.regioes.size());
    for (int j = 0; j < th; ++j)
        for (int i = 0; i < tw; ++i) {
            std::vector<uint16_t> vistas;
            for (int y = 0; y < CASA; ++y)
                for (int x = 0; x < CASA; ++x)
                    if (const uint16_t p = parte.perto(i * CASA + x, j * CASA + y)) vistas.push_back(p);
            uint16_t mais = 0;
            for (const uint16_t p : vistas)
                if (std::count(vistas.begin(), vistas.end(), p) >
                    std::count(vistas.begin(), vistas.end(), mais))
                    mais = p;
            comp.append(reinterpret_cast<const char*>(&mais), 2);
            if (!mais) continue;
            const int cx = i * CASA + CASA / 2, cy = j * CASA + CASA / 2;
            bool firme = !c.tem(cx, cy, CONSTRUCAO);
            for (int y = -1; y <= 1; ++y)
                for (int x = -1; x <= 1; ++x) firme = firme && !c.fechado(cx + x, cy + y);
            for (const Lugar& l : c.plano.lugares)
                if (l.fazenda() && cx >= l.x && cy >= l.y && cx < l.x + l.w && cy < l.y + l.h) firme = false;
            const uint16_t registro[3] = {static_cast<uint16_t>(i), static_cast<uint16_t>(j), firme};
            terra[c.terreno.regiao.perto(cx, cy)].append(reinterpret_cast<const char*>(registro),
                                                         sizeof registro);
        }
    Valor por_regiao = dic();
    for (size_t i = 0; i < terra.size(); ++i) por_regiao.por(c.plano.regioes[i].id, base64(terra[i]));
    gravar_arquivo(pasta + "/guia.json.gz", comprimir_gzip(escrever_json(dic({{"CELL", CASA},
                                                                              {"tw", tw},
                                                                              {"th", th},
                                                                              {"comp16", true},
                                                                              {"comp", base64(comp)},
                                                                              {"terra", por_regiao}}))));
}
