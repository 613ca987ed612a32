// The whole game, from its title on, against the server that "--servidor-url=" names.
#include "cliente/principal.h"
#include "ferramentas/galeria/cenas/cenas.h"

void cena_jogo(No& raiz, const Argumentos& argumentos) { raiz.criar<Principal>(argumentos); }
