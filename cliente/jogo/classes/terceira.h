// What other windows show of the third class.
#pragma once

class JanelasHud;
class No;

namespace terceira {

void aviso(JanelasHud& janelas, No& em);  // what it will be, or that he may take it now
void aba(JanelasHud& janelas, No& em);    // which ultimate lies in the slot
void botao_da_aura(JanelasHud& janelas, No& em);

}  // namespace terceira
