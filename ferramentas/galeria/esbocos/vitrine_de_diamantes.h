// The window "shopping": each of its tabs is a function of its own.
#pragma once

#include "ferramentas/galeria/esbocos/esbocos.h"

void aba_passe(JanelasHud& janelas, Coluna& corpo);
