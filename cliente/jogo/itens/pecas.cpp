/*
 * Collects the hero's worn and carried things that pass a test, and shows them as a grid from
 * which one is picked. Each gets a `ref` made of its source and place, which `escolher_peca` uses
 * to find the earlier choice again in a fresh list.
 */
#include "cliente/jogo/itens/pecas.h"

#include <algorithm>

#include "cliente/base/estado.h"
#include "cliente/jogo/itens/texto_de_item.h"
#include "cliente/ui/kit.h"
#include "comum/frase.h"
#include "comum/js.h"

// The count is left out: piles of 3 and 8 of one thing are the same.
bool mesma_coisa(const Valor& a, const Valor& b) { return a["id"] == b["id"] && a["meta"] == b["meta"]; }

std::vector<PecaDoHeroi> pecas_do_heroi(const std::function<bool(const Valor& it)>& serve) {
    const Valor& ch = estado().character;
    std::vector<PecaDoHeroi> r;
    const auto ver = [&](std::string ref, std::string onde, const Valor& it) {
        if (JS::v(it["id"]) && serve(it)) r.push_back({std::move(ref), std::move(onde), it});
    };
    // Worn things are stored as bare ids with their meta elsewhere, so they are given the shape of
    // a bag entry.
    for (const auto& [lugar, id] : ch["equipment"].itens())
        ver(frase("eq:%s", lugar), nome_do_lugar(lugar),
            dic({{"id", id}, {"qty", 1}, {"meta", ch["equipMeta"][lugar]}}));
    const Valor& bolsa = ch["inventory"];
    for (size_t i = 0; i < bolsa.tamanho(); ++i) ver(frase("inv:%s", i), "mochila", bolsa[i]);
    return r;
}

PecaDoHeroi escolher_peca(No& em, const std::vector<PecaDoHeroi>& pecas, PecaDoHeroi& escolhida,
                          std::function<void()> ao_escolher) {
    if (pecas.empty()) return {};
    auto qual = std::ranges::find(pecas, escolhida.ref, &PecaDoHeroi::ref);
    // Places shift. If the thing chosen at inv:3 now lies at inv:0, the choice follows it; if it
    // is gone, whatever holds the old `ref` is taken, else the first.
    if (!escolhida.it.nulo() && (qual == pecas.end() || qual->it != escolhida.it))
        if (const auto la = std::ranges::find(pecas, escolhida.it, &PecaDoHeroi::it); la != pecas.end())
            qual = la;
    escolhida = qual == pecas.end() ? pecas.front() : *qual;
    for (const bool vestida : {true, false}) {
        if (std::ranges::find(pecas, vestida, &PecaDoHeroi::vestida) == pecas.end()) continue;
        kit::h4(em, vestida ? "EQUIPADO" : "NA MOCHILA");
        auto& grade = em.criar<Fluxo>(5);
        for (const PecaDoHeroi& p : pecas) {
            if (p.vestida() != vestida) continue;
            // `escolhida` is held by reference and must outlive the slots.
            kit::slot_item(grade, p.it, 48, [&escolhida, ao_escolher, p] {
                escolhida = p;
                ao_escolher();
            }).escolhido = p.ref == escolhida.ref;
        }
    }
    return escolhida;
}
