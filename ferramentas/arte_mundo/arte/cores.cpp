#include "ferramentas/arte_mundo/arte/cores.h"

#include <array>

#include "ferramentas/base/paleta.h"

namespace arte {

namespace {

struct Tabela {
    std::array<Cor, TINTAS> escura{};
    std::array<Cor8, TINTAS + 1> valor{};  // the last one is transparent

    Tabela() {
        Cor n = 0;
        for (const Rampa& r : paleta())
            for (size_t i = 0; i < r.cores.size() && n < TINTAS; ++i, ++n) {
                escura[n] = static_cast<Cor>(i ? n - 1 : n);
                valor[n] = r.cores[i];
            }
    }
};
const Tabela tabela;

}  // namespace

Cor mais_escura(Cor c) { return c < 0 ? c : tabela.escura[c]; }
Cor8 cor8(Cor c) { return tabela.valor[c < 0 ? static_cast<Cor>(TINTAS) : c]; }

}  // namespace arte
