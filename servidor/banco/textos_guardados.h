// Changes the texts of a column row by row: the JSON of thousands of characters is never in memory at once.
// `f` changes the text that it is given, and says whether it did. Call it inside a transaction.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

class Banco;

// The number of rows changed; nothing when a statement failed.
std::optional<int64_t> mudar_textos(Banco& banco, const std::string& tabela, const std::string& coluna,
                                    const std::string& onde, const std::function<bool(std::string&)>& f);
