// "Loja": the counter of somebody who trades or serves. Still to be built.
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/ui/kit.h"

void win_loja(JanelasHud&, Coluna& corpo) { kit::vazio(corpo, "Esta janela ainda está sendo feita."); }
