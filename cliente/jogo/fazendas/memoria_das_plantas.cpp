/*
 * Holds a copy of each farm's cells with the time it was stored, read from a JSON file at the
 * start and written back on request. What is handed in or out is cloned, so later changes to a
 * live farm do not reach the memory. Old entries are dropped after reading and before writing.
 */
#include "cliente/jogo/fazendas/memoria_das_plantas.h"

#include <algorithm>
#include <vector>

#include "comum/duracao.h"
#include "comum/js.h"
#include "motor/arquivos/arquivos.h"
#include "motor/valores/json.h"

namespace {

constexpr const char* ARQUIVO = "fazendas_cache.json";
constexpr size_t FAZENDAS = 200;
constexpr double DURA_MS = SEMANA_MS;

}  // namespace

MemoriaDasPlantas::MemoriaDasPlantas() {
    // A missing or unreadable file leaves the memory empty.
    const Valor lido = json_ou_nulo(ler_arquivo(no_usuario(ARQUIVO)).value_or(""));
    if (lido.eh_dic()) tudo_ = lido;
    podar();
}

Valor MemoriaDasPlantas::de(const std::string& fazenda) const { return tudo_[fazenda]["cells"].clonar(); }

void MemoriaDasPlantas::guardar(const std::string& fazenda, const Valor& cells) {
    const Valor plantas = dic();
    // Tiles that merely point to a corner are left out, as the crop under the corner implies them.
    for (const auto& [onde, c] : cells.itens())
        if (!c.tem("parte")) plantas.por(onde, c.clonar());
    tudo_.por(fazenda, dic({{"t", JS::agora()}, {"cells", plantas}}));
    nova_ = true;
}

void MemoriaDasPlantas::gravar() {
    if (!nova_) return;
    nova_ = false;
    podar();
    gravar_arquivo(no_usuario(ARQUIVO), escrever_json(tudo_));
}

// The oldest go first.
void MemoriaDasPlantas::podar() const {
    std::vector<std::pair<double, std::string>> l;
    for (const auto& [id, f] : tudo_.itens()) l.emplace_back(f["t"].real(), id);
    std::ranges::sort(l, std::greater());
    // Newest first, so the index alone tells which entries exceed the 200; those older than a week
    // go in any case.
    for (size_t i = 0; i < l.size(); ++i)
        if (i >= FAZENDAS || l[i].first < JS::agora() - DURA_MS) tudo_.tirar(l[i].second);
}
