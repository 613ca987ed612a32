#include "cliente/jogo/pvp/pvp_cliente.h"

#include "cliente/jogo/combate/combate_cliente.h"
#include "cliente/jogo/jogo.h"

void PvpCliente::selecionar(const std::string& jid, bool /*atacar*/) {
    jogo_.combate->limpar_alvo();
    alvo = jid;
}
