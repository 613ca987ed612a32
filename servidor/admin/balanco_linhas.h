// What the tuning desk can turn: its targets ("monstros", "chefes", "itens", "quests", "classes"), the rows
// of each with their fields, what a field is called and how far it goes.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "servidor/admin/balanco.h"

namespace balanco {

bool existe(const std::string& alvo);
std::string arquivo_de(const std::string& alvo);  // the table in which its numbers stand
bool editavel(const std::string& arquivo);

std::vector<Balanco::Linha> linhas(const std::string& alvo);
bool passa(const Balanco::Linha& linha, const Valor& filtro);
Valor filtros(const std::string& alvo);  // what the page offers for filtering: continents, regions, shops

std::vector<std::pair<std::string, std::string>> rotulos(const std::string& alvo);
std::string rotulo(const std::string& alvo,
                   const std::string& campo);        // the field's own name when it has none
std::string rotulo_solto(const std::string& campo);  // of a field that only some rows have
std::pair<double, double> limites(const std::string& campo);

}  // namespace balanco
