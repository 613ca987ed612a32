#include "servidor/jogo/monstros/esfolar.h"

#include "servidor/servidor.h"

Valor Esfolar::esfolar(const Conexao::Ref&, const Valor&) { return recusa("Esfolar desligado."); }
