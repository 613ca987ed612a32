// Small work on texts as players see them: lengths count characters, not bytes.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "motor/valores/valor.h"

namespace texto {

std::string_view aparado(std::string_view t);              // without white space at both ends
size_t tamanho(std::string_view t);                        // characters
std::string_view primeiros(std::string_view t, size_t n);  // characters, never half of one
// "a, b, c"; of many the first `ate`.
std::string juntos(const std::vector<std::string>& partes, std::string_view entre = ", ",
                   size_t ate = std::string::npos);
std::string minusculo(std::string_view t);                 // the letters of Latin alphabets
std::string sem_acentos(std::string_view t);  // small letters too: for looking names up and sorting them
bool fecha_frase(std::string_view t);         // does it end in . ! ? or … ?
// Is the name of a monster, a plant or a thing feminine? Its first word says so: Ratazana de Cais, Flor Melada.
bool feminino(std::string_view nome);
// A word that ends in "o" as it stands beside that name: "solto" for Pato, "solta" for Galinha.
std::string concorda(std::string_view palavra, std::string_view nome);
// "em" and "Moinho Engasgado" make "no Moinho Engasgado", "por" and "O Engasgo" make "pelo Engasgo". There
// are "de" and "" as well.
std::string com_artigo(std::string_view preposicao, std::string_view nome);
// Does the pattern (a regular expression from a table) fit somewhere in the text? A broken pattern fits
// nothing.
bool casa(std::string_view t, std::string_view padrao);
// For messages and rows in which nothing is written as null.
inline Valor ou_nulo(const std::string& t) { return t.empty() ? Valor() : Valor(t); }

}  // namespace texto
