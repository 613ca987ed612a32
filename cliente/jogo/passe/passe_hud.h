// The tab "passe" of the window "shopping": how far he has come in the season, what waits to be fetched, and what
// brings him further. What is reckoned comes from the server ("passe:ver"), pictures and names from the table `passe`.
#pragma once

class Coluna;
class JanelasHud;

void aba_passe(JanelasHud& janelas, Coluna& corpo);
void passe_mudou(JanelasHud& janelas);  // ask anew
