/*
 * A state's ceiling comes from `maxAcumulos` of the effect its rule names, or else from the rule's
 * own `teto`.
 */
#include "comum/regras/monstros/estados.h"

#include "comum/dados.h"
#include "comum/tabelas.h"

double Estados::teto(Estado e) {
    const RegraDeEstado& r = regra(e);
    return r.cfg.empty() ? r.teto : JS::ou(tabelas::efeito(r.cfg)["maxAcumulos"], r.teto);
}
