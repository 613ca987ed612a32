// What the skill keys do while something carries the hero.
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/barcos/naval_cliente.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "comum/dados.h"
#include "comum/js.h"

Valor VeiculosCliente::modo() const {
    const Valor de_outro = jogo_.naval->modo();
    return de_outro.nulo() ? jogo_.barco->modo() : de_outro;
}

void VeiculosCliente::retirar() { jogo_.barco->retirar(); }

bool VeiculosCliente::acao(int i) {
    const Valor agora = modo();
    if (agora.nulo()) return false;
    const std::string qual = agora["lista"][i].texto();
    const bool tripulante = !jogo_.naval->a_bordo.nulo();
    const Valor posto = dados().obter("game")["veiculoBarra"]["habilidades"][qual]["posto"];
    if (qual == "canhao")
        jogo_.barco->mirar();
    else if (qual == "lugares")
        jogo_.naval->lugares(tripulante ? jogo_.naval->a_bordo["dono"].texto() : jogo_.jid);
    else if (JS::v(posto))
        tripulante ? jogo_.naval->posto(posto.texto()) : jogo_.barco->posto(posto.texto());
    else if (qual == "sair")
        jogo_.barco->sair();
    else if (qual == "guardar")
        retirar();
    return true;
}
