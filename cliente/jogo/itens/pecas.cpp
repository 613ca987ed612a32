#include "cliente/jogo/itens/pecas.h"

#include "cliente/base/estado.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "comum/frase.h"
#include "comum/js.h"

std::vector<PecaDoHeroi> pecas_do_heroi(const std::function<bool(const Valor& it)>& serve) {
    const Valor& ch = estado().character;
    std::vector<PecaDoHeroi> r;
    const auto ver = [&](std::string ref, std::string onde, const Valor& it) {
        if (JS::v(it["id"]) && serve(it)) r.push_back({std::move(ref), std::move(onde), it});
    };
    for (const auto& [lugar, id] : ch["equipment"].itens())
        ver(frase("eq:%s", lugar), nome_do_lugar(lugar),
            dic({{"id", id}, {"qty", 1}, {"meta", ch["equipMeta"][lugar]}}));
    const Valor& bolsa = ch["inventory"];
    for (size_t i = 0; i < bolsa.tamanho(); ++i) ver(frase("inv:%s", i), "mochila", bolsa[i]);
    return r;
}
