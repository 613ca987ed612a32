#include "ferramentas/mapa/mundo/pessoas.h"

#include <algorithm>
#include <stdexcept>

#include "ferramentas/mapa/mundo/medidas.h"
#include "motor/arquivos/arquivos.h"
#include "motor/valores/json.h"

void gravar_quem_da_missoes(const Cenario& c, const std::string& saida, const std::string& dados) {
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
    gravar_arquivo(saida + "/dados/quests.json", escrever_json(tabela));
}
