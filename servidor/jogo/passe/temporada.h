// Temporada is the season as the table `passe` says it: when it runs, how long its levels are, what they cost. Its
// days begin at 03:00 UTC, midnight in Brasília.
//
//   const Temporada& t = Temporada::atual();           // good for the moment: keep no reference
//   if (t.fase() != Temporada::Fase::Ativa) return;
#pragma once

#include <cstdint>
#include <string>

class Temporada {
  public:
    enum class Fase : uint8_t { Desligado, Antes, Ativa, Resgate, Encerrada };

    bool ligada = false;
    std::string id, nome, inicio;
    double dias = 30, carencia_dias = 7, niveis = 60, xp_nivel = 1000;
    double extra_xp = 800, extra_ouro = 0;  // of levels beyond the last one
    double premium_preco = 0, compra_base = 0, compra_passo = 0;
    double ini = 0, fim = 0, resgate_ate = 0;  // milliseconds

    void campos(auto&& f) {
        f("id", id), f("nome", nome), f("inicio", inicio);
        f.ou("dias", dias), f("carenciaDias", carencia_dias), f.ou("niveis", niveis),
            f.ou("xpNivel", xp_nivel);
        f.ou("extraXp", extra_xp), f("extraOuro", extra_ouro);
        f("premiumPreco", premium_preco), f("compraBase", compra_base), f("compraPasso", compra_passo);
    }

    static const Temporada& atual();
    // Of "AAAA-MM-DD" in milliseconds; NaN for what is no date.
    static double comeco_de(const std::string& data);

    Fase fase() const;
    const char* nome_da_fase() const;  // as the player's game knows it
    int64_t dia() const;
    int64_t semana() const { return dia() / 7; }
    int64_t ultima_semana() const;  // until today that has missions of its own
    double resta() const;

    int64_t custo(int64_t nivel) const;            // in diamonds
    int64_t custo(int64_t de, int64_t ate) const;  // of all levels after `de`
};
