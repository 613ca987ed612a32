// The modules of the server, in the order in which they are made and tied together. The order is part of the
// game: a later one may use what an earlier one made, and timers of the same moment fire in this order.
#include "comum/dados.h"
#include "servidor/modo_teste.h"
#include "servidor/servidor.h"

void Servidor::criar_modulos() {
    if (const std::string teste = argumentos_.valor("teste-config"); !teste.empty()) ligar_modo_teste(teste);
    itens_ = banco.cadastrar_itens(dados().obter("items")["items"]);
}
