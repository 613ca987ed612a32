// Writes what tables and lists say of places. All of it is taken from the same plan and the same finished
// ground, so that a town or person stands at one spot in every file.
#pragma once

#include <string>

#include "ferramentas/mapa/mundo/cenario.h"

// `saida` is the package folder.
void gravar_tabelas(const Cenario& cenario, const std::string& saida);
// These two complete a table that people write in the folder `dados`.
void gravar_pesca(const Cenario& cenario, const std::string& saida, const std::string& dados);
void gravar_recursos(const Cenario& cenario, const std::string& saida, const std::string& dados);
void gravar_guia(const Cenario& cenario, const std::string& pasta);
void gravar_retratos(const Cenario& cenario, const std::string& saida);
