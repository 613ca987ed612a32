#include "servidor/ficha/sorte_guardada.h"

#include <algorithm>
#include <deque>
#include <memory>
#include <unordered_map>
#include <vector>

#include "servidor/servidor.h"

namespace {

constexpr size_t SORTEIOS = 60;  // more than anything asks for

struct Sortes {
    static constexpr bool DO_PERSONAGEM = true;
    struct Da {
        std::deque<std::vector<double>> fila;  // what is drawn
        size_t em_uso = 0;                     // the first ones, by the change that is running
    };
    std::unordered_map<std::string, std::shared_ptr<Da>> das_coisas;
};

}  // namespace

Acaso sorte_guardada(Servidor& s, const Conexao::Ref& cx, const std::string& coisa) {
    auto& da = cx->estado<Sortes>().das_coisas[coisa];
    if (!da) da = std::make_shared<Sortes::Da>();
    if (da->em_uso == da->fila.size())
        std::ranges::generate(da->fila.emplace_back(SORTEIOS), [&s] { return s.acaso(); });
    const Acaso dela(da->fila[da->em_uso++]);
    s.banco.ao_desfazer([da] { --da->em_uso; });
    s.banco.depois_de_gravar([da] { da->fila.pop_front(), --da->em_uso; });
    return dela;
}
