// Goods that pass between a character and a row of the database: a letter, an offer, a thing on the ground. Both
// sides change, or neither does.
//
//   const Valor r = negocio(s_, cx->pers_id(), "correio",
//                           [&] { return s_.banco.executar("UPDATE …", {…}) ? "" : NAO_GRAVOU; },
//                           [&](const Valor& ch) { return RegrasItens::pagar(ch, selo) ? "" : "Sem dinheiro."; });
//   if (r.tem("erro")) return r;
#pragma once

#include <functional>
#include <string>

#include "servidor/ficha/mexer.h"
#include "servidor/rede/resultado.h"

class Servidor;

// `linhas` writes the rows and `mudanca` changes the character; each says why not, or "".
Valor negocio(Servidor& s, int64_t quem, const char* motivo, const std::function<std::string()>& linhas,
              const Mexer::Mudanca& mudanca);

double cabe_no_bolso(const Valor& ch);  // so much more money may he carry
