/*
 * Counts findings by rule as they are reported and prints the first few at once; the totals and
 * the verdict wait for a closing call.
 */
#include "ferramentas/conferencia/achados.h"

#include <cstdio>

void Achados::falha(const std::string& regra, const std::string& onde) {
    if (++regras_[regra] <= MOSTRADOS) std::printf("%s: %s\n", regra.c_str(), onde.c_str());
}

bool Achados::concluir() const {
    for (const auto& [regra, quantos] : regras_)
        if (quantos > MOSTRADOS) std::printf("%s: %d in all\n", regra.c_str(), quantos);
    if (regras_.empty())
        std::printf("the game package is whole\n");
    else
        std::printf("%zu rules broken\n", regras_.size());
    return regras_.empty();
}
