// MaterialInfo tells where a material comes from and what it is good for, as the card of a thing says it.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "motor/valores/valor.h"

struct MaterialInfo {
    std::optional<double> nivel;      // null when nothing tells
    std::vector<std::string> linhas;  // "Cai de: …", "Usado para fazer: …", "Pedido em: …"

    static MaterialInfo de(std::string_view id);
    static std::string pacote_texto(const Valor& meta);  // of a trade package
};
