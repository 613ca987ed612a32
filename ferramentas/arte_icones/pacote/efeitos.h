// The battle effects that receitas/efeitos*.txt describe.
#pragma once

#include <string>
#include <vector>

#include "ferramentas/arte_icones/desenho/efeitos.h"

namespace icones {

struct Efeito {
    std::string nome;  // FX_CUSTOM_BRUXO_MAO
    std::string receita;
    P2 ancora{0.5, 0.5};  // share of the frame at which the effect's point lies
    P2 caixa{0, 0};       // fixed size of the frames, 0 = as large as needed
    int vezes = 1;
    int volta = -1;  // where a long effect begins again
    int ms = 80;
};
std::vector<Efeito> ler_efeitos();
// All frames of one size, the effect's point at its share.
Sequencia desenhar(const Efeito& e);
// The entries of game.ultFx for all ultimates, ready to be put into that table.
std::string tabela_ult_fx();
std::string nome_do_quadro(const Efeito& e, size_t indice);

}  // namespace icones
