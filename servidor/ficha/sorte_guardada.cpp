/*
 * Keeps rows of drawn numbers for each hero and thing, hands them out in order and drops them once
 * the change is stored.
 */
#include "servidor/ficha/sorte_guardada.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "servidor/servidor.h"

namespace {

constexpr size_t SORTEIOS = 60;  // more than anything asks for

}  // namespace

Acaso sorte_guardada(Servidor& s, const Conexao::Ref& cx, const std::string& coisa) {
    const std::pair qual(cx->pers_id(), coisa);
    auto& da = s.sortes[qual];
    if (!da) da = std::make_shared<SorteGuardada>();
    // A new row is drawn only when the running change already uses all that are kept.
    if (da->em_uso == da->fila.size())
        std::ranges::generate(da->fila.emplace_back(SORTEIOS), [&s] { return s.acaso(); });
    const Acaso dela(da->fila[da->em_uso++]);
    s.banco.ao_desfazer([da] { --da->em_uso; });
    s.banco.depois_de_gravar([&s, da, qual] {
        da->fila.pop_front(), --da->em_uso;
        if (da->fila.empty()) s.sortes.erase(qual);
    });
    return dela;
}
