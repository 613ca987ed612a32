#include "comum/regras/monstros/estados.h"

#include "comum/dados.h"

double Estados::teto(Estado e) {
    const RegraDeEstado& r = regra(e);
    return r.cfg.empty() ? r.teto : JS::ou(dados().obter("game")["efeitos"][r.cfg]["maxAcumulos"], r.teto);
}
