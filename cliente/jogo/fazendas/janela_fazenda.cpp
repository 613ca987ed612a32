// "Fazenda": a farm and who may work on it. Still to be built.
#include "cliente/jogo/fazendas/fazendas_cliente.h"
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/ui/kit.h"

void win_fazenda(JanelasHud&, Coluna& corpo) { kit::vazio(corpo, "Esta janela ainda está sendo feita."); }

void FazendasCliente::janela(const std::string& /*fazenda*/) {}

void FazendasCliente::listar_leiloes(JanelasHud& /*janelas*/, Coluna& /*em*/, const std::string& /*janela*/) {
}
