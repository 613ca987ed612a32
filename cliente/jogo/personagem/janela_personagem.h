// What a character wears, and what all of it makes of him: the tabs of "Personagem", also for who looks at
// another player (`de_outro`): then nothing can be taken off, and what he did to others stays his own.
#pragma once

#include "motor/valores/valor.h"

class Coluna;
class JanelasHud;

void corpo_de(JanelasHud& janelas, Coluna& corpo, const Valor& ch, bool de_outro);
void status_de(JanelasHud& janelas, Coluna& corpo, const Valor& ch, bool de_outro);
