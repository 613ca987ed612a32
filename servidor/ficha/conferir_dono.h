// Whether a player may have come by the things and the money that his game reports: can the places hold them,
// does the server know of them? How fast they came is judged by VivoServidor.
#pragma once

#include <string>
#include <vector>

#include "motor/valores/valor.h"

class Seguranca;

namespace conferir_dono {

struct Contas {
    double itens = 0, bronze = 0;  // gained; money that went is below 0
};

// Makes bank and chest as long as they are for the character `ch`, and moves things out of places that do not
// exist. True when that changed the lists.
bool ajustar_lugares(const Valor& ch, const Valor& nova, std::vector<std::string>& motivos);
// What cannot be true of the new owner part, as the log tells it.
void conferir(const Seguranca& seg, const Valor& ch, const Valor& nova, std::vector<std::string>& motivos);
bool mesmas_coisas(const Valor& a, const Valor& b);  // in whatever order they lie; or as much money
Contas ganhos(const Valor& antes, const Valor& nova);

}  // namespace conferir_dono
