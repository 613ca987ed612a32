/*
 * Reads the season from the table and answers what depends on the clock or on the level: phase,
 * day, last week, time left and price. The bounds ini, fim and resgate_ate are worked out in ler,
 * and the questions about time compare them with the present moment at each call.
 */
#include "servidor/jogo/passe/temporada.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <limits>

#include "comum/ajustes.h"
#include "comum/duracao.h"
#include "comum/js.h"

namespace {

constexpr double MEIA_NOITE_H = 3, DIAS_DA_SEMANA = 7;

Temporada ler() {
    const Valor passe = dados().obter("passe");
    Temporada t;
    de_valor(t, passe["temporada"]);
    // Without an id the season stays off, whatever `ativo` says.
    t.ligada = passe["ativo"].logico(true) && !t.id.empty();
    t.ini = Temporada::comeco_de(t.inicio);
    t.fim = t.ini + t.dias * DIA_MS;
    // Each bound builds on the one before: 30 days and 7 of grace end the claiming 37 days after
    // the start.
    t.resgate_ate = t.fim + t.carencia_dias * DIA_MS;
    t.extra_xp = std::max(1.0, t.extra_xp);
    return t;
}

}  // namespace

const Temporada& Temporada::atual() {
    static thread_local Derivado<Temporada> lida(ler);
    return lida();
}

double Temporada::comeco_de(const std::string& data) {
    int ano = 0, mes = 0, dia = 0;
    constexpr std::string_view FORMA = "0000-00-00";
    // Checks the whole shape first, since sscanf alone would also accept "2025-1-5" or text after
    // the day.
    const bool escrita = std::ranges::equal(
        data, FORMA, [](char c, char forma) { return forma == '0' ? c >= '0' && c <= '9' : c == forma; });
    const bool inteira = escrita && std::sscanf(data.c_str(), "%d-%d-%d", &ano, &mes, &dia) == 3;
    const std::chrono::year_month_day d{std::chrono::year(ano),
                                        std::chrono::month(static_cast<unsigned>(mes)),
                                        std::chrono::day(static_cast<unsigned>(dia))};
    // ok() turns away days such as 2025-02-30. NaN spreads into fim and resgate_ate, and every
    // "less than" with it is false.
    if (!inteira || !d.ok()) return std::numeric_limits<double>::quiet_NaN();
    return static_cast<double>(std::chrono::sys_days(d).time_since_epoch().count()) * DIA_MS +
           MEIA_NOITE_H * HORA_MS;
}

Temporada::Fase Temporada::fase() const {
    const double agora = JS::agora();
    if (!ligada) return Fase::Desligado;
    if (agora < ini) return Fase::Antes;
    if (agora < fim) return Fase::Ativa;
    return agora < resgate_ate ? Fase::Resgate : Fase::Encerrada;  // also without a date that can be read
}

const char* Temporada::nome_da_fase() const {
    constexpr const char* NOMES[] = {"desligado", "antes", "ativa", "resgate", "encerrada"};
    // The names must stand in the order of the enum Fase.
    return NOMES[static_cast<size_t>(fase())];
}

int64_t Temporada::dia() const {
    const double n = std::floor((JS::agora() - ini) / DIA_MS);
    // Before the start, and with a NaN start, this is day 0; the comparison also keeps NaN away
    // from the cast.
    return n > 0 ? static_cast<int64_t>(n) : 0;
}

// The last days of a season may fill no week: they open none.
int64_t Temporada::ultima_semana() const {
    // 30 days hold 4 full weeks, so the last is week 3, even on day 29 when semana() says 4.
    return std::min(semana(), static_cast<int64_t>(dias / DIAS_DA_SEMANA) - 1);
}

double Temporada::resta() const { return std::isfinite(fim) ? std::max(0.0, fim - JS::agora()) : 0; }

int64_t Temporada::custo(int64_t nivel) const {
    // Level 1 costs the base. Halves round up: base 50 and step 2.5 make level 2 cost 53.
    return static_cast<int64_t>(
        std::max(0.0, std::floor(compra_base + compra_passo * static_cast<double>(nivel - 1) + 0.5)));
}
int64_t Temporada::custo(int64_t de, int64_t ate) const {
    int64_t soma = 0;
    // `de` itself is not paid: from 3 to 5 adds up levels 4 and 5.
    for (int64_t n = de + 1; n <= ate; ++n) soma += custo(n);
    return soma;
}
