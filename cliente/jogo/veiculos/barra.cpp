// What the skill keys do while something carries the hero.
#include "cliente/jogo/barcos/barco_cliente.h"
#include "cliente/jogo/barcos/naval_cliente.h"
#include "cliente/jogo/jogo.h"
#include "cliente/jogo/veiculos/veiculos_cliente.h"
#include "comum/dados.h"
#include "comum/js.h"

// The order decides when several could answer: a crew's ship, then riding along, then his own
// boat, then what he rides on land. Null means that nothing carries him. The place of a name in
// `lista` is the number of the key that `acao` receives.
Valor VeiculosCliente::modo() const {
    if (const Valor de_outro = jogo_.naval->modo(); !de_outro.nulo()) return de_outro;
    if (!carona.nulo()) return dic({{"modo", "passageiro"}, {"lista", lista({"passageiro"})}});
    if (const Valor no_mar = jogo_.barco->modo(); !no_mar.nulo()) return no_mar;
    if (atual().nulo()) return {};
    return dic({{"modo", "comando"}, {"lista", lista({"acelerar", "sair", "guardar", "comando"})}});
}

// True means that the key is used up, even if the hero was only told no; false comes back only
// when nothing carries him.
bool VeiculosCliente::acao(int i) {
    const Valor agora = modo();
    if (agora.nulo()) return false;
    if (!carona.nulo())
        return jogo_.negar("Passageiro não usa habilidades: {F desce do veículo|desça antes}."), true;
    // On a land vehicle key 0 is "acelerar", 1 "sair", 2 "guardar" and 3 "comando", which has no
    // branch below and ends in the text of the table.
    const std::string qual = agora["lista"][i].texto();
    const bool tripulante = !jogo_.naval->a_bordo.nulo(), no_mar = tripulante || jogo_.barco->dentro;
    const Valor h = dados().obter("game")["veiculoBarra"]["habilidades"][qual];
    if (qual == "acelerar")
        iniciar(acelerar());
    else if (qual == "canhao")
        jogo_.barco->mirar();
    else if (qual == "lugares")
        jogo_.naval->lugares(tripulante ? jogo_.naval->a_bordo["dono"].texto() : jogo_.jid);
    else if (no_mar && JS::v(h["posto"]))
        tripulante ? jogo_.naval->posto(h["posto"].texto()) : jogo_.barco->posto(h["posto"].texto());
    else if (qual == "sair")
        no_mar ? void(jogo_.barco->sair()) : sair();
    else if (qual == "guardar")
        retirar();
    else
        jogo_.dizer(JS::ou(h["texto"], "Dentro de veículo não dá para usar habilidades."));
    return true;
}
