// Still to be built; until then it changes nothing and forbids nothing.
#include "comum/regras/coleta/regras_coleta.h"

// Answers the questions about crops with fixed neutral values and reads none of its arguments:
// empty texts where a refusal or an occupant would be named, 1 for sizes, amounts and multipliers,
// 0 for times and experience. The rules that are handed an Acaso leave it untouched, so they shift
// no later draw.
Valor RegrasColeta::cultura(std::string_view) { return {}; }
double RegrasColeta::cresce_ms(const Valor&, bool) { return 0; }
RegrasColeta::Crescimento RegrasColeta::crescimento(const Valor&, double, double) { return {}; }
std::string RegrasColeta::regar(const Valor&, double, double) { return {}; }
bool RegrasColeta::regada_toda(const Valor&) { return false; }
int RegrasColeta::lado(const Valor&) { return 1; }
double RegrasColeta::sementes(const Valor&) { return 1; }
double RegrasColeta::colheita_mult(const Valor&) { return 1; }
bool RegrasColeta::alinhado(int, int) { return true; }
std::string RegrasColeta::ocupante(const Valor&, int, int) { return {}; }
double RegrasColeta::qtd_colheita(const Valor&, double, Acaso&) { return 1; }
bool RegrasColeta::semente_volta(const Valor&, Acaso&) { return false; }
double RegrasColeta::xp_colheita(const Valor&, double) { return 0; }
