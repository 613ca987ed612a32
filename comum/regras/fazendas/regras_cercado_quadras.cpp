// Still to be built; until then it changes nothing and forbids nothing.
#include "comum/regras/fazendas/regras_cercado.h"

std::optional<RegrasCercado::Grade> RegrasCercado::grade(std::string_view, double) { return {}; }
std::vector<double> RegrasCercado::opcoes(std::string_view) { return {}; }
std::vector<std::string> RegrasCercado::quadras(std::string_view, double, double) { return {}; }
std::optional<double> RegrasCercado::parte_atual(const Valor&) { return {}; }
std::string RegrasCercado::nome_da_parte(double) { return {}; }
