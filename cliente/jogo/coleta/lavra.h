// What the hero's hands are at, for the files of this folder.
#pragma once

#include "cliente/jogo/coleta/coleta_cliente.h"

struct ColetaCliente::Lavra {
    Ref<Prop> no;
    const RegrasColeta::Oficio* oficio = nullptr;
    Alvo corpo;  // of an animal, instead of a node
    double dur = 0;
    std::vector<std::string> traz;  // names of what may come of it
    Valor pedido;          // what the server is told of the node
    bool sozinho = false;  // goes on by itself until the node is empty
    double restam = -1;    // charges; below 0: not known yet
    Monotonico desde;
    Vec2 de;        // where he stands
    double hp = 0;  // when he began
};
