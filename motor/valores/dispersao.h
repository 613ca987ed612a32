// Dispersao spreads texts over a table of hashes. What strangers send ends up as keys, so the hash is a keyed
// one (SipHash) with a key of this process: nobody outside can choose texts that all fall on the same place.
//
//   std::unordered_map<std::string, int, Dispersao> por_nome;
#pragma once

#include <cstddef>
#include <string_view>

struct Dispersao {
    size_t operator()(std::string_view texto) const;
};
