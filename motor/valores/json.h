// JSON text to Valor and back.
//
// There is one written form for a number: a whole number has no decimals, whether it is held as an integer or
// as a real, and any other real is the shortest text that reads back as the same number. So equal values give
// equal text, and a fingerprint survives the database and the wire.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "motor/valores/valor.h"

struct ErroJson {
    int linha = 0;
    std::string mensagem;
};

// Nothing when the text is not one whole JSON value in UTF-8, nested at most 200 deep; then `erro` says
// where. Numbers come back as reals.
std::optional<Valor> ler_json(std::string_view texto, ErroJson* erro = nullptr);
// The same, with null in place of an error.
Valor json_ou_nulo(std::string_view texto);

// Compact. Keys stand in their order, or sorted by byte: the form that is hashed. A non-finite number, and
// what is nested deeper than 200, is written as null.
std::string escrever_json(const Valor& valor);
std::string escrever_json_ordenado(const Valor& valor);
// One entry a line, for files that people read.
std::string escrever_json_legivel(const Valor& valor);
void acrescentar_json(std::string& saida, const Valor& valor);

// The written form of a number, also for texts that players see.
std::string texto_de_numero(double numero);
