/*
 * Asks the rules for reach and radius; an aim's own radius goes first.
 */
#include "cliente/jogo/classes/uso.h"

#include "cliente/base/estado.h"
#include "comum/regras/habilidades/regras_hab.h"

double Uso::alcance() const { return RegrasHab::alcance(ficha(), sk); }
double Uso::raio() const { return mira && mira->raio > 0 ? mira->raio : RegrasHab::raio(ficha(), sk); }
