#include "ferramentas/galeria/galeria.h"

std::vector<Cartao> cartoes_de_controles() { return {}; }
