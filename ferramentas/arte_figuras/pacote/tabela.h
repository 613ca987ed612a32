// The table `characters`: what the game has to know of every figure to show it.
#pragma once

#include <vector>

#include "ferramentas/arte_figuras/pacote/folha.h"
#include "motor/valores/valor.h"

Valor tabela_de_figuras(const std::vector<Pedido>& pedidos, const std::vector<Medidas>& medidas);
