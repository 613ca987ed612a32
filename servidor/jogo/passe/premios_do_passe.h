// PremiosDoPasse is what the levels of the season give, and how it reaches a hero. The prizes stand in `passe.niveis`, one for
// each level and track: "g" is free, "p" premium.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "motor/valores/valor.h"

class Servidor;

class PremiosDoPasse {
  public:
    explicit PremiosDoPasse(Servidor& s) : s_(s) {}

    using Lugar = std::pair<int64_t, std::string>;  // level and track

    static Valor premio(const Lugar& onde);  // null when there is none

    // Inside a change of that hero: gives all of a prize, or nothing and why not. Diamonds are only counted: they
    // belong to the account. `so_dele`: only what he can pass on to nobody.
    std::string dar(const Valor& ch, const Valor& premio, bool so_dele, int64_t& diamantes);
    static constexpr const char* CHEIA = "Mochila sem espaço: libere lugar e toque de novo.";
    static constexpr const char* JA_VEIO =
        "Três personagens da sua conta já trouxeram esse prêmio: os outros só ganham títulos e bênçãos.";

    std::vector<Lugar> resgatados(int64_t quem, const std::string& temporada);
    // For how many heroes of that account.
    int64_t vezes(int64_t conta, const std::string& temporada, const Lugar& onde);

    // Blessings last as long as the season. True when his have changed.
    static bool abencoar(const Valor& ch, const std::vector<Lugar>& resgatados, double ate);

  private:
    struct Parte;
    static void separar(const Valor& premio, const Valor& ch, std::vector<Parte>& partes);

    Servidor& s_;
};
