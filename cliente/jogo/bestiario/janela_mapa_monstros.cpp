// "Monstros por nível": which monsters live at which level. Still to be built.
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/ui/kit.h"

void win_mapa_monstros(JanelasHud&, Coluna& corpo) {
    kit::vazio(corpo, "Esta janela ainda está sendo feita.");
}
