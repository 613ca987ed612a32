/*
 * Reads the skill rules from the game's settings and decides whose refusals are only noted.
 */
#include "servidor/jogo/habilidades/regras_habs.h"

#include "comum/ajustes.h"
#include "servidor/teste/modo_teste.h"

const RegrasHabs& RegrasHabs::agora() { return ajustes<RegrasHabs>("game", "habilidadesServidor"); }

bool RegrasHabs::medindo(const Conexao::Ref& cx) { return cx->admin() && modo_teste().todos_admin; }
