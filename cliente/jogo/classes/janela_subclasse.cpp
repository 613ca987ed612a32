// "Escolha a subclasse": what the hero becomes at his first crossroads. Still to be built.
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/ui/kit.h"

void win_subclasse(JanelasHud&, Coluna& corpo) { kit::vazio(corpo, "Esta janela ainda está sendo feita."); }
