// What hands do all day, written into the log together: a row for each stroke would make it grow faster than
// anything else. The first one is written at once, the others every five minutes.
//
//   anotar_lida(s_.banco, cx, "coleta:coletar", "Carvalho", 3);     // "Lia: 3× Carvalho"
#pragma once

#include <string>

#include "servidor/rede/conexao.h"

class Banco;

void anotar_lida(Banco& banco, const Conexao::Ref& cx, const std::string& tipo, const std::string& o_que,
                 double quantos);
