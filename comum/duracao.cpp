/*
 * Turns milliseconds into the texts that players read. Spans are raised to whole seconds, negative
 * ones to 0, then split by whole division, which mostly drops what is left over. A moment is
 * instead shifted to UTC−3 and read as a calendar date.
 */
#include "comum/duracao.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <ctime>

#include "comum/frase.h"

namespace duracao {

namespace {

constexpr int64_t MINUTO = 60, HORA = 3600, DIA = 86400;
constexpr int64_t BRASILIA_S = 3 * HORA;

// What has begun counts: 0.2 s are still a second.
int64_t segundos(double ms) { return static_cast<int64_t>(std::ceil(std::max(0.0, ms) / 1000)); }

// Every argument is widened to `long long`, because each "%lld" reads exactly that type; a text
// longer than 63 characters is cut.
template <class... A>
std::string escrito(const char* molde, A... a) {
    char texto[64];
    std::snprintf(texto, sizeof texto, molde, static_cast<long long>(a)...);
    return texto;
}

}  // namespace

std::string relogio(double ms) {
    const int64_t s = segundos(ms);
    return escrito("%lld:%02lld", s / MINUTO, s % MINUTO);
}

std::string cronometro(double ms) {
    const int64_t s = segundos(ms);
    // The choice falls after rounding: 3,599,001 ms are 3600 s, so "1h00" and not "60:00".
    return s >= HORA ? escrito("%lldh%02lld", s / HORA, s % HORA / MINUTO) : relogio(ms);
}

std::string por_extenso(double ms) {
    const int64_t s = segundos(ms);
    if (s >= HORA) return escrito("%lld h %02lld min", s / HORA, s % HORA / MINUTO);
    // Minutes go up here, so 61 s read "2 min"; from an hour on they are cut.
    return s >= MINUTO ? escrito("%lld min", (s + MINUTO - 1) / MINUTO) : escrito("%lld s", s);
}

std::string curta(double ms) {
    const int64_t s = segundos(ms);
    if (s >= DIA) return escrito("%lldd %lldh", s / DIA, s % DIA / HORA);
    return s >= HORA ? escrito("%lldh %02lldmin", s / HORA, s % HORA / MINUTO)
                     : escrito("%lldmin", s / MINUTO);
}

std::string de_anuncio(double ms) {
    // Asked before rounding: 0 is over, while 1 ms still reads "0min".
    if (ms <= 0) return "vencido";
    const int64_t s = segundos(ms);
    return s >= HORA ? escrito("%lldh %lldmin", s / HORA, s % HORA / MINUTO) : escrito("%lldmin", s / MINUTO);
}

std::string em_dias(double ms) {
    const int64_t s = segundos(ms), dias = s / DIA, horas = s % DIA / HORA;
    if (dias == 0 && horas == 0) return escrito("%lld min", std::max<int64_t>(1, s / MINUTO));
    if (dias == 0) return escrito("%lld h", horas);
    const std::string r = escrito(dias == 1 ? "%lld dia" : "%lld dias", dias);
    return horas == 0 ? r : r + escrito(" e %lld h", horas);
}

std::string de_regra(double ms) {
    const int64_t s = segundos(ms);
    // The largest unit that divides it evenly wins: 24 hours are "1 dia", but an hour and a half
    // is "90 minutos".
    if (s % DIA == 0) return frase("%d %{dia|dias}", s / DIA);
    return s % HORA == 0 ? frase("%d %{hora|horas}", s / HORA) : frase("%d %{minuto|minutos}", s / MINUTO);
}

std::string data(double epoca_ms) {
    // With the shift made beforehand, `gmtime_r` gives local time whatever zone the machine is set
    // to.
    const std::time_t t = static_cast<std::time_t>(epoca_ms / 1000) - BRASILIA_S;
    std::tm tm{};
    gmtime_r(&t, &tm);
    return escrito("%02lld/%02lld %02lld:%02lld", tm.tm_mday, tm.tm_mon + 1, tm.tm_hour, tm.tm_min);
}

}  // namespace duracao
