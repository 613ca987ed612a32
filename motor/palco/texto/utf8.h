// Walking through UTF-8 text by characters. Damaged bytes count as one character each and read as U+FFFD, so
// that no text can lead outside itself.
#pragma once

#include <cstddef>
#include <string>
#include <string_view>

namespace utf8 {

// The character at byte `i`, which moves behind it.
char32_t proximo(std::string_view texto, size_t& i);
// Where the character that holds the byte before `i` begins.
size_t anterior(std::string_view texto, size_t i);
// The end of the sign that begins at byte `i`, as people count signs: a letter with its accents, a flag, a
// family of emoji. A caret never stands inside one.
size_t fim_do_signo(std::string_view texto, size_t i);
// The beginning of the sign before byte `i`.
size_t signo_anterior(std::string_view texto, size_t i);
size_t contar(std::string_view texto);
// The first `quantos` characters.
std::string_view cortar(std::string_view texto, size_t quantos);
void juntar(std::string& texto, char32_t c);
// In capitals, with the accents of the western languages.
std::string maiusculas(std::string_view texto);

}  // namespace utf8
