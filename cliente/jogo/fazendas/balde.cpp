/*
 * Reads the watering rules from the `farm` table and keeps the bucket's fill as `agua` in the
 * hero's record, where a missing value counts as a full bucket.
 */
#include "cliente/jogo/fazendas/balde.h"

#include "cliente/base/estado.h"
#include "comum/dados.h"
#include "comum/js.h"
#include "comum/regras/itens/regras_itens.h"

namespace {

constexpr double CABE = 20;

Valor regras() { return dados().obter("farm")["agua"]; }

}  // namespace

Valor Balde::item() { return regras()["balde"]; }
bool Balde::tem() { return !JS::v(item()) || RegrasItens::contar(ficha()["inventory"], item().vista()) >= 1; }
double Balde::cabe() { return JS::ou(regras()["cap"], CABE); }
double Balde::cheio() { return ficha()["agua"].real(cabe()); }
void Balde::por(double regas) { ficha().por("agua", regas); }
