// What conferir_pacote looks at. Each function reads the finished package as the game will and says what is
// wrong.
#pragma once

#include <string>
#include <vector>

#include "ferramentas/conferencia/achados.h"
#include "ferramentas/conferencia/nomes.h"

// Every id that a table names exists: referencias.txt says which keys hold what, and obrigatorios.txt which
// ids the game's code asks for by name.
void conferir_referencias(const Nomes& nomes, Achados& achados);
// The left sides of referencias.txt: "items.items.*.class".
std::vector<std::string> caminhos_das_referencias();
// Every setting is read by somebody: its key stands in quotes in some source file.
void conferir_ajustes(const Nomes& nomes, Achados& achados);
// Pictures load and have room for their frames, sounds can be heard, and the type faces have every sign of
// every text.
void conferir_arquivos(const Nomes& nomes, Achados& achados);
// What no single entry shows: prices that print money, towns without a healer.
void conferir_regras(const Nomes& nomes, Achados& achados);
// Quests that cannot be done, deeds that nobody counts.
void conferir_missoes(const Nomes& nomes, Achados& achados);
void conferir_mapa(const std::string& pasta, Achados& achados);
