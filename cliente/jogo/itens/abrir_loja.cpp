// Opens the counter's window until the counters themselves are built; their own function takes its place.
#include "cliente/jogo/itens/abas.h"
#include "cliente/jogo/janelas/janelas.h"

__attribute__((weak)) void abrir_loja(JanelasHud& janelas, std::string loja, std::string regiao,
                                      std::string aba, std::string nome) {
    auto& b = janelas.estado<Balcao>();
    b = {std::move(loja), std::move(regiao), std::move(nome), aba.empty() ? "comprar" : std::move(aba), {}};
    janelas.abrir("shop");
}
