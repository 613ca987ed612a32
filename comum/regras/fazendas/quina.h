// Quina is the corner by which records know a plant or a square of a farm: "column,row".
//
//   plantas.por(Quina{12, -4}.chave(), planta);
//   if (const auto c = Quina::ler(chave)) …            // nothing when it is no such key
#pragma once

#include <charconv>
#include <optional>
#include <string>
#include <string_view>

struct Quina {
    int i = 0, j = 0;

    std::string chave() const { return std::to_string(i) + "," + std::to_string(j); }
    static std::optional<Quina> ler(std::string_view chave) {
        Quina r;
        const char *fim = chave.data() + chave.size(), *virgula = std::from_chars(chave.data(), fim, r.i).ptr;
        if (virgula == chave.data() || virgula == fim || *virgula != ',') return {};
        const auto [resto, erro] = std::from_chars(virgula + 1, fim, r.j);
        if (erro != std::errc() || resto != fim) return {};
        return r;
    }
    bool operator==(const Quina&) const = default;
};
