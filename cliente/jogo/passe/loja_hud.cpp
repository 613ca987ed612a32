// "Loja": what diamonds buy. Still to be built.
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/ui/kit.h"

void win_shopping(JanelasHud&, Coluna& corpo) { kit::vazio(corpo, "Esta janela ainda está sendo feita."); }
