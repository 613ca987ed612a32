// "Configuração do controle": which button of a gamepad does what. Still to be built.
#include "cliente/jogo/janelas/janelas.h"
#include "cliente/ui/kit.h"

void win_controle(JanelasHud&, Coluna& corpo) { kit::vazio(corpo, "Esta janela ainda está sendo feita."); }
