// "Social": friends, party, guild, and who is near. Still to be built.
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/ui/kit.h"

void win_social(JanelasHud&, Coluna& corpo) { kit::vazio(corpo, "Esta janela ainda está sendo feita."); }
